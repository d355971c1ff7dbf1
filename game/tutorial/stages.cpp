/*
 * Builds the stages of a lesson and plays them. A key makes the group choose a stage, whose Active
 * raises the running flag on the session, calls the start hook and shows the stage in the overlay
 * through a coroutine. OnComplete ends it, calls the completion hook and may start the next stage
 * of the same key. The running flag is shared by all groups, and the manager drops keys while it
 * is up, so each way of ending a stage has to lower it.
 */
#include "game/tutorial/stages.h"
#include "engine/core/guard.h"
#include "game/app/coroutiner.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/tutorial/overlay.h"
#include "game/tutorial/tutorial_rewards.h"

namespace tutorial {

DialogTutParameter& DialogTutParameter::AddSubNpc(NpcRequest beside) {
    npcRequests.push_back(beside);
    return *this;
}

DialogTutParameter& DialogTutParameter::SetDelay(float seconds) {
    delayEnable = seconds;
    return *this;
}

// With characterId 1, groupID 4 and step 2 this gives CHARACTER_1_TUT_DIALOG_4_2. AddDialog fills
// in groupID.
std::string DialogTutParameter::TextKey() const {
    return fmt::format("CHARACTER_{}_TUT_DIALOG_{}_{}", characterId, groupID, step);
}

// ---- A stage

TutorialStage::TutorialStage(ITutorialGroup& group, TutorialKey key, TutParameter parameter)
    : key(key), group(group), parameter(std::move(parameter)) {}

TutorialStage& TutorialStage::Optional() {
    isNecessary = false;
    return *this;
}

TutorialStage& TutorialStage::OnStart(Hook hook) {
    onStartDelegate = std::move(hook);
    return *this;
}

TutorialStage& TutorialStage::Then(Hook hook) {
    onProcessDelegate = std::move(hook);
    return *this;
}

TutorialStage& TutorialStage::ThenNext() {
    leadsToNext = true;
    return *this;
}

TutorialStage& TutorialStage::Closing() {
    disableWhenComplete = true;
    return *this;
}

const ITutParameter& TutorialStage::Parameter() const {
    // The return type is spelled out because each alternative is a different class, and std::visit
    // needs one common type.
    return std::visit([](auto& shown) -> const ITutParameter& { return shown; }, parameter);
}

bool TutorialStage::IsRunning() {
    auto session = app::Session();
    return session && session->isInTutorial;
}

void TutorialStage::SetRunning(bool running) {
    if (auto session = app::Session()) session->isInTutorial = running;
}

void TutorialStage::Active() {
    SetRunning(true);
    SilenceActive();
    app::VORNCoroutiner::StartCoroutine(ShowSoon(++run));
}

void TutorialStage::SilenceActive() {
    Guard(LogLevel::Exception, "starting a lesson", [&] {
        if (onStartDelegate) onStartDelegate();
    });
}

Routine TutorialStage::ShowSoon(int ofRun) {
    for (int frame = 0; frame < 3; ++frame) co_yield NextFrame{};
    // Active passed on the number it had just raised run to, and SilenceComplete raises it again.
    // A stage started as run 1 and ended during the wait finds 2 here and isn't shown.
    if (ofRun != run) co_return;
    // An empty parameter has nothing to show, so such a stage completes by itself after the wait
    // and serves for its hooks or to lead on.
    if (Dialog() || Pointer()) TutorialTools::GetTutorialContainer()->Show(Ref(this));
    else OnComplete();
}

void TutorialStage::OnComplete() {
    // This comes first because it lowers the running flag. Otherwise a key dispatched by the hook
    // would be dropped.
    SilenceComplete();
    if (onProcessDelegate) onProcessDelegate();
    if (leadsToNext) group.NextStage(*this);
}

void TutorialStage::SilenceComplete() {
    ++run;
    if (auto overlay = TutorialTools::FindTutorialContainer()) {
        // Closing() outweighs the dialog's own flag. The last line of AddDialog has both, so it
        // takes this branch.
        if (disableWhenComplete) overlay->Hide();
        else if (Dialog() && Dialog()->disableWhenComplete) overlay->Hide(*this);
    }
    SetRunning(false);
    // A stage that doesn't require a touch ends incomplete, so StageToStart can pick it again at
    // its key.
    IsComplete = Parameter().RequireTouchToTarget();
}

void TutorialStage::HideTutorial() {
    if (auto overlay = TutorialTools::FindTutorialContainer()) overlay->Hide();
    SetRunning(false);
}

// ---- A group

ITutorialGroup::ITutorialGroup(int id, std::string name, Hero hero)
    : name(std::move(name)), hero(std::move(hero)), id(id) {}

TutorialStage& ITutorialGroup::AddStage(TutorialKey key, TutParameter parameter) {
    // The group holds stages by Ref, so the returned reference stays good while totalStage grows.
    return *totalStage.emplace_back(Make<TutorialStage>(*this, key, std::move(parameter)));
}

void ITutorialGroup::AddDialog(TutorialKey key, std::vector<DialogTutParameter> lines, bool require) {
    for (auto& line : lines) {
        line.groupID = id;
        // The last line is known by its address, which is why the loop takes references. Of three
        // lines only the third gets true.
        line.disableWhenComplete = &line == &lines.back();
        // The line is copied into its stage, so its fields must be set before this. Even the last
        // line leads on, so that a pointer added next under the same key follows the talk.
        auto& stage = AddStage(key, line).ThenNext();
        stage.isNecessary = require;
        if (line.disableWhenComplete) stage.Closing();
    }
}

std::vector<Ref<TutorialStage>> ITutorialGroup::StagesOf(TutorialKey key) const {
    auto stages = totalStage;
    std::erase_if(stages, [key](auto& stage) { return stage->key != key; });
    return stages;
}

Ref<TutorialStage> ITutorialGroup::Neighbour(const Ref<TutorialStage>& stage, int step) const {
    // Among three stages, step -1 from the first gives -1 and step 1 from the last gives 3; both
    // are out of range and return an empty Ref.
    const auto place = std::find(totalStage.begin(), totalStage.end(), stage) - totalStage.begin() + step;
    return place >= 0 && place < std::ssize(totalStage) ? totalStage[place] : Ref<TutorialStage>();
}

bool ITutorialGroup::IsComplete() const {
    // Optional stages count as done, so a group without required stages is complete from the
    // start.
    return std::ranges::all_of(totalStage, [](auto& stage) { return stage->IsComplete || !stage->isNecessary; });
}

bool ITutorialGroup::HasCompleteStageWithKey(TutorialKey key) const {
    // This also holds for a key without stages; FirstThatWants asks only once CanActiveKey has
    // found one.
    return std::ranges::all_of(StagesOf(key), [](auto& stage) { return stage->IsComplete && stage->isNecessary; });
}

bool ITutorialGroup::PointsSomewhereAt(TutorialKey key) const {
    return std::ranges::any_of(StagesOf(key), [](auto& stage) { return bool(stage->Pointer()); });
}

bool ITutorialGroup::CheckPreStageComplete(const Ref<TutorialStage>& stage) const {
    // The stage before is sought in the whole group, so a required one under another key holds
    // this one back too.
    auto before = Neighbour(stage, -1);
    return !before || !before->isNecessary || before->IsComplete;
}

Ref<TutorialStage> ITutorialGroup::StageToStart(TutorialKey key) const {
    // The stage last started by a key blocks the group for every key until it is complete. One
    // that needs no touch is exempt, since ending it leaves it incomplete.
    if (curStage && !curStage->IsComplete && curStage->Parameter().RequireTouchToTarget()) return {};
    for (auto& stage : StagesOf(key))
        if (!stage->IsComplete && CheckPreStageComplete(stage)) return stage;
    return {};
}

void ITutorialGroup::Active(TutorialKey key) {
    auto stage = StageToStart(key);
    if (!stage) return;
    curStage = stage;
    stage->Active();
}

void ITutorialGroup::NextStage(const TutorialStage& current) {
    const auto stages = StagesOf(current.key);
    // Counting from 1 gives each stage one before it to compare. With A, B and C, ending A starts
    // B and ending C starts nothing. StageToStart isn't consulted, and curStage stays as it was.
    for (std::size_t place = 1; place < stages.size(); ++place)
        if (stages[place - 1].Raw() == &current) return stages[place]->Active();
}

void ITutorialGroup::SkipDialog(TutorialKey key) {
    // With lines A and B and then a pointer, A is started and ended silently, B goes through
    // OnComplete, and that leads on to the pointer. Start hooks still run for open lines, but
    // completion hooks only for the one that ends the run.
    for (auto& stage : StagesOf(key)) {
        if (stage->Pointer()) return stage->Active();
        auto next = Neighbour(stage, 1);
        const bool endsRun = next && (next->Pointer() || next->key != key);
        const bool isOpen = !stage->IsComplete;
        if (isOpen) stage->SilenceActive();
        if (endsRun) return stage->OnComplete();
        if (isOpen) stage->SilenceComplete();
    }
}

void ITutorialGroup::Complete() { app::SignalManager::Get<CompleteTutorialSignal>()->Dispatch(id, true); }

void ITutorialGroup::Reset() {
    curStage = nullptr;
    for (auto& stage : totalStage) stage->IsComplete = false;
}

}
