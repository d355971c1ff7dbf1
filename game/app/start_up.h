#pragma once
#include "engine/context.h"

namespace app {
using namespace engine;

// The subsystems stand: the managers are made, the account is loaded or created, and the title goes on.
class FinishSetupSubSystemsSignal : public Signal<> {};

void BindStartUp(Context& context);

}
