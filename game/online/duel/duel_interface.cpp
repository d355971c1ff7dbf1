/*
 * Draws the duel's overlay: a bar for each fighter, the time left and the opening banner.
 * InitArenaInterfaceSignal builds the view, whose mediator passes the spawn signals on, and each
 * of these gives a fighter to his bar. The view therefore has to stand before the fighters spawn.
 * The clock is worked out anew from the run's data every frame.
 */
#include "game/online/duel/duel_interface.h"
#include "engine/io/device.h"
#include "engine/scene/mediator_of.h"
#include "game/app/coroutiner.h"
#include "game/app/time_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/config/dungeons/arena_config.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_signals.h"
#include "game/records/character_data.h"
#include "game/ui_services/popup.h"

namespace online {

using battle::DungeonService;
using battle::Entity;

static const Registered<ArenaCharacterHealthBarView, ArenaInterfaceView, DuelArenaStartWarningContainer> registered;

// ---- A fighter's bar

void ArenaCharacterHealthBarView::Track(const Ref<MainCharacterData>& data, const Ref<Entity>& fighter) {
    ShowHero(*data);
    items::Utils::GetCharacterAvatar(data, sp_avatar);
    HeroHealthBarView::Track(fighter);
    // Set after the base's Track, so the slow layer starts full and at rest whatever that call did
    // to it.
    curHealth = 1;
    TweenSlider->from = TweenSlider->to = 1;
    TweenSlider->ResetToBeginning();
}

ArenaCharacterHealthBarView::Entries ArenaCharacterHealthBarView::StatusEntries() const {
    using enum battle::ModifierVisualType;
    Entries entries = HeroHealthBarView::StatusEntries();
    auto icons = entity->GetComponent<battle::ModifierCacheComponent>();
    for (auto& modifier : entity->GetComponent<battle::SkillComponent>()->character->GetListModifiers()) {
        auto icon = icons->GetModifierVisualInfo(modifier);
        const auto type = icon->Type();
        if (type == ArenaRuneAttack || type == ArenaRuneArcane || type == ArenaRuneHaste || type == ArenaRuneHealth)
            entries.push_back(icon);
    }
    return entries;
}

void ArenaCharacterHealthBarView::ShowHealth(float fraction) {
    // A sliver stays visible while any health is left: 0.004 is drawn as 0.011, and the layer is
    // hidden at 0.
    if (fraction > 0) fraction = std::max(fraction, 0.011f);
    sp_drop->fillAmount = fraction;
    sp_drop->SetEnabled(fraction > 0);
    // The direct layer is already up to date here. Without this return a repeated value would
    // restart the tween with its delay, and the slow layer would be held back.
    if (fraction == curHealth) return;
    curHealth = fraction;
    TweenSlider->duration = duration;
    TweenSlider->delay = delay;
    // Starts from where the slider is now, so a hit during the movement causes no jump: on its way
    // from 1 to 0.6, struck at 0.8 down to 0.3, it goes from 0.8 to 0.3.
    TweenSlider->from = slider->value;
    TweenSlider->to = fraction;
    TweenSlider->Restart();
}

// ---- The interface

Ref<ArenaInterfaceView> ArenaInterfaceView::OfRun() { return DungeonService::Binder()->Get<ArenaInterfaceView>(); }

void ArenaInterfaceView::OnCreate() {
    BattleInterfaceView::OnCreate();
    // Read before the next line changes it; OnDestroy puts this value back.
    timeSleep = device::IsKeptAwake();
    device::KeepAwake(true);
    battleTime = ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig().battleTime;
}

void ArenaInterfaceView::OnDestroy() {
    device::KeepAwake(timeSleep);
    BattleInterfaceView::OnDestroy();
}

void ArenaInterfaceView::Init() {
    AddControls("GUIPrefabs/UserButtonInputController", gameObject)->Get<dungeon::UserButtonInputLayout>()->Init();
}

void ArenaInterfaceView::OnFrame() {
    BattleInterfaceView::OnFrame();
    auto run = dungeon::RunData();
    // Held at 0, so a run longer than battleTime shows no negative time.
    if (run) lb_time->text = app::TimeUtils::TimeToString(std::max(ToWhole(battleTime - run->GetTimePlayed()), 0));
}

// ---- The banner

void DuelArenaStartWarningContainer::Play(Callback<> callback) {
    // Group 1 brings the banner in, Hold waits, group 2 takes it away, and then the caller's
    // callback runs.
    Play(1, [self = Ref(this), callback] { app::VORNCoroutiner::StartCoroutine(Hold(self, callback)); });
}

// A coroutine copies its by-value parameters into its frame, so self and callback outlive the
// lambda that started it, and the banner stays alive through the wait.
Routine DuelArenaStartWarningContainer::Hold(Ref<DuelArenaStartWarningContainer> self, Callback<> callback) {
    co_yield Seconds{self->hold};
    self->Play(2, callback);
}

void DuelArenaStartWarningContainer::Play(int group, Callback<> onEnd) {
    // Both groups share one PlayTween. If the first handler stayed, the end of group 2 would start
    // Hold again, and so on without end.
    playTween->onFinished.Clear();
    playTween->onFinished.Add(onEnd);
    playTween->tweenGroup = group;
    playTween->Play();
}

// ---- Its bindings

namespace {

class ArenaInterfaceMediator : public MediatorOf<ArenaInterfaceView> {
    RECORD(ArenaInterfaceMediator, Mediator)
    void OnRegister() override {
        Listen<OnSpawnLeftArenaCharacterSignal>(&ArenaInterfaceView::OnSpawnLeftCharacter);
        Listen<OnSpawnRightArenaCharacterSignal>(&ArenaInterfaceView::OnSpawnRightCharacter);
    }
};

class ArenaCharacterHealthBarMediator : public MediatorOf<ArenaCharacterHealthBarView> {
    RECORD(ArenaCharacterHealthBarMediator, Mediator)
    void OnRegister() override { view->ListenToRun(); }
};

class InitArenaInterfaceCmd : public ui_services::BaseShowPopupCmd {
    void Execute() override { GetInstance<ArenaInterfaceView>("GUIPrefabs/Dungeon/ArenaInterfaceView")->Init(); }
};

const dungeon::Bindings bindings("duel interface", [](Context& context) {
    context.commandBinder->Bind<InitArenaInterfaceSignal>().To<InitArenaInterfaceCmd>();
    context.mediationBinder->Bind<ArenaInterfaceView>().To<ArenaInterfaceMediator>();
    context.mediationBinder->Bind<ArenaCharacterHealthBarView>().To<ArenaCharacterHealthBarMediator>();
});

}
}
