/*
 * Builds the anniversary's chain of quests from its table, counts what the player does towards the
 * current quest, and pays login days and finished quests. Spending and ended runs become progress
 * signals, and the progress command adds them to the current hero's quest record if the kind fits.
 * A claim is checked, recorded and then paid. The popups hear of changes through signals and read
 * the records again, so a record has to be written before its signal goes out.
 */
#include "game/live/seasons/anniversary.h"
#include "engine/core/log.h"
#include "game/analytics/event_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/doors/deeds.h"
#include "game/live/event_utilities.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"

namespace live {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::RewardReason;
using player_data::UserDataUtils;
using player_data::Whole;

// ---- Rules

Ref<FirstAnniversaryLoginData> FirstAnniversaryEventUtilities::GetLoginData() {
    return CurrentHero()->firstAnniversaryLoginData;
}
Ref<FirstAnniversaryQuestData> FirstAnniversaryEventUtilities::GetQuestData() {
    return CurrentHero()->firstAnniversaryQuestData;
}
Date FirstAnniversaryEventUtilities::GetEndTime(std::string_view window) {
    auto* time = Config()->GetTimeInfo(window);
    return time ? time->GetEndTime() : Date();
}

std::string FirstAnniversaryEventUtilities::GetQuestDesc(const QuestInfo& quest) {
    auto* row = Config()->GetQuestDescInfo(quest.GetQuestType());
    return row ? LocalizationText::GetString(row->descLocalize) : "";
}

// Asks whether the amount is reached and nothing more, so it stays true after the claim and
// callers look at `hasClaimed` themselves.
bool FirstAnniversaryEventUtilities::CanClaim(const FirstAnniversaryQuestData& quests,
                                              const FirstAnniversaryQuestProgress& progress) {
    auto* quest = quests.GetQuestInfo(progress.id);
    return quest && progress.progress >= quest->require;
}
// The ids run without gaps from 1, so the last quest is the one with no id + 1. In a chain of 18,
// quest 18 has to be reached and claimed; quest 17 fails, as 18 exists.
bool FirstAnniversaryEventUtilities::HasFinishedAllQuest(FirstAnniversaryQuestData& quests) {
    auto current = quests.GetQuestProgress();
    return CanClaim(quests, *current) && current->hasClaimed && !quests.GetQuestInfo(current->id + 1);
}

// With X 100, A 2 and number 3 a growing quest asks 100 * 3 / 2 = 150; one that doesn't grow asks
// 100 at any place. Nothing goes below 1, and a missing row asks 999999.
int FirstAnniversaryEventUtilities::GenerateQuestRequire(const FirstAnniversaryQuestConstant* row, int number) {
    if (!row) return 999999;
    const double grown = row->questRequireConstantX * number / row->questRequireConstantA;
    return Whole(std::max(row->requireRandomById ? grown : row->questRequireConstantX, 1.0));
}
// The floor of 1 holds before B is applied: X 10, A 5, B 3 and number 4 give 8, then 24, while X
// 1, A 4 and B 5 without growth give 0.25, raised to 1, then 5.
int FirstAnniversaryEventUtilities::GenerateQuestReward(const FirstAnniversaryQuestConstant* row, int number) {
    if (!row) return 1;
    const int factor = row->rewardRandomById ? number : 1;
    return Whole(row->questRewardConstantB *
                 Whole(std::max(row->questRewardConstantX * factor / row->questRewardConstantA, 1.0)));
}

// A random kind each time, then one of its rows that are left.
std::vector<QuestInfo> FirstAnniversaryEventUtilities::GenerateQuestInfos() {
    // Grouped by kind, so that a kind's chance doesn't depend on its rows: with three rows of one
    // kind and one of another, both kinds start at one in two.
    std::vector<std::vector<FirstAnniversaryQuestConstant>> kinds;
    for (auto& row : Config()->GetQuestInfos()) {
        auto kind =
            std::ranges::find_if(kinds, [&](auto& rows) { return rows.front().GetQuestType() == row.GetQuestType(); });
        if (kind == kinds.end()) kind = kinds.insert(kinds.end(), std::vector<FirstAnniversaryQuestConstant>());
        kind->push_back(row);
    }
    static Random own(app::TimeUtils::CurrentTimeInMilliseconds());
    std::vector<QuestInfo> chain;
    while (!kinds.empty()) {
        const auto kind = kinds.begin() + own.Range(0, int(kinds.size()));
        const auto row = kind->begin() + own.Range(0, int(kind->size()));
        const int number = int(chain.size()) + 1;
        chain.push_back({number, ToText(row->GetQuestType()), GenerateQuestRequire(&*row, number),
                         GenerateQuestReward(&*row, number)});
        // The row goes after its quest is made, since `row` points into the group. An emptied
        // group must go too, or a later pick would choose from no rows.
        kind->erase(row);
        if (kind->empty()) kinds.erase(kind);
    }
    return chain;
}

void FirstAnniversaryEventUtilities::StartNewChain(player_data::MainCharacterData& hero) {
    hero.firstAnniversaryQuestData->UpdateListQuest(GenerateQuestInfos());
    SignalManager::Get<UpdateFirstAnniversaryQuestPopupSignal>()->Dispatch();
}

bool AnniversaryQuestNotify::IsNotify() {
    auto quests = FirstAnniversaryEventUtilities::GetQuestData();
    auto current = quests->GetQuestProgress();
    return FirstAnniversaryEventUtilities::CanClaim(*quests, *current) && !current->hasClaimed;
}

namespace {

// ---- The calendar

class ClaimFirstAnniversaryLoginRewardCmd : public Command {
    Inject<int> day;
    Inject<OnClaimFirstAnniversaryLoginRewardSuccessSignal> claimed;

