/*
 * Exercises the system that turns counted numbers into unlocked goals. Metrics pass an amount on
 * to their properties, each property applies a rule to its new value, and checkEntities reports
 * the entities whose properties have reached their goals. The numbers live outside the system
 * behind a small interface, so tests can read and set them directly.
 */
#include "game/player_data/goals/unlockable_system.h"
#include <gtest/gtest.h>

using namespace player_data::unlockable;

namespace {

struct Number : SyncedValueProperty::Value {
    int value = 0;
    int get() const override { return value; }
    void set(int to) override { value = to; }
};

struct Goals : testing::Test {
    // The start value is 0, which is also what a reset returns to. Tags and cookies change places
    // in the call below; mixing them up would compile, as both are lists of texts.
    template <class Rule = Cookies::ActiveIfGreaterThanOrEqual>
    Ref<Number> Define(int id, int goal, Texts cookies = {}, Texts tags = {}) {
        auto number = Make<Number>();
        system->defineSyncedValueProperty(id, number, Make<Rule>(), goal, 0, std::move(tags), std::move(cookies));
        return number;
    }
    // Checking changes the state: an entity is returned by the check that unlocks it and not by
    // later ones. The order of the ids is that of the definitions.
    Ids Check() {
        Ids ids;
        for (auto& entity : system->checkEntities()) ids.push_back(entity->id);
        return ids;
    }
    Ref<UnlockableSystem> system = Make<UnlockableSystem>();
};

}

TEST_F(Goals, EachIsReportedOnceItsLastPropertyIsReached) {
    Define(1, 5);
    Define(2, 1, {"boss", "HARD"});
    // Property 99 is not defined. A metric may name such an id, and updating the metric skips it.
    system->defineMetric(10, {1, 99}, {});
    system->defineMetric(11, {2}, {});
    system->defineEntity(7, {1, 2}, false);
    system->defineEntity(3, {1}, false);
    system->defineEntity(4, {}, false);
    // An entity without properties has nothing to wait for and unlocks at the first check.
    EXPECT_EQ(Check(), Ids{4});

    system->updateMetric(10, 4, {});
    // Neither the reversed cookies nor a part of them may count. Otherwise entity 7 would unlock
    // together with 3 as soon as property 1 reaches 5.
    system->updateMetric(11, 1, {"HARD", "boss"});
    system->updateMetric(11, 1, {"boss"});
    EXPECT_EQ(Check(), Ids{});
    system->updateMetric(10, 1, {});
    EXPECT_EQ(Check(), Ids{3});
    system->updateMetric(11, 1, {"boss", "HARD"});
    EXPECT_EQ(Check(), Ids{7});
    system->updateMetric(10, 1, {});
    EXPECT_EQ(Check(), Ids{});

    system->defineEntity(7, {1}, false);
    system->defineEntity(8, {1}, false);
    system->defineEntity(3, {1}, false);
    // Defining 7 and 3 again locks them anew but keeps their places, while 8 is new and goes last.
    // Property 1 stands at 6 of 5, so all three unlock at once.
    EXPECT_EQ(Check(), (Ids{7, 3, 8}));  // each in its first place
}

TEST_F(Goals, ARuleRefusesValuesThatGoTheWrongWay) {
    auto rising = Define(1, 5);
    Define<Cookies::ActiveIfLessThan>(2, 5);
    rising->value = 3;
    try {
        system->addPropertyValue(1, -1);
        ADD_FAILURE();
    } catch (const Cookies::NotAllowedNewValueException& refusal) {
        // The message quotes the amount added, while the exception's fields hold the value before,
        // 3, and the one refused, 3 - 1 = 2.
        EXPECT_EQ(refusal.Message(), "Property id '1' value '-1'");
        EXPECT_EQ(refusal.currentValue, 3);
        EXPECT_EQ(refusal.newValue, 2);
    }
    system->addPropertyValue(1, 0);
    // An unchanged value is fine for a rising property but not for this one, which has to fall.
    EXPECT_THROW(system->addPropertyValue(2, 0), Cookies::NotAllowedNewValueException);
    // Property 1 exists and 50 does not. The call must fail before it changes anything, so
    // property 1 still stands at 3 afterwards.
    EXPECT_THROW(system->addPropertiesValue({1, 50}, 1), Cookies::PropertyNotFoundException);
    EXPECT_EQ(rising->value, 3);
    // 3 + INT32_MAX would overflow, so the sum stops at the largest int.
    system->addPropertyValue(1, INT32_MAX);
    EXPECT_EQ(rising->value, INT32_MAX);
    EXPECT_THROW(system->updateMetric(9, 1, {}), Cookies::MetricNotFoundException);
}

TEST_F(Goals, TagsResetNumbersButNotGoals) {
    auto daily = Define(1, 1, {}, {"day", "week"});
    auto other = Define(2, 1);
    system->defineEntity(1, {1}, false);
    daily->value = other->value = 4;
    EXPECT_EQ(Check(), Ids{1});
    EXPECT_TRUE(system->resetProperties({}).empty());
    // One shared tag is enough: property 1 has "week" but not "month". An empty list of tags
    // matches nothing.
    EXPECT_EQ(system->resetProperties({"week", "month"}).size(), 1u);
    EXPECT_EQ(daily->value, 0);
    EXPECT_EQ(other->value, 4);
    EXPECT_TRUE(system->getEntityById(1)->unlocked);
}
