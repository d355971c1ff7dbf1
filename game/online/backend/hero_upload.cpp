/*
 * Counts simulated time down and, each time it runs out, stores the hero's copy if his state or
 * duel time differs from the last copy that was stored.
 */
#include "game/online/backend/hero_upload.h"
#include "game/app/signals.h"
#include "game/doors/save_flash.h"
#include "game/records/arena_data.h"

namespace online {

void AutoSaveCharacterData::Enable(const Ref<MainCharacterData>& hero) {
    mainCharacterData = hero;
    isEnabled = true;
    copied.clear();
    time = 1;
}

void AutoSaveCharacterData::Follow(const Ref<MainCharacterData>& hero) {
    const bool isFresh = mainCharacterData == hero && copied == WhatOthersMeet(*hero);
    if (!isEnabled || !isFresh) Enable(hero);
}

void AutoSaveCharacterData::OnSimTime(std::uint32_t milliseconds) {
    // A negative delay ends the checks after the next one, until Enable sets the time again.
    if (!isEnabled || time < 0) return;
    time -= float(milliseconds) / 1000;
    if (time >= 0) return;
    time = delay;
    const std::string state = WhatOthersMeet(*mainCharacterData);
    const int duelTime = mainCharacterData->duelArenaData->playTimeOfCurrentSeason;
    if (copied == state && copiedDuelTime == duelTime)
        return;  // the player's other device may have brought a newer one
    // Keeps the values as they were sent, since the hero may change before the answer. A failure
    // leaves the old ones, so the next check tries again.
    auto onSaved = [=, this](bool success, const std::string&) {
        if (!success) return;
        copied = state;
        copiedDuelTime = duelTime;
        app::SignalManager::Get<lobby::OnSaveToCloudSuccessSignal>()->Dispatch();
        OnSaved();
    };
    Storage()->Save(mainCharacterData, {this, onSaved});
}

}
