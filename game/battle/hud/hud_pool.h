#pragma once
#include "engine/core/signal.h"
#include "game/app/object_pool.h"

// What the displays over the fighters' heads are made from.
namespace battle {
using namespace engine;

// The templates of one run, and the place of their copies.
class HUDConfigInScene : public RegionObject {
public:
    void Init(const Ref<GameObject>& camera);
    static Ref<HUDConfigInScene> OfBattle();  // may be none

    Ref<GameObject> HUDRoot;
    Ref<GameObject> HUDParentPrefab, SpawnDamagePrefab, SpawnEffectPrefab, SmallHpBarPrefab, MediumHpBarPrefab;
    Ref<GameObject> CharacterNamePrefab;
};

// Marks a display, or a part of one, that is used again.
class HUDGameObjectItem : public app::GameObjectItem {
    RECORD(HUDGameObjectItem, app::GameObjectItem)
};

class HUDPool : public RegionObject {
public:
    explicit HUDPool(std::vector<Ref<GameObject>> prefabs);
    void Warmup(int copies);                                // of each template
    Ref<GameObject> Obtain(const Ref<GameObject>& prefab);  // of an unknown template, a plain copy
    void Return(const Ref<HUDGameObjectItem>& item) { pool->Return(item); }

private:
    std::vector<Ref<GameObject>> prefabs;  // their ids count from 1
    Ref<app::Pool> pool;
};

struct HUDUtils {
    static Ref<HUDPool> GetPool();
    static Ref<GameObject> Spawn(const Ref<GameObject>& prefab, const Ref<GameObject>& parent);  // at its origin
    static void Recycle(const Ref<GameObject>& object);  // what is not from the pool is destroyed
};

// Steps of a run's set-up.
class InitHUDPrefabConfigCmd : public Command {
public:
    void Execute() override;
};

class InitHUDPoolCmd : public Command {
    Inject<InjectionBinder> binder;
    void Execute() override;
};

}
