// What the main screen and the maps tell a player who arrives.
#include "game/app/signals.h"
#include "game/bag/rewards/reward_popup.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/hero_commands.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"

namespace lobby {
namespace {

using app::SignalManager;
using items::NotifyRank;
using items::PopupNotifyManager;
using player_data::CurrentHero;

// Asks for a name as long as the hero is still called "Guest". The name itself is the only record,
// so a rename ends the notice and no flag has to be saved.
class ChangeDisplayNameNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsByPassCheckTutorial() override { return true; }
    bool IsNotify(const std::string&) override { return CurrentHero()->displayName == "Guest"; }

    void Process(Callback<> onContinue, Callback<>) override {
        auto rename = [](std::string name) { SignalManager::Get<ChangeDisplayNameSignal>()->Dispatch(name); };
        SignalManager::Get<ShowChangeDisplayNamePopupSignal>()->Dispatch({onContinue, rename});
    }
};

class UnlockNewFeatureNotify : public items::AbsPopupNotify {
public:
    explicit UnlockNewFeatureNotify(Ref<FeatureUnlockInfo> entry) : entry(std::move(entry)) {}

private:
    std::vector<std::string> SceneActive() override { return {"Main", "worldMap", "Dungeon"}; }
    bool IsByPassCheckTutorial() override { return true; }

    // Due while the feature is open by the rules but not yet recorded for the hero. OnShow makes
    // the record, after which the first half fails and the notice stays away.
    bool IsNotify(const std::string&) override {
        const FeatureName feature = entry->GetFeatureName();
        return !hero->featureUnlocked->HasUnlocked(feature) && FeatureUtils::IsUnlockFeature(feature);
    }

    void Process(Callback<> onContinue, Callback<>) override {
        const std::string& name = entry->localizeFeatureName;
        // One key gives both texts: a name key SHOP would take its explanation from SHOP_WHERE, so
        // a new feature needs both entries.
        SignalManager::Get<items::ShowNotifyUnlockNewFeatureSignal>()->Dispatch(
            {onContinue, entry->icon, app::LocalizationText::GetString(name),
             app::LocalizationText::GetString(name + "_WHERE", false)});
    }

    // Recorded when shown, not when closed, so leaving the popup early doesn't bring the same news
    // again.
    void OnShow() override {
        CurrentHero()->featureUnlocked->UnlockFeature(entry->GetFeatureName());
        player_data::SaveSoon();
    }

    Ref<FeatureUnlockInfo> entry;
    Ref<player_data::MainCharacterData> hero = CurrentHero();
};

const items::Notices name(NotifyRank::DisplayName,
                          [](PopupNotifyManager& manager) { manager.AddAbsNotify(Make<ChangeDisplayNameNotify>()); });

const items::Notices features(NotifyRank::NewFeature, [](PopupNotifyManager& manager) {
    for (FeatureName feature : EnumMembers<FeatureName>()) {
        auto entry = FeatureUtils::GetConfig()->GetFeatureUnlockInfo(feature);
        // Each feature gets a notice of its own. One without an entry, or with enableNotify off,
        // gets none, and so isn't recorded as unlocked by this path.
        if (entry && entry->enableNotify) manager.AddAbsNotify(Make<UnlockNewFeatureNotify>(entry));
    }
});

}
}
