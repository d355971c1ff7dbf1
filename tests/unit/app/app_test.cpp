/*
 * Exercises the app layer on a clock that the tests move by hand: services, simulation steps,
 * subsystems, pooled objects, coroutines, asset loading, time texts and timers. Each call of Frame
 * advances the time and runs the game loop once, so whatever waits for time or a frame moves only
 * when a test says so. Clock, services, scenes, tasks and language are global, so the fixture or
 * the test itself puts back what it changed.
 */
#include "engine/scene/assets.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include "game/app/localization.h"
#include "game/app/object_pool.h"
#include "game/app/service.h"
#include "game/app/system.h"
#include "game/app/timers.h"
#include "game/app/time_utils.h"
#include "game/ui_services/assets_loader.h"
#include <gtest/gtest.h>

using namespace app;

namespace {

struct Manager : Object {};
// Lets a test set an object under its base type and ask for it under its own.
struct BetterManager : Manager {};

struct Steps : Object, SimTimeObserver {
    std::vector<std::uint32_t> steps;
    std::function<void()> onStep;
    void OnSimTime(std::uint32_t dt) override {
        // Noted before onStep runs, so a callback that asks for the size already counts the
        // current step: it sees 1 in the first.
        steps.push_back(dt);
        if (onStep) onStep();
    }
};

struct AppTest : testing::Test {
    AppTest() {
        Time::Drive(638000000000000000);
        Frame(0);
    }
    ~AppTest() override {
        Service::ResetAll();
        Scenes::Close();
    }
    static void Frame(double seconds) {
        // The time has to move first, so that everything the loop runs sees the new time.
        Time::Advance(seconds);
        Loop::Frame();
    }
};

}

TEST_F(AppTest, AServiceIsFoundUnderTheTypeItWasSetWith) {
    auto first = Make<BetterManager>();
    Service::Set<Manager>(first);
    EXPECT_EQ(Service::Get<Manager>(), first);
    // The lookup goes by the type named at Set, not by the object's own type.
    EXPECT_FALSE(Service::Get<BetterManager>());
    try {
        Service::Set<Manager>(Make<Manager>());
        FAIL();
    } catch (const Error& error) {
        EXPECT_TRUE(error.Message().starts_with("An instance of this service class has already been set! "))
            << error.Message();
    }
    // The refused second Set has left the first object in place; a service can be replaced only
    // after Unset.
    EXPECT_EQ(Service::Get<Manager>(), first);
    Service::Unset<Manager>();
    Service::Set<Manager>(Make<Manager>());
    Service::ResetAll();
    EXPECT_FALSE(Service::IsSet<Manager>());
}

TEST_F(AppTest, TheSimulationCatchesUpInEqualSteps) {
    SimTimeEngine engine(20);
    auto steps = Make<Steps>(), other = Make<Steps>();
    engine.observers.Add(steps);
    // Added twice, yet the steps below show that it is called once for each.
    engine.observers.Add(steps);
    engine.observers.Add(other);
    // 50 ms need three steps of 20, since two reach only 40. The simulation then stands at 60, so
    // the 5 ms that follow bring no step.
    Frame(0.05);
    engine.OnUpdate();
    EXPECT_EQ(steps->steps, (std::vector<std::uint32_t>{20, 20, 20}));
    Frame(0.005);
    engine.OnUpdate();
    EXPECT_EQ(steps->steps.size(), 3u);
    // Time that passes at scale 0 is lost and not made up, even when the scale is raised before
    // the next update.
    engine.ScaleTime(0);
    Frame(0.1);
    engine.OnUpdate();
    Frame(0.1);
    engine.ScaleTime(2);
    engine.OnUpdate();
    EXPECT_EQ(steps->steps.size(), 3u);
    // The observer removes itself while it is being called. It gets this fourth step and no more,
    // while the other goes on with steps of 20 * 2 = 40.
    steps->onStep = [&] { engine.observers.Remove(steps); };
    Frame(0.03);
    engine.OnUpdate();
    EXPECT_EQ(steps->steps.size(), 4u);
    EXPECT_EQ(other->steps.back(), 40u);
}

