/*
 * Draws the login calendar and the quest chain of the anniversary. Both popups read the hero's
 * records through the rules at each redraw and change nothing in them: a tap sends a claim signal,
 * a command does the work, and the signal that follows comes back through a mediator to
 * UpdateData. The quest popup hands one record to its progress bar and to its row of tiles, so the
 * two agree. The functions at the end tie the show signals to popups and the popups to their
 * mediators.
 */
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/dungeon/popups/win_popup.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/reward_views.h"
#include "game/live/seasons/anniversary.h"
#include "game/live/seasons/login_day.h"
#include "game/ui_services/show_popup.h"

namespace live {
namespace {

using namespace ui_services;
using items::RewardReceiveView;
using Rules = FirstAnniversaryEventUtilities;

// ---- The calendar

class FirstAnniversaryLoginDayLogic : public SeasonLoginDayLogic {
public:
    FirstAnniversaryLoginDayLogic()
        : SeasonLoginDayLogic(Rules::GetLoginData(), player_data::RewardReason::FirstAnniversaryLogin) {}
    // Sends the day alone, and the command finds the row for it. The tile calls this when CanClaim
    // is true, which the base class doesn't grant for any day.
    void Claim() override { app::SignalManager::Get<ClaimFirstAnniversaryLoginRewardSignal>()->Dispatch(reward.day); }
};

class FirstAnniversaryLoginPopup : public LoginCalendarPopup {
    RECORD(FirstAnniversaryLoginPopup, LoginCalendarPopup)

protected:
    Date EndTime() override { return Rules::GetLoginEndTime(); }
    std::string TimeTexts() override { return "FIRST_ANNIVERSARY_LOGIN_TIME_REMAIN"; }
    Ref<ILoginDayLogic> MakeRule() override { return Make<FirstAnniversaryLoginDayLogic>(); }
    std::string TitleKey() override { return "FIRST_ANNIVERSARY_LOGIN_TITLE"; }
    std::vector<LoginRewardInfo> Rows(int& rewardLv) override {
        // Asks with the same `activatedLv` as the claim command, and not with the hero's level of
        // today, so that what is shown is what is paid.
        return Rules::Config()->GetLoginRewards(Rules::GetLoginData()->activatedLv, rewardLv);
    }
};

// ---- The chain of quests: how far it is, and the quests around the current one

std::string TimeToNextChain() {
    return LocalizationText::GetString("RESET_IN") + " " + app::TimeUtils::WaitForNextDay();
}

class FirstAnniversaryQuestMilestoneView : public Component {
    RECORD(FirstAnniversaryQuestMilestoneView, Component)
    FIELD(Ref<Label>, lb_count);
    FIELD(Ref<dungeon::DungeonRewardView>, reward);

    void Show(const MilestoneInfo& milestone) {
        gameObject->SetActive(true);
        lb_count->text = ToText(milestone.questCount);
        reward->Show(milestone.GetReward());
    }
};

class FirstAnniversaryQuestProgressContainer : public Component {
    RECORD(FirstAnniversaryQuestProgressContainer, Component)
    FIELD(Ref<Label>, lb_count);
    FIELD(Ref<ProgressBar>, progress);
    FIELD(std::vector<Ref<FirstAnniversaryQuestMilestoneView>>, mileStones);  // each stands at its quest's place

