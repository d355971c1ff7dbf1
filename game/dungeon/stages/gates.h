#pragma once
#include "game/dungeon/stages/environment.h"

namespace dungeon {

// Bars the way to the next stage, opens when its own is won, and is sealed behind the hero.
class Gate : public StagePart {
public:
    void Open();   // raises once it is sealed
    void Close();  // raises once it is sealed
    void Seal() { sealed_ = true; }
    bool IsSealed() const { return sealed_; }

    virtual void Update(float dt) = 0;
    virtual bool IsOpened() const = 0;
    virtual bool IsClosed() const = 0;
    virtual bool IsOpening() const = 0;
    virtual bool IsClosing() const = 0;

protected:
    virtual void OnOpen() = 0;
    virtual void OnClose() = 0;

private:
    bool sealed_ = false;
};

// Opens and closes with its next update; what takes time is the effect.
class DefaultGate : public Gate {
public:
    DefaultGate(int gateId, Ref<Environment> environment);
    void Update(float dt) override;
    bool IsOpened() const override { return state == State::Opened; }
    bool IsClosed() const override { return state == State::Closed; }
    bool IsOpening() const override { return state == State::Opening; }
    bool IsClosing() const override { return state == State::Closing; }

private:
    enum class State { Closed, Opening, Opened, Closing };
    void OnOpen() override { state = State::Opening; }
    void OnClose() override { state = State::Closing; }
    void PlayOpening();
    void PlayClosing();
    void Hide();
    Ref<GameObject> GateObject() const { return environment->GetGateById(gateId); }

    int gateId;
    Ref<Environment> environment;
    State state = State::Closed;
    Ref<GameObject> fxIdle;
};

// Says when the next stage begins. It is activated with the stage before its gate, and updated once that is open.
class StageActivator : public StagePart {
public:
    virtual void Activate() {}
    virtual void Update(float /*dt*/) {}
    virtual bool IsActive() const { return actived; }
    virtual void Deactivate() {}

protected:
    bool actived = false;
};

// When the hero has passed the x of its cookie.
class HeroPositionStageActivator : public StageActivator {
public:
    explicit HeroPositionStageActivator(const Ref<Environment>& environment)
        : environment(Required(environment, "environment")) {}
    void SetCookies(const Cookies& cookies) override { activationX = NumberAt<float>(cookies, 0); }
    void Update(float dt) override;

private:
    Ref<Environment> environment;
    float activationX = 0;
};

// After the pause between two rounds of the daily challenge.
class ChallengeTimerStageActivator : public StageActivator {
public:
    explicit ChallengeTimerStageActivator(const Ref<Environment>&) {}
    void SetCookies(const Cookies& cookies) override;
    void Update(float dt) override;

private:
    float duration = 5, elapsed = 0;
};

class OnSelectChallengeBuffCompletedSignal : public Signal<> {};  // of the application

// When the player has chosen his buff in the daily challenge.
class ChallengeLevelUpStageActivator : public StageActivator {
public:
    explicit ChallengeLevelUpStageActivator(const Ref<Environment>&) {}
    void Activate() override;
    void Deactivate() override;
    void OnBuffSelected();
};

}
