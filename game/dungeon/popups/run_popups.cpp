// The small popups within a run: the offer to rise again, the pause, and what was picked up.
#include "game/battle/effects/effect_helpers.h"
#include "game/config/game_constants.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/payment.h"
#include "game/dungeon/hell_mode.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/reward_views.h"
#include "game/player_data/current_hero.h"
#include "game/records/character_data.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace dungeon {
using app::LocalizationText;
using app::SignalManager;
using ui_services::BasePopup;
using ui_services::BaseShowPopupCmd;
using ui_services::PopupCamera;
using ui_services::ShowPopupCmd;

class DungeonResurrectionPopup : public BasePopup {
    RECORD(DungeonResurrectionPopup, BasePopup)
    FIELD(Ref<Label>, lb_cost);
    FIELD(Ref<Label>, lb_point);
    FIELD(Ref<GameObject>, btn_exit);
    FIELD(Ref<GameObject>, btn_resurrection);
    FIELD(Ref<engine::TweenHeight>, TweenHeight);
    FIELD(Ref<engine::TweenAlpha>, TweenAlpha);

    void Show() {
        SetActive(true);
        lb_cost->text = ToText(VodRequire());
        Effect();
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Exit(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_exit).Add(this, &DungeonResurrectionPopup::Exit);
        OnClick(btn_resurrection).Add(this, &DungeonResurrectionPopup::ClickResurrection);
    }
    void OnFrame() override {
        auto payer = player_data::CurrentHero();
        const int points = player_data::UserResourcesUtils::GetCurrentVideoPoint(*payer);  // more may come
        lb_point->text = ToText(points);
        btn_resurrection->Get<Button>()->LookUsable(points >= VodRequire());
        // The march waits until the player has decided.
        app::Service::Get<ui_services::SoundManager>()->StepAside(0.1f);
    }

private:
    static int VodRequire() { return config::GetConfig<config::GameConfigConstant>()->config.resurrectionCost; }

    void Effect() {
        ShowButtons(false);
        auto timing = CharacterDeathEffectEditor::Load();
        TweenAlpha->duration = timing->TWEEN_TEXT_ALPHA_DURATION;
        TweenHeight->duration = timing->TWEEN_TEXT_HEIGHT_DURATION;
        TweenAlpha->ResetToBeginning();
        TweenHeight->ResetToBeginning();
        TweenHeight->onFinished.Clear();
        TweenHeight->onFinished.Add(this, [this] { TweenAlpha->Play(); });
        TweenHeight->Play();
        TweenAlpha->onFinished.Clear();
        TweenAlpha->onFinished.Add(this, [this] { ShowButtons(true); });
    }

    // Last, for they lie where the player has just pressed his skills.
    void ShowButtons(bool areShown) {
        btn_exit->SetActive(areShown);
        btn_resurrection->SetActive(areShown);
    }

    void Exit() {
        const char* text = HellModeLogic::IsDefeatCostly() ? "HELL_GIVE_UP_CONFIRM" : "DUNGEON_GIVE_UP_CONFIRM";
        ui_services::AskYesOrNo(LocalizationText::GetString(text), {this, &DungeonResurrectionPopup::GiveUp});
    }

    void GiveUp() {
        Hide();
        RunSignal<LoseBattleSignal>()->Dispatch(DungeonLoseReason::MainCharacterDeath);
    }

    void ClickResurrection() {
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::VideoPoint, VodRequire(), {this, &DungeonResurrectionPopup::OnPaid},
            player_data::Reason::Resurrection);
    }

    void OnPaid() {
        Hide();
        RunSignal<MainCharacterResurrectionSuccessSignal>()->Dispatch();
    }
};
static Registered<DungeonResurrectionPopup> resurrectionPopup;

// Time stands still until Continue, also behind the settings and the question.
class DungeonPausePopup : public BasePopup {
    RECORD(DungeonPausePopup, BasePopup)
    FIELD(Ref<GameObject>, btn_continue);
    FIELD(Ref<GameObject>, btn_exit);
    FIELD(Ref<GameObject>, btn_setting);
    FIELD(Ref<app::LocalizedLabel>, lb_continue);
    FIELD(Ref<app::LocalizedLabel>, lb_exit);

