/*
 * Reports how far a player has come in the tutorials. Combat steps carry a snapshot of the hero
 * and his purse, while the two hub tutorials send just the hero and an action, through one shared
 * helper. The functions that build the events capture by reference, so they are valid only while
 * the sending call runs.
 */
#include "game/services/analytics/tutorial_events.h"
#include "engine/core/text.h"

namespace services {

using config::CharacterName;

// The step is told twice: step 3 gives its name as "3." with the enumerator's text after it, and
// its value as "0_0_3".
void SendTutorialCombatStep(const CombatTutorialData& ctd, CombatTutorialStep step) {
    Metric::Send(MetricName::TutorialCombat2, [&] {
        return CustomEventData(ctd.characterName)
            .AddHighestNodeId(ctd.highestNodeId.Value())
            .AddCurrentGold(ctd.currentGold)
            .AddCurrentCrystal(ctd.currentCrystal)
            .AddPlayingTime(ctd.playingTime)
            .AddStepName(fmt::format("{}.{}", int(step), ToText(step)))
            .AddStepValue(fmt::format("0_0_{}", int(step)));
    });
}

static void SendAction(MetricName name, CharacterName hero, const char* action) {
    Metric::Send(name, [&] { return CustomEventData(hero).AddAction(action); });
}

// The digit in front of the action gives its place in the tutorial, from 0 to 2.
void SendTutorialHubLevelEnhanceItemStart(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelEnhanceItem, hero, "0_start");
}

void SendTutorialHubLevelEnhanceItemUpgrade(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelEnhanceItem, hero, "1_upgrade");
}

void SendTutorialHubLevelEnhanceItemReward(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelEnhanceItem, hero, "2_reward");
}

// Uses the same three actions as item enhancing; only the metric tells the two tutorials apart.
void SendTutorialHubLevelUpgradeSkillStart(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelUpgradeSkill, hero, "0_start");
}

void SendTutorialHubLevelUpgradeSkillUpgrade(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelUpgradeSkill, hero, "1_upgrade");
}

void SendTutorialHubLevelUpgradeSkillReward(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelUpgradeSkill, hero, "2_reward");
}

}
