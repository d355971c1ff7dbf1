#pragma once
#include "game/config/config_manager.h"

namespace app {
using namespace engine;

// What the running application carries from scene to scene; nothing of it is saved.
class GameStaticData : public Object {
public:
    void SetCurrentScene(std::string name) { currentScene = std::move(name); }
    const std::string& GetCurrentScene() const { return currentScene; }          // empty before the first

    // The tables in use: GameStaticData::GetConfig<HeroConfig>()
    static Ref<config::ConfigManager> GetConfigManager();
    template <class T> static Ref<T> GetConfig() { return GetConfigManager()->GetConfig<T>(); }

private:
    std::string currentScene;
};

}
