// Other players at the raid: the companion that was found, and who stands on the leaderboards.
#include "engine/core/log.h"
#include "engine/io/backend.h"
#include "engine/scene/mediator_of.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/level_text.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/bag/pets/pet_preview.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/models/dressed_models.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/heroes/roster/selection_views.h"
#include "game/heroes/skills/skill_manager.h"
#include "game/online/hero_page.h"
#include "game/online/raid/raid_heroes.h"
#include "game/online/raid/raid_signals.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"
#include "game/online/raid/screens/raid_views.h"
#include "game/online/request_notices.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/show_each.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/utils.h"

namespace online {
namespace {

using namespace ui_services;
using app::SignalManager;
using items::SkillDataUtils;
using items::SkillPreset;

// ---- The companion

class RaidPreviewCompanionView : public View {
    RECORD(RaidPreviewCompanionView, View)
    FIELD(Ref<Label>, lbName);
    FIELD(Ref<Label>, lbLevel);
    FIELD(Ref<Label>, lbPower);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(std::vector<Ref<GameObject>>, slot);
    FIELD(Ref<GameObject>, petSlot);
    // Added to the loaded hero model's local position to place the pet.
    FIELD(Vector3, petShift);
    FIELD(std::vector<Ref<lobby::CharacterInfoSkillView>>, SkillViews);

    void Show(const Ref<MainCharacterData>& hero) {
        // Activation comes first, since OnModelLoaded throws away a model that reaches an inactive
        // view.
        gameObject->SetActive(true);
        lbName->text = hero->displayName;
        lbLevel->text = app::LevelText(player_data::UserDataUtils::GetCharacterLevel(*hero));
        lbPower->text = Utils::NumberQuantityFormat(int(hero->power));
        worn.Show(hero);
        ShowSkills(*hero);
        // The model may arrive after this call has returned. The callback therefore holds its own
        // references to the view and the hero, which keep both alive until then.
        battle::LoadModelReview(
            *hero, [=, self = Ref(this)](Ref<GameObject> model) { self->OnModelLoaded(hero, model); },
            Make<battle::UiLoadModelLogic>(modelRoot));
    }
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override { worn.AddCells(slot, petSlot); }
    void OnDisable() override {
        View::OnDisable();
        // Clearing is tied to being disabled and not to Hide, so it also happens when something
        // else switches the view off.
        battle::ClearModel(battle::GetCharacterModelRoot2());
    }

private:
    void OnModelLoaded(const Ref<MainCharacterData>& hero, const Ref<GameObject>& model) {
        // OnDisable has done its clearing by now, so a model left standing here would remain with
        // no view to show it.
        if (!ActiveAndEnabled()) return model->Destroy();  // it came too late
        // The pet is loaded only after the hero because its position and rotation are taken from
        // his model.
        items::PetUtilities::LoadPetPreview(*hero, Make<battle::UiLoadModelLogic>(modelRoot),
                                            model->LocalPosition() + petShift, model->LocalEulerAngles());
    }

    // Those he has equipped come first. The others of his class are grey.
    void ShowSkills(const MainCharacterData& hero) {
        // Asking for the skills of a very high level also brings in those the hero hasn't reached
        // yet.
        constexpr int highestLevel = 99;
        std::vector<lobby::ShownSkill> skills;
        // Empty places among the equipped skills come as null and are skipped, so they leave no
        // gap.
        for (auto& skill : SkillDataUtils::GetActiveSkillStatsEquipped(hero, SkillPreset::PVE))
            if (skill) skills.push_back({skill, true});
        const auto all = SkillDataUtils::GetListActiveSkillAvailableWithLevel(hero.groupId, hero.subId, highestLevel);
        // Skills already added are left out to avoid showing them twice. With A and B equipped out
        // of A, B, C and D, the row reads A, B, then C and D in grey.
        for (auto& skill : all)
            if (std::ranges::none_of(skills, [&](auto& shown) { return shown.skill == skill; }))
                skills.push_back({skill, false});
        // The row is never longer than the class's own list. If an equipped skill isn't in that
        // list of four, five would be gathered, and the last grey one is dropped.
        skills.resize(std::min(all.size(), skills.size()));
        ShowEach(SkillViews, skills);
    }

