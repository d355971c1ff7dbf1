#pragma once
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/dungeon/hud/health_bars.h"

// What lies over a duel.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

// One fighter's bar. What he has just lost or gained follows slowly.
class ArenaCharacterHealthBarView : public dungeon::HeroHealthBarView {
    RECORD(ArenaCharacterHealthBarView, dungeon::HeroHealthBarView)
    FIELD(float, duration) = 0.5f;
    FIELD(float, delay) = 0.1f;
    FIELD(Ref<Sprite>, sp_avatar);
    FIELD(Ref<Sprite>, sp_drop);  // his health as it is
    FIELD(Ref<engine::TweenSlider>, TweenSlider);

    void Track(const Ref<MainCharacterData>& data, const Ref<battle::Entity>& fighter);

protected:
    Entries StatusEntries() const override;  // also those of the runes
    void ShowHealth(float fraction) override;

private:
    float curHealth = 0;  // when the slow layer last set out
};

class ArenaInterfaceView : public dungeon::BattleInterfaceView {
    RECORD(ArenaInterfaceView, dungeon::BattleInterfaceView)
    FIELD(Ref<ArenaCharacterHealthBarView>, main);
    FIELD(Ref<ArenaCharacterHealthBarView>, enemy);

    static Ref<ArenaInterfaceView> OfRun();
    void Init();  // builds the controls
    void OnSpawnLeftCharacter(Ref<MainCharacterData> data, Ref<battle::Entity> entity) { main->Track(data, entity); }
    void OnSpawnRightCharacter(Ref<MainCharacterData> data, Ref<battle::Entity> entity) { enemy->Track(data, entity); }

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    double battleTime = 0;
    bool timeSleep = false;  // whether the screen was kept awake before
};

// The banner that calls to fight: it comes in, holds and goes.
class DuelArenaStartWarningContainer : public Component {
    RECORD(DuelArenaStartWarningContainer, Component)
    FIELD(Ref<PlayTween>, playTween);
    FIELD(float, hold) = 2;
    void Play(Callback<> callback);

private:
    static Routine Hold(Ref<DuelArenaStartWarningContainer> self, Callback<> callback);
    void Play(int group, Callback<> onEnd);
};

}
