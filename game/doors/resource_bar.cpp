/*
 * Builds a screen's bar and keeps it current. InstantiateUserResourcesView makes the view from its
 * prefab and passes the screen's parameter to Init, which keeps a copy for the later steps to
 * read. From then on OnFrame reads the current hero again and rewrites labels, timers and the
 * scale of the row. Presses go out as signals or messages through the free functions at the top,
 * while two mediators bring signals in to the views.
 */
#include "game/doors/resource_bar.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/level_text.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/account/key_config.h"
#include "game/config/game_constants.h"
#include "game/doors/double_exp_buff.h"
#include "game/doors/hero_commands.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/shop_signals.h"
#include "game/doors/skill_signals.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include "game/records/bought_data.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::SignalManager;
using app::TimeUtils;
using items::SkillDataUtils;
using player_data::CurrentHero;
using player_data::UserDataUtils;
using player_data::UserResourcesUtils;
using shop::ShopTabType;

// ---- Where the counters lead

void ShowShop(ShopTabType tab) { SignalManager::Get<shop::ShowShopPopupSignal>()->Dispatch(tab); }

void ShowOffers(std::string category, ShopTabType otherwise) {
    SignalManager::Get<shop::ShowOffersSignal>()->Dispatch(category, otherwise);
}
void BuyCrystal() { ShowOffers("BoostItemCrystalPack", ShopTabType::Crystal); }
void BuySoul() { ShowOffers("BoostItemPack", ShopTabType::Soul); }
void BuyStamina() { ShowShop(ShopTabType::Stamina); }
// Arena keys are sold along with stamina, so both counters open the same tab.
void BuyArenaKey() { ShowShop(ShopTabType::Stamina); }
void Setting() { SignalManager::Get<ShowSettingPopupSignal>()->Dispatch({}); }

bool VideoPointsComeDaily() { return config::GetConfig<config::KeyConfig>()->GetVideoPointConfig().enableDailyMode; }

void BuyVOD() {
    if (!VideoPointsComeDaily()) return Refuse("COMING_SOON");
    ShowFact(LocalizationText::Format("VIDEO_POINT_RESET_IN", TimeUtils::WaitForNextDay()));
}

// The limit is held against the points already purchased, not the unspent ones: with a limit of
// 10, a hero with 9 purchased gets the popup and one with 10 is refused.
void BuySkillPoint() {
    const int limit = config::GetConfig<config::GameConfigConstant>()->config.maxSkillPointCanPurchase;
    if (SkillDataUtils::GetSkillPointByPurchased(*CurrentHero()) < limit)
        SignalManager::Get<ShowPurchaseSkillPointPopupSignal>()->Dispatch();
    else Refuse("CANT_PURCHASE_MORE_SKILL_POINT");
}

// ---- What they show

std::string OutOf(int amount, int most) { return Utils::NumberQuantityFormat(amount) + "/" + ToText(most); }

// At 0 or below only the timer is hidden; the label keeps its last text until a wait begins again.
void ShowRecovery(const Ref<GameObject>& timer, const Ref<Label>& label, int seconds) {
    timer->SetActive(seconds > 0);
    if (seconds > 0) label->text = TimeUtils::TimeToString(seconds, false);
}

class UserResourcesMediator : public MediatorOf<UserResourcesView> {
    RECORD(UserResourcesMediator, Mediator)
    void OnRegister() override {
        Listen<OnSaveToCloudSuccessSignal>(this, &UserResourcesMediator::FxSave);
        Listen<shop::OnBuyDoubleExpPackageSuccessSignal>(&UserResourcesView::EnableDoubleExpBuff);
    }
    // A bar that is not active and enabled skips the flash, which would run unseen.
    void FxSave() {
        if (ActiveAndEnabled()) view->OnSave();
    }
};

// Unlike level and experience, the name is not read again in each frame, so a change has to arrive
// by this signal.
class MainSceneUserDataMediator : public MediatorOf<UserDataView> {
    RECORD(MainSceneUserDataMediator, Mediator)
    void OnRegister() override { Listen<OnChangeDisplayNameSuccessSignal>(&UserDataView::UpdateDisplayName); }
};

Registered<UserDataView, UserResourcesView> registered;

}

// ---- Asking for a bar

using Parameter = InstantiateUserResourcesParameter;

Parameter::InstantiateUserResourcesParameter(Ref<GameObject> parent, UserResourcesLeftCornerType corner,
                                             Callback<> onBack, std::string title)
    : CornerType(corner), parent(std::move(parent)), onBack(std::move(onBack)), title(std::move(title)) {}

