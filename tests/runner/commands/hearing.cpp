// What a player would hear, for whoever judges sounds and music.
#include "engine/core/time.h"
#include "engine/io/audio.h"
#include "engine/io/mixer.h"
#include "engine/scene/loop.h"
#include "game/app/service.h"
#include "game/ui_services/sound_manager.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include <bit>
#include <filesystem>
#include <fstream>
#include <map>

namespace runner {
namespace {

using namespace engine;

constexpr std::uint32_t rate = Mixer::rate, channels = Mixer::channels;

// Once open, the recorder stays so for the rest of the run; keeping goes on and off with each
// recording.
bool isOpen = false, isKept = false;
// The channels alternate in here, so one second takes rate * channels values.
std::vector<float> heard;
std::string changes;
// What was last written of each source, so that only changes make a line.
std::map<const AudioSource*, std::string> playing;

// For art/hear.py. A line is a change: seconds, number of the source, seconds into its sound, path, volume and speed,
// or "-" once it is silent.
void NoteWhatChanges() {
    int number = 0;
    for (auto& source : app::Service::Get<ui_services::SoundManager>()->gameObject->All<AudioSource>()) {
        ++number;
        std::string now = "-";
        // A muted source is still noted as playing, with volume 0.
        if (source->IsPlaying())
            now = fmt::format("{} {:.3f} {:.3f}", source->clip->sound->name,
                              source->mute ? 0 : source->volume * source->share, source->pitch);
        // A source not seen before counts as silent, so one that has never played makes no line.
        auto [before, isNew] = playing.try_emplace(&*source, "-");
        if (std::exchange(before->second, now) != now)
            changes += fmt::format("{:.5f} {} {:.5f} {}\n", double(heard.size()) / rate / channels, number,
                                   source->Position(), now);
    }
}

// Once the ears are open, sound is recorded at each picture even if nobody keeps it, so a
// recording begins with its own moment and not with a backlog. The length follows real time, at
// most 0.9 s a picture.
const Loop::Part part(Loop::Draw, 101, [] {  // after the game has said what it plays
    if (!isOpen) return;
    auto now = Audio::Record(std::min(double(Time::RealDelta()), 0.9));
    if (!isKept) return;
    // Before the samples are added, so that a change gets the time at which this picture's sound
    // begins.
    NoteWhatChanges();
    heard.insert(heard.end(), now.begin(), now.end());
});

void SaveSound(const std::string& name) {
    // Head and samples are written just as they lie in memory, and the format wants the low byte
    // first.
    static_assert(std::endian::native == std::endian::little);
    const auto size = std::uint32_t(heard.size() * sizeof(float));
    // The head has 11 numbers of 4 bytes, 44 in all. The size field leaves out the first 8, hence
    // size + 36. The rate * 8 stands for two channels of 4-byte floats.
    const std::uint32_t head[] = {0x46464952, size + 36, 0x45564157, 0x20746d66, 16,  0x00020003,
                                  rate,       rate * 8,  0x00200008, 0x61746164, size};
    std::filesystem::create_directories(options.out);
    std::ofstream file(options.out + "/" + name + ".wav", std::ios::binary);
    file.write(reinterpret_cast<const char*>(head), sizeof head);
    file.write(reinterpret_cast<const char*>(heard.data()), std::streamsize(size));
    std::ofstream(options.out + "/" + name + ".txt") << changes;
}

const ScriptCommand ears("ears", "from here on sounds are mixed; what began before isn't heard", [](const Words&) {
    // A second "ears" does nothing, as the recorder is opened once.
    if (!std::exchange(isOpen, true)) Audio::OpenRecorder();
});

const ScriptCommand music("music NAME", "this tune plays", [](const Words& words) {
    // Joins the names of all audible loops, so a second tune playing along fails too, not only a
    // wrong one.
    std::string heard;
    for (auto& source : app::Service::Get<ui_services::SoundManager>()->gameObject->All<AudioSource>())
        if (source->loop && source->IsPlaying() && source->volume > 0) heard += source->clip->name + " ";
    if (heard != words[0] + " ") Fail("one hears " + (heard.empty() ? "nothing" : heard));
});

void BeginToKeep() {
    if (!isOpen) Fail("there are no ears yet");
    heard.clear();
    changes.clear();
    // With nothing noted, sounds that are already playing get a line at 0 seconds.
    playing.clear();
    isKept = true;
}

void EndToKeep(const Words& words) {
    isKept = false;
    SaveSound(words[0]);
}

const ScriptCommand hear("hear NAME [SECONDS]",
                         "keeps what is heard meanwhile as DIR/NAME.wav, and which sounds made it as NAME.txt",
                         [](const Words& words) {
                             BeginToKeep();
                             // Without seconds it keeps on through the next lines of the script
                             // until "heard", whose NAME is then the one used for the files.
                             if (!words.Has(1)) return;
                             Pass(words.Number(1));
                             EndToKeep(words);
                         });
const ScriptCommand heardSoFar("heard NAME", "ends a hear without seconds", EndToKeep);

}
}
