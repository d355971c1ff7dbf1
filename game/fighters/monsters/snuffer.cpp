// The Snuffer: the candles of his rage, his drops out of the smoke, his crackers, his waves of soot and his wicks.
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/skills/projectiles/projectile_factory.h"
#include "game/battle/skills/projectiles/shots.h"
#include "game/fighters/generic/animation_window.h"
#include "game/fighters/generic/melee_variants.h"
#include "game/fighters/generic/spawner_skill.h"
#include "game/fighters/monsters/bursts.h"

namespace battle {

namespace {

// ---- The rage

struct RageInfo {
    RECORD(RageInfo)
    FIELD(int, stack) = 0;
    // All three times are in the unit of OnUpdate's dt. The first two are the lengths of states,
    // while stackCooldown is the least time between two hits that count.
    FIELD(float, duration) = 0;  // of the rage
    FIELD(float, cooldown) = 0;  // after it
    FIELD(float, stackCooldown) = 0;
};

// His hits pile up until he rages, and then each brings a second. Its patterns: the Damage frame for that, an effect on
// a bone for each height of the pile, and one marked VfxNotAutoSpawn for the full pile.
class Monster4200PassiveSkill : public SkillWith<DefaultPassiveSkill, RageInfo> {
public:
    // BuildUp leads to Rage by a hit, Rage to Recovery and Recovery back to BuildUp by time alone.
    // Hits during Recovery count for nothing.
    enum class State { BuildUp, Rage, Recovery };
    using SkillWith::SkillWith;

    int GetMaxStack() const { return info.stack; }
    float GetStackCooldown() const { return info.stackCooldown; }
    float GetRageDuration() const { return info.duration; }
    float GetRecoveryDuration() const { return info.cooldown; }
    const Ref<EventFrame>& GetEventFrame() const { return damageFrame; }

    // The order in which the bone effects arrive is their height in the pile: the first belongs to
    // stack 1, the second to stack 2. They are only stored here, and UpdateStackVfx hands them to
    // the base when their height is reached.
    void AddEventFrame(const Ref<EventFrame>& frame) override {
        if (frame->Type() == EventType::Damage) damageFrame = frame;
        else if (frame->Type() != EventType::VfxFollowBone) SkillWith::AddEventFrame(frame);
        else if (frame->vfxFollowBone->prefab->Get<VfxNotAutoSpawn>()) fullStackVfxFrame = frame;
        else stackVfxFrames.push_back(frame);
    }

private:
    // Any value of 0 or less means that no time is running, so in BuildUp the next hit counts at
    // once.
    static constexpr float notRunning = -1;

    // With a stack of 3 and a stackCooldown of 0.5, hits at 0, 0.2, 0.6 and 1.2 count as 1,
    // nothing, 2 and 3, and the last one starts the rage. That hit itself brings no second one,
    // since the Rage test comes before the counting.
    void OnHitTargetEvent(const Ref<Character>& target, DamageSource damageSource) override {
        SkillWith::OnHitTargetEvent(target, damageSource);
        if (state == State::Rage) return ApplyModifier(target);
        if (state != State::BuildUp) return;
        if (duration <= 0) Enter(State::BuildUp, currentStack + 1, GetStackCooldown());
        // The full pile is kept as currentStack through the rage, so its effects go on showing
        // until Recovery sets it to 0.
        if (currentStack >= GetMaxStack()) Enter(State::Rage, currentStack, GetRageDuration());
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        // In BuildUp the time stops once it has run out, as nothing ends there by itself. In the
        // other two states it runs on until it reaches 0 and the state changes.
        if (state != State::BuildUp || duration > 0) duration -= dt;
        if (duration > 0) return;
        // The else keeps it to one change in a step. Time overrun in the rage is not taken off the
        // recovery, which starts with its full length.
        if (state == State::Rage) Enter(State::Recovery, 0, GetRecoveryDuration());
        else if (state == State::Recovery) Enter(State::BuildUp, 0, notRunning);
    }

    // The one place where state, pile and time change, so that the three and the effects shown
    // always agree. Entering the same state again is normal: each counted hit does it with one
    // stack more.
    void Enter(State next, int stacks, float seconds) {
        state = next;
        currentStack = stacks;
        duration = seconds;
        UpdateStackVfx();
    }

