/*
 * Checks how an uplink spreads large and small answers to one network, by the starting time that
 * Begin gives to each. The clock stands still, so a delay comes only from what was asked for
 * before.
 */
#include "service/program/uplink.h"
#include <gtest/gtest.h>

namespace {

using std::chrono::seconds;

struct UplinkTest : testing::Test {
    // Asks the given number of times and tells the delay of the last one. Begin may give no time
    // at all, which is shown as seconds::max().
    seconds DelayOf(std::size_t bytes, int times = 1) {
        std::optional<service::Uplink::Time> start;
        for (int i = 0; i < times; ++i) start = uplink.Begin("network", bytes, now);
        return start ? std::chrono::duration_cast<seconds>(*start - now) : seconds::max();
    }

    static constexpr std::size_t save = 8 << 20, small = 1 << 10;
    const service::Uplink::Time now{};
    service::Uplink uplink;
};

TEST_F(UplinkTest, WhatIsSmallDoesntWaitForItsNeighboursSaves) {
    EXPECT_EQ(DelayOf(save), seconds(0));
    EXPECT_GT(DelayOf(save), seconds(10));
    EXPECT_EQ(DelayOf(save), seconds::max());
    EXPECT_EQ(DelayOf(small, 1000), seconds(0)) << "also for a whole class";
}

TEST_F(UplinkTest, WhoAsksForFarTooManySmallAnswersWaitsAMoment) {
    EXPECT_GE(DelayOf(small, 100'000), seconds(1));
    EXPECT_LE(DelayOf(small), seconds(2)) << "others may play at his address";
    EXPECT_EQ(DelayOf(save), seconds(0));
}

}
