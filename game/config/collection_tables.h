#pragma once
#include "game/config/config_manager.h"
#include "game/config/dungeon_config.h"
#include "game/records/items/item_types.h"
#include <array>
#include <unordered_map>

namespace config {

// One text for each hero.
class ConfigWithCharacter : public Object {
    RECORD(ConfigWithCharacter)
    FIELD(std::string, character11);
    FIELD(std::string, character21);
    FIELD(std::string, character31);
    FIELD(std::string, character41);
    FIELD(std::string, character51);

    std::string GetInfo(int groupId, int subId) const;  // "null" for a hero without text
    std::vector<std::string> GetAllConfig() const {
        return {character11, character21, character31, character41, character51};
    }
};

// A stat that a hero trains with runes.
class MasteryInfo : public Object {
    RECORD(MasteryInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
    FIELD(std::string, icon);
    FIELD(std::string, statType);
    FIELD(std::string, runeTypeRequireToLevelUp);
    FIELD(bool, enable) = false;  // off: shown as coming soon
    FIELD(std::string, localizeName);
    FIELD(int, order) = 0;

    items::StatType GetStatType() const;
    items::RuneType GetRuneType() const;
};

class MasteryLevelUpInfo : public Object {
    RECORD(MasteryLevelUpInfo)
    FIELD(int, level) = 0;
    FIELD(int, soulRequire) = 0;
    FIELD(int, runeRequire) = 0;  // counted in runes of runeRarity
    FIELD(std::string, runeRarity);
    FIELD(double, stat) = 0;  // what the mastery gives at this level

    items::RuneRarity GetRuneRarity() const;
    static int ConvertToExp(items::RuneRarity rarity);  // what one rune gives
    std::int64_t GetExpRequire() const { return std::int64_t(ConvertToExp(GetRuneRarity())) * runeRequire; }
};

class MasteryConfig : public IConfig {
    RECORD(MasteryConfig)
    FIELD(OrderedMap<Ref<MasteryInfo>>, masteryInfo);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery1);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery2);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery3);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery4);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery5);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery6);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery7);
    FIELD(OrderedMap<Ref<MasteryLevelUpInfo>>, mastery8);

    void OnMapValue(std::string_view content) override;
    const std::vector<Ref<MasteryInfo>>& GetMasteryInfos() const { return infos; }  // by order
    // By level; raises for an unknown mastery.
    const std::vector<Ref<MasteryLevelUpInfo>>& GetMasteryLevelUpInfos(int masteryId) const;
    Ref<MasteryLevelUpInfo> FindReachedStep(int masteryId, int exp) const;             // the last one paid for, or none
    static void ValidateLevelUpInfo(const OrderedMap<Ref<MasteryLevelUpInfo>>& rows);  // logs unknown rarities

private:
    std::vector<Ref<MasteryInfo>> infos;
    std::array<std::vector<Ref<MasteryLevelUpInfo>>, 8> levels;
};

// A piece of a mirror; it drops in one dungeon.
class MemoryShardInfo : public Object {
    RECORD(MemoryShardInfo)
    FIELD(int, mirror) = 0;
    FIELD(int, shard) = 0;
    FIELD(std::string, node);  // 1_3_HARD
    FIELD(int, rate) = 0;      // percent for each victory
    FIELD(Ref<ConfigWithCharacter>, texturePath);
    std::string GetTexturePath(int groupId, int subId) const { return texturePath->GetInfo(groupId, subId); }
};

// A mirror tells its story once all its shards are found.
class MirrorInfo : public Object {
    RECORD(MirrorInfo)
    FIELD(int, mirror) = 0;
    FIELD(std::string, nameLocalize);
    FIELD(Ref<ConfigWithCharacter>, storyLocalize);
    FIELD(bool, available) = false;
    std::string GetStoryLocalize(int groupId, int subId) const { return storyLocalize->GetInfo(groupId, subId); }
};

class ClipInfo : public Object {
    RECORD(ClipInfo)
    FIELD(int, id) = 0;
    FIELD(bool, available) = false;
    FIELD(std::string, localizeName);
    FIELD(std::string, clipName);
};

class MemoryShardConfig : public IConfig {
    RECORD(MemoryShardConfig)
    FIELD(OrderedMap<Ref<MemoryShardInfo>>, shards);
    FIELD(OrderedMap<Ref<MirrorInfo>>, mirrors);
    FIELD(OrderedMap<Ref<ClipInfo>>, clips);

    void OnMapValue(std::string_view content) override;
    const std::vector<Ref<MirrorInfo>>& GetMirrorInfos() const { return mirrorList; }
    const std::vector<Ref<ClipInfo>>& GetClipInfos() const { return clipList; }
    const std::vector<Ref<MemoryShardInfo>>& GetListShardInfos(int mirrorId) const;
    Ref<MirrorInfo> GetMirrorInfo(int mirrorId) const;
    Ref<MemoryShardInfo> GetShardInfo(int mirrorId, int shardId) const;
    Ref<MemoryShardInfo> GetShardDropByDungeon(int nodeId) const;  // the first of a mirror in play
    Ref<MemoryShardInfo> GetShardDropByDungeon(int nodeId, const DungeonConfig& dungeons) const;

private:
    std::vector<Ref<MirrorInfo>> mirrorList;
    std::vector<Ref<ClipInfo>> clipList;
    std::unordered_map<int, std::vector<Ref<MemoryShardInfo>>> shardsOfMirror;
};

ENUM(SoulLinkBonusType, INCREASE_ITEM_DROP_RATE = 0, INCREASE_AWAKEN_EXP, INCREASE_MASTERY_EXP,
     INCREASE_CHANCE_HIGHER_ESSENCE)

struct SoulLinkConstants {
    RECORD(SoulLinkConstants)
    FIELD(bool, enabled) = false;
    FIELD(std::vector<int>, characterOrder);  // hero groups, as the screen shows them
};

class SoulLinkBonusInfo : public Object {
    RECORD(SoulLinkBonusInfo)
    FIELD(int, characterId) = 0;  // the hero group whose power drives the bonus
    FIELD(std::string, type);
    FIELD(double, maxBonus) = 0;
    SoulLinkBonusType BonusType() const { return ToEnum<SoulLinkBonusType>(type); }
};

class SoulLinkMilestone : public Object {
    RECORD(SoulLinkMilestone)
    FIELD(int, characterId) = 0;
    FIELD(int, powerThreshold) = 0;
    FIELD(double, bonus) = 0;  // a fraction
};

// The heroes of an account help each other: the power of each gives all of them one bonus.
class SoulLinkConfig : public IConfig {
    RECORD(SoulLinkConfig)
    FIELD(OrderedMap<SoulLinkConstants>, constants);
    FIELD(OrderedMap<Ref<SoulLinkBonusInfo>>, bonusInfos);
    FIELD(OrderedMap<Ref<SoulLinkMilestone>>, milestones);

    void OnMapValue(std::string_view content) override;
    const SoulLinkConstants& GetConfigConstants() const { return constants.At("0"); }
    Ref<SoulLinkBonusInfo> FindBonusInfo(SoulLinkBonusType type) const;
    Ref<SoulLinkBonusInfo> FindBonusInfo(int characterId) const;
    Ref<SoulLinkMilestone> FindMilestone(int characterId, int power) const;  // the one reached
    Ref<SoulLinkMilestone> FindNextMilestone(int characterId, int power) const;
    Ref<SoulLinkMilestone> GetLowestMilestone(int characterId) const;

private:
    std::unordered_map<int, std::vector<Ref<SoulLinkMilestone>>> milestonesOf;  // ascending by power
};

}
