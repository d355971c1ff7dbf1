// Another player's hero: what he wears, his stats, and how he fares in the arena.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/heroes/skills/skill_manager.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/backend/character_storage.h"
#include "game/online/hero_page.h"
#include "game/online/request_notices.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"

namespace online {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;

// Adds the season's figures to the common hero page. The page is opened with the PVP preset, since
// this hero is met in the arena.
class UserInfoPopup : public HeroPagePopup {
    RECORD(UserInfoPopup, HeroPagePopup)
    UserInfoPopup() : HeroPagePopup(items::SkillPreset::PVP) {}
    FIELD(Ref<Label>, lb_seasonParticipation);
    FIELD(Ref<Label>, lb_seasonWinning);
    FIELD(Ref<Label>, lb_seasonPLayedTime);

    void Show(const Ref<player_data::MainCharacterData>& hero, const Ref<UserSeasonProgress>& progress) {
        ShowHero(hero);
        // Duels taken part in are wins and losses together: 12 won and 8 lost give 20.
        lb_seasonParticipation->text =
            LocalizationText::Format("ARENA_SEASON_PARTICIPATION_FORMAT", progress->w + progress->l);
        lb_seasonWinning->text = LocalizationText::Format("ARENA_SEASON_WIN_FORMAT", progress->w);
        const auto& arena = hero->duelArenaData;  // what others send may lack it
        // Without arena data the time reads as zero, and the page still opens.
        lb_seasonPLayedTime->text =
            app::TimeUtils::InWords(app::TimeUtils::TimeToHoursFormat(arena ? arena->playTimeOfCurrentSeason : 0));
    }
};

class UserInfoPopupMediator : public MediatorOf<UserInfoPopup> {
    // The signal comes when the player goes back from the masteries or the skills that cover this
    // page, as the screens at the end of the file set it up.
    RECORD(UserInfoPopupMediator, Mediator)
    void OnRegister() override { Listen<ReshowArenaUserInfoSignal>(&UserInfoPopup::Reshow); }
};

// Finds a hero in three steps: the cache, then his copy in the database, then his progress in the
// season. The popup opens once both halves are there.
class ViewArenaUserInfoCmd : public Command {
    Inject<std::string> userId;

    void Execute() override {
        if (auto known = Cache()->GetMainCharacterData(userId)) return Show(*known);
        // The wait starts before Read, because Read calls back at once for an id that it can't
        // parse, and OnHero then ends the wait.
        WaitForServer();
        Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Read(userId, {this, &ViewArenaUserInfoCmd::OnHero});
    }

    // On success the wait goes on, for a second request follows. On failure it must end here.
    void OnHero(bool success, const std::string& message, const Ref<player_data::MainCharacterData>& hero) {
        if (!success) {
            EndWaitForServer();
            return ShowTooltip(WordsFor(message));
        }
        Log("User info: {} {} {}", hero->displayName, hero->deviceId.value_or(""), hero->timeCreateCharacter);
        // The hero is captured by value, which keeps him alive until the second answer comes.
        auto onProgress = [this, hero](bool isKnown, StatusCode status, const std::string&,
                                       const Ref<GetUserSeasonProgressesAndRewardStatusResult>& result) {
            // Ended before any of the branches, so that no outcome leaves the player waiting.
            EndWaitForServer();
            if (!isKnown) return ShowRequestTooltip(status);
            // A player who has not joined the season gets a tooltip in place of the page. Nothing
            // is cached, so the next view asks again.
            if (!result->currentSeason->joined) return ShowRequestTooltip(StatusCode::ERROR_NOT_JOIN_CURRENT_SEASON);
            auto info = Make<ArenaUserInfo>();
            info->MainCharacterData = hero;
            info->UserSeasonProgress = result->currentSeason->data;
            // Hero and progress are kept together under the id, so a later view can open the page
            // without a request.
            Cache()->CacheMainCharacterData(userId, info);
            Show(*info);
        };
        // Only the current season is asked for, the one part of the result that is read above.
        Make<GetUserSeasonProgressesAndRewardStatus>(ConstantConfigHttpEndPoints(),
                                                     std::vector{SeasonsAndReward::current}, userId)
            ->Get({this, onProgress});
    }

    static Ref<CacheMainCharacterDataManager> Cache() { return Service::Get<CacheMainCharacterDataManager>(); }
    static void Show(const ArenaUserInfo& info) {
        SignalManager::Get<ShowUserInfoPopupSignal>()->Dispatch(info.MainCharacterData, info.UserSeasonProgress);
    }
};

class ShowUserInfoPopupCmd : public BaseShowPopupCmd {
    Inject<player_data::MainCharacterData> MainCharacterData;
    Inject<online::UserSeasonProgress> UserSeasonProgress;

    void Execute() override {
        GetInstance<UserInfoPopup>("GUIPrefabs/Popups/UserInfoPopup", PopupCamera::UI_1)
            ->Show(MainCharacterData, UserSeasonProgress);
        // The background goes with every opening of the page, from the cache or from the server,
        // since both come through this command.
        SignalManager::Get<ShowBackgroundPopupSignal>()->Dispatch("GUITextures/BG/BGinventory");
    }
};

class ShowUserMasteryInfoPopupCmd : public BaseShowPopupCmd {
    Inject<player_data::MainCharacterData> MainCharacterData;
    // Decided by the sender of the signal and passed on unchanged.
    Inject<bool> allowEdit;
    void Execute() override {
        GetInstance<lobby::MasteryPopup>("GUIPrefabs/Mastery/MasteryPopup", PopupCamera::UI_2)
            ->Show(MainCharacterData, allowEdit);
    }
};

void BindUserInfo(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ViewArenaUserInfoSignal>().To<ViewArenaUserInfoCmd>();
    commands.Bind<ShowUserInfoPopupSignal>().To<ShowUserInfoPopupCmd>();
    commands.Bind<ShowUserMasteryInfoPopupSignal>().To<ShowUserMasteryInfoPopupCmd>();
    // Without the mediator, ReshowArenaUserInfoSignal would not bring this page back.
    context.mediationBinder->Bind<UserInfoPopup>().To<UserInfoPopupMediator>();
}

const Registered<UserInfoPopup> registered;
const app::Feature feature("arena player info", BindUserInfo);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<UserInfoPopup>();
    // Back from this page leads to the arena by way of its signal.
    popups.SetAutoBack<UserInfoPopup>(Screens::By<CheckShowArenaPopupSignal>());
    // Going back from the masteries sends the signal that the mediator hears, and so reopens this
    // page. The skills below do the same.
    popups.AddToBackPrePopupSystem<lobby::MasteryPopup, UserInfoPopup>(Screens::By<ReshowArenaUserInfoSignal>());
    popups.AddToBackPrePopupSystem<lobby::SkillManagerPopup, UserInfoPopup>(Screens::By<ReshowArenaUserInfoSignal>());
});

}
}
