// The popup of a defeat: its cause, the ways to grow stronger, and the video that gives back what the run has cost.
#include "engine/ui/lists.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/bag/awakening/awakening.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/config/dungeons/raid_config.h"
#include "game/doors/boost_items.h"
#include "game/doors/payment.h"
#include "game/doors/shop_signals.h"
#include "game/doors/skill_signals.h"
#include "game/doors/world_map_signals.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/hell_mode.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/results/run_end.h"
#include "game/dungeon/results/win_effect.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/skill_data_utils.h"
#include "game/records/bought_data.h"
#include "game/shop/packages/package_signals.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/after_fight.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace dungeon {
using namespace player_data;
using app::LocalizationText;
using app::SignalManager;

// Offers ways to grow stronger after a defeat. Show works out afresh which of them apply to the
// selected hero; each button leaves the dungeon first and opens its screen in the main scene.
class DungeonLoseGuideView : public Component {
    RECORD(DungeonLoseGuideView, Component)
    FIELD(Ref<Table>, grid);
    FIELD(Ref<GameObject>, btnInventory);
    FIELD(Ref<GameObject>, btnSkill);
    FIELD(Ref<Label>, lb_skill);
    FIELD(Ref<GameObject>, btnPotion);
    FIELD(Ref<GameObject>, btnDeal);
    // Exactly one of this and the next is active: this one when better gear is at hand, the other
    // to carry a line of advice.
    FIELD(Ref<GameObject>, objEquipmentAvailable);
    FIELD(Ref<GameObject>, objEquipmentNotAvailable);

    // The potion and skill buttons appear only when the hero lacks potions or has points to spend;
    // the inventory and deal buttons are left as they are.
    void Show() {
        auto hero = CurrentHero();
        const bool better = !!BetterThanHeWears();
        objEquipmentAvailable->SetActive(better);
        objEquipmentNotAvailable->SetActive(!better);
        objEquipmentNotAvailable->Get<Label>()->text = LocalizationText::GetString(AdviceOnGear(*hero));
        btnPotion->SetActive(LacksPotions(*hero));
        const int points = items::SkillDataUtils::GetSkillPointRemaining(*hero, items::SkillPreset::PVE);
        btnSkill->SetActive(points > 0);
        lb_skill->text = LocalizationText::Format("LOSE_GUIDE_SKILLS", points);
        // Comes last, because the buttons hidden or shown above change which cells the table has
        // to place.
        grid->Reposition();
    }

protected:
    void OnCreate() override {
        LeadTo(btnInventory, OpenInventory);
        LeadTo(btnSkill, OpenSkill);
        LeadTo(btnPotion, ClickPotion);
        LeadTo(btnDeal, OpenDeal);
    }

private:
    static bool LacksPotions(const MainCharacterData& hero) {
        // In a mode that forbids potions the hero is not said to lack them, however few he has.
        return AllowsPotions(RunningMode()->BattleMode()) &&
               hero.inventoryData->GetQuantityOfBoostItem(items::BoostItemType::HpPotion) < 1;
    }

    // What the hero owns and would be stronger with; none if he wears his best.
    static Ref<items::AutoEquipEquipmentToCharacterParameter> BetterThanHeWears() {
        auto change = items::ProposeBestGear();
        // There may be no proposal, or one that brings no gain. Both become null, so callers need
        // a single test.
        return change && change->MakesStronger() ? change : nullptr;
    }

    // What the hero's best gear still lacks, in the order of the steps.
    static const char* AdviceOnGear(const MainCharacterData& hero) {
        bool canAwaken = false;
        // Enhancing goes before awakening. If the weapon is fully enhanced and can be awakened but
        // the helmet is below its limit, the advice is to enhance, whichever of the two comes
        // first in the loop.
        for (auto& [slot, worn] : hero._characterEquippedEquipmentData->equippedEquipmentData) {
            auto item = hero.inventoryData->GetEquipmentCollectData(worn);
            // Skips slots whose item is not found, and cosmetics. The comparison relies on the
            // cosmetic types standing from COSMETIC_WEAPON onwards in the enum.
            if (!item || item->configId->EquipmentType >= items::EquipmentType::COSMETIC_WEAPON) continue;
            if (!items::EquipmentTools::IsMaxEnhanceLevel(item->enhanceLevel(), item->configId->EquipmentType,
                                                          item->Tier(), item->Rarity()))
                return "LOSE_GUIDE_ENHANCE";
            // Only remembered and not returned, since a later item may still need enhancing.
            canAwaken |= items::CanBeAwakened(*item);
        }
        return canAwaken ? "LOSE_GUIDE_AWAKEN" : "LOSE_GUIDE_CHECK_GEAR";
    }

