/*
 * Deals a single card, the first of the items in the signal, and turns it over. Show lays the card
 * face down and starts Present, which waits for the deal, lets a precious card tremble, turns it
 * and then brings up the close button. Close ends the show and runs OnFinish. The counter `shows`
 * ties each Present to its own Show, so a routine left over from an earlier card gives up.
 */
#include "game/shop/card_draw.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_lookups.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/reward_views.h"
#include "game/ui_services/sound_manager.h"

namespace shop {

using items::Rarity;
using player_data::ItemInfo;
using player_data::ItemType;
using ui_services::UISfx;

static const Registered<DrawShopBoughtPopup> popups;

// Whatever is neither a rune nor a pet is read as equipment, so its EquipmentConfigId must be set.
static Rarity RarityOf(const ItemInfo& item) {
    if (item.type == ItemType::Rune) return items::Utils::ConvertRarity(item.Rune->rarity);
    return item.type == ItemType::Pet ? item.PetConfigId->Rarity : item.EquipmentConfigId->Rarity;
}

static bool IsHighQuality(const ItemInfo& item) {
    // Runes count as precious from a lower rank than the rest. The comparison relies on Rarity
    // being declared in rising order.
    return RarityOf(item) >= (item.type == ItemType::Rune ? Rarity::RARE : Rarity::LEGENDARY);
}

static std::string BackIconOf(const ItemInfo& item) {
    if (item.type == ItemType::Pet) return items::Utils::GetRandomPetCardIcon();
    if (item.type == ItemType::Rune) return items::Utils::GetRandomRuneCardIcon({.types = {item.Rune->type}});
    return items::Utils::GetRandomEquipmentCardIcon({.types = {{item.EquipmentConfigId->EquipmentType, 100}}});
}

static void Play(UISfx sound, bool checkInterrupt) {
    if (auto& sounds = app::Service::Get<ui_services::SoundManager>()) sounds->PlaySfx(sound, false, checkInterrupt);
}

void DrawShopBoughtPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(closeBtnLarge).Add(this, &DrawShopBoughtPopup::Close);
}

void DrawShopBoughtPopup::Show(const ShowShopTreasureChestFxParameter& shown) {
    parameter = shown;
    auto item = parameter.ItemInfos.at(0);
    SetActive(false);  // one that stayed must come before the mask again, for the back key
    SetActive(true);
    LayFaceDown(*item);
    itemView->Show(item);
    items::Utils::GetEquipmentRarityTitle(RarityOf(*item), lb_rarity);
    Play(UISfx::SHOP_CHEST_DRAW_SINGLE, false);
    // The routine gets the number of this show. If a second Show raises `shows` to 2, the routine
    // holding 1 stops at its next check.
    StartTask(Present(item, ++shows));
}

void DrawShopBoughtPopup::LayFaceDown(const ItemInfo& item) {
    for (auto& part : {front, rays, sparks, closeBtnLarge}) part->SetActive(false);
    back->SetActive(true);
    items::Utils::UpdateIcon(backIcon, BackIconOf(item), items::AtlasName::ICON_ATLAS);
    // Coloured while still hidden, so the rays have the right colour from the moment they appear.
    for (auto& ray : rays->AllBelow<Sprite>(true)) ray->color = items::Utils::GetRarityColor(RarityOf(item));
}

Routine DrawShopBoughtPopup::Present(Ref<ItemInfo> item, int ofShow) {
    deal->Restart();
    while (deal->Enabled()) co_yield NextFrame{};
    const bool isHigh = IsHighQuality(*item);
    if (isHigh) {
        rays->SetActive(true);
        tremble->Restart();
        co_yield Seconds{fxCardHighDuration};
    }
    if (ofShow != shows) co_return;
    Play(isHigh ? UISfx::SHOP_CHEST_REVEAL_HIGH_GRADE_ITEM : UISfx::SHOP_CHEST_REVEAL_ITEM, true);
    // Turn is called with values running from -1 to 1, and the routine waits here until the motion
    // has ended.
    auto turning =
        Motion::Start(gameObject, -1, 1, turnDuration, Easing::SineInOut, {this, &DrawShopBoughtPopup::Turn});
    while (turning->Running()) co_yield NextFrame{};
    co_yield Seconds{delaySetToDone};
    // EnableBack looks at this button, so the back key starts to work at the same moment.
    if (ofShow == shows) closeBtnLarge->SetActive(true);
}

// From -1, face down, to 1, face up.
void DrawShopBoughtPopup::Turn(float width) {
    // The width shrinks to the edge and grows again: -0.5 gives 0.5 with the back still showing, 0
    // gives the lower limit of 0.01, which keeps the scale from becoming zero.
    card->SetLocalScale({std::max(std::abs(width), 0.01f), 1, 1});
    if (width < 0) return;
    back->SetActive(false);
    for (auto& part : {front, rays, sparks}) part->SetActive(true);
}

void DrawShopBoughtPopup::Close() {
    // Also turns the back key off, which matters when the popup stays open for the next card.
    closeBtnLarge->SetActive(false);
    if (parameter.DisableWhenFinish) Hide();
    // The callback is taken out before it runs, so it runs once per Show, and a Show called from
    // inside it can store a new one.
    std::exchange(parameter.OnFinish, {})();
}

namespace {
class ShowShopTreasureChestFxPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ShowShopTreasureChestFxParameter> parameter;
    void Execute() override {
        GetInstance<DrawShopBoughtPopup>("GUIPrefabs/Shop/DrawShopBoughtPopup", ui_services::PopupCamera::UI_4)
            ->Show(parameter);
    }
};
}

static void BindCardDraw(Context& context) {
    context.commandBinder->Bind<ShowShopTreasureChestFxPopupSignal>().To<ShowShopTreasureChestFxPopupCmd>();
}
static const app::Feature feature("card draw", BindCardDraw);

}
