#pragma once

namespace soak {

// Between two runs a player follows the red dots of the main screen: he wears what is better, spends his skill points
// and raises his weapon as far as his souls go.
void CareForHero();

}
