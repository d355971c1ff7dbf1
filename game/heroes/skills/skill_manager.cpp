/*
 * Runs the screen where skill points are spent, from the signals that open it to the saving of
 * each change. Show takes a hero and picks a preset tab; ClickPresetTab then clones that hero into
 * shown, and ClickTab draws one of the three skill tabs from the clone. Investments arrive as
 * signals, change the clone and go through SaveAndRefresh, which for an editable hero dispatches
 * the save and then calls Show again to make a fresh clone. The stored hero must therefore be up
 * to date before Show runs. TrySkills leaves for a trial battle and hands it the way back to the
 * swapping popup.
 */
#include "game/heroes/skills/skill_manager.h"
#include "engine/scene/scenes.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/game_constants.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/resource_bar.h"
#include "game/dungeon/modes/try_modes.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/heroes/skills/skill_popups.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/news.h"
#include "game/player_data/resource_commands.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/screens.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using items::SkillDataUtils;
using player_data::CurrentHero;
using tutorial::TutorialKey;

// Show starts this wait again, also when SaveSkill calls it, and OnFrame counts it down. SwapSkill
// ignores presses until it has run out.
constexpr float swapDelay = 0.2f;

class ShowSkillTreePopupCmd : public Command {
    void Execute() override {
        SignalManager::Get<ShowSkillManagerPopupSignal>()->Dispatch(CurrentHero(), true, SkillPreset::PVE);
    }
};

class ShowSkillManagerPopupCmd : public BaseShowPopupCmd {
    Inject<MainCharacterData> hero;
    Inject<bool> allowEdit;
    Inject<SkillPreset> preset;
    void Execute() override {
        SceneLoader::Get()->ForceDestroyLoadingScreen();
        // The last argument is false while the tutorial's scene is present; Show then keeps the
        // three buttons visible but deaf to touch.
        GetInstance<SkillManagerPopup>("GUIPrefabs/Skill/SkillManagerPopup", PopupCamera::UI_2)
            ->Show(hero, allowEdit, preset, !Scenes::Find("TutorialContainer"));
    }
};

void BindSkillManager(Context& context) {
    auto& binder = *context.injectionBinder;
    // These signals have no command bound here: the popup listens to them itself, in
    // ListenToInvestments.
    binder.BindSingle<InvestSkillPointToRuneOfActiveSkillSignal>();
    binder.BindSingle<DivestSkillPointFromRuneOfActiveSkillSignal>();
    binder.BindSingle<InvestSkillPointToSignatureSkillSignal>();
    binder.BindSingle<DivestSkillPointFromSignatureSkillSignal>();
    binder.BindSingle<InvestSkillPointToPassiveSkillSignal>();
    binder.BindSingle<DivestSkillPointFromPassiveSkillSignal>();
    binder.BindSingle<OnSwapSkillSignal>();
    context.commandBinder->Bind<ShowSkillTreePopupSignal>().To<ShowSkillTreePopupCmd>();
    context.commandBinder->Bind<ShowSkillManagerPopupSignal>().To<ShowSkillManagerPopupCmd>();
}

const Registered<SkillManagerTabView, SkillManagerPresetTabView, PvpSkillPresetTabMask, SkillPresetTabNotify,
                 ActiveSkillPointContainer, SkillManagerPopup>
    registered;
const app::Feature feature("skill manager", BindSkillManager);
const HomeButton homeButton({.place = "Belongings/Skills",
                             .open = Sending<ShowSkillTreePopupSignal>(),
                             .anchor = tutorial::TutAnchorObject::BTN_SHOW_SKILL});
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<SkillManagerPopup>();
    popups.SetAutoBack<SkillManagerPopup>(Screens::By<ShowMainScenePopupSignal>());
});

}

// ---- Tabs and points

