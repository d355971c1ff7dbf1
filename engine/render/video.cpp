#include "engine/render/video.h"
#include "engine/core/time.h"
#include <webp/demux.h>

namespace engine {

static Registered<VideoClip, VideoPlayer> registered;
static Assets::Kind kind(".video.webp", &TypeOf<VideoClip>, [](const std::string&, std::string&& bytes) -> Ref<Object> {
    auto clip = Make<VideoClip>();
    clip->bytes = std::move(bytes);
    return clip;
});

static std::shared_ptr<WebPAnimDecoder> Open(const VideoClip& clip) {
    WebPAnimDecoderOptions options;
    if (!WebPAnimDecoderOptionsInit(&options)) return {};
    options.color_mode = MODE_rgbA;
    const WebPData data{reinterpret_cast<const std::uint8_t*>(clip.bytes.data()), clip.bytes.size()};
    auto* decoder = WebPAnimDecoderNew(&data, &options);
    return decoder ? std::shared_ptr<WebPAnimDecoder>(decoder, WebPAnimDecoderDelete) : nullptr;
}

void VideoPlayer::Prepare() {
    Stop();
    if (!clip || !(decoder = Open(*clip))) return;
    opened = clip;
    time = 0;
    WebPAnimInfo info;
    if (!WebPAnimDecoderGetInfo(decoder.get(), &info) || !Unpack()) return Stop();
    texture = Texture::FromPixels(int(info.canvas_width), int(info.canvas_height), pixels, clip->name);
    if (audioSource) audioSource->clip = Assets::Load<AudioClip>(clip->path + "_track");
}

void VideoPlayer::SetFrame(int number) {
    if (!IsPrepared()) return;
    Rewind();
    for (int frame = 0; frame < number && WebPAnimDecoderHasMoreFrames(decoder.get()); ++frame) {
        time = frameEnd;
        Unpack();
    }
    Upload();
}

void VideoPlayer::Stop() {
    playing = false;
    decoder.reset();
    if (audioSource) audioSource->Stop();
}

void VideoPlayer::OnFrame() {
    if (!playing) return;
    time += Time::RealDelta();
    if (time < frameEnd) return;
    while (time >= frameEnd) {
        if (Unpack()) continue;
        if (!isLooping) return Stop();
        Rewind();
        if (audioSource) audioSource->Play();
        break;
    }
    Upload();
}

bool VideoPlayer::Unpack() {
    int milliseconds = 0;
    if (!WebPAnimDecoderGetNext(decoder.get(), &pixels, &milliseconds)) return false;
    frameEnd = milliseconds / 1000.0;
    return true;
}

void VideoPlayer::Rewind() {
    WebPAnimDecoderReset(decoder.get());
    time = 0;
    Unpack();
}

void VideoPlayer::Upload() { texture->Replace(0, 0, texture->width, texture->height, pixels); }

}
