#pragma once
#include "engine/scene/scene.h"
#include "game/records/items/item_types.h"
#include <optional>

namespace engine {
class ClipPlayer;
class Surface;
}
namespace config {
class EquipmentVisualConfig;
}
namespace items {
struct CharacterVisualInfo;
}

// Shows on a hero's model what he wears: its three surfaces give way to those of the pieces, bound to its own bones,
// and the pieces' effects move over. What is missing is logged and leaves the model as it was.
namespace battle {
using namespace engine;

inline constexpr std::string_view BODY_SURFACE_NAME = "body", HEAD_SURFACE_NAME = "head",
                                  WEAPON_SURFACE_NAME = "weapon";

// The fighter who is dressed. A cosmetic wins over the item, and the item over what the class wears by itself.
struct Wearer {
    int groupId = 0, subId = 0;
    Ref<GameObject> model;
    bool showOff = false;  // on a screen, with the effects that a battle leaves out
};

struct WornArmor {
    Ref<GameObject> rootBone;
    Ref<GameObject> source;  // the piece's template; none: there was none
};

using items::CharacterVisualInfo;
WornArmor ReplaceCharacterChestArmor(const Wearer& wearer, const CharacterVisualInfo& chestArmor,
                                     const CharacterVisualInfo& cosmetic, const config::EquipmentVisualConfig& visuals);
void ReplaceCharacterHelmet(const Wearer& wearer, const CharacterVisualInfo& helmet,
                            const CharacterVisualInfo& cosmetic, const config::EquipmentVisualConfig& visuals);
void ReplaceCharacterWeapon(const Wearer& wearer, const CharacterVisualInfo& weapon,
                            const CharacterVisualInfo& cosmetic, const config::EquipmentVisualConfig& visuals);
// For screens; the wing comes when it has been loaded, whether `available` or not.
void ReplaceWing(const Wearer& wearer, const std::optional<CharacterVisualInfo>& wing,
                 const config::EquipmentVisualConfig& visuals);

std::string GetEquipmentVisualPath(int groupId, int subId, items::EquipmentType type, int visualId,
                                   items::Rarity rarity, const config::EquipmentVisualConfig& visuals);

// Hangs a cosmetic wing on a model's back.
class AddWingToCharacterModelAction {
public:
    explicit AddWingToCharacterModelAction(const config::EquipmentVisualConfig& visuals) : visuals(visuals) {}
    void Act(const Ref<GameObject>& model, int groupId, int subId, int visualId, items::Rarity rarity,
             Callback<Ref<GameObject>> onWing, bool inBattle) const;
    static std::string_view GetJointName(int groupId);

private:
    const config::EquipmentVisualConfig& visuals;
};

void RemoveWing(const Ref<GameObject>& model, int groupId);

// On a wing: now and then it plays its other clip for a while.
class RandomPlayWingAnimation : public Component {
    RECORD(RandomPlayWingAnimation, Component)
protected:
    void OnEnable() override;

private:
    static Routine Cycle(Ref<ClipPlayer> player);
    bool cycling = false;
};

// ---- The steps of dressing. The first two answer the root bone of the new surface.

Ref<GameObject> ReplaceSkinnedMesh(std::string_view path, std::string_view surface, const Ref<GameObject>& model,
                                   bool showOff);
Ref<GameObject> ReplaceSurface(std::string_view surface, const Ref<GameObject>& piece, const Ref<GameObject>& model);
void ReplaceFx(std::string_view surface, const Ref<GameObject>& piece, const Ref<GameObject>& model, bool showOff);
void UpdateBones(Surface& renderer, const Ref<GameObject>& model);  // by name; what the model lacks is left empty
Ref<GameObject> FindDeepChild(const Ref<GameObject>& parent, std::string_view name);  // a child, else branch by branch
void MoveToTransformAndChangeLayer(const Ref<GameObject>& object, const Ref<GameObject>& parent);
void ScaleParticleInChildren(const Ref<GameObject>& object, float scale);  // those that don't grow with their parents

}
