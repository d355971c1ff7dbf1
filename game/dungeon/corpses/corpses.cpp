/*
 * Carries a fallen hero from his tomb to the player's choice and its outcome. PlayerCorpseSystem
 * loads and places the tomb, and a press on it asks for the popup. The popup answers with one of
 * two signals, bound to commands here: praying strengthens the main character, cursing raises the
 * fallen hero through a further signal. Both take the tomb away, and the same PlayerCorpseData
 * passes through all of these signals.
 */
#include "game/dungeon/corpses/corpses.h"
#include "engine/scene/assets.h"
#include "engine/ui/touch.h"
#include "game/app/service.h"
#include "game/battle/battle_field.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/templates/template_args.h"
#include "game/battle/world/entity_world.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/corpses/corpse_records.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/fighters/templates/template_manager.h"
#include "game/player_data/user_data_utils.h"

namespace dungeon {
using app::Service;
using player_data::UserDataUtils;

PlayerCorpseData::PlayerCorpseData(Ref<player_data::MainCharacterData> mainCharacterData, const Vector3& position)
    : MainCharacterData(std::move(mainCharacterData)), Position(position) {}

// Takes the fallen hero's final stats, equipment included, at his own level, and scales them by
// configuration: a final attack of 2000 with a scale of 0.1 gives 200. Nothing is stored, so each
// call works it out anew.
PlayerCorpseData::Blessing PlayerCorpseData::GetBlessing() const {
    int level = UserDataUtils::GetCharacterLevel(*MainCharacterData);
    auto stats = UserDataUtils::GenerateHeroDataWithEquipment(*MainCharacterData, level)->GetTotalStats();
    return {CorpseUtils::PrayModifierDuration(), float(stats->FinalAttack()) * CorpseUtils::PrayModifierAttackScale(),
            float(stats->FinalDef()) * CorpseUtils::PrayModifierDefScale(),
            float(stats->FinalHp()) * CorpseUtils::PrayModifierHpScale()};
}

// ---- The tomb

void PlayerCorpseTombView::OnCreate() {
    TouchArea::Of(gameObject)->onPress.Add(this, [this](Ref<GameObject>, bool down) {
        // The touch area reports the press and the release; counting both would open the popup
        // twice for one tap.
        if (down) onClick();
    });
}

static const std::string& PathOf(EffectPathIndex effect) { return HackToolsForEffector::Get()->GetEffectPath(effect); }

static void LoadEffect(EffectPathIndex effect, Callback<Ref<GameObject>> loaded) {
    // A copy, because the failure callback may need the path after this function has returned.
    std::string path = PathOf(effect);
    Assets::LoadInBackground<GameObject>(path, loaded, [path] { LogError("Not found asset {}", path); });
}

Ref<PlayerCorpseSystem> PlayerCorpseSystem::OfRun() {
    auto systems = DungeonService::World()->systemManager->GetSystems<PlayerCorpseSystem>();
    // A run without this system gives null, so callers have to check.
    return systems.empty() ? nullptr : systems.front();
}

// The tomb appears when its asset has loaded, not when this returns. Until then the tomb field
// isn't set for it, and DestroyTomb can't find it.
void PlayerCorpseSystem::Spawn(const Ref<PlayerCorpseData>& data) {
    auto place = [this, data](Ref<GameObject> asset) {
        auto stone = BattleUtils::Spawn(asset);
        // The stored position has just a meaningful x, with zeros for the rest, so the height must
        // come from the ground.
        stone->SetPosition(BattleUtils::ClampPositionToGround(data->Position));
        tomb = stone->Add<PlayerCorpseTombView>();
        tomb->onClick.Add([data] { RunSignal<ShowPlayerCorpsePopupSignal>()->Dispatch(data); });
    };
    LoadEffect(EffectPathIndex::PlayerCorpseTomb, {this, place});
}

void PlayerCorpseSystem::DestroyTomb() {
    if (!tomb) return;
    // The position is copied now, since the tomb is destroyed below and may be gone when the
    // effect has loaded.
    auto burst = [position = tomb->gameObject->Position()](Ref<GameObject> asset) {
        BattleUtils::Spawn(asset)->SetPosition(position);
    };
    LoadEffect(EffectPathIndex::PlayerCorpseTombCurse, {this, burst});
    tomb->gameObject->Destroy();
}

// ---- Setting up

void InitPlayerCorpseSystemCmd::Execute() {
    DungeonService::World()->systemManager->SetSystem(Make<PlayerCorpseSystem>(), GameLoopType::Update,
                                                      BattleLayer::inputRequests);
    Service::Get<CorpseDataManager>()->RequestCorpse(RunData()->GetNode());
}

Ref<PlayerCorpseData> CheckAndInitPlayerCorpseTombCmd::GetPlayerCorpseData() {
    auto manager = Service::Get<CorpseDataManager>();
    int nodeId = RunData()->GetNode();
    auto model = manager->GetCorpseModel(nodeId);
    // Without a stored corpse no random number is drawn. With a rate of 0.3, a draw of 0.2 shows
    // the corpse and 0.5 doesn't; a failed draw leaves it stored for another try.
    if (!model || gameRandom.Value() > CorpseUtils::DungeonTriggerCorpseRate()) return {};
    // Forgotten once it is given out, so the same corpse isn't met again. The model is held by the
    // local reference and stays usable below.
    manager->RefreshCorpseOfNode(nodeId);
    return Make<PlayerCorpseData>(model->MainCharacterData, Vector3(float(model->DeathPosition.PosOnXAxis), 0, 0));
}

// ---- The two choices

namespace {

class PrayPlayerCorpseCmd : public Command {
    Inject<PlayerCorpseData> data;

