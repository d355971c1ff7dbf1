#pragma once
#include "game/battle/input/input_log.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/records/arena_data.h"

// TODO(arena): the rest of the duel, and of its replay
namespace online {

class ArenaReplayData : public Object {
public:
    battle::InputLog inputs;
};

// Who meets whom.
class ArenaModeParameter : public Object {
public:
    bool IsReplay() const { return bool(replayData); }

    online::ArenaTier ArenaTier = online::ArenaTier::BRONZE;
    Ref<player_data::MainCharacterData> leftData, rightData;  // the player's hero, his opponent
    Ref<ArenaReplayData> replayData;
};

// TODO(arena): a mode of its own; until it can be played, the adventure answers for the rest
class ArenaModeLogic : public dungeon::AdventureModeLogic {
public:
    explicit ArenaModeLogic(Ref<ArenaModeParameter> parameter)
        : AdventureModeLogic({}, {}), Parameter(std::move(parameter)) {}
    battle::BattleMode BattleMode() const override { return battle::BattleMode::Arena; }
    Ref<player_data::MainCharacterData> MainCharacterData() const override { return Parameter->leftData; }
    items::SkillPreset GetPreset() const override { return items::SkillPreset::PVP; }

    const Ref<ArenaModeParameter> Parameter;
};

}
