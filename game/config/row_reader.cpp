/*
 * Walks the top-level keys of a table text and hands each sheet whose key contains a given mark to
 * a callback. One function wants a number in the rest of the key, the other builds hero level
 * rows.
 */
#include "game/config/row_reader.h"
#include "engine/core/document.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace config {

void ForEachNumberedSheet(std::string_view content, std::string_view prefix,
                          FunctionRef<void(int, const Document&)> see) {
    // The parsed table is local, so `see` must not keep a reference to the rows.
    const auto table = Document::Parse(content);
    for (auto& [key, rows] : table.Members()) {
        if (key.find(prefix) == key.npos) continue;
        // With the prefix "Stage", the key "Stage 3" gives 3. A rest that is no number is logged
        // and its sheet skipped.
        if (auto number = FindNumber<int>(Trim(Replace(key, prefix, "")))) see(*number, rows);
        else LogError("Sheet invalid: {}", key);
    }
}

void ReadSheets(std::string_view content, std::string_view mark,
                FunctionRef<void(std::string_view, OrderedMap<Ref<HeroLevelStats>>)> add) {
    auto table = Document::Parse(content);
    for (auto& [key, rows] : table.Members()) {
        if (key.find(mark) == key.npos) continue;
        OrderedMap<Ref<HeroLevelStats>> sheet;
        for (auto& [rowKey, values] : rows.Members()) {
            // An unknown column is only logged; the row is still read and added.
            for (auto& [column, cell] : values.Members())
                if (!TypeOf<HeroLevelStats>()->Find(column))
                    LogError("table sheet {}.{}: there is no column {}", key, rowKey, column);
            auto row = Make<HeroLevelStats>();
            values.ReadRow(TypeOf<HeroLevelStats>(), row.Raw());
            sheet[rowKey] = row;
        }
        add(Replace(key, mark, ""), std::move(sheet));
    }
}

}
