#pragma once
#include "game/battle/world/entity.h"

namespace battle {

// A monster's kind ("1001_1_5"), for the goals that count kills.
class MonsterIdEntityComponent : public IComponent {
public:
    explicit MonsterIdEntityComponent(std::string monsterId) : monsterId(std::move(monsterId)) {}
    const std::string monsterId;
};

// The spawn that has brought a monster.
class SpawnedMonsterTicketComponent : public IComponent {
public:
    explicit SpawnedMonsterTicketComponent(int ticketId) : ticketId(ticketId) {}
    const int ticketId;
};

}
