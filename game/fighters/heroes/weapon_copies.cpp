// Brann's Flying Blades and Earthsplitter: copies of his weapon appear, grow and fly. They only show what the skill's
// hit boxes do.
#include "engine/core/log.h"
#include "engine/render/model.h"
#include "game/app/coroutiner.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/modifiers/on_hit_infos.h"
#include "game/fighters/generic/skill_parts.h"
#include "game/fighters/templates/hero_templates.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/ui_services/utils.h"

namespace battle {
namespace {

constexpr float mapMargin = 2;
// The first skill's copies turn for this long before they fly; the second skill passes 0 and has
// them aimed at once.
constexpr float turnSeconds = 0.05f;

float InsideMap(Environment& environment, float x) { return SkillUtils::ClampXByMap(x, mapMargin, environment); }

// Works for heroes whose cached template arguments are a main character's. With no weapon worn the
// result is 0, which the callers look up like any other id.
int WornVisualId(const Ref<Entity>& hero) {
    auto args = Cast<MainCharacterTemplateArgs>(hero->GetComponent<CacheTemplateArgsComponent>()->args);
    auto weapon =
        items::EquipmentTools::GetEquipmentEquippedInSlot(*args->MainCharacterData, items::EquipmentType::WEAPON);
    return weapon ? weapon->configId->visualId : 0;
}

const WeaponVfxInfo* FindLook(const std::vector<WeaponVfxInfo>& looks, int visualId) {
    auto found = std::ranges::find(looks, visualId, &WeaponVfxInfo::visualId);
    return found == looks.end() ? nullptr : &*found;
}

// A name that is not found is tried once more as "weapon", and the test at the end stops the
// recursion there. A null result is allowed: the copy then flies as an effect without a mesh.
Ref<Surface> WeaponOf(const Character& caster, std::string_view name) {
    for (auto& surface : caster.SceneObject()->AllBelow<Surface>())
        if (surface->Enabled() && surface->gameObject->name == name) return surface;
    return name == "weapon" ? nullptr : WeaponOf(caster, "weapon");
}

// One copy, from its waiting to the end of its flight. Unturned it points to the left or to the right.
struct Tracker {
    std::string effectPath;
    Ref<Surface> weapon;
    ProjectileMovementInfo movement;
    Vector2 spawnPos, destination;
    bool pointsLeft;
    float turnTime;  // 0: it is aimed from the start

    float elapsed = 0, elapsedScale = 0, elapsedRotation = 0, elapsedFlying = 0;
    bool isFinish = false;
    Ref<GameObject> vfxContainer{};
    Ref<LentEffect> vfx{};

    // Runs a copy through waiting, growing, standing by, turning and flying. With 0.2 to appear,
    // 0.3 to scale and 0.1 to stand by, it turns from 0.6 on, and a turnTime of 0.05 starts the
    // flight at 0.65. Each phase has its own test, so one long step can touch several.
    void Update(Environment& environment, float dt) {
        if (isFinish) return;
        elapsed += dt;
        if (elapsed < movement.AppearTime()) return;
        if (!vfxContainer) SpawnVfx(environment);
        if (elapsedScale <= movement.ScaleTime()) {
            elapsedScale += dt;
            vfxContainer->SetLocalScale(
                Lerp(movement.scaleFrom, movement.scale, ShareOf(elapsedScale, movement.ScaleTime())));
        }
        const float ready = movement.AppearTime() + movement.ScaleTime() + movement.StandbyTime();
        if (elapsed >= ready && elapsedRotation < turnTime) Turn(ShareOf(elapsedRotation += dt, turnTime));
        if (elapsed >= ready + turnTime) Fly(dt);
    }

    void SpawnVfx(Environment& environment) {
        vfxContainer = GameObject::New("vfxContainer");
        auto holder = GameObject::New("vfxWeaponContainer", vfxContainer);
        holder->SetLocalEulerAngles({0, 0, pointsLeft ? 90.0f : -90.0f});
        if (weapon) CopyWeapon(holder);
        vfx = LentEffect::Of(environment, effectPath);
        vfx->AttachTo(vfxContainer);
        vfx->object->SetLocalScale(movement.scale);
        if (!pointsLeft) vfx->Flip();
        vfxContainer->SetPosition(spawnPos);
        vfxContainer->SetLocalScale(movement.scaleFrom);
        // Update skips the turn when turnTime is 0, so the aim is set here.
        if (turnTime == 0) Turn(1);
    }

