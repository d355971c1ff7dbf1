#pragma once
#include "game/battle/skills/factory/dependencies.h"
#include "game/ui_services/sound_manager.h"

namespace config {
class AbsHeroConfig;
class HeroData;
}
namespace items {
class SkillEquippedData;
}

namespace battle {

class Animation;
class AttackComponent;
class CharacterInput;
class EffectPool;
class PreloadPool;

// Says at which authored frame an event fires: at its own, unless this is overridden.
class FrameAdjustment : public RegionObject {
public:
    virtual int Adjust(const EventFrameConfig& efc) { return efc.frame; }
};

// What a fighter's template hands to its skill factory.
struct SkillFactorySetup {
    Ref<ProjectileFactory> projectileFactory{};
    Ref<ProjectileEntityFactory> projectileEntityFactory{};
    Ref<EntityWorld> entityWorld{};
    Ref<config::AbsHeroConfig> monsterConfig{};  // the table of monsters or pets
    Ref<SkillEventFrameConfig> skillEventFrameConfig{};
    Ref<PreloadPool> preloadPool{};
    Ref<MonsterSpawner> monsterSpawner{};
    Ref<EffectPool> effectPool{};
    Ref<CharacterEvent> characterEvent{};
    Ref<Animation> animation{};
    Ref<AttackComponent> attackComponent{};
    Ref<config::HeroConfig> heroConfig{};
    Ref<config::AbsHeroData> heroData{};
    Ref<CharacterJump> hero{};
    Ref<CharacterInput> userInput{};
    Ref<FrameAdjustment> frameAdjustment{};  // may be none
    bool areEffectsFaint = false;
    ui_services::SoundGroup soundGroup = ui_services::SoundGroup::SKILL;
};

// Makes the skills of one monster or pet, a new one for each cast, from its table and its authored data.
class DefaultSkillFactory : public SkillFactory {
public:
    explicit DefaultSkillFactory(SkillFactorySetup setup);

    Ref<Skill> Create(const std::string& skillId) override;
    Ref<EventFrame> CreateDamageFrame(const EventFrameConfig& efc, float scaleTime, int waveOrder,
                                      float waveInterval) override;
    Ref<EventFrame> CreateSpawnMonsterFrame(const EventFrameConfig& efc, float frame) override;

    static int ExtractGroupIdFrom(std::string_view skillId);
    static int ExtractSubIdFrom(std::string_view skillId);
    static int ExtractIdFrom(std::string_view skillId);
    static bool IsHeroDashSkill(const SkillConfig& skillConfig);
    static std::string ConstructSkillClassFullName(std::string_view skillClassName);
    using EventTriggers = std::vector<Ref<EventTrigger>>;
    static void ConstructEventTriggers(const SkillConfig& skillConfig, const Ref<Skill>& skill,
                                       const Dependencies& dependencies, EventTriggers* made = nullptr);

protected:
    virtual Ref<config::AdvancedSkillStats> GetSkillStats(const std::string& skillId);
    virtual Ref<SkillConfig> FindSkillConfig(const std::string& skillId);  // by its place in the table
    virtual float BonusTimeScale(const SkillConfig& skillConfig);          // from attack speed
    virtual float AdjustScalePower(const items::SkillConfigId& /*id*/, float scalePower) { return scalePower; }
    virtual float AdjustSkillPower(const items::SkillConfigId& /*id*/, float skillPower) { return skillPower; }
    virtual Ref<ModifierStatsAdjustment> ConstructModifierStatsAdjustment(const items::SkillConfigId& id);

    const SkillFactorySetup setup;

private:
    Ref<Skill> Build(const std::string& skillId);
    SkillData WorkOutNumbers(const std::string& skillId, const items::SkillConfigId& ownId,
                             const config::AdvancedSkillStats& stats, const Ref<SkillConfig>& skillConfig);
    float GuardedBonusTimeScale(const SkillConfig& skillConfig);
    items::SkillConfigId OwnIdOf(const std::string& skillId) const;
    bool IsActiveSkill(const std::string& skillId, const items::SkillConfigId& ownId) const;
    Dependencies Gather(SkillData skillData, const items::SkillConfigId& ownId);

    Ref<Environment> environment;
};

// A hero's skills take their numbers from his runes, levels and weapons, and only his combo gains from attack speed.
class HeroSkillFactory : public DefaultSkillFactory {
public:
    // `heroData` stands for that of the setup too.
    HeroSkillFactory(SkillFactorySetup setup, Ref<items::SkillEquippedData> characterSkillData,
                     Ref<config::HeroData> heroData);

protected:
    Ref<config::AdvancedSkillStats> GetSkillStats(const std::string& skillId) override;
    Ref<SkillConfig> FindSkillConfig(const std::string& skillId) override;  // by its id
    float BonusTimeScale(const SkillConfig& skillConfig) override;
    float AdjustScalePower(const items::SkillConfigId& id, float scalePower) override;
    float AdjustSkillPower(const items::SkillConfigId& id, float skillPower) override;
    Ref<ModifierStatsAdjustment> ConstructModifierStatsAdjustment(const items::SkillConfigId& id) override;

private:
    double RunePower(int skillNumber) const;

    Ref<items::SkillEquippedData> characterSkillData;
    Ref<config::HeroData> heroData;
    std::optional<std::vector<std::string>> combos;
};

}
