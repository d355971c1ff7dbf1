#pragma once
#include "engine/scene/scene.h"

namespace engine {
class Renderer;
class Trail;
}

namespace battle {
using namespace engine;

class HealthComponent;

// A reused effect draws no streak from where it was last shown.
class TrailRendererPooling : public Component {
    RECORD(TrailRendererPooling, Component)
protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    std::vector<Ref<Trail>> trailRenderers;
};

// Keeps its object's first angles in the world on the locked axes.
class LockRotation : public Component {
    RECORD(LockRotation, Component)
    FIELD(bool, lockX) = false;
    FIELD(bool, lockY) = false;
    FIELD(bool, lockZ) = false;

protected:
    void OnCreate() override { originalRot = gameObject->EulerAngles(); }
    void OnFrame() override;

private:
    Vector3 originalRot;
};

// Destroys its object when the character that it hangs on has died.
class DestroyOnDeath : public Component {
    RECORD(DestroyOnDeath, Component)
    FIELD(int, checkEveryXFrame) = 15;  // 0: never

protected:
    void OnFrame() override;

private:
    void FindHealth();
    int counter = 0;
    Ref<HealthComponent> hc;
};

// Shows an effect only while a part of the model is drawn.
class RendererTrackerForVfx : public Component {
    RECORD(RendererTrackerForVfx, Component)
    FIELD(Ref<Renderer>, TargetRenderer);
    FIELD(Ref<GameObject>, vfxContainer);

protected:
    void OnFrame() override;
};

// The timing of the hero's death and of the offer to rise again, in seconds.
class CharacterDeathEffectEditor : public Component {
    RECORD(CharacterDeathEffectEditor, Component)
    FIELD(float, SCALE_TIME) = 0.3f;  // a time scale
    FIELD(float, SCALE_TIME_DURATION) = 0.4f;
    FIELD(float, DELAY_AFTER_RESUME_SCALE) = 1;
    FIELD(float, RESURRECTION_ANIMATION_DURATION) = 1;
    FIELD(float, TWEEN_TEXT_HEIGHT_DURATION) = 2;
    FIELD(float, TWEEN_TEXT_ALPHA_DURATION) = 2;

    static Ref<CharacterDeathEffectEditor> Load();
};

// Marks on effects, by which a skill finds certain frames among its own.
class Character1Skill7StartupSwordVfxTag : public Component {
    RECORD(Character1Skill7StartupSwordVfxTag, Component)
    FIELD(int, wave) = 0;
};
class Character1Skill7ImpactSwordVfxTag : public Component {
    RECORD(Character1Skill7ImpactSwordVfxTag, Component)
    FIELD(int, wave) = 0;
};
class Character1Skill8HeroShadowVfxTag : public Component {
    RECORD(Character1Skill8HeroShadowVfxTag, Component)
};
class Character1Skill8DashImpactVfxTag : public Component {
    RECORD(Character1Skill8DashImpactVfxTag, Component)
};
class Character2Skill8GhostVfxTag : public Component {
    RECORD(Character2Skill8GhostVfxTag, Component)
};
class Character3Skill8ArcanePrefabTag : public Component {
    RECORD(Character3Skill8ArcanePrefabTag, Component)
protected:
    void OnDestroy() override;
};
class Character3Skill8TransformBackToNormalVfxTag : public Component {
    RECORD(Character3Skill8TransformBackToNormalVfxTag, Component)
};
class Monster75002Skill1VfxTag : public Component {
    RECORD(Monster75002Skill1VfxTag, Component)
};
class Monster75002Skill1VfxSoulTag : public Component {
    RECORD(Monster75002Skill1VfxSoulTag, Component)
};
class Monster75005Skill2VfxTag : public Component {
    RECORD(Monster75005Skill2VfxTag, Component)
};

}
