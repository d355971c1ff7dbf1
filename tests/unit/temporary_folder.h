#pragma once
#include "engine/files.h"
#include "engine/preferences.h"
#include <cstdlib>
#include <filesystem>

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
