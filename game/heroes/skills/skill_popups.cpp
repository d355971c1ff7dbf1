/*
 * Holds three popups: one rearranges the equipped active skills, one chooses how many skill points
 * to buy, and one shows a guide. The swapping popup edits its own clone of the hero it is given,
 * and only Confirm writes the loadout back and signals the change, so leaving by the exit button
 * discards it. A first press picks a skill and a second one swaps the two, after which UpdateData
 * redraws all cells and drops the pick. Buying ends in a signal that carries the chosen amount;
 * the command behind it does the charging.
 */
#include "game/heroes/skills/skill_popups.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/game_constants.h"
#include "game/dungeon/modes/try_modes.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/heroes/skills/skill_manager.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/utils.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::SignalManager;
using items::SkillDataUtils;

constexpr int candidatesShown = 8;
constexpr Vector2 touchSize{90, 90};

auto& Constants() { return config::GetConfig<config::GameConfigConstant>()->config; }
// The cell must hold a skill: an empty one has a null stat, which is why callers test it first.
int SkillIdOf(const SkillItemView& cell) { return cell.characterActiveSkillStat->skillId; }
bool IsUltimate(const SkillItemView& cell) { return items::IsUltimateSkill(SkillIdOf(cell)); }

class ShowSwapSkillPopupCmd : public BaseShowPopupCmd {
    Inject<MainCharacterData> hero;
    Inject<SkillPreset> preset;
    void Execute() override {
        GetInstance<SwapSkillPopup>("GUIPrefabs/Skill/SwapSkillPopup", PopupCamera::UI_2)->Show(hero, preset);
    }
};

using ShowPurchaseSkillPointPopupCmd =
    ShowPopupCmd<PurchaseSkillPointPopup, "GUIPrefabs/Skill/PurchaseSkillPointPopup", PopupCamera::UI_2>;
using ShowPvpSkillGuidePopupCmd =
    ShowPopupCmd<PvpSkillGuidePopup, "GUIPrefabs/Skill/PvpSkillGuidePopup", PopupCamera::UI_2>;

void BindSkillPopups(Context& context) {
    context.commandBinder->Bind<ShowSwapSkillPopupSignal>().To<ShowSwapSkillPopupCmd>();
    context.commandBinder->Bind<ShowPurchaseSkillPointPopupSignal>().To<ShowPurchaseSkillPointPopupCmd>();
    context.commandBinder->Bind<ShowPvpSkillGuidePopupSignal>().To<ShowPvpSkillGuidePopupCmd>();
}

const Registered<SwapSkillPopup, PurchaseSkillPointPopup, PvpSkillGuidePopup> registered;
const app::Feature feature("skill popups", BindSkillPopups);

}

// ---- Swapping

void SwapSkillPopup::OnCreate() {
    BasePopup::OnCreate();
    // The order matters: the cells of the slots come first and the candidates after them.
    // ShowSlots and ShowCandidates find their cells by this position.
    for (auto& slot : slots) AddCell(slot);
    for (int number = 1; number <= candidatesShown; ++number)
        AddCell(table_skill->gameObject)->gameObject->name = fmt::format("Candidate{}", number);
    OnClick(btn_exit).Add(this, &SwapSkillPopup::Hide);
    OnClick(btn_cancel).Add(this, &SwapSkillPopup::Test);
    OnClick(btn_confirm).Add(this, &SwapSkillPopup::Confirm);
}

Ref<SkillItemView> SwapSkillPopup::AddCell(const Ref<GameObject>& parent) {
    auto cell = Utils::InstantiatePrefab<SkillItemView>("GUIPrefabs/Skill/SkillItemView", parent);
    TouchArea::Of(cell->sp_icon->gameObject)->size = touchSize;
    // The place is the index this cell is about to get, so it has to be read before emplace_back.
    // With 4 slots, the first candidate gets 4.
    OnClick(cell->sp_icon->gameObject).Add(this, [this, place = cells.size()] { ClickIconSkill(cells[place]); });
    return cells.emplace_back(cell);
}

