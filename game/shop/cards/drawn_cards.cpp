/*
 * Plays the show of drawn cards as steps on a clock, then hands over to the player or to a
 * routine. Show clears the last show, takes the items and sets the step to Waiting. OnFrame places
 * the cards at switchFrame and activates them at endFrame, with separate timings for a pack and a
 * single card. A single card is then turned by TurnSingle, while a pack waits for taps or for
 * OpenAll; both routines finish in ShowDoneButtons. Each routine carries the number of its show
 * and stops once `shows` has moved on.
 */
#include "game/shop/cards/drawn_cards.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/rewards/reward_popup.h"
#include "game/config/shop/shop_products.h"
#include "game/records/saturated.h"
#include "game/shop/purchase_confirm.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace shop {

using app::SignalManager;
using ui_services::UISfx;

static const Registered<DrawShopBoughtPopup> popups;

static void Play(UISfx sound) {
    if (auto& sounds = app::Service::Get<ui_services::SoundManager>()) sounds->PlaySfx(sound);
}

void DrawShopBoughtPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(closeBtn).Add(this, &DrawShopBoughtPopup::Close);
    OnClick(closeBtnLarge).Add(this, &DrawShopBoughtPopup::Close);
    OnClick(openAllBtn).Add(this, &DrawShopBoughtPopup::TurnAll);
    OnClick(btnBuyMore).Add(this, &DrawShopBoughtPopup::BuyMore);
}

// ---- The show

void DrawShopBoughtPopup::Show(const ShowShopTreasureChestFxParameter& shown) {
    parameter = shown;
    ++shows;
    Clear();
    SetActive(false);  // one that stayed must come before the mask again, for the back key
    SetActive(true);
    TakeItems(parameter.ItemInfos);
    bgPack->SetActive(IsPack());
    bgSingle->SetActive(!IsPack());
    pack->gameObject->SetActive(IsPack());
    Play(IsPack() ? UISfx::SHOP_CHEST_DRAW_PACK : UISfx::SHOP_CHEST_DRAW_SINGLE);
    elapsed = 0;
    step = Step::Waiting;
}

void DrawShopBoughtPopup::Clear() {
    for (auto& card : cards) card->gameObject->Destroy();
    cards.clear();
    for (auto& part : {pack->gameObject, burst, closeBtn, closeBtnLarge, openAllBtn, btnBuyMore})
        part->SetActive(false);
    lb_about->text.clear();
}

void DrawShopBoughtPopup::TakeItems(Items items) {
    // Only the display is cut: of 14 items the last three get no card.
    if (items.size() > MAX_CARDS) items.resize(MAX_CARDS);
    // Taken before the swap below, so the first item as delivered decides the look of the pack and
    // of all backs.
    cardType = GetDrawCardType(*items.at(0));
    pack->SetCardType(cardType);
    const auto precious =
        std::ranges::find_if(items, [](auto& item) { return DrawShopBoughtCardView::IsHighQuality(*item); });
    // The two trade places and the others keep theirs. The leading item is also the one
    // ShowDoneButtons tells about.
    if (precious != items.end()) std::swap(*precious, items.front());
    cardItems = std::move(items);
}

void DrawShopBoughtPopup::OnFrame() {
    if (step == Step::Done) return;
    elapsed += Time::RealDelta();
    const auto& frames = IsPack() ? framePack : frameSingle;
    // Two separate checks, not an else, so one long frame can pass both marks. The cards are then
    // still placed before they are activated. A mark at frame 45 is reached after 1.5 seconds.
    if (step == Step::Waiting && Reaches(frames.switchFrame)) {
        step = Step::Dealt;
        SignalManager::Get<ui_services::ScaleGameTimeSignal>()->Dispatch(1);
        PlaceCards();
    }
    if (step == Step::Dealt && Reaches(frames.endFrame)) {
        step = Step::Done;
        pack->gameObject->SetActive(false);
        ActivateCards();
    }
}

// ---- The cards

void DrawShopBoughtPopup::PlaceCards() {
    constexpr float betweenCards = 0.05f;
    const float scale = IsPack() ? 1 : singleScale;
    // Pack cards fly out from the pack's mouth, a single one rises from below. Both points are in
    // the container's own scaled coordinates.
    const Vector3 mouth = IsPack() ? Vector3(0, 40, 0) : Vector3(0, -300, 0);
    packCardContainer->SetLocalScale({scale, scale, 1});
    burst->SetActive(IsPack());
    for (auto& item : cardItems) {
        auto card = ui_services::Utils::InstantiatePrefab<DrawShopBoughtCardView>("GUIPrefabs/Shop/DrawCard",
                                                                                  packCardContainer);
        const int index = int(cards.size());
        card->gameObject->name = fmt::format("Card{}", index);
        card->GetBelow<DrawCardChangeTexture>(true)->SetCardType(cardType);
        card->Show(item);
        // Cards leave one after another: the one with index 3 starts after 0.15 seconds.
        card->FlyTo(mouth, PlaceOf(index), float(index) * betweenCards);
        card->onHighGrade.Add(this, &DrawShopBoughtPopup::OnDrawHighGradeCard);
        cards.push_back(card);
    }
}

