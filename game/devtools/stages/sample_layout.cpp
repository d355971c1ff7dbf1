/*
 * Builds one fixed dungeon in memory, holding one stage of two waves, and serves it through the
 * lookups of TestDungeonConfig. TestDungeonConfig makes the stage once and hands it to the
 * dungeon, so both lead to the same object. The stage makes its goals, losing conditions and
 * challenges anew on each call. Each challenge wraps hand-written rows in adapters where a table
 * would have supplied them.
 */
#include "game/devtools/stages/sample_layout.h"
#include "game/config/monster_config.h"
#include "game/dungeon/layout/table_only.h"

namespace devtools {
namespace {

constexpr int onlyId = 1;

class TestChallenge : public Configs::Challenge {
public:
    // The values in `cookies` go by position and are all text, which is why `monsters` passes
    // through std::to_string while `wait` and `interval` arrive as strings. Both triggers are made
    // here once, so repeated calls of the getters return the same objects.
    TestChallenge(int wave, const char* wait, int monsters, const char* interval)
        : wave(wave),
          start(Make<dungeon::TriggerAdapter>(dungeon::PartRow{.name = "WaitForSeconds", .cookies = {wait, "0", "1"}})),
          main(Make<dungeon::TriggerAdapter>(dungeon::PartRow{
              .name = "SpawnOverTime", .cookies = {"", "1", interval, std::to_string(monsters), "0", "0", "0", "1"}})) {
    }
    int WaveOrder() const override { return wave; }
    Ref<Configs::Trigger> StartTrigger() const override { return start; }
    Ref<Configs::Trigger> MainTrigger() const override { return main; }

private:
    int wave;
    Ref<Configs::Trigger> start, main;
};

class TestStage : public Configs::Stage {
public:
    int Id() const override { return onlyId; }
    std::vector<Ref<Configs::Goal>> GoalList() const override {
        return {Make<dungeon::GoalAdapter>(config::Goal("KillAllEnemy.10")),
                Make<dungeon::GoalAdapter>(config::Goal("KillSpecificTypeOfEnemy.Normal.15"))};
    }
    std::vector<Ref<Configs::LosingCondition>> LosingConditionList() const override {
        return {Make<dungeon::LosingConditionAdapter>(config::LosingCondition("CountdownTimer_20")),
                Make<dungeon::LosingConditionAdapter>(config::LosingCondition("HeroDead"))};
    }
    std::vector<Ref<Configs::Challenge>> ChallengeList() const override {
        // The first wave waits 1, then spawns 10 monsters at interval 1; the second waits 3, then
        // spawns 30 at interval 3. WaveCount is written by hand and has to match the length of
        // this list.
        return {Make<TestChallenge>(1, "1", 10, "1"), Make<TestChallenge>(2, "3", 30, "3")};
    }
    int WaveCount() const override { return 2; }
};

class TestDungeon : public Configs::Dungeon {
public:
    explicit TestDungeon(Ref<Configs::Stage> stage) : stage(std::move(stage)) {}
    int Id() const override { return onlyId; }
    Vector3 HeroSpawnLocation() const override { return {}; }
    std::vector<Ref<Configs::Stage>> StageList() const override { return {stage}; }
    std::vector<int> GateIdList() const override { return {}; }
    std::vector<int> StageActivatorList() const override { return {}; }

private:
    Ref<Configs::Stage> stage;
};

}

TestDungeonConfig::TestDungeonConfig() : stage(Make<TestStage>()), dungeon(Make<TestDungeon>(stage)) {}

Ref<Configs::Dungeon> TestDungeonConfig::GetDungeonById(int id) const {
    // Any id but onlyId raises MissingKey, so a caller never gets an empty Ref for a wrong id.
    if (id != onlyId) Raise(ErrorKind::MissingKey, fmt::format("Cannot find dungeon of id {}", id));
    return dungeon;
}
Ref<Configs::Stage> TestDungeonConfig::GetStageById(int id) const {
    if (id != onlyId) Raise(ErrorKind::MissingKey, fmt::format("Cannot find stage of id {}", id));
    return stage;
}
std::vector<config::MonsterId> TestDungeonConfig::FindMonsterIdsSpawnInDungeon(int) const { return {}; }

}
