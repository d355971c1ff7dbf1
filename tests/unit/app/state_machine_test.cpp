/*
 * Drives a state machine through changes, a replacement and steps back, and compares one text that
 * records every call in order. The states and the transition callback all append to the shared
 * events string, so both a missing call and a wrong order show up. The refused moves are checked
 * by their messages.
 */
#include "game/app/state_machine.h"
#include <gtest/gtest.h>

using namespace app;

namespace {

std::string events;

struct Move : State {
    explicit Move(std::string name) : name(std::move(name)) {}
    const std::string& Name() const override { return name; }
    void Execute(float, StateMachine&) override { events += name + "! "; }
    // In the trace > marks an ordinary entry and >> a return from history; a minus marks an exit
    // and ! an update.
    void Enter(bool resume, const std::string& from) override { events += from + (resume ? ">>" : ">") + name + " "; }
    void Exit() override { events += name + "- "; }
    std::string name;
};

std::string Failure(auto action) {
    try {
        action();
    } catch (const Error& e) {
        return e.Message();
    }
    // An empty text means that nothing was thrown, which then differs from the expected message.
    return "";
}

}

TEST(StateMachine, ChangesAlongItsTableAndBackAlongItsHistory) {
    Region region;
    auto run = Make<Move>("run"), jump = Make<Move>("jump"), fall = Make<Move>("fall");
    auto machine = Make<StateMachine>(run);
    for (auto& state : {run, jump, fall}) machine->DefineState(state->name, state);
    machine->DefineTransition("run", {"jump"});
    machine->DefineTransition("jump", {"fall", "jump"});
    machine->onPreStateTransition.Add(
        [](const std::string& from, const std::string& to, bool) { events += "(" + from + to + ") "; });
    machine->ChangeStateWithHistory("run");
    machine->ChangeStateWithHistory("jump");
    // Replacing adds nothing to the history, so the two steps back lead from fall to jump and then
    // to run. Here the callback also comes before the exit, whereas ChangeStateWithHistory exits
    // first.
    machine->ReplaceCurrentStateBy("jump");
    machine->ChangeStateWithHistory("fall");
    machine->Update(0.02f);
    // Going back does not ask the table: fall has no entry, and jump does not list run.
    machine->GoBackToPreviousState();
    machine->GoBackToPreviousState();
    EXPECT_EQ(events,
              "Undefined>run run- (runjump) run>jump (jumpjump) jump- jump>jump jump- (jumpfall) jump>fall fall! "
              "(falljump) fall- fall>>jump (jumprun) jump- jump>>run ");
    EXPECT_EQ(Failure([&] { machine->GoBackToPreviousState(); }), "There isn't any state left to go back");
    EXPECT_EQ(Failure([&] { machine->ChangeStateWithHistory("swim"); }), "State 'swim' is not defined");
    EXPECT_TRUE(Failure([&] { machine->ChangeStateWithHistory("fall"); }).starts_with("Illegal state transition from"));
    machine->ChangeStateWithHistory("jump");
    machine->ChangeStateWithHistory("fall");
    EXPECT_EQ(Failure([&] { machine->ChangeStateWithHistory("run"); }),
              "Transition table of state 'fall' is not defined");
    EXPECT_EQ(Failure([] { Make<StateMachine>(nullptr); }), "startState is null");
}
