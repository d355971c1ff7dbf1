#pragma once
#include "engine/core/dictionary.h"
#include "engine/scene/scene.h"
#include "game/battle/terms/character_state.h"
#include "game/battle/terms/damage_terms.h"
#include "game/battle/terms/modifier_type.h"

namespace config {
class AbsHeroData;
}

namespace battle {
using namespace engine;

class Modifier;
class Skill;
class SkillCastingRequirement;
class SkillFactory;
struct DashData;
struct JumpData;

// A cast that its cooldown or a condition forbids.
class SkillCastingRequirementException : public Error {
public:
    explicit SkillCastingRequirementException(std::string message)
        : Error(ErrorKind::InvalidOperation, std::move(message)) {}
};

// Where a dash comes from. By itself it is a push.
struct DashOrigin {
    bool isInvokedFromEventFrame = false;  // his own skill moves him
    bool isFromUserInput = false;
    bool ignoreMinSpeedOnAir = false;  // only for one of his own
};

struct JumpManner {
    bool isFromSignatureSkill = false;  // the jump that the player has asked for
    float floatingDuration = 0;
    bool jumpBackward = false;
};

// A fighter as skills and modifiers know it: what it is casting, what is attached to it, what it may cast next.
// Its body, from position to animation, is left to the subclass.
class Character : public RegionObject {
public:
    using Requirements = OrderedMap<Ref<SkillCastingRequirement>>;

    explicit Character(Ref<battle::SkillFactory> skillFactory) : skillFactory(std::move(skillFactory)) {}

    void Update(float dt);  // requirements, then skills, then modifiers; the newest first
    void FixedUpdate(float dt);
    // During a boss's entrance: what the character is doing comes to an end, but cooldowns and what lasts on it wait.
    void SetWaiting(bool on) { isWaiting = on; }
    Vector3 SpawnPosition() const { return spawnPosition; }  // where its first step found it
    const Ref<battle::SkillFactory>& SkillFactory() const { return skillFactory; }

    // ---- What it may cast
    void AddSkillCastingRequirement(const std::string& skillId, const Ref<SkillCastingRequirement>& requirement);
    const Requirements& GetSkillCastingRequirements() const { return skillCastingRequirements; }
    // An unknown id gives one that is always met.
    Ref<SkillCastingRequirement> GetSkillCastingRequirement(std::string_view skillId) const;
    bool IsSkillCastable(std::string_view skillId) const;  // raises for an unknown id
    void AdjustRemainingOfTimeCooldownByRatio(float value);
    void AdjustCooldownDurationOfActiveSkills(float value);
    void CoolAllSkillDown();
    void ConsumeAllSkillCharges();

    // ---- Casting
    Ref<Skill> CastSkill(const std::string& skillId);  // raises unless it is castable
    std::vector<std::string> OngoingSkills() const;
    bool IsSkillOngoing(std::string_view skillId) const;
    std::optional<std::string> SkillId(const Ref<Skill>& skill) const;  // none unless it is ongoing
    void InterruptSkill(const std::string& skillId);
    void InterruptOngoingSkills();  // at death: they stop and take back the buffs bound to them, but don't finish
    void EndInterruptedSkills();    // as the fighter rises again

    // ---- The skill cast last, while it keeps the caster busy
    bool IsChanneling() const { return isUnderChanneling; }
    const Ref<Skill>& GetChannelingSkill() const { return channelingSkill; }
    std::string ShowChannelingSkillId() const;
    bool IsChannelingSkillMoveable() const;
    bool IsChannelingSkillJumpable() const;
    bool IsChannelingSkillInterruptible() const;
    void InterruptChannelingSkill();

    bool IsJumpable() const;
    void NotifyJumpBegin();
    void NotifyJumpEnd();
    void AddJumpPreventionModifier(const Ref<Modifier>& modifier);
    void RemoveJumpPreventionModifier(const Ref<Modifier>& modifier);

    // ---- Modifiers
    static bool IsWithoutStateChange(ModifierType type);
    bool AddModifier(const Ref<Modifier>& modifier);  // false: refused by an immunity or a stronger control state
    void RemoveModifier(const Ref<Modifier>& modifier);
    const std::vector<Ref<Modifier>>& GetListModifiers() const { return ongoingModifiers; }  // oldest first
    bool HasModifier(ModifierType type) const { return bool(FindModifier(type)); }
    Ref<Modifier> FindModifier(ModifierType type) const;               // the oldest, or none
    Ref<Modifier> FindOngoingModifierOfType(ModifierType type) const;  // the oldest; raises for none
    Ref<Modifier> FindModifierOfHighestRank() const;                   // raises for none
    // These leave the control state as it is until the next step.
    void InterruptOngoingModifiers();
    void InterruptOngoingDebuffModifiers();
    void InterruptOngoingModifiersOfType(ModifierType type);
    void ListenOnAttachModifier(Callback<Ref<Modifier>> listener) { OnAttachModifier.Add(std::move(listener)); }
    void UnListenOnAttachModifier(const Callback<Ref<Modifier>>& listener) { OnAttachModifier.Remove(listener); }

