#pragma once
#include "engine/scene/context.h"

namespace engine {

// The mediator of a class of views.
//     void OnRegister() override { Listen<UpdateAchievementPopupSignal>(&AchievementPopup::UpdateData); }
template <class V>
class MediatorOf : public Mediator {
protected:
    Inject<V> view;
    template <class... Signals, class Operation>
    void Listen(Operation operation) {
        Listen<Signals...>(view, operation);
    }
    template <class... Signals, class Receiver, class Operation>
    static void Listen(const Receiver& receiver, Operation operation) {
        (Inject<Signals>()->Add(receiver, operation), ...);
    }
};

}
