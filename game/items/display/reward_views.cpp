/*
 * Shows rewards on cards, in list cells, in claim views and as notices of what was just received,
 * and previews a saved account. ShowReward first makes a card plain and then lets the function for
 * the item's kind overwrite what differs; ShowReceivedItem prepares its cell in the same way
 * before ShowByKind fills it. This order lets widgets be used again for another kind of item.
 * Kinds that are just an amount share one table, which both paths read. For those kinds the amount
 * is the item's value, while materials carry theirs in the quantity.
 */
#include "game/items/display/reward_views.h"
#include "game/app/level_text.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/config/reward_rows.h"
#include "game/items/display/item_cell.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_lookups.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/utils_screens.h"

namespace items {

using app::LocalizationText;
using player_data::CurrentHero;
using Roster = lobby::CharacterSelectionUtils;
using player_data::UserDataUtils;

static const Registered<SimpleRewardView, RewardItemView, RewardReceiveView, UserDataPreview> views;

static constexpr int tierFontSize = 22;

static void SetHeight(const Ref<Sprite>& icon, int height) { Utils::ResizeBaseOn(icon, Aspect::HeightLeads, height); }

// Missing widgets are passed over here and in SetText, because not every card or cell is built
// with all of them.
static void SetShown(const Ref<Component>& widget, bool on) {
    if (widget) widget->gameObject->SetActive(on);
}

static void SetText(const Ref<Label>& label, std::string text) {
    if (label) label->text = std::move(text);
}

// The kinds that are just an amount.
namespace {
struct Countable {
    ItemType type;
    const char* title;  // on a card; none: it has none
    // Size handed to the icon's resize on a card. It goes unused for kinds without a title, which
    // keep the plain card's size.
    int cardBox;
    const char* gained;  // in the line that tells of it
    // Icon height in the notice, used when the cell resizes itself and the caller gives no size.
    int gainedHeight;
};
}

// The ticket size also serves potions, materials and random cards; the item height serves
// equipment, pets and runes.
static constexpr int usualBox = 112, ticketBox = 95, itemHeight = 116;
// A kind listed here is handled as an amount in notices before any other case is looked at, so
// kinds that need their own drawing there must stay out.
static constexpr Countable countables[] = {
    {ItemType::Crystal, "SHOP_CRYSTAL_CARD_TITLE_FORMAT", usualBox, "CRYSTAL", 70},
    {ItemType::Stamina, "SHOP_STAMINA_CARD_TITLE_FORMAT", usualBox, "STAMINA", 70},
    {ItemType::Soul, "SHOP_SOUL_CARD_TITLE_FORMAT", usualBox, "SOUL", 70},
    {ItemType::SkillPoint, nullptr, usualBox, "SKILL_POINT", 40},
    {ItemType::CommonHpPotion, "SHOP_SPECIAL_HP_POTION_CARD_TITLE_FORMAT", ticketBox, "HP_POTION", 70},
    {ItemType::ExpTicket, "SHOP_SPECIAL_EXP_TICKET_CARD_TITLE_FORMAT", ticketBox, "EXP_TICKET", 86},
    {ItemType::SoulTicket, "SHOP_SPECIAL_SOUL_TICKET_TITLE_FORMAT", ticketBox, "SOUL_TICKET", 86},
    {ItemType::AutoTicket, "SHOP_SPECIAL_AUTO_TICKET_TITLE_FORMAT", ticketBox, "AUTO_TICKET", 86},
    {ItemType::Exp, nullptr, usualBox, "EXP", 82},
    {ItemType::RaidEntry, nullptr, usualBox, "RAID_ENTRY", 40},
    {ItemType::VideoTicket, nullptr, usualBox, "VIDEO_TICKET", 40},
    {ItemType::WarToken, "SHOP_WAR_TOKEN_TITLE_FORMAT", 70, "WAR_TOKEN", 80},
    {ItemType::ArenaKey, "SHOP_ARENA_KEY_TITLE_FORMAT", 70, "ARENA_KEY", 60}};

// Null means that the kind is more than an amount, and callers then take another path.
static const Countable* FindCountable(ItemType type) {
    auto found = std::ranges::find(countables, type, &Countable::type);
    return found == std::end(countables) ? nullptr : found;
}

// VideoTicket does not count as one here, so it keeps its background and the usual icon height.
static bool IsTicket(ItemType type) {
    return type == ItemType::ExpTicket || type == ItemType::SoulTicket || type == ItemType::AutoTicket;
}

// ---- The card

static void ShowTier(EquipmentTier tier, const Utils::RewardCard& card) {
    // The plain card has hidden the badge, so it must be shown again for items with a tier. A card
    // may have the badge but no label for the numeral.
    if (card.tierBadge) card.tierBadge->SetActive(true);
    if (!card.tier) return;
    card.tier->text = Utils::GetEquipmentTierTitle(tier, true);
    card.tier->fontSize = tierFontSize;
}

// Icon and name depend on the current hero, so the same piece can look different for another one.
static void ShowEquipmentCard(const Ref<EquipmentConfigId>& equipment, const Utils::RewardCard& card) {
    auto hero = CurrentHero();
    Utils::GetEquipmentBgRarity(equipment->Rarity, card.frame);
    Utils::GetEquipmentIcon(hero->groupId, hero->subId, equipment, card.icon);
    // Sized only after the icon is chosen, because the width follows from the shape of the sprite.
    SetHeight(card.icon, itemHeight);
    Utils::GetEquipmentName(equipment, hero->groupId, card.name);
    // Removes the number that the plain card wrote: the value of a piece of equipment is not an
    // amount.
    SetText(card.quantity, "");
    ShowTier(equipment->Tier, card);
    // The plain card has hidden the skill icons, and of all kinds only equipment brings them back.
    Utils::ShowEquipmentSkillIcon(card.skillIcons, equipment);
}

static void ShowPetCard(const Ref<PetConfigId>& pet, const Utils::RewardCard& card) {
    Utils::GetPetBgRarity(pet->Rarity, card.frame);
    Utils::GetPetIcon(pet, card.icon);
    SetHeight(card.icon, itemHeight);
    Utils::GetPetName(pet, card.name);
    SetText(card.quantity, "");
    ShowTier(pet->Tier, card);
}

// Runes have no tier, so the badge stays hidden as the plain card left it.
static void ShowRuneCard(const Ref<Rune>& rune, const Utils::RewardCard& card) {
    Utils::GetRuneBgRarity(rune->type, rune->rarity, card.frame);
    Utils::GetRuneIcon(rune, card.icon);
    SetHeight(card.icon, itemHeight);
    Utils::GetRuneName(rune->type, rune->rarity, card.name);
    SetText(card.quantity, "");
}

static void ShowMaterialCard(const Ref<CraftingMaterial>& material, const Utils::RewardCard& card) {
    Utils::GetMaterialBgRarity(material->type, material->rarity, card.frame);
    Utils::GetMaterialIcon(material, card.icon);
    SetHeight(card.icon, ticketBox);
    Utils::GetMaterialName(material->type, material->rarity, card.name);
    // Replaces the item's value, which the plain card wrote, with the material's own quantity.
    SetText(card.quantity, ToText(material->quantity));
}

// For random cards the item's value is the row of the card in its table. It picks the icon, the
// name and the lowest rank, and must not stay on the card as an amount.
static void ShowRandomCard(const ItemInfo& item, const Utils::RewardCard& card) {
    Utils::GetIconResources(item.type, card.icon, item.value);
    Utils::ResizeIconResources(item.type, ticketBox, card.icon);
    // Only several rune cards show their number: 3 rune cards show "3", a single one shows
    // nothing, and equipment and pet cards show nothing at any quantity.
    SetText(card.quantity, item.type == ItemType::RandomRune && item.quantity > 1 ? ToText(item.quantity) : "");
    if (item.type == ItemType::RandomEquipment) {
        Utils::GetEquipmentBgRarity(Utils::GetRandomEquipmentMinRarity(item.value), card.frame);
        Utils::GetRandomEquipmentCardName(item.value, card.name);
    } else if (item.type == ItemType::RandomRune) {
        // Rune cards share one fixed frame whatever they can yield; the lowest rank shows only in
        // the colour of the name.
        Utils::GetRuneBgRarity(RuneType::OFFENSE, RuneRarity::MAGIC, card.frame);
        Utils::GetRandomRuneCardName(item.value, card.name);
    } else {
        Utils::GetPetBgRarity(Utils::GetRandomPetMinRarity(item.value), card.frame);
        Utils::GetRandomPetCardName(item.value, card.name);
    }
}

static void ShowCountableCard(ItemType type, const Utils::RewardCard& card) {
    auto* kind = FindCountable(type);
    // Kinds without a title, such as Exp and RaidEntry, keep the plain card with its empty name,
    // and so do kinds that are not in the table.
    if (!kind || !kind->title) return;
    Utils::ResizeIconResources(type, kind->cardBox, card.icon);
    const std::string title = LocalizationText::GetString(kind->title);  // "{0} Souls" or "Arena key x{0}"
    // The amount has its own label, so the placeholder is cut out together with its space: "{0}
    // Souls" becomes "Souls" and "Arena key x{0}" becomes "Arena key".
    card.name->text = Replace(Replace(title, "{0} ", ""), " x{0}", "");
}

// The starting state of every card: no tier, no name, no skill icons, the value as the amount and
// the frame of the lowest rank. A card used again for another item depends on this to lose the
// rank colours and badge of the one before.
static void ShowPlainCard(const ItemInfo& item, const Utils::RewardCard& card) {
    if (card.tierBadge) card.tierBadge->SetActive(false);
    Utils::ClearRarityStyle(card.name);
    card.name->text = "";
    SetText(card.quantity, Utils::NumberQuantityFormat(item.value) + "[/b]");
    Utils::GetIconResources(item.type, card.icon);
    Utils::GetEquipmentBgRarity(Rarity::DAMAGED, card.frame);
    Utils::ResizeIconResources(item.type, usualBox, card.icon);
    for (auto& icon : card.skillIcons) SetShown(icon, false);
}

// The plain card has to come first, because the functions for each kind set only what differs from
// it.
void Utils::ShowReward(const Ref<ItemInfo>& item, const RewardCard& card) {
    ShowPlainCard(*item, card);
    switch (item->type) {
        case ItemType::Equipment: return ShowEquipmentCard(item->EquipmentConfigId, card);
        case ItemType::Pet: return ShowPetCard(item->PetConfigId, card);
        case ItemType::Rune: return ShowRuneCard(item->Rune, card);
        case ItemType::CraftingMaterial: return ShowMaterialCard(MaterialOf(*item), card);
        case ItemType::RandomEquipment:
        case ItemType::RandomRune:
        case ItemType::RandomPet: return ShowRandomCard(*item, card);
        // The skill point has no title in the table of amounts, so it takes its name here, with a
        // smaller icon.
        case ItemType::SkillPoint:
            card.name->text = LocalizationText::SHOP_VENDOR_SKILL_POINT;
            return SetHeight(card.icon, 50);
        default: return ShowCountableCard(item->type, card);
    }
}

Ref<SimpleRewardView> Utils::InstantiateRewardView(const Ref<GameObject>& parent) {
    return InstantiatePrefab<SimpleRewardView>("GUIPrefabs/SimpleRewardView", parent);
}

Ref<RewardReceiveView> Utils::InstantiateRewardReceiveView(const Ref<GameObject>& parent) {
    return InstantiatePrefab<RewardReceiveView>("GUIPrefabs/RewardReceivedView", parent);
}

Ref<ItemInfo> Utils::ParseItemInfo2(ItemType type, int value, int quantity) {
    return Make<ItemInfo>(type, value, quantity);
}

Ref<ItemInfo> Utils::ParseItemInfo2(std::string_view type, int value, int quantity) {
    return config::ParseItemInfo(type, value, quantity);
}

// ---- The views

void SimpleRewardView::Show(const Ref<player_data::ItemInfo>& item) {
    gameObject->SetActive(true);
    ItemInfo = item;
    // The widgets are matched by position, so their order must follow the fields of RewardCard.
    Utils::ShowReward(item, {sp_icon, sp_rarity, lb_name, lb_quantity, lb_tier, wg_tier, skillIcon});
}

// Draws souls and equipment. For other kinds the view is switched on and unlocked, but its other
// widgets stay as they were.
void RewardItemView::Show(const Ref<ItemInfo>& item) {
    gameObject->SetActive(true);
    if (item->type == ItemType::Soul) ShowSoul(item->value);
    if (item->type == ItemType::Equipment) ShowEquipment(item->EquipmentConfigId);
    icon_lock->SetActive(false);
}

void RewardItemView::ShowEquipment(const Ref<EquipmentConfigId>& equipment) {
    // The inventory drawing takes a collected piece, so the bare config is wrapped in one for the
    // call.
    InventoryTools::ShowEquipmentInInventory(Make<EquipmentCollectData>(equipment, 1),
                                             {lb_name, lb_tier, lb_rightTop, lb_leftTop, {}, sp_rarity, sp_icon});
    SetHeight(sp_icon, itemHeight);
    // These switches are the reverse of those in ShowSoul, so one view can go from souls to
    // equipment and back.
    SetShown(lb_leftTop, true);
    SetShown(lb_rightTop, true);
    wg_tier->SetActive(true);
    SetShown(lb_quantity, false);
}

void RewardItemView::ShowSoul(int amount) {
    lb_name->text = "[b]" + LocalizationText::GetString("ITEM_TYPE_SOUL");
    // Takes off the rank colours that a piece of equipment may have left on the name.
    Utils::ClearRarityStyle(lb_name);
    SetShown(lb_quantity, true);
    lb_quantity->pivot = Pivot::Bottom;
    lb_quantity->text = "[b]" + Utils::NumberQuantityFormat(amount);
    // Puts the amount in the middle, while its height is read back from the label and so stays as
    // laid out.
    lb_quantity->gameObject->SetLocalPosition({0, lb_quantity->gameObject->LocalPosition().y, 0});
    lb_quantity->color = Color();
    SetShown(lb_leftTop, false);
    SetShown(lb_rightTop, false);
    wg_tier->SetActive(false);
    Utils::GetIconResources(ItemType::Soul, sp_icon);
    SetHeight(sp_icon, 70);
    Utils::GetEquipmentBgRarity(Rarity::DAMAGED, sp_rarity);
}

void RewardReceiveView::OnCreate() {
    View::OnCreate();
    // The background is a sprite on the view's own object and may be missing, which
    // EnableBgAndQuality allows for.
    sp_bg = Get<Sprite>();
    bg2->SetActive(false);
}

// The flag is read when an item is shown, so this must be called before Show to hide the first
// background and the frame. Nothing here resets it, so it holds for later items too.
void RewardReceiveView::EnableBg2() {
    bg2->SetActive(true);
    disableBgAndQuality = true;
}

static int HeightToClaim(ItemType type) {
    switch (type) {
        case ItemType::SkillPoint: return 50;
        case ItemType::CraftingMaterial: return 90;
        case ItemType::RandomEquipment:
        case ItemType::RandomRune:
        case ItemType::RandomPet: return 100;
        // Tickets are as tall as random cards. What is left, such as souls, gets the full 120.
        default: return IsTicket(type) ? 100 : 120;
    }
}

// The amount is written first and then replaced for random cards, whose value is a table row and
// would read as a senseless number.
static void NameToClaim(const ItemInfo& item, const Ref<Label>& label) {
    const int amount = item.type == ItemType::CraftingMaterial ? item.quantity : item.value;
    label->text = "[b]" + Utils::NumberQuantityFormat(amount);
    // Resets a colour that an earlier random card may have left. The calls below set one again
    // where it is needed.
    label->color = Color();
    if (item.type == ItemType::RandomEquipment) Utils::GetRandomEquipmentCardName(item.value, label);
    if (item.type == ItemType::RandomRune) Utils::GetRandomRuneCardName(item.value, label);
    if (item.type == ItemType::RandomPet) Utils::GetRandomPetCardName(item.value, label);
}

void RewardReceiveView::Show(const Ref<ItemInfo>& item) {
    gameObject->SetActive(true);
    SetShown(lb_leftTop, false);
    SetShown(lb_rightTop, false);
    wg_tier->SetActive(false);
    Utils::GetIconResources(item->type, sp_icon, item->value);
    SetHeight(sp_icon, HeightToClaim(item->type));
    // Moves the icon back to the middle of its parent, wherever it stood before.
    sp_icon->gameObject->SetLocalPosition({});
    NameToClaim(*item, lb_name);
    // These kinds are shown without background and frame. A rune card keeps both, unless EnableBg2
    // was called.
    const bool standsFree =
        IsTicket(item->type) || item->type == ItemType::CommonHpPotion || item->type == ItemType::RandomEquipment;
    EnableBgAndQuality(!disableBgAndQuality && !standsFree);
}

// The sprites are disabled rather than their objects deactivated: the background sits on the
// view's own object, and switching that off would hide the whole view.
void RewardReceiveView::EnableBgAndQuality(bool on) {
    if (sp_bg) sp_bg->SetEnabled(on);
    if (sp_rarity) sp_rarity->SetEnabled(on);
}

void RewardReceiveView::EnableWgTick(bool on) {
    if (wgTick) wgTick->SetActive(on);
}

// ---- What was just received

namespace {

using Elements = InterfaceUtils::DisplayItemElements;

// What a kind reports back to ShowReceivedItem: the line of text and the height its icon would
// like. Kinds that return only a text get the default height.
struct Received {
    std::string text;
    int iconHeight = 76;
};

// True when the cell has the labels of an inventory slot, which are then shown.
bool ShowSlotLabels(const Elements& cell) {
    cell.wgTier->SetActive(true);
    // Both labels are needed for the look of an inventory slot. With one missing, neither is shown
    // and the caller draws the simpler cell.
    if (!cell.lbEnhance || !cell.lbRarity) return false;
    SetShown(cell.lbEnhance, true);
    SetShown(cell.lbRarity, true);
    return true;
}

// Matched by position with the widgets of an inventory slot. The name is left out, because a
// notice tells it in its text.
InventoryTools::Widgets AsSlot(const Elements& cell) {
    return {{}, cell.lbTier, cell.lbRarity, cell.lbEnhance, {}, cell.spRarity, cell.spIcon};
}

// A cell with slot labels is drawn like an inventory slot; otherwise only icon, frame and tier are
// set. The text is the same in both cases, the name in bold and in the colour of its rank.
Received ReceivedEquipment(const Ref<EquipmentConfigId>& equipment, const Elements& cell) {
    auto hero = CurrentHero();
    if (ShowSlotLabels(cell)) {
        InventoryTools::ShowEquipmentInSlot(hero->groupId, hero->subId, Make<EquipmentCollectData>(equipment, 1),
                                            AsSlot(cell));
    } else {
        Utils::GetEquipmentIcon(hero->groupId, hero->subId, equipment, cell.spIcon);
        Utils::GetEquipmentBgRarity(equipment->Rarity, cell.spRarity);
        cell.lbTier->text = Utils::GetEquipmentTierTitle(equipment->Tier, true);
    }
    return {Utils::InRarityColor(Utils::GetEquipmentName(equipment, hero->groupId), equipment->Rarity)};
}

Received ReceivedPet(const Ref<PetConfigId>& pet, const Elements& cell) {
    if (ShowSlotLabels(cell)) {
        InventoryTools::ShowPetInSlot(Make<PetCollectData>(pet, 0), AsSlot(cell));
    } else {
        Utils::GetPetIcon(pet, cell.spIcon);
        Utils::GetPetBgRarity(pet->Rarity, cell.spRarity);
        cell.lbTier->text = Utils::GetEquipmentTierTitle(pet->Tier, true);
    }
    return {Utils::InRarityColor(Utils::GetPetName(pet), pet->Rarity)};
}

// The tier badge stays hidden, because ShowReceivedItem switched it off and a rune does not bring
// it back.
Received ReceivedRune(const Ref<Rune>& rune, const Elements& cell) {
    Utils::GetRuneIcon(rune, cell.spIcon);
    Utils::GetRuneBgRarity(rune->type, rune->rarity, cell.spRarity);
    return {LocalizationText::Format("REWARD_NOTIFY_GAINED_RUNE", Utils::GetRuneName(rune->type, rune->rarity))};
}

Received ReceivedMaterial(const Ref<CraftingMaterial>& material, const Elements& cell) {
    Utils::GetMaterialIcon(material, cell.spIcon);
    Utils::GetMaterialBgRarity(material->type, material->rarity, cell.spRarity);
    return {LocalizationText::Format("REWARD_NOTIFY_GAINED_CRAFTING_MATERIAL",
                                     Utils::GetMaterialName(material->type, material->rarity),
                                     Utils::NumberQuantityFormat(material->quantity))};
}

Received ReceivedHero(int groupId, const Elements& cell) {
    // The atlas is set before the avatar is chosen, so that the sprite is looked for in the right
    // one.
    cell.spIcon->atlas = Utils::GetUIInterface();
    Utils::GetCharacterAvatar(groupId, cell.spIcon);
    const std::string name = LocalizationText::GetString(fmt::format("CHARACTER_{}_FULLNAME", groupId));
    return {LocalizationText::Format("REWARD_NOTIFY_UNLOCK_CHARACTER", name), 70};
}

Received ReceivedAmount(const Countable& kind, int amount, const Elements& cell) {
    // Experience stands without background and frame. The other amounts get the frame of the
    // lowest rank.
    if (kind.type == ItemType::Exp) {
        cell.spBackground->SetEnabled(false);
        SetShown(cell.spRarity, false);
    } else {
        Utils::GetEquipmentBgRarity(Rarity::DAMAGED, cell.spRarity);
    }
    // Tickets blank both sprites. This has to follow the choice of the frame above, which would
    // otherwise put one back.
    if (IsTicket(kind.type)) cell.spBackground->sprite = cell.spRarity->sprite = "empty";
    // The table holds only the end of the key: souls ask for REWARD_NOTIFY_GAINED_SOUL.
    const std::string key = std::string("REWARD_NOTIFY_GAINED_") + kind.gained;
    return {LocalizationText::Format(key, Utils::NumberQuantityFormat(amount)), kind.gainedHeight};
}

// The table of amounts is asked first, and the switch handles what it does not hold.
Received ShowByKind(const ItemInfo& item, const Elements& cell) {
    if (auto* kind = FindCountable(item.type)) return ReceivedAmount(*kind, item.value, cell);
    switch (item.type) {
        case ItemType::Equipment: return ReceivedEquipment(item.EquipmentConfigId, cell);
        case ItemType::Pet: return ReceivedPet(item.PetConfigId, cell);
        case ItemType::Rune: return ReceivedRune(item.Rune, cell);
        case ItemType::CraftingMaterial: return ReceivedMaterial(MaterialOf(item), cell);
        case ItemType::Character: return ReceivedHero(item.value, cell);
        // A kind without a text of its own shows its enum name and value. It reports the icon's
        // present height, so resizing leaves the icon as it is.
        default: return {fmt::format("{} ( {})", ToText(item.type), item.value), cell.spIcon->Height()};
    }
}

}

// Resets the cell, lets the kind fill it, then sizes the icon, writes the text and calls back. The
// kind may change the sprite, so sizing has to wait until after it.
void InterfaceUtils::ShowReceivedItem(const Ref<ItemInfo>& item, const DisplayItemElements& elements,
                                      const DisplayItemParameters& parameters) {
    Utils::GetIconResources(item->type, elements.spIcon);
    elements.wgTier->SetActive(false);
    elements.spBackground->SetEnabled(true);
    SetShown(elements.spRarity, true);
    SetShown(elements.lbEnhance, false);
    SetShown(elements.lbRarity, false);
    const Received shown = ShowByKind(*item, elements);
    // An icon size below 1 counts as not given, and the height wished for by the kind is used:
    // with size 0 a stamina reward gets 70, with size 50 it gets 50.
    if (parameters.autoResize)
        SetHeight(elements.spIcon, parameters.iconSize >= 1 ? parameters.iconSize : shown.iconHeight);
    SetText(elements.lbDesc, shown.text);
    // Called last, when the cell is complete. It is not tested first, so the parameters must hold
    // something callable.
    parameters.callback();
}

static std::string LastPlayed(int time) {
    // A time of zero stands for an account that was never played and must not be turned into a
    // date.
    if (time == 0) return LocalizationText::GetString("SAVE_NEVER_PLAYED");
    const Date last = app::TimeUtils::ParseToDateTime(time);
    return LocalizationText::Format("SAVE_LAST_PLAYED", app::TimeUtils::DateTimeToMonthDayLocalize(last), last.Year(),
                                    fmt::format("{:02}:{:02}", last.Hour(), last.Minute()));
}

// The strongest first: a player who replaces an account must see what goes with it.
static std::string OtherHeroes(const player_data::UserData& account) {
    // Works on a copy of the list, so removing and sorting leave the account as it is.
    auto heroes = account.MainCharacterCollectDatas;
    // The current hero has labels of its own in the preview and would otherwise be listed twice.
    std::erase(heroes, account.GetCurrentCharacterData());
    // Heroes with equal experience keep the order they have in the account.
    std::ranges::stable_sort(heroes, std::greater(), [](auto& hero) { return hero->exp; });
    std::string text;
    for (auto& hero : heroes) {
        const std::string name = Roster::GetCharacterFirstName(Roster::GetCharacterCode(hero->groupId));
        // The first entry opens with a plus and the later ones with a comma, as in "+ A 40, B 12".
        // An account with one hero gives an empty text.
        text += fmt::format("{}{} {}", text.empty() ? "+ " : ", ", name, UserDataUtils::GetCharacterLevel(*hero));
    }
    return text;
}

// The account must have a current hero, whose name, level, souls, crystals and avatar stand for
// the whole account.
void UserDataPreview::Show(const Ref<player_data::UserData>& account) {
    gameObject->SetActive(true);
    auto hero = account->GetCurrentCharacterData();
    lb_lv->text = app::HeroSheetLevel(UserDataUtils::GetCharacterLevel(*hero));
    lb_name->text = hero->displayName;
    lb_soul->text = Utils::NumberQuantityFormat(hero->GetSoul());
    lb_crystal->text = Utils::NumberQuantityFormat(hero->GetCrystal());
    lb_others->text = OtherHeroes(*account);
    lb_lastPlayed->text = LastPlayed(account->lasTimePlayed);
    int seconds = 0;
    // The time played is summed over all heroes, the current one included, whereas souls and
    // crystals are those of the current hero alone.
    for (auto& each : account->MainCharacterCollectDatas) seconds += each->totalTimePlayed2;
    lb_timePlayed->text = app::TimeUtils::InWords(app::TimeUtils::TimeToHoursFormat(seconds));
    Utils::GetCharacterAvatar(hero, sp_avatar);
}

}
