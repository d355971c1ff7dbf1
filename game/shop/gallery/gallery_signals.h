/*
 * Carries the request for the cosmetic gallery, without any arguments.
 */
#pragma once
#include "engine/core/signal.h"

namespace items {

class ShowCosmeticGalleryPopupSignal : public engine::Signal<> {};

}
