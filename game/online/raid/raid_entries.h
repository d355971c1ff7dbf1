#pragma once
#include "game/records/raid_data.h"

// The counters of raid entries in a hero's record. How many there are stands in the raid's table.
namespace online {

player_data::BaseKeyData& GetEntryData(RaidData& raid, RaidDifficulty difficulty);
void AddEntry(RaidData& raid, int count);  // to the day's and that of the last difficulty
void OnEnterRaid(RaidData& raid, RaidDifficulty difficulty);

}
