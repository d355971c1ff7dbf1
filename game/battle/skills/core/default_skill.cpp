/*
 * Runs a skill whose behaviour comes from its configuration: it launches projectiles, turns their
 * contacts into damage, and carries out the reactions that the configuration ties to them. A
 * projectile's first contact with a target fixes the damage and effects in a record kept on the
 * projectile. Each contact step then builds a fresh hit from that record and gives it to the
 * target's health, so the first contact has to be handled before the step. Triggers pass through
 * the trigger controller and return in OnTriggerEvents, which may cast another skill, add frames
 * to this one or shift its elapsed time.
 */
#include "game/battle/skills/core/default_skill.h"
#include "engine/core/guard.h"
#include "engine/core/lists.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/skills/factory/frame_conversion.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/battle/skills/modifiers/protections.h"
#include "game/battle/skills/modifiers/stats_adjustment.h"
#include "game/battle/skills/projectiles/projectile_factory.h"
#include "game/battle/world/entity_world.h"

namespace battle {

using authored::TriggerType;
using Kind = authored::ModifierType;

namespace {

constexpr float targetSearchDistance = 999;
// How long CastOtherSkill holds the simulated skill button before releasing it.
constexpr float triggeredCastHoldSeconds = 0.09f;
// Used in ArmFirstHit both to pick out the skill-casting triggers and to leave them out, so that
// the two passes together cover each trigger once.
const SkillTriggerController::Types castingSkills = std::vector{Kind::CastSkill};

// The hits that one projectile's first contacts have fixed. They stand in its extras, and so go when it goes.
class FirstContacts : public RegionObject {
public:
    // Creates the record on first use, so callers need not check whether the projectile has one.
    static Ref<FirstContacts> Of(Projectile& projectile) {
        if (auto known = projectile.FindExtras(key)) return Cast<FirstContacts>(known);
        auto contacts = Make<FirstContacts>();
        projectile.PutExtras(key, contacts);
        return contacts;
    }
    // An earlier hit on the same target is dropped first, which keeps one record for each target.
    void Store(const Ref<Character>& target, const Ref<DamageInfo>& hit) {
        std::erase_if(contacts, [&](const Contact& contact) { return contact.target == target; });
        contacts.push_back({target, hit});
    }
    // Raises when the target was never stored, since a step of contact without a first contact has
    // no damage to start from.
    Ref<DamageInfo> HitOn(const Ref<Character>& target) const {
        for (const Contact& contact : contacts)
            if (contact.target == target) return contact.hit;
        Raise(ErrorKind::MissingKey, "The projectile has had no first contact with this target");
    }

private:
    static constexpr std::string_view key = "FirstContacts";
    struct Contact {
        Ref<Character> target;
        Ref<DamageInfo> hit;
    };
    std::vector<Contact> contacts;
};

// Chains callbacks in the order they were added. The earlier one is captured by value before the
// field is overwritten; otherwise the new callback would end up calling itself.
void AddOnDamageDealt(DamageInfo& hit, Callback<float> next) {
    if (!hit.onDamageDealt) hit.onDamageDealt = std::move(next);
    else
        hit.onDamageDealt = [first = hit.onDamageDealt, next](float dealt) {
            first(dealt);
            next(dealt);
        };
}

// Moves the effects rather than copying them, so later steps of the same projectile find none left
// and effects meant for the first hit are not applied twice. Modifiers marked as removed are left
// behind.
void HandOverOnHitEffects(DamageInfo& from, DamageInfo& to) {
    for (const DamageInfo::Brought& modifier : from.modifiers)
        if (!modifier.isRemoved) to.modifiers.push_back(modifier);
    from.ClearModifiersInfo();
    from.onDamageDealt = nullptr;
}

}

// The controller calls back through a captured this, so its batches arrive in this skill's
// OnTriggerEvents.
DefaultSkill::DefaultSkill(const Dependencies& dependencies)
    : Skill(dependencies.buffFactory, dependencies.environment, dependencies.monsterSpawner, dependencies.Durations()),
      skillData(dependencies.skillData),
      skillConfig(skillData.skillConfig),
      projectileFactory(dependencies.projectileFactory),
      entityWorld(dependencies.entityWorld),
      modifierStatsAdjustment(dependencies.modifierStatsAdjustment),
      onHitTargetListener(dependencies.onHitTargetListener),
      damageSource(skillData.isActiveSkill ? DamageSource::Skill : DamageSource::BasicAttack),
      triggerController(skillData, [this](const SkillTriggerController::Batch& batch) { OnTriggerEvents(batch); }) {}

// Frames added in mid-cast, as CastProjectile and CastSpawnMonster do, also pass here, so their
// own triggers are known to the controller.
void DefaultSkill::AddEventFrame(const Ref<EventFrame>& eventFrame) {
    Skill::AddEventFrame(eventFrame);
    triggerController.OnAddEventFrame(eventFrame);
}

void DefaultSkill::OnCast(const Ref<Character>& caster) {
    // Set before the base class starts the cast, because launching, aiming and damage all read it.
    character = caster;
    Skill::OnCast(caster);
}

// Start and end of the window in seconds, made from authored frame numbers divided by the authored
// frame rate.
std::array<float, 2> DefaultSkill::InputIgnoreWindow() const {
    return {float(skillConfig->RunIgnoreInputWindowStartFrame()) / authoredFramesPerSecond,
            float(skillConfig->RunIgnoreInputWindowEndFrame()) / authoredFramesPerSecond};
}

// The frame must carry its suicide part, which supplies how long the death lasts.
void DefaultSkill::Suicide(const Ref<EventFrame>& eventFrame) {
    auto health = EntityOf(character)->GetComponent<HealthComponent>();
    health->ChangeToDeath(DeathReason::InstantKill);
    health->deathDuration = eventFrame->suicide->deathDuration;
}

Ref<Entity> DefaultSkill::EntityOf(const Ref<Character>& fighter) const {
    return entityWorld->GetEntity(fighter->Id());
}

// An empty name means that the skill has no cast animation.
void DefaultSkill::PlayCastAnimation(const Ref<Character>& caster) const {
    if (!skillConfig->animationName.empty()) caster->PlayAnimation(skillConfig->animationName);
}

void DefaultSkill::PlaySound(const std::string& path) const {
    environment->PlaySfx(EventFrame::OfSfx(0, {path, skillConfig->TimeScale()}));
}

// ---- Launching

Projectiles DefaultSkill::LaunchProjectiles(const Ref<EventFrame>& ef) {
    // Taken at the first launch alone. Later launches of the same skill keep this position and
    // facing even if the caster has moved or turned since.
    if (!firstFacing) {
        firstPosition = character->Position();
        firstFacing = SkillUtils::FacingOf(character);
    }
    return OnLaunchProjectiles(ef);
}

// Expects LaunchProjectiles to have run, since the position and facing of the first launch are
// passed to the factory.
Ref<Projectile> DefaultSkill::NewProjectile(const Ref<EventFrame>& ef, const Ref<Entity>& entity, Vector2 velocity) {
    return projectileFactory->CreateProjectile(character, this, ef, entity, velocity, ef->damage->timeToLive,
                                               firstPosition,
                                               CharacterFacingDirectionAtTheTimeOfFirstProjectileCreation());
}

// The projectile keeps the trajectory it was made with when the type is Default or when no
// trajectory can be built.
void DefaultSkill::SetProjectileCustomTrajectory(const Ref<Projectile>& projectile,
                                                 const ProjectileTrajectoryParams& trajectoryParams,
                                                 Direction direction) {
    if (trajectoryParams.IsDefaultTrajectory()) return;
    if (auto trajectory = SkillUtils::GetTrajectory(this, trajectoryParams, direction))
        projectile->SetTrajectory(trajectory);
}

// ---- First contact

bool DefaultSkill::MayHit(const Projectile& projectile, const Character& target) const {
    // Sides are judged by group, so the caster counts as an ally of itself.
    return target.Group() == character->Group() ? projectile.CanHitAlly() : projectile.CanHitEnemy();
}

// Prepares hits but deals no damage; that is left to OnProjectileHitTargets. The camera effects
// play once for the whole contact, however many targets it touches, and the listener gets the full
// list, including targets that MayHit turns down.
void DefaultSkill::OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    Ref<EventFrame> ef = SkillUtils::GetEventFrameOfProjectile(projectile);
    for (const Ref<Character>& target : hitTargets)
        if (MayHit(*projectile, *target)) MakeFirstContact(ef, projectile, target);
    PlayHitCameraFx(*ef);
    if (onHitTargetListener) Guard(LogLevel::Error, [&] { onHitTargetListener->OnHitTarget(character, hitTargets); });
}

