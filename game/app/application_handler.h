#pragma once
#include "engine/core/log.h"
#include "engine/scene/scene.h"

namespace app {
using namespace engine;

// Tells features that the game is left, paused or resumed, that the back key went down, and what errors were logged.
//     ApplicationHandler::onBack.Add(this, &BattleInterfaceView::ListenBack);
class ApplicationHandler : public Component {
    RECORD(ApplicationHandler, Component)
    static inline Ref<ApplicationHandler> instance;
    static inline CallbackList<> onQuit, onPause, onResume;
    static inline CallbackList<> onBack;  // once for each press, in order of adding
    static inline CallbackList<LogLine> exception;
    static inline bool enableCatchException = false;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Quit() { onQuit.CallEach(); }
    void Pause() { onPause.CallEach(); }
    void Resume() { onResume.CallEach(); }
    void Logged(LogLine line);
};

}
