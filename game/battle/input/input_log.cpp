/*
 * Keeps an entity's actions as JSON texts under the frame they came in, or feeds such a record
 * back. Input writes through Written while enable is set; SetInput puts a finished log in place
 * and turns recording off. The dungeon's start hooks Replay to the input system's frames, where
 * ReadBack turns each record into a parameter for CallBack. Written and ReadBack must agree on the
 * members of each action.
 */
#include "game/battle/input/input_log.h"
#include "engine/core/document.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/input/input_system.h"
#include "game/battle/world/entity_world.h"
#include <cfloat>

namespace battle {

namespace {

struct JoyStickParameter {
    // The axes are doubles, so ReadBack can limit them before they are narrowed to float.
    RECORD(JoyStickParameter)
    FIELD(double, vectorX) = 0;
    FIELD(double, vectorY) = 0;
    FIELD(bool, changeFaceDirection) = true;
    FIELD(int, entityId) = 0;
};

struct DefaultParameter {
    RECORD(DefaultParameter)
    FIELD(int, entityId) = 0;
};

std::string KeyOf(int frame) { return "frame_" + std::to_string(frame); }

std::string Written(ActionType action, const Ref<AbsInputParameter>& parameter) {
    // For anything but the joystick only the entity's id is kept; other members of the parameter
    // aren't recorded.
    if (action != ActionType::JOYSTICK_MOVE) return json::From(DefaultParameter{parameter->entityId});
    auto stick = Cast<JoyStickMoveParameter>(parameter);
    return json::From(JoyStickParameter{stick->dir.x, stick->dir.y, stick->changeFaceDirection, stick->entityId});
}

// Replays come from files and from other players. Raises for a record that doesn't read or doesn't fit its action.
Ref<AbsInputParameter> ReadBack(const InputData& record) {
    // The number may come from a file and needn't be one of the enum's values.
    if (!NamesOf(record.ActionType).Name(int(record.ActionType))) Raise(ErrorKind::BadData, "no such action");
    auto members = Document::Parse(record.parameter);
    if (!members["entityId"].IsWhole()) Raise(ErrorKind::BadData, "it names no entity");
    if (record.ActionType != ActionType::JOYSTICK_MOVE)
        return Make<EmptyParameter>(json::To<DefaultParameter>(record.parameter).entityId);
    if (!members["vectorX"].IsNumber()) Raise(ErrorKind::BadData, "it has no direction");
    auto stick = json::To<JoyStickParameter>(record.parameter);
    // Converting a double beyond float's range is undefined in C++; 1e300 becomes FLT_MAX instead.
    auto axis = [](double value) { return float(std::clamp<double>(value, -FLT_MAX, FLT_MAX)); };
    return Make<JoyStickMoveParameter>(stick.entityId, Vector2{axis(stick.vectorX), axis(stick.vectorY)},
                                       stick.changeFaceDirection);
}

}

InputLogDataComponent::InputLogDataComponent() {
    // Without signals the component is never hooked to a dungeon and replays nothing, but Input
    // still records.
    if (auto signals = DungeonService::Signals())
        signals->Get<OnDungeonStartSignal>()->Add(this, &InputLogDataComponent::OnDungeonStart);
}

void InputLogDataComponent::Input(int frame, ActionType actionType, const Ref<AbsInputParameter>& parameter) {
    // Actions of one frame stay in the order they came, which is also the order of their replay.
    if (enable && !isReplay) inputs[KeyOf(frame)].push_back({frame, actionType, Written(actionType, parameter)});
}

void InputLogDataComponent::SetInput(InputLog log) {
    // Replaces whatever was recorded. If set after the dungeon's start, it plays from the next
    // frame on; frames already gone aren't made up for.
    inputs = std::move(log);
    isReplay = true;
}

const Ref<UniversalInputSystem>& InputLogDataComponent::GetDungeonSys() {
    if (!dungeonSystem) dungeonSystem = DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>();
    return dungeonSystem;
}

void InputLogDataComponent::OnDungeonStart() {
    GetDungeonSys()->ListenOnEnterFrame({this, &InputLogDataComponent::Replay});
}

void InputLogDataComponent::Replay(int frame) {
    auto* records = isReplay ? inputs.Find(KeyOf(frame)) : nullptr;
    if (!records) return;
    for (auto& record : *records) {
        // Caught for each record, so one that fails doesn't stop the others of its frame.
        try {
            GetDungeonSys()->CallBack(record.ActionType, ReadBack(record));
        } catch (const Error& error) {
            LogError("The replay's action {} at frame {} is skipped: {}", int(record.ActionType), frame,
                     error.Message());
        }
    }
}

}
