// The day's entries: how many there are, what they cost, and the counters in the hero's record.
#include "game/online/raid/raid_entries.h"
#include "game/app/feature.h"
#include "game/app/time_utils.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include <algorithm>
#include <limits>

namespace online {
using player_data::BaseKeyData;
using player_data::CurrentHero;

// Only a new day and rewards refill it.
static BaseKeyData FullCounter(int count) {
    BaseKeyData counter;
    // The largest int as the refill time keeps the mere passing of hours from adding entries.
    counter.SetupConfig(count, std::numeric_limits<int>::max());
    counter.SetKeyToMax();
    return counter;
}

BaseKeyData RaidUtils::CreateDefaultEntryData(RaidDifficulty difficulty) {
    return FullCounter(GetMaxEntryCount(difficulty));
}
BaseKeyData RaidUtils::CreateDefaultDailyEntryData() { return FullCounter(GetMaxDailyEntry()); }

// ---- The hero's counters

BaseKeyData& GetEntryData(RaidData& raid, RaidDifficulty difficulty) {
    // The difficulty's text is the key in the record. A missing counter is made full at first use,
    // and the reference leads into the record, so callers change the hero's own data.
    const std::string name = ToText(difficulty);
    if (!raid.entries.Contains(name)) raid.entries[name] = RaidUtils::CreateDefaultEntryData(difficulty);
    return raid.entries[name];
}

static void SetUpCounters(RaidData& raid, RaidDifficulty difficulty) {
    GetEntryData(raid, difficulty);
    // A negative count marks a day's counter that was never set up. Zero means used up and is left
    // alone, or spent entries would come back.
    if (raid.dailyEntry.curKey < 0) raid.dailyEntry = RaidUtils::CreateDefaultDailyEntryData();
}

void AddEntry(RaidData& raid, int count) {
    SetUpCounters(raid, raid.lastDifficulty);  // or the next validation would take them away again
    raid.dailyEntry.AddKey(count);
    GetEntryData(raid, raid.lastDifficulty).AddKey(count);
}

// Takes one entry from the difficulty and one from the day. A missing difficulty counter is made
// on the way, but the day's must already have been set up, as ValidateRaidEntry does.
void OnEnterRaid(RaidData& raid, RaidDifficulty difficulty) {
    GetEntryData(raid, difficulty).ConsumeKey(1);
    raid.dailyEntry.ConsumeKey(1);
    // The later time wins, so a clock that was set back can't lower it.
    raid.lastTimePlay = std::max(raid.lastTimePlay, app::TimeUtils::CurrentTimeInSecond());
    raid.isInBattle = true;
}

// ---- Rules

void RaidUtils::ValidateRaidEntry(MainCharacterData& hero) {
    for (RaidDifficulty difficulty : GetAvailableDifficulties()) SetUpCounters(*hero.raidData, difficulty);
}

// Counts entries used, not those left: a maximum of 5 with 3 remaining gives 2.
int RaidUtils::GetCurrentEntryCount(MainCharacterData& hero) {
    return GetMaxDailyEntry() - hero.raidData->DailyEntryRemaining();
}

bool RaidUtils::GetCurrentEntryCost(MainCharacterData& hero, int& cost) {
    const int used = GetCurrentEntryCount(hero);
    const bool isFree = used < GetMaxFreeEntriesPerDay();
    // The table is asked for the coming entry, counted from 1: with 2 free entries and 2 used, the
    // cost is that of entry 3.
    cost = isFree ? 0 : GetConfigEntryCost(used + 1);
    return isFree;
}

int RaidUtils::GetCurrentDailyEntryRemaining() { return GetRaidData()->DailyEntryRemaining(); }

int RaidUtils::GetFreeEntryRemaining() {
    return std::max(0, GetMaxFreeEntriesPerDay() - GetCurrentEntryCount(*CurrentHero()));
}

bool RaidUtils::IsOutOfEntryToday(MainCharacterData& hero) {
    // A daily maximum of 0 never counts as used up.
    return hero.raidData->DailyEntryRemaining() < 1 && GetMaxDailyEntry() > 0;
}

bool RaidUtils::IsValidEntry(RaidDifficulty difficulty) {
    if (!IsEnableLimitedEntries()) return true;
    auto& raid = *GetRaidData();
    // Either the difficulty's counter or the day's decides, not both. AddEntry and OnEnterRaid
    // change the two together, so the setting can be switched without upsetting them.
    return IsEnableDifficultyEntry() ? int(GetEntryData(raid, difficulty).CurrentKeyNow()) > 0
                                     : raid.DailyEntryRemaining() > 0;
}

// ---- Rewards

class AddCharacterRaidEntryCmd : public Command {
    Inject<int> amount;
    void Execute() override {
        AddEntry(*RaidUtils::GetRaidData(), amount);
        player_data::SaveSoon();
    }
};
static const app::Feature feature("raid entries", [](Context& context) {
    context.commandBinder->Bind<player_data::AddCharacterRaidEntrySignal>().To<AddCharacterRaidEntryCmd>();
});

}
