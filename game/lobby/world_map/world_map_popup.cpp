#include "game/lobby/world_map/world_map_popup.h"
#include "engine/scene/mediator_of.h"
#include "game/analytics/metric.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_popup.h"
#include "game/bag/rewards/chest_popup.h"
#include "game/doors/arrival.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/lead_to.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/mastery_signals.h"
#include "game/doors/resource_bar.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/heroes/skills/skill_manager.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/world_map_utils.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/screens.h"
#include "game/ui_services/sound_manager.h"

namespace lobby {
namespace {

using namespace ui_services;
using config::ScenarioDifficulty;
using tutorial::TutorialKey;

class ShowWorldmapPopupCmd : public BaseShowPopupCmd {
    Inject<ShowWorldmapParameter> Parameter;

    void Execute() override {
        ShowInMainScene({this, &ShowWorldmapPopupCmd::Show}, Parameter.Get().enableInterstitialAds);
        services::Metric::Get()->Finish(services::MetricName::GeneralEnterWorldMap, Time::Now());
    }

    void Show() { GetInstance<WorldmapPopup>("GUIPrefabs/WorldMap/WorldmapPopup", PopupCamera::UI_2)->Show(Parameter); }
};

class WorldMapPopupMediator : public MediatorOf<WorldmapPopup> {
    RECORD(WorldMapPopupMediator, Mediator)
    void OnRegister() override {
        Listen<ReshowWorldMapSignal>(&WorldmapPopup::ReShow);
        Listen<ChangeScenarioDifficultySignal>(&WorldmapPopup::ChangeDifficulty);
    }
};

void BindWorldMap(Context& context) {
    context.commandBinder->Bind<ShowWorldmapPopupSignal>().To<ShowWorldmapPopupCmd>();
    context.mediationBinder->Bind<WorldmapPopup>().To<WorldMapPopupMediator>();
}

const Registered<WorldmapPopup> registered;
const app::Feature feature("world map", BindWorldMap);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<WorldmapPopup>();
    popups.SetAutoBack<WorldmapPopup>(Screens::By<ShowMainScenePopupSignal>());
    popups.AddToBackPrePopupSystem<items::EquipmentPopup, WorldmapPopup>(Screens::By<ReshowWorldMapSignal>());
    popups.AddToBackPrePopupSystem<MasteryPopup, WorldmapPopup>(Screens::By<ReshowWorldMapSignal>());
    popups.AddToBackPrePopupSystem<SkillManagerPopup, WorldmapPopup>(Screens::By<ReshowWorldMapSignal>());
    popups.AddToBackPrePopupSystem<items::ChestPopup, WorldmapPopup>(Screens::By<ReshowWorldMapSignal>());
});

}

void WorldmapPopup::OnCreate() {
    BasePopup::OnCreate();
    userResourcesView =
        InstantiateUserResourcesView(InstantiateUserResourcesParameter(gameObject, UserResourcesLeftCornerType::Back,
                                                                       {this, &WorldmapPopup::BackPopup},
                                                                       LocalizationText::GetString("WORLDMAP_TITLE"))
                                         .SetEnableBorder());
    OnClick(btn_left).Add(this, &WorldmapPopup::MoveLeft);
    OnClick(btn_right).Add(this, &WorldmapPopup::MoveRight);
    OnClick(btn_quickplay).Add(this, &WorldmapPopup::GoToHighestDungeon);
    tutorial::TutAnchorView::Mark(btn_equipment, tutorial::TutAnchorObject::BTN_OPEN_INVENTORY);
    tutorial::TutAnchorView::Mark(btn_skill, tutorial::TutAnchorObject::BTN_SHOW_SKILL);
    tutorial::TutAnchorView::Mark(btn_mastery, tutorial::TutAnchorObject::BTN_OPEN_MASTERY);
    LeadTo<ShowMasteryPopupSignal>(btn_mastery);
    LeadTo<items::ShowEquipmentPopupSignal>(btn_equipment);
    LeadTo<items::ShowChestPopupSignal>(btn_rune);
    LeadTo<ShowSkillTreePopupSignal>(btn_skill);
    app::Service::Get<PopupManager>()->onHidePopup.Add(this, &WorldmapPopup::OnHidePopup);
}

void WorldmapPopup::onEnable() {
    BasePopup::onEnable();
    app::Service::Get<SoundManager>()->playMusic(MusicScene::WORLDMAP);
    AnnounceArrival("worldMap", TutorialKey::SHOW_WORLD_MAP);
}

void WorldmapPopup::OnHidePopup(Ref<BasePopup> popup, bool showAnotherPopup) {
    if (IsUncovered(Ref(this), popup, showAnotherPopup)) TellTutorial(TutorialKey::SHOW_WORLD_MAP);
}

void WorldmapPopup::Show(const ShowWorldmapParameter& parameter) {
    SetActive(true);
    auto dungeon = config::Dungeons()->GetDungeonInfo(parameter.nodeTarget);
    UpdateData(dungeon->mapId, dungeon->GetDifficulty());
    if (parameter.showInfo) app::SignalManager::Get<ShowNodeInfoPopupSignal>()->Dispatch(dungeon->id, true);
}

void WorldmapPopup::ReShow() {
    SetActive(true);
    UpdateData(currentMapId, curDifficulty);
}

void WorldmapPopup::ChangeDifficulty(ScenarioDifficulty difficulty) {
    auto map = player_data::CurrentHero()->worldMapData;
    if (auto node = WorldMapUtils::GetHighestPlayableNode(*map, *config::Dungeons(), difficulty))
        UpdateData(config::Dungeons()->GetMapIdOf(node->nodeId), difficulty);
}

void WorldmapPopup::TurnTo(int mapId) {
    UpdateData(mapId, curDifficulty);
    TellTutorial(TutorialKey::SHOW_WORLD_MAP);
}

// The same lanterns stand for the places of every map, but hints mean those of the first.
void WorldmapPopup::AnchorFirstPlaces(bool isFirstMap) {
    using enum tutorial::TutAnchorObject;
    auto lantern = RegionView->WorldmapNodeViews.begin();
    for (auto kind : {BTN_NODE_1_1, BTN_NODE_1_2, BTN_NODE_1_3})
        tutorial::TutorialTools::SetAnchorObj(kind, isFirstMap ? (*lantern++)->objectClick : Ref<GameObject>());
}

void WorldmapPopup::UpdateData(int mapId, ScenarioDifficulty difficulty) {
    auto map = config::Dungeons()->GetMapInfo(mapId);
    RegionView->Show(map, difficulty);
    StarChestProgress->Show(map, difficulty);
    currentMapId = mapId;
    CurrentDifficultyView->Init(difficulty);
    curDifficulty = difficulty;
    const bool hasPrevious = WorldMapUtils::CanMovePreviousRegion(mapId, difficulty, *config::Dungeons());
    AnchorFirstPlaces(!hasPrevious);
    btn_left->SetActive(hasPrevious);
    btn_right->SetActive(WorldMapUtils::CanMoveNextRegion(mapId, difficulty, *config::Dungeons()));
    auto hasChest = [&](int way) {
        return HasStarChestToOpen(
            [&](auto& chest) { return chest.GetDifficulty() == difficulty && (chest.mapId - mapId) * way > 0; });
    };
    badge_left->SetActive(hasChest(-1));
    badge_right->SetActive(hasChest(1));
    btn_mastery->SetActive(FeatureUtils::IsUnlockFeature(FeatureName::Mastery));
    btn_rune->SetActive(FeatureUtils::IsUnlockFeature(FeatureName::Rune));
}

}
