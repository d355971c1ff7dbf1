#pragma once
#include "game/app/service.h"

namespace battle {
class IBattleModeLogic;
}
namespace engine {
class Camera;
}
namespace ui_services {
class AbsLoadAssetControlLogic;
}

namespace app {
using namespace engine;

// What the running application carries from scene to scene; nothing of it is saved. What ends with the hero or with
// play stands beside its feature (of_hero.h).
class GameStaticData : public Object {
public:
    // ---- Scenes
    void SetCurrentScene(std::string name) { currentScene = std::move(name); }
    const std::string& GetCurrentScene() const { return currentScene; }  // empty before the first
    void SetInLoadingScene(bool on) { isInLoadingScene = on; }           // until the loading screen has gone
    bool IsInLoadingScene() const { return isInLoadingScene; }
    void CacheCamera(const Ref<Camera>& camera);  // each once
    void RemoveCacheCamera(const Ref<Camera>& camera);
    const std::vector<Ref<Camera>>& GetCameras() const { return cacheCameras; }
    bool isInTutorial = false;  // a lesson's stage runs

    // ---- The start
    Ref<ui_services::AbsLoadAssetControlLogic> loadAssetControlLogic;
    bool hasStartInit = false;  // the title has set the game up
    bool hasCheckConfig = false;
    bool hasEnterMainScene = false;  // since the title
    bool isFirstTimeLogin = false;
    bool enableAutoSave = false;  // from the tap on the title on
    int timeStartPlayCurrentCharacter = 0;
    int playedHero = 0;  // the hero's id; another may be selected since, among the heroes

    // ---- The battle that runs, or ran last
    void SetBattleModeLogic(Ref<battle::IBattleModeLogic> logic) { battleModeLogic = std::move(logic); }
    const Ref<battle::IBattleModeLogic>& GetBattleModeLogic() const { return battleModeLogic; }
    bool isPaused = false;

private:
    std::string currentScene;
    bool isInLoadingScene = false;
    Ref<battle::IBattleModeLogic> battleModeLogic;
    std::vector<Ref<Camera>> cacheCameras;
};

inline const Ref<GameStaticData>& Session() { return Service::Get<GameStaticData>(); }

}
