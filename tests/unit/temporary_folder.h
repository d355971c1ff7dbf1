#pragma once
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/core/time.h"
#include <cstdlib>
#include <filesystem>

// Sets the game's clock, in seconds since 1970.
inline void SetClock(std::int64_t seconds) { engine::Time::Drive((seconds + 62'135'596'800) * 10'000'000); }

// An empty private folder for the length of one test.
struct TemporaryFolder {
    std::string path, before = engine::files::Persistent();
    TemporaryFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "lantern-XXXXXX").string();
        path = mkdtemp(name.data());
        engine::files::SetPersistent(path);
        engine::Preferences::Reload();
    }
    ~TemporaryFolder() {
        engine::files::SetPersistent(before);
        engine::Preferences::Reload();
        std::filesystem::remove_all(path);
    }
    int Count() const { return int(std::distance(std::filesystem::recursive_directory_iterator(path), {})); }
};