void SwapSkillPopup::Show(const Ref<MainCharacterData>& hero, SkillPreset preset) {
    SetActive(true);
    mainCharacterData = hero;
    // Trying out swaps in a clone leaves the caller's hero as it was until Confirm.
    copy = {SkillDataUtils::CloneMainCharacterData(*hero), preset};
    UpdateData();
}

void SwapSkillPopup::UpdateActiveSkillSelected(const std::vector<int>& equipped) {
    copy.Loadout().listActiveSkillEquipped = equipped;
    UpdateData();
}

// Room for two lines, or for one long word, so that all names are written alike.
static void FitName(Label& name) {
    const bool isOneWord = name.text.find(' ') == name.text.npos;
    name.SetSize(isOneWord ? 136 : 106, 56);
}

void SwapSkillPopup::UpdateData() {
    ShowSlots();
    ShowCandidates();
    // The names are measured by their text, so this has to follow the two steps that fill the
    // cells.
    for (auto& cell : cells) FitName(*cell->lb_shortName);
    ClearSelect();
}

void SwapSkillPopup::ShowSlots() {
    auto& hero = *copy.hero;
    auto equipped = SkillDataUtils::GetActiveSkillStatsEquipped(hero, copy.preset);
    // Pads the list with nulls up to the number of slots, so that with 4 slots and 2 skills the
    // last two can still be asked for.
    equipped.resize(slots.size());
    for (int slot = 1; slot <= std::ssize(slots); ++slot) {
        auto& cell = cells[slot - 1];
        // Slot numbers start at 1 here, while list positions start at 0. An open slot without a
        // skill is drawn by the same call as a locked one.
        if (SkillDataUtils::IsUnlockedSkillSlot(hero, slot) && equipped[slot - 1]) cell->Show(copy, equipped[slot - 1]);
        else cell->LockAndDisableIcon(SkillDataUtils::GetLevelRequireToUnlockSkillSlot(hero, slot));
    }
}

void SwapSkillPopup::ShowCandidates() {
    auto skills = SkillDataUtils::GetListActiveSkillAvailableWithLevel(
        copy.hero->groupId, copy.hero->subId, player_data::UserDataUtils::GetCharacterLevel(*copy.hero));
    // Skills already in a slot are left out, so that none appears twice.
    std::erase_if(skills, [&](auto& skill) { return SlotOf(skill->skillId) >= 0; });
    for (std::size_t place = 0; auto& cell : std::span(cells).subspan(slots.size())) {
        // With 3 skills left over, the first 3 of the 8 cells are filled and the other 5 hidden.
        // The table is laid out afterwards, once it is settled which cells show.
        if (place < skills.size()) cell->Show(copy, skills[place++]);
        else cell->Hide();
    }
    table_skill->Reposition();
    lb_none->gameObject->SetActive(skills.empty());
}

void SwapSkillPopup::ClearSelect() {
    for (auto& cell : cells) {
        cell->UnSelect();
        cell->SetActiveWgBlock(false);
        cell->SetActiveWgCanSelect(false);
    }
    picked = nullptr;
}

int SwapSkillPopup::SlotOf(int skillId) const {
    auto& equipped = copy.Loadout().listActiveSkillEquipped;
    auto found = std::ranges::find(equipped, skillId);
    // Gives a position from 0, or -1 for a skill that isn't equipped.
    return found == equipped.end() ? -1 : int(found - equipped.begin());
}

void SwapSkillPopup::ClickIconSkill(const Ref<SkillItemView>& cell) {
    if (!cell->characterActiveSkillStat) return;
    if (!picked) return SelectSlot(cell);
    const int first = SkillIdOf(*picked), second = SkillIdOf(*cell);
    // A second press on the picked cell also ends here, with both ids equal: the loadout stays the
    // same and the redraw drops the pick.
    if (IsUltimate(*picked) == IsUltimate(*cell)) return Swap(first, second);
    // Two unequipped skills of different kinds just lose the selection. The refusal is kept for
    // when a slot is involved.
    if (SlotOf(first) >= 0 || SlotOf(second) >= 0) Refuse("CANT_EQUIP_SKILL_TO_THIS_SLOT");
    ClearSelect();
}

