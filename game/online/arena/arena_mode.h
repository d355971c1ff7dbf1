#pragma once
#include "game/dungeon/modes/adventure_mode.h"
#include "game/online/arena/duel_records.h"

// TODO(arena): the rest of the duel
namespace online {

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
