#pragma once
#include <string>

namespace soak {

// In a new account, also at the title: with what the heroes of `campaign` have at that level.
void RaiseHero(int group, int level);

void Train(const std::string& mastery, int level);  // up to its highest

}
