/*
 * Draws the parts of the hero selection and turns the player's taps into callbacks and signals.
 * The popup fills the parts through Init, Show and UpdateModel, and they keep what they were
 * given, so a tap acts on what was shown last. Creating, selecting and deleting are left to
 * commands reached by signals; a trial builds its hero here and hands it to a dungeon. The model
 * stands under a root of its own with its own camera and is fitted to the panels in each frame.
 */
#include "game/heroes/roster/selection_views.h"
#include "engine/render/clips.h"
#include "game/app/level_text.h"
#include "game/app/signals.h"
#include "game/bag/pets/pet_preview.h"
#include "game/battle/models/dressed_models.h"
#include "game/battle/models/model_preview.h"
#include "game/config/heroes/character_tables.h"
#include "game/doors/hero_commands.h"
#include "game/dungeon/modes/try_modes.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/heroes/roster/name_popup.h"
#include "game/heroes/roster/roster.h"
#include "game/heroes/skills/active_tab.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_each.h"

namespace lobby {

using app::LocalizationText;
using app::Service;
using app::SignalManager;
using config::CharacterActiveSkillStat;
using player_data::MainCharacterData;
using player_data::UserDataUtils;
using ui_services::Refuse;
using ui_services::ShowTooltip;
using Roster = CharacterSelectionUtils;

namespace {

constexpr int triedHeroExp = 999'999'999;
constexpr float modelCameraSize = 1.8f;
constexpr float fullAspect = 16.0f / 9;  // in a narrower window the hero is smaller

bool CanBeChosen(CharacterCode code) { return Roster::IsCharacterAvailable(code); }

void ShowIcon(const Ref<Sprite>& sprite, const std::string& name) {
    items::Utils::UpdateIcon(sprite, name, items::AtlasName::ICON_ATLAS);
}

class CharacterTabValidator : public ToggleValidator {
    RECORD(CharacterTabValidator, ToggleValidator)
    bool IsValid(const Ref<GameObject>&) override {
        // The refusal is told here, at the tap itself, since a toggle that is held back never gets
        // as far as OnToggle.
        if (!available) Refuse("COMING_SOON");
        return available;
    }
    // False until Init has looked the class up, so a tab that isn't set up yet can't be chosen.
    bool available = false;
};

const Registered<CharacterSelectionTabView, CharacterTabValidator, CreateCharacterWidget, SelectCharacterWidget,
                 CharacterInfoSkillView, CharacterInfo, CharacterModelView>
    registered;

}

// ---- A tab

void CharacterSelectionTabView::OnCreate() { toggle->onChange.Add(this, &CharacterSelectionTabView::OnToggle); }

void CharacterSelectionTabView::Init(const config::CharacterSelectionElementInfo& entry,
                                     Callback<CharacterCode> listener) {
    // Set first, because the availability, the texts and the icons below all go by it.
    tabType = Roster::GetCharacterCode(entry.groupId);
    onSelect = std::move(listener);
    toggle->Get<CharacterTabValidator>()->available = CanBeChosen(tabType);
    SetDefaultText();
    ShowIcon(sp_avatar, Roster::GetAvatar(tabType));
    ShowIcon(sp_weapon, Roster::GetWeaponIcon(tabType, false));
    ShowIcon(sp_weapon_active, Roster::GetWeaponIcon(tabType, true));
    ShowStatus(entry);
}

void CharacterSelectionTabView::ShowStatus(const config::CharacterSelectionElementInfo& entry) {
    // New goes before hot if an entry is both; if it is neither, the badge is switched off.
    if (!entry.isNew && !entry.isHot) return DisableStatus();
    ShowIcon(sp_status, entry.isNew ? "icon_tab_new" : "icon_tab_hot");
    lb_status->text = LocalizationText::GetString(entry.isNew ? "NEW" : "HOT");
}

void CharacterSelectionTabView::SetDefaultText() {
    if (!Roster::IsCharacterAvailable(tabType)) return SetText(LocalizationText::GetString("COMING_SOON"), "");
    SetText(Roster::GetCharacterFirstName(tabType), Roster::GetCharacterLastName(tabType));
}

// Finds the labels by the names of their objects, so renaming these in the prefab would leave them
// unfilled. All matching labels below the tab are written, however many it has for its chosen and
// its default face.
void CharacterSelectionTabView::SetText(const std::string& top, const std::string& bottom) {
    for (auto& label : gameObject->AllBelow<Label>(true)) {
        const std::string& name = label->gameObject->name;
        if (name.find("firstName") != std::string::npos) label->text = top;
        else if (name.find("lastName") != std::string::npos) label->text = bottom;
    }
}

void CharacterSelectionTabView::OnToggle() {
    wg_active->SetActive(toggle->value);
    wg_default->SetActive(!toggle->value);
    // When the choice moves, two tabs change but only the one switched on reports, so the listener
    // is called once.
    if (toggle->value) onSelect(tabType);
}

// ---- A class without a hero

void CreateCharacterWidget::OnCreate() {
    OnClick(btn_crateCharacter).Add([this] { Create(CharacterCreationSource::Free); });
    OnClick(btn_createByLevel).Add(this, &CreateCharacterWidget::CreateByLevel);
    OnClick(btnTry).Add(this, &CreateCharacterWidget::Try);
}

void CreateCharacterWidget::Show(CharacterCode code, std::optional<int> triedSet) {
    gameObject->SetActive(true);
    character = code;
    selectedSetItemId = triedSet;
    const int groupId = Roster::GetCharacterId(code);
    elementInfo = config::GetConfig<config::CharacterSelectionConfig>()->GetCharacterSelectionElementInfo(groupId);

    // A class on the gift list can be created at once, whatever the config says about selling or
    // levels. Otherwise the sale and the way by level are each shown if the config has them,
    // possibly together, and the plain create button appears only if there is neither.
    const bool isGift = std::ranges::count(Service::Get<player_data::UserData>()->characterCanCreateFree, groupId) > 0;
    const bool isSold = !isGift && elementInfo->enableSell;
    const bool opensByLevel = !isGift && elementInfo->enableCreateCharacterByLevel;
    btn_crateCharacter->SetActive(!isSold && !opensByLevel);
    wg_sell->SetActive(isSold);
    lb_sellPrice->text = shop::ShopUtils::GetPriceLocalize(elementInfo->SkuFinal(), elementInfo->sellPrice, 0).sale;

    wg_createByLevel->SetActive(opensByLevel);
    // The button just looks unusable; a tap still reaches CreateByLevel, which then tells the
    // level required.
    btn_createByLevel->Get<Button>()->LookUsable(HasLevel());
    // Where a level opens the class, buying is offered only until it is reached. With 30 required
    // and 25 as the highest level, the buy button stays; at 30 it goes and the create button looks
    // usable.
    btn_buy->SetActive(!opensByLevel || !HasLevel());
    lb_buyByLevelRequire->text =
        "(" + LocalizationText::Format("REQUIRED_LEVEL_FORMAT", elementInfo->levelRequire) + ")";
    lb_buyByLevelRequire->color = HasLevel() ? colorValid : colorInvalid;
}

// Needs the entry that Show has stored. Reaching the required level exactly is enough.
bool CreateCharacterWidget::HasLevel() const {
    return UserDataUtils::GetCharacterLevelHighest(*Service::Get<player_data::UserData>()) >= elementInfo->levelRequire;
}

void CreateCharacterWidget::CreateByLevel() {
    if (HasLevel()) Create(CharacterCreationSource::LevelRequired);
    else ShowTooltip(LocalizationText::Format("CREATE_CHARACTER_BY_LEVEL_ERROR", elementInfo->levelRequire));
}

void CreateCharacterWidget::Create(CharacterCreationSource source) {
    // The class and the source are copied in, because the name arrives later, after the player has
    // dealt with the popup.
    auto create = [code = character, source](std::string name) {
        SignalManager::Get<CreateCharacterSignal>()->Dispatch(code, name, source);
    };
    SignalManager::Get<ShowChangeDisplayNamePopupSignal>()->Dispatch({.Output = create, .mayClose = true});
}

void CreateCharacterWidget::Try() {
    // No account is passed here, unlike in CreateCharacterCmd: this hero exists for the trial and
    // is handed straight to the dungeon. He gets the set that was drawn for the model on this tab.
    auto hero = UserDataUtils::CreateCharacter(Roster::GetCharacterId(character), Roster::subId,
                                               player_data::CharacterCreationContext::Demo, selectedSetItemId);
    // The experience has to come before the skills are equipped below, as they are chosen by the
    // level he has then.
    hero->SetExp(triedHeroExp);
    hero->displayName = Roster::GetCharacterFullName(character);
    items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(*hero, items::SkillPreset::PVE);
    // Runs when the trial is over and this scene has been left, so it holds the code and not the
    // widget. The class is noted before loading, because the popup reads it when it shows itself.
    auto backHere = [code = character] {
        SoulLinkUtils::GetDataManager()->SetCurrentCharacter(code);
        SignalManager::Get<LoadCharacterSelectionScreenSignal>()->Dispatch();
    };
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<dungeon::CharacterTestModeLogic>(hero, backHere));
}

