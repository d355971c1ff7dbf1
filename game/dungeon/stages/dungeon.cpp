/*
 * Plays a chain of stages. A step updates the components, then judges the active stage; if that is
 * won and not the last, the step goes on to open the gate, to add the activator's component once
 * the gate is open, and to move on when the activator is active. One index, active, picks the
 * stage together with the gate and activator after it. Stages, gates and activators are added
 * before StartUp, which checks their counts; Start comes next, and without it Update does nothing.
 */
#include "game/dungeon/stages/dungeon.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/dungeon/stages/gates.h"

namespace dungeon {

namespace {

class StageComponent : public DungeonComponent {
public:
    explicit StageComponent(Ref<DefaultStage> stage) : stage(std::move(stage)) {}
    void Start() override { isRunning = true; }
    void Stop() override { isRunning = false; }
    void Update(float dt) override {
        if (isRunning) stage->Update(dt);
    }

private:
    Ref<DefaultStage> stage;
    bool isRunning = false;
};

// Has no running flag: the part is updated from the step after it was added, as long as the
// dungeon runs.
template <class Part>
struct PartComponent : DungeonComponent {
    explicit PartComponent(Ref<Part> part) : part(std::move(part)) {}
    void Update(float dt) override { part->Update(dt); }
    const Ref<Part> part;
};
using GateComponent = PartComponent<Gate>;
using StageActivatorComponent = PartComponent<StageActivator>;

}

void EnvironmentComponent::Update(float dt) {
    if (isRunning) defaultEnvironment->Elapse(dt);
}

void Dungeon::AddComponent(const Ref<DungeonComponent>& component) {
    components.push_back(Required(component, "component"));
}

void Dungeon::AddStage(const Ref<DefaultStage>& stage) { stages.push_back(Required(stage, "stage")); }

void Dungeon::AddGate(const Ref<Gate>& gate) { gates.push_back(Required(gate, "gate")); }

void Dungeon::AddStageActivator(const Ref<StageActivator>& stageActivator) {
    stageActivators.push_back(Required(stageActivator, "stageActivator"));
}

void Dungeon::ListenToStageWaveCycle(const StageWaveCycleDelegate& listener) {
    if (listener) stageWaveCycleEvent.Add(listener);
}

void Dungeon::StartUp() {
    Log("Dungeon start up");
    for (auto& component : components) component->StartUp();
    if (stages.empty()) Raise(ErrorKind::BadData, "Stages list is empty. Let's config somes beforehand");
    activeStage = stages.front();
    activeStageComponent = Make<StageComponent>(activeStage);
    AddComponent(activeStageComponent);
    // Stage i is left through gate i and activator i, the last stage through none, so three stages
    // need two of each. Update and PassGate index by active and rely on this.
    if (stages.size() != gates.size() + 1)
        Raise(ErrorKind::BadData,
              fmt::format("Stage count '{}' mismatches gate count '{}'", stages.size(), gates.size()));
    if (stages.size() != stageActivators.size() + 1)
        Raise(ErrorKind::BadData, fmt::format("Stage count '{}' mismatches stage activator count '{}'", stages.size(),
                                              stageActivators.size()));
    if (!stageActivators.empty()) stageActivators.front()->Activate();
    activeStage->ListenToWaveCycle({this, &Dungeon::ForwardWave});
}

void Dungeon::Start() {
    StartComponents();
    currentStageOrder = 1;
    NotifyStageCycle(1, StageCycle::Start);
}

void Dungeon::StartComponents() {
    isStart = true;
    for (auto& component : components) component->Start();
}

void Dungeon::Update(float frameTimeInSeconds) {
    if (!isStart) return;
    // A component added or erased during this loop would break it, so the steps below change the
    // list after it. Components are still updated when the result is settled.
    for (auto& component : components) component->Update(frameTimeInSeconds);
    if (dungeonResult != DungeonResult::Undefined) return;
    Evaluate();
    if (dungeonResult != DungeonResult::Undefined || !IsBetweenStages()) return;
    OpenGate();
    WatchGateOpening();
    if (!stageActivators[active]->IsActive()) return;
    PassGate();
    NextStage();
}

void Dungeon::Evaluate() {
    StageResult result = activeStage->EvaluationResult();
    // A late shot or a burn can still fell the hero on his way to the gate, which he would then never reach.
    bool fellOnTheWay = IsBetweenStages() && activeStage->IsAnyLosingConditionMet();
    // A stage that counts as won can't report Failed, so its losing conditions are asked
    // separately. Of three stages, a fall after winning the second fails the dungeon, while
    // winning the third completes it.
    if (result == StageResult::Failed || fellOnTheWay) {
        dungeonResult = DungeonResult::Failed;
    } else if (result == StageResult::Completed && IsLastStage()) {
        dungeonResult = DungeonResult::Completed;
        NotifyStageCycle(ActiveOrder(), StageCycle::Clear);
    }
}

bool Dungeon::IsStageWon() const { return activeStage && activeStage->EvaluationResult() == StageResult::Completed; }

bool Dungeon::IsBetweenStages() const { return IsStageWon() && !IsLastStage(); }

void Dungeon::OpenGate() {
    auto& gate = gates[active];
    // Update comes here in each step between two stages. Once the gate is no longer closed this
    // returns, so Clear isn't told again and no second component is added.
    if (!gate->IsClosed() || gate->IsSealed()) return;
    Log("Open gate");
    NotifyStageCycle(ActiveOrder(), StageCycle::Clear);
    gate->Open();
    AddComponent(Make<GateComponent>(gate));
}

void Dungeon::WatchGateOpening() {
    if (isGateOpenedLastTimeCheck || !gates[active]->IsOpened()) return;
    isGateOpenedLastTimeCheck = true;
    NotifyGateCycle(ActiveOrder(), GateCycle::Opened);
    activeStageActivatorComponent = Make<StageActivatorComponent>(stageActivators[active]);
    AddComponent(activeStageActivatorComponent);
}

// The gate's component stays, and closes it in the next step.
void Dungeon::PassGate() {
    isGateOpenedLastTimeCheck = false;
    Log("Close gate");
    gates[active]->Close();
    gates[active]->Seal();
    // No activator follows the last one, and active + 1 would point past the end. With two, index
    // 0 goes on and index 1 returns here.
    if (active + 1 == stageActivators.size()) return;
    stageActivators[active]->Deactivate();
    stageActivators[active + 1]->Activate();
    std::erase(components, activeStageActivatorComponent);
}

void Dungeon::NextStage() {
    activeStage->UnlistenToWaveCycle({this, &Dungeon::ForwardWave});
    // Told before active moves: from index 0, End goes out for stage 1 and, further down, Start
    // for stage 2.
    NotifyStageCycle(ActiveOrder(), StageCycle::End);
    activeStage = stages[++active];
    activeStage->ListenToWaveCycle({this, &Dungeon::ForwardWave});

    std::erase(components, activeStageComponent);
    activeStageComponent = Make<StageComponent>(activeStage);
    // StartComponents has already run, and without its own Start the new component would ignore
    // every Update.
    activeStageComponent->StartUp();
    activeStageComponent->Start();
    AddComponent(activeStageComponent);

    currentStageOrder = ActiveOrder();
    NotifyStageCycle(currentStageOrder, StageCycle::Start);
    Log("NEXT STAGE");
}

void Dungeon::ResetResult() {
    dungeonResult = DungeonResult::Undefined;
    // A stage won before the hero fell stays won, so the way through the gate goes on. StartUp
    // must have set the active stage.
    if (!IsBetweenStages()) activeStage->ResetResult();
}

// Unlike Start, keeps the stage's order and tells no stage start.
void Dungeon::Restart() {
    StartComponents();
    NotifyDungeonEvent(DungeonEvent::Restart);
}

void Dungeon::Stop() {
    isStart = false;
    for (auto& component : components) component->Stop();
}

void Dungeon::ShutDown() {
    Log("Dungeon shut down");
    for (auto& component : components) component->ShutDown();
}

void Dungeon::NotifyStageWaveCycle(int stageOrder, int waveOrder, WaveCycle cycle) {
    // Waves are told from within a stage, through ForwardWave; unguarded, a listener's error would
    // unwind through that stage.
    Guard(LogLevel::Error, [&] { stageWaveCycleEvent(stageOrder, waveOrder, cycle); });
}

std::string Dungeon::ToString() const {
    return fmt::format("{}\n{}\n{}\n{}", TypeName(typeid(*this)), ListOf(stages, "\t"), ListOf(gates, "\t"),
                       ListOf(stageActivators, "\t"));
}

}
