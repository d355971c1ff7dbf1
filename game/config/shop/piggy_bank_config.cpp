/*
 * Finds a row of either bank, by how often the bank was bought or by its id in the store.
 */
#include "game/config/shop/piggy_bank_config.h"
#include "game/config/shop/product_sheet.h"

namespace config {

static const Tables<PiggyBankConfig> tables;

Ref<PiggyBankItem> PiggyBankConfig::GetPiggyBankItem(shop::PiggyBankType piggyBankType, int purchasedCount) const {
    // Any type but SOUL is looked up among the crystal rows.
    for (auto& [key, item] : piggyBankType == shop::PiggyBankType::SOUL ? soul : crystal)
        if (item->useProductWithPurchasedCount == purchasedCount) return item;
    return {};
}

bool PiggyBankConfig::GetPiggyBankItem(std::string_view sku, Ref<PiggyBankItem>& item) const {
    return FindFirst(soul, item, HasSku(sku)) || FindFirst(crystal, item, HasSku(sku));
}

}
