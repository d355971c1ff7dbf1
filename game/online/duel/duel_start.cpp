/*
 * Leads a duel from its first picture to the start of the fight, and hands out runes and
 * cooldowns. EffectPrepare is the thread: it waits for the camera's visit to the opponent, then
 * for the choice of a rune, then for the banner, and shows the interface only at the end. Each
 * wait polls a shared flag that a callback sets. The rune and the start of the battle travel as
 * run signals to the two commands at the end, and the runes given are left in DuelArenaStaticData
 * for the replay.
 */
#include "game/online/duel/duel_start.h"
#include "engine/render/battle_camera.h"
#include "engine/render/camera.h"
#include "engine/render/clips.h"
#include "engine/scene/assets.h"
#include "game/analytics/arena_events.h"
#include "game/app/coroutiner.h"
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/camera/camera_controls.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/arena_runes.h"
#include "game/battle/states/state_machine_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/hero_config.h"
#include "game/config/items/ancient_formulas.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_interface.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_signals.h"
#include "game/online/duel/rune_popup.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"

namespace online {

using app::Service;
using app::SignalManager;
using battle::BattleUtils;
using battle::DungeonService;
using battle::Entity;
using battle::RunSignal;
using player_data::UserDataUtils;
using ui_services::ShowBlackMaskPopupSignal;
using ui_services::Utils::InstantiatePrefab;

// The timing of the opening, in seconds.
class ArenaStartEffectEditor : public Component {
    // The values below are defaults; Cinematic reads the timing from a component on a prefab it
    // loads.
    RECORD(ArenaStartEffectEditor, Component)
    FIELD(float, MOVE_CAMERA_TO_BOSS_DURATION) = 0.7f;
    // Has to outlast the black mask. With these defaults the mask starts 2.5 seconds after the
    // camera arrives and takes 1 second, so the picture is dark at 3.5, well before the 5 seconds
    // are over.
    FIELD(float, HOLD_CAMERA_DURATION) = 5;
    // With 0 the camera is back at once, which the mask hides.
    FIELD(float, MOVE_CAMERA_BACK_TO_MAIN_CHARACTER_DURATION) = 0;
    FIELD(float, DELAY_SHOW_BLACKMASK_WHEN_CAMERA_REACHED_TARGET) = 2.5f;
    FIELD(float, DELAY_SHOW_BOSS_NAME_WHEN_CAEMRA_REACHED_TARGET) = 1.5f;  // not read
    FIELD(float, SHOW_BLACK_MASK_DURATION) = 1;
    FIELD(float, HIDE_BLACK_MASK_DURATION) = 0.3f;
};
static Registered<ArenaStartEffectEditor> startEffectEditor;

static const config::ArenaConstantConfig& Constants() {
    return ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig();
}

// ---- The camera goes to see the opponent

namespace {

void ShowBlackMask(float duration, float from, float to, bool disableWhenFinish, Callback<> onFinish = {}) {
    SignalManager::Get<ShowBlackMaskPopupSignal>()->Dispatch({duration, from, to, disableWhenFinish, onFinish});
}

Routine ShowBlackMaskLater(float delay, float duration) {
    co_yield Seconds{delay};
    // The mask goes from 0 to 1 and isn't disabled afterwards, so it stays up while the camera
    // returns. The lift in Cinematic takes it away.
    ShowBlackMask(duration, 0, 1, false);
}

ShowArenaOpponentInfoPopupParameter OpponentCard(const ArenaModeParameter& duel) {
    const MainCharacterData& opponent = *duel.rightData;
    // The values fill the struct by position, so their order must follow its fields. The last one,
    // duel.rank, lands in Mmr.
    return {opponent.displayName,
            UserDataUtils::GetCharacterLevel(opponent),
            UserDataUtils::GetCharacterTotalPower(opponent),
            duel.ArenaTier,
            duel.ArenaDivision,
            duel.rank};
}

void Pose(const Ref<Entity>& fighter) {
    // With the state machine running, a change of state could replace the clip. Cinematic turns it
    // on again when the camera leaves, and without that the opponent would stay in his pose.
    fighter->GetComponent<battle::CharacterStateMachineComponent>()->SetEnable(false);
    auto clips = ClipsOf(fighter);
    if (clips && clips->Find("Victory")) clips->Play("Victory");
}

// Close to the opponent, and yet the player's own hero is whole in the picture.
Vector3 PlaceToSee(const Ref<Entity>& opponent) {
    constexpr float towardHero = 0.35f, lookAbove = 0.7f;
    auto placeOf = [](const Ref<Entity>& fighter) {
        return fighter->GetComponent<battle::CharacterMediatorComponent>()->Position();
    };
    const Vector3 place = placeOf(opponent);
    // Goes 0.35 of the way from the opponent to the hero. With the opponent at x = 10 and the hero
    // at x = 0 the result is 10 + (0 - 10) * 0.35 = 6.5.
    const Vector3 between = place + (placeOf(DungeonService::MainCharacter()) - place) * towardHero;
    // The height is added after the clamp, which would otherwise pull the point back to the
    // ground.
    return BattleUtils::ClampPositionToGround(between) + Vector3(0, lookAbove, 0);
}

// Narrow windows show as much of the ring as wide ones: the opponent keeps farther away than a monster.
void ShowMoreOfTheRing() {
    constexpr float toEachSide = 6.4f;
    const auto camera = battle::CameraComponent::OfBattle()->Controller()->Get<Camera>();
    // The width is only ever raised: 5 becomes 6.4, while 7 stays 7.
    camera->leastWidth = std::max(camera->leastWidth, toEachSide);
}

Ref<battle::CinematicCameraControl> Cinematic(Ref<ArenaModeParameter> duel, Callback<> finish) {
    auto timing = Assets::Load<GameObject>("Config/Prefabs/ArenaStartEffectEditor")->Get<ArenaStartEffectEditor>();
    // Takes the first of the enemy group, so the opponent must have been spawned before the camera
    // sets out.
    Ref<Entity> opponent = DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP)[0];
    battle::CinematicTargetData target(PlaceToSee(opponent));
    target.EaseInDuration = timing->MOVE_CAMERA_TO_BOSS_DURATION;
    target.HoldDuration = timing->HOLD_CAMERA_DURATION;
    battle::CameraComponent::OfBattle()->foe = battle::ModelOf(opponent);
    // These callbacks run long after this function has returned, so they hold the opponent, the
    // duel and the timing by value.
    target.onReached = [opponent, duel, timing] {
        Pose(opponent);
        RunSignal<ShowArenaOpponentInfoPopupSignal>()->Dispatch(OpponentCard(*duel));
        app::VORNCoroutiner::StartCoroutine(ShowBlackMaskLater(timing->DELAY_SHOW_BLACKMASK_WHEN_CAMERA_REACHED_TARGET,
                                                               timing->SHOW_BLACK_MASK_DURATION));
    };
    target.OnLeftTarget = [opponent] {
        RunSignal<HideArenaOpponentInfoPopupSignal>()->Dispatch();
        opponent->GetComponent<battle::CharacterStateMachineComponent>()->SetEnable(true);
    };
    // Runs when the camera is back. The view is widened while the mask still covers it, then the
    // mask fades from 1 to 0, and finish is called once the fade is done.
    auto lift = [timing, finish] {
        ShowMoreOfTheRing();
        ShowBlackMask(timing->HIDE_BLACK_MASK_DURATION, 1, 0, true, finish);
    };
    return Make<battle::CinematicCameraControl>(battle::CameraAccessLevel::God, std::vector{target},
                                                timing->MOVE_CAMERA_BACK_TO_MAIN_CHARACTER_DURATION,
                                                battle::CameraEase::EaseOut, lift);
}

Routine CameraFx(Ref<ArenaModeParameter> duel, Callback<> finish) {
    // The ring is seen for half a second before the camera moves.
    co_yield Seconds{0.5f};
    battle::CameraComponent::OfBattle()->AddControl(Cinematic(duel, finish));
}

}

