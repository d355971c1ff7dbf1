#pragma once
#include "game/analytics/coreloop_data.h"

// What a hero gains and spends, with the source as player_data::Methods names it.
namespace services {

void SendCoreLoopSoulIn(const CoreloopData& data, const std::string& source, int quantity);
void SendCoreLoopSoulOut(const CoreloopData& data, const std::string& source, int quantity);
void SendCoreLoopCrystalIn(const CoreloopData& data, const std::string& source, int quantity);
void SendCoreLoopCrystalOut(const CoreloopData& data, const std::string& source, int quantity);

void ReportCurrenciesOf(player_data::MainCharacterData& hero);  // from now on; twice if it is called twice

}
