// Fighters without a battle: two of their state machines, and the frames of their clips.
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/clips.h"
#include "engine/scene/assets.h"
#include "engine/scene/scenes.h"
#include "game/battle/animation/skeletal_animation.h"
#include "game/battle/models/model_loading.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/states/hero_state_machine.h"
#include "game/config/monster_config.h"
#include "game/devtools/harness/test_fighter.h"
#include "game/devtools/scene_pieces.h"
#include "game/devtools/test_scenes.h"
#include "game/fighters/templates/hero_assembly.h"
#include "game/fighters/templates/monster_templates.h"

namespace devtools {
namespace {

using battle::CharacterInput;

// Left and Right share this button and fill in their key through With. Being held, it is pressed
// anew in each frame and EndFrame leaves it alone.
constexpr FighterKey run{"", [](CharacterInput& input) { input.Run(nullptr, false); },
                         [](CharacterInput& input) { input.ReleaseRunInput(); }, true};

// Changes its own copy, so run keeps its empty key. Just the pointer is stored: the text must live
// as long as the table, as a literal does.
constexpr FighterKey With(const char* key, FighterKey button) {
    button.key = key;
    return button;
}

// Runs a state machine on doubles. A subclass calls SetUp first, then Allow for its skills, and
// Begin last; until Begin has set the machine, OnFrame does nothing.
class FighterHarness : public Component {
    RECORD(FighterHarness, Component)
protected:
    void SetUp(std::vector<FighterKey> keys, const Ref<battle::Animation>& animation, battle::SkillConfigs skills) {
        input = Make<TestUserInput>(std::move(keys));
        // One event is shared by the movement, the skills and the parts, so the end of a dash and
        // a hit by key are told in the same place.
        event = Make<TestEvent>();
        movement = Make<TestMovement>(event);
        character = Make<TestCharacter>(Make<TestSkillFactory>(std::move(skills), event), animation, movement);
        parts = {input, animation, movement, event, Make<TestHero>(), character};
    }

    // Needs the character that SetUp makes. Each id gets a requirement and a cooldown of its own,
    // so casting one skill does not hold up another.
    void Allow(const std::string& skillId, float cooldown) {
        auto requirement = Make<battle::SkillCastingRequirement>(Make<battle::TimeCooldown>(cooldown));
        character->AddSkillCastingRequirement(skillId, requirement);
    }

    void Begin(const Ref<battle::HeroStateMachine>& toRun) {
        machine = toRun;
        machine->ListenToStateTransition([](const std::string& from, const std::string& to, bool resumes) {
            Log("State: {} {} {}", from, resumes ? "back to" : "to", to);
        });
    }

    void OnFrame() override {
        if (!machine) return;
        // Keys and hits come first, so that the machine meets them in the same frame. The movement
        // goes before the machine too: it ends the moves whose time is up and notes whether he ran
        // in the last frame, before the machine can ask for a new run.
        input->Poll();
        event->Poll();
        movement->Update(Time::Delta());
        machine->Update(Time::Delta());
        character->Update(Time::Delta());
    }

    battle::FighterParts parts;
    Ref<TestUserInput> input;

private:
    Ref<TestEvent> event;
    Ref<TestMovement> movement;
    Ref<TestCharacter> character;
    Ref<battle::HeroStateMachine> machine;
};

// ---- A hero's

class HeroStateMachineTestLogic : public FighterHarness {
    RECORD(HeroStateMachineTestLogic, FighterHarness)
protected:
    void OnStart() override {
        const std::vector<FighterKey> keys{
            With("Left", run),
            With("Right", run),
            {"Left Ctrl", [](CharacterInput& input) { input.Dash(nullptr, 0); },
             [](CharacterInput& input) { input.ReleaseInputDash(); }},
            {"Space", [](CharacterInput& input) { input.Jump(nullptr); },
             [](CharacterInput& input) { input.ReleaseInputJump(); }},
            {"A", [](CharacterInput& input) { input.Attack(); },
             [](CharacterInput& input) { input.ReleaseInputAttack(); }},
        };
        // The prefab is only read for its skill data. It is neither copied nor put on the stage,
        // so the log alone shows what he does.
        auto model = Assets::Load<GameObject>(battle::GetCharacterPrefabPath(group, sub));
        SetUp(keys, Make<TestAnimation>(), battle::ActiveSkillsOn(model));
        // EquipMoves has to come after SetUp, because it calls Allow on the character made there.
        Begin(Make<battle::HeroStateMachine>(parts, EquipMoves(*model->Get<battle::ActiveSkillEventFrameConfig>())));
    }

