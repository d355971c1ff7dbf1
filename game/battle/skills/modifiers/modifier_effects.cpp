/*
 * Shows effects on a fighter, either once or held until stopped. A HeldEffect owns an anchor put
 * on the model, below which the pooled effect hangs once loaded; the anchor alone tells whether it
 * plays. ModifierVfxManager keeps a list of such effects, timed by the effect table: each Update
 * moves its clock on, starts what is due, places what plays and stops what has run out. Its owner
 * has to keep calling Update for this, and End to stop what still plays.
 */
#include "game/battle/skills/modifiers/modifier_effects.h"
#include "engine/core/guard.h"
#include "game/app/timers.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/templates/template_args.h"
#include "game/config/stat_builders.h"

namespace battle {

namespace {

constexpr app::FrameAndSecondsConverter frames{30};

const EffectEditorInfo& InfoOf(EffectPathIndex index) {
    return HackToolsForEffector::Get()->GetEffectEditorInfo(index);
}

}

// ---- HeldEffect

const std::string& HeldEffect::PathOf(EffectPathIndex index) { return InfoOf(index).path; }

void HeldEffect::Play(const Ref<GameObject>& model, const std::string& path, const Vector3& position,
                      Callback<Ref<GameObject>> onArrival) {
    // A second Play while the anchor is still held does nothing; Stop has to come first.
    if (anchor || path.empty()) return;
    Callback<bool, Ref<GameObject>> onLoaded;
    if (onArrival)
        onLoaded = [onArrival](bool success, const Ref<GameObject>& effect) {
            if (success) onArrival(effect);
        };
    Guard(LogLevel::Error, [&] {
        anchor = SpawnEffect(path, position, onLoaded);
        battle::PutOn(model, anchor);
    });
}

void HeldEffect::Play(const Ref<GameObject>& model, EffectPathIndex index, const Vector3& position,
                      Callback<Ref<GameObject>> onArrival) {
    Play(model, PathOf(index), position, std::move(onArrival));
}

void HeldEffect::MoveTo(const Vector3& position) {
    if (anchor) anchor->SetPosition(position);
}

Ref<GameObject> HeldEffect::Loaded() const { return anchor ? anchor->Child(0) : nullptr; }

void HeldEffect::Stop() {
    if (!anchor) return;
    // The effect goes back to its pool before the anchor is destroyed, since it is the anchor's
    // child and would go down with it.
    if (auto recycler = anchor->GetBelow<ParticleAutoReturnToPool>(true)) recycler->OnExit();
    else if (Ref<GameObject> effect = Loaded()) Recycle(effect);
    if (anchor) anchor->Destroy();
    anchor = nullptr;
}

// ---- ModifierVfxManager

ModifierVfxManager::ModifierVfxManager(const Ref<Entity>& target)
    : cachingComponent(target->GetComponent<CachingComponent>()),
      characterMediatorComponent(target->GetComponent<CharacterMediatorComponent>()),
      isOnHelper(BattleUtils::IsHelper(target)) {
    const auto& heroData = target->GetComponent<CacheTemplateArgsComponent>()->args->heroData;
    groupId = heroData->groupId;
    subId = heroData->subId;
}

void ModifierVfxManager::AddVfx(EffectPathIndex index) {
    const EffectEditorInfo& info = InfoOf(index);
    // An effect for joints gets an entry per joint: three jointInfos make joints 0, 1 and 2, and
    // an empty list makes no entry at all. Any other layer gets one.
    int copies = info.effectPos == StatusEffectLayer::Joints ? int(info.jointInfos.size()) : 1;
    for (int joint = 0; joint < copies; ++joint) entries.push_back({index, joint, info.startAtFrame});
}

void ModifierVfxManager::FollowCharacterFacingDirection(const Ref<Character>& to) { character = to; }

void ModifierVfxManager::Update(float dt) {
    elapsed += dt;
    // An entry that was started and no longer plays is left alone, so one without a path or a bone
    // isn't tried again.
    for (Entry& entry : entries)
        if (!entry.started || entry.effect.IsPlaying()) Advance(entry);
}

void ModifierVfxManager::End() {
    for (Entry& entry : entries) entry.effect.Stop();
}

void ModifierVfxManager::Advance(Entry& entry) {
    float start = frames.FramesToSeconds(entry.startAtFrame);
    if (!entry.started && start > elapsed) return;
    const EffectEditorInfo& info = InfoOf(entry.index);
    if (!entry.started) {
        Play(entry, info);
        entry.started = true;
        // The real start replaces the table's, because the duration counts from it. An entry for
        // frame 0 that is added at 10 s gets frame 300 and, lasting 30 frames, ends at 11 s;
        // counted from frame 0 it would end at once.
        entry.startAtFrame = frames.SecondsToFrames(elapsed);
        start = elapsed;
    }
    if (elapsed >= start + frames.FramesToSeconds(info.durationInFrames)) entry.effect.Stop();
    if (entry.effect.IsPlaying()) Place(entry, info);
}

void ModifierVfxManager::Play(Entry& entry, const EffectEditorInfo& info) {
    if (info.path.empty()) return;
    const Ref<GameObject>& model = characterMediatorComponent->GetGameObject();
    if (info.effectPos != StatusEffectLayer::Joints)
        return entry.effect.Play(model, info.path, PivotOfLayer(*cachingComponent, info.effectPos));
    const std::string& jointName = info.jointInfos[std::size_t(entry.joint)].jointName;
    entry.bone = FindJoint(model, {&jointName, 1});
    if (entry.bone) entry.effect.Play(model, info.path, entry.bone->Position());
}

void ModifierVfxManager::Place(Entry& entry, const EffectEditorInfo& info) {
    if (info.effectPos != StatusEffectLayer::Joints)
        entry.effect.MoveTo(PivotOfLayer(*cachingComponent, info.effectPos));
    else if (entry.bone) entry.effect.MoveTo(entry.bone->Position());

    Ref<GameObject> effect = entry.effect.Loaded();
    // Until the effect has loaded there is only the anchor to move. Faintness, offset and size are
    // set on each Update after that, so a turn of the fighter shows at once.
    if (!effect) return;
    if (isOnHelper) ShowFaint(effect);
    // The table's offsets fit a fighter who faces left: an x of 0.5 becomes -0.5 when he faces
    // right. Without a followed character nothing is mirrored.
    bool mirrored = character && !character->FacesLeft();
    for (const auto& [group, sub, offset] : info.offsets)
        if (group == groupId && sub == subId)
            effect->SetLocalPosition({mirrored ? -offset.x : offset.x, offset.y, offset.z});
    for (const auto& [group, sub, scale] : info.scaleInfos)
        if (group == groupId && sub == subId) effect->SetLocalScale(scale);
}

void ShowOnce(const std::string& path, const Ref<GameObject>& model, const Vector3& position) {
    Guard(LogLevel::Error, [&] { GoAlong(model, SpawnEffect(path, position)); });
}

void ShowOnce(EffectPathIndex index, const Ref<Entity>& target) {
    const EffectEditorInfo& info = InfoOf(index);
    ShowOnce(info.path, ModelOf(target), PivotOfLayer(*target->GetComponent<CachingComponent>(), info.effectPos));
}

// Every layer but Body and Ground ends at the head, so callers that handle Joints take the bone's
// position instead.
Vector3 PivotOfLayer(const CachingComponent& caching, StatusEffectLayer layer) {
    if (layer == StatusEffectLayer::Body) return caching.GetBodyPosition();
    if (layer == StatusEffectLayer::Ground) return caching.GetFootPivotPosition();
    return caching.GetHeadPivot()->Position();
}

Ref<GameObject> FindJoint(const Ref<GameObject>& model, std::span<const std::string> names) {
    // The order of the tree decides, not that of the names: whichever matching object is met first
    // wins.
    if (std::ranges::find(names, model->name) != names.end()) return model;
    for (const Ref<GameObject>& child : model->Children())
        if (Ref<GameObject> found = FindJoint(child, names)) return found;
    return {};
}

}
