/*
 * Turns a MetricName into the dotted text that the services receive. Value first looks for the
 * member in the table of exceptions, then takes the member's own name and puts a dot after the
 * family it begins with. A member that fits neither raises an error.
 */
#include "game/analytics/metric_name.h"

namespace services {

// A name is its family, a dot and the rest of the member's name, but for these.
static constexpr std::pair<MetricName, const char*> irregular[] = {
    {MetricName::PlayerProgressionLevelUpDetail, "PlayerProgression.LevelUp.Detail"},
    {MetricName::CoreLoopArenaHighestRank, "Coreloop.ArenaHighestRank"},
    {MetricName::ShopAndIapShowPackageBundle, "ShopAndIap.ShopAndIapShowPackageBundle"},
    {MetricName::ShopAndIapWatchVod, "ShopAndIap.ShopAndIapWatchVod"},
    {MetricName::TutorialHubLevelEnhanceItem, "Tutorial.HubLevel.EnhanceItem"},
    {MetricName::TutorialHubLevelUpgradeSkill, "Tutorial.HubLevel.UpgradeSkill"},
    {MetricName::SocialAskForRateShow, "Social.AskForRate.Show"},
    {MetricName::SocialAskForRateRate5Star, "Social.AskForRate.Rate5Star"},
    {MetricName::FeatureXmasOnline, "Feature.OnlineGift"},
    {MetricName::FeatureXmasWar, "Feature.SnowWar"},
    {MetricName::FeatureXmasLogin, "Feature.LoginEvent"},
};

// Matching is case-sensitive: CoreLoopArenaHighestRank, with its capital L, does not begin with
// "Coreloop" and needs its entry among the exceptions. No family is the beginning of another, so
// their order does not matter.
static constexpr std::string_view families[] = {
    "General", "PlayerProgression", "Coreloop",       "ShopAndIap", "Tutorial",
    "Social",  "Feature",           "CrossPromotion", "Ancient",    "Marketing"};

std::string MetricNameMethods::Value(MetricName name) {
    for (auto& [member, text] : irregular)
        if (member == name) return text;
    // GeneralStartGame begins with "General", so the dot goes in at index 7 and gives
    // "General.StartGame".
    std::string text = engine::ToText(name);
    for (auto family : families)
        if (text.starts_with(family)) return text.insert(family.size(), ".");
    engine::Raise(engine::ErrorKind::MissingKey, "the event " + text + " has no family");
}

}