    static bool HasLessonFor(tutorial::TutorialKey key) {
        return app::Service::Get<tutorial::TutorialManager>()->HasLessonFor(key);
    }

    // `open` is a plain function without state, because it runs after the dungeon has been left,
    // when this view can no longer be counted on.
    static void LeadTo(const Ref<GameObject>& button, void (*open)()) {
        auto arrive = [open] {
            ShowMainScreen();
            // A lesson due on the main screen takes precedence, and the chosen screen stays
            // closed. The loading screen is lifted last, so the player does not see the screens
            // being put up.
            if (!HasLessonFor(tutorial::TutorialKey::SHOW_MAIN)) open();
            LiftLoadingScreen();
        };
        OnClick(button).Add([arrive] { LeaveForMainScene(arrive); });
    }

    static void OpenInventory() {
        // Asked before the popup opens, so that nothing the opening does to the lesson can change
        // the answer.
        const bool isTaught = HasLessonFor(tutorial::TutorialKey::SHOW_INVENTORY);
        SignalManager::Get<items::ShowEquipmentPopupSignal>()->Dispatch();
        if (isTaught) return;  // about what the proposal would cover
        // Worked out again in the main scene instead of being carried over from Show.
        if (auto better = BetterThanHeWears())
            SignalManager::Get<items::ShowAutoEquipEquipmentPopupSignal>()->Dispatch(better);
    }

    static void OpenSkill() { SignalManager::Get<lobby::ShowSkillTreePopupSignal>()->Dispatch(); }

    static void ClickPotion() { SignalManager::Get<shop::ShowShopPopupSignal>()->Dispatch(shop::ShopTabType::Special); }

    static void OpenDeal() {
        // A hero with no product on record is shown the first purchase offer, any other the shop's
        // Hot tab.
        bool hasBought = !CurrentHero()->firstTopUpBoughtData->skuOfProductBought.empty();
        if (hasBought) SignalManager::Get<shop::ShowShopPopupSignal>()->Dispatch(shop::ShopTabType::Hot);
        else SignalManager::Get<shop::ShowFirstTimePurchasePopupSignal>()->Dispatch();
    }
};
static Registered<DungeonLoseGuideView> guideView;

namespace {

// ---- The entrance, in the game's time

class ITweenController {
public:
    virtual ~ITweenController() = default;
    // The popup calls this once a frame with the seconds passed, for as long as IsFinish is false.
    virtual void Update(float deltaTime) = 0;
    virtual bool IsFinish() const = 0;
};

class TweenFadeController : public ITweenController {
public:
    TweenFadeController(Ref<Widget> widget, Curve curve, float duration, float maxAlpha)
        : widget(std::move(widget)), curve(std::move(curve)), duration(duration), maxAlpha(maxAlpha) {}

    void Update(float deltaTime) override {
        // Drawn before the time moves on, so the first frame shows the start of the curve.
        // IsFinish is asked first, so a duration of zero never reaches this division.
        widget->alpha = curve.At(time / duration) * maxAlpha;
        time += deltaTime;
    }
    bool IsFinish() const override { return time >= duration; }

private:
    Ref<Widget> widget;
    Curve curve;
    float duration, maxAlpha, time = 0;
};

// The title slides in and its shadow closes up.
class TweenTextController : public ITweenController {
public:
    struct Timing {
        // All lengths are in seconds and count from the same start. `duration` ends the whole
        // entrance, so it should be no shorter than the slide and the shadow, which it would
        // otherwise cut off.
        float duration, positionDuration, startPositionX, shadowX, shadowDuration;
    };
    TweenTextController(Ref<Label> label, Curve curve, Timing timing)
        : label(std::move(label)), curve(std::move(curve)), timing(timing) {}

    void Update(float deltaTime) override {
        // Runs from 0 to 1 and then stays at 1 while the rest of the entrance goes on.
        float closed = std::clamp(time / timing.shadowDuration, 0.0f, 1.0f);
        // With an even curve from 0 to 1, a shadowX of 25 and a shadowDuration of 0.3, the shadow
        // lies at x = 12.5 after 0.15 seconds, with an alpha of 0.35.
        label->shadow = {curve.At(1 - closed) * timing.shadowX, 0};
        label->shadowColor.a = curve.At(closed) * 0.7f;

        float slid = std::clamp(time / timing.positionDuration, 0.0f, 1.0f);
        // The alpha is clamped because a curve may swing past 0 or 1; the position below is not,
        // so there the swing shows.
        label->alpha = std::clamp(curve.At(slid), 0.0f, 1.0f);
        Vector3 place = label->gameObject->LocalPosition();
        // Moves x alone and keeps y and z. With an even curve and a start of 15, x is 7.5 halfway
        // and 0 at the end, so the title's resting place is x = 0.
        label->gameObject->SetLocalPosition({curve.At(1 - slid) * timing.startPositionX, place.y, place.z});
        time += deltaTime;
    }
    // Strictly greater, unlike the fade: the title gets at least one update even if its duration
    // is zero.
    bool IsFinish() const override { return time > timing.duration; }

private:
    Ref<Label> label;
    Curve curve;
    Timing timing;
    float time = 0;
};

}

