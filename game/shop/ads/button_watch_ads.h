/*
 * Declares the button that takes video points, and the function that creates it from its prefab
 * and fills it in. The button stays usable after a click and keeps its price, reason and benefit
 * until Init is called again.
 */
#pragma once
#include "engine/ui/widgets.h"
#include "game/records/reasons.h"
#include <functional>

namespace shop {
using namespace engine;

// Pays video points for a small benefit.
class ButtonWatchAds : public Component {
    RECORD(ButtonWatchAds, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<GameObject>, btn_click);

    // Must come before the first click: until then the price is 0 and there is no benefit.
    void Init(const std::string& buttonName, int vodRequire, player_data::Reason reason, Callback<> onSuccess);
    void Show() { gameObject->SetActive(true); }
    void Hide() { gameObject->SetActive(false); }
    // Called anew at each click that can be paid, so its text may follow the current state;
    // returning "" skips the question.
    std::function<std::string()> warning;  // of a loss, before the player pays; none if empty

protected:
    void OnCreate() override;

private:
    void Click();
    void Pay();
    int vodRequire = 0;
    player_data::Reason reason{};
    Callback<> onSuccess;
};

Ref<ButtonWatchAds> InstantiateButtonWatchAds(const Ref<GameObject>& parent, const std::string& buttonName,
                                              int vodRequire, player_data::Reason reason, Callback<> onSuccess);

}
