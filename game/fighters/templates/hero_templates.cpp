/*
 * Builds the heroes of a battle: the player's own, both sides of an arena duel, the ghost of a
 * fallen hero and the heroes of a raid. MainCharacterTemplate::OnBuild does the common work; each
 * override of it runs the base version first and then changes what that has set, so the order
 * inside an override matters. Subclasses steer the common part through virtual getters for the
 * mind's table, its starting state and the hero's record. That record comes from the running mode
 * unless a template answers with the one in its own arguments.
 */
#include "game/fighters/templates/hero_templates.h"
#include "engine/core/guard.h"
#include "game/battle/ai/ai_buffs.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/ai/ai_tools.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/terms/character_ai_name.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/config/stat_builders.h"
#include "game/fighters/templates/hero_assembly.h"
#include "game/player_data/skill_data_utils.h"

namespace battle {

// The new root takes over the template's name and rotation. What comes back is the model, not the
// root above it.
Ref<GameObject> MainCharacterTemplate::CreateModelFromTemplate(const Ref<GameObject>& modelTemplate) {
    auto root = GameObject::New(modelTemplate->name);
    auto model = Copy(modelTemplate, root);
    root->SetRotation(modelTemplate->Rotation());
    return model;
}

std::string MainCharacterTemplate::GetGroup() const { return BattleUtils::ALLIANCE_GROUP; }

std::string MainCharacterTemplate::GetTag(const Ref<EntityWorld>&) const { return BattleUtils::MAIN_CHARACTER_TAG; }

Ref<HeroStateMachine> MainCharacterTemplate::GetHeroStateMachine(const Ref<Entity>& entity, FighterParts fighter) {
    return AssembleHero(entity, std::move(fighter), HeroLoadout(args, *RunningMode()));
}

// The first hero of a battle decides: the manager keeps the first value for each button.
static void InitCooldown(const HeroLoadout& loadout, const AttackComponent& attack) {
    auto manager = DungeonService::GetEntry<SkillCooldownManager>(DungeonBlackBoardName::SKILL_COOLDOWN_MANAGER);
    auto heroes = config::GetConfig<config::HeroConfig>();
    // Buttons count from 1: the slot rises before it is used, so three active skills get 1, 2 and
    // 3 in the order of the loadout.
    int slot = 0;
    for (int skillNumber : loadout.activeSkills) {
        items::SkillConfigId id(loadout.record->groupId, loadout.record->subId, skillNumber);
        // The rune's level picks the base seconds from the skill's stat row; the loadout then
        // reduces them with the help of the hero's attack component, which must exist by now.
        int runeLevel = loadout.levels->GetRuneLevel(skillNumber, items::SkillRuneType::Arcane);
        double seconds = heroes->GetCharacterActiveSkillStat(id)->GetValue(items::SkillRuneType::Arcane, runeLevel);
        manager->SetupCooldown(++slot, loadout.ReducedCooldown(id, seconds, attack));
    }
}

// GetAITab, EnableAI and GetMainCharacterData are virtual, so this one body gives each kind of
// hero his own mind. The preset of equipped skills comes from the running mode in any case, even
// when the record is the template's own.
void MainCharacterTemplate::OnBuild(const Ref<Entity>& entity) {
    std::string table = GetAITab();
    std::vector<Ref<ActionConfig>> actions = AITools::GetActionConfigs(table);
    // The ancients' actions join those of the hero's table before the mind is made, as it is
    // handed the finished list.
    std::ranges::copy(AncientItemAction(), std::back_inserter(actions));
    auto advance = AIEditorTools::Get()->GetAdvanceConfig(table);
    auto equipped =
        items::SkillDataUtils::GetListActiveSkillEquipped(*GetMainCharacterData(), RunningMode()->GetPreset());
    auto mind = entity->MakeComponent<NewMonsterAIComponent>(entity, actions, advance, table, equipped);
    entity->MakeComponent<AIBuffComponent>();

    // ShowAsOtherPlayer turns the flash on again and ArenaEnemyTemplate takes back the ally mark,
    // so both must run after this method.
    entity->GetComponent<CachingComponent>()->DisableFlashHit();
    entity->GetComponent<HUDMediatorComponent>()->SetIsAlly(true);
    // The mind is made even for a hero who starts under the player's control; it is only switched
    // off.
    mind->SetEnable(EnableAI());
    InitCooldown(HeroLoadout(args, *RunningMode()), *entity->GetComponent<AttackComponent>());
}

// The records are shared by all who ask for their table, so each ancient marks copies with its button.
std::vector<Ref<ActionConfig>> MainCharacterTemplate::AncientItemAction() const {
    std::vector<Ref<ActionConfig>> all;
    ActionType button = ActionType::CAST_SKILL_ANCIENT_1;
    for (auto& ancient : EquippedAncients(*GetMainCharacterData())) {
        std::vector<Ref<ActionConfig>> actions = AITools::GetActionConfigs(ancient.aiName);
        // An ancient without a table of its own borrows the default one. If that is empty too, it
        // adds no action but still uses up its button.
        if (actions.empty()) actions = AITools::GetActionConfigs("ANCIENT_ITEM_DEFAULT");
        for (auto& shared : actions) {
            // The list and this variable refer to the same clone, so the two changes below reach
            // the list and leave the shared record alone.
            auto action = all.emplace_back(shared->Clone());
            action->actionType = button;
            action->actionTypeExit = ReleaseOf(button);
        }
        // The first ancient has button 1 and whatever follows it has button 2.
        button = ActionType::CAST_SKILL_ANCIENT_2;
    }
    return all;
}

std::string MainCharacterTemplate::GetAITab() const {
    return fmt::format(CharacterAIName::MAIN_CHARACTER_FORMAT, args->heroData->groupId);
}

// Needs arguments of type MainCharacterTemplateArgs, as OwnRecord does; the plain base arguments
// have neither field.
bool MainCharacterTemplate::EnableAI() const { return Cast<MainCharacterTemplateArgs>(args)->playsByHimself; }

MainCharacterTemplate::Record MainCharacterTemplate::GetMainCharacterData() const {
    return RunningMode()->MainCharacterData();
}

MainCharacterTemplate::Record MainCharacterTemplate::OwnRecord() const {
    return Cast<MainCharacterTemplateArgs>(args)->MainCharacterData;
}

void MainCharacterTemplate::LightOwnGround(const Ref<Entity>& entity) const {
    Copy(Assets::Load<GameObject>("Effects/OwnGround"), ModelOf(entity));
}

void MainCharacterTemplate::ShowAsOtherPlayer(const Ref<Entity>& entity) const {
    Guard(LogLevel::Exception, "rim light", [&] { EdgeAsOtherPlayer(entity); });
    entity->GetComponent<CachingComponent>()->EnableFlashHit();
    entity->GetComponent<HUDMediatorComponent>()->DisplayName(args->name);
}

// ---- The arena

std::string ArenaFighterTemplate::GetAITab() const {
    return fmt::format(CharacterAIName::MAIN_CHARACTER_ARENA_FORMAT, "CHAMPION", args->heroData->groupId);
}

std::string ArenaEnemyTemplate::GetGroup() const { return BattleUtils::ENEMY_GROUP; }

// The base build marks the hero as an ally without hit flashes, so both are reversed after it. The
// mode fits him out last, when the rest is in place; its flag is true for the enemy and false for
// the player's side.
void ArenaEnemyTemplate::OnBuild(const Ref<Entity>& entity) {
    ArenaFighterTemplate::OnBuild(entity);
    ShowAsOtherPlayer(entity);
    StandBehindHero(entity);
    entity->GetComponent<HUDMediatorComponent>()->SetIsAlly(false);
    RunningMode()->FitOutDuellist(entity, true);
}

void ArenaMainTemplate::OnBuild(const Ref<Entity>& entity) {
    ArenaFighterTemplate::OnBuild(entity);
    LightOwnGround(entity);
    RunningMode()->FitOutDuellist(entity, false);
}

// ---- Helpers of the player

std::string PlayerCorpseTemplate::GetAITab() const {
    return fmt::format(CharacterAIName::MAIN_CHARACTER_CORPSE_FORMAT, args->heroData->groupId);
}

void PlayerCorpseTemplate::OnBuild(const Ref<Entity>& entity) {
    MainCharacterTemplate::OnBuild(entity);
    // Without the ghost material the hero simply keeps his usual look, and the build goes on.
    if (auto ghost = Assets::Load<Material>("Materials/InGame/character_corpse"))
        SetMaterial(entity, ghost, {.reApplyTexture = false, .updateWeapon = true});
    entity->GetComponent<CharacterMediatorComponent>()->SetLayerMask(Layer::Corpse);

    auto attack = entity->GetComponent<AttackComponent>();
    // The original damage is scaled first and the current damage is then set from it, so the two
    // agree: 200 with a multiple of 0.5 gives 100 for both.
    attack->originalAttackDamage *=
        float(config::GetConfig<config::CorpseConfig>()->GetCorpseInfo()->corpseStatMultiple);
    attack->SetCurAttackDamage(attack->originalAttackDamage);
    entity->GetComponent<HealthComponent>()->SetBeatable(false);
    entity->GetComponent<CachingComponent>()->DisableImmuneFlash();
    entity->GetComponent<HUDMediatorComponent>()->DisplayName(args->name);
}

void RaidMainTemplate::OnBuild(const Ref<Entity>& entity) {
    MainCharacterTemplate::OnBuild(entity);
    LightOwnGround(entity);
}

// Another player's hero stays an ally, as the base build has set him, but gets the look of a
// helper and his own name.
void RaidCompanionTemplate::OnBuild(const Ref<Entity>& entity) {
    MainCharacterTemplate::OnBuild(entity);
    ShowAsOtherPlayer(entity);
    StandBehindHero(entity);
    DyeAsHelper(entity);
    entity->GetComponent<HealthComponent>()->SetKeepEntityAfterDie(true);
}

}
