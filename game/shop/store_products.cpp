/*
 * Collects the finders of real-money products in one table, sorted by family, and asks them in
 * turn for a product id.
 */
#include "game/shop/store_products.h"
#include "game/app/localization.h"
#include <map>

namespace shop {

// Built on first use, because StoreProducts objects in other files may register before the statics
// of this one exist.
static std::multimap<StoreFamily, StoreProducts::Finder>& Families() {
    static std::multimap<StoreFamily, StoreProducts::Finder> families;
    return families;
}

StoreProducts::StoreProducts(StoreFamily family, Finder find) { Families().emplace(family, find); }

std::optional<StoreGoods> StoreProducts::Find(const std::string& productId) {
    for (auto& [family, find] : Families())
        if (auto goods = find(productId)) return goods;
    return {};
}

StoreGoods::StoreGoods(const config::IProductInfo& product, Callback<> deliver, std::string goodName)
    : title(product.name.empty() ? "" : app::LocalizationText::GetString(product.name)),
      price(product.price),
      deliver(std::move(deliver)),
      goodName(std::move(goodName)) {}

StoreGoods& StoreGoods::ReportAsPackage(std::string packageName, std::string productId, bool appendPostfix) {
    // Copies the arguments and not the object, so the report still works after the goods are
    // copied or moved.
    report = [=](services::ShopAndIapData data) {
        services::SendShopAndIapBuyPackageBundle(data, packageName, productId, appendPostfix);
    };
    return *this;
}

}
