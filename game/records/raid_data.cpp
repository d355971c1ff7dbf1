#include "game/records/raid_data.h"

namespace online {

void RaidData::AddEntry(int count) {
    for (auto* counter : {&dailyEntry, &entries[ToText(lastDifficulty)]}) {
        // TODO(raid): a counter that is not set up begins with the entries that the table gives it
        if (counter->curKey < 0) counter->curKey = 0;
        counter->AddKey(count);
    }
}

}
