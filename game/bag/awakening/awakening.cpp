/*
 * Keeps the choice of materials for awakening, works out their experience and price, and carries
 * the awakening out. The add and remove signals start commands that change AwakenChoice() first
 * and then announce it, so listeners read the new state. The awaken signal leads through a payment
 * request to a callback that raises the item's experience, deletes the materials, empties the
 * choice and announces success. Sums and products are formed in 64 bits and narrowed by
 * Saturated().
 */
#include "game/bag/awakening/awakening.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/equipment/equipment_lists.h"
#include "game/doors/payment.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"

namespace items {
using player_data::CurrentHero;
using player_data::Saturated;
using Materials = std::vector<Ref<IItem>>;

static Ref<IItemLogic> LogicOf(const Ref<IItem>& item) { return GetIItemLogic(item->EnhanceItemType()); }

// Enhancement level 19 is too low and 20 is enough, as long as the awakening level is still below
// its maximum.
bool CanBeAwakened(const IItem& item) {
    constexpr int leastEnhanced = 20;
    return item.enhanceLevel() >= leastEnhanced &&
           EquipmentTools::GetAwakenLv(item) < EquipmentTools::GetAwakenMaxLevel();
}

static int RawExp(const Ref<IItem>& main, const Materials& materials) {
    std::int64_t sum = 0;
    // The main item's logic values the materials, whatever logic they would have themselves. No
    // materials give 0.
    for (auto& material : materials) sum += LogicOf(main)->GetEquipmentAwakenMaterialExp(material);
    return Saturated(sum);
}

static int ExpWithSoulLink(const Ref<IItem>& main, const Materials& materials) {
    const int raw = RawExp(main, materials);
    // The soul link's bonus is worked out from the raw sum and comes on top of it.
    return Saturated(std::int64_t(raw) + lobby::SoulLinkUtils::GetAwakenBonusExp(raw, main->EnhanceItemType()));
}

const char* AwakenEquipmentMaterialData::FindRefusal() const {
    // The count is tested first, so twenty materials give that reason even if they also reach the
    // top level. The level test includes the soul link's bonus.
    if (MaterialCount() >= maxMaterials) return "AWAKEN_REACH_MAX_MATERIAL";
    int top = LogicOf(equipmentCollectData)->GetAwakenMaxLevel();
    return GetLevelProgress(GetMaterialsExpWithSoulLink()) >= float(top) ? "AWAKEN_REACH_MAX_LEVEL" : nullptr;
}
void AwakenEquipmentMaterialData::AddMaterial(const Ref<IItem>& item) {
    // Only duplicates are turned away here; the limits on count and level are in FindRefusal().
    if (!IsMaterial(item)) listMaterial.push_back(item);
}
bool AwakenEquipmentMaterialData::IsMaterial(const Ref<IItem>& item) const {
    return std::ranges::find(listMaterial, item) != listMaterial.end();
}
int AwakenEquipmentMaterialData::GetRawMaterialsExp() const { return RawExp(equipmentCollectData, listMaterial); }
int AwakenEquipmentMaterialData::GetMaterialsExpWithSoulLink() const {
    return ExpWithSoulLink(equipmentCollectData, listMaterial);
}
// The bonus is added to the experience the item already has, so 0 gives its present progress. An
// item with 500 and a bonus of 250 is measured at 750, on the scale for its rarity and tier.
float AwakenEquipmentMaterialData::GetLevelProgress(int bonusExp) const {
    auto& main = equipmentCollectData;
    int exp = Saturated(std::int64_t(main->awakenExp()) + bonusExp);
    return LogicOf(main)->GetAwakenLvProgress(exp, main->Rarity(), main->Tier());
}

// The view and the command both call this, so equal counts show and charge the same price: 3
// materials at 200 each cost 600.
int GetAwakenPrice(const Ref<IItem>& main, int materialCount) {
    return Saturated(std::int64_t(LogicOf(main)->GetEquipmentAwakenSoulPricePerSlot(main)) * materialCount);
}

IGetCollectDataRule GetAwakenEquipmentWithTypeRule(Ref<EquipmentCollectData> main, InventoryType tab,
                                                   Ref<ItemLockData> locks) {
    // Settled once, when the rule is made: on a tab other than the main item's own, nothing
    // passes. Kind means the inventory type here, so different equipment types can match if they
    // share a tab.
    const bool tabFits = InventoryTypeOf(main->configId->EquipmentType) == tab;
    return [=](const Ref<ICollectData>& entry) {
        auto item = Cast<EquipmentCollectData>(entry);
        if (!item || item->collectID == main->collectID) return false;
        if (!tabFits || InventoryTypeOf(item->configId->EquipmentType) != tab) return false;
        if (EquipmentTools::IsEquippedEquipment(*CurrentHero(), item->collectID)) return false;
        return !locks->IsLocked(item->collectID);
    };
}

namespace {

class AddAwakenEquipmentMaterialCmd : public Command {
    Inject<IItem> material;
    Inject<OnAddAwakenEquipmentMaterialSignal> onAdded;
    void Execute() override {
        AwakenChoice()->AddMaterial(material);
        onAdded->Dispatch(material);
    }
};

class RemoveAwakenEquipmentMaterialCmd : public Command {
    Inject<IItem> material;
    Inject<OnRemoveAwakenEquipmentMaterialSignal> onRemoved;
    void Execute() override {
        AwakenChoice()->RemoveMaterial(material);
        onRemoved->Dispatch(material);
    }
};

class AwakenEquipmentCmd : public Command {
    Inject<IItem> main;
    Inject<Materials> materials;
    Inject<OnAwakenEquipmentSuccessSignal> onSuccess;

    void Execute() override {
        if (materials->empty()) return ui_services::Refuse("NEED_SELECT_AT_LEAST_1_MATERIAL");
        // Nothing is spent or changed before the payment handler runs the callback.
        app::SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::Soul, GetAwakenPrice(main, int(materials->size())), [this] { Awaken(); },
            shop::Reason::AwakenEquipment);
    }

    void Awaken() {
        auto logic = LogicOf(main);
        // Has to be read before the materials are deleted below, as their experience is worked out
        // from the items themselves.
        auto reached = std::int64_t(main->awakenExp()) + ExpWithSoulLink(main, *materials);
        // Experience beyond the top level is lost: at 1000 a level and 5 levels the cap is 5000,
        // so 5300 is stored as 5000.
        auto cap = std::int64_t(logic->GetEquipmentAwakenExpLevelRequire(main)) * logic->GetAwakenMaxLevel();
        main->SetAwakenExp(Saturated(std::min(reached, cap)));
        AwakenChoice()->SetMainEquipment(main);
        for (auto& material : *materials) logic->DeleteItem(*CurrentHero(), material);
        // Keeps deleted items from staying in the choice when listeners hear of the success.
        AwakenChoice()->Clear();
        onSuccess->Dispatch(main);
    }
};

void BindAwakening(Context& context) {
    auto& commands = context.commandBinder;
    commands->Bind<AddAwakenEquipmentMaterialSignal>().To<AddAwakenEquipmentMaterialCmd>();
    commands->Bind<RemoveAwakenEquipmentMaterialSignal>().To<RemoveAwakenEquipmentMaterialCmd>();
    commands->Bind<AwakenEquipmentSignal>().To<AwakenEquipmentCmd>();
}
const app::Feature feature("awakening", BindAwakening);

}
}