static void TellOfDeathPenalty() {
    using enum lobby::DungeonDeathPenaltyType;
    if (!HellModeLogic::IsDefeatCostly()) return;
    auto hellMode = HellModeLogic::OfRun();
    auto show = app::SignalManager::Get<lobby::ShowDungeonDeathPenaltyPopupSignal>();
    // The first death on record is explained. After that a popup comes only if this defeat has
    // just pushed out the oldest location; a further death that removes nothing passes in silence.
    if (hellMode->GetDeathLocationsCount() == 1) show->Dispatch({FirstDeath});
    else if (hellMode->IsJustRemoveOldestLocation()) show->Dispatch({LostForever});
}

// Show fills in the texts and starts the entrance, OnFrame moves it on, and the label that invites
// a touch appears once it is over. A click on the ground and the back key both end in Leave.
class DungeonLosePopup : public ui_services::BasePopup {
    RECORD(DungeonLosePopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_text);
    FIELD(float, tweenTextDuration) = 0.4f;
    FIELD(float, textStartPositionX) = 15;
    FIELD(float, textShadowX) = 25;
    FIELD(float, positionTweenDuration) = 0.3f;
    FIELD(float, shadowTweenDuration) = 0.3f;
    FIELD(Curve, textAnimation);
    FIELD(Ref<Label>, lb_touch);
    FIELD(Ref<DungeonLoseGuideView>, guideView);
    FIELD(Ref<Widget>, guideContainer);
    FIELD(float, tweenGuideDuration) = 0.4f;
    FIELD(float, tweenGuideMaxAlpha) = 1;
    FIELD(Curve, guideAnimation);
    FIELD(Ref<GameObject>, clickObject);
    FIELD(Ref<GameObject>, btn_protect);
    FIELD(Ref<Label>, lb_tip);
    FIELD(Ref<Table>, gridButton);
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<Label>, lb_advice);

    void Show(const ShowDungeonLosePopupParameters& parameters) {
        bool died = parameters.Reason == DungeonLoseReason::MainCharacterDeath;
        lb_text->text = LocalizationText::GetString(died ? "YOU_DIED" : "MISSION_FAILED");
        SetActive(true);
        // The popup can be shown more than once, and ClickObject measures from this moment.
        shownFor = 0;
        lb_touch->gameObject->SetActive(false);
        PlayEffect();
        lb_time->text = app::TimeUtils::TimeToString(RunData()->GetTimePlayed());
        const bool hasFound = !RunData()->GetRewards().empty();
        lb_advice->text = LocalizationText::GetString(hasFound ? "LOSE_GUIDE_FINDS" : "LOSE_GUIDE");
        guideView->Show();
        TellOfDeathPenalty();
        // The tip and the button belong together: both are offered only if the defeat allows the
        // video. The table is laid out after that is settled.
        lb_tip->gameObject->SetActive(parameters.enableVideo);
        btn_protect->SetActive(parameters.enableVideo);
        gridButton->Reposition();
    }
    bool EnableBack() override { return true; }
    // Does not ask how long the popup has been shown, as ClickObject does.
    void ExecuteBack() override { Leave(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(clickObject).Add(this, &DungeonLosePopup::ClickObject);
        OnClick(lb_touch->gameObject)
            .Add(this, &DungeonLosePopup::ClickObject);  // keys need it: a card may lie in the middle
        OnClick(btn_protect).Add(this, &DungeonLosePopup::ClickProtect);
    }

    void OnFrame() override {
        // Counted before the early return below, so the time runs on after the entrance has ended.
        shownFor += Time::Delta();
        // Refreshed each frame, since the video points can change while the popup is open.
        // ClickProtect makes no test of its own; the point is checked when it is to be spent.
        btn_protect->Get<Button>()->LookUsable(UserResourcesUtils::GetCurrentVideoPoint(*CurrentHero()) > 0);
        // Without this return the empty list would count as finished, and the touch label would be
        // switched on again in each frame.
        if (tween.empty()) return;
        for (auto& controller : tween)
            if (!controller->IsFinish()) controller->Update(Time::Delta());
        // The controllers may end at different times; the label waits for the slowest.
        if (!std::ranges::all_of(tween, &ITweenController::IsFinish)) return;
        tween.clear();
        lb_touch->gameObject->SetActive(true);
    }

private:
    void PlayEffect() {
        ui_services::RestAfterFight();
        MakeRoomBesideFallen();
        PlaySfx(UISfx::DUNGEON_LOSE);
        TweenTextController::Timing title{tweenTextDuration, positionTweenDuration, textStartPositionX, textShadowX,
                                          shadowTweenDuration};
        // New controllers start at time zero, and assigning the list drops what an interrupted
        // entrance has left.
        tween = {
            std::make_shared<TweenTextController>(lb_text, textAnimation, title),
            std::make_shared<TweenFadeController>(guideContainer, guideAnimation, tweenGuideDuration,
                                                  tweenGuideMaxAlpha),
        };
    }

    void ClickObject() {
        // A tap soon after the popup appears was probably meant for the fight, so it must not
        // close the popup.
        if (ui_services::MayBeLateBlow(shownFor)) return;
        PlaySfx(UISfx::BTN_CANCEL);
        Leave();
    }

    void Leave() {
        Hide();
        ShowBattleInterface(true);
        // Where the player ends up is the mode's decision; a try, for example, runs its own way
        // back here.
        RunningMode()->GetDungeonInterfaceLogic()->DungeonLosePopupClickExit();
    }

    void ClickProtect() {
        RunSignal<WatchVodRetainResourcesSignal>()->Dispatch({this, &DungeonLosePopup::OnProtected});
    }

    // Called twice for one video, at once and after the popup of the rewards, so it only sets
    // states that can be set again without harm.
    void OnProtected() {
        btn_protect->SetActive(false);
        // With the protect button gone, the click object moves to its parent's origin.
        clickObject->SetLocalPosition({});
        lb_tip->gameObject->SetActive(false);
    }

    float shownFor = 0;                                    // seconds
    // Held by pointer to the interface, so the title and the fade can share one list.
    std::vector<std::shared_ptr<ITweenController>> tween;  // empty once the entrance is over
};
static Registered<DungeonLosePopup> losePopup;

