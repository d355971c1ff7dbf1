#pragma once
#include <vector>

namespace items {

struct Card {
    int Id = 0;
    int AttributionRate = 0;  // its weight
};

// Draws distinct cards by their weights, from a generator of its own. Those without weight are never drawn, so there
// may be fewer than were asked for.
struct CardAttributor {
    static std::vector<Card> PickMultipleCards(const std::vector<Card>& cards, int cardsToPickCount);
};

}
