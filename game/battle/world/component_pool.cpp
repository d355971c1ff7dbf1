#include "game/battle/world/component_pool.h"

namespace battle {

ComponentPool::ComponentPool(ComponentPoolSettings settings, Allocator allocate)
    : settings(settings), allocate(allocate), invalidCount(settings.InitialSize) {
    if (settings.InitialSize < 1) Raise(ErrorKind::Index, "initialSize must be at least 1.");
    if (settings.ResizeSize < 1) Raise(ErrorKind::Index, "resizePool must be at least 1.");
    if (!allocate) Raise(ErrorKind::NullArgument, "allocateFunc");
    components.resize(settings.InitialSize);
}

Ref<ComponentPoolable> ComponentPool::New() {
    if (invalidCount == 0) Grow();
    Ref<ComponentPoolable>& slot = components[invalidCount - 1];
    if (!slot) slot = allocate();
    if (!slot) Raise(ErrorKind::InvalidOperation, "The pool's allocate method returned a null object reference.");
    Ref<ComponentPoolable> component = slot;
    component->PoolId = --invalidCount;
    component->Initialize();
    return component;
}

void ComponentPool::Grow() {
    if (!settings.IsResizable)
        Raise(ErrorKind::InvalidOperation,
              fmt::format("Limit Exceeded {}, and the pool was set to not resize.", components.size()));
    for (const auto& component : components) component->PoolId += settings.ResizeSize;
    components.insert(components.begin(), settings.ResizeSize, {});
    invalidCount += settings.ResizeSize;
}

void ComponentPool::CleanUp() {
    for (const auto& returned : std::exchange(invalidComponents, {})) {
        if (returned->PoolId != invalidCount) {
            components[invalidCount]->PoolId = returned->PoolId;
            std::swap(components[invalidCount], components[returned->PoolId]);
            returned->PoolId = -1;
        }
        returned->CleanUp();
        ++invalidCount;
    }
}

Ref<ComponentPoolable> ComponentPool::operator[](int index) const {
    if (index < 0 || index >= ValidCount())
        Raise(ErrorKind::Index, "The index must be less than or equal to ValidCount.");
    return components[invalidCount + index];
}

}
