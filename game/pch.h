#pragma once
// What most of the game's sources include, and what seldom changes: each change here compiles all of them again.
#include "engine/core/pch.h"
#include "engine/core/document.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "engine/scene/tween.h"
#include "engine/ui/controls.h"
#include "engine/ui/widgets.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/app/system.h"
#include "game/config/config_manager.h"
