#pragma once
#include "game/battle/movement/movement_data.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/projectile.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/modifiers/modifier.h"
#include "tests/unit/stage.h"

// Skills without a battle: fighters that go at once where they are told, and a diary of all else that is asked.
namespace battle::puppets {

using Diary = std::vector<std::string>;

// The diary is held by reference and has to outlive the puppet.
struct Puppet : Character {
    Puppet(Ref<battle::SkillFactory> factory, Diary& diary, int id, std::string group, float x)
        : Character(std::move(factory)), diary(diary), id(id), group(std::move(group)), position(x, 0) {}

    int Id() const override { return id; }
    const std::string& Group() const override { return group; }
    Ref<config::AbsHeroData> HeroData() const override { return {}; }
    Ref<GameObject> SceneObject() const override { return object; }
    CharacterState State() const override { return state; }
    void ChangeToState(CharacterState to) override { state = to; }
    void LeaveSkillState() override {}
    Vector3 Position() const override { return position; }
    Vector3 TorsoPosition() const override { return position; }
    // Facing and heading are kept apart: turning the face doesn't change where a dash or jump
    // goes.
    float FacingDirection() const override { return facing; }
    bool IsOnGround() const override { return grounded; }
    bool IsInTheAir() const override { return !grounded; }
    void Dash(const DashData& dash, const DashOrigin&) override {
        // Only noted, the puppet stays where it is. The distance carries the sign of the heading:
        // 2.5 to the left in 0.2 seconds reads "dash -2.5 in 0.20".
        diary.push_back(fmt::format("dash {} in {:.2f}{}", dash.dashDistance * heading, dash.dashDuration,
                                    dash.backward ? " backward" : ""));
    }
    void StopDash() override { diary.push_back("stop dash"); }
    void Jump(const JumpData& jump, const JumpManner&) override {
        diary.push_back(fmt::format("jump {} high {}", jump.jumpDistance * heading, jump.jumpHeight));
    }
    void InterruptJump() override { diary.push_back("cut jump"); }
    // Displacement does take effect at once and leaves no line in the diary, so tests read the
    // position itself.
    void DisplaceBy(Vector3 by) override { position += by; }
    void SetPosition(Vector3 to) override { position = to; }
    void SetMovingDirectionToLeft() override { heading = -1; }
    void SetMovingDirectionToRight() override { heading = 1; }
    void SetFacingDirectionToLeft() override { facing = -1; }
    void SetFacingDirectionToRight() override { facing = 1; }
    // The name is stored first and then noted, so the current animation is the last one played.
    // Queued animations are dropped.
    void PlayAnimation(const std::string& name) override { diary.push_back(animation = name); }
    void QueueAnimation(const std::string&) override {}
    bool IsCanPlayAnimationRunInTheAir() const override { return false; }
    std::string CurrentAnimationName() const override { return animation; }
    std::vector<std::string> CurrentAnimationNames() const override { return {animation}; }
    // Every animation lasts 2 seconds, known or not, so timings in tests don't depend on assets.
    float AnimationDuration(const std::string&) const override { return 2; }
    void FreezeAnimation(int) override {}
    void PauseAnimation() override {}
    void UnpauseAnimation() override {}
    void SkipFramesOfCurrentPlayingAnimation(int) override {}
    void JumpToFrame(int) override {}
    void AddAnimationSpeed(const std::string&, float) override {}
    void AdjustCurrentAnimationSpeed(float) override {}
    void AdjustAllAnimationSpeed(float) override {}
    void SetAnimationSpeed(float to) override { animationSpeed = to; }
    float GetAnimationSpeed() const override { return animationSpeed; }
    void TurnVisibility(bool) override {}
    void TurnParticles(bool) override {}

    Diary& diary;
    int id;
    std::string group, animation = "Idle";
    Vector3 position;
    float facing = 1, heading = 1, animationSpeed = 1;
    bool grounded = true, dead = false;
    CharacterState state = CharacterState::Default;
    Ref<GameObject> object = GameObject::New("Puppet");
};

// A map from -10 to 10.
struct Backdrop : Environment {
    explicit Backdrop(Diary& diary) : diary(diary) {}

