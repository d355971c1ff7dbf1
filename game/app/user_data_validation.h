#pragma once
#include "engine/context.h"
#include "game/player_data/user_data.h"

namespace app {
using namespace engine;

// Brings the account up to the rules of this version, before play begins. An error reaches whoever dispatched it.
class ValidateUserDataSignal : public Signal<Ref<player_data::UserData>> {};

// Binds it, and what happens to every hero when a new day begins.
void BindUserDataValidation(Context& context);

}
