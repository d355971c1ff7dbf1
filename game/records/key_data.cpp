/*
 * Keeps amounts that refill with time up to a cap, and on top of them the video points and tickets
 * of a hero. No timer runs: reading an amount first books the whole units that are due since the
 * last recovery time, then adds the started part of the next unit to the result only. Reading
 * therefore changes the record, which is why most helpers take a hero that is not const.
 */
#include "game/records/character_data.h"
#include "game/records/saturated.h"
#include "game/app/time_utils.h"
#include "game/records/bought_data.h"
#include <charconv>
#include <cmath>
#include "engine/core/log.h"

namespace player_data {

void BaseKeyData::SetupConfig(int newMax, int intervalInSeconds) {
    maxKey = newMax;
    interval = intervalInSeconds;
}
void BaseKeyData::SetCurrentKey(int value) {
    curKey = float(std::max(value, 0));
    Log("set current: {}", value);
}
// With a cap of 5, 3 stored and 2 due, adding 4 gives 5 + 4 = 9. Only the refill is capped, not
// what is added.
void BaseKeyData::AddKey(int value) {
    CurrentKeyNow();  // what has refilled by now would be lost to the cap with the amount on top
    curKey += std::abs(float(value));
}
void BaseKeyData::ConsumeKey(int value) { curKey = std::max(curKey - std::abs(float(value)), 0.0f); }

std::int64_t BaseKeyData::AutoRecoverKey(std::int64_t now, int max, int seconds) {
    std::int64_t last = 0;
    // A text that doesn't start with a number leaves last at 0, so all the time up to now counts
    // as waiting time.
    std::from_chars(lastTimeRecovery.data(), lastTimeRecovery.data() + lastTimeRecovery.size(), last);
    last = std::max<std::int64_t>(last, 0);
    if (last >= now || curKey >= float(max)) last = now;  // the clock may have been set back
    else if (seconds > 0) {
        std::int64_t refilled = (now - last) / seconds;
        // Moves on by whole intervals only, so the started one isn't lost: with last 100, now 250
        // and 60 seconds, 2 units are booked, last becomes 220 and 30 seconds remain.
        last += refilled * seconds;
        curKey = std::min(float(max), curKey + float(refilled));
    }
    lastTimeRecovery = std::to_string(last);
    return last;
}
float BaseKeyData::CurrentKey(std::int64_t utcNow, std::int64_t keyCapacity, std::int64_t intervalInSeconds) {
    std::int64_t last = AutoRecoverKey(utcNow, int(keyCapacity), int(intervalInSeconds));
    if (curKey >= float(keyCapacity)) return curKey;
    // The remainder as a fraction, 30 of 60 seconds being 0.5. It is not stored, since the next
    // call works it out again from last.
    float started = intervalInSeconds > 0 ? float(utcNow - last) / float(intervalInSeconds) : 0;
    return std::max(curKey + started, 0.0f);
}
float BaseKeyData::CurrentKeyNow() { return CurrentKey(app::TimeUtils::CurrentTimeInSecond(), maxKey, interval); }
int BaseKeyData::GetTimeToRecoveryNewKey() {
    float now = CurrentKeyNow();
    // At 2.5 units and 60 seconds each, (2 + 1 - 2.5) * 60 = 30 seconds are left.
    return now >= float(maxKey) ? 0 : Whole(std::nearbyint((std::trunc(now) + 1 - now) * float(interval)));
}
int BaseKeyData::GetTimeToRecoveryFull() {
    float now = CurrentKeyNow();
    return now >= float(maxKey) ? 0 : Whole((float(maxKey) - now) * float(interval));
}

int UserResourcesUtils::GetCurrentVideoTicket(MainCharacterData& hero) {
    return Whole(hero.videoTicket.CurrentKeyNow());
}
int UserResourcesUtils::GetCurrentVideoPoint(MainCharacterData& hero) {
    // Tickets count as points here. The sum is made in 64 bits, so it can't overflow before it is
    // narrowed.
    return Saturated(std::int64_t(Whole(hero.videoPoint.CurrentKeyNow())) + GetCurrentVideoTicket(hero));
}
int UserResourcesUtils::GetMaxVideoTicket(const MainCharacterData& hero) { return hero.videoTicket.maxKey; }
int UserResourcesUtils::GetMaxVideoPoint(const MainCharacterData& hero) { return hero.videoPoint.maxKey; }
int UserResourcesUtils::GetVideoPointRecoveryNewKeyTime(MainCharacterData& hero) {
    return hero.videoPoint.GetTimeToRecoveryNewKey();
}
int UserResourcesUtils::GetVideoPointRecoveryFullTime(MainCharacterData& hero) {
    return hero.videoPoint.GetTimeToRecoveryFull();
}
bool UserResourcesUtils::IsVideoTicketAvailable(MainCharacterData& hero) {
    return hero.videoTicket.CurrentKeyNow() >= 1;
}
void UserResourcesUtils::ConsumeVideoPoint(MainCharacterData& hero, int value) {
    // Tickets go first and points pay the rest: with 2 tickets, a value of 5 takes 2 tickets and 3
    // points.
    int tickets = std::min(GetCurrentVideoTicket(hero), value);
    hero.videoTicket.ConsumeKey(tickets);
    hero.videoPoint.ConsumeKey(value - tickets);
}
void UserResourcesUtils::ResetVideoPoint(MainCharacterData& hero) { hero.videoPoint.SetKeyToMax(); }
void UserResourcesUtils::ResetVideoTicket(MainCharacterData& hero) {
    const int left = GetCurrentVideoTicket(hero);
    // Limited by the free room and by what is still to come: with a cap of 5, 3 left and 10 to
    // come, 2 are brought and 8 remain. At or above the cap nothing changes.
    const int brought = std::min(hero.videoTicket.maxKey - left, hero.videoTicketsToCome);
    if (brought <= 0) return;
    hero.videoTicketsToCome -= brought;
    hero.videoTicket.SetCurrentKey(left + brought);
}

}
