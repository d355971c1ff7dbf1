#pragma once
#include "engine/scene/scene.h"

// Heroes that are shown beside the interface.
namespace battle {
using namespace engine;

// Says where a screen's model goes and how it stands there. The loader asks in this order.
class LoadModelLogic : public Object {
public:
    virtual std::string GetCharacterPrefabPath(int groupId, int subId) const;
    virtual bool Instantly() const = 0;  // else the template is loaded in the background
    virtual void Prepare() {}
    virtual Ref<GameObject> ModelRoot() = 0;
    virtual void AnchorUIAndModelPosition(const Ref<GameObject>& model) = 0;
    virtual void ModifyInfoAfterInstantiate(const Ref<GameObject>& model) = 0;
};

// The one model below the first shared root.
class DefaultLoadModelLogic : public LoadModelLogic {
public:
    explicit DefaultLoadModelLogic(Ref<GameObject> uiModelContainer) : uiModelContainer(std::move(uiModelContainer)) {}
    bool Instantly() const override { return true; }
    void Prepare() override;
    Ref<GameObject> ModelRoot() override;
    void AnchorUIAndModelPosition(const Ref<GameObject>& model) override;
    void ModifyInfoAfterInstantiate(const Ref<GameObject>& model) override;

private:
    Ref<GameObject> uiModelContainer;
};

// Puts the model below the second shared root, which its screen clears. It is drawn over that screen and below what
// opens over the screen.
class UiLoadModelLogic : public LoadModelLogic {
public:
    explicit UiLoadModelLogic(Ref<GameObject> uiRoot) : uiRoot(std::move(uiRoot)) {}
    bool Instantly() const override { return false; }
    Ref<GameObject> ModelRoot() override;
    void AnchorUIAndModelPosition(const Ref<GameObject>& model) override;
    void ModifyInfoAfterInstantiate(const Ref<GameObject>& model) override;

private:
    Ref<GameObject> uiRoot;
};

// Below a root that the scene brings.
class LoadingSceneLoadModelLogic : public LoadModelLogic {
public:
    LoadingSceneLoadModelLogic(Ref<GameObject> uiRoot, Ref<GameObject> root3D)
        : uiRoot(std::move(uiRoot)), root3D(std::move(root3D)) {}
    bool Instantly() const override { return true; }
    Ref<GameObject> ModelRoot() override { return root3D; }
    void AnchorUIAndModelPosition(const Ref<GameObject>& model) override;
    void ModifyInfoAfterInstantiate(const Ref<GameObject>&) override {}

private:
    Ref<GameObject> uiRoot, root3D;
};

// Among the widgets themselves.
class PvpTestLoadModel : public LoadModelLogic {
public:
    explicit PvpTestLoadModel(Ref<GameObject> uiRoot) : uiRoot(std::move(uiRoot)) {}
    bool Instantly() const override { return false; }
    Ref<GameObject> ModelRoot() override { return uiRoot; }
    void AnchorUIAndModelPosition(const Ref<GameObject>& model) override;
    void ModifyInfoAfterInstantiate(const Ref<GameObject>& model) override;

private:
    Ref<GameObject> uiRoot;
};

// The hero undressed, at the end of the frame in which his template is there. A missing one is logged.
void LoadModelReview(int groupId, int subId, const Ref<LoadModelLogic>& logic, Callback<Ref<GameObject>> callBack);

Ref<GameObject> GetCharacterModelRoot();   // made when it is missing
Ref<GameObject> GetCharacterModelRoot2();  // made when it is missing
void ClearModel(const Ref<GameObject>& modelRoot);
void ClearModel();                                                                       // the first shared root
void AnchorUIAndModelPosition(const Ref<GameObject>& ui, const Ref<GameObject>& model);  // a failure is only logged

}