    void UpdateData(FirstAnniversaryQuestData& quests) {
        const int all = Rules::MaxQuestCount();
        // The quests before the current one are done: at quest 7 of 18 the count is 6 and the bar
        // stands at a third. After the last claim the current quest stays 18, and id - 1 would
        // stop at 17, so that case takes the full number.
        const int count = Rules::HasFinishedAllQuest(quests) ? all : quests.GetQuestProgress()->id - 1;
        lb_count->text = ToText(count);
        progress->SetValue(float(count) / float(std::max(all, 1)));
    }

private:
    void OnCreate() override {
        // Placed once, at creation, as the places depend on the tables and not on the player's
        // progress.
        const auto milestones = Rules::Config()->GetMilestoneInfos();
        const float length = progress->Get<Sprite>()->width;
        for (std::size_t i = 0; i < mileStones.size(); ++i) {
            auto& view = mileStones[i];
            view->gameObject->SetActive(i < milestones.size());
            if (i >= milestones.size()) continue;
            // The place is measured from the middle of the bar. For a bar 900 long and 18 quests,
            // the milestone at quest 6 has a share of 1/3 and lands at 900 * (1/3 - 1/2) = -150.
            // An empty quest table divides by 1 instead of 0.
            const float share = float(milestones[i].questCount) / float(std::max(Rules::MaxQuestCount(), 1));
            view->gameObject->SetLocalPosition({length * (share - 0.5f), 0, 0});
            view->Show(milestones[i]);
        }
    }
};

class FirstAnniversaryQuestRewardContainer : public Component {
    RECORD(FirstAnniversaryQuestRewardContainer, Component)
    FIELD(std::vector<Ref<RewardReceiveView>>, rewardReceiveViews);  // two before the current quest, and two behind it
    // Runs parallel to the tiles: label i belongs to tile i, so there must be at least as many
    // labels as tiles.
    FIELD(std::vector<Ref<Label>>, labels);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<GameObject>, btn_desc);
    FIELD(Ref<GameObject>, btn_claim);
    FIELD(Ref<Label>, lb_nextDay);
    FIELD(Ref<GameObject>, sp_arrow);
    FIELD(float, delta) = 160;  // from tile to tile

    void UpdateData(FirstAnniversaryQuestData& quests) {
        auto current = quests.GetQuestProgress();
        auto* quest = quests.GetQuestInfo(current->id);
        const bool finished = Rules::HasFinishedAllQuest(quests);
        const bool reached = Rules::CanClaim(quests, *current);
        // Kept as a copy for a later tap. The command compares its id with the current quest, in
        // case the chain has moved on since this redraw.
        questInfo = quest ? *quest : QuestInfo();
        ShowTiles(quests, *current);
        lb_desc->text = quest ? Format(Rules::GetQuestDesc(*quest), Utils::NumberQuantityFormat(current->progress),
                                       Utils::NumberQuantityFormat(quest->require))
                              : "";
        // At most one of the three shows: the description until the amount is reached, the claim
        // button until it is paid, and the countdown once the whole chain is finished.
        btn_desc->SetActive(quest && !reached && !finished);
        btn_claim->SetActive(reached && !current->hasClaimed && !finished);
        lb_nextDay->gameObject->SetActive(finished);
        sp_arrow->SetActive(quest && !finished);
    }

private:
    void OnCreate() override {
        OnClick(btn_claim).Add(this, &FirstAnniversaryQuestRewardContainer::Claim);
        for (auto& tile : rewardReceiveViews) tile->EnableBg2();
    }
    void OnFrame() override {
        // The countdown changes while the popup is open, so its text is made anew in each frame,
        // but not while the label is hidden.
        if (lb_nextDay->gameObject->ActiveSelf()) lb_nextDay->text = TimeToNextChain();
    }
    void Claim() { app::SignalManager::Get<ClaimFirstAnniversaryQuestRewardSignal>()->Dispatch(questInfo); }

    void ShowTiles(const FirstAnniversaryQuestData& quests, const FirstAnniversaryQuestProgress& current) {
        // With five tiles this is 2, so quest 7 in the middle has 5 and 6 before it and 8 and 9
        // behind it. At quest 1 the first two tiles ask for ids -1 and 0, find nothing and are
        // hidden.
        const int around = int(rewardReceiveViews.size()) / 2;
        for (int i = 0; i < std::ssize(rewardReceiveViews); ++i) {
            auto& tile = rewardReceiveViews[std::size_t(i)];
            auto* quest = quests.GetQuestInfo(current.id + i - around);
            tile->gameObject->SetActive(quest);
            if (!quest) continue;
            const Vector3 place = tile->gameObject->LocalPosition();
            // With five tiles and a delta of 160 the places run from -320 to 320, the current
            // quest at 0. Height and depth stay as they were.
            tile->gameObject->SetLocalPosition({delta * float(i - around), place.y, place.z});
            tile->Show(quest->GetReward());
            // Once the current quest is claimed and is the last, no later quest is on show, so
            // ticking all tiles is right.
            tile->EnableWgTick(quest->id < current.id || current.hasClaimed);
            labels[std::size_t(i)]->text = "[B4B4B4FF]" + ToText(quest->id);
            // Comes after Show, which has just filled in the real reward. The other way round, the
            // reward of a quest ahead would be given away.
            if (quest->id > current.id) HideReward(*tile);
        }
    }
    static void HideReward(RewardReceiveView& tile) {
        items::Utils::UpdateIcon(tile.sp_icon, "icon_random", items::AtlasName::ATLAS_ELEMENT);
        tile.lb_name->text = "";
    }

