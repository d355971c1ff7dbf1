#pragma once
#include "engine/scene/assets.h"
#include <cstdio>
#include <filesystem>

// What a command prints when it is run in the project's root.
inline std::string OutputOf(const std::string& command) {
    namespace fs = std::filesystem;
    fs::path root = fs::canonical(fs::read_symlink("/proc/self/exe").parent_path() / "assets").parent_path();
    std::string line = fmt::format("cd '{}' && {}", root.string(), command);
    std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(line.c_str(), "r"), pclose);
    std::string text;
    for (int letter; (letter = std::fgetc(pipe.get())) != EOF;) text += char(letter);
    return text;
}

// The template that a file in the skill form makes, put at a resource path. Files are named from the project's root;
// `classes` declares skill classes that only tests have.
inline engine::Ref<engine::GameObject> PutSkills(const std::string& path, const std::string& file,
                                                 const std::string& classes = "") {
    static std::map<std::string, std::string> made;
    std::string& text = made[file];
    if (text.empty()) text = OutputOf(fmt::format("tools/content/skill_form.py {} {}", file, classes));
    engine::Assets::Put(path, ".template.json", text);
    return engine::Assets::Load<engine::GameObject>(path);
}
