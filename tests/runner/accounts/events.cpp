#include "game/live/war/event_war.h"
#include "tests/runner/account.h"

namespace runner {
namespace {

// The war's popup has opened by itself today.
const AccountStep eventWar("event war", AccountStep::Progress,
                           [](const AccountPlan&) { live::EventWarUtils::SaveCurrentTimeShowPopup(); });

}
}
