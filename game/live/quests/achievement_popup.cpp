#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/live/quests/quest_screens.h"
#include "game/lobby/arrival.h"
#include "game/lobby/resource_bar.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/soul_change_sources.h"
#include "game/services/analytics/quest_events.h"

namespace live {

using app::LocalizationText;
using app::SignalManager;
using config::JsonAchievementConfig;
using player_data::Methods;
using player_data::SoulChangeSources;
namespace AchievementTools = player_data::AchievementTools;

static player_data::AchievementData& Data() {
    return *player_data::UserDataUtils::GetMainCharacterData()->achievementData;
}

// ---- An achievement

void AchievementRowView::Show(const Ref<JsonAchievementConfig::AchievementItem>& achievement) {
    itemConfig = achievement;
    AbsQuestRowView::Show();
}
void AchievementRowView::ClickClaim() { SignalManager::Get<ClaimAchievementSignal>()->Dispatch(itemConfig); }
bool AchievementRowView::HasClaimed() { return AchievementTools::IsClaimedAchievement(*itemConfig, Data()); }
int AchievementRowView::QuestRequire() { return AchievementTools::GetAchievementRequire(*itemConfig); }
int AchievementRowView::CurProgress() { return AchievementTools::GetAchievementProgress(*itemConfig, Data()); }
std::string AchievementRowView::QuestName() { return LocalizationText::GetString(itemConfig->localizationName); }
std::string AchievementRowView::QuestDesc() { return LocalizationText::GetString(itemConfig->localizationDescription); }

// ---- The screen

void AchievementPopup::OnCreate() {
    BasePopup::OnCreate();
    lobby::InstantiateUserResourcesView({resources_container,
                                         lobby::UserResourcesLeftCornerType::Back,
                                         {this, &AchievementPopup::Hide},
                                         LocalizationText::ACHIEVEMENT});
}

void AchievementPopup::onEnable() {
    BasePopup::onEnable();
    lobby::TellTutorial(tutorial::TutorialKey::SHOW_ACHIEVEMENT_POPUP);
}

void AchievementPopup::Show() {
    SetActive(true);
    UpdateData();
}

void AchievementPopup::UpdateData() {
    auto& goals = config::GetConfig<JsonAchievementConfig>()->GetListAllAchievementItems();
    const auto sorted = AchievementTools::SortAchievement(goals, Data());
    const int count = int(sorted.size());
    table->Show<AchievementRowView>(count, [sorted](AchievementRowView& row, int index) { row.Show(sorted[index]); });
}

// ---- Commands

namespace {

class ShowAchievementPopupCmd : public ui_services::BaseShowPopupCmd {
    void Execute() override {
        GetInstance<AchievementPopup>("GUIPrefabs/Achievement/AchievementPopup", ui_services::PopupCamera::UI_2)
            ->Show();
    }
};

class ClaimAchievementCmd : public Command {
    Inject<JsonAchievementConfig::AchievementItem> achievement;
    Inject<UpdateAchievementPopupSignal> updated;

    void Execute() override {
        auto& item = Data().GetAchievementItemData(achievement->id);
        if (item.isClaimed) return;
        services::SendCoreloopReceivedAchievement({}, {achievement->id}, achievement->name);
        item.isClaimed = true;
        SignalManager::Get<player_data::AddRewardFromItemInfoSignal>()->Dispatch(Make<player_data::AddRewardParameter>(
            player_data::ItemList{achievement->GetReward()}, Callback<>(), true,
            Methods::Value(SoulChangeSources::Achievement), player_data::RewardReason::ClaimAchievement));
        updated->Dispatch();
    }
};

class AchievementPopupMediator : public Mediator {
    RECORD(AchievementPopupMediator, Mediator)
    Inject<AchievementPopup> view;
    Inject<UpdateAchievementPopupSignal> updated;
    void OnRegister() override { updated->Add(view, &AchievementPopup::UpdateData); }
};

void BindAchievements(Context& context) {
    context.injectionBinder->BindSingle<UpdateAchievementPopupSignal>().CrossContext();
    context.commandBinder->Bind<ShowAchievementPopupSignal>().To<ShowAchievementPopupCmd>();
    context.commandBinder->Bind<ClaimAchievementSignal>().To<ClaimAchievementCmd>();
    context.mediationBinder->Bind<AchievementPopup>().To<AchievementPopupMediator>();
}

const Registered<AchievementPopup, AchievementRowView> registered;
const app::Feature feature("achievements", BindAchievements);

}
}
