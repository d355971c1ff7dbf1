/*
 * Loads skills from a test's form file, makes the effects they show and teaches them to a hero one
 * at a time. The constructor writes the effect templates, reads the skills and preloads the
 * effects; Learn then builds a hero with one of them, after which it can be cast by id and its
 * effects looked up with Shown.
 */
#pragma once
#include "tests/unit/battle/skills/form.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {

// Teaches the hero one skill after another of a test's own file in the skill form. Such skills may show "Fx/a", and
// "Fx/NAME" for each further effect, which has the components given for it.
struct Drills : DrillGround {
    static constexpr const char* id = "1_1_1";  // whatever he has learnt last
    using Effects = std::map<std::string, std::string>;
    static inline const Effects marked{{"normal", R"("VfxNotAutoSpawn": {"vfxType": "Normal"})"},
                                       {"break", R"("VfxNotAutoSpawn": {"vfxType": "Break"})"},
                                       {"startup", R"("VfxNotAutoSpawn": {"vfxType": "Startup"})"}};

    explicit Drills(const std::string& file, Effects effects = {}) {
        // Leaves an "a" that the caller has given as it is.
        effects.emplace("a", "");
        std::vector<std::string> paths;
        for (auto& [name, components] : effects) {
            paths.push_back("Fx/" + name);
            PutEffect(paths.back(), name, components);
        }
        drills = PutSkills("Drills", "tests/unit/fighters/" + file)->Get<ActiveSkillEventFrameConfig>()->skillConfigs;
        Preload(paths);
    }
    ~Drills() override { Assets::Forget(); }

    void Learn(int exercise) {
        // Counts from 0 and throws beyond the last skill. The clone keeps the authored one
        // unchanged for the next Learn.
        auto config = drills.at(std::size_t(exercise))->Clone();
        config->skillStatsId = id;
        config->animationName = "Attack1";
        HeroWith({config});
    }

    std::vector<Ref<GameObject>> Shown(std::string_view name) const {
        std::vector<Ref<GameObject>> shown;
        // Compares just the beginning, so "a" also finds any other effect whose name starts with
        // it.
        for (auto& item : pool->ShowAllGameObjectItems())
            if (item->IsActive() && item->gameObject->name.starts_with(name)) shown.push_back(item->gameObject);
        return shown;
    }

private:
    static void PutEffect(const std::string& path, const std::string& name, const std::string& components) {
        // The comma comes along only with further components, since a trailing one would break the
        // JSON.
        const std::string more = components.empty() ? "" : ", " + components;
        Assets::Put(path, ".template.json",
                    R"({"name": ")" + name + R"(", "components": {"EffectGameObjectItem": {},
                    "ParticleAutoReturnToPool": {"timeToLive": 99})" +
                        more + "}}");
    }

    std::vector<Ref<SkillConfig>> drills;
};

}
