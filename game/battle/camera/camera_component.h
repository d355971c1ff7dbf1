#pragma once
#include "engine/scene/scene.h"
#include "game/battle/terms/camera_terms.h"
#include "game/battle/world/entity.h"

namespace engine {
class BattleCamera;
class Camera;
}

namespace battle {

class AbsCameraControlData;

struct CameraSmoothData {
    bool followX = true, followY = false;
    float smoothX = 0, smoothY = 0;
};

// The dead zone in which the target moves without the picture.
struct CameraWindowData {
    float width = 0, height = 30;
};

struct CameraBoundPoint {
    bool isUse = false;
    float position = 15;
};

struct CameraBoundariesData {
    bool enable = true;
    CameraBoundPoint left{true, -2}, right{true, 32}, top{true, 15}, bottom{true, -15};

    CameraBoundariesData& SetLeftPoint(bool isUse, float position) { return Set(left, {isUse, position}); }
    CameraBoundariesData& SetRightPoint(bool isUse, float position) { return Set(right, {isUse, position}); }
    CameraBoundariesData& SetTopPoint(bool isUse, float position) { return Set(top, {isUse, position}); }
    CameraBoundariesData& SetBottomPoint(bool isUse, float position) { return Set(bottom, {isUse, position}); }
    CameraBoundariesData Clone() const { return {true, left, right, top, bottom}; }

private:
    CameraBoundariesData& Set(CameraBoundPoint& side, CameraBoundPoint to) {
        side = to;
        return *this;
    }
};

// The settings that a scene's camera carries, or the defaults.
namespace CameraUtils {
CameraWindowData GetCameraWindowData(const Ref<Camera>& camera);
CameraSmoothData GetCameraSmoothData(const Ref<Camera>& camera);
CameraBoundariesData GetCameraBoundariesData(const Ref<Camera>& camera);
}

// The battle's camera. It follows a target within boundaries; to lead it for a while, queue a control
// (camera_controls.h), of which one runs at a time.
class CameraComponent : public IComponent {
public:
    static Ref<CameraComponent> OfBattle();  // of the blackboard's camera entity; may be none

    void SetCamera(const Ref<Camera>& to);
    Ref<BattleCamera> Controller() const;                                // none without a camera
    void SetTarget(const Ref<GameObject>& to, CameraAccessLevel level);  // unless a higher control runs
    // While the hero lives, the picture leans towards his foes, as far as he stays well inside: towards a boss or a
    // duel's rival, else towards all who are near.
    Ref<GameObject> foe;  // may be none
    Ref<Entity> ally;     // is kept in the picture, if there is room, when he fights that foe from behind; may be none
    void AddToCrowd(const Ref<GameObject>& monster);
    // From the last blow until somebody new comes, the picture moves quickly, and as far as it must to show both.
    bool holdsBoth = false;
    static constexpr float farthestHold = 3.6f;
    void Lean(float seconds);
    void KeepCalm(float seconds);  // near a crowd, small steps and turns of the hero leave the picture alone
    void LookUp();                 // to a boss who leaps
    void LeaveFight();             // back to the target alone, at once
    // How far the picture may reach beyond a stage's ends, so that a hero who is driven to the wall has some room
    // beside him. It reaches farther, as far as is needed, to have a fallen hero in the middle, and both fighters at
    // the last blow.
    float besideWalls = 0;
    void LookPastEnds(float seconds);
    // How far the picture must move off its target to show all of a body that stands `apart` from it. If there is no
    // room for both, it moves less, the farther the body is. Below zero, it shows both as it is.
    float LeanToShow(float apart, float halfBody) const;
    void SetSmooth(const CameraSmoothData& data);
    void SetCameraWindow(const CameraWindowData& data);
    CameraBoundariesData GetBoundaries() const { return boundariesData.Clone(); }
    // Smoothly: the left boundary stays, and then follows the left edge of the picture to its new place.
    void SetBoundaries(const CameraBoundariesData& data, bool smoothChangeLeftBoundary = false);

    void AddControl(const Ref<AbsCameraControlData>& control);
    virtual bool IsRequestValid(const Ref<AbsCameraControlData>& control) const;
    void SetControl(const Ref<AbsCameraControlData>& control, const Ref<Entity>& entity);  // past the queue
    void RemoveControl() { remote = nullptr; }                                             // without its exit

    std::vector<Ref<AbsCameraControlData>> queue;
    Ref<AbsCameraControlData> remote;  // the current control
    Ref<Camera> camera;
    float targetLeftBoundary = -1;
    bool hasTargetLeftBoundary = false;
    bool isShaking = false;
    CameraBoundariesData boundariesData;
    Ref<GameObject> target;

private:
    void ApplyTarget();
    float SeenWidth() const;
    bool IsNear(const Ref<GameObject>& monster) const;
    float WantedLean() const;
    bool HasCrowdNear() const;
    float FarthestLean() const;
    float LeanWithAlly(float alone) const;
    float RoomBesideWalls() const;
    std::vector<Ref<GameObject>> crowd;
    float lean = 0, beyond = 0;   // the stage's ends
    bool centreOnTarget = false;  // a camera that came without a controller begins at its first target
};

// On a scene's camera: lists it in the application's state while it exists.
class CameraCacheComponent : public Component {
    RECORD(CameraCacheComponent, Component)
protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<Camera> camera;
};

}
