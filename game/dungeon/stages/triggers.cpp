/*
 * Provides the conditions and actions that challenges are made of: waiting for a time, waiting for
 * the hero to come near, and spawning monsters until all are dead. A challenge updates its start
 * trigger until that is finished and its main trigger from then on. Each trigger reads its
 * settings by position from cookies, and those that watch the hero or spawn need SetEnv before
 * their first update.
 */
#include "game/dungeon/stages/triggers.h"
#include "game/app/battle_random.h"
#include "game/battle/templates/template_args.h"

namespace dungeon {
using app::BattleRandom;

// An amplitude of exactly 1 steps by half a second, and so reaches beyond its spread.
static float DrawWait(float base, float amplitude, int density) {
    bool spreadsEvenly = amplitude != 0 && amplitude != 1;
    // Too few steps to spread over give the plain base. This also keeps the division by density -
    // 1 below from dividing by zero.
    if (density < (spreadsEvenly ? 2 : 1)) return base;
    float half = amplitude * 0.5f;
    float step = spreadsEvenly ? amplitude / float(density - 1) : half;
    int drawn = BattleRandom::RandomRange(0, density);
    // Base 5, amplitude 2 and density 3 give a step of 1 and so 4, 5 or 6. Amplitude 1 and density
    // 4 give 4.5, 5, 5.5 or 6. A density of 1 ends at the base itself.
    return base - half + step * float(density == 1 ? 1 : drawn);
}

void WaitForSecondsTrigger::SetCookies(const Cookies& cookies) {
    // Drawn once here; Update then counts this same field down.
    waitTimeInSeconds = DrawWait(NumberAt<float>(cookies, 0), NumberAt<float>(cookies, 1), NumberAt<int>(cookies, 2));
}

void WaitForSecondsTrigger::Update(float dt, int) {
    if (!IsFinished()) waitTimeInSeconds -= dt;
}

std::string WaitForSecondsTrigger::UnfinishedReason() {
    return fmt::format("Wait time {} is >= 0", ToText(waitTimeInSeconds));
}

std::string WaitForSecondsTrigger::ToString() const {
    return fmt::format("{}: \n\t\t\t\t\tWaitTimeInSeconds: {}", ClassName(), ToText(waitTimeInSeconds));
}

void WaitForDistanceTrigger::SetEnv(const Ref<Environment>& env) {
    environment = env;
    hero = env->Character();
}

void WaitForDistanceTrigger::SetCookies(const Cookies& cookies) {
    radius = NumberAt<float>(cookies, 0);
    spawnerPos = {NumberAt<float>(cookies, 1), NumberAt<float>(cookies, 2), NumberAt<float>(cookies, 3)};
}

void WaitForDistanceTrigger::Update(float dt, int) {
    cooldownCount -= dt;
    if (cooldownCount > 0) return;
    // Limits only how often the environment is told where the hero is awaited. IsFinished checks
    // the distance on every call.
    cooldownCount = COOLDOWN;
    if (!IsFinished()) environment->AwaitHeroAt(spawnerPos.x);
}

bool WaitForDistanceTrigger::IsFinished() {
    // Only x counts: with the spawner at 20 and a radius of 5, the hero triggers it from 15 on,
    // also when past the spawner. Once reached it stays finished, even if the hero walks back.
    if (!isFinished) isFinished = hero->Position().x >= spawnerPos.x - radius;
    return isFinished;
}

std::string WaitForDistanceTrigger::ToString() const {
    return fmt::format("{}: \n\t\t\t\t\tWaitForDistanceTrigger: {}", ClassName(), ToText(radius));
}

void SpawnOverTimeTrigger::SetEnv(const Ref<Environment>& env) {
    environment = env;
    gameObjectSpawner = env->GameObjectSpawner();
}

void SpawnOverTimeTrigger::SetCookies(const Cookies& cookies) {
    monsterId = CookieAt(cookies, 0);
    monsterCount = NumberAt<int>(cookies, 1);
    spawnInterval = NumberAt<float>(cookies, 2);
    spawnCount = NumberAt<int>(cookies, 3);
    spawnX = NumberAt<float>(cookies, 4);
    spawnY = NumberAt<float>(cookies, 5);
    xAxisAmplitude = NumberAt<float>(cookies, 6);
    xAxisDensity = NumberAt<int>(cookies, 7);
    // Starts with a full interval, so the first batch comes with the first update.
    elapsedTimeSinceLastSpawn = spawnInterval;
}

void SpawnOverTimeTrigger::Update(float dt, int) {
    if (IsFinished()) return;
    elapsedTimeSinceLastSpawn += dt;
    if (!IsSpawnCompleted() && elapsedTimeSinceLastSpawn >= spawnInterval) Spawn();
    // IsFinished relies on this count, which is refreshed nowhere else in the update.
    CountTheDead();
}

void SpawnOverTimeTrigger::Spawn() {
    ++spawnCountSoFar;
    // Set to zero rather than reduced by the interval, so time beyond it is not carried over to
    // the next batch.
    elapsedTimeSinceLastSpawn = 0;
    for (int i = 0; i < monsterCount; ++i)
        gameObjectSpawner->SpawnMonster(monsterId, DrawSpawnX(), spawnY, SpawnSource::Dungeon_System,
                                        {this, &SpawnOverTimeTrigger::OnSpawned});
}

// The last place lies a step short of the band's right edge.
float SpawnOverTimeTrigger::DrawSpawnX() const {
    // A density below 1 must stop here, as it is the divisor below.
    if (xAxisAmplitude == 0 || xAxisDensity < 1) return spawnX;
    int drawn = BattleRandom::RandomRange(0, xAxisDensity);
    // With spawnX 10, amplitude 4 and density 4 the places are 8, 9, 10 and 11.
    return spawnX - xAxisAmplitude * 0.5f + xAxisAmplitude * float(drawn) / float(xAxisDensity);
}

void SpawnOverTimeTrigger::CountTheDead() {
    auto& dead = environment->DeadMonstersSoFar();
    // Matches by spawn id, so deaths of monsters from other triggers or summoners don't count
    // here.
    auto hasDied = [&](int spawnId) { return std::ranges::find(dead, spawnId, &Monster::spawnId) != dead.end(); };
    deadCount = int(std::ranges::count_if(monsterSpawnIds, hasDied));
}

bool SpawnOverTimeTrigger::IsFinished() {
    // Arrivals are reported by callback and may lag behind the last batch, so the number of ids is
    // checked as well as the number of dead.
    return IsSpawnCompleted() && std::ssize(monsterSpawnIds) == Expected() && deadCount == Expected();
}

std::string SpawnOverTimeTrigger::UnfinishedReason() {
    // Tests the conditions in the same order as IsFinished, so it names the first one that fails.
    if (!IsSpawnCompleted()) return "Spawn not completed";
    if (std::ssize(monsterSpawnIds) != Expected())
        return fmt::format("monsterCountSoFar {} != monsterSpawnIds.Count {}, monster id {}", Expected(),
                           monsterSpawnIds.size(), monsterId);
    return deadCount != Expected() ? "monsterCountSoFar != deadMonsters.Count" : "Unknown";
}

std::string SpawnOverTimeTrigger::ToString() const {
    return Format(
        "{0}: \n\t\t\t\t\tmonsterId: {1}, monsterCount: {2}, spawnInterval: {3}, spawnCount: {4}, spawnX: {5}, spawnY: "
        "{6}",
        ClassName(), monsterId, monsterCount, spawnInterval, spawnCount, spawnX, spawnY);
}

DefaultChallenge::DefaultChallenge(const Ref<Trigger>& startTrigger, const Ref<Trigger>& mainTrigger)
    : startTrigger(Required(startTrigger, "startTrigger")), mainTrigger(Required(mainTrigger, "mainTrigger")) {}

void DefaultChallenge::Update(float dt, int waveOrder) {
    // The start trigger is asked again at each step, so it must stay finished once it is, or the
    // challenge would fall back to it.
    auto& running = startTrigger->IsFinished() ? mainTrigger : startTrigger;
    running->Update(dt, waveOrder);
}

std::string DefaultChallenge::UnfinishedReason() {
    if (!startTrigger->IsFinished()) return startTrigger->UnfinishedReason();
    return mainTrigger->IsFinished() ? "Unknown" : mainTrigger->UnfinishedReason();
}

std::string DefaultChallenge::ToString() const {
    return fmt::format("{}\n\t\t\tStartTrigger: \n\t\t\t\t{}, \n\t\t\tMainTrigger: \n\t\t\t\t{}", Challenge::ToString(),
                       startTrigger->ToString(), mainTrigger->ToString());
}

}
