/*
 * Registers both tables and answers each with its first row, or with an all-zero record when the
 * table is empty.
 */
#include "game/config/account/ask_for_config.h"

namespace config {

static const Tables<AskForRateConfig, AskForSaveConfig> tables({.allowDownload = true});

AskForRateInfo AskForRateConfig::GetInfo() const { return info.empty() ? AskForRateInfo() : info.begin()->second; }
AskForSaveInfo AskForSaveConfig::GetInfo() const { return info.empty() ? AskForSaveInfo() : info.begin()->second; }

}
