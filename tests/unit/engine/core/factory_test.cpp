/*
 * Two classes enter a Skill factory under a name through static entries, and the test makes them
 * by that name with a level. Names must match in case: "slash" throws although "Slash" is known.
 */
#include "engine/core/factory.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {
struct Skill : Object {
    virtual int Power() const = 0;
};
struct Slash : Skill {
    explicit Slash(int level) : level(level) {}
    int level;
    int Power() const override { return level * 2; }
};
struct Heal : Skill {
    explicit Heal(int level) : level(level) {}
    int level;
    int Power() const override { return -level; }
};
using Skills = Factory<Skill, int>;
Skills::Entry<Slash> slash("Slash");
Skills::Entry<Heal> heal("Heal");
}

TEST(Factory, MakesAFamilysClassesByName) {
    EXPECT_EQ(Skills::New("Slash", 3)->Power(), 6);
    EXPECT_EQ(Skills::New("Heal", 3)->Power(), -3);
    EXPECT_THROW(Skills::New("slash", 3), Error);
}
