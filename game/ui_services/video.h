#pragma once
#include "engine/render/video.h"
#include "engine/ui/controls.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/text_loading.h"

// Clips over the whole screen, or in a picture of any view. One that can't be opened is logged, and ends at once.
namespace ui_services {

struct StreamVideoParameter {
    std::string filePathInStreamingAssets;
    Callback<> onFinish;
    bool allowSkip = false;
    bool loop = false;
    bool autoHideOnFinish = true;
};
class ShowStreamVideoPopupSignal : public Signal<StreamVideoParameter> {};
class ShowStreamVideoProgressTextSignal : public Signal<float> {};  // of a download, 0 to 1
class HideStreamVideoProgressTextSignal : public Signal<> {};
class HideStreamVideoPopupSignal : public Signal<> {};

class StreamVideo : public BasePopup {
    RECORD(StreamVideo, BasePopup)
    FIELD(Ref<Picture>, image);
    FIELD(Ref<Widget>, size);  // that the picture is fitted to
    FIELD(Ref<GameObject>, btn_skip);
    FIELD(Ref<GameObject>, wg_skip);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<engine::ProgressBar>, ProgressBar);

    void Show(const StreamVideoParameter& parameter);
    void UpdateDownloadProgress(float progress);
    void FinishDownloadAssets();
    void HideVideo();  // its end is told in the next frame
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override;
    void onEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    static Routine Play(Ref<StreamVideo> popup);
    void Finish();
    void Skip();

    Ref<VideoPlayer> videoPlayer;
    TextLoading textDownloadConfig;
    StreamVideoParameter parameter;
    bool showTextDownload = false;
    bool wasKeptAwake = false;
};

class VideoPlayerController : public RegionObject {
public:
    VideoPlayerController(const Ref<GameObject>& parent, int width, int height, Ref<Picture> render,
                          std::string fileNamePath, Callback<> onFinish);
    Routine PlayVideo();
    Routine GetFirstFrame(Callback<Ref<Texture>> callback);  // a picture to stand for the clip; it plays on
    void Stop() { videoPlayer->Stop(); }

private:
    Ref<VideoPlayer> videoPlayer;
    int width, height;
    Ref<Picture> render;
    std::string fileNamePath;
    Callback<> onFinish;
};

}
