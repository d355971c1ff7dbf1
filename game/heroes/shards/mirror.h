#pragma once
#include "engine/ui/widgets.h"

namespace config {
class MemoryShardConfig;
class MemoryShardInfo;
class MirrorInfo;
}

// Each hero collects the shards of mirrors. A whole one tells its story, and gives nothing else.
namespace lobby {
using namespace engine;

struct ShardPosition {
    Vector2 positionInUI2D;
    int iconQuestion;  // its anchor: left, below, above, right
    Vector2 effectPosition;
};

// Where the four shards lie in a hero's mirrors.
struct MirrorConfig {
    std::array<ShardPosition, 4> shards;
    const ShardPosition& GetShardPosition(int shard) const;  // from 1; raises for any other
};

// A mirror's picture, in flat pieces and in shining ones. Each screen decides which of them are seen.
class MirrorEffectView : public Component {
    RECORD(MirrorEffectView, Component)
    FIELD(std::vector<Ref<GameObject>>, fxShard);  // one that is newly found
    FIELD(std::vector<Ref<Picture>>, shard);
    FIELD(Ref<GameObject>, fxShardFull);
    FIELD(std::vector<Ref<GameObject>>, iconQuestion);  // by shard, once it is dressed
    FIELD(float, effectScale) = 1;                      // of shining pieces, against their textures

    void UpdateTexture(int groupId, int subId, int mirrorId);  // an error is logged, and ends it where it is
    static const MirrorConfig& GetCharacterMirrorConfig(int groupId, int subId);
    void UpdateUiPosition(const MirrorConfig& layout);
    void UpdateIconPosition(const MirrorConfig& layout);

    void HideFlatShards();
    void HideShardEffects();

private:
    void DressEffects(const std::vector<Ref<Texture>>& textures, const MirrorConfig& layout);
};

namespace MemoryShardUtils {

constexpr int MirrorIdAndShardToCollectId(int mirrorId, int shardId) { return mirrorId * 1000 + shardId; }
Ref<config::MemoryShardInfo> GetShardCanDropByDungeon(int nodeId, const config::MemoryShardConfig& table);

// These are about the selected hero.
bool IsCollected(const config::MemoryShardInfo& shard);
bool IsComplete(const config::MirrorInfo& mirror);
Ref<GameObject> InstantiateMirrorVisual(const Ref<GameObject>& parent, int mirrorId);

// The light behind a mirror that fills the screen; none when it can't be loaded.
Ref<GameObject> AddBackdrop(const Ref<GameObject>& parent);

}

}
