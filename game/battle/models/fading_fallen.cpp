/*
 * Turns a monster's model pale and shadowless once its entity's health is gone, and fades it out
 * as the Death status ends. Each frame the state is read from the entity behind the model's
 * EntityReference, and two setters touch the surfaces only when the value differs from the one
 * shown. Disabling brings both back to normal.
 */
#include "game/battle/models/fading_fallen.h"
#include "engine/render/ground_shadow.h"
#include "engine/render/model.h"
#include "game/battle/battle_utils.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/draw_order.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/status/character_status.h"

namespace battle {

static Registered<FadingFallen> registered;

void FadingFallen::OnEnable() { reference = Get<EntityReference>(); }

void FadingFallen::OnFrame() {
    constexpr float seconds = 0.14f;
    const auto& fighter = reference ? reference->entity : nullptr;
    if (!BattleUtils::IsValidEntity<CharacterStatusComponent>(fighter)) return;
    ShowFallen(HasFallen(fighter));
    const auto status = fighter->GetComponent<CharacterStatusComponent>();
    // The fade fills the last 0.14 seconds of the status: with 0.07 left alpha is 0.5, and with
    // more than 0.14 left the clamp holds it at 1.
    if (status->Is(Status::Death)) Show(std::clamp(Cast<DeathStatus>(status->CurStatus)->Left() / seconds, 0.0f, 1.0f));
}

// The model may serve another monster next.
void FadingFallen::OnDisable() {
    Show(1);
    ShowFallen(false);
}

void FadingFallen::ShowFallen(bool fallen) {
    constexpr float pale = 0.82f;
    // The draw order is shifted by a step and later shifted back, so a repeated call with the same
    // value must not get through, or the shift would add up.
    if (fallen == hasFallen) return;
    hasFallen = fallen;
    if (fallen) CharacterObjectCaching::Of(gameObject)->ForceFinishFlash();
    for (auto& surface : gameObject->AllBelow<Surface>(true)) {
        surface->haze = fallen ? pale : 0;
        surface->drawOrder += fallen ? draw_order::stepOfFallen : -draw_order::stepOfFallen;
    }
    for (auto& shadow : gameObject->AllBelow<GroundShadow>(true)) shadow->SetEnabled(!fallen);
}

void FadingFallen::Show(float alpha) {
    if (alpha == shown) return;
    shown = alpha;
    for (auto& surface : gameObject->AllBelow<Surface>(true)) surface->OwnMaterial()->SetFloat("_Alpha", alpha);
}

}
