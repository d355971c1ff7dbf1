#pragma once
#include "engine/scene/context.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

namespace player_data {
class ItemInfo;
}

namespace battle {
class IDungeonInterfaceLogic;
}

namespace dungeon {
using namespace engine;
using namespace battle;

class DungeonObjectiveView;
class DungeonStageLosingConditionView;

// The banner that names the place as a run begins.
class DungeonStartWarningContainer : public Component {
    RECORD(DungeonStartWarningContainer, Component)
    FIELD(Ref<Label>, lb_mainText);
    FIELD(Ref<Label>, lb_subText);
    FIELD(Ref<TweenAlpha>, tweenShow);
    FIELD(Ref<TweenAlpha>, tweenHide);

    void Show(std::string mainText, std::string subText);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;
};

// Switches the hero's own mind on and off. While it plays for him, the screen stays awake.
class ButtonAutoPlayView : public Component {
    RECORD(ButtonAutoPlayView, Component)
    FIELD(Ref<Sprite>, sp_bg);
    void DisableSleep(bool disable);

protected:
    void OnCreate() override;
    void OnEnable() override { ShowPlaying(true); }
    void OnDestroy() override { DisableSleep(false); }

private:
    void Click();
    void ShowPlaying(bool on);

    Ref<GameObject> fx;
    bool wasKeptAwake = false;
};

// A developer's button, which raises the hero's own corpse where he stands.
class ButtonAutoSkillView : public Component {
    RECORD(ButtonAutoSkillView, Component)
protected:
    void OnCreate() override;

private:
    void Click();
};

class PickupItemView : public Component {
    RECORD(PickupItemView, Component)
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<Sprite>, sp_icon);

    void Show(const player_data::ItemInfo& itemInfo);  // only equipment changes the picture
    void Hide() { gameObject->SetActive(false); }
};

// What lies over any battle: a clock, the controls and the pause, which also the back key brings, and putting the game
// away or turning to another window.
class BattleInterfaceView : public View {
    RECORD(BattleInterfaceView, View)
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<GameObject>, btn_pause);
    FIELD(Ref<ButtonAutoPlayView>, buttonAutoPlayView);

    void Pause();  // not once the run is won or lost

protected:
    void OnCreate() override;
    void OnFrame() override;
    static Ref<GameObject> AddControls(const char* path, const Ref<GameObject>& container);

private:
    bool hasPausedForAbsence = false;  // once for each, as soon as the battle can be paused
    bool IsSeen() const;
    bool CanBePaused() const;
    void ListenPause();
    void ListenBack();
};

// The interface of a dungeon.
class DungeonInterfaceView : public BattleInterfaceView {
    RECORD(DungeonInterfaceView, BattleInterfaceView)
    FIELD(Ref<GameObject>, mainCharacterInfoContainer);
    FIELD(Ref<GameObject>, bossInfoContainer);
    FIELD(Ref<GameObject>, objectiveContainer);
    FIELD(Ref<GameObject>, startContainer);
    FIELD(Ref<GameObject>, topRightContainer);
    FIELD(Ref<GameObject>, inputContainer);
    FIELD(Ref<Label>, lb_node);
    FIELD(Ref<Label>, lb_stage);
    FIELD(Ref<Widget>, wg_info);  // it fades once it has been read
    FIELD(Ref<ButtonAutoSkillView>, buttonAutoSkillView);

    void Init(const Ref<IDungeonInterfaceLogic>& interfaceLogic);  // builds its parts
    void AddPotionButton();
    void OnStartDungeon();
    void OnEnterStage();  // or a wave

    void HideMainCharacterInfo(bool hide) { mainCharacterInfoContainer->SetActive(!hide); }
    void HideObjective(bool hide) { objectiveContainer->SetActive(!hide); }
    void HideStageInfo(bool hide);  // with the clock
    void DisableTopRightContainer() { topRightContainer->SetActive(false); }

    Ref<DungeonObjectiveView> dungeonObjectiveView;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void MakeRoomForCountdown();
    void FadeTitle();
    void StepAside();  // the last blow has the picture to itself

    Ref<IDungeonInterfaceLogic> dungeonInterfaceLogic;
    Ref<DungeonStartWarningContainer> startWarningContainer;
    Ref<DungeonStageLosingConditionView> countdown;
    float titleTime = 0;
    bool isDecided = false;
};

}
