// Orin's bolts, his dash and his first six skills.
#include "engine/render/particles.h"
#include "engine/core/guard.h"
#include "game/app/coroutiner.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/skills/projectiles/shots.h"
#include "game/battle/skills/projectiles/trajectories.h"
#include "game/fighters/generic/skill_parts.h"
#include <map>

namespace battle {

// ---- His bolts spark where they touch

class Character3Combo : public DefaultRangerSkill {
public:
    using DefaultRangerSkill::DefaultRangerSkill;

    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        DefaultRangerSkill::OnProjectileHitTargets(projectile, hitTargets);
        const Vector2 bolt = projectile->Position();
        for (const Ref<Character>& target : hitTargets) {
            // The contact is taken as half the collider's radius from the bolt's centre towards
            // the torso: with a radius of 0.4 and the target straight to the right, the spark
            // stands 0.2 to the right.
            const Vector2 toward = (Vector2(target->TorsoPosition()) - bolt).Normalized();
            SparkAt(bolt + toward * (projectile->GetCollider()->Radius() / 2));
        }
    }

protected:
    bool ShouldPlayBeHitVfx() override { return false; }
    bool ShouldPlayImpactVfx() override { return false; }

private:
    static void SparkAt(Vector3 contact) {
        ShowGizmo(Make<SphereShape>(contact, 0.1f, Color{1, 0, 0, 1}), 1);
        const auto spark = EffectPathIndex::BeingHitMonsterPath;
        SpawnEffect(HackToolsForEffector::Get()->GetEffectPath(spark), contact);
    }
};

// ---- Skills during which he is gone for a moment

struct VanishingInfo {
    RECORD(VanishingInfo)
    FIELD(float, invisibleStartTime) = 0;
    // Counted from invisibleStartTime: a start of 0.2 and a duration of 0.5 bring him back at the
    // first update from 0.7 on.
    FIELD(float, invisibleDuration) = 0;
};

template <class Info>
class VanishingSkill : public SkillWith<DefaultMeleeSkill, Info> {
public:
    using SkillWith<DefaultMeleeSkill, Info>::SkillWith;

protected:
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        const VanishingInfo& window = this->info;
        // isFinish must be tested too: Reappear clears isInvisible, and without the test the next
        // update would hide him again.
        if (this->Elapsed() >= window.invisibleStartTime && !isFinish && Once(isInvisible))
            this->character->TurnVisibility(false);
        if (this->Elapsed() >= window.invisibleStartTime + window.invisibleDuration) Reappear();
    }
    void OnEnd() override { Reappear(); }

private:
    // Called at every update after the window and at the end, but shows him only if this skill hid
    // him. In the arcane form the flag is cleared and he stays hidden.
    void Reappear() {
        isFinish = true;
        if (std::exchange(isInvisible, false) && !IsInArcaneForm()) this->character->TurnVisibility(true);
    }
    // A mind presses its buttons unchanged by the form, in which his own body stays hidden.
    bool IsInArcaneForm() const { return this->character->HasModifier(ModifierType::DarkArcane); }

    bool isInvisible = false, isFinish = false;
};

class Character3SkillDash : public VanishingSkill<VanishingInfo> {
public:
    using Extras = VanishingInfo;
    using VanishingSkill::VanishingSkill;

    // Only here, for the end of a skill takes its effects away.
    void OnFinish(const Ref<Character>& caster) override {
        VanishingSkill::OnFinish(caster);
        // An interrupted dash plays its first effect once more. If it was cut off before any
        // effect played, vfxFrame is empty and nothing is shown.
        if (IsInterrupted() && vfxFrame) PlayVfx(vfxFrame);
    }

protected:
    void PlayVfx(const Ref<EventFrame>& ef) override {
        DefaultMeleeSkill::PlayVfx(ef);
        if (!vfxFrame) vfxFrame = ef;
    }

private:
    Ref<EventFrame> vfxFrame;
};

