#include "game/battle/crowd/wind_up_outline.h"
#include "engine/core/time.h"
#include "engine/render/model.h"
#include "engine/scene/stillness.h"
#include "game/battle/battle_utils.h"
#include "game/battle/hud/hud_pool.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/terms/state_name.h"
#include "game/battle/world/entity_world.h"

namespace battle {

static Registered<WindUpOutline> registered;

void WindUpOutline::OnEnable() { reference = Get<EntityReference>(); }

// The model may serve another monster next.
void WindUpOutline::OnDisable() {
    sinceWindUp = {};
    Show(0);
}

static bool IsInSkill(const Ref<Entity>& fighter) {
    return BattleUtils::IsValidEntity<CharacterStateMachineComponent>(fighter) &&
           fighter->GetComponent<CharacterStateMachineComponent>()->GetCurrentStateName() == StateName::SKILL;
}

static std::optional<float> SinceWindUpOf(const Ref<Entity>& fighter) {
    const auto caster = IsInSkill(fighter) ? fighter->GetComponent<SkillComponent>() : nullptr;
    if (!caster || !caster->character->IsChanneling()) return {};
    const auto id = caster->character->ShowChannelingSkillId();
    const float since = caster->character->GetChannelingSkill()->Elapsed();
    const auto& skills = *caster->equippedSkills;
    for (int order = 1; order <= skills.GetActiveCount(); ++order) {
        const auto& skill = skills.GetActive(order);
        if (skill.skillId == id && skill.skillConfig && since < skill.skillConfig->WindUp()) return since;
    }
    return {};
}

float WindUpOutline::WantedBreadth() const {
    constexpr float thick = 0.09f, thin = 0.045f, glint = 0.25f, fade = 0.15f;
    if (!sinceWindUp) return 0;
    return std::lerp(thick, thin, std::clamp((*sinceWindUp - glint) / fade, 0.0f, 1.0f));
}

// The light line keeps the red apart from red figures, and is seen by those who see no red.
void WindUpOutline::Show(float newBreadth) {
    if (newBreadth == breadth) return;
    breadth = newBreadth;
    if (!ring) {
        ring = Material::New("Ring");
        ring->SetColor("_Outer", {0.95f, 0.1f, 0.08f});
        ring->SetColor("_Inner", {1, 0.95f, 0.8f});
    }
    ring->SetFloat("_Breadth", breadth);
    for (auto& surface : gameObject->AllBelow<Surface>(true)) surface->outline = breadth > 0 ? ring : nullptr;
}

void WindUpOutline::OnFrame() {
    constexpr float growth = 1.5f, loss = 1;  // a second
    if (!isMotionSeen || BattleUtils::IsPaused()) return;
    const Ref<Entity> fighter = reference ? reference->entity : nullptr;
    sinceWindUp = SinceWindUpOf(fighter);
    if (HasFallen(fighter)) return Show(0);
    const float wanted = WantedBreadth();
    Show(std::clamp(wanted, breadth - loss * Time::Delta(), breadth + growth * Time::Delta()));
}

}
