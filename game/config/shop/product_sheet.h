#pragma once
#include "engine/core/log.h"
#include "game/config/reading/row_reader.h"
#include "game/config/reading/rows.h"
#include "game/config/shop/shop_products.h"

// What the tables of products have in common. A sheet keeps its rows in the order of the text.
namespace config {

template <class Row>
using ProductSheet = OrderedMap<Ref<Row>>;

// The enabled rows by ascending product id.
template <class Row>
std::vector<Ref<Row>> Offered(const ProductSheet<Row>& sheet) {
    auto rows = SortedBy(&IProductInfo::productId, sheet);
    std::erase_if(rows, [](auto& row) { return !row->enable; });
    return rows;
}

template <class Row, class Test>
bool FindFirst(const ProductSheet<Row>& sheet, Ref<Row>& found, Test matches) {
    found = {};
    for (auto& [key, row] : sheet) {
        if (!matches(*row)) continue;
        found = row;
        return true;
    }
    return false;
}

inline auto HasSku(std::string_view sku) {  // as the store knows it
    return [sku](const IProductInfo& row) { return row.GetFinalSku() == sku; };
}
inline auto IsOfferedWithSku(std::string_view sku) {
    return [sku](const IProductInfo& row) { return row.enable && row.GetFinalSku() == sku; };
}

// Rewards stand in sheets of their own, each named by the products that grant it: all but "productInfos".
template <class Row>
using RewardSheets = OrderedMap<std::vector<Ref<Row>>>;

template <class Row>
RewardSheets<Row> ReadRewardSheets(std::string_view content) {
    RewardSheets<Row> sheets;
    const auto table = Document::Parse(content);
    for (auto& [name, rows] : table.Members())
        if (name != "productInfos") sheets[name] = ReadRecords<Row>(rows);
    return sheets;
}

// The sheet that a product names. An unknown product or sheet is logged, and brings nothing.
template <class Product, class Row>
std::vector<Ref<Row>> RewardsOf(int productId, const ProductSheet<Product>& products, const RewardSheets<Row>& sheets) {
    auto* product = products.Find(std::to_string(productId));
    if (!product) {
        LogError("Not found product info with product id: {}", productId);
        return {};
    }
    auto& name = (*product)->nameOfTableReward;
    if (auto* sheet = sheets.Find(name)) return *sheet;
    LogError("Not found reward with table name |{}| of product has product id {}", name, productId);
    return {};
}

}
