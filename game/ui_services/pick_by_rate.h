#pragma once
#include "game/ui_services/utils.h"
#include <functional>

namespace ui_services::Utils {

// Draws one of the entries, each as likely as its rate says, from 0 to 1:
//     PickByRate(levels, &SkillLevelRate::rate).level
template <class Entry, class RateOf>
const Entry& PickByRate(const std::vector<Entry>& entries, RateOf rateOf) {
    std::vector<int> places;
    std::vector<float> rates;
    for (auto& entry : entries) {
        places.push_back(int(places.size()));
        rates.push_back(float(std::invoke(rateOf, entry)));
    }
    return entries[std::size_t(PickRandom(places, rates))];
}

}
