#pragma once
#include "engine/render/render.h"
#include "engine/scene/tween.h"
#include <optional>

namespace engine {
class ClipPlayer;
class SkeletalPlayer;
}

namespace battle {
using namespace engine;

// The part of a clip, between two frames, that leaves afterimages.
struct IllusionFrameData {
    RECORD(IllusionFrameData)
    FIELD(std::string, animationName);
    FIELD(int, startFrame) = 0;
    FIELD(int, endFrame) = 0;
};

// Leaves frozen, fading copies of a model behind while it moves fast. They are made as needed and used again.
class Afterimages : public Component {
    RECORD(Afterimages, Component)
    FIELD(Ref<GameObject>, model);  // what the copies are made of
    FIELD(int, MaxInstances) = 5;
    FIELD(int, Rate) = 60;  // a second
    FIELD(float, InstanceLiveTime) = 1;
    FIELD(float, ReservedTime) = 0;  // between two looks at where the model is
    FIELD(Ref<Material>, material);
    FIELD(std::string, AlphaName) = "_Alpha";
    FIELD(Curve, AlphaOverLifeTime) = Curve::Linear(0, 1, 1, 0);
    FIELD(std::vector<IllusionFrameData>, frameDatas);

    int LiveCount() const { return int(illus.size()); }

protected:
    struct Illusion {
        Ref<GameObject> go;
        std::vector<Ref<Material>> mats;  // its own, which fade
        float duration = 0;               // left
    };
    void OnEnable() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnDisable() override;
    bool InWindow(std::string_view animationName, float time) const;

    virtual bool CanSpawn() const = 0;
    virtual std::vector<Ref<Material>> OwnMaterials(const Ref<GameObject>& copy) const = 0;
    virtual Vector3 IllusionAngles(const Vector3& modelAngles) const { return modelAngles; }
    virtual void Sample(const Ref<GameObject>& copy) const = 0;

private:
    void NotePlace();
    Ref<GameObject> InstanceIllusion();
    void Fade(float seconds);
    void ReturnIllusion(std::size_t index);

    std::vector<Illusion> illus, pool;  // the oldest first
    float countCD = -1, countReservedTime = 0;
    Vector3 lastPos, lastRot;  // as the last picture has shown it
};

// For a model with a clip player. It rests until it has been prepared.
class DashShadow : public Afterimages {
    RECORD(DashShadow, Afterimages)
    FIELD(bool, ready) = false;
    FIELD(bool, ignoreAnimator) = true;  // else a model with an animator leaves none

    void Prepare(std::optional<Color> color = {});  // takes the model as it looks now, with what it wears
    void SetReady(bool on) { ready = on; }
    void SetPermanentActive(bool on) { permanentActive = on; }  // whatever it plays

protected:
    void OnStart() override;
    void OnFrame() override;
    bool CanSpawn() const override;
    std::vector<Ref<Material>> OwnMaterials(const Ref<GameObject>& copy) const override;
    void Sample(const Ref<GameObject>& copy) const override;

private:
    Ref<ClipPlayer> animation;
    bool hasAnimator = false, permanentActive = false;
};

// The trail of a dodge buff.
class DodgeShadow : public DashShadow {
    RECORD(DodgeShadow, DashShadow)
    // A model without one gets it, prepared when its look has been loaded. None for a model without a clip player.
    static Ref<DodgeShadow> Of(const Ref<GameObject>& fighter);
    void Activate() { SetPermanentActive(true); }
    void Deactivate() { SetPermanentActive(false); }

private:
    void TakeLookOf(bool loaded, Ref<GameObject> effect);
};

// For a model with a skeletal player; its template names what the copies are made of.
class SkeletalDashShadow : public Afterimages {
    RECORD(SkeletalDashShadow, Afterimages)
protected:
    void OnStart() override;
    bool CanSpawn() const override;
    std::vector<Ref<Material>> OwnMaterials(const Ref<GameObject>& copy) const override;
    Vector3 IllusionAngles(const Vector3& modelAngles) const override { return Vector3(0, 180, 0) - modelAngles; }
    void Sample(const Ref<GameObject>& copy) const override;

private:
    Ref<SkeletalPlayer> animation;
};

}