    // Deals the second blow straight to the victim's HealthComponent, without a hitbox having to
    // touch anyone. The projectile made here only goes into the damage info. Without a target, its
    // entity or a Damage frame nothing happens.
    void ApplyModifier(const Ref<Character>& target) {
        Ref<Entity> victim = target ? EntityOf(target) : nullptr;
        if (!victim || !GetEventFrame()) return;
        auto hit = ConstructDamageInfo(damageFrame, target->Id(), NewProjectile(damageFrame));
        // Modifiers go along only if the Damage frame asks for them, otherwise the second blow is
        // bare damage.
        if (damageFrame->damage->shouldTriggerOnHitTarget) AddModifierInfo(hit);
        victim->GetComponent<HealthComponent>()->ReceiveDamage(hit);
    }

    bool ShouldPlayBeHitVfx(const Ref<EventFrame>&, const Ref<Projectile>&) override { return false; }

    void UpdateStackVfx() {
        // The list is emptied before the new effects are asked for, so what OnVfxFollowBonePlayed
        // adds afterwards belongs to the new height and is not ended along with the old.
        for (const Ref<LentEffect>& effect : std::exchange(played, {})) effect->End();
        // Stack 2 takes entry 1. A pile higher than the list, or one of 0, shows no effect of this
        // kind. The call names the base because this class's own AddEventFrame would store the
        // frame as a further pattern instead of playing it.
        if (currentStack >= 1 && currentStack <= std::ssize(stackVfxFrames))
            SkillWith::AddEventFrame(stackVfxFrames[std::size_t(currentStack - 1)]);
        // At the full pile this comes on top of the effect for that height, if there is one.
        if (currentStack == GetMaxStack() && fullStackVfxFrame) SkillWith::AddEventFrame(fullStackVfxFrame);
    }

    // Keeps hold of whatever was played, for the next call of UpdateStackVfx to end.
    void OnVfxFollowBonePlayed(const Ref<EventFrame>& ef, const std::vector<Ref<GameObject>>& vfxs) override {
        SkillWith::OnVfxFollowBonePlayed(ef, vfxs);
        for (const Ref<GameObject>& vfx : vfxs) played.push_back(Make<LentEffect>(vfx));
    }

    State state = State::BuildUp;
    int currentStack = 0;
    float duration = notRunning;  // until the next stack may come, or the state ends
    Ref<EventFrame> damageFrame, fullStackVfxFrame;
    std::vector<Ref<EventFrame>> stackVfxFrames;
    std::vector<Ref<LentEffect>> played;
};

// ---- The drops

struct DropsInfo {
    // The delays count from its activation time.
    struct AttackData {
        RECORD(AttackData)
        FIELD(float, activationTime) = 0;
        FIELD(float, delayOut) = 0;
        FIELD(float, delayIn) = 0;
        FIELD(float, delayDamage) = 0;
        FIELD(float, delayFx) = 0;
        FIELD(float, delayAnim) = 0;
        FIELD(float, delayTrackTarget) = 0;
    };

    RECORD(DropsInfo)
    FIELD(std::string, atkAnim);
    FIELD(std::string, recoveryAnim);
    // Counted from the cast like each activationTime, not from the last attack.
    FIELD(float, recoveryTime) = 0;
    FIELD(std::string, triggerSubSkill);  // cast with each hitbox; from then on it is what keeps him busy
    FIELD(std::vector<AttackData>, attackDatas);
};

// Its patterns: the Damage frame, the first effect, a teleport to the target's position and any other, to vanish by.
class Monster4200Skill2 : public SkillWith<DefaultMeleeSkill, DropsInfo> {
public:
    using SkillWith::SkillWith;

    // Only the first Vfx frame becomes a pattern, and later ones go on to the base as they are. Of
    // the Damage frames and of each kind of teleport the last one counts.
    void AddEventFrame(const Ref<EventFrame>& frame) override {
        if (frame->Type() == EventType::Damage) damageFrame = frame;
        else if (frame->Type() == EventType::Vfx && !vfxFrame) vfxFrame = frame;
        else if (frame->Type() != EventType::Teleport) SkillWith::AddEventFrame(frame);
        else if (frame->teleport->mode == TeleportMode::TargetPosition) teleportInFrame = frame;
        else teleportOutFrame = frame;
    }

