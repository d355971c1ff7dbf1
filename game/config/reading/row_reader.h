#pragma once
#include "engine/core/document.h"
#include "game/config/stat_rows.h"
#include <map>

// For tables whose keys aren't fields: sheets that are named by a difficulty, a level or a season.
namespace config {

// Each sheet whose key contains `mark`, in the order of the text, with what remains of the key.
void ForEachSheet(const Document& table, std::string_view mark,
                  FunctionRef<void(const std::string& name, const Document& rows)> see);

// The rows of such a sheet as records.
template <class Row>
Ref<Row> ReadRecord(const Document& row) {
    auto record = Make<Row>();
    row.ReadRow(TypeOf<Row>(), record.Raw());
    return record;
}
template <class Row>
std::vector<Ref<Row>> ReadRecords(const Document& rows) {
    std::vector<Ref<Row>> records;
    for (auto& [key, row] : rows.Members()) records.push_back(ReadRecord<Row>(row));
    return records;
}

// Sheets of level rows.
void ReadSheets(std::string_view content, std::string_view mark,
                FunctionRef<void(std::string_view name, OrderedMap<Ref<HeroLevelStats>> sheet)> add);

// Sheets whose key is a prefix and a number, such as lv3. One without a number is logged and passed over; a value of
// the wrong kind raises.
//     ReadNumberedSheets<GiftRow>(content, "lv", [&](int level, std::vector<GiftRow> rows) { gifts[level] = rows; });
void ForEachNumberedSheet(std::string_view content, std::string_view prefix,
                          FunctionRef<void(int number, const Document& rows)> see);
template <class Row>
void ReadNumberedSheets(std::string_view content, std::string_view prefix,
                        FunctionRef<void(int number, std::vector<Row> rows)> add) {
    ForEachNumberedSheet(content, prefix, [&](int number, const Document& sheet) {
        std::vector<Row> rows;
        for (auto& [key, row] : sheet.Members()) rows.push_back(row.Row<Row>());
        add(number, std::move(rows));
    });
}

// The season's own rows, or those of the last one before it that has any.
template <class Rows>
const Rows& RowsOfSeason(const std::map<int, Rows>& seasons, int seasonId) {
    auto after = seasons.upper_bound(seasonId);
    if (after == seasons.begin() || std::prev(after)->first < std::min(seasonId, 0))
        Raise(ErrorKind::MissingKey, fmt::format("no rewards for season {}", seasonId));
    return std::prev(after)->second;
}

}
