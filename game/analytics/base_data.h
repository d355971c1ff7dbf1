#pragma once
#include "game/analytics/custom_event_data.h"
#include "game/config/hero_config.h"
#include "game/config/monster_config.h"

namespace config {
class DungeonConfig;
}
namespace player_data {
class MainCharacterData;
}

namespace services {

// ---- The forms in which events write ids, levels and counts: Level{7}.Value() is "Level_7"

struct Version {
    std::string version;
    std::string Value() const { return "Version_" + version; }
};
struct Level {
    int level;
    std::string Value() const { return "Level_" + std::to_string(level); }
};
struct GainedItemCount {
    int count;
    std::string Value() const { return "Count_" + std::to_string(count); }
};
struct DailyCount {
    int count;
    std::string Value() const { return "Day_" + std::to_string(count); }
};
struct AchievementId {
    int id;
    std::string Value() const { return "Id_" + std::to_string(id); }
};
using EventId = AchievementId;
using ProductId = AchievementId;

struct SkillIdRuneId {
    std::string skillId;
    std::string runeId;
    std::string Value() const { return skillId + "_" + runeId; }
};

// Group, sub id and the hero's id in the account.
struct CharacterId : config::MonsterId {
    using MonsterId::MonsterId;
    std::string Value() const { return RawValue; }
};

// Both raise for a node that the table lacks.
struct NodeId {
    int nodeId;
    Ref<config::DungeonConfig> dungeonConfig;
    std::string Value() const;  // 3_5, 3_5_HARD
};
struct NodeValue {
    int nodeId;
    Ref<config::DungeonConfig> dungeonConfig;
    std::string Value() const;  // the difficulty's number first: 1_3_5
};

// ---- What most events say of the hero. His records are read when a value is asked for.

class GeneralData {
public:
    virtual ~GeneralData() = default;
    virtual std::string Version() const = 0;
    virtual config::CharacterName CharacterName() const = 0;
    virtual std::string Level() const = 0;
    virtual float PlayingTime() const = 0;  // seconds

    CustomEventData Common() const;  // the hero's name, level and playing time, with which events begin
};

class BaseData : public GeneralData {
public:
    BaseData();  // of the current hero
    explicit BaseData(const Ref<player_data::MainCharacterData>& hero) : mainCharacterData(hero) {}
    std::string Version() const override;
    config::CharacterName CharacterName() const override;
    std::string Level() const override;
    float PlayingTime() const override;
    std::string CharacterId() const;
    CustomEventData Identity() const;  // with which the events of ancients and of the campaign begin

    Ref<player_data::MainCharacterData> mainCharacterData;
};
using DefaultGeneralData = BaseData;

// For one of several levels that were gained at once.
class LevelUpBaseData : public BaseData {
public:
    LevelUpBaseData(const Ref<player_data::MainCharacterData>& hero, int level) : BaseData(hero), level(level) {}
    std::string Level() const override { return services::Level{level}.Value(); }

private:
    int level;
};

}