TEST_F(AppTest, AGameThatHasRunForDaysStillGetsAStepForEachPicture) {
    auto run = [] {
        // At 300,000 seconds a float can tell apart only times 1/32 of a second from each other,
        // more than the 0.02 of a picture. A clock kept in one would give some pictures no step
        // and others two.
        Time::scale = 3e6f;  // 300,000 seconds
        Frame(0.1);
        Time::scale = 1;
        SimTimeEngine engine(20);
        auto steps = Make<Steps>();
        engine.observers.Add(steps);
        for (std::size_t pictures = 1; pictures <= 20; ++pictures) {
            Frame(0.02);
            engine.OnUpdate();
            // This runs in the child process of EXPECT_EXIT, so the exit code has to carry the
            // verdict.
            if (steps->steps.size() != pictures) std::_Exit(1);
        }
        std::_Exit(0);
    };
    EXPECT_EXIT(run(), testing::ExitedWithCode(0), "");  // no other test gets so old a clock
}

TEST_F(AppTest, AnObserversErrorDoesNotEndTheGameLoop) {
    auto system = Make<DefaultSystem>();
    system->AddSubSystem(Make<GameLoopSubSystem>());
    system->StartUp();
    auto steps = Make<Steps>();
    steps->onStep = [&] {
        // One error of the engine's own kind and one from the standard library; the loop must
        // outlive both. Five frames of 20 ms then leave room for at least four steps.
        if (steps->steps.size() == 1) Raise(ErrorKind::InvalidOperation, "a bad step");
        if (steps->steps.size() == 2) throw std::out_of_range("a worse one");
    };
    system->GetSubSystem<GameLoopSubSystem>()->RegisterSimTimeObserver(steps);
    for (int i = 0; i < 5; ++i) Frame(0.02);
    EXPECT_GE(steps->steps.size(), 4u);
    // The base type does not match a subsystem of a derived type, and an empty reference is
    // refused.
    EXPECT_THROW(system->GetSubSystem<SubSystem>(), Error);
    EXPECT_THROW(system->AddSubSystem({}), Error);
    system->ShutDown();
    // Takes out whatever still waits in the global task list, so that the next test does not run
    // it.
    tasks.Clear();
}

TEST_F(AppTest, APoolLendsOutFreeObjectsAndForgetsDestroyedOnes) {
    struct Counter : Object, Display {
        void OnObtainNewItem(const Ref<Item>&, const Definition&) override { ++made; }
        int made = 0;
    };
    auto prototype = GameObject::New("Spark")->Add<GameObjectItem>();
    auto config = Make<Config>();
    // Two objects under id 5, and no growing beyond them: a third request fails while both are
    // lent.
    config->AddDefinition(Make<GameObjectItemDefinition>(5, 2, false, prototype));
    auto counter = Make<Counter>();
    auto pool = Make<Pool>(config, counter);
    auto obtain = [&](int id) { return pool->Obtain<GameObjectItem>(id, GameObjectItemFactory()); };

    auto first = obtain(5);
    auto second = obtain(5);
    second->gameObject->SetActive(false);  // whoever has it may hide it for a while
    // A hidden object still counts as lent; only Return frees it.
    EXPECT_THROW(obtain(5), Error);
    pool->Return(first);
    EXPECT_EQ(obtain(5), first);
    second->gameObject->Destroy();
    // The destroyed object gives up its place, so a new one is made. Names count on from 0, which
    // makes the third one Spark2.
    EXPECT_EQ(obtain(5)->goName, "Spark2");
    EXPECT_EQ(counter->made, 3);

    EXPECT_THROW(obtain(6), Error);
    // The pool finds a definition added after it was made. This one starts with 0 objects but may
    // grow, so the first is made on request.
    config->AddDefinition(Make<GameObjectItemDefinition>(6, 0, true, prototype));
    EXPECT_EQ(obtain(6)->goName, "Spark0");
    config->AddDefinition(Make<GameObjectItemDefinition>(6, 1, true, prototype));
    // Two definitions now share id 6, which a new pool refuses.
    EXPECT_THROW(Make<Pool>(config), Error);
    for (auto& item : pool->ShowAllItems()) Cast<GameObjectItem>(item)->gameObject->Destroy();
    prototype->gameObject->Destroy();
}

