/*
 * Keeps the ancients chosen as materials for one main ancient, and turns them into its experience
 * once soul has been paid. The add and remove commands change the shared AncientChoice and then
 * announce it, while the enhance command works from the list in its own parameters. It prices that
 * list and sends the payment out with a callback, in which Enhance makes the lasting changes. The
 * main ancient must be set before progress is asked for, since the calculation dereferences it.
 */
#include "game/bag/ancients/ancient_enhancement.h"
#include "game/analytics/ancient_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/doors/payment.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/equipment/item_logic.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/saturated.h"
#include "game/ui_services/common_popups.h"

namespace items {
using app::SignalManager;

const char* AncientEnhanceMaterialData::FindRefusal() const {
    if (IsMaxMaterialCount()) return "AWAKEN_REACH_MAX_MATERIAL";
    // Progress includes the materials already chosen, so choosing stops once the top is reached:
    // with a top of 30, a progress of 29.9 still lets one more in and 30.0 does not.
    if (GetProgressWithMaterial() >= float(AncientUtils::GetMaxSkillPowerLevel(*equipmentCollectData)))
        return "ANCIENT_REACH_MAX_ENHANCE";
    return nullptr;
}

void AncientEnhanceMaterialData::AddMaterial(const Ancient& item) {
    if (!IsMaterial(item)) materials.push_back(item);
}

bool AncientEnhanceMaterialData::IsMaterial(const Ancient& item) const {
    return std::ranges::count(materials, item) > 0;
}

int AncientEnhanceMaterialData::GetTotalMaterialExp() const { return AncientUtils::GetTotalMaterialExp(materials); }

float AncientEnhanceMaterialData::GetProgressWithMaterial() const {
    return AncientUtils::GetPowerLevelProgressWithMaterials(*equipmentCollectData, materials);
}

namespace {

class AddEnhanceAncientMaterialCmd : public Command {
    Inject<EquipmentCollectData> item;
    Inject<OnAddEnhanceAncientMaterialSignal> added;

    void Execute() override {
        AncientChoice()->AddMaterial(item);
        added->Dispatch(item);
    }
};

class RemoveEnhanceAncientMaterialCmd : public Command {
    Inject<EquipmentCollectData> item;
    Inject<OnRemoveEnhanceAncientMaterialSignal> removed;

    void Execute() override {
        AncientChoice()->RemoveMaterial(item);
        removed->Dispatch(item);
    }
};

void Enhance(const EnhanceAncientParams& order, int targetLevel) {
    auto hero = player_data::CurrentHero();
    auto& main = order.mainAncient;
    // Read before the loop below deletes the materials. The 64-bit type keeps the sum with the
    // present experience from overflowing before Saturated sees it.
    const std::int64_t gained = AncientUtils::GetTotalMaterialExp(order.materials);
    main->SetAncientExp(player_data::Saturated(main->ancientExp() + gained));
    for (auto& material : order.materials) GetIItemLogic(main->EnhanceItemType())->DeleteItem(*hero, material);
    // The choice may still refer to the deleted materials, so it is emptied before the success
    // signal lets screens read it again.
    AncientChoice()->Clear();
    player_data::SaveSoon();
    SignalManager::Get<OnEnhanceAncientSuccessSignal>()->Dispatch(main);

    if (const int skillId = main->configId->AncientSkillId(); skillId >= 0)
        services::SendAncientEnhance(services::BaseData(hero), services::AncientEquipmentMetric::Of(1, skillId),
                                     targetLevel);
}

class EnhanceAncientCmd : public Command {
    Inject<EnhanceAncientParams> Params;
    Inject<shop::CheckAndConsumeResourcesToPurchaseSignal> pay;

    void Execute() override {
        const EnhanceAncientParams order = Params;
        if (order.materials.empty()) return ui_services::Refuse("NEED_SELECT_AT_LEAST_1_MATERIAL");
        // The level reached is fixed here and serves both the price and the report after payment.
        const int level =
            ToWhole(AncientUtils::GetPowerLevelProgressWithMaterials(*order.mainAncient, order.materials));
        auto price = AncientUtils::GetEnhanceSoulCost(*order.mainAncient, level, int(order.materials.size()));
        if (!price) return ui_services::Refuse("ANCIENT_CANNOT_ENHANCE");
        // The callback holds its own copies of the order and the level, so it does not depend on
        // this command still being there when it runs.
        pay->Dispatch(
            shop::Currency::Soul, *price, [=] { Enhance(order, level); }, shop::Reason::EnhanceAncient);
    }
};

void BindAncientEnhancement(Context& context) {
    context.injectionBinder->BindSingle<OnAddEnhanceAncientMaterialSignal>();
    context.injectionBinder->BindSingle<OnRemoveEnhanceAncientMaterialSignal>();
    context.injectionBinder->BindSingle<OnEnhanceAncientSuccessSignal>();
    context.injectionBinder->BindSingle<UpdateEnhanceAncientPopupSignal>();
    context.commandBinder->Bind<AddEnhanceAncientMaterialSignal>().To<AddEnhanceAncientMaterialCmd>();
    context.commandBinder->Bind<RemoveEnhanceAncientMaterialSignal>().To<RemoveEnhanceAncientMaterialCmd>();
    context.commandBinder->Bind<EnhanceAncientSignal>().To<EnhanceAncientCmd>();
}
const app::Feature feature("ancient enhancement", BindAncientEnhancement);

}
}
