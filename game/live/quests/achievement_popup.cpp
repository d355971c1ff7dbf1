/*
 * Shows the list of achievements and pays out their rewards. Opening the popup sorts the
 * configured achievements against the hero's data, and the table fills its rows from that sorted
 * list. A press on a row sends the achievement itself with the claim signal; the command marks it,
 * gives the reward and sends the update signal, which the mediator turns into a new sort and
 * redraw. What is claimed is recorded only in the hero's achievement data, which rows and command
 * both reach through Data.
 */
#include "engine/scene/mediator_of.h"
#include "engine/ui/lists.h"
#include "game/analytics/quest_events.h"
#include "game/app/feature.h"
#include "game/doors/arrival.h"
#include "game/doors/resource_bar.h"
#include "game/items/display/item_icons.h"
#include "game/live/quest_row.h"
#include "game/live/quests/quest_signals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace live {

using app::LocalizationText;
using config::JsonAchievementConfig;
namespace AchievementTools = player_data::AchievementTools;

// Looked up on each call, so it follows the current hero. There must be one, with its achievement
// data in place.
static player_data::AchievementData& Data() { return *player_data::CurrentHero()->achievementData; }

// ---- An achievement

class AchievementRowView : public TableQuestRow<JsonAchievementConfig::AchievementItem, ClaimAchievementSignal> {
    RECORD(AchievementRowView, AbsQuestRowView)

private:
    bool HasClaimed() override { return AchievementTools::IsClaimedAchievement(*quest, Data()); }
    // Stays true after the claim, as progress of 10 out of 7 does. The row's Show asks HasClaimed
    // first, and that keeps the button away.
    bool CanClaim() override { return CurProgress() >= QuestRequire(); }
    int QuestRequire() override { return AchievementTools::GetAchievementRequire(*quest); }
    int CurProgress() override { return AchievementTools::GetAchievementProgress(*quest, Data()); }
    std::string QuestName() override { return LocalizationText::GetString(quest->localizationName); }
    std::string QuestDesc() override {
        return LocalizationText::Format(quest->localizationDescription,
                                        items::Utils::NumberQuantityFormat(QuestRequire()));
    }
};

// ---- The screen

class AchievementPopup : public ui_services::BasePopup {
    RECORD(AchievementPopup, ui_services::BasePopup)
    FIELD(Ref<ListView>, table);
    FIELD(Ref<GameObject>, resources_container);

    void Show();
    void UpdateData();
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void onEnable() override;

private:
    void SortGoals();
    void OnHidePopup(Ref<BasePopup> popup, bool showAnotherPopup);
    // In the order shown. The table's rows read it by index whenever they are filled, so it must
    // live as long as the table does.
    std::vector<Ref<JsonAchievementConfig::AchievementItem>> goals;
};

void AchievementPopup::OnCreate() {
    BasePopup::OnCreate();
    lobby::InstantiateUserResourcesView({resources_container,
                                         lobby::UserResourcesLeftCornerType::Back,
                                         {this, &AchievementPopup::Hide},
                                         LocalizationText::ACHIEVEMENT});
    // The manager tells of other popups too, so OnHidePopup has to pick out the cases that matter
    // here.
    app::Service::Get<ui_services::PopupManager>()->onHidePopup.Add(this, &AchievementPopup::OnHidePopup);
}

void AchievementPopup::onEnable() {
    BasePopup::onEnable();
    TellTutorial(tutorial::TutorialKey::SHOW_ACHIEVEMENT_POPUP);
}

void AchievementPopup::Show() {
    SetActive(true);
    UpdateData();
}

// Sorts first, because the table takes its number of rows from goals and fills them from it.
void AchievementPopup::UpdateData() {
    SortGoals();
    table->Show<AchievementRowView>(
        int(goals.size()), [this](AchievementRowView& row, int index) { row.Show(goals[std::size_t(index)]); });
}

void AchievementPopup::SortGoals() {
    goals = AchievementTools::SortAchievement(config::GetConfig<JsonAchievementConfig>()->GetListAllAchievementItems(),
                                              Data());
}

// In the shop above it some may have been reached.
void AchievementPopup::OnHidePopup(Ref<BasePopup> popup, bool showAnotherPopup) {
    if (!lobby::IsUncovered(Ref(this), popup, showAnotherPopup)) return;
    SortGoals();
    // Refresh is given no count, unlike Show in UpdateData, so this relies on the sort returning
    // as many goals as before.
    table->Refresh();
}

// ---- Commands

namespace {

using ShowAchievementPopupCmd = ui_services::ShowPopupCmd<AchievementPopup, "GUIPrefabs/Achievement/AchievementPopup",
                                                          ui_services::PopupCamera::UI_2>;

// Doesn't look at the progress: whoever sends the signal must know that the goal is reached. The
// row does, as it shows its button only then.
class ClaimAchievementCmd : public Command {
    Inject<JsonAchievementConfig::AchievementItem> achievement;
    Inject<UpdateAchievementPopupSignal> updated;

    void Execute() override {
        // A reference into the hero's data, not a copy, or the mark set below would be lost.
        auto& item = Data().GetAchievementItemData(achievement->id);
        // A second signal for the same achievement, say from a quick double press, ends here
        // without another reward or event.
        if (item.isClaimed) return;
        services::SendCoreloopReceivedAchievement({}, {achievement->id}, achievement->name);
        item.isClaimed = true;
        player_data::GiveRewards({achievement->GetReward()}, player_data::RewardReason::ClaimAchievement);
        // Comes last because the popup answers by sorting and drawing again, and must find the
        // achievement already marked.
        updated->Dispatch();
    }
};

class AchievementPopupMediator : public MediatorOf<AchievementPopup> {
    RECORD(AchievementPopupMediator, Mediator)
    void OnRegister() override { Listen<UpdateAchievementPopupSignal>(&AchievementPopup::UpdateData); }
};

void BindAchievements(Context& context) {
    context.commandBinder->Bind<ShowAchievementPopupSignal>().To<ShowAchievementPopupCmd>();
    context.commandBinder->Bind<ClaimAchievementSignal>().To<ClaimAchievementCmd>();
    context.mediationBinder->Bind<AchievementPopup>().To<AchievementPopupMediator>();
}

const Registered<AchievementPopup, AchievementRowView> registered;
const app::Feature feature("achievements", BindAchievements);

}
}