    // The base's cast prepares the teleports that are scheduled by then.
    void OnCast(const Ref<Character>& caster) override {
        for (const DropsInfo::AttackData& attack : info.attackDatas) ScheduleAttack(attack);
        SkillWith::OnCast(caster);
    }

private:
    // A value of activationIndex that means the recovery clip has started. The list of attacks has
    // to stay shorter than this, or the index would reach it by counting.
    static constexpr std::size_t recovering = 100;

    // Puts one attack on the timeline as clones of the four patterns, which must have come in
    // through AddEventFrame before the cast. Clones are needed because each attack sets its own
    // times, and a shared frame would keep only the last.
    void ScheduleAttack(const DropsInfo::AttackData& attack) {
        auto schedule = [&](const Ref<EventFrame>& frame, float delay) {
            frame->SetFrame(attack.activationTime + delay);
            SkillWith::AddEventFrame(frame);
        };
        // With an activationTime of 1.5, a delayOut of 0.2, a delayTrackTarget of 0.4 and a
        // delayIn of 0.6 he vanishes at 1.7, the target's position is taken at 1.9 and he arrives
        // there at 2.1. A target that moves on after 1.9 is no longer followed.
        auto arrival = EventFrame::CloneFromOtherTeleport(teleportInFrame);
        arrival->teleport->notificationFrame = attack.activationTime + attack.delayTrackTarget;
        arrival->teleport->frameToTrackTargetPosition = arrival->teleport->notificationFrame;
        schedule(EventFrame::CloneFromOtherTeleport(teleportOutFrame), attack.delayOut);
        schedule(arrival, attack.delayIn);
        schedule(EventFrame::CloneFromOtherDamageWithMeleeProjectile(damageFrame), attack.delayDamage);
        schedule(EventFrame::CloneFromOtherVfx(vfxFrame), attack.delayFx);
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        if (activationIndex == recovering) return;
        // A loop, because a long step can make several attacks due. They are taken in the order of
        // the list, so an entry with an earlier time behind a later one waits for it.
        while (IsNextAttackDue()) {
            ++activationIndex;
            character->PlayAnimation(info.atkAnim);
        }
        // Tested after the attacks, so if both fall into one step the recovery clip is the one
        // that stays. From then on no attack clip starts, though frames scheduled at the cast
        // remain scheduled.
        if (Elapsed() < info.recoveryTime) return;
        activationIndex = recovering;
        character->PlayAnimation(info.recoveryAnim);
    }

    bool IsNextAttackDue() const {
        if (activationIndex >= info.attackDatas.size()) return false;
        const DropsInfo::AttackData& attack = info.attackDatas[activationIndex];
        return Elapsed() >= attack.activationTime + attack.delayAnim;
    }

    // An empty name means that there is no skill to trigger. One that is not castable at the
    // moment is passed over and not tried again for this hitbox.
    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        SkillWith::OnProjectileCreated(projectile);
        const std::string& subSkill = info.triggerSubSkill;
        if (!subSkill.empty() && character->IsSkillCastable(subSkill)) character->CastSkill(subSkill);
    }

    Ref<EventFrame> damageFrame, vfxFrame, teleportOutFrame, teleportInFrame;
    std::size_t activationIndex = 0;
};

// ---- The crackers

struct FormationsInfo {
    struct Preset {
        RECORD(Preset)
        FIELD(std::vector<Vector2>, spawnPostions);
    };

    RECORD(FormationsInfo)
    FIELD(std::vector<Preset>, presets);
    // The distance from the map's edges that ClampXByMap is given for each place.
    FIELD(float, padding) = 0;
};

// Each cast draws one formation, whose places its spawn frames take in turn.
class Monster4200Skill3 : public DefaultSpawnerSkill {
public:
    using Extras = FormationsInfo;

    // The formation is drawn once, when the skill is constructed, and presetIndex is const, so all
    // spawn frames share the same one.
    explicit Monster4200Skill3(const Dependencies& given)
        : DefaultSpawnerSkill(given),
          info(given.skillData.skillConfig->Extras<FormationsInfo>()),
          presetIndex(std::size_t(BattleUtils::RandomRangeInteger(0, int(info.presets.size())))) {}

