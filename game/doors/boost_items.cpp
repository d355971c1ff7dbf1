/*
 * Decides which boost items a battle uses. The mode's rules come first; where they leave the
 * choice open, a stored switch for the item decides, under the same key that the setter writes.
 * Raids ask the running mode for their difficulty.
 */
#include "game/doors/boost_items.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/config/dungeon_config.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/preference_store.h"

namespace dungeon {
using battle::BattleMode;
using items::BoostItemType;
using player_data::PreferenceStore;

// Relies on the enum's order: HELL and whatever ranks above it are refused.
bool RaidAllowsPotions(config::ScenarioDifficulty difficulty) { return difficulty < config::ScenarioDifficulty::HELL; }

bool AllowsPotions(BattleMode battleMode) {
    if (battleMode != BattleMode::RaidBoss) return battleMode != BattleMode::Arena;
    auto mode = battle::RunningMode();
    return RaidAllowsPotions(mode->CurrentlyEnterDungeonInfo()->GetDifficulty());
}

bool IsUsedBoostItem(BoostItemType type, BattleMode battleMode) {
    bool isPotion = type == BoostItemType::HpPotion;
    // The stored switch isn't read in a raid: a potion counts as used whenever the difficulty
    // allows it.
    if (battleMode == BattleMode::RaidBoss) return isPotion && AllowsPotions(battleMode);
    if (battleMode == BattleMode::Arena) return false;
    if (battleMode == BattleMode::BloodyTower && !isPotion) return false;
    bool isBonus = type == BoostItemType::BonusExpGainTicket || type == BoostItemType::BonusSoulGainTicket;
    if (battleMode == BattleMode::DailyChallenge && isBonus) return false;  // its pay is fixed
    std::string key = GetKeyPrefOfBoostItem(type);
    // With nothing stored, an item counts as on, except the auto ticket, which the player must
    // switch on.
    return !key.empty() && PreferenceStore::GetBool(key, type != BoostItemType::AutoTicket);
}

void SetUseBoostItem(BoostItemType type, bool isUse) {
    if (std::string key = GetKeyPrefOfBoostItem(type); !key.empty()) PreferenceStore::SetBool(key, isUse);
}

bool CanGainExp(const player_data::MainCharacterData& hero) {
    return hero.GetExp() < player_data::UserDataUtils::GetMaxExpReached(hero.groupId, hero.subId);
}

std::string GetKeyPrefOfBoostItem(BoostItemType type) {
    constexpr const char* keys[] = {PreferenceStore::USE_HP_POTION, PreferenceStore::USE_EXP_TICKET,
                                    PreferenceStore::USE_SOUL_TICKET, PreferenceStore::USE_AUTO_TICKET};
    // The array must follow the enum's order. A negative value becomes a huge size_t, so one
    // comparison covers both ends.
    return std::size_t(type) < std::size(keys) ? keys[int(type)] : "";
}

}
