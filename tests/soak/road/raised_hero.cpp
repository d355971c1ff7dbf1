/*
 * Brings a fresh account to a given hero level without playing. RaiseHero waits for the title, has
 * the user data validated, chooses the hero and runs the account steps for that level. Runes go in
 * only after that, because they need the slots of the gear worn by then; masteries and skill
 * points follow.
 */
#include "tests/soak/road/raised_hero.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/player_data/validation.h"
#include "game/records/items/hero_skills.h"
#include "game/records/user_data.h"
#include "tests/runner/account.h"
#include "tests/runner/hands.h"
#include "tests/soak/road/traveller.h"

namespace soak {

using lobby::MasteryUtils;
using player_data::CurrentHero;

// Writes the level straight into the records, at no cost in runes or soul, and caps it at the
// mastery's maximum. A name that matches none changes nothing.
void Train(const std::string& mastery, int level) {
    for (auto& info : MasteryUtils::GetMasteryInfos())
        if (info->name == mastery)
            CurrentHero()->masteryData->GetMasteryLevelData(info->id)->levelObscuredInt =
                std::min(level, MasteryUtils::GetMasteryMaxLevel(*info));
    MasteryUtils::ValidateMasteryData(*CurrentHero());
}

static void TrainOneOfEachKind(int heroLevel) {
    constexpr int firstLevel = 25, heroLevelsForOne = 4;
    // Level 45 gives (45 - 25) / 4 = 5. Up to level 28 the result is below 1 and nothing is
    // trained.
    const int level = (heroLevel - firstLevel) / heroLevelsForOne;
    if (level < 1) return;
    for (const char* mastery : {"Might", "Bulwark", "Vigour", "Haste"}) Train(mastery, level);
}

static void SocketRunes(int heroLevel) {
    using enum items::RuneType;
    constexpr std::array types{OFFENSE, DEFENSE, SURVIVAL, TACTIC};
    constexpr int heroLevelsForOne = 7;
    int left = heroLevel / heroLevelsForOne;
    // The count drops before the type is picked, so four runes go in as tactic, survival, defense,
    // offense. Once it is used up the other slots stay as they are; runes beyond the last slot are
    // dropped.
    for (auto& piece : items::EquipmentTools::GetWornEquipments(*CurrentHero()))
        for (auto& slot : piece->runeSlots)
            if (left-- > 0) slot.Equip(types[std::size_t(left) % types.size()], items::RuneRarity::RARE);
}

void RaiseHero(int group, int level) {
    runner::WaitForTitle();
    app::SignalManager::Get<player_data::ValidateUserDataSignal>()->Dispatch(
        app::Service::Get<player_data::UserData>());
    ChooseHero(group);
    runner::AccountStep::RunAll({"raised", level});
    SocketRunes(level);
    TrainOneOfEachKind(level);
    runner::SpendSkillPoints();
}

}
