/*
 * Joins the localized text of LV to a level: 30 gives "Lv.30" or "Lv 30."
 */
#pragma once
#include "game/app/localization.h"

namespace app {

inline std::string LevelText(int level) { return LocalizationText::GetString("LV") + "." + ToText(level); }  // Lv.30
inline std::string HeroSheetLevel(int level) { return LocalizationText::GetString("LV") + " " + ToText(level) + "."; }

}