// ---- The opening

Routine ArenaDungeonStartLogic::EffectPrepare(Ref<InjectionBinder>) {
    auto view = ArenaInterfaceView::OfRun();
    auto panel = view->Get<Panel>();
    // The interface stays transparent through the whole opening and comes back in the banner's
    // callback.
    panel->alpha = 0;
    // Shared and not a plain local, because the camera's callback may outlive this coroutine's
    // frame.
    auto isCameraBack = std::make_shared<bool>(false);
    app::VORNCoroutiner::StartCoroutine(CameraFx(parameter, [isCameraBack] { *isCameraBack = true; }));
    co_yield Until([isCameraBack] { return *isCameraBack; });

    // Ends at once when this duel has no choice of runes, and the banner follows directly.
    co_yield SelectRune(view);

    // Placed beside the interface and not below it, so that the transparent panel doesn't hide the
    // banner.
    auto banner = InstantiatePrefab<DuelArenaStartWarningContainer>("GUIPrefabs/Dungeon/DuelArenaStartWarningContainer",
                                                                    view->gameObject->Parent());
    dungeon::PlaySfx(ui_services::UISfx::ARENA_BATTLE_START);
    auto hasBannerGone = std::make_shared<bool>(false);
    banner->Play([hasBannerGone, panel] {
        *hasBannerGone = true;
        panel->alpha = 1;
    });
    co_yield Until([hasBannerGone] { return *hasBannerGone; });
}

