/*
 * Loads ahead what a run needs, and can also warm the store of assets before any battle. For a
 * run, one coroutine sends its requests in stages; each request raises the shared count pending,
 * each answer lowers it, and the next stage waits for zero. Every loaded template adds the effects
 * its skills name to skillPrefabPaths, which goes to the run's PreloadPool at the end, while lists
 * of templates are published in the binder. The warming coroutines only send requests at intervals
 * and keep no results.
 */
#include "game/dungeon/setup/preloading.h"
#include "engine/core/guard.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "game/app/coroutiner.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/preload_pool.h"
#include "game/battle/models/dressed_models.h"
#include "game/battle/models/model_parts.h"
#include "game/config/items/pet_tables.h"
#include "game/config/monster_config.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/layout/dungeon_layout.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/battle_assets.h"
#include "game/dungeon/setup/spawning.h"
#include "game/fighters/templates/hero_loadout.h"
#include "game/player_data/skill_data_utils.h"

namespace dungeon {
using app::VORNCoroutiner;
using Template = const Ref<GameObject>&;

// ---- For one run

PreloadSkillPrefab::PreloadSkillPrefab(Ref<player_data::MainCharacterData> hero, Ref<InjectionBinder> binder,
                                       Callback<> onComplete)
    : hero(std::move(hero)),
      injectionBinder(std::move(binder)),
      battleModeLogic(RunningMode()),
      onComplete(std::move(onComplete)) {}

void PreloadSkillPrefab::Execute() { VORNCoroutiner::StartCoroutine(Run()); }

Routine PreloadSkillPrefab::Run() {
    // Failures are counted off like successes, so a missing asset can't hold up a stage. A stage
    // that asked for nothing passes at once.
    auto allHaveAnswered = [this] { return pending == 0; };
    try {
        // Comes first, because the weapon's passives and the ancient skills are both read from
        // heroData.
        heroData = HeroDataOf(*hero);
        LoadWeaponPassiveSkillPrefabs();
        co_yield Until(allHaveAnswered);
        // Published only after the wait, as the list would otherwise lack the templates still on
        // their way.
        Publish(PreloadedTemplates::WEAPON_PASSIVES, weaponPassiveSkillPrefabs);

        LoadCosmeticWeapon();
        co_yield Until(allHaveAnswered);

        // These requests don't depend on each other, so they go out together and share one wait.
        LoadMonster();
        LoadArcaneForm();
        LoadCharacter(GetCharacterPrefabPath(hero->groupId, hero->subId), false);
        LoadPet();
        LoadAncientSkillPrefabs();
        co_yield Until(allHaveAnswered);
        Publish(PreloadedTemplates::ANCIENT_SKILLS, ancientSkillPrefabs);

        co_yield NextFrame{};
        PreloadSkillPrefabs();
    } catch (const std::exception& error) {
        Fail(error);
    }
}

void PreloadSkillPrefab::Fail(const std::exception& error) {
    const std::string text = std::string("Preloading failed: ") + error.what();
    // Without a fallback from GoOnWithout the run is given up. With one, the error is only logged
    // and the fallback is called in place of onComplete.
    if (!onFailure) return AbandonRun(text);
    LogError("{}", text);
    // The exchange empties onFailure before calling it, so it can run only once.
    OrAbandonRun([this] { std::exchange(onFailure, {})(); });
}

void PreloadSkillPrefab::LoadWeaponPassiveSkillPrefabs() {
    // Templates are appended as their answers arrive, so the order of the list need not be that of
    // the paths.
    for (auto& path : WeaponPassivePaths(*heroData))
        Load(path, [this](Template skill) { weaponPassiveSkillPrefabs.push_back(skill); });
}

void PreloadSkillPrefab::LoadCosmeticWeapon() {
    items::CharacterVisualInfo weapon, cosmetic;
    // Fills both infos, but only the cosmetic one is used here.
    battleModeLogic->EquippedEquipmentVisualInfo()->GetWeaponInfo(*hero, weapon, cosmetic);
    if (!cosmetic.available) return;
    auto onAnswer = [this](bool success, Template prefab, const std::string& error) {
        // Counted off before success is looked at, so that both outcomes let the wait go on.
        --pending;
        if (!success) return LogError("{}", error);
        for (auto& path : SkillPathInPrefab(prefab)) Log("path '{}'", path);
        AddPathsOf(prefab);
    };
    // This operation answers with a success flag and doesn't go through Load, so the count is kept
    // by hand, and raised before the request in case the answer comes within the call.
    ++pending;
    CosmeticWeaponPrefabLoadingOperation::Act({this, onAnswer}, hero->groupId, hero->subId, cosmetic);
}

void PreloadSkillPrefab::LoadMonster() {
    auto dungeonConfig = injectionBinder->Get<Configs::DungeonConfig>();
    for (auto& id : dungeonConfig->FindMonsterIdsSpawnInDungeon(battleModeLogic->CurrentlyEnterDungeonId()))
        LoadCharacter(GetCharacterPrefabPath(id.GroupId, id.SubId), true);
    // A monster named both here and in the layout is requested twice, but AddOnce lists it once.
    for (auto& text : battleModeLogic->MonstersBesideTheLayout()) {
        const config::MonsterId id(text);
        LoadCharacter(GetCharacterPrefabPath(id.GroupId, id.SubId), true);
    }
}

void PreloadSkillPrefab::LoadArcaneForm() {
    if (hero->groupId != config::arcaneFormGroup) return;
    auto loadout = items::SkillDataUtils::GetSkillEquippedData(*hero, battleModeLogic->GetPreset());
    // The second form is loaded only if the skill that leads to it is equipped. It belongs to the
    // hero, so it is not listed as a monster.
    if (std::ranges::count(loadout->listActiveSkillEquipped, config::arcaneFormSkill) > 0)
        LoadCharacter(GetCharacterPrefabPath(config::arcaneFormGroup, config::arcaneFormSubId), false);
}

void PreloadSkillPrefab::LoadPet() {
    auto pet = battleModeLogic->EquippedEquipmentVisualInfo()->GetPetCollectData(*hero);
    if (!pet) return;
    auto looks = config::GetConfig<config::PetVisualConfig>();
    std::string path = looks->GetPetVisualAvailableInfo(pet->PetConfigId->visualId).GetPath();
    if (!path.empty()) LoadCharacter(path, false);
}

void PreloadSkillPrefab::LoadAncientSkillPrefabs() {
    for (auto& ancient : heroData->GetAncientSkills()) {
        // The path depends on the level as well as the id, so the same skill at another level is
        // another template.
        std::string path = AncientSkillPath(ancient.id, ancient.level);
        Load(path, [this](Template skill) { ancientSkillPrefabs.push_back(skill); });
    }
}

void PreloadSkillPrefab::PreloadSkillPrefabs() {
    auto pool = DungeonService::GetEntry<PreloadPool>(DungeonBlackBoardName::SKILL_PREFAB_POOL);
    // The pool belongs to the run and not to this object: a later preload finds it and adds its
    // own paths. The first one makes it and enters it in both the binder and the blackboard.
    if (!pool) {
        pool = Make<PreloadPool>();
        injectionBinder->BindValue<PreloadPool>(pool);
        DungeonService::SetEntry(DungeonBlackBoardName::SKILL_PREFAB_POOL, pool);
    }
    pool->AddPreload(skillPrefabPaths, {this, &PreloadSkillPrefab::Complete});
    pool->Preload();
}

void PreloadSkillPrefab::Complete() {
    // Publish would replace the list, so the test comes first and the monsters of the earlier
    // preload stay.
    if (!injectionBinder->HasOwn<Templates>(PreloadedTemplates::MONSTERS))
        Publish(PreloadedTemplates::MONSTERS, monsterPrefabs);
    OrAbandonRun([this] { std::exchange(onComplete, {})(); });
}

// What a template asks for in turn is counted before the template itself is counted off.
void PreloadSkillPrefab::Load(const std::string& path, Callback<Ref<GameObject>> use) {
    auto onLoaded = [this, use](Template prefab) {
        // Guard surrounds both steps so that the count below is still lowered if one of them
        // throws.
        Guard(LogLevel::Error, [&] {
            AddPathsOf(prefab);
            use(prefab);
        });
        // With a summoner of two minions, pending goes from 1 to 3 inside use and then to 2 here,
        // so it never touches zero while the minions are on their way.
        --pending;
    };
    auto onFailure = [this](const std::string& error) {
        LogError("Load assets error: {}", error);
        --pending;
    };
    // Raised before the request, because a template at hand answers within the call.
    ++pending;
    LoadTemplate(path, {this, onLoaded}, {this, onFailure});
}

void PreloadSkillPrefab::LoadCharacter(const std::string& path, bool isMonster) {
    Load(path, [this, isMonster](Template prefab) {
        // The hero, his pet and his arcane form pass false and stay out of the monster list,
        // though whatever they summon is added to it.
        if (isMonster) AddMonster(prefab);
        LoadMinionsOf(prefab);
    });
}

void PreloadSkillPrefab::LoadMinionsOf(Template summoner) {
    for (auto& text : FindMinionsOfSpawnerSkill(summoner)) {
        config::MonsterId id(text);
        // Uses Load and not LoadCharacter, so the search goes one level deep: the effects of a
        // minion are collected, but not what it summons in turn. Two monsters that summon each
        // other therefore can't keep it going.
        Load(GetCharacterPrefabPath(id.GroupId, id.SubId), {this, &PreloadSkillPrefab::AddMonster});
    }
}

void PreloadSkillPrefab::AddMonster(Template prefab) { AddOnce(monsterPrefabs, prefab); }

void PreloadSkillPrefab::AddPathsOf(Template prefab) {
    for (auto& path : SkillPathInPrefab(prefab)) AddOnce(skillPrefabPaths, path);
}

void PreloadSkillPrefab::Publish(const char* name, const Templates& templates) {
    // An earlier list under the same name is taken out first, so that the latest one stands.
    if (injectionBinder->HasOwn<Templates>(name)) injectionBinder->Unbind<Templates>(name);
    injectionBinder->BindValue<Templates>(templates, name);
}

void PreloadSkillPrefabCommand::Execute() {
    // Keeps the command alive until the worker's callback releases it. No fallback is given to the
    // worker, so a failure in its Run abandons the run.
    Retain();
    auto hero = RunningMode()->MainCharacterData();
    binder->BindValue<config::HeroData>(HeroDataOf(*hero));
    worker = Make<PreloadSkillPrefab>(hero, binder.Get(), Callback<>(this, [this] { Release(); }));
    worker->Execute();
}

// Both pools must be on the blackboard already, and only what has finished loading by now is taken
// over.
void PoolPreloadedEffects() {
    auto skillAssets = DungeonService::GetEntry<PreloadPool>(DungeonBlackBoardName::SKILL_PREFAB_POOL);
    PoolEffects(*DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL), skillAssets->ReadyItems());
}

