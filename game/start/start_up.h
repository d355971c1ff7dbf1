#pragma once
#include "engine/scene/context.h"
#include "game/app/signals.h"

namespace start {
using namespace app;
using namespace engine;

// The subsystems stand: the managers are made, the account is loaded or created, and the title goes on.
class FinishSetupSubSystemsSignal : public Signal<> {};

}
