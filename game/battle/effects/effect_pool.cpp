/*
 * Lends out effect copies by path or prefab and gets them back when their showing ends. Define
 * gives each path an id, ObtainById asks the pool for a copy under it, and the factory links each
 * new copy that has a return component to this EffectPool. Enabling a copy starts a routine that
 * watches time, particles, an arm or a clip, and OnExit then hands the copy back. Each showing has
 * its own number, so a routine left from an earlier showing cannot end a later one.
 */
#include "game/battle/effects/effect_pool.h"
#include "engine/render/clips.h"
#include "engine/render/particles.h"
#include "game/app/coroutiner.h"
#include "game/battle/effects/effect_table.h"

namespace battle {

using app::VORNCoroutiner;

static Registered<EffectGameObjectItem, ParticleAutoReturnToPool, Character1Skill2VfxRecycle,
                  Character1Skill6SonicBoomVfxRecycle, Character3Skill1VfxRecycle, VfxNotAutoSpawn>
    registered;

void EffectGameObjectItem::SetOpacity(float opacity) const {
    for (auto& particles : gameObject->AllBelow<ParticleSystem>(true)) particles->opacity = opacity;
}

void EffectGameObjectItem::ShowFaint() {
    constexpr float faint = 0.35f;
    // The flag turns repeated calls into no-ops, and tells OnReturn that the opacity must go back
    // to 1 for the next user.
    if (!std::exchange(isFaint, true)) SetOpacity(faint);
}

void ShowFaint(const Ref<GameObject>& effect) {
    if (auto item = effect->Get<EffectGameObjectItem>()) item->ShowFaint();
}

void EffectGameObjectItem::OnReturn() {
    // The action is taken out before it runs, so it serves one use only and the next borrower does
    // not run it again.
    std::exchange(undoAction, {})();
    if (std::exchange(isFaint, false)) SetOpacity(1);
    GameObjectItem::OnReturn();
}

// ---- The pool

struct EffectPool::EffectGameObjectItemFactory : app::GameObjectItemFactory {
    explicit EffectGameObjectItemFactory(EffectPool& ep) : ep(ep) {}
    Ref<app::Item> Produce(const app::Definition& definition, int itemIndex) override {
        auto item = Cast<GameObjectItem>(GameObjectItemFactory::Produce(definition, itemIndex));
        if (auto watch = item->Get<ParticleAutoReturnToPool>()) watch->LinkTo(&ep);
        ep.gameObjectItems.push_back(item);
        return item;
    }
    EffectPool& ep;
};

static std::string NotPoolable(const std::string& path) {
    return "Effect '" + path + "' does not have component 'EffectGameObjectItem'";
}

void EffectPool::UpdateList(const std::vector<PrefabItem>& more) {
    for (auto& [path, prefab] : more) {
        // The first prefab given for a path stays; a later one under the same path is ignored.
        if (itemIdByPrefabPath.Contains(path)) continue;
        if (Define(path, prefab)) effectPrefabs.push_back({path, prefab});
        else LogError("{}", NotPoolable(path));
    }
}

bool EffectPool::Define(const std::string& path, const Ref<GameObject>& prefab) {
    auto item = prefab->Get<GameObjectItem>();
    if (!item) return false;
    // Ids count from 1 in order of definition: with two paths known, the next gets 3. The size
    // must be read before the path is entered below.
    int id = int(itemIdByPrefabPath.size()) + 1;
    itemIdByPrefabPath[path] = id;
    itemIdByPrefab[prefab.Address()] = id;
    config->AddDefinition(Make<app::GameObjectItemDefinition>(id, 1, true, item));
    return true;
}

// Each limited path has three slots holding the times of its last spawns, and a slot is free again
// after 1.5 seconds. After spawns at 10.0, 10.2 and 10.4, a call at 11.0 is refused, while one at
// 11.6 takes over the slot of 10.0. Other paths always pass. A true answer already uses up a slot,
// so ask only when about to spawn.
bool EffectPool::MaySpawn(const std::string& path) {
    constexpr float pause = 1.5f;
    using enum EffectPathIndex;
    if (spawnTimes.empty())
        for (auto effect : {HpLoop, HpPerHit, HpPerKill, LifeSteal})
            spawnTimes[HackToolsForEffector::Get()->GetEffectPath(effect)] = {};
    auto times = spawnTimes.find(path);
    if (times == spawnTimes.end()) return true;
    auto oldest = std::ranges::find_if(times->second, [](float time) { return time + pause < Time::Now(); });
    if (oldest == times->second.end()) return false;
    *oldest = Time::Now();
    return true;
}

std::vector<PrefabItem> EffectPool::Warmup() {
    std::vector<PrefabItem> copies;
    // Emptying the list here lets a later call copy only prefabs added since. The copies stay lent
    // out together, so that one prefab yields several of them instead of the same one again.
    for (auto& [path, prefab] : std::exchange(effectPrefabs, {})) {
        auto item = prefab->Get<EffectGameObjectItem>();
        int count = item ? std::max(item->initialSize, 1) : 1;
        for (int i = 0; i < count; ++i) copies.push_back({path, Obtain(path)});
    }
    return copies;
}

Ref<GameObject> EffectPool::Obtain(const std::string& prefabPath) {
    if (auto* id = itemIdByPrefabPath.Find(prefabPath)) return ObtainById(*id);
    Raise(ErrorKind::MissingKey,
          "Prefab with path '" + prefabPath + "' not presented in pool. Maybe it has not been added yet.");
}

// A prefab that first comes in here is defined but not queued in effectPrefabs, so Warmup makes no
// copies of it.
Ref<GameObject> EffectPool::Obtain(const std::string& prefabPath, const Ref<GameObject>& prefab) {
    if (!itemIdByPrefabPath.Contains(prefabPath) && !Define(prefabPath, prefab))
        Raise(ErrorKind::InvalidOperation, NotPoolable(prefabPath));
    return Obtain(prefabPath);
}

// The lookup goes by the prefab's address, so it must be the very object that was defined, not one
// that looks the same.
Ref<GameObject> EffectPool::Obtain(const Ref<GameObject>& prefab) {
    if (auto* id = itemIdByPrefab.Find(prefab.Address())) return ObtainById(*id);
    Raise(ErrorKind::MissingKey, "Prefab name " + prefab->name +
                                     " not presented in pool. May be EffectGameObjectItem has not been added to it.");
}

Ref<GameObject> EffectPool::ObtainById(int id) {
    auto item = pool->Obtain<GameObjectItem>(id, EffectGameObjectItemFactory(*this));
    // Listeners hear of every lending, including those by Warmup, and before the caller has the
    // copy.
    obtainedItemCallback(item);
    return item->gameObject;
}

void EffectPool::Return(const Ref<GameObjectItem>& item) { pool->Return(item); }

std::vector<Ref<GameObjectItem>> EffectPool::ShowAllGameObjectItems() const {
    auto all = gameObjectItems;
    // Only the returned list loses its null entries; gameObjectItems keeps them.
    std::erase(all, nullptr);
    return all;
}

// ---- Coming back

void ParticleAutoReturnToPool::OnEnable() {
    int id = BeginShowing();
    VORNCoroutiner::StartCoroutine(timeToLive > 0 ? WatchTime(id, timeToLive) : WatchParticles(id));
}

// Time is counted in steps of 0.1 seconds, so a lifetime of 0.25 ends after the third wait, at
// about 0.3.
Routine ParticleAutoReturnToPool::WatchTime(int id, float lifetime) {
    for (float elapsed = 0; elapsed < lifetime && IsShowing(id); elapsed += watchInterval)
        co_yield Seconds{watchInterval};
    OnExit(id);
}

Routine ParticleAutoReturnToPool::WatchParticles(int id) {
    // The wait comes before the first look, so particles that are not yet alive on enabling don't
    // send the effect back at once.
    co_yield Seconds{watchInterval};
    if (!IsShowing(id)) co_return;
    auto particles = GetParticle();
    auto alive = [](const Ref<ParticleSystem>& system) { return system && system->IsAlive(); };
    while (IsShowing(id) && std::any_of(particles.begin(), particles.end(), alive)) co_yield Seconds{watchInterval};
    OnExit(id);
}

std::vector<Ref<ParticleSystem>> ParticleAutoReturnToPool::GetParticle() const {
    // Systems further down count only if the root has none. With one on the root, the effect ends
    // when that one dies, whatever its children still show.
    auto own = gameObject->All<ParticleSystem>();
    return own.empty() ? gameObject->AllBelow<ParticleSystem>(true) : own;
}

void ParticleAutoReturnToPool::OnExit(int id) {
    if (IsShowing(id)) OnExit();
}

void ParticleAutoReturnToPool::OnExit() {
    if (!GetLife()->alive) return;
    DescaleEffect();
    auto holder = gameObject->Parent();
    // The effect must leave its holder first, or it would be destroyed along with it instead of
    // going back to the pool.
    gameObject->SetParent(nullptr);
    if (holder && holder->layer == Layer::Default) holder->Destroy();
    auto item = Get<GameObjectItem>();
    if (ep) ep->Return(item);
    else if (!item) gameObject->Destroy();
}

void ParticleAutoReturnToPool::DescaleEffect() {
    // Sizes are restored once for each time isScaled was set. They are matched by position, so
    // initParticleScale must follow the order of GetParticle; if the lengths differ, the surplus
    // is left alone.
    if (!std::exchange(isScaled, false)) return;
    auto particles = GetParticle();
    for (std::size_t i = 0; i < std::min(particles.size(), initParticleScale.size()); ++i)
        particles[i]->startSize = {initParticleScale[i], initParticleScale[i]};
}

// ---- Effects with animators

static void Restart(const Ref<Animator>& animator, std::string_view state) {
    animator->SetEnabled(false);
    animator->SetEnabled(true);
    animator->Play(state);
}

Ref<GameObject> Character1Skill2VfxRecycle::Arm() const {
    auto first = gameObject->Child(0);
    return first && first->name == "Demon_arm_rig" ? first : nullptr;
}

void Character1Skill2VfxRecycle::OnEnable() {
    // The base OnEnable is not called, so timeToLive and particles play no part here. The routine
    // waits before its first check, which gives the code below time to show an arm still hidden
    // from the last use.
    VORNCoroutiner::StartCoroutine(WatchArm(BeginShowing()));
    auto arm = Arm();
    if (!arm) return;
    auto hand = arm->Get<ClipPlayer>();
    if (hand) hand->Stop("Skill2_hand");
    if (auto animator = Get<Animator>()) Restart(animator, "Attack1");
    if (hand) hand->Play("Skill2_hand");
    arm->SetActive(true);
}

// A missing arm counts as still showing: the effect then stays out until something else ends this
// showing.
Routine Character1Skill2VfxRecycle::WatchArm(int id) {
    do co_yield Seconds{watchInterval};
    while (IsShowing(id) && (!Arm() || Arm()->Active()));
    OnExit(id);
}

void Character1Skill6SonicBoomVfxRecycle::OnEnable() {
    VORNCoroutiner::StartCoroutine(WatchClip(BeginShowing()));
    auto node = gameObject->FindDeep("Skill6_anim");
    auto animator = node ? node->Get<Animator>() : nullptr;
    if (!animator || !animator->clips || animator->clips->clips.empty()) return;
    sonicBoom = animator->clips->clips.front();
    Restart(animator, "1_Skill6_Anim");
}

// The length is that of the animator's first clip, rounded up to whole intervals. If no clip was
// ever found, the loop runs on until the showing ends by other means.
Routine Character1Skill6SonicBoomVfxRecycle::WatchClip(int id) {
    float elapsed = 0;
    do {
        co_yield Seconds{interval};
        elapsed += interval;
    } while (IsShowing(id) && (!sonicBoom || elapsed < sonicBoom->length));
    OnExit(id);
}

void Character3Skill1VfxRecycle::OnEnable() {
    // The base still decides by time or particles when the effect goes back; the animators have no
    // say in it.
    ParticleAutoReturnToPool::OnEnable();
    if (gameObject->Children().empty()) return;
    for (auto& controller : controllers) {
        if (!controller.animator) continue;
        auto animator = controller.animator->Get<Animator>();
        if (!animator) return;
        Restart(animator, controller.animationName);
    }
}

}
