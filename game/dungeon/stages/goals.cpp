/*
 * Decides when a stage is won or lost. Update gathers kills or time from the environment, and
 * IsAchieved or IsMet answers from what was stored; only the hero's death is asked for directly.
 * Time comes from the environment's ElapsedTime, not from the dt passed in. Cookies replace the
 * required numbers and so belong before the first Update.
 */
#include "game/dungeon/stages/goals.h"
#include "engine/core/log.h"
#include "game/dungeon/stages/stage.h"

namespace dungeon {

KillAllEnemyGoal::KillAllEnemyGoal(int enemyCount, Ref<Environment> environment)
    : enemyCount(enemyCount), environment(Required(environment, "environment")) {}

// The first call fixes the starting time, and seen remembers how far the list has been read, so
// each death is judged once. This needs a list that only grows. If the first update is at 30,
// deaths at 12, 30 and 41 give a count of 2.
void KillAllEnemyGoal::Update(float) {
    if (!since) since = environment->ElapsedTime();
    auto& dead = environment->DeadMonstersSoFar();
    for (; seen < dead.size(); ++seen)
        if (dead[seen].deadTime >= *since && Recognize(dead[seen])) ++recognized;
}

std::string KillAllEnemyGoal::Reason() const {
    return fmt::format("Dead monster count is {}/{}", recognized, enemyCount);
}

std::string KillAllEnemyGoal::ToString() const {
    return fmt::format("{}\n\t\t\tEnemyCount: {}", ClassName(), enemyCount);
}

void KillEnemyOfSpecificIdGoal::SetCookies(const Cookies& cookies) {
    enemyId = CookieAt(cookies, 0);
    enemyCount = NumberAt<int>(cookies, 1);
}

// Stops reading deaths once achieved. The count can still pass the requirement within one update,
// because the base loop does not stop midway.
void KillEnemyOfSpecificIdGoal::Update(float dt) {
    if (!IsAchieved()) KillAllEnemyGoal::Update(dt);
}

bool KillEnemyOfSpecificIdGoal::Recognize(const Monster& monster) const {
    if (monster.configId != enemyId) return false;
    Log("Recognize dead monster {} of ticket {}", monster.configId, monster.spawnId);
    return true;
}

std::string KillEnemyOfSpecificIdGoal::Reason() const {
    return fmt::format("Kill count of monster of id {} is {}/{}", enemyId, recognized, enemyCount);
}

KillAllEnemyGoal2::KillAllEnemyGoal2(Ref<Environment> environment)
    : environment(Required(environment, "environment")) {}

// Has to be called before Update or Reason, as both use the stage.
void KillAllEnemyGoal2::OnAddedToStage(const Ref<DefaultStage>& to) { stage = Required(to, "stage"); }

// In each step, or a late shot or the clock would beat him after his last foe has fallen.
void KillAllEnemyGoal2::Update(float) {
    // Both conditions must hold in the same step, so a lull between waves does not win. Once set,
    // achieved stays true even if more monsters spawn.
    if (!achieved)
        achieved = stage->IsAllChallengesFinished() && environment->AreAllBeatableMonstersFromCurrentStageDead();
}

// Asks both conditions afresh instead of reading achieved, in the order of Update. "Unknown" means
// that neither stands in the way.
std::string KillAllEnemyGoal2::Reason() const {
    if (!stage->IsAllChallengesFinished()) return "All challenges of stage is not finished";
    if (!environment->AreAllBeatableMonstersFromCurrentStageDead())
        return "There are beatable monsters from current stage alive";
    return "Unknown";
}

KillSpecificTypeOfEnemyGoal::KillSpecificTypeOfEnemyGoal(MonsterType monsterType, int killCountRequirement,
                                                         Ref<Environment> environment)
    : monsterType(monsterType),
      killCountRequirement(killCountRequirement),
      environment(Required(environment, "environment")) {}

static MonsterType MonsterTypeNamed(const std::string& name) {
    for (MonsterType type : EnumMembers<MonsterType>())
        if (ToText(type) == name) return type;
    Raise(ErrorKind::BadData, "'" + name + "' is no type of monster");
}

void KillSpecificTypeOfEnemyGoal::SetCookies(const Cookies& cookies) {
    monsterType = MonsterTypeNamed(CookieAt(cookies, 0));
    killCountRequirement = NumberAt<int>(cookies, 1);
}

// Counting a kill moves lastTimeCheck to the present, which rules out the other deaths up to now.
// With deaths at 3 and 7 and an update at 8, the first is counted and the second skipped, so the
// count is 1.
void KillSpecificTypeOfEnemyGoal::Update(float) {
    for (auto& monster : environment->DeadMonstersSoFar()) {
        if (monster.type != monsterType || monster.deadTime <= lastTimeCheck) continue;
        ++killCountSoFar;
        lastTimeCheck = environment->ElapsedTime();
    }
}

std::string KillSpecificTypeOfEnemyGoal::Reason() const {
    return fmt::format("Killed count of monster of type {} is {}/{}", ToText(monsterType), killCountSoFar,
                       killCountRequirement);
}

std::string KillSpecificTypeOfEnemyGoal::ToString() const {
    return fmt::format("{}\n\t\t\tMonsterType: {}, KillCountRequirement: {}", ClassName(), ToText(monsterType),
                       killCountRequirement);
}

CountDownToZeroGoal::CountDownToZeroGoal(float startNumberOfSecond, Ref<Environment> environment)
    : secondsLeft(startNumberOfSecond), environment(Required(environment, "environment")) {}

// lastTime starts at 0, so the first update subtracts all the time the dungeon has run. Starting
// with 10 seconds, updates at 4 and 11 leave 6 and then -1, and the goal is no longer achieved.
void CountDownToZeroGoal::Update(float) {
    if (secondsLeft < 0) return;
    float now = environment->ElapsedTime();
    secondsLeft -= now - std::exchange(lastTime, now);
}

CountdownTimerLosingCondition::CountdownTimerLosingCondition(float seconds, Ref<Environment> environment)
    : seconds(seconds), environment(Required(environment, "environment")) {}

// The first update only notes the time, because value_or(now) makes the difference 0. With 10
// seconds, updates at 4, 9 and 15 leave 10, 5 and -1, and the condition is met. Exactly 0 is not
// yet a loss.
void CountdownTimerLosingCondition::Update(float) {
    if (seconds < 0) return;
    float now = environment->ElapsedTime();
    seconds -= now - lastTime.value_or(now);
    lastTime = now;
}

// Shows the seconds still left, since the countdown works on the configured value itself.
std::string CountdownTimerLosingCondition::ToString() const {
    return fmt::format("{}\n\t\t\tSeconds: {}", ClassName(), ToText(seconds));
}

// Keeps only the character, so it watches the hero the environment had at construction. The check
// runs before Character() is called on the reference.
HeroDeadLosingCondition::HeroDeadLosingCondition(const Ref<Environment>& environment)
    : HeroDeadLosingCondition(Required(environment, "environment")->Character()) {}

HeroDeadLosingCondition::HeroDeadLosingCondition(Ref<Character> character)
    : character(Required(character, "character")) {}

}