void DefaultSkill::MakeFirstContact(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile,
                                    const Ref<Character>& target) {
    Ref<DamageInfo> hit = ConstructDamageInfo(ef, target->Id(), projectile);
    // With first-hit-only effects the record itself is armed here. Without that flag Deliver adds
    // the effects anew to each hit.
    if (ef->damage->shouldTriggerOnHitTarget && ef->damage->shouldTriggerOnHitTargetWithFirstHitOnly)
        ArmFirstHit(ef, projectile, hit);
    // Added after ArmFirstHit, so a skill set off by the damage is cast before the target's own
    // reaction to it.
    AddOnDamageDealt(*hit, {target, &Character::OnTakingDamage});
    // Chance is rolled once per first contact. Later hits of the projectile on this target copy
    // the result.
    if (ef->meleeDamage)
        hit->isIgnoreDef = BattleUtils::RandomHit(
            modifierStatsAdjustment->AdjustIgnoreDefChance(ef->meleeDamage->meleeDefIgnoreChance));
    FirstContacts::Of(*projectile)->Store(target, hit);
    // Marks the target as owed an impact sound, which Deliver plays.
    AddOnce(impactSfxDue, target->Id());
}

// A skill that the hit sets off is cast once damage has been dealt. All other reactions come at the touch.
void DefaultSkill::ArmFirstHit(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile,
                               const Ref<DamageInfo>& hit) {
    auto castSkills = [this, ef, projectile] {
        triggerController.OnTrigger(TriggerType::OnHitTarget, ef, projectile, castingSkills);
    };
    // A windbox does not wait for damage to be dealt; its skills are cast at the touch.
    if (ef->damage->isWindbox) castSkills();
    else AddOnDamageDealt(*hit, {this, castSkills});
    AddOnHitEffects(ef, hit);
    // The last argument leaves out the skill-casting triggers, which were dealt with above.
    triggerController.OnTrigger(TriggerType::OnHitTarget, ef, projectile, {}, castingSkills);
}

