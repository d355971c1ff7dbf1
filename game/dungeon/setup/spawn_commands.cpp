/*
 * Brings fighters into the battle on request. For a hero, the body prefab is loaded, then the
 * cosmetic weapon; his model is dressed, his entity created and his passives cast, and after a
 * wait with the model hidden he is shown, announced and given his pet. Subclasses supply the
 * character, the place and the kind of entity. For a monster, the data is completed and checked,
 * the prefab loaded and the result handed to the requester's callback, where null means failure.
 */
#include "game/dungeon/setup/spawn_commands.h"
#include "engine/core/log.h"
#include "game/app/coroutiner.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/input/input_mapping.h"
#include "game/battle/models/dressed_models.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/config/stat_builders.h"
#include "game/doors/double_exp_buff.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/layout/dungeon_layout.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/battle_assets.h"
#include "game/dungeon/setup/preloading.h"
#include "game/dungeon/setup/spawning.h"
#include "game/fighters/templates/summon_pet.h"
#include "game/fighters/templates/template_manager.h"
#include "game/records/character_data.h"

namespace dungeon {
using Name = DungeonBlackBoardName;
using Template = const Ref<GameObject>&;

// ---- Any hero

void AbsSpawnCharacterCmd::Begin() {
    BeforeSpawn();
    auto hero = MainCharacterData();
    Need(GetCharacterPrefabPath(hero->groupId, hero->subId), [this](Template prefab) { mainCharPrefab = prefab; });
}

// This second load is outside the count that Need keeps; the step stays held because Finish is not
// called before ReEnable. A weapon that cannot be loaded does not stop the hero: the error is
// logged only if he wears one, and Spawn accepts a null prefab.
void AbsSpawnCharacterCmd::OnLoaded() {
    auto hero = MainCharacterData();
    items::CharacterVisualInfo weapon, cosmetic;
    battleModeLogic->EquippedEquipmentVisualInfo()->GetWeaponInfo(*hero, weapon, cosmetic);
    auto onAnswer = [this, worn = cosmetic.available](bool success, Template prefab, const std::string& error) {
        if (!success && worn) LogError("{}", error);
        Try([&] { Spawn(prefab); });
    };
    CosmeticWeaponPrefabLoadingOperation::Act({this, onAnswer}, hero->groupId, hero->subId, cosmetic);
}

void AbsSpawnCharacterCmd::Spawn(Template cosmeticWeaponPrefab) {
    auto args = HeroTemplateArgs(MainCharacterData(), mainCharPrefab, PositionSpawn());
    if (auto combo = cosmeticWeaponPrefab ? cosmeticWeaponPrefab->Get<ActiveSkillEventFrameConfig>() : nullptr)
        args->comboVfxToReplace = {combo};
    args->weaponPassiveSkillTemplates = TakePreloaded(PreloadedTemplates::WEAPON_PASSIVES);
    args->ancientSkillTemplates = TakePreloaded(PreloadedTemplates::ANCIENT_SKILLS);
    args->playsByHimself = RunData()->IsUsedBoostItem(items::BoostItemType::AutoTicket);
    // Dressing changes the model held by args, so it comes before the entity is made from them;
    // the passives need the finished entity.
    DressHero(*args);
    auto entity = CreateEntityFromTemplate(args);
    CastHeroPassives(entity);
    app::VORNCoroutiner::StartCoroutine(ReEnable(entity));
}

// They were loaded for one hero, so a hero who comes without a preload of his own has none.
Templates AbsSpawnCharacterCmd::TakePreloaded(const char* name) {
    if (!injectionBinder->HasOwn<Templates>(name)) return {};
    // Copied before the binding goes, so the list outlives the removal.
    Templates templates = injectionBinder->Get<Templates>(name);
    injectionBinder->Unbind<Templates>(name);
    return templates;
}

// The entity is taken by value because a reference could dangle after the wait. The resumed part
// has left the Try around Spawn, so it needs one of its own. Finish stands last and keeps the
// set-up waiting until the steps before it are done.
Routine AbsSpawnCharacterCmd::ReEnable(Ref<Entity> entity) {
    Ref<GameObject> model = ModelOf(entity);
    model->SetActive(false);
    co_yield EndOfFrame{};
    Try([&] {
        model->SetActive(true);
        CreateEntityFinish(entity);
        if (EnableSummonPest()) SummonPetOf(entity);
        Finish();
    });
}

void AbsSpawnCharacterCmd::SummonPetOf(const Ref<Entity>& entity) {
    auto hero = MainCharacterData();
    auto pet = battleModeLogic->EquippedEquipmentVisualInfo()->GetPetCollectData(*hero);
    SummonPet(pet, hero, entity->Group(), entity).Execute();
}

// ---- The player's

Ref<player_data::MainCharacterData> SpawnMainCharacterCmd::MainCharacterData() {
    return battleModeLogic->MainCharacterData();
}

Vector3 SpawnMainCharacterCmd::PositionSpawn() {
    auto dungeonConfig = injectionBinder->Get<Configs::DungeonConfig>();
    return dungeonConfig->GetDungeonById(battleModeLogic->CurrentlyEnterDungeonId())->HeroSpawnLocation();
}

Ref<Entity> SpawnMainCharacterCmd::CreateEntityFromTemplate(const Ref<MainCharacterTemplateArgs>& args) {
    auto data = RunData();
    // The abilities already have his passives worked in. His bonuses are added to those of the
    // tickets from InitBoostItemCmd, not put in their place.
    data->SetMaxHp(float(args->abilities->FinalHp()));
    data->AddBonusExpGained(float(args->abilities->FinalBonusExpGain()));
    if (lobby::DoubleExpTimeLeft(*MainCharacterData()) >= 1) data->SetDoubleExp();
    data->AddBonusSoulGained(float(args->abilities->FinalBonusSoulGain()));
    return DungeonService::GetEntry<EntityTemplateManager>(Name::ENTITY_TEMPLATE)->CreateMainCharacter(args);
}

void SpawnMainCharacterCmd::CreateEntityFinish(const Ref<Entity>& entity) {
    // The blackboard is filled before the signal goes out, so listeners can already find the hero
    // there.
    DungeonService::SetEntry(Name::MAIN_CHARACTER, entity);
    DungeonService::GetEntry<InputMappingDataManager>(Name::INPUT_MAPPING_DATA)->SetMain(entity);
    injectionBinder->Get<OnSpawnMainCharacterSignal>()->Dispatch(entity);

    auto data = RunData();
    if (data->IsUsedBoostItem(items::BoostItemType::BonusExpGainTicket))
        AddStatusIcon(entity, ModifierVisualType::BonusExp);
    if (data->IsUsedBoostItem(items::BoostItemType::BonusSoulGainTicket))
        AddStatusIcon(entity, ModifierVisualType::BonusSoul);
}

// ---- Monsters

namespace {

class SpawnMonsterCmd : public Command {
    Inject<MobSpawnInfo> request;
    Inject<Callback<Ref<Entity>>> onSpawnSuccess;
    Inject<FinishSpawnMonsterSignal> finishSpawn;
    Inject<IBattleModeLogic> battleModeLogic;
    MobSpawnInfo info;

