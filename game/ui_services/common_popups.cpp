/*
 * Shows the shared dialogs, notices and covers. A feature dispatches a signal, directly or through
 * a helper such as AskYesOrNo, and the bindings at the end lead it to a ShowPopupCmd that names
 * the popup, its prefab and its camera. The dialogs keep a copy of the parameter in Show, and
 * later clicks and the back key take their actions from that copy, so each Show replaces the
 * answers of the one before.
 */
#include "game/ui_services/common_popups.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/ui_services/show_popup.h"

namespace ui_services {

using app::Service;

static Registered<ConfirmPopup> confirmPopup;
static Registered<ConfirmWithTitlePopup> confirmWithTitlePopup;
static Registered<ErrorPopup> errorPopup;
static Registered<BannerPopup> bannerPopup;
static Registered<BlackMaskPopup> blackMaskPopup;
static Registered<BlockInputPopup> blockInputPopup;
static Registered<BackgroundPopup> backgroundPopup;

static void Play(UISfx sfx) {
    // Without a sound manager the click stays silent and its action still runs.
    if (auto sounds = Service::Get<SoundManager>()) sounds->PlaySfx(sfx);
}

// ---- Questions and errors. The popup is hidden before its action runs, which may show it again.

void ConfirmPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_left).Add(this, &ConfirmPopup::ClickLeft);
    OnClick(btn_right).Add(this, &ConfirmPopup::ClickRight);
    OnClick(btn_close).Add(this, &ConfirmPopup::Hide);
}
// No has to be the left button: enableBack makes the back key answer like the left one, so
// swapping the two would turn it into a Yes.
void AskYesOrNo(std::string question, Callback<> yes, Callback<> no) {
    app::SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch({.content = std::move(question),
                                                                 .btnLeftText = LocalizationText::BTN_NO,
                                                                 .btnRightText = LocalizationText::BTN_YES,
                                                                 .BtnLeftAction = std::move(no),
                                                                 .BtnRightAction = std::move(yes),
                                                                 .enableBack = true});
}
void ConfirmPopup::Show(const ShowConfirmPopupParameter& p) {
    SetActive(true);
    parameter = p;
    lb_content->text = p.content;
    lb_button_left->text = p.btnLeftText;
    lb_button_right->text = p.btnRightText;
    btn_close->SetActive(p.enableClose);
}
// The action is taken by value because it may ask the next question, and Show then overwrites the
// parameter it came from while it is still running. With hideAfterClick off the popup stays open,
// and hiding it is left to others.
void ConfirmPopup::Click(UISfx sfx, Callback<> action) {
    if (parameter.hideAfterClick) Hide();
    Play(sfx);
    action();
}

void ConfirmWithTitlePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_left).Add(this, &ConfirmWithTitlePopup::ClickLeft);
    OnClick(btn_right).Add(this, &ConfirmWithTitlePopup::ClickRight);
}
void ConfirmWithTitlePopup::Show(const ShowConfirmWithTitlePopupParameter& p) {
    SetActive(true);
    parameter = p;
    lb_title->text = p.title;
    lb_content->text = p.content;
    lb_button_left->text = p.btnLeftText;
    lb_button_right->text = p.btnRightText;
}
void ConfirmWithTitlePopup::Click(UISfx sfx, Callback<Ref<GameObject>> action, const Ref<GameObject>& button) {
    Hide();
    Play(sfx);
    action(button);
}

void ErrorPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_click).Add(this, &ErrorPopup::Click);
}
void ErrorPopup::Show(const ShowErrorPopupParameter& p) {
    SetActive(true);
    parameter = p;
    lb_content->text = p.content;
    lb_button->text = p.btnText;
}
void ErrorPopup::Click() {
    // Copied before the call, since the action may show another error and so replace the
    // parameter.
    auto action = parameter.onClick;
    if (parameter.hidePopupAfterClick) Hide();
    action();
}

// ---- Notices

static void ShowWords(const ShowTooltipParameter& words) {
    // Goes through the root context, so callers need nothing injected. While there is no such
    // context the words are dropped.
    if (auto context = Context::Root()) context->injectionBinder->Get<ShowTooltipPopupSignal>()->Dispatch(words);
}
// Leaves the sound at the parameter's default, SKILL_REJECT. The next two name their own.
void ShowTooltip(const std::string& text, float duration) { ShowWords({text, duration}); }
void ShowGoodNews(const std::string& text, float duration) { ShowWords({text, duration, UISfx::GOOD_NEWS}); }
void ShowFact(const std::string& text) { ShowWords({text, 0, UISfx::SHOW_POPUP}); }
void Refuse(std::string_view key) { ShowTooltip(LocalizationText::GetString(key)); }

void BannerPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &BannerPopup::Close);
    OnClick(btn_banner).Add(this, &BannerPopup::ClickBanner);
}
void BannerPopup::Show(const ShowBannerParameter& p) {
    SetActive(true);
    parameter = p;
    banner->texture = p.Texture;
    lb_title->text = p.title;
    lb_time->text = p.eventPeriodText;
}

// ---- Covers and backgrounds