    // Expects a day that the tile has let through with CanClaim. The claim is recorded before the
    // reward is granted, and the signal that redraws the calendar follows both.
    void Execute() override {
        auto login = FirstAnniversaryEventUtilities::GetLoginData();
        login->ClaimReward(day);
        Log("{}", json::From(*login));
        // `activatedLv` also picks the rows that the calendar shows, so the day pays what it
        // showed. A day without a row grants nothing.
        if (auto* reward = FirstAnniversaryEventUtilities::Config()->GetLoginReward(day, login->activatedLv))
            GrantEventReward(reward->ParseToItemInfo(), RewardReason::FirstAnniversaryLogin);
        claimed->Dispatch();
        Log("ClaimFirstAnniversaryLoginReward Day:{}, ContinousDayCount:{}", day.Get(), login->continousDayCount);
        services::Metric::Try([&] {
            services::SendFeatureAnni(services::GetMetricNameForAnniversaryLoginOfDay(day),
                                      UserDataUtils::GetCurrentCharacterLevel(), login->continousDayCount);
        });
    }
};

// ---- The quests

class UpdateFirstAnniversaryQuestProgressCmd : public Command {
    Inject<QuestType> type;
    Inject<int> value;
    Inject<UpdateFirstAnniversaryQuestPopupSignal> updated;

    void Execute() override {
        auto quests = FirstAnniversaryEventUtilities::GetQuestData();
        auto current = quests->GetQuestProgress();
        auto* quest = quests->GetQuestInfo(current->id);
        if (!quest || quest->GetQuestType() != type) return;
        // Added in 64 bits before it is narrowed: 2147483000 + 1000 is more than an int can hold.
        current->progress = player_data::Saturated(std::int64_t(current->progress) + value);
        updated->Dispatch();
    }
};

class ClaimFirstAnniversaryQuestRewardCmd : public Command {
    Inject<QuestInfo> quest;
    Inject<UpdateFirstAnniversaryQuestPopupSignal> updated;

    void Execute() override {
        auto quests = FirstAnniversaryEventUtilities::GetQuestData();
        auto current = quests->GetQuestProgress();
        if (!FirstAnniversaryEventUtilities::CanClaim(*quests, *current))
            return ui_services::Refuse("NOT_COMPLETED_THE_QUEST");
        // The popup sends the quest it last drew. A claim for 5 is not paid once the chain has
        // moved on to 6, even if 6 is reached.
        if (current->hasClaimed || current->id != quest->id) return ui_services::Refuse("CLAIMED_THE_REWARD");
        // Set while `current` is still the claimed quest. The last quest has no successor and
        // stays current with this mark, which is how HasFinishedAllQuest knows it.
        current->hasClaimed = true;
        quests->ClaimRewardQuest(quest->id, app::TimeUtils::CurrentTimeInSecond());
        if (quests->GetQuestInfo(quest->id + 1)) quests->UpdateNewQuest(quest->id + 1);
        Grant();
        Report(quests->GetClaimLog(quest->id));
    }

    void Grant() {
        player_data::ItemList rewards = {quest->GetReward()};
        if (auto* milestone = FirstAnniversaryEventUtilities::Config()->GetMilestoneInfo(quest->id))
            rewards.push_back(milestone->GetReward());
        // A milestone's gift goes out in the same list as the quest's. The redraw is a callback
        // that holds the signal itself and not this command, so it doesn't need the command to
        // live on.
        SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Dispatch(Make<player_data::AddRewardParameter>(
            rewards, [signal = updated.Get()] { signal->Dispatch(); }, true, RewardReason::FirstAnniversaryQuest));
    }

    void Report(const ClaimQuestLog& log) {
        if (log.questId != 6 && log.questId != 12 && log.questId != 18) return;
        services::SendFeatureAnni(services::GetMetricNameForAnniversaryQuest(log.questId),
                                  UserDataUtils::GetCurrentCharacterLevel(), log.continuousDayCount);
    }
};

// ---- Spending, which tells only its signals

template <QuestType type>
void CountSpending(int amount, std::string) {
    app::SignalManager::Get<UpdateFirstAnniversaryQuestProgressSignal>()->Dispatch(type, amount);
}

// One run may serve two kinds: a run with 40 kills sends 1 for the kind played and 40 for
// KILL_MONSTER. The command drops what the current quest doesn't ask for.
void CountRun(QuestType played, int monstersKilled) {
    if (!FirstAnniversaryEventUtilities::IsEnableQuestEvent()) return;
    auto progress = app::SignalManager::Get<UpdateFirstAnniversaryQuestProgressSignal>();
    progress->Dispatch(played, 1);
    progress->Dispatch(QuestType::KILL_MONSTER, monstersKilled);
}

void BindAnniversary(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ClaimFirstAnniversaryLoginRewardSignal>().To<ClaimFirstAnniversaryLoginRewardCmd>();
    commands.Bind<ClaimFirstAnniversaryQuestRewardSignal>().To<ClaimFirstAnniversaryQuestRewardCmd>();
    commands.Bind<UpdateFirstAnniversaryQuestProgressSignal>().To<UpdateFirstAnniversaryQuestProgressCmd>();
    auto& signals = *context.injectionBinder;
    signals.Get<player_data::ConsumeSoulSignal>()->Add(CountSpending<QuestType::SPEND_SOUL>);
    signals.Get<player_data::ConsumeCrystalSignal>()->Add(CountSpending<QuestType::SPEND_CRYSTAL>);
    signals.Get<OnRunEndedSignal>()->Add(CountRun);
}
const app::Feature feature("anniversary", BindAnniversary);

}

}