// Counts before it compares: with most at 3 it waits after 1 and 2 and ends on reaching 3.
static Routine CountSteps(int* steps, int most) {
    while (++*steps < most) co_yield PhysicsStep{};
}

TEST_F(AppTest, AControllerPausesItsTaskAndTellsOfItsEndOnce) {
    int steps = 0;
    int ends = 0;
    auto controller = Make<CoroutineController>(CountSteps(&steps, 3), true);
    controller->onFinish.Add([&] { ++ends; });
    EXPECT_THROW(controller->Pause(), Error);
    controller->StartCoroutine();
    controller->Pause();
    tasks.Step();
    // Starting has already run the routine to its first wait, and the step taken while paused adds
    // nothing. After Resume two steps bring it to 3 and to its end.
    EXPECT_EQ(steps, 1);
    controller->Resume();
    tasks.Step();
    tasks.Step();
    EXPECT_EQ(controller->State(), CoroutineState::Finished);
    EXPECT_EQ(ends, 1);
    // Stopping a finished controller must not tell of the end a second time.
    controller->Stop();
    EXPECT_EQ(ends, 1);
}

TEST_F(AppTest, AssetsAreLoadedInARowUntilOneIsMissing) {
    Assets::Put("Test/A", ".txt", "a");
    Assets::Put("Test/B", ".txt", "b");
    auto resources = Make<ui_services::ResourcesSubSystem>();
    std::string told;
    auto request = [&](const char* path) {
        return Make<ui_services::LoadAssetRequest>(
            path, [&](const Ref<Object>& asset) { told += Cast<TextAsset>(asset)->text; },
            [&](const std::string&) { told += "!"; });
    };
    resources->Load(Make<ui_services::LoadMultiAssetsRequest>(
                        std::vector{request("Test/A"), request("Test/None"), request("Test/B")})
                        ->AddAssetCompleteDelegate([&] { told += "done"; })
                        ->AddAssetFailureDelegate([&](const std::string& path) { told += path; }));
    for (int i = 0; i < 4; ++i) Frame(0.02);
    // A arrives, the missing asset calls its own failure and then that of the whole row, and B is
    // never tried, so "done" is not told either.
    EXPECT_EQ(told, "a!Test/None");
    // A has been loaded before and arrives at once, without a frame. B has not, so its request is
    // still waiting when all coroutines are stopped, and it never answers.
    resources->Load(request("Test/A"));
    EXPECT_EQ(told, "a!Test/Nonea");
    resources->Load(request("Test/B"));
    VORNCoroutiner::StopAllCoroutine();
    Frame(0.02);
    EXPECT_EQ(told, "a!Test/Nonea");
}

