#include "engine/core/date.h"
#include "engine/io/web.h"
#include "tests/unit/temporary_folder.h"
#include <gtest/gtest.h>
#include <optional>
#include <spdlog/spdlog.h>

// What no test may depend on: today's date, the save of whoever runs it, others that run at once, and a busy machine.
struct Surroundings : testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override {
        folder.emplace();
        if (!std::getenv("LANTERN_VERBOSE")) spdlog::set_level(spdlog::level::err);  // or the log buries what failed
    }
    void OnTestStart(const testing::TestInfo&) override {
        engine::Time::Drive(engine::Date(2026, 1, 15, 19).ticks);  // midnight is far
        engine::WebRequest::SetLeastLimit(600);
    }
    void OnTestProgramEnd(const testing::UnitTest&) override { folder.reset(); }

    std::optional<TemporaryFolder> folder;
};
static const bool isSet = (testing::UnitTest::GetInstance()->listeners().Append(new Surroundings), true);
