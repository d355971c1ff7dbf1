#pragma once
#include <string>

namespace soak {

// What the hero in play earns and spends, by the sources that the game names, from the call on until his process ends.
void OpenLedger();
void PrintLedger(const std::string& place);  // with what he owns by now; then a new page begins

}
