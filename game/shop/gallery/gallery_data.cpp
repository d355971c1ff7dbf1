/*
 * Turns the rows of the cosmetics table into entries, picks and sorts them for the gallery's tabs,
 * and remembers what the hero is trying on. SetupTable has to run first: it drops entries without
 * a bundle or a look, and the entries' own methods count on that. A tab's validator and a comparer
 * then go to GetItemInfos, which returns a sorted list of its own. Trying on is kept apart from
 * the inventory, in maps by slot and by item type, and the methods that change what is worn or
 * visible call onChangeEquipment last.
 */
#include "game/shop/gallery/gallery_data.h"
#include "game/app/localization.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/reading/enum_parse.h"
#include "game/config/shop/shop_config.h"
#include "game/player_data/current_hero.h"

namespace items {

using app::LocalizationText;
using config::ConfigManager;
using config::EquipmentVisualConfig;
using player_data::CurrentHero;
using Kind = CosmeticGalleryItemType;

static const config::Tables<CosmeticGalleryConfig> tables;

// ---- Rows

bool ICosmeticGalleryInfo::HasCategory(CosmeticGalleryCategory wanted) const {
    // A row can list several categories. They are compared as exact text, so a misspelt one
    // matches nothing and raises no error.
    return std::ranges::count(category, ToText(wanted)) > 0;
}

EquipmentType CosmeticGalleryItemInfo::GetEquipmentType() const {
    // The type comes from the row's text and not from the table the row stands in, so rows for
    // helmets, chest armors and wings have to name theirs.
    return config::EnumParseUtils::Parse(equipmentType, EquipmentType::COSMETIC_WEAPON);
}

// ---- Entries

ICosmeticGalleryItemData::ICosmeticGalleryItemData(Ref<ICosmeticGalleryInfo> row, ConfigManager& tables) : row(row) {
    // AllConfigIsValid tests the product for null, so a failed lookup must leave null here,
    // whatever the call did to its output argument.
    if (!tables.GetConfig<config::ShopConfig>()->GetBundlePackageProductInfo(row->bundleProductId, product))
        product = nullptr;
}

namespace {

class CosmeticGalleryItemData : public ICosmeticGalleryItemData {
public:
    CosmeticGalleryItemData(Kind kind, const Ref<CosmeticGalleryItemInfo>& info, ConfigManager& tables)
        : ICosmeticGalleryItemData(info, tables), kind(kind) {
        auto visuals = tables.GetConfig<EquipmentVisualConfig>();
        const EquipmentType type = info->GetEquipmentType();
        // A missing look or bundle is logged and construction goes on. The entry is then
        // incomplete, and SetupTable removes it before a tab can ask for it.
        if (auto look = visuals->FindEquipmentVisualInfo(type, info->visualId)) looks.push_back(look);
        else LogError("Not found item : {} {}", ToText(type), info->visualId);
        if (!product)
            LogError("Not found product info with productId: {} of item {} {}", info->bundleProductId,
                     info->equipmentType, info->visualId);
        set = visuals->IsInSet(type, info->visualId);
    }

    Kind ItemType() const override { return kind; }
    // The first look is there because incomplete entries were removed. The hero is asked at the
    // time of the call, so the same entry gives another icon after a change of hero.
    std::string Icon() const override { return looks[0]->GetIcon(CurrentHero()->groupId, CurrentHero()->subId); }
    items::Rarity Rarity() const override { return looks[0]->MaxRarity(); }
    std::string Name() const override {
        return LocalizationText::GetString(looks[0]->GetLocalizeName(CurrentHero()->groupId, CurrentHero()->subId));
    }
    std::string SetName() const override { return set ? LocalizationText::GetString(set->localizeName) : ""; }

private:
    Kind kind;
    Ref<config::EquipmentSetInfo> set;
};

class CosmeticGallerySetData : public ICosmeticGalleryItemData {
public:
    CosmeticGallerySetData(const Ref<CosmeticGallerySetInfo>& info, ConfigManager& tables)
        : ICosmeticGalleryItemData(info, tables) {
        auto visuals = tables.GetConfig<EquipmentVisualConfig>();
        set = visuals->GetEquipmentSetInfo(info->setId);
        // Without the set there are no looks, so the entry is dropped by SetupTable. That is why
        // the methods below use the set without a test.
        if (!set) return;
        using enum EquipmentType;
        for (auto type : {COSMETIC_WEAPON, COSMETIC_HELMET, COSMETIC_CHEST_ARMOR, COSMETIC_WING}) {
            // An id of zero or less means that the set has no piece for this slot. A set with just
            // a weapon and a wing ends up with two looks, and one look is enough to keep it in the
            // gallery.
            if (set->GetVisualId(type) <= 0) continue;
            if (auto look = visuals->FindEquipmentVisualInfo(type, set->GetVisualId(type))) looks.push_back(look);
        }
    }

