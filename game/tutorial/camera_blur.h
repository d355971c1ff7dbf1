#pragma once
#include "engine/core/signal.h"

namespace tutorial {

// Blurs the places behind the interface, or shows them sharp again. Nothing asks for it yet.
class TutorialCameraBlurSignal : public engine::Signal<bool> {};

}
