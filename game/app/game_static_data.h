#pragma once
#include "engine/core/ref.h"

namespace ui_services {
class AbsLoadAssetControlLogic;
}

namespace app {
using namespace engine;

// What the running application carries from scene to scene; nothing of it is saved.
class GameStaticData : public Object {
public:
    void SetCurrentScene(std::string name) { currentScene = std::move(name); }
    const std::string& GetCurrentScene() const { return currentScene; }  // empty before the first
    void SetInLoadingScene(bool on) { isInLoadingScene = on; }           // until the loading screen has gone
    bool IsInLoadingScene() const { return isInLoadingScene; }
    void Reset() {
        enableNotiAskForRate = enableNotiAskForSave = hasLoseInDungeon = isInTutorialArena = false;
    }  // for another hero

    Ref<ui_services::AbsLoadAssetControlLogic> loadAssetControlLogic;
    bool hasStartInit = false;  // the title has set the game up
    bool hasCheckConfig = false;
    bool hasEnterMainScene = false;  // since the title
    bool isFirstTimeLogin = false;
    bool isInTutorial = false;
    bool enableNotiAskForRate = false, enableNotiAskForSave = false;  // after a won adventure, until asked
    bool hasLoseInDungeon = false;
    bool isInTutorialArena = false;
    int timeStartPlayCurrentCharacter = 0;

private:
    std::string currentScene;
    bool isInLoadingScene = false;
};

}
