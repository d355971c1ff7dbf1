#pragma once
#include "game/records/gift_a_day.h"
#include "game/records/scenario_difficulty.h"
#include <algorithm>
#include <limits>

namespace player_data {
class ItemInfo;
}

// What a hero keeps of the daily challenge and the live events.
namespace live {
using namespace engine;

struct DailyChallengeRecord {
    RECORD(DailyChallengeRecord)
    FIELD(int, round) = 0;
    FIELD(int, enemiesDefeated) = 0;
    FIELD(int, battleTime) = 0;                              // seconds
    int CompareTo(const DailyChallengeRecord& other) const;  // above 0: this run went further
};
struct DailyChallengeProgress {
    RECORD(DailyChallengeProgress)
    FIELD(int, battleCount) = 0;
    FIELD(int, roundPassed) = 0;  // the sum over all runs
    FIELD(std::int64_t, totalPlayTime) = 0;
    FIELD(DailyChallengeRecord, highestRecord);
};
class DailyChallengeData : public Object {
    RECORD(DailyChallengeData)
    FIELD(int, entryCount) = 0;  // of the day
    FIELD(int, lastTimePlay) = 0;
    FIELD(OrderedMap<DailyChallengeProgress>, progresses);  // by the difficulty's name

    void OnEnterChallenge();
    void ResetEntry();  // on a later day than that of the last entry
    DailyChallengeProgress& GetProgress(config::ScenarioDifficulty difficulty);
    void AddLocalResult(config::ScenarioDifficulty difficulty, const DailyChallengeRecord& run);
    void UpdateHighestRecord(config::ScenarioDifficulty difficulty, const DailyChallengeRecord& record);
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
    bool IsClaimedReward(int id) const { return std::ranges::count(claimedRewards, id) > 0; }
    void ClaimReward(int id);  // counts once
};
class EventWarData : public Object {
    RECORD(EventWarData)
    EventWarData() = default;
    explicit EventWarData(std::string id) : eventId(std::move(id)) {}
    void OnInteracted();  // now

    FIELD(std::string, eventId) = "_old";
    FIELD(Ref<DailyChallengeData>, dailyChalllengeData) = Make<DailyChallengeData>();
    FIELD(WarTokenData, tokenData);
    FIELD(EventWarRewardData, rewardData);
    FIELD(int, lastTimeInteract) = 0;
};

class EventLoginData : public GiftADay {
    RECORD(EventLoginData, GiftADay)
    FIELD(int, lastClaimDay) = 0;
    void ClaimReward(int day) {
        lastClaimDay = day;
        NoteGift();
    }
};

// The login of a season, whose rewards follow the level at which the hero first met it.
class SeasonLoginData : public Object {
    RECORD(SeasonLoginData)
    FIELD(int, timeGenerate) = 0;
    FIELD(int, lastClaimDay) = 0;
    FIELD(int, lastTimeClaim) = 0;
    FIELD(int, activatedLv) = -1;
    FIELD(int, continousDayCount) = 0;

    void ClaimReward(int day);
    bool IsClaimedReward(int day) const { return lastClaimDay >= day; }

private:
    void UpdateContinuousDayCount();  // begins again once a whole day was missed
};

// Winter event
class XmasLoginData : public SeasonLoginData {
    RECORD(XmasLoginData, SeasonLoginData)
};
class XmasOnlineData : public Object {
    RECORD(XmasOnlineData)
    FIELD(int, timeGenerate) = 0;
    FIELD(int, activatedLv) = -1;
    FIELD(int, lastTimeClaim) = 0;
    FIELD(float, timeToClaim) = std::numeric_limits<float>::max();  // seconds until the next gift
    FIELD(OrderedMap<int>, progress);                               // gifts claimed, by day

    void ClaimReward();
    int GetLastDay() const;
    int GetClaimedCount(int day) const;
    bool IsValidNextTime() const { return timeToClaim < 2147483648.0f; }  // a countdown was set
    void UpdateTimeToClaim(float delta) {
        if (timeToClaim > 0) timeToClaim += delta;
    }
};
class XmasWarData : public Object {
    RECORD(XmasWarData)
    FIELD(int, timeGenerate) = 0;
    FIELD(std::vector<int>, claimedMilestones);
    FIELD(OrderedMap<int>, questProgress);
    FIELD(int, totalPoints) = 0;

    bool IsClaimedMilestone(int id) const { return std::ranges::count(claimedMilestones, id) > 0; }
    void ClaimMilestone(int id);  // counts once
    void UpdateQuestProgress(int questId, int points, int count);
};
class XmasEventData : public Object {
    RECORD(XmasEventData)
    FIELD(Ref<XmasLoginData>, loginData) = Make<XmasLoginData>();
    FIELD(Ref<XmasOnlineData>, onlineData) = Make<XmasOnlineData>();
    FIELD(Ref<XmasWarData>, warData) = Make<XmasWarData>();
};

// First anniversary
class FirstAnniversaryLoginData : public SeasonLoginData {
    RECORD(FirstAnniversaryLoginData, SeasonLoginData)
};
class FirstAnniversaryQuestProgress : public Object {
    RECORD(FirstAnniversaryQuestProgress)
    FirstAnniversaryQuestProgress() = default;
    explicit FirstAnniversaryQuestProgress(int questId) : id(questId) {}
    FIELD(int, id) = 1;
    FIELD(int, progress) = 0;
    FIELD(bool, hasClaimed) = false;
};
ENUM(QuestType, KILL_MONSTER = 0, UPGRADE_EQUIPMENT, SPEND_SOUL, SPEND_CRYSTAL, PLAY_ADVENTURE, OPEN_CARD, FIGHT_ARENA,
     PLAY_TOWER)
struct QuestInfo {
    RECORD(QuestInfo)
    FIELD(int, id) = 0;  // its number in the chain, from 1 on
    FIELD(std::string, questType);
    FIELD(int, require) = 0;
    FIELD(int, crystal) = 0;
    QuestType GetQuestType() const { return ToEnum(questType, QuestType::KILL_MONSTER); }
    Ref<player_data::ItemInfo> GetReward() const;
};
struct ClaimQuestLog {
    RECORD(ClaimQuestLog)
    FIELD(int, questId) = 0;
    FIELD(int, continuousDayCount) = 0;
    FIELD(int, lastTimeClaim) = 0;
    void Claim(int time);
};
class FirstAnniversaryQuestData : public Object {
    RECORD(FirstAnniversaryQuestData)
    FIELD(std::vector<Ref<FirstAnniversaryQuestProgress>>, progresses);  // the last is the current one
    FIELD(std::vector<QuestInfo>, questInfos);
    FIELD(std::vector<ClaimQuestLog>, claimQuestLogs);

    Ref<FirstAnniversaryQuestProgress> GetQuestProgress();  // the current one
    const QuestInfo* GetQuestInfo(int number) const;
    void UpdateListQuest(std::vector<QuestInfo> chain);  // begins a new one
    void UpdateNewQuest(int number) { progresses.push_back(Make<FirstAnniversaryQuestProgress>(number)); }
    ClaimQuestLog& GetClaimLog(int questNumber);
    void ClaimRewardQuest(int questNumber, int time) { GetClaimLog(questNumber).Claim(time); }
};

}
