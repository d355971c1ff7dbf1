#pragma once
#include "engine/signal.h"

namespace app {
using namespace engine;

// The steps of the application itself. What a feature tells stands in that feature's folder.
class LoadTitleSceneSignal : public Signal<> {};

}
