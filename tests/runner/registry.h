#pragma once
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

namespace runner {

// What registers itself beside its code, by name: the order never depends on the linker.
template <class Entry>
class Registry {
public:
    static const std::map<std::string, Entry>& All() { return Entries(); }

    static void Add(const std::string& name, Entry entry) {
        if (Entries().emplace(name, std::move(entry)).second) return;
        std::fprintf(stderr, "\"%s\" is registered twice\n", name.c_str());
        std::abort();
    }

private:
    static std::map<std::string, Entry>& Entries() {
        static std::map<std::string, Entry> entries;
        return entries;
    }
};

}
