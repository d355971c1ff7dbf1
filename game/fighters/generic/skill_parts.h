#pragma once
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/core/skill_utils.h"
#include "game/battle/terms/modifier_type.h"
#include "game/fighters/generic/melee_skill.h"
#include "game/fighters/generic/ranger_skill.h"

// What the classes of single skills are put together from.
namespace battle {

class CharacterObjectCaching;
class MovementComponent;
enum class VfxType : int;

constexpr float SecondsOf(int frames) { return float(frames) / authoredFramesPerSecond; }
// How much of a time, which may be 0, is over: from 0 to 1.
inline float ShareOf(float elapsed, float duration) {
    return duration > 0 ? std::clamp(elapsed / duration, 0.0f, 1.0f) : 1;
}
inline bool Once(bool& done) { return !std::exchange(done, true); }

Vector2 DirectionAt(float degrees);
float AngleOf(Vector2 direction);  // degrees from the right, counter-clockwise

// The mark that the effect of a Vfx frame carries; none for any other frame.
template <class Tag>
Ref<Tag> TagOf(const EventFrame& ef) {
    return ef.vfx && ef.vfx->vfxPrefab ? ef.vfx->vfxPrefab->template Get<Tag>() : nullptr;
}
// The VfxNotAutoSpawn of the first of a frame's effects that bears one.
std::optional<VfxType> FirstMarkOf(const EventFrame& frame);

std::vector<int> IndicesIn(const std::string& numbers);  // "1,x,3" gives 0 and 2

Ref<MovementComponent> MovementOf(const Ref<Entity>& fighter);
Ref<CharacterObjectCaching> PresentationOf(const Ref<Entity>& fighter);  // none when he is gone
bool HasCamera(const Character& caster);  // it follows the player's hero, and no opponent or companion takes it

// A kind of skill with settings of its own, and with something to put back however it ends.
//     class Monster4002Skill1 : public SkillWith<DefaultMeleeSkill, ScytheInfo> { using SkillWith::SkillWith; … };
template <class Base, class Info>
class SkillWith : public Base {
public:
    using Extras = Info;
    explicit SkillWith(const Dependencies& dependencies)
        : Base(dependencies), info(this->skillConfig->template Extras<Info>()) {}

    void Interrupt() override {
        Base::Interrupt();
        OnEnd();
    }
    void OnFinish(const Ref<Character>& caster) override {
        Base::OnFinish(caster);
        OnEnd();
    }

protected:
    virtual void OnEnd() {}  // may come twice

    const Info info;
};

struct RunPhasesInfo {
    RECORD(RunPhasesInfo)
    FIELD(float, phase1StartTime) = 0;
    FIELD(float, phase1DurationInSeconds) = 0;
    FIELD(float, phase2StartTime) = 0;
    FIELD(float, phase2DurationInSeconds) = 0;
};

// For skills during which the caster runs: from a stand ever faster in a first phase, ever slower in a second.
class RunPhases {
public:
    void Update(const RunPhasesInfo& info, const Character& caster, const Ref<Entity>& entity, float dt);
    bool IsBeingInRecovery() const { return isBeingInRecovery; }  // from the second phase on
    void RemoveRunSpeedModifierIfAny();

private:
    void RunAt(float share);

    Ref<MovementComponent> movementComponent;
    std::optional<int> runSpeedModifier;
    float elapsed = 0, originalMovementSpeed = 0;
    bool isBeingInRecovery = false;
};

// Copies of Vfx frames, each with a note for the moment at which its effect appears: the place where it is to stand, or
// whatever a skill must know then.
template <class Note = Vector3>
class PlannedEffects {
public:
    Ref<EventFrame> Plan(const Ref<EventFrame>& pattern, float time, Note note) {
        auto frame = EventFrame::CloneFromOtherVfx(pattern);
        frame->SetFrame(time);
        planned.emplace_back(frame, std::move(note));
        return frame;
    }

    // The note of a frame, or none if it wasn't planned here.
    std::optional<Note> Take(const Ref<EventFrame>& frame) {
        auto found = std::ranges::find_if(planned, [&](const auto& entry) { return entry.first == frame; });
        if (found == planned.end()) return {};
        Note note = std::move(found->second);
        planned.erase(found);
        return note;
    }

private:
    std::vector<std::pair<Ref<EventFrame>, Note>> planned;
};

// For skills whose blows each bring their own effect: hits of the n-th frame launched keep the n-th.
class SeparateModifiers {
public:
    void Launched(const Ref<EventFrame>& ef);
    int IndexOf(const Ref<EventFrame>& ef) const;  // -1: it wasn't launched
    int Count() const { return int(processedEventFrames.size()); }
    void Apply(const Ref<EventFrame>& ef, DamageInfo& hit) const;

private:
    std::vector<Ref<EventFrame>> processedEventFrames;
};

}
