// The daily challenge's screen: a tab for each difficulty, what the hero has reached there, and what its rounds pay.
#include "engine/ui/key_focus.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/remaining_time.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/doors/event_window.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/resource_bar.h"
#include "game/doors/tower_signals.h"
#include "game/dungeon/popups/win_popup.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_lookups.h"
#include "game/items/display/place_texts.h"
#include "game/items/display/reward_views.h"
#include "game/live/event_utilities.h"
#include "game/live/war/event_war.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/season_screen.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/preference_store.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/show_each.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/tab_view.h"

namespace live {
namespace {

using namespace ui_services;
using app::SignalManager;
using app::TimeUtils;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::PreferenceStore;

std::string Short(int number) { return Utils::NumberQuantityFormat(number); }

class DailyChallengeTabView : public AbsTabView<ScenarioDifficulty> {
    RECORD(DailyChallengeTabView, TabView)
    std::string GetTabName(ScenarioDifficulty difficulty) override {
        return items::Utils::GetDifficultyName(difficulty);
    }
};

// ---- What the hero has reached

class DailyChallengePersonalInfoView : public online::PersonalInfoView {
    RECORD(DailyChallengePersonalInfoView, online::PersonalInfoView)
    FIELD(Ref<Label>, lb_difficulty);
    FIELD(Ref<Label>, lb_battleCount);
    FIELD(Ref<Label>, lb_roundDefeated);
    FIELD(Ref<Label>, lb_highestRound);
    FIELD(Ref<Label>, lb_enemiesKilled);
    FIELD(Ref<Label>, lb_playedTime);
    FIELD(Ref<Sprite>, sp_division);
    FIELD(Ref<Label>, lb_divisionPoint);

    void Show(ScenarioDifficulty difficulty) {
        ShowHero(*CurrentHero());
        lb_difficulty->text = items::Utils::GetDifficultyName(difficulty);
        constexpr int unranked = -1;  // the challenge has no ranks
        online::RaidUtils::GetRaidRankIcon(unranked, sp_division);
        online::RaidUtils::GetRaidRankName(unranked, lb_divisionPoint);
        const auto& progress = CurrentHero()->GetDailyChallengeData()->GetProgress(difficulty);
        // Highest round, kills and time are read from this one record, while the battle and round
        // counts come from the progress itself, so the two groups need not add up.
        const auto& best = progress.highestRecord;
        lb_battleCount->text = ToText(progress.battleCount);
        lb_roundDefeated->text = ToText(progress.roundPassed);
        lb_highestRound->text = ToText(best.round);
        lb_enemiesKilled->text = ToText(best.enemiesDefeated);
        lb_playedTime->text = TimeUtils::InWords(TimeUtils::TimeToHoursFormat(best.battleTime));
    }
};

// ---- The event's time, and the day's entries

class DailyChallengeEventInfoView : public View {
    RECORD(DailyChallengeEventInfoView, View)
    FIELD(Ref<Label>, lbToken);
    FIELD(Ref<Label>, lbTimeRemain);
    FIELD(Ref<Label>, lbTimeResetEntry);
    FIELD(Ref<Label>, lbEntryPerDay);

    // Sets what stays fixed while the view is open, the entry limit and the event's end, and
    // leaves the rest to Refresh. The end time has to be stored first, because Refresh counts down
    // from it.
    void Show() {
        lbEntryPerDay->text =
            LocalizationText::Format("DAILY_CHALLENGE_EVENT_ENTRY", DailyChallengeUtils::GetMaxEntryPerDay());
        endTime = EventWarUtils::GetEventEndTime();
        Refresh();
    }

protected:
    void OnFrame() override { Refresh(); }

private:
    void Refresh() {
        lbToken->text = Short(CurrentHero()->EventWarToken());  // the event's shop may have been open above
        lbTimeRemain->text = app::RemainingTime(endTime);
        const int left = TimeUtils::TimeToNextDayInSecond();
        // Splits the seconds until the next day into hours, minutes and seconds: 3725 gives 3725 /
        // 3600 = 1, 62 % 60 = 2 and 3725 % 60 = 5. At zero or below the label is emptied, so no
        // negative time is formatted.
        lbTimeResetEntry->text = left <= 0 ? ""
                                           : LocalizationText::Format("DAILY_CHALLENGE_EVENT_ENTRY_RESET_TIME",
                                                                      left / 3600, left / 60 % 60, left % 60);
    }
    Date endTime;
};

// ---- What the rounds pay

class DailyChallengeRewardView : public Component {
    RECORD(DailyChallengeRewardView, Component)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<GameObject>, otherContainer);
    FIELD(Ref<Label>, lbRound);