    void CopyWeapon(const Ref<GameObject>& holder) const {
        auto copy = GameObject::New("vfxWeapon", holder);
        const Vector3 middle = weapon->mesh->bounds.Center();
        copy->SetLocalScale(movement.scale);
        // Puts the middle of the mesh on the holder's origin, so that the copy turns about its
        // centre: a middle of (0.5, 2) at scale 2 needs a shift of (-1, -4).
        copy->SetLocalPosition({-middle.x * movement.scale.x, -middle.y * movement.scale.y, 0});
        auto renderer = copy->Add<MeshRenderer>();
        renderer->mesh = weapon->mesh;
        renderer->materials = weapon->materials;
        renderer->drawOrder = 2;
    }

    void Turn(float share) const {
        // A copy that points left already lies at 180 degrees, so these are taken off, and the
        // remainder picks the shorter way round: a heading of -170 gives -350 and then 10.
        const float aim = std::remainder(AngleOf(destination - spawnPos) - (pointsLeft ? 180 : 0), 360.0f);
        // Starts from the present angle, not from the first one, so it closes in faster than the
        // share grows: from 0 towards 40, shares of 0.4, 0.8 and 1 give 16, 35.2 and 40.
        vfxContainer->SetLocalEulerAngles({0, 0, Lerp(vfxContainer->LocalEulerAngles().z, aim, share)});
    }

    void Fly(float dt) {
        elapsedFlying += dt;
        // Comes before the division, so a FlyTime of 0 ends the flight at once.
        if (elapsedFlying >= movement.FlyTime()) return Remove();
        vfxContainer->SetPosition(Lerp(spawnPos, destination, elapsedFlying / movement.FlyTime()));
    }

    // Can be called for a copy that has yet to appear or is removed already, hence the test of the
    // container. The effect hangs in that container, so it is ended first.
    void Remove() {
        isFinish = true;
        EndEffect(vfx);
        if (vfxContainer) vfxContainer->Destroy();
    }
};

}

// ---- From around him to a place ahead, where they also drive whom they hit

struct Character1Skill6Info {
    RECORD(Character1Skill6Info)
    FIELD(float, knockbackValueFrom) = 0;  // beyond that place
    FIELD(float, knockbackValueTo) = 0;
    FIELD(std::vector<WeaponVfxInfo>, weaponVfxInfos);
    // Needs one entry at least: the first sets the place to which those who are hit are driven.
    FIELD(std::vector<ProjectileMovementInfo>, projectileMovementInfos);
};

class Character1Skill6Trajectory : public Projectile::Trajectory {
public:
    explicit Character1Skill6Trajectory(Ref<Environment> environment) : environment(std::move(environment)) {}
    void Update(float, const Ref<Projectile>& projectile, Vector3 place) override {
        projectile->SetPosition({InsideMap(*environment, place.x), place.y, place.z});
    }

private:
    Ref<Environment> environment;
};

class Character1Skill6 : public SkillWith<DefaultMeleeSkill, Character1Skill6Info> {
public:
    using SkillWith::SkillWith;

    // The place for the knockback is fixed from where the caster stands now; the copies work out
    // theirs in MakeCopies, in the first pass of the loop.
    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        destination = Ahead(info.projectileMovementInfos.at(0));
        app::VORNCoroutiner::StartCoroutine(Loop(Ref(this)));
    }

protected:
    Projectiles OnLaunchProjectiles(const Ref<EventFrame>& ef) override {
        // Recorded before the launch, so that the frame is known when its hits reach blows.Apply.
        blows.Launched(ef);
        return DefaultMeleeSkill::OnLaunchProjectiles(ef);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile) override {
        projectile->SetTrajectory(Make<Character1Skill6Trajectory>(environment));
    }

    void OnVfxPlayed(const Ref<EventFrame>&, int, const Ref<GameObject>& vfx) override {
        // The clamp is measured on the effect's first child, but the whole effect is moved: with
        // the limit at 10 and the child at 11.5 it shifts by -1.5.
        const float x = vfx->Child(0)->Position().x;
        vfx->SetPosition(vfx->Position() + Vector3(InsideMap(*environment, x) - x, 0, 0));
    }

    void PostModifierInfoAddition(const Ref<EventFrame>& ef, const Ref<DamageInfo>& hit) override {
        const float beyond = BattleUtils::RandomRange(info.knockbackValueFrom, info.knockbackValueTo);
        // A target at 3 with the destination at 7 is 4 away; with 1.5 drawn as the way beyond, its
        // knockback covers 5.5.
        const float away = std::abs(destination.x - ModelOf(hit->target)->Position().x);
        for (auto* knockback : hit->All<DefaultKnockBackInfo>()) knockback->dashInfo.distance = away + beyond;
        blows.Apply(ef, *hit);
    }

private:
    // The copies move with the pictures, and fly on after an interrupt.
    static Routine Loop(Ref<Character1Skill6> skill) {
        // Copies may outlast HasEnded until each has flown, but IsFinish cuts them off and they
        // are removed below. With no copies all_of is true, so the loop stops as soon as the skill
        // has ended.
        do {
            co_yield EndOfFrame{};
            if (!skill) co_return;
            if (skill->IsFinish()) break;
            skill->OnLoop(Time::Delta());
        } while (!skill->HasEnded() || !std::ranges::all_of(skill->trackers, &Tracker::isFinish));
        for (auto& tracker : skill->trackers) tracker.Remove();
    }

