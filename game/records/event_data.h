#pragma once
#include "engine/core/describe.h"
#include <limits>

// What a hero keeps of the daily challenge and the live events.
namespace live {
using namespace engine;

struct DailyChallengeRecord {
    RECORD(DailyChallengeRecord)
    FIELD(int, round) = 0;
    FIELD(int, enemiesDefeated) = 0;
    FIELD(int, battleTime) = 0;  // seconds
};
struct DailyChallengeProgress {
    RECORD(DailyChallengeProgress)
    FIELD(int, battleCount) = 0;
    FIELD(int, roundPassed) = 0;
    FIELD(std::int64_t, totalPlayTime) = 0;
    FIELD(DailyChallengeRecord, highestRecord);
};
class DailyChalllengeData : public Object {
    RECORD(DailyChalllengeData)
    FIELD(int, entryCount) = 0;
    FIELD(int, lastTimePlay) = 0;
    FIELD(OrderedMap<DailyChallengeProgress>, progresses);  // by the difficulty's name
};

// Event war: tokens are collected, never spent.
struct TokenLogData {
    RECORD(TokenLogData)
    FIELD(int, maxTokenAdded) = 0;
    FIELD(int, minTokenAdded) = INT32_MAX;
};
struct WarTokenData {
    RECORD(WarTokenData)
    FIELD(int, token) = 0;
    FIELD(TokenLogData, tokenLogData);
    void AddToken(int amount);  // its magnitude
};
struct EventWarRewardData {
    RECORD(EventWarRewardData)
    FIELD(int, timeGenerate) = 0;
    FIELD(std::vector<int>, claimedRewards);
};
class EventWarData : public Object {
    RECORD(EventWarData)
    EventWarData() = default;
    explicit EventWarData(std::string id) : eventId(std::move(id)) {}

    FIELD(std::string, eventId) = "_old";
    FIELD(Ref<DailyChalllengeData>, dailyChalllengeData) = Make<DailyChalllengeData>();
    FIELD(WarTokenData, tokenData);
    FIELD(EventWarRewardData, rewardData);
    FIELD(int, lastTimeInteract) = 0;
};

class EventLoginData : public Object {
    RECORD(EventLoginData)
    FIELD(int, timeGenerate) = 0;
    FIELD(int, lastClaimDay) = 0;
    FIELD(int, lastTimeClaim) = 0;
};

// Winter event
class XmasLoginData : public Object {
    RECORD(XmasLoginData)
    FIELD(int, timeGenerate) = 0;
    FIELD(int, lastClaimDay) = 0;
    FIELD(int, lastTimeClaim) = 0;
    FIELD(int, activatedLv) = -1;  // the hero's level that chose the rewards
    FIELD(int, continousDayCount) = 0;
};
class XmasOnlineData : public Object {
    RECORD(XmasOnlineData)
    FIELD(int, timeGenerate) = 0;
    FIELD(int, activatedLv) = -1;
    FIELD(int, lastTimeClaim) = 0;
    FIELD(float, timeToClaim) = std::numeric_limits<float>::max();
    FIELD(OrderedMap<int>, progress);  // gifts claimed, by day
};
class XmasWarData : public Object {
    RECORD(XmasWarData)
    FIELD(int, timeGenerate) = 0;
    FIELD(std::vector<int>, claimedMilestones);
    FIELD(OrderedMap<int>, questProgress);
    FIELD(int, totalPoints) = 0;
};
class XmasEventData : public Object {
    RECORD(XmasEventData)
    FIELD(Ref<XmasLoginData>, loginData) = Make<XmasLoginData>();
    FIELD(Ref<XmasOnlineData>, onlineData) = Make<XmasOnlineData>();
    FIELD(Ref<XmasWarData>, warData) = Make<XmasWarData>();
};

// First anniversary
class FirstAnniversaryLoginData : public Object {
    RECORD(FirstAnniversaryLoginData)
    FIELD(int, timeGenerate) = 0;
    FIELD(int, lastClaimDay) = 0;
    FIELD(int, lastTimeClaim) = 0;
    FIELD(int, activatedLv) = -1;
    FIELD(int, continousDayCount) = 0;
};
class FirstAnniversaryQuestProgress : public Object {
    RECORD(FirstAnniversaryQuestProgress)
    FIELD(int, id) = 1;
    FIELD(int, progress) = 0;
    FIELD(bool, hasClaimed) = false;
};
struct QuestInfo {
    RECORD(QuestInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, questType);
    FIELD(int, require) = 0;
    FIELD(int, crystal) = 0;
};
struct ClaimQuestLog {
    RECORD(ClaimQuestLog)
    FIELD(int, questId) = 0;
    FIELD(int, continuousDayCount) = 0;
    FIELD(int, lastTimeClaim) = 0;
};
class FirstAnniversaryQuestData : public Object {
    RECORD(FirstAnniversaryQuestData)
    FIELD(std::vector<Ref<FirstAnniversaryQuestProgress>>, progresses);  // the last is the current one
    FIELD(std::vector<QuestInfo>, questInfos);
    FIELD(std::vector<ClaimQuestLog>, claimQuestLogs);
};

}
