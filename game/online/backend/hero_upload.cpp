#include "game/online/backend/hero_upload.h"
#include "game/app/signals.h"
#include "game/lobby/save_flash.h"

namespace online {

void AutoSaveCharacterData::Enable(const Ref<MainCharacterData>& hero) {
    mainCharacterData = hero;
    enble = true;
    time = 1;
}

void AutoSaveCharacterData::Follow(const Ref<MainCharacterData>& hero) {
    if (!enble || mainCharacterData != hero) Enable(hero);
}

void AutoSaveCharacterData::OnSimTime(std::uint32_t milliseconds) {
    if (!enble || time < 0) return;
    time -= float(milliseconds) / 1000;
    if (time >= 0) return;
    time = delay;
    Storage()->Save(mainCharacterData, {this, [this](bool success, const std::string&) {
                                            if (!success) return;
                                            app::SignalManager::Get<lobby::OnSaveToCloudSuccessSignal>()->Dispatch();
                                            OnSaved();
                                        }});
}

}
