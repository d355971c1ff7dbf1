#pragma once
#include "engine/scene/context.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"
#include "game/battle/world/entity_system.h"
#include "game/config/dungeons/challenge_config.h"

namespace player_data {
class ItemInfo;
}

// What happens when a round of the daily challenge is won.
namespace live {
using namespace engine;

class ChallengeEffectWaitNextRoundView : public View {
    RECORD(ChallengeEffectWaitNextRoundView, View)
    FIELD(Ref<PlayTween>, playTween);
    FIELD(Ref<Label>, label);

    void Show();
    void Hide() { gameObject->SetActive(false); }
    void SetText(const std::string& text) { label->text = text; }
};

// Counts down to the next round, unless a buff is to be chosen first.
class ChallengeEffectWaitNextRoundSystem : public battle::EntitySystemWithTime {
public:
    ChallengeEffectWaitNextRoundSystem();
    void SetEnable(bool on) { enabled = on; }  // a countdown that has begun goes on

protected:
    void Process(float deltaTime) override;

private:
    void OnStageClear(int stageOrder);
    void Hide();
    void ShowTimeLeft();

    Ref<ChallengeEffectWaitNextRoundView> view;
    bool enabled = true;
    float duration = 0;
};

// Offers buffs after the rounds that have some.
class ChallengeLevelUpSystem : public battle::EntitySystemWithTime {
public:
    ChallengeLevelUpSystem();

protected:
    void Process(float) override {}

private:
    static void OnStageClear(int stageOrder);
};

// The offer after one round: all of its buffs, or as many drawn ones as the table allows.
class DailyChallengeLevelUp {
public:
    explicit DailyChallengeLevelUp(config::DailyChallengeConfig::Round round) : round(std::move(round)) {}
    void Execute() const;
    std::vector<int> GetBuffIds() const;

private:
    config::DailyChallengeConfig::Round round;
};

// Draws what the round pays, which is the hero's at the end of the run, won or lost.
class ChallengeRewardSystem : public battle::EntitySystemWithTime {
public:
    explicit ChallengeRewardSystem(config::ScenarioDifficulty difficulty);

protected:
    void Process(float) override {}

private:
    void OnClearStage(int stageOrder);
    static void ReceiveReward(const Ref<player_data::ItemInfo>& item);
    config::ScenarioDifficulty curDifficulty;
};

}