// ---- A hero of the player's

void SelectCharacterWidget::OnCreate() {
    OnClick(btn_start).Add(this, &SelectCharacterWidget::Start);
    OnClick(btn_delete).Add(this, &SelectCharacterWidget::AskToDelete);
    btn_delete->SetActive(false);
}

void SelectCharacterWidget::Show(const Ref<MainCharacterData>& hero) {
    gameObject->SetActive(true);
    mainCharacterData = hero;
    lb_name->text = app::LevelText(UserDataUtils::GetCharacterLevel(*hero)) + " " + hero->displayName;
}

void SelectCharacterWidget::Start() { SignalManager::Get<SelectCharacterSignal>()->Dispatch(mainCharacterData); }

void SelectCharacterWidget::AskToDelete() {
    // Holds the hero about whom the question was asked, so the answer can't hit another one shown
    // in the meantime.
    auto remove = [hero = mainCharacterData] { SignalManager::Get<DeleteCharacterSignal>()->Dispatch(hero); };
    ui_services::AskYesOrNo(LocalizationText::GetString("DELETE_CHAR_ASK"), remove);
}

// ---- What the class is

void CharacterInfoSkillView::OnCreate() { OnClick(gameObject).Add(this, &CharacterInfoSkillView::Click); }

void CharacterInfoSkillView::Show(const ShownSkill& shown) {
    activeSkillStat = shown.skill;
    // No material means the icon's own colours; a skill that isn't in one of the hero's slots is
    // drawn in grey.
    sp_icon->material = shown.isUsable ? Ref<Material>() : Assets::Load<Material>("Materials/UI/GrayScale");
    items::Utils::GetActiveSkillIcon(shown.skill, sp_icon);
}

