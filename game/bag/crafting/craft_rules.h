#pragma once
#include "game/app/of_hero.h"
#include "game/bag/crafting/crafting_signals.h"
#include "game/items/equipment/craft_config.h"

// Gear is salvaged into powder, and powder and soul are crafted into gear, ancients and ores.
namespace items {

class EquipmentDropConfig;
struct StatsConfig;
enum class InventoryType : int;
using Powders = std::vector<Ref<CraftingMaterial>>;

// A recipe with the look that its item will have.
class CraftableItem : public Object {
public:
    CraftableItem(const CraftRecipe& recipe, int visualID);

    int RecipeID, VisualID;
    player_data::ItemType ItemType;
    std::string RawSubType;
    items::Rarity Rarity;
    items::RuneType RuneType{};
    items::EquipmentType EquipmentType{};  // a rune is priced as chest armour
    Ref<ICollectData> CollectData;         // made up, to be shown

private:
    void InitRune(items::RuneType type);
    void InitEquipment(items::EquipmentType type);
};
using CraftableItems = std::vector<Ref<CraftableItem>>;

// What one craftable item costs, and its making.
class ItemCraftingLogic : public Object {
public:
    ItemCraftingLogic(Ref<CraftConfig> config, Ref<CraftableItem> craftableItem)
        : config(std::move(config)), craftableItem(std::move(craftableItem)) {}
    int GetSoulCost() const;
    Powders GetRequiredMaterials() const;         // the rarest first
    virtual Ref<ICollectData> Craft() const = 0;  // not yet in the bag

protected:
    Ref<CraftConfig> config;
    Ref<CraftableItem> craftableItem;
};

// What salvaging an item gives. It draws from the game's one generator.
class ItemExtractionLogic {
public:
    ItemExtractionLogic(Ref<CraftConfig> config, player_data::ItemType itemType, Rarity rarity)
        : config(std::move(config)), itemType(itemType), rarity(rarity) {}
    Powders Extract() const;
    static Powders ValidateMaterials(const Powders& materials);  // one stack for each rarity, the rarest first
    static int GetMaxMaterialQuantity(int base);

private:
    Ref<CraftConfig> config;
    player_data::ItemType itemType;
    Rarity rarity;
};

namespace CraftUtils {

inline constexpr EquipmentTier baseCraftTier = EquipmentTier::TWO;  // at which all is priced
Ref<CraftConfig> GetConfig();
Ref<CraftingMaterial> Powder(Rarity rarity, int quantity);  // that nobody owns

// ---- Recipes
Ref<IGetCraftRecipeRule> GetCraftRecipeRule(CraftingTabType tab, std::vector<Rarity> rarities);  // Salvage raises
CraftableItems GetCraftableItems(CraftingTabType tab, std::vector<Rarity> rarities);             // draws their looks
Ref<ItemCraftingLogic> GetCraftingLogic(const Ref<CraftableItem>& item);
bool IsEnoughMaterials(const Ref<CraftableItem>& item);
std::optional<CraftItemProgress> FindProgress(const CraftableItem& item);  // of the current hero
int GetRemainingTime(const CraftItemProgress& progress, const CraftRecipe& recipe);
bool HasFinishedCraft();
Powders GetPossibleMaterials(const std::vector<Ref<IItem>>& salvaged);  // empty stacks, the rarest first

// ---- Prices, in soul
int GetPrice(EquipmentType type, Rarity rarity, float costConstant);
int GetCraftCost(const CraftableItem& item);
int GetMaterialSellPrice(Rarity rarity, int amount);

// ---- What may come of a recipe. A range is one value, or the least and the most.
EquipmentDropConfig GetEquipmentDropConfig();
std::optional<StatsConfig> GetMainStat(EquipmentType type, Rarity rarity, EquipmentTier tier);
int GetMaxSocket(EquipmentType type, Rarity rarity);
std::vector<int> GetSubStatCountRange(EquipmentType type, Rarity rarity);
std::vector<int> GetSkillCountRange(const EquipmentCollectData& item);
void GetActiveSkillCountRange(const EquipmentCollectData& item, int& min, int& max);
int GetPassiveSkillCount(const EquipmentCollectData& item);

}

// ---- Lists

bool GetCraftingMaterialRule(const Ref<ICollectData>& material);  // leaves out empty stacks
IGetCollectDataRule GetCraftingEquipmentWithTypeRule(InventoryType tab, Ref<ItemLockData> locks);  // for salvage
int CraftingMaterialComparer(const Ref<ICollectData>& x, const Ref<ICollectData>& y);              // the rarest first
int CraftableItemComparer(const Ref<CraftableItem>& x, const Ref<CraftableItem>& y);               // the rarest first

// What is chosen on the crafting screens (app::OfHero).
class CraftingDataManager : public Object {
public:
    static constexpr int MAX_SALVAGE_QUANTITY = 20;
    static inline const std::vector<Rarity> DEFAULT_FILTER_RARITIES{Rarity::ULTIMATE, Rarity::LEGENDARY, Rarity::RARE,
                                                                    Rarity::MAGIC};
    CraftingTabType tabType = CraftingTabType::CraftWeapon;
    std::vector<Rarity> filterRarities = DEFAULT_FILTER_RARITIES;
    void ResetFilterRarities() { filterRarities = DEFAULT_FILTER_RARITIES; }

    void SelectCraftableItem(Ref<CraftableItem> item);
    void ClearCraftable() { SelectCraftableItem({}); }
    Ref<CraftableItem> GetCraftableItem() const { return craftableItem; }
    bool IsSelectedCraftableItem(const Ref<CraftableItem>& item) const { return item && item == craftableItem; }
    static inline CallbackList<> onChangeCraftable;

    void AddSalvageItem(const Ref<IItem>& item);
    void RemoveSalvageItem(const Ref<IItem>& item) { std::erase(salvageItems, item); }
    void ClearSalvage() { salvageItems.clear(); }
    bool IsSelectedSalvage(const Ref<IItem>& item) const;
    bool IsFullSalvage() const { return GetSalvageItemCount() >= MAX_SALVAGE_QUANTITY; }
    const std::vector<Ref<IItem>>& GetSalvageItems() const { return salvageItems; }
    int GetSalvageItemCount() const { return int(salvageItems.size()); }

    void SelectMaterial(Ref<CraftingMaterial> material) { craftingMaterial = std::move(material); }
    Ref<CraftingMaterial> GetMaterial() const { return craftingMaterial; }
    bool IsSelectedMaterial(const Ref<CraftingMaterial>& stack) const { return stack && stack == craftingMaterial; }

private:
    Ref<CraftableItem> craftableItem;
    std::vector<Ref<IItem>> salvageItems;  // in the order chosen
    Ref<CraftingMaterial> craftingMaterial;
};

inline const Ref<CraftingDataManager>& CraftChoice() { return app::OfHero<CraftingDataManager>(); }

}