    void Show() {
        const PauseWords words = RunningMode()->GetDungeonInterfaceLogic()->WordsOfPause();
        lb_continue->key = words.goOn;
        lb_exit->key = words.leave;
        SetActive(true);
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Continue(); }
    Ref<GameObject> BackButton() override { return btn_continue; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_continue).Add(this, &DungeonPausePopup::Continue);
        OnClick(btn_exit).Add(this, &DungeonPausePopup::Exit);
        OnClick(btn_setting).Add(this, &DungeonPausePopup::Setting);
    }

private:
    void Continue() {
        RunSignal<PauseDungeonTimeSignal>()->Dispatch(false);
        Hide();
    }

    void Exit() {
        Hide();
        auto mode = RunningMode()->GetDungeonInterfaceLogic();
        if (!mode->WarningWhenClickExitInPopupPause()) return mode->DungeonPausePopupExit();
        ui_services::AskYesOrNo(LocalizationText::GetString(mode->WordsOfPause().question),
                                {mode, &IBattleInterfaceLogic::DungeonPausePopupExit},
                                {this, &DungeonPausePopup::Show});
    }

    void Setting() {
        Hide();
        SignalManager::Get<lobby::ShowSettingPopupSignal>()->Dispatch({this, &DungeonPausePopup::Show});
    }
};
static Registered<DungeonPausePopup> pausePopup;

// Hides itself when its tweens have played.
class DungeonPickupPopup : public BasePopup {
    RECORD(DungeonPickupPopup, BasePopup)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<Label>, lb_enhance);
    FIELD(Ref<Label>, lb_rarity);
    FIELD(Ref<Label>, lb_tier);
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<engine::PlayTween>, PlayTween);
    FIELD(Ref<Widget>, wg);
    FIELD(Ref<GameObject>, wg_tier);

    void Show(const DungeonPickupParameters& parameters) {
        wg->alpha = 0;
        SetActive(true);
        using enum player_data::ItemType;
        auto type = parameters.itemInfo->type;
        bool fillsCell = type == Equipment || type == Rune || type == Pet || type == CraftingMaterial;
        items::InterfaceUtils::ShowReceivedItem(
            parameters.itemInfo, {lb_text, lb_tier, lb_rarity, lb_enhance, sp_icon, sp_rarity, sp_bg, wg_tier},
            {.callback = {}, .autoResize = true, .iconSize = fillsCell ? originalHeight : -1});
        PlayTween->Play();
        onFinish = parameters.onHide;
    }
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        PlayTween->onFinished.Add(this, &DungeonPickupPopup::OnPlayed);
        originalHeight = sp_icon->height;
    }

private:
    void OnPlayed() {
        Hide();
        std::exchange(onFinish, {})();
    }

    Callback<> onFinish;
    int originalHeight = 0;
};
static Registered<DungeonPickupPopup> pickupPopup;

namespace {

using ShowDungeonResurrectionPopupCmd =
    ShowPopupCmd<DungeonResurrectionPopup, "GUIPrefabs/Dungeon/DungeonResurrectionPopup", PopupCamera::UI_2>;

class ShowDungeonPausePopupCmd : public BaseShowPopupCmd {
    Inject<PauseDungeonTimeSignal> pause;

    void Execute() override {
        pause->Dispatch(true);
        SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();  // its time stands still, too
        GetInstance<DungeonPausePopup>("GUIPrefabs/Dungeon/DungeonPausePopup", PopupCamera::UI_3)->Show();
    }
};

using ShowDungeonPickupPopupCmd = ShowPopupCmd<DungeonPickupPopup, "GUIPrefabs/Dungeon/DungeonPickupPopup",
                                               PopupCamera::UI_1, DungeonPickupParameters>;

const Bindings bindings("run popups", [](Context& context) {
    context.commandBinder->Bind<ShowDungeonResurrectionPopupSignal>().To<ShowDungeonResurrectionPopupCmd>();
    context.commandBinder->Bind<ShowDungeonPausePopupSignal>().To<ShowDungeonPausePopupCmd>();
    context.commandBinder->Bind<ShowDungeonPickupPopupSignal>().To<ShowDungeonPickupPopupCmd>();
});

}
}
