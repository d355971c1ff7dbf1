/*
 * Checks life cycle, transforms, templates, tasks and scene changes. A component writes its
 * callbacks into one shared string, so a test compares whole sequences of events as plain text.
 * Reading the string also empties it, so an expectation covers what has happened since the last
 * reading, and moving a reading changes what the next one must contain. Tests that wait for
 * something advance the engine frame by frame and then look at counters or at references that have
 * turned false.
 */
#include "engine/core/log.h"
#include "tests/unit/empty_scene.h"

using namespace engine;

namespace {

std::string calls;

// Sits by value inside Probe, where a template reaches its number through a nested object, and is
// also copied alone to show what becomes of a reference in it.
struct Note {
    RECORD(Note)
    FIELD(int, number) = 1;
    FIELD(Ref<GameObject>, about);
};

class Probe : public Component {
    RECORD(Probe, Component)
    FIELD(std::string, mark) = "?";
    FIELD(Ref<GameObject>, other);
    // Templates fill this with the path of an object, such as "Second", and the reference must end
    // up at the Probe on that object.
    FIELD(Ref<Probe>, probe);
    FIELD(std::vector<Ref<GameObject>>, list);
    FIELD(Color, color);
    FIELD(Note, note);
    // Each hook runs after its entry is written, so whatever it causes stands behind it: switching
    // off inside onEnable gives "aon aoff ".
    std::function<void()> onEnable, onDisable, onDestroy;
    // Has no end of its own. It writes through the pointer after each wait, so the counter must
    // outlive the task's last step.
    Routine Count(int* steps) {
        for (;;) {
            co_yield Seconds(0.02f);
            ++*steps;
        }
    }

private:
    void Say(const char* what) { calls += mark + what + " "; }
    void OnCreate() override { Say("+"); }
    void OnEnable() override {
        Say("on");
        if (onEnable) onEnable();
    }
    void OnStart() override { Say("start"); }
    void OnFrame() override { Say("frame"); }
    void OnDisable() override {
        Say("off");
        if (onDisable) onDisable();
    }
    void OnDestroy() override {
        Say("-");
        if (onDestroy) onDestroy();
    }
};
Registered<Probe> probe;

// Counts the waits it has got past, so the number tells in which frame each kind of wait ended.
Routine ThreeWaits(int* ended) {
    co_yield Seconds(0);
    ++*ended;
    co_yield PhysicsStep{};
    ++*ended;
    co_yield EndOfFrame{};
    ++*ended;
}

// Called with its result dropped, it skips the entries that a test's own preparation has made.
std::string Taken() { return std::exchange(calls, {}); }

struct SceneTest : EmptyScene {
    SceneTest() { calls.clear(); }
    // The mark is set after the component has been added. On an active object the callbacks inside
    // Add still write "?"; on an inactive one they come later and show the real mark.
    static Ref<Probe> Add(const Ref<GameObject>& object, const char* mark) {
        auto p = object->Add<Probe>();
        p->mark = mark;
        return p;
    }
};

}

TEST_F(SceneTest, LifeCycleRunsInsideTheCallsThatCauseIt) {
    auto object = GameObject::New("a");
    auto p = Add(object, "a");
    EXPECT_EQ(Taken(), "?+ ?on ");
    Frame();
    EXPECT_EQ(Taken(), "astart aframe ");
    // It is active already, so nothing may run.
    object->SetActive(true);
    EXPECT_EQ(Taken(), "");
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_EQ(Taken(), "aoff aon ");
    object->Destroy();
    EXPECT_EQ(Taken(), "aoff a- ");
    EXPECT_FALSE(object);
    EXPECT_FALSE(p);
    // A reference to something destroyed reads as false, and a call through it raises an error.
    EXPECT_THROW(p->SetEnabled(true), Error);

    auto sleeper = GameObject::New("b");
    sleeper->SetActive(false);
    // Object and component are both off here. Waking the object creates the component, but since
    // that is off itself, neither "on" nor "start" follows, even after a frame.
    Add(sleeper, "b")->SetEnabled(false);
    EXPECT_EQ(Taken(), "");
    sleeper->SetActive(true);
    Frame();
    EXPECT_EQ(Taken(), "b+ ");
    sleeper->Get<Probe>()->SetEnabled(true);
    EXPECT_EQ(Taken(), "bon ");
}

