/*
 * Walks the sheets of a table whose keys carry a difficulty or a number, and hands each to a
 * callback with that part of the key. The callbacks run while the parsed document is alive, so a
 * reference to its rows must not be kept after the call.
 */
#include "game/config/reading/row_reader.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace config {

void ForEachSheet(const Document& table, std::string_view mark,
                  FunctionRef<void(const std::string&, const Document&)> see) {
    for (auto& [key, rows] : table.Members())
        if (key.find(mark) != key.npos) see(Replace(key, mark, ""), rows);
}

void ForEachNumberedSheet(std::string_view content, std::string_view prefix,
                          FunctionRef<void(int, const Document&)> see) {
    const Document table = Document::Parse(content);
    for (auto& [key, rows] : table.Members()) {
        if (key.find(prefix) == key.npos) continue;
        if (auto number = FindNumber<int>(Trim(Replace(key, prefix, "")))) see(*number, rows);
        else LogError("Sheet invalid: {}", key);
    }
}

void ReadSheets(std::string_view content, std::string_view mark,
                FunctionRef<void(std::string_view, OrderedMap<Ref<HeroLevelStats>>)> add) {
    ForEachSheet(Document::Parse(content), mark, [&](const std::string& name, const Document& rows) {
        OrderedMap<Ref<HeroLevelStats>> sheet;
        for (auto& [key, row] : rows.Members()) {
            // An unknown column is only logged; the row is still read below.
            for (auto& [column, cell] : row.Members())
                if (!TypeOf<HeroLevelStats>()->Find(column))
                    LogError("table sheet {}{}.{}: there is no column {}", mark, name, key, column);
            sheet[key] = ReadRecord<HeroLevelStats>(row);
        }
        add(name, std::move(sheet));
    });
}

}
