#include "game/battle/effects/gizmos.h"

namespace devtools {
using namespace engine;

// Marks each unit of a field's ground, and every fifth up to the height of a jump.
class MeasuringRule : public Renderer {
    RECORD(MeasuringRule, Renderer)
    FIELD(int, from) = -5;
    FIELD(int, to) = 40;
    FIELD(float, height) = 5;

    void Draw(Canvas& canvas) override {
        constexpr int longMark = 5;
        constexpr float shortMark = 0.2f;
        constexpr Color chalk{1, 1, 1, 0.35f};
        for (int x = from; x <= to; ++x) {
            battle::LineShape mark({float(x), 0}, {float(x), x % longMark == 0 ? height : shortMark});
            mark.color = chalk;
            mark.Draw(canvas);
        }
    }
};
static Registered<MeasuringRule> registered;

}
