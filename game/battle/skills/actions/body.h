#pragma once
#include "game/battle/skills/actions/action.h"

namespace engine {
class Collider;
class Renderer;
}

namespace battle {

// Keeps an effect on a bone of a model, until it is told otherwise or goes back to its pool.
class NativeBoneFollower : public Component {
    RECORD(NativeBoneFollower, Component)
    FIELD(Vector3, RotationOffset);  // degrees

    bool UpdateValues(std::string_view boneName, const Ref<GameObject>& root);  // false: the model shows no such bone
    void SetScale(Vector3 scale) { gameObject->SetLocalScale(scale); }
    void Disable();

    Ref<Object> user;  // the action that has put it there

protected:
    void OnLateFrame() override;
    void OnDisable() override { Disable(); }

private:
    Ref<GameObject> bone;
};

}

// Actions on the caster's body: what clings to it, what it is made of, whether it can be touched.
namespace battle::actions {

// One effect on each of the named bones, for a while.
class VfxFollowBone : public Action {
public:
    VfxFollowBone(const Ref<EventFrame>& eventFrame, Ref<Environment> environment, const Ref<Character>& caster);
    const std::vector<Ref<GameObject>>& Vfxs() const { return vfxs; }
    void Update(float dt) override;
    bool IsFinish() const { return elapsed >= timeToLiveInSeconds; }
    void Interrupt() override;
    static void ReturnVfxToPool(const Ref<GameObject>& instance);

private:
    bool PutOnBone(const Ref<GameObject>& vfx, const std::string& boneName, const Ref<Character>& caster);
    std::vector<Ref<GameObject>> TakeOffBones();

    Ref<Environment> environment;
    float timeToLiveInSeconds;
    float elapsed = 0;
    std::vector<Ref<GameObject>> vfxs;
};

// Gives one child of the caster another material for a while. A skill that ends before leaves it so.
class Material : public Action {
public:
    Material(const Ref<EventFrame>& eventFrame, Ref<Character> caster)
        : swap(eventFrame->skillMaterial), caster(std::move(caster)) {}
    void Update(float dt) override;

private:
    Ref<Renderer> FindRenderer() const;

    Payload<SkillMaterial> swap;
    Ref<Character> caster;
    std::optional<std::vector<Ref<engine::Material>>> materials;  // the child's own
    float elapsed = 0;
    bool isFinish = false;
};

// Makes the caster untouchable for a while. He may change his model meanwhile.
class DisableCollider : public Action {
public:
    DisableCollider(const Ref<EventFrame>& eventFrame, Ref<Character> caster)
        : endFrame(eventFrame->disableCollider->endFrame), caster(std::move(caster)) {}
    void Update(float dt) override;
    void LetGo() override;

private:
    void TurnOff();

    float endFrame;
    Ref<Character> caster;
    Ref<engine::Collider> turnedOff;
    float elapsed = 0;
    bool isFinish = false;
};

}
