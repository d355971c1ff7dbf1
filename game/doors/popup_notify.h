#pragma once
#include "engine/core/callback.h"
#include "engine/core/routine.h"
#include <map>

namespace items {
using namespace engine;

// What an announcement hands to its popup, which runs one of the two when it closes.
struct ShowPopupNotifyParameter {
    Callback<> onContinueQueue, onBreakQueue;
};

// Something to tell or offer the player when he arrives at a screen.
class AbsPopupNotify : public Object {
public:
    virtual std::vector<std::string> SceneActive() = 0;       // the screens where it may run
    virtual bool IsNotify(const std::string& sceneName) = 0;  // may be asked again before it is shown
    virtual void GiveWay(const std::string&) {}  // it was due on that screen, but the player left before it was shown
    virtual bool IsByPassCheckTutorial() { return false; }
    virtual void Process(Callback<> onContinue, Callback<> onBreak) = 0;
    void Show() { OnShow(); }

protected:
    virtual void OnShow() {}  // records that it was begun
};

// Announcements in the order in which they come.
enum class NotifyRank {
    DisplayName,
    ReforgeChoice,
    WaitingPurchase,
    CharacterLevel,
    NewSkill,
    NewFeature,
    DailyLogin,
    NewDailyQuest,
    AskForRate,
    AskForSave,
    DoublePackageValue,
    EventWar,
    Campaign,
    SubscribePackage,
    DeathPenalty,
    BundlePackage
};

// Runs the announcements that are due at a screen, each after the one before was closed and while nothing else covers
// the screen. If the player leaves, the rest come when he opens the screen again.
//     Service::Get<PopupNotifyManager>()->Check("chest", {});
class PopupNotifyManager : public Object {
public:
    void Setup();  // makes them anew for the current hero
    void AddAbsNotify(const Ref<AbsPopupNotify>& notify);
    void Check(const std::string& sceneName, Callback<> onComplete);
    const std::string& GetCurrentSceneName() const { return sceneName; }
    bool isInSequence = false;

private:
    struct Run;
    Routine Announce(std::shared_ptr<Run> run);
    void Complete(Run& run);
    std::vector<Ref<AbsPopupNotify>> GetListNotify(const std::string& screen);
    std::map<std::string, std::vector<Ref<AbsPopupNotify>>> dic;
    std::string sceneName;
    // Announcements keep their callbacks, so a handle in these would close a ring.
    const std::shared_ptr<bool> lifetime = std::make_shared<bool>();
};

// Gives a feature's announcements their place, beside their code:
//     static const items::Notices levelUp(NotifyRank::CharacterLevel, [](PopupNotifyManager& manager) {
//         manager.AddAbsNotify(Make<CharacterLevelNotify>()); });
struct Notices {
    Notices(NotifyRank rank, void (*add)(PopupNotifyManager&));
};

}
