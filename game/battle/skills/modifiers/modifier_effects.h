#pragma once
#include "engine/scene/scene.h"
#include <span>

namespace battle {
using namespace engine;

class CachingComponent;
class Character;
class CharacterMediatorComponent;
struct EffectEditorInfo;
class Entity;
enum class EffectPathIndex : int;
enum class StatusEffectLayer : int;

// A pooled effect on a fighter that plays until it is stopped. It may still be loading then, and is dropped when it
// arrives.
class HeldEffect {
public:
    // An empty path shows nothing; a failure is logged. `onArrival` is told the effect unless it was stopped before.
    void Play(const Ref<GameObject>& model, const std::string& path, const Vector3& position,
              Callback<Ref<GameObject>> onArrival = {});
    void Play(const Ref<GameObject>& model, EffectPathIndex index, const Vector3& position,
              Callback<Ref<GameObject>> onArrival = {});
    bool IsPlaying() const { return bool(anchor); }
    void MoveTo(const Vector3& position);
    Ref<GameObject> Loaded() const;  // none until it has arrived
    void Stop();

    static const std::string& PathOf(EffectPathIndex index);

private:
    Ref<GameObject> anchor;
};

// Plays entries of the effect table on one fighter: each from its start frame for its duration, at its place on the
// body or on each of its joints, shifted and sized for that kind of fighter.
class ModifierVfxManager {
public:
    ModifierVfxManager() = default;
    explicit ModifierVfxManager(const Ref<Entity>& target);

    void AddVfx(EffectPathIndex index);  // at any time, also after End
    void FollowCharacterFacingDirection(const Ref<Character>& character);
    void Update(float dt);
    void End();

private:
    struct Entry {
        EffectPathIndex index;
        int joint = 0;  // which of the table entry's joints
        int startAtFrame = 0;
        bool started = false;
        HeldEffect effect = {};
        Ref<GameObject> bone = {};
    };
    void Advance(Entry& entry);
    void Play(Entry& entry, const EffectEditorInfo& info);
    void Place(Entry& entry, const EffectEditorInfo& info);

    Ref<CachingComponent> cachingComponent;
    Ref<CharacterMediatorComponent> characterMediatorComponent;
    bool isOnHelper = false;
    Ref<Character> character;
    int groupId = 0, subId = 0;
    float elapsed = 0;
    std::vector<Entry> entries;
};

// Plays one that goes along with a fighter. It returns to its pool by itself.
void ShowOnce(const std::string& path, const Ref<GameObject>& model, const Vector3& position);
void ShowOnce(EffectPathIndex index, const Ref<Entity>& target);  // at its place on his body

Vector3 PivotOfLayer(const CachingComponent& caching, StatusEffectLayer layer);

// The first object of one of those names, the model itself included, each branch searched to its end before the next.
Ref<GameObject> FindJoint(const Ref<GameObject>& model, std::span<const std::string> names);

}
