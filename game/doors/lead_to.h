#pragma once
#include "engine/ui/touch.h"
#include "game/app/signals.h"

namespace lobby {

// An action that does nothing but send a signal.
template <class S, class... V>
auto Sending(V... values) {
    return [=] { app::SignalManager::Get<S>()->Dispatch(values...); };
}

template <class S, class... V>
void LeadTo(const engine::Ref<engine::GameObject>& button, V... values) {
    engine::OnClick(button).Add(Sending<S>(values...));
}

}