void SkillManagerPresetTabView::Select() {
    // The mark is read from the player's own hero, even while another player's skills are on show.
    // The guide replaces the short notice on that first press, and the tab is selected either way.
    auto& skills = CurrentHero()->characterSkillData;
    if (tabType == SkillPreset::PVP && !skills->IsPvpSkillGuideNotified()) {
        SignalManager::Get<ShowPvpSkillGuidePopupSignal>()->Dispatch();
        skills->NotifyPvpSkillGuide();
    } else {
        ShowFact(LocalizationText::GetString("SKILL_SETTING_FOR_" + ToText(tabType)));
    }
    AbsTabView::Select();
}

void PvpSkillPresetTabMask::OnCreate() {
    OnClick(mask).Add([] { Refuse("GUIDE_SKILL_PVP_MASK"); });
}

// The lock is looked up each time the mask is enabled, so an arena unlocked while the mask is
// showing uncovers the tab at the next enabling.
void PvpSkillPresetTabMask::OnEnable() { mask->SetActive(!FeatureUtils::IsUnlockFeature(FeatureName::Arena)); }

bool SkillPresetTabNotify::IsNotify() {
    // The PVE tab gets no dot from this class, and the PVP tab gets none while the arena is
    // locked, since its mask would keep the player from acting on it.
    if (tabtype != SkillPreset::PVP || !FeatureUtils::IsUnlockFeature(FeatureName::Arena)) return false;
    auto hero = CurrentHero();
    // Either reason is enough: with 0 points left the dot still shows until the guide has been
    // opened once.
    return SkillDataUtils::GetSkillPointRemaining(*hero, tabtype) > 0 ||
           !hero->characterSkillData->IsPvpSkillGuideNotified();
}

void ActiveSkillPointContainer::Show(const MainCharacterData& hero, SkillPreset preset) {
    // The remainder depends on the preset while the total doesn't, so the same hero can read 3/12
    // in one preset and 0/12 in the other.
    lb_currentPoint->text =
        fmt::format("[F2CB7EFF][b]{}/{}[/b][-]", SkillDataUtils::GetSkillPointRemaining(hero, preset),
                    SkillDataUtils::GetSkillPointTotal(hero));
    lb_normalPoint->text = LocalizationText::Format("SKILL_POINT_NORMAL", SkillDataUtils::GetSkillPointByLevel(hero));
    lb_purchasePoint->text = LocalizationText::Format("SKILL_POINT_PURCHASE", hero.skillPointPurchased);
}

// ---- Showing

void SkillManagerPopup::OnCreate() {
    BasePopup::OnCreate();
    // The type is captured by value, because the loop's variable is gone by the time of a click.
    for (auto& tab : TabViews) OnClick(tab->gameObject).Add(this, [this, type = tab->type] { ClickTab(type); });
    for (SkillPreset preset : EnumMembers<SkillPreset>())
        PresetTabViews.at(int(preset))->Init(preset, {this, &SkillManagerPopup::ClickPresetTab});
    userResourcesView = InstantiateUserResourcesView({resourcesContainer,
                                                      UserResourcesLeftCornerType::Back,
                                                      {this, &SkillManagerPopup::Back},
                                                      LocalizationText::GetString("SKIL_MANAGER_TITLE")});
    OnClick(btn_swapSkill).Add(this, &SkillManagerPopup::SwapSkill);
    OnClick(btn_reset).Add(this, &SkillManagerPopup::ResetSkill);
    OnClick(btn_purchase).Add(this, &SkillManagerPopup::PurchaseSkill);
    // Listeners are added on creation and not in Show, which runs again after each save and would
    // add them over and over.
    ListenToInvestments();
    ListenToPoints();
}

void SkillManagerPopup::onEnable() {
    BasePopup::onEnable();
    TellTutorial(TutorialKey::SHOW_SKILL_POPUP);
}

void SkillManagerPopup::OnDisable() {
    BasePopup::OnDisable();
    // The next opening starts on the active skills. A save calls Show without hiding the popup
    // first, so the player stays on the current tab.
    curTab = SkillTabType::ActiveSkill;
}

