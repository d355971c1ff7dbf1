/*
 * Declares the popup that shows the campaign one map at a time. The id and difficulty kept in its
 * private fields say what is on screen, and both arrows work from that id through one shared
 * turning method.
 */
#pragma once
#include "game/doors/world_map_signals.h"
#include "game/lobby/world_map/difficulty_views.h"
#include "game/lobby/world_map/node_views.h"
#include "game/lobby/world_map/star_chests.h"
#include "game/ui_services/popup.h"

namespace lobby {

// A declaration is enough here because the popup holds only a Ref to it; code that uses its
// members needs the full header.
class UserResourcesView;

// The campaign, one map of one difficulty at a time.
class WorldmapPopup : public ui_services::BasePopup {
    RECORD(WorldmapPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_left);
    FIELD(Ref<GameObject>, btn_right);
    FIELD(Ref<GameObject>, badge_left);  // a star chest can be opened on a map that way
    FIELD(Ref<GameObject>, badge_right);
    FIELD(Ref<GameObject>, btn_quickplay);
    FIELD(Ref<GameObject>, btn_equipment);
    FIELD(Ref<GameObject>, btn_skill);
    FIELD(Ref<GameObject>, btn_rune);
    FIELD(Ref<GameObject>, btn_mastery);
    FIELD(Ref<WorldmapRegionView>, RegionView);
    FIELD(Ref<StarChestProgressContainer>, StarChestProgress);
    FIELD(Ref<lobby::CurrentDifficultyView>, CurrentDifficultyView);

    void Show(const ShowWorldmapParameter& parameter);
    void ReShow();
    void ChangeDifficulty(config::ScenarioDifficulty difficulty);  // on the map that the hero has reached there
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override;
    void onEnable() override;

private:
    void UpdateData(int mapId, config::ScenarioDifficulty difficulty);
    void AnchorFirstPlaces(bool isFirstMap);
    void TurnTo(int mapId);
    // Plain arithmetic without a range test: from map 3 this asks TurnTo for map 2 and MoveRight
    // for map 4.
    void MoveLeft() { TurnTo(currentMapId - 1); }
    void MoveRight() { TurnTo(currentMapId + 1); }
    void GoToHighestDungeon() { Show({ShowWorldMapType::HighestNode, {.showInfo = true}}); }
    void OnHidePopup(Ref<BasePopup> popup, bool showAnotherPopup);

    Ref<UserResourcesView> userResourcesView;
    // Both arrows count from this id, so it must match the map on screen before either is used.
    int currentMapId = 0;
    config::ScenarioDifficulty curDifficulty = config::ScenarioDifficulty::NORMAL;
};

}