// ---- Ahead of any battle

namespace {

using Characters = std::vector<std::pair<int, int>>;  // group and sub id

// The prefabs aren't used here; asking for them is the whole purpose.
void RequestSkillAssets(Template prefab) {
    for (auto& path : SkillPathInPrefab(prefab)) LoadTemplate(path, {});
}

// The list is taken by value, as the coroutine outlives its caller. A character without a template
// is passed over but still costs the interval.
Routine PreloadCharacters(Characters characters, float interval) {
    for (auto [groupId, subId] : characters) {
        std::string path = GetCharacterPrefabPath(groupId, subId);
        if (Assets::Exists(path)) LoadTemplate(path, RequestSkillAssets);
        co_yield Seconds{interval};
    }
}

Routine PreloadEffects() {
    for (auto& path : EffectTablePaths()) {
        // The path is captured by value, since the answer may come after the loop has moved on.
        LoadTemplate(path, {}, [path](const std::string& error) {
            LogError("Cannot load prefab of path '{}', error: '{}'", path, error);
        });
        co_yield Seconds{0.01f};
    }
}

}

void PreloadCharacterCmd::Execute() {
    // Four characters at 0.1 seconds each spread the requests over at least 0.4 seconds.
    VORNCoroutiner::StartCoroutine(PreloadCharacters({{1, 1}, {2, 1}, {3, 1}, {4, 1}}, 0.1f));
}

void PreloadMonsterCmd::Execute() {
    Characters monsters{{1001, 1}, {1002, 1}, {1002, 2}, {1003, 1}, {1004, 1}, {1004, 2},    {1005, 1},   {1005, 2},
                        {1006, 1}, {1007, 1}, {1008, 1}, {1008, 2}, {2001, 1}, {2002, 1},    {2003, 1},   {2003, 2},
                        {2004, 1}, {2004, 2}, {2005, 1}, {2005, 2}, {2006, 1}, {2007, 1},    {2008, 1},   {3001, 1},
                        {3002, 1}, {3003, 1}, {3004, 1}, {3005, 1}, {3006, 1}, {2000001, 1}, {2000002, 1}};
    // The list is longer than that of the heroes and the interval shorter: 31 monsters at 0.01
    // seconds take at least 0.31 seconds.
    VORNCoroutiner::StartCoroutine(PreloadCharacters(monsters, 0.01f));
}

void PreloadFxCommand::Execute() { VORNCoroutiner::StartCoroutine(PreloadEffects()); }

}
