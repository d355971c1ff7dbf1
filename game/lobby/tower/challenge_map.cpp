#include "game/lobby/tower/challenge_map.h"
#include "engine/io/backend.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/doors/arrival.h"
#include "game/doors/event_window.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/resource_bar.h"
#include "game/doors/tower_signals.h"
#include "game/doors/tower_utils.h"
#include "game/live/war/event_war.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/tower/challenge_screen.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/save_controller.h"
#include "game/records/preference_store.h"
#include "game/ui_services/badge.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"
#include "game/ui_services/sound_manager.h"

namespace lobby {

using namespace ui_services;
using app::SignalManager;
using player_data::PreferenceStore;

// ---- The modes' buttons

void ChallengeMapButton::OnCreate() {
    MainSceneButton::OnCreate();
    if (disableFx) return;
    fx = battle::InstantiateUIFx(EffectIndex(), btnClick, 3, true);
    if (fx) fx->SetLocalPosition({fx->LocalPosition().x, fx->LocalPosition().y, 10});
}

void ChallengeMapButton::Check() {
    MainSceneButton::Check();
    if (fx) fx->SetActive(IsUnlock());
}

battle::EffectPathIndex ChallengeMapButton::EffectIndex() {
    return battle::EffectPathIndex::CHALLENGE_MAP_BLOODY_TOWER;
}

bool ChallengeMapButton::IsUnlock() { return FeatureUtils::IsUnlockFeature(feature); }
int ChallengeMapButton::LevelRequireUnlock() { return FeatureUtils::GetLevelUnlock(feature); }
std::string ChallengeMapButton::MapRequireUnlock() { return FeatureUtils::GetMapUnlockName(feature); }

std::string ChallengeMapButton::WhatAwaits() {
    const std::string key = "FEATURE_" + ToText(feature) + "_WHAT";
    const std::string online = backend::IsInside() ? "" : LocalizationText::GetString(key + "_ONLINE", false);
    return online.empty() ? LocalizationText::GetString(key) : online;
}

MainSceneButton::LockType ChallengeMapButton::GetLockType() {
    const auto type = config::FirebaseRemoteConfigUtils::GetChallengeMapLockType(mode);
    return type == config::ChallengeMapLockType::Level ? LockType::Level : LockType::Map;
}

void ChallengeMapSeasonButton::OnEnable() {
    wgUnderProcess->SetActive(false);
    time = 0;
    isUnlock = IsUnlock();
}

void ChallengeMapSeasonButton::OnFrame() {
    const auto clock = isUnlock ? Clock() : std::nullopt;
    if (!clock || time < 0) return;
    time -= Time::Delta();
    if (time >= 0) return;
    time = Delay;
    const bool isWaiting = clock->now < clock->start;
    wgUnderProcess->SetActive(isWaiting);
    if (isWaiting) lb_time->text = app::TimeUtils::TimeToString(int(clock->start / 1000 - clock->now / 1000), true);
}

namespace {

class ChallengeMapButtonBloodyTower : public ChallengeMapButton {
    RECORD(ChallengeMapButtonBloodyTower, ChallengeMapButton)
    ChallengeMapButtonBloodyTower() : ChallengeMapButton(Mode::Tower, FeatureName::Tower) {}

    void ShowPopup() override { SignalManager::Get<ShowBloodyTowerPopupSignal>()->Dispatch(); }
    int LevelRequireUnlock() override { return BloodyTowerUtils::GetLevelRequiredToUnlockFloor(1); }
};

class ChallengeMapButtonArena : public ChallengeMapSeasonButton {
    RECORD(ChallengeMapButtonArena, ChallengeMapSeasonButton)
    ChallengeMapButtonArena() : ChallengeMapSeasonButton(Mode::Arena, FeatureName::Arena) {}