    // Keeps the puppets that pass the filter and stand inside the area, in the order they entered.
    Characters Find(const Ref<Character>& subject, FindingFilters filter, FunctionRef<bool(Vector3)> inside) const {
        Characters found;
        for (const Ref<Puppet>& puppet : puppets) {
            // Whoever shares the subject's group is an ally, and that includes the subject.
            // ExcludeAllies therefore drops the subject too, even without ExcludeMe.
            bool out = filter.Has(puppet->group == subject->Group() ? FindingFilter::ExcludeAllies
                                                                    : FindingFilter::ExcludeEnemies) ||
                       (filter.Has(FindingFilter::ExcludeMe) && puppet == subject) ||
                       (filter.Has(FindingFilter::ExcludeDead) && puppet->dead);
            if (!out && inside(puppet->position)) found.push_back(puppet);
        }
        return found;
    }
    Characters FindNearbyCharacters(const Ref<Character>& subject, Vector3 offset, float distance,
                                    FindingFilters filter) override {
        // Measured from the subject's position plus the offset, and a puppet exactly at the
        // distance still counts.
        return Find(subject, filter,
                    [&](Vector3 at) { return Distance(at, subject->Position() + offset) <= distance; });
    }
    Characters FindCharactersWithIn(const Ref<Character>& subject, Vector3 center, Vector2 size,
                                    FindingFilters filter) override {
        // Only the width matters, height is ignored. A width of 4 around x = 1 takes in -1 to 3,
        // both ends included. The subject serves only to tell friend from foe.
        return Find(subject, filter, [&](Vector3 at) { return std::abs(at.x - center.x) <= size.x / 2; });
    }
    float MostLeftOfMap() override { return -10; }
    float MostRightOfMap() override { return 10; }
    float CeilOfMap() override { return 10; }
    float GroundOfMap(float) override { return 0; }
    void PlayCameraFx(const Ref<Character>&, const Ref<EventFrame>&) override {}
    // The event has to carry a sound, since its path is read without a check.
    void PlaySfx(const Ref<EventFrame>& ef) override { diary.push_back(ef->sfx->path); }
    void PlayLoop(const std::string& path) override { diary.push_back("loop " + path); }
    void FadeoutSfx(const std::string& path, float) override { diary.push_back("fade " + path); }
    Ref<GameObject> ObtainSceneObject(const Ref<GameObject>& asset) override {
        // The copy keeps the asset untouched, and the list holds on to it so that a test can
        // inspect what was spawned.
        return effects.emplace_back(Copy(asset));
    }
    Ref<GameObject> ObtainSceneObject(const std::string&) override { return {}; }
    Ref<GameObject> ObtainSceneObject(const std::string&, const Ref<GameObject>&) override { return {}; }
    // Recycling is only noted. The object stays in the list of effects.
    void RecycleVfx(const Ref<GameObject>& vfx) override { diary.push_back("recycle " + vfx->name); }
    ViewPortBoundary ViewPortBoundaryInWorldPosition() override { return {}; }
    void StopCameraFromTrackingTargets() override {}
    void StartCameraToTrackPosition(Vector2) override {}
    void StartCameraToTrackEntity(int) override {}
    void CinematicControl(const Ref<CinematicCameraControl>&) override {}
    void StopCameraFromTrackingOnYAxis() override {}
    void StartCameraToTrackingOnYAxis() override {}
    bool IsHoldingAttack() override { return false; }

    Diary& diary;
    std::vector<Ref<Puppet>> puppets;
    std::vector<Ref<GameObject>> effects;
};

// A modifier that does nothing but last.
struct Mark : Modifier {
    Mark(ModifierType type, bool buff, float left = 99) : type(type), buff(buff), left(left) {}
    ModifierType Type() const override { return type; }
    bool IsBuff() const override { return buff; }
    // The same number as the time remaining, so the duration shrinks as the mark runs down.
    float Duration() const override { return left; }
    float TimeRemaining() const override { return left; }
    void OnAttach(const Ref<Character>&) override {}
    void Update(float dt) override { left -= dt; }
    // Zero already counts as finished: a mark with 1 second left is done after two updates of 0.5.
    bool IsFinish() const override { return left <= 0; }
    // Endings are appended, not overwritten, so the text shows which calls came, in what order and
    // how often.
    void OnBeReplaced(const Ref<Character>&) override { end += "replaced"; }
    void OnDetach(const Ref<Character>&) override {
        end += "detached";
        onDetach();
    }

