#pragma once

namespace player_data {

class UserData;

// Whoever played while his clock was wrong may have stamps that lie years ahead, and every gift, offer and quest would
// wait for them. What is over a week ahead of now, and can't be, becomes now. Purchases keep theirs.
void TakeBackFutureStamps(UserData& account, int now);

}
