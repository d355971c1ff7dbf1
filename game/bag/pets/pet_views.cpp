/*
 * Builds the widgets that show one pet: its slot, the icons of what it shares and what it can
 * cast, its stat rows, and the panel that holds them. PetInfoContainer creates its equipment slots
 * once in OnInit; each OnShow then stores the pet, the hero and the preview flag before it fills
 * the parts, because the Show helpers and later taps read those fields. The small views likewise
 * keep what they were shown with and work out their texts only when tapped. Taps leave as signals
 * that open notes and popups, and a mediator brings news of locking and enhancing back to the
 * panel.
 */
#include "game/bag/pets/pet_views.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/bag/equipment/hero_view.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/config/items/pet_tables.h"
#include "game/config/stat_builders.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/equipment_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_each.h"
#include "game/ui_services/small_widgets.h"

namespace items {
using app::LocalizationText;
using app::SignalManager;
using config::PetSkillStats;

// ---- Words and icons

namespace PetUtilities {

// Names a share and works out what it is worth to the hero now. A type without a configured entry
// gets placeholder words. The comparison with SHARE_HP relies on the order of ShareStatType: types
// up to it are shown like BONUS_ATK, later ones like BONUS_ATK_PERCENT, so the place of a new type
// in the enum decides its format.
NameAndDescription GetShareStatInfo(const PetShareStat& share, config::PetData& petData) {
    auto* info = config::GetConfig<config::PetGenerationConfig>()->GetShareStatInfo(share.type);
    if (!info) return {"Undifined", "Undifined"};
    const StatType shownAs = share.type <= ShareStatType::SHARE_HP ? StatType::BONUS_ATK : StatType::BONUS_ATK_PERCENT;
    const auto [multiplier, suffix] = EquipmentTools::GetStatOnVisual(shownAs);
    // The pet's own total times the shared fraction, scaled for display. With a total of 200, a
    // share of 0.15 and a multiplier of 1 the gain is 30.
    const double gain = GetStatValue(share.type, *petData.GetTotalStats()) * share.value * multiplier;
    // The description takes the share first, as 15 for 0.15, and the gain with its suffix second;
    // the localized text has to expect them in that order.
    return {LocalizationText::GetString(info->nameLocalize),
            LocalizationText::Format(info->descLocalize,
                                     Utils::SubstatValueFormat(StatType::BONUS_ATK_PERCENT, share.value * 100),
                                     Utils::SubstatValueFormat(shownAs, gain) + suffix)};
}

// Pets cast their buffs with their second skill.
static std::string DescribeBuff(const std::string& format, const PetSkillStats& skill) {
    using enum battle::ModifierType;
    // The figure is loaded only to read the buff settings in its skill configs; no copy of it is
    // put into the scene.
    auto figure = Assets::Load<GameObject>(battle::GetCharacterPrefabPath(skill.groupId, skill.subId));
    const std::string strength = Utils::SubstatValueFormat(StatType::BONUS_ATK_PERCENT, skill.scalePower * 100) + "%";
    auto& second = figure->Get<battle::ActiveSkillEventFrameConfig>()->skillConfigs.at(1);
    // The first buff of a known kind decides the text. The number of strengths handed over differs
    // by kind, two for Warcry, three for Bless and one for WildHowl, and the duration comes before
    // them.
    for (auto& frame : second->FindAllEventFrameConfigsOf(battle::EventType::Buff)) {
        auto& buff = frame->buffObject;
        switch (buff->type) {
            case Warcry: return Format(format, buff->duration, strength, strength);
            case Bless: return Format(format, buff->duration, strength, strength, strength);
            case WildHowl: return Format(format, buff->duration, strength);
            default: continue;
        }
    }
    // Without a buff of a known kind the text goes back with its placeholders unfilled.
    return format;
}

// Most of the work is for texts that hold a buff marker: the whole text is then replaced by the
// buff's own, filled in by DescribeBuff. Any other text is returned as it is.
std::string GetSkillDescription(const PetSkillStats& skill) {
    const std::string text = LocalizationText::GetString(skill.skillDescLocalize);
    // Markers are tried in this order and the first one found wins. Without its first and last
    // character a marker is the key of the buff's text, so one of 12 characters yields a key of
    // 10.
    for (auto marker : {PetSkillStats::BUFF_WARCRY, PetSkillStats::BUFF_WILD_HOWL, PetSkillStats::BUFF_BLESS})
        if (text.find(marker) != std::string::npos)
            return DescribeBuff(LocalizationText::GetString(marker.substr(1, marker.size() - 2)), skill);
    return text;
}

// The sprite's name is made from the type's own text in lower case, so a new share type needs a
// sprite in the atlas that is named to match.
void GetShareStatSkillIcon(ShareStatType type, const Ref<Sprite>& icon) {
    Utils::UpdateIcon(icon, "icon_stat_" + ToLower(ToText(type)), AtlasName::ICON_ATLAS);
}

void GetPetSkillIcon(const PetSkillStats& skill, const Ref<Sprite>& icon) {
    Utils::UpdateIcon(icon, skill.icon, AtlasName::SKILL_ICON);
}

}

// ---- The slot

void PetSlotView::OnCreate() {
    View::OnCreate();
    OnClick(gameObject).Add(this, &PetSlotView::OnClickObject);
    OnClick(sp_changeVisualEnableRight->gameObject).Add([this] { onClickEnableVisual(); });
    // The button for changing the look starts hidden. A screen that wants it has to call
    // EnableChangeVisual after creation, or this line would undo it.
    DisableChangeVisual();
}

// The flag is needed besides hiding the label, because Equip sets the label's visibility anew for
// each pet.
void PetSlotView::DisableRarityTitle() {
    enableRarityTitle = false;
    Get<ItemCell>()->lb_rightTop->gameObject->SetActive(false);
}

// The hero matters only for the lock, which is looked up by collectID in his lock data. Title and
// lock are set after ShowPet has filled the cell, so that this slot's settings have the last word.
void PetSlotView::Equip(const Ref<PetCollectData>& pet, const Ref<MainCharacterData>& hero) {
    petCollectData = pet;
    auto owner = hero ? hero : player_data::CurrentHero();
    auto cell = Get<ItemCell>();
    cell->ShowPet(pet);
    cell->lb_rightTop->gameObject->SetActive(enableRarityTitle);
    cell->icon_lock->SetActive(owner->equipmentLockData->IsLockedPet(pet->collectID));
}

// Clearing the pet makes later taps report none. The default icon goes in after ShowEmpty, so that
// an empty slot still tells what belongs there.
void PetSlotView::UnEquip() {
    petCollectData = nullptr;
    auto cell = Get<ItemCell>();
    cell->ShowEmpty();
    cell->icon_lock->SetActive(false);
    Utils::GetPetSlotIconDefault(cell->sp_icon);
}

void PetSlotView::EnableVisual() { ShowVisualIcon(sp_changeVisualEnableRight, true); }

void PetSlotView::DisableVisual() { ShowVisualIcon(sp_changeVisualEnableRight, false); }

// Listeners get a Ref of their own, so the pet stays the same for them even if one of them equips
// or empties this slot meanwhile.
void PetSlotView::OnClickObject() {
    if (isLock) ui_services::Refuse("COMING_SOON");
    else onClick(Ref(petCollectData));
}

// ---- Shares and skills

void PetShareStatView::OnCreate() { OnClick(gameObject).Add(this, &PetShareStatView::Click); }

// Pet and hero are kept for Click, which needs both to work out the gain.
void PetShareStatView::Show(const PetShareStat& share, const Ref<PetCollectData>& pet,
                            const Ref<MainCharacterData>& hero) {
    petShareStat = share;
    petCollectData = pet;
    mainCharacterData = hero;
    gameObject->SetActive(true);
    PetUtilities::GetShareStatSkillIcon(share.type, sp_icon);
    // A share of 0.15 is formatted as 15 and gets its percent sign here; BONUS_ATK merely selects
    // the number format.
    lb_percent->text = Utils::SubstatValueFormat(StatType::BONUS_ATK, share.value * 100) + "%";
}

void PetShareStatView::Click(Ref<GameObject> tapped) {
    // The pet's data is generated at each tap rather than kept from Show, so the gain follows
    // equipment that was changed in between.
    auto info = PetUtilities::GetShareStatInfo(petShareStat,
                                               *PetUtilities::GeneratePetData(*mainCharacterData, petCollectData));
    SignalManager::Get<ShowSkillInfoPopupSignal>()->Dispatch(
        ShowSkillInfoParameter{info.name, "", info.desc, tapped, {40, 40}});
}

void PetSkillView::OnCreate() { OnClick(gameObject).Add(this, &PetSkillView::Click); }

void PetSkillView::Show(const Ref<PetSkillStats>& skill) {
    petSkillStats = skill;
    gameObject->SetActive(true);
    PetUtilities::GetPetSkillIcon(*skill, sp_icon);
}

void PetSkillView::Click(Ref<GameObject> tapped) {
    // The note is placed by the offset field, which can be set for each view, while
    // PetShareStatView uses a fixed one.
    const ShowSkillInfoParameter note{LocalizationText::GetString(petSkillStats->skillNameLocalize), "",
                                      PetUtilities::GetSkillDescription(*petSkillStats), tapped, offset};
    SignalManager::Get<ShowSkillInfoPopupSignal>()->Dispatch(note);
}

// ---- Stats

namespace {

// One line of the stat list: type gives the row its name and number format, source tells which of
// the pet's totals fills it, and isMain picks the table.
struct StatRow {
    StatType type;
    ShareStatType source;
    bool isMain = false;
};
// The order here is the order of the rows, and Show pairs statRows[i] with subStats[i]. The three
// main stats, defence and health among them, go to table_offense, the other five to table_defense.
constexpr StatRow statRows[] = {{StatType::BONUS_ATK, ShareStatType::SHARE_ATK, true},
                                {StatType::BONUS_DEF, ShareStatType::SHARE_DEF, true},
                                {StatType::BONUS_HP, ShareStatType::SHARE_HP, true},
                                {StatType::BONUS_DAMAGE_AGAINST_BOSS, ShareStatType::SHARE_BOSS_DMG},
                                {StatType::BONUS_DAMAGE_PVP, ShareStatType::SHARE_PVP_DMG},
                                {StatType::BONUS_ITEM_DROP, ShareStatType::SHARE_ITEM_BONUS},
                                {StatType::BONUS_EXP_GAIN, ShareStatType::SHARE_EXP_BONUS},
                                {StatType::BONUS_SOUL_GAIN, ShareStatType::SHARE_SOUL_BONUS}};
constexpr int statRowWidth = 240, slotsToCome = 2;

}

void PetStatDetailContainer::AddRows() {
    auto titles = gameObject->Add<ui_services::EvenLetters>();
    for (auto& stat : statRows) {
        auto row = Utils::AddChild(rowPrefab, (stat.isMain ? table_offense : table_defense)->gameObject);
        row->name = ToText(stat.type);
        subStats.push_back(row->Get<CharacterStatDetailRowView>());
        subStats.back()->Init(stat.type, statRowWidth, false);
        titles->lines.push_back(subStats.back()->lb_title);
    }
    // The tables are laid out once, after they have received all their rows.
    table_offense->Reposition();
    table_defense->Reposition();
}

void PetStatDetailContainer::Show(const Ref<PetCollectData>& pet, const MainCharacterData& hero) {
    // Rows are made at the first Show and reused afterwards; a second call of AddRows would double
    // them and run past the end of statRows.
    if (subStats.empty()) AddRows();
    auto total = PetUtilities::GeneratePetData(hero, pet)->GetTotalStats();
    for (std::size_t i = 0; i < subStats.size(); ++i) {
        const auto [multiplier, suffix] = EquipmentTools::GetStatOnVisual(statRows[i].type);
        subStats[i]->UpdateValue(multiplier * PetUtilities::GetStatValue(statRows[i].source, *total), suffix);
    }
}

// ---- The panel

void PetInfoContainer::OnInit() {
    auto addSlot = [&] { return Utils::AddChild(slotPrefab, tableEquipment->gameObject)->Get<EquipmentSlotView>(); };
    for (auto type : PetUtilities::GetEquipmentTypes()) {
        auto view = addSlot();
        view->gameObject->name = ToText(type);
        // The size is read before the new view is pushed, so the flag runs true, false, true and
        // so on along the slots.
        view->Init(type, slotViews.size() % 2 == 0);
        view->ListenOnClick({this, &PetInfoContainer::OnClickSlot});
        slotViews.push_back(view);
    }
    // These placeholders stay out of slotViews, so ShowSlots does not try to put equipment into
    // them.
    for (int i = 0; i < slotsToCome; ++i) {
        auto view = addSlot();
        view->ComingSoon();
        view->isLock = true;
    }
    tableEquipment->Reposition();
}

battle::EffectPathIndex PetInfoContainer::UpgradeEffectPathIndex() { return battle::EffectPathIndex::PetUpgradeFx; }

void PetInfoContainer::SetActiveWgInUse(bool active) { equipmentView->SetActiveWgInUse(active); }

void PetInfoContainer::OnShow(const Ref<IItem>& item, const StatLines&, const StatLines&, const Hero& hero,
                              bool preview) {
    // The item must be a pet and the hero must be given, as both are dereferenced below. The stat
    // lines go unused, since the stat container works out its own totals.
    pet = Cast<PetCollectData>(item);
    mainCharacterData = hero;
    isPreview = preview;
    petStatDetailContainer->Show(pet, *hero);
    ShowShareStats();
    ShowSkills();
    ShowSlots();
    equipmentView->Show(item, hero);
    Utils::GetPetName(pet->PetConfigId, lb_name);
    Utils::GetEquipmentRarityTitle(pet->Rarity(), lb_rarityTitle);
}

void PetInfoContainer::ShowShareStats() {
    auto& shares = pet->PetConfigId->shareStats;
    // Pet and hero travel along as the further arguments of PetShareStatView::Show.
    ui_services::ShowEach(PetShareStatViews, shares, pet, mainCharacterData);
}

void PetInfoContainer::ShowSkills() {
    auto& look = PetUtilities::GetVisual(*pet->PetConfigId);
    auto skills = config::GetConfig<config::PetConfig>()->GetAllSkillStats(look.groupId, look.subId);
    std::set<int> groups;
    // Only one entry of each skillGroup is kept, because insert reports false for a group already
    // in the set: groups 1, 1, 2 leave two icons. The list is a local copy, so the configuration
    // keeps its entries.
    std::erase_if(skills, [&](auto& skill) { return !groups.insert(skill->skillGroup).second; });
    ui_services::ShowEach(PetSkillViews, skills);
}

void PetInfoContainer::ShowSlots() {
    for (auto& view : slotViews) {
        // What is worn is asked from the hero's data by pet and slot type. Empty slots are cleared
        // explicitly, or they would go on showing the last pet's items.
        if (auto item = PetUtilities::GetEquipmentEquippedInSlot(*mainCharacterData, pet, view->type))
            view->Equip(item, mainCharacterData);
        else view->UnEquip();
    }
}

// Outside a preview the inventory turns to the slot's tab even when the slot is empty, so that
// fitting items come into view; the comparer opens only for an item that is worn.
void PetInfoContainer::OnClickSlot(Ref<EquipmentCollectData> item, EquipmentType type) {
    if (isPreview) return PreviewWorn(item);
    SignalManager::Get<ChangeEquipmentInventoryTabSignal>()->Dispatch(InventoryTypeOf(type));
    if (!item) return;
    SignalManager::Get<ShowItemComparerPopupSignal>()->Dispatch(
        {.LeftCollectData = item, .wearer = pet, .showLeft = true});
}

// Opens the worn item's preview and, once that is done, the pet's again. Hero and pet are captured
// by value, so the way back works even if this panel has moved on to another pet.
void PetInfoContainer::PreviewWorn(const Ref<EquipmentCollectData>& item) {
    if (!item) return;
    auto preview = [hero = mainCharacterData](const Ref<IItem>& shown, const Callback<>& afterwards) {
        SignalManager::Get<ShowEquipmentPreviewPopupSignal>()->Dispatch(
            ShowEquipmentPreviewParameter(shown, afterwards, afterwards, hero));
    };
    // The inner preview gets an empty callback, which ends the chain after the pet.
    preview(item, [preview, wearer = pet] { preview(wearer, [] {}); });
}

namespace {

// The three handlers are inherited from AbsItemInfoContainer; this only connects them to the
// signals of locking, unlocking and enhancing.
class PetInfoContainerMediator : public MediatorOf<PetInfoContainer> {
    RECORD(PetInfoContainerMediator, Mediator)
    void OnRegister() override {
        Listen<OnLockEquipmentSuccessSignal>(&PetInfoContainer::OnLockEquipment);
        Listen<OnUnlockEquipmentSuccessSignal>(&PetInfoContainer::OnUnlockEquipment);
        Listen<OnEnhanceEquipmentSuccessSignal>(&PetInfoContainer::OnEnhanceEquipment);
    }
};

void BindPetViews(Context& context) {
    context.mediationBinder->Bind<PetInfoContainer>().To<PetInfoContainerMediator>();
}
const app::Feature feature("pet views", BindPetViews);
// Lists all five view classes of the header; a new one belongs here too.
const Registered<PetSlotView, PetShareStatView, PetSkillView, PetStatDetailContainer, PetInfoContainer> registered;

}
}
