#pragma once
#include "engine/scene/assets.h"
#include <cstdio>
#include <filesystem>

// The template that a file in the skill form makes, put at a resource path. Files are named from the project's root;
// `classes` declares skill classes that only tests have.
inline engine::Ref<engine::GameObject> PutSkills(const std::string& path, const std::string& file,
                                                 const std::string& classes = "") {
    namespace fs = std::filesystem;
    static std::map<std::string, std::string> made;
    std::string& text = made[file];
    if (text.empty()) {
        fs::path root = fs::canonical(fs::read_symlink("/proc/self/exe").parent_path() / "assets").parent_path();
        std::string command = fmt::format("cd '{}' && tools/content/skill_form.py {} {}", root.string(), file, classes);
        std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(command.c_str(), "r"), pclose);
        for (int letter; (letter = std::fgetc(pipe.get())) != EOF;) text += char(letter);
    }
    engine::Assets::Put(path, ".template.json", text);
    return engine::Assets::Load<engine::GameObject>(path);
}
