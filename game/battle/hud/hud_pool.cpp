/*
 * Loads the templates of the battle display and reuses their copies through a pool.
 * InitHUDPrefabConfigCmd has to run before InitHUDPoolCmd, which builds the pool from the stored
 * templates. After that HUDUtils::Spawn and Recycle are the way in and out; the HUDGameObjectItem
 * on an object tells them whether it belongs to the pool.
 */
#include "game/battle/hud/hud_pool.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/board/dungeon_service.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace battle {

using Name = DungeonBlackBoardName;
namespace Utils = ui_services::Utils;

static Registered<HUDGameObjectItem> hudGameObjectItem;

// HUDRoot is a real object placed under the popups' root, while the others are templates to be
// copied.
void HUDConfigInScene::Init(const Ref<GameObject>& camera) {
    HUDRoot = Utils::AddChild("GUIPrefabs/Dungeon/HUDContainerRoot", Utils::PopupsRoot(camera));
    HUDParentPrefab = Utils::LoadGameObject("GUIPrefabs/Dungeon/HUDParent");
    SpawnDamagePrefab = Utils::LoadGameObject("GUIPrefabs/Dungeon/SpawnDamageText");
    SpawnEffectPrefab = Utils::LoadGameObject("GUIPrefabs/Dungeon/SpawnEffectText");
    SmallHpBarPrefab = Utils::LoadGameObject("GUIPrefabs/Dungeon/SmallHpBar");
    MediumHpBarPrefab = Utils::LoadGameObject("GUIPrefabs/Dungeon/MidHpBar");
    CharacterNamePrefab = Utils::LoadGameObject("GUIPrefabs/Dungeon/CharacterName");
}

Ref<HUDConfigInScene> HUDConfigInScene::OfBattle() {
    return DungeonService::GetEntry<HUDConfigInScene>(Name::HUD_CONFIG_INSCENE);
}

HUDPool::HUDPool(std::vector<Ref<GameObject>> templates) : prefabs(std::move(templates)) {
    auto config = Make<app::Config>();
    int id = 0;
    // Ids start at 1 and follow the order of prefabs, which Obtain relies on, so the list mustn't
    // be reordered later. GetOrAdd also puts on the template the mark that Spawn looks for.
    for (auto& prefab : prefabs)
        config->AddDefinition(
            Make<app::GameObjectItemDefinition>(++id, 1, true, prefab->GetOrAdd<HUDGameObjectItem>()));
    pool = Make<app::Pool>(config);
}

void HUDPool::Warmup(int copies) {
    for (auto& prefab : prefabs) {
        std::vector<Ref<GameObject>> made;
        // The copies are held until the whole batch is made. Returned one at a time, the same copy
        // could be handed out again and again.
        for (int i = 0; i < copies; ++i) made.push_back(Obtain(prefab));
        for (auto& copy : made) Return(copy->Get<HUDGameObjectItem>());
    }
}

Ref<GameObject> HUDPool::Obtain(const Ref<GameObject>& prefab) {
    auto found = std::ranges::find(prefabs, prefab);
    if (found == prefabs.end()) return Copy(prefab);
    // The counterpart of the numbering in the constructor: the third template has index 2 and id
    // 3. A template the pool doesn't know is simply copied.
    int id = int(found - prefabs.begin()) + 1;
    return pool->Obtain<HUDGameObjectItem>(id, app::GameObjectItemFactory())->gameObject;
}

Ref<HUDPool> HUDUtils::GetPool() { return DungeonService::GetEntry<HUDPool>(Name::HUD_PREFAB_POOL); }

Ref<GameObject> HUDUtils::Spawn(const Ref<GameObject>& prefab, const Ref<GameObject>& parent) {
    auto pool = prefab->Get<HUDGameObjectItem>() ? GetPool() : nullptr;
    auto made = pool ? pool->Obtain(prefab) : Copy(prefab);
    parent->AddChild(made);
    // A reused object may still have the scale of its last use or take one on from its new parent.
    made->SetLocalScale({1, 1, 1});
    return made;
}

void HUDUtils::Recycle(const Ref<GameObject>& object) {
    if (!object) return;
    auto item = object->Get<HUDGameObjectItem>();
    auto pool = item ? GetPool() : nullptr;
    // Objects without the mark, such as copies of a template left out of the pool, are destroyed,
    // and so are marked ones once there is no pool.
    if (!pool) return object->Destroy();
    pool->Return(item);
    object->SetParent(nullptr);  // or its old display, used again, would show it
}

void InitHUDPrefabConfigCmd::Execute() {
    auto config = Make<HUDConfigInScene>();
    config->Init(Utils::GetCamera(ui_services::PopupCamera::UI_1));
    DungeonService::SetEntry(Name::HUD_CONFIG_INSCENE, config);
}

void InitHUDPoolCmd::Execute() {
    auto config = HUDConfigInScene::OfBattle();
    auto pool = Make<HUDPool>(std::vector{config->HUDParentPrefab, config->SpawnDamagePrefab, config->SpawnEffectPrefab,
                                          config->SmallHpBarPrefab, config->MediumHpBarPrefab});
    // Five copies of each of the five templates, 25 objects, are made before the pool is
    // published, so that the first blows needn't wait for them.
    pool->Warmup(5);
    binder->BindValue<HUDPool>(pool);
    DungeonService::SetEntry(Name::HUD_PREFAB_POOL, pool);
}

}
