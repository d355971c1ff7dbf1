#include "service/program/lane.h"
#include <chrono>
#include <future>
#include <gtest/gtest.h>

namespace {

TEST(LaneTest, WhoAsksForLittleDoesntWaitForAllWhoAskForMuch) {
    constexpr int greedy = 30, jobsOfEach = 3;
    int done = 0;
    std::promise<int> doneBefore;
    service::Lane lane;
    auto takeTime = [&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (++done == greedy) lane.Add("modest", "", [&] { doneBefore.set_value(done); });
    };
    for (int i = 0; i < greedy * jobsOfEach; ++i) lane.Add("greedy " + std::to_string(i % greedy), "", takeTime);
    EXPECT_EQ(doneBefore.get_future().get(), greedy);
}

TEST(LaneTest, AGreedyNeighbourOfOneNetworkWaitsForTheOthers) {
    std::string order;
    std::promise<void> allAreThere, end;
    service::Lane lane;
    lane.Add("network", "greedy", [&] { allAreThere.get_future().wait(); });
    for (char name : std::string("aaaabbc")) lane.Add("network", {name}, [&order, name] { order += name; });
    lane.Add("network", "a", [&] { end.set_value(); });
    allAreThere.set_value();
    end.get_future().wait();
    EXPECT_EQ(order, "abcabaa");
}

TEST(LaneTest, ANeighbourWhoAsksAgainAfterEachAnswerHoldsNobodyUp) {
    int answers = 0;
    std::promise<int> answersBefore;
    std::function<void()> again;
    service::Lane lane;
    again = [&] {
        if (++answers < 100) lane.Add("network", "greedy", again);
    };
    lane.Add("network", "greedy", [&] {
        lane.Add("network", "modest", [] {});
        lane.Add("network", "modest", [&] { answersBefore.set_value(answers); });
        again();
    });
    EXPECT_LT(answersBefore.get_future().get(), 5);
}

}
