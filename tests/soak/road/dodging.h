#pragma once
#include <map>

namespace soak {

// The eyes and the thumb of a player who dodges: he dashes past a foe who has begun to strike near him.
// His own mind does the rest.
class Dodging {
public:
    void Look();  // some ten times a second

private:
    std::map<int, double> seen;  // since when, in seconds played, each foe is striking
    double ready = 0;            // for the next dash
};

}
