#pragma once
#include "engine/scene/scene.h"

namespace battle {
class Character;
class Entity;
class EntityWorld;
}

// What a skill must leave as it found it: by name, and as text that says what has changed.
namespace soak {
using namespace engine;

using Reading = std::map<std::string, std::string>;
void ReadFighter(const Ref<battle::Entity>& fighter, const std::string& whose, Reading& reading);
void ReadWorld(const battle::EntityWorld& world, Reading& reading);

Ref<battle::Character> CharacterOf(const Ref<battle::Entity>& fighter);

}
