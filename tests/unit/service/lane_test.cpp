/*
 * Holds a lane at its first job until the jobs of three callers are queued, then checks that
 * callers take turns: aaaabbc runs as abcabaa.
 */
#include "service/program/lane.h"
#include <future>
#include <gtest/gtest.h>

namespace {

TEST(LaneTest, WhoeverHasManyJobsKeepsNobodyWaitingForMoreThanOne) {
    std::string order;
    std::promise<void> allAreThere, end;
    service::Lane lane;
    lane.Add("first", [&] { allAreThere.get_future().wait(); });
    for (char caller : std::string("aaaabbc")) lane.Add({caller}, [&order, caller] { order += caller; });
    lane.Add("a", [&] { end.set_value(); });
    allAreThere.set_value();
    end.get_future().wait();
    EXPECT_EQ(order, "abcabaa");
}

}