    void OnLoop(float dt) {
        if (trackers.empty()) MakeCopies();
        for (auto& tracker : trackers) tracker.Update(*environment, dt);
    }

    void MakeCopies() {
        auto* look = FindLook(info.weaponVfxInfos, WornVisualId(EntityOf(character)));
        if (!look)
            return LogError("Character1Skill6: Missing weapon vfx info of visual id: '{}'",
                            WornVisualId(EntityOf(character)));
        for (auto& movement : info.projectileMovementInfos)
            trackers.push_back({look->vfxPrefabPath, WeaponOf(*character, "weapon"), movement,
                                Vector2(character->Position()) + character->Mirrored(movement.appearPositionOffset),
                                Ahead(movement), character->FacesLeft(), turnSeconds});
    }

    Vector2 Ahead(const ProjectileMovementInfo& movement) const {
        const Vector2 place = Vector2(character->Position()) + character->Mirrored(movement.flyDestinationOffset);
        return {InsideMap(*environment, place.x), place.y};
    }

    std::vector<Tracker> trackers;
    SeparateModifiers blows;
    Vector2 destination;
};

// ---- From a fan into its middle, in no order

struct Character1Skill6Version2Info {
    RECORD(Character1Skill6Version2Info)
    FIELD(std::vector<WeaponVfxInfo>, weaponVfxInfos);
    FIELD(Vector2, centerOffset);
    FIELD(float, radius) = 1;
    FIELD(int, count) = 0;  // one at least
    FIELD(float, angle) = 0;
    FIELD(int, intervalInFrames) = 0;
    FIELD(int, appearFrame) = 0;
    FIELD(int, scaleDurationInFrames) = 0;
    FIELD(Vector3, scaleFrom);
    FIELD(int, standbyDurationInFrames) = 0;
    FIELD(int, flyDurationInFrame) = 0;
    FIELD(Vector3, scaleTo) = Vector3(1, 1, 1);
};

class Character1Skill6Version2 : public SkillWith<DefaultMeleeSkill, Character1Skill6Version2Info> {
public:
    using SkillWith::SkillWith;

    // From the fan's left end to its right one.
    static std::vector<Vector2> GenerateSpawnPos(Vector2 center, float radius, int count, float angle) {
        std::vector<Vector2> points;
        for (int i = 0; i < std::max(count, 1); ++i) {
            // With 5 points and an angle of 120 the directions are 150, 120, 90, 60 and 30
            // degrees. The first point is set apart, since a count of 1 would divide by 0.
            const float turned = i == 0 ? 0 : angle / float(count - 1) * float(i);
            points.push_back(center + DirectionAt(90 + angle / 2 - turned) * radius);
        }
        return points;
    }

protected:
    // These copies are driven by the skill's own updates and not by a coroutine, so OnEnd has to
    // clear away those still in flight.
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        if (Once(hasBegun)) MakeCopies();
        for (auto& tracker : trackers) tracker.Update(*environment, dt);
    }

    void OnEnd() override {
        for (auto& tracker : trackers) tracker.Remove();
    }

private:
    void MakeCopies() {
        const Vector2 center = Vector2(character->Position()) + character->Mirrored(info.centerOffset);
        auto points = GenerateSpawnPos(center, info.radius, info.count, info.angle);
        // Just the places are shuffled; the times still rise evenly, so the copies appear at a
        // steady pace.
        ui_services::Utils::Shuffle(points);
        auto* look = FindLook(info.weaponVfxInfos, WornVisualId(EntityOf(character)));
        if (!look) return;
        ProjectileMovementInfo movement{.appearFrame = info.appearFrame,
                                        .scaleDurationInFrames = info.scaleDurationInFrames,
                                        .scaleFrom = info.scaleFrom,
                                        .standbyDurationInFrames = info.standbyDurationInFrames,
                                        .flyDurationInFrame = info.flyDurationInFrame,
                                        .scale = info.scaleTo};
        for (Vector2 point : points) {
            trackers.push_back({look->vfxPrefabPath, WeaponOf(*character, "polySurface3"), movement, point, center,
                                point.x >= center.x, 0});
            // Each tracker holds its own movement, so this delays the later ones alone: from 10
            // with an interval of 3 they appear at frames 10, 13 and 16.
            movement.appearFrame += info.intervalInFrames;
        }
    }

    std::vector<Tracker> trackers;
    bool hasBegun = false;
};

static const SkillClasses<Character1Skill6, Character1Skill6Version2> classes;

}
