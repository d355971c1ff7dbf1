/*
 * Builds the achievement and daily quest services for the current hero and settles what an old set
 * of quests still owes him. The rewards are given as soon as a new DailyQuestLogic finds them, but
 * stay listed in its leftOver until they can be told on the main screen. BeginDayOfQuests does
 * this at a new day, and LeftOverQuestsNotify when the main screen looks for notices. Both
 * commands need a current hero with his data loaded.
 */
#include "game/live/quests/quest_start.h"
#include "game/app/game_static_data.h"
#include "game/app/of_hero.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/popup_notify.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/live/quests/quest_notices.h"
#include "game/live/quests/quest_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/shop/shop_utils.h"

namespace live {

using app::Service;
using player_data::AchievementLogic;
using player_data::CurrentHero;
using player_data::DailyQuestLogic;

void InitAchievementLogicCmd::Execute() {
    auto table = config::GetConfig<config::JsonAchievementConfig>();
    auto data = CurrentHero()->achievementData;
    // Logic and notices are given the same data and table, so the notices judge the progress that
    // the logic has just written.
    auto logic = Make<AchievementLogic>(table, data);
    auto notices = Make<AchievementUnlockNotifyManager>(data, table);
    // Connected before the logic becomes a service, so that no metric sent through the service
    // goes unnoticed.
    logic->actionUpdateMetric.Add(notices, &AchievementUnlockNotifyManager::OnUpdateMetricProgress);
    Service::CheckAndSetNewService<AchievementLogic>(logic);
    Service::CheckAndSetNewService<AchievementUnlockNotifyManager>(notices);
}

static void TellOfQuest(int questId) {
    Log("unlocked daily quest id {}", questId);
    if (!lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Mission)) return;
    auto quest = config::GetConfig<config::DailyQuestConfig>()->GetDailyQuest(questId);
    app::OfHero<QuestUnlockNotifyManager>()->AddToQueue(QuestUnlockNotifyParameter(*quest));
}

// Keeps out quests the hero could not fulfil. No feature named means open to everyone; mastery is
// refused to the fully trained even though it is unlocked, as nothing is left to train.
static bool IsPossible(const config::DailyQuestConfig::QuestItem& quest) {
    if (quest.feature.empty()) return true;
    const auto feature = ToEnum<app::FeatureName>(quest.feature);
    if (feature == app::FeatureName::Mastery && lobby::MasteryUtils::IsFullyTrained(*CurrentHero())) return false;
    return lobby::FeatureUtils::IsUnlockFeature(feature);
}

void InitDailyQuestLogicCommand::Execute() {
    auto logic =
        Make<DailyQuestLogic>(CurrentHero()->dailyQuestData, config::GetConfig<config::DailyQuestConfig>(), IsPossible);
    logic->onQuestUnlockedEvent.Add(TellOfQuest);
    logic->onMasterQuestUnlockedEvent.Add([] { Log("unlocked master quest"); });
    Service::CheckAndSetNewService<DailyQuestLogic>(logic);
    if (logic->leftOver.empty()) return;
    // Paid without a popup. The list is kept, as TellOfLeftOver needs it for the message.
    player_data::GiveRewardsUnseen(logic->leftOver, player_data::RewardReason::ClaimDailyQuest);
}

static void TellOfLeftOver() {
    auto& leftOver = Service::Get<DailyQuestLogic>()->leftOver;
    // While the feature is locked the list is kept, not cleared, so it can still be told later.
    if (leftOver.empty() || !lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Mission)) return;
    // The text is made before the list is cleared. Lines are joined for a short notice: "a\nb"
    // becomes "a, b".
    const std::string rewards = Replace(shop::ShopUtils::GetRewardLocalize(leftOver), "\n", ", ");
    leftOver.clear();
    app::SignalManager::Get<TellOfGoalSignal>()->Dispatch(
        {config::DailyQuestConfig::QuestItem::icon, "DAILYQUEST_LEFT_OVER", {rewards}});
}

void BeginDayOfQuests() {
    const auto quests = Service::Get<DailyQuestLogic>();
    if (!quests) return;
    quests->RenewWhenDue();
    // Still over after the renewal means that rewards wait. With the popup open the player can
    // claim them himself; otherwise the service is built anew, which pays them.
    if (!quests->IsOver() || IsDailyQuestPopupOpen()) return;
    InitDailyQuestLogicCommand().Execute();
    const auto session = app::Session();
    // In other scenes the message waits in leftOver for LeftOverQuestsNotify.
    if (session && session->GetCurrentScene() == "Main") TellOfLeftOver();
}

namespace {

// Says on the main screen what earlier quests have brought the hero at the start or in a run. If the player has left
// the quests' screen after midnight without claiming, he is paid here.
class LeftOverQuestsNotify : public items::AbsPopupNotify {
    static DailyQuestLogic& Quests() { return *Service::Get<DailyQuestLogic>(); }
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string&) override {
        return (Quests().IsOver() || !Quests().leftOver.empty()) &&
               lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Mission);
    }
    void Process(Callback<> onContinue, Callback<>) override {
        // This replaces the service, so Quests() is asked again each time and no reference to it
        // may be kept across this step.
        if (Quests().IsOver()) InitDailyQuestLogicCommand().Execute();
        TellOfLeftOver();
        // Called at once: the message goes through its own queue, and the other notices need not
        // wait for it.
        onContinue();
    }
};

const items::Notices notices(items::NotifyRank::NewFeature, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<LeftOverQuestsNotify>());
});

}

}
