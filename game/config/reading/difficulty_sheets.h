#pragma once
#include "engine/core/dictionary.h"
#include "game/config/reading/enum_parse.h"
#include "game/records/scenario_difficulty.h"

// Tables with rows or a sheet for each difficulty, such as monsters_HARD.
namespace config {

// The difficulty that a row names. A text that names none is logged once and counts as Normal.
inline ScenarioDifficulty DifficultyOf(std::string_view text) {
    return EnumParseUtils::Parse(text, ScenarioDifficulty::NORMAL);
}

// Raises for a name of no difficulty, and for the second sheet of one.
template <class Sheet>
Sheet& NewSheet(Dictionary<ScenarioDifficulty, Sheet>& sheets, std::string_view name) {
    const auto difficulty = ToEnum<ScenarioDifficulty>(name);
    if (sheets.Contains(difficulty)) Raise(ErrorKind::BadData, "two sheets for " + std::string(name));
    return sheets[difficulty];
}

// The sheet of a difficulty, or of the next easier one that has any.
template <class Sheet>
const Sheet& SheetFor(const Dictionary<ScenarioDifficulty, Sheet>& sheets, ScenarioDifficulty difficulty) {
    auto chosen = ScenarioDifficulty::NORMAL;
    for (auto& [each, sheet] : sheets)
        if (each <= difficulty) chosen = std::max(chosen, each);
    return sheets.At(chosen);
}

}