// The setters return the object itself, so they can be chained on a temporary within the call to
// InstantiateUserResourcesView; Init copies the result before the temporary ends.
Parameter& Parameter::SetEnableBorder() {
    enableBorder = true;
    return *this;
}
Parameter& Parameter::DisableResources() {
    enableResources = false;
    return *this;
}
Parameter& Parameter::DisableSetting() {
    enableSetting = false;
    return *this;
}
// Replaces the default list rather than adding to it. Order and duplicates have no effect, because
// ShowWantedResources only asks whether a type occurs.
Parameter& Parameter::SetResourcesType(std::vector<ResourceType> types) {
    ResourceTypes = std::move(types);
    return *this;
}

Ref<UserResourcesView> InstantiateUserResourcesView(const Parameter& parameter) {
    auto view = Utils::InstantiatePrefab<UserResourcesView>("GUIPrefabs/UserResourceBar", parameter.parent);
    view->Init(parameter);
    return view;
}

// ---- The hero's corner

void UserDataView::Show() {
    gameObject->SetActive(true);
    UpdateDisplayName();
    items::Utils::GetCharacterAvatar(CurrentHero(), sp_avatar);
}

void UserDataView::UpdateDisplayName() {
    const std::string& name = CurrentHero()->displayName;
    lb_name->text = name == "Guest" ? "" : name;  // he will be asked for it
}

void UserDataView::UpdateData(int exp) {
    auto hero = CurrentHero();
    // The whole part is the level and the fraction is the way to the next one: 12.75 gives level
    // 12 and 75%. The percentage is cut, not rounded, so 12.996 still reads 99%. At the top level
    // the bar is full and a text replaces the percentage.
    const float progress = UserDataUtils::GetExpProgress(exp, hero->groupId, hero->subId);
    const int level = int(progress);
    const float part = std::clamp(progress - float(level), 0.0f, 1.0f);
    const bool isTop = UserDataUtils::IsMaxLevel(level, hero->groupId, hero->subId);
    lb_lv->text = app::LevelText(level);
    lb_expPercent->text = isTop ? LocalizationText::GetString("LEVEL_MAX") : ToText(int(part * 100)) + "%";
    ProgressBar->SetValue(isTop ? 1 : part);
}

// ---- The bar

void UserResourcesView::OnCreate() {
    OnClick(btn_back).Add(this, &UserResourcesView::Back);
    OnClick(btn_soul).Add(this, &BuySoul);
    OnClick(btn_stamina).Add(this, &BuyStamina);
    OnClick(btn_crystal).Add(this, &BuyCrystal);
    OnClick(btn_setting).Add(this, &Setting);
    OnClick(btn_vod).Add(this, &BuyVOD);
    OnClick(btn_skillPoint).Add(this, &BuySkillPoint);
    OnClick(btn_arenaKey).Add(this, &BuyArenaKey);
    // OnEnable and OnSave use the controller without a test, so it has to exist before either
    // runs.
    autoSaveFxController = Make<AutoSaveFxController>(wg_fxSave, fxSave, tweenSave);
}

void UserResourcesView::Init(const Parameter& wanted) {
    // Stored first, because the steps below read the member and not the argument.
    parameter = wanted;
    lb_title->text = parameter.title;
    sp_border->SetActive(parameter.enableBorder);
    ShowLeftCorner();
    ShowWantedResources();
    btn_setting->SetActive(parameter.enableSetting);
    battle::InstantiateUIFx(battle::EffectPathIndex::VideoTicket, icon_videoTicket, 1, true);
    UpdateValues();
}

void UserResourcesView::EnableResources(bool enable) {
    // The wish is kept in the parameter and the list of types stays untouched, so enabling again
    // brings back the same counters.
    parameter.enableResources = enable;
    ShowWantedResources();
}

void UserResourcesView::ShowLeftCorner() {
    const bool showsHero = parameter.CornerType == UserResourcesLeftCornerType::User;
    titleContainer->SetActive(!showsHero);
    if (showsHero) UserDataView->Show();
    else UserDataView->Hide();
    // The left edge of the counters is tied to whichever container is shown, so the width that
    // FitResources has to work with depends on the corner.
    resourcesContainer->left.target = showsHero ? userDataContainer : titleContainer;
}

void UserResourcesView::ShowWantedResources() {
    const std::pair<ResourceType, Ref<GameObject>> counters[] = {
        {ResourceType::Stamina, wg_stamina},       {ResourceType::Vod, wg_videoPoint},
        {ResourceType::Crystal, wg_crystal},       {ResourceType::Soul, wg_soul},
        {ResourceType::SkillPoint, wg_skillPoint}, {ResourceType::ArenaKey, wg_arenaKey},
    };
    for (auto& [type, counter] : counters)
        counter->SetActive(parameter.enableResources && std::ranges::count(parameter.ResourceTypes, type) > 0);
    table_resources->Reposition();
}

