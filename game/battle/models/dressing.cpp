/*
 * Exchanges the armour, helmet, weapon and wing on a hero's model. For the pieces that have a
 * surface, Wear lets ChoosePiece find a path, and ReplaceSkinnedMesh copies that template, moves
 * its surface and effects onto the model and destroys the rest of the copy. ReplaceSurface must
 * run before ReplaceFx, which looks for the new surface on the model and lists the effects there,
 * so that the next exchange can remove them. Wings are hung on a joint as whole copies after
 * loading in the background, and RandomPlayWingAnimation varies their clips.
 */
#include "game/battle/models/dressing.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/render/model.h"
#include "game/app/coroutiner.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/models/particle_tools.h"
#include "game/config/items/equipment_visuals.h"
#include "game/records/items/equipment.h"

namespace battle {

using config::EquipmentVisualConfig;
using items::EquipmentType;

static Registered<RandomPlayWingAnimation> randomPlayWingAnimation;

namespace {

// An item and a cosmetic compete for one place on the body; `surface` is the name under which both
// the model and the piece must have it.
struct Slot {
    EquipmentType type, cosmeticType;
    std::string_view surface;
};

void DestroyAll(const std::vector<Ref<GameObject>>& objects) {
    for (auto& object : objects)
        if (object) object->Destroy();
}

Ref<GameObject> LoadPiece(std::string_view path) {
    auto source = Assets::Load<GameObject>(path);
    if (!source) LogError("Not found equipment visual: {}", path);
    return source;
}

std::string ChoosePiece(const Wearer& wearer, const Slot& slot, const CharacterVisualInfo& item,
                        const CharacterVisualInfo& cosmetic, const EquipmentVisualConfig& visuals) {
    // Begins with the default look, and each `prefer` replaces the path only if its asset loads.
    // The cosmetic is tried last, so it wins over the item; if it can't be loaded, the item's path
    // stands, or the default when there is no item either.
    std::string path = visuals.GetEquipmentDefaultVisualInfo(slot.type)->GetVisualPath(wearer.groupId, wearer.subId);
    auto prefer = [&](EquipmentType type, const CharacterVisualInfo& look) {
        auto better = GetEquipmentVisualPath(wearer.groupId, wearer.subId, type, look.visualId, look.Rarity, visuals);
        if (!Assets::Load<GameObject>(better)) return false;
        path = better;
        return true;
    };
    if (item.available) prefer(slot.type, item);
    // `prefer` is reached only for an available cosmetic, so this is true just when one is worn
    // but its asset is missing.
    bool lacksCosmetic = cosmetic.available && !prefer(slot.cosmeticType, cosmetic);
    if (lacksCosmetic && slot.type == EquipmentType::WEAPON && cosmetic.visualId > 0)
        LogError("Not found weapon cosmetic: {}", cosmetic.visualId);
    return path;
}

WornArmor Wear(const Wearer& wearer, const Slot& slot, const CharacterVisualInfo& item,
               const CharacterVisualInfo& cosmetic, const EquipmentVisualConfig& visuals) {
    std::string path = ChoosePiece(wearer, slot, item, cosmetic, visuals);
    auto source = LoadPiece(path);
    // Without a template the model keeps the piece it has, and the caller gets an empty WornArmor.
    if (!source) return {};
    return {ReplaceSkinnedMesh(path, slot.surface, wearer.model, wearer.showOff), source};
}

void TakeAnimator(const Ref<GameObject>& piece, const Ref<GameObject>& model) {
    auto original = piece->Get<Animator>();
    if (!original || !original->clips) return;
    // Putting on a piece with the same clips again would otherwise add one more animator each
    // time. Animators with other clips stay.
    for (auto& earlier : model->All<Animator>())
        if (earlier->clips == original->clips) earlier->Remove();
    auto animator = model->Add<Animator>();
    animator->clips = original->clips;
    if (!animator->clips->clips.empty()) animator->Play(animator->clips->clips[0]->name);
}

void TakeEffect(const Ref<GameObject>& effect, const Ref<GameObject>& model) {
    // The name of the effect's parent within the piece says which joint of the model it belongs
    // to.
    if (auto joint = FindDeepChild(model, effect->Parent()->name)) {
        effect->SetParent(joint, false);
        effect->SetLayer(joint->layer);
        ScaleParticleInChildren(effect, joint->WorldScale().y);
    }
    auto renderer = effect->GetBelow<Surface>(true);
    if (!renderer) return;
    // Asked only after the move above: bones that hang below the effect are inside the model only
    // from then on. An effect named "physic", in any case, that brings such bones keeps them
    // instead of being bound to the model's.
    bool bringsItsBones = ToLower(effect->name).find("physic") != std::string::npos && renderer->rootBone &&
                          renderer->rootBone->Inside(model);
    if (!bringsItsBones) UpdateBones(*renderer, model);
}

void TakeEffects(const std::vector<Ref<GameObject>>& from, std::vector<Ref<GameObject>>& to,
                 const Ref<GameObject>& model) {
    for (auto& effect : from) {
        if (!effect) continue;
        // Listed with the new surface, because the effect now hangs elsewhere and wouldn't go when
        // that surface is destroyed.
        to.push_back(effect);
        TakeEffect(effect, model);
    }
}

}

// ---- Slots

WornArmor ReplaceCharacterChestArmor(const Wearer& wearer, const CharacterVisualInfo& chestArmor,
                                     const CharacterVisualInfo& cosmetic, const EquipmentVisualConfig& visuals) {
    Slot slot{EquipmentType::CHEST_ARMOR, EquipmentType::COSMETIC_CHEST_ARMOR, BODY_SURFACE_NAME};
    return Wear(wearer, slot, chestArmor, cosmetic, visuals);
}

void ReplaceCharacterHelmet(const Wearer& wearer, const CharacterVisualInfo& helmet,
                            const CharacterVisualInfo& cosmetic, const EquipmentVisualConfig& visuals) {
    Wear(wearer, {EquipmentType::HELMET, EquipmentType::COSMETIC_HELMET, HEAD_SURFACE_NAME}, helmet, cosmetic, visuals);
}

void ReplaceCharacterWeapon(const Wearer& wearer, const CharacterVisualInfo& weapon,
                            const CharacterVisualInfo& cosmetic, const EquipmentVisualConfig& visuals) {
    Slot slot{EquipmentType::WEAPON, EquipmentType::COSMETIC_WEAPON, WEAPON_SURFACE_NAME};
    Wear(wearer, slot, weapon, cosmetic, visuals);
}

std::string GetEquipmentVisualPath(int groupId, int subId, EquipmentType type, int visualId, items::Rarity rarity,
                                   const EquipmentVisualConfig& visuals) {
    return visuals.GetEquipmentVisualInfo(type, visualId)->GetVisualPath(groupId, subId, rarity);
}

// ---- Wings

void ReplaceWing(const Wearer& wearer, const std::optional<CharacterVisualInfo>& wing,
                 const EquipmentVisualConfig& visuals) {
    if (!wing) return;
    // Takes a copy of groupId, since `wearer` may be gone by the time the wing has loaded. Wings
    // of group 4 get no random animation.
    auto animate = [groupId = wearer.groupId](const Ref<GameObject>& made) {
        if (groupId != 4) made->Add<RandomPlayWingAnimation>();
    };
    AddWingToCharacterModelAction(visuals).Act(wearer.model, wearer.groupId, wearer.subId, wing->visualId, wing->Rarity,
                                               animate, false);
}

void AddWingToCharacterModelAction::Act(const Ref<GameObject>& model, int groupId, int subId, int visualId,
                                        items::Rarity rarity, Callback<Ref<GameObject>> onWing, bool inBattle) const {
    auto joint = FindDeepChild(model, GetJointName(groupId));
    // onWing is called only once a wing hangs; with no joint or no look the caller isn't told.
    if (!joint) return Log("Cannot find joint 'spine02_joint' to add wing");
    auto look = visuals.FindEquipmentVisualInfo(EquipmentType::COSMETIC_WING, visualId);
    if (!look) return;
    // Runs after loading, when the action itself may be gone: ReplaceWing uses a temporary one. So
    // it must work with its own copies and not touch `visuals`. The joint is checked again for the
    // same reason.
    auto hang = [=](const Ref<GameObject>& source) {
        if (!joint) return;
        auto wing = Copy(source, joint);
        wing->SetLocalPosition({});
        wing->SetLocalEulerAngles({});
        wing->SetLayer(joint->layer);
        // In battle the show-off effects are taken off the copy; the template keeps them.
        if (auto effects = wing->Get<ModelEffectEditor>(); effects && inBattle) DestroyAll(effects->fxShowOff);
        onWing(wing);
    };
    Assets::LoadInBackground<GameObject>(look->GetVisualPath(groupId, subId, rarity), hang);
}

std::string_view AddWingToCharacterModelAction::GetJointName(int groupId) {
    // Group 3 gives "Chest_M", groups 1 and 5 "spine02_joint". Adding and removing must both ask
    // here, or a wing would be sought on the wrong joint.
    return groupId >= 2 && groupId <= 4 ? "Chest_M" : "spine02_joint";
}

void RemoveWing(const Ref<GameObject>& model, int groupId) {
    auto joint = FindDeepChild(model, AddWingToCharacterModelAction::GetJointName(groupId));
    // Walks over a copy of the list, as destroying a child may change the original. A wing is
    // known by the ClipPlayer on the child itself, so other children of the joint stay.
    for (auto& worn : std::vector(joint->Children()))
        if (worn->Get<ClipPlayer>()) worn->Destroy();
}

void RandomPlayWingAnimation::OnEnable() {
    // A wing that is hidden and shown again is enabled a second time, and must not get a second
    // cycle running beside the first.
    if (!std::exchange(cycling, true)) app::VORNCoroutiner::StartCoroutine(Cycle(Get<ClipPlayer>()));
}

// Uses no member and holds the player by value, so it can go on after the component is gone; hence
// the check of `player` after each wait.
Routine RandomPlayWingAnimation::Cycle(Ref<ClipPlayer> player) {
    static Random whims(int(Time::Utc() / 10000));  // a wing must not shift the rolls of a battle
    while (player) {
        auto& states = player->States();
        auto found = std::ranges::find_if(states, [](auto& state) { return state->name != "Idle"; });
        // Only the first state not called "Idle" is ever shown in between; a wing without one ends
        // its cycle for good.
        if (found == states.end()) co_return;
        Ref<ClipState> other = *found;
        // It is shown for a set time and not for its own length, so it has to loop.
        other->wrap = WrapMode::Loop;
        co_yield Seconds{whims.Range(6.0f, 10.0f)};
        if (!player) co_return;
        player->CrossFade(other->name);
        // A roll of 2 gives 2.4 s and one of 3 gives 3.6 s, before it fades back to "Idle".
        co_yield Seconds{1.2f * float(whims.Range(2, 4))};
        if (player) player->CrossFade("Idle");
    }
}

// ---- Steps

Ref<GameObject> ReplaceSkinnedMesh(std::string_view path, std::string_view surface, const Ref<GameObject>& model,
                                   bool showOff) {
    auto source = LoadPiece(path);
    if (!source) return {};
    // What the steps below don't move to the model is destroyed with this copy.
    auto piece = CopyInactive(source);
    auto rootBone = ReplaceSurface(surface, piece, model);
    ReplaceFx(surface, piece, model, showOff);
    piece->Destroy();
    return rootBone;
}

Ref<GameObject> ReplaceSurface(std::string_view surface, const Ref<GameObject>& piece, const Ref<GameObject>& model) {
    auto old = FindDeepChild(model, surface), fresh = FindDeepChild(piece, surface);
    // Both surfaces are looked up before anything changes, so if one is missing the old surface
    // stays in place.
    if (!old || !fresh) {
        LogError("Old Surface: {} newSurface: {} {} {} {}", ToText(!old), ToText(!fresh), surface, model->name,
                 piece->name);
        return {};
    }
    // These effects hang on joints of the model and not below the old surface, so destroying that
    // alone would leave them behind.
    if (auto effects = old->Get<ModelEffectEditor>()) {
        DestroyAll(effects->fx);
        DestroyAll(effects->fxShowOff);
    }
    MoveToTransformAndChangeLayer(fresh, old->Parent());
    // The new surface takes the old one's place among its siblings, which must be read before the
    // old one is destroyed.
    fresh->SetSiblingIndex(old->SiblingIndex());
    Ref<GameObject> rootBone;
    for (auto& renderer : fresh->AllBelow<Surface>(true)) {
        UpdateBones(*renderer, model);
        // Read after UpdateBones, so it is the bone the surface has once bound to the model. With
        // several surfaces the last one's is returned, with none an empty Ref.
        rootBone = renderer->rootBone;
    }
    old->Destroy();
    return rootBone;
}

void ReplaceFx(std::string_view surface, const Ref<GameObject>& piece, const Ref<GameObject>& model, bool showOff) {
    TakeAnimator(piece, model);
    auto brought = piece->Get<ModelEffectEditor>();
    // By now this finds the new surface, as ReplaceSurface has put it under the same name.
    auto worn = FindDeepChild(model, surface);
    if (!brought || !worn) return;
    auto effects = worn->GetOrAdd<ModelEffectEditor>();
    TakeEffects(brought->fx, effects->fx, model);
    if (showOff) TakeEffects(brought->fxShowOff, effects->fxShowOff, model);
}

void UpdateBones(Surface& renderer, const Ref<GameObject>& model) { renderer.BindTo(model); }
Ref<GameObject> FindDeepChild(const Ref<GameObject>& parent, std::string_view name) { return parent->FindDeep(name); }

void MoveToTransformAndChangeLayer(const Ref<GameObject>& object, const Ref<GameObject>& parent) {
    object->SetParent(parent);
    object->SetLayer(parent->layer);
}

void ScaleParticleInChildren(const Ref<GameObject>& object, float scale) {
    // Systems with Hierarchy scaling already follow their parents' scale, and scaling them here
    // would count it twice.
    for (auto& system : object->AllBelow<ParticleSystem>(true))
        if (system->scaling != Scaling::Hierarchy) ParticleScaler::Scale(system, scale, false);
}

}
