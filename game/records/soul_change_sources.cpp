/*
 * Turns a source of soul or crystals, or the reason of a reward, into the dotted text that reports
 * use. Two constant tables do the work: one names sources, the other leads from a reward's reason
 * to its source. A reason therefore takes two steps, reason to source and source to text, and the
 * second step is the same lookup that callers with a source use directly. Nothing is kept between
 * calls.
 */
#include "game/records/soul_change_sources.h"
#include "engine/core/log.h"

namespace player_data {

using enum SoulChangeSources;

// The part before the dot groups the sources. RuneCombination, RuneSelling, TutorialPrepare,
// TutorialReward and DailyQuest have no row here, so asking for their text logs a warning and
// gives "". A new enumerator needs its own row to be named in reports.
static constexpr std::pair<SoulChangeSources, const char*> texts[] = {
    {DungeonHellModeDeath, "Dungeon.HellModeDeath"},
    {DungeonEnd, "Dungeon.End"},
    {ChallengeEnd, "Challenge.End"},

    {Achievement, "Reward.Achievement"},
    {DailyLogin, "Reward.DailyLogin"},
    {LevelUp, "Reward.LevelUp"},
    {GiftCode, "Reward.GiftCode"},
    {FacebookLogin, "Reward.FacebookLogin"},
    {FacebookInvite, "Reward.FacebookInvite"},
    {FacebookJoin, "Reward.FacebookJoin"},
    {FacebookLike, "Reward.FacebookLike"},
    {FacebookShare, "Reward.FacebookShare"},
    {StarChest, "Reward.StarChest"},
    {FirstAnniversaryLogin, "Reward.FirstAnniversaryLogin"},
    {XmasLogin, "Reward.XmasLogin"},
    {XmasOnline, "Reward.XmasOnline"},
    {XmasWar, "Reward.XmasWar"},
    {Campaign, "Reward.Campaign"},
    {EventWar, "Reward.EventWar"},
    {EventLogin, "Reward.EventLogin"},

    {CrystalProduct, "Shop.CrystalProduct"},
    {LevelUpPackage, "Shop.LevelUpPackage"},
    {BundlePackage, "Shop.BundlePackage"},
    {Vendor, "Shop.Vendor"},
    {Soul, "Shop.Soul"},
    {Special, "Shop.Special"},
    {Stamina, "Shop.Stamina"},
    {Treasure, "Shop.Treasure"},
    {Subscription, "Shop.Subscription"},
    {SellEquipment, "Shop.SellEquipment"},
    {BuyFromShop, "Shop.BuyFromShop"},
    {FirstTopUp, "Shop.FirstTopUp"},
    {EventTokenProduct, "Shop.EventTokenProduct"},

    {EnhanceEquipment, "Core.EnhanceEquipment"},
    {SalvageItem, "Craft.SalvageItem"},
    {CraftItem, "Craft.CraftItem"},
    {CraftInitReward, "Craft.InitReward"},
    {DataInitialization, "System.DataInitialization"},
};

// Several reasons may share one source: DailyLogin and DailyLoginBonusReward both end as
// "Reward.DailyLogin". Having a row here doesn't yet give a text: ClaimDailyQuest leads to
// DailyQuest, which has no row in the first table.
static constexpr std::pair<RewardReason, SoulChangeSources> sourcesOfRewards[] = {
    {RewardReason::ClaimAchievement, Achievement},
    {RewardReason::DailyLogin, DailyLogin},
    {RewardReason::DailyLoginBonusReward, DailyLogin},
    {RewardReason::LevelUp, LevelUp},
    {RewardReason::GiftCode, GiftCode},
    {RewardReason::FacebookInvite, FacebookInvite},
    {RewardReason::FacebookJoin, FacebookJoin},
    {RewardReason::FacebookLike, FacebookLike},
    {RewardReason::FacebookShare, FacebookShare},
    {RewardReason::StarChest, StarChest},
    {RewardReason::Tutorial, TutorialReward},
    {RewardReason::TutorialPrepare, TutorialPrepare},
    {RewardReason::ClaimDailyQuest, DailyQuest},
    {RewardReason::ClaimMasterQuest, DailyQuest},
    {RewardReason::ClaimCampaignQuest, Campaign},
    {RewardReason::FirstAnniversaryLogin, FirstAnniversaryLogin},
    {RewardReason::XmasLogin, XmasLogin},
    {RewardReason::XmasWar, XmasWar},
    {RewardReason::EventWar, EventWar},
    {RewardReason::EventLogin, EventLogin},

    {RewardReason::DungeonEnd, DungeonEnd},
    {RewardReason::Challenge, ChallengeEnd},
    {RewardReason::SalvageItem, SalvageItem},
    {RewardReason::CraftInitReward, CraftInitReward},

    {RewardReason::CrystalProduct, CrystalProduct},
    {RewardReason::SoulProduct, Soul},
    {RewardReason::StaminaProduct, Stamina},
    {RewardReason::SpecialPackage, Special},
    {RewardReason::EventTokenProduct, EventTokenProduct},
    {RewardReason::LevelUpPackage, LevelUpPackage},
    {RewardReason::SubscriptionPackage, Subscription},
    {RewardReason::FirstTopUp, FirstTopUp},
    {RewardReason::BundlePackage, FirstTopUp},
    {RewardReason::ShopTreasure, Treasure},
    {RewardReason::ShopVendor, Vendor},
};

// Searches from the top, so the first row with the source decides. The tables are short and need
// no order.
std::string SourceText(SoulChangeSources source) {
    for (auto& [known, text] : texts)
        if (known == source) return text;
    // ToText gives the enumerator for the log, so that the row to add can be told from the
    // message.
    engine::LogWarning("Undefined string value for SoulChangeSources: {}", engine::ToText(source));
    return "";
}

// RewardReason::SoulProduct, for example, gives Soul and then "Shop.Soul".
std::string SourceText(RewardReason reason) {
    for (auto& [known, source] : sourcesOfRewards)
        if (known == reason) return SourceText(source);
    // A reason without a row ends here silently, whereas a reason whose source lacks a text has
    // logged a warning on the way.
    return "";
}

}
