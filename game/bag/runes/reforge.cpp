/*
 * Reforges a piece of equipment with a rune and settles which version the player ends up with. The
 * command checks the rune and the price, rolls a new configuration onto a copy, and either puts
 * the copy in place of the owned piece or records an open choice in the inventory. Taking the new
 * piece replaces the old one and then closes the choice through EndChoice; while a choice is open,
 * a notice in the main scene asks again. The refusals, price and skill comparison in ReforgeUtils
 * serve the screens as well, and the refusals are for the caller to ask before it sends the
 * signal.
 */
#include "game/bag/runes/reforge.h"
#include "game/analytics/item_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/payment.h"
#include "game/doors/popup_notify.h"
#include "game/items/display/item_texts.h"
#include "game/items/equipment/item_logic.h"
#include "game/items/equipment/seeded_roll.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/reforge_roll.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/save_controller.h"
#include "game/records/items/crafting_data.h"
#include "game/ui_services/common_popups.h"

namespace items {
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;

static Ref<AbsCharacterGenerateEquipmentLogic> Generator() {
    return EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
}

// The sell value divided by the constant of the ore: a value of 1000 and a constant of 4 cost 250
// souls. A constant of zero or less means free and keeps the division from running on zero. The
// command and the panel both treat a price below 1 as free.
int ReforgeUtils::GetReforgePrice(const Item& item, RuneType ore) {
    double divisor = RuneUtils::GetRuneConfig()->GetRunePriceConstant(ore).reforgePriceConstant;
    if (divisor <= 0) return 0;
    return ToWhole(double(float(GetIItemLogic(EnhanceItemType::EQUIPMENT)->GetSellPriceBeforeDivide(item))) / divisor);
}

bool ReforgeUtils::IsActiveSkillMaxLevel(const EquipmentSkillInfo& skill) {
    return ReforgeEquipmentDropLogic::IsMaxLevel(Generator()->GetEquipmentDropConfig(), skill);
}

const char* ReforgeUtils::FindRefusal(const Item& item, RuneType ore) {
    bool raisesSkill = ore == RuneType::REFORGE_SKILL_LEVEL;
    if ((raisesSkill || ore == RuneType::REFORGE_SKILL_TYPE) && item->configId->EquipmentType != EquipmentType::WEAPON)
        return "RUNE_ONLY_FOR_WEAPON";
    // A weapon without active skills is refused here too, because all_of is true for an empty
    // list.
    if (raisesSkill && std::ranges::all_of(item->configId->GetAllActiveSkillsInfo(), IsActiveSkillMaxLevel))
        return "ALREADY_MAX_SKILL";
    return FindRefusal(item);
}

const char* ReforgeUtils::FindRefusal(const Item& item) {
    // With a limit of 3, a count of 2 passes and a count of 3 is refused as used up. With a limit
    // of 0 even an untouched piece is refused, under the other key, since it could never be
    // reforged at all.
    const int most = Utils::GetEquipmentMaxReforgeCount(item->Rarity());
    if (item->reforgeCount < most) return nullptr;
    return most > 0 ? "ALREADY_MAX_REFORGE" : "NEVER_REFORGED";
}

const char* ReforgeUtils::DescribeNoSockets(const Item& item) {
    return FindRefusal(item) ? "RUNE_NEVER_SOCKET_HINT" : "RUNE_NO_SOCKET_HINT";
}

// Where this is false the player gets no choice: the command replaces the owned piece at once.
bool ReforgeUtils::IsEnableKeep(ReforgeType type) {
    return type != ReforgeType::REFORGE_SKILL_LEVEL &&
           lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::ReforgeKeep);
}

ReforgeUtils::Item ReforgeUtils::CloneEquipment(const Item& item) { return DeepCopy(item); }

std::vector<ShowDiffSkillParameter> ReforgeUtils::GenerateShowDiffSkillParameters(const Item& item) {
    if (!item) return {};
    // Stands in for a missing passive skill, so that the first line is always the passive one and
    // a newly gained passive finds a line of its own type to be compared with. Its level 0 makes
    // the whole new level count as gain.
    const EquipmentSkillInfo none{"null", 0, EquipmentSkillType::PassiveSkill};
    auto skills = item->configId->GetAllActiveSkillsInfo();
    skills.insert(skills.begin(), item->configId->GetPassiveSkillInfo().value_or(none));
    std::vector<ShowDiffSkillParameter> lines;
    for (auto& skill : skills) lines.push_back({skill.skillId, skill.lv, skill.SkillType});
    return lines;
}

