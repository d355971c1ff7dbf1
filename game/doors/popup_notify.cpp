#include "game/doors/popup_notify.h"
#include "engine/render/afterimage.h"
#include "engine/ui/touch.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/tutorial/tutorial_manager.h"
#include "game/ui_services/loading_screen.h"
#include "game/ui_services/popup.h"
#include <ranges>

namespace items {

using ui_services::BasePopup;

static constexpr float firstWait = 0.05f, waitBetween = 0.1f;
static constexpr float coverTime = 0.15f;  // until the next one has darkened the screen, which would flash up before

static std::multimap<NotifyRank, void (*)(PopupNotifyManager&)>& KnownNotices() {
    static std::multimap<NotifyRank, void (*)(PopupNotifyManager&)> all;
    return all;
}

Notices::Notices(NotifyRank rank, void (*add)(PopupNotifyManager&)) { KnownNotices().emplace(rank, add); }

void PopupNotifyManager::Setup() {
    dic.clear();
    for (auto& [rank, add] : KnownNotices()) add(*this);
}

void PopupNotifyManager::AddAbsNotify(const Ref<AbsPopupNotify>& notify) {
    for (auto& screen : notify->SceneActive()) dic[screen].push_back(notify);
}

static Ref<BasePopup> FrontPopup() {
    auto popups = app::Service::Get<ui_services::PopupManager>();
    return popups && popups->HasPopupShow() ? popups->Shown().back() : Ref<BasePopup>();
}

static bool IsTutorialOf(const std::string& screen) {
    using tutorial::TutorialKey;
    auto& tutorials = app::Service::Get<tutorial::TutorialManager>();
    if (screen == "Main") return tutorials->IsInTutorialWithKey(TutorialKey::SHOW_MAIN);
    if (screen == "inventory") return tutorials->IsInTutorialWithKey(TutorialKey::SHOW_INVENTORY);
    return screen == "worldMap" && tutorials->IsInTutorialWithKey(TutorialKey::SHOW_WORLD_MAP);
}

static bool IsDue(AbsPopupNotify& notify, const std::string& screen) {
    return notify.IsNotify(screen) && (!IsTutorialOf(screen) || notify.IsByPassCheckTutorial());
}

// An announcement may lead to a screen with a run of its own, and has to be closed all the same before the next.
struct PopupNotifyManager::Run {
    std::string screen;
    Callback<> onComplete;
    Ref<BasePopup> place;     // that he has arrived at
    std::size_t waiting = 0;  // announcements not yet begun
    bool next = true;         // the one before has been closed
    bool isComplete = false;
    bool wasCovered = false;  // by what may have announced the same

    bool IsLeft() const { return place && !place->ActiveAndEnabled(); }
    bool IsCovered() const { return place && !IsLeft() && FrontPopup() != place; }
};

void PopupNotifyManager::Check(const std::string& screen, Callback<> onComplete) {
    sceneName = screen;
    isInSequence = true;
    app::VORNCoroutiner::StartCoroutine(
        Announce(std::make_shared<Run>(Run{screen, std::move(onComplete), FrontPopup()})));
}

// A player who taps at once wants what he sees, and no announcement over it: his finger may still lie on it, or only
// reach it later in this frame.
static bool IsTouched() { return !Touches::All().empty() || Input::Touched(); }

static void GiveWay(const std::vector<Ref<AbsPopupNotify>>& due, std::size_t waiting, const std::string& screen) {
    for (auto& rest : due | std::views::drop(due.size() - waiting) | std::views::reverse) rest->GiveWay(screen);
}

Routine PopupNotifyManager::Announce(std::shared_ptr<Run> run) {
    const Ref<PopupNotifyManager> self(this);
    co_yield Seconds{firstWait};
    while (ui_services::LoadingScreen::fading) co_yield NextFrame{};
    const auto due = GetListNotify(run->screen);
    run->waiting = due.size();
    if (due.empty()) Complete(*run);
    const Callback<> onContinue = [this, alive = std::weak_ptr(lifetime), run] {
        if (alive.expired()) return;
        run->next = true;
        if (run->waiting == 0) Complete(*run);
        else Afterimage::Hold(waitBetween + coverTime);
    };
    const Callback<> onBreak = [this, alive = std::weak_ptr(lifetime), run] {
        if (alive.expired()) return;
        Complete(*run);
        run->next = true;
    };
    for (auto& notify : due) {
        while (!run->next) co_yield NextFrame{};
        if (run->isComplete) co_return GiveWay(due, run->waiting, run->screen);
        co_yield Seconds{waitBetween};
        while (run->IsCovered() || IsTouched()) {
            if (run->IsCovered()) run->wasCovered = true;
            co_yield Seconds{waitBetween};
        }
        if (run->wasCovered || run->IsLeft()) GiveWay(due, run->waiting, run->screen);
        if (run->IsLeft()) {  // the next arrival tells the rest
            isInSequence = false;
            co_return;
        }
        --run->waiting;
        if (run->wasCovered && !IsDue(*notify, run->screen)) {
            if (run->waiting == 0) Complete(*run);
            continue;
        }
        run->next = false;
        notify->Process(onContinue, onBreak);
        notify->Show();
    }
}

void PopupNotifyManager::Complete(Run& run) {
    if (std::exchange(run.isComplete, true)) return;
    isInSequence = false;
    run.onComplete();
}

std::vector<Ref<AbsPopupNotify>> PopupNotifyManager::GetListNotify(const std::string& screen) {
    std::vector<Ref<AbsPopupNotify>> due;
    if (auto known = dic.find(screen); known != dic.end())
        std::ranges::copy_if(known->second, std::back_inserter(due),
                             [&](auto& notify) { return IsDue(*notify, screen); });
    return due;
}

}
