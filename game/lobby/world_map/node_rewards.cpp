#include "game/lobby/world_map/node_rewards.h"
#include "game/app/collections.h"
#include "game/config/items/equipment_visuals.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include <map>

namespace lobby {
namespace {

using namespace items;
using Samples = std::vector<Ref<EquipmentConfigId>>;

constexpr std::size_t raritiesShown = 2;

int GetPoint(EquipmentType type) {
    switch (type) {
        case EquipmentType::WEAPON: return 9;
        case EquipmentType::HELMET: return 8;
        case EquipmentType::CHEST_ARMOR: return 7;
        case EquipmentType::PANT: return 6;
        case EquipmentType::AMULET: return 5;
        case EquipmentType::RING: return 4;
        default: return 0;
    }
}

int BestFirst(const Ref<EquipmentConfigId>& x, const Ref<EquipmentConfigId>& y) {
    if (x->Rarity != y->Rarity) return int(y->Rarity) - int(x->Rarity);
    if (x->Tier != y->Tier) return int(y->Tier) - int(x->Tier);
    return GetPoint(y->EquipmentType) - GetPoint(x->EquipmentType);
}

Samples RollSamples(const config::DungeonDrop& drop) {
    auto hero = player_data::CurrentHero();
    const EquipmentDropLogic logic(EquipmentTools::GenerateEquipmentLogic(hero->groupId)->GetEquipmentDropConfig());
    auto visuals = config::GetConfig<config::EquipmentVisualConfig>();
    auto rarities = drop.RarityDropPercentages();
    rarities.resize(std::min(rarities.size(), raritiesShown));

    Samples samples;
    for (auto& rarity : rarities)
        for (auto& type : drop.TypeDropPercentages()) {
            auto item = logic.Drop({hero->groupId, hero->subId}, {{EquipmentTier::ONE}}, {{rarity.value}},
                                   {{type.value}}, "equipment");
            samples.push_back(EquipmentTools::ValidateEquipmentHasGenerated(item, *visuals, item->GetVisualCategory()));
        }
    app::QuickSort(samples, BestFirst);
    return samples;
}

}

const Samples& GetListRewardCanReceive(int nodeId) {
    static std::map<int, Samples> cacheDungeonDrop;
    if (auto known = cacheDungeonDrop.find(nodeId); known != cacheDungeonDrop.end()) return known->second;
    auto* drop = config::GetConfig<config::JsonDungeonDropConfig>()->FindDungeonDrop(nodeId);
    Samples samples = drop ? RollSamples(*drop) : Samples();
    return cacheDungeonDrop[nodeId] = std::move(samples);
}

}
