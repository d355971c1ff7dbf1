#pragma once
#include "game/dungeon/stages/dungeon.h"
#include <map>

namespace dungeon {

// Each monster that is asked for gets a ticket, counted from 1 through the whole run and filed under its stage.
class SpawnedMonsterList : public RegionObject {
public:
    struct SpawnedMonster {
        int ticketId = 0;
        bool beatable = false;
    };

    explicit SpawnedMonsterList(const Ref<Dungeon>& dungeon);
    virtual int ObtainTicket();
    void MarkMonsterBeatable(int spawnedTicketId, bool beatable);

    // Both raise for a stage that hasn't begun.
    std::vector<SpawnedMonster> ListAllSpawnedMonsterOfStage(int stageOrder) const;
    int RandomUnusedTicketId(int stageOrder) const;  // below all of the stage's

private:
    void OnStageCycle(int stageOrder, StageCycle cycle);
    SpawnedMonster* Find(int ticket);

    std::map<int, std::vector<SpawnedMonster>> spawnedMonsterByStage;
    int ticketId = 0, currentStageOrder = 0;
};

// For test scenes, whose monsters belong to no stage.
class DoNothingSpawnedMonsterList : public SpawnedMonsterList {
public:
    using SpawnedMonsterList::SpawnedMonsterList;
    int ObtainTicket() override { return 0; }
};

}
