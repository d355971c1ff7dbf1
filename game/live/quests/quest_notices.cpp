/*
 * Queues notices of reached goals and shows them singly, at moments when nothing more important is
 * on screen. AddToQueue starts a waiting coroutine, which hands the first notice to the popup by
 * signal; when the popup is disabled, its callback starts the wait for the next. The queue and the
 * isStartQueue flag belong to one hero's manager. Achievements come in through their metrics,
 * other goals through TellOfGoalSignal or a direct call.
 */
#include "game/live/quests/quest_notices.h"
#include "engine/scene/scenes.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_service.h"
#include "game/doors/feature_unlock.h"
#include "game/dungeon/popups/win_popup.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/shop/cards/drawn_cards.h"
#include "game/tutorial/anchors.h"
#include "game/tutorial/overlay.h"

namespace live {

using app::Service;
using battle::DungeonService;

static constexpr int iconHeight = 77;

// ---- One after another

static Ref<dungeon::Dungeon> CurrentRun() {
    return DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
}

// Popups of other kinds fail the cast and are passed over; one result that has been told is
// enough.
static bool IsResultTold() {
    auto isTold = [](const Ref<ui_services::BasePopup>& popup) {
        auto result = Cast<dungeon::ResultPopup>(popup);
        return result && result->IsTold();
    };
    return std::ranges::any_of(Service::Get<ui_services::PopupManager>()->Shown(), isTold);
}

// From the last blow on: the fall, what the fallen leaves behind, and the result, part by part.
static bool IsVictoryBeingSeen() {
    auto run = CurrentRun();
    return run && run->Result() == dungeon::DungeonResult::Completed && !IsResultTold();
}

// Cards that are dealt lie before everything else, and would hide a notice.
static bool AreCardsBeingSeen() {
    auto popups = Service::Get<ui_services::PopupManager>();
    return popups && popups->IsShowPopup<shop::DrawShopBoughtPopup>();
}

static bool IsTalkBeingRead() {
    auto lessons = tutorial::TutorialTools::FindTutorialContainer();
    return lessons && lessons->dialog->ActiveAndEnabled();
}

static bool IsBetweenScreens() {
    auto& session = app::Session();
    return Scenes::Changing() || (session && session->IsInLoadingScene());
}

// Asked both while waiting and after the short pause, so a new reason to hold notices back belongs
// here.
static bool IsSomethingElseBeingSeen() {
    return IsBetweenScreens() || IsVictoryBeingSeen() || AreCardsBeingSeen() || IsTalkBeingRead() ||
           ui_services::IsScreenChanging();
}

void QuestUnlockNotifyManager::AddToQueue(QuestUnlockNotifyParameter notice) {
    queue.push_back(std::move(notice));
    // The flag stays set from the first wait until the queue runs empty, which keeps a single
    // chain going. Of three notices added in a row, the first starts the coroutine and the other
    // two just join the queue.
    if (!isStartQueue) GoOnInTime();
}

void QuestUnlockNotifyManager::GoOnInTime() {
    isStartQueue = !queue.empty();
    if (isStartQueue) app::VORNCoroutiner::StartCoroutine(ShowInTime(this), false);
}

// Holds a Ref to the manager, so that it outlives the wait even if the service is replaced
// meanwhile.
Routine QuestUnlockNotifyManager::ShowInTime(Ref<QuestUnlockNotifyManager> self) {
    do {
        co_yield Until{[] { return !IsSomethingElseBeingSeen(); }};
        // The pause lets such a follow-up begin; the loop then looks once more and waits again if
        // it did.
        co_yield Seconds{0.2f};  // the blow may have won the fight, the price bought cards, and a talk goes on
    } while (IsSomethingElseBeingSeen());
    if (self != Service::Get<QuestUnlockNotifyManager>()) co_return;  // it was another hero's
    if (Scenes::Active() == "TitleScene") self->queue.clear();        // somebody else may play next
    // Set anew because the queue may just have been cleared. If the flag stayed true, later
    // notices would be queued and not shown.
    self->isStartQueue = !self->queue.empty();
    if (self->isStartQueue) self->ShowNext();
}

void QuestUnlockNotifyManager::ShowNext() {
    // Copied and removed before the signal is sent, so the next round cannot show it twice. The
    // queue must not be empty here.
    const auto notice = queue.front();
    queue.pop_front();
    app::SignalManager::Get<ShowAchievementUnlockNotifyPopupSignal>()->Dispatch(
        notice, {this, &QuestUnlockNotifyManager::GoOnInTime});
}

// ---- The notice itself

void AchievementUnlockNotifyPopup::OnCreate() {
    BasePopup::OnCreate();
    // The end of the animation hides the popup, and OnDisable then lets the queue go on.
    PlayTween->onFinished.Add(this, &BasePopup::Hide);
}

void AchievementUnlockNotifyPopup::Show(const QuestUnlockNotifyParameter& notice, Callback<> whenDone) {
    // Made transparent before it is switched on, or the old content could flash up before the
    // animation starts.
    wg->alpha = 0;
    SetActive(true);
    // A notice may bring its own atlas; otherwise its icon is a name in the common one.
    if (notice.atlas) {
        sp_icon->atlas = notice.atlas;
        sp_icon->sprite = notice.icon;
    } else items::Utils::UpdateIcon(sp_icon, notice.icon, items::AtlasName::ICON_ATLAS);
    // After the icon is set, as the width follows from the new sprite's shape at a fixed height.
    items::Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, iconHeight);
    SetText(notice.text);
    onFinish = std::move(whenDone);
    PlayFromStart();
}

