"""The vendor's table, from vendor.toml."""
import tomllib

from gear import GEAR, RARITIES, TYPE_NUMBERS, main_stat
from tables import HERE, neat, run_soul

RULES = tomllib.loads((HERE / "vendor.toml").read_text())
PRICES, BANDS = RULES["prices"], RULES["band"]
RARITY_NUMBERS = {rarity: number for number, rarity in enumerate(RARITIES)}


def gear_price(rarity):
    return neat(main_stat("WEAPON", rarity, 2) * GEAR["price"]["soul_per_attack"] * PRICES["gear_worths"])


def soul_goods(level):
    """(kind, amount, weight, price, currency), as all that follows"""
    run = run_soul(max(level, 12))
    yield "Soul", neat(1.5 * run), 60, 1, "VideoPoint"
    yield "Soul", neat(8 * run), 40, round(8 * run / PRICES["soul_per_crystal"]), "Crystal"


def gear_goods(band):
    number, grand = RARITY_NUMBERS[band["rarity"]], RARITY_NUMBERS[band["grand"]]
    for first, weight in ((10000 + 100 * TYPE_NUMBERS["WEAPON"], 50), (110, 50), (120, 50)):
        yield "Equipment", first + number, weight, gear_price(band["rarity"]), "Soul"
        yield "Equipment", first + grand, weight // 4, band["grand_crystal"], "Crystal"
    yield "Rune", band["rune"], 40, band["rune_crystal"], "Crystal"


def goods(band):
    rows = [*soul_goods(band["level"]), *gear_goods(band), *RULES["goods"].values()]
    return {str(number): dict(zip(("productId", "itemType", "value", "weight", "price", "currency"), (number, *row))) for number, row in enumerate(rows, 1)}


def vendor_table():
    refresh = RULES["refresh"]
    return {("lv" + str(band["level"]) if band["level"] else "items"): goods(band) for band in BANDS} | {
        "refreshInfo": {"1": {"maxShopVenderRefresh": refresh["paid_a_day"], "crystal": refresh["crystal"], "cooldown": refresh["cooldown"]}}}


TABLES = {"ShopVendorConfig": vendor_table}
