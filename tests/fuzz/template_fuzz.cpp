#include "engine/scene/assets.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"

using namespace engine;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    for (auto level : {LogLevel::Information, LogLevel::Warning, LogLevel::Error, LogLevel::Exception})
        LogStream::Enable(level, false);
    Assets::Put("Scenes/Empty", ".template.json", "{}");
    Scenes::Load("Empty");
    Loop::Frame();
    return 0;
}

// Any text is read as a template, and what it gives can be copied into the scene and taken out again.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Assets::Put("Fuzz", ".template.json", std::string(reinterpret_cast<const char*>(data), size));
    if (auto object = Assets::Load<GameObject>("Fuzz"))
        if (auto copy = CopyInactive(object)) copy->Destroy();
    static int runs = 0;
    if (++runs % 100 == 0) Loop::Frame();
    return 0;
}
