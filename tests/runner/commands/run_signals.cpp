// Sends a run what no shipped skill sends yet, and checks its answer.
#include "engine/render/clips.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using namespace engine;
using battle::DungeonService;

// Plays the signals of one whole form in order: a time before it, its start, a time within it, a
// loss by damage and its end, with the icon looked at in between.
void CheckArcaneIcon(const Words&) {
    auto hero = DungeonService::MainCharacter();
    auto signals = DungeonService::Signals();
    // The icon is looked up anew at each call, since it comes and goes with the form; a pointer
    // kept from one moment could not show that.
    auto icon = [icons = hero->GetComponent<battle::ModifierCacheComponent>()] {
        return icons->GetSpecialModifier(battle::ModifierVisualType::ArcaneForm);
    };

    // No form has begun yet, so the icon must not take this 9 from anywhere later: the check after
    // the next signal wants 0.
    signals->Get<battle::UpdateArcaneFormRemainingDurationSignal>()->Dispatch(hero, 9.0f);
    signals->Get<battle::ChangeToArcaneFormSignal>()->Dispatch(hero);
    if (icon()->TimeRemaining() != 0 || icon()->IsPassive()) Fail("a new icon must show a time of 0");
    signals->Get<battle::UpdateArcaneFormRemainingDurationSignal>()->Dispatch(hero, 4.0f);
    if (icon()->TimeRemaining() != 4) Fail("the icon has not taken the time");
    signals->Get<battle::ArcaneFormReduceDurationByTakingDamageSignal>()->Dispatch(hero, 0.5f);
    signals->Get<battle::BackToNormalFormSignal>()->Dispatch(hero);
    if (icon()) Fail("the icon has stayed");
}
const ScriptCommand arcaneIcon("arcane_icon", "it comes and goes with the form, and has its time", CheckArcaneIcon);

// Built in code, so that the check needs no asset; one plain clip is enough, as only its speed is
// looked at.
Ref<GameObject> EffectWithAClip() {
    auto effect = GameObject::New("Swing");
    effect->SetActive(false);
    effect->Add<battle::EffectGameObjectItem>();
    auto clips = Make<ClipSet>();
    clips->clips.push_back(Make<Clip>());
    effect->Add<ClipPlayer>()->clips = clips;
    return effect;
}

// The effect is taken from the pool only after the pause has begun, so it wasn't there when the
// signal was sent; its clip must still stand at speed 0, and go on at 1 afterwards.
void CheckPausedEffect(const Words&) {
    auto pause = DungeonService::Signals()->Get<battle::PauseDungeonTimeSignal>();
    auto pool = DungeonService::GetEntry<battle::EffectPool>(battle::DungeonBlackBoardName::VFX_POOL);
    pause->Dispatch(true);
    auto clip = pool->Obtain("Swing", EffectWithAClip())->Get<ClipPlayer>()->States().front();
    if (clip->speed != 0) Fail("it moves in the pause");
    pause->Dispatch(false);
    if (clip->speed != 1) Fail("it does not go on");
}
const ScriptCommand pausedEffect("paused_effect", "one that is started in a pause waits for its end",
                                 CheckPausedEffect);

}
}
