#include "game/items/display/item_lookups.h"
#include "engine/core/text.h"
#include "game/config/items/drop_tables.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/items/pet_formulas.h"
#include "game/config/items/pet_tables.h"
#include "game/config/items/rune_tables.h"
#include "game/items/equipment/craft_config.h"
#include "game/records/items/rune_kinds.h"

namespace items {

using config::GetConfig;

std::optional<EquipmentCard> FindEquipmentCard(int id) {
    auto* row = id == -1 ? nullptr : GetConfig<config::JsonRandomEquipmentConfig>()->FindRandomEquipment(id);
    if (!row) return {};
    EquipmentCard card{.localizeName = row->localizeName};
    for (auto& type : row->TypeDropPercentages()) card.types.push_back({type.value, type.percentage});
    for (auto& rarity : row->RarityDropPercentages()) card.rarities.push_back({rarity.value, rarity.percentage});
    return card;
}

bool RuneCard::IsOre() const { return std::ranges::any_of(types, RuneTypeExtends::IsReforgeRune); }
bool RuneCard::IsFineOre() const {
    auto isFine = [](RuneType type) { return type >= RuneType::REFORGE_TIER && RuneTypeExtends::IsReforgeRune(type); };
    return !types.empty() && std::ranges::all_of(types, isFine);
}

std::optional<RuneCard> FindRuneCard(int id) {
    auto* row = id == -1 ? nullptr : GetConfig<config::RandomRuneConfig>()->FindRandomRune(id);
    if (!row) return {};
    RuneCard card;
    for (auto& type : row->typeRates) card.types.push_back(type.runeType);
    for (auto& rarity : row->rarityRates) card.rarities.push_back({rarity.runeRarity, rarity.rate});
    return card;
}

std::optional<PetCard> FindPetCard(int id) {
    auto* row = id == -1 ? nullptr : GetConfig<config::RandomPetConfig>()->GetRandomPet(id);
    if (!row) return {};
    PetCard card{.localizeName = row->localizeName};
    for (auto& rarity : row->GetRarityDropPercentages()) card.rarities.push_back({rarity.value, rarity.percentage});
    return card;
}

ItemLook LookOf(const EquipmentConfigId& equipment, int groupId, int subId) {
    auto visual =
        GetConfig<config::EquipmentVisualConfig>()->GetEquipmentVisualInfo(equipment.EquipmentType, equipment.visualId);
    return {visual->GetIcon(groupId, subId), visual->GetLocalizeName(groupId, subId)};
}

ItemLook LookOf(const PetConfigId& pet) {
    auto& look = PetUtilities::GetVisual(pet);
    return {look.icon, look.localizeName};
}

Ref<CraftingMaterial> FindMaterial(int configId, int quantity) {
    auto* row = GetConfig<CraftConfig>()->GetMaterialInfo(configId);
    return row ? Make<CraftingMaterial>(0, quantity, row->Type(), row->Rarity()) : nullptr;
}

Ref<CraftingMaterial> MaterialOf(const player_data::ItemInfo& item) {
    auto material = item.Material ? item.Material : FindMaterial(item.value, item.quantity);
    if (!material) Raise(ErrorKind::MissingKey, "Not found crafting material: " + ToText(item.value));
    return material;
}

}