    WornGear worn;
};

// Serves both the search and its result. Shown without a hero it displays the loading effect;
// shown with one it goes straight on to the preview. In single mode Show only starts the raid and
// activates nothing.
class RaidFindPartyPopup : public BasePopup {
    RECORD(RaidFindPartyPopup, BasePopup)
    FIELD(Ref<GameObject>, loadingFx);
    FIELD(Ref<RaidPreviewCompanionView>, previewCompanionView);
    FIELD(Ref<Label>, lbTitle);
    FIELD(Ref<GameObject>, btnClose);
    FIELD(Ref<GameObject>, btnStart);
    FIELD(Ref<GameObject>, btnRefind);
    FIELD(Ref<GameObject>, friendsHint);

    void Show(const ShowRaidFindPartyPopupParameter& shown) {
        parameter = shown;
        if (parameter.isSingleMode) {
            // The routine runs on the shared coroutiner because this popup isn't activated in
            // single mode.
            app::VORNCoroutiner::StartCoroutine(StartAlone(parameter.Room));
            return;
        }
        SetActive(true);
        loadingFx->SetActive(true);
        // When the popup is shown again, the companion of an earlier search must not stay visible
        // during the new one.
        previewCompanionView->Hide();
        if (parameter.MainCharacterData) OnLoadedData(parameter.MainCharacterData);
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        battle::InstantiateUIFx(battle::EffectPathIndex::LoadingFx, loadingFx, 3, true);
        OnClick(btnClose).Add(this, &RaidFindPartyPopup::Hide);
        OnClick(btnStart).Add([this] {
            // The season is checked at the click, as it may have ended while the popup stood open.
            // The room is read then too, so it is that of the latest Show.
            if (IsSeasonOpenOrTells()) SignalManager::Get<CheckEnterRaidOnlineSignal>()->Dispatch(parameter.Room);
        });
        OnClick(btnRefind).Add(this, &RaidFindPartyPopup::ClickRefind);
        friendsHint->SetActive(!backend::IsInside());
        lbTitle->text = LocalizationText::GetString("RAID_FIND_PARTY_TITLE");
    }

private:
    // The room is taken by value: the routine goes on after Show has returned, so a reference to
    // the caller's variable could dangle.
    static Routine StartAlone(Ref<RaidRoom> room) {
        co_yield EndOfFrame{};
        SignalManager::Get<CheckEnterRaidOfflineSignal>()->Dispatch(room);
    }
    void OnLoadedData(const Ref<MainCharacterData>& companion) {
        loadingFx->SetActive(false);
        previewCompanionView->Show(companion);
    }
    void ClickRefind() {
        // Hiding comes before the new search. If the search answered at once, a Hide after it
        // would close the fresh result.
        Hide();
        SignalManager::Get<FindRaidPartySignal>()->Dispatch({parameter.Room, parameter.isSingleMode});
    }

    ShowRaidFindPartyPopupParameter parameter;
};

using ShowRaidFindPartyPopupCmd = ShowPopupCmd<RaidFindPartyPopup, "GUIPrefabs/Raid/RaidFindPartyPopup",
                                               PopupCamera::UI_2, ShowRaidFindPartyPopupParameter>;

// ---- A player of the leaderboards

class RaidUserInfoPopup : public HeroPagePopup {
    RECORD(RaidUserInfoPopup, HeroPagePopup)
    FIELD(Ref<Label>, lbBattleCount);
    FIELD(Ref<Label>, lbBossKill);
    FIELD(Ref<Label>, lbPlayTime);

    void Show(const Ref<MainCharacterData>& hero, const RaidProgress& progress) {
        ShowHero(hero);
        lbBattleCount->text = Utils::NumberQuantityFormat(progress.battleCount);
        lbBossKill->text = Utils::NumberQuantityFormat(progress.bossKilled);
        // The total is divided before it is narrowed to int, so 5400000 is passed on as 5400.
        lbPlayTime->text =
            app::TimeUtils::InWords(app::TimeUtils::TimeToHoursFormat(int(progress.totalPlayTime / 1000)));
    }
};

// Brings the player's page back after the mastery or skill popup, whose way back is tied to the
// same signal at the end.
class RaidUserInfoPopupMediator : public MediatorOf<RaidUserInfoPopup> {
    RECORD(RaidUserInfoPopupMediator, Mediator)
    void OnRegister() override { Listen<ReshowRaidUserInfoPopupSignal>(&RaidUserInfoPopup::Reshow); }
};

// Shows a player from the cache if he is known, or else reads him from the database and caches him
// for next time. His battle, kill and time counts come with the request, so they are those of this
// request even when the hero is cached.
class ShowRaidUserInfoCmd : public Command {
    Inject<ShowRaidUserInfoParameter> parameter;

