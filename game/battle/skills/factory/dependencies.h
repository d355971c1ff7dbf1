#pragma once
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/data/skill_data.h"

namespace config {
class AbsHeroData;
class HeroConfig;
}

namespace battle {

class CharacterEvent;
class CharacterJump;
class EntityWorld;
class ModifierStatsAdjustment;
class ProjectileEntityFactory;
class ProjectileFactory;

// Told of every first contact of a skill's hits. It changes nothing unless it is overridden.
class OnHitTargetListener : public RegionObject {
public:
    virtual void OnHitTarget(const Ref<Character>& /*caster*/, const Characters& /*targets*/) {}
};

// What every skill class, and every trigger of a passive skill, is constructed with.
struct Dependencies {
    SkillData skillData{};
    Ref<ProjectileFactory> projectileFactory{};
    Ref<ProjectileEntityFactory> projectileEntityFactory{};
    Ref<EntityWorld> entityWorld{};
    Ref<MonsterSpawner> monsterSpawner{};
    Ref<Environment> environment{};
    Ref<BuffFactory> buffFactory{};
    Ref<ModifierStatsAdjustment> modifierStatsAdjustment{};
    Ref<OnHitTargetListener> onHitTargetListener{};
    Ref<CharacterEvent> characterEvent{};
    Ref<config::HeroConfig> heroConfig{};
    Ref<config::AbsHeroData> heroData{};
    Ref<CharacterJump> hero{};

    Skill::Config Durations() const {
        return {skillData.skillConfig->Duration(), skillData.skillConfig->ChannelingDuration()};
    }
};

// A class that skill data can name.
struct SkillClass {
    Ref<Skill> (*make)(const Dependencies&) = nullptr;
    void (*drawGizmos)(const SkillEventFrameConfig&, const SkillConfig&) = nullptr;

    static const SkillClass* Find(std::string_view skillClassName);
    static std::vector<std::string> Names();
    static void Register(const std::type_info& info, SkillClass skillClass);
    static void DrawSkillSpecificGizmos(const SkillEventFrameConfig& holder, const SkillConfig& skillConfig);
};

// Makes skill classes known by their names, beside their code:
//     static const SkillClasses<Monster4002Skill1, Monster4002Skill2> classes;
// One that reads extras says `using Extras = Record;` (or nests `struct Extras`), so that the build can check them.
// One that has a static DrawGizmos(holder, skillConfig) is asked to draw its own aids in the preview.
template <class... T>
struct SkillClasses {
    SkillClasses() { (SkillClass::Register(typeid(T), Describe<T>()), ...); }

private:
    template <class One>
    static SkillClass Describe() {
        SkillClass described{[](const Dependencies& dependencies) -> Ref<Skill> { return Make<One>(dependencies); }};
        if constexpr (requires { &One::DrawGizmos; }) described.drawGizmos = &One::DrawGizmos;
        return described;
    }
};

// The triggers of passive skills, by what asks for them in the skill's data.
struct EventTriggerClasses {
    using Maker = Ref<EventTrigger> (*)(const Ref<Skill>&, const Dependencies&);
    static Maker& For(authored::TriggerType triggerType, authored::ModifierType modifierType);
    static Maker& ForSkillNumber(int skillNumber);
};

// Makes a trigger known beside its code, for a kind of modifier entry or for the skills of one number:
//     static const EventTriggerClass<BeHitDefBuffEventTrigger> defence(OnBeHit, BeHitDefBuff);
//     static const EventTriggerClass<ShockwaveEventTrigger> shockwave(500);
template <class T>
struct EventTriggerClass {
    EventTriggerClass(authored::TriggerType triggerType, authored::ModifierType modifierType) {
        EventTriggerClasses::For(triggerType, modifierType) = &New;
    }
    explicit EventTriggerClass(int skillNumber) { EventTriggerClasses::ForSkillNumber(skillNumber) = &New; }

private:
    static Ref<EventTrigger> New(const Ref<Skill>& skill, const Dependencies& dependencies) {
        return Make<T>(skill, dependencies);
    }
};

}
