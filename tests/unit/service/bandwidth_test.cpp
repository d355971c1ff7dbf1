/*
 * Checks how long traffic must wait for its turn, by a clock that the tests move by hand, so
 * nothing sleeps. Send and Receive turn the start that bandwidth grants into a delay from now. All
 * steps of a test use one bandwidth, so what an earlier step has taken can delay a later one.
 */
#include "service/program/bandwidth.h"
#include <gtest/gtest.h>

namespace {

using std::chrono::seconds;

constexpr std::int64_t save = 8 << 20, small = 1 << 10;

struct BandwidthTest : testing::Test {
    static service::Origin Of(const std::string& household) {  // "network/household", or a network of its own
        // Without a slash find gives npos and substr takes the whole name, so class is both
        // network and household.
        return {household.substr(0, household.find('/')), household};
    }
    seconds Send(const char* household, std::int64_t bytes) {
        const auto start = bandwidth.Send(Of(household), bytes, now);
        // Send may grant no start at all, which counts as the longest delay; fractions of a second
        // are dropped.
        return start ? std::chrono::duration_cast<seconds>(*start - now) : seconds::max();
    }
    seconds Receive(const char* household, std::int64_t bytes) {
        return std::chrono::duration_cast<seconds>(bandwidth.Receive(Of(household), bytes, now) - now);
    }

    service::Bandwidth::Time now{};
    service::Bandwidth bandwidth{seconds(40)};
};

TEST_F(BandwidthTest, WhoTakesMuchWaitsButNeitherForeverNorForSmallThings) {
    constexpr seconds none = seconds::max();
    constexpr auto send = &BandwidthTest::Send, receive = &BandwidthTest::Receive;
    // The rows build on each other and can't change places. A thousand small answers are about an
    // eighth of a save, a hundred thousand are more than twelve.
    const struct {
        const char* what;
        seconds (BandwidthTest::*use)(const char* household, std::int64_t bytes);
        const char* household;
        std::int64_t bytes;
        int times;
        seconds least, most;  // that the last one waits
    } steps[] = {
        {"a save leaves at once", send, "class", save, 1, seconds(0), seconds(0)},
        {"the second waits", send, "class", save, 1, seconds(11), seconds(20)},
        {"no game waits for the third", send, "class", save, 1, none, none},
        {"a small answer for each of them", send, "class", small, 1000, seconds(0), seconds(0)},
        {"far too many small answers", send, "greedy", small, 100'000, seconds(1), seconds(2)},
        {"a save for his family", send, "greedy", save, 1, seconds(0), seconds(0)},
        {"two saves come at once", receive, "greedy", save, 2, seconds(0), seconds(0)},
        {"the third comes in vain, too", receive, "greedy", save, 1, seconds(6), seconds(40)},
        {"a thousand in vain", receive, "greedy", save, 1000, seconds(6), seconds(40)},
        {"a save of another customer of his provider", receive, "greedy/other", save, 1, seconds(0), seconds(0)},
        {"a save from elsewhere", receive, "class", save, 1, seconds(0), seconds(0)},
    };
    for (const auto& step : steps) {
        seconds delay{};
        for (int i = 0; i < step.times; ++i) delay = (this->*step.use)(step.household, step.bytes);
        EXPECT_GE(delay, step.least) << step.what;
        EXPECT_LE(delay, step.most) << step.what;
    }
    now += seconds(60);
    EXPECT_EQ(Receive("greedy", save), seconds(0));
}

TEST_F(BandwidthTest, WhoeverEndsHisSavesNeverWaits) {
    for (int i = 0; i < 100; ++i) {
        EXPECT_EQ(Receive("class", 2 * save), seconds(0)) << "two may come at once";
        // The clock stands still here, so only Forgive can make room for the next two.
        bandwidth.Forgive(Of("class"), 2 * save, now);
    }
}

}