// ---- Static Field

class Character3Skill1 : public DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;

protected:
    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        projectile->SetTrajectory(Make<StandStillTrajectory>());
    }
};

// ---- A grid before him, on whose cells spheres stand

struct GridsInfo {
    RECORD(GridsInfo)
    FIELD(Vector2, originOffset);  // its lower corner, for a caster facing right
    FIELD(Vector2, size);
    // Columns in x and rows in y. Both should be whole numbers above 0, for UnitLength divides by
    // them as they are while the loops use them cut to ints.
    FIELD(Vector2, columnRow);
    FIELD(int, sphereCount) = 0;
    FIELD(bool, randomPositionInsideCircle) = false;
    FIELD(float, circleRadius) = 0;
    // The scale of a ball strays by up to this on either side of 1: 0.2 gives 0.8 to 1.2.
    FIELD(float, deltaScaleFactorForSphere) = 0;
    FIELD(float, delayRange) = 0;
    FIELD(float, delayRangeLightning) = 0;
    FIELD(float, lightningTimeToLive) = 0;  // the drawn delay and the ball's are taken off

    int Columns() const { return int(columnRow.x); }
    int Rows() const { return int(columnRow.y); }
    Vector2 UnitLength() const { return {size.x / columnRow.x, size.y / columnRow.y}; }
    // The middle of the cell's row: with rows 1.5 high and an offset of 0.5, row 1 lies at 1.5 *
    // 1.5 + 0.5 = 2.75.
    float HeightOf(Vector2 cell) const { return UnitLength().y * (cell.y + 0.5f) + originOffset.y; }

    // Cells run column by column, from the left and from the bottom up. Character3Skill5 relies on
    // this order for its shots.
    std::vector<Vector2> Cells() const {
        std::vector<Vector2> cells;
        for (int column = 0; column < Columns(); ++column)
            for (int row = 0; row < Rows(); ++row) cells.push_back({float(column), float(row)});
        return cells;
    }

    Vector2 DrawPlaceIn(Vector2 cell, bool facesLeft) const {
        // Facing left mirrors the grid's rectangle, not its columns: an offset of 1 and a width of
        // 6 cover 1 to 7 on the right and -7 to -1 on the left, and column 0 is still the
        // leftmost. The place is relative to the caster.
        const float left = facesLeft ? -originOffset.x - size.x : originOffset.x;
        Vector2 place{left + (cell.x + 0.5f) * UnitLength().x, HeightOf(cell)};
        if (randomPositionInsideCircle) place += BattleUtils::InsideUnitCircle() * circleRadius;
        return place;
    }

    void DrawSizeOfBall(const Ref<GameObject>& sphere) const {
        auto ball = sphere->FindDeep("ball");
        if (!ball) return;
        const float sign = BattleUtils::RandomHit(0.5f) ? 1 : -1;
        const float scale = 1 + BattleUtils::RandomRange(0.0f, deltaScaleFactorForSphere) * sign;
        ball->SetLocalScale({scale, scale, scale});
    }
};

struct Character3Skill2Info {
    RECORD(Character3Skill2Info)
    FIELD(GridsInfo, gridsInfo);
};

// Storm Garden. Its one sphere frame lists an effect for each height, marked by a VfxLength. The first child of such
// an effect holds the ball, then the lightning, which waits for the hitbox.
class Character3Skill2 : public DefaultMeleeSkill {
public:
    using Extras = Character3Skill2Info;

