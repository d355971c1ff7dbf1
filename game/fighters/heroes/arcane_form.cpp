// Orin's arcane form: the change, and the two skills that he has meanwhile.
#include "engine/render/clips.h"
#include "engine/core/guard.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/app/timers.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_helpers.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/fighter/skill_timers.h"
#include "game/battle/world/entity_world.h"
#include "game/config/hero_config.h"
#include "game/fighters/generic/skill_parts.h"
#include "game/fighters/templates/arcane_swap.h"

namespace battle {

namespace {

// Slots count from 1, and there is no check: the caller must stay within 1 to 11. SlotOfRay
// returns 9 at most, so the two slots after the ray still fit.
ActionType CastActionOf(int slot) {
    using enum ActionType;
    constexpr ActionType actions[] = {CAST_SKILL1, CAST_SKILL2, CAST_SKILL3, CAST_SKILL4,  CAST_SKILL5, CAST_SKILL6,
                                      CAST_SKILL7, CAST_SKILL8, CAST_SKILL9, CAST_SKILL10, CAST_SKILL11};
    return actions[slot - 1];
}

void Recover(Character& caster) {
    caster.PlayAnimation("Attack_Recovery");
    caster.QueueAnimation("Idle");
}

}

struct ArcaneFormInfo {
    RECORD(ArcaneFormInfo)
    FIELD(float, durationReductionPerHit) = 0;
    // Zero or less, here or in the field above, means that a hit of that kind costs no time.
    FIELD(float, durationReductionPerHitByWindbox) = 0;
    FIELD(std::string, passiveSkillId);
    // Replaces the marked frame's own time in AddEventFrame.
    FIELD(float, transformToArcaneAt) = 0;
    FIELD(float, hideRevadAt) = 0;             // his own body
    FIELD(float, delayRevadAppearanceBy) = 0;  // after the end
};

// The effect marked as the form becomes his model, and three buttons cast the ray, the blast and the form's dash.
// The effect marked as the change back waits for the end.
class Character3Skill8 : public DefaultMeleeSkill {
public:
    using Extras = ArcaneFormInfo;

    explicit Character3Skill8(const Dependencies& dependencies)
        : DefaultMeleeSkill(dependencies), info(skillConfig->Extras<Extras>()) {}

    // Picks out two frames by the mark on their effect. The one for taking the form gets its time
    // from the settings and joins the others; the one for the change back is kept from the base
    // class, so that LeaveForm alone plays it.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        if (TagOf<Character3Skill8ArcanePrefabTag>(*ef)) {
            prefabEventFrame = ef;
            ef->SetFrame(info.transformToArcaneAt);
        } else if (TagOf<Character3Skill8TransformBackToNormalVfxTag>(*ef)) {
            transformBackToNormalEventFrame = ef;
            return;
        }
        DefaultMeleeSkill::AddEventFrame(ef);
    }

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        passiveSkill = caster->CastSkill(info.passiveSkillId);
        imdm = DungeonService::GetEntry<InputMappingDataManager>(DungeonBlackBoardName::INPUT_MAPPING_DATA);
        // Must be read before Map overwrites the bindings, since LeaveForm puts these back; read
        // later, they would be the form's own.
        ownButtons = {imdm->GetInputAttack(), imdm->GetInputSkill(0), imdm->GetInputDash()};
        entity = EntityOf(caster);
        const int ray = SlotOfRay();
        RunSignal<ChangeToArcaneFormSignal>()->Dispatch(entity);
        // With the ray in slot 4, attack, skill and dash cast slots 4, 5 and 6, so the form's
        // other two skills must sit right after the ray.
        Map({CastActionOf(ray), CastActionOf(ray + 1), CastActionOf(ray + 2)});
        timelineEvents.emplace_back(info.hideRevadAt, [this] { character->TurnVisibility(false); });
    }

    // An interrupt takes the form's model away, so he must leave it at once: death doesn't finish his skills.
    void Interrupt() override {
        // Once is true for the first caller alone, so either Interrupt or OnFinish leaves the
        // form, never both. The flag is set before the base call, so whatever that call sets off
        // finds the form already left.
        const bool wasInForm = Once(hasLeft);
        DefaultMeleeSkill::Interrupt();
        if (!wasInForm) return;
        LeaveForm();
        character->TurnVisibility(true);  // the effect that would cover the change ends with the skill
    }
    bool IsFinish() const override { return hasLeft || DefaultMeleeSkill::IsFinish(); }

    void OnFinish(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnFinish(caster);
        if (Once(hasLeft)) LeaveForm();
    }