    // Spawn frames are held back until the cast, since their places depend on where the caster
    // then stands and which way he faces.
    void AddEventFrame(const Ref<EventFrame>& frame) override {
        if (frame->Type() == EventType::SpawnMonster) spawnEventFrames.push_back(frame);
        else Skill::AddEventFrame(frame);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultSpawnerSkill::OnCast(caster);
        for (const Ref<EventFrame>& frame : spawnEventFrames) {
            // The place has to be written before the frame is handed on. It goes into the stored
            // frame itself, not into a clone.
            UpdateSpawnPos(*frame);
            Skill::AddEventFrame(frame);
        }
    }

private:
    void UpdateSpawnPos(EventFrame& frame) {
        const auto& places = info.presets.at(presetIndex).spawnPostions;
        // A formation without places leaves the frame the offset it came with, and also keeps the
        // remainder below from dividing by 0.
        if (places.empty()) return;
        const float casterX = Caster()->Position().x;
        // More frames than places begin again at the front: three places and five frames give 0,
        // 1, 2, 0, 1.
        Vector2 offset = Caster()->Mirrored(places[posIndex++ % places.size()]);
        // The clamp works on map positions, so the caster's x is added before it and taken off
        // after. A caster at 8 with an offset of 3 asks for 11; if the map allows 10, the offset
        // becomes 2.
        offset.x = SkillUtils::ClampXByMap(casterX + offset.x, info.padding, *environment) - casterX;
        // Mirrored a second time to undo the first: the frame's offset is again relative to the
        // way he faces, as in the preset.
        frame.spawnMonster->offsetPosition = Caster()->Mirrored(offset);
    }

    // Has to stay declared before presetIndex, whose initialiser reads the presets. Members are
    // initialised in the order of their declaration.
    const FormationsInfo info;
    const std::size_t presetIndex;
    std::size_t posIndex = 0;
    std::vector<Ref<EventFrame>> spawnEventFrames;
};

// ---- The waves

ENUM(StartForm, Random = 0, Min, Max)

struct WavesInfo {
    struct WaveForm {
        RECORD(WaveForm)
        FIELD(Vector2, size);
        FIELD(float, height) = 0;  // of its middle, above the caster
    };
    // The delays count from its activation time.
    struct WaveInfo {
        RECORD(WaveInfo)
        FIELD(float, activationTime) = 0;
        FIELD(float, waveStartupDelay) = 0;
        FIELD(float, spawnDelay) = 0;
        FIELD(CoordinateOrigin, coordinateOrigin) = CoordinateOrigin::MapCenterPosition;
        // Min grows from minForm to maxForm, Max shrinks the other way, and Random tosses for it
        // once for each pair of shots.
        FIELD(StartForm, startForm) = StartForm::Random;
        // Multiplies the velocity of the Damage frame: 2 doubles it, and 0 leaves the shots
        // without any.
        FIELD(float, speed) = 0;  // a factor
    };

    RECORD(WavesInfo)
    FIELD(std::vector<WaveInfo>, waveInfos);
    FIELD(WaveForm, minForm);
    FIELD(WaveForm, maxForm);
    FIELD(float, transformationTime) = 0;
    FIELD(Curve, transformationCurve);
    // If false, only the hitbox changes its size and the effect keeps its own.
    FIELD(bool, affectFx) = true;
    FIELD(Vector2, projectileBaseSize) = Vector2(1, 1);  // of the hitbox for which the effect is drawn
    FIELD(float, adjustAnimSpdFrom) = 0;
    FIELD(float, adjustAnimSpdTo) = 0;
    FIELD(float, animSpeed) = 1;
};

// A shot's box passes from one form to the other, snaps back and begins again.
class ResizableTrajectory : public Projectile::Trajectory {
public:
    ResizableTrajectory(const WavesInfo& info, bool isForward, float casterHeight)
        : waveFrom(isForward ? info.minForm : info.maxForm),
          waveTo(isForward ? info.maxForm : info.minForm),
          projectileBaseSize(info.projectileBaseSize),
          curve(info.transformationCurve),
          transformationTime(info.transformationTime),
          casterHeight(casterHeight),
          affectFx(info.affectFx) {}

