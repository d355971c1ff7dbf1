#include "game/lobby/challenge/round_systems.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/dungeon/drops/item_drops.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/lobby/challenge/challenge_rewards.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace live {
using battle::DungeonService;
using battle::DungeonWinSignal;
using battle::OnDungeonStageClearSignal;
using battle::OnEnterDungeonStageSignal;
namespace Utils = ui_services::Utils;

static const Registered<ChallengeEffectWaitNextRoundView> registered;

// ---- The countdown

void ChallengeEffectWaitNextRoundView::Show() {
    gameObject->SetActive(true);
    playTween->Play();
}

ChallengeEffectWaitNextRoundSystem::ChallengeEffectWaitNextRoundSystem() {
    auto root = Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_1));
    view = Utils::InstantiatePrefab<ChallengeEffectWaitNextRoundView>(
        "GUIPrefabs/Challenge/ChallengeEffectWaitNextRoundView", root);
    view->Hide();
    auto signals = DungeonService::Signals();
    signals->Get<OnDungeonStageClearSignal>()->Add(this, &ChallengeEffectWaitNextRoundSystem::OnStageClear);
    signals->Get<OnEnterDungeonStageSignal>()->Add(this, [this] { Hide(); });
    signals->Get<DungeonWinSignal>()->Add(this, [this] { Hide(); });
}

void ChallengeEffectWaitNextRoundSystem::OnStageClear(int stageOrder) {
    auto* round = DailyChallengeUtils::GetRoundByStageOrder(stageOrder);
    if (!enabled || (round && round->IsLevelUpRound())) return;
    duration = DailyChallengeUtils::SecondsAfter(stageOrder);
    view->Show();
    ShowTimeLeft();
}

void ChallengeEffectWaitNextRoundSystem::Hide() {
    if (enabled) view->Hide();
}

void ChallengeEffectWaitNextRoundSystem::Process(float deltaTime) {
    if (duration <= 0) return;
    duration -= deltaTime;
    ShowTimeLeft();
}

void ChallengeEffectWaitNextRoundSystem::ShowTimeLeft() {
    constexpr float leastShown = 0.1f;
    view->SetText(duration < leastShown
                      ? ""
                      : app::LocalizationText::Format("CHALLENGE_WAIT_NEXT_ROUND_TIMER", SecondsLeftText(duration)));
}

// ---- Buffs

ChallengeLevelUpSystem::ChallengeLevelUpSystem() {
    battle::RunSignal<OnDungeonStageClearSignal>()->Add(this, [](int order) { OnStageClear(order); });
}

void ChallengeLevelUpSystem::OnStageClear(int stageOrder) {
    auto* round = DailyChallengeUtils::GetRoundByStageOrder(stageOrder);
    if (round && round->IsLevelUpRound()) DailyChallengeLevelUp(*round).Execute();
}

std::vector<int> DailyChallengeLevelUp::GetBuffIds() const {
    const int most = DailyChallengeUtils::GetConfig()->GetConfigConstants().maxBuffOptions;
    std::vector<int> left = round.buffIds;
    if (most >= std::ssize(left)) return left;
    std::vector<int> offered;
    for (int count = 0; count < most; ++count) {
        auto drawn = left.begin() + battle::BattleUtils::RandomRangeInteger(0, int(left.size()));
        offered.push_back(*drawn);
        left.erase(drawn);
    }
    return offered;
}

void DailyChallengeLevelUp::Execute() const {
    auto apply = [](int buffId) { app::SignalManager::Get<SelectChallengeBuffSignal>()->Dispatch({buffId}); };
    app::SignalManager::Get<ShowChallengeSelectBuffPopupSignal>()->Dispatch({round, GetBuffIds(), apply});
}

// ---- Rewards

ChallengeRewardSystem::ChallengeRewardSystem(config::ScenarioDifficulty difficulty) : curDifficulty(difficulty) {
    battle::RunSignal<OnDungeonStageClearSignal>()->Add(this, &ChallengeRewardSystem::OnClearStage);
}

void ChallengeRewardSystem::OnClearStage(int stageOrder) {
    auto* pool = DailyChallengeUtils::GetRewardPool(curDifficulty, stageOrder);
    if (!pool) return;
    for (auto& item : DailyChallengeRewardGenerator(DailyChallengeUtils::GetRewardConfig(), *pool).Generate())
        if (item && item->type != player_data::ItemType::Invalid) ReceiveReward(item);
}

void ChallengeRewardSystem::ReceiveReward(const Ref<player_data::ItemInfo>& item) {
    dungeon::RunData()->AddReward(item);
    dungeon::DungeonEquipmentObtainedNotifyCache::OfRun()->AddToQueue(item);
}

}
