/*
 * Buys the products of the registered sale lists in one process, then starts afresh with a new
 * account and kills the game over and over during a purchase of crystals. For a sale, one ledger
 * of the account is taken before it and changed by price and goods into what should be there, and
 * a second one taken afterwards has to agree. After a kill, another process loads the same account
 * and holds its crystals against the store's book. The figures and the crystals at the start are
 * Shared, because they are written in processes other than the one that reports or passes them on.
 */
#include "engine/ui/store_stand_in.h"
#include "game/app/service.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/shop_signals.h"
#include "game/lobby/main_scene_popup.h"
#include "game/player_data/current_hero.h"
#include "game/records/arena_data.h"
#include "tests/runner/account.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/registry.h"
#include "tests/soak/items.h"
#include "tests/soak/sales.h"
#include "tests/soak/soak.h"
#include <random>

namespace soak {

using namespace runner;
using items::BoostItemType;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::ItemType;
using shop::Currency;
using Lists = Registry<const SaleList*>;

// The registry is given the object's address, so a SaleList must stay where it is for as long as
// the lists may be walked.
SaleList::SaleList(const std::string& name, List list) : list(list) { Lists::Add(name, this); }

namespace {

constexpr double killsPerMinute = 6;
constexpr int salesInHalfAMinute = 20;
constexpr double secondsOfRest = 6;   // until the store's book has noted some of them
constexpr int eventsOfPurchase = 16;  // in the files of a bought product, until the store has its confirmation
constexpr int riches = 1'000'000;

struct Figures {
    int sales = 0;
    int kills = 0;
    int delivered = 0;
};

// ---- What he has, and what a sale should make of it

// Runes and powders of all kinds count together, as it is open which come.
Ledger Count() {
    auto& hero = *CurrentHero();
    // The money is rounded to whole cents so that the ledgers compare integers and not sums of
    // fractions: 4.99 spent becomes 499.
    Ledger all{{"stamina", int(hero.stamina.CurrentKeyNow())},
               {"arena keys", int(hero.duelArenaData->entryData.CurrentKeyNow())},
               {"video points", int(hero.videoPoint.CurrentKeyNow())},
               {"exp", hero.GetExp()},
               {"skill points", hero.skillPointPurchased},
               {"war tokens", hero.EventWarToken()},
               {"cents", std::llround(hero.realMoneySpent * 100)}};
    // Only the part before the first space counts, so "rune a" and "rune b" would both add to
    // "rune". A name without a space stays whole, as find then gives npos.
    for (auto& [name, amount] : LedgerOf(hero)) all[name.substr(0, name.find(' '))] += amount;
    return all;
}

void AddRiches() {
    auto& hero = *CurrentHero();
    hero.AddCrystal(riches, "");
    hero.AddSoul(riches, "");
    for (auto* key : {&hero.stamina, &hero.duelArenaData->entryData, &hero.videoPoint}) key->AddKey(1000);
}

// Compare books the goods under these names, so they have to be spelled like the keys of Count.
// Random and fixed kinds share a name, which lets a sale be checked whichever piece is drawn.
std::string NameOf(ItemType type) {
    switch (type) {
        case ItemType::Crystal: return "crystal";
        case ItemType::Soul: return "soul";
        case ItemType::Stamina: return "stamina";
        case ItemType::ArenaKey: return "arena keys";
        case ItemType::Exp: return "exp";
        case ItemType::SkillPoint: return "skill points";
        case ItemType::WarToken: return "war tokens";
        case ItemType::CommonHpPotion: return ToText(BoostItemType::HpPotion);
        case ItemType::ExpTicket: return ToText(BoostItemType::BonusExpGainTicket);
        case ItemType::SoulTicket: return ToText(BoostItemType::BonusSoulGainTicket);
        case ItemType::AutoTicket: return ToText(BoostItemType::AutoTicket);
        case ItemType::Equipment:
        case ItemType::RandomEquipment: return "equipment";
        case ItemType::Pet:
        case ItemType::RandomPet: return "pets";
        case ItemType::Rune:
        case ItemType::RandomRune: return "rune";
        case ItemType::CraftingMaterial: return "powder";
        default: Fail("no sale should bring " + ToText(type));
    }
}

// Pieces count by quantity alone, the rest by value times quantity: a value of 100 and a quantity
// of 3 make 300 crystals, but 3 pieces of equipment. A fixed rune is asked for its own count. The
// cast comes before the multiplication, so that the product is reckoned in 64 bits.
std::int64_t AmountOf(const ItemInfo& item) {
    constexpr ItemType pieces[] = {ItemType::Equipment, ItemType::RandomEquipment, ItemType::Pet,
                                   ItemType::RandomPet, ItemType::RandomRune,      ItemType::CraftingMaterial};
    if (item.type == ItemType::Rune) return item.Rune->count();
    return std::ranges::count(pieces, item.type) ? item.quantity : std::int64_t(item.value) * item.quantity;
}

std::pair<std::string, std::int64_t> PriceOf(const Sale& sale) {
    switch (sale.currency) {
        case Currency::Crystal: return {"crystal", std::int64_t(sale.price)};
        case Currency::Soul: return {"soul", std::int64_t(sale.price)};
        case Currency::VideoPoint: return {"video points", std::int64_t(sale.price)};
        // The ledger holds money spent, which grows with a purchase, while Compare subtracts the
        // price. Hence the minus: 4.99 gives -499, and subtracting that raises the cents by 499.
        default: return {"cents", -std::llround(sale.price * 100)};
    }
}

// Takes the ledger by value and turns it into the expected one. With 500 crystals and a price of
// 80 it expects 420, and 430 would be reported as off by +10. A name that was not there before
// starts from 0 through operator[], and amounts the sale doesn't touch must have stayed the same.
void Compare(Ledger before, const Sale& sale) {
    const auto [paidIn, price] = PriceOf(sale);
    before[paidIn] -= price;
    for (auto& item : sale.goods) before[NameOf(item->type)] += AmountOf(*item);
    for (auto& [name, amount] : Count())
        if (amount != before[name]) Fail(fmt::format("{} is off by {:+}", name, amount - before[name]));
}

// ---- Buying

bool IsMainScreenInFront() {
    auto& shown = app::Service::Get<ui_services::PopupManager>()->Shown();
    // The list can be empty, and back() must not be called then.
    return !shown.empty() && Cast<lobby::MainScenePopup>(shown.back());
}

void GoBack() {
    for (int tries = 0; !IsMainScreenInFront(); ++tries) {
        // 200 rounds of a quarter of a second allow 50 seconds in all.
        if (tries == 200) Fail("no way leads back");  // cards turn one after another
        if (auto turnAll = Look("DrawShopBoughtPopup/OpenAll")) Touches::Click(turnAll);
        PressKey("Escape");
        Pass(0.25);
    }
}

// Leaves the main screen in front again, where the next sale starts. The ledgers are compared
// after the claim, since only then must the goods have arrived.
void Buy(const Sale& sale) {
    CurrentHero()->videoTicket.SetCurrentKey(0);  // else they pay in place of the points
    const Ledger before = Count();
    sale.buy();
    if (sale.currency == Currency::Cash) PayInStore();
    if (sale.currency == Currency::VideoPoint) {
        // The panel has to be seen first; otherwise the wait for its absence could end before it
        // has opened.
        WaitFor("VideoPanel");
        if (!WaitUntil([] { return !Look("VideoPanel"); }, 10)) Fail("the video doesn't end");
    }
    Frame();
    sale.claim();
    Compare(before, sale);
    GoBack();
}

// All of them; a short run draws a sample.
void BuyEverything(double minutes, Figures& figures) {
    LogStream::Enable(LogLevel::Information, false);
    EnterMainScreen();
    GoBack();
    AddRiches();
    std::vector<Sale> all;
    // The lists are called only here, with the main screen up, and not when they are registered.
    for (auto& [name, list] : Lists::All())
        for (auto& sale : list->list()) all.push_back(sale);
    // The order hangs on the seed, so the same seed and lists give the same sales again. Cutting
    // the shuffled list afterwards is what makes the short run's 20 a random sample.
    std::ranges::shuffle(all, std::mt19937(unsigned(options.seed)));
    if (minutes < 1 && all.size() > salesInHalfAMinute) all.resize(salesInHalfAMinute);
    for (auto& sale : all) {
        SetPlace("buying " + sale.name);
        Buy(sale);
        ++figures.sales;
    }
    CheckSave();
}

// ---- Killing the game meanwhile

Ref<config::ShopCrystalProductInfo> Crystals() {
    return config::GetConfig<config::ShopConfig>()->GetListShopCrystalProductInfos().front();
}

void BuyUntilKilled(int fileEvents) {
    EnterMainScreen();
    GoBack();
    app::SignalManager::Get<shop::BuyCrystalSignal>()->Dispatch(Crystals());
    WaitFor("StorePanel");
    Pass(3);  // what the start has changed is saved by then
    // Armed only after the pause above, so that the writes of the start don't use up the count,
    // and before the payment, so that the purchase's own writes are counted.
    KillAtFileEvent(options.data + "/data", fileEvents);
    PayInStore(secondsOfRest);
    Pass(5);
    // Ends the process when the purchase has caused fewer file events than were drawn.
    Kill();
}

// Whatever the store has sold is in the account, once, and the store knows. A rest that was cut short has sold nothing.
void CheckDelivery(int crystalsBefore, Figures& figures) {
    EnterMainScreen();
    Pass(1);
    auto book = StoreStandIn::ReadBook();
    std::erase_if(book, [](auto& sale) { return sale.secondsLeft > 0; });
    if (std::ranges::any_of(book, [](auto& sale) { return !sale.isConfirmed; })) Fail("a purchase was not confirmed");
    // The book covers the purchases of all kills so far, so the sum starts from the crystals
    // before the first: 50 at the start and two sales of 100 with a bonus of 20 make 290.
    const int expected = crystalsBefore + int(book.size()) * (Crystals()->crystal + Crystals()->bonus);
    const int found = CurrentHero()->GetCrystal();
    if (found != expected) Fail(fmt::format("{} crystals, not {}, after {} purchases", found, expected, book.size()));
    // Set and not added, as the book's size is already the total.
    figures.delivered = int(book.size());
}

bool KillPurchases(double minutes, Figures& figures) {
    auto& crystals = Shared<int>();
    auto look = [&] {
        EnterMainScreen();
        crystals = CurrentHero()->GetCrystal();
    };
    if (!PrepareAccount("new") || !PlayInOwnProcess(look)) return false;
    std::mt19937 random(unsigned(options.seed));
    // Half a minute gives 3 kills. The account is prepared once, before the loop, so each kill
    // strikes the account that the last one left.
    for (; figures.kills < minutes * killsPerMinute; ++figures.kills) {
        const int fileEvents = std::uniform_int_distribution(1, eventsOfPurchase)(random);
        SetPlace(fmt::format("kill {}, at file event {}", figures.kills + 1, fileEvents));
        if (!PlayUntilKilled([&] { BuyUntilKilled(fileEvents); }) ||
            !PlayInOwnProcess([&] { CheckDelivery(crystals, figures); }))
            return false;
    }
    return true;
}

Result RunShop(double minutes) {
    auto& figures = Shared<Figures>();
    // The kills are only tried when buying has held.
    const bool held = PrepareAccount("level30") && PlayInOwnProcess([&] { BuyEverything(minutes, figures); }) &&
                      KillPurchases(minutes, figures);
    return {held, fmt::format("{} products bought; {} purchases delivered despite {} kills", figures.sales,
                              figures.delivered, figures.kills)};
}

const Kind shopSoak("shop", "buys every product, and kills the game during purchases in the store", RunShop);

}
}