// Adds the projectile's position and velocity at this moment to the plain damage record.
Ref<DamageInfo> DefaultSkill::NewDamageInfo(const Ref<EventFrame>& ef, int hitTargetId,
                                            const Ref<Projectile>& projectile) const {
    auto hit = NewDamageInfo(ef, hitTargetId);
    hit->collidedProjectilePosition = projectile->Position();
    hit->collidedProjectileVelocity = projectile->Velocity();
    return hit;
}

// The boss bonus raises the attack share but not the flat skill power. With attack 100, scale 1.5,
// skill power 30, multiplier 0.5 and a boss bonus of 0.2, a boss takes (1.2 * 1.5 * 100 + 30) *
// 0.5 = 105 and another target (150 + 30) * 0.5 = 90, before anything the target does to reduce
// it.
Ref<DamageInfo> DefaultSkill::NewDamageInfo(const Ref<EventFrame>& ef, int hitTargetId) const {
    auto caster = EntityOf(character);
    auto target = entityWorld->GetEntity(hitTargetId);
    auto attack = caster->GetComponent<AttackComponent>();
    float bossFactor = target->Tag() == BattleUtils::BOSS_TAG ? 1 + attack->CurDamageAgainstBoss() : 1;
    float damage = (bossFactor * skillData.scalePower * attack->CurAttackDamage() + skillData.skillPower) *
                   ef->damage->damageMultiplier;

    auto hit = Make<DamageInfo>(GetDamageSource(), skillData.damageType, caster, target, damage);
    const auto& victim = target->GetComponent<SkillComponent>()->character;
    hit->targetImmuneTypes = ShowImmuneTypes(victim);
    hit->isCcImmune = IsCharacterCcImmune(victim);
    hit->isWindbox = ef->damage->isWindbox;
    return hit;
}

// ---- Each step of contact

void DefaultSkill::OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) {
    Ref<EventFrame> ef = SkillUtils::GetEventFrameOfProjectile(projectile);
    // Drops the whole step for all targets, not just for one of them.
    if (ShouldIgnoreThisHit(ef, projectile, hitTargets)) return;
    for (const Ref<Character>& target : hitTargets) {
        if (!MayHit(*projectile, *target)) continue;
        // Both sides are told of the hit even when the target is immune to damage; immunity holds
        // back only the delivery.
        target->OnBeHit(character, ef->damage->isWindbox);
        character->OnHitTarget(target, GetDamageSource());
        if (!IsCharacterDamageImmune(target)) Deliver(ef, projectile, target);
    }
}

