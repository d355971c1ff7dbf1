#include "engine/io/loudspeaker.h"
#include <SDL.h>
#include <dlfcn.h>

namespace engine {

static void Ignore(const char*, int, const char*, int, const char*, ...) {}

// The system's sound libraries complain on the terminal at each try to find a device.
static void HushSoundLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", false);
    using Handler = void (*)(const char* file, int line, const char* function, int error, const char* text, ...);
    void* library = dlopen("libasound.so.2", RTLD_NOW);
    auto setHandler =
        library ? reinterpret_cast<int (*)(Handler)>(dlsym(library, "snd_lib_error_set_handler")) : nullptr;
    if (setHandler) setHandler(Ignore);
}

void Loudspeaker::Prepare() {
    HushSoundLibraries();
    setenv("PULSE_LATENCY_MSEC", "80", false);  // with SDL's 20 it crackles while the machine is busy
}

Loudspeaker::Loudspeaker() {
    SDL_AudioSpec wanted{};
    wanted.freq = Mixer::rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = Mixer::channels;
    wanted.samples = 1024;
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* bytes, int size) {
        auto* speaker = static_cast<Loudspeaker*>(self);
        speaker->lastTaken = Clock::now();
        speaker->mixer.Mix({reinterpret_cast<float*>(bytes), std::size_t(size) / sizeof(float)});
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return;
    endsUntold = std::string_view(SDL_GetCurrentAudioDriver()) == "pipewire";
    device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    SDL_PauseAudioDevice(device, false);
}

Loudspeaker::~Loudspeaker() {
    if (Connected()) {
        mixer.Work({{Mixer::Order::Pause}});  // a wave that breaks off clicks
        SDL_Delay(150);                       // until the device has played that far
    }
    SDL_CloseAudioDevice(device);
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// A sound server that doesn't tell when it ends only takes nothing any more.
bool Loudspeaker::Connected() const {
    constexpr auto longestPause = std::chrono::seconds(3);
    if (SDL_GetAudioDeviceStatus(device) == SDL_AUDIO_STOPPED) return false;
    return !endsUntold || Clock::now() - lastTaken.load() < longestPause;
}

}
