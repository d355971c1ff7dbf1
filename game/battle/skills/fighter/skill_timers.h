#pragma once
#include "engine/core/callback.h"
#include "engine/core/describe.h"

// Aids for skill classes. They run on the skill's own clock, so they stop when it stops.
namespace battle {
using namespace engine;

class Character;

// Calls back once, in the update that reaches the wait.
class VornWaitForSeconds {
public:
    VornWaitForSeconds(float waitTimeInSeconds, Callback<> callback)
        : waitTimeInSeconds(waitTimeInSeconds), callback(std::move(callback)) {}
    void Update(float dt);

private:
    float waitTimeInSeconds;
    Callback<> callback;
    float elapsed = 0;
    bool finish = false;
};

struct SkillAnimationConfig {
    RECORD(SkillAnimationConfig)
    FIELD(float, startLoopTime) = 0;  // seconds after the cast
    FIELD(float, recoveryTime) = 0;
    FIELD(std::string, animLoop);
    FIELD(std::string, animRecovery);
};

// Leads the caster from his start-up clip through a loop to his recovery.
class SkillAnimationController {
public:
    SkillAnimationController(SkillAnimationConfig animConfig, Ref<Character> character)
        : animConfig(std::move(animConfig)), character(std::move(character)) {}
    void Update(float dt);

private:
    enum class State { Startup, Loop, Recovery };
    SkillAnimationConfig animConfig;
    Ref<Character> character;
    State state = State::Startup;
    float elapsed = 0;
};

}
