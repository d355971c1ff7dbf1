#pragma once
#include "engine/core/describe.h"

namespace player_data {
using namespace engine;

// How far one property of the quest and achievement engines has come.
class Progress : public Object {
    RECORD(Progress)
    Progress() = default;
    Progress(int propertyId, int value) : propertyId(propertyId), progressValue(value) {}
    static Ref<Progress> NotReadyProgress(int propertyId) { return Make<Progress>(propertyId, -1); }

    bool IsReadyToUse() const { return progressValue >= 0; }
    int GetProgressValue() const;  // raises while not ready
    void SetProgressValue(int value);

    FIELD(int, propertyId) = 0;
    FIELD(int, progressValue) = 0;
};
using Progresses = std::vector<Ref<Progress>>;
Ref<Progress> FindProgress(const Progresses& progresses, int propertyId);  // the first, or none
void AddProgress(Progresses& progresses, Ref<Progress> progress);  // one for each property: a second sets the first

struct DailyQuestStatus {
    RECORD(DailyQuestStatus)
    FIELD(int, questId) = 0;
    FIELD(bool, isClaimed) = false;
    FIELD(bool, isUnlock) = false;
};

// One day's quests.
class DailyQuestData : public Object {
    RECORD(DailyQuestData)
    void AddProgress(Ref<Progress> progress) {
        if (progress) progresses.push_back(std::move(progress));
    }
    Ref<Progress> FindProgress(int propertyId) const { return player_data::FindProgress(progresses, propertyId); }
    bool AnyUnlockedQuestNotClaimed() const;
    bool HasClaimAnyQuest() const;     // the master quest doesn't count
    int GetListQuestUnlocked() const;  // how many
    bool IsClaimed(int questId) const { return questStatuses.At(std::to_string(questId)).isClaimed; }
    bool IsCanClaim(int questId) const { return questStatuses.At(std::to_string(questId)).isUnlock; }
    bool IsWaiting(int questId) const;  // fulfilled, and not claimed
    void ClaimDailyQuest(int questId);
    bool IsClaimedMasterQuest() const { return masterQuestStatus.isClaimed; }
    bool IsUnlockMasterQuest() const { return masterQuestStatus.isUnlock; }
    void ClaimMasterQuest() { masterQuestStatus.isClaimed = true; }

    FIELD(int, lastRefreshTimeInSeconds) = 0;
    FIELD(std::vector<int>, questIds);
    FIELD(int, masterQuestId) = 0;
    FIELD(Progresses, progresses);
    FIELD(OrderedMap<DailyQuestStatus>, questStatuses);  // by quest id
    FIELD(DailyQuestStatus, masterQuestStatus);
    FIELD(bool, isNewDailyQuest) = true;  // still to be pointed out
};

struct AchievementItemData {
    RECORD(AchievementItemData)
    FIELD(int, achievementId) = 0;
    FIELD(bool, isClaimed) = false;
    FIELD(bool, isUnlock) = false;
};

class AchievementData : public Object {
    RECORD(AchievementData)
    void AddProgress(Ref<Progress> progress) { player_data::AddProgress(progresses, std::move(progress)); }
    Ref<Progress> FindProgress(int propertyId) const { return player_data::FindProgress(progresses, propertyId); }
    AchievementItemData& GetAchievementItemData(int id);

    FIELD(Progresses, progresses);
    FIELD(OrderedMap<AchievementItemData>, achievementItemDatas);
};

// A tombstone: where a hero fell and left soul behind.
class DeathLocation : public Object {
    RECORD(DeathLocation)
    DeathLocation() = default;
    DeathLocation(int id, int dungeonId, float x, int soul) : id(id), dungeonId(dungeonId), x(x), soul(soul) {}

    FIELD(int, id) = 0;
    FIELD(int, dungeonId) = 0;
    FIELD(float, x) = 0;
    FIELD(int, soul) = 0;
    MIRROR(Id, id)
    MIRROR(DungeonId, dungeonId)
    MIRROR(X, x)
    MIRROR(Soul, soul)
};

class HellModeData : public Object {
    RECORD(HellModeData)
    Ref<DeathLocation> AddDeathLocation(int dungeonId, float x, int soul);
    std::vector<Ref<DeathLocation>> FindDeathLocationsOfDungeon(int dungeonId) const;
    bool RemoveDeathLocation(int id);
    Ref<DeathLocation> FirstToCrumble() const;  // the oldest, but an empty one before any that holds soul
    void Crumble();                             // that one, and remembers it if soul is lost with it

    FIELD(int, id) = 0;  // the last one given
    FIELD(std::vector<Ref<DeathLocation>>, deathLocations);
    FIELD(Ref<DeathLocation>, lastestRemovedLocation);
};

ENUM(ValueName, Attack = 0, Def, Soul, Hp)

// The most that a hero ever had. Compare a copy from before a change to feed achievements.
class HighestValueData : public Object {
    RECORD(HighestValueData)
    void PutValue(ValueName name, double value);  // kept only if higher
    float GetValue(ValueName name) const;
    Ref<HighestValueData> Clone() const;

    FIELD(OrderedMap<double>, highestValues);
};

// Local notifications that are scheduled now.
class NotificationData : public Object {
    RECORD(NotificationData)
    FIELD(int, idCounter) = 0;
    FIELD(std::vector<int>, idsOfNotificationInUsed);
};

}
