#pragma once
#include "game/battle/terms/battle_mode.h"
#include "game/records/items/hero_skills.h"

namespace player_data {
class MainCharacterData;
}

namespace dungeon {
using namespace engine;

// The way a battle is played: as an adventure, a floor of the tower, a duel.
// TODO(dungeon): its set-up, start, victory, defeat, interface and assets
class IBattleModeLogic : public Object {
public:
    virtual battle::BattleMode BattleMode() const = 0;
    virtual Ref<player_data::MainCharacterData> MainCharacterData() const = 0;  // the hero who plays it
    virtual items::SkillPreset GetPreset() const { return items::SkillPreset::PVE; }
};

}