    // Looks at the first and last reward of the pool, so the list's order matters: the first fills
    // the main cell, and the last fills the second one when its type differs. Rewards between them
    // are not shown.
    void Show(const DailyChallengeRewardConfig::Pool& pool) {
        const auto rewards = DailyChallengeUtils::GetRewardConfig()->GetRewards(pool.rewardRates);
        gameObject->SetActive(!rewards.empty());
        // Has to come before the calls to front() and back(), which are undefined on an empty
        // vector. The object was just switched off, so an empty pool leaves no row behind.
        if (rewards.empty()) return;
        rewardView->Show(ValidateReward(*rewards.front()));
        const bool isOfTwoKinds = rewards.front()->ItemType() != rewards.back()->ItemType();
        otherContainer->SetActive(isOfTwoKinds);
        if (isOfTwoKinds) otherView->Show(ValidateReward(*rewards.back()));
        rewardView->Get<items::ItemCell>()->lb_quantity->text = GetQuantityText(rewards);
        lbRound->text = ToText(pool.roundOrder);
    }
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override {
        rewardView =
            Utils::InstantiatePrefab<dungeon::DungeonRewardView>("GUIPrefabs/Challenge/RoundRewardCell", container);
        otherView = Utils::InstantiatePrefab<dungeon::DungeonRewardView>("GUIPrefabs/Dungeon/DungeonRewardView",
                                                                         otherContainer);
    }

private:
    using Reward = DailyChallengeRewardConfig::Reward;

    // A material is shown by its stack.
    static Ref<ItemInfo> ValidateReward(const Reward& reward) {
        auto item = items::Utils::ParseItemInfo2(reward.ItemType(), reward.value, reward.quantity);
        // Other types keep the parsed item as it is. For a material the count moves into value and
        // quantity stays at 1, so a reward of 50 becomes one item with value 50.
        if (item->type != player_data::ItemType::CraftingMaterial) return item;
        auto stack = Make<ItemInfo>(items::MaterialOf(*item));
        stack->value = reward.quantity;
        stack->quantity = 1;
        return stack;
    }

    // Takes the first reward as the least and the last as the most. With 5 and 20 both ends are
    // joined by a dash; with 5 and 5, or a single reward, whose front and back are the same, the
    // first number stands alone.
    static std::string GetQuantityText(const std::vector<Ref<Reward>>& rewards) {
        const int least = rewards.front()->RewardItem->GetTrueQuantity();
        const int most = rewards.back()->RewardItem->GetTrueQuantity();
        return least < most ? fmt::format("{} - {}", Short(least), Short(most)) : Short(least);
    }

    Ref<dungeon::DungeonRewardView> rewardView, otherView;
};

class DailyChallengeRewardContainer : public Component {
    RECORD(DailyChallengeRewardContainer, Component)
    FIELD(Ref<Table>, table);
    FIELD(int, maxSize) = 10;

    void Show(ScenarioDifficulty difficulty) {
        const auto pools = DailyChallengeUtils::GetRewardConfig()->GetPools(difficulty);
        ShowEach(rewardViews, pools);
        // Comes after the views are filled, because their Show switches objects on or off and so
        // changes what the table must lay out.
        table->Reposition();
    }

protected:
    // Makes the full stock of maxSize rows in advance, each hidden until a pool is shown in it, so
    // that changing tabs can reuse them.
    void OnCreate() override {
        for (int count = 0; count < maxSize; ++count) {
            auto view = Utils::InstantiatePrefab<DailyChallengeRewardView>(
                "GUIPrefabs/Challenge/DailyChallengeRewardView", table->gameObject);
            view->Hide();
            rewardViews.push_back(view);
        }
    }

private:
    std::vector<Ref<DailyChallengeRewardView>> rewardViews;
};

// ---- The screen

class DailyChallengePopup : public BasePopup {
    RECORD(DailyChallengePopup, BasePopup)
    FIELD(Ref<DailyChallengePersonalInfoView>, personalInfoView);
    FIELD(Ref<DailyChallengeEventInfoView>, eventInfoView);
    FIELD(Ref<DailyChallengeRewardContainer>, rewardContainer);
    FIELD(std::vector<Ref<DailyChallengeTabView>>, tabViews);  // by difficulty
    FIELD(Ref<GameObject>, resources_container);
    FIELD(Ref<GameObject>, btnStart);
    FIELD(Ref<GameObject>, btnDisable);
    FIELD(Ref<GameObject>, btnOpenEvent);
    FIELD(Ref<GameObject>, objEntries);
    FIELD(Ref<GameObject>, objCrystalRequire);
    FIELD(Ref<Label>, lb_start);
    FIELD(Ref<Label>, lb_entries);
    FIELD(Ref<Label>, lb_crystalRequire);

