#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/render/render.h"
#include "service/query.h"
#include <GLES3/gl3.h>
#include <SDL.h>
#include <algorithm>
#include <filesystem>
#include <unistd.h>
#include <sys/stat.h>

namespace engine::device {

static std::string identifier;
static bool simulated = false, simulatedInFront = true;

static bool Valid(const std::string& id) {
    return id.size() == 32 && id.find_first_not_of("0123456789abcdef") == std::string::npos;
}

const std::string& Identifier() {
    if (!identifier.empty()) return identifier;
    const std::string path = files::Persistent() + "/device";
    bool reached = true;
    try {
        if (!files::IsMissing(path)) identifier = files::ReadText(path);
    } catch (const std::exception& error) {
        reached = false;
        LogException(error, "device identifier");
    }
    if (Valid(identifier)) return identifier;
    identifier = service::RandomId();
    if (reached) Guard(LogLevel::Exception, "device identifier", [&] { files::Write(path, identifier); });
    return identifier;
}
const std::string& Version() {
    static const std::string version = "1.52.0.0";
    return version;
}
const std::string& Package() {
    static const std::string package = "com.lanternroad.game";
    return package;
}

std::string Language() {
    static constexpr std::pair<const char*, const char*> names[] = {
        {"ar", "Arabic"},     {"de", "German"},  {"en", "English"},  {"es", "Spanish"}, {"fr", "French"},
        {"id", "Indonesian"}, {"it", "Italian"}, {"ja", "Japanese"}, {"ko", "Korean"},  {"pl", "Polish"},
        {"pt", "Portuguese"}, {"ru", "Russian"}, {"th", "Thai"},     {"tr", "Turkish"}, {"uk", "Ukrainian"},
        {"vi", "Vietnamese"}, {"zh", "Chinese"}};
    if (simulated) return "English";
    std::string code;
    if (SDL_Locale* list = SDL_GetPreferredLocales()) {
        if (list->language) code = list->language;
        SDL_free(list);
    }
    for (auto& [key, name] : names)
        if (code == key) return name;
    return "English";
}

int FreeStorage() {
    std::error_code error;
    std::filesystem::create_directories(files::Persistent(), error);
    auto space = std::filesystem::space(files::Persistent(), error);
    return error ? 0 : int(std::min<std::uintmax_t>(space.available >> 20, INT32_MAX));
}

bool IsInstalled(std::string_view package) {
    if (simulated) return false;
    auto variable = [](const char* name, std::string otherwise) {
        const char* value = std::getenv(name);
        return value && *value ? value : otherwise;
    };
    auto folders = Split(variable("XDG_DATA_DIRS", "/usr/local/share:/usr/share"), ":");
    folders.push_back(variable("XDG_DATA_HOME", variable("HOME", "") + "/.local/share"));
    return std::any_of(folders.begin(), folders.end(), [&](auto& folder) {
        return files::Exists(fmt::format("{}/applications/{}.desktop", folder, package));
    });
}

bool IsInFront() {
    if (simulated) return simulatedInFront;
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    return !window || SDL_GetWindowFlags(window) & SDL_WINDOW_INPUT_FOCUS;
}
void ShowIcon(const Ref<Texture>& icon) {
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (!window) return;
    std::vector<std::uint32_t> pixels(std::size_t(icon->width) * std::size_t(icon->height));
    GLuint source = 0;
    glGenFramebuffers(1, &source);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, source);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, icon->Id(), 0);
    glReadPixels(0, 0, icon->width, icon->height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    glDeleteFramebuffers(1, &source);
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), icon->width, icon->height, 32,
                                                              icon->width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}
void KeepAwake(bool on) { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }
bool IsKeptAwake() { return !SDL_IsScreenSaverEnabled(); }

void Copy(const std::string& text) {
    if (!simulated) SDL_SetClipboardText(text.c_str());
}
void Open(const std::string& address) {
    if (!simulated && SDL_OpenURL(address.c_str()) != 0) Log("an address can't be opened: {}", SDL_GetError());
}
void Alert(const std::string& title, const std::string& text) {
    struct stat output {};
    fstat(STDERR_FILENO, &output);
    const bool isRead = isatty(STDERR_FILENO) || S_ISFIFO(output.st_mode) || S_ISREG(output.st_mode);
    if (!simulated && !isRead)
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}
void Quit() {
    SDL_Event event{};
    event.type = SDL_QUIT;
    SDL_PushEvent(&event);
}

void Simulate(const std::string& fixed) {
    identifier = fixed;
    simulated = true;
}
void SimulateInFront(bool on) { simulatedInFront = on; }

}
