#include "game/online/backend/hero_upload.h"
#include "game/app/signals.h"
#include "game/lobby/save_flash.h"
#include "game/player_data/user_data_utils.h"

namespace online {

// What others see of him and fight against; enhancing and training change his power.
static std::string StateOf(const MainCharacterData& hero) {
    return fmt::format("{} {} {} {} {}", player_data::UserDataUtils::GetCharacterTotalPower(hero),
                       json::From(hero._characterEquippedEquipmentData), json::From(hero.petEquippedData),
                       json::From(hero.characterSkillData), json::From(hero.pvpPresetData));
}

void AutoSaveCharacterData::Enable(const Ref<MainCharacterData>& hero) {
    mainCharacterData = hero;
    enble = true;
    time = 1;
}

void AutoSaveCharacterData::Follow(const Ref<MainCharacterData>& hero) {
    const bool isFresh = mainCharacterData == hero && copied == StateOf(*hero);
    if (!enble || !isFresh) Enable(hero);
}

void AutoSaveCharacterData::OnSimTime(std::uint32_t milliseconds) {
    if (!enble || time < 0) return;
    time -= float(milliseconds) / 1000;
    if (time >= 0) return;
    time = delay;
    auto onSaved = [this, state = StateOf(*mainCharacterData)](bool success, const std::string&) {
        if (!success) return;
        copied = state;
        app::SignalManager::Get<lobby::OnSaveToCloudSuccessSignal>()->Dispatch();
        OnSaved();
    };
    Storage()->Save(mainCharacterData, {this, onSaved});
}

}
