/*
 * Gives the tests of the minds their stage, their configs and their means of meddling. The static
 * builders make configs with fixed defaults and lay the JSON of the test over them. The order
 * matters: first MonsterAndFoe or HeroAndFoe for the fighter and foe, then Give, which binds a new
 * mind to that fighter, and only then Point and the rest that reads the mind. Each started action
 * leaves its id in begun.
 */
#pragma once
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "tests/unit/fighters/fighters.h"

namespace battle {

// A monster at x = 10 or a hero at 0, steered by the actions that a test writes down, and the one he is after.
struct Minds : Fighters {
    // The JSON is read last, so it overrides the defaults. Equal bounds leave nothing to chance:
    // an action always starts with 100 points and no startup time. The score falls as the id
    // rises, so id 2 gets -2.
    static Ref<ActionConfig> Action(ActionName kind, int id, const char* fields = "{}") {
        auto config = Make<ActionConfig>("test", kind);
        config->id = id;
        config->score = float(-id);
        config->flagEnable = AIFlag::ALL;
        config->basicPoint = {100, 100};
        config->originalStartupTime = {0, 0};
        json::Into(*config, fields);
        return config;
    }
    // An action that gets ready by itself; one from Action keeps its points until a trigger, a
    // buff or the test changes them.
    static Ref<ActionConfig> Eager(ActionName kind, int id, const char* fields = "{}") {
        auto config = Action(kind, id, fields);
        config->AddTrigger(Trigger(ActionTriggerType::ALWAYS_TRUE));
        return config;
    }
    static Ref<ActionTriggerConfig> Trigger(ActionTriggerType type, const char* fields = "{}") {
        auto config = Make<ActionTriggerConfig>("test", type);
        json::Into(*config, fields);
        return config;
    }
    static Ref<ConditionConfig> Condition(ConditionType type, const char* fields = "{}") {
        auto config = Make<ConditionConfig>(type);
        json::Into(*config, fields);
        return config;
    }

    void MonsterAndFoe() {
        Monster();
        foe = DungeonService::MainCharacter();
    }
    void Dismiss() const {  // with his model: a hundred of them would go on playing
        // Fetched before the fighter is deleted, while he can still lead to it.
        const Ref<GameObject> model = ModelOf(fighter);
        fighter->Delete();
        model->Destroy();
    }
    void HeroAndFoe(Vector3 at) {
        auto args = HeroArgs();
        SkillOn(args->instance, "1_1_30")->eventFrameConfigs.at(0)->frame = 0;  // off the ground before a blow cuts in
        Hero(args);
        foe = Dummy({.position = at});
        // Dummies count as ARENA, so the mind has to look there to find this foe.
        senses->group = {{EntityGroupType::ARENA}};
    }
    // May be called again for the same fighter. It replaces mind but does not empty begun, so ids
    // from before stay in it.
    void Give(const ActionConfigs& actions) {
        mind = fighter->MakeComponent<NewMonsterAIComponent>(fighter, actions, senses, "test");
        mind->On_ExecuteAction.Add([this](const Ref<AbsAction>& action) { begun.push_back(action->id); });
    }
    void GiveShipped(const char* key) {
        // Must come before Give, which passes senses on to the new mind.
        senses = AIEditorTools::Get()->GetAdvanceConfig(key);
        Give(AITools::GetActionConfigs(key));
    }

    // A reference, so tests can also set the points. The id must belong to an action of the mind,
    // for nothing here checks it.
    float& Point(int id) { return mind->GetAction(id)->point; }
    Vector3 Place() const { return AIBody(fighter).Position(); }
    static void Put(const Ref<Entity>& entity, Vector3 at) { AIBody(entity).Mediator().SetPosition(at); }
    // Only announces the cast to the observer; the foe himself does nothing.
    void FoeCasts(const char* skillId) { DungeonService::Observer()->NotifyCastSkill(foe->Id, skillId); }
    void TakeWing(float height) {
        MovementComponent& movement = AIBody(fighter).Movement();
        movement.clampPositionToGround = movement.isApplyGravity = movement.cacheIsApplyGravity = false;
        movement.ChangeMovementConfigDataTo(GameObject::New("Wings")->Add<SimpleMovementConfigData>());
        movement.ResetToDefaultGravityControl();
        Put(fighter, {10, height});
        // Comes after Put, because Place reads where the fighter is now.
        AIBody(fighter).Mediator().originalPos = Place();
    }
    // Takes a share of the maximum, not of what is left: 0.25 is a quarter and 1 kills. It needs a
    // foe as the dealer and uses up one tick itself.
    void Wound(float share) {
        HealthComponent& health = AIBody(fighter).Health();
        auto hit = Make<DamageInfo>(DamageSource::Skill, DamageType::Pure, foe, fighter, share * health.MaxHealth());
        hit->playBeHitVfx = false;
        health.ReceiveDamage(hit);
        Tick();
    }

    Ref<NewAIAdvanceConfig> senses = Make<NewAIAdvanceConfig>();
    Ref<NewMonsterAIComponent> mind;
    Ref<Entity> foe;
    std::vector<int> begun;  // the ids of the actions that have executed
};

}
