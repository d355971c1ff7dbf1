/*
 * Plays a fighter's input, movement, clips and skills with flags and clocks, so that a state
 * machine can run with the log as its witness. Each step adds the time passed to the clocks of
 * TestMovement and TestAnimation, and listeners are told when a move or a moment of a clip is due.
 * TestCharacter passes dashes and jumps on to TestMovement, so a TestSkill that moves him sets the
 * same clocks going. The movement and the skills have to be given the same event object if one
 * listener is to hear of both.
 */
#include "game/devtools/harness/test_fighter.h"
#include "engine/core/log.h"
#include "engine/io/input.h"
#include "engine/scene/scenes.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/movement/movement_data.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/entity_environment.h"
#include "game/battle/skills/projectiles/projectile_factory.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"
#include "game/fighters/generic/melee_skill.h"

namespace devtools {
using battle::AnimationMoment;

// ---- Keys

void TestUserInput::Poll() {
    // All presses go before all releases, so a key that goes down and up within one frame ends as
    // released.
    for (auto& key : keys)
        if (key.isHeld ? Input::Held(key.key) : Input::Pressed(key.key)) key.press(*this);
    for (auto& key : keys)
        if (Input::Released(key.key)) key.release(*this);
}

void TestUserInput::EndFrame() {
    // Releases these buttons in each frame, pressed or not, and Poll does so again when the key
    // comes up. A release therefore has to bear a button that is not down.
    for (auto& key : keys)
        if (!key.isHeld) key.release(*this);
}

void TestEvent::Poll() {
    if (!Input::Pressed("Delete")) return;
    Log("Event: be hit");
    NotifyBeHit();
}

// ---- Moving

static constexpr float moveSeconds = 1;

// An object of this name that is already in a scene is used again, so he starts from where it
// stands.
TestMovement::TestMovement(const Ref<TestEvent>& event) : position(Scenes::Find("Position")), event(event) {
    if (!position) position = GameObject::New("Position");
}

void TestMovement::Update(float dt) {
    // Keeps whether a run was asked for since the last step and clears the request. A run lasts
    // only as long as Run is called between steps.
    isRunning = std::exchange(hasRun, false);
    if (isDashing && (dashingElapsed += dt) >= moveSeconds) {
        // The clock and the flag are reset before the listeners are told, so a dash that one of
        // them starts is not wiped out.
        dashingElapsed = 0;
        isDashing = false;
        event->NotifyDashEnd();
        // The jump begins anew after a dash in the air: jump at 0 s, dash at 0.4 s, dash over at
        // 1.4 s, landing at about 2.4 s.
        if (std::exchange(dashWhileJump, false)) isJumping = true;
    }
    if (isJumping && (jumpingElapsed += dt) >= moveSeconds) {
        jumpingElapsed = 0;
        isJumping = false;
        event->NotifyFallEnd();
    }
}

void TestMovement::Run() {
    // Logs the start of a run alone. In the next step isRunning is true and further calls are
    // silent; after a step with no call in between it is false again, and the next run is logged.
    if (!isRunning && !hasRun) Log("Movement: Running");
    hasRun = true;
}

void TestMovement::Dash() {
    Log("Movement: Dashing");
    // A dash already under way keeps its clock, so a second call does not lengthen it.
    isDashing = true;
    if (!std::exchange(isJumping, false)) return;
    dashWhileJump = true;
    jumpingElapsed = 0;
}

float TestMovement::Jump() {
    Log("Movement: Jumping");
    // Breaks off a dash without NotifyDashEnd and starts the full second again, even in the middle
    // of a jump.
    dashingElapsed = jumpingElapsed = 0;
    isDashing = dashWhileJump = false;
    isJumping = true;
    return JumpDuration();
}

void TestMovement::DisplaceBy(const Vector3& displacement) {
    position->SetPosition(position->Position() + displacement);
}

// TestCharacter builds its HeroData from the same three values, so both speak of one hero.
static constexpr int testedGroup = 1, testedSub = 1, topLevel = 100;

TestHero::TestHero() : CharacterJump(nullptr, 1, testedGroup, testedSub, topLevel) {}
void TestHero::FaceOppositeDirection() { Log("Hero: turns round"); }

// ---- Clips

namespace {

// The rows of the table below are found by Clock, so they must keep the order of that enum, and
// the times within a row must rise, because Advance looks at the next one alone.
struct Cue {
    float at;  // seconds
    AnimationMoment moment;
};

// What each animation tells, and when. The last moment ends it.
const std::vector<Cue> cues[] = {
    {{0.3f, AnimationMoment::BeHitAnimationEnd}},
    {{0.15f, AnimationMoment::JumpAnimationEnd}},
    {{0.3f, AnimationMoment::JumpFallAnimationEnd}},
    {{0.15f, AnimationMoment::DashAttack1DamageDealingFrame}, {0.3f, AnimationMoment::DashAttack1AnimationEnd}},
    {{0.25f, AnimationMoment::JumpAttack1DamageDealingFrame},
     {0.5f, AnimationMoment::JumpAttack1ActiveFrameEnd},
     {0.75f, AnimationMoment::JumpAttack1AnimationEnd}},
    {{0.25f, AnimationMoment::ComboAttack1DamageDealingFrame},
     {0.5f, AnimationMoment::ComboAttack1ActiveFrameEnd},
     {0.75f, AnimationMoment::ComboAttack1AnimationEnd}},
    {{0.25f, AnimationMoment::ComboAttack2DamageDealingFrame},
     {0.5f, AnimationMoment::ComboAttack2ActiveFrameEnd},
     {0.75f, AnimationMoment::ComboAttack2AnimationEnd}},
    {{0.25f, AnimationMoment::ComboAttack3DamageDealingFrame},
     {0.5f, AnimationMoment::ComboAttack3ActiveFrameEnd},
     {0.75f, AnimationMoment::ComboAttack3AnimationEnd}},
    {{0.25f, AnimationMoment::ComboAttack4DamageDealingFrame},
     {0.5f, AnimationMoment::ComboAttack4ActiveFrameEnd},
     {0.75f, AnimationMoment::ComboAttack4AnimationEnd}},
};

}

void TestAnimation::Play(const std::string& name, std::optional<Clock> clock) {
    const bool isLoop = name == "RUN" || name == "FALL_LOOP";  // asked for at each step
    if (!isLoop || name != current) Log("Animation: play {}", name);
    current = name;
    // A clock that is running goes on from where it is, and those of other clips are not stopped:
    // the moments of an interrupted clip are still told.
    if (clock) states[*clock].isRunning = true;
}

void TestAnimation::PlayJump(int) {
    Play("JUMP");
    // Unlike Play, this starts the clock from 0 even if it was running. The fall's clock is
    // stopped with it, or the end of an earlier fall would be told during the new jump.
    states[Jump] = {.isRunning = true};
    states[JumpFall] = {};
}

void TestAnimation::PlayBeHit() {
    Log("Play BeHit animation");
    current = "BE_HIT";
    // A hit during a hit does not prolong it: with hits at 0 s and 0.2 s the end is told at 0.3 s.
    states[BeHit].isRunning = true;
}

// The end of the spawn is told in every step from then on, so that a late listener still hears of it.
void TestAnimation::Update(float dt) {
    constexpr float spawnSeconds = 0.3f;
    if ((spawnElapsed += dt) >= spawnSeconds) Listeners(AnimationMoment::SpawnAnimationEnd)();
    // A clock that a listener starts is advanced in this same step if it comes later in the enum,
    // and otherwise from the next step on.
    for (int clock = 0; clock < ClockCount; ++clock)
        if (states[std::size_t(clock)].isRunning) Advance(Clock(clock), dt);
}

// A long step can bring several moments. The last one finds the clock at rest.
void TestAnimation::Advance(Clock clock, float dt) {
    const auto& moments = cues[clock];
    State& state = states[clock];
    state.elapsed += dt;
    // A step of 0.6 s into the first combo attack tells the moments at 0.25 s and 0.5 s; one of
    // 0.2 s more brings 0.8 s and tells the end at 0.75 s.
    while (state.isRunning && state.elapsed >= moments[state.told].at) {
        const AnimationMoment moment = moments[state.told++].moment;
        // Reset before the listeners are called, so that one who plays the same clip again starts
        // it from 0 instead of having it cleared afterwards.
        if (state.told == moments.size()) state = {};
        Listeners(moment)();
    }
}

// ---- Skills

TestCharacter::TestCharacter(const Ref<battle::SkillFactory>& factory, const Ref<battle::Animation>& animation,
                             const Ref<TestMovement>& movement)
    : DefaultSkillCharacter(
          factory, {.animation = animation,
                    .heroData = Make<config::HeroData>(testedGroup, testedSub, topLevel, config::GetConfigManager())}),
      movement(movement) {}

namespace {

class TestSkill : public battle::DefaultMeleeSkill {
public:
    using DefaultMeleeSkill::DefaultMeleeSkill;
    void OnCast(const Ref<battle::Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        // The move comes at once with the cast, not at its event frame. With both kinds the jump
        // wins, since TestMovement ends the dash when it jumps.
        if (Has(battle::EventType::Move)) caster->Dash({}, {.isInvokedFromEventFrame = true, .isFromUserInput = true});
        if (Has(battle::EventType::Jump)) caster->Jump({}, {.isFromSignatureSkill = true});
    }

private:
    bool Has(battle::EventType type) const { return !skillConfig->FindAllEventFrameConfigsOf(type).empty(); }
};

}

TestSkillFactory::TestSkillFactory(battle::SkillConfigs skillConfigs, const Ref<battle::CharacterEvent>& event)
    : skillConfigs(std::move(skillConfigs)), event(event) {}

Ref<battle::Skill> TestSkillFactory::Create(const std::string& skillId) {
    // An id that is not found falls back to the first config, so the list must hold at least one.
    auto config = std::ranges::find(skillConfigs, skillId, [](auto& skill) { return skill->skillStatsId; });
    // Each skill gets a world and effects of its own and shares just the event with the others.
    auto world = Make<battle::EntityWorld>();
    auto effects = Make<battle::EffectPool>();
    return Make<TestSkill>(battle::Dependencies{
        .skillData = {.scalePower = 1,
                      .skillPower = 1,
                      .isActiveSkill = true,
                      .skillConfig = config == skillConfigs.end() ? skillConfigs.at(0) : *config},
        .projectileFactory = Make<battle::ProjectileFactory>(Make<battle::DefaultCollision>(), effects),
        .entityWorld = world,
        .environment = Make<battle::EntityEnvironment>(world, effects, nullptr),
        .characterEvent = event,
    });
}

}
