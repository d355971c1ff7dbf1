/*
 * Previews what the random rewards of a package may turn into. One preview rolls the random
 * rewards into concrete items, fills the hero's slots with them and dresses a model; its picks are
 * kept in the PackagePlayTestData service, so that coming back from a try shows the same items and
 * not a new roll. Another preview draws up to two ancients. Both write the visual ids that they
 * show to the shared CurrentBundlePackageRewardVisualInfo. The tiers on the labels come from the
 * config rows, not from the rolled item.
 */
#include "game/shop/packages/package_preview.h"
#include "engine/core/text.h"
#include "game/analytics/shop_events.h"
#include "game/app/coroutiner.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/bag/ancients/ancient_skill_view.h"
#include "game/bag/pets/pet_preview.h"
#include "game/battle/models/dressed_models.h"
#include "game/config/items/drop_tables.h"
#include "game/config/items/pet_tables.h"
#include "game/doors/shop_signals.h"
#include "game/doors/try_signals.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/shop/gallery/gallery_signals.h"
#include "game/shop/packages/bundle_parameter.h"
#include "game/shop/packages/bundles.h"
#include "game/shop/packages/package_signals.h"
#include "game/ui_services/utils_screens.h"

namespace shop {

using app::Service;
using app::SignalManager;
using items::EquipmentType;
using player_data::CurrentHero;
using player_data::ItemList;
using player_data::ItemType;
namespace Utils = items::Utils;

static const Registered<OneProductItemView, BundlePackageOneProductEquipmentContainer,
                        BundlePackageOneProductResourcesContainer, AncientEquipmentPackageItemView,
                        AncientEquipmentPackageRandomItem, AncientEquipmentPackageItemContainer>
    registered;

// The order must match the anchors of equipmentContainer, since OnCreate pairs them by position.
// Roll uses the list as a filter too: equipment of a type in neither list is dropped.
static constexpr EquipmentType equipmentTypes[] = {EquipmentType::HELMET,      EquipmentType::WEAPON,
                                                   EquipmentType::CHEST_ARMOR, EquipmentType::AMULET,
                                                   EquipmentType::PANT,        EquipmentType::RING};
// Begins with the weapon, unlike the list above, because the anchors of cosmeticContainer do.
static constexpr EquipmentType cosmeticTypes[] = {EquipmentType::COSMETIC_WEAPON, EquipmentType::COSMETIC_HELMET,
                                                  EquipmentType::COSMETIC_CHEST_ARMOR, EquipmentType::COSMETIC_WING};

// Gives a reference into the shared service object, so what is written here stays after the
// preview has finished.
static CurrentBundlePackageRewardVisualInfo& LooksOnDisplay() {
    return *Service::Get<CurrentBundlePackageRewardVisualInfo>();
}

// ---- Tiers

// From the first to the last that a row may give; without a row any.
static std::pair<items::EquipmentTier, items::EquipmentTier> TierRange(
    const std::vector<config::GradeDropPercentage>& tiers) {
    using items::EquipmentTier;
    // Reached as well when TiersOfEquipment finds no row for the id.
    if (tiers.empty()) return {EquipmentTier(1), EquipmentTier(3)};
    // Takes the ends of the list as they stand, so a row must name its tiers in ascending order.
    return {tiers.front().value, tiers.back().value};
}

// A row with tiers 1, 2 and 3 gives the titles of 1 and 3 with "~" between them; a row with a
// single tier gives that title alone.
static std::string TierText(const std::vector<config::GradeDropPercentage>& tiers) {
    const auto [first, last] = TierRange(tiers);
    const std::string text = Utils::GetEquipmentTierTitle(first, false);
    return first == last ? text : text + "~" + Utils::GetEquipmentTierTitle(last, false);
}

static std::vector<config::GradeDropPercentage> TiersOfEquipment(int randomEquipmentId) {
    auto* row = config::GetConfig<config::JsonRandomEquipmentConfig>()->FindRandomEquipment(randomEquipmentId);
    return row ? row->GradeDropPercentages() : std::vector<config::GradeDropPercentage>();
}

// ---- A slot

void OneProductItemView::Show(EquipmentType slot, const OneProductEquipmentData& pick) {
    Stress(bool(pick.EquipmentConfigId));
    if (!pick.EquipmentConfigId) return cell->ShowEmpty(slot);
    cell->ShowEquipment(Make<items::EquipmentCollectData>(pick.EquipmentConfigId, 1));
    // Comes after the cell is filled, so that the label ends up with the range of the reward.
    ShowTiers(pick.tiers);
}

void OneProductItemView::Show(const std::optional<OneProductPetData>& pick) {
    Stress(pick.has_value());
    if (pick) {
        cell->ShowPet(Make<items::PetCollectData>(pick->PetConfigId, 1));
        return ShowTiers(pick->tiers);
    }
    cell->ShowEmpty();
    // ShowEmpty is given no slot type here, so the pet icon is set separately, and after it.
    Utils::GetPetSlotIconDefault(cell->sp_icon);
}

// Empty slots step back behind what the package brings.
void OneProductItemView::Stress(bool isFilled) {
    random->SetActive(isFilled);
    // Set for filled slots too: a view is used again for the next package, and a slot that was
    // empty before must grow back from 0.7 to 1.
    const float scale = isFilled ? 1 : 0.7f;
    gameObject->SetLocalScale({scale, scale, 1});
}

void OneProductItemView::ShowTiers(const std::string& tiers) {
    cell->wg_tier->SetActive(true);
    cell->lb_tier->text = tiers;
}

// ---- The hero

void BundlePackageOneProductEquipmentContainer::OnCreate() {
    auto addTo = [](const Ref<GameObject>& anchor) {
        return Utils::InstantiatePrefab<OneProductItemView>("GUIPrefabs/Shop/OneProductEquipmentView", anchor);
    };
    // The number of views made so far is the index of the next anchor: the helmet takes 0, the
    // weapon 1. With too few anchors at() throws.
    for (auto type : equipmentTypes)
        equipmentViews.emplace_back(type, addTo(equipmentContainer.at(equipmentViews.size())));
    for (auto type : cosmeticTypes) cosmeticView.emplace_back(type, addTo(cosmeticContainer.at(cosmeticView.size())));
    petView = addTo(petContainer);
}

// Either restores the picks of the try or rolls new ones and stores them. The old picks are
// cleared first, or slots that this package doesn't fill would keep items of the last one.
void BundlePackageOneProductEquipmentContainer::Show(const ItemList& rewards) {
    auto trial = Service::Get<PackagePlayTestData>();
    equipment.clear();
    cosmetic.clear();
    petCandidates.clear();
    if (trial->IsTestBtnClicked) {
        equipment = trial->Equipment;
        cosmetic = trial->Cosmetic;
        // As the only candidate, the tried pet is certain to be picked again in ShowSlots.
        if (trial->petConfigId) petCandidates = {*trial->petConfigId};
    } else {
        Roll(rewards);
        trial->Equipment = equipment;
        trial->Cosmetic = cosmetic;
    }
    ShowSlots();
    ShowModel();
}

// Turns each random reward into one possible item. Equipment is kept by slot, so of two rewards
// for the same slot the later wins; pets are all collected, and ShowSlots picks one.
void BundlePackageOneProductEquipmentContainer::Roll(const ItemList& rewards) {
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
    auto pets = config::GetConfig<config::RandomPetConfig>();
    for (auto& reward : rewards) {
        if (reward->type == ItemType::RandomEquipment) {
            const OneProductEquipmentData pick{generator->Generate(reward->value),
                                               TierText(TiersOfEquipment(reward->value))};
            const auto type = pick.EquipmentConfigId->EquipmentType;
            if (std::ranges::count(equipmentTypes, type)) equipment[type] = pick;
            if (std::ranges::count(cosmeticTypes, type)) cosmetic[type] = pick;
        }
        if (reward->type != ItemType::RandomPet) continue;
        if (auto pet = items::GeneratePetLogic().Generate(reward->value, *pets, -1))
            petCandidates.push_back({pet, TierText(pets->GetRandomPet(reward->value)->GetTierDropPercentages())});
    }
}

// Fills the views and settles on the pet. Reading picks[type] adds an empty entry for a slot
// without an item, so later code must test EquipmentConfigId and not whether the key exists.
void BundlePackageOneProductEquipmentContainer::ShowSlots() {
    auto& looks = LooksOnDisplay();
    auto show = [&](const Views& views, PackagePlayTestData::Picks& picks) {
        for (auto& [type, view] : views) {
            view->Show(type, picks[type]);
            if (auto& item = picks[type].EquipmentConfigId) looks.SetVisualId(type, {item->visualId});
        }
    };
    show(equipmentViews, equipment);
    show(cosmeticView, cosmetic);
    MyPetPick.reset();
    if (!petCandidates.empty())
        MyPetPick = petCandidates[std::size_t(Utils::RandomRange(0, int(petCandidates.size())))];
    // Stored here and not in Show, because the pet is known only now. Without a pet this also
    // wipes the one of an earlier package.
    Service::Get<PackagePlayTestData>()->petConfigId = MyPetPick;
    if (MyPetPick) looks.SetPetVisualId(MyPetPick->PetConfigId->visualId);
    petView->Show(MyPetPick);
}

static void DressIn(battle::DisplayCharacterInfo& looks, const PackagePlayTestData::Picks& picks) {
    for (auto& [type, pick] : picks)
        if (auto& item = pick.EquipmentConfigId) looks.UpdateInfo(type, {item->visualId, item->Rarity, true});
}

// Builds the looks from nothing but the picks, so the hero's own gear isn't on the model. Loading
// ends in OnModelLoaded.
void BundlePackageOneProductEquipmentContainer::ShowModel() {
    Hide();
    auto hero = CurrentHero();
    auto seen = equipment;
    // Works on a copy: gear whose visual the hero has switched off is left off the model, yet its
    // slot still shows it.
    std::erase_if(seen, [&](auto& slot) { return !hero->_characterEquippedEquipmentData->IsEnableVisual(slot.first); });
    battle::DisplayCharacterInfo looks;
    DressIn(looks, seen);
    DressIn(looks, cosmetic);
    battle::LoadModelReview(hero->groupId, hero->subId, looks, Make<battle::UiLoadModelLogic>(modelRoot),
                            {this, &BundlePackageOneProductEquipmentContainer::OnModelLoaded});
}

void BundlePackageOneProductEquipmentContainer::OnModelLoaded(Ref<GameObject> model) {
    if (!ActiveAndEnabled()) return model->Destroy();  // it came too late
    // The pet waits for the hero's model because it is placed relative to it, moved by petShift
    // and turned the same way.
    if (MyPetPick)
        items::PetUtilities::LoadPetPreview(MyPetPick->PetConfigId, Make<battle::UiLoadModelLogic>(modelRoot),
                                            model->LocalPosition() + petShift, model->LocalEulerAngles());
}

// ShowModel calls this before each load, so that the previous model makes room for the new one.
void BundlePackageOneProductEquipmentContainer::Hide() { battle::ClearModel(battle::GetCharacterModelRoot2()); }

// Entries of cosmetic may be empty, so each is checked for an item.
bool BundlePackageOneProductEquipmentContainer::HasLooksToTry() const {
    return MyPetPick || std::ranges::any_of(cosmetic, [](auto& slot) { return bool(slot.second.EquipmentConfigId); });
}

// Starts from what the hero looks like now and changes only costumes and pet; the equipment picks
// are not used.
void BundlePackageOneProductEquipmentContainer::Try() {
    dungeon::CosmeticTestData looks{battle::DisplayCharacterInfo::Of(*CurrentHero()), {}};
    // His own costumes come off first. If the package has just wings, he tries them without the
    // costume weapon, helmet and armour that he wears.
    looks.cosmeticWeapon = looks.cosmeticHelmet = looks.cosmeticChestArmor = {};
    looks.cosmeticWing.reset();
    DressIn(looks, cosmetic);
    if (MyPetPick) looks.pet = Make<items::PetCollectData>(MyPetPick->PetConfigId, 2);
    // Set before the signal goes out, so that whatever it starts already finds the try begun.
    Service::Get<PackagePlayTestData>()->IsTestBtnClicked = true;
    SignalManager::Get<dungeon::TryLooksSignal>()->Dispatch(looks, false);
}

// ---- Coming back from a try

static Routine EndTry() {
    // The flag has to outlast the opening of the popup, since Show reads it to decide between the
    // tried picks and a new roll.
    co_yield Seconds{0.5f};
    Service::Get<PackagePlayTestData>()->IsTestBtnClicked = false;
}

// Other kinds of package fail the cast and count as coming from the shop.
static bool IsFromGallery(const Ref<AbsShowPackageInfoParameter>& package) {
    auto bundle = Cast<ShowBundlePackageInfoParameter>(package);
    return bundle && bundle->ShownFrom() == services::ItemLocationId::CosmeticGallery;
}

void ShowTriedPackageAgain() {
    auto trial = Service::Get<PackagePlayTestData>();
    if (!trial->IsTestBtnClicked) return;
    // The screen he came from is opened first and the package after it, so that closing the
    // package leaves him where he was.
    if (IsFromGallery(trial->PackageInfo)) SignalManager::Get<items::ShowCosmeticGalleryPopupSignal>()->Dispatch();
    else SignalManager::Get<ShowShopPopupSignal>()->Dispatch(trial->ShopTapType);
    SignalManager::Get<ShowBundlePackageOneProductPopupSignal>()->Dispatch(trial->PackageInfo);
    app::VORNCoroutiner::StartCoroutine(EndTry());
}

// ---- Amounts

void BundlePackageOneProductResourcesContainer::Show(const ItemList& rewards) {
    auto show = [&](ItemType type, const char* name, const Ref<Label>& label, const Ref<GameObject>& view) {
        // Hidden until a matching reward turns up. Amounts aren't added: with soul rewards of 500
        // and then 300 the label says 300.
        view->SetActive(false);
        for (auto& reward : rewards) {
            if (reward->type != type) continue;
            view->SetActive(true);
            label->text =
                "[b]" + Utils::NumberQuantityFormat(reward->value) + " " + app::LocalizationText::GetString(name);
        }
    };
    show(ItemType::Soul, "ITEM_TYPE_SOUL", lb_soul, wg_soul);
    show(ItemType::Crystal, "ITEM_TYPE_CRYSTAL", lb_crystal, wg_crystal);
}

// ---- Ancients

void AncientEquipmentPackageItemView::Show(const Ref<items::EquipmentConfigId>& equipment, int randomEquipmentId) {
    gameObject->SetActive(true);
    const auto tiers = TiersOfEquipment(randomEquipmentId);
    const auto [least, most] = TierRange(tiers);
    // Only the first skill is shown; an ancient without skills passes nullopt.
    const auto skills = equipment->GetAllAncientSkillInfos();
    AncientSkillView->ShowMinMaxStat(skills.empty() ? std::nullopt : std::optional(skills.front()), equipment->Rarity,
                                     least, most);
    equipmentView->ShowEquipment(Make<items::EquipmentCollectData>(equipment, 1));
    equipmentView->lb_tier->text = TierText(tiers);
}

void AncientEquipmentPackageRandomItem::Show(const player_data::ItemInfo& reward) {
    gameObject->SetActive(true);
    Utils::GetIconResources(reward.type, sp_icon, reward.value);
    Utils::ResizeIconResources(reward.type, 75, sp_icon);
    Utils::GetRandomEquipmentCardName(reward.value, lb_name);
}

void AncientEquipmentPackageItemContainer::OnCreate() {
    for (int i = 0; i < 2; ++i) {
        itemViews.push_back(Utils::InstantiatePrefab<AncientEquipmentPackageItemView>(
            "GUIPrefabs/Shop/AncientEquipmentPackageItemView", table->gameObject));
        randomItems.push_back(Utils::InstantiatePrefab<AncientEquipmentPackageRandomItem>(
            "GUIPrefabs/Shop/AncientEquipmentPackageRandomItem", table_random->gameObject));
    }
}

// Goes by position and doesn't check types, so the rewards must keep their order.
void AncientEquipmentPackageItemContainer::Show(const ItemList& rewards) {
    constexpr std::size_t amounts = 2;
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId);
    std::vector<int> shown;
    for (std::size_t i = 0; i < itemViews.size(); ++i) {
        // With three rewards the first view takes index 2, and the second, at 3, is hidden. Adding
        // to i rather than subtracting from size() keeps the unsigned numbers from wrapping on
        // short lists.
        if (amounts + i >= rewards.size()) {
            itemViews[i]->Hide();
            randomItems[i]->Hide();
            continue;
        }
        auto& reward = *rewards[amounts + i];
        // The visual ids already shown are passed to the draw, so the second one knows of the
        // first.
        auto ancient = generator->Generate(reward.value, nullptr, shown);
        shown.push_back(ancient->visualId);
        itemViews[i]->Show(ancient, reward.value);
        randomItems[i]->Show(reward);
    }
    LooksOnDisplay().Clear();
    LooksOnDisplay().SetVisualId(EquipmentType::ANCIENT, shown);
    // The tables are laid out last, once it is settled which views are active.
    table->Reposition();
    table_random->Reposition();
}

}