const ui_services::NoticePopup::Letters& AchievementUnlockNotifyPopup::GetLetters() const {
    static const Letters letters{{24, 21, 18}, {84, 12}};  // the icon stands before them
    return letters;
}

// Runs also when the scene takes the popup away in the middle of its animation, so the queue does
// not get stuck. The callback is taken out first and runs once.
void AchievementUnlockNotifyPopup::OnDisable() {
    BasePopup::OnDisable();
    std::exchange(onFinish, {})();  // to the manager that has sent it: the next hero's has a queue of its own
}

// ---- Achievements that were reached

void AchievementUnlockNotifyManager::OnUpdateMetricProgress(player_data::Achievement::MetricsList metric) {
    if (!achievementData) return;
    for (auto& goal : config->GetListAchievementWithMetric(int(metric))) {
        auto& item = achievementData->GetAchievementItemData(goal->id);
        if (item.isUnlock || !player_data::AchievementTools::IsUnlockAchievement(*goal, *achievementData)) continue;
        // Marked even while the feature is locked. Such an achievement gets no notice later, but
        // its state is right.
        item.isUnlock = true;
        if (lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Achivement))
            app::OfHero<QuestUnlockNotifyManager>()->AddToQueue(QuestUnlockNotifyParameter(*goal));
    }
}

// ---- Wiring

namespace {

class ShowAchievementUnlockNotifyPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<QuestUnlockNotifyParameter> notice;
    Inject<Callback<>> whenDone;
    void Execute() override {
        GetInstance<AchievementUnlockNotifyPopup>("GUIPrefabs/Achievement/AchievementUnlockNotifyPopup",
                                                  ui_services::PopupCamera::UI_4)
            ->Show(*notice, *whenDone);
    }
};

void BindNotices(Context& context) {
    context.commandBinder->Bind<ShowAchievementUnlockNotifyPopupSignal>().To<ShowAchievementUnlockNotifyPopupCmd>();
    context.injectionBinder->Get<TellOfGoalSignal>()->Add([](QuestUnlockNotifyParameter notice) {
        // The manager is looked up when the signal comes, so the notice goes to the hero of that
        // moment.
        app::OfHero<QuestUnlockNotifyManager>()->AddToQueue(std::move(notice));
    });
}
const Registered<AchievementUnlockNotifyPopup> registered;
const app::Feature feature("notices of reached goals", BindNotices);

}
}
