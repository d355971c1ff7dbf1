#pragma once
#include "engine/ui/touch.h"
#include "game/app/signals.h"

namespace lobby {

// A button that does nothing but send a signal.
template <class S, class... V>
void LeadTo(const engine::Ref<engine::GameObject>& button, V... values) {
    engine::OnClick(button).Add([=] { app::SignalManager::Get<S>()->Dispatch(values...); });
}

}
