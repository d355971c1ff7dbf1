#pragma once
#include "engine/ui/touch.h"
#include "game/app/localization.h"
#include "game/ui_services/notice_popup.h"
#include "game/ui_services/sound_manager.h"

namespace ui_services {

// Dialogs and notices for every feature. Each is shown by its signal; all texts are shown as they are given.
//     AskYesOrNo(LocalizationText::DUNGEON_GIVE_UP_CONFIRM, {this, &Pause::GiveUp});

// ---- A question with two answers

struct ShowConfirmPopupParameter {
    std::string content, btnLeftText, btnRightText;
    Callback<> BtnLeftAction, BtnRightAction;
    bool enableClose = false;  // a close button; the back key closes without an answer
    bool enableBack = false;   // the back key answers like the left button
    UISfx clickLeftSfx = UISfx::BTN_CANCEL, clickRightSfx = UISfx::HIDE_POPUP;
    bool hideAfterClick = true;
    ShowConfirmPopupParameter& DisableHideAfterClick() {
        hideAfterClick = false;
        return *this;
    }
};
class ShowConfirmPopupSignal : public Signal<ShowConfirmPopupParameter> {};
// Asks it with the buttons No and Yes. The back key says No.
void AskYesOrNo(std::string question, Callback<> yes, Callback<> no = {});

class ConfirmPopup : public BasePopup {
    RECORD(ConfirmPopup, BasePopup)
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_button_left);
    FIELD(Ref<Label>, lb_button_right);
    FIELD(Ref<GameObject>, btn_left);
    FIELD(Ref<GameObject>, btn_right);
    FIELD(Ref<GameObject>, btn_close);
    void Show(const ShowConfirmPopupParameter& parameter);
    bool EnableBack() override { return parameter.enableBack || parameter.enableClose; }
    void ExecuteBack() override { parameter.enableClose ? Hide() : ClickLeft(); }
    Ref<GameObject> BackButton() override { return parameter.enableClose ? btn_close : btn_left; }

protected:
    void OnCreate() override;

private:
    void ClickLeft() { Click(parameter.clickLeftSfx, parameter.BtnLeftAction); }
    void ClickRight() { Click(parameter.clickRightSfx, parameter.BtnRightAction); }
    void Click(UISfx sfx, Callback<> action);
    ShowConfirmPopupParameter parameter;
};

// ---- The same under a heading; its actions learn which button was pressed, none for the back key

struct ShowConfirmWithTitlePopupParameter {
    std::string title, content, btnLeftText, btnRightText;
    Callback<Ref<GameObject>> BtnLeftAction, BtnRightAction;
    UISfx leftButtonSfx = UISfx::BTN_CANCEL, rightButtonSFX = UISfx::HIDE_POPUP;
};
class ShowConfirmWithTitlePopupSignal : public Signal<ShowConfirmWithTitlePopupParameter> {};

class ConfirmWithTitlePopup : public BasePopup {
    RECORD(ConfirmWithTitlePopup, BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_button_left);
    FIELD(Ref<Label>, lb_button_right);
    FIELD(Ref<GameObject>, btn_left);
    FIELD(Ref<GameObject>, btn_right);
    void Show(const ShowConfirmWithTitlePopupParameter& parameter);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { ClickLeft({}); }
    Ref<GameObject> BackButton() override { return btn_left; }

protected:
    void OnCreate() override;

private:
    void ClickLeft(Ref<GameObject> button) { Click(parameter.leftButtonSfx, parameter.BtnLeftAction, button); }
    void ClickRight(Ref<GameObject> button) { Click(parameter.rightButtonSFX, parameter.BtnRightAction, button); }
    void Click(UISfx sfx, Callback<Ref<GameObject>> action, const Ref<GameObject>& button);
    ShowConfirmWithTitlePopupParameter parameter;
};

// ---- Something went wrong

struct ShowErrorPopupParameter {
    std::string content, btnText;
    Callback<> onClick;
    bool hidePopupAfterClick = true;
};
class ShowErrorPopupSignal : public Signal<ShowErrorPopupParameter> {};

