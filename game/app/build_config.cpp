#include "game/app/build_config.h"

namespace app {

static const Registered<BuildConfig> registered;

}
