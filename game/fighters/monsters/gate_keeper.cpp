// The Keeper of the Gate: salvos from gates, freezing shots, a vortex, and a step through the snow.
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/skills/fighter/skill_timers.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

namespace {

// ---- The salvo

struct GateOfVodevorConfig {
    // The values are signs by which the spawners' x is multiplied: with a center.x of 3, Front
    // puts the column at 3 and Behind at -3.
    enum Side { Front = 1, Behind = -1 };
    enum Direction { Forward = 1, Backward = -1 };

    RECORD(GateOfVodevorConfig)
    FIELD(float, activateTime) = 0;
    FIELD(float, delayActivateGateTime) = 0;  // until the first shot is announced
    FIELD(float, delayProjectileTime) = 0;    // from each announcement to its shot
    FIELD(int, gateSide) = Front;
    FIELD(int, gateDirection) = Forward;
    FIELD(Vector2, center);
    FIELD(int, spawnerCount) = 0;
    FIELD(float, size) = 0;  // the height of the column of spawners
    FIELD(int, projectileCount) = 0;
    FIELD(float, spawnInterval) = 0;
    FIELD(float, speed) = 0;
};

struct GateOfVodevorDependencies {
    Ref<DefaultRangerSkill> baseSkill;
    Ref<Character> caster;
    Ref<EventFrame> projectileEventFrame, gateVfxEventFrame, startupProjectileVfxEventFrame;
};

// A column of spawners. Each shoots once before any shoots again, so a shot fewer than spawners leaves one gap.
class GateOfVodevor {
public:
    GateOfVodevor(const GateOfVodevorConfig& config, GateOfVodevorDependencies dependencies)
        : config(config), dependencies(std::move(dependencies)) {
        InitSpawners();
    }

    // Plans the whole salvo at once. Each shot and effect becomes a frame with its own time in the
    // skill, so the gate needs no update and does nothing after this call.
    void OnCast() {
        // Without spawners there is no position to draw, and a draw from an empty list would erase
        // past its end. The gate's own effect is still shown.
        int shots = spawnerPos.empty() ? 0 : config.projectileCount;
        for (int i = 0; i < shots; ++i) ScheduleShot(i, GetProjectileSpawnPosition());
        ScheduleEffect(dependencies.gateVfxEventFrame, config.activateTime,
                       {-config.center.x * float(SideValue()), config.center.y});
    }

private:
    int SideValue() const { return config.gateSide; }
    int DirectionValue() const { return config.gateDirection; }

    void InitSpawners() {
        int count = config.spawnerCount;
        for (int i = 0; i < count; ++i) {
            float y = config.center.y;
            // Spreads the spawners evenly, both ends included: center.y 2, size 4 and three
            // spawners give 0, 2 and 4. A lone spawner stays at the centre, as count - 1 would
            // divide by zero.
            if (count > 1) y = y - config.size / 2 + float(i) * config.size / float(count - 1);
            spawnerPos.push_back({config.center.x * float(SideValue()), y});
        }
        tempSpawnerPos = spawnerPos;
    }

    // Draws without putting back and refills the list as soon as it runs empty, so the next call
    // finds something in it. Five spawners and twelve shots make two full rounds and two draws of
    // a third.
    Vector2 GetProjectileSpawnPosition() {
        auto drawn = tempSpawnerPos.begin() + BattleUtils::RandomRangeInteger(0, int(tempSpawnerPos.size()));
        Vector2 position = *drawn;
        tempSpawnerPos.erase(drawn);
        if (tempSpawnerPos.empty()) tempSpawnerPos = spawnerPos;
        return position;
    }

    void ScheduleShot(int index, Vector2 position) {
        // With activateTime 1, delayActivateGateTime 0.5, delayProjectileTime 0.3 and
        // spawnInterval 0.2, the shot of index 2 has opened at 1.5 and wait at 0.4: it is
        // announced at 1.9 and flies at 2.2.
        float opened = config.activateTime + config.delayActivateGateTime;
        float wait = config.spawnInterval * float(index);
        ScheduleEffect(dependencies.startupProjectileVfxEventFrame, opened + wait,
                       {position.x * dependencies.caster->FacingDirection(), position.y});

        // Each shot is a copy, since one pattern serves the whole salvo while time and position
        // change from shot to shot. Unlike the offset of the effect above, its position and
        // velocity are given here without the caster's facing.
        auto shot = EventFrame::CloneFromOtherDamageWithRangerProjectile(dependencies.projectileEventFrame);
        shot->SetFrame(opened + config.delayProjectileTime + wait);
        shot->damage->SetSpawnPosition(position);
        shot->rangerDamage->rangerProjectileVelocity = {float(DirectionValue()) * config.speed, 0};
        dependencies.baseSkill->AddEventFrame(shot);
    }

