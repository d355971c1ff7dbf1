#pragma once
#include "game/doors/payment.h"
#include "game/records/item_info.h"

// `soak shop`: everything that is sold is bought once, and must cost and bring exactly what its table says.
namespace soak {
using namespace engine;

struct Sale {
    std::string name;
    shop::Currency currency = shop::Currency::Cash;
    double price = 0;
    player_data::ItemList goods;
    Callback<> buy;    // as its button does
    Callback<> claim;  // for goods that wait for another button
};

// A feature's products stand in a file of their own below tests/soak/sales/:
//     const SaleList vendor("vendor", [] { return std::vector<Sale>{…}; });
// They are asked for on a rich account of level 30, when their turn has come.
struct SaleList {
    using List = std::vector<Sale> (*)();
    SaleList(const std::string& name, List list);
    List list;
};

}
