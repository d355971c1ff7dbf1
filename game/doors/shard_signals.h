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

// Parameters: whether the popup is only made, not shown; the receiver of its object; the new shard; what follows when
// the popup is closed.
class ShowCollectNewShardPopupSignal
    : public Signal<bool, Callback<Ref<GameObject>>, Ref<config::MemoryShardInfo>, Callback<>> {};

}