class ErrorPopup : public BasePopup {
    RECORD(ErrorPopup, BasePopup)
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<Label>, lb_button);
    FIELD(Ref<GameObject>, btn_click);
    void Show(const ShowErrorPopupParameter& parameter);
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Click(); }
    Ref<GameObject> BackButton() override { return btn_click; }

protected:
    void OnCreate() override;

private:
    void Click();
    ShowErrorPopupParameter parameter;
};

// ---- A few words that go away by themselves

struct ShowTooltipParameter {
    std::string text;
    float duration = 0;  // seconds, if longer than usual
    UISfx sound = UISfx::SKILL_REJECT;
};
class ShowTooltipPopupSignal : public Signal<ShowTooltipParameter> {};
// Each of the three has its sound.
void ShowTooltip(const std::string& text, float duration = 0);   // something can't be done
void ShowGoodNews(const std::string& text, float duration = 0);  // something went well
void ShowFact(const std::string& text);                          // news that is neither good nor bad
void Refuse(std::string_view key);  // shows the words of the key: why something can't be done

class TooltipPopup : public NoticePopup {
    RECORD(TooltipPopup, NoticePopup)
    FIELD(Ref<Widget>, widget);  // all of it
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<TweenScale>, timerTween);
    FIELD(Ref<TweenAlpha>, fadeOut);
    void Show(const ShowTooltipParameter& parameter);
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    const Letters& GetLetters() const override;

private:
    float usualTime = 0;
};

// ---- The picture of an event

struct ShowBannerParameter {
    std::string title;
    Ref<engine::Texture> Texture;
    std::string eventPeriodText;
    Callback<> onClickBanner, onCloseBanner;
    ShowBannerParameter& ListenOnClickBanner(Callback<> callback) {
        onClickBanner = std::move(callback);
        return *this;
    }
    ShowBannerParameter& ListenOnClose(Callback<> callback) {
        onCloseBanner = std::move(callback);
        return *this;
    }
    ShowBannerParameter& SetTextTime(std::string text) {
        eventPeriodText = std::move(text);
        return *this;
    }
};
class ShowBannerPopupSignal : public Signal<ShowBannerParameter> {};

class BannerPopup : public BasePopup {
    RECORD(BannerPopup, BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_banner);
    FIELD(Ref<Picture>, banner);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_time);
    void Show(const ShowBannerParameter& parameter);
    bool EnableBack() override { return true; }
    void BackPopup() override { Close(); }

protected:
    void OnCreate() override;

private:
    void Close() {
        Hide();
        parameter.onCloseBanner();
    }
    void ClickBanner() {
        Hide();
        parameter.onClickBanner();
    }
    ShowBannerParameter parameter;
};

// ---- Covers: a fade over the whole screen, and one that only catches fingers

struct ShowBlackMaskParameter {
    float duration = 0, fromAlpha = 0, toAlpha = 0;
    bool disableWhenFinish = false;
    Callback<> onFinish;
};
class ShowBlackMaskPopupSignal : public Signal<ShowBlackMaskParameter> {};
class HideBlackMaskPopupSignal : public Signal<> {};

class BlackMaskPopup : public BasePopup {
    RECORD(BlackMaskPopup, BasePopup)
    FIELD(Ref<GameObject>, tween);  // what fades
    void Show(const ShowBlackMaskParameter& parameter);
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override;

private:
    Ref<engine::TweenAlpha> TweenAlpha;
};

class ShowBlockInputPopupSignal : public Signal<> {};
class HideBlockInputPopupSignal : public Signal<> {};

class BlockInputPopup : public BasePopup {
    RECORD(BlockInputPopup, BasePopup)
    void Show() { SetActive(true); }
    bool EnableBack() override { return false; }
    bool MoreFollows() const override { return true; }
};

// Nothing can be touched for so long. Then the game goes on, unless the scene has changed.
void PauseInput(float seconds, Callback<> then);

// ---- The picture behind the screens

class ShowBackgroundPopupSignal : public Signal<std::string> {};

class BackgroundPopup : public View {
    RECORD(BackgroundPopup, View)
    FIELD(Ref<Picture>, texture);
    void Show(const std::string& bgPath);  // "" or a missing one leaves the last picture
};

}
