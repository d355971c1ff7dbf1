/*
 * Decides which group of lessons gets each key that the screens report. Dispatch drops the key
 * while a stage is running; otherwise it leaves it with the current group or looks for another in
 * order of registration, and the chosen group starts the stage. Groups whose ids are in the
 * complete or suspended list are passed over in that search. Enable starts off, so until
 * LoadTutorialProgress turns it on no key finds a listener.
 */
#include "game/tutorial/tutorial_manager.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "engine/scene/scenes.h"
#include "game/app/service.h"
#include "game/records/character_data.h"
#include "game/records/tutorial_data.h"
#include "game/tutorial/stages.h"

namespace tutorial {

// ---- Setting up

void TutorialManager::InitTutorial(const Ref<player_data::MainCharacterData>& hero,
                                   const std::vector<Ref<ITutorialGroup>>& lessons) {
    groups.clear();
    tutorialSuspend.clear();
    for (auto& group : lessons) Register(group);
    // Lessons that no longer apply are added to the saved data before its list is handed to
    // LoadTutorialProgress, so they are passed over from the start.
    auto saved = hero->GetTutorialData();
    for (auto& group : groups) {
        if (!group->IsErrorData()) continue;
        Log("lesson {} counts as done", group->Id());
        saved->AddTutorialComplete(group->Id());
    }
    LoadTutorialProgress(saved->listIdsComplete);
}

void TutorialManager::Register(const Ref<ITutorialGroup>& group) { groups.push_back(group); }

void TutorialManager::LoadTutorialProgress(std::vector<int> stepsComplete) {
    currentTutorial = nullptr;
    for (auto& group : groups) group->Reset();
    tutorialComplete = std::move(stepsComplete);
    Enable = true;
    // Removing first keeps a single subscription when progress is loaded more than once.
    Scenes::onClosing.Remove(this, &TutorialManager::ForgetShownStage);
    Scenes::onClosing.Add(this, &TutorialManager::ForgetShownStage);
}

// It has gone with its scene, and its key may start it again.
void TutorialManager::ForgetShownStage() {
    // Without this an unfinished stage would go on blocking its group in StageToStart, and a
    // running flag left up would make Dispatch refuse every key.
    for (auto& group : groups) group->ForgetCurrentStage();
    TutorialStage::SetRunning(false);
}

// ---- Keys

// A hint is never complete: it has done its part once its hero is where it leads.
static bool IsOutgrown(const ITutorialGroup& group) { return group.IsAlwaysCheckError() && group.IsErrorData(); }

bool TutorialManager::HasListener(TutorialKey key) const {
    return Enable && std::ranges::any_of(groups, [key](auto& group) { return group->ListensTo(key); });
}

bool TutorialManager::CurrentListensTo(TutorialKey key) const {
    // IsInTutorial is asked first because it also rules out a null currentTutorial.
    return IsInTutorial() && currentTutorial->ListensTo(key);
}

Ref<ITutorialGroup> TutorialManager::FirstThatWants(TutorialKey key) const {
    for (auto& group : groups) {
        if (Holds(tutorialSuspend, group->Id()) || Holds(tutorialComplete, group->Id())) continue;
        // CanActiveKey fails while the group's current stage is open or the stage before is
        // required and incomplete.
        if (!group->CanActiveKey(key) || group->HasCompleteStageWithKey(key) || group->IsComplete()) continue;
        if (!IsOutgrown(*group) && group->Condition(key)) return group;
    }
    return {};
}

bool TutorialManager::Dispatch(TutorialKey key) {
    if (!HasListener(key) || TutorialStage::IsRunning()) return false;
    // A current lesson that listens keeps the key, even if it has no stage ready for it, and no
    // other group is asked. A hint has to compete again and may be chosen once more.
    if (!CurrentListensTo(key) || currentTutorial->IsCanInterrupt()) {
        auto next = FirstThatWants(key);
        if (!next) return false;
        auto last = std::exchange(currentTutorial, next);
        // Say lesson 3 is half done and lesson 5 takes the key: 3 goes on the complete list and
        // isn't chosen again. Hints are spared, so they can come back.
        if (last && last != next && !last->IsComplete() && !last->IsCanInterrupt()) AddTutorialComplete(last->Id());
    }
    currentTutorial->Active(key);
    return true;
}

void TutorialManager::SkipDialog(TutorialKey key) {
    // The running flag isn't checked here, unlike in Dispatch, so a talk can be skipped while it
    // is shown.
    if (HasListener(key) && currentTutorial && !currentTutorial->IsComplete()) currentTutorial->SkipDialog(key);
}

void TutorialManager::SetSuspendTutorial(int groupId) { AddOnce(tutorialSuspend, groupId); }

// Duplicates do no harm, as the list is only searched for an id.
void TutorialManager::AddTutorialComplete(int groupId) { tutorialComplete.push_back(groupId); }

// ---- Questions

bool TutorialManager::IsInTutorialWithKey(TutorialKey key) const {
    if (HasListener(key) && (CurrentListensTo(key) || FirstThatWants(key))) return true;
    return TutorialStage::IsRunning();
}

bool TutorialManager::HasLessonFor(TutorialKey key) const {
    // While a stage runs the key doesn't matter; the answer depends on whether the current group
    // is more than a hint.
    if (TutorialStage::IsRunning()) return HoldsBackKey();
    if (!HasListener(key)) return false;
    if (CurrentListensTo(key) && !currentTutorial->IsCanInterrupt()) return true;
    auto next = FirstThatWants(key);
    return next && !next->IsCanInterrupt();
}

bool TutorialManager::PointsSomewhereAt(TutorialKey key) const {
    if (!HasListener(key)) return false;
    // The current group answers for its own keys even if it is a hint, whereas Dispatch would ask
    // all groups again.
    auto next = CurrentListensTo(key) ? currentTutorial : FirstThatWants(key);
    return next && next->PointsSomewhereAt(key);
}

bool TutorialManager::IsInTutorial() const {
    return currentTutorial && !currentTutorial->IsComplete() && !IsOutgrown(*currentTutorial) &&
           !Holds(tutorialSuspend, currentTutorial->Id());
}

bool TutorialManager::HoldsBackKey() const {
    return TutorialStage::IsRunning() && IsInTutorial() && !currentTutorial->IsCanInterrupt();
}

int TutorialManager::GetCurrentTutorialGroupId() const { return currentTutorial ? currentTutorial->Id() : -1; }

bool TutorialManager::CheckComplete(int groupId) const {
    // With the tutorial off everything counts as complete. Otherwise the list decides first, then
    // the group's own stages.
    return !Enable || Holds(tutorialComplete, groupId) || CompleteTutorial(groupId);
}

bool TutorialManager::CompleteTutorial(int groupId) const {
    for (auto& group : groups)
        if (group->Id() == groupId) return group->IsComplete();
    return true;
}

std::vector<int> TutorialManager::GetTotalGroupIds() const {
    std::vector<int> ids;
    for (auto& group : groups) ids.push_back(group->Id());
    return ids;
}

void TellTutorial(TutorialKey key) { app::Service::Get<TutorialManager>()->Dispatch(key); }

}