protected:
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        // Without this stop, a hide event still waiting could make him invisible again after the
        // change back.
        if (hasLeft) return;
        UpdateDurationBar();
        for (app::TimelineEvent& event : timelineEvents) event.OnElapsed(dt);
        // While the form stands in for it, his own model is moved along by hand, so that it is
        // where he is when it returns.
        if (swap && swap->IsSwapped()) swap->OriginalModel()->SetPosition(character->Position());
    }

    void OnVfxPlayed(const Ref<EventFrame>& ef, int, const Ref<GameObject>& vfx) override {
        if (ef == prefabEventFrame) TakeForm(vfx);
        if (ef == transformBackToNormalEventFrame) vfx->SetPosition(casterPositionAtFinish);
    }

    void OnBeHitEvent(const Ref<Character>&, bool byWindbox) override {
        const float lost = byWindbox ? info.durationReductionPerHitByWindbox : info.durationReductionPerHit;
        // Hits after he has left the form neither shorten the skill nor send the signal.
        if (lost <= 0 || hasLeft) return;
        ReduceDurationBy(lost);
        RunSignal<ArcaneFormReduceDurationByTakingDamageSignal>()->Dispatch(entity, lost);
    }

    float OnDurationIncreasedBy(float, float newDuration) override {
        // Caps the time left at one full initial duration: with a skill of 10 seconds and 4 gone,
        // an increase to 17 is cut to 14.
        return std::min(newDuration, Elapsed() + skillDuration);
    }

private:
    struct Buttons {
        ActionType attack, skill, dash;
    };

    // Looks through the first nine active slots at most and falls back to slot 1 when the ray
    // isn't equipped. It reads `entity`, which OnCast must have set.
    int SlotOfRay() const {
        constexpr int lastSlot = 9;
        const auto& equipped = entity->GetComponent<SkillComponent>()->equippedSkills;
        for (int slot = 1; slot <= std::min(lastSlot, equipped->GetActiveCount()); ++slot)
            if (equipped->GetActive(slot).skillId == config::arcaneRay) return slot;
        return 1;
    }

    void Map(Buttons buttons) const {
        imdm->SetInputAttack(entity, buttons.attack);
        imdm->SetInputSkill(entity, 0, buttons.skill);
        imdm->SetInputDash(entity, buttons.dash);
    }

    void TakeForm(const Ref<GameObject>& form) {
        // The component's `extra` must already hold a Ref<Character3Skill8Swap>, as any_cast
        // throws on any other content. Until this line `swap` is null, which is why OnUpdate and
        // LeaveForm test it.
        swap = std::any_cast<Ref<Character3Skill8Swap>>(entity->GetComponent<SkillComponent>()->extra);
        // Prepare gets his present model, so it has to run before the swap to the form.
        swap->Prepare(ModelOf(entity), form, entity);
        swap->SwapToArcane();
        FollowWithCamera();
        UpdateDurationBar();
    }

    // Undoes what OnCast and TakeForm set up. Callers must pass through Once(hasLeft) first, as
    // nothing in here guards against a second run.
    void LeaveForm() {
        // The ray goes before the swap, since it may hold a clip player that it found in the model
        // he wears now.
        Guard(LogLevel::Error, [this] { character->InterruptSkill(config::arcaneRay); });
        // Stored before PlayVfx below, because OnVfxPlayed places the effect of the change back at
        // this point.
        casterPositionAtFinish = character->Position();
        // Null if he leaves before the form's effect has appeared; then there is no model to put
        // back.
        if (swap) swap->SwapToOriginal();
        FollowWithCamera();
        RunSignal<BackToNormalFormSignal>()->Dispatch(entity);
        if (passiveSkill) character->InterruptSkill(info.passiveSkillId);
        Map(ownButtons);
        character->PlayAnimation("Idle");
        PlayVfx(transformBackToNormalEventFrame);
        app::VORNCoroutiner::StartCoroutine(WaitThenShowRevad(character, info.delayRevadAppearanceBy));
    }

    // Runs after a swap in either direction: tracking is stopped and begun anew under the same id,
    // because the model behind it has changed.
    void FollowWithCamera() const {
        if (!HasCamera(*character)) return;
        environment->StopCameraFromTrackingTargets();
        environment->StartCameraToTrackEntity(character->Id());
    }

    void UpdateDurationBar() const {
        // The rest is worked out afresh each time, so a hit or an increase shows on the bar at the
        // next update.
        RunSignal<UpdateArcaneFormRemainingDurationSignal>()->Dispatch(entity, Duration() - Elapsed());
    }

    // Static and with its own Ref, because the wait may outlast the skill. The hero is tested
    // after the wait, when he may be gone.
    static Routine WaitThenShowRevad(Ref<Character> hero, float seconds) {
        co_yield Seconds{seconds};
        if (hero) hero->TurnVisibility(true);
    }

    const ArcaneFormInfo info;
    // Taken at construction, before hits or increases change Duration(); the cap in
    // OnDurationIncreasedBy rests on that.
    const float skillDuration = Duration();
    Ref<EventFrame> prefabEventFrame, transformBackToNormalEventFrame;
    Ref<Entity> entity;
    Ref<Character3Skill8Swap> swap;
    Ref<InputMappingDataManager> imdm;
    Ref<Skill> passiveSkill;
    Buttons ownButtons{};
    Vector3 casterPositionAtFinish;
    std::vector<app::TimelineEvent> timelineEvents;
    // Set once and never cleared, so one object serves one cast.
    bool hasLeft = false;
};

