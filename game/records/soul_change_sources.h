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

struct Methods {
    // As the analytics services know it, "Reward.LevelUp". A source that they don't know is logged and gives no text.
    static std::string Value(SoulChangeSources source);
    static std::string Value(RewardReason reason);  // of its source; "" for a reward whose source isn't reported
};

}
