/*
 * Reports a new player's progress through the combat lesson, the lessons in the hub and the
 * opening cinematic. Nothing is remembered between calls: the caller says which step was reached,
 * and repeated or skipped steps are reported just as they come. Steps are encoded as text with a
 * leading number in most lessons, so that they sort in the order of play.
 */
#include "game/analytics/tutorial_events.h"
#include "engine/core/text.h"

namespace services {

using config::CharacterName;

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

// The stages of a lesson share one metric name and are told apart by the action text alone.
static void SendAction(MetricName name, CharacterName hero, const char* action) {
    Metric::Send(name, [&] { return CustomEventData(hero).AddAction(action); });
}

void SendTutorialHubLevelEnhanceItemStart(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelEnhanceItem, hero, "0_start");
}

void SendTutorialHubLevelEnhanceItemUpgrade(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelEnhanceItem, hero, "1_upgrade");
}

void SendTutorialHubLevelEnhanceItemReward(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelEnhanceItem, hero, "2_reward");
}

void SendTutorialHubLevelUpgradeSkillStart(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelUpgradeSkill, hero, "0_start");
}

void SendTutorialHubLevelUpgradeSkillUpgrade(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelUpgradeSkill, hero, "1_upgrade");
}

void SendTutorialHubLevelUpgradeSkillReward(CharacterName hero) {
    SendAction(MetricName::TutorialHubLevelUpgradeSkill, hero, "2_reward");
}

// Two levels: the first names the place or lesson, the second the step in it. The main scene and
// the equipping lesson both have a 0_start, so the first level is needed to tell them apart.
static void SendHubLevel(CharacterName hero, const char* level1Node, const std::string& level2Node) {
    Metric::Send(MetricName::TutorialHubLevel,
                 [&] { return CustomEventData(hero).AddHubLevel1Node(level1Node).AddHubLevel2Node(level2Node); });
}

void SendTutorialHubLevelMainSceneStart(CharacterName hero) { SendHubLevel(hero, "mainScene", "0_start"); }

void SendTutorialHubLevelEquipItemTut(CharacterName hero, EquipItemTutStep step) {
    // Number and name are joined, so equip, which is 2, becomes 2_equip.
    SendHubLevel(hero, Metric::EQUIP_ITEM_TUT, fmt::format("{}_{}", int(step), ToText(step)));
}

void SendTutorialCinematicIntroStart(CharacterName hero) {
    SendAction(MetricName::TutorialCinematicIntro, hero, "start");
}
void SendTutorialCinematicIntroEnd(CharacterName hero) { SendAction(MetricName::TutorialCinematicIntro, hero, "end"); }

}
