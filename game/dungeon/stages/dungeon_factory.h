#pragma once
#include "game/dungeon/layout/dungeon_layout.h"

namespace dungeon {

class DefaultEnvironment;
class DefaultStage;
class Dungeon;
class Trigger;

// Makes the parts that a layout names. An unknown class or a bad cookie raises.
class DungeonFactory {
public:
    DungeonFactory(const Ref<Configs::DungeonConfig>& dungeonConfig, const Ref<DefaultEnvironment>& defaultEnvironment);
    Ref<Dungeon> CreateDungeon(int dungeonId) const;  // not yet started up

private:
    Ref<DefaultStage> CreateStage(const Configs::Stage& config) const;
    Ref<Trigger> CreateTrigger(const Configs::Trigger& config) const;

    Ref<Configs::DungeonConfig> dungeonConfig;
    Ref<DefaultEnvironment> defaultEnvironment;
};

}
