#pragma once
#include "game/battle/world/entity.h"

namespace dungeon {

// A monster's kind ("1001_1_5"), for the goals that count kills.
class MonsterIdEntityComponent : public battle::IComponent {
public:
    explicit MonsterIdEntityComponent(std::string monsterId) : monsterId(std::move(monsterId)) {}
    const std::string monsterId;
};

// The spawn that has brought a monster.
class SpawnedMonsterTicketComponent : public battle::IComponent {
public:
    explicit SpawnedMonsterTicketComponent(int ticketId) : ticketId(ticketId) {}
    const int ticketId;
};

}