    void ScheduleEffect(const Ref<EventFrame>& pattern, float time, Vector2 offset) {
        auto effect = EventFrame::CloneFromOtherVfx(pattern);
        effect->SetFrame(time);
        effect->vfx->offset = offset;
        dependencies.baseSkill->AddEventFrame(effect);
    }

    // Refers to an entry of the skill's info.gates, so that list must not be resized or dropped
    // while the gate is in use.
    const GateOfVodevorConfig& config;
    GateOfVodevorDependencies dependencies;
    std::vector<Vector2> spawnerPos;
    std::vector<Vector2> tempSpawnerPos;  // those that have not shot in this round
};

struct SalvoInfo {
    RECORD(SalvoInfo)
    FIELD(SkillAnimationConfig, animConfig);
    FIELD(std::vector<GateOfVodevorConfig>, gates);
};

// Its patterns: the first Damage frame for the shots, the first Vfx frame for a gate, the second to announce a shot.
class Monster3100Skill1 : public SkillWith<DefaultRangerSkill, SalvoInfo> {
public:
    using SkillWith::SkillWith;

    // The three patterns are held back and do not play themselves. The copies made at cast come
    // through this method too, and reach the base only because the slots are taken by then, so all
    // three must be filled before the cast.
    void AddEventFrame(const Ref<EventFrame>& frame) override {
        bool isEffect = frame->Type() == EventType::Vfx;
        if (frame->Type() == EventType::Damage && !projectileEventFrame) projectileEventFrame = frame;
        else if (isEffect && !gateVfxEventFrame) gateVfxEventFrame = frame;
        else if (isEffect && !startupProjectileVfxEventFrame) startupProjectileVfxEventFrame = frame;
        else SkillWith::AddEventFrame(frame);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        animController.emplace(info.animConfig, caster);
        for (const GateOfVodevorConfig& config : info.gates) gates.emplace_back(config, GetGateDependencies()).OnCast();
    }

private:
    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        // Relies on the controller that OnCast makes, so no update may come before the cast.
        animController->Update(dt);
    }

    GateOfVodevorDependencies GetGateDependencies() {
        return {this, character, projectileEventFrame, gateVfxEventFrame, startupProjectileVfxEventFrame};
    }

    Ref<EventFrame> projectileEventFrame, gateVfxEventFrame, startupProjectileVfxEventFrame;
    std::vector<GateOfVodevor> gates;
    std::optional<SkillAnimationController> animController;
};

// ---- Freezing shots

struct FreezingShotsInfo {
    RECORD(FreezingShotsInfo)
    FIELD(float, destructibleTime) = 0;
};

// The n-th shot brings the skill's n-th effect. Early ones pierce; late ones break, and shatter their target's ice.
class Monster3100Skill2 : public SkillWith<DefaultRangerSkill, FreezingShotsInfo> {
public:
    using SkillWith::SkillWith;

    // What counts is when a shot lands, not when it was launched: one fired early that hits after
    // destructibleTime breaks and shatters too. Only the first target in the list loses its ice;
    // an empty list or a null first entry ends the method.
    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& targets) override {
        SkillWith::OnProjectileHitTargetsForFirstTime(projectile, targets);
        if (!isDestructible || targets.empty() || !targets.front()) return;
        for (ModifierType type : cancelableModifierTypes)
            if (Ref<Modifier> ongoing = targets.front()->FindModifier(type)) targets.front()->RemoveModifier(ongoing);
    }

private:
    static constexpr std::array cancelableModifierTypes{ModifierType::Freeze};

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        // Stays set once it is set, and holds for all shots of the skill, those already in flight
        // included.
        if (Elapsed() >= info.destructibleTime) isDestructible = true;
    }

    bool ShouldDestroyProjectileOnTargetHit() override { return isDestructible; }

    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& frame) override {
        // The frame is registered before the base launches its projectiles, so it is known by the
        // time one of them brings its damage info to Apply.
        modifiers.Launched(frame);
        return SkillWith::OnLaunchProjectiles(frame);
    }

    void PostModifierInfoAddition(const Ref<EventFrame>& frame, const Ref<DamageInfo>& damageInfo) override {
        modifiers.Apply(frame, *damageInfo);
    }

    SeparateModifiers modifiers;
    bool isDestructible = false;
};

// ---- The vortex