    // Lets go of dash, jump and attack once the machine has had them for one frame, so a key kept
    // down does not repeat them. SkillTestLogic has no such step: its skill button stays down
    // until the key 1 comes up.
    void OnLateFrame() override { input->EndFrame(); }

private:
    static constexpr int group = 1, sub = 1;

    Ref<battle::EquippedSkills> EquipMoves(const battle::SkillEventFrameConfig& skillData) {
        auto& heroes = *config::GetConfig<config::HeroConfig>();
        auto equipped = Make<battle::EquippedSkills>();
        // Permits and creates a move in one go, so that none is equipped without its requirement.
        // With a cooldown of 0 no move has to wait for its last use.
        auto equip = [&](const std::string& skillId) {
            Allow(skillId, 0);
            return battle::CreateEquipSkill(skillId, skillData);
        };
        for (auto& skillId : heroes.ListCombos(group, sub)) equipped->AddCombo(equip(skillId));
        for (auto& skillId : heroes.ListJumpAttacks(group, sub)) equipped->AddJumpAtk(equip(skillId));
        equipped->AddDash(equip(heroes.Dash(group, sub)));
        equipped->AddDashAtk(equip(heroes.DashAtk(group, sub)));
        equipped->AddJump(equip(heroes.Jump(group, sub)));
        return equipped;
    }
};

// ---- A monster's

// Stands a model over the lower end of the log.
void ShowOnStage(const Ref<GameObject>& model) {
    // Comes first, so that a newly chosen figure replaces the one before instead of standing
    // beside it.
    battle::ClearModel();
    battle::GetCharacterModelRoot()->AddChild(model);
    Scenes::Find("Desk")->Find("Stage")->SetActive(true);
}

class SkillTestLogic : public FighterHarness {
    RECORD(SkillTestLogic, FighterHarness)
    FIELD(int, groupId) = 2100;  // one who has a skeletal player
    FIELD(int, subId) = 1;

protected:
    void OnStart() override {
        const std::vector<FighterKey> keys{
            With("Left", run),
            With("Right", run),
            {"1", [](CharacterInput& input) { input.CastSkill(1, ""); },
             [](CharacterInput& input) { input.ReleaseCastSkill(1); }},
        };
        auto model = Assets::Load<GameObject>(battle::GetCharacterPrefabPath(groupId, subId));
        auto monster = battle::BaseMonsterTemplate::CreateModelFromTemplate(model);
        ShowOnStage(monster);
        // Taken from the model built for the stage, not from the prefab, whose own player would
        // move nothing that can be seen. The skills below are still read from the prefab.
        auto animation = Make<battle::SkeletalAnimation>(monster->GetBelow<SkeletalPlayer>());
        SetUp(keys, animation, battle::ActiveSkillsOn(model));
        Allow("", cooldown);
        StartTask(BeginOnceFitted());
    }

private:
    // The stage measures him as he stands at ease.
    Routine BeginOnceFitted() {
        // During these two frames the machine is null, so OnFrame passes over keys and hits and no
        // state starts a clip that would change his pose.
        co_yield NextFrame{};
        co_yield NextFrame{};
        Begin(Make<battle::MonsterStateMachine>(parts));
    }

    static constexpr float cooldown = 2;
};

// ---- One frame of a clip

class TestAnimationMonoBehaviour : public Component {
    RECORD(TestAnimationMonoBehaviour, Component)
    FIELD(std::string, animationName) = "Idle";
    // Counted in frames of the clip, not in seconds. The buttons change just this number or the
    // clip's name; OnFrame applies both when it next runs.
    FIELD(float, frame) = 1;

