#pragma once
#include "engine/core/describe.h"

namespace player_data {

// Why something was granted. soul_change_sources.cpp says what reports call that.
ENUM(RewardReason, Undefined = 0, ClaimAchievement, FacebookJoin, LevelUp, Tutorial, DailyLogin, ClaimDailyQuest,
     ClaimMasterQuest, DungeonEnd, GiftCode, LevelUpPackage, CrystalProduct, SoulProduct, SpecialPackage,
     SubscriptionPackage, BundlePackage, ShopVendor, StaminaProduct, ShopTreasure, FacebookLogin, FacebookInvite,
     FacebookLike, FacebookShare, StarChest, TutorialPrepare, DungeonX2Item, SellRune, FirstTopUp,
     WatchAdsRetainResourcesInDungeon, DailyLoginBonusReward, CrossPromotion, AskForSave, PiggyBank, ArenaParticipate,
     ArenaEndSeason, CharacterInit, FirstAnniversaryQuest = 37, FirstAnniversaryLogin, SalvageItem, CraftItem,
     SellMaterial, RaidEndSeason, XmasLogin, XmasOnline, XmasWar, SellEquipment, DoubleExpPackage, FlashSaleEvent,
     DisassembleRune, CombineRune, UnequipFromEquipment, RaidGlobalReward, ClaimCampaignQuest, CharacterInit2,
     PromotionRankReward, Challenge, EventWar, EventLogin, EventTokenProduct, CraftInitReward)

// Why the player pays a price. Reports name it where he pays with a video.
ENUM(Reason, Resurrection = 0, SoulBonus, Vendor, BuyShopSpecial, BuyShopSoul, BuyShopStamina, BuyShopTreasure,
     RefreshShopvendor, ExpandInventory, BuySkillPoint, RefreshDailyQuest, RetainBooster, ExpBonus, ItemBonus,
     ReceivedDailyLogin, AwakenEquipment, RefreshLeaderboard, TrainMastery, CraftItem, ReforgeEquipment, CombineRune,
     UnEquipRune, EnhanceEquipment, HellMode, EnhanceAncient, EnterChallenge, EnterRaid, EnterTower)

}