void SkillManagerPopup::Show(Ref<MainCharacterData> hero, bool allowEdit, SkillPreset preset, bool isEnable) {
    timeEnable = swapDelay;
    SetActive(true);
    for (auto& button : {btn_purchase, btn_reset, btn_swapSkill}) {
        button->SetActive(allowEdit);
        button->Get<TouchArea>()->SetEnabled(isEnable);
    }
    userResourcesView->EnableResources(allowEdit);
    userResourcesView->EnableSetting(allowEdit);
    // Must be set before the preset tabs change below: their callback, ClickPresetTab, ends in
    // ClickTab, which reads it to decide whether news counts as seen.
    shown.allowEdit = allowEdit;
    ShowDots(allowEdit);
    const std::string title = LocalizationText::GetString("SKIL_MANAGER_TITLE");
    userResourcesView->lb_title->text = allowEdit ? title : title + " · " + hero->displayName;
    // The name has to be read before the hero is moved away. The parameter is a Ref taken by
    // value, so SaveSkill can pass this very field.
    targetMainCharacterData = std::move(hero);
    // This leads to ClickPresetTab, which clones targetMainCharacterData, so the hero has to be in
    // place by now.
    for (auto& tab : PresetTabViews) tab->OnChangeTab(preset);
}

// They tell of the player's own hero.
void SkillManagerPopup::ShowDots(bool isOwnHero) {
    auto show = [isOwnHero](auto& tab) {
        auto dot = tab->gameObject->template Get<AbsButtonNotify>();
        dot->SetEnabled(isOwnHero);
        // The icon may still be lit from an earlier showing of the player's own hero, so it is put
        // out by hand.
        if (!isOwnHero) dot->icon_notify->SetActive(false);
    };
    std::ranges::for_each(TabViews, show);
    std::ranges::for_each(PresetTabViews, show);
}

void SkillManagerPopup::ClickPresetTab(SkillPreset preset) {
    auto& hero = *targetMainCharacterData;
    // A PVP preset that was never set up starts as a copy of the PVE one. It is filled in the
    // target hero before the clone is made, so the clone has it too. Later changes to PVE aren't
    // carried over by this.
    if (preset == SkillPreset::PVP && !hero.pvpPresetData->HasInited())
        hero.pvpPresetData->TransferData(*hero.GetPreset(SkillPreset::PVE));
    shown.preset = preset;
    // A new clone drops whatever was not saved: after a reset, switching the preset brings the old
    // levels back.
    shown.hero = SkillDataUtils::CloneMainCharacterData(hero);
    userResourcesView->preset = preset;
    RefreshData();
}

void SkillManagerPopup::ClickTab(SkillTabType tab) {
    using News = player_data::NewSkillUnlockDataManager;
    curTab = tab;
    for (auto& view : TabViews) view->wg_active->SetActive(view->type == tab);
    auto present = [&](SkillTabType type, auto& container, void (News::*setSeen)()) {
        if (type != tab) return container->Hide();
        // Looking at another player's skills must not use up the player's own news marks.
        if (shown.allowEdit) ((*Service::Get<News>()).*setSeen)();
        container->Show(shown);
    };
    // One of the three is shown and the other two are hidden, so this can be called again with the
    // same tab, and RefreshData relies on that to redraw.
    present(SkillTabType::ActiveSkill, ActiveSkillContainer, &News::SetHasSeenActiveSkill);
    present(SkillTabType::SignatureSkill, SignatureSkillContainer, &News::SetHasSeenSignatureSkill);
    present(SkillTabType::PassiveSkill, PassiveSkillContainer, &News::SetHasSeenPassiveSkill);
    ActiveSkillPointContainer->Show(*shown.hero, shown.preset);
}

// ---- Changes

