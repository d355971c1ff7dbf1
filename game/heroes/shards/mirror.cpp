/*
 * Dresses the picture of a mirror for one hero and answers whether his shards are collected.
 * InstantiateMirrorVisual adds the prefab and calls UpdateTexture, which loads a texture per
 * shard, puts them on the flat and the shining pieces, and moves both to the places laid down for
 * the hero's class. Shard numbers start at 1 throughout, while the lists of textures, pieces and
 * anchors start at 0, so the two differ by one wherever they meet.
 */
#include "game/heroes/shards/mirror.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/particles.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/player_data/current_hero.h"
#include "game/records/items/inventory.h"
#include "game/records/user_data.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace lobby {
namespace {

using player_data::CurrentHero;

// The z of the shining pieces; the flat ones lie at 0.
constexpr float effectDepth = -1.10088f;

// The entries stand in order of shard number. Each holds the place of the flat piece, the index of
// its question mark's anchor and the place of the shining piece. Here shard 1 lies on the left and
// takes anchor 0.
const MirrorConfig character1MirrorConfig{{{{{-265.98f, 0}, 0, {-172.7133f, 8}},
                                            {{100, -211}, 1, {69.02f, -129.78f}},
                                            {{60, 126}, 2, {40.62f, 90.20003f}},
                                            {{305, 0}, 3, {201.4201f, 7.7f}}}}};
const MirrorConfig character2MirrorConfig{{{{{19.33f, -95}, 1, {18.25f, -56.50002f}},
                                            {{-265.2f, 0}, 0, {-170.55f, 6.900007f}},
                                            {{93, 0}, 3, {69.45f, 4.900005f}},
                                            {{-14, 179}, 2, {-3.550005f, 123.3f}}}}};
const MirrorConfig character3MirrorConfig{{{{{-330, 0}, 0, {-212.9633f, 8}},
                                            {{316.6f, -2.15f}, 3, {217.95f, 6.9f}},
                                            {{-32, 115.4f}, 2, {-17.24f, 82.8f}},
                                            {{4.1f, -178.3f}, 1, {8.8f, -107.9f}}}}};

const std::vector<Ref<config::MemoryShardInfo>>& ShardsOf(int mirrorId) {
    return config::GetConfig<config::MemoryShardConfig>()->GetListShardInfos(mirrorId);
}

// The textures keep the order of the config's shard list, so shard n is expected at index n - 1.
// One missing picture raises, and no partial list is returned.
std::vector<Ref<Texture>> LoadTextures(int groupId, int subId, int mirrorId) {
    std::vector<Ref<Texture>> textures;
    for (auto& entry : ShardsOf(mirrorId)) {
        const std::string path = entry->GetTexturePath(groupId, subId);
        textures.push_back(Assets::Load<Texture>(path));
        if (!textures.back()) Raise(ErrorKind::NullReference, "there is no picture " + path);
    }
    return textures;
}

const Registered<MirrorEffectView> registered;

}

// Shard 1 is the first entry. 0 and 5 both raise, before the index is turned into an unsigned
// number.
const ShardPosition& MirrorConfig::GetShardPosition(int shard) const {
    if (shard < 1 || shard > int(shards.size()))
        Raise(ErrorKind::InvalidOperation, fmt::format("Undifined shard position: {}", shard));
    return shards[std::size_t(shard - 1)];
}

// ---- The picture

const MirrorConfig& MirrorEffectView::GetCharacterMirrorConfig(int groupId, int) {
    // Groups 1 to 5 are accepted, and 3, 4 and 5 share the third layout. The second argument has
    // no part in the choice.
    if (groupId < 1 || groupId > 5)
        Raise(ErrorKind::InvalidOperation, fmt::format("Undifnied Character Mirror with groupId : {}", groupId));
    return groupId == 1 ? character1MirrorConfig : groupId == 2 ? character2MirrorConfig : character3MirrorConfig;
}

// Layout and textures are fetched before anything is altered, so an unknown class or a missing
// picture leaves the prefab as it was. Call this once per view, since UpdateIconPosition reorders
// the anchors in place.
void MirrorEffectView::UpdateTexture(int groupId, int subId, int mirrorId) {
    Guard(LogLevel::Error, [&] {
        auto& layout = GetCharacterMirrorConfig(groupId, subId);
        const auto textures = LoadTextures(groupId, subId, mirrorId);
        // Pictures take textures in the order in which they are found below the object. More
        // pictures than textures make at() raise, which ends the dressing here.
        for (std::size_t place = 0; auto& picture : gameObject->AllBelow<Picture>())
            picture->texture = textures.at(place++);
        DressEffects(textures, layout);
        UpdateUiPosition(layout);
        UpdateIconPosition(layout);
    });
}

