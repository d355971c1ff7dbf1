/*
 * Collects the values of one analytics event under fixed keys, through setters that can be chained
 * because each returns the event itself. The setters give each key its C++ type, and Add, which
 * they share, stores the value in one list of entries. A key that is set again gets the new value
 * at its old place, so later code can override what an earlier step put in. The finished list is
 * read as a whole through Data or Json, or by single keys through the Show methods, which expect
 * text.
 */
#pragma once
#include "engine/core/describe.h"
#include <variant>

namespace config {
// The underlying type must match the definition's, so that the enum can be used here without its
// header.
enum class CharacterName : int;
}

namespace services {
using namespace engine;

// The values of one event, in the order in which their keys were first set. The services know the keys as they are
// spelled here.
class CustomEventData {
public:
    using Value = std::variant<int, float, bool, std::string>;
    using Entries = std::vector<std::pair<std::string, Value>>;
    using Text = const std::string&;

    // Begins without a hero, for events that tell only of a level, a version or the like.
    CustomEventData() = default;
    explicit CustomEventData(config::CharacterName hero);
    CustomEventData& Add(std::string_view key, Value value);  // a known key keeps its place
    // Leaves the other keys in their order, and does nothing if the time wasn't set. A time added
    // afterwards goes to the end.
    CustomEventData& RemovePlayingTime();

    int Count() const { return int(data.size()); }
    const Entries& Data() const { return data; }
    std::string Json() const;
    // The Show methods raise MissingKey if the key wasn't set, so they belong after the matching
    // setter.
    std::string ShowLevel() const { return Show("level"); }
    std::string ShowNodeId() const { return Show("nodeId"); }
    std::string ShowHeroName() const { return Show("heroName"); }
    std::string ShowHeroId() const { return Show("heroId"); }

    // The hero and his way
    CustomEventData& AddHeroName(Text value) { return Add("heroName", value); }
    // A key of its own beside heroName: the constructor doesn't set it, and ShowHeroId fails until
    // this is called.
    CustomEventData& AddHeroId(Text value) { return Add("heroId", value); }
    CustomEventData& AddCharacterId(Text value) { return Add("characterId", value); }
    // Text as Level writes it, Level_7 for 7, not the bare number.
    CustomEventData& AddLevel(Text value) { return Add("level", value); }
    CustomEventData& AddPlayingTime(float value) { return Add("playingTime", value); }
    CustomEventData& AddCurrentPlayingTime(float value) { return Add("currentPlayingTime", value); }
    CustomEventData& AddVersion(Text value) { return Add("version", value); }
    // StartLoading in the general events is given this and the next two by address, so the three
    // must keep one signature.
    CustomEventData& AddEnterMainSceneLoadingTime(float value) { return Add("enterMainSceneLoadingTime", value); }
    CustomEventData& AddEnterWorldMapLoadingTime(float value) { return Add("enterWorldMapLoadingTime", value); }
    CustomEventData& AddEnterDungeonModeLoadingTime(float value) { return Add("enterDungeonModeLoadingTime", value); }
    CustomEventData& AddNodeId(Text value) { return Add("nodeId", value); }
    CustomEventData& AddNodeValue(Text value) { return Add("nodeValue", value); }
    CustomEventData& AddHighestNodeId(Text value) { return Add("highestNodeId", value); }
    CustomEventData& AddHighestNodeValue(Text value) { return Add("highestNodeValue", value); }
    // The key ends in ID, unlike highestNodeId; the services match the spelling.
    CustomEventData& AddHighestRankId(Text value) { return Add("highestRankID", value); }