TEST_F(SceneTest, ACallbackMayTurnOffOrDestroyItsObject) {
    auto object = GameObject::New("a"), below = GameObject::New("b", object);
    object->SetActive(false);
    // The object goes back to sleep while it is still waking. The child's turn hasn't come by
    // then, so "b" must not appear at all.
    Add(object, "a")->onEnable = [=] { object->SetActive(false); };
    Add(below, "b");
    object->SetActive(true);
    EXPECT_EQ(Taken(), "a+ aon aoff ");
    object->Get<Probe>()->onEnable = [=] { object->Destroy(); };
    object->SetActive(true);
    EXPECT_EQ(Taken(), "aon aoff a- ");
    // Its probe was not even created, so it left no entry, but the child has gone with its parent.
    EXPECT_FALSE(below);
}

TEST_F(SceneTest, CallbacksMayChangeTheTreeThatWakesOrSleeps) {
    auto object = GameObject::New("o"), first = GameObject::New("1", object), second = GameObject::New("2", object),
         pool = GameObject::New("pool");
    object->SetActive(false);
    auto a = Add(object, "a");
    // Three changes hit the walk while it runs: a component removes itself, a child destroys
    // itself, and the siblings behind each must still get their turn, in order.
    a->onEnable = [a] { a->Remove(); };
    Add(object, "b");
    Add(first, "c")->onEnable = [=] { first->Destroy(); };
    Add(second, "d");
    object->SetActive(true);
    EXPECT_EQ(Taken(), "a+ aon aoff a- b+ bon c+ con coff c- d+ don ");

    // After a removed itself, Get finds b. Its hook moves the second child under an active parent
    // while the old one falls asleep, so d stays awake and writes no "off".
    object->Get<Probe>()->onDisable = [=] { second->SetParent(pool); };
    object->SetActive(false);
    EXPECT_TRUE(second->Active());
    EXPECT_EQ(Taken(), "boff ");

    object->SetActive(true);
    // Destroy is called from inside SetActive(false), and again from inside that destruction. Each
    // probe must still write its "off" and "-" once.
    Add(object, "e")->onDestroy = [=] { object->Destroy(); };
    object->Get<Probe>()->onDisable = [=] { object->Destroy(); };
    Taken();
    object->SetActive(false);
    EXPECT_EQ(Taken(), "boff b- eoff e- ");
    EXPECT_FALSE(object);
    Frame();
    Frame();
    // No frame has run since d woke, so its start comes only now, once, before its first frame.
    EXPECT_EQ(Taken(), "dstart dframe dframe ");
}

TEST_F(SceneTest, PlacesFollowTheTreeAndAnglesReadAsSet) {
    auto parent = GameObject::New("p"), child = GameObject::New("c", parent);
    parent->SetLocalPosition({10, 0});
    parent->SetEulerAngles({0, 180, 0});
    child->SetLocalPosition({2, 1, 0});
    // Half a turn about y points the child's local x = 2 to the left: 10 - 2 = 8.
    EXPECT_NEAR(child->Position().x, 8, 1e-5);
    // Compared exactly, because {180, 0, 180} describes the same rotation and would be a possible
    // but wrong reading.
    EXPECT_EQ(parent->EulerAngles(), Vector3(0, 180, 0));
    EXPECT_EQ(child->EulerAngles().y, 180);
    // Leaving the parent keeps place and direction in the world, so the local values must change.
    child->SetParent({});
    EXPECT_NEAR(child->Position().x, 8, 1e-5);
    EXPECT_NEAR(child->Right().x, -1, 1e-5);
    child->SetUp({1, 0, 0});
    EXPECT_NEAR(child->Up().x, 1, 1e-5);
    parent->SetFlat(true);
    parent->SetEulerAngles({0, 270, 0});
    // An ordinary turn by 270 degrees would leave x = 0 here. A flat object points left instead,
    // while its angle still reads 270.
    EXPECT_NEAR(parent->Right().x, -1, 1e-5);
    EXPECT_EQ(parent->EulerAngles().y, 270);
}

