#include "engine/io/audio.h"
#include "engine/scene/loop.h"
#include "tests/unit/temporary_folder.h"
#include <chrono>
#include <cmath>
#include <cstring>
#include <fstream>
#include <gtest/gtest.h>
#include <sndfile.h>
#include <thread>

using namespace engine;

namespace {

struct AudioTest : testing::Test {
    AudioTest() {
        Time::Drive(638000000000000000);
        Assets::Put("Scenes/Empty", ".template.json", "{}");
        Scenes::Load("Empty");
        Frame();
        source = GameObject::New("radio")->Add<AudioSource>();
    }
    ~AudioTest() override { Scenes::Close(); }

    static void Frame(double seconds = 0.05) {
        Time::Advance(seconds);
        Loop::Frame();
    }
    static void Frames(int count) {
        while (count--) Frame();
    }
    // A tone of 441 Hz.
    static Ref<AudioClip> Clip(const std::string& path, double seconds, const TemporaryFolder& folder = {}) {
        auto file = folder.path + "/tone.ogg";
        SF_INFO info{0, 44100, 1, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0, 0};
        SNDFILE* out = sf_open(file.c_str(), SFM_WRITE, &info);
        std::vector<float> samples(std::size_t(seconds * 44100));
        for (std::size_t i = 0; i < samples.size(); ++i) samples[i] = 0.5f * std::sin(float(i % 100) * 0.0628319f);
        sf_write_float(out, samples.data(), sf_count_t(samples.size()));
        sf_close(out);
        std::ifstream in(file, std::ios::binary);
        Assets::Put(path, ".ogg", std::string(std::istreambuf_iterator<char>(in), {}));
        return Assets::Load<AudioClip>(path);
    }
    Ref<AudioSource> source;
};

}

TEST_F(AudioTest, PlayingTimeFollowsTheFrames) {
    source->clip = Clip("Sounds/tone", 1);
    EXPECT_EQ(source->clip->name, "tone");
    EXPECT_FLOAT_EQ(source->clip->Length(), 1);

    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    Frames(20);
    EXPECT_TRUE(source->IsPlaying());
    Frames(2);
    EXPECT_FALSE(source->IsPlaying());

    source->pitch = 2;
    source->Play();
    Frames(12);
    EXPECT_FALSE(source->IsPlaying());

    source->loop = true;
    source->Play();
    Frames(100);
    EXPECT_TRUE(source->IsPlaying());
    source->loop = false;  // ends with the round it is in
    Frames(11);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioTest, OffIsSilentAndOnBeginsAgain) {
    source->clip = Clip("Sounds/tone", 1);
    source->SetEnabled(false);
    source->Play();
    EXPECT_FALSE(source->IsPlaying());
    source->SetEnabled(true);
    EXPECT_TRUE(source->IsPlaying());
    source->gameObject->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    source->gameObject->SetActive(true);
    Frames(20);
    EXPECT_TRUE(source->IsPlaying());
    source->gameObject->Destroy();
    Frame();

    auto silent = GameObject::New("empty")->Add<AudioSource>();
    silent->Play();
    EXPECT_FALSE(silent->IsPlaying());
    Assets::Put("Sounds/broken", ".ogg", "no sound");
    EXPECT_FALSE(Assets::Load<AudioClip>("Sounds/broken"));
    Assets::Put("Sounds/broken", ".txt", "");  // for the test of all resources
}

// OpenAL writes to a file here instead of a loudspeaker.
TEST_F(AudioTest, TheDeviceHearsShortAndLongSounds) {
    TemporaryFolder folder;
    auto heard = folder.path + "/heard.wav";
    std::ofstream(folder.path + "/openal.conf") << "drivers=wave\n[wave]\nfile=" << heard << "\n";
    setenv("ALSOFT_CONF", (folder.path + "/openal.conf").c_str(), 1);
    Audio::Open();
    auto loudest = [&](const Ref<AudioClip>& clip, float volume) {
        source->clip = clip;
        source->volume = volume;
        source->Play();
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(250));
        source->Stop();
        Frame();
    };
    loudest(Clip("Sounds/short", 1), 1);
    loudest(Clip("Sounds/long", 12), 0.5f);
    Audio::Close();

    SF_INFO info{};
    SNDFILE* in = sf_open(heard.c_str(), SFM_READ, &info);
    ASSERT_TRUE(in);
    std::vector<float> all(std::size_t(info.frames * info.channels));
    sf_read_float(in, all.data(), sf_count_t(all.size()));
    sf_close(in);
    auto middle = all.begin() + std::ptrdiff_t(all.size() / 2);
    auto peak = [](auto from, auto to) {
        float p = 0;
        for (; from != to; ++from) p = std::max(p, std::abs(*from));
        return p;
    };
    ASSERT_GT(peak(all.begin(), middle), 0.2f);
    EXPECT_NEAR(peak(all.end() - std::ptrdiff_t(all.size() / 4), all.end()) / peak(all.begin(), middle), 0.5, 0.1);
}
