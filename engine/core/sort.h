#pragma once
#include <algorithm>
#include <vector>

namespace engine {

// Keeps equal elements in their order, and keeps every element however the comparer contradicts itself.
template <class T, class Less>
void Sort(std::vector<T>& list, Less less) {
    std::vector<T> merged;
    merged.reserve(list.size());
    for (std::size_t width = 1; width < list.size(); width *= 2) {
        merged.clear();
        for (std::size_t from = 0; from < list.size(); from += 2 * width) {
            std::size_t a = from, middle = std::min(from + width, list.size()), b = middle,
                        end = std::min(middle + width, list.size());
            while (a < middle || b < end)
                merged.push_back(std::move(a == middle || (b < end && less(list[b], list[a])) ? list[b++] : list[a++]));
        }
        list.swap(merged);
    }
}
template <class T>
void Sort(std::vector<T>& list) {
    Sort(list, std::less<T>());
}

}
