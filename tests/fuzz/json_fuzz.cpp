/*
 * Reads any bytes as JSON in two ways, into the typed record Everything and into a free Document,
 * and aborts if writing and reading again keeps changing the text.
 */
#include "engine/core/document.h"
#include "engine/core/math.h"
#include <cstdlib>

using namespace engine;

namespace {

ENUM(Rarity, DAMAGED = -1, COMMON, MAGIC)
using Levels = Dictionary<Rarity, short>;

// Can hold another of its kind, so a text may nest records as deep as it likes.
class Buff : public Object {
    RECORD(Buff)
    FIELD(std::optional<std::string>, name);
    FIELD(Ref<Buff>, inner);
};
class HealBuff : public Buff {
    RECORD(HealBuff, Buff)
    FIELD(double, amount) = 2.5;
    FIELD(std::vector<Ref<Buff>>, more);
};
// Brings together different kinds of field, so that one text can reach the reader's separate paths
// for them.
class Everything : public Object {
    RECORD(Everything)
    FIELD(bool, flag) = false;
    FIELD(std::int64_t, big) = 0;
    FIELD(std::uint32_t, whole) = 0;
    FIELD(float, real) = 0;
    FIELD(Rarity, rarity) = Rarity::COMMON;
    FIELD(OrderedMap<std::vector<Vector2>>, places);
    FIELD(Levels, levels);
    FIELD(Ref<Buff>, buff);
    PROPERTY(int, Half) { return half; }
    void SetHalf(int value) { half = value; }

private:
    int half = 1;
};
Registered<Buff, HealBuff> buffs;

}

// What was read and written once (which mends broken letters) stays the same from then on.
template <class F>
static void Settles(std::string_view text, F rewrite) {
    // A refused text passes: the Error ends the check quietly. Otherwise the second writing is
    // compared with the third.
    try {
        auto settled = rewrite(rewrite(text));
        if (rewrite(settled) != settled) std::abort();
    } catch (const Error&) {
    }
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    std::string_view text(reinterpret_cast<const char*>(data), size);
    Settles(text, [](std::string_view t) { return json::From(json::To<Ref<Everything>>(t)); });
    Settles(text, [](std::string_view t) { return Document::Parse(t).ToJson(); });
    return 0;
}