    ModifierType type;
    bool buff;
    float left;
    std::string end;
    Callback<> onDetach;
};

struct MarkFactory : BuffFactory {
    Ref<Modifier> Create(const Ref<EventFrame>&, const Ref<Character>&, const Ref<Character>&) override {
        // Whatever the event asks for, the result is a new attack buff with the default 99
        // seconds.
        return Make<Mark>(ModifierType::Attack, true);
    }
};

// Launches the projectiles it is handed and notes what they report.
struct ScriptedSkill : Skill {
    ScriptedSkill(const Ref<Backdrop>& backdrop, Ref<MonsterSpawner> spawner, Config config)
        : Skill(Make<MarkFactory>(), backdrop, std::move(spawner), config), diary(backdrop->diary) {}

    std::array<float, 2> InputIgnoreWindow() const override { return {}; }
    // Gives a test a place to act in the middle of a cast, at the moment an effect event comes up.
    void PlayVfx(const Ref<EventFrame>&) override { onVfx(); }
    // Event frames yield no projectiles in this skill.
    Projectiles LaunchProjectiles(const Ref<EventFrame>&) override { return {}; }
    Vector3 TargetPosition(bool) override { return aim; }
    // Worked out anew from where the caster stands at the time, so it follows a caster who moves
    // while the aim stays put.
    Vector3 DirectionTowardTarget(bool) override { return (aim - Caster()->Position()).Normalized(); }
    void OnUpdate(float) override { ++steps; }
    void OnFinish(const Ref<Character>&) override { ++finishes; }
    void OnProjectileHitObstacles(const Ref<Projectile>&, const Obstacles&) override {}
    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>&, const Characters& targets) override {
        // Counts targets and not calls: one first hit on three characters adds 3.
        firstHits += int(targets.size());
    }
    void OnProjectileHitTargets(const Ref<Projectile>& projectile, const Characters& targets) override {
        // One line for each target, stamped with the skill's elapsed time, such as "0.04: box 1
        // hits 2". The callback below runs once per call, after all the lines are written.
        for (const Ref<Character>& target : targets)
            diary.push_back(fmt::format("{:.2f}: box {} hits {}", Elapsed(), projectile->GetHitboxId(), target->Id()));
        onHit();
    }

    Diary& diary;
    Vector3 aim;
    int steps = 0, finishes = 0, firstHits = 0;
    Callback<> onVfx, onHit;
};

struct PuppetStage : Stage {
    struct Prompter : SkillFactory {
        // The id is ignored and the prepared skill is moved out, so next has to be set again
        // before another cast.
        Ref<Skill> Create(const std::string&) override { return std::move(next); }
        Ref<Skill> next;
    };

    Ref<Puppet> Enter(const char* group, float x) {
        // The id is the number of puppets already there, so the hero gets 0 and the next to enter
        // gets 1.
        return backdrop->puppets.emplace_back(Make<Puppet>(prompter, diary, int(backdrop->puppets.size()), group, x));
    }
    Ref<ScriptedSkill> Play(const std::vector<Ref<EventFrame>>& frames, Skill::Config config = {10, 10},
                            const std::string& id = "skill") {
        auto skill = Make<ScriptedSkill>(backdrop, spawner, config);
        for (const Ref<EventFrame>& frame : frames) skill->AddEventFrame(frame);
        // The factory hands out whatever is here, so this has to come before the cast.
        prompter->next = skill;
        hero->AddSkillCastingRequirement(id, hero->GetSkillCastingRequirement(id));
        hero->CastSkill(id);
        return skill;
    }
    // Each step is 0.02 seconds, so five make a tenth of a second. Other puppets are not updated.
    void Step(int steps = 1) {
        while (steps-- > 0) hero->Update(0.02f);
    }
    // Empties the diary as it returns it, so each call yields only the lines since the last one.
    Diary Written() { return std::exchange(diary, {}); }

    // Member order matters: the diary comes first because the others refer to it, and the hero
    // last because Enter needs both the factory and the backdrop.
    Diary diary;
    Ref<Prompter> prompter = Make<Prompter>();
    Ref<Backdrop> backdrop = Make<Backdrop>(diary);
    Ref<MonsterSpawner> spawner = Make<DoNothingMonsterSpawner>();
    Ref<Puppet> hero = Enter("heroes", 0);
};

}
