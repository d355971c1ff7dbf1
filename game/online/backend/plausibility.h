#pragma once
#include "engine/core/describe.h"

namespace online {

// Raises for a record of another player that holds what no game writes: an unknown member of an enumeration, a number
// that would overflow what is reckoned with it, a list without end.
void CheckIsPlausible(const engine::Type* type, const void* record);

template <class T>
void CheckIsPlausible(const T& record) {
    CheckIsPlausible(engine::TypeOf<T>(), &record);
}

}
