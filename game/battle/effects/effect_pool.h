#pragma once
#include "engine/core/random.h"
#include "game/app/object_pool.h"
#include "game/battle/effects/preload_pool.h"

namespace engine {
class Clip;
class ParticleSystem;
}

namespace battle {

using app::GameObjectItem;

// On the root of an effect that can be pooled.
class EffectGameObjectItem : public GameObjectItem {
    RECORD(EffectGameObjectItem, GameObjectItem)
    FIELD(int, initialSize) = 0;  // copies made before the battle; at least one

    // Takes back what one use has changed, when the copy comes back.
    void SetUndoAction(Callback<> action) { undoAction = std::move(action); }
    void ShowFaint();  // until it comes back
    bool IsFaint() const { return isFaint; }
    void OnReturn() override;

private:
    void SetOpacity(float opacity) const;
    Callback<> undoAction;
    bool isFaint = false;
};

// What a helper does must not hide one's own hero.
void ShowFaint(const Ref<GameObject>& effect);

// The effects of one battle. Copies are made ahead, lent out active, and as a rule come back by themselves.
class EffectPool : public RegionObject {
public:
    explicit EffectPool(const std::vector<PrefabItem>& effectPrefabs = {}) { UpdateList(effectPrefabs); }
    void UpdateList(const std::vector<PrefabItem>& more);
    std::vector<PrefabItem> Warmup();  // copies of what came since the last time; the caller returns them all

    // Each raises for what the pool doesn't know; with both arguments it gets to know it.
    Ref<GameObject> Obtain(const std::string& prefabPath);
    Ref<GameObject> Obtain(const std::string& prefabPath, const Ref<GameObject>& prefab);
    Ref<GameObject> Obtain(const Ref<GameObject>& prefab);
    void Return(const Ref<GameObjectItem>& item);

    void ListenToObtaining(Callback<Ref<GameObjectItem>> listener) { obtainedItemCallback.Add(std::move(listener)); }
    void UnlistenToObtaining(const Callback<Ref<GameObjectItem>>& listener) { obtainedItemCallback.Remove(listener); }
    std::vector<Ref<GameObjectItem>> ShowAllGameObjectItems() const;  // that were ever lent out

    bool MaySpawn(const std::string& path);  // false: this effect of healing has just come three times
    Random soulCounts{1};                    // souls draw from the battle, so how many there are must repeat with it

private:
    struct EffectGameObjectItemFactory;
    bool Define(const std::string& path, const Ref<GameObject>& prefab);  // false: it cannot be pooled
    Ref<GameObject> ObtainById(int id);

    std::vector<PrefabItem> effectPrefabs;  // not warm yet
    const Ref<app::Config> config = Make<app::Config>();
    const Ref<app::Pool> pool = Make<app::Pool>(config);
    OrderedMap<int> itemIdByPrefabPath;
    Dictionary<const void*, int> itemIdByPrefab;
    std::vector<Ref<GameObjectItem>> gameObjectItems;
    CallbackList<Ref<GameObjectItem>> obtainedItemCallback;
    std::map<std::string, std::array<float, 3>> spawnTimes;
};

// Sends its effect back to the pool when its time is up or its particles have died.
class ParticleAutoReturnToPool : public Component {
    RECORD(ParticleAutoReturnToPool, Component)
    FIELD(float, timeToLive) = -1;  // 0 or less: as long as its particles
    FIELD(bool, isScaled) = false;  // the start sizes are to be restored
    std::vector<float> initParticleScale;

    void LinkTo(const Ref<EffectPool>& pool) { ep = pool; }
    void OnExit();        // ends it now; a holder on the default layer goes with it
    void OnExit(int id);  // only if that showing still runs
    int Showing() const { return coroutineId; }
    void DescaleEffect();
    std::vector<Ref<ParticleSystem>> GetParticle() const;

protected:
    static constexpr float watchInterval = 0.1f;
    void OnEnable() override;
    int BeginShowing() { return ++coroutineId; }
    bool IsShowing(int id) const { return GetLife()->alive && id == coroutineId; }

private:
    Routine WatchTime(int id, float lifetime);
    Routine WatchParticles(int id);
    Ref<EffectPool> ep;
    int coroutineId = 0;
};

// Returns its effect when the arm that is its first child has hidden itself.
class Character1Skill2VfxRecycle : public ParticleAutoReturnToPool {
    RECORD(Character1Skill2VfxRecycle, ParticleAutoReturnToPool)
protected:
    void OnEnable() override;

private:
    Ref<GameObject> Arm() const;
    Routine WatchArm(int id);
};

// Returns its effect when the boom's clip has played.
class Character1Skill6SonicBoomVfxRecycle : public ParticleAutoReturnToPool {
    RECORD(Character1Skill6SonicBoomVfxRecycle, ParticleAutoReturnToPool)
    FIELD(float, interval) = 0.1f;

protected:
    void OnEnable() override;

private:
    Routine WatchClip(int id);
    Ref<Clip> sonicBoom;
};

struct RecycledAnimator {
    RECORD(RecycledAnimator)
    FIELD(Ref<GameObject>, animator);
    FIELD(std::string, animationName);
};

// Starts the animators of its effect anew at each showing.
class Character3Skill1VfxRecycle : public ParticleAutoReturnToPool {
    RECORD(Character3Skill1VfxRecycle, ParticleAutoReturnToPool)
    FIELD(std::vector<RecycledAnimator>, controllers);

protected:
    void OnEnable() override;
};

ENUM(VfxType, Normal = 0, Break, Startup)

// On an effect that its skill plays at a moment of its own.
class VfxNotAutoSpawn : public Component {
    RECORD(VfxNotAutoSpawn, Component)
    FIELD(VfxType, vfxType) = VfxType::Normal;
};

}