    void ShowPopup() override { SignalManager::Get<online::CheckShowArenaPopupSignal>()->Dispatch(); }
    int LevelRequireUnlock() override { return online::ArenaUtilities::LevelRequireToUnlock(); }
    std::optional<SeasonClock> Clock() override {
        auto season = online::SeasonOfArena();
        if (!season->HasLoadServerTime()) return {};
        return SeasonClock{season->GetCurrentTime(), season->GetServerStartTime()};
    }
};

class ChallengeMapButtonRaidBoss : public ChallengeMapSeasonButton {
    RECORD(ChallengeMapButtonRaidBoss, ChallengeMapSeasonButton)
    ChallengeMapButtonRaidBoss() : ChallengeMapSeasonButton(Mode::Raid, FeatureName::Raid) {}

    void ShowPopup() override { SignalManager::Get<online::CheckShowRaidPopupSignal>()->Dispatch(); }
    std::optional<SeasonClock> Clock() override {
        auto season = online::SeasonOfRaid();
        if (!season->HasLoadServerTime()) return {};
        return SeasonClock{season->GetCurrentTime(), season->GetServerStartTime()};
    }
};

class ChallengeMapButtonDailyChallenge : public ChallengeMapButton {
    RECORD(ChallengeMapButtonDailyChallenge, ChallengeMapButton)
    ChallengeMapButtonDailyChallenge() : ChallengeMapButton(Mode::DailyChallenge, FeatureName::DailyChallenge) {}

    void ShowPopup() override { SignalManager::Get<live::ShowDailyChallengePopupSignal>()->Dispatch(); }
    void Check() override {
        const bool isAvailable = live::EventWarUtils::IsEventAvailable();
        gameObject->SetActive(isAvailable);
        if (isAvailable) ChallengeMapButton::Check();
    }
};

// ---- The marks of a mode that has just opened; for another hero it may still be locked

static bool HasOpened(FeatureName feature, const char* mark) {
    return FeatureUtils::IsUnlockFeature(feature) && PreferenceStore::GetBool(mark, false);
}

class MainSceneButtonChallengeNotify : public AbsButtonNotify {
    RECORD(MainSceneButtonChallengeNotify, AbsButtonNotify)
    bool IsNotify() override {
        constexpr auto mark = PreferenceStore::MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY;
        return HasOpened(FeatureName::Tower, mark) || HasOpened(FeatureName::Raid, mark);
    }
};

class ChallengeMapButtonBloodyTowerNotify : public AbsButtonNotify {
    RECORD(ChallengeMapButtonBloodyTowerNotify, AbsButtonNotify)
    bool IsNotify() override {
        return HasOpened(FeatureName::Tower, PreferenceStore::CHALLENGE_MAP_BUTTON_BLOODYTOWER_NOTIFY);
    }
};

class ChallengeMapButtonRaidBossNotify : public AbsButtonNotify {
    RECORD(ChallengeMapButtonRaidBossNotify, AbsButtonNotify)
    bool IsNotify() override { return HasOpened(FeatureName::Raid, PreferenceStore::CHALLENGE_MAP_BUTTON_RAID_NOTIFY); }
};

class ChallengeMapButtonDailyChallengeNotify : public AbsButtonNotify {
    RECORD(ChallengeMapButtonDailyChallengeNotify, AbsButtonNotify)
    bool IsNotify() override {
        return PreferenceStore::GetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_DAILY_NOTIFY,
                                        FeatureUtils::IsUnlockFeature(FeatureName::DailyChallenge));
    }
};

// ---- The badges of a reward that waits; the main screen's way to the map bears one for both modes

bool ArenaPays() {
    using online::ArenaUtilities;
    return FeatureUtils::IsUnlockFeature(FeatureName::Arena) &&
           (ArenaUtilities::HasReward() || ArenaUtilities::HasDailyReward());
}
bool RaidPays() { return online::RaidUtils::GetUnpaidRank(); }

class ChallengeMapButtonArenaNotify : public AbsButtonNotify {
    RECORD(ChallengeMapButtonArenaNotify, AbsButtonNotify)
    bool IsNotify() override { return ArenaPays(); }
};
class ChallengeMapButtonRaidRewardNotify : public AbsButtonNotify {
    RECORD(ChallengeMapButtonRaidRewardNotify, AbsButtonNotify)
    bool IsNotify() override { return RaidPays(); }
};
class MainSceneButtonChallengeRewardNotify : public AbsButtonNotify {
    RECORD(MainSceneButtonChallengeRewardNotify, AbsButtonNotify)
    bool IsNotify() override { return ArenaPays() || RaidPays(); }
};

// ---- The map

class ChallengeMapPopup : public ChallengeScreen {
    RECORD(ChallengeMapPopup, ChallengeScreen)
    FIELD(Ref<GameObject>, resourcesContainer);
    FIELD(Ref<ChallengeMapButton>, buttonBloodyTower);
    FIELD(Ref<ChallengeMapButton>, buttonArena);
    FIELD(Ref<ChallengeMapButton>, ButtonRaid);
    FIELD(Ref<ChallengeMapButton>, buttonDailyChallenge);

