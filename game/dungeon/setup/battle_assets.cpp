/*
 * Works out which effects and summoned monsters the skills on a template call for, then loads and
 * pools them. Paths run from the skill configs through the ExtractPaths overloads into one list
 * without repeats; the loaded prefabs end up in an EffectPool. LoadTemplate answers through
 * callbacks, while BuildEffectPool loads what it lacks on the spot, so that its caller gets a
 * filled pool back. No state is kept between calls.
 */
#include "game/dungeon/setup/battle_assets.h"
#include "engine/core/lists.h"
#include "engine/core/log.h"
#include "game/app/service.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/config/stat_builders.h"
#include "game/fighters/templates/model_setup.h"
#include "game/ui_services/assets_loader.h"

namespace dungeon {

namespace {

using Paths = std::vector<std::string>;

// Active skills come first and passive ones after them. Both kinds are searched, since either can
// name effects or summon monsters.
SkillConfigs AllSkillsOn(const Ref<GameObject>& prefab) {
    auto all = ActiveSkillsOn(prefab);
    std::ranges::copy(PassiveSkillsOn(prefab), std::back_inserter(all));
    return all;
}

// One config string can name several prefabs, so it is split before each path is added.
void AddPaths(Paths& paths, const std::string& joined) {
    for (auto& path : EventFrameConfig::VfxPrefabPaths(joined)) AddNameOnce(paths, path);
}

void ExtractPaths(Paths& paths, const ModifierConfig& modifier) {
    if (modifier.playVfxConfig) AddPaths(paths, modifier.playVfxConfig->prefabPath);
}

void ExtractPaths(Paths& paths, const ActionFrameConfig& action) {
    AddPaths(paths, action.meleeNotificationVfxPrefabPath);
    AddPaths(paths, action.meleeImpactVfxPrefabPath);
    if (auto& shot = action.rangerProjectileConfig) {
        AddPaths(paths, shot->rangerProjectilePrefabPath);
        AddPaths(paths, shot->rangerProjectileDestroyVfxPrefabPath);
        AddPaths(paths, shot->rangerProjectileImpactVfxPrefabPath);
        AddPaths(paths, shot->vfxPrefabPath);
    }
    // A blow can put modifiers on its target, and these bring effects of their own. The overload
    // for ModifierConfig collects them.
    for (auto& modifier : action.hitboxModifiersConfig.modifierConfigs) ExtractPaths(paths, *modifier);
}

// The widest of the overloads: from a frame it goes down to the action, from there to the
// projectile and the hitbox modifiers. The nested configs are optional and tested before use.
void ExtractPaths(Paths& paths, const EventFrameConfig& frame) {
    if (frame.actionFrameConfig) ExtractPaths(paths, *frame.actionFrameConfig);
    AddPaths(paths, frame.vfxPrefabPath);
    AddPaths(paths, frame.teleportNotificationPrefabPath);
    if (frame.spawnMonsterConfig) AddPaths(paths, frame.spawnMonsterConfig->minionVfxPrefabPath);
    if (frame.vfxFollowBoneConfig) AddPaths(paths, frame.vfxFollowBoneConfig->prefabPath);
}

}

void LoadTemplate(const std::string& path, Callback<Ref<GameObject>> success, Callback<std::string> failure) {
    // Holds no data. It is the owner to which both callbacks are tied, and that tie is what
    // silences an answer once the scene has been left.
    struct Request : RegionObject {};
    auto request = Make<Request>();
    // Captures by value, because the answer can come after LoadTemplate has returned.
    auto onAsset = [=](const Ref<Object>& asset) {
        // An asset that loads but isn't a GameObject counts as a failure, and then the callback
        // receives the path in place of an error text.
        if (auto prefab = Cast<GameObject>(asset)) success(prefab);
        else failure(path);
    };
    auto resources = app::Service::Get<app::DefaultSystem>()->GetSubSystem<ui_services::ResourcesSubSystem>();
    resources->Load(Make<ui_services::LoadAssetRequest>(path, Callback<Ref<Object>>(request, onAsset),
                                                        Callback<std::string>(request, failure)));
}

std::vector<std::string> SkillPrefabPaths(const std::vector<Ref<SkillConfig>>& skillConfigs) {
    Paths paths;
    for (auto& skill : skillConfigs) {
        for (auto& frame : skill->eventFrameConfigs) ExtractPaths(paths, *frame);
        for (auto& modifier : skill->modifierConfigs) ExtractPaths(paths, *modifier);
    }
    return paths;
}

std::vector<std::string> SkillPathInPrefab(const Ref<GameObject>& prefab) {
    return SkillPrefabPaths(AllSkillsOn(prefab));
}

// Looks only at SpawnMonster frames and relies on each of them having a spawnMonsterConfig.
std::vector<std::string> FindMinionsOfSpawnerSkill(const Ref<GameObject>& prefab) {
    std::vector<std::string> ids;
    for (auto& skill : AllSkillsOn(prefab))
        for (auto& frame : skill->FindAllEventFrameConfigsOf(EventType::SpawnMonster))
            AddNameOnce(ids, frame->spawnMonsterConfig->spawnMonsterId);
    return ids;
}

std::vector<std::string> WeaponPassivePaths(config::HeroData& heroData) {
    std::vector<std::string> paths;
    // For group 2, sub id 1 and a passive named Slash this gives "Skills/Equipments/2_1/Slash".
    // Repeats are not filtered out here.
    for (auto& passive : heroData.ShowPassiveSkillsFromWeapons())
        paths.push_back(fmt::format("Skills/Equipments/{}_{}/{}", heroData.groupId, heroData.subId, passive.name));
    return paths;
}

std::vector<std::string> EffectTablePaths() {
    std::vector<std::string> paths;
    for (auto& info : HackToolsForEffector::Get()->EffectEditorInfos) AddNameOnce(paths, info.path);
    return paths;
}

void PoolEffects(EffectPool& pool, std::vector<PrefabItem> items) {
    // Prefabs without an EffectGameObjectItem have to go first, because the copies are handed back
    // to the pool through that component.
    std::erase_if(items, [](const PrefabItem& item) { return !item.prefab->Get<EffectGameObjectItem>(); });
    pool.UpdateList(items);
    // Warmup hands the copies out, and each is returned straight away so that it is free for its
    // first real use.
    for (auto& copy : pool.Warmup()) pool.Return(copy.prefab->Get<EffectGameObjectItem>());
}

Ref<EffectPool> BuildEffectPool(const PreloadPool& skillAssets) {
    std::vector<PrefabItem> items = skillAssets.ReadyItems();
    for (auto& path : EffectTablePaths()) {
        // An effect that the skills have already brought is not loaded a second time for the
        // table.
        if (std::ranges::count(items, path, &PrefabItem::prefabPath) > 0) continue;
        if (auto prefab = Assets::Load<GameObject>(path)) items.push_back({path, prefab});
        else LogError("Cannot load prefab of path '{}', error: 'not found'", path);
    }
    auto pool = Make<EffectPool>();
    PoolEffects(*pool, std::move(items));
    return pool;
}

}
