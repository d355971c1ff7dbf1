#include "engine/io/audio.h"
#include "engine/io/input.h"
#include "engine/io/loudspeaker.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"
#include "engine/core/posted.h"
#include <algorithm>
#include <condition_variable>
#include <mutex>
#include <thread>

namespace engine {

namespace {

using Order = Mixer::Order;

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
        for (bool again = false; auto speaker = Connect(again); again = true) {
            while (speaker->Connected()) {
                auto now = AwaitOrders(speaker->mixer.Silent());
                if (!now) return;
                speaker->mixer.Work(std::move(*now));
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
    std::unique_ptr<Loudspeaker> Connect(bool again) {
        for (;; again = true) {
            {
                std::unique_lock lock(mutex);
                if (again) wake.wait_for(lock, std::chrono::seconds(10), [&] { return ending; });
                if (ending) return nullptr;
                if (again) orders.clear();
            }
            auto speaker = std::make_unique<Loudspeaker>();
            if (speaker->Connected()) {
                if (again) Post(BeginAgain);
                return speaker;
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

void AudioSource::Play(double from) {
    if (!ActiveAndEnabled() || !clip) return;
    if (!playing) Playing().push_back(Ref(this));
    playing = clip->sound;
    position = from;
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
        AudioSource::Setting wanted{s->mute ? 0 : std::clamp(s->volume * s->share, 0.f, 1.f),
                                    std::clamp(s->pitch, 0.05f, 8.f), s->loop, s->held};
        if (beginAgain && s->loop) {
            s->begun = false;
            s->position = 0;
        }
        bool first = !std::exchange(s->begun, true);
        if (!first && !s->sent.held) s->position += double(seconds) * s->sent.pitch;
        if (s->position >= s->playing->length && !wanted.loop) {
            s->playing = nullptr;
            return true;
        }
        if (first && !s->voice) s->voice = ++lastVoice;
        if (first || wanted != s->sent)
            Give({first ? Order::Play : Order::Change,
                  s->voice,
                  first ? s->playing : nullptr,
                  {wanted.volume, wanted.pitch, wanted.loop, wanted.held},
                  s->position});
        s->sent = wanted;
        return false;
    });
    beginAgain = false;
    if (output && !orders.empty()) output->Give(std::exchange(orders, {}));
}

static Loop::Part part(Loop::Draw, 100, [] { Audio::Frame(); });

static void Pause(bool on) {
    if (output) output->Give({{on ? Order::Pause : Order::Resume}});
}

void Audio::Open() {
    if (output) return;
    Loudspeaker::Prepare();
    output = std::make_unique<Output>();
    static bool listening = false;
    if (std::exchange(listening, true)) return;
    Input::onPause.Add([] { Pause(true); });
    Input::onResume.Add([] { Pause(false); });
}

void Audio::OpenRecorder() { recorder = std::make_unique<Mixer>(); }

std::vector<float> Audio::Record(double seconds) {
    std::vector<float> samples(std::size_t(seconds * Mixer::rate) * Mixer::channels);
    recorder->Work(std::exchange(orders, {}));
    recorder->Mix(samples);
    return samples;
}

void Audio::Close() {
    recorder.reset();
    output.reset();
    orders.clear();
}

}
