/*
 * Reads the development flag from the build's settings and can raise it for the current run.
 */
#include "game/app/build_config.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/scene/assets.h"

namespace app {

static const Registered<BuildConfig> registered;

bool BuildConfig::IsDevelopment() { return Assets::Settings<BuildConfig>()->isBuildDev; }

void BuildConfig::BeginDevelopment() {
    Assets::Settings<BuildConfig>()->isBuildDev = true;
    // The folder must change before the reload, or the preferences would be read from the old one.
    files::SetPersistent(files::Persistent() + "/development");
    Preferences::Reload();
}

}
