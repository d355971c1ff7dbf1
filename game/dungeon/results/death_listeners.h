#pragma once
#include "engine/core/ref.h"

namespace battle {
class Entity;
class IBattleModeLogic;
}

// What quests and achievements count in a battle. Both listen from the moment they are made until it ends. A failure is
// only logged: the dead stay dead.
namespace live {
using namespace engine;

class HeroDeathListener : public RegionObject {
public:
    HeroDeathListener();

private:
    void OnEntityDeath(const Ref<battle::Entity>& dead);
};

class MonsterDeathListener : public RegionObject {
public:
    explicit MonsterDeathListener(Ref<battle::IBattleModeLogic> mode);

private:
    void OnEntityDeath(const Ref<battle::Entity>& dead);
    void Report(const battle::Entity& monster);
    Ref<battle::IBattleModeLogic> mode;
};

}
