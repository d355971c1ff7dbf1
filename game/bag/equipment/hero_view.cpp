/*
 * Shows the hero in the bag: a summary, his slots, a 3D model and a list of all his stats. The
 * slots and the model are drawn from the hero last passed to Show, while the numbers are computed
 * afresh from hero and equipment at each update. Clicks on slots and buttons go out as signals,
 * and the mediator brings the answers back, so a view changes once the action is confirmed. The
 * list of stats covers the model: opening it clears the model, closing it loads the model again.
 */
#include "game/bag/equipment/hero_view.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/level_text.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/pets/pet_preview.h"
#include "game/bag/pets/pet_signals.h"
#include "game/bag/pets/pet_views.h"
#include "game/battle/models/dressed_models.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/utils_screens.h"

namespace items {

using app::LocalizationText;
using app::SignalManager;
using config::EntityAbilities;
using player_data::CurrentHero;
using player_data::UserDataUtils;

// Computes everything anew with each call, from the hero's level and what he wears, so callers
// take the result once and read several stats from it.
static Ref<EntityAbilities> TotalStats(const MainCharacterData& hero) {
    return UserDataUtils::GenerateHeroDataWithEquipment(hero, UserDataUtils::GetCharacterLevel(hero))->GetTotalStats();
}

// ---- The summary

void CharacterSimpleStatView::UpdateData(const MainCharacterData& hero) {
    lb_name->text = hero.displayName;
    lb_playingTime->text = app::TimeUtils::InWords(app::TimeUtils::TimeToHoursFormat(hero.totalTimePlayed2));
    ShowLevel(hero);
    // The label is optional: a layout without it simply shows no mastery level.
    if (lb_masteryLv) lb_masteryLv->text = lobby::MasteryUtils::GetTotalLevelText(hero);

    // Title and number take the same stat type, so the number is formatted the way that stat
    // requires.
    auto show = [](Label& title, StatType type, Label& value, double amount) {
        title.text = Utils::GetStatTypeLocalize(type);
        value.text = Utils::SubstatValueFormat(type, amount);
    };
    const auto stats = TotalStats(hero);
    show(*lb_attackTitle, StatType::BONUS_ATK, *lb_combatPower, stats->FinalAttack());
    show(*lb_defenseTitle, StatType::BONUS_DEF, *lb_surrvivability, stats->FinalDef());
    show(*lb_hpTitle, StatType::BONUS_HP, *lb_hp, stats->FinalHp());
}

void CharacterSimpleStatView::ShowLevel(const MainCharacterData& hero) {
    // The whole part is the level and the fraction is the way to the next. 12.25 means level 12,
    // with the bar a quarter full and "25%" beside it.
    const float progress = UserDataUtils::GetExpProgress(hero.GetExp(), hero.groupId, hero.subId);
    const int level = int(progress);
    const bool isTop = UserDataUtils::IsMaxLevel(level, hero.groupId, hero.subId);
    // At the top level there is nothing left to gain, so the bar is full whatever the fraction
    // says. Below it the percentage is cut, not rounded: 0.999 still reads 99%.
    const float part = isTop ? 1 : std::clamp(progress - float(level), 0.0f, 1.0f);
    expBar->SetValue(part);
    lb_progress->text = isTop ? LocalizationText::GetString("LEVEL_MAX") : fmt::format("{}%", int(part * 100));
    lb_level->text = app::HeroSheetLevel(level);
}

// ---- The hero and his slots

void CharacterEquipmentView::OnCreate() {
    View::OnCreate();
    AddSlots();
    AddPetSlot();
    AddCosmeticSlots();
    AddAncientSlots();
    OnClick(btn_detail).Add(this, &CharacterEquipmentView::ShowDetail);
    // The button leads to the soul link popup, so it is visible just where that feature is
    // enabled.
    btn_pet->SetActive(lobby::SoulLinkUtils::IsFeatureEnabled());
    OnClick(btn_pet).Add([] { SignalManager::Get<lobby::ShowSoulLinkPopupSignal>()->Dispatch(); });
}

void CharacterEquipmentView::AddSlots() {
    for (std::size_t i = 0; i < std::size(equipmentTypes); ++i) {
        // Types and places are paired by index, so the prefab must list its places in the order of
        // equipmentTypes; at() throws if there are too few.
        auto view = Utils::InstantiatePrefab<EquipmentSlotView>("GUIPrefabs/Equipment/EquipmentSlotView", slot.at(i));
        view->Init(equipmentTypes[i], i % 2 == 0);
        view->ListenOnClick({this, &CharacterEquipmentView::OnClickSlot});
        slotViews.push_back(view);
    }
}

void CharacterEquipmentView::AddCosmeticSlots() {
    for (std::size_t i = 0; i < std::size(cosmeticTypes); ++i) {
        auto view =
            Utils::InstantiatePrefab<CosmeticSlotView>("GUIPrefabs/Equipment/CosmeticSlotView", cosmeticSlot.at(i));
        view->Init(cosmeticTypes[i], i % 2 == 0);
        view->ListenOnClick({this, &CharacterEquipmentView::OnClickCosmeticSlot});
        view->ListenOnClickEnableVisual({this, &CharacterEquipmentView::OnClickBtnEnableVisual});
        view->EnableChangeVisual();
        // Cosmetic slots join the same list as the ordinary ones. UpdateData then fills both in
        // one loop, and SlotOf can find a cosmetic slot by its type.
        slotViews.push_back(view);
    }
}

void CharacterEquipmentView::AddPetSlot() {
    petSlotView = Utils::InstantiatePrefab<PetSlotView>("GUIPrefabs/Pet/PetSlotView", petSlot);
    petSlotView->Init();
    petSlotView->ListenOnClick([](Ref<PetCollectData> pet) {
        // A filled slot opens the manager on that pet; an empty one offers the list to choose
        // from.
        if (pet) SignalManager::Get<ShowPetManagerPopupSignal>()->Dispatch(pet);
        else SignalManager::Get<ShowPetListPopupSignal>()->Dispatch();
    });
}

void CharacterEquipmentView::AddAncientSlots() {
    // Without the feature ancientSlotViews stays empty, and the loop in UpdateData has nothing to
    // do.
    if (!AncientUtils::IsFeatureEnabled()) return;
    for (auto& place : ancientSlots) {
        auto view = Utils::InstantiatePrefab<AncientSlotView>("GUIPrefabs/Equipment/AncientSlotView", place);
        // The number of views made so far is the slot's type: the first gets 0, the next 1. The
        // view must therefore be added to the list after this, and the order of ancientSlots
        // decides which is which.
        view->Init(EquipmentType::ANCIENT, true, SlotType(ancientSlotViews.size()));
        view->ListenOnClick({this, &CharacterEquipmentView::OnClickSlot});
        ancientSlotViews.push_back(view);
    }
}

void CharacterEquipmentView::OnEnable() {
    View::OnEnable();
    // The screen may have been closed with the list of stats open, and it hides that list without
    // a signal. Were this left true, no model would load again.
    isCovered = false;
}

void CharacterEquipmentView::OnDisable() {
    View::OnDisable();
    // The model is dropped along with the view; a load still under way is dealt with in
    // OnModelLoaded.
    battle::ClearModel();
}

void CharacterEquipmentView::Show(const Hero& hero, bool updateModel) {
    // Must be set before the preview, which reads the hero from here.
    mainCharacterData = hero;
    if (updateModel) ShowModelPreview();
    UpdateData(hero);
}

void CharacterEquipmentView::UpdateData(const Hero& hero) {
    CharacterSimpleStatView->UpdateData(*hero);
    for (auto& view : slotViews) view->ShowWorn(hero);
    if (auto pet = PetUtilities::GetCurrentPetEquipped(*hero)) petSlotView->Equip(pet, hero);
    else petSlotView->UnEquip();
    // Ancient slots share one equipment type, so the slot type has to tell them apart.
    for (auto& view : ancientSlotViews) view->ShowWorn(hero, view->slotType);
}

void CharacterEquipmentView::ChangeTab(InventoryType tab) {
    using enum InventoryType;
    // Other lists, such as pets, have no panel here and leave the visible one as it was.
    if (tab != WEAPON && tab != ARMOR && tab != ACCESSORIES && tab != ANCIENT && tab != COSMETIC) return;
    wgEquipmentEquipped->SetActive(tab != COSMETIC);
    wgCosmeticEquipped->SetActive(tab == COSMETIC);
}

void CharacterEquipmentView::ShowModelPreview() {
    // While the stats cover the hero no model is wanted. It is loaded when they close.
    if (isCovered || !ActiveAndEnabled()) return;
    battle::LoadModelReview(*mainCharacterData, {this, &CharacterEquipmentView::OnModelLoaded},
                            Make<battle::DefaultLoadModelLogic>(modelRoot));
}

void CharacterEquipmentView::OnModelLoaded(Ref<GameObject> loaded) {
    // The state is checked a second time because the view may have been covered or disabled
    // between the request and this callback. The object is then destroyed, or it would stay in the
    // scene.
    if (isCovered || !ActiveAndEnabled()) return loaded->Destroy();  // it came too late
    model = loaded;
    PetUtilities::LoadPetBeside(model, modelRoot, *mainCharacterData);
}

void CharacterEquipmentView::ShowDetail() { SignalManager::Get<ShowCharacterStatDetailSignal>()->Dispatch(); }

void CharacterEquipmentView::OnShowCharacterDetail() {
    // Set as well as clearing the model, so that equipping something or a model that arrives late
    // does not put the hero back behind the list.
    isCovered = true;
    battle::ClearModel();
}

void CharacterEquipmentView::OnHideCharacterDetail() {
    // Has to be reset first, or ShowModelPreview would return at once.
    isCovered = false;
    ShowModelPreview();
}

void CharacterEquipmentView::OnClickSlot(Ref<EquipmentCollectData> item, EquipmentType type) {
    // An empty slot switches the tab too, which lets the player pick something for it; the popup
    // below opens just for a worn item.
    SignalManager::Get<ChangeEquipmentInventoryTabSignal>()->Dispatch(InventoryTypeOf(type));
    OnClickCosmeticSlot(item, type);
}

void CharacterEquipmentView::OnClickCosmeticSlot(Ref<EquipmentCollectData> item, EquipmentType) {
    // Cosmetic slots come here directly and switch no tab. They are on view while the cosmetic tab
    // is already chosen.
    if (!item) return;
    SignalManager::Get<ShowItemComparerPopupSignal>()->Dispatch({.LeftCollectData = item, .showLeft = true});
}

void CharacterEquipmentView::OnClickBtnEnableVisual(EquipmentType type) {
    // Asks for the opposite of the present state. The slot and model change later, when the
    // matching signal of success reaches OnEnableVisual or OnDisableVisual.
    if (mainCharacterData->_characterEquippedEquipmentData->IsEnableVisual(type))
        SignalManager::Get<DisableEquipmentVisualSignal>()->Dispatch(type);
    else SignalManager::Get<EnableEquipmentVisualSignal>()->Dispatch(type);
}

Ref<EquipmentSlotView> CharacterEquipmentView::SlotOf(EquipmentType type) const {
    // Searches ordinary and cosmetic slots. Pet and ancient slots are kept elsewhere, so their
    // types yield null and callers must check for it.
    auto found = std::ranges::find_if(slotViews, [&](auto& view) { return view->type == type; });
    return found == slotViews.end() ? Ref<EquipmentSlotView>() : *found;
}

void CharacterEquipmentView::OnEnableVisual(EquipmentType type) {
    if (auto view = SlotOf(type)) view->EnableVisual();
    // The model is loaded again as a whole, because what it wears has changed.
    ShowModelPreview();
}

void CharacterEquipmentView::OnDisableVisual(EquipmentType type) {
    if (auto view = SlotOf(type)) view->DisableVisual();
    ShowModelPreview();
}

// ---- All stats

void CharacterStatDetailRowView::Init(StatType type, int width, bool hasColor) {
    // Type and colour are kept for UpdateValue, so Init must be called before a value is shown.
    statType = type;
    bbcode = hasColor ? "F1AD4DFF" : "B6B5B1FF";
    lb_title->text = fmt::format("[{}]{}[-]", bbcode, Utils::GetStatTypeLocalize(type));
    widget->width = width;
}

void CharacterStatDetailRowView::UpdateValue(double value, const std::string& ext) {
    // The suffix stands inside the colour tags and takes the colour of the row.
    lb_value->text = fmt::format("[{}]{}{}[-]", bbcode, Utils::SubstatValueFormat(statType, value), ext);
}

void CharacterStatDetailRowView::UpdateValueWithBonus(double value, double bonusValue, const std::string& ext) {
    // The bonus travels as part of the suffix. Its own closing tag ends the green, and the rest of
    // the suffix returns to the colour of the row: a value of 10 with a bonus of 2 and the suffix
    // "%" reads "10(+2)%".
    UpdateValue(value, fmt::format("[98DB51FF](+{})[-]{}", Utils::SubstatValueFormat(statType, bonusValue), ext));
}

namespace {

// The table is a pointer to member rather than a table, so one static list of rows serves each
// instance of the view.
struct StatRow {
    Ref<Table> CharacterStatDetail::*table;
    StatType type;
    std::function<double(const EntityAbilities&)> value;
};

// The order here is the order of the rows on screen, and the first row of each table is the one
// highlighted. OnCreate builds the rows from this list and UpdateData fills them from it, so a new
// stat needs just one new entry.
const std::vector<StatRow>& StatRows() {
    using enum StatType;
    using Stats = EntityAbilities;
    constexpr auto offense = &CharacterStatDetail::table_offense, defense = &CharacterStatDetail::table_defense,
                   tactic = &CharacterStatDetail::table_tactic, survival = &CharacterStatDetail::table_survivability;
    static const std::vector<StatRow> rows = {
        {offense, BONUS_ATK, &Stats::FinalAttack},
        {offense, BONUS_CRIT_CHANCE, &Stats::FinalCritChance},
        {offense, BONUS_CRIT_DAMAGE, &Stats::FinalCritDamage},
        {offense, BONUS_DAMAGE_AGAINST_BOSS, &Stats::FinalDamageAgainstBoss},
        {offense, BONUS_SKILL_CRIT_CHANCE, &Stats::FinalSkillCritChance},
        {offense, BONUS_SKILL_CRIT_DAMAGE, &Stats::FinalSkillCritDamage},
        {offense, BONUS_DAMAGE_PVP, &Stats::FinalBonusPvpDamage},
        {offense, BONUS_ATTACK_SPEED, &Stats::FinalAttackSpeed},
        {defense, BONUS_DEF, &Stats::FinalDef},
        {defense, BONUS_MAGIC_RESIST, &Stats::FinalMagicResist},
        {defense, BONUS_DAMAGE_BLOCK, &Stats::FinalDamageBlockPerAttack},
        {defense, BONUS_MAGIC_DAMAGE_BARRIER, &Stats::FinalMagicDamageBarrier},
        {defense, BONUS_BLOCK_CHANCE, &Stats::FinalBlockChance},
        {defense, BONUS_DODGE_CHANCE, &Stats::FinalDodgeChance},
        {defense, BONUS_DAMAGE_REDUCTION, &Stats::FinalDamageReduction},
        {defense, BONUS_BOSS_DAMAGE_REDUCTION, &Stats::FinalBossDamageReduction},
        {tactic, BONUS_MOV_SPD, [](const Stats& stats) { return stats.MovSpd + stats.FinalBonusMovSpd(); }},
        {tactic, BONUS_COOLDOWN_REDUCTION, &Stats::FinalCooldownReduction},
        {tactic, BONUS_ITEM_DROP, &Stats::FinalBonusItemDropRate},
        {tactic, BONUS_EXP_GAIN, &Stats::FinalBonusExpGain},
        {tactic, BONUS_SOUL_GAIN, &Stats::FinalBonusSoulGain},
        {survival, BONUS_HP, &Stats::FinalHp},
        {survival, BONUS_HP_PER_HIT, &Stats::FinalHpPerHit},
        {survival, BONUS_HP_PER_SECOND, &Stats::FinalAutoRecoveryHpPerSecond},
        {survival, BONUS_LIFE_STEAL, &Stats::FinalLifeSteal}};
    return rows;
}

}

void CharacterStatDetail::OnCreate() {
    View::OnCreate();
    for (auto& row : StatRows()) {
        auto& table = this->*row.table;
        // The test for an empty table comes before the row is added, so the row that opens a table
        // is coloured and later ones are not.
        AddStat(table, row.type, rowWidth, table->gameObject->Children().empty());
    }
    // Done once when the rows exist, instead of after each of them.
    for (auto& table : {table_offense, table_defense, table_tactic, table_survivability}) table->Reposition();
    if (soulLinkDesc) soulLinkDesc->SetActive(lobby::SoulLinkUtils::IsFeatureEnabled());
    OnClick(btn_detail).Add(this, &CharacterStatDetail::HideDetail);
}

void CharacterStatDetail::OnLateFrame() {
    if (!groups) return;
    // Two columns need room for two rows with padding on both sides. With a row width of 300 and a
    // padding of 10 that is 640: at 639 there is one column, at 640 there are two.
    const int columns = Get<Widget>()->width < 2 * (rowWidth + 2 * groups->padding.x) ? 1 : 2;
    // This runs every frame, so the layout is touched just when the number of columns changes.
    if (groups->columns == columns) return;
    groups->columns = columns;
    groups->Reposition();
}

void CharacterStatDetail::AddStat(const Ref<Table>& table, StatType type, int width, bool hasColor) {
    // A type has one row at most; a second entry of the same type would be ignored, and its value
    // would overwrite the first.
    if (subStats.contains(type)) return;
    subStats[type] = Utils::InstantiatePrefab<CharacterStatDetailRowView>(
        "GUIPrefabs/Equipment/CharacterStatDetailRowView", table->gameObject);
    subStats[type]->Init(type, width, hasColor);
}

void CharacterStatDetail::Show() {
    gameObject->SetActive(true);
    UpdateData();
}

void CharacterStatDetail::Refresh() {
    if (gameObject->Active()) UpdateData();
}

void CharacterStatDetail::UpdateData(const Ref<MainCharacterData>& hero) {
    // Without a given hero it shows the current one.
    const auto stats = TotalStats(*(hero ? hero : CurrentHero()));
    auto uncapped = Make<EntityAbilities>();
    uncapped->TransferData(*stats);
    for (auto& row : StatRows()) {
        const double value = row.value(*stats);
        // The numbers are copied into a fresh object and read the same way from both. A value
        // below that of the copy is being held at a limit: 75 against 90 is marked as the maximum.
        const bool isHighest = value < row.value(*uncapped);
        ShowStat(row.type, value, isHighest);
    }
}

void CharacterStatDetail::ShowStat(StatType type, double value, bool isHighest) {
    auto row = subStats.find(type);
    if (row == subStats.end()) return;
    // The multiplier turns the stored number into the one shown: with 100 and "%", 0.25 becomes
    // 25%. The bonus below needs the same factor, or the two would not be in the same unit.
    auto [multiplier, ext] = EquipmentTools::GetStatOnVisual(type);
    if (isHighest) ext += " (" + LocalizationText::GetString("LEVEL_MAX") + ")";
    // The soul link bonus to drops is not part of the hero's own value, so it is shown beside it
    // instead of being added in.
    if (type == StatType::BONUS_ITEM_DROP && soulLinkDesc && lobby::SoulLinkUtils::IsFeatureEnabled())
        row->second->UpdateValueWithBonus(multiplier * value, multiplier * lobby::SoulLinkUtils::GetDropRateBonus({}),
                                          ext);
    else row->second->UpdateValue(multiplier * value, ext);
}

// Goes out as a signal because two views depend on it: this one hides, and the hero view loads its
// model again.
void CharacterStatDetail::HideDetail() { SignalManager::Get<HideCharacterStatDetailSignal>()->Dispatch(); }

namespace {

class CharacterEquipmentMediator : public MediatorOf<CharacterEquipmentView> {
    RECORD(CharacterEquipmentMediator, Mediator)
    void OnRegister() override {
        // The screen's own mediator hears these two signals as well and opens or closes the list
        // itself; here they just clear or restore the model.
        Listen<ShowCharacterStatDetailSignal>(&CharacterEquipmentView::OnShowCharacterDetail);
        Listen<HideCharacterStatDetailSignal>(&CharacterEquipmentView::OnHideCharacterDetail);
        Listen<OnEnableEquipmentVisualSignal>(&CharacterEquipmentView::OnEnableVisual);
        Listen<OnDisableEquipmentVisualSignal>(&CharacterEquipmentView::OnDisableVisual);
    }
};

void BindHeroView(Context& context) {
    context.mediationBinder->Bind<CharacterEquipmentView>().To<CharacterEquipmentMediator>();
}

// As with the bag, constructing these at program start is what registers the views and the
// binding.
const Registered<CharacterSimpleStatView, CharacterEquipmentView, CharacterStatDetailRowView, CharacterStatDetail>
    views;
const app::Feature feature("hero view", BindHeroView);

}
}