// Builds a new hit for each step, because the amount, the projectile's motion and the target's
// immunities may have changed since the first contact. The damage source, the type and the defence
// roll are carried over.
void DefaultSkill::Deliver(const Ref<EventFrame>& ef, const Ref<Projectile>& projectile, const Ref<Character>& target) {
    Ref<DamageInfo> first = FirstContacts::Of(*projectile)->HitOn(target);
    // Starts from the damage of the first contact each time, not from the last adjusted amount, so
    // reductions from earlier steps do not pile up through the record.
    float amount = AdjustDamageEachTarget(first->damage, projectile, target);
    auto hit = Make<DamageInfo>(first->damageSource, first->damageType, first->caster, first->target, amount);
    hit->playBeHitVfx = first->playBeHitVfx;
    hit->IsHealer = first->IsHealer;
    hit->collidedProjectilePosition = projectile->Position();
    hit->collidedProjectileVelocity = projectile->Velocity();
    hit->collidedProjectileSize = first->collidedProjectileSize;
    // Read again here, since an immunity may have begun or ended after the first contact.
    hit->targetImmuneTypes = ShowImmuneTypes(target);
    hit->isCcImmune = IsCharacterCcImmune(target);
    hit->isWindbox = first->isWindbox;
    hit->isIgnoreDef = first->isIgnoreDef;
    // Has to come before HandOverOnHitEffects, which clears the callback in the record.
    hit->onDamageDealt = first->onDamageDealt;
    if (ef->damage->shouldTriggerOnHitTarget) {
        bool firstHitOnly = ef->damage->shouldTriggerOnHitTargetWithFirstHitOnly;
        if (firstHitOnly) HandOverOnHitEffects(*first, *hit);
        else AddOnHitEffects(ef, hit);
        // A target still marked gets the sound. With first-hit-only effects the mark is then
        // erased and later steps are silent; otherwise it stays and each delivered hit sounds.
        if (std::ranges::count(impactSfxDue, target->Id())) Guard(LogLevel::Error, [this] { PlayImpactSounds(); });
        if (firstHitOnly) std::erase(impactSfxDue, target->Id());
    }
    // Comes last, when the hit has its effects and callback in place.
    EntityOf(target)->GetComponent<HealthComponent>()->ReceiveDamage(hit);
}

// Lists what the target's Immune modifiers cover: one with magical and pure set yields Magical and
// Pure. Two modifiers covering the same kind yield it twice.
std::vector<ImmuneType> DefaultSkill::ShowImmuneTypes(const Ref<Character>& target) {
    std::vector<ImmuneType> types;
    for (const Ref<Modifier>& modifier : target->GetListModifiers()) {
        if (modifier->Type() != ModifierType::Immune) continue;
        auto immune = Cast<ImmuneModifier>(modifier);
        if (!immune) break;
        if (immune->info.magical) types.push_back(ImmuneType::Magical);
        if (immune->info.physical) types.push_back(ImmuneType::Physical);
        if (immune->info.pure) types.push_back(ImmuneType::Pure);
    }
    return types;
}

// Tests for the CcImmune type, apart from the damage immunities listed by ShowImmuneTypes.
bool DefaultSkill::IsCharacterCcImmune(const Ref<Character>& target) {
    return target->HasModifier(ModifierType::CcImmune);
}

bool DefaultSkill::IsCharacterDamageImmune(const Ref<Character>& target) {
    return SkillUtils::IsCharacterDamageImmune(target);
}

// ---- What a hit brings

void DefaultSkill::AddOnHitEffects(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) {
    // The skill's own modifiers go in first and the frame's hitbox modifiers second, so
    // PostModifierInfoAddition sees the complete set.
    AddModifierInfo(hit);
    AddModifierInfo(ef->damage->hitboxModifiers.modifierConfigs, *hit);
    PostModifierInfoAddition(ef, hit);
}

void DefaultSkill::AddModifierInfo(const Ref<DamageInfo>& damageInfo) {
    AddModifierInfo(skillConfig->modifierConfigs, *damageInfo);
}

void DefaultSkill::AddModifierInfo(const std::vector<Ref<ModifierConfig>>& configs, DamageInfo& hit) {
    // The paths and the caster's projectile are given as functions, to be looked up only if a
    // modifier asks for them. They capture this and the source is a local, so both are meant for
    // use during the calls below.
    const OnHitSource source{
        .adjustment = *modifierStatsAdjustment,
        .damageType = skillData.damageType,
        .shackleVfxPath = [this] { return GetShackleVfxPath(); },
        .projectilePath = [this] { return GetProjectilePath(); },
        .casterProjectile =
            [this] {
                // Without any projectile cookie the result is a null reference.
                auto cookies = GetProjectileCookies();
                return cookies.empty() ? Ref<Projectile>() : Cast<Projectile>(cookies.front());
            },
    };
    for (const Ref<ModifierConfig>& config : configs) AddOnHitInfo(*config, source, hit);
}