    // ---- News that it passes on to its skills and modifiers, the oldest first
    void OnBeHit(const Ref<Character>& caster, bool byWindbox);
    void OnHitTarget(const Ref<Character>& target, DamageSource damageSource);
    void OnProjectileLaunched(const Ref<Skill>& skill);
    void OnTakingDamage(float damage);
    void OnSkillCast(const Ref<Skill>& skill);
    void OnCharacterDeath(const Ref<Character>& deadCharacter);

    // ---- Who it is
    virtual int Id() const = 0;
    virtual const std::string& Group() const = 0;
    virtual Ref<config::AbsHeroData> HeroData() const = 0;
    virtual Ref<GameObject> SceneObject() const = 0;
    virtual CharacterState State() const = 0;
    virtual void ChangeToState(CharacterState newState) = 0;
    virtual void LeaveSkillState() = 0;

    // ---- Where it is
    virtual Vector3 Position() const = 0;
    virtual Vector3 TorsoPosition() const = 0;
    virtual float FacingDirection() const = 0;  // -1 left, 1 right
    bool FacesLeft() const { return FacingDirection() < 0; }
    // Offsets are authored facing left.
    Vector2 Mirrored(Vector2 offset) const { return {FacesLeft() ? offset.x : -offset.x, offset.y}; }
    virtual bool IsOnGround() const = 0;
    virtual bool IsInTheAir() const = 0;

    // ---- How it moves
    virtual void Dash(const DashData& dash, const DashOrigin& origin = {}) = 0;
    virtual void StopDash() = 0;
    virtual void Jump(const JumpData& jump, const JumpManner& manner = {}) = 0;
    virtual void InterruptJump() = 0;
    virtual void DisplaceBy(Vector3 displacement) = 0;
    virtual void SetPosition(Vector3 position) = 0;
    virtual void SetMovingDirectionToLeft() = 0;
    virtual void SetMovingDirectionToRight() = 0;
    virtual void SetFacingDirectionToLeft() = 0;
    virtual void SetFacingDirectionToRight() = 0;

    // ---- How it looks
    virtual void PlayAnimation(const std::string& name) = 0;
    virtual void QueueAnimation(const std::string& name) = 0;
    virtual bool IsCanPlayAnimationRunInTheAir() const = 0;
    virtual std::string CurrentAnimationName() const = 0;
    virtual std::vector<std::string> CurrentAnimationNames() const = 0;
    virtual float AnimationDuration(const std::string& animationName) const = 0;
    virtual void FreezeAnimation(int frame) = 0;
    virtual void PauseAnimation() = 0;
    virtual void UnpauseAnimation() = 0;
    virtual void SkipFramesOfCurrentPlayingAnimation(int frames) = 0;
    virtual void JumpToFrame(int frame) = 0;
    virtual void AddAnimationSpeed(const std::string& animationName, float bonus) = 0;
    virtual void AdjustCurrentAnimationSpeed(float speed) = 0;
    virtual void AdjustAllAnimationSpeed(float speed) = 0;
    virtual void SetAnimationSpeed(float speed) = 0;
    virtual float GetAnimationSpeed() const = 0;
    virtual void TurnVisibility(bool on) = 0;
    virtual void TurnParticles(bool on) = 0;

private:
    struct CastId {
        Ref<Skill> skill;
        std::string skillId;
    };
    static inline const Vector3 noSpawnPosition{-1, -1, -1};

    const Ref<SkillCastingRequirement>& RequirementOf(std::string_view skillId) const;
    void StartToCoolSkillDown(const std::string& channelingSkillId);
    void AnnounceCast(const std::string& skillId, const Ref<Skill>& skill);
    void UpdateSkills(float dt, float lasting);
    void EndSkill(Ref<Skill> skill, bool interrupted);

    void UpdateModifiers(float dt, float lasting);
    bool HighestRankIs(ModifierType type) const;
    bool AddControlState(const Ref<Modifier>& modifier);
    void AddBuff(const Ref<Modifier>& modifier);
    void Attach(const Ref<Modifier>& modifier, const std::vector<Ref<Modifier>>& replaced);
    void Detach(Ref<Modifier> modifier);
    void InterruptModifiers(FunctionRef<bool(Modifier&)> concerned);
    void ResetStateIfFree();

    Ref<battle::SkillFactory> skillFactory;
    std::vector<Ref<Skill>> ongoingSkills;
    std::vector<Ref<Modifier>> ongoingModifiers;
    Requirements skillCastingRequirements;
    Ref<Skill> channelingSkill;
    bool isUnderChanneling = false, isWaiting = false;
    std::vector<CastId> ongoingSkillIdsByOnGoingSkills;  // a skill keeps its id while it finishes
    Vector3 spawnPosition = noSpawnPosition;
    CallbackList<Ref<Modifier>> OnAttachModifier;
    std::vector<Ref<Modifier>> jumpPreventionModifiers;
};

}
