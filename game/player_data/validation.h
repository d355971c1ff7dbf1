#pragma once
#include "engine/core/signal.h"
#include "game/records/user_data.h"

namespace player_data {

// Brings the account up to the rules of this version, before play begins. The sender gets the error if that fails.
class ValidateUserDataSignal : public Signal<Ref<UserData>> {};

}
