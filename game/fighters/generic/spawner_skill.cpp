/*
 * Summons minions one after another while the skill is updated. SpawnMonster notes a fired frame
 * as a brood, UpdateSpawn works out how many of its minions are due, and Spawn picks a place,
 * shows the announcing effect there and starts a coroutine that waits and then asks the spawner
 * for the monster. Once that monster exists, it is welcomed and passed to the OnSpawn hook.
 */
#include "game/fighters/generic/spawner_skill.h"
#include "engine/core/guard.h"
#include "game/app/coroutiner.h"
#include "game/battle/skills/actions/spawner.h"
#include "game/battle/skills/core/skill_effects.h"
#include "game/battle/skills/core/skill_utils.h"

namespace battle {

// The parameters are taken by value because a coroutine keeps them across its wait; references to
// locals of Spawn would dangle by then.
static Routine SpawnLater(Ref<MonsterSpawner> spawner, Payload<SpawnMonster> minions, Vector2 place,
                          MonsterSpawner::OnSpawnSuccess onSpawnSuccess) {
    co_yield Seconds{minions->spawnDelay};
    if (spawner) spawner->Spawn(minions->spawnMonsterId, place.x, place.y, onSpawnSuccess);
}

DefaultSpawnerSkill::DefaultSpawnerSkill(const Dependencies& given)
    : Skill(given.buffFactory, given.environment, given.monsterSpawner, given.Durations()), dependencies(given) {}

void DefaultSpawnerSkill::OnCast(const Ref<Character>& caster) {
    Skill::OnCast(caster);
    const std::string& clip = dependencies.skillData.skillConfig->animationName;
    if (!clip.empty()) caster->PlayAnimation(clip);
}

void DefaultSpawnerSkill::SpawnMonster(const Ref<EventFrame>& ef) {
    // A frame that fires again restarts its brood from zero instead of adding a second one.
    auto known = std::ranges::find_if(broods, [&](const Brood& brood) { return brood.ef == ef; });
    (known != broods.end() ? *known : broods.emplace_back()) = {ef, Elapsed(), 0};
}

void DefaultSpawnerSkill::UpdateSpawn(float) {
    for (Brood& brood : broods) {
        const auto& minions = *brood.ef->spawnMonster;
        // A loop, so that a long tick catches up: with an interval of 0.5 and 1.2 seconds gone,
        // the minions due at 0, 0.5 and 1 have all been started. An interval of 0 starts the whole
        // brood at once.
        while (brood.spawnCount < minions.spawnMonsterCount &&
               Elapsed() - brood.spawnTime >= minions.interval * float(brood.spawnCount)) {
            Spawn(brood.ef);
            ++brood.spawnCount;
        }
    }
}

void DefaultSpawnerSkill::Spawn(const Ref<EventFrame>& ef) {
    const auto& minions = *ef->spawnMonster;
    Vector2 anchor = minions.coordinateOrigin == CoordinateOrigin::CasterPosition
                         ? Vector2(Caster()->Position())
                         : SkillUtils::GetMapCenterPosition(environment);
    Vector2 base = anchor + Caster()->Mirrored(minions.offsetPosition);
    float destinationX = SkillUtils::RandomAmplitude(base.x, minions.spawnXAxisAmplitude, minions.spawnXAxisDensity);
    float height = SkillUtils::RandomAmplitude(base.y, minions.spawnYAxisAmplitude, minions.spawnYAxisDensity);
    // A jumping minion starts at the base point and gets the drawn x as its destination; any other
    // appears at the drawn x. The height is drawn for both.
    Vector2 place{minions.onSpawnMovementType == OnSpawnMovementType::Jump ? base.x : destinationX, height};
    place.x = SkillUtils::ClampXByMap(place.x, minions.padding, *environment);  // inside a wall none could reach him

    if (minions.minionVfxPrefab)
        Guard(LogLevel::Error, [&] { environment->ObtainSceneObject(minions.minionVfxPrefab)->SetPosition(place); });
    actions::Arrival arrival{place.x, destinationX, height};
    auto welcome = [this, ef, arrival](const Ref<GameObject>& minion, int) {
        // Welcome comes first, so an OnSpawn override meets a minion that has already been through
        // it.
        actions::Welcome(minion, *ef->spawnMonster, arrival);
        OnSpawn(ef, minion);
    };
    app::VORNCoroutiner::StartCoroutine(
        SpawnLater(dependencies.monsterSpawner, ef->spawnMonster, place, {this, welcome}));
}

void DefaultSpawnerSkill::PlayVfx(const Ref<EventFrame>& ef) {
    Guard(LogLevel::Error, [&] {
        Ref<GameObject> effect = environment->ObtainSceneObject(ef->vfx->vfxPrefab);
        effect->SetPosition(OriginOfVfx(*ef->vfx, Caster(), environment) + Caster()->Mirrored(ef->vfx->offset));
        OnVfxPlayed(ef, effect);
    });
}

static const SkillClasses<DefaultSpawnerSkill> classes;

}
