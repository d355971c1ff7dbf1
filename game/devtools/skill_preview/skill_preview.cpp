// Shows the skills of one monster: he has no mind, and casts whatever is tapped.
#include "engine/core/text.h"
#include "engine/ui/lists.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/templates/template_args.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/devtools/ai_test/ai_test.h"
#include "game/devtools/ai_test/requested_monster.h"
#include "game/devtools/hit_boxes.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/ui_services/popup.h"

namespace devtools {
namespace {

using battle::DungeonService;
using battle::Entity;

// Added to the hero's x position to place the monster.
constexpr float distanceToHero = 4.5f;
// How long a cast button is held down before it is let go.
constexpr float pressSeconds = 0.1f;

// The buttons of the monster on show, and what each of them casts.
class SkillPreviewInput : public RegionObject {
public:
    // The monster must already have its input component and its template arguments, since both are
    // read without a check. The ids of the group and subgroup in those arguments decide which
    // skills are listed.
    explicit SkillPreviewInput(const Ref<Entity>& monster)
        : monster(monster), characterInput(monster->GetComponent<battle::CharacterInputComponent>()->characterInput) {
        auto& data = *monster->GetComponent<battle::CacheTemplateArgsComponent>()->args->heroData;
        auto monsters = config::GetConfig<config::MonsterConfig>();
        skillIds = monsters->ListAllActiveAndPassiveSkills(data.groupId, data.subId);
        // Only the number of castable skills is kept; IsActive relies on their standing first in
        // skillIds. With 3 of 5 castable, indexes 0 to 2 are active and 3 and 4 are passive.
        activeCount = int(monsters->ListAllSkillsBy(data.groupId, data.subId, true).size());
    }

    const std::vector<std::string>& SkillIds() const { return skillIds; }  // first those that can be cast
    bool IsActive(int index) const { return index < activeCount; }

    // Plays a short press of a button: cast, wait, release. Orders count from 1 while indexes
    // count from 0, so the first skill is cast as order 1, and the release must name the same
    // order as the cast.
    Routine Press(int index) {
        const int order = index + 1;
        characterInput->CastSkill(order, skillIds.at(std::size_t(index)));
        co_yield Seconds{pressSeconds};
        characterInput->ReleaseCastSkill(order);
    }

    std::string Describe(int index) const {
        // Passive skills return here, before the search among the configurations of active skills.
        if (!IsActive(index)) return "passive";
        auto model = ModelOf(monster);
        auto skill = model->Get<battle::ActiveSkillEventFrameConfig>()->FindSkillConfigBySkillStatsId(
            skillIds.at(std::size_t(index)));
        return fmt::format("{}, {:.2f} s", skill->animationName, skill->Duration());
    }

private:
    const Ref<Entity> monster;
    const Ref<battle::CharacterInput> characterInput;
    std::vector<std::string> skillIds;
    int activeCount = 0;
};

class SkillPreviewCell : public Component {
    RECORD(SkillPreviewCell, Component)
    FIELD(Ref<Label>, lb_skill);
    FIELD(Ref<Label>, lb_timing);
    // Looked up at the tap, so the list can give the cell another skill without adding a second
    // listener.
    Callback<> cast;

protected:
    void OnCreate() override {
        OnClick(gameObject).Add([this] { cast(); });
    }
};

class SkillPreview : public ui_services::BasePopup {
    RECORD(SkillPreview, BasePopup)
    FIELD(Ref<TextInput>, lb_id);
    FIELD(Ref<GameObject>, btn_show);
    FIELD(Ref<ListView>, skills);

    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        GameObject::New("HitBoxes")->Add<HitBoxes>();
        // The flag is static and so outlives this popup; OnDestroy has to switch it off again.
        battle::SceneGizmoRendererComponent::visible = true;
        OnClick(btn_show).Add(this, &SkillPreview::Request);
    }
    void OnDestroy() override {
        battle::SceneGizmoRendererComponent::visible = false;
        BasePopup::OnDestroy();
    }

    // Nobody is hurt for good, or no skill could be cast any more.
    void OnFrame() override {
        // The entity is null before the first monster arrives and while the next one loads, so it
        // is checked in each frame.
        for (auto& fighter : {DungeonService::MainCharacter(), entity})
            if (fighter) Heal(*fighter);
    }

private:
    static void Heal(const Entity& fighter) {
        auto health = fighter.GetComponent<battle::HealthComponent>();
        // The dead are left alone, so the monster that Request kills isn't given its health back.
        if (health && health->IsAlive()) health->SetCurHealth(health->MaxHealth());
    }

    // Replaces the monster on show. An id that isn't found returns early and leaves the present
    // monster in place; otherwise the old one is killed, and Show takes over when the new one is
    // delivered.
    void Request() {
        auto hero = DungeonService::MainCharacter()->GetComponent<battle::CharacterMediatorComponent>();
        auto mob = RequestedMonster::Find(lb_id->text, hero->Position() + Vector3(distanceToHero, 0));
        if (!mob) return;
        if (entity) entity->GetComponent<battle::HealthComponent>()->ChangeToDeath(battle::DeathReason::InstantKill);
        // Cleared at once, so nothing here works on the old monster while the new one loads.
        entity = nullptr;
        // Held in a member, so the request doesn't end with this function while it still has to
        // call Show.
        request = Make<RequestedMonster>(*mob, Callback<Ref<Entity>>(this, &SkillPreview::Show));
        request->Load();
    }

    // Receives the loaded monster, or null, in which case nothing is shown. The input must be made
    // before the list, because the rows ask it for their texts.
    void Show(const Ref<Entity>& monster) {
        if (!monster) return;
        entity = monster;
        // With his own decisions switched off, he casts only what the rows tell him to.
        entity->GetComponent<battle::NewMonsterAIComponent>()->SetEnable(false);
        input = Make<SkillPreviewInput>(entity);
        skills->Show<SkillPreviewCell>(int(input->SkillIds().size()), [this](SkillPreviewCell& cell, int index) {
            cell.gameObject->name = cell.lb_skill->text = input->SkillIds()[std::size_t(index)];
            cell.lb_timing->text = input->Describe(index);
            cell.Get<Button>()->SetUsable(input->IsActive(index));
            // The input is looked up at the tap rather than captured, so a row uses the one that
            // belongs to the present monster.
            cell.cast = {this, [this, index] { StartTask(input->Press(index)); }};
        });
    }

    Ref<Entity> entity;
    Ref<RequestedMonster> request;
    Ref<SkillPreviewInput> input;
};

class ShowSkillPreviewCmd : public ui_services::BaseShowPopupCmd {
    void Execute() override { GetInstance<SkillPreview>("GUIPrefabs/DevTools/SkillPreview")->SetActive(true); }
};

// The field on which monsters are watched, with another panel.
class SkillPreviewModeLogic : public TestAIBattleModeLogic {
public:
    SkillPreviewModeLogic()
        : TestAIBattleModeLogic(TestAIInMode::Adventure, config::ScenarioDifficulty::NORMAL, "DevScene") {}

private:
    // Puts this preview's command in the place where the base class asks for a panel.
    void AddPanelStep(CommandBinding& steps) const override { steps.To<ShowSkillPreviewCmd>(); }
};

void OpenPreview() {
    // The hero is set up before the signal that loads the dungeon.
    PlayAsTestHero();
    app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<SkillPreviewModeLogic>());
}

const Registered<SkillPreviewCell, SkillPreview> registered;
const DevTool tool("Skills: preview", &OpenPreview);

}
}
