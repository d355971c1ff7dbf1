/*
 * Opens the hero selection, creates heroes and switches between them. The home button leads to a
 * signal whose command loads the selection scene, and the popup is told to show itself once that
 * has loaded. Creating and selecting both go through Select, which makes the hero the current one;
 * then they ask for a save, and last they dispatch the signal on which others go on.
 */
#include "game/heroes/roster/roster.h"
#include "game/analytics/hero_events.h"
#include "game/app/feature.h"
#include "game/app/of_hero.h"
#include "game/app/signals.h"
#include "game/battle/models/model_parts.h"
#include "game/config/game_constants.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/hero_commands.h"
#include "game/doors/home_button.h"
#include "game/doors/main_scene_entry.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/hero_skills.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/scene_loader.h"

namespace lobby {

using namespace ui_services;
using app::Service;
using player_data::MainCharacterData;
using player_data::UserData;
using Roster = CharacterSelectionUtils;

void CheckAndShowCharacterSelectionPopup() {
    if (FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter))
        return app::SignalManager::Get<LoadCharacterSelectionScreenSignal>()->Dispatch();
    auto gate = FeatureUtils::GetConfig()->GetFeatureUnlockInfo(FeatureName::SwitchCharacter);
    ShowTooltip(LocalizationText::Format("UNLOCK_AT_LEVEL", gate->highestLevelRequire));
}

// While the feature is locked the button is dimmed but still opens something: a tap then tells the
// level that is needed.
static const HomeButton homeButton(
    {.place = "Side/Heroes", .open = &CheckAndShowCharacterSelectionPopup, .update = [](GameObject& button) {
         button.Get<Widget>()->alpha = FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter) ? 1 : 0.6f;
     }});

namespace {

// BeginHero runs before the switch, and just when the hero really changes or there was none;
// choosing the current hero again skips it.
void Select(UserData& account, int heroId) {
    auto current = account.GetCurrentCharacterData();
    if (!current || current->id != heroId) app::BeginHero();
    account.SetSelectCharacter(heroId);
}

class LoadCharacterSelectionScreenCmd : public Command {
    Inject<ShowCharacterSelectionPopupSignal> show;

    void Execute() override {
        // Loading ends after Execute has returned, so the callback holds the signal itself and not
        // this command.
        ui_services::SceneLoader::Get()->LoadScene({
            .SceneLogic = Make<NormalScene>("SelectionScene"),
            .preloadSceneAssets = PreloadRequest(),
            .onFinish = [show = show.Get()] { show->Dispatch(); },
            .enableTip = true,
            .loadingSceneType = LoadingSceneType::Model,
            .minTime = 1,
        });
    }

    static std::vector<Ref<LoadAssetRequest>> PreloadRequest() {
        // Makes a copy of the loaded model and destroys it at once, so the cost of the first copy
        // falls into the loading time and not into the first visit to a tab.
        auto warmUp = [](Ref<Object> model) { Copy(Cast<GameObject>(model))->Destroy(); };
        std::vector<Ref<LoadAssetRequest>> requests;
        for (auto code : EnumMembers<CharacterCode>()) {
            if (!Roster::IsCharacterAvailable(code)) continue;
            const auto path = battle::GetCharacterPrefabPath(Roster::GetCharacterId(code), Roster::subId);
            requests.push_back(Make<LoadAssetRequest>(path, warmUp));
        }
        return requests;
    }
};

class CreateCharacterCmd : public Command {
    Inject<CharacterCode> TabType;
    Inject<std::string> name;
    Inject<CharacterCreationSource> source;
    Inject<OnCreateCharacterSuccessSignal> onCreated;

    void Execute() override {
        const auto [shortest, longest] = config::GameConfig::DISPLAY_NAME_LENGTH;
        // Both checks come before anything is created, so a refused request leaves the account as
        // it was.
        if (Length(name.Get()) < shortest || Length(name.Get()) > longest)
            return ShowTooltip(LocalizationText::Format("NAME_LENGHT_INVALID_FORMAT", shortest, longest));
        if (!Roster::IsCharacterAvailable(TabType)) return Refuse("COMING_SOON");

        using Start = player_data::CharacterCreationContext;
        auto account = Service::Get<UserData>();
        // Only Paid has a start of its own; a hero earned by level starts as a free one does. The
        // analytics event below still gets the exact source.
        auto hero = player_data::UserDataUtils::CreateCharacter(
            account, Roster::GetCharacterId(TabType), Roster::subId,
            source.Get() == CharacterCreationSource::Paid ? Start::Paid : Start::Free);
        hero->displayName = name.Get();
        // Has to come before Select, after which the current hero would be the new one and the
        // layout would be copied from itself. For an account without a current hero the new one
        // keeps its own layout.
        if (auto current = account->GetCurrentCharacterData())  // the buttons lie where the player is used to them
            hero->characterSkillData->SetControllerLayoutId(current->characterSkillData->controllerLayoutId);
        Select(*account, hero->id);
        // A player who creates a hero beside another already knows that he can have several.
        if (FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter))
            hero->featureUnlocked->UnlockFeature(FeatureName::SwitchCharacter);
        player_data::SaveSoon();
        onCreated->Dispatch(hero);
        services::SendPlayerProgressionCreateHero(config::CharacterName(hero->groupId),
                                                  int(account->MainCharacterCollectDatas.size()), int(source.Get()));
    }
};

class SelectCharacterCmd : public Command {
    Inject<MainCharacterData> hero;
    Inject<TapToPlaySignal> play;

    void Execute() override {
        // The switch comes before the play signal, so that play goes on with this hero and not
        // with the one before.
        Select(*Service::Get<UserData>(), hero->id);
        player_data::SaveSoon();
        play->Dispatch();
    }
};

void BindRoster(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<LoadCharacterSelectionScreenSignal>().To<LoadCharacterSelectionScreenCmd>();
    commands.Bind<CreateCharacterSignal>().To<CreateCharacterCmd>();
    commands.Bind<SelectCharacterSignal>().To<SelectCharacterCmd>();
}
const app::Feature feature("roster", BindRoster);

}
}
