/*
 * Runs PopupNotifyManager with three fake announcements and checks their order, breaks, changes of
 * screen and the waiting for other popups and fingers. A Note writes its letter to the shared log
 * when it is processed and keeps both callbacks, so that the test decides when it closes or breaks
 * off. The callback given to Check adds a dot when the run is over: "ab." means that a and b came
 * and the run then ended.
 */
#include "game/doors/popup_notify.h"
#include "game/app/service.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/popup.h"
#include "tests/unit/stage.h"

using namespace items;

namespace {

struct Note : AbsPopupNotify {
    Note(std::string& log, char name) : log(log), name(name) {}
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    // The news is used up only if the note is due, as && stops before the exchange otherwise.
    // Asked again, the note says no until GiveWay brings the news back.
    bool IsNotify(const std::string&) override { return isDue && std::exchange(isNews, false); }
    void GiveWay(const std::string&) override { isNews = true; }
    void Process(Callback<> onContinue, Callback<> onBreak) override {
        log += name;
        close = onContinue;
        leave = onBreak;
        // Both callbacks have to be stored before this, because close is already called here.
        if (closesAtOnce) close();
    }

    std::string& log;
    char name;
    bool isDue = true, isNews = true, closesAtOnce = false;
    Callback<> close, leave;
};

struct Place : ui_services::BasePopup {
    RECORD(Place, BasePopup)
    bool EnableBack() override { return true; }
};

struct Announcements : Stage {
    Announcements() {
        app::Service::Set<tutorial::TutorialManager>(Make<tutorial::TutorialManager>());
        for (auto& note : {a, b, c}) manager->AddAbsNotify(note);
    }
    ~Announcements() override { app::Service::ResetAll(); }
    void Arrive(const char* screen) {
        manager->Check(screen, [this] { log += '.'; });
        // The run goes on in later frames, so some time has to pass before the log is compared.
        Run(1);
    }

    // The notes hold a reference to this string, so it has to be declared before them to be built
    // first and destroyed last.
    std::string log;
    Ref<PopupNotifyManager> manager = Make<PopupNotifyManager>();
    Ref<Note> a = Make<Note>(log, 'a'), b = Make<Note>(log, 'b'), c = Make<Note>(log, 'c');
};

}

TEST_F(Announcements, EachWaitsForTheOneBeforeAndNoneComesThatWasntDueAtFirst) {
    b->isDue = false;
    c->closesAtOnce = true;
    Arrive("Main");
    EXPECT_EQ(log, "a");
    EXPECT_TRUE(manager->isInSequence);
    // b becomes due only after the run has begun, which is too late for this run.
    b->isDue = true;
    a->close();
    Run(1);
    // c has already closed itself, and closing it twice must not add a second dot.
    c->close();
    EXPECT_EQ(log, "ac.");
    EXPECT_FALSE(manager->isInSequence);
}

TEST_F(Announcements, ABreakEndsTheRunAtOnceAndTheRestComesNextTime) {
    a->closesAtOnce = true;
    Arrive("Main");
    b->leave();
    // The dot is there before another frame has passed. c can come in the next run only if its
    // news wasn't used up or was given back.
    EXPECT_EQ(log, "ab.");
    Run(1);
    EXPECT_EQ(log, "ab.");
    Arrive("Main");
    EXPECT_EQ(log, "ab.c");
}

TEST_F(Announcements, AnotherScreenInFrontDoesntCallTheNextOne) {
    Arrive("Main");
    Arrive("shopResources");
    // The second screen has nothing to tell and is done at once, while a of the first run is still
    // open and b waits for it.
    EXPECT_EQ(log, "a.");
    a->close();
    Run(1);
    EXPECT_EQ(log, "a.b");
}

TEST_F(Announcements, NoneOpensOverWhatIsTappedMeanwhile) {
    auto popups = Make<ui_services::PopupManager>();
    app::Service::Set<ui_services::PopupManager>(popups);
    auto open = [&] { return GameObject::New("Place", root)->Add<Place>(); };
    auto main = open();
    // The finger goes down before the check and stays down, which alone must hold the first note
    // back.
    Press({0, 0});
    Arrive("Main");
    EXPECT_EQ(log, "");
    // Now the finger is lifted, but another popup lies over the one the run began with, so the
    // notes still wait.
    auto shop = open();
    Release();
    Run(1);
    EXPECT_EQ(log, "");
    a->isDue = false;  // the shop has told it
    shop->Hide();
    Run(1);
    EXPECT_EQ(log, "b");
    // The popup that the run began with is gone when b closes. The run ends without c and without
    // a dot, and c comes when Main is entered anew.
    main->Hide();
    b->close();
    Run(1);
    EXPECT_EQ(log, "b");
    EXPECT_FALSE(manager->isInSequence);
    open();
    Arrive("Main");
    EXPECT_EQ(log, "bc");
}

TEST_F(Announcements, NoneOpensInAPictureThatBringsAWholeTap) {
    manager->Check("Main", {});
    for (int i = 0; i < 10; ++i) {
        // Press and release both arrive before the frame, so no finger is down when it is drawn.
        // The tap must count all the same, and for as long as one comes with each frame nothing
        // opens.
        Input::Press(1, Pixel({0, 0}));
        Input::Release(1);
        Frame(0.1);
        EXPECT_EQ(log, "");
    }
    Run(1);
    EXPECT_EQ(log, "a");
}

TEST_F(Announcements, AScreenWithoutAnyIsDone) {
    Arrive("chest");
    EXPECT_EQ(log, ".");
}
