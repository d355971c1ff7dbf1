#pragma once
#include "game/config/config_manager.h"
#include "game/records/item_info.h"
#include "game/records/items/crafting_data.h"

// The table of crafting. Its rows name members of enumerations by text; a wrong name raises when it is asked for.
namespace items {

struct CraftingMaterialInfo {
    RECORD(CraftingMaterialInfo)
    FIELD(int, id) = 0;
    FIELD(std::string, type);
    FIELD(std::string, rarity);
    FIELD(double, sellPriceConstant) = 0;  // divides the worth of a chest armour of its rarity

    CraftingMaterialType Type() const { return ToEnum<CraftingMaterialType>(type); }
    items::Rarity Rarity() const { return ToEnum<items::Rarity>(rarity); }
    float SellPriceConstant() const { return float(sellPriceConstant); }
};

// What salvaging one item gives.
struct ExtractFormula {
    RECORD(ExtractFormula)
    FIELD(std::string, type);
    FIELD(std::string, rarity);
    FIELD(std::vector<std::string>, materialRarity);  // RARE=35, for each unit
    FIELD(std::vector<int>, materialQuantity);        // least and most

    struct RarityRate {
        items::Rarity rarity;
        double rate;  // percent
    };
    std::vector<RarityRate> rarityRates;

    void Parse();  // raises unless the rates add up to exactly 100
    player_data::ItemType Type() const { return ToEnum<player_data::ItemType>(type); }
    items::Rarity Rarity() const { return ToEnum<items::Rarity>(rarity); }
};

struct CraftRequiredMaterial {
    Rarity rarity;
    int quantity;
};

struct CraftRecipe {
    RECORD(CraftRecipe)
    FIELD(int, id) = 0;
    FIELD(std::string, type);
    FIELD(std::string, subType);  // a type of equipment or of rune
    FIELD(std::string, rarity);
    FIELD(std::vector<std::string>, requiredMaterials);  // RARE=12
    FIELD(double, soulCost) = 0;                         // divides the item's worth; 0: free
    FIELD(int, craftTime) = 0;                           // seconds
    std::vector<CraftRequiredMaterial> parsedRequiredMaterials;

    void Parse();
    player_data::ItemType Type() const { return ToEnum<player_data::ItemType>(type); }
    items::EquipmentType EquipmentType() const { return ToEnum<items::EquipmentType>(subType); }
    items::RuneType RuneType() const { return ToEnum<items::RuneType>(subType); }
    items::Rarity Rarity() const { return ToEnum<items::Rarity>(rarity); }
    float SoulCost() const { return float(soulCost); }
};

// A gift at the first visit.
struct CraftInitReward {
    RECORD(CraftInitReward)
    FIELD(int, id) = 0;
    FIELD(std::string, feature);
    FIELD(std::string, rewardType);
    FIELD(int, configId) = 0;
    FIELD(int, quantity) = 0;

    CraftFeature GetFeature() const { return ToEnum<CraftFeature>(feature); }
    player_data::ItemType GetItemType() const { return ToEnum<player_data::ItemType>(rewardType); }
    Ref<player_data::ItemInfo> ParseToItemInfo() const;  // an unknown type is logged and gives Invalid
};

// Which recipes a list holds, and in which order.
class IGetCraftRecipeRule : public Object {
public:
    virtual void SetRarityFilter(std::vector<Rarity> rarities) = 0;
    virtual bool IsSuitable(const CraftRecipe& recipe) const = 0;
    virtual int Compare(const CraftRecipe& a, const CraftRecipe& b) const = 0;
};

// Look-ups take the first row that fits, or give none.
class CraftConfig : public config::IConfig {
    RECORD(CraftConfig)
    FIELD(OrderedMap<CraftingMaterialInfo>, materials);  // by id
    FIELD(OrderedMap<ExtractFormula>, extractFormulas);
    FIELD(OrderedMap<CraftRecipe>, craftRecipes);
    FIELD(OrderedMap<CraftInitReward>, initRewards);
    using Feature = CraftFeature;

    void OnMapValue(std::string_view) override;

    const CraftingMaterialInfo* GetMaterialInfo(int configId) const;
    const CraftingMaterialInfo* GetMaterialInfo(CraftingMaterialType type, Rarity rarity) const;
    const ExtractFormula* GetExtractFormula(player_data::ItemType itemType, Rarity rarity) const;
    std::vector<const ExtractFormula*> GetAllExtractFormulas() const;
    const CraftRecipe* GetCraftRecipe(int recipeId) const;
    std::vector<const CraftRecipe*> GetAllCraftRecipes() const;
    std::vector<const CraftRecipe*> GetCraftRecipeByRule(const IGetCraftRecipeRule& rule) const;
    std::vector<const CraftInitReward*> GetInitRewards(Feature feature) const;
};

}