TEST_F(SceneTest, TemplatesIncludeOthersAndWireReferences) {
    Assets::Put(
        "Test/Row", ".template.json",
        R"({"components": {"Probe": {"mark": "row", "other": "Text", "color": "#ff8000"}}, "children": [{"name": "Text", "components": {"Probe": {"mark": "text"}}}]})");
    // Includes the row twice. The second changes one field by path, adds to the Probe it brings
    // along, and names a child "Text" that is merged with the row's own rather than added beside
    // it.
    Assets::Put(
        "Test/List", ".template.json",
        R"({"layer": "UI", "components": {"Probe": {"mark": "list", "probe": "Second", "list": ["First", "Second/Text"]}}, "children": [
        {"use": "Test/Row", "name": "First"},
        {"use": "Test/Row", "name": "Second", "position": [0, -20], "set": {"Text:Probe.mark": "own"}, "components": {"Probe": {"note": {"number": 7}}}, "children": [{"name": "Text", "active": false}]}]})");
    // The name is found whatever the case of its letters. What is loaded stays asleep; only its
    // copy runs callbacks.
    auto stored = Assets::Load<GameObject>("test/LIST");
    ASSERT_TRUE(stored);
    EXPECT_EQ(Taken(), "");
    auto list = Copy(stored);
    // The last row has no "text+", since its Text is switched off and thus not created yet.
    EXPECT_EQ(Taken(), "list+ liston row+ rowon text+ texton row+ rowon ");
    auto p = list->Get<Probe>();
    auto second = list->Find("Second");
    EXPECT_EQ(p->probe, second->Get<Probe>());
    EXPECT_EQ(p->list[1], second->Find("Text"));
    EXPECT_EQ(second->Get<Probe>()->other, second->Find("Text"));
    EXPECT_EQ(second->Get<Probe>()->note.number, 7);
    // The colour comes from the row: giving the Probe a note leaves its other fields alone.
    EXPECT_EQ(second->Get<Probe>()->color, Color::Hex(0xff8000));
    EXPECT_EQ(second->Find("Text")->Get<Probe>()->mark, "own");
    EXPECT_EQ(second->Find("Text")->layer, Layer::UI);
    EXPECT_EQ(stored->Find("First/Text")->Get<Probe>()->mark, "text");
}

TEST_F(SceneTest, CopiesOfRecordsShareTheObjectsOfTheScene) {
    Note note;
    note.about = GameObject::New("a");
    // Even a deep copy points to the same object, or copying a record would duplicate parts of the
    // scene.
    EXPECT_EQ(DeepCopy(note).about, note.about);
}

TEST_F(SceneTest, FaultsInTemplatesAreNamedWithTheirPlace) {
    std::vector<std::string> errors;
    auto owner = Make<TextAsset>();
    auto listen = Callback<LogLine>(owner.Raw(), [&](const LogLine& line) { errors.push_back(line.message); });
    LogStream::Lines().Add(listen);
    // Holds an unknown component, an unknown field, a path to nowhere and a number where text
    // belongs. None of them keeps the template from loading, while the broken syntax of the next
    // one does.
    Assets::Put(
        "Test/Bad", ".template.json",
        "{\"components\": {\"Nothing\": {},\n \"Probe\": {\"colour\": 1, \"other\": \"Nowhere\",\n \"mark\": 3}}}");
    EXPECT_TRUE(Assets::Load<GameObject>("Test/Bad"));
    Assets::Put("Test/Worse", ".template.json", "{\"children\": [{]}");
    EXPECT_FALSE(Assets::Load<GameObject>("Test/Worse"));
    owner = nullptr;
    // The listener writes into a local vector, so it must be off the stream before the test
    // returns.
    LogStream::Lines().Remove(listen);
    ASSERT_EQ(errors.size(), 5u);
    EXPECT_NE(errors[0].find("there is no component \"Nothing\""), std::string::npos) << errors[0];
    EXPECT_NE(errors[1].find("line 2, colour"), std::string::npos) << errors[1];
    EXPECT_NE(errors[2].find("\"Nowhere\""), std::string::npos) << errors[2];
}

TEST_F(SceneTest, TasksEndWithTheirObjectAndKeepTheirTimes) {
    int steps = 0, late = 0;
    auto object = GameObject::New("a");
    auto p = Add(object, "a");
    p->StartTask(p->Count(&steps));
    tasks.Start(ThreeWaits(&late));
    // Even a wait of zero seconds lasts until the next frame. The physics step and the end of the
    // frame then both fall into the second one, hence 3.
    EXPECT_EQ(late, 0);
    Frame();
    EXPECT_EQ(late, 1);
    Frame();
    EXPECT_EQ(late, 3);
    EXPECT_EQ(steps, 2);
    Time::scale = 0;
    Frame();
    Frame();
    EXPECT_EQ(steps, 2);
    // Time must run again, or the count would stand still for the wrong reason and tell nothing
    // about the sleeping object.
    Time::scale = 1;
    object->SetActive(false);
    Frame();
    Frame();
    EXPECT_EQ(steps, 2);
}

