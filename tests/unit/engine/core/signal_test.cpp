/*
 * Follows a signal from Dispatch through its listeners to the commands bound to it, whose members
 * are filled by type from the dispatched values and the binder. Two contexts, one inside the
 * other, show which bindings are shared. The sample commands write into one Journal, so its text
 * gives the order in which things ran.
 */
#include "engine/core/signal.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Journal : Object {
    std::string text;
};
struct Item : Object {
    int price = 3;
};
struct Shelf : Object {
    virtual int Size() { return 1; }
};
struct WideShelf : Shelf {
    int Size() override { return 9; }
};
struct Self : Object {
    Inject<Ref<Self>> self;
};

class BoughtSignal : public Signal<int, std::string, Ref<Item>> {};
class PlainSignal : public Signal<> {};
class LoadSignal : public Signal<std::string> {};

struct Fixture : testing::Test {
    Ref<InjectionBinder> root = Make<InjectionBinder>(), inner = Make<InjectionBinder>(root);
    Ref<CommandBinder> commands = Make<CommandBinder>(root), innerCommands = Make<CommandBinder>(inner);
    Ref<Journal> journal = Make<Journal>();
    Fixture() {
        // CrossContext lets the inner context see the journal; the shelf has no such mark and
        // stays hidden there.
        root->BindValue<Journal>(journal).CrossContext();
        root->BindSingle<Shelf, WideShelf>();
    }
    // The inner context ends before the one it was built on. One test ends root itself, so root's
    // End also runs a second time here.
    ~Fixture() {
        if (inner) inner->End();
        if (root) root->End();
    }
};

struct BuyCmd : Command {
    Inject<int> count;
    Inject<std::string> who;
    Inject<Item> item;
    Inject<Shelf> shelf;
    Inject<Journal> journal;
    void Execute() override { journal->text += who.Get() + std::to_string(count * item->price + shelf->Size()) + ";"; }
};
struct Loading : Object {
    std::vector<Callback<>> waiting;
};
struct LoadCmd : Command {
    Inject<Loading> loading;
    Inject<std::string> name;
    Inject<Journal> journal;
    Inject<InjectionBinder> binder;
    void Execute() override {
        journal->text += "load ";
        // Keeps the command unfinished after Execute returns, so the sequence waits for Release.
        Retain();
        loading->waiting.push_back({this, &LoadCmd::Done});
    }
    void Done() {
        // Must come before Release, which makes the next command, and UseCmd needs an Item to be
        // injected.
        binder->BindValue<Item>(Make<Item>());
        journal->text += name.Get() + " ";
        Release();
    }
};
struct UseCmd : Command {
    Inject<Item> item;
    Inject<Journal> journal;
    void Execute() override { journal->text += "use" + std::to_string(item->price); }
};

}

TEST_F(Fixture, ValuesReachCommandsByTypeAfterTheListeners) {
    commands->Bind<BoughtSignal>().To<BuyCmd>().To<BuyCmd>();
    auto bought = root->Get<BoughtSignal>();
    bought->Add(journal.Raw(),
                [&](int n, const std::string&, const Ref<Item>&) { journal->text += std::to_string(n) + ":"; });
    bought->Dispatch(2, "Ana", Make<Item>());
    // Each command writes 2 * 3 + 9 = 15, with 9 from the WideShelf bound for Shelf. The
    // listener's "2:" stands before both.
    EXPECT_EQ(journal->text, "2:Ana15;Ana15;");
    EXPECT_THROW(bought->Dispatch(2, "Ana", nullptr), Error);
    EXPECT_THROW(commands->Bind<BoughtSignal>(), Error);
    EXPECT_TRUE(commands->Check().empty());
    root->Unbind<Shelf>();
    // Check reports the missing shelf for each of the two bound commands.
    EXPECT_EQ(commands->Check().size(), 2u);
}

TEST_F(Fixture, ASequenceMakesEachCommandWhenTheOneBeforeIsDone) {
    // LoadCmd asks for the binder itself, so the binder has to be bound as a value too.
    root->BindValue<InjectionBinder>(root);
    root->BindSingle<Loading>();
    commands->Bind<LoadSignal>().To<LoadCmd>().To<UseCmd>().InSequence().Once();
    auto load = root->Get<LoadSignal>();
    load->Dispatch("map");
    // Once ends the binding with the first dispatch, so the second loads nothing, although the
    // first is still waiting.
    load->Dispatch("again");
    EXPECT_EQ(journal->text, "load ");
    auto waiting = std::exchange(root->Get<Loading>()->waiting, {});
    ASSERT_EQ(waiting.size(), 1u);
    waiting[0]();
    EXPECT_EQ(journal->text, "load map use3");
}

TEST_F(Fixture, AReleaseAfterTheContextHasGoneDoesNothing) {
    root->BindValue<InjectionBinder>(root);
    auto loading = Make<Loading>();
    root->BindValue<Loading>(loading);
    commands->Bind<LoadSignal>().To<LoadCmd>().To<UseCmd>().InSequence();
    auto load = root->Get<LoadSignal>();
    load->Dispatch("map");
    auto waiting = std::exchange(loading->waiting, {});
    root->End();
    // Adds nothing to the journal, as the context has already ended.
    load->Dispatch("late");
    EXPECT_THROW(waiting[0](), Error);  // the command's own use of the context
    EXPECT_EQ(journal->text, "load ");
}

TEST_F(Fixture, InnerContextsSeeWhatIsMeantForThemAndHideItByTheirOwn) {
    EXPECT_EQ(inner->Get<Journal>(), journal);
    EXPECT_FALSE(inner->Has<Shelf>());
    EXPECT_EQ(inner->Get<PlainSignal>(), root->Get<PlainSignal>());
    innerCommands->Bind<PlainSignal>().To<UseCmd>();
    // Binding a command in the inner context gives it a signal of its own; until then both
    // contexts share one.
    EXPECT_NE(inner->Get<PlainSignal>(), root->Get<PlainSignal>());
    root->BindValue<int>(5, "lives");
    // A named value and an unnamed one of the same type stand side by side.
    root->BindValue<int>(6);
    EXPECT_EQ(root->Get<int>("lives"), 5);
    root->BindSingle<Self>();
    EXPECT_THROW(root->Get<Self>(), Error);
    // The second try must fail like the first, so a failed attempt may leave no half-made object
    // behind.
    EXPECT_THROW(root->Get<Self>(), Error);
}
