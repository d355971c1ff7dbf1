#include "engine/core/date.h"
#include "engine/core/time.h"
#include <gtest/gtest.h>

// Every test begins on the same evening, so that none depends on today's date, or on midnight falling into it.
struct Clock : testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { engine::Time::Drive(engine::Date(2026, 1, 15, 19).ticks); }
};
static const bool isSet = (testing::UnitTest::GetInstance()->listeners().Append(new Clock), true);