void SwapSkillPopup::SelectSlot(const Ref<SkillItemView>& cell) {
    for (auto& other : cells) {
        if (!other->characterActiveSkillStat) continue;
        const bool fits = IsUltimate(*other) == IsUltimate(*cell);
        other->SetActiveWgBlock(!fits);
        // The picked cell itself is neither blocked nor offered as a partner.
        other->SetActiveWgCanSelect(fits && other != cell);
    }
    picked = cell;
    cell->Select();
}

void SwapSkillPopup::Swap(int first, int second) {
    // Both positions are read before either slot changes, since the first EquipSkill would spoil
    // the second search. With A in 0 and B in 2, A goes to 2 and B to 0. If just one is equipped,
    // one call puts the other in its place.
    const int firstSlot = SlotOf(first), secondSlot = SlotOf(second);
    if (secondSlot >= 0) copy.Loadout().EquipSkill(first, secondSlot);
    if (firstSlot >= 0) copy.Loadout().EquipSkill(second, firstSlot);
    UpdateData();
}

void SwapSkillPopup::Confirm() {
    // A pick without a partner is a half-finished swap, so the player gets a hint and nothing is
    // written.
    if (picked) {
        Refuse("SWAP_SKILL_HINT");
        return ClearSelect();
    }
    ui_services::ShowGoodNews(LocalizationText::GetString("SWAP_SKILL_SUCCESSFULLY"));
    // Must come before the signal: the skill manager answers it by saving from this same hero.
    SkillDataUtils::GetSkillEquippedData(*mainCharacterData, copy.preset)->UpdateData(copy.Loadout());
    SignalManager::Get<OnSwapSkillSignal>()->Dispatch();
    Hide();
}

void SwapSkillPopup::Test() { TrySkills(copy.hero, copy.preset); }

// ---- Buying points

void PurchaseSkillPointPopup::OnCreate() {
    BasePopup::OnCreate();
    currencyModifierContainer->ListenerOnChangeValue({this, &PurchaseSkillPointPopup::OnChangeValue});
    OnClick(btn_close).Add(this, &PurchaseSkillPointPopup::Hide);
    OnClick(btn_buy).Add(this, &PurchaseSkillPointPopup::Expand);
    SignalManager::Get<OnPurchaseSkillPointSuccessSignal>()->Add(this, &PurchaseSkillPointPopup::OnPurchaseSuccess);
}

void PurchaseSkillPointPopup::Show() {
    SetActive(true);
    const int bought = player_data::CurrentHero()->skillPointPurchased;
    const int most = Constants().maxSkillPointCanPurchase;
    // With 7 of 10 points bought the choice runs from 1 to 3. At least one point must still be
    // free, which SkillManagerPopup::PurchaseSkill checks before opening this.
    currencyModifierContainer->Init(1, most - bought);
    lb_bought->text = LocalizationText::Format("SKILL_POINT_PURCHASE_CAP", bought, most);
}

void PurchaseSkillPointPopup::OnChangeValue(int value) {
    // Kept for Expand, which sends the last value reported here. At 20 crystals a point, a value
    // of 3 shows a cost of 60.
    currentExpandIncrease = value;
    lb_cost->text = "[b]" + Utils::NumberQuantityFormat(value * Constants().crystalPerSkillPoint) + "[/b]";
    table_cost->Reposition();
}

void PurchaseSkillPointPopup::Expand() {
    // The amount is only a wish: PurchaseSkillPointCmd cuts it to the cap again and asks for the
    // payment.
    SignalManager::Get<PurchaseSkillPointSignal>()->Dispatch(currentExpandIncrease);
}

// ---- The arena's loadout

void PvpSkillGuidePopup::OnCreate() {
    BasePopup::OnCreate();
    // Closing records nothing: SkillManagerPresetTabView marks the guide as seen when it opens it.
    OnClick(btn_done).Add(this, &PvpSkillGuidePopup::Hide);
}

}