    void Show() {
        SetActive(true);
        for (auto& tab : tabViews) tab->OnChangeTab(curDifficulty);
        eventInfoView->Show();
        ShowEntry();
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        lobby::InstantiateUserResourcesView({resources_container,
                                             lobby::UserResourcesLeftCornerType::Back,
                                             {this, &DailyChallengePopup::BackPopup},
                                             LocalizationText::GetString("DAILY_CHALLENGE_POPUP_TITLE")});
        const auto highest = DailyChallengeUtils::GetHighestDifficulty();
        const int lastEntered = PreferenceStore::GetInt(PreferenceStore::DAILY_CHALLENGE_DIFFICULTY);
        // The stored number may not fit the tabs now offered, so it is held between 0 and the
        // highest: with 2 as the highest, a saved 3 becomes 2 and a negative one becomes 0.
        curDifficulty = ScenarioDifficulty(std::clamp(lastEntered, 0, int(highest)));
        for (std::size_t i = 0; i < tabViews.size(); ++i) {
            // A tab's position in the list is its difficulty, so tabViews must follow the enum's
            // order from 0 without gaps. Tabs above the highest are hidden but still set up, as
            // Show calls them too.
            const auto difficulty = ScenarioDifficulty(i);
            const bool isOffered = difficulty <= highest;
            tabViews[i]->gameObject->SetActive(isOffered);
            tabViews[i]->Init(difficulty, {this, &DailyChallengePopup::OnChangeTab});
        }
        OnClick(btnStart).Add(this, &DailyChallengePopup::StartOffline);
        OnClick(btnOpenEvent).Add([] { SignalManager::Get<ShowEventWarPopupSignal>()->Dispatch({}); });
    }
    void onEnable() override {
        BasePopup::onEnable();
        app::Service::Get<ui_services::SoundManager>()->playMusic(ui_services::MusicScene::CHALLENGE_MAP);
    }
    // Midnight brings new entries.
    void OnFrame() override {
        // Compares the count with the one last drawn, so the entry labels and buttons are rebuilt
        // just when it changes, whether by a new day or by an entry made.
        if (EntriesMade() != entriesShown) ShowEntry();
    }

private:
    // The choice of a tab ends up here. Difficulty and dungeon are set together because
    // StartOffline sends the dungeon held at that moment; if it lagged behind, the button's text
    // would name one difficulty and start another.
    void OnChangeTab(ScenarioDifficulty difficulty) {
        curDifficulty = difficulty;
        dungeon = DailyChallengeUtils::GetConfig()->GetDungeonByDifficulty(difficulty);
        personalInfoView->Show(difficulty);
        rewardContainer->Show(difficulty);
        lb_start->text = LocalizationText::Format("DAILY_CHALLENGE_ENTER", items::Utils::GetDifficultyName(difficulty));
    }

    static int EntriesMade() { return CurrentHero()->GetDailyChallengeData()->entryCount; }

    // Remembers the count it draws, which is what keeps OnFrame from calling it again on the next
    // frame.
    void ShowEntry() {
        entriesShown = EntriesMade();
        const bool isOver = DailyChallengeUtils::IsMaxEntryToday(*CurrentHero());
        btnStart->SetActive(!isOver);
        btnDisable->SetActive(isOver);
        const int free = DailyChallengeUtils::GetFreeEntriesPerDay();
        // Paid entries push the count past the free ones, so the difference is cut off at 0: with
        // 2 free and 3 made, the label reads 0/2 and not -1/2.
        const int left = std::max(free - entriesShown, 0);
        int cost = 0;
        // Fills cost as well as answering: 0 while a free entry is left, otherwise the price of
        // the next one. The answer then decides which of the two displays is seen, the free
        // entries or the crystals.
        const bool isFree = DailyChallengeUtils::GetCurrentEntryCost(*CurrentHero(), cost);
        lb_entries->text = fmt::format("{}/{}", left, free);
        lb_crystalRequire->text = ToText(cost);
        objEntries->SetActive(isFree);
        objCrystalRequire->SetActive(!isFree);
        NextStep::Mark(btnStart, isFree);  // no Enter too many pays for it
    }

    // Neither checks the limit nor takes payment itself; the dungeon goes out with the signal, and
    // both are left to its handler.
    void StartOffline() { SignalManager::Get<CheckEnterDailyChallengeOfflineSignal>()->Dispatch(dungeon); }

    Ref<DailyChallengeConfig::Dungeon> dungeon;
    ScenarioDifficulty curDifficulty = ScenarioDifficulty::NORMAL;
    int entriesShown = 0;
};

class ShowDailyChallengePopupCmd : public BaseShowPopupCmd {
    void Execute() override {
        // The popup's creation is handed over as a callback, so it happens when ShowInMainScene
        // calls back and not necessarily before this line returns.
        lobby::ShowInMainScene({this, &ShowDailyChallengePopupCmd::Show});
        player_data::SaveSoon();
    }
    void Show() {
        PreferenceStore::SetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_DAILY_NOTIFY, false);
        GetInstance<DailyChallengePopup>("GUIPrefabs/Challenge/DailyChallengePopup", PopupCamera::UI_2)->Show();
    }
};

const Registered<DailyChallengeTabView, DailyChallengePersonalInfoView, DailyChallengeEventInfoView,
                 DailyChallengeRewardView, DailyChallengeRewardContainer, DailyChallengePopup>
    registered;
const app::Feature feature("daily challenge", [](Context& context) {
    context.commandBinder->Bind<ShowDailyChallengePopupSignal>().To<ShowDailyChallengePopupCmd>();
});
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<DailyChallengePopup>();
    popups.SetAutoBack<DailyChallengePopup>(Screens::By<lobby::ShowChallengeMapPopupSignal>());
});

}
}
