#pragma once
#include "engine/io/audio.h"
#include "engine/render/render.h"

struct WebPAnimDecoder;

namespace engine {

// An animated WebP, "NAME.video.webp". What is heard with it is the sound "NAME_track", where there is one.
class VideoClip : public Asset {
    RECORD(VideoClip, Asset)
    std::string bytes;
};

// Unpacks a clip into a texture, picture after picture and in real time.
//     player->clip = Assets::Load<VideoClip>("VideoClip/Story1");
//     player->Prepare();
//     picture->texture = player->GetTexture();
//     player->Play();
class VideoPlayer : public Component {
    RECORD(VideoPlayer, Component)
    Ref<VideoClip> clip;
    bool isLooping = false;
    Ref<AudioSource> audioSource;  // is given the clip's track; its owner plays it

    void Prepare();  // leaves it unprepared when the clip is missing or unreadable
    bool IsPrepared() const { return decoder != nullptr; }
    const Ref<Texture>& GetTexture() const { return texture; }

    void Play() { playing = IsPrepared(); }
    void SetFrame(int number);  // from 0; no further than the last
    void Stop();                // it must be prepared again
    bool IsPlaying() const { return playing; }

protected:
    void OnFrame() override;
    void OnDisable() override { Stop(); }

private:
    bool Unpack();
    void Rewind();
    void Upload();

    std::shared_ptr<WebPAnimDecoder> decoder;
    Ref<VideoClip> opened;  // the decoder reads its bytes
    Ref<Texture> texture;
    std::uint8_t* pixels = nullptr;  // the decoder's
    double time = 0, frameEnd = 0;   // seconds
    bool playing = false;
};

}
