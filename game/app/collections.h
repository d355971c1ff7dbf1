#pragma once
#include "engine/core/dictionary.h"
#include <limits>
#include <vector>

namespace app {

// Negative, zero or positive, by the values' own order.
struct ComparableComparer {
    template <class T>
    int operator()(const T& x, const T& y) const {
        return x < y ? -1 : y < x ? 1 : 0;
    }
};

// Sorts the places from `lower` to `upper`. Equal elements change their order, but in the same way on every device.
template <class T, class Comparer>
void QuickSort(std::vector<T>& list, int lower, int upper, Comparer compare) {
    while (lower < upper) {
        int left = lower + 1;
        int right = upper;
        while (left <= right) {
            while (left <= right && compare(list[left], list[lower]) <= 0) ++left;
            while (left <= right && compare(list[right], list[lower]) > 0) --right;
            if (left < right) std::swap(list[left++], list[right--]);
            else if (left == right) --right;  // a comparer that contradicts itself
        }
        std::swap(list[lower], list[right]);
        QuickSort(list, lower, right - 1, compare);
        lower = right + 1;
    }
}
template <class T, class Comparer = ComparableComparer>
void QuickSort(std::vector<T>& list, Comparer compare = {}) {
    QuickSort(list, 0, int(list.size()) - 1, compare);
}

// A map with two keys: prices[group][level] = 30.
template <class K1, class K2, class V>
struct MultiKeyDictionary : engine::Dictionary<K1, engine::Dictionary<K2, V>> {
    bool ContainsKey(const K1& first, const K2& second) const {
        auto* inner = this->Find(first);
        return inner && inner->Contains(second);
    }
};

struct Array {
    // The list without one element; a place outside it removes nothing.
    template <class T>
    static std::vector<T> RemoveAt(std::vector<T> array, int index) {
        if (index >= 0 && index < int(array.size())) array.erase(array.begin() + index);
        return array;
    }
};

struct IntMethods {
    static constexpr bool IsSumOverflowWith(int a, int b) { return b > 0 && a > std::numeric_limits<int>::max() - b; }
};

}
