#pragma once
#include "game/config/shop/piggy_bank_config.h"

namespace player_data {
class MainCharacterData;
}

namespace shop {

// Two banks that fill with each victory. What they hold is the hero's once he breaks them for real money.
struct PiggyBanks {
    using Hero = player_data::MainCharacterData;
    static Ref<config::PiggyBankItem> LevelOf(const Hero& hero, PiggyBankType type);  // none after the last one
    static void Validate(const Hero& hero);            // new banks get what they hold at first
    static void SaveSoul(const Hero& hero, int soul);  // of a victory
};

}
