#include "game/battle/effects/spawning.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/soul_view.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_mediator.h"

namespace battle {

static Ref<EffectPool> Effects() { return DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL); }

static Ref<GameObject> ObtainEffect(const std::string& path, const Ref<GameObject>& asset) {
    if (asset->Get<EffectGameObjectItem>()) return Effects()->Obtain(path, asset);
    LogError("Effect '{}' is not configured to be pooled", path);
    return Copy(asset);
}

static void AttachEffect(const Ref<GameObject>& proxy, const std::string& path, const Ref<GameObject>& asset,
                         const Callback<bool, Ref<GameObject>>& callback) {
    try {
        Ref<GameObject> effect = ObtainEffect(path, asset);
        effect->SetParent(proxy, false);
        effect->SetLocalPosition({});
        effect->SetLocalEulerAngles(asset->LocalEulerAngles());  // its last proxy may have turned and scaled it
        effect->SetLocalScale(asset->LocalScale());
        proxy->name = effect->name + "-proxy";
        callback(true, effect);
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
        callback(false, nullptr);
    }
}

Ref<GameObject> SpawnEffect(const std::string& path, const Vector3& position,
                            Callback<bool, Ref<GameObject>> callback) {
    auto pool = Effects();
    if ((pool && !pool->MaySpawn(path)) || path.empty()) return {};
    auto proxy = GameObject::New("Proxy-" + path);
    proxy->SetPosition(position);
    Assets::LoadInBackground<GameObject>(
        path,
        [=](const Ref<GameObject>& asset) {
            if (proxy) AttachEffect(proxy, path, asset, callback);
        },
        [=](const std::string& error) {
            LogError("Error spawn effect for path {} Error msg: {}", path, error);
            callback(false, nullptr);
        });
    return proxy;
}

void Recycle(const Ref<GameObject>& object) {
    if (!object) return;
    auto pooled = object->Get<EffectGameObjectItem>();
    if (!pooled) return object->Destroy();
    object->SetParent(nullptr, false);  // or it would be destroyed with its proxy
    Effects()->Return(pooled);
}

static constexpr const char* soulPath = "GUIPrefabs/Dungeon/Soul";
static constexpr const char* soul2Path = "GUIPrefabs/Dungeon/Soul2";

static void DropSouls(const char* path, const Vector3& dropPosition, const Vector3& offset,
                      const Ref<GameObject>& target, int souls) {
    if (souls == 0) souls = Effects()->soulCounts.Range(2, 5);
    const std::string& glow = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::SoulDrop);
    for (int i = 0; i < souls; ++i) {
        auto soul = BattleUtils::Spawn(path)->Get<SoulView>();
        soul->gameObject->SetPosition(dropPosition);
        soul->target = target;
        float delay = BattleUtils::RandomRange(0.0f, 0.1f);
        soul->StartEffect(ObtainEffect(glow, Assets::Load<GameObject>(glow)), offset, delay);
    }
}

void DropSoul(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target, int souls) {
    DropSouls(soulPath, dropPosition, offset, target, souls);
}

void DropSoul2(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target, int souls) {
    DropSouls(soul2Path, dropPosition, offset, target, souls);
}

static void DropSoulsToMainCharacter(const char* path, const Vector3& dropPosition, int souls) {
    auto hero = DungeonService::MainCharacter();
    auto mediator = hero->GetComponent<CharacterMediatorComponent>();
    Vector3 offset = hero->GetComponent<CachingComponent>()->GetBodyPosition() - mediator->Position();
    DropSouls(path, dropPosition, offset, mediator->GetGameObject(), souls);
}

void DropSoulToMainCharacter(const Vector3& dropPosition, int souls) {
    DropSoulsToMainCharacter(soulPath, dropPosition, souls);
}

void DropSoul2ToMainCharacter(const Vector3& dropPosition, int souls) {
    DropSoulsToMainCharacter(soul2Path, dropPosition, souls);
}

}
