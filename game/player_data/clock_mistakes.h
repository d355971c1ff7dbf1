#pragma once
#include "engine/core/describe.h"
#include <optional>

namespace player_data {
using namespace engine;

class UserData;

// A device's clock can be wrong, after an empty battery or by its owner's hand. The moments in a save that this spoils
// stand in a table in clock_mistakes.cpp, which says what becomes of each. Counters that refill look after themselves.

// A clock that was set back, and has now come forward to there again, was wrong in between. The account's time then
// goes on from where it stood: a day doesn't begin twice, and a subscription that was bought meanwhile begins now.
// Asked at a start before anything else, and all the time. Then the seconds that have passed since the last look are
// known, and time that has only passed isn't taken for a clock that was put right.
void FollowClock(UserData& account, int now, std::optional<int> passed = {});

// On a new day the clock evidently goes on from here: what lies further ahead than it can becomes yesterday's, and
// today brings what it should. Not sooner, for a clock may be back only for a moment.
void TakeBackFutureStamps(UserData& account, int now);

// Both, as the game does every second. On a day that the account hasn't seen yet, `beginDay` is called.
void SeeClock(UserData& account, int now, std::optional<int> passed, FunctionRef<void()> beginDay);

}
