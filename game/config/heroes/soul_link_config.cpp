/*
 * Finds the bonus of a hero and the milestones his power has reached. OnMapValue sorts all
 * milestones by threshold before it splits them by hero, so each hero's list is ascending, and the
 * three milestone lookups depend on that order.
 */
#include "game/config/heroes/soul_link_config.h"
#include "game/config/reading/rows.h"

namespace config {

static const Tables<SoulLinkConfig> tables;

void SoulLinkConfig::OnMapValue(std::string_view) {
    for (auto& milestone : SortedBy(&SoulLinkMilestone::powerThreshold, milestones))
        milestonesOf[milestone->characterId].push_back(milestone);
}
Ref<SoulLinkBonusInfo> SoulLinkConfig::FindBonusInfo(SoulLinkBonusType type) const {
    for (auto& [key, info] : bonusInfos)
        if (info->BonusType() == type) return info;
    return {};
}
Ref<SoulLinkBonusInfo> SoulLinkConfig::FindBonusInfo(int characterId) const {
    for (auto& [key, info] : bonusInfos)
        if (info->characterId == characterId) return info;
    return {};
}
// Keeps the last threshold not above the power: with 100, 200 and 300, a power of 250 gives 200,
// and FindNextMilestone gives 300. Below 100 the result is empty.
Ref<SoulLinkMilestone> SoulLinkConfig::FindMilestone(int characterId, int power) const {
    Ref<SoulLinkMilestone> reached;
    for (auto& milestone : ListOf(milestonesOf, characterId))
        if (milestone->powerThreshold <= power) reached = milestone;
    return reached;
}
Ref<SoulLinkMilestone> SoulLinkConfig::FindNextMilestone(int characterId, int power) const {
    // The list ascends, so the first threshold above the power is the nearest.
    for (auto& milestone : ListOf(milestonesOf, characterId))
        if (milestone->powerThreshold > power) return milestone;
    return {};
}
Ref<SoulLinkMilestone> SoulLinkConfig::GetLowestMilestone(int characterId) const {
    auto& milestones = ListOf(milestonesOf, characterId);
    return milestones.empty() ? nullptr : milestones.front();
}

}
