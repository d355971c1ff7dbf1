/*
 * Files the tickets of spawned monsters under the stage that was current when they were asked for.
 * A stage's start selects its list and empties it, ObtainTicket appends to it, and
 * MarkMonsterBeatable later fills in what is known once the monster has arrived.
 */
#include "game/dungeon/stages/spawned_monsters.h"
#include "engine/core/log.h"
#include "engine/core/random.h"

namespace dungeon {

SpawnedMonsterList::SpawnedMonsterList(const Ref<Dungeon>& dungeon) {
    dungeon->ListenToStageCycle({this, &SpawnedMonsterList::OnStageCycle});
}

void SpawnedMonsterList::OnStageCycle(int stageOrder, StageCycle cycle) {
    Log("stage: {}", ToText(cycle));
    if (cycle != StageCycle::Start) return;
    currentStageOrder = stageOrder;
    // A stage that starts again gets an empty list, but ticketId runs on, so late news of an old
    // ticket can't hit a new monster.
    spawnedMonsterByStage[stageOrder].clear();
}

int SpawnedMonsterList::ObtainTicket() {
    spawnedMonsterByStage[currentStageOrder].push_back({.ticketId = ++ticketId});
    return ticketId;
}

// The pointer leads into a vector that ObtainTicket may reallocate, so use it at once.
SpawnedMonsterList::SpawnedMonster* SpawnedMonsterList::Find(int ticket) {
    for (auto& [stage, monsters] : spawnedMonsterByStage)
        for (auto& monster : monsters)
            if (monster.ticketId == ticket) return &monster;
    return nullptr;
}

void SpawnedMonsterList::MarkMonsterBeatable(int spawnedTicketId, bool beatable) {
    if (auto* monster = Find(spawnedTicketId)) monster->beatable = beatable;
}

std::vector<SpawnedMonsterList::SpawnedMonster> SpawnedMonsterList::ListAllSpawnedMonsterOfStage(int stageOrder) const {
    auto found = spawnedMonsterByStage.find(stageOrder);
    if (found == spawnedMonsterByStage.end())
        Raise(ErrorKind::MissingKey, fmt::format("Cannot find spawned monster list of stage order {}", stageOrder));
    return found->second;
}

int SpawnedMonsterList::RandomUnusedTicketId(int stageOrder) const {
    auto monsters = ListAllSpawnedMonsterOfStage(stageOrder);
    // Tickets are appended in rising order, so the front one is the smallest. With none yet, the
    // last number given out serves, as later ones will be higher.
    int smallest = monsters.empty() ? ticketId : monsters.front().ticketId;
    return Random().Range(std::numeric_limits<int>::min(), smallest - 1);
}

}
