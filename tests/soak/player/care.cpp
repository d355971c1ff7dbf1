/*
 * Looks after the hero between dungeons by touching the same controls as a player would: gear
 * first, then skill points, then rewards. CareForHero starts a step when its badge shows, and each
 * step ends by clearing the way back, so that the next finds the main screen. Game data is read
 * just for the souls and the skill points left. Whether a purchase worked is told by comparing the
 * souls before and after, and this is what ends the loops that enhance gear.
 */
#include "tests/soak/player/care.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/skill_data_utils.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/player/way.h"
#include <fmt/format.h>

namespace soak {
namespace {

using namespace runner;
using player_data::CurrentHero;

void Open(const char* button, const char* screen) {
    Tap(Touchable(button));
    ClearTheWay(screen);
}

// Whether it cost him souls.
bool Pay(const std::string& button) {
    // A tap alone proves nothing, as the game may refuse it. Half a second later the souls must be
    // fewer, or the callers stop buying.
    const int soul = CurrentHero()->GetSoul();
    if (!TapIfFree(button)) return false;
    Pass(0.5);
    return CurrentHero()->GetSoul() < soul;
}

// ---- Gear

// Enhances the piece on the right as long as its panel says that it would only then be stronger.
bool MakeStronger() {
    const std::string panel = "EquipmentComparerPopup/Right/Equipment/";
    // The row shows while the piece needs enhancing to be stronger. Without it the result is true
    // at once and nothing is spent.
    while (Look(panel + "Rows/Cells/Details/Enhanced"))
        if (!Pay(panel + "Buttons/Enhance")) return false;
    return true;
}

// What has a golden number will outdo what he wears. He keeps it until his souls have made it so.
void RaiseWhatIsPromising(const std::string& tab) {
    Tap(Touchable("EquipmentPopup/Tabs/" + tab));
    Pass(0.3);
    for (int i = 0; Look(fmt::format("EquipmentPopup/List/Cells/Cell{}", i)); ++i) {
        const auto cell = fmt::format("EquipmentPopup/List/Cells/Cell{}", i);
        if (!Look(cell + "/Promise")) continue;
        Tap(Touchable(cell));
        Pass(0.5);
        const bool isStronger = MakeStronger();
        // A piece that his souls couldn't raise far enough is locked while Sell is offered,
        // because SellTheRest follows in MindGear and is meant to leave it.
        if (isStronger) Tap(Touchable("EquipmentComparerPopup/Right/Equipment/Buttons/Equip"));
        else if (Look("EquipmentComparerPopup/Right/Equipment/Buttons/Sell"))
            Tap(Touchable("EquipmentComparerPopup/Right/Equipment/Lock"));
        Pass(0.5);
        ClearTheWay("EquipmentPopup");
        // His souls didn't suffice for this piece, so the other promising ones wait for another
        // visit.
        if (!isStronger) return;
        // Putting the piece on changes the list, so the search starts over; the loop's increment
        // makes this 0.
        i = -1;
    }
}

// A few steps for each piece in turn: the further ones cost more and bring no more.
void EnhanceGear() {
    constexpr int steps = 3;
    // Rounds go on while they cost something. If one takes 900 souls down to 600, another follows;
    // if that leaves 600, the loop ends. INT_MAX lets the first round begin.
    for (int soul = INT_MAX; CurrentHero()->GetSoul() < soul;) {
        soul = CurrentHero()->GetSoul();
        for (auto* place : {"Weapon", "Armor", "Helmet", "Pants", "Amulet", "Ring"}) {
            if (!TapIfFree(fmt::format("EquipmentPopup/Hero/Gear/{}/Slot", place))) continue;
            Pass(0.5);
            for (int i = 0; i < steps && Pay("EquipmentComparerPopup/Left/Equipment/Buttons/Enhance"); ++i) continue;
            ClearTheWay("EquipmentPopup");
        }
    }
}

// Damaged weapons are chosen already.
void SellTheRest() {
    Tap(Touchable("EquipmentPopup/SellAll"));
    for (auto* kind : {"Kinds/ARMOR", "Kinds/ACCESSORY", "Rarities/COMMON", "Rarities/MAGIC", "Rarities/RARE"})
        Tap(Touchable(fmt::format("SellAllEquipmentPopup/{}", kind)));
    // With nothing to sell the button may not be free, and that is no failure.
    TapIfFree("SellAllEquipmentPopup/Buttons/Sell");
    Pass(0.5);
    ClearTheWay("EquipmentPopup");
}

// The order decides who gets the souls. AutoEquip first sets what the promising pieces are
// measured against. Those are raised next, and locked if need be before the sale. Enhancing what
// he wears comes last, as it spends until nothing more can be bought.
void MindGear() {
    Open("Belongings/Bag", "EquipmentPopup");
    Tap(Touchable("EquipmentPopup/AutoEquip"));
    Pass(0.5);
    TapIfFree("AutoEquipEquipmentPopup/Buttons/Ok");
    ClearTheWay("EquipmentPopup");
    for (auto* tab : {"Weapon", "Armor", "Accessory"}) RaiseWhatIsPromising(tab);
    SellTheRest();
    EnhanceGear();
    ClearTheWay();
}

// ---- Skill points

bool HasPoints() { return items::SkillDataUtils::GetSkillPointRemaining(*CurrentHero(), items::SkillPreset::PVE) > 0; }

void InvestInActiveSkills() {
    Tap(Touchable("ActiveTab"));
    Pass(0.3);
    // Spreads the points: one tap on Plus for each skill in a visit. The first skill that can't be
    // touched ends the round.
    for (int skill = 1; skill <= 4 && HasPoints(); ++skill) {
        if (!TapIfFree(fmt::format("Active/Cells/Skill{}", skill))) return;
        Pass(0.3);
        TapIfFree("Runes/Row/Power/Icon");
        Pass(0.3);
        TapIfFree("Runes/Row/Power/Plus");
        Pass(0.3);
    }
}

void InvestInPassives() {
    Tap(Touchable("PassiveTab"));
    Pass(0.3);
    for (auto& area : Find("Passive/Rows")->AllBelow<TouchArea>()) {
        if (!HasPoints()) return;
        // Rows hold other touch areas too. The icon selects the passive, and its parent's name
        // leads to the Plus that belongs to it.
        if (area->gameObject->name != "Icon") continue;
        if (auto at = PixelOn(area)) Tap(*at);
        Pass(0.3);
        TapIfFree(area->gameObject->Parent()->name + "/Plus");
        Pass(0.3);
    }
}

void SpendPoints() {
    Open("Belongings/Skills", "SkillManagerPopup");
    InvestInActiveSkills();
    InvestInPassives();
    ClearTheWay();
}

// ---- Quests and achievements

// Marks on the screen behind the popup have the same name.
bool ClaimOne(const std::string& popup) {
    // Stops at the first button that takes the tap. The full path makes sure that the button of
    // this popup is meant, not its namesake behind.
    return std::ranges::any_of(Find(popup)->AllBelow<TouchArea>(), [](auto& area) {
        return area->gameObject->name == "Claim" && TapIfFree(PathOf(area->gameObject));
    });
}

void TakeRewards() {
    for (auto [entry, popup] : {std::pair("DailyLogin", "DailyLoginPopup"),
                                {"DailyQuest", "DailyQuestPopup"},
                                {"Achievement", "AchievementPopup"}}) {
        // The list of entries is opened anew for each of the three, since clearing the way at the
        // end of a round closes it.
        Open("Board/Quests", "MainSceneSubPopup");
        if (Look(fmt::format("Entries/{}/Badge", entry))) {
            Open(fmt::format("Entries/{}", entry).c_str(), popup);
            while (ClaimOne(popup)) ClearTheWay(popup);
        }
        ClearTheWay();
    }
}

}

void CareForHero() {
    if (Look("Belongings/Bag/Badge")) MindGear();
    // The badge alone isn't enough: without points left there would be nothing to spend.
    if (Look("Belongings/Skills/Badge") && HasPoints()) SpendPoints();
    if (Look("Board/Quests/Badge")) TakeRewards();
}

}