// In a narrow window the counters shrink rather than run into the left corner.
void UserResourcesView::FitResources() {
    auto row = table_resources->gameObject;
    // Measured against the row itself, so that the scale set last time does not enter. A row of
    // 800 units in a container of 600 gets 0.75, while one of 500 keeps 1. A row without width
    // also gets 1, which avoids a division by zero.
    const float needed = Widget::BoundsOf(row, row).width;
    const float scale = needed > 0 ? std::min(1.0f, float(resourcesContainer->Width()) / needed) : 1;
    row->SetLocalScale({scale, scale, 1});
}

void UserResourcesView::OnEnable() {
    View::OnEnable();
    // A flash may have been under way when the bar was switched off. Hide stops it and clears its
    // flag, so the bar comes back without it and the next save can play.
    autoSaveFxController->Hide();
    EnableDoubleExpBuff();
    UpdateValues();
}

// A bar that comes in the midst of a frame is drawn before the first OnFrame.
void UserResourcesView::OnStart() {
    View::OnStart();
    FitResources();
}

void UserResourcesView::EnableDoubleExpBuff() {
    auto hero = CurrentHero();
    // The sign is hidden without a hero, who must be tested before he is dereferenced, and also
    // when less than 1 is left.
    MainSceneDoubleExpBuff->gameObject->SetActive(hero && DoubleExpTimeLeft(*hero) >= 1);
}

void UserResourcesView::OnSave() { autoSaveFxController->Execute(); }

void UserResourcesView::OnFrame() {
    EnableDoubleExpBuff();  // a clock that is put right may bring it back
    UpdateValues();
    // Comes after UpdateValues, since new texts can change the width of the row.
    FitResources();
}

void UserResourcesView::UpdateValues() {
    auto hero = CurrentHero();
    // Without a current hero the labels keep their last texts.
    if (!hero) return;
    lb_crystal->text = Utils::NumberQuantityFormat(hero->GetCrystal());
    UserDataView->UpdateData(hero->GetExp());
    lb_soul->text = Utils::NumberQuantityFormat(hero->GetSoul());
    UpdateKeys(*hero);
    UpdateVideoPoints(*hero);
    // The unspent points depend on the preset, the total does not: 5 left of 40 reads "5/40".
    lb_skillPoint->text = ToText(SkillDataUtils::GetSkillPointRemaining(*hero, preset)) + "/" +
                          ToText(SkillDataUtils::GetSkillPointTotal(*hero));
}

void UserResourcesView::UpdateKeys(Hero& hero) {
    lb_stamina->text = OutOf(player_data::Whole(hero.stamina.CurrentKeyNow()), hero.stamina.maxKey);
    ShowRecovery(wg_staminaRecovery, lb_staminaRecovery, hero.stamina.GetTimeToRecoveryNewKey());
    auto& arena = *hero.duelArenaData;
    lb_arenaKey->text = OutOf(arena.EntryRemaining(), arena.MaxEntry());
    ShowRecovery(wg_arenaKeyRecovery, lb_arenaKeyRecovery, arena.TimeToRecoveryEntry());
}

void UserResourcesView::UpdateVideoPoints(Hero& hero) {
    const int points = UserResourcesUtils::GetCurrentVideoPoint(hero);
    lb_videoPoint->text = OutOf(points, UserResourcesUtils::GetMaxVideoPoint(hero));
    // In daily mode the countdown to the next day appears only once the points are used up; with 1
    // left, wait stays 0 and ShowRecovery hides the timer. Otherwise the wait is the one for the
    // next recovered point.
    int wait = 0;
    if (!VideoPointsComeDaily()) wait = UserResourcesUtils::GetVideoPointRecoveryNewKeyTime(hero);
    else if (points <= 0) wait = TimeUtils::TimeToNextDayInSecond();
    ShowRecovery(wg_vodRecovery, lb_vodRecovery, wait);

    // The ticket's icon takes the place of the point's icon, so exactly one of them is on.
    const bool hasTicket = UserResourcesUtils::IsVideoTicketAvailable(hero);
    icon_videoTicket->SetActive(hasTicket);
    icon_videoPoint->SetActive(!hasTicket);
}

// Without these bindings the bar would still refresh itself in each frame, but it would neither
// flash on a save nor take up a new name while it is shown.
static void BindResourceBar(Context& context) {
    context.mediationBinder->Bind<UserResourcesView>().To<UserResourcesMediator>();
    context.mediationBinder->Bind<UserDataView>().To<MainSceneUserDataMediator>();
}
static const app::Feature feature("resource bar", BindResourceBar);

}