Routine ArenaDungeonStartLogic::SelectRune(Ref<ArenaInterfaceView> view) {
    // Without any runes there is nothing to offer, and AnyRune would have nothing to draw from for
    // the opponent.
    if (ArenaUtilities::GetArenaConfig()->GetArenaRuneInfos().empty()) co_return;
    // Tiers are compared by their order in the enum, and the tier named in the config already has
    // runes.
    if (!Constants().enableRune || parameter->ArenaTier < Constants().GetTierEnableRune()) co_return;
    if (parameter->IsReplay()) {
        // A replay repeats the recorded pair and asks nobody. If its duel had no runes, nothing is
        // dispatched.
        if (auto runes = parameter->ArenaReplayData->SelectArenaRuneParameter)
            RunSignal<SelectArenaRuneSignal>()->Dispatch(runes);
        co_return;
    }
    auto popup =
        InstantiatePrefab<SelectArenaRunePopup>("GUIPrefabs/Dungeon/SelectArenaRunePopup", view->gameObject->Parent());
    auto isChosen = std::make_shared<bool>(false);
    popup->Show([isChosen](const Ref<config::ArenaRuneInfo>& rune) {
        // The opponent's rune is left null on purpose: SelectArenaRuneCmd draws one for him. A
        // recorded pair has both, so a replay draws none.
        RunSignal<SelectArenaRuneSignal>()->Dispatch(Make<SelectArenaRuneParameter>(rune, nullptr));
        *isChosen = true;
    });
    // The opening stands still until the player has chosen; no time limit is set here.
    co_yield Until([isChosen] { return *isChosen; });
}

void ArenaDungeonStartLogic::OnDungeonStart() { RunSignal<OnArenaStartBattleSignal>()->Dispatch(); }

// ---- The runes

namespace {

std::vector<Ref<Entity>> FightersOf(std::string_view group) {
    std::vector<Ref<Entity>> fighters;
    // Entities without a SkillComponent are left out, since the callers use that component
    // unchecked.
    for (Ref<Entity> entity : DungeonService::World()->groupManager->GetEntities(group))
        if (entity->HasComponent<battle::SkillComponent>()) fighters.push_back(entity);
    return fighters;
}

Ref<battle::Modifier> ModifierOf(const config::ArenaRuneInfo& rune, const Ref<Entity>& fighter) {
    // The config's numbers are turned into floats once, for all the modifiers below.
    const float power = float(rune.runePower), seconds = float(rune.runeDuration);
    switch (rune.GetRuneType()) {
        case RuneType::ARCANE:
            // Takes what remains and not the power itself: a power of 0.25 gives a ratio of 0.75.
            // The other runes use the power as it is.
            return Make<battle::ArenaRuneArcaneModifier>(
                battle::ArenaRuneArcaneModifier::Info{.ratio = 1 - power, .duration = seconds});
        case RuneType::HASTE:
            return Make<battle::ArenaRuneHasteModifier>(battle::MovementSpeedBuff{{seconds}, power, false}, fighter);
        case RuneType::HEALTH:
            return Make<battle::ArenaRuneHealthModifier>(
                battle::DefaultRuneHealthInfo{.duration = seconds, .percent = power}, fighter);
        // Whatever type isn't named above is treated as an attack rune.
        default: return Make<battle::ArenaRuneAttackModifier>(battle::AttackBuff{{seconds}, power, false}, fighter);
    }
}

class SelectArenaRuneCmd : public Command {
    Inject<SelectArenaRuneParameter> Parameter;