void BlackMaskPopup::OnCreate() {
    BasePopup::OnCreate();
    TweenAlpha = tween->Add<engine::TweenAlpha>();
    // Kept off until Show has set its range and duration.
    TweenAlpha->SetEnabled(false);
}
void BlackMaskPopup::Show(const ShowBlackMaskParameter& p) {
    SetActive(true);
    TweenAlpha->curve = animationCurve;
    TweenAlpha->style = TweenStyle::Once;
    TweenAlpha->from = p.fromAlpha;
    TweenAlpha->to = p.toAlpha;
    TweenAlpha->duration = p.duration;
    // A fade that was cut short still has its callback here. Without this it would run at the end
    // of the new fade as well.
    TweenAlpha->onFinished.Clear();
    // The parameter is captured by value, as the fade ends long after Show has returned.
    TweenAlpha->onFinished.Add(Callback<>(this, [this, p] {
        // Clearing and hiding come before onFinish, which may start the next fade: done
        // afterwards, they would remove that fade's callback and hide its mask.
        TweenAlpha->onFinished.Clear();
        // With the flag off the mask keeps its last alpha: a fade from 0 to 1 leaves the screen
        // covered until a later signal changes or hides it.
        if (p.disableWhenFinish) SetActive(false);
        p.onFinish();
    }));
    TweenAlpha->Restart();
}

void BackgroundPopup::Show(const std::string& bgPath) {
    gameObject->SetActive(true);
    if (auto picture = bgPath.empty() ? Ref<Texture>() : Assets::Load<Texture>(bgPath)) texture->texture = picture;
}

// ---- Commands

using ShowConfirmPopupCmd =
    ShowPopupCmd<ConfirmPopup, "GUIPrefabsLocal/Popups/ConfirmPopup", PopupCamera::UI_3, ShowConfirmPopupParameter>;
using ShowConfirmWithTitlePopupCmd = ShowPopupCmd<ConfirmWithTitlePopup, "GUIPrefabsLocal/Popups/ConfirmWithTitlePopup",
                                                  PopupCamera::UI_3, ShowConfirmWithTitlePopupParameter>;
using ShowErrorPopupCmd =
    ShowPopupCmd<ErrorPopup, "GUIPrefabsLocal/Popups/ErrorPopup", PopupCamera::UI_4, ShowErrorPopupParameter>;
using ShowTooltipPopupCmd =
    ShowPopupCmd<TooltipPopup, "GUIPrefabsLocal/Popups/TooltipPopup", PopupCamera::UI_4, ShowTooltipParameter>;
using ShowBannerPopupCmd =
    ShowPopupCmd<BannerPopup, "GUIPrefabs/Popups/BannerPopup", PopupCamera::UI_2, ShowBannerParameter>;
using ShowBlackMaskPopupCmd =
    ShowPopupCmd<BlackMaskPopup, "GUIPrefabsLocal/Popups/BlackMaskPopup", PopupCamera::UI_3, ShowBlackMaskParameter>;
using ShowBlockInputPopupCmd =
    ShowPopupCmd<BlockInputPopup, "GUIPrefabsLocal/Popups/BlockInputPopup", PopupCamera::UI_4>;
using ShowBackgroundPopupCmd =
    ShowPopupCmd<BackgroundPopup, "GUIPrefabs/Popups/BackgroundPopup", PopupCamera::UI_0, std::string>;
// Looks only for a popup that is already cached, so hiding one that isn't there does nothing.
template <class Popup>
class HidePopupCmd : public Command {
    void Execute() override {
        if (auto manager = Service::Get<PopupManager>())
            if (auto popup = manager->Cached<Popup>()) popup->SetActive(false);
    }
};

// Takes its arguments by value, since it outlives the call that started it. The cover goes before
// the callback runs, because that may start another pause, whose cover would otherwise be hidden
// at once.
static Routine Pause(float seconds, Callback<> then) {
    app::SignalManager::Get<ShowBlockInputPopupSignal>()->Dispatch();
    co_yield Seconds{seconds};
    app::SignalManager::Get<HideBlockInputPopupSignal>()->Dispatch();
    then();
}
void PauseInput(float seconds, Callback<> then) {
    app::VORNCoroutiner::StartCoroutine(Pause(seconds, std::move(then)));
}

static void BindCommonPopups(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowConfirmPopupSignal>().To<ShowConfirmPopupCmd>();
    commands.Bind<ShowConfirmWithTitlePopupSignal>().To<ShowConfirmWithTitlePopupCmd>();
    commands.Bind<ShowErrorPopupSignal>().To<ShowErrorPopupCmd>();
    commands.Bind<ShowTooltipPopupSignal>().To<ShowTooltipPopupCmd>();
    commands.Bind<ShowBannerPopupSignal>().To<ShowBannerPopupCmd>();
    commands.Bind<ShowBlackMaskPopupSignal>().To<ShowBlackMaskPopupCmd>();
    // The mask and the input cover have a signal for hiding because they have no button of their
    // own and refuse the back key.
    commands.Bind<HideBlackMaskPopupSignal>().To<HidePopupCmd<BlackMaskPopup>>();
    commands.Bind<ShowBlockInputPopupSignal>().To<ShowBlockInputPopupCmd>();
    commands.Bind<HideBlockInputPopupSignal>().To<HidePopupCmd<BlockInputPopup>>();
    commands.Bind<ShowBackgroundPopupSignal>().To<ShowBackgroundPopupCmd>();
}
static const app::Feature feature("common popups", BindCommonPopups);

}
