#include "engine/io/audio.h"
#include "engine/io/input.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"
#include "engine/core/posted.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <condition_variable>
#include <cstring>
#include <dlfcn.h>
#include <mutex>
#include <sndfile.h>
#include <thread>
#include <unordered_map>

namespace engine {

// The file's bytes; they never change, so every thread may read them.
struct Sound {
    std::string name, bytes;
    double length = 0;
};

namespace {

// ---- Decoding

class Decoder {
public:
    explicit Decoder(std::shared_ptr<const Sound> from) : sound(std::move(from)) {
        static SF_VIRTUAL_IO memory{
            [](void* d) { return sf_count_t(static_cast<Decoder*>(d)->sound->bytes.size()); },
            [](sf_count_t to, int whence, void* d) {
                auto* self = static_cast<Decoder*>(d);
                return self->at = to + (whence == SEEK_CUR   ? self->at
                                        : whence == SEEK_END ? sf_count_t(self->sound->bytes.size())
                                                             : 0);
            },
            [](void* to, sf_count_t count, void* d) {
                auto* self = static_cast<Decoder*>(d);
                count = std::clamp<sf_count_t>(sf_count_t(self->sound->bytes.size()) - self->at, 0, count);
                std::memcpy(to, self->sound->bytes.data() + self->at, std::size_t(count));
                self->at += count;
                return count;
            },
            nullptr, [](void* d) { return static_cast<Decoder*>(d)->at; }};
        file = sf_open_virtual(&memory, SFM_READ, &info, this);
    }
    Decoder(const Decoder&) = delete;
    ~Decoder() {
        if (file) sf_close(file);
    }

    bool Good() const { return file && (info.channels == 1 || info.channels == 2); }
    int Rate() const { return info.samplerate; }
    ALenum Format() const { return info.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }
    void Rewind() { sf_seek(file, 0, SEEK_SET); }
    std::vector<short> Read(double seconds) {
        std::vector<float> exact(std::size_t(seconds * info.samplerate + 1) * std::size_t(info.channels));
        exact.resize(std::size_t(std::max<sf_count_t>(0, sf_read_float(file, exact.data(), sf_count_t(exact.size())))));
        std::vector<short> samples(exact.size());
        std::transform(exact.begin(), exact.end(), samples.begin(),
                       [](float v) { return short(std::clamp(v, -1.f, 1.f) * 32767); });
        return samples;
    }

private:
    std::shared_ptr<const Sound> sound;
    sf_count_t at = 0;
    SF_INFO info{};
    SNDFILE* file = nullptr;
};

// An Ogg file begins with its rate and ends with its number of samples.
double LengthOf(const std::string& bytes) {
    auto last = bytes.rfind("OggS");
    if (bytes.size() < 58 || !bytes.starts_with("OggS") || last + 14 > bytes.size())
        Raise(ErrorKind::BadData, "not a sound file");
    std::uint32_t rate;
    std::int64_t samples;
    std::memcpy(&rate, &bytes[40], 4);
    std::memcpy(&samples, &bytes[last + 6], 8);
    return rate ? double(std::max<std::int64_t>(samples, 0)) / rate : 0;
}

// ---- The sounding side

constexpr double longestWhole = 8;  // seconds; longer sounds are decoded bit by bit while they play
constexpr double portion = 0.25;
constexpr int portions = 4;
constexpr int recordedRate = 44100;
constexpr float masterGain = 2;  // sounds are stored with room for many at once; the device limits what is too much

struct Setting {
    float volume = 1, pitch = 1;
    bool loop = false;
};
struct Order {
    enum Kind { Play, Change, Stop, Pause } kind;
    std::uint32_t voice = 0;
    std::shared_ptr<const Sound> sound;
    Setting setting;
};

// The voices on one open device, which ends with it. One thread alone talks to it.
class Mixer {
public:
    explicit Mixer(ALCdevice* device, const ALCint* format = nullptr)
        : device(device), context(alcCreateContext(device, format)) {
        alcMakeContextCurrent(context);
        alListenerf(AL_GAIN, masterGain);
    }
    Mixer(const Mixer&) = delete;
    ~Mixer() {
        for (auto& [id, voice] : voices) Release(voice);
        for (auto& [sound, buffer] : whole) alDeleteBuffers(1, &buffer);
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(context);
        alcCloseDevice(device);
    }

    void Work(std::vector<Order> orders) {
        for (auto& order : orders) Obey(order);
        for (auto v = voices.begin(); v != voices.end();) v = Feed(v->second) ? std::next(v) : voices.erase(v);
    }
    bool Silent() const { return voices.empty(); }
    bool Connected() const {
        ALCint connected = 1;
        if (alcIsExtensionPresent(device, "ALC_EXT_disconnect")) alcGetIntegerv(device, ALC_CONNECTED, 1, &connected);
        return connected;
    }

    ALCdevice* const device;

private:
    struct Voice {
        ALuint source = 0;
        std::shared_ptr<const Sound> sound;
        Setting setting;
        std::unique_ptr<Decoder> stream;
        std::vector<ALuint> buffers;  // of the stream
        bool ended = false;
    };

