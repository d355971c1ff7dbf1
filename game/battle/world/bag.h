#pragma once
#include "engine/core/error.h"
#include <utility>
#include <vector>

namespace battle {

// An unordered array that grows. Removing moves the last element into the hole. A walk sees what joins on its way.
template <class T>
class Bag {
public:
    explicit Bag(int capacity = 16) : elements(capacity < 1 ? 1 : capacity) {}

    int Count() const { return count; }
    int Capacity() const { return int(elements.size()); }
    bool IsEmpty() const { return count == 0; }
    bool Contains(const T& element) const { return LastIndexOf(element) >= 0; }
    const T& operator[](int index) const { return Get(index); }
    const T& Get(int index) const {  // empty between the count and the capacity
        if (index < 0 || index >= Capacity()) OutOfRange();
        return elements[index];
    }

    void Add(T element) {
        if (count == Capacity()) elements.resize(int(count * 1.5) + 1);
        elements[count++] = std::move(element);
    }
    void AddRange(const Bag& other) {
        for (int i = 0, end = other.count; i < end; ++i) Add(other[i]);
    }
    void Set(int index, T element) {
        if (index < 0) OutOfRange();
        if (index >= Capacity()) elements.resize(index * 2);
        if (index >= count) count = index + 1;
        elements[index] = std::move(element);
    }

    T RemoveAt(int index) {
        if (index < 0 || index >= count) OutOfRange();
        std::swap(elements[index], elements[count - 1]);
        return RemoveLast();
    }
    T RemoveLast() { return count == 0 ? T() : std::exchange(elements[--count], T()); }
    bool Remove(const T& element) {
        int index = LastIndexOf(element);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    bool RemoveAll(const Bag& other) {
        bool any = false;
        for (int i = other.count - 1; i >= 0; --i) any |= Remove(other[i]);
        return any;
    }
    void Clear() {
        while (count > 0) RemoveLast();
    }

    struct End {};
    struct Walk {
        const Bag* bag;
        int index;
        T operator*() const { return bag->elements[index]; }
        void operator++() { ++index; }
        bool operator!=(End) const { return index < bag->count; }
    };
    Walk begin() const { return {this, 0}; }
    End end() const { return {}; }

private:
    int LastIndexOf(const T& element) const {
        int index = count - 1;
        while (index >= 0 && !(elements[index] == element)) --index;
        return index;
    }
    [[noreturn]] static void OutOfRange() { engine::Raise(engine::ErrorKind::Index, "Index is outside the bag"); }

    std::vector<T> elements;
    int count = 0;
};

}