// Looks through both the skill's and the frame's modifiers for camera effects. It does not depend
// on shouldTriggerOnHitTarget, unlike the sounds.
void DefaultSkill::PlayHitCameraFx(const EventFrame& ef) const {
    for (auto* configs : {&skillConfig->modifierConfigs, &ef.damage->hitboxModifiers.modifierConfigs})
        for (const Ref<ModifierConfig>& config : *configs) {
            Kind kind = config->modifierType;
            if (kind == Kind::CameraFxShake || kind == Kind::CameraFxSlowMotion || kind == Kind::CameraFxZoomToTarget)
                environment->PlayCameraFx(character, EventFrame::OfCameraFx(0, config->cameraFxConfig));
        }
}

// Plays each fixed sound, and one random pick from each random list. An empty list is passed over,
// as it has nothing to pick.
void DefaultSkill::PlayImpactSounds() const {
    for (const Ref<ModifierConfig>& config : skillConfig->modifierConfigs) {
        if (config->modifierType == Kind::SoundFx) PlaySound(config->soundFxConfig->audioClipPath);
        if (config->modifierType != Kind::SoundFxRandomly) continue;
        const auto& paths = config->soundFxRandomlyConfig->audioClipPaths;
        if (!paths.empty()) PlaySound(paths[std::size_t(BattleUtils::RandomRangeInteger(0, int(paths.size())))]);
    }
}

// ---- Reactions to a projectile's hit, obstacle or end

void DefaultSkill::OnProjectileHitObstacles(const Ref<Projectile>& projectile, const Obstacles&) {
    // No filter on the kind is given, so unlike a hit on a target, skill-casting triggers are not
    // put off.
    triggerController.OnTrigger(TriggerType::OnHitObstacle, SkillUtils::GetEventFrameOfProjectile(projectile),
                                projectile);
}

// Lets the end of a projectile set off reactions, with that projectile as their source, so they
// can start from where it ended.
void DefaultSkill::OnProjectileFinishEvent(const Ref<Projectile>& projectile) {
    triggerController.OnTrigger(TriggerType::OnProjectileFinish, SkillUtils::GetEventFrameOfProjectile(projectile),
                                projectile);
}

// Carries out the triggers in the order of the batch. Kinds without a case are ignored, and each
// case reads the config part that belongs to its kind, which therefore has to be present.
void DefaultSkill::OnTriggerEvents(const SkillTriggerController::Batch& triggerDatas) {
    for (const SkillTriggerData& data : triggerDatas) {
        const ModifierConfig& config = *data.modifierConfig;
        switch (config.modifierType) {
            case Kind::CastSkill: CastOtherSkill(config.castSkillConfig->skillOrder); break;
            case Kind::CastProjectile: CastProjectile(*config.castProjectileConfig, data.sourceProjectile); break;
            case Kind::AdjustTimeFrame: AdjustTimeFrame(*config.adjustTimeFrameConfig); break;
            case Kind::CastSpawnMonster: CastSpawnMonster(*config.castSpawnMonsterConfig, data.sourceProjectile); break;
            default: break;
        }
    }
}

// Casts through the character's input, as a press and a later release, instead of starting the
// skill directly.
void DefaultSkill::CastOtherSkill(int skillOrder) {
    auto entity = EntityOf(character);
    auto equipped = entity->GetComponent<SkillComponent>()->equippedSkills;
    auto input = entity->GetComponent<CharacterInputComponent>()->characterInput;
    // Comes before the new cast, because afterwards the channelled skill might be the new one.
    character->InterruptSkill(character->ShowChannelingSkillId());
    input->CastSkill(skillOrder, equipped->GetActive(skillOrder).skillId);
    input->ReleaseCastSkillAfter(triggeredCastHoldSeconds, skillOrder);
}

// Orders count from 1: with two frames of the type, order 2 gives the element at index 1, while 0
// and 3 give null.
Ref<EventFrameConfig> DefaultSkill::AuthoredFrame(EventType type, int order) const {
    auto frames = skillConfig->FindAllEventFrameConfigsOf(type);
    return order >= 1 && order <= std::ssize(frames) ? frames[std::size_t(order - 1)] : nullptr;
}

