#pragma once
#include "game/dungeon/stages/environment.h"

// What wins a stage, and what loses it. Goals that count kills leave summoned monsters out.
namespace dungeon {

class DefaultStage;

class Goal : public StagePart {
public:
    virtual void OnAddedToStage(const Ref<DefaultStage>&) {}
    virtual void Update(float dt) = 0;
    virtual bool IsAchieved() const = 0;
    virtual std::string Reason() const = 0;  // how far it has come, for developers
};

// So many kills since its first update.
class KillAllEnemyGoal : public Goal {
public:
    explicit KillAllEnemyGoal(Ref<Environment> environment) : KillAllEnemyGoal(0, std::move(environment)) {}
    KillAllEnemyGoal(int enemyCount, Ref<Environment> environment);
    void SetCookies(const Cookies& cookies) override { enemyCount = NumberAt<int>(cookies, 0); }
    void Update(float dt) override;
    bool IsAchieved() const override { return recognized >= enemyCount; }
    std::string Reason() const override;
    std::string ToString() const override;

protected:
    virtual bool Recognize(const Monster&) const { return true; }
    int enemyCount, recognized = 0;

private:
    Ref<Environment> environment;
    std::optional<float> since;
    std::size_t seen = 0;
};

// So many kills of one monster id since its first update.
class KillEnemyOfSpecificIdGoal : public KillAllEnemyGoal {
public:
    explicit KillEnemyOfSpecificIdGoal(Ref<Environment> environment) : KillAllEnemyGoal(std::move(environment)) {}
    void SetCookies(const Cookies& cookies) override;
    void Update(float dt) override;
    std::string Reason() const override;
    std::string ToString() const override { return ClassName(); }

private:
    bool Recognize(const Monster& monster) const override;
    std::string enemyId;
};

// Every challenge has finished and nothing beatable lives, summoned monsters included.
class KillAllEnemyGoal2 : public Goal {
public:
    explicit KillAllEnemyGoal2(Ref<Environment> environment);
    void OnAddedToStage(const Ref<DefaultStage>& to) override;
    void Update(float dt) override;
    bool IsAchieved() const override { return achieved; }
    std::string Reason() const override;

private:
    Ref<Environment> environment;
    Ref<DefaultStage> stage;
    bool achieved = false;
};

// So many kills of one type. Those of one moment count as one, and so do all from before its stage.
class KillSpecificTypeOfEnemyGoal : public Goal {
public:
    explicit KillSpecificTypeOfEnemyGoal(Ref<Environment> environment)
        : KillSpecificTypeOfEnemyGoal(MonsterType::Undefined, 0, std::move(environment)) {}
    KillSpecificTypeOfEnemyGoal(MonsterType monsterType, int killCountRequirement, Ref<Environment> environment);
    void SetCookies(const Cookies& cookies) override;
    void Update(float dt) override;
    bool IsAchieved() const override { return killCountSoFar >= killCountRequirement; }
    std::string Reason() const override;
    std::string ToString() const override;

private:
    MonsterType monsterType;
    int killCountRequirement, killCountSoFar = 0;
    Ref<Environment> environment;
    float lastTimeCheck = 0;
};

// Achieved until so many seconds of the dungeon have passed. No table can name it.
class CountDownToZeroGoal : public Goal {
public:
    CountDownToZeroGoal(float startNumberOfSecond, Ref<Environment> environment);
    void Update(float dt) override;
    bool IsAchieved() const override { return secondsLeft >= 0; }
    std::string Reason() const override { return "unknown"; }

private:
    float secondsLeft, lastTime = 0;
    Ref<Environment> environment;
};

class LosingCondition : public StagePart {
public:
    virtual void Update(float /*dt*/) {}
    virtual bool IsMet() const = 0;
};

// So many seconds after its first update, and for good.
class CountdownTimerLosingCondition : public LosingCondition {
public:
    explicit CountdownTimerLosingCondition(Ref<Environment> environment)
        : CountdownTimerLosingCondition(0, std::move(environment)) {}
    CountdownTimerLosingCondition(float seconds, Ref<Environment> environment);
    void SetCookies(const Cookies& cookies) override { seconds = NumberAt<float>(cookies, 0); }
    void Update(float dt) override;
    bool IsMet() const override { return seconds < 0; }
    std::string ToString() const override;

private:
    float seconds;
    Ref<Environment> environment;
    std::optional<float> lastTime;
};

class HeroDeadLosingCondition : public LosingCondition {
public:
    explicit HeroDeadLosingCondition(const Ref<Environment>& environment);
    explicit HeroDeadLosingCondition(Ref<Character> character);
    bool IsMet() const override { return character->IsDead(); }

private:
    Ref<Character> character;
};

}
