/*
 * Writes the state of a fighter and of the battle world down as named lines of text, so that two
 * readings taken at different times can be compared entry by entry. ReadFighter collects numbers,
 * modifiers and skills from the components, then the look of the model, while ReadWorld adds what
 * belongs to no single fighter. All of them write into the map the caller hands in, and the prefix
 * in "whose" keeps several fighters apart in it. A battle must be running, and the fighter must
 * still have its components, since they are used without a check.
 */
#include "tests/soak/drills/traces.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/scene/physics.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/hits/death_systems.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_block.h"
#include "tests/runner/battle.h"

namespace soak {

using namespace battle;
using runner::Battle;

Ref<battle::Character> CharacterOf(const Ref<Entity>& fighter) {
    return fighter->GetComponent<SkillComponent>()->character;
}

// Rounds to three decimals and prints at most five significant digits, so that tiny float errors
// don't count as a change. Adding 0.0f turns a negative zero into a plain one: -0.0002 rounds to
// -0 and is written "0", the same as a true zero. Large values are coarser: 1234.567 becomes
// "1234.6".
static std::string Numbers(std::initializer_list<float> values) {
    std::string text;
    for (float value : values) text += fmt::format("{:.5g} ", std::round(value * 1000) / 1000 + 0.0f);
    return text;
}

static void ReadStats(const Ref<Entity>& fighter, const std::string& whose, Reading& reading) {
    auto& health = *fighter->GetComponent<HealthComponent>();
    auto& attack = *fighter->GetComponent<AttackComponent>();
    auto& movement = *fighter->GetComponent<MovementComponent>();
    reading[whose + " defences"] =
        Numbers({health.MaxHealth(), health.CurDef(), health.UncappedMagicResist(), health.CurDamageReduction(),
                 health.CurMagicDamageBarrier(), health.DodgeChance(), float(health.IsBeatable())});
    auto& stats = *fighter->GetComponent<CacheTemplateArgsComponent>()->args->abilities;
    reading[whose + " weight"] = Numbers({float(stats.KnockbackWeight), float(stats.KnockdownWeight)});
    reading[whose + " attack"] =
        Numbers({attack.CurAttackDamage(), attack.CurSkillDamage(), attack.CurHpPerHit(), attack.UncappedCritChance(),
                 attack.CurCritDamageMul(), attack.UncappedSkillCritChance(), attack.CurSkillCritDamageMul()});
    // Gravity reads 0 only when it isn't applied and the position is clamped to the ground. The
    // access level is reduced to whether the user may steer, so two levels on the same side of
    // UserAccess read alike.
    reading[whose + " speed, gravity and controls"] = Numbers(
        {movement.RunSpeed(), float(movement.isApplyGravity || !movement.clampPositionToGround), float(movement.enable),
         float(movement.movable), float(movement.minimumAccessLevel <= AccessLevel::UserAccess)});
    if (fighter == Battle::Current()->hero) {  // minds turn the others before each move
        const auto facing = fighter->GetComponent<CharacterMediatorComponent>()->GetDirection();
        reading[whose + " heading"] = movement.direction == facing ? "forward" : "backward";
    }
    reading[whose + " state"] = Battle::StateOf(fighter);
    // Only the number of modifiers is kept, so one that has taken the place of another doesn't
    // show here.
    reading[whose + " modifiers"] = Numbers({float(CharacterOf(fighter)->GetListModifiers().size())});
    reading[whose + " skills"] = fmt::format("{}", fmt::join(CharacterOf(fighter)->OngoingSkills(), " "));
}

static void ReadBody(const Ref<Entity>& fighter, const std::string& whose, Reading& reading) {
    auto& model = ModelOf(fighter);
    auto& box = *model->Get<BoxCollider>();
    reading[whose + " collider"] = Numbers(
        {float(box.Enabled()), float(model->layer), box.Center().x, box.Center().y, box.Size().x, box.Size().y});
    reading[whose + " tilt and size"] = Numbers({model->Up().y, model->LocalScale().y});
    // This entry and the one for the legs are written only when the model has such a part, so a
    // part that comes or goes shows as a key that one reading lacks.
    if (auto death = model->Get<CharacterDeathConfigData>())
        reading[whose + " death"] = Numbers({death->deathDuration});
    reading[whose + " animation speed"] = Numbers({CharacterOf(fighter)->GetAnimationSpeed()});
    auto clips = ClipsOf(fighter);
    if (auto run = clips ? clips->Find("Run") : nullptr) reading[whose + " legs"] = Numbers({run->speed});
    // The entry is made even when no surface is enabled, and then stays empty. Material names are
    // included, so a swapped material shows as well as a hidden surface.
    std::string& looks = reading[whose + " visible surfaces"];
    for (auto& surface : model->AllBelow<Surface>()) {
        auto& material = surface->SharedMaterial();
        if (surface->Enabled()) looks += surface->gameObject->name + ":" + (material ? material->name : "") + " ";
    }
}

void ReadFighter(const Ref<Entity>& fighter, const std::string& whose, Reading& reading) {
    ReadStats(fighter, whose, reading);
    ReadBody(fighter, whose, reading);
}

void ReadWorld(const EntityWorld& world, Reading& reading) {
    reading["the time scale"] = Numbers({Time::scale});
    reading["the shots"] = Numbers({float(world.groupManager->GetEntities(BattleUtils::PROJECTILE).Count())});
    // Sorted, so the order of the pool doesn't matter, and a multiset, so two effects of the same
    // name are listed twice.
    std::multiset<std::string> lent;
    auto pool = DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL);
    for (auto& item : pool->ShowAllGameObjectItems())
        if (item->IsActive()) lent.insert(item->gameObject->name);
    reading["the effects out of their pool"] = fmt::format("{}", fmt::join(lent, " "));
}

}
