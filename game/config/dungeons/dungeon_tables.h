#pragma once
#include "game/config/dungeon_config.h"

namespace config {

// How other players' fallen heroes appear in the campaign, and what praying beside one gives.
class CorpseInfo : public Object {
    RECORD(CorpseInfo)
    FIELD(double, corpseReceivedRate) = 0;
    FIELD(double, coprseSendRate) = 0.3f;
    FIELD(double, corpseStatMultiple) = 0;
    FIELD(double, prayAttackScale) = 0;  // shares of the fallen hero's final stats
    FIELD(double, prayDefScale) = 0;
    FIELD(double, prayHPScale) = 0;
    FIELD(double, prayDuration) = 0;
    FIELD(int, minCorpsePerNode) = 0;
};

class CorpseConfig : public IConfig {
    RECORD(CorpseConfig)
    FIELD(OrderedMap<Ref<CorpseInfo>>, info);
    Ref<CorpseInfo> GetCorpseInfo() const { return info.At("1"); }
};

// The dungeons of the level designer's test mode; the test scene changes dungeon 0.
class TestLevelDesignDungeonConfig : public IConfig {
    RECORD(TestLevelDesignDungeonConfig)
    FIELD(OrderedMap<Ref<Dungeon>>, dungeons);
    FIELD(OrderedMap<Ref<Stage>>, stages);

    void OnMapValue(std::string_view content) override;
    Ref<Dungeon> GetDungeonById(int id) const;  // dungeon 0 in place of an unknown one
    Ref<Dungeon> FindDungeonById(int id) const;
    Ref<Stage> FindStageById(int id) const;
};

}
