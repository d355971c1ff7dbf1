#pragma once
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/star_chests.h"

// Chests that open with the stars of one map in one difficulty.
namespace lobby {
using namespace engine;

// Any that can be opened, of those that count.
bool HasStarChestToOpen(const std::function<bool(const config::ScenarioStarChestRewardInfo&)>& counts);

class OpenStarChestSignal : public Signal<Ref<config::ScenarioStarChestRewardInfo>> {};
class OnOpenStarChestSuccessSignal : public Signal<> {};
class ShowStarChestRewardPopupSignal : public Signal<Ref<config::MapInfo>, config::ScenarioDifficulty> {};

// One chest of the bar. It tells what is in it until it can be opened, and afterwards.
class StarChestProgressChestView : public Component {
    RECORD(StarChestProgressChestView, Component)
    FIELD(Ref<Sprite>, sp_chest);  // with a tween of its place and one of its rotation
    FIELD(Ref<Label>, lb_starRequire);
    FIELD(Ref<GameObject>, btn_click);

    void Show(int number, const Ref<config::ScenarioStarChestRewardInfo>& chest, const Ref<config::MapInfo>& map);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void Open();
    void Shake(bool on);

    Ref<config::ScenarioStarChestRewardInfo> rewardInfo;
    Ref<config::MapInfo> mapInfo;
    Ref<GameObject> fx;
    int place = 0;  // along the bar
    bool canOpen = false;
};

// The stars of the map that is shown, and its chests along them.
class StarChestProgressContainer : public View {
    RECORD(StarChestProgressContainer, View)
    FIELD(Ref<Label>, lb_star);
    FIELD(Ref<ProgressBar>, Progress);
    FIELD(std::vector<Ref<StarChestProgressChestView>>, chest);

    void Show(const Ref<config::MapInfo>& map, config::ScenarioDifficulty difficulty);
    void UpdateData();

private:
    void UpdateChest();

    Ref<config::MapInfo> mapInfo;
    config::ScenarioDifficulty difficulty = config::ScenarioDifficulty::NORMAL;
};

}