    void ChooseFigure() {
        // The list is built a second time when the choice falls, and the index is good only if
        // Figures gives the same order both times.
        ChooseFrom("Figure", Figures(), {this, [this](int index) { Take(Figures()[std::size_t(index)]); }});
    }
    void ChooseClip() {
        std::vector<std::string> names;
        for (auto& state : animation->States()) names.push_back(state->name);
        // The names go along as a copy, because the choice falls after this method has returned.
        // The frame number is kept for the new clip.
        ChooseFrom("Clip", names, {this, [this, names](int index) { animationName = names[std::size_t(index)]; }});
    }
    void NextFrame() { ++frame; }
    // Stops at 0: from 1 it goes to 0 and stays there.
    void FrameBefore() { frame = std::max(frame - 1, 0.0f); }

protected:
    // Take needs no more than the id. It has to be a figure with a ClipPlayer, since this call is
    // what first fills animation for OnFrame.
    void OnStart() override { Take("1001_1"); }

    void OnFrame() override {
        auto state = animation->Find(animationName);
        // A figure just taken may lack the clip that was chosen for the one before. Then no pose
        // is set until another clip is chosen.
        if (!state) return;
        if (!state->Playing()) animation->Play(animationName);
        // Speed 0 keeps the clip from running on by itself, and the time is set again in each
        // frame, so a changed number shows without a new start. At a rate of 30, say, frame 15
        // would lie at 0.5 s.
        state->speed = 0;
        state->time = frame / Clip::frameRate;
    }

private:
    static std::vector<std::string> Figures() {
        std::vector<std::string> names;
        // The id must come first, with a space behind it: Take reads what stands before the first
        // space, and the name only helps in choosing.
        for (auto& [id, row] : config::GetConfig<config::MonsterConfig>()->basic) names.push_back(id + " " + row->name);
        return names;
    }

    void Take(const std::string& figure) {
        // "1001_1 Name" gives "1001_1", and that gives 1001 and 1. An id without the underscore
        // makes at(1) throw.
        const auto numbers = Split(Split(figure, " ").front(), "_");
        auto path = battle::GetCharacterPrefabPath(ToNumber<int>(numbers.at(0)), ToNumber<int>(numbers.at(1)));
        auto prefab = Assets::Load<GameObject>(path);
        // Leaves before anything is replaced, so the figure before stays on the stage and can
        // still be stepped through.
        if (!prefab || !prefab->GetBelow<ClipPlayer>(true)) return Log("{} has no clips of this kind", figure);
        auto model = Copy(prefab);
        ShowOnStage(model);
        // The player of the copy, since OnFrame changes the speed and time of its states and the
        // loaded prefab should keep its own.
        animation = model->GetBelow<ClipPlayer>();
    }

    Ref<ClipPlayer> animation;
};

const Registered<HeroStateMachineTestLogic, SkillTestLogic, TestAnimationMonoBehaviour> registered;
// Delete is not among the harness's FighterKeys: TestEvent asks for it itself, and so it works for
// the monster too.
const DevTool heroStates("Fighters: a hero's states", RunHarness<HeroStateMachineTestLogic>({{"Right", "Run"},
                                                                                             {"Left Ctrl", "Dash"},
                                                                                             {"Space", "Jump"},
                                                                                             {"A", "Attack"},
                                                                                             {"Delete", "Be hit"}}));
const DevTool monsterStates("Fighters: a monster's states",
                            RunHarness<SkillTestLogic>({{"Right", "Run"}, {"1", "Skill"}, {"Delete", "Be hit"}}));
const DevTool clipFrames("Clips: frame by frame", RunTool<TestAnimationMonoBehaviour>(
                                                      {{"Another figure", &TestAnimationMonoBehaviour::ChooseFigure},
                                                       {"Another clip", &TestAnimationMonoBehaviour::ChooseClip},
                                                       {"Next frame", &TestAnimationMonoBehaviour::NextFrame},
                                                       {"Frame before", &TestAnimationMonoBehaviour::FrameBefore}}));

}
}
