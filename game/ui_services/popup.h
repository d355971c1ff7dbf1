#pragma once
#include "engine/scene/context.h"
#include "engine/scene/tween.h"
#include "game/ui_services/utils_screens.h"
#include "game/app/localization.h"
#include <map>
#include <optional>
#include <set>
#include <typeindex>

namespace ui_services {
using app::Localization;
using app::LocalizationText;

class PopupManager;

// A dialog, screen or notice. It is made once, then hidden and shown again; subclasses call the base of its callbacks
// first.
//     class BannerPopup : public BasePopup { RECORD(BannerPopup, BasePopup)
//         FIELD(Ref<GameObject>, btn_close);
//         void Show(const ShowBannerParameter& parameter) { SetActive(true); … }
//         bool EnableBack() override { return true; }
//     protected:
//         void OnCreate() override { BasePopup::OnCreate(); OnClick(btn_close).Add(this, &BannerPopup::Hide); } };
class BasePopup : public View {
    RECORD(BasePopup, View)
    FIELD(bool, smoothTween) = true;  // it grows when it opens
    FIELD(Curve, animationCurve) = Curve{{{0, 0, 0, 3.5f}, {0.62f, 1.05f}, {1, 1}}};

    void SetActive(bool on) { gameObject->SetActive(on); }
    virtual void Hide();
    void HideByOpenAnotherPopup() { hideByOpenAnotherPopup = true; }  // the next hiding is told as that
    virtual bool EnableBack() = 0;                                    // answers the back key
    virtual void ExecuteBack() { BackPopup(); }
    virtual Ref<GameObject> BackButton() { return {}; }  // that does the same, if no cross does: the key sounds like it
    virtual void BackPopup();                            // hides it and goes where it was opened from
    virtual bool AddToListShow() { return true; }        // else it is never in front of the others
    virtual bool MoreFollows() const { return false; }   // as soon as it is closed

protected:
    void OnCreate() override;
    void OnEnable() final;
    virtual void onEnable();  // each time it is shown
    void OnDisable() override;
    void OnDestroy() override;
    bool CanBack();
    Ref<Panel> panel;

private:
    void OnListenBack();
    Routine RaisePanel();
    Routine Open();
    Routine AcceptBack();
    Ref<TweenScale> tween;
    bool enableListenBack = false, hideByOpenAnotherPopup = false;
};

// Knows which popups are shown, hides all others when a full screen opens, and leads back from there.
// Features say what their screens do:
//     popups->AddFullScreen<ChestPopup>();
//     popups->SetAutoBack<ChestPopup>([signal] { signal->Dispatch(); });
class PopupManager : public Object {
public:
    using Kind = std::type_index;
    template <class T>
    void AddFullScreen() {
        fullScreenPopup.insert(typeid(T));
    }
    template <class T>
    void SetAutoBack(Callback<> signal) {
        autoBackData.insert_or_assign(typeid(T), std::move(signal));
    }
    template <class Current, class Previous>
    void AddToBackPrePopupSystem(Callback<> signal) {
        backData.emplace(std::pair(Kind(typeid(Current)), Kind(typeid(Previous))), std::move(signal));
    }

    void ShowPopup(const Ref<BasePopup>& popup);
    void DisablePopup(const Ref<BasePopup>& popup, bool showAnotherPopup);
    void DestroyPopup(const Ref<BasePopup>& popup);
    void BackPopup(const Ref<BasePopup>& current);

    bool HasPopupShow() const { return !listPopupShow.empty(); }
    bool IsLatestPopup(const Ref<BasePopup>& popup) const {
        return listPopupShow.empty() || listPopupShow.back() == popup;
    }
    template <class T>
    bool IsShowPopup() const {
        return std::any_of(listPopupShow.begin(), listPopupShow.end(),
                           [](auto& p) { return p && typeid(*p.Raw()) == typeid(T); });
    }
    const std::vector<Ref<BasePopup>>& Shown() const { return listPopupShow; }  // the last is the front one

    // The popup of a class that was shown last, also while it is hidden.
    template <class T>
    Ref<T> Cached() const {
        auto found = cachePopup.find(typeid(T));
        return found == cachePopup.end() ? Ref<T>() : Cast<T>(found->second);
    }

    CallbackList<Ref<BasePopup>, bool> onHidePopup;  // with whether another popup caused it
    std::function<bool()> isBackBlocked;             // a lesson may hold the back key

private:
    friend class BasePopup;
    std::vector<Ref<BasePopup>> listPopupShow;
    std::set<Kind> fullScreenPopup;
    std::optional<Kind> curPopup;
    std::map<Kind, Callback<>> autoBackData;
    std::map<std::pair<Kind, Kind>, Callback<>> backData;
    std::map<Kind, Kind> currentBackData;  // over which full screen each one was opened
    std::map<Kind, Ref<BasePopup>> cachePopup;
};

// Shows a popup, and makes it when it is not there yet.
class BaseShowPopupCmd : public Command {
protected:
    template <class T>
    Ref<T> GetInstance(const char* assetPath, PopupCamera camera = PopupCamera::UI_1, const char* injectName = "") {
        if (binder->Has<T>(injectName)) {
            if (Ref<T> popup = binder->Get<T>(injectName)) return popup;
            binder->Unbind<T>(injectName);
        }
        auto popup = Instantiate(assetPath, camera)->GetBelow<T>(true);
        if (!popup) Raise(ErrorKind::NullReference, std::string(assetPath) + " holds no " + T::recordName);
        binder->BindValue<T>(popup, injectName);
        return popup;
    }

private:
    static Ref<GameObject> Instantiate(const char* assetPath, PopupCamera camera);
    Inject<InjectionBinder> binder;
};

}