// ---- Arcane Ray: it lasts while its button is held, and turns with him

struct ArcaneRayInfo {
    RECORD(ArcaneRayInfo)
    FIELD(std::string, arcaneRayLoopSfxPath);
    FIELD(std::string, arcaneRayRecoverySfxPath);
    FIELD(float, arcaneRayLoopSfxFadeoutDuration) = 0;
    FIELD(std::string, arcaneHairGameObjectName);       // not read
    FIELD(std::string, arcaneHairIdleAnimationName);    // not read
    FIELD(std::string, arcaneHairAttackAnimationName);  // not read
};

class Character32Skill1 : public SkillWith<DefaultMeleeSkill, ArcaneRayInfo> {
public:
    using SkillWith::SkillWith;

    void OnCast(const Ref<Character>& caster) override {
        DefaultMeleeSkill::OnCast(caster);
        // IsInLoopClip waits for this clip's name, so the two must stay in step.
        caster->QueueAnimation("Attack_Loop");
        previousFacingDirection = caster->FacingDirection();
    }

    bool IsMoveable() const override { return true; }
    // Replaces the base rule altogether: neither a duration nor the clip ends the ray, only an
    // interrupt or letting go of the attack button, to which the form binds it.
    bool IsFinish() const override { return IsInterrupted() || !environment->IsHoldingAttack(); }
    bool IsChannelingFinish() const override { return IsFinish(); }

    void OnFinish(const Ref<Character>& caster) override {
        // Calls DefaultMeleeSkill directly and so passes over SkillWith's OnEnd, which this class
        // leaves empty.
        DefaultMeleeSkill::OnFinish(caster);
        environment->FadeoutSfx(info.arcaneRayLoopSfxPath, info.arcaneRayLoopSfxFadeoutDuration);
        environment->PlaySfx(EventFrame::OfSfx(0, {info.arcaneRayRecoverySfxPath, 1}));
        Recover(*caster);
        // Null if the loop never began or the model has no such hair.
        if (arcaneHair) arcaneHair->Play("ArcaneHairIdle");
    }

protected:
    void OnUpdate(float dt) override {
        DefaultMeleeSkill::OnUpdate(dt);
        if (!isLooping && IsInLoopClip()) BeginLoop();
        // The exchange stores the new facing and yields the old one, so a turn is noticed in a
        // single update and the rays still showing are flipped once for it.
        if (std::exchange(previousFacingDirection, character->FacingDirection()) == character->FacingDirection())
            return;
        for (const Ref<LentEffect>& ray : rays)
            if (ray->IsShowing()) ray->Flip();
    }

    void OnVfxPlayed(const Ref<EventFrame>&, int, const Ref<GameObject>&) override {
        rays.push_back(PlayedVfx());
        // If he turned just before the first ray appeared, the next comparison would flip a ray
        // that already points the right way. Later rays leave the value alone, or the earlier ones
        // would miss their flip.
        if (rays.size() == 1) previousFacingDirection = character->FacingDirection();  // it is born turned
    }

private:
    bool IsInLoopClip() const {
        // A part of the name is enough, so a longer clip name containing "Attack_Loop" counts too.
        return std::ranges::any_of(character->CurrentAnimationNames(),
                                   [](const std::string& name) { return name.find("Attack_Loop") != name.npos; });
    }

    void BeginLoop() {
        isLooping = true;
        // Looked up when the loop starts, in the model he has at that moment; a model without this
        // part just leaves the player null.
        if (auto hair = ModelOf(EntityOf(character))->FindDeep("ArcaneHair_Mesh")) arcaneHair = hair->Get<ClipPlayer>();
        if (arcaneHair) arcaneHair->Play("ArcaneHairAttack");
        environment->PlayLoop(info.arcaneRayLoopSfxPath);
    }

    Ref<ClipPlayer> arcaneHair;
    std::vector<Ref<LentEffect>> rays;
    float previousFacingDirection = 0;
    bool isLooping = false;
};

// ---- Arcane Blast

class Character3Sub2Combo1 : public DefaultRangerSkill {
public:
    using DefaultRangerSkill::DefaultRangerSkill;

    void OnCast(const Ref<Character>& caster) override {
        DefaultRangerSkill::OnCast(caster);
        caster->QueueAnimation("Attack_Loop");
    }

protected:
    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        wait.Update(dt);
    }

private:
    static constexpr float secondsUntilRecovery = 1;
    // The wait advances only in OnUpdate, so a skill that ends within the first second never plays
    // the recovery from here. `character` is read when the wait fires, not when the object is
    // built.
    VornWaitForSeconds wait{secondsUntilRecovery, [this] { Recover(*character); }};
};

static const SkillClasses<Character3Skill8, Character32Skill1, Character3Sub2Combo1> classes;

}