namespace {

using ShowDungeonLosePopupCmd =
    ui_services::ShowPopupCmd<DungeonLosePopup, "GUIPrefabs/Dungeon/DungeonLosePopup", ui_services::PopupCamera::UI_2,
                              ShowDungeonLosePopupParameters>;

// Spends one video point and gives back what entering this run has cost, as a reward.
class WatchVodRetainResourcesCmd : public Command {
    Inject<Callback<>> action;

    void Execute() override {
        // The follow-up is copied into the callback, which therefore does not depend on this
        // command still existing when the payment is settled.
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::VideoPoint, 1, [followUp = *action] { RetainSuccess(followUp); }, Reason::RetainBooster);
    }

    // The follow-up runs at once, and again when the popup of the rewards has closed.
    static void RetainSuccess(const Callback<>& followUp) {
        SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(
            Make<AddRewardParameter>(CostOfRun(), followUp, true, RewardReason::WatchAdsRetainResourcesInDungeon));
        // Saves as soon as the reward is added, before the follow-up touches the popup.
        SaveNow();
        followUp();
    }

    // Lists the stamina of the mode plus the extras spent. A run that requires 6 and used an
    // experience ticket gives back 6 stamina and one ExpTicket.
    static ItemList CostOfRun() {
        using items::BoostItemType;
        static constexpr std::pair<BoostItemType, ItemType> tickets[] = {
            {BoostItemType::BonusExpGainTicket, ItemType::ExpTicket},
            {BoostItemType::BonusSoulGainTicket, ItemType::SoulTicket},
            {BoostItemType::AutoTicket, ItemType::AutoTicket},
        };
        ItemList cost = {Make<ItemInfo>(ItemType::Stamina, RunningMode()->KeyRequire(), 1)};
        // A ticket comes back only if its boost was used in this run, and then exactly one.
        for (auto [boost, ticket] : tickets)
            if (RunData()->IsUsedBoostItem(boost)) cost.push_back(Make<ItemInfo>(ticket, 1, 1));
        // Raid entries are returned only where they are limited; the raid settings are read for
        // raid fights alone.
        if (RunningMode()->BattleMode() == BattleMode::RaidBoss &&
            config::GetConfig<config::RaidBossConfig>()->GetConfigConstants().enableLimitedEntries)
            cost.push_back(Make<ItemInfo>(ItemType::RaidEntry, 1, 1));
        return cost;
    }
};

// Ties both signals to their commands, so a lose logic needs to know the signal and not the popup.
const Bindings bindings("lose popup", [](Context& context) {
    context.commandBinder->Bind<ShowDungeonLosePopupSignal>().To<ShowDungeonLosePopupCmd>();
    context.commandBinder->Bind<WatchVodRetainResourcesSignal>().To<WatchVodRetainResourcesCmd>();
});

}
}
