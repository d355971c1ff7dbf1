#pragma once
#include "game/doors/lead_to.h"
#include "game/records/feature_unlocked.h"
#include "game/tutorial/anchors.h"
#include <functional>

namespace player_data {
class MainCharacterData;
}

namespace lobby {
using namespace engine;

// A feature's button on the main screen. It stands beside the feature's code:
//     static const lobby::HomeButton button({.place = "Belongings/Storage",
//                                            .open = lobby::Sending<ShowChestPopupSignal>(),
//                                            .feature = app::FeatureName::Rune});
class HomeButton {
public:
    using Hero = player_data::MainCharacterData;
    struct Way {
        std::string place;                        // of the button in GUIPrefabs/Main/MainScenePopup
        Callback<Ref<GameObject>> open;           // gets the button
        std::optional<app::FeatureName> feature;  // that has to be unlocked before the button is shown
        std::function<bool(Hero&)> isShown;       // says what else that takes; asked every few seconds
        std::function<void(GameObject&)> update;  // brings up to date what the button shows
        tutorial::TutAnchorObject anchor = tutorial::TutAnchorObject::NONE;  // by which lessons point at it

        // Only for offers, of which the screen has room for a few:
        std::function<bool(Hero&)> isFirst;  // it comes before all others
        bool isExtra = false;                // it takes no other's room
    };
    explicit HomeButton(Way way) { all.push_back(std::move(way)); }
    static const std::vector<Way>& All() { return all; }

private:
    static inline std::vector<Way> all;
};

}
