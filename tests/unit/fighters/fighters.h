#pragma once
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/terms/action_type.h"
#include "game/fighters/templates/template_manager.h"
#include "tests/unit/battle/arena.h"

namespace battle {

class IBattleModeLogic;

// A running battle with heroes and monsters from the real templates and tables, but with invisible models of its own.
// Their skills hit nobody. Each winds up for 12 steps, is active until the 22nd and over with the 39th; a dash takes
// 0.4 s and protects him for most of that, a jump 0.4 s up and 0.4 s down. Active skills can be broken off after 0.3 s.
struct Fighters : Arena {
    Fighters();
    ~Fighters() override;

    // The arguments can be changed before they are built.
    Ref<MainCharacterTemplateArgs> HeroArgs(int groupId = 1, int subId = 1,
                                            std::vector<int> activeSkills = {1001, 1002}, int level = 30);
    Ref<BaseHeroTemplateArgs> MonsterArgs(int groupId = 1001, std::string type = "mob");
    static Ref<GameObject> NewModel(const std::vector<std::string>& skillIds);
    static Ref<SkillConfig> NewSkill(const std::string& skillId);
    static Ref<SkillConfig> SkillOn(const Ref<GameObject>& model, const std::string& skillId);
    void SetMode(const Ref<IBattleModeLogic>& mode);
    void PreloadArcaneForm();

    // These become the fighter whom the rest is about, and wait until he stands.
    Ref<Entity> Hero(const Ref<MainCharacterTemplateArgs>& args);
    Ref<Entity> Hero(int groupId = 1) { return Hero(HeroArgs(groupId)); }
    Ref<Entity> Monster();
    Ref<Entity> Follow(const Ref<Entity>& entity);  // this one doesn't wait
    void WaitFor(const std::string& state);

    void Tick(int steps = 1);       // of the world and the scene
    void Press(ActionType action);  // and the two steps until his states have seen it
    void Tap(ActionType action);    // released again
    void Steer(float direction);    // 0 lets go
    void Stun(float seconds);
    int StepsIn(const std::string& state);  // until he leaves it

    std::string States() const;  // "Idle Run Dash": his history
    const std::string& State() const { return machine->GetCurrentStateName(); }
    Ref<DefaultSkillCharacter> Character() const;

    Ref<EntityTemplateManager> templates = Make<EntityTemplateManager>();
    Ref<Entity> fighter;
    Ref<HeroStateMachine> machine;
    std::vector<std::string> casts;   // the skills of anybody, in order
    std::vector<std::string> errors;  // a test that expects some clears them

private:
    Callback<LogLine> onLog;
    float stick = 0;
};

}
