/*
 * Passes the engine's quit, pause, resume and log signals on to the static lists that features
 * subscribe to, and polls the back key once a frame. It listens only while enabled.
 */
#include "game/app/application_handler.h"
#include "engine/io/input.h"
#include "engine/io/window_keys.h"

namespace app {

static Registered<ApplicationHandler> applicationHandler;

void ApplicationHandler::OnCreate() {
    instance = Ref(this);
    // Features subscribe to static lists, so the object that feeds them has to outlive a change of
    // scene.
    gameObject->KeepThroughScenes();
}
void ApplicationHandler::OnEnable() {
    Input::onQuit.Add(this, &ApplicationHandler::Quit);
    Input::onPause.Add(this, &ApplicationHandler::Pause);
    Input::onResume.Add(this, &ApplicationHandler::Resume);
    LogStream::Lines().Add(this, &ApplicationHandler::Logged);
}
// Mirrors OnEnable line for line; a listener left out here would be added a second time on the
// next enable.
void ApplicationHandler::OnDisable() {
    Input::onQuit.Remove(this, &ApplicationHandler::Quit);
    Input::onPause.Remove(this, &ApplicationHandler::Pause);
    Input::onResume.Remove(this, &ApplicationHandler::Resume);
    LogStream::Lines().Remove(this, &ApplicationHandler::Logged);
}
void ApplicationHandler::OnFrame() {
    if (Input::Pressed(backKey)) onBack();
}
void ApplicationHandler::Logged(LogLine line) {
    // Both conditions must hold: the switch is off by default, and lines of other levels are
    // dropped.
    if (enableCatchException && line.level == LogLevel::Exception) exception(line);
}

}
