/*
 * Describes mirrors, the shards that complete them and the clips, and offers lookups over them. A
 * shard points to its mirror by number and to its dungeon by a text key, and the config joins the
 * two when asked what a dungeon drops. Texts that differ by hero go through ConfigWithCharacter.
 */
#pragma once
#include "game/config/dungeon_config.h"
#include "game/config/heroes/config_with_character.h"

namespace config {

// A piece of a mirror; it drops in one dungeon.
class MemoryShardInfo : public Object {
    RECORD(MemoryShardInfo)
    FIELD(int, mirror) = 0;
    FIELD(int, shard) = 0;
    FIELD(std::string, node);  // 1_3_HARD
    // GetShardDropByDungeon doesn't look at this, so the roll is left to the caller.
    FIELD(int, rate) = 0;      // percent for each victory
    FIELD(Ref<ConfigWithCharacter>, texturePath);
    // The row must have a texturePath, as it is followed without a check.
    std::string GetTexturePath(int groupId, int subId) const { return texturePath->GetInfo(groupId, subId); }
};

// A mirror tells its story once all its shards are found.
class MirrorInfo : public Object {
    RECORD(MirrorInfo)
    FIELD(int, mirror) = 0;
    FIELD(std::string, nameLocalize);
    FIELD(Ref<ConfigWithCharacter>, storyLocalize);
    // While this is false, the mirror's shards are skipped by GetShardDropByDungeon.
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
    // Clips that aren't available are in the list too, so callers must look at the flag.
    const std::vector<Ref<ClipInfo>>& GetClipInfos() const { return clipList; }
    const std::vector<Ref<MemoryShardInfo>>& GetListShardInfos(int mirrorId) const;
    // Null when no mirror has this number.
    Ref<MirrorInfo> GetMirrorInfo(int mirrorId) const;
    Ref<MemoryShardInfo> GetShardInfo(int mirrorId, int shardId) const;
    Ref<MemoryShardInfo> GetShardDropByDungeon(int nodeId) const;  // the first of a mirror in play
    // Takes the dungeon table from the caller; the overload above passes the one from Dungeons().
    Ref<MemoryShardInfo> GetShardDropByDungeon(int nodeId, const DungeonConfig& dungeons) const;

private:
    std::vector<Ref<MirrorInfo>> mirrorList;
    std::vector<Ref<ClipInfo>> clipList;
    Dictionary<int, std::vector<Ref<MemoryShardInfo>>> shardsOfMirror;
};

}
