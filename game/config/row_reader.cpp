#include "game/config/row_reader.h"
#include "engine/core/document.h"
#include "engine/core/text.h"

namespace config {

void ReadSheets(std::string_view content, std::string_view mark,
                FunctionRef<void(std::string_view, OrderedMap<Ref<HeroLevelStats>>)> add) {
    auto table = Document::Parse(content);
    for (auto& [key, rows] : table.Members()) {
        if (key.find(mark) == key.npos) continue;
        OrderedMap<Ref<HeroLevelStats>> sheet;
        for (auto& [rowKey, values] : rows.Members()) {
            auto row = Make<HeroLevelStats>();
            values.ReadRow(TypeOf<HeroLevelStats>(), row.Raw());
            sheet[rowKey] = row;
        }
        add(Replace(key, mark, ""), std::move(sheet));
    }
}

}