    QuestInfo questInfo;
};

class FirstAnniversaryQuestPopup : public TimedPopup {
    RECORD(FirstAnniversaryQuestPopup, TimedPopup)
    FIELD(Ref<FirstAnniversaryQuestProgressContainer>, progressContainer);
    FIELD(Ref<FirstAnniversaryQuestRewardContainer>, rewardContainer);
    FIELD(Ref<Label>, lb_nextDay);

    void Show() {
        SetActive(true);
        UpdateTime();
        UpdateData();
    }
    void UpdateData() {
        auto quests = Rules::GetQuestData();
        progressContainer->UpdateData(*quests);
        rewardContainer->UpdateData(*quests);
        // This countdown gives way to the one inside the reward container, which appears when the
        // chain is finished, so one of the two is on show.
        lb_nextDay->gameObject->SetActive(!Rules::HasFinishedAllQuest(*quests));
    }

protected:
    Date EndTime() override { return Rules::GetQuestEndTime(); }
    std::string TimeTexts() override { return "FIRST_ANNIVERSARY_LOGIN_TIME_REMAIN"; }
    void OnFrame() override {
        // The override replaces the base's own work for each frame, so it has to be called here by
        // name.
        TimedPopup::OnFrame();
        lb_nextDay->text = TimeToNextChain();
    }
};

// ---- How they are shown

class FirstAnniversaryLoginPopupMediator : public MediatorOf<FirstAnniversaryLoginPopup> {
    RECORD(FirstAnniversaryLoginPopupMediator, Mediator)
    void OnRegister() override {
        // Redraws the calendar once the claim is in the record, so that the day turns to claimed.
        Listen<OnClaimFirstAnniversaryLoginRewardSuccessSignal>(&FirstAnniversaryLoginPopup::UpdateData);
    }
};

class FirstAnniversaryQuestPopupMediator : public MediatorOf<FirstAnniversaryQuestPopup> {
    RECORD(FirstAnniversaryQuestPopupMediator, Mediator)
    void OnRegister() override {
        // One signal covers three changes: progress on the current quest, a reward that was paid,
        // and a new chain.
        Listen<UpdateFirstAnniversaryQuestPopupSignal>(&FirstAnniversaryQuestPopup::UpdateData);
    }
};

using ShowFirstAnniversaryLoginPopupCmd =
    ShowPopupCmd<FirstAnniversaryLoginPopup, "GUIPrefabs/Event/FirstAnniversaryLoginPopup", PopupCamera::UI_2>;
using ShowFirstAnniversaryQuestPopupCmd =
    ShowPopupCmd<FirstAnniversaryQuestPopup, "GUIPrefabs/Event/FirstAnniversaryQuestPopup", PopupCamera::UI_2>;

// The calendar's day tile is not listed here, as login_day.cpp registers it next to its own code.
const Registered<FirstAnniversaryLoginPopup, FirstAnniversaryQuestPopup, FirstAnniversaryQuestProgressContainer,
                 FirstAnniversaryQuestRewardContainer, FirstAnniversaryQuestMilestoneView>
    views;

void BindAnniversaryPopups(Context& context) {
    context.commandBinder->Bind<ShowFirstAnniversaryLoginPopupSignal>().To<ShowFirstAnniversaryLoginPopupCmd>();
    context.commandBinder->Bind<ShowFirstAnniversaryQuestPopupSignal>().To<ShowFirstAnniversaryQuestPopupCmd>();
    context.mediationBinder->Bind<FirstAnniversaryLoginPopup>().To<FirstAnniversaryLoginPopupMediator>();
    context.mediationBinder->Bind<FirstAnniversaryQuestPopup>().To<FirstAnniversaryQuestPopupMediator>();
}
const app::Feature feature("anniversary popups", BindAnniversaryPopups);

}
}