void CharacterInfoSkillView::MarkIf(const Ref<CharacterActiveSkillStat>& chosen) {
    // A view that is switched off may still hold a skill from a class shown earlier, so being
    // active is part of the test.
    sp_selected->gameObject->SetActive(gameObject->ActiveSelf() && activeSkillStat == chosen);
}

static std::string SoulLinkText(int groupId, const Ref<MainCharacterData>& hero) {
    auto link = SoulLinkUtils::GetBonusInfo(groupId);
    // Without a hero or a link the bonus isn't asked for and counts as 0. A zero, from here or
    // from the link itself, gives the general description instead of one that promises 0 percent.
    const double percent = hero && link ? SoulLinkUtils::GetBonusInPercentage(link->BonusType(), hero) : 0;
    if (percent == 0) return LocalizationText::GetString(Format("SOUL_LINK_SELECT_CHAR_DEFAULT_DESC_{0}", groupId));
    return LocalizationText::Format(Format("SOUL_LINK_SELECT_CHAR_DESC_{0}", groupId), percent);
}

void CharacterInfo::OnCreate() {
    for (auto& view : SkillViews) view->onSelect = {this, &CharacterInfo::SelectSkill};
    soulLinkContainer->SetActive(SoulLinkUtils::IsFeatureEnabled());
}

