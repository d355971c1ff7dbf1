#include "service/program/lane.h"
#include <algorithm>
#include <chrono>
#include <future>
#include <gtest/gtest.h>

namespace {

void Work(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

// Keeps the lane busy until all have come who shall wait together, however long they take for it.
struct Gathering {
    explicit Gathering(service::Lane& lane) {
        lane.Add({"first"}, [this] { isOver.get_future().wait(); });
    }
    std::promise<void> isOver;
};

TEST(LaneTest, WhoAsksForLittleDoesntWaitForAllWhoAskForMuch) {
    constexpr int greedy = 30, jobsOfEach = 3;
    int done = 0;
    std::promise<int> doneBefore;
    service::Lane lane;
    auto takeTime = [&] {
        Work(2);
        if (++done == greedy) lane.Add({"modest"}, [&] { doneBefore.set_value(done); });
    };
    Gathering gathering(lane);
    for (int i = 0; i < greedy * jobsOfEach; ++i) lane.Add({"greedy " + std::to_string(i % greedy)}, takeTime);
    gathering.isOver.set_value();
    EXPECT_EQ(doneBefore.get_future().get(), greedy);
}

TEST(LaneTest, APatientLaneServesANewcomerBeforeAllWhoHadATurn) {
    constexpr int greedy = 30;
    auto turnsBeforeANewcomer = [](std::chrono::seconds patience) {
        int done = 0;
        std::promise<int> doneBefore;
        service::Lane lane(patience);
        auto takeTime = [&] {
            Work(20);
            if (++done == greedy) lane.Add({"newcomer"}, [&] { doneBefore.set_value(done); });
        };
        Gathering gathering(lane);
        for (int i = 0; i < greedy * 3; ++i) lane.Add({"greedy " + std::to_string(i % greedy)}, takeTime);
        gathering.isOver.set_value();
        return doneBefore.get_future().get();
    };
    EXPECT_GE(turnsBeforeANewcomer(std::chrono::seconds(0)), 2 * greedy - 1);
    EXPECT_LT(turnsBeforeANewcomer(std::chrono::minutes(1)), greedy + 5);
}

TEST(LaneTest, AGreedyNeighbourOfOneNetworkWaitsForTheOthers) {
    std::string order;
    std::promise<void> allAreThere, end;
    service::Lane lane;
    lane.Add({"network", "greedy"}, [&] { allAreThere.get_future().wait(); });
    for (char name : std::string("aaaabbc")) {
        lane.Add({"network", {name}}, [&order, name] {
            Work(5);
            order += name;
        });
    }
    lane.Add({"network", "a"}, [&] { end.set_value(); });
    allAreThere.set_value();
    end.get_future().wait();
    EXPECT_LT(std::max(order.find('b'), order.find('c')), 3) << order;
}

TEST(LaneTest, ManyDevicesOfOneHouseholdCountAsOne) {
    std::string order;
    std::promise<void> allAreThere, end;
    service::Lane lane;
    lane.Add({"network", "greedy", ""}, [&] { allAreThere.get_future().wait(); });
    for (char device : std::string("abcd")) lane.Add({"network", "greedy", {device}}, [&, device] { order += device; });
    lane.Add({"network", "modest", "M"}, [&] { order += 'M'; });
    lane.Add({"network", "greedy", "d"}, [&] { end.set_value(); });
    allAreThere.set_value();
    end.get_future().wait();
    EXPECT_LT(order.find('M'), 2) << order;
}

TEST(LaneTest, ANeighbourWhoAsksAgainAfterEachAnswerHoldsNobodyUp) {
    int answers = 0;
    std::promise<int> answersBefore;
    std::function<void()> again;
    service::Lane lane;
    again = [&] {
        Work(2);
        if (++answers < 100) lane.Add({"network", "greedy"}, again);
    };
    lane.Add({"network", "greedy"}, [&] {
        lane.Add({"network", "modest"}, [] {});
        lane.Add({"network", "modest"}, [&] { answersBefore.set_value(answers); });
        again();
    });
    EXPECT_LT(answersBefore.get_future().get(), 5);
}

struct GreedyNetwork : testing::Test {
    static constexpr int mostTurns = 600;

    // How many turns somebody gets who only now begins to ask without end, before one modest request of the network.
    int TurnsOfANewcomer() {
        again = [this] {
            if (++turns == 1) lane.Add({"network", "modest"}, [this] { result.set_value(turns); });
            Work(2);
            if (turns < mostTurns) lane.Add({"newcomer"}, again);
        };
        lane.Add({"newcomer"}, again);
        return result.get_future().get();
    }

    int turns = 0;
    std::promise<int> result;
    std::function<void()> again;
    service::Lane lane;  // ends first
};

TEST_F(GreedyNetwork, OwesNothingForWhatItGotWhileNobodyElseWaited) {
    std::promise<void> end;
    for (int i = 0; i < 100; ++i) lane.Add({"network", "greedy"}, [] { Work(2); });
    lane.Add({"network", "greedy"}, [&] { end.set_value(); });
    end.get_future().wait();
    EXPECT_LT(TurnsOfANewcomer(), 10);
}

TEST_F(GreedyNetwork, DoesntOweForeverWhatItGotBesideACrowd) {
    std::promise<void> end;
    lane.Add({"network", "greedy"}, [&] {
        for (int i = 0; i < 1000; ++i) lane.Add({"crowd " + std::to_string(i)}, [] {});
        Work(20);
        lane.Add({"last"}, [&] { end.set_value(); });
    });
    end.get_future().wait();
    EXPECT_LT(TurnsOfANewcomer(), mostTurns);
}

}