    void Obey(Order& order) {
        if (order.kind == Order::Pause) {
            auto call = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
                alcGetProcAddress(device, order.setting.loop ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
            if (call) call(device);
            return;
        }
        if (order.kind == Order::Play) {
            Voice& voice = voices[order.voice];
            Release(voice);
            voice.sound = std::move(order.sound);
            voice.setting = order.setting;
            Start(voice);
        } else if (auto found = voices.find(order.voice); found != voices.end()) {
            if (order.kind == Order::Stop) {
                Release(found->second);
                voices.erase(found);
            } else {
                found->second.setting = order.setting;
                Apply(found->second);
            }
        }
    }

    void Start(Voice& voice) {
        voice.ended = false;
        alGenSources(1, &voice.source);
        alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
        if (voice.sound->length <= longestWhole) alSourcei(voice.source, AL_BUFFER, ALint(Whole(voice.sound)));
        else {
            voice.stream = std::make_unique<Decoder>(voice.sound);
            voice.buffers.resize(portions);
            alGenBuffers(portions, voice.buffers.data());
            for (ALuint buffer : voice.buffers) Fill(voice, buffer);
        }
        Apply(voice);
        alSourcePlay(voice.source);
    }

    ALuint Whole(const std::shared_ptr<const Sound>& sound) {
        auto [found, added] = whole.try_emplace(sound, 0);
        if (added) {
            alGenBuffers(1, &found->second);
            if (Decoder decoder(sound); decoder.Good()) {
                auto samples = decoder.Read(sound->length);
                alBufferData(found->second, decoder.Format(), samples.data(), ALsizei(samples.size() * 2),
                             decoder.Rate());
            }
        }
        return found->second;
    }

    void Fill(Voice& voice, ALuint buffer) {
        if (!voice.stream->Good() || voice.ended) {
            voice.ended = true;
            return;
        }
        auto samples = voice.stream->Read(portion);
        if (samples.empty() && voice.setting.loop) {
            voice.stream->Rewind();
            samples = voice.stream->Read(portion);
        }
        if (samples.empty()) {
            voice.ended = true;
            return;
        }
        alBufferData(buffer, voice.stream->Format(), samples.data(), ALsizei(samples.size() * 2), voice.stream->Rate());
        alSourceQueueBuffers(voice.source, 1, &buffer);
    }

    void Apply(Voice& voice) {
        alSourcef(voice.source, AL_GAIN, voice.setting.volume);
        alSourcef(voice.source, AL_PITCH, voice.setting.pitch);
        alSourcei(voice.source, AL_LOOPING, !voice.stream && voice.setting.loop);
    }

    bool Feed(Voice& voice) {  // false when it has ended
        ALint played = 0, state = AL_STOPPED;
        if (voice.stream) {
            alGetSourcei(voice.source, AL_BUFFERS_PROCESSED, &played);
            for (ALuint buffer; played-- > 0;) {
                alSourceUnqueueBuffers(voice.source, 1, &buffer);
                Fill(voice, buffer);
            }
        }
        alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
        if (state != AL_STOPPED) return true;
        if (voice.stream && !voice.ended) {
            alSourcePlay(voice.source);
            return true;
        }  // it had run dry
        Release(voice);
        return false;
    }

    void Release(Voice& voice) {
        if (voice.source) {
            alSourceStop(voice.source);
            alSourcei(voice.source, AL_BUFFER, 0);
            alDeleteSources(1, &voice.source);
        }
        if (!voice.buffers.empty()) alDeleteBuffers(ALsizei(voice.buffers.size()), voice.buffers.data());
        voice.buffers.clear();
        voice.stream.reset();
        voice.source = 0;
    }

    ALCcontext* const context;
    std::unordered_map<std::uint32_t, Voice> voices;
    std::unordered_map<std::shared_ptr<const Sound>, ALuint> whole;
};

void Ignore(const char*, int, const char*, int, const char*, ...) {}

// The system's sound libraries complain on the terminal at each try to find a device.
void HushSoundLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", false);
    using Handler = void (*)(const char* file, int line, const char* function, int error, const char* text, ...);
    void* library = dlopen("libasound.so.2", RTLD_NOW);
    auto setHandler =
        library ? reinterpret_cast<int (*)(Handler)>(dlsym(library, "snd_lib_error_set_handler")) : nullptr;
    if (setHandler) setHandler(Ignore);
}

void BeginAgain();

// The thread that brings the orders to the loudspeaker.
class Output {
public:
    Output() : thread([this] { Run(); }) {}
    ~Output() {
        {
            std::lock_guard lock(mutex);
            ending = true;
        }
        wake.notify_one();
        thread.join();
    }
    void Give(std::vector<Order>&& more) {
        {
            std::lock_guard lock(mutex);
            orders.insert(orders.end(), std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
        }
        wake.notify_one();
    }

private:
    void Run() {
        for (bool again = false; auto* device = Connect(again); again = true) {
            Mixer mixer(device);
            while (mixer.Connected()) {
                auto now = AwaitOrders(mixer.Silent());
                if (!now) return;
                mixer.Work(std::move(*now));
            }
        }
    }

    // None when the game ends. While something sounds it returns in time to feed the streams.
    std::optional<std::vector<Order>> AwaitOrders(bool silent) {
        std::unique_lock lock(mutex);
        auto due = [&] { return ending || !orders.empty(); };
        if (silent) wake.wait(lock, due);
        else wake.wait_for(lock, std::chrono::milliseconds(50), due);
        if (ending) return {};
        return std::exchange(orders, {});
    }

    // Waits for a device as long as there is none; what loops then begins anew.
    ALCdevice* Connect(bool again) {
        for (;; again = true) {
            {
                std::unique_lock lock(mutex);
                if (again) wake.wait_for(lock, std::chrono::seconds(10), [&] { return ending; });
                if (ending) return nullptr;
                if (again) orders.clear();
            }
            if (auto* device = alcOpenDevice(nullptr)) {
                if (again) Post(BeginAgain);
                return device;
            }
            if (!again) Post([] { LogWarning("no sound device: the game is silent"); });
        }
    }

    std::mutex mutex;
    std::condition_variable wake;
    std::vector<Order> orders;
    bool ending = false;
    std::thread thread;  // last, so that it finds the rest
};

std::unique_ptr<Mixer> recorder;  // in place of the output
std::unique_ptr<Output> output;
std::vector<Order> orders;  // of this frame
std::uint32_t lastVoice = 0;
bool beginAgain = false;
void BeginAgain() { beginAgain = true; }

std::vector<Ref<AudioSource>>& Playing() {
    static std::vector<Ref<AudioSource>> all;
    return all;
}
void Give(Order order) {
    if (output || recorder) orders.push_back(std::move(order));
}

Assets::Kind ogg(".ogg", TypeOf<AudioClip>, [](const std::string& path, std::string&& bytes) -> Ref<Object> {
    auto sound = std::make_shared<Sound>();
    sound->length = LengthOf(bytes);
    sound->name = path;
    sound->bytes = std::move(bytes);
    auto clip = Make<AudioClip>();
    clip->sound = std::move(sound);
    return clip;
});
Registered<AudioClip> clip;
Registered<AudioSource> source;

}

// ---- The game's side

float AudioClip::Length() const { return sound ? float(sound->length) : 0; }

void AudioSource::Play() {
    if (!ActiveAndEnabled() || !clip) return;
    if (!playing) Playing().push_back(Ref(this));
    playing = clip->sound;
    position = 0;
    begun = false;
}

void AudioSource::Stop() {
    if (!playing) return;
    playing = nullptr;
    std::erase(Playing(), Ref(this));
    Give({Order::Stop, voice});
}

void Audio::Frame() {
    float seconds = Time::RealDelta();
    std::erase_if(Playing(), [&](const Ref<AudioSource>& s) {
        if (!s) return true;
        AudioSource::Setting wanted{s->mute ? 0 : std::clamp(s->volume, 0.f, 1.f), std::clamp(s->pitch, 0.05f, 8.f),
                                    s->loop};
        if (beginAgain && s->loop) {
            s->begun = false;
            s->position = 0;
        }
        bool first = !std::exchange(s->begun, true);
        if (!first) s->position += double(seconds) * s->sent.pitch;
        if (s->position >= s->playing->length && !wanted.loop) {
            s->playing = nullptr;
            return true;
        }
        if (first && !s->voice) s->voice = ++lastVoice;
        if (first || wanted != s->sent)
            Give({first ? Order::Play : Order::Change,
                  s->voice,
                  first ? s->playing : nullptr,
                  {wanted.volume, wanted.pitch, wanted.loop}});
        s->sent = wanted;
        return false;
    });
    beginAgain = false;
    if (output && !orders.empty()) output->Give(std::exchange(orders, {}));
}

static Loop::Part part(Loop::Draw, 100, [] { Audio::Frame(); });

static void Pause(bool on) {
    if (output) output->Give({{Order::Pause, 0, nullptr, {1, 1, on}}});
}

void Audio::Open() {
    if (output) return;
    HushSoundLibraries();
    output = std::make_unique<Output>();
    static bool listening = false;
    if (std::exchange(listening, true)) return;
    Input::onPause.Add([] { Pause(true); });
    Input::onResume.Add([] { Pause(false); });
}

template <class Function>
static Function Extension(const char* name) {
    return reinterpret_cast<Function>(alcGetProcAddress(nullptr, name));
}

void Audio::OpenRecorder() {
    static constexpr ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_MONO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, recordedRate, 0};
    auto* device = Extension<LPALCLOOPBACKOPENDEVICESOFT>("alcLoopbackOpenDeviceSOFT")(nullptr);
    recorder = std::make_unique<Mixer>(device, format);
}

std::vector<float> Audio::Record(double seconds) {
    std::vector<float> samples(std::size_t(seconds * recordedRate));
    recorder->Work(std::exchange(orders, {}));
    Extension<LPALCRENDERSAMPLESSOFT>("alcRenderSamplesSOFT")(recorder->device, samples.data(),
                                                              ALCsizei(samples.size()));
    return samples;
}

void Audio::Close() {
    recorder.reset();
    output.reset();
    orders.clear();
}

}