// In one row, or in two of nearly the same length.
Vector3 DrawShopBoughtPopup::PlaceOf(int index) const {
    constexpr int mostInRow = 6;
    const int count = int(cardItems.size());
    const int rows = count > mostInRow ? 2 : 1;
    // Rounded up, so the first row is the longer one: 11 cards make rows of 6 and 5, 7 cards make
    // 4 and 3.
    const int columns = (count + rows - 1) / rows;
    const int row = index / columns;
    const int inThisRow = std::min(columns, count - row * columns);
    // Centres each row by its own length. With 11 cards, index 6 opens the second row of 5 and
    // lies 2 steps left of the middle and half a step down.
    return {(float(index % columns) - float(inThisRow - 1) / 2) * cardStep.x,
            (float(rows - 1) / 2 - float(row)) * cardStep.y, 0};
}

void DrawShopBoughtPopup::ActivateCards() {
    // A single card gets its touch too, so the player may turn it before TurnSingle does. TurnOver
    // then ignores the second call.
    for (auto& card : cards) card->Activate();
    if (IsPack()) openAllBtn->SetActive(true);
    else StartTask(TurnSingle(shows));
}

Routine DrawShopBoughtPopup::TurnSingle(int ofShow) {
    auto card = cards.at(0);
    if (DrawShopBoughtCardView::IsHighQuality(*cardItems.at(0))) co_yield Seconds{fxCardHighDuration};
    if (ofShow != shows) co_return;
    card->TurnOver();
    // Counted from the start of the turn, because TurnOver does not wait for its motion.
    co_yield Seconds{card->delaySetToDone};
    if (ofShow == shows) ShowDoneButtons();
}

Routine DrawShopBoughtPopup::OpenAll(int ofShow) {
    // Hidden at once, so it can't start a second run, and the back key rests until the done
    // buttons appear.
    openAllBtn->SetActive(false);
    // Walks through a copy, because a new Show during one of the waits empties `cards`.
    for (auto& card : std::vector(cards)) {
        if (card->IsOpen()) continue;
        card->TurnOver();
        co_yield NextFrame{};
        if (ofShow != shows) co_return;
    }
    co_yield NextFrame{};
    // For a pack this is the only way to the done buttons, even if the player has tapped every
    // card open.
    if (ofShow == shows) ShowDoneButtons();
}

// ---- Afterwards

void DrawShopBoughtPopup::ShowDoneButtons() {
    openAllBtn->SetActive(false);
    closeBtn->SetActive(true);
    closeBtnLarge->SetActive(true);
    lb_about->text = items::TellWhereToFind(*cardItems.front());
    const auto& product = parameter.ProductInfo;
    // Without a product there is nothing to buy again, and the price stays unset behind the hidden
    // button.
    btnBuyMore->SetActive(bool(product));
    if (!product) return;
    lb_price->text = ui_services::Utils::NumberQuantityFormat(player_data::Whole(product->price));
    ShowCurrency(sp_currency, ShopUtils::GetCurrency(product->currency));
}

void DrawShopBoughtPopup::BuyMore() {
    if (parameter.ProductInfo) SignalManager::Get<BuyTreasureSignal>()->Dispatch(parameter.ProductInfo);
}

void DrawShopBoughtPopup::Close() {
    // EnableBack depends on this button, so a popup that stays open no longer answers the back
    // key.
    closeBtn->SetActive(false);
    if (parameter.DisableWhenFinish) Hide();
    // Emptied before it runs, so a Show from inside the callback can store its own OnFinish.
    std::exchange(parameter.OnFinish, {})();
}

namespace {
using ShowShopTreasureChestFxPopupCmd =
    ui_services::ShowPopupCmd<DrawShopBoughtPopup, "GUIPrefabs/Shop/DrawShopBoughtPopup",
                              ui_services::PopupCamera::UI_4, ShowShopTreasureChestFxParameter>;
}

static void BindCardDraw(Context& context) {
    context.commandBinder->Bind<ShowShopTreasureChestFxPopupSignal>().To<ShowShopTreasureChestFxPopupCmd>();
}
static const app::Feature feature("card draw", BindCardDraw);

}