    // Follows the given position in x but sets the height itself, from the caster's height at the
    // shot's creation. A caster who moves up or down later does not take his waves with him.
    void Update(float dt, const Ref<Projectile>& projectile, Vector3 position) override {
        interval += dt;
        // The overrun is dropped, so each round begins exactly at the first form.
        if (interval > transformationTime) interval = 0;
        // The curve turns the share of time into a share of the way, held between 0 and 1 so that
        // a curve that overshoots cannot push the box beyond either form. For widths of 2 and 4 a
        // blend of 0.25 gives 2.5.
        const float blend = std::clamp(curve.At(ShareOf(interval, transformationTime)), 0.0f, 1.0f);
        Vector2 size = waveFrom.size + (waveTo.size - waveFrom.size) * blend;
        size.y += dt;
        Cast<DefaultCollider>(projectile->GetCollider())->SetDimension(size);
        position.y = casterHeight + waveFrom.height + (waveTo.height - waveFrom.height) * blend;
        projectile->SetPosition(position);
        if (!affectFx) return;
        // The effect is stretched by the ratio of the box to the one it was drawn for: a width of
        // 2.5 on a base of 1.25 gives 2. Neither side of projectileBaseSize may be 0.
        const Vector3 scale{size.x / projectileBaseSize.x, size.y / projectileBaseSize.y, 1};
        Cast<Shot>(projectile)->GetGameObject()->SetLocalScale(scale);
    }

private:
    WavesInfo::WaveForm waveFrom, waveTo;
    Vector2 projectileBaseSize;
    Curve curve;
    float transformationTime, casterHeight, interval = 0;
    bool affectFx;
};

// Its patterns: the first effect for a source, the second for its end, all further ones to announce a wave, and two
// Damage frames of falling shots (only those are boxes), one for each side.
class Monster4200Skill4 : public SkillWith<DefaultRangerSkill, WavesInfo> {
public:
    using SkillWith::SkillWith;

    // The order of the Vfx frames decides their role, so reordering them in the data changes what
    // each is used for.
    void AddEventFrame(const Ref<EventFrame>& frame) override {
        if (frame->Type() == EventType::Damage) damageFrames.push_back(frame);
        else if (frame->Type() != EventType::Vfx) SkillWith::AddEventFrame(frame);
        else if (!vfxFrame) vfxFrame = frame;
        else if (!destroyVfxFrame) destroyVfxFrame = frame;
        else waveStartupVfxFrames.push_back(frame);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        caster->AdjustCurrentAnimationSpeed(1);
        for (const WavesInfo::WaveInfo& wave : info.waveInfos) SpawnWaveSource(wave);
    }

    void Interrupt() override {
        SkillWith::Interrupt();
        character->AdjustCurrentAnimationSpeed(1);
    }

    DamageSource GetDamageSource() const override { return DamageSource::Skill; }

private:
    struct WaveSource {
        Vector2 position;
        Ref<EventFrame> vfxFrame, destroyVfxFrame;
        std::vector<Ref<EventFrame>> damageFrames;
        Ref<LentEffect> vfx;
        // The time left until the shots are released. CountSourcesDown takes it down from the cast
        // on.
        float duration = 0;

        bool IsSourceOfProjectile(const Ref<Projectile>& projectile) const {
            return std::ranges::count(damageFrames, SkillUtils::GetEventFrameOfProjectile(projectile)) > 0;
        }
    };

    Ref<EventFrame> Schedule(const Ref<EventFrame>& frame, float time) {
        frame->SetFrame(time);
        SkillWith::AddEventFrame(frame);
        return frame;
    }

    // With an activationTime of 2, a waveStartupDelay of 1 and a spawnDelay of 1.5, the source
    // shows at 2, the announcement at 3, and at 3.5 the shots leave and the end effect plays.
    void SpawnWaveSource(const WavesInfo::WaveInfo& wave) {
        const float release = wave.activationTime + wave.spawnDelay;
        // The reference stays valid because nothing else is added to the list before this method
        // returns.
        WaveSource& source = waveSources.emplace_back();
        source.duration = release;
        // The position is taken at the cast, so the effects of a later wave still appear where the
        // caster stood then.
        source.position = wave.coordinateOrigin == CoordinateOrigin::MapCenterPosition
                              ? SkillUtils::GetMapCenterPosition(environment)
                              : Vector2(character->Position());
        source.vfxFrame = Schedule(EventFrame::CloneFromOtherVfx(vfxFrame), wave.activationTime);
        source.destroyVfxFrame = Schedule(EventFrame::CloneFromOtherVfx(destroyVfxFrame), release);
        for (const Ref<EventFrame>& pattern : waveStartupVfxFrames)
            Schedule(EventFrame::CloneFromOtherVfx(pattern), wave.activationTime + wave.waveStartupDelay);
        for (const Ref<EventFrame>& pattern : damageFrames) {
            auto shot = EventFrame::CloneFromOtherDamageWithRangerProjectile(pattern);
            shot->rangerDamage->coordinateOrigin = wave.coordinateOrigin;
            Vector2& velocity = shot->rangerDamage->rangerProjectileVelocity;
            // Only the clone's velocity is scaled. Done on the pattern, the factors of successive
            // waves would multiply.
            velocity = velocity * wave.speed;
            source.damageFrames.push_back(Schedule(shot, release));
        }
    }

