#pragma once
#include "game/app/of_hero.h"
#include "game/config/items/rune_tables.h"
#include "game/records/items/inventory.h"
#include "game/records/items/rune_kinds.h"

namespace items {

struct RuneDescOptions {
    bool showEquipmentType = false;
    bool useBBColor = true;
};

// What runes give and cost, by the table that is passed: mostly that of GetRuneConfig().
class RuneUtils {
public:
    using Table = Ref<config::RuneConfig>;
    static Table GetRuneConfig();

    // The rows of the neighbouring rarities; none at the ends and where the table has none.
    static const config::RuneItemConfig* FindHigherRuneRarityItemConfig(RuneType type, RuneRarity rarity,
                                                                        const Table& table);
    static const config::RuneItemConfig* FindLowerRuneRarityItemConfig(RuneType type, RuneRarity rarity,
                                                                       const Table& table);

    // What it gives in the socket of such an item: 0 and no text where that is nothing.
    static double GetStat(RuneType type, RuneRarity rarity, EquipmentType equipmentType, const Table& table);
    static std::string GetRuneStatDesc(RuneType type, RuneRarity rarity, EquipmentType equipmentType,
                                       const Table& table, RuneDescOptions options = {});

    // Prices are in soul. A combination is priced by the runes that go in, for each one that comes out.
    static int GetRuneSellPrice(RuneType type, RuneRarity rarity, int amount, const Table& table);
    static int GetUnequipRunePrice(RuneType type, RuneRarity rarity, const Table& table);
    static int GetCombineRuneCost(RuneType type, RuneRarity rarity, int amount, const Table& table);
    static EquipmentType ConvertToEquipmentType(RuneType type);  // whose stat prices the rune; raises for an ore

    static constexpr std::array ForgeRuneTypes{RuneType::REFORGE_SKILL_LEVEL, RuneType::REFORGE_STAT_TYPE,
                                               RuneType::REFORGE_STAT_VALUE,  RuneType::REFORGE_SKILL_TYPE,
                                               RuneType::REFORGE_SOCKET,      RuneType::REFORGE_TIER};
    static ReforgeType ToReforgeType(RuneType type);

    // One rune, by two draws of the game's generator; raises for an unknown row.
    static Ref<Rune> GenerateRandomRune(int randomRuneId, const Ref<config::RandomRuneConfig>& table);
};

// Chests and cards bring runes before they can be set: after which dungeon, such as "2-1", or empty once they can.
std::string GetRuneGate();

void MarkAsNew(RuneType type);  // lights the badge of its type, or that of all ores

// Draws a type, then a rarity.
class RuneRandomLogic {
public:
    RuneRandomLogic(std::vector<config::TypeRate> typeRates, std::vector<config::RarityRate> rarityRates)
        : typeRates(std::move(typeRates)), rarityRates(std::move(rarityRates)) {}
    Ref<Rune> Drop() const;

private:
    std::vector<config::TypeRate> typeRates;
    std::vector<config::RarityRate> rarityRates;
};

// What is chosen on the rune screens (app::OfHero).
class RuneDataManager : public Object {
public:
    void SelectEquipment(Ref<items::EquipmentCollectData> item) { EquipmentCollectData = std::move(item); }
    void SelectRune(Ref<items::Rune> rune) { Rune = std::move(rune); }
    void Reset() { EquipmentCollectData = nullptr; }

    Ref<items::EquipmentCollectData> EquipmentCollectData;  // whose sockets are open; none when runes are only viewed
    Ref<items::Rune> Rune;
};

inline const Ref<RuneDataManager>& RuneChoice() { return app::OfHero<RuneDataManager>(); }

}