    explicit Character3Skill2(const Dependencies& dependencies) : DefaultMeleeSkill(dependencies) {
        Guard(LogLevel::Error, [this] { grid = skillConfig->Extras<Extras>().gridsInfo; });
    }
    bool IsInterruptibleWhileChanneling() const override { return true; }

protected:
    std::vector<VfxToPlay> ListAllVfxToPlay(const Ref<EventFrame>& ef) override {
        std::vector<VfxToPlay> effects;
        if (!TagOf<VfxLength>(*ef)) {
            for (const Ref<GameObject>& prefab : ef->vfx->vfxPrefabs) effects.push_back({int(effects.size()), prefab});
            // Plain effects are numbered from 0 in each frame. Moving id on keeps the spheres sown
            // later clear of them: after two effects, 0 and 1, the first sphere gets 3.
            id += int(effects.size());
            return effects;
        }
        const PrefabsById sown = SowSpheres(ef->vfx->vfxPrefabs);
        // cellsById keeps the spheres of the whole cast, sown only those of this frame, so a
        // second frame of spheres finds the first one's ids missing and raises the error.
        for (const auto& [sphere, cell] : cellsById) {
            if (!sown.contains(sphere)) Raise(ErrorKind::MissingKey, "A cast can show only one frame of spheres");
            effects.push_back({sphere, sown.at(sphere)});
        }
        return effects;
    }

    void OnVfxPlayed(const Ref<EventFrame>&, int vfxId, const Ref<GameObject>& vfx) override {
        if (!cellsById.contains(vfxId)) return;
        // The grid is measured from the ground under him, so the effect is set there, even if he
        // is in the air, and only its holder moves to the cell.
        vfx->SetPosition(BattleUtils::ClampPositionToGround(character->Position()));
        const Ref<GameObject> holder = vfx->Child(0);
        holder->SetLocalPosition(grid.DrawPlaceIn(cellsById.at(vfxId), character->FacesLeft()));
        grid.DrawSizeOfBall(vfx);
        const float delay = BattleUtils::RandomRange(0.0f, grid.delayRange);
        for (auto& system : holder->Child(0)->AllBelow<ParticleSystem>()) system->startDelay = delay;
        // Once the hitbox exists there is nothing to wait for, and the lightning plays with the
        // effect.
        if (isProjectileCreated) return;
        heldBack.push_back({PlayedVfx(), holder->Child(1)->AllBelow<ParticleSystem>(), delay});
        for (auto& system : heldBack.back().systems) system->Stop();
    }

    void OnProjectileCreated(const Ref<Projectile>&) override {
        isProjectileCreated = true;
        for (const Lightning& lightning : heldBack) Release(lightning);
    }

private:
    using Prefabs = std::vector<Ref<GameObject>>;
    using PrefabsById = std::map<int, Ref<GameObject>>;
    struct Lightning {
        Ref<LentEffect> sphere;
        std::vector<Ref<ParticleSystem>> systems;
        float ballDelay;
    };

    // One in each column, then the rest anywhere.
    PrefabsById SowSpheres(const Prefabs& prefabs) {
        PrefabsById sown;
        std::vector<Vector2> free = grid.Cells();
        if (grid.sphereCount > std::ssize(free)) LogError("Char3Skill2: Sphere count is greater than cell count");
        // cell is passed by value because it can be an element of free, which the erase below
        // shifts. A failed call, without a prefab or on a taken cell, uses up no id.
        auto sow = [&](Vector2 cell) {
            Ref<GameObject> prefab = FindVfxOfLength(grid.HeightOf(cell), prefabs);
            if (!prefab || std::erase(free, cell) == 0) return;
            sown[id] = prefab;
            cellsById[id++] = cell;
        };
        // The upper bound of RandomRangeInteger is left out, as the index into free requires. Five
        // spheres on three columns put one in each and two in any free cells.
        for (int column = 0; column < std::min(grid.sphereCount, grid.Columns()); ++column)
            sow({float(column), float(BattleUtils::RandomRangeInteger(0, grid.Rows()))});
        // Counts from what was really sown, so a column that failed is made up for here. left
        // falls at each try, which ends the loop even if no prefab fits.
        for (int left = grid.sphereCount - int(sown.size()); left > 0 && !free.empty(); --left)
            sow(free[std::size_t(BattleUtils::RandomRangeInteger(0, int(free.size())))]);
        return sown;
    }

