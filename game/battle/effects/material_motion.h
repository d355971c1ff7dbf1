#pragma once
#include "engine/render/render.h"
#include "engine/scene/tween.h"

// Components for templates that move the values of materials, in game time.
namespace battle {
using namespace engine;

ENUM(MotionPropertyType, Color = 0, Vector, Float, Range, TexEnv)
ENUM(TextureMotionType, scroll = 0, scale, flipbook)

// One value of one material over time.
struct MotionLayer {
    RECORD(MotionLayer)
    FIELD(int, mMaterialID) = 0;
    FIELD(std::string, mShaderProperty);
    FIELD(MotionPropertyType, mMotionProperty) = MotionPropertyType::Color;
    FIELD(TextureMotionType, mTextureMotionType) = TextureMotionType::scroll;
    FIELD(Curve, mAnimCurveX) = Saw();
    FIELD(Curve, mAnimCurveY) = Saw();
    FIELD(Gradient, mGradient);
    FIELD(float, mSpeed) = 1;

    Color EvaluateColor(float time) const { return mGradient.At(std::fmod(mSpeed * time, 1.0f)); }
    float EvaluateFloat(float time) const { return mAnimCurveX.At(mSpeed * time); }
    Vector2 EvaluateVector2(float time) const { return {EvaluateFloat(time), mAnimCurveY.At(mSpeed * time)}; }
    bool DrivesSameAs(const MotionLayer& other) const;

private:
    static Curve Saw();
};

// Plays layers on the shared materials of its object's renderer. Layers of one value add up; colours are averaged.
class MaterialMotion : public Component {
    RECORD(MaterialMotion, Component)
    FIELD(std::vector<MotionLayer>, mLayers);

    void AddLayer();
    void RemoveLayer(int index);
    void UpdateMapping();            // after a change of the layers
    bool ValidateMaterialIndices();  // false without materials
    void UpdateMaterials();
    static Vector2 WrapVector2(Vector2 v) { return {std::fmod(v.x, 1.0f), std::fmod(v.y, 1.0f)}; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    using Group = std::vector<std::size_t>;
    void Apply(const Group& group, Material& material) const;
    Color MeanColor(const Group& group) const;
    Vector2 Sum(const Group& group) const;

    std::vector<Group> mMapping;
    int mMaterialCount = 0;
};

// Shifts the picture on its own copy of a mesh, so that neighbours don't look alike.
class ShiftUV : public Component {
    RECORD(ShiftUV, Component)
    FIELD(bool, random_U) = false;
    FIELD(bool, random_V) = false;
    FIELD(float, U_Offset) = 0;
    FIELD(float, V_Offset) = 0;

protected:
    void OnCreate() override;
};

// Lets the picture of its own material run upward.
class AnimationScrollTexture : public Component {
    RECORD(AnimationScrollTexture, Component)
    FIELD(float, Speed) = 24;

protected:
    void OnStep() override;
};

// Shows the cells of a picture in turn, as one reads.
class AnimationSpriteSheet : public Component {
    RECORD(AnimationSpriteSheet, Component)
    FIELD(int, uvX) = 4;
    FIELD(int, uvY) = 2;
    FIELD(float, fps) = 24;
    void ShowCellAt(float time);

protected:
    void OnFrame() override;
};

// Tells its material where the light comes from.
class ToonUnlitFollow : public Component {
    RECORD(ToonUnlitFollow, Component)
    FIELD(Ref<GameObject>, lightTarget);

protected:
    void OnFrame() override;

private:
    Ref<Material> material;
};

// Lays a "Screen" material over the world, coloured by the clock of its object's particle system.
class FullScreenMesh : public Component {
    RECORD(FullScreenMesh, Component)
    FIELD(Ref<Material>, mat);
    FIELD(Gradient, colorOverLifetime);

protected:
    void OnFrame() override;
};

// Darkens what one camera shows.
class StencilUIPostFx : public Component {
    RECORD(StencilUIPostFx, Component)
    FIELD(std::string, stencilInterpolateShader) = "Screen";
    FIELD(Ref<Camera>, cam);  // none: all that draw the layer
    FIELD(Color, shadowColor) = Color{0, 0, 0, 1};
    FIELD(Layer, layer) = Layer::Default;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    Ref<Material> material;
};

}