    void Show() {
        SetActive(true);
        for (auto& button : {buttonBloodyTower, buttonArena, ButtonRaid, buttonDailyChallenge}) button->Check();
        CheckUnlockMastery();
        btn_chest->SetActive(FeatureUtils::IsUnlockFeature(FeatureName::Rune));
    }

protected:
    void OnCreate() override {
        ChallengeScreen::OnCreate();
        InstantiateUserResourcesView({resourcesContainer,
                                      UserResourcesLeftCornerType::Back,
                                      {this, &ChallengeMapPopup::BackPopup},
                                      LocalizationText::GetString("CHALLENGE_MAP_POPUP_TITLE")});
    }

    void onEnable() override {
        ChallengeScreen::onEnable();
        TellTutorial(tutorial::TutorialKey::SHOW_CHALLENGEMAP);
        isChallengeMapShown = true;
    }
    void OnDisable() override {
        isChallengeMapShown = false;
        ChallengeScreen::OnDisable();
    }

private:
    void CheckUnlockMastery() { btn_mastery->SetActive(FeatureUtils::IsUnlockFeature(FeatureName::Mastery)); }
};

class ShowChallengeMapPopupCmd : public BaseShowPopupCmd {
    Inject<CheckAndLoadMainSceneSignal> loadMainScene;

    void Execute() override {
        auto show = [self = Ref(this)] { app::VORNCoroutiner::StartCoroutine(ShowAtEndOfFrame(self)); };
        loadMainScene->Dispatch(true, show, false);
        player_data::SaveSoon();
    }

    static Routine ShowAtEndOfFrame(Ref<ShowChallengeMapPopupCmd> self) {
        co_yield EndOfFrame{};
        PreferenceStore::SetBool(PreferenceStore::MAIN_SCENE_BUTTON_CHALLENGE_NOTIFY, false);
        self->GetInstance<ChallengeMapPopup>("GUIPrefabs/Popups/ChallengeMapPopup", PopupCamera::UI_1)->Show();
        SceneLoader::Get()->ForceDestroyLoadingScreen();
    }
};

void BindChallengeMap(Context& context) {
    context.commandBinder->Bind<ShowChallengeMapPopupSignal>().To<ShowChallengeMapPopupCmd>();
}

const Registered<ChallengeMapPopup, ChallengeMapButtonBloodyTower, ChallengeMapButtonArena, ChallengeMapButtonRaidBoss,
                 ChallengeMapButtonDailyChallenge, MainSceneButtonChallengeNotify, ChallengeMapButtonBloodyTowerNotify,
                 ChallengeMapButtonArenaNotify, ChallengeMapButtonRaidBossNotify, ChallengeMapButtonRaidRewardNotify,
                 MainSceneButtonChallengeRewardNotify, ChallengeMapButtonDailyChallengeNotify>
    registered;
const app::Feature feature("challenge map", BindChallengeMap);
const Screens screens(ChallengeScreen::Enter<ChallengeMapPopup, ShowChallengeMapPopupSignal, ShowMainScenePopupSignal>);

}

}
