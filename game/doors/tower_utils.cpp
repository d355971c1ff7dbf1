/*
 * Answers questions about the tower by setting the configured table against a hero's progress
 * record. It keeps no state of its own, and only CheckUnLockBloodyTower writes anything. Some
 * functions take the hero as an argument, while IsEnoughLevel, Progress and CheckUnlockTower go by
 * the current one.
 */
#include "game/doors/tower_utils.h"
#include "game/config/dungeons/tower_config.h"
#include "game/doors/feature_unlock.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/preference_store.h"

namespace lobby {

using player_data::CurrentHero;
using player_data::PreferenceStore;
using player_data::UserDataUtils;

static Ref<config::BloodyTowerConfigConstant> Constants() {
    return BloodyTowerUtils::GetBloodyTowerConfig()->GetConfigConstant();
}

Ref<config::BloodyTowerConfig> BloodyTowerUtils::GetBloodyTowerConfig() {
    return config::GetConfig<config::BloodyTowerConfig>();
}

Ref<BloodyTowerProgressData> BloodyTowerUtils::Progress() { return CurrentHero()->bloodyTowerProgressData; }

void BloodyTowerUtils::CheckUnLockBloodyTower(BloodyTowerProgressData& progress, int level) {
    // Once hasUnlock is set, later calls end here, so red dots that were cleared meanwhile are not
    // set again.
    if (progress.hasUnlock || !FeatureUtils::IsUnlockFeature(FeatureName::Tower)) return;
    if (level < GetLevelRequiredToUnlockFloor(1)) return;
    progress.hasUnlock = true;
    PreferenceStore::SetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_BLOODYTOWER_NOTIFY, true);
    PreferenceStore::SetBool(PreferenceStore::MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY, true);
}

void BloodyTowerUtils::CheckUnlockTower() {
    CheckUnLockBloodyTower(*Progress(), UserDataUtils::GetCurrentCharacterLevel());
}

int BloodyTowerUtils::GetHighestFloorPlayable() { return Constants()->highestFloorPlayable; }

int BloodyTowerUtils::GetLevelRequiredToUnlockFloor(int floor) {
    return GetBloodyTowerConfig()->GetBloodyTowerFloorInfo(floor)->levelRequire;
}

bool BloodyTowerUtils::IsEnoughLevel(int floor) {
    return UserDataUtils::GetCurrentCharacterLevel() >= GetLevelRequiredToUnlockFloor(floor);
}

int BloodyTowerUtils::GetHighestFloorUnlocked(const Hero& hero) {
    return hero.bloodyTowerProgressData->GetHighestFloorUnlocked();
}

int BloodyTowerUtils::GetHighestClearedFloor(const Hero& hero) {
    return hero.bloodyTowerProgressData->GetHighestClearedFloor();
}

int BloodyTowerUtils::GetMaxEntryPerDay() { return Constants()->maxDailyEntry; }
int BloodyTowerUtils::GetFreeEntriesPerDay() { return Constants()->freeEntriesPerDay; }

bool BloodyTowerUtils::IsMaxEntryToday(const Hero& hero) {
    // A maximum of 0 or less means no limit. With a maximum of 5, the day is used up from the
    // fifth entry on.
    return GetMaxEntryPerDay() > 0 && hero.bloodyTowerProgressData->entryCount >= GetMaxEntryPerDay();
}

bool BloodyTowerUtils::GetCurrentEntryCost(const Hero& hero, int& cost) {
    const int entries = hero.bloodyTowerProgressData->entryCount;
    const bool isFree = entries < GetFreeEntriesPerDay();
    // The table counts entries from the coming one. With 2 free entries, a hero who has made 1
    // pays 0, and one who has made 2 pays the cost listed for entry 3.
    cost = isFree ? 0 : GetConfigEntryCost(entries + 1);
    return isFree;
}

int BloodyTowerUtils::GetConfigEntryCost(int entry) { return GetBloodyTowerConfig()->GetEntry(entry).cost; }

}