// Adds a copy of an authored Damage frame to the running skill. An order that matches no frame
// does nothing. The projectile anchor needs a source projectile.
void DefaultSkill::CastProjectile(const CastProjectileConfig& config, const Ref<Projectile>& source) {
    auto pattern = AuthoredFrame(EventType::Damage, config.projectileOrder);
    if (!pattern) return;
    Ref<EventFrame> ef = character->SkillFactory()->CreateDamageFrame(*pattern, 1, 0, 0);
    // Frame times count from the start of the skill: at 1.2 seconds elapsed, a delay of 0.3 puts
    // the launch at 1.5.
    ef->SetFrame(Elapsed() + config.delay);
    // The authored position becomes an offset from the projectile: a projectile at (5, 2) with
    // offset (1, 0) launches at (6, 2). It is fixed now, so neither the projectile's nor the
    // caster's movement during the delay shifts it.
    if (config.anchor == CoordinateOrigin::ProjectilePostion)
        ef->damage->SetWorldPosition(Vector2(source->Position()) + ef->damage->GetSpawnPosition());
    AddEventFrame(ef);
}

void DefaultSkill::CastSpawnMonster(const CastSpawnMonsterConfig& config, const Ref<Projectile>& source) {
    auto pattern = AuthoredFrame(EventType::SpawnMonster, config.spawnerOrder);
    // Nothing is spawned once the main character is dead, even if a projectile fired earlier still
    // sets off the trigger.
    if (!pattern || !IsMainCharacterAlive()) return;
    Ref<EventFrame> ef = character->SkillFactory()->CreateSpawnMonsterFrame(*pattern, Elapsed());
    if (config.anchor == CoordinateOrigin::ProjectilePostion) {
        // Adding the position and switching the origin to the world belong together; with the old
        // origin the projectile's position would be counted on top of another anchor.
        ef->spawnMonster->offsetPosition += source->Position();
        ef->spawnMonster->coordinateOrigin = CoordinateOrigin::WorldPosition;
    }
    AddEventFrame(ef);
}

// With 2 elapsed and a value of 0.5, Set gives 0.5 and Add gives 2.5. Any other mode leaves the
// time alone.
void DefaultSkill::AdjustTimeFrame(const AdjustTimeFrameConfig& config) {
    if (config.mode == ModifyValueMode::Set) AdjustElapsedTo(config.frame);
    if (config.mode == ModifyValueMode::Add) AdjustElapsedTo(Elapsed() + config.frame);
}

// ---- Aiming

Ref<Character> DefaultSkill::FindNearestTarget() const {
    using enum FindingFilter;
    Characters enemies =
        environment->FindNearbyCharacters(character, {}, targetSearchDistance, {ExcludeAllies, ExcludeMe, ExcludeDead});
    // Required before the search below, since std::ranges::min must not be given an empty range.
    if (enemies.empty()) return {};
    Vector3 here = character->Position();
    // When two enemies are equally near, the first in the list wins.
    return std::ranges::min(enemies, {},
                            [&](const Ref<Character>& enemy) { return Distance(enemy->Position(), here); });
}

// Hands back the target as well as the point. With no enemy, target is null and the point is the
// caster's own position. Ignoring the target's height keeps x and takes y from the ground, which
// suits attacks that run along the floor.
Vector3 DefaultSkill::TargetPosition(Ref<Character>& target, bool ignoreTargetY) const {
    target = FindNearestTarget();
    Vector3 point = target ? target->TorsoPosition() : character->Position();
    if (ignoreTargetY) point.y = BattleUtils::ClampPositionToGround(point).y;
    return point;
}

Vector3 DefaultSkill::TargetPosition(bool ignoreTargetY) {
    Ref<Character> target;
    return TargetPosition(target, ignoreTargetY);
}

// With no enemy the direction runs from the pivot to the caster, so a pivot at the caster's own
// position leaves no horizontal direction.
Vector2 DefaultSkill::DirectionTowardNearestTarget(Vector3 pivotPosition, bool ignoreTargetY) {
    return Vector2(TargetPosition(ignoreTargetY) - pivotPosition).Normalized();
}

// Measures from the caster's position. The direction is worked out in two dimensions, so depth
// plays no part in it.
Vector3 DefaultSkill::DirectionTowardTarget(bool ignoreTargetY) {
    return DirectionTowardNearestTarget(character->Position(), ignoreTargetY);
}

}
