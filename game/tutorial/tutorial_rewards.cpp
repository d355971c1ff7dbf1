/*
 * Turns the reward tables into lists of items per group of lessons, and grants them by command.
 * OnMapValue joins each group with its two sets of rows and keeps the lists, which the commands
 * later read by group id. A finished group passes through two commands: CompleteTutorialCmd
 * records it, then dispatches the signal that AddTutorialRewardCmd answers with the items. What a
 * group needs beforehand takes a single command.
 */
#include "game/tutorial/tutorial_rewards.h"
#include "engine/core/text.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/config/reward_rows.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/records/tutorial_data.h"
#include "game/tutorial/tutorial_manager.h"

namespace tutorial {

using namespace player_data;

static const config::Tables<TutorialRewardConfig> tables;

// The id to compare is given as a pointer to a member, so one scan serves both kinds of row. An id
// that no row has gives an empty list.
template <class Row>
static ItemList ItemsOfSet(const OrderedMap<Row>& rows, int Row::*setId, int wanted) {
    ItemList items;
    for (auto& [key, row] : rows) {
        if (row.*setId != wanted) continue;
        auto item = config::ParseItemInfo(row.type, row.value, 1);
        // A row whose type can't be parsed is left out, so a set may yield fewer items than it has
        // rows.
        if (item->type != ItemType::Invalid) items.push_back(item);
    }
    return items;
}

// Both maps are emptied first, because the check for duplicates looks into reward: a second call
// would otherwise raise at the first group it meets again.
void TutorialRewardConfig::OnMapValue(std::string_view) {
    prepare.clear();
    reward.clear();
    for (auto& [key, row] : group) {
        if (reward.contains(row.tutorialGroup))
            Raise(ErrorKind::InvalidOperation, "tutorial group " + ToText(row.tutorialGroup) + " is there twice");
        prepare[row.tutorialGroup] =
            ItemsOfSet(prepareItems, &TutorialStepPrepareData::prepareItemId, row.prepareItemId);
        reward[row.tutorialGroup] = ItemsOfSet(rewardItems, &TutorialStepRewardInfo::rewardItemId, row.rewardItemId);
    }
}

// An unknown group gives an empty list where at() alone would throw. The commands take that as
// nothing to grant.
ItemList TutorialRewardConfig::GetPrepareItemInfos(int id) const {
    return prepare.contains(id) ? prepare.at(id) : ItemList();
}
ItemList TutorialRewardConfig::GetRewardInfo(int id) const { return reward.contains(id) ? reward.at(id) : ItemList(); }

namespace {

TutorialData& Lessons() { return *CurrentHero()->tutorialData; }

void TellClaimed() { TellTutorial(TutorialKey::FINISH_CLAIM_REWARD); }

class CompleteTutorialCmd : public Command {
    Inject<int> id;
    Inject<bool> withReward;
    Inject<AddCompleteTutorialRewardSignal> addReward;

    void Execute() override {
        if (Lessons().HasCompletedTutorial(id)) return;
        Lessons().AddTutorialComplete(id);
        SaveSoon();
        if (withReward.Get()) addReward->Dispatch(id.Get());
    }
};

class AddTutorialRewardCmd : public Command {
    Inject<int> id;
    Inject<AddRewardFromItemInfoSignal> addReward;

    void Execute() override {
        // This command grants on every dispatch. The check against a second reward is made in
        // CompleteTutorialCmd, before it dispatches.
        Lessons().AddTutorialComplete(id);
        const ItemList rewards = config::GetConfig<TutorialRewardConfig>()->GetRewardInfo(id);
        if (rewards.empty()) return;
        addReward->Dispatch(Make<AddRewardParameter>(rewards, TellClaimed, true, RewardReason::Tutorial));
    }
};

class SendTutorialPrepareDataCmd : public Command {
    Inject<int> groupId;
    Inject<AddRewardFromItemInfoSignal> addReward;

    void Execute() override {
        if (Lessons().HasReceivePrepareData(groupId)) return;
        Lessons().ReceivePrepareData(groupId);  // first, since granting saves
        const ItemList items = config::GetConfig<TutorialRewardConfig>()->GetPrepareItemInfos(groupId);
        // A group without items still counts as served, since it was marked above.
        if (items.empty()) return;
        addReward->Dispatch(Make<AddRewardParameter>(items, TellClaimed, false, RewardReason::TutorialPrepare));
    }
};

void BindTutorialRewards(Context& context) {
    context.commandBinder->Bind<SendTutorialPrepareDataSignal>().To<SendTutorialPrepareDataCmd>();
    context.commandBinder->Bind<CompleteTutorialSignal>().To<CompleteTutorialCmd>();
    context.commandBinder->Bind<AddCompleteTutorialRewardSignal>().To<AddTutorialRewardCmd>();
}
const app::Feature feature("tutorial rewards", BindTutorialRewards);

}
}
