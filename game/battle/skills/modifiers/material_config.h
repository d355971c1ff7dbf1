#pragma once
#include "engine/render/model.h"

namespace battle {
using namespace engine;

enum class Look { Cursed, Frozen };

// On a fighter's model: draws it cursed or frozen, with its own picture in another material. Of several looks the
// latest shows.
class MaterialConfig : public Component {
    RECORD(MaterialConfig, Component)
    FIELD(std::string, cursedMaterialPath);
    FIELD(std::string, freezeMaterialPath);
    FIELD(Ref<Surface>, bodyRenderer);  // none: those of the children "body", "head" and "weapon"
    FIELD(Ref<Surface>, headRenderer);
    FIELD(Ref<Surface>, weaponRenderer);
    FIELD(std::string, baseTextureProperty) = "_basetexture";

    void PutOn(Look look);
    void TakeOff(Look look);

private:
    void FindRenderers();
    void SaveOriginals();
    void ShowLatest();
    void ShowOriginal();
    void Load(Look look);
    void Wear(const Ref<Material>& loaded);

    std::vector<Look> looks;
    Ref<Material> originalWeaponMaterial, originalBodyMaterial, originalHeadMaterial;
};

// A look that is taken off the model that was given it, whatever its fighter wears by then.
class LentLook {
public:
    void PutOn(const Ref<GameObject>& model, Look look);  // nothing shows on a model without a MaterialConfig
    void TakeOff();

private:
    Ref<MaterialConfig> model;
    Look look{};
};

}
