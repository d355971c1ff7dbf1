#pragma once
#include <algorithm>
#include <string>
#include <type_traits>
#include <vector>

// What the game often asks of plain lists.
namespace engine {

template <class T>
bool Holds(const std::vector<T>& list, const std::type_identity_t<T>& value) {
    return std::ranges::find(list, value) != list.end();
}

template <class T>
void AddOnce(std::vector<T>& list, const std::type_identity_t<T>& value) {
    if (!Holds(list, value)) list.push_back(value);
}

inline void AddNameOnce(std::vector<std::string>& names, const std::string& name) {  // unless it is empty
    if (!name.empty()) AddOnce(names, name);
}

// A map's values, in its order.
template <class Map>
std::vector<typename Map::mapped_type> ValuesOf(const Map& map) {
    std::vector<typename Map::mapped_type> values;
    values.reserve(map.size());
    for (auto& [key, value] : map) values.push_back(value);
    return values;
}

}
