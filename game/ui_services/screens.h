#pragma once
#include "game/ui_services/popup.h"

namespace ui_services {

// Tells the popup manager of a feature's full screens and their ways back. It stands beside their code:
//     static const Screens screens([](PopupManager& popups) {
//         popups.AddFullScreen<ChestPopup>();
//         popups.SetAutoBack<ChestPopup>(Screens::By<lobby::ShowMainScenePopupSignal>());
//     });
class Screens {
public:
    using Entries = void (*)(PopupManager&);
    explicit Screens(Entries entries) { All().push_back(entries); }

    template <class S>
    static Callback<> By() {
        return [] { Context::Root()->injectionBinder->Get<S>()->Dispatch(); };
    }
    static void EnterAll(PopupManager& popups) {
        for (auto entries : All()) entries(popups);
    }

private:
    static std::vector<Entries>& All() {
        static std::vector<Entries> all;
        return all;
    }
};

}
