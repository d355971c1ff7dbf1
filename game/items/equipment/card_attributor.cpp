/*
 * Draws cards by weight without putting them back. The cards sit in a binary tree whose nodes
 * carry the summed weight of all below them, so a random point under the total leads down to one
 * card. Taking it removes its weight, and the next draw works with what is left.
 */
#include "game/items/equipment/card_attributor.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "game/records/saturated.h"
#include <utility>

namespace items {
namespace {

// The children of node i are 2i and 2i + 1; node 0 is never used.
class SumTree {
public:
    explicit SumTree(const std::vector<Card>& cards) : nodes(1) {
        for (auto& card : cards) {
            const int weight = std::max(card.AttributionRate, 0);
            nodes.push_back({weight, card, weight});
        }
        // From the last node upwards, so that a node's sum is complete before it is added to its
        // parent's.
        for (std::size_t i = nodes.size() - 1; i >= 2; --i) nodes[i / 2].totalWeight += nodes[i].totalWeight;
    }

    int TotalWeight() const { return nodes.size() > 1 ? player_data::Saturated(nodes[1].totalWeight) : 0; }

    // The point must be at least 0 and below the total. With weights 5, 3 and 2, point 8 passes
    // the root (3 left) and the left child (0 left), and so takes the third card.
    Card Take(std::int64_t point) {
        std::size_t i = 1;
        while (point >= nodes[i].weight) {
            point -= nodes[i].weight;
            i *= 2;
            if (point >= nodes[i].totalWeight) point -= nodes[i++].totalWeight;
        }
        // The node stays in place without weight, since its children are found by its index.
        const int weight = std::exchange(nodes[i].weight, 0);
        for (std::size_t above = i; above >= 1; above /= 2) nodes[above].totalWeight -= weight;
        return nodes[i].value;
    }

private:
    struct Node {
        int weight = 0;
        Card value;
        std::int64_t totalWeight = 0;  // with all below it
    };
    std::vector<Node> nodes;
};

}

std::vector<Card> CardAttributor::PickMultipleCards(const std::vector<Card>& cards, int cardsToPickCount) {
    // Seeded once, at the first call; later calls continue the same sequence.
    static engine::Random random(int(engine::Time::Utc() / 10000));
    SumTree tree(cards);
    std::vector<Card> drawn;
    while (int(drawn.size()) < cardsToPickCount && tree.TotalWeight() > 0)
        drawn.push_back(tree.Take(random.Range(0, tree.TotalWeight())));
    return drawn;
}

}
