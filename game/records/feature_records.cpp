/*
 * Keeps a player's records for quests, achievements, tombstones and best stats. Progress values
 * arrive through the AddProgress functions and are looked up by property id, while claim flags sit
 * in maps keyed by the id as text. HellModeData numbers tombstones from its own counter, and that
 * number later serves as their age when one has to crumble. HighestValueData holds one maximum per
 * stat name, which PutValue can raise but not lower.
 */
#include "game/records/feature_records.h"
#include <algorithm>

namespace player_data {

int Progress::GetProgressValue() const {
    // A negative value means not ready, as NotReadyProgress stores -1; zero counts as ready.
    if (!IsReadyToUse()) Raise(ErrorKind::InvalidOperation, "Progress is not ready to use");
    return progressValue;
}
void Progress::SetProgressValue(int value) {
    // Refusing negatives means that a progress, once ready, can't fall back to not ready through
    // this setter.
    if (value < 0) Raise(ErrorKind::InvalidOperation, "Value < 0 is not allowed");
    progressValue = value;
}
Ref<Progress> FindProgress(const Progresses& progresses, int propertyId) {
    for (auto& p : progresses)
        if (p->propertyId == propertyId) return p;
    return {};
}
void AddProgress(Progresses& progresses, Ref<Progress> progress) {
    if (!progress) Raise(ErrorKind::NullArgument, "Progress cannot be null");
    // The held object is changed in place, so whoever shares it sees the new value. If the
    // property is already held and the new progress isn't ready, GetProgressValue raises and the
    // held value stays; if it is not held, a progress that isn't ready is stored as it is.
    if (auto held = FindProgress(progresses, progress->propertyId))
        held->SetProgressValue(progress->GetProgressValue());
    else progresses.push_back(std::move(progress));
}

static bool Claimable(const DailyQuestStatus& status) { return status.isUnlock && !status.isClaimed; }
bool DailyQuestData::IsWaiting(int questId) const {
    // An unknown quest gives false here.
    auto* status = questStatuses.Find(std::to_string(questId));
    return status && Claimable(*status);
}
bool DailyQuestData::AnyUnlockedQuestNotClaimed() const {
    for (auto& [key, status] : questStatuses)
        if (Claimable(status)) return true;
    return Claimable(masterQuestStatus);
}
bool DailyQuestData::HasClaimAnyQuest() const {
    for (auto& [key, status] : questStatuses)
        if (status.isClaimed) return true;
    return false;
}
int DailyQuestData::GetListQuestUnlocked() const {
    int count = 0;
    // The flag adds 0 or 1, and claimed quests still count.
    for (auto& [key, status] : questStatuses) count += status.isUnlock;
    return count;
}
void DailyQuestData::ClaimDailyQuest(int questId) {
    // Matches the questId inside the status rather than the map key. An id that no status carries
    // changes nothing, and the unlock flag is not consulted.
    for (auto& [key, status] : questStatuses)
        if (status.questId == questId) {
            status.isClaimed = true;
            return;
        }
}

AchievementItemData& AchievementData::GetAchievementItemData(int id) {
    auto& item = achievementItemDatas[std::to_string(id)];
    // An entry made by the lookup above starts with id 0, so the id is written on each call.
    item.achievementId = id;
    return item;
}

Ref<DeathLocation> HellModeData::AddDeathLocation(int dungeonId, float x, int soul) {
    // The counter rises before use, so the first tombstone gets 1. Removal doesn't lower it, which
    // keeps a smaller id meaning an older tombstone.
    return deathLocations.emplace_back(Make<DeathLocation>(++id, dungeonId, x, soul));
}
std::vector<Ref<DeathLocation>> HellModeData::FindDeathLocationsOfDungeon(int dungeonId) const {
    std::vector<Ref<DeathLocation>> found;
    for (auto& location : deathLocations)
        if (location->dungeonId == dungeonId) found.push_back(location);
    return found;
}
bool HellModeData::RemoveDeathLocation(int id) {
    auto place =
        std::find_if(deathLocations.begin(), deathLocations.end(), [&](auto& location) { return location->id == id; });
    if (place == deathLocations.end()) return false;
    deathLocations.erase(place);
    return true;
}
Ref<DeathLocation> HellModeData::FirstToCrumble() const {
    // False sorts before true, so empty tombstones come first and the lowest id decides among
    // equals. With id 1 holding 50 soul and id 2 holding none, 2 goes first and then 1.
    auto order = [](const Ref<DeathLocation>& location) { return std::pair(location->soul > 0, location->id); };
    auto first = std::ranges::min_element(deathLocations, {}, order);
    return first == deathLocations.end() ? nullptr : *first;
}
void HellModeData::Crumble() {
    auto first = FirstToCrumble();
    if (!first) return;
    // The local Ref keeps the tombstone alive after it leaves the list, so its soul can still be
    // read. Losing an empty one leaves the remembered location as it was.
    RemoveDeathLocation(first->id);
    if (first->soul > 0) lastestRemovedLocation = first;
}

void HighestValueData::PutValue(ValueName name, double value) {
    auto key = ToText(name);
    // The first value for a name is stored whatever it is, even below zero; an equal one later
    // writes nothing.
    if (auto* held = highestValues.Find(key); !held || value > *held) highestValues[key] = value;
}
float HighestValueData::GetValue(ValueName name) const {
    auto* held = highestValues.Find(ToText(name));
    return held ? float(*held) : 0;
}
Ref<HighestValueData> HighestValueData::Clone() const {
    auto copy = Make<HighestValueData>();
    copy->highestValues = highestValues;
    return copy;
}

}