    static Ref<GameObject> FindVfxOfLength(float length, const Prefabs& prefabs) {
        Ref<GameObject> closest;
        float least = FLT_MAX;
        for (const Ref<GameObject>& prefab : prefabs) {
            auto made = prefab->Get<VfxLength>();
            // Prefabs without a VfxLength are passed over, and of two equally close the later
            // wins. For a height of 2.75 a length of 3 beats one of 2; without any VfxLength the
            // result is empty.
            if (!made || std::abs(made->length - length) > least) continue;
            least = std::abs(made->length - length);
            closest = prefab;
        }
        return closest;
    }

    void Release(const Lightning& lightning) const {
        const float delay = BattleUtils::RandomRange(0.0f, grid.delayRangeLightning);
        if (!lightning.sphere->IsShowing()) return;
        for (const Ref<ParticleSystem>& system : lightning.systems) {
            system->Stop();
            system->startDelay = delay;
            // What is left after both delays: 2 seconds to live, 0.3 for the lightning and 0.5 for
            // the ball leave 1.2. lightningTimeToLive must exceed the sum of both delay ranges for
            // this to stay above 0.
            system->duration = grid.lightningTimeToLive - delay - lightning.ballDelay;
            system->Play();
        }
    }

    GridsInfo grid;
    std::map<int, Vector2> cellsById;
    int id = 1;
    bool isProjectileCreated = false;
    std::vector<Lightning> heldBack;
};

// ---- Twin Gates. The frame of the gate must come before those of the hitboxes and explosions.

class Character3Skill4Gate : public Component {
    RECORD(Character3Skill4Gate, Component)
};
class Character3Skill4GateExplosion1 : public Component {
    RECORD(Character3Skill4GateExplosion1, Component)
};
class Character3Skill4GateExplosion2 : public Component {
    RECORD(Character3Skill4GateExplosion2, Component)
};
static Registered<Character3Skill4Gate, Character3Skill4GateExplosion1, Character3Skill4GateExplosion2> marks;

struct Character3Skill4Info : VanishingInfo {
    RECORD(Character3Skill4Info, VanishingInfo)
    FIELD(float, offsetXAxisFallingFromGate) = 0;           // isn't read
    FIELD(float, timeInSecondsUntilReachBiggestShape) = 0;  // an explosion then takes its gate away
    FIELD(float, delayGate2InSeconds) = 0;
    FIELD(float, mapLeftPadding) = 0;
    FIELD(float, mapRightPadding) = 0;
};

class Character3Skill4 : public VanishingSkill<Character3Skill4Info> {
public:
    using Extras = Character3Skill4Info;
    using VanishingSkill::VanishingSkill;

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        // Works out at the cast where he will come down, from frames that haven't played yet,
        // because OpenGates needs the place for the second gate.
        const Vector3 passage(ForwardDistance() * caster->FacingDirection(), 0, 0);
        casterPosAfterTeleport = ClampToMap(caster->Position() + passage);
    }

protected:
    void OnVfxPlayed(const Ref<EventFrame>& ef, int, const Ref<GameObject>& vfx) override {
        if (vfx->Get<Character3Skill4Gate>()) OpenGates(ef->vfx->vfxPrefab);
        if (vfx->Get<Character3Skill4GateExplosion1>()) Burst(gate1, vfx);
        if (vfx->Get<Character3Skill4GateExplosion2>()) Burst(gate2, vfx);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        if (++projectilesCount > 2) return;
        const Gate& gate = projectilesCount == 1 ? gate1 : gate2;
        // The first projectile stands at gate1 and the second at gate2; later ones keep their own
        // trajectory. The second is also moved at once, instead of waiting for its trajectory to
        // do it.
        projectile->SetTrajectory(Make<StandstillTrajectory>(gate.position));
        if (projectilesCount == 2) projectile->SetPosition(gate.position);
    }

    void OnEnd() override {
        VanishingSkill::OnEnd();
        // The second gate was obtained by this class, not played by the base skill, so it is ended
        // here.
        EndEffect(gate2.effect);
    }

