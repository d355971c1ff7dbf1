#pragma once

namespace player_data {

class UserData;

// Whoever played while his clock was wrong may have stamps that lie years ahead, and every gift, offer and quest would
// wait for them. Purchases keep theirs.

// At a start, what is over two weeks ahead of now, and can't be, becomes now: the next sale may be due in eleven days.
void TakeBackFutureStamps(UserData& account, int now);

// On a new day the clock evidently goes on from here: what lies on a later day becomes yesterday's, and today brings
// what it should. Not sooner, for a clock may be back only for a moment.
void CountFutureStampsAsYesterday(UserData& account, int now);

}
