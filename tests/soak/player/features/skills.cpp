// What a hero does with his skills besides investing points, and what helps him in and after a fight.
#include "game/doors/boost_items.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "tests/soak/player/first_time.h"

namespace soak {
namespace {

using player_data::CurrentHero;
using player_data::UserDataUtils;

// The player tries a skill that he doesn't wear yet, and keeps it.
const FirstTime swapping(
    "Another skill", [] { return UserDataUtils::GetCharacterLevel(*CurrentHero()) >= 15; }, R"(
    tap Belongings/Skills
    clear_way SkillManagerPopup
    tap SkillManagerPopup/Swap
    tap Slots/1/SkillItemView/Icon
    tap Candidate1/Icon
    tap SwapSkillPopup/Buttons/Try
    until JoyStick 20
    tap TopRight/Pause
    tap DungeonPausePopup/Exit
    until SwapSkillPopup 10
    tap SwapSkillPopup/Buttons/Confirm)");

// The question is asked at each TakeAll until it is answered with yes, so a hero with 24 crystals
// is put off and not failed. The purchase popup must be gone before Escape is pressed, or the key
// would meet that popup instead of the screen below.
const FirstTime points(
    "A bought skill point",
    [] { return CurrentHero()->worldMapData->HasCleared(6) && CurrentHero()->GetCrystal() >= 25; }, R"(
    tap Belongings/Skills
    clear_way SkillManagerPopup
    tap SkillManagerPopup/Buy
    tap PurchaseSkillPointPopup/Buttons/Buy
    gone PurchaseSkillPointPopup
    key Escape)");

// The mark on the room has to be set before the purchase, as the last line compares with it.
const FirstTime biggerBag(
    "A bigger bag", [] { return CurrentHero()->worldMapData->HasCleared(7) && CurrentHero()->GetCrystal() >= 50; }, R"(
    tap Belongings/Bag
    clear_way EquipmentPopup
    mark 0 EquipmentPopup/Room
    tap EquipmentPopup/Room
    tap InventoryExpandPopup/Plus
    tap InventoryExpandPopup/Buttons/Expand
    changed 0 EquipmentPopup/Room)");

// A ticket in the bag isn't enough: while one is at work in Adventure, the steps that select
// another are put off.
bool HasSpareExpTicket() {
    constexpr auto ticket = items::BoostItemType::BonusExpGainTicket;
    return CurrentHero()->inventoryData->GetQuantityOfBoostItem(ticket) > 0 &&
           !dungeon::IsUsedBoostItem(ticket, battle::BattleMode::Adventure);
}

const FirstTime ticket(
    "An experience ticket", [] { return CurrentHero()->worldMapData->HasCleared(21) && HasSpareExpTicket(); }, R"(
    minimise 18000
    tap Adventure
    clear_way WorldmapPopup
    tap QuickPlay
    until NodeInfoPopup
    tap BonusExpGainTicket/Select
    tap NodeInfoPopup/Enter
    until DungeonInterfaceView 20)");

// The first clear_way fights the battle and ends on the victory popup. After each bonus the reward
// lies above that popup, and clear_way taps its cover away before the next button is tried. At the
// end neither bonus may be offered again.
const FirstTime bonuses(
    "Bonuses of a victory", [] { return CurrentHero()->worldMapData->HasCleared(7); }, R"(
    minimise 18000
    tap Adventure
    until WorldmapPopup
    tap QuickPlay
    until NodeInfoPopup
    tap NodeInfoPopup/Enter
    until DungeonInterfaceView 20
    clear_way DungeonWinPopup
    wait 6
    clear_way DungeonWinPopup
    tap MoreExp
    until RewardReceivePopup
    clear_way DungeonWinPopup
    wait 4
    clear_way DungeonWinPopup
    tap MoreSouls
    until RewardReceivePopup
    clear_way DungeonWinPopup
    gone MoreExp
    gone MoreSouls)");

}
}