    Kind ItemType() const override { return Kind::SET; }
    std::string Icon() const override { return set->GetIcon(CurrentHero()->groupId, CurrentHero()->subId); }
    items::Rarity Rarity() const override { return set->Rarity(); }
    std::string Name() const override {
        return LocalizationText::GetString(set->localizeName) + " " + LocalizationText::GetString("SET");
    }
    std::string SetName() const override { return ""; }

private:
    Ref<config::EquipmentSetInfo> set;
};

// ---- Tabs

bool Has(const GalleryEntry& entry, CosmeticGalleryCategory category) {
    return entry->CosmeticGalleryInfo()->HasCategory(category);
}

// The sub-tabs of weapons and wings go down from the highest rarity.
ICosmeticGalleryValidator OfRarity(Kind kind, int subTab) {
    // Indexed by the sub-tab's number: 0 is ULTIMATE, 1 LEGENDARY, 2 RARE. The weapon and wing
    // sub-tab enums must keep this same order.
    static constexpr Rarity rarities[] = {Rarity::ULTIMATE, Rarity::LEGENDARY, Rarity::RARE};
    return [=](const GalleryEntry& entry) {
        // The cast turns a negative number into a huge one, so this single test rejects -1 as well
        // as 3, before the array is read.
        return entry->ItemType() == kind && std::size_t(subTab) < std::size(rarities) &&
               entry->Rarity() == rarities[subTab];
    };
}

}

ICosmeticGalleryValidator CosmeticGalleryRecommendValidator(CosmeticGalleryRecommendTabType tab) {
    // The item type isn't tested, so sets and single pieces appear here together. A tab value
    // other than these two admits nothing.
    return [tab](const GalleryEntry& entry) {
        if (tab == CosmeticGalleryRecommendTabType::NEW) return Has(entry, CosmeticGalleryCategory::NEW);
        return tab == CosmeticGalleryRecommendTabType::POPULAR && Has(entry, CosmeticGalleryCategory::POPULAR);
    };
}

ICosmeticGalleryValidator CosmeticGallerySetValidator(CosmeticGallerySetSubTabType tab) {
    return [tab](const GalleryEntry& entry) {
        if (entry->ItemType() != Kind::SET) return false;
        if (tab == CosmeticGallerySetSubTabType::EVENT) return Has(entry, CosmeticGalleryCategory::EVENT);
        // ALL takes the event sets too, so such a set is listed under both sub-tabs.
        return tab == CosmeticGallerySetSubTabType::ALL;
    };
}

ICosmeticGalleryValidator CosmeticGalleryWeaponValidator(CosmeticGalleryWeaponSubTabType tab) {
    return OfRarity(Kind::WEAPON, int(tab));
}

ICosmeticGalleryValidator CosmeticGalleryArmorValidator(CosmeticGalleryArmorSubTabType tab) {
    return [tab](const GalleryEntry& entry) {
        if (tab == CosmeticGalleryArmorSubTabType::HEAD) return entry->ItemType() == Kind::HELMET;
        return tab == CosmeticGalleryArmorSubTabType::BODY && entry->ItemType() == Kind::CHEST_ARMOR;
    };
}

ICosmeticGalleryValidator CosmeticGalleryWingValidator(CosmeticGalleryWingSubTabType tab) {
    return OfRarity(Kind::WING, int(tab));
}

int CosmeticGalleryDefaultComparer(const GalleryEntry& a, const GalleryEntry& b) {
    // The rarity is negated so that the highest comes first in an ascending order: values 5 and 3
    // become -5 and -3, and -5 is the smaller.
    auto place = [](const GalleryEntry& entry) {
        return std::tuple(-int(entry->Rarity()), entry->ItemType(), entry->CosmeticGalleryInfo()->order);
    };
    // Gives -1, 0 or 1. If a comes first, the first comparison is false and the second true: 0 - 1
    // = -1.
    return int(place(a) > place(b)) - int(place(a) < place(b));
}

// ---- The table

void CosmeticGalleryConfig::SetupTable(ConfigManager& tables) {
    // Setting up again starts from an empty list, or the entries would be there twice.
    itemDatas.clear();
    for (auto& [id, row] : sets)
        if (row->enable) itemDatas.push_back(Make<CosmeticGallerySetData>(row, tables));
    auto add = [&](Kind kind, auto& rows) {
        for (auto& [id, row] : rows)
            if (row->enable) itemDatas.push_back(Make<CosmeticGalleryItemData>(kind, row, tables));
    };
    add(Kind::WEAPON, cosmeticWeapons);
    add(Kind::HELMET, cosmeticHelmets);
    add(Kind::CHEST_ARMOR, cosmeticChestArmors);
    add(Kind::WING, cosmeticWings);
    // From here on each entry has a bundle and at least one look. Icon, HasCostumeOf and the buy
    // button read them without testing.
    std::erase_if(itemDatas, [](auto& entry) { return !entry->AllConfigIsValid(); });
}

std::vector<GalleryEntry> CosmeticGalleryConfig::GetItemInfos(const ICosmeticGalleryValidator& validator,
                                                              const ICosmeticGalleryComparer& comparer) const {
    std::vector<GalleryEntry> admitted;
    std::ranges::copy_if(itemDatas, std::back_inserter(admitted), validator);
    // The comparer answers with a sign, while the sort wants to know whether a comes before b,
    // hence the test for less than zero. The stable sort leaves ties in table order, sets before
    // pieces.
    std::ranges::stable_sort(admitted, [&](auto& a, auto& b) { return comparer(a, b) < 0; });
    return admitted;
}

bool CosmeticGalleryConfig::HasCostumeOf(const config::BundlePackageProductInfo& bundle) const {
    const auto owned = CurrentHero()->inventoryData->GetAllEquipmentCollectDatas();
    auto isOwned = [&](const ICosmeticGalleryItemData::Look& look) {
        return std::ranges::any_of(owned, [&](auto& item) {
            // Type and visual id must both match, since the id is looked up per type. Rarity isn't
            // compared.
            return item->configId->EquipmentType == look->GetEquipmentType() &&
                   item->configId->visualId == look->visualId;
        });
    };
    // One entry of the bundle with all its looks owned is enough. all_of is true for an empty
    // list, so this relies on SetupTable having removed entries without looks.
    return std::ranges::any_of(itemDatas, [&](auto& entry) {
        return entry->BundlePackageProductInfo()->productId == bundle.productId &&
               std::ranges::all_of(entry->EquipmentVisualAvailableInfos(), isOwned);
    });
}

// ---- What is tried on

void CosmeticGalleryPopupDataManager::EquipCosmetic(const GalleryEntry& info) {
    for (auto& look : info->EquipmentVisualAvailableInfos()) dict[look->GetEquipmentType()] = look;
    // A set clears the marks of single pieces, and a single piece clears the mark of the set. With
    // weapon and wing marked, trying a set leaves just the set marked; a helmet after that leaves
    // just the helmet marked, though the set's other looks are still worn.
    if (info->ItemType() == Kind::SET) ResetDictSelected();
    else selected.erase(Kind::SET);
    // Has to follow the clearing above, which would otherwise wipe the new mark. The listeners are
    // called after it, because they read both maps.
    selected[info->ItemType()] = info;
    onChangeEquipment();
}

bool CosmeticGalleryPopupDataManager::IsSelect(const GalleryEntry& info) const {
    auto found = selected.find(info->ItemType());
    // Rows are compared and not entries, because SetupTable makes new entries while a selection
    // can outlast them.
    return found != selected.end() && found->second->CosmeticGalleryInfo() == info->CosmeticGalleryInfo();
}

CosmeticGalleryPopupDataManager::Look CosmeticGalleryPopupDataManager::GetEquipmentInfo(EquipmentType type) const {
    auto found = dict.find(type);
    return found == dict.end() ? Look() : found->second;
}

void CosmeticGalleryPopupDataManager::SetEnableVisual(EquipmentType type, bool isEnable) {
    visualEnableData[type] = isEnable;
    onChangeEquipment();
}

bool CosmeticGalleryPopupDataManager::IsEnableVisual(EquipmentType type) const {
    if (auto stored = visualEnableData.find(type); stored != visualEnableData.end()) return stored->second;
    // Used until the eye of a slot is first pressed: ordinary chest armor and helmet start hidden,
    // other types visible.
    return type != EquipmentType::CHEST_ARMOR && type != EquipmentType::HELMET;
}

void CosmeticGalleryPopupDataManager::ResetEquipment() {
    dict.clear();
    // This clears without telling, so listeners hear once, when both maps are empty. The choices
    // of what is visible are kept.
    ResetDictSelected();
    onChangeEquipment();
}

}
