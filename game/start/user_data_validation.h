#pragma once
#include "engine/scene/context.h"
#include "game/records/user_data.h"
#include "game/app/signals.h"

namespace start {
using namespace app;
using namespace engine;

// Brings the account up to the rules of this version, before play begins. An error reaches whoever dispatched it.
class ValidateUserDataSignal : public Signal<Ref<player_data::UserData>> {};

}