    void Execute() override {
        info = request;
        // Data that comes with the request wins over generated data.
        if (!info.monsterData)
            info.monsterData = battleModeLogic->GenerateMonsterData(info.groupId, info.subId, info.level);
        auto& data = *info.monsterData;
        std::string path = GetCharacterPrefabPath(data.groupId, data.subId);
        // SpawnMonster reads both kinds of stats unchecked, so the test comes first. If only the
        // basic stats are missing, Fail can still tell a boss by the level stats and abandons the
        // run.
        if (!data.GetHeroLevelStats() || !data.GetHeroBasicStats()) return Fail("no stats for " + path);
        LoadTemplate(path, {this, &SpawnMonsterCmd::Spawn}, {this, &SpawnMonsterCmd::Fail});
    }

    void Spawn(Template prefab) {
        Ref<Entity> monster;
        try {
            // Only the building is guarded. An exception from the callback below must not lead to
            // Fail, which would call the same callback again with null.
            monster = SpawnMonster(info, prefab);
        } catch (const std::exception& error) {
            return Fail(error.what());
        }
        onSpawnSuccess.Get()(monster);
        finishSpawn->Dispatch(monster);
    }

    // A stage can do without a monster, but not without its boss.
    void Fail(const std::string& error) {
        std::string text = "Load character error : " + error;
        auto stats = info.monsterData->GetHeroLevelStats();
        // Without level stats the type is unknown, and the monster is treated as one the stage can
        // do without.
        if (stats && stats->type == "boss") return AbandonRun(text);
        LogError("{}", text);
        onSpawnSuccess.Get()(nullptr);
    }
};

void BindSpawning(Context& context) {
    context.commandBinder->Bind<SpawnMainCharacterSignal>().To<SpawnMainCharacterCmd>();
    context.commandBinder->Bind<SpawnMonsterSignal>().To<SpawnMonsterCmd>();
}
const Bindings bindings("spawning", BindSpawning);

}

}
