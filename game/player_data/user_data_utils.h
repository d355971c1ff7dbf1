#pragma once
#include "game/config/hero_config.h"
#include "game/config/stat_builders.h"
#include "game/player_data/current_hero.h"
#include "game/records/user_data.h"

namespace player_data {

// Where a hero comes from; it picks his starting row.
ENUM(CharacterCreationContext, Demo = 0, Free, Paid)

// Rules over the account that the whole game uses. Levels are read from total experience; a progress of 3.25 is level 3
// and a quarter of the way to 4.
class UserDataUtils {
public:
    static Ref<MainCharacterData> GetMainCharacterData() { return CurrentHero(); }

    // A Demo hero wears this set out of the shop, or one of those of the class.
    static Ref<MainCharacterData> CreateCharacter(int groupId, int subId, CharacterCreationContext context,
                                                  std::optional<int> selectedSetItemId = {});
    // Creates a hero, and adds him to the account.
    static Ref<MainCharacterData> CreateCharacter(const Ref<UserData>& account, int groupId, int subId,
                                                  CharacterCreationContext context);
    static int GetNodeStart();                                  // where a hero's road begins
    static Ref<UserData> InitDataTest(int groupId, int subId);  // a throw-away account for test scenes

    static int GetCurrentCharacterLevel() { return GetCharacterLevel(*CurrentHero()); }
    static int GetCharacterLevel(const MainCharacterData& hero) {
        return int(GetExpProgress(hero.GetExp(), hero.groupId, hero.subId));
    }
    static int GetCharacterLevelHighest(const UserData& account);
    static float GetExpProgress(int totalExp, int groupId, int subId) {
        return GetExpProgress(totalExp, Rows(groupId, subId));
    }
    static float GetExpProgress(int totalExp, const config::LevelRows& rows);    // the top level always reads .99
    static int ExpProgressToExp(float progress, const config::LevelRows& rows);  // 0 for a level beyond the curve
    static int GetMaxLevel(int groupId, int subId);
    static bool IsMaxLevel(int level, int groupId, int subId) { return level == GetMaxLevel(groupId, subId); }
    static int GetMaxExpReached(int groupId, int subId);                  // no limit for a hero without a curve
    static int GetExpNeedToUpToLevel(int groupId, int subId, int level);  // 9999999 for a level beyond the curve

    static Ref<config::HeroData> GenerateHeroDataWithoutEquipment(const MainCharacterData& hero, int characterLevel);
    static Ref<config::HeroData> GenerateHeroDataWithEquipment(const MainCharacterData& hero, int characterLevel);
    static Ref<config::PetData> GeneratePetData(const MainCharacterData& hero, const Ref<items::PetCollectData>& pet);
    static int GetCharacterTotalPower(const MainCharacterData& hero);
    static void NoteHighestStats(MainCharacterData& hero);  // call it after whatever may have made the hero stronger
    // A copy of the current hero for the first dungeon: of the top level, and finely dressed.
    static Ref<MainCharacterData> GetTutorialMainCharacterData();

private:
    static const config::LevelRows& Rows(int groupId, int subId);
};

}
