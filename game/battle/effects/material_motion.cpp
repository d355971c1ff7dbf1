/*
 * Drives material values, texture offsets and whole-view overlays from the game clock.
 * MaterialMotion sorts its layers into groups that set the same value, evaluates each group at the
 * current time and writes one result to the material, so layers combine instead of overwriting
 * each other. The other components are independent of it: some write a texture offset, a direction
 * or a colour on each update, ShiftUV changes its mesh once at creation, and two draw a quad over
 * the view through CoverView, which they must call anew each frame.
 */
#include "game/battle/effects/material_motion.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/render/screen.h"

namespace battle {

static Registered<MaterialMotion, ShiftUV, AnimationScrollTexture, AnimationSpriteSheet, ToonUnlitFollow,
                  FullScreenMesh, StencilUIPostFx>
    registered;

// Rises from 0 to 1 and starts over on both sides: at 2.25 it gives 0.25.
Curve MotionLayer::Saw() {
    Curve curve = Curve::Linear(0, 0, 1, 1);
    curve.before = curve.after = CurveEnd::Loop;
    return curve;
}

bool MotionLayer::DrivesSameAs(const MotionLayer& other) const {
    return mMaterialID == other.mMaterialID && mMotionProperty == other.mMotionProperty &&
           mShaderProperty == other.mShaderProperty && mTextureMotionType == other.mTextureMotionType;
}

// ---- MaterialMotion

void MaterialMotion::AddLayer() {
    mLayers.emplace_back();
    UpdateMapping();
}

void MaterialMotion::RemoveLayer(int index) {
    if (index >= 0 && index < int(mLayers.size())) mLayers.erase(mLayers.begin() + index);
    UpdateMapping();
}

// Groups hold indices into mLayers and are stale once that list changes. Layers 0 and 2 of one
// value and layer 1 of another give {0, 2} and {1}. Comparing with a group's first layer is
// enough, since all its members agree in what DrivesSameAs compares; no group is ever empty.
void MaterialMotion::UpdateMapping() {
    mMapping.clear();
    for (std::size_t i = 0; i < mLayers.size(); ++i) {
        auto fits = [&](const Group& group) { return mLayers[group[0]].DrivesSameAs(mLayers[i]); };
        auto group = std::ranges::find_if(mMapping, fits);
        if (group == mMapping.end()) mMapping.push_back({i});
        else group->push_back(i);
    }
}

bool MaterialMotion::ValidateMaterialIndices() {
    auto renderer = Get<Renderer>();
    if (!renderer || renderer->materials.empty()) return false;
    mMaterialCount = int(renderer->materials.size());
    for (const Group& group : mMapping) {
        int& index = mLayers[group[0]].mMaterialID;
        // Only the first layer's index is corrected, as the group's material is looked up through
        // it. With two materials, 5 becomes 1, and the field itself keeps that value.
        index = std::clamp(index, 0, mMaterialCount - 1);
    }
    return true;
}

void MaterialMotion::UpdateMaterials() {
    auto renderer = Get<Renderer>();
    for (const Group& group : mMapping)
        if (auto& material = renderer->SharedMaterial(mLayers[group[0]].mMaterialID)) Apply(group, *material);
}

void MaterialMotion::OnStart() {
    // The count includes this component, hence more than 1.
    if (gameObject->All<MaterialMotion>().size() > 1) {
        LogWarning("MaterialMotion script already added to gameobject: {}", gameObject->name);
        return Remove();
    }
    UpdateMapping();
    ValidateMaterialIndices();
}

void MaterialMotion::OnFrame() {
    auto renderer = Get<Renderer>();
    if (mLayers.empty() || !renderer) return;
    // Indices are checked again only when the number of materials has changed; with none left the
    // frame is skipped.
    if (int(renderer->materials.size()) != mMaterialCount && !ValidateMaterialIndices()) return;
    UpdateMaterials();
}

void MaterialMotion::Apply(const Group& group, Material& material) const {
    const MotionLayer& first = mLayers[group[0]];
    const std::string& property = first.mShaderProperty;
    switch (first.mMotionProperty) {
        case MotionPropertyType::Float:
        // A single number comes from the X curves alone.
        case MotionPropertyType::Range: return material.SetFloat(property, Sum(group).x);
        case MotionPropertyType::Color: return material.SetColor(property, MeanColor(group));
        case MotionPropertyType::TexEnv:
            if (first.mTextureMotionType == TextureMotionType::scale)
                return material.SetTextureScale(property, Sum(group));
            // Only the fraction is kept, with its sign: 1.3 becomes 0.3 and -1.3 becomes -0.3.
            return material.SetTextureOffset(property, WrapVector2(Sum(group)));
        case MotionPropertyType::Vector: return;
    }
}

Color MaterialMotion::MeanColor(const Group& group) const {
    // Alpha starts at 0 as well, because it is summed and averaged like the other channels.
    Color sum{0, 0, 0, 0};
    for (std::size_t layer : group) {
        Color one = mLayers[layer].EvaluateColor(Time::Now());
        sum = {sum.r + one.r, sum.g + one.g, sum.b + one.b, sum.a + one.a};
    }
    float count = float(group.size());
    return {sum.r / count, sum.g / count, sum.b / count, sum.a / count};
}

Vector2 MaterialMotion::Sum(const Group& group) const {
    Vector2 sum;
    for (std::size_t layer : group) sum += mLayers[layer].EvaluateVector2(Time::Now());
    return sum;
}

// ---- Pictures that move

void ShiftUV::OnCreate() {
    // One generator for all objects: with one each, those created together would get the same seed
    // and the same shift.
    static Random dice(int(Time::Utc() / 10000));
    float u = random_U ? float(dice.Range(0, 100)) / 100 : U_Offset;
    float v = random_V ? float(dice.Range(0, 100)) / 100 : V_Offset;
    for (Vector2& uv : Get<MeshRenderer>()->OwnMesh()->uv) uv += {u, -v};  // a mesh counts downward
}

void AnimationScrollTexture::OnStep() {
    Get<Renderer>()->OwnMaterial()->SetTextureOffset("_MainTex", {0, -Time::Now() * Speed});
}

void AnimationSpriteSheet::ShowCellAt(float time) {
    // Keeps the divisions and the modulo below from a zero.
    if (uvX < 1 || uvY < 1) return;
    Vector2 cell{1 / float(uvX), 1 / float(uvY)};
    // With 4 by 2 cells at 24 a second, 0.25 s gives cell 6: column 2, row 1, offset (0.5, 0). Row
    // 0 is the top one, at offset 0.5, since the offset counts from the bottom.
    int index = int(time * fps) % (uvX * uvY);
    int column = index % uvX, row = index / uvX;
    auto& material = Get<Renderer>()->SharedMaterial();
    material->SetTextureOffset("_MainTex", {float(column) * cell.x, 1 - cell.y - float(row) * cell.y});
    material->SetTextureScale("_MainTex", cell);
}

void AnimationSpriteSheet::OnFrame() { ShowCellAt(Time::Now()); }

void ToonUnlitFollow::OnFrame() {
    if (!lightTarget) return;
    // Looked up once and then kept, so a later change of the renderer's material goes unnoticed.
    if (!material) material = Get<Renderer>()->SharedMaterial();
    Vector3 way = (lightTarget->Position() - gameObject->Position()).Normalized();
    material->SetColor("_LightDir", {way.x, way.y, way.z, 0});
}

// ---- Over the whole view

static void CoverView(const Ref<Material>& material, Layer layer, const Ref<Camera>& camera) {
    // The lambda holds its own reference to the material, so it stays valid after this function
    // returns. The corners from -1 to 1 span the view.
    auto draw = [material](Canvas& canvas) {
        canvas.Quad(material, {}, {{{-1, -1}, {0, 1}}, {{-1, 1}, {0, 0}}, {{1, 1}, {1, 0}}, {{1, -1}, {1, 1}}});
    };
    Screen::DrawOnce(layer, draw, camera);
}

void FullScreenMesh::OnFrame() {
    if (!mat) return;
    CoverView(mat, Layer::Default, {});
    // Without a particle system, or with a duration of 0 that can't be divided by, the material
    // keeps its colour.
    if (auto clock = Get<ParticleSystem>(); clock && clock->duration > 0)
        mat->SetColor("_Color", colorOverLifetime.At(clock->PlaybackTime() / clock->duration));
}

void StencilUIPostFx::OnStart() {
    if (!cam) LogWarning("camera must be set in order to achieve best performance");
    // A material of its own, so each component can have its own shadowColor; OnFrame relies on it
    // being made here.
    material = Material::New(stencilInterpolateShader);
}

void StencilUIPostFx::OnFrame() {
    Material::SetGlobalColor("_ShadowColor", shadowColor);
    material->SetColor("_Color", shadowColor);
    CoverView(material, layer, cam);
}

}
