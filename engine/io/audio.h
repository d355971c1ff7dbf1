#pragma once
#include "engine/scene/assets.h"

namespace engine {

struct Sound;

// A sound or a tune, told apart from others by its name. It is decoded while it plays, on a thread of its own.
class AudioClip : public Asset {
    RECORD(AudioClip, Asset)
    float Length() const;  // seconds
    std::shared_ptr<const Sound> sound;
};

// Plays one clip at a time, equally loud wherever its object stands. Whatever is changed is heard at once, also while
// it plays. Off is silent; on again, it plays its clip from the beginning.
class AudioSource : public Component {
    RECORD(AudioSource, Component)
    FIELD(Ref<AudioClip>, clip);
    FIELD(float, volume) = 1;
    FIELD(float, pitch) = 1;  // and speed
    FIELD(bool, loop) = false;
    FIELD(bool, mute) = false;
    bool held = false;  // it waits where it is
    float share = 1;    // of the volume that is heard, so that a fade and what makes it step aside don't meet

    void Play(double from = 0);  // seconds into it
    void Stop();
    bool IsPlaying() const { return playing != nullptr; }
    double Position() const { return position; }  // seconds since it began, by the game's clock

protected:
    void OnEnable() override { Play(); }
    void OnDisable() override { Stop(); }

private:
    friend class Audio;
    std::shared_ptr<const Sound> playing;
    double position = 0;
    bool begun = false;
    std::uint32_t voice = 0;
    struct Setting {
        float volume = 0, pitch = 1;
        bool loop = false, held = false;
        bool operator==(const Setting&) const = default;
    } sent;
};

// What brings the sources to the loudspeaker. How long a sound plays follows the frames,
// so a game without a sound device, or one that was never opened, runs just the same.
class Audio {
public:
    static void Open();  // not done by tests and playtests
    static void Close();
    static void Frame();  // the loop's

    // In place of a device: the caller takes what would be heard, less than a second at a time,
    // as samples for the left and the right ear in turn.
    static void OpenRecorder();
    static std::vector<float> Record(double seconds);
};

}
