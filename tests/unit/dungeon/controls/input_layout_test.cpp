#include "game/dungeon/controls/input_layout.h"
#include "game/config/controller_layouts.h"
#include "tests/unit/stage.h"

namespace dungeon {
namespace {

// Feet, shadows and harmful pools reach down to 195 above the screen's lower edge.
TEST(ControllerLayouts, KeepAllButtonsBelowTheFightersAndApartFromEachOther) {
    constexpr float ground = 195, attackRadius = 62, moveRadius = 40, skillRadius = 44;
    struct Disc {
        Vector2 place;
        float radius;
    };
    for (auto& layout : config::ControllerLayoutConfig::Get()->layouts) {
        auto marks = Assets::Load<GameObject>(layout.prefabPath)->Get<SkillInputLayoutTemplate>();
        std::vector<Disc> discs;
        auto add = [&](const Ref<GameObject>& mark, float radius) {
            discs.push_back({mark->LocalPosition(), radius * mark->LocalScale().x});
        };
        add(marks->btn_attack, attackRadius);
        add(marks->btn_jump, moveRadius);
        add(marks->btn_dash, moveRadius);
        for (auto& skill : marks->skillContainers) add(skill, skillRadius);
        for (std::size_t i = 0; i < discs.size(); ++i) {
            EXPECT_LT(discs[i].place.y + discs[i].radius, ground) << layout.prefabPath << " " << i;
            for (std::size_t j = 0; j < i; ++j)
                EXPECT_GE((discs[i].place - discs[j].place).Length(), discs[i].radius + discs[j].radius)
                    << layout.prefabPath << " " << i << " and " << j;
        }
    }
}

}
}
