#pragma once
#include "game/config/config_manager.h"
#include "game/config/shop/shop_products.h"
#include "game/records/bought_data.h"

namespace config {

// One level of a bank: what is sold to a hero who has broken that bank so many times.
class PiggyBankItem : public IProductInfo {
    RECORD(PiggyBankItem, IProductInfo)
    FIELD(std::string, goodName);     // for analytics
    FIELD(double, saveMultiple) = 0;  // the part of a victory's soul that goes into it
    FIELD(int, init) = 0;             // what it holds at first
    FIELD(int, max) = 0;              // what it holds at most
    FIELD(int, useProductWithPurchasedCount) = 0;
    FIELD(int, lv) = 0;
    FIELD(std::string, piggyBankType);
    shop::PiggyBankType GetPiggyBankType() const { return ToEnum<shop::PiggyBankType>(piggyBankType); }
};

class PiggyBankConfig : public IConfig {
    RECORD(PiggyBankConfig)
    FIELD(OrderedMap<Ref<PiggyBankItem>>, soul);
    FIELD(OrderedMap<Ref<PiggyBankItem>>, crystal);

    // The row of a bank that was bought so often, or none at its end.
    Ref<PiggyBankItem> GetPiggyBankItem(shop::PiggyBankType piggyBankType, int purchasedCount) const;
    bool GetPiggyBankItem(std::string_view sku, Ref<PiggyBankItem>& item) const;  // by its id in the store
};

}