void MirrorEffectView::DressEffects(const std::vector<Ref<Texture>>& textures, const MirrorConfig& layout) {
    for (auto& particles : gameObject->AllBelow<ParticleSystem>(true)) {
        auto material = particles->SharedMaterial();
        auto pattern = material ? material->GetTexture() : nullptr;
        // Particles without a texture, or with one that isn't named for a mirror, keep their look.
        if (!pattern || pattern->name.find("mirror") == std::string::npos) continue;
        // The number after the last underscore is the shard: a texture named "mirror_3" leads to
        // textures[2].
        const int number = ToNumber<int>(Split(pattern->name, "_").back());
        auto& texture = textures.at(std::size_t(number - 1));
        // The texture goes on the particles' own material, so others that use the shared one don't
        // change with it.
        particles->OwnMaterial()->SetTexture("_MainTex", texture);
        // Both ends of the range are equal, so the size is fixed: a texture 200 high at a scale of
        // 0.5 gives 100.
        particles->startSize = Range{1, 1} * (float(texture->height) * effectScale);
        // Effects not named for a shard get the texture and the size but stay where the prefab has
        // them.
        if (particles->gameObject->name.find("shard") == std::string::npos) continue;
        const Vector2 place = layout.GetShardPosition(number).effectPosition;
        particles->gameObject->SetLocalPosition({place.x, place.y, effectDepth});
    }
}

void MirrorEffectView::UpdateUiPosition(const MirrorConfig& layout) {
    for (int number = 1; auto& picture : shard) {
        const Vector2 place = layout.GetShardPosition(number++).positionInUI2D;
        picture->gameObject->SetLocalPosition({place.x, place.y, 0});
        picture->MakeNative();
    }
}

// Reorders the anchors from their fixed places to shard order. In the second layout shards 1 to 4
// name anchors 1, 0, 3 and 2, so the list becomes old 1, old 0, old 3, old 2. A second run would
// swap them back.
void MirrorEffectView::UpdateIconPosition(const MirrorConfig& layout) {
    std::vector<Ref<GameObject>> byShard(layout.shards.size());
    for (std::size_t place = 0; place < iconQuestion.size(); ++place) {
        // The anchor is read from the old list while the new one is filled, so no entry is
        // overwritten before it is needed.
        const int anchor = layout.GetShardPosition(int(place) + 1).iconQuestion;
        byShard[place] = iconQuestion.at(std::size_t(anchor));
    }
    iconQuestion = byShard;
}

void MirrorEffectView::HideFlatShards() {
    for (auto& picture : shard) picture->gameObject->SetActive(false);
}

void MirrorEffectView::HideShardEffects() {
    for (auto& effect : fxShard) effect->SetActive(false);
}

// ---- The collection

Ref<config::MemoryShardInfo> MemoryShardUtils::GetShardCanDropByDungeon(int nodeId,
                                                                        const config::MemoryShardConfig& table) {
    return table.GetShardDropByDungeon(nodeId);
}

bool MemoryShardUtils::IsCollected(const config::MemoryShardInfo& shard) {
    return CurrentHero()->inventoryData->HasCollectedShard(shard.mirror, shard.shard);
}

bool MemoryShardUtils::IsComplete(const config::MirrorInfo& mirror) {
    auto& shards = ShardsOf(mirror.mirror);
    auto isCollected = [](auto& shard) { return IsCollected(*shard); };
    // The check for an empty list matters because all_of is true for no elements, and a mirror
    // without shards would count as complete.
    return mirror.available && !shards.empty() && std::ranges::all_of(shards, isCollected);
}

Ref<GameObject> MemoryShardUtils::InstantiateMirrorVisual(const Ref<GameObject>& parent, int mirrorId) {
    auto picture = ui_services::Utils::AddChild("GUIPrefabs/MemoryShard/MirrorEffectView", parent);
    auto hero = CurrentHero();
    // UpdateTexture logs its errors instead of passing them on, so the picture is returned even if
    // its dressing broke off.
    picture->Get<MirrorEffectView>()->UpdateTexture(hero->groupId, hero->subId, mirrorId);
    return picture;
}

Ref<GameObject> MemoryShardUtils::AddBackdrop(const Ref<GameObject>& parent) {
    auto backdrop = battle::InstantiateUIFx(battle::EffectPathIndex::MemoryShardBg, parent, 0, false);
    // The effect may be missing, so callers can get null back.
    if (backdrop) backdrop->SetLocalPosition({0, 0, 7});
    return backdrop;
}

}
