#pragma once
#include "engine/scene/context.h"

namespace lobby {
using namespace engine;

// Leads to the main scene, or goes on at once when the game is already there: with whether the loading screen shows the
// hero, what follows, and whether an advertisement might come first, which nothing reads yet.
class CheckAndLoadMainSceneSignal : public Signal<bool, Callback<>, int> {};

// Goes there, and shows a screen in the next frame, before the loading screen is lifted.
void ShowInMainScene(Callback<> show, bool enableInterstitialAds = false);

class ShowMainScenePopupSignal : public Signal<> {};
enum class MainSceneMenu { Quest, Event };
class ShowMainSceneSubPopupSignal : public Signal<MainSceneMenu> {};  // the small menu behind one of its buttons

class ShowSettingPopupSignal : public Signal<Callback<>> {};  // with what to do when the player closes it
class HideSettingPopupSignal : public Signal<> {};

class TapToPlaySignal : public Signal<> {};  // validates the account, and play begins with its selected hero

}
