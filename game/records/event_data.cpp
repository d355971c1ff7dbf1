/*
 * Counts and records what a hero does in the daily challenge and the live events. A finished run
 * enters through AddLocalResult, which raises the totals of its difficulty and then compares the
 * run with the best one. Claims store their time, and the next claim reads it to tell whether a
 * row of days goes on, so the order of steps inside the claim methods matters. Sums that could
 * outgrow an int are formed in 64 bits and then saturated.
 */
#include "game/records/event_data.h"
#include "engine/core/lists.h"
#include "game/app/time_utils.h"
#include "game/records/item_info.h"
#include "game/records/saturated.h"

namespace live {
using app::TimeUtils;
using config::ScenarioDifficulty;
using player_data::Saturated;

// ---- The daily challenge

static int Sign(int a, int b) { return (a > b) - (a < b); }

// The weights rank the criteria: rounds outweigh enemies, and enemies outweigh time. The times are
// swapped because the shorter one wins. Round 5 with 40 enemies in 90 seconds against round 5 with
// 42 in 100 gives 0 - 10 + 1 = -9, so the other run is ahead.
int DailyChallengeRecord::CompareTo(const DailyChallengeRecord& other) const {
    return 100 * Sign(round, other.round) + 10 * Sign(enemiesDefeated, other.enemiesDefeated) +
           Sign(other.battleTime, battleTime);
}

void DailyChallengeData::OnEnterChallenge() {
    ++entryCount;
    // The maximum keeps the time from moving back when the clock was set back.
    lastTimePlay = std::max(lastTimePlay, TimeUtils::CurrentTimeInSecond());
}

// OnEnterChallenge doesn't do this itself, so call it before entryCount is read or raised on a new
// day.
void DailyChallengeData::ResetEntry() {
    if (TimeUtils::IsThroughNewDay(lastTimePlay, TimeUtils::CurrentTimeInSecond())) entryCount = 0;
}

// Creates an entry with zeros for a difficulty not seen before. The reference leads into the map,
// so changes through it are kept.
DailyChallengeProgress& DailyChallengeData::GetProgress(ScenarioDifficulty difficulty) {
    return progresses[ToText(difficulty)];
}

void DailyChallengeData::AddLocalResult(ScenarioDifficulty difficulty, const DailyChallengeRecord& run) {
    DailyChallengeProgress& progress = GetProgress(difficulty);
    ++progress.battleCount;
    progress.roundPassed += run.round;
    progress.totalPlayTime += run.battleTime;
    UpdateHighestRecord(difficulty, run);
}

void DailyChallengeData::UpdateHighestRecord(ScenarioDifficulty difficulty, const DailyChallengeRecord& record) {
    DailyChallengeRecord& best = GetProgress(difficulty).highestRecord;
    // A tie keeps the older record. A run without rounds or enemies doesn't replace a fresh
    // record.
    if (best.CompareTo(record) < 0) best = record;
}

// ---- The event war and its login

void WarTokenData::AddToken(int amount) {
    token = Saturated(token + std::abs(std::int64_t(amount)));
    tokenLogData.maxTokenAdded = std::max(tokenLogData.maxTokenAdded, amount);
    // The minimum starts at INT32_MAX so that the first amount can replace it: after 5 and then 3
    // the log holds a maximum of 5 and a minimum of 3.
    tokenLogData.minTokenAdded = std::min(tokenLogData.minTokenAdded, amount);
}

void EventWarRewardData::ClaimReward(int id) { AddOnce(claimedRewards, id); }

void EventWarData::OnInteracted() { lastTimeInteract = std::max(lastTimeInteract, TimeUtils::CurrentTimeInSecond()); }

// ---- Seasons

void SeasonLoginData::ClaimReward(int day) {
    // Has to come before lastTimeClaim is set, as it measures from the previous claim. Afterwards
    // the row would never look broken.
    UpdateContinuousDayCount();
    // IsClaimedReward compares with this day, so after claiming day 5 the days 1 to 4 count as
    // claimed too.
    lastClaimDay = day;
    lastTimeClaim = TimeUtils::CurrentTimeInSecond();
}
void SeasonLoginData::UpdateContinuousDayCount() {
    // After a claim on Monday at 15:00 the deadline is Wednesday 00:00: a claim on Tuesday goes on
    // with the row, one on Wednesday afternoon begins again at 1.
    const Date deadline = TimeUtils::ParseToDateTime(lastTimeClaim).Midnight().AddDays(2);
    const bool isBroken = continousDayCount < 1 || TimeUtils::CurrentTime() > deadline;
    continousDayCount = isBroken ? 1 : continousDayCount + 1;
}

void XmasOnlineData::ClaimReward() {
    // Set first because GetLastDay derives the day from it; otherwise the gift would be counted
    // under the day of the previous claim.
    lastTimeClaim = TimeUtils::CurrentTimeInSecond();
    ++progress[std::to_string(GetLastDay())];
}
int XmasOnlineData::GetLastDay() const { return TimeUtils::DayNumber(lastTimeClaim); }
int XmasOnlineData::GetClaimedCount(int day) const {
    // Find leaves the map as it is, where the index operator would add an entry for a day without
    // gifts.
    auto* count = progress.Find(std::to_string(day));
    return count ? *count : 0;
}

void XmasWarData::ClaimMilestone(int id) { AddOnce(claimedMilestones, id); }
// Both numbers are added to what is there, so pass the increase and not the new total.
void XmasWarData::UpdateQuestProgress(int questId, int points, int count) {
    int& counted = questProgress[std::to_string(questId)];
    counted = Saturated(std::int64_t(counted) + count);
    totalPoints = Saturated(std::int64_t(totalPoints) + points);
}

// ---- The anniversary's quests

Ref<player_data::ItemInfo> QuestInfo::GetReward() const {
    return Make<player_data::ItemInfo>(player_data::ItemType::Crystal, crystal, 1);
}

void ClaimQuestLog::Claim(int time) {
    // Calendar days count, not hours: 23:50 and 00:10 of the next day are one day apart. Claims on
    // days 10 and 11 make a row of 2, on days 10 and 12 the count returns to 1. A time of 0 means
    // no claim yet.
    const bool goesOn = lastTimeClaim != 0 && TimeUtils::DayNumber(time) - TimeUtils::DayNumber(lastTimeClaim) <= 1;
    continuousDayCount = goesOn ? continuousDayCount + 1 : 1;
    lastTimeClaim = time;
}

// An empty list begins with quest 1, which also happens at the first request after
// UpdateListQuest.
Ref<FirstAnniversaryQuestProgress> FirstAnniversaryQuestData::GetQuestProgress() {
    if (progresses.empty()) UpdateNewQuest(1);
    return progresses.back();
}
// Returns null for a number outside the chain. The pointer leads into questInfos and must not be
// kept across UpdateListQuest.
const QuestInfo* FirstAnniversaryQuestData::GetQuestInfo(int number) const {
    auto found = std::ranges::find(questInfos, number, &QuestInfo::id);
    return found == questInfos.end() ? nullptr : &*found;
}
void FirstAnniversaryQuestData::UpdateListQuest(std::vector<QuestInfo> chain) {
    questInfos = std::move(chain);
    progresses.clear();
}
// A new log starts with zeros, so its first claim makes a row of 1. Use the reference at once:
// adding a log for another quest can move the vector's elements.
ClaimQuestLog& FirstAnniversaryQuestData::GetClaimLog(int questNumber) {
    auto found = std::ranges::find(claimQuestLogs, questNumber, &ClaimQuestLog::questId);
    return found == claimQuestLogs.end() ? claimQuestLogs.emplace_back(ClaimQuestLog{questNumber}) : *found;
}

}