// Raises only after a wait, so the error comes up in a later frame, when the outer task is already
// waiting for this one.
static Routine Failing() {
    co_yield NextFrame{};
    Raise(ErrorKind::BadData, "broken");
}
static Routine Careful(std::string* told) {
    try {
        co_yield Failing();
    } catch (const Error& error) {
        *told = error.Message();
    }
    // Waits once more to show that the task goes on after catching. C++ allows no co_yield inside
    // the handler itself.
    co_yield NextFrame{};
    *told += " on";
}

TEST_F(SceneTest, ATaskCanCatchWhatTheTaskInsideItRaises) {
    std::string told;
    tasks.Start(Careful(&told));
    Frame();
    EXPECT_EQ(told, "broken");
    Frame();
    EXPECT_EQ(told, "broken on");
}

// Takes the condition by value, so it lives in the coroutine with all it has captured; a reference
// would dangle after the first wait.
static Routine Waiting(std::function<bool()> condition, int* ended) {
    co_yield Until(condition);
    ++*ended;
}

TEST_F(SceneTest, AConditionMayFailOrStopItsOwnTask) {
    int asked = 0, ended = 0;
    auto object = GameObject::New("a");
    auto failing = tasks.Start(Waiting(
        [&asked, object] {
            ++asked;
            return !object->Active();
        },
        &ended));
    object->Destroy();
    Frame();
    Frame();
    Frame();
    // Asked once at the start, while the object lives, and once in the first frame, where the dead
    // reference raises. That ends the task, so the later frames don't ask.
    EXPECT_EQ(asked, 2);
    EXPECT_FALSE(failing->Running());
    auto other = Add(GameObject::New("b"), "b");
    auto stopped = other->StartTask(Waiting(
        [other, calls = 0]() mutable {
            // Stops the task and then reports the condition as met in the same call. The stopped
            // task must not go on, so ended stays 0.
            if (++calls == 2) other->StopTasks();
            return calls == 2;
        },
        &ended));
    Frame();
    Frame();
    EXPECT_FALSE(stopped->Running());
    EXPECT_EQ(ended, 0);
}

TEST_F(SceneTest, ASceneEndsAsAWhole) {
    auto kept = GameObject::New("kept"), object = GameObject::New("a"), below = GameObject::New("b", object);
    Add(kept, "k");
    kept->KeepThroughScenes();
    Add(object, "a");
    Add(below, "b");
    below->Get<Probe>()->other = object;
    Taken();
    Scenes::Load("Empty");
    // Loading waits for the next frame, so the old scene is still whole.
    EXPECT_TRUE(object);
    Frame();
    // All go off before the first is destroyed, so an OnDisable still finds the others alive.
    // Neither a nor b gets a start, as their scene ends before their first frame.
    EXPECT_EQ(Taken(), "aoff boff a- b- kstart kframe ");
    EXPECT_FALSE(object);
    EXPECT_TRUE(kept);
    EXPECT_EQ(Scenes::Find("kept"), kept);
    // No change of scene removes it, so the test has to.
    kept->Destroy();
}

TEST_F(SceneTest, WhatAnEndingSceneMakesOrBorrowsEndsWithIt) {
    Assets::Put("Test/Plain", ".template.json", "{}");
    auto stored = Assets::Load<GameObject>("Test/Plain");
    stored->Add<Probe>()->mark = "t";
    auto kept = GameObject::New("kept"), object = GameObject::New("a"), borrowed = GameObject::New("b", kept);
    kept->KeepThroughScenes();
    // Once moved under an object of the scene, it shares that object's end, though its former
    // parent is kept.
    borrowed->SetParent(object);
    Ref<GameObject> late;
    auto p = Add(object, "a");
    // Makes a new object while the scene is already ending; it must not slip into the next one.
    p->onDisable = [&late] {
        late = GameObject::New("late");
        Add(late, "l");
    };
    // Raises in the middle of the change of scene, which must be completed all the same.
    auto loaded = Callback<int>([](int) { Raise(ErrorKind::InvalidOperation, "a listener fails"); });
    Scenes::onLoaded.Add(loaded);
    Scenes::Load("Empty");
    Frame();
    Scenes::onLoaded.Remove(loaded);
    EXPECT_FALSE(late);
    EXPECT_FALSE(borrowed);
    EXPECT_TRUE(kept);
    Taken();
    Frame();
    EXPECT_EQ(Taken(), "");
    // The stored template outlives the scene, and its copy wakes with the mark already set.
    Copy(stored);
    EXPECT_EQ(Taken(), "t+ ton ");
    kept->Destroy();
}
