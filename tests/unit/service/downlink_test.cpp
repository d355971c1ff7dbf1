/*
 * Checks how long a network's saves wait, by a clock moved by hand: two come at once, more must
 * wait, and saves that are forgiven don't count.
 */
#include "service/program/downlink.h"
#include <gtest/gtest.h>

namespace {

using std::chrono::seconds;

struct DownlinkTest : testing::Test {
    seconds DelayAfter(std::int64_t bytes, const std::string& network = "network") {
        return std::chrono::duration_cast<seconds>(downlink.Receive(network, bytes, now) - now);
    }

    static constexpr std::int64_t save = 8 << 20;
    service::Downlink::Time now{};
    service::Downlink downlink;
};

TEST_F(DownlinkTest, WhoeverEndsHisSavesNeverWaits) {
    for (int i = 0; i < 100; ++i) {
        EXPECT_EQ(DelayAfter(save), seconds(0));
        EXPECT_EQ(DelayAfter(save), seconds(0)) << "two may come at once";
        downlink.Forgive("network", 2 * save, now);
    }
}

TEST_F(DownlinkTest, WhoeverSendsMuchInVainWaitsButNotForever) {
    for (int i = 0; i < 3; ++i) DelayAfter(save);
    // Asking with 0 bytes reads the delay without adding to it.
    EXPECT_GT(DelayAfter(0), seconds(5));
    EXPECT_EQ(DelayAfter(save, "another"), seconds(0));
    // However many come, a minute is enough to wait.
    for (int i = 0; i < 1000; ++i) DelayAfter(save);
    now += seconds(60);
    EXPECT_EQ(DelayAfter(save), seconds(0));
}

}
