/*
 * Draws products as cards and rewards that fall due over time as rows, for popups that supply just
 * the data. PackListPopup makes its cards once and fills them again at each ShowPacks.
 * PackageRowsPopup keeps a copy of its rows, and the list view fetches them cell by cell through
 * Fill, so the copy must be replaced before the list is told to draw. What a tap does arrives with
 * the data as a callback, which the card or row stores and calls from its own button.
 */
#include "game/shop/packages/pack_view.h"
#include "game/analytics/shop_events.h"
#include "game/items/display/amount_view.h"
#include "game/items/display/item_icons.h"
#include "game/shop/shop_popup.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/show_each.h"

namespace shop {

using player_data::ItemType;
using services::ItemLocationId;
using ui_services::LocalizationText;
namespace Utils = items::Utils;

static constexpr std::size_t mostPacks = 3;

static const Registered<BasePackView, PackageRowView, PackListPopup> registered;

// ---- A card

void ShowSoldOut(const Ref<GameObject>& button, bool isSoldOut) {
    button->Get<Button>()->SetUsable(!isSoldOut);
    // Set after the button is made unusable, so that a tap still reaches the click handler, which
    // is where the refusal is given.
    TouchArea::Of(button)->answersClicks = true;
}

void BasePackView::OnCreate() { OnClick(btn_buy).Add(this, &BasePackView::Buy); }

void BasePackView::Show(const Pack& pack) {
    gameObject->SetActive(true);
    onBuy = pack.onBuy;
    DisplayView(*pack.product, pack.rewards);
    // The base price needs two things: this flag, and a sale above 0, without which DisplayView
    // leaves the text empty.
    lb_priceBase->gameObject->SetActive(pack.showsBasePrice);
    lb_available->text = pack.available;
    wg_banner->SetActive(!pack.banner.empty());
    lb_banner->text = pack.banner;
    wg_x2->SetActive(pack.isDoubled);
    ShowSoldOut(btn_buy, pack.isSoldOut);
}

void BasePackView::Buy() {
    // Calls a copy, because buying may lead to Show on this same card, which would replace onBuy
    // while it is still running.
    const auto buy = onBuy;
    buy();
}

void BasePackView::DisplayView(const config::IProductInfo& product, const std::string& rewards) {
    const auto price = ShopUtils::GetPriceLocalize(product);
    lb_price->text = price.sale;
    // A sale of 30 gives the base price and a badge of -30%. A sale of 0 empties the base price
    // and hides the badge below.
    lb_priceBase->text = product.sale > 0 ? price.base : "";
    lb_title->text = LocalizationText::GetString(product.name);
    Utils::UpdateIcon(sp_icon, product.icon, items::AtlasName::SHOP_ICON);
    lb_reward->text = rewards;
    lb_sale->text = "-" + ToText(product.sale) + "%";
    wg_sale->SetActive(product.sale > 0);
}

// ---- A reward

static int HeightOf(ItemType type) {
    // Heights for the reward icon in a row; a type that is not listed takes 52.
    switch (type) {
        case ItemType::ExpTicket: return 40;
        case ItemType::RandomEquipment: return 48;
        case ItemType::CommonHpPotion:
        case ItemType::SoulTicket:
        case ItemType::AutoTicket: return 50;
        default: return 52;
    }
}

// In the rows of packages that pay by and by (GUIPrefabs/Shop/LevelUpPackageRewardView).
class LevelUpPackageRewardView : public lobby::CharacterLevelUpRewardView {
    RECORD(LevelUpPackageRewardView, lobby::CharacterLevelUpRewardView)
    void Show(const player_data::ItemInfo& item) override {
        // The base class fills the view first, and the quantity text and icon size are then
        // replaced, so this call must stay ahead of them.
        CharacterLevelUpRewardView::Show(item);
        lb_quantity->text = "[b]x" + Utils::NumberQuantityFormat(item.GetTrueQuantity());
        Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, HeightOf(item.type));
    }
};
static const Registered<LevelUpPackageRewardView> rewardView;

// ---- A row

void PackageRowView::OnCreate() { OnClick(btn_claim).Add(this, &PackageRowView::Claim); }

void PackageRowView::Show(const PackageRow& row) {
    onClaim = row.onClaim;
    lb_tip->text = row.tip;
    // The number of views is fixed, and rows are filled again with other data. With four views and
    // two rewards, the last two are hidden, or they would keep showing an earlier row's rewards;
    // rewards beyond the views are not drawn.
    for (std::size_t i = 0; i < RewardViews.size(); ++i) {
        if (i < row.rewards.size()) RewardViews[i]->Show(*row.rewards[i]);
        else RewardViews[i]->Hide();
    }
    // A row that is neither claimable nor claimed shows neither mark: it is not due yet.
    btn_claim->SetActive(row.canClaim);
    wg_claimed->SetActive(row.isClaimed);
}

void PackageRowView::Claim() {
    // A claim can end in UpdateRows, which fills this row again and replaces onClaim, so a copy is
    // called here too.
    const auto claim = onClaim;
    claim();
}

void PackageRowsPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &PackageRowsPopup::Hide);
}

void PackageRowsPopup::ShowRows(const config::IProductInfo& product, const std::vector<PackageRow>& wanted) {
    SetActive(true);
    lb_title->text = LocalizationText::GetString(product.name);
    lb_sale->text = std::string(LocalizationText::SALE_UPCASE) + " " + ToText(product.sale) + "%";
    wg_sale->SetActive(product.sale > 0);
    shown = wanted;
    rows->Show(int(shown.size()), {this, &PackageRowsPopup::Fill});
    // Opens the list at the first row not yet claimed, whether or not it can be claimed now:
    // claimed, claimed, unclaimed starts at index 2. If all are claimed, the list is not moved.
    const auto next = std::ranges::find(shown, false, &PackageRow::isClaimed);
    if (next != shown.end()) rows->BeginAt(int(next - shown.begin()));
}

void PackageRowsPopup::UpdateRows(const std::vector<PackageRow>& wanted) {
    // Replaced before Refresh, since Fill reads from it by index and the new count must match it.
    shown = wanted;
    rows->Refresh(int(shown.size()));
}

void PackageRowsPopup::Fill(Ref<GameObject> cell, int index) {
    cell->GetBelow<PackageRowView>(true)->Show(shown[std::size_t(index)]);
}

// ---- Products side by side

void PackListPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &PackListPopup::ExecuteBack);
    for (std::size_t i = 0; i < mostPacks; ++i)
        itemViews.push_back(Utils::InstantiatePrefab<BasePackView>("GUIPrefabs/Shop/BasePackView", table->gameObject));
}

void PackListPopup::ShowPacks(const std::string& title, const std::vector<Pack>& packs) {
    SetActive(true);
    lb_title->text = title;
    ui_services::ShowEach(itemViews, packs);
    // Allows 296 for a card and 42 for the rest, but no less than 560: one pack would need 338 and
    // gets 560, two get 634 and three get 930.
    frame->width = std::max(560, 42 + 296 * int(packs.size()));
    table->Reposition();
}

void SendViewOfPackage(const std::string& name) {
    // The same package can be viewed from two places; an open shop popup is taken as the sign that
    // the view came from there.
    const bool isInShop = app::Service::Get<ui_services::PopupManager>()->IsShowPopup<ShopPopup>();
    services::SendViewItem(name, services::ItemLocationIdMethods::StringValue(isInShop ? ItemLocationId::ShopTabPack
                                                                                       : ItemLocationId::MainScene));
}

}