TEST(TimeFormats, WriteDurationsAndDates) {
    // 3725 is 1 h, 2 min and 5 s. Hours are left out when there are none, unless the second
    // argument asks for them.
    EXPECT_EQ(TimeUtils::TimeToString(3725), "01:02:05");
    EXPECT_EQ(TimeUtils::TimeToString(59), "00:59");
    EXPECT_EQ(TimeUtils::TimeToString(65, true), "00:01:05");
    EXPECT_EQ(TimeUtils::TimeToStringHmFormat(3720), "1h2m");
    EXPECT_EQ(TimeUtils::TimeToStringHmFormat(59, true), "59s");
    EXPECT_EQ(TimeUtils::TimeToHoursFormat(7500), "2h 5m");
    // Zero minutes are left out, as in 3630, and seconds are dropped once minutes lead, as in 150.
    for (auto [seconds, text] : std::initializer_list<std::pair<int, const char*>>{
             {90000, "1d 1h0s"}, {59, "59s"}, {3630, "1h30s"}, {150, "2m"}})
        EXPECT_EQ(TimeUtils::TimeToDayFormat(seconds), text);
    // The units depend on the size: 305 keeps its 5 seconds, while 700 drops its 40.
    for (auto [seconds, text] : std::initializer_list<std::pair<int, const char*>>{
             {90000, "1d 1h0m"}, {3600, "1h0m"}, {45, "0m45s"}, {305, "05m5s"}, {700, "11m"}, {4000, "1h 06m"}})
        EXPECT_EQ(TimeUtils::TimeToDayFormat2(seconds), text);
    Date date;
    EXPECT_TRUE(TimeUtils::ParseFromddMMyyyytoDateTime("5/12/2020", date));
    EXPECT_EQ(date, Date(2020, 12, 5));
    // A word for the day, a short year, the year first, a day that does not exist and a trailing
    // time are all refused.
    for (auto* noDate : {"x/1/2000", "5/12/20", "2020/12/5", "31/2/2020", "5/12/2020 10:00"})
        EXPECT_FALSE(TimeUtils::ParseFromddMMyyyytoDateTime(noDate, date)) << noDate;
    EXPECT_EQ(TimeUtils::DateTimeToMonthDayLocalize(Date(2020, 12, 21)), "21st December");
    // 11 takes "th" although it ends in 1, unlike 21 above.
    EXPECT_EQ(TimeUtils::Day(11), "th");
    // A day has 86400 seconds, so these two lie on either side of midnight. Going backwards does
    // not count.
    EXPECT_TRUE(TimeUtils::IsThroughNewDay(86399, 86400));
    EXPECT_FALSE(TimeUtils::IsThroughNewDay(86400, 86399));
}

TEST(TimeFormats, LabelsShowTheUnitsOfTheLanguage) {
    EXPECT_EQ(TimeUtils::InWords("13d 23h 49m"), "13d 23h 49m");
    Localization::SetCurrentLanguage("Vietnamese");
    // At most the two largest units are kept, and zeros are left out unless nothing else remains.
    // English returns the text unchanged.
    for (auto [duration, words] :
         std::initializer_list<std::pair<const char*, const char*>>{{"13d 23h 49m", "13 ngày 23 giờ"},
                                                                    {"1d 0h0m", "1 ngày"},
                                                                    {"4h59m", "4 giờ 59 phút"},
                                                                    {"1h 06m", "1 giờ 6 phút"},
                                                                    {"0m45s", "45 giây"},
                                                                    {"0h0m", "0 phút"}})
        EXPECT_EQ(TimeUtils::InWords(duration), words);
    // The language is global and would otherwise carry over into later tests.
    Localization::SetCurrentLanguage("English");
}

TEST_F(AppTest, TimersAndTimelinesFireOnce) {
    int fired = 0;
    auto timer = GameObject::New("timer")->Add<Timer>();
    timer->duration = 0.1f;
    timer->action.Add([&] { ++fired; });
    // 0.4 seconds, four times the duration, so a repeating timer would be noticed.
    for (int i = 0; i < 20; ++i) Frame(0.02);
    EXPECT_EQ(fired, 1);
    TimelineEvent event(0.5f, [&] { ++fired; });
    // The steps add up to exactly 0.5 at the second one; the third must not fire it again.
    for (float step : {0.25f, 0.25f, 1.0f}) event.OnElapsed(step);
    EXPECT_EQ(fired, 2);
    FrameAndSecondsConverter frames{30};
    // 1.5 and 7.5 frames both go up to the next whole one.
    EXPECT_EQ(frames.SecondsToFrames(0.05f), 2);
    EXPECT_EQ(frames.SecondsToFrames(0.25f), 8);
}