    void Execute() override {
        // The player's own rune must be set, as it is used without a check. Only the enemy's may
        // be null.
        auto own = Parameter->allianecRune, enemy = Parameter->enemyRune;
        if (!enemy) enemy = AnyRune();
        Give(own, BattleUtils::ALLIANCE_GROUP);
        Give(enemy, BattleUtils::ENEMY_GROUP);
        services::SendCoreLoopChooseRune(ToText(own->GetRuneType()), ArenaUtilities::CurrentSeason());
        // Stored after the draw, so that the replay gets the rune the opponent really had.
        // DuelEndCmd reads it when the duel is over.
        Service::Get<DuelArenaStaticData>()->selectArenaRuneParameter = Make<SelectArenaRuneParameter>(own, enemy);
    }

    // Not a draw of the battle's: a replay, which knows the rune, must draw as the duel did.
    static Ref<config::ArenaRuneInfo> AnyRune() {
        auto runes = ArenaUtilities::GetArenaConfig()->GetArenaRuneInfos();
        // SelectRune has turned away an empty list before this is reached; with one, at() would
        // throw.
        return runes.at(std::size_t(RandomByClock().Range(0, int(runes.size()))));
    }

    static void Give(const Ref<config::ArenaRuneInfo>& rune, std::string_view group) {
        // A new modifier is made for each fighter, because most of them are built with the fighter
        // they act on.
        for (auto& fighter : FightersOf(group))
            fighter->GetComponent<battle::SkillComponent>()->character->AddModifier(ModifierOf(*rune, fighter));
    }
};

// ---- Strong skills must be waited for

class OnArenaStartBattleCmd : public Command {
    void Execute() override {
        // Both sides are treated alike. Requirements with an empty id are skipped, as no skill
        // could be looked up for them.
        for (auto group : {BattleUtils::ALLIANCE_GROUP, BattleUtils::ENEMY_GROUP})
            for (auto& fighter : FightersOf(group))
                for (auto& [id, requirement] :
                     fighter->GetComponent<battle::SkillComponent>()->character->GetSkillCastingRequirements())
                    if (!id.empty()) CoolDown(id, *requirement);
    }

    static void CoolDown(const std::string& id, battle::SkillCastingRequirement& requirement) {
        const float ratio = float(Constants().cooldownRatio);
        auto row = config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(items::SkillConfigId(id));
        // A skill without a row in the config is passed over here. The level itself is included:
        // with a limit of 10, a skill unlocked at 10 has to cool down, and one unlocked at 9
        // doesn't.
        if (row && row->unlockLevel >= Constants().skillLevelEnableCooldown) {
            // The cooldown must be started before its remaining time can be adjusted. The charges
            // are used up as well, so that none is left to cast with during the wait.
            requirement.StartCooldown();
            requirement.AdjustRemainingOfTimeCooldownByRatio(ratio);
            requirement.ConsumeAllCharges();
        }
        // A separate test and not an else: ancient skills are known by their id, whether or not
        // the config has a row for them. The adjustment is given in time, so a duration of 20 with
        // a ratio of 0.5 passes 10.
        if (items::AncientUtils::IsAncientSkill(id))
            requirement.AdjustRemainingOfTimeCooldownByRawValue(requirement.GetDuration() * ratio);
    }
};

// Ties the two signals sent by the opening to the commands above, in the run's own binder.
const dungeon::Bindings bindings("duel start", [](Context& context) {
    context.commandBinder->Bind<SelectArenaRuneSignal>().To<SelectArenaRuneCmd>();
    context.commandBinder->Bind<OnArenaStartBattleSignal>().To<OnArenaStartBattleCmd>();
});

}
}
