/*
 * Runs one cast of a skill on its own clock in seconds. Frames that fall due leave the pending
 * list and start actions in lanes, launch projectiles, give buffs or play effects; Update then
 * advances the lanes and projectiles in a fixed order. OnCast has to come first, since the frames
 * act on the caster it stores. Interrupt stops the actions and all later steps, while Finish marks
 * the end, takes back bound buffs and empties the lists. The flags isInterrupted and hasEnded
 * carry this state between them.
 */
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/actions/body.h"
#include "game/battle/skills/actions/moves.h"
#include "game/battle/skills/actions/spawner.h"
#include "game/battle/skills/actions/teleport.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/event_trigger.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/modifiers/modifier.h"

// Any hook may end the skill or add to its lists, so the lists are walked by index and each entry is held while it is
// called.
namespace battle {

Skill::Skill(Ref<BuffFactory> buffFactory, Ref<Environment> environment, Ref<MonsterSpawner> monsterSpawner,
             Config config)
    : environment(std::move(environment)),
      buffFactory(std::move(buffFactory)),
      monsterSpawner(std::move(monsterSpawner)),
      duration(config.duration),
      channelingDuration(config.channelingDuration) {}

// The lane decides when in a step the action is updated and which interrupts reach it. The action
// is entered before it is returned, so LetGo will find it whatever the caller does next.
template <class Kind, class... Arguments>
Ref<Kind> Skill::Start(Lane lane, Arguments&&... arguments) {
    auto action = Make<Kind>(std::forward<Arguments>(arguments)...);
    lanes[lane].push_back(action);
    return action;
}

// The size is read again on each turn, so a trigger added by another one still hears the same
// event, and the walk stops when Finish takes the list away.
void Skill::EachTrigger(FunctionRef<void(EventTrigger&)> tell) {
    for (std::size_t i = 0; i < eventTriggers.size(); ++i) tell(*Ref(eventTriggers[i]));
}

// ---- Life

void Skill::AddEventTrigger(const Ref<EventTrigger>& et) { eventTriggers.push_back(et); }

void Skill::AddEventFrame(const Ref<EventFrame>& eventFrame) {
    if (!eventFrame) Raise(ErrorKind::NullArgument, "Event frame is null");
    // Held by its own Ref, as the argument may refer into a list that grows while the triggers are
    // told.
    Ref<EventFrame> added = eventFrame;
    pendingEventFrames.push_back(added);
    EachTrigger([&](EventTrigger& trigger) { trigger.OnEventFrameAdd(added); });
}

// Teleports are started here and not when their frame falls due, because their warning and target
// tracking count from the cast. Their frames therefore have to be added before it.
void Skill::OnCast(const Ref<Character>& character) {
    caster = character;
    for (std::size_t i = 0; i < pendingEventFrames.size(); ++i) {
        Ref<EventFrame> ef = pendingEventFrames[i];
        if (ef->Type() != EventType::Teleport) continue;
        AdjustTeleportParams(caster, ef);
        Start<actions::Teleport>(Teleports, ef, caster, environment);
    }
    caster->OnSkillCast(this);
}

void Skill::Update(float dt) {
    if (isInterrupted || hasEnded) return;
    // A hook may drop the last other Ref to this skill in the middle of the step.
    Ref<Skill> keptAlive = this;
    elapsed += dt;
    // Teleports go ahead of the frames, so that one performed in this step has already been
    // brought up to the present time.
    UpdateLanes(Teleports, Teleports, dt);
    FireDueFrames(dt);
    // Follows the firing of frames, so a projectile launched in this step also moves and can hit
    // in it.
    UpdateProjectiles(dt);
    RemoveFinishedProjectiles();
    // The lanes from the first to the last in the order of the enum; moving an enumerator changes
    // what is updated here.
    UpdateLanes(Jumps, VfxFollowBones, dt);
    EachTrigger([dt](EventTrigger& trigger) { trigger.OnUpdate(dt); });
    UpdateLanes(ForceStopMoves, Materials, dt);
    if (!hasEnded) OnUpdate(dt);
    // The early return above keeps later steps from running, so this is the last chance to release
    // it before Finish.
    if (isInterrupted) LetGo();  // of what was started after an interrupt in this very step
}

void Skill::UpdateLanes(Lane first, Lane last, float dt) {
    for (int lane = first; lane <= last; ++lane)
        for (std::size_t i = 0; i < lanes[lane].size() && !hasEnded; ++i) Ref(lanes[lane][i])->Update(dt);
}

// Does not end the skill: hasEnded stays as it is, and a step under way runs on to its end.
// Movement is stopped before the triggers hear of it.
void Skill::Interrupt() {
    isInterrupted = true;
    InterruptLane(ForceStopMoves);
    InterruptLane(Dashes);
    EachTrigger([](EventTrigger& trigger) { trigger.OnInterrupt(); });
    InterruptLane(Jumps);
    for (const std::string& path : pathsOfPlayedSfxs) environment->FadeoutSfx(path);
    InterruptLane(VfxFollowBones);
    InterruptLane(Spawners);
    // Dropped before LetGo, so the interrupt is the last call the spawners get.
    lanes[Spawners].clear();
    LetGo();
}

void Skill::InterruptDashes() { InterruptLane(Dashes); }

// Ends the protection early without interrupting anything else. The entries stay in their lane and
// are let go again at the end.
void Skill::ExposeCaster() {
    for (auto& protection : lanes[DisableColliders]) protection->LetGo();
}

void Skill::InterruptLane(Lane lane) {
    for (std::size_t i = 0; i < lanes[lane].size(); ++i) Ref(lanes[lane][i])->Interrupt();
}

// Reaches each action in each lane, finished or not, and can run at the interrupt, at the end of
// the step and again at the finish. An action's LetGo has to bear being repeated.
void Skill::LetGo() {
    for (auto& lane : lanes)
        for (std::size_t i = 0; i < lane.size(); ++i) Ref(lane[i])->LetGo();
}

// The list is emptied before the first removal, so a call that comes back here while a modifier is
// being removed finds nothing to remove twice. Returns whether there was anything to take back.
bool Skill::RemoveBoundBuffs() {
    const auto given = std::exchange(characterAndBuff, {});
    for (const BoundBuff& buff : given)
        if (buff.character) buff.character->RemoveModifier(buff.modifier);
    return !given.empty();
}

void Skill::Finish(const Ref<Character>& character) {
    OnPreFinish(character);
    OnFinish(character);
    // Taken out of the member first, so nothing done in OnSkillEnd can reach these triggers a
    // second time.
    for (const Ref<EventTrigger>& trigger : std::exchange(eventTriggers, {})) trigger->OnSkillEnd();
    projectiles.clear();
    finishedProjectiles.clear();
}

void Skill::OnPreFinish(const Ref<Character>&) {
    // Set before anything else, because the calls below may lead back into the skill and the walks
    // by index stop on this flag.
    hasEnded = true;
    RemoveBoundBuffs();
    for (const Ref<ProjectilePart>& part : projectilesByPart) part->Destroy();
    projectilesByPart.clear();
    LetGo();
}

// A negative value counts as zero and the result never falls below zero: 5 reduced by 7 gives 0,
// reduced by -2 it stays 5.
void Skill::ReduceDurationBy(float value) { duration = std::max(0.0f, duration - std::max(0.0f, value)); }

void Skill::IncreaseDurationBy(float value) {
    float added = std::max(0.0f, value);
    // The hook gets both the increase and the sum, and what it returns becomes the duration, so a
    // skill can cap or refuse it.
    duration = OnDurationIncreasedBy(added, duration + added);
}

// ---- News from the caster

void Skill::OnBeHit(const Ref<Character>& byCaster, bool byWindbox) {
    // Triggers hear the news before the skill's own hook does.
    EachTrigger([&](EventTrigger& trigger) { trigger.OnBeHit(byCaster); });
    OnBeHitEvent(byCaster, byWindbox);
}

void Skill::OnHitTarget(const Ref<Character>& target, DamageSource damageSource) {
    EachTrigger([&](EventTrigger& trigger) { trigger.OnHitTarget(target, damageSource); });
    OnHitTargetEvent(target, damageSource);
}

void Skill::OnProjectileLaunched(const Ref<Skill>& bySkill) {
    EachTrigger([&](EventTrigger& trigger) { trigger.OnProjectileLaunch(bySkill); });
}

void Skill::OnSkillCast(const Ref<Skill>& skill) {
    EachTrigger([&](EventTrigger& trigger) { trigger.OnSkillCast(skill); });
}

// ---- Frames

void Skill::FireDueFrames(float dt) {
    // Walks backwards, so erasing an entry does not shift those still to be looked at, and a frame
    // added by a hook lands behind the walk and waits for the next step. Of several frames due in
    // one step, the one added last fires first.
    for (std::size_t i = pendingEventFrames.size(); i-- > 0 && !hasEnded;) {
        if (pendingEventFrames[i]->Frame() > elapsed) continue;
        Ref<EventFrame> ef = pendingEventFrames[i];
        // Removed before it is fired, so a hook that looks at the pending frames no longer finds
        // it there.
        pendingEventFrames.erase(pendingEventFrames.begin() + std::ptrdiff_t(i));
        processedEventFrames.push_back(ef);
        Fire(ef, dt);
    }
}

void Skill::Fire(const Ref<EventFrame>& ef, float dt) {
    switch (ef->Type()) {
        case EventType::Damage: return FireDamage(ef);
        case EventType::Buff: return FireBuff(ef);
        case EventType::SpawnMonster: return SpawnMonster(ef);
        case EventType::Suicide: return Suicide(ef);
        case EventType::Move: return Move(dt, elapsed, ef);
        case EventType::Jump: return Jump(ef);
        case EventType::MoveTowardTarget: return FireMoveTowardTarget(ef);
        case EventType::MoveUsingSpeed: return FireMoveUsingSpeed(ef);
        case EventType::Teleport: return FireTeleport(ef);
        case EventType::FlyUpward:
            return OnFlyUpward(
                ef, Start<actions::FlyUpward>(FlyUpwards, caster, ef->flyUpward->duration, caster->SpawnPosition().y));
        case EventType::CornerJump: Start<actions::CornerJump>(CornerJumps, ef, caster, environment); return;
        case EventType::Drag:
            Start<actions::Drag>(Drags, caster, environment, ef->drag->duration, ef->drag->radius,
                                 ef->drag->dragPositionOffset, ef->entityWorld);
            return;
        case EventType::ForceStopMove:
            Start<actions::ForceStopMove>(ForceStopMoves, ef->forceStopMove->durationInSeconds, ef->entityWorld,
                                          caster);
            return;
        case EventType::DisableCollider: Start<actions::DisableCollider>(DisableColliders, ef, caster); return;
        case EventType::Vfx: return PlayVfx(ef);
        case EventType::VfxFollowBone:
            return OnVfxFollowBonePlayed(
                ef, Start<actions::VfxFollowBone>(VfxFollowBones, ef, environment, caster)->Vfxs());
        case EventType::Material: return PlayMaterial(ef);
        case EventType::Sfx: return PlaySfx(ef);
        case EventType::SfxRandomly: return PlaySfxRandomly(ef);
        case EventType::CameraFx: return environment->PlayCameraFx(caster, AdjustCameraFxParams(caster, ef));
        case EventType::PlayAnimation:
            if (!ef->playAnimation->animationName.empty()) caster->PlayAnimation(ef->playAnimation->animationName);
            return;
    }
    // Reached only by a type without a case, since each case returns.
    Log("Skill '{}' cannot process event of type '{}'", TypeName(typeid(*this)), ToText(ef->Type()));
}

void Skill::FireDamage(const Ref<EventFrame>& ef) {
    Projectiles launched = LaunchProjectiles(ef);
    // All are entered before the first is announced, so whoever hears of one can already find the
    // others.
    for (const Ref<Projectile>& projectile : launched) AddProjectile(projectile);
    for (const Ref<Projectile>& projectile : launched) AnnounceProjectile(projectile);
    // Told once for each frame, however many projectiles it launched.
    caster->OnProjectileLaunched(this);
}

// Direction and target are both read at the moment of firing, with the same choice about the
// target's height.
void Skill::FireMoveTowardTarget(const Ref<EventFrame>& ef) {
    Vector3 direction = DirectionTowardTarget(ef->moveTowardDirection->ignoreTargetY);
    Vector3 target = TargetPosition(ef->moveTowardDirection->ignoreTargetY);
    OnMoveTowardDirection(ef, Start<actions::MoveTowardDirection>(MoveTowardDirections, caster, ef->moveTowardDirection,
                                                                  direction, target));
}

void Skill::FireMoveUsingSpeed(const Ref<EventFrame>& ef) {
    const MoveUsingSpeed& move = *ef->moveUsingSpeed;
    Start<actions::MoveUsingSpeed>(MoveUsingSpeeds, caster, move.acceleration, move.startSpeed, move.maxSpeed,
                                   move.distance, move.delayMove, move.changeFacingDirection, move.animationName);
}

// Performs the teleport that OnCast started for this very frame. The hook is called only if the
// teleport reports that it took place.
void Skill::FireTeleport(const Ref<EventFrame>& ef) {
    for (std::size_t i = 0; i < lanes[Teleports].size(); ++i) {
        auto teleport = Cast<actions::Teleport>(lanes[Teleports][i]);
        if (teleport->EventFrame() == ef && teleport->PerformTeleport()) OnPerformTeleport(ef);
    }
}

void Skill::FireBuff(const Ref<EventFrame>& ef) {
    const Buff& buff = *ef->buff;
    for (const Ref<Character>& target : FindBuffTargets(buff.targets)) {
        Ref<Modifier> modifier = buffFactory->Create(ef, caster, target);
        // The factory may decline a target; the others still get theirs.
        if (!modifier) continue;
        target->AddModifier(modifier);
        // Only buffs tied to the skill are remembered; the rest outlive it.
        if (buff.isLifeCycleDependOnParentSkill) characterAndBuff.push_back({modifier, target});
        modifier->OnCreateAsBuffFromSkill(this);
    }
    // A hook called in the loop may have ended the skill, and its clean-up then ran before the
    // later buffs were given. This takes those back too.
    if (hasEnded) RemoveBoundBuffs();
}

Characters Skill::FindBuffTargets(const BuffTargetModeInfo& area) {
    using enum FindingFilter;
    // Aoe below excludes enemies only, so unlike Ally it does not filter out the caster or the
    // dead.
    const FindingFilters allies{ExcludeEnemies, ExcludeDead, ExcludeMe};
    const FindingFilters enemies{ExcludeAllies, ExcludeDead, ExcludeMe};
    Vector3 offset = area.relativePositionToCaster;
    switch (area.targetMode) {
        case BuffTargetMode::Self: return {caster};
        case BuffTargetMode::Aoe:
            return environment->FindNearbyCharacters(caster, offset, area.radius, {ExcludeEnemies});
        case BuffTargetMode::Ally: return environment->FindNearbyCharacters(caster, offset, area.radius, allies);
        case BuffTargetMode::AllyBox:
            // The box search takes a world position, so the caster's is added here; the radius
            // search is handed the bare offset.
            return environment->FindCharactersWithIn(caster, caster->Position() + offset, area.size, allies);
        case BuffTargetMode::Enemy: return environment->FindNearbyCharacters(caster, offset, area.radius, enemies);
        case BuffTargetMode::EnemyBox:
            return environment->FindCharactersWithIn(caster, caster->Position() + offset, area.size, enemies);
    }
    Raise(ErrorKind::NotSupported, "Cannot find buff targets of target mode: " + ToText(area.targetMode));
}

void Skill::PlaySfx(const Ref<EventFrame>& ef) {
    // Remembered so that Interrupt can fade the sound out.
    pathsOfPlayedSfxs.push_back(ef->sfx->path);
    environment->PlaySfx(ef);
}

void Skill::PlaySfxRandomly(const Ref<EventFrame>& ef) {
    // With no paths there is nothing to choose from, so the frame passes in silence.
    if (!ef->sfxRandomly->paths.empty())
        environment->PlaySfx(EventFrame::OfSfx(ef->Frame(), ef->sfxRandomly->RandomSfx()));
}

void Skill::PlayMaterial(const Ref<EventFrame>& ef) { Start<actions::Material>(Materials, ef, caster); }

void Skill::SpawnMonster(const Ref<EventFrame>& ef) {
    Start<actions::Spawner>(Spawners, caster, environment, monsterSpawner, ef);
}

void Skill::Move(float, float, const Ref<EventFrame>& ef) {
    float distance = ef->move->distance;
    // The way to the foe is measured as the frame fires and replaces the authored distance for the
    // whole dash.
    if (ef->move->endsAtFoe) distance = actions::StepUpToFoe(*environment, caster, distance);
    Start<actions::Dash>(Dashes, ef, caster, distance, IgnoreMinSpeedOnAirForDashes());
}

void Skill::Jump(const Ref<EventFrame>& ef) { Start<actions::Jump>(Jumps, ef, caster); }

// ---- Projectiles

void Skill::AddProjectile(const Ref<Projectile>& projectile) {
    projectiles.push_back(projectile);
    // A free projectile filters for itself, so no part is made for its negative id.
    if (projectile->IsFreePart()) return;
    Ref<ProjectilePart> part = FindPart(projectile->GetPartId());
    // The first hitbox with this id creates the part. A part stays in the list even when its last
    // hitbox is gone, so one launched later with the same id still knows who was hit.
    if (!part) part = projectilesByPart.emplace_back(Make<ProjectilePart>(projectile->GetPartId()));
    part->Add(projectile);
}

Ref<ProjectilePart> Skill::FindPart(int id) const {
    for (const Ref<ProjectilePart>& part : projectilesByPart)
        if (part->id == id) return part;
    return nullptr;
}

// Three passes, since a part can share out hits only when all its members know whom they touch,
// and nobody may be hit before the sharing is done.
void Skill::UpdateProjectiles(float dt) {
    for (std::size_t i = 0; i < projectiles.size() && !hasEnded; ++i) {
        Ref<Projectile> projectile = projectiles[i];
        projectile->UpdateCollidedTargets(dt);
        if (projectile->IsFreePart()) projectile->FilterEnemies();
    }
    // A plain loop will do here: a part only filters and calls no hook that could change the list.
    for (const Ref<ProjectilePart>& part : projectilesByPart) part->Update(dt);
    for (std::size_t i = 0; i < projectiles.size() && !hasEnded; ++i) Ref(projectiles[i])->UpdateHit();
}

void Skill::OnProjectileFinish(const Ref<Projectile>& projectile) {
    // Only noted for now. Erasing it here would shift the list that UpdateProjectiles is walking
    // and make it skip a neighbour.
    Ref<Projectile> finished = projectile;
    finishedProjectiles.push_back(finished);
    OnProjectileFinishEvent(finished);
}

void Skill::RemoveFinishedProjectiles() {
    for (std::size_t i = 0; i < finishedProjectiles.size() && !hasEnded; ++i) {
        Ref<Projectile> projectile = finishedProjectiles[i];
        std::erase(projectiles, projectile);
        RemoveProjectile(projectile);
        // A free projectile finds no part, as none has a negative id.
        if (Ref<ProjectilePart> part = FindPart(projectile->GetPartId())) part->Remove(projectile);
        projectile->Destroy();
    }
    finishedProjectiles.clear();
}

// ---- The least of makers

Ref<Skill> SkillFactory::Create(const std::string&) {
    Raise(ErrorKind::NotImplemented, "This factory makes no skills");
}

Ref<EventFrame> SkillFactory::CreateDamageFrame(const EventFrameConfig&, float, int, float) {
    Raise(ErrorKind::NotImplemented, "This factory makes no damage frames");
}

Ref<EventFrame> SkillFactory::CreateSpawnMonsterFrame(const EventFrameConfig&, float) {
    Raise(ErrorKind::NotImplemented, "This factory makes no spawn frames");
}

void DoNothingMonsterSpawner::Spawn(const std::string&, float, float, OnSpawnSuccess) {
    // The success callback is not called, so a caller must not wait for it.
    Log("Default impl, just do log");
}

}
