#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/action_type.h"
#include "game/battle/world/entity.h"
#include "game/records/scenario_difficulty.h"

namespace battle {
class DungeonFrameTimeSubscribe;
}
namespace player_data {
class MainCharacterData;
}

namespace runner {

using namespace engine;

struct BattlePlan {
    std::string map = "Map1";
    std::string terrain = "Road";  // empty: nothing but floor and edges
    bool isSeen = true;            // else it goes faster, and must not be drawn
    int stages = 1;                // its length: the first reaches from -1.3 to 31.3, each further one adds 45
    int seed = 1;
    config::ScenarioDifficulty difficulty = config::ScenarioDifficulty::NORMAL;  // of its monsters
    Ref<player_data::MainCharacterData> hero;                                    // none: the account's current one
    float heroX = 4;
    bool dressed = true;                // heroes show what they wear
    std::vector<std::string> monsters;  // the kinds that may come ("1001_1_3"); those they summon are added
    bool runsByItself = true;           // with the game's frames; else only by Step
    bool repeatable = false;            // clock and loose generators begin anew, whatever was played before
};

// A real battle in a scene of its own, without stages and interface.
//     auto battle = Battle::Begin({.monsters = {"1001_1_1"}});
//     auto brute = battle->Spawn("1001_1_1", {12, 0});
//     battle->Press(battle::ActionType::ATTACK);
//     Pass(2);
class Battle : public Component {
    RECORD(Battle, Component)
    static Ref<Battle> Begin(const BattlePlan& plan);  // ends the one before; the hero is just arriving
    static Ref<Battle> Current();                      // fails the run when there is none
    static Ref<player_data::MainCharacterData> NewHero(int groupId, int level, std::vector<int> activeSkills = {});

    Ref<battle::EntityWorld> world;
    Ref<battle::Entity> hero;
    Ref<battle::Entity> Spawn(const std::string& monsterId, Vector2 place);
    Ref<battle::Entity> SpawnAlly(const Ref<player_data::MainCharacterData>& record, float x);  // of the hero's class
    void Step(int steps = 1);  // the world alone: no clips, tasks or particles

    // The controls, through the entry that buttons and minds use. None stands for the hero.
    void Press(battle::ActionType action, const Ref<battle::Entity>& fighter = {});
    void Release(battle::ActionType action, const Ref<battle::Entity>& fighter = {});
    void Steer(float direction);  // the stick stays there; 0 lets it go
    static void SetMind(const Ref<battle::Entity>& fighter, bool on);

    // The world gives the entity of one who has gone to a later fighter: UniqueId tells them apart.
    static std::string StateOf(const Ref<battle::Entity>& fighter);  // "Gone" once he has left the world
    static float HealthOf(const Ref<battle::Entity>& fighter);       // as a part of his maximum
    static Vector3 PlaceOf(const Ref<battle::Entity>& fighter);
    static void MakeUndying(const Ref<battle::Entity>& fighter);  // more health than a test can take from him
    std::vector<Ref<battle::Entity>> Fighters() const;            // by id, the dying too

protected:
    void OnFrame() override;
    void OnDestroy() override;

private:
    void BuildPlace();
    void BuildWorld();
    void LoadFighters();
    void SpawnHero();
    void Run();

    BattlePlan plan;
    Ref<battle::DungeonFrameTimeSubscribe> clock;
    float stick = 0;
};

}
