"""The vendor's table, from vendor.toml."""
from gear import GEAR, RARITIES, TYPE_NUMBERS, main_stat, one_make
from rows import read_toml
from tables import HERE, neat, run_soul

RULES = read_toml(HERE / "vendor.toml")
PRICES, BANDS = RULES["prices"], RULES["band"]
RARITY_NUMBERS = {rarity: number for number, rarity in enumerate(RARITIES)}


def by_band(band, price):
    first, last = PRICES[price]
    return first + (last - first) * band["level"] / BANDS[-1]["level"]


def gear_price(band):
    return neat(main_stat("WEAPON", band["rarity"], 2) * GEAR["price"]["soul_per_attack"] * by_band(band, "gear_worths"))


def soul_goods(band, run):
    """(kind, amount, weight, price, currency), as all that follows"""
    yield "Soul", neat(1.5 * run), 60, 1, "VideoPoint"
    yield "Soul", neat(8 * run), 40, round(by_band(band, "soul_crystals")), "Crystal"


def gear_goods(band):
    number = RARITY_NUMBERS[band["rarity"]]
    plain = (10000 + 100 * TYPE_NUMBERS["WEAPON"], 110, 120)
    for kind, (first, grand_weight) in enumerate(zip(plain, PRICES["grand_weights"]), 1):
        yield "Equipment", first + number, 50, gear_price(band), "Soul"
        yield "Equipment", one_make(kind, band["grand"], band["grand_tier"]), grand_weight, band["grand_crystal"], "Crystal"
    yield "Rune", band["rune"], 40, band["rune_runs"], "Runs"


def in_soul(run, kind, amount, weight, price, currency):
    return (kind, amount, weight, neat(price * run), "Soul") if currency == "Runs" else (kind, amount, weight, price, currency)


def goods(band):
    run = run_soul(max(band["level"], 12))
    rows = [in_soul(run, *row) for row in (*soul_goods(band, run), *gear_goods(band), *RULES["goods"].values())]
    return {str(number): dict(zip(("productId", "itemType", "value", "weight", "price", "currency"), (number, *row))) for number, row in enumerate(rows, 1)}


def vendor_table():
    refresh = RULES["refresh"]
    return {("lv" + str(band["level"]) if band["level"] else "items"): goods(band) for band in BANDS} | {
        "refreshInfo": {"1": {"maxShopVenderRefresh": refresh["paid_a_day"], "crystal": refresh["crystal"], "cooldown": refresh["cooldown"]}}}


TABLES = {"ShopVendorConfig": vendor_table}