// The level of the skill whose place the new one took; 0 where it is one more.
static int TakeLevel(std::vector<ShowDiffSkillParameter>& gone, const ShowDiffSkillParameter& newSkill) {
    auto replaced = std::ranges::find(gone, newSkill.skillType, &ShowDiffSkillParameter::skillType);
    if (replaced == gone.end()) return 0;
    const int level = replaced->lv;
    // Each lost skill is used up by one new skill; otherwise two new ones of the same type would
    // both be measured against the same old level.
    gone.erase(replaced);
    return level;
}

// Say A at level 2 and B at level 3 become A at 4 and C at 5, all active. A is compared with
// itself and gains 2; C takes the place of B and gains 5 - 3 = 2. A further active skill D at
// level 1 finds nothing left to replace and gains 1. Without an owned piece the left side is empty
// and the differences stay 0.
ReforgeSkillComparerResult ReforgeUtils::CompareReforgedSkill(const Item& owned, const Item& reforged) {
    ReforgeSkillComparerResult result{GenerateShowDiffSkillParameters(owned),
                                      GenerateShowDiffSkillParameters(reforged)};
    if (!owned) return result;
    auto gone = result.skillLeft;
    // Skills that the piece has kept are taken out first, so that a new skill cannot be paired
    // with one that is still there.
    std::erase_if(gone, [&](auto& skill) {
        return std::ranges::count(result.skillRight, skill.skillId, &ShowDiffSkillParameter::skillId) > 0;
    });
    for (auto& line : result.skillRight) {
        auto before = std::ranges::find(result.skillLeft, line.skillId, &ShowDiffSkillParameter::skillId);
        line.comparerDiff = float(line.lv - (before == result.skillLeft.end() ? TakeLevel(gone, line) : before->lv));
    }
    return result;
}

// Only closes the choice, saves and reports it. It does not touch the equipment, so a piece that
// is taken has to be in the inventory before this call.
void ReforgeUtils::EndChoice(ReforgeType type, const Item& chosen, const std::string& action) {
    CurrentHero()->inventoryData->reforgeChoice = nullptr;
    player_data::SaveSoon();
    auto& item = *chosen->configId;
    services::SendCoreLoopReforgeEnd({}, ToText(type), ToText(item.EquipmentType), ToText(item.Rarity), action);
}

namespace {

ReforgeUtils::Item CopyWith(const ReforgeUtils::Item& item, const Ref<EquipmentConfigId>& reforged, ReforgeType type) {
    auto copy = ReforgeUtils::CloneEquipment(item);
    copy->configId = reforged;
    // Runs after the new configuration is set, so the slots are reset on that one. This is done to
    // the copy alone: the owned piece keeps its runes until it is replaced.
    if (type == ReforgeType::REFORGE_SOCKET) copy->ResetRuneSlots();
    return copy;
}

class ReforgeEquipmentWithRuneCmd : public Command {
    static constexpr int runeConsumeQuantity = 1;
    Inject<EquipmentCollectData> item;
    Inject<Rune> rune;
    Inject<OnReforgeEquipmentWithRuneSuccessSignal> onSuccess;
    Ref<player_data::MainCharacterData> hero = CurrentHero();

    ReforgeType Kind() const { return RuneUtils::ToReforgeType(rune->type); }

    void Execute() override {
        if (Kind() == ReforgeType::Undefined) return Reforge();
        // Checked before the payment, so that no souls are spent when the rune is not there.
        if (hero->inventoryData->GetRuneCount(rune->type, rune->rarity) < runeConsumeQuantity)
            return ui_services::Refuse("RUNE_NOT_FOUND");
        int price = ReforgeUtils::GetReforgePrice(item, rune->type);
        if (price < 1) return Reforge();
        SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
            shop::Currency::Soul, price, [this] { Reforge(); }, shop::Reason::ReforgeEquipment);
    }