items::SkillEquippedData& SkillManagerPopup::Loadout(SkillPreset preset) const {
    // The reference points into the working copy. Don't hold it across SaveAndRefresh, which may
    // replace that copy with a new clone.
    return *SkillDataUtils::GetSkillEquippedData(*shown.hero, preset);
}

int SkillManagerPopup::Affordable(int levels, SkillPreset preset) const {
    // With 3 points left, a wish for 5 levels gives 3 and a wish for -1 gives 0. The remainder
    // must not be negative, as std::clamp needs its lower bound to be no greater than its upper
    // one.
    return std::clamp(levels, 0, SkillDataUtils::GetSkillPointRemaining(*shown.hero, preset));
}

void SkillManagerPopup::ListenToInvestments() {
    auto listen = [this](auto signal, auto change) { signal->Add(this, change); };
    listen(SignalManager::Get<InvestSkillPointToRuneOfActiveSkillSignal>(),
           [this](int skillId, SkillRuneType rune, int levels, SkillPreset preset) {
               // The preset comes with the signal, and both the points left and the loadout are
               // taken from it, not from shown.preset.
               Loadout(preset).InvestToRuneOfSkill(skillId, rune, Affordable(levels, preset));
               SaveAndRefresh();
               TellTutorial(TutorialKey::INVEST_ACTIVE_SKILL);
           });
    listen(SignalManager::Get<DivestSkillPointFromRuneOfActiveSkillSignal>(),
           [this](int skillId, SkillRuneType rune, SkillPreset preset) {
               // Giving levels back costs no points, so no divesting handler goes through
               // Affordable.
               Loadout(preset).DivestRuneOfSkill(skillId, rune);
               SaveAndRefresh();
           });
    listen(SignalManager::Get<InvestSkillPointToSignatureSkillSignal>(),
           [this](int skillId, int levels, SkillPreset preset) {
               Loadout(preset).InvestSignatureSkill(skillId, Affordable(levels, preset));
               SaveAndRefresh();
           });
    listen(SignalManager::Get<DivestSkillPointFromSignatureSkillSignal>(), [this](int skillId, SkillPreset preset) {
        Loadout(preset).DivestSignatureSkill(skillId);
        SaveAndRefresh();
    });
    listen(SignalManager::Get<InvestSkillPointToPassiveSkillSignal>(),
           [this](int skillId, int levels, SkillPreset preset) {
               Loadout(preset).InvestPassiveSkill(skillId, Affordable(levels, preset));
               SaveAndRefresh();
           });
    listen(SignalManager::Get<DivestSkillPointFromPassiveSkillSignal>(), [this](int skillId, SkillPreset preset) {
        Loadout(preset).DivestPassiveSkill(skillId);
        SaveAndRefresh();
    });
    // By now the swapping popup has written the new slots into the hero that SwapSkill gave it,
    // which is the working copy, so an ordinary save carries them on.
    listen(SignalManager::Get<OnSwapSkillSignal>(), &SkillManagerPopup::SaveAndRefresh);
}

// While it is hidden there is nothing to follow: the next showing makes a new copy.
void SkillManagerPopup::ListenToPoints() {
    SignalManager::Get<OnPurchaseSkillPointSuccessSignal>()->Add(this, [this](int points) {
        if (!ActiveAndEnabled()) return;
        // The purchase has already raised the stored hero's total. Adding the same points to the
        // working copy, rather than cloning again, keeps a reset that isn't saved yet.
        shown.hero->skillPointPurchased += points;
        RefreshData();
    });
    SignalManager::Get<player_data::OnAddCharacterSkillPointSuccessSignal>()->Add(this, [this](int points) {
        if (!ActiveAndEnabled()) return;
        shown.hero->characterSkillData->AddPointBonus(points);
        RefreshData();
    });
}