private:
    struct Gate {
        Vector3 position;
        Ref<LentEffect> effect;
    };

    // The first jump counts up to its top, in place of all moves before it.
    float ForwardDistance() const {
        float distance = 0;
        bool hasJumped = false;
        for (const Ref<EventFrame>& ef : PendingEventFrames()) {
            if (ef->move) distance += ef->move->distance;
            if (!ef->jump || !Once(hasJumped)) continue;
            const float rising = ef->jump->durationReachMaxHeight;
            // A move of 1, then a jump of 6 that rises for 0.4 and lands for 0.6, give 6 * 0.4 =
            // 2.4; the move is dropped. Moves after the jump are added again.
            distance = ef->jump->distance * ShareOf(rising, rising + ef->jump->durationLandGround);
        }
        return distance;
    }

    Vector3 ClampToMap(Vector3 position) const {
        position.x = std::min(position.x, environment->MostRightOfMap() - info.mapRightPadding);
        // The left edge is applied last, so it wins if the paddings leave no room between them.
        position.x = std::max(position.x, environment->MostLeftOfMap() + info.mapLeftPadding);
        return position;
    }

    void OpenGates(const Ref<GameObject>& prefab) {
        gate1 = {ClampToMap(PlayedVfx()->object->Child(0)->Position()), PlayedVfx()};
        gate1.effect->object->Child(0)->SetPosition(gate1.position);
        // Takes the landing x worked out in OnCast, already inside the map, and the height and
        // depth of the first gate.
        gate2 = {{casterPosAfterTeleport.x, gate1.position.y, gate1.position.z},
                 Make<LentEffect>(environment->ObtainSceneObject(prefab))};
        gate2.effect->object->Child(0)->SetPosition(gate2.position);
        gate2.effect->object->SetActive(false);
        app::VORNCoroutiner::StartCoroutine(ShowAfter(info.delayGate2InSeconds, gate2.effect));
    }

    void Burst(const Gate& gate, const Ref<GameObject>& explosion) const {
        explosion->Child(0)->SetPosition(gate.position);
        app::VORNCoroutiner::StartCoroutine(ReturnAfter(info.timeInSecondsUntilReachBiggestShape, gate.effect));
    }

    // Static and with its own reference to the gate, so it can run on after the skill is gone. The
    // gate may have been ended meanwhile, hence the test after the wait.
    static Routine ShowAfter(float seconds, Ref<LentEffect> gate) {
        co_yield Seconds{seconds};
        if (gate && gate->IsShowing()) gate->object->SetActive(true);
    }
    static Routine ReturnAfter(float seconds, Ref<LentEffect> gate) {
        co_yield Seconds{seconds};
        EndEffect(gate);
    }

    Vector3 casterPosAfterTeleport;
    Gate gate1, gate2;
    int projectilesCount = 0;
};

// ---- Spheres that stay until their time is up, whatever they touch

template <class Info>
class LastingSpheres : public SkillWith<DefaultRangerSkill, Info> {
public:
    using SkillWith<DefaultRangerSkill, Info>::SkillWith;

protected:
    virtual void Steer(const Ref<Projectile>& sphere, const Ref<GameObject>& model) = 0;

    bool ShouldDestroyProjectileOnTargetHit() override { return false; }
    bool ShouldDestroyProjectileOnObstacleHit() override { return false; }
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override {
        if (auto shot = Cast<DefaultRangerProjectile>(projectile))
            shot->SetDestroyVfxPositioning(DefaultRangerProjectile::DestroyVfxPositioning::AtProjectileCenter);
        Steer(projectile, ModelOf(entity));
    }
};

struct Character3Skill5Info : Character3Skill2Info {
    RECORD(Character3Skill5Info, Character3Skill2Info)
    FIELD(std::string, onAirAnimation);
};