    void Reforge() {
        auto streams = hero->GetRandomSeedData();
        // The seed is looked up by piece and ore together. The roll has to be set up before
        // ReforgeGenerate and is held until the end of the method.
        SeededRoll roll(
            streams->reforgeRandomSeedData.GetRandomSeed(ReforgeRandomSeedKey(item->collectID, rune->type)));
        // An ore without a kind of reforge stops here, before the rune or the reforge count is
        // touched.
        if (Kind() == ReforgeType::Undefined) return;
        auto copy = CopyWith(item, Generator()->ReforgeGenerate(Kind(), item->configId), Kind());
        hero->inventoryData->RemoveRune(rune->type, rune->rarity, runeConsumeQuantity);
        // The copy was made before this and does not follow the original, so both are raised: from
        // 1 to 2, whichever one the player keeps. Keeping the old piece still uses up a reforge.
        item->AddReforgeCount();
        copy->AddReforgeCount();
        player_data::EquipmentReforgeListener().OnReforge();
        services::SendCoreLoopReforgeBegin(services::CoreloopData(hero), ToText(Kind()),
                                           ToText(item->configId->EquipmentType), ToText(item->configId->Rarity));
        Service::Get<ui_services::SoundManager>()->PlaySfx(ui_services::UISfx::EQUIP_RUNE);
        const bool mayKeep = ReforgeUtils::IsEnableKeep(Kind());
        // Without a choice the new one is the player's at once, even if he quits before he has looked at it.
        if (mayKeep) hero->inventoryData->reforgeChoice = Make<ReforgeChoice>(item->collectID, Kind(), copy->configId);
        else hero->inventoryData->ReplaceEquipment(item->collectID, copy);
        // Asked for once the rune is gone and the result is recorded, so that they are saved
        // together and before any screen reacts.
        player_data::SaveSoon();
        onSuccess->Dispatch();
        SignalManager::Get<ShowReforgeResultConfirmPopupSignal>()->Dispatch({item, copy, Kind(), mayKeep});
    }
};

// If the player quit before he had chosen, he is asked again before he can do anything else with the piece.
class ReforgeChoiceNotify : public AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsByPassCheckTutorial() override { return true; }
    bool IsNotify(const std::string&) override { return Piece() != nullptr; }
    void Process(Callback<> onContinue, Callback<>) override {
        auto& choice = *hero->inventoryData->reforgeChoice;
        // The record holds the new configuration but no whole piece, so the copy is built again
        // from the owned one. That one already has the raised reforge count, which the copy takes
        // over.
        auto copy = CopyWith(Piece(), choice.reforged, choice.type);
        SignalManager::Get<ShowReforgeResultConfirmPopupSignal>()->Dispatch(
            {Piece(), copy, choice.type, true, onContinue});
    }

    // The piece that an open choice is about, or nothing when there is no choice, its
    // configuration is missing, the piece has left the bag, or the two do not match in type and
    // rarity. With nothing, the notice stays silent.
    Ref<EquipmentCollectData> Piece() const {
        auto& choice = hero->inventoryData->reforgeChoice;
        if (!choice || !choice->reforged) return {};
        auto piece = hero->inventoryData->GetEquipmentCollectData(choice->collectID);
        return piece && IsMadeOf(*piece->configId, *choice->reforged) ? piece : nullptr;
    }
    // No reforge changes these.
    static bool IsMadeOf(const EquipmentConfigId& piece, const EquipmentConfigId& reforged) {
        return piece.EquipmentType == reforged.EquipmentType && piece.Rarity == reforged.Rarity;
    }
    Ref<player_data::MainCharacterData> hero = CurrentHero();
};

const Notices notices(NotifyRank::ReforgeChoice,
                      [](PopupNotifyManager& manager) { manager.AddAbsNotify(Make<ReforgeChoiceNotify>()); });

class ReforgeConfirmTakeNewEquipmentCmd : public Command {
    Inject<ReforgeConfirmTakeNewEquipmentParameter> parameter;
    Inject<OnReforgeResultConfirmedSignal> onConfirmed;

    void Execute() override {
        auto inventory = CurrentHero()->inventoryData;
        // Comes before EndChoice, which clears the choice and saves; the other way round, a save
        // could hold the old piece with the choice already gone.
        inventory->ReplaceEquipment(parameter->originalEquipment->collectID, parameter->reforgedEquipment);
        ReforgeUtils::EndChoice(parameter->reforgeType, parameter->reforgedEquipment, "Take");
        onConfirmed->Dispatch();
    }
};

void BindReforge(Context& context) {
    context.commandBinder->Bind<ReforgeEquipmentWithRuneSignal>().To<ReforgeEquipmentWithRuneCmd>();
    context.commandBinder->Bind<ReforgeConfirmTakeNewEquipmentSignal>().To<ReforgeConfirmTakeNewEquipmentCmd>();
}
const app::Feature feature("reforge", BindReforge);

}
}