void CharacterInfo::Show(int groupId, const std::vector<ShownSkill>& skills, const Ref<MainCharacterData>& hero) {
    // Set before the first skill is clicked below, since SelectSkill describes it for this hero.
    // It is null for a class without one.
    shownHero = hero;
    lb_name->text = Roster::GetCharacterFullName(Roster::GetCharacterCode(groupId));
    lb_desc->text = LocalizationText::GetString(fmt::format("CHARACTER_{}_LORE", groupId));
    lb_soulLinkDesc->text = SoulLinkText(groupId, hero);
    ui_services::ShowEach(SkillViews, skills);
    if (!skills.empty()) SkillViews.front()->Click();
}

void CharacterInfo::SelectSkill(Ref<CharacterActiveSkillStat> skill) {
    lb_skill->text = items::Utils::GetActiveSkillName(skill);
    lb_skillDesc->text = DescriptionOf(skill, {shownHero});
    // All views are asked and not just the chosen one, so that the former mark goes out.
    for (auto& view : SkillViews) view->MarkIf(skill);
}

// ---- The model

void CharacterModelView::OnCreate() {
    auto camera = Camera::For(battle::GetCharacterModelRoot()->layer);
    // Has to come before the new size is set, or the ratio would be 1. With a size of 2, the ratio
    // is 0.9 and a least width of 10 becomes 9, so width and height shrink alike.
    camera->leastWidth *= modelCameraSize / camera->size;
    camera->size = modelCameraSize;
    camera->order = Camera::For(gameObject->layer)->order - 1;  // wings and blades pass behind the panels
}

// Between the panels there is less room than a narrow window has lost.
void CharacterModelView::OnFrame() {
    // The share of the full aspect is squared, so the model shrinks faster than the window. At 4:3
    // the share is 0.75 and the scale 0.5625 of modelScale; below a share of 0.7 it stays at 0.49,
    // and windows wider than 16:9 add nothing.
    const float scale = modelScale * std::pow(std::clamp(items::Utils::GetAspect() / fullAspect, 0.7f, 1.0f), 2.0f);
    battle::GetCharacterModelRoot()->SetLocalScale({scale, scale, 1});
    // Repeated in each frame, so that the model keeps its place among the panels when the window
    // changes.
    battle::AnchorUIAndModelPosition(modelRoot, battle::GetCharacterModelRoot());
}

void CharacterModelView::UpdateModel(const Ref<MainCharacterData>& hero, bool isNew) {
    // Runs once the hero's model is there, because the pet's place is reckoned from the model's
    // position. Root and shift are copied in, as loading may end later.
    auto addPet = [hero, root = modelRoot, shift = petShift](Ref<GameObject> model) {
        items::PetUtilities::LoadPetPreview(*hero, Make<battle::DefaultLoadModelLogic>(root),
                                            model->LocalPosition() + shift, root->LocalEulerAngles());
    };
    UpdateModel(hero->groupId, hero->subId, battle::DisplayCharacterInfo::Of(*hero), isNew, addPet);
}

void CharacterModelView::UpdateModel(int groupId, int subId, const battle::DisplayCharacterInfo& look, bool isNew,
                                     Callback<Ref<GameObject>> followUp) {
    auto place = [isNew, followUp](Ref<GameObject> model) {
        // Placed before followUp is called, which reads this position for the pet.
        model->SetLocalPosition({0, 0, 10});
        // The clips mustn't start by themselves, as the preview is told below with which one to
        // begin: Victory for a hero just made, Spawn for all others.
        model->GetBelow<ClipPlayer>(true)->playAutomatically = false;
        model->Get<battle::ModelPreview>()->ANIMATION_START = isNew ? "Victory" : "Spawn";
        followUp(model);
    };
    battle::LoadModelReview(groupId, subId, look, Make<battle::DefaultLoadModelLogic>(modelRoot), place);
}

}