    // Finds the source by the identity of the frame and moves the effect to its position. The
    // starting effect is also remembered, so that it can be ended when the shots leave. Other
    // effects stay where they were played.
    void OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>& vfx) override {
        for (WaveSource& source : waveSources) {
            if (source.vfxFrame == ef) source.vfx = PlayedVfx();
            if (source.vfxFrame == ef || source.destroyVfxFrame == ef) return vfx->SetPosition(source.position);
        }
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        // Shots are taken in pairs, one for each side, and only the first of a pair chooses the
        // direction of change, so both sides look alike. Shots 0 and 1 read wave 0, shots 2 and 3
        // wave 1. This relies on two Damage frames and on waves listed in the order of their
        // release.
        if (waveCount % 2 == 0) {
            StartForm form = info.waveInfos[waveCount / 2 % info.waveInfos.size()].startForm;
            isTransformForward = form == StartForm::Random ? BattleUtils::RandomHit(0.5f) : form == StartForm::Min;
        }
        ++waveCount;
        projectile->SetTrajectory(Make<ResizableTrajectory>(info, isTransformForward, character->Position().y));
    }

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        window.Update(Elapsed(), *character);
        CountSourcesDown(dt);
    }

    // At most one ends in a step.
    void CountSourcesDown(float dt) {
        // The erase makes the iterator invalid, so the loop must not go on after it. Once erased,
        // a source can no longer give OnAfterVfxPlayed its position.
        for (auto source = waveSources.begin(); source != waveSources.end(); ++source) {
            if (source->duration <= 0) continue;
            source->duration -= dt;
            if (source->duration > 0) continue;
            EndEffect(source->vfx);
            waveSources.erase(source);
            return;
        }
    }

    void OnUpdateGizmoDrawRequest(const Ref<Projectile>& projectile,
                                  const Ref<GizmoDrawRequest>& drawRequest) override {
        SkillWith::OnUpdateGizmoDrawRequest(projectile, drawRequest);
        // The box drawn for debugging follows the collider, whose size the trajectory changes at
        // every update. Other shapes are left alone.
        if (auto box = Cast<CubeShape>(drawRequest->shape)) box->SetSize(projectile->GetCollider()->Dimension());
    }

    // A wave passes through those it hits and goes on to the next.
    bool ShouldDestroyProjectileOnTargetHit() override { return false; }
    // Each side has its own Damage frame, so place and velocity are used as written. Turning them
    // with the caster would swap the two sides.
    bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() override { return false; }
    bool UseCharacterFacingDirectionForCalculatingProjectileVelocity() override { return false; }
    bool ShouldPlayBeHitVfx() override { return false; }

    Ref<EventFrame> vfxFrame, destroyVfxFrame;
    std::vector<Ref<EventFrame>> waveStartupVfxFrames, damageFrames;
    std::vector<WaveSource> waveSources;
    bool isTransformForward = true;
    std::size_t waveCount = 0;  // of shots
    AnimationWindow window{info.adjustAnimSpdFrom, info.adjustAnimSpdTo, info.animSpeed};
};

// ---- The wicks

class Monster4200Skill7 : public Monster2000001Skill1_2 {
public:
    using Monster2000001Skill1_2::Monster2000001Skill1_2;

private:
    // The inherited skill runs its course without starting a clip of its own.
    void PlayAnimation() override {}
};

}

// Nothing here reads this object, so its work lies in its construction during static
// initialisation. A new skill class of his belongs in the list.
static const SkillClasses<Monster4200PassiveSkill, Monster4200Skill2, Monster4200Skill3, Monster4200Skill4,
                          Monster4200Skill7>
    classes;

}