    // What he owns and wears
    CustomEventData& AddCurrentGold(int value) { return Add("currentGold", value); }
    CustomEventData& AddCurrentCrystal(int value) { return Add("currentCrystal", value); }
    CustomEventData& AddCurrentExp(int value) { return Add("currentExp", value); }
    CustomEventData& AddCurrentVideoPoint(int value) { return Add("currentVideoPoint", value); }
    // For this and the other five kinds, PlayerProgressionData gives "none" as rarity and -1 as
    // tier and enhance level while the slot is empty, so these mean no item rather than a low one.
    CustomEventData& AddWeaponRarity(Text value) { return Add("weaponRarity", value); }
    CustomEventData& AddWeaponTier(int value) { return Add("weaponTier", value); }
    CustomEventData& AddWeaponEnhanceLevel(int value) { return Add("weaponEnhanceLevel", value); }
    CustomEventData& AddHelmetRarity(Text value) { return Add("helmetRarity", value); }
    CustomEventData& AddHelmetTier(int value) { return Add("helmetTier", value); }
    CustomEventData& AddHelmetEnhanceLevel(int value) { return Add("helmetEnhanceLevel", value); }
    CustomEventData& AddChestRarity(Text value) { return Add("chestRarity", value); }
    CustomEventData& AddChestTier(int value) { return Add("chestTier", value); }
    CustomEventData& AddChestEnhanceLevel(int value) { return Add("chestEnhanceLevel", value); }
    CustomEventData& AddPantRarity(Text value) { return Add("pantRarity", value); }
    CustomEventData& AddPantTier(int value) { return Add("pantTier", value); }
    CustomEventData& AddPantEnhanceLevel(int value) { return Add("pantEnhanceLevel", value); }
    CustomEventData& AddAmuletRarity(Text value) { return Add("amuletRarity", value); }
    CustomEventData& AddAmuletTier(int value) { return Add("amuletTier", value); }
    CustomEventData& AddAmuletEnhanceLevel(int value) { return Add("amuletEnhanceLevel", value); }
    CustomEventData& AddRingRarity(Text value) { return Add("ringRarity", value); }
    CustomEventData& AddRingTier(int value) { return Add("ringTier", value); }
    CustomEventData& AddRingEnhanceLevel(int value) { return Add("ringEnhanceLevel", value); }

    // A run
    CustomEventData& AddUseExpBooster(bool value) { return Add("useExpBooster", value); }
    CustomEventData& AddUseSoulBooster(bool value) { return Add("useSoulBooster", value); }
    CustomEventData& AddUseHpPotion(bool value) { return Add("useHpPotion", value); }
    CustomEventData& AddHpPotionUsageCount(int value) { return Add("hpPotionUsageCount", value); }
    CustomEventData& AddCurrentHp(int value) { return Add("currentHp", value); }
    CustomEventData& AddMaxHp(int value) { return Add("maxHp", value); }
    // Stored as given; it isn't worked out from currentHp and maxHp.
    CustomEventData& AddHpRatio(float value) { return Add("hpRatio", value); }
    CustomEventData& AddLosingReason(Text value) { return Add("losingReason", value); }
    CustomEventData& AddGainedExp(int value) { return Add("gainedExp", value); }
    CustomEventData& AddGainedSoul(int value) { return Add("gainedSoul", value); }
    // Text, for which GainedItemCount writes 3 as Count_3.
    CustomEventData& AddGainedItemCount(Text value) { return Add("gainedItemCount", value); }
    // The string is the key that the services know; a different spelling would be a different key
    // for them.
    CustomEventData& AddGainedItemRarity(Text value) { return Add("gainedItemRariry", value); }

    // Skills and items
    CustomEventData& AddSkillPoint(int value) { return Add("skillPoint", value); }
    CustomEventData& AddPurchasedSkillPoint(int value) { return Add("purchasedSkillPoint", value); }
    // This overload writes skillId itself; the one with two numbers writes skillId0, skillId1 and
    // so on, so both can stand in one event.
    CustomEventData& AddSkillId(Text value) { return Add("skillId", value); }
    CustomEventData& AddRuneId(Text value) { return Add("runeId", value); }
    CustomEventData& AddSkillIdRuneId(Text value) { return Add("skillIdRuneId", value); }
    // The value is a number here, so its type differs from that of skillId.
    CustomEventData& AddSkillId(int skillId, int index);         // of the ancient in that place
    CustomEventData& AddVisualName(Text visualName, int index);  // a negative index is left out of the key
    CustomEventData& AddQuantity(int value) { return Add("quantity", value); }
    CustomEventData& AddItemType(Text value) { return Add("itemType", value); }
    CustomEventData& AddRarity(Text value) { return Add("rarity", value); }
    CustomEventData& AddTier(int value) { return Add("tier", value); }
    CustomEventData& AddCurrentEnhanceLevel(int value) { return Add("currentEnhanceLevel", value); }
    // The key is targetLevel, not a form of the method's name, and is separate from
    // currentEnhanceLevel.
    CustomEventData& AddAncientEnhanceLevel(int value) { return Add("targetLevel", value); }

