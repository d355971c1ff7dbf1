/*
 * Names every event that can be reported and declares how such a name becomes text. For most
 * members the spelling is the data: Value derives the text from the member's own name, so renaming
 * one changes what the services receive and separates new events from those already collected. A
 * new member must begin with a known family, spelled exactly, or have an entry in the table of
 * exceptions. Members may be put in another order, since lookups go by the member itself and
 * Metric uses it only as a map key.
 */
#pragma once
#include "engine/core/describe.h"

namespace services {

// The kinds of events, family by family. Their numbers are neither stored nor sent.
ENUM(MetricName, GeneralStartGame, GeneralEnterMainScene, GeneralEnterWorldMap, GeneralEnterDungeonMode,
     GeneralInitData, GeneralSetCharacterName, PlayerProgressionLevelUp, PlayerProgressionLevelUpDetail,
     PlayerProgressionUnlockDungeonNode, PlayerProgressionEnterDungeonMode, PlayerProgressionEnterTowerMode,
     PlayerProgressionDieInDungeonMode, PlayerProgressionRessurectInDungeonMode,
     PlayerProgressionUseHpPotionInDungeonMode, PlayerProgressionLoseDungeonMode, PlayerProgressionLoseTowerMode,
     PlayerProgressionWinDungeonMode, PlayerProgressionWinTowerMode, PlayerProgressionCreateHero,
     PlayerProgressionCreateHero1stTime, PlayerProgressionCreateHero2ndTime, PlayerProgressionCreateHero3rdTime,
     PlayerProgressionCreateHero4thTime, PlayerProgressionFirstTimeClearDungeon, CoreloopInvestSkillPoint,
     CoreloopUninvestSkillPoint, CoreloopPurchaseSkillPoint, CoreloopUpgradeItem, CoreloopSellItem,
     CoreloopExpandInventoryCapacity, CoreloopReceivedAchievement, CoreloopReceivedDailyLogin, CoreloopSoulIn,
     CoreloopSoulOut, CoreloopCrystalIn, CoreloopCrystalOut, CoreloopInvestMastery, CoreloopJoinArena,
     CoreloopClaimSeasonalReward, CoreloopEnterAMatch, CoreloopWinAMatch, CoreloopLoseAMatch, CoreloopMatchupMaxVsDodid,
     CoreloopMatchupMaxVsRevad, CoreloopMatchupMaxVsMount, CoreloopMatchupDodidVsRevad, CoreloopMatchupDodidVsMount,
     CoreloopMatchupRevadVsMount, CoreloopChooseRune, CoreloopUpgradePet, CoreloopSellPet, CoreloopReforgeBegin,
     CoreloopReforgeEnd, CoreloopCraft, CoreloopSalvage, CoreloopJoinRaid, CoreloopClaimRaidSeasonalReward,
     CoreloopEnterRaid, CoreloopLoseRaid, CoreloopWinRaid, CoreLoopArenaHighestRank, ShopAndIapBuyResource,
     ShopAndIapBuyPackageBundle, ShopAndIapBuyCard, ShopAndIapBuyFromVendor, ShopAndIapResetVendor,
     ShopAndIapShowPackageBundle, ShopAndIapWatchVod, ShopAndIapPlayCardShop, ShopAndIapPlayResourceShop,
     ShopAndIapClickFirstTimePurchase, ShopAndIapClickHotDeal, ShopAndIapPlayCostumeGallery, ShopAndIapTestHero,
     ShopAndIapBuyHero, ShopAndIapIntersAdsShow, TutorialCombat, TutorialCombat2, TutorialHubLevel,
     TutorialHubLevelEnhanceItem, TutorialHubLevelUpgradeSkill, TutorialCinematicIntro, SocialLogin, SocialLike,
     SocialInvite, SocialShare, SocialJoinGroup, SocialAskForRateShow, SocialAskForRateRate5Star,
     FeatureDailyMissionShow, FeatureDailyMissionMasterQuestCompleted, FeatureDailyMissionMinorQuestCompleted,
     FeatureAnniLoginDay1, FeatureAnniLoginDay2, FeatureAnniLoginDay3, FeatureAnniLoginDay4, FeatureAnniLoginDay5,
     FeatureAnniLoginDay6, FeatureAnniLoginDay7, FeatureAnniQuest6, FeatureAnniQuest12, FeatureAnniQuest18,
     FeatureXmasOnline, FeatureXmasWar, FeatureXmasLogin, FeatureCampaign, FeatureCampaignPet, FeatureEventWarClaim,
     FeatureEventWarTokenIn, FeatureEventWarStartChallenge, FeatureEventWarEndChallenge, FeatureEventWarStartRound,
     FeatureEventWarPassRound, CrossPromotionOpen, CrossPromotionInteract, CrossPromotionReceive, AncientCraft,
     AncientEnterPve, AncientEnterPvp, AncientEnterRaid, AncientEnhance, MarketingPvPBattle, MarketingDailyLoginClaimed,
     MarketingLevelUp)

struct MetricNameMethods {
    // Raises MissingKey for a member that has neither a family nor an exception. Metric calls this
    // inside its guard, so such an event is logged as an error and lost, and the mistake shows
    // only when the event is first sent. The exceptions can differ from the member's name:
    // FeatureXmasWar becomes "Feature.SnowWar", and TutorialHubLevelEnhanceItem gets a second dot,
    // as "Tutorial.HubLevel.EnhanceItem". Look there before searching the collected data for a
    // member's name.
    static std::string Value(MetricName name);  // as the services know it: "General.StartGame"
};

}
