#pragma once
#include "game/battle/input/input_parameters.h"
#include "game/battle/world/entity.h"

namespace battle {

class UniversalInputSystem;

// One executed request, as a replay stores it.
struct InputData {
    RECORD(InputData)
    FIELD(int, frame) = 0;
    FIELD(battle::ActionType, ActionType) = battle::ActionType::NONE;
    FIELD(std::string, parameter);  // a JSON text
};
using InputLog = OrderedMap<std::vector<InputData>>;  // by "frame_" and the frame's number

// Records what an entity is told in a duel, frame by frame, or plays such a record back from the dungeon's start on.
class InputLogDataComponent : public IComponent {
public:
    InputLogDataComponent();
    void Input(int frame, ActionType actionType, const Ref<AbsInputParameter>& parameter);
    const InputLog& GetInputLog() const { return inputs; }
    void SetInput(InputLog log);  // to be replayed; nothing is recorded then
    const Ref<UniversalInputSystem>& GetDungeonSys();

    bool enable = false;  // recording

private:
    void OnDungeonStart();
    void Replay(int frame);

    InputLog inputs;
    Ref<UniversalInputSystem> dungeonSystem;
    bool isReplay = false;
};

}
