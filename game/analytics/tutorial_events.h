#pragma once
#include "game/analytics/base_data.h"
#include "game/analytics/metric.h"

// How far a new player has come in his lessons.
namespace services {

// Reported by name and number.
ENUM(CombatTutorialStep, startCombatTut = 1, firstDialog, move, attack, dash, jumpAttack, castSkill, bossAppear,
     showUltimate, castUltimate, finishBattle)

struct CombatTutorialData {
    config::CharacterName characterName;
    NodeId highestNodeId;
    int currentGold;
    int currentCrystal;
    float playingTime;
};

void SendTutorialCombatStep(const CombatTutorialData& ctd, CombatTutorialStep step);

void SendTutorialHubLevelEnhanceItemStart(config::CharacterName hero);
void SendTutorialHubLevelEnhanceItemUpgrade(config::CharacterName hero);
void SendTutorialHubLevelEnhanceItemReward(config::CharacterName hero);
void SendTutorialHubLevelUpgradeSkillStart(config::CharacterName hero);
void SendTutorialHubLevelUpgradeSkillUpgrade(config::CharacterName hero);
void SendTutorialHubLevelUpgradeSkillReward(config::CharacterName hero);

// The lesson on equipping, which begins in the main scene. Each step is one that was reached.
ENUM(EquipItemTutStep, start = 0, selectWeapon, equip, reward, mainScene, worldMap, node, startBattle)
void SendTutorialHubLevelMainSceneStart(config::CharacterName hero);
void SendTutorialHubLevelEquipItemTut(config::CharacterName hero, EquipItemTutStep step);

void SendTutorialCinematicIntroStart(config::CharacterName hero);
void SendTutorialCinematicIntroEnd(config::CharacterName hero);

}