struct VortexInfo {
    // For a caster facing right; angles are degrees.
    struct ProjectileConfig {
        RECORD(ProjectileConfig)
        FIELD(float, activateTime) = 0;
        FIELD(Vector2, offsetPos);
        FIELD(float, initialAngle) = 0;
        FIELD(float, initialRadius) = 0;
        FIELD(float, circularSpeed) = 0;
        FIELD(float, radiusSpeed) = 0;
    };

    RECORD(VortexInfo)
    FIELD(std::vector<ProjectileConfig>, projectiles);
};

// Copies of its last Damage frame wind round the place where the caster stood, through walls and ground.
class Monster3100SkillVortex : public SkillWith<DefaultRangerSkill, VortexInfo> {
public:
    using SkillWith::SkillWith;
    using ProjectileConfig = VortexInfo::ProjectileConfig;

    void AddEventFrame(const Ref<EventFrame>& frame) override {
        if (frame->Type() == EventType::Damage) damageFrame = frame;
        else SkillWith::AddEventFrame(frame);
    }

    void OnCast(const Ref<Character>& caster) override {
        SkillWith::OnCast(caster);
        // Kept from the cast, so that a caster who turns later does not reverse the winding of
        // shots still to come.
        startDirection = caster->FacingDirection();
        for (const ProjectileConfig& config : info.projectiles) {
            auto shot = EventFrame::CloneFromOtherDamageWithRangerProjectile(damageFrame);
            shot->SetFrame(config.activateTime);
            shot->damage->SetSpawnPosition(config.offsetPos);
            // Goes straight to the base: this class's own AddEventFrame would take the copy for a
            // new pattern and never let it play.
            SkillWith::AddEventFrame(shot);
            projectileConfigs[shot.Raw()] = &config;
        }
    }

private:
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        SkillWith::OnProjectileCreated(projectile, entity);
        // The frame that made the shot leads back to its config. A shot whose frame is not in the
        // map keeps the trajectory it has.
        auto mapped = projectileConfigs.find(SkillUtils::GetEventFrameOfProjectile(projectile).Raw());
        if (mapped == projectileConfigs.end()) return;
        auto spiral = Make<SpiralTrajectory>(GenerateTrajectoryConfig(*mapped->second));
        // The centre is set once, from where the caster stands when this shot is made, so he can
        // move on without dragging it along. Shots with different activateTime can therefore have
        // different centres.
        spiral->UpdateCenterPos(character->Position());
        projectile->SetTrajectory(spiral);
    }

    void OnProjectileFinishEvent(const Ref<Projectile>& projectile) override {
        SkillWith::OnProjectileFinishEvent(projectile);
        // The key is a bare address that keeps no frame alive, so it is dropped with its shot,
        // lest a later frame at the same address be given this config.
        projectileConfigs.erase(SkillUtils::GetEventFrameOfProjectile(projectile).Raw());
    }

    SpiralTrajectoryConfig GenerateTrajectoryConfig(const ProjectileConfig& config) const {
        // For a caster facing left, an initialAngle of 30 becomes 210, a circularSpeed of 90
        // becomes -90 and an offset x of 2 becomes -2. The radius and its speed do not depend on
        // facing.
        return {.initialAngle = startDirection > 0 ? config.initialAngle : config.initialAngle + 180,
                .initialRadius = config.initialRadius,
                .circularSpeed = config.circularSpeed * startDirection,
                .radiusSpeed = config.radiusSpeed,
                .offset = {config.offsetPos.x * startDirection, config.offsetPos.y}};
    }

    bool ShouldDestroyProjectileOnObstacleHit() override { return false; }
    bool ShouldPlayBeHitVfx() override { return false; }
    bool ShouldPlayImpactVfx() override { return false; }

    Ref<EventFrame> damageFrame;
    std::map<const EventFrame*, const ProjectileConfig*> projectileConfigs;
    float startDirection = 0;
};

// ---- The step

// Wherever its frames have taken him, he ends facing the nearest enemy.
class Monster3100SkillTeleport : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

    void OnFinish(const Ref<Character>& caster) override {
        constexpr float searchRadius = 99;
        // The base finishes first, and the turn is then judged from where he stands. An enemy at
        // exactly his own x makes him face left.
        DefaultMeleeSkill::OnFinish(caster);
        auto nearest = SkillUtils::FindTarget(environment, caster, searchRadius, AutoFindTargetMode::Nearest);
        if (nearest->Position().x > caster->Position().x) caster->SetFacingDirectionToRight();
        else caster->SetFacingDirectionToLeft();
    }
};

}

static const SkillClasses<Monster3100Skill1, Monster3100Skill2, Monster3100SkillVortex, Monster3100SkillTeleport>
    classes;

}