// Lattice of Sparks. Shots beyond the last cell begin the grid anew.
class Character3Skill5 : public LastingSpheres<Character3Skill5Info> {
public:
    using Extras = Character3Skill5Info;
    using LastingSpheres::LastingSpheres;

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        if (!caster->IsOnGround()) caster->PlayAnimation(info.onAirAnimation);
    }

protected:
    void Steer(const Ref<Projectile>& sphere, const Ref<GameObject>& model) override {
        // Without cells the remainder below would divide by zero; the sphere then keeps the path
        // it came with.
        if (cells.empty()) return;
        const bool facesLeft = character->FacesLeft();
        const std::size_t turn = count++ % cells.size();
        // Cells run from left to right whichever way he faces, so the list is walked backwards
        // when he faces left, and the column nearest him still comes first. Of 6 cells, the first
        // shot takes cell 0 facing right and cell 5 facing left.
        const Vector2 cell = cells[facesLeft ? cells.size() - 1 - turn : turn];
        // Measured from his own position, in the air too, not from the ground as in
        // Character3Skill2.
        const Vector2 position = Vector2(character->Position()) + info.gridsInfo.DrawPlaceIn(cell, facesLeft);
        Log("Projectile pos {} {}", position.x, position.y);
        sphere->SetTrajectory(Make<StandstillTrajectory>(Vector3(position)));
        info.gridsInfo.DrawSizeOfBall(model);
    }

private:
    const std::vector<Vector2> cells = info.gridsInfo.Cells();
    std::size_t count = 0;
};

class StandStillIfHitWallTrajectory : public Projectile::Trajectory {
public:
    StandStillIfHitWallTrajectory(float flyDuration, float mostLeft, float mostRight, float projectileRadius)
        : flyDuration(flyDuration), mostLeft(mostLeft), mostRight(mostRight), projectileRadius(projectileRadius) {}

    void Update(float dt, const Ref<Projectile>& projectile, Vector3 position) override {
        elapsed += dt;
        // While it flies, the place given is kept inside the map and remembered; afterwards the
        // given places are ignored and the last one holds. If the first update is already past
        // flyDuration, the sphere stays where that update finds it.
        if (elapsed < flyDuration) previousPos = InsideMap(position);
        else if (!previousPos) previousPos = position;
        projectile->SetPosition(*previousPos);
    }

private:
    Vector3 InsideMap(Vector3 position) const {
        // The radius keeps the whole sphere inside: with the edge at 10 and a radius of 0.5, an x
        // of 9.8 becomes 9.5.
        if (position.x + projectileRadius > mostRight) position.x = mostRight - projectileRadius;
        else if (position.x - projectileRadius < mostLeft) position.x = mostLeft + projectileRadius;
        return position;
    }

    float flyDuration, mostLeft, mostRight, projectileRadius;
    float elapsed = 0;
    std::optional<Vector3> previousPos;
};

struct Character3Skill6Info {
    RECORD(Character3Skill6Info)
    FIELD(float, sphereRadius) = 0;
    FIELD(float, flyDuration) = 0;
};

// Drifting Suns
class Character3Skill6 : public LastingSpheres<Character3Skill6Info> {
public:
    using Extras = Character3Skill6Info;
    using LastingSpheres::LastingSpheres;

protected:
    void Steer(const Ref<Projectile>& sphere, const Ref<GameObject>&) override {
        // Each sphere gets its own trajectory, for the elapsed time and the remembered place
        // belong to one flight.
        sphere->SetTrajectory(Make<StandStillIfHitWallTrajectory>(info.flyDuration, environment->MostLeftOfMap(),
                                                                  environment->MostRightOfMap(), info.sphereRadius));
    }
};

static const SkillClasses<Character3Combo, Character3SkillDash, Character3Skill1, Character3Skill2, Character3Skill4,
                          Character3Skill5, Character3Skill6>
    classes;

}
