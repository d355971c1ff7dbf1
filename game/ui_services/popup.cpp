/*
 * Carries a popup from being shown to being left, while the manager keeps the record of what is
 * open. Enabling a popup makes it listen for the back key, reports it to the manager and starts
 * the routines that raise, grow and unlock it; disabling takes it off the list again. A popup of a
 * full screen class first hides the listed ones and becomes the current screen. The screen it
 * replaced is remembered if a way back to it was registered, and BackPopup follows that way.
 */
#include "game/ui_services/popup.h"
#include "game/app/application_handler.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace ui_services {

using app::ApplicationHandler;
using app::Service;
using app::VORNCoroutiner;

static constexpr float openTime = 0.25f;

// ---- Popups

void BasePopup::Hide() {
    if (gameObject) SetActive(false);
}
void BasePopup::BackPopup() {
    // Hiding comes first, so that this popup is closed before the way back opens another screen.
    Hide();
    if (auto manager = Service::Get<PopupManager>()) manager->BackPopup(Ref(this));
}

void BasePopup::OnCreate() {
    if (!smoothTween) return;
    tween = gameObject->Add<TweenScale>();
    tween->SetEnabled(false);
    tween->curve = animationCurve;
    tween->duration = openTime;
    tween->from = {0.03f, 0.03f, 1};  // at 0 the darkness behind it would have no size either
    tween->to = {1, 1, 1};
}

void BasePopup::OnEnable() {
    View::OnEnable();
    // Each showing begins deaf to the back key. AcceptBack unlocks it a frame later, so a key
    // press in the frame of opening can't close it at once.
    hideByOpenAnotherPopup = enableListenBack = false;
    ApplicationHandler::onBack.Add(this, &BasePopup::OnListenBack);
    onEnable();
    if (tween) VORNCoroutiner::StartCoroutine(Open());
    VORNCoroutiner::StartCoroutine(AcceptBack());
}

void BasePopup::onEnable() {
    if (auto manager = Service::Get<PopupManager>()) manager->ShowPopup(Ref(this));
    if ((panel = Get<Panel>())) VORNCoroutiner::StartCoroutine(RaisePanel());
}

void BasePopup::OnDisable() {
    ApplicationHandler::onBack.Remove(this, &BasePopup::OnListenBack);
    if (auto manager = Service::Get<PopupManager>()) manager->DisablePopup(Ref(this), hideByOpenAnotherPopup);
}
void BasePopup::OnDestroy() {
    if (auto manager = Service::Get<PopupManager>()) manager->DestroyPopup(Ref(this));
    View::OnDestroy();
}

Routine BasePopup::RaisePanel() {
    co_yield EndOfFrame{};  // before its first picture
    if (panel) Utils::ShowPanelWithNextDepth(panel);
    co_yield NextFrame{};  // with what has come into it since
    if (panel) Utils::ShowPanelWithNextDepth(panel);
}
Routine BasePopup::Open() {
    co_yield EndOfFrame{};
    if (tween) tween->Restart();
}
Routine BasePopup::AcceptBack() {
    co_yield NextFrame{};
    enableListenBack = true;
}

void BasePopup::OnListenBack() {
    // EnableBack is asked first because CanBack may show a refusal, which a popup that ignores the
    // key must not cause.
    if (!EnableBack() || !CanBack()) return;
    const auto button = BackButton();
    const auto click = button ? button->Get<ClickSound>() : nullptr;
    if (auto sounds = Service::Get<SoundManager>()) sounds->PlaySfx(click ? click->sfx : UISfx::BTN_CANCEL);
    ExecuteBack();
}

bool BasePopup::CanBack() {
    auto manager = Service::Get<PopupManager>();
    // IsLatestPopup also holds while the list is empty, so a popup that stays off the list can
    // still answer then.
    if (!ActiveAndEnabled() || !enableListenBack || !manager || !manager->IsLatestPopup(Ref(this))) return false;
    if (!manager->isBackBlocked || !manager->isBackBlocked()) return true;
    Refuse("CANT_BACK_IN_TUT");
    return false;
}

// ---- Which popups are shown

void PopupManager::ShowPopup(const Ref<BasePopup>& popup) {
    Kind kind = typeid(*popup.Raw());
    cachePopup.insert_or_assign(kind, popup);
    if (fullScreenPopup.contains(kind)) {
        if (curPopup && backData.contains({kind, *curPopup})) currentBackData.insert_or_assign(kind, *curPopup);
        curPopup = kind;
        // Goes through a copy, front one first, because hiding a popup leads to DisablePopup,
        // which erases it from the list itself. The new popup joins only at the end, so it is not
        // hidden here.
        for (auto& shown : std::vector(listPopupShow.rbegin(), listPopupShow.rend()))
            if (shown) shown->Hide();
        listPopupShow.clear();
        if (auto words = Cached<TooltipPopup>()) words->Hide();  // they were said of the screen that is left
    }
    if (auto sounds = Service::Get<SoundManager>()) {
        auto custom = popup->Get<CustomSound>();
        sounds->PlaySfx(custom ? custom->sfx : UISfx::SHOW_POPUP);
    }
    if (popup->AddToListShow()) listPopupShow.push_back(popup);
}

void PopupManager::DisablePopup(const Ref<BasePopup>& popup, bool showAnotherPopup) {
    auto found = std::find(listPopupShow.begin(), listPopupShow.end(), popup);
    if (found == listPopupShow.end()) return;
    // Erased before the listeners hear of it, so they already see the list without this popup.
    listPopupShow.erase(found);
    onHidePopup(popup, showAnotherPopup);
}

void PopupManager::DestroyPopup(const Ref<BasePopup>& popup) {
    currentBackData.erase(typeid(*popup.Raw()));
    curPopup.reset();
}

void PopupManager::BackPopup(const Ref<BasePopup>& current) {
    Kind kind = typeid(*current.Raw());
    // A remembered origin wins over the automatic way back. The callback is copied and the entry
    // erased before the call, as the callback may open screens that change these maps.
    if (auto origin = currentBackData.find(kind); origin != currentBackData.end()) {
        auto signal = backData.at({kind, origin->second});
        currentBackData.erase(origin);
        signal();
    } else if (auto usual = autoBackData.find(kind); usual != autoBackData.end()) Callback<>(usual->second)();
}

// ---- Making them

Ref<GameObject> BaseShowPopupCmd::Instantiate(const char* assetPath, PopupCamera wanted) {
    auto source = Utils::LoadGameObject(assetPath);
    // GetInstance uses the result without a test, so a missing asset has to end here.
    if (!source) Raise(ErrorKind::NullReference, std::string("there is no popup ") + assetPath);
    for (auto always : {PopupCamera::UI_0, PopupCamera::UI_1}) Utils::GetCamera(always);
    auto camera = Utils::GetCamera(wanted);
    auto made = camera ? Utils::AddChild(source, Utils::PopupsRoot(camera)) : Copy(source);
    made->SetLocalScale({1, 1, 1});
    return made;
}

}