    // The two steps don't depend on each other: the tomb goes even if there is no main character
    // to bless.
    void Execute() override {
        if (auto hero = DungeonService::MainCharacter()) Bless(hero);
        if (auto corpses = PlayerCorpseSystem::OfRun()) corpses->DestroyTomb();
    }

    void Bless(const Ref<Entity>& hero) {
        auto gift = data->GetBlessing();
        auto character = hero->GetComponent<SkillComponent>()->character;
        // Health isn't part of this lasting modifier. It is given by a second one, as a single
        // heal.
        DefaultPrayInfo prayer{gift.duration, gift.attack, gift.defence};
        character->AddModifier(Make<PrayModifier>(prayer, hero));
        // Healing takes whole points, with the fraction cut off: 120.7 heals 120.
        InstantHpInfo heal{.point = std::trunc(gift.hp), .effectPath = PathOf(EffectPathIndex::HpPerHit)};
        character->AddModifier(Make<InstantHpModifierWithText>(heal, hero));
    }
};

class CursePlayerCorpseCmd : public Command {
    Inject<PlayerCorpseData> data;
    Inject<SpawnPlayerCorpseSignal> spawn;

    void Execute() override {
        auto corpses = PlayerCorpseSystem::OfRun();
        // Without the system there is no tomb to raise anyone from, so nobody is spawned either.
        if (!corpses) return;
        corpses->DestroyTomb();
        // Leads to SpawnPlayerCorpseCmd, which clamps the same position to the ground as the tomb
        // did, so he rises where it stood.
        spawn->Dispatch(data);
    }
};

// Supplies the base command with what differs for a fallen hero: his data, his place and the
// template he is built from.
class SpawnPlayerCorpseCmd : public AbsSpawnCharacterCmd {
    Inject<PlayerCorpseData> parameter;

    Ref<player_data::MainCharacterData> MainCharacterData() override { return parameter->MainCharacterData; }
    Vector3 PositionSpawn() override { return BattleUtils::ClampPositionToGround(parameter->Position); }
    Ref<Entity> CreateEntityFromTemplate(const Ref<MainCharacterTemplateArgs>& args) override {
        // CreatePlayerCorpse makes him a fighter of his own kind, although his arguments are those
        // of a main character.
        auto templates = DungeonService::GetEntry<EntityTemplateManager>(DungeonBlackBoardName::ENTITY_TEMPLATE);
        return templates->CreatePlayerCorpse(args);
    }
    void CreateEntityFinish(const Ref<Entity>&) override {}
    bool EnableSummonPest() override { return false; }
};

const Bindings bindings("corpses", [](Context& context) {
    context.commandBinder->Bind<PrayPlayerCorpseSignal>().To<PrayPlayerCorpseCmd>();
    context.commandBinder->Bind<CursePlayerCorpseSignal>().To<CursePlayerCorpseCmd>();
    context.commandBinder->Bind<SpawnPlayerCorpseSignal>().To<SpawnPlayerCorpseCmd>();
});

}
}