void SkillManagerPopup::SaveSkill() {
    // The command writes to the current hero, whoever is on show, so callers must check allowEdit
    // first.
    SignalManager::Get<SaveCharacterSkillDataSignal>()->Dispatch(
        SkillDataUtils::GetSkillEquippedData(*shown.hero, shown.preset), shown.preset);
    // Clones the hero just saved. The last argument is true, so buttons that were shut for a
    // lesson answer again after a save.
    Show(targetMainCharacterData, true, shown.preset, true);
}

void SkillManagerPopup::SaveAndRefresh() {
    // For another player's hero a change stays in the working copy and is gone at the next
    // showing.
    if (shown.allowEdit) SaveSkill();
    else RefreshData();
}

// ---- Buttons

void SkillManagerPopup::SwapSkill() {
    if (!shown.allowEdit || timeEnable > 0) return;
    SignalManager::Get<ShowSwapSkillPopupSignal>()->Dispatch(shown.hero, shown.preset);
}

void SkillManagerPopup::ResetSkill() {
    if (!shown.allowEdit) return;
    const bool isPvp = shown.preset == SkillPreset::PVP;
    SignalManager::Get<ShowConfirmWithTitlePopupSignal>()->Dispatch(
        {LocalizationText::GetString("RESETALL_SKILL_POPUP_TITLE"),
         LocalizationText::GetString(isPvp ? "RESETALL_SKILL_POPUP_CONTENT_PVP" : "RESETALL_SKILL_POPUP_CONTENT"),
         LocalizationText::BTN_CANCEL,
         LocalizationText::BTN_OK,
         {},
         {this, [this] {
              // The loadout is looked up when the player confirms. No save follows here: the
              // emptied loadout is written with the next change or by Back.
              shown.Loadout().Reset();
              RefreshData();
          }}});
}

void SkillManagerPopup::PurchaseSkill() {
    if (!shown.allowEdit) return;
    const int most = config::GetConfig<config::GameConfigConstant>()->config.maxSkillPointCanPurchase;
    // Turning the player away at the cap also keeps the purchase popup's range valid: with 10 of
    // 10 bought it would run from 1 to 0.
    if (CurrentHero()->skillPointPurchased >= most) return Refuse("CANT_PURCHASE_MORE_SKILL_POINT");
    SignalManager::Get<ShowPurchaseSkillPointPopupSignal>()->Dispatch();
}

void SkillManagerPopup::TestSkill() {
    // The trial takes the stored hero, so a reset that isn't saved yet has no part in it.
    auto copy = SkillDataUtils::CloneMainCharacterData(*CurrentHero());
    TrySkills(copy, shown.preset);
}

void SkillManagerPopup::Back() {
    // This button saves before closing, so a pending reset is kept when leaving this way.
    if (shown.allowEdit) SaveSkill();
    BackPopup();
}

// Opens the skill manager and over it the swapping, with these skills in the slots.
static void ResumeSwapping(const std::vector<int>& equipped, SkillPreset preset) {
    SignalManager::Get<ShowSkillManagerPopupSignal>()->Dispatch(CurrentHero(), true, preset);
    auto manager = Service::Get<PopupManager>()->Cached<SkillManagerPopup>();
    if (!manager) return;
    // The showing above has just started the swap delay, and SwapSkill would return at once
    // without this.
    manager->ForceEnableSwap();
    manager->SwapSkill();
    // The slots come last, because showing the swapping popup makes a new copy and would overwrite
    // them.
    if (auto swapping = Service::Get<PopupManager>()->Cached<SwapSkillPopup>())
        swapping->UpdateActiveSkillSelected(equipped);
}

void TrySkills(const Ref<MainCharacterData>& copy, SkillPreset preset) {
    // The captured Ref keeps the copy alive through the battle. Its slots are read when the battle
    // hands control back, not now.
    auto resume = [copy, preset] {
        ResumeSwapping(copy->GetPreset(preset)->skillEquippedData->listActiveSkillEquipped, preset);
    };
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<dungeon::TestSkillModeLogic>(copy, preset, resume));
}

}
