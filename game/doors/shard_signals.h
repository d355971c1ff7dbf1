#pragma once
#include "engine/core/callback.h"
#include "engine/core/signal.h"

namespace engine {
class GameObject;
}
namespace config {
class MemoryShardInfo;
class MirrorInfo;
}

namespace lobby {
using namespace engine;

class ShowMemoryShardPopupSignal : public Signal<> {};
class ShowViewMemoryShardStoryPopupSignal : public Signal<Ref<config::MirrorInfo>> {};

// Whether the popup is only made; who is handed its object; the new shard; what follows when it is closed.
class ShowCollectNewShardPOpupSignal
    : public Signal<bool, Callback<Ref<GameObject>>, Ref<config::MemoryShardInfo>, Callback<>> {};

}