    void Execute() override {
        if (auto known = RaidState()->GetCharacterData(parameter->userId)) return Show(*known);
        WaitForServer();
        Make<RaidMainCharacterDataStorage>(RealtimeDatabase::At())
            ->Read(parameter->userId, {this, &ShowRaidUserInfoCmd::OnHero});
    }

    void OnHero(bool success, const std::string& message, const Ref<MainCharacterData>& hero) {
        Log("Raid player: {} {} {}", parameter->userId, success, message);
        // The waiting state that Execute began ends before the result is tested, so a failed read
        // doesn't leave it on. A failure isn't cached either, and the next request reads again.
        EndWaitForServer();
        if (!success) return ShowTooltip(WordsFor(message));
        Log("Raid player: {} {} {} {}", hero->displayName, hero->deviceId.value_or(""), hero->firebaseUID.value_or(""),
            hero->timeCreateCharacter);
        auto info = Make<RaidUserInfo>(hero);
        // The key is the requested id, the same one Execute looks up.
        RaidState()->CacheCharacterData(parameter->userId, info);
        Show(*info);
    }

    void Show(const RaidUserInfo& info) {
        // Only the three counts that the page displays are filled; the other fields keep their
        // defaults.
        RaidProgress progress;
        progress.battleCount = parameter->battleCount;
        progress.bossKilled = parameter->bossKill;
        progress.totalPlayTime = parameter->totalPlayTime;
        SignalManager::Get<ShowRaidUserInfoPopupSignal>()->Dispatch(info.mainCharacterData, progress);
    }
};

// Written out instead of using ShowPopupCmd, which takes a single parameter type, because this
// signal carries both a hero and his progress.
class ShowRaidUserInfoPopupCmd : public BaseShowPopupCmd {
    Inject<online::MainCharacterData> MainCharacterData;
    Inject<RaidProgress> Progress;

    void Execute() override {
        GetInstance<RaidUserInfoPopup>("GUIPrefabs/Raid/RaidUserInfoPopup", PopupCamera::UI_1)
            ->Show(MainCharacterData, Progress);
        SignalManager::Get<ShowBackgroundPopupSignal>()->Dispatch("GUITextures/BG/BGinventory");
    }
};

void BindPlayers(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowRaidFindPartyPopupSignal>().To<ShowRaidFindPartyPopupCmd>();
    // This signal obtains the hero, and the next one displays him; the first command dispatches
    // the second signal once it has the data.
    commands.Bind<ShowRaidUserInfoSignal>().To<ShowRaidUserInfoCmd>();
    commands.Bind<ShowRaidUserInfoPopupSignal>().To<ShowRaidUserInfoPopupCmd>();
    context.mediationBinder->Bind<RaidUserInfoPopup>().To<RaidUserInfoPopupMediator>();
}

const Registered<RaidPreviewCompanionView, RaidFindPartyPopup, RaidUserInfoPopup> registered;
const app::Feature feature("raid players", BindPlayers);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<RaidUserInfoPopup>();
    // Going back from the player's page leads to the raid popup. The mastery and skill popups
    // instead return to the page through the signal its mediator listens for, so both ends must
    // name the same signal.
    popups.SetAutoBack<RaidUserInfoPopup>(Screens::By<CheckShowRaidPopupSignal>());
    popups.AddToBackPrePopupSystem<lobby::MasteryPopup, RaidUserInfoPopup>(
        Screens::By<ReshowRaidUserInfoPopupSignal>());
    popups.AddToBackPrePopupSystem<lobby::SkillManagerPopup, RaidUserInfoPopup>(
        Screens::By<ReshowRaidUserInfoPopupSignal>());
});

}
}
