#pragma once
#include "engine/core/callback.h"
#include "game/records/items/inventory.h"
#include "game/records/reasons.h"

namespace player_data {
using namespace engine;

// Kinds of rewards and priced goods; tables write their names.
ENUM(ItemType, Invalid = -1, Equipment = 0, Crystal, Stamina, Soul, SkillPoint, CommonHpPotion, ExpTicket, SoulTicket,
     RandomEquipment, Rune, RandomRune, Exp, Character, AutoTicket, Pet, RandomPet, CraftingMaterial, RaidEntry,
     VideoTicket, WarToken, ArenaKey)

// A reward or a priced good: so many copies of something worth `value`. Currencies carry their amount there, random
// items the id of their table row.
class ItemInfo : public Object {
    RECORD(ItemInfo)
    ItemInfo() = default;
    ItemInfo(ItemType type, int value, int quantity) : type(type), value(value), quantity(quantity) {}
    explicit ItemInfo(Ref<items::EquipmentConfigId> equipment)
        : type(ItemType::Equipment), quantity(1), EquipmentConfigId(std::move(equipment)) {}
    explicit ItemInfo(Ref<items::PetConfigId> pet) : type(ItemType::Pet), quantity(1), PetConfigId(std::move(pet)) {}
    explicit ItemInfo(Ref<items::Rune> rune) : type(ItemType::Rune), quantity(rune->count()), Rune(std::move(rune)) {}
    explicit ItemInfo(Ref<items::CraftingMaterial> material)
        : type(ItemType::CraftingMaterial), Material(std::move(material)) {}

    FIELD(ItemType, type) = ItemType::Equipment;
    FIELD(int, value) = 0;
    FIELD(int, quantity) = 0;
    FIELD(Ref<items::EquipmentConfigId>, EquipmentConfigId);
    FIELD(Ref<items::PetConfigId>, PetConfigId);
    FIELD(Ref<items::Rune>, Rune);
    FIELD(Ref<items::CraftingMaterial>, Material);
    FIELD(int, petVisualIdPrefer) = 0;

    // The looks that a rolled equipment should have. The copies that a reward is split into share one list.
    using Looks = std::vector<items::VisualId>;
    std::shared_ptr<Looks> preferredLooks = std::make_shared<Looks>();
    PROPERTY(Looks, equipmentVisualIdPrefer) { return *preferredLooks; }
    void SetequipmentVisualIdPrefer(Looks looks) { preferredLooks = std::make_shared<Looks>(std::move(looks)); }

    int GetTrueQuantity() const;  // the amount that a screen shows
};

using ItemList = std::vector<Ref<ItemInfo>>;

// What AddRewardFromItemInfoSignal grants. An item of several copies is split into single ones, materials excepted.
class AddRewardParameter : public Object {
public:
    AddRewardParameter(const ItemList& list, Callback<> finish, bool showPopup, RewardReason reason);

    ItemList ItemInfos;
    Callback<> finish;  // once, at the very end
    bool showPopup;
    std::string source;  // what reports name: the source of that reason, unless its sender says otherwise
    RewardReason rewardReason;
};

}