    // Purchases and rewards
    CustomEventData& AddCost(float value) { return Add("cost", value); }
    CustomEventData& AddCurrency(Text value) { return Add("currency", value); }
    // AchievementId writes 12 as Id_12, and EventId is the same type, so only the key tells the
    // two apart.
    CustomEventData& AddAchievementId(Text value) { return Add("achievementId", value); }
    CustomEventData& AddAchievementName(Text value) { return Add("achievementName", value); }
    CustomEventData& AddDailyCount(Text value) { return Add("dailyCount", value); }
    CustomEventData& AddEventId(Text value) { return Add("eventId", value); }
    CustomEventData& AddGoodName(Text value) { return Add("goodName", value); }
    CustomEventData& AddSku(Text value) { return Add("sku", value); }
    // A float, so large sums lose their last digits: beyond 16777216 not every whole number can be
    // held.
    CustomEventData& AddRealMoneySpent(float value) { return Add("realMoneySpent", value); }
    // An event has one source: a second call replaces the first.
    CustomEventData& AddSource(Text value) { return Add("source", value); }

    // Lessons and promotions
    CustomEventData& AddStepName(Text value) { return Add("step", value); }
    // Written with an underscore, unlike the camel case of the other keys.
    CustomEventData& AddStepValue(Text value) { return Add("step_value", value); }
    CustomEventData& AddHubLevel1Node(Text value) { return Add("hubLevel1Node", value); }
    CustomEventData& AddHubLevel2Node(Text value) { return Add("hubLevel2Node", value); }
    CustomEventData& AddAction(Text value) { return Add("action", value); }
    CustomEventData& AddDuration(float value) { return Add("duration", value); }
    // The key "name" is also set by SendGeneralSetCharacterName, so one event can't hold both.
    CustomEventData& AddCrossPromotionName(Text value) { return Add("name", value); }
    CustomEventData& AddCrossPromotionRewardType(Text value) { return Add("rewardType", value); }
    CustomEventData& AddCrossPromotionRewardValue(int value) { return Add("rewardValue", value); }
    CustomEventData& AddCrossPromotionUrl(Text value) { return Add("url", value); }

    // Masteries, duels, raids and events
    CustomEventData& AddMasteryName(Text value) { return Add("masteryName", value); }
    CustomEventData& AddMasterySubLevel(int value) { return Add("masterySubLevel", value); }
    CustomEventData& AddMasteryTotalLevel(int value) { return Add("masteryTotalLevel", value); }
    // Arena and raid seasons have separate keys, so the codes of the two don't mix.
    CustomEventData& AddArenaSeasonalCode(int value) { return Add("pvpSeasonalCode", value); }
    CustomEventData& AddWinner(Text value) { return Add("winner", value); }
    CustomEventData& AddRuneName(Text value) { return Add("runeName", value); }
    CustomEventData& AddPetName(Text value) { return Add("petName", value); }
    CustomEventData& AddPetRarity(Text value) { return Add("petRariry", value); }
    CustomEventData& AddOreRuneName(Text value) { return Add("oreRuneName", value); }
    CustomEventData& AddContinuousDayCount(int value) { return Add("continuousDayCount", value); }
    CustomEventData& AddRaidSeasonalCode(int value) { return Add("raidSeasonalCode", value); }
    CustomEventData& AddCharacterPower(int value) { return Add("characterPower", value); }
    CustomEventData& AddBossPower(int value) { return Add("bossPower", value); }
    CustomEventData& AddDifficulty(Text value) { return Add("difficulty", value); }
    CustomEventData& AddMode(Text value) { return Add("mode", value); }
    CustomEventData& AddMile(int value) { return Add("mile", value); }
    CustomEventData& AddDayLeft(int value) { return Add("dayLeft", value); }
    CustomEventData& AddQuestId(int value) { return Add("questId", value); }
    CustomEventData& AddFailCount(int value) { return Add("failCount", value); }
    CustomEventData& AddRewardId(int value) { return Add("rewardId", value); }
    CustomEventData& AddToken(int value) { return Add("token", value); }
    CustomEventData& AddBattleCount(int value) { return Add("battleCount", value); }
    CustomEventData& AddWin(bool value) { return Add("isWin", value); }
    CustomEventData& AddRound(int value) { return Add("round", value); }
    CustomEventData& AddKill(int value) { return Add("kill", value); }

private:
    // Private because a key with a number or bool can't be read this way; the public methods ask
    // for keys whose setters take text.
    std::string Show(std::string_view key) const;
    // A vector keeps the order of first setting, which a sorted map would lose. Add is the only
    // way in, and that keeps the keys unique.
    Entries data;
};

}
