/*
 * Holds what the parts of a stage may know of the battle: hero, spawner, gates, clock, current
 * stage and the dead. Its setters feed it, and goals, triggers and gates read it through the
 * Environment interface. The spawned monster list must be set before anyone asks whether the
 * stage's monsters are dead.
 */
#include "game/dungeon/stages/environment.h"
#include "game/app/service.h"
#include "game/dungeon/stages/spawned_monsters.h"

namespace dungeon {
using app::NotNullReference;

const std::string& CookieAt(const Cookies& cookies, std::size_t index) {
    if (index >= cookies.size())
        Raise(ErrorKind::Index, fmt::format("Cookie {} is missing in '{}'", index, Join(cookies, ", ")));
    return cookies[index];
}

GameObjectCharacter::GameObjectCharacter(Ref<GameObject> object) : gameObject(std::move(object)) {
    NotNullReference::Check(gameObject, "gameObject");
}

DefaultEnvironment::DefaultEnvironment(Ref<dungeon::Character> hero, Ref<battle::GameObjectSpawner> itsSpawner,
                                       std::vector<Ref<GameObject>> gateObjects)
    : character(std::move(hero)), spawner(std::move(itsSpawner)), gates(std::move(gateObjects)) {
    // Checks the members, because the parameters have been moved from by now.
    NotNullReference::Check(character, "character");
    NotNullReference::Check(spawner, "spawner");
    for (auto& gate : gates) gate->SetLayer(Layer::Gate, false);
}

void DefaultEnvironment::AddDeadMonster(const Monster& monster, bool isSpawnedByOthers) {
    allDeadMonsters.push_back(monster);
    if (!isSpawnedByOthers) deadMonstersSoFar.push_back(monster);
}

Ref<GameObject> DefaultEnvironment::GetGateById(int gateId) const {
    for (auto& gate : gates)
        if (gate->name == GateObjectName(gateId)) return gate;
    Configs::CannotFind("gate", gateId);
}

// A living beatable monster always gives false, even after ManualSetAllMonstersDead. The flag
// decides only when none is left, or none has spawned yet.
bool DefaultEnvironment::AreAllBeatableMonstersFromCurrentStageDead() const {
    for (auto& spawned : spawnedMonsterList->ListAllSpawnedMonsterOfStage(currentStageOrder))
        if (spawned.beatable && std::ranges::count(allDeadMonsters, spawned.ticketId, &Monster::spawnId) == 0)
            return false;
    return areAllBeatableMonstersFromCurrentStageDead;
}

void DefaultEnvironment::AwaitHeroAt(float x) {
    awaitedX = x;
    awaitedAt = elapsedTime;
}

// A call to AwaitHeroAt at 10.0 holds until just before 10.25, so the wait lapses by itself when
// triggers stop asking. The initial awaitedAt of -1 means nobody has asked.
std::optional<float> DefaultEnvironment::WhereHeroIsAwaited() const {
    constexpr float freshness = 0.25f;  // triggers ask ten times a second
    const bool isAwaited = awaitedAt >= 0 && elapsedTime - awaitedAt < freshness;
    return isAwaited && AreAllBeatableMonstersFromCurrentStageDead() ? std::optional(awaitedX) : std::nullopt;
}

}
