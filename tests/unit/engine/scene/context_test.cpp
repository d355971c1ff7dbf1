#include "engine/scene/assets.h"
#include "engine/scene/context.h"
#include "engine/scene/loop.h"
#include "engine/scene/mediator_of.h"
#include "engine/scene/scenes.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string events;

class GreetSignal : public Signal<std::string> {};
class KnockSignal : public Signal<> {};
struct GreetCmd : Command {
    Inject<std::string> who;
    void Execute() override { events += "greet " + who.Get() + " "; }
};

class Door : public View {
    RECORD(Door, View)
    std::string mark = "door";
    void OnCreate() override { mark = "made"; }
    void Shake() { events += "knock "; }
};
class DoorMediator : public MediatorOf<Door> {
    RECORD(DoorMediator, Mediator)
    Inject<GreetSignal> greet;
    void OnRegister() override {
        events += view->mark + "+ ";
        greet->Add(this, &DoorMediator::Hear);
        Listen<KnockSignal>(&Door::Shake);
    }
    void OnRemove() override {
        events += "door- ";
        greet->Dispatch("bye");
        greet->Remove(this, &DoorMediator::Hear);
    }
    void Hear(const std::string& who) { events += "heard " + who + " "; }
};

struct Sign : View {
    RECORD(Sign, View)
};
struct SignMediator : Mediator {
    RECORD(SignMediator, Mediator)
};

class RootContext : public Context {
    void MapBindings() override {
        commandBinder->Bind<GreetSignal>().To<GreetCmd>();
        mediationBinder->Bind<Door>().To<DoorMediator>();
        mediationBinder->Bind<Sign>().To<SignMediator>();
        events += "map ";
    }
    void Launch() override { injectionBinder->Get<GreetSignal>()->Dispatch("root"); }
    void RemoveContext() override { injectionBinder->Get<GreetSignal>()->Dispatch("end"); }
};
class SceneContext : public Context {
    void MapBindings() override { mediationBinder->Bind<Door>().To<DoorMediator>(); }
    void RemoveContext() override { events += "scene ends "; }
};
class RootView : public ContextView {
    RECORD(RootView, ContextView)
    void OnStart() override {
        gameObject->KeepThroughScenes();
        Begin(Make<RootContext>());
    }
};
class SceneView : public ContextView {
    RECORD(SceneView, ContextView)
    void OnCreate() override { Begin(Make<SceneContext>()); }
};

struct ContextTest : testing::Test {
    ContextTest() {
        Assets::Put("Scenes/Empty", ".template.json", "{}");
        Open();
    }
    ~ContextTest() override {
        Loop::End();
        Assets::Forget();  // what was loaded has ended with it
        events.clear();
    }
    static void Open() {
        Scenes::Load("Empty");
        Loop::Frame();
    }
    static std::string Taken() { return std::exchange(events, {}); }
};

}

TEST_F(ContextTest, ViewsGetTheirMediatorsAndContextsEndWithTheirObjects) {
    auto early = GameObject::New("early")->Add<Door>();
    Loop::Frame();
    EXPECT_EQ(Taken(), "");
    auto root = GameObject::New("EntryContext");
    root->Add<RootView>();
    Loop::Frame();
    EXPECT_EQ(Taken(), "map made+ heard root greet root ");
    EXPECT_TRUE(early->HasMediator());
    auto late = GameObject::New("late")->Add<Door>();
    EXPECT_EQ(Taken(), "");  // not before it starts
    Loop::Frame();
    EXPECT_EQ(Taken(), "made+ ");
    Context::Root()->injectionBinder->Get<KnockSignal>()->Dispatch();
    EXPECT_EQ(Taken(), "knock knock ");
    auto copy = Copy(late->gameObject);
    Loop::Frame();
    EXPECT_EQ(copy->All<DoorMediator>().size(), 1u);
    copy->Destroy();
    late->gameObject->Destroy();
    Taken();

    auto battle = GameObject::New("Dungeon");
    battle->Add<SceneView>();
    EXPECT_EQ(ContextView::Current(), battle);
    GameObject::New("gate", battle)->Add<Door>();
    EXPECT_EQ(Taken(), "made+ ");  // inside the call
    auto shared = GameObject::New("sign", battle)->Add<Sign>();
    EXPECT_TRUE(shared->HasMediator()) << "the root's, where the scene has none";
    shared->gameObject->Destroy();
    Taken();
    early->gameObject->Destroy();
    Taken();
    Open();
    EXPECT_EQ(Taken(), "scene ends door- heard bye greet bye ");
    EXPECT_EQ(ContextView::Current(), root);
    root->Destroy();
    EXPECT_EQ(Taken(), "greet end ");
    Loop::Frame();
    EXPECT_FALSE(Context::Root());
}
