#pragma once
#include "game/config/stat_rows.h"

namespace config {

// Each top-level key of a table that contains `mark` is a sheet of level rows; its name is what remains of the key.
void ReadSheets(std::string_view content, std::string_view mark,
                FunctionRef<void(std::string_view name, OrderedMap<Ref<HeroLevelStats>> sheet)> add);

}
