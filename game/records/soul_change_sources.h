#pragma once
#include "game/records/reasons.h"

namespace player_data {

// What soul and crystals come from and go to.
ENUM(SoulChangeSources, DungeonHellModeDeath = 0, DungeonEnd, Achievement, DailyLogin, LevelUp, GiftCode, FacebookLogin,
     FacebookInvite, FacebookJoin, FacebookLike, FacebookShare, StarChest, CrystalProduct, LevelUpPackage,
     BundlePackage, Vendor, Soul, Special, Stamina, Treasure, Subscription, SellEquipment, BuyFromShop, FirstTopUp,
     EventTokenProduct, EnhanceEquipment, RuneCombination, RuneSelling, DataInitialization, TutorialPrepare,
     TutorialReward, DailyQuest, FirstAnniversaryLogin, SalvageItem, CraftItem, XmasLogin, XmasOnline, XmasWar,
     Campaign, EventWar, EventLogin, ChallengeEnd, CraftInitReward)

// What reports call it: "Reward.LevelUp". A source that has no such name is logged, and gives no text.
std::string SourceText(SoulChangeSources source);
std::string SourceText(RewardReason reason);  // of the reward's source; "" where reports name none

}
