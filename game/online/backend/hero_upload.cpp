#include "game/online/backend/hero_upload.h"
#include "game/app/signals.h"
#include "game/lobby/save_flash.h"
#include "game/player_data/user_data_utils.h"

namespace online {
using player_data::UserDataUtils;

void AutoSaveCharacterData::Enable(const Ref<MainCharacterData>& hero) {
    mainCharacterData = hero;
    enble = true;
    time = 1;
}

void AutoSaveCharacterData::Follow(const Ref<MainCharacterData>& hero) {
    const bool isFresh = mainCharacterData == hero && copiedPower == UserDataUtils::GetCharacterTotalPower(*hero);
    if (!enble || !isFresh) Enable(hero);
}

void AutoSaveCharacterData::OnSimTime(std::uint32_t milliseconds) {
    if (!enble || time < 0) return;
    time -= float(milliseconds) / 1000;
    if (time >= 0) return;
    time = delay;
    const int power = UserDataUtils::GetCharacterTotalPower(*mainCharacterData);
    Storage()->Save(mainCharacterData, {this, [this, power](bool success, const std::string&) {
                                            if (!success) return;
                                            copiedPower = power;
                                            app::SignalManager::Get<lobby::OnSaveToCloudSuccessSignal>()->Dispatch();
                                            OnSaved();
                                        }});
}

}
