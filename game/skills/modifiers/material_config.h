#pragma once
#include "engine/render/model.h"

namespace skills {
using namespace engine;

// On a fighter's model: draws it cursed or frozen, with its own picture in another material, and back again.
class MaterialConfig : public Component {
    RECORD(MaterialConfig, Component)
    FIELD(std::string, cursedMaterialPath);
    FIELD(std::string, freezeMaterialPath);
    FIELD(Ref<Surface>, bodyRenderer);  // none: those of the children "body", "head" and "weapon"
    FIELD(Ref<Surface>, headRenderer);
    FIELD(Ref<Surface>, weaponRenderer);
    FIELD(std::string, baseTextureProperty) = "_basetexture";

    void ChangeMaterialToCursed();  // these two show once the material has loaded, even after a change back
    void ChangeMaterialToFreeze();
    void ChangeMaterialToOriginal();

private:
    void FindRenderers();
    void ChangeMaterial(const std::string& materialPath, bool weaponAlso);
    void Wear(const Ref<Material>& loaded, bool weaponAlso);

    Ref<Material> originalWeaponMaterial, originalBodyMaterial, originalHeadMaterial;
};

}
