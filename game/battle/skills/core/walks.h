#pragma once
#include "engine/core/ref.h"
#include <algorithm>
#include <array>
#include <memory_resource>

// Walks over a character's skills and modifiers, any of which may add to the list or remove from it while it is
// visited.
namespace battle {

// Reaches those that are added on the way too.
template <class T, class Visit>
void OldestFirst(const std::vector<engine::Ref<T>>& list, Visit visit) {
    for (std::size_t i = 0; i < list.size(); ++i) visit(*engine::Ref<T>(list[i]));
}

// Visits once each of those that were there at the start and still are at their turn.
template <class T, class Visit>
void NewestFirst(const std::vector<engine::Ref<T>>& list, Visit visit) {
    if (list.empty()) return;
    alignas(engine::Ref<T>) std::array<std::byte, 16 * sizeof(engine::Ref<T>)> room;  // spares every step an allocation
    std::pmr::monotonic_buffer_resource memory(room.data(), room.size());
    const std::pmr::vector<engine::Ref<T>> atStart(list.rbegin(), list.rend(), &memory);
    for (const engine::Ref<T>& entry : atStart)
        if (std::find(list.begin(), list.end(), entry) != list.end()) visit(entry);
}

}
