/*
 * Plays video clips, either in a popup over the screen or inside a picture of some view. Both ways
 * share the same steps: PlayerOn finds or adds the player, Prepare opens the clip, and Begin fits
 * the picture and starts image and sound. A coroutine then watches the player frame by frame and
 * calls onFinish when it no longer plays. So a skip or a hide of the popup only has to stop the
 * player, and the coroutine reports the end.
 */
#include "game/ui_services/video.h"
#include "engine/core/log.h"
#include "engine/io/device.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace ui_services {
namespace {

constexpr int posterFrame = 100;

// A player that is already on the object is used again, so two controllers on one object share it.
Ref<VideoPlayer> PlayerOn(const Ref<GameObject>& object) {
    auto player = object->GetOrAdd<VideoPlayer>();
    player->audioSource = object->GetOrAdd<AudioSource>();
    return player;
}

bool Prepare(VideoPlayer& player, const std::string& path) {
    player.clip = Assets::Load<VideoClip>(path);
    player.Prepare();
    if (!player.IsPrepared()) LogError("the clip {} can't be opened", path);
    return player.IsPrepared();
}

// The picture needs its texture already, for the ratio comes from there. A clip of 1920x1080 gives
// 1.78, so an aspect of 1.33 picks WidthLeads and one of 2.0 picks HeightLeads.
void Fit(Picture& picture, int width, int height) {
    picture.aspectRatio = float(picture.texture->width) / float(picture.texture->height);
    picture.aspect = Utils::GetAspect() < picture.aspectRatio ? Aspect::WidthLeads : Aspect::HeightLeads;
    picture.SetSize(width, height);
}

void Begin(VideoPlayer& player, Picture& picture, int width, int height) {
    picture.texture = player.GetTexture();
    Fit(picture, width, height);
    player.Play();
    player.audioSource->mute = app::Service::Get<SoundManager>()->IsSoundMuted();
    player.audioSource->Play();
}

using ShowStreamVideoPopupCmd =
    ShowPopupCmd<StreamVideo, "GUIPrefabsLocal/Popups/StreamVideoPopup", PopupCamera::UI_3, StreamVideoParameter>;

class StreamVideoMediator : public MediatorOf<StreamVideo> {
    RECORD(StreamVideoMediator, Mediator)
    void OnRegister() override {
        Listen<ShowStreamVideoProgressTextSignal>(&StreamVideo::UpdateDownloadProgress);
        Listen<HideStreamVideoProgressTextSignal>(&StreamVideo::FinishDownloadAssets);
        Listen<HideStreamVideoPopupSignal>(&StreamVideo::HideVideo);
    }
};

void BindVideo(Context& context) {
    context.commandBinder->Bind<ShowStreamVideoPopupSignal>().To<ShowStreamVideoPopupCmd>();
    context.mediationBinder->Bind<StreamVideo>().To<StreamVideoMediator>();
}

const Registered<StreamVideo> registered;
const app::Feature feature("video", BindVideo);

}

// ---- Over the whole screen

void StreamVideo::OnCreate() {
    BasePopup::OnCreate();
    videoPlayer = PlayerOn(gameObject);
    OnClick(btn_skip).Add(this, &StreamVideo::Skip);
    textDownloadConfig = TextLoading(lb_text, LocalizationText::GetString("Download Assets"));
}

void StreamVideo::onEnable() {
    BasePopup::onEnable();
    // The earlier setting is remembered, so that closing the popup doesn't let a device sleep that
    // was kept awake before.
    wasKeptAwake = device::IsKeptAwake();
    device::KeepAwake(true);
}

void StreamVideo::OnDisable() {
    BasePopup::OnDisable();
    device::KeepAwake(wasKeptAwake);
}

void StreamVideo::Show(const StreamVideoParameter& shown) {
    SetActive(true);
    parameter = shown;
    wg_skip->SetActive(parameter.allowSkip);
    app::VORNCoroutiner::StartCoroutine(Play(Ref(this)));
}

Routine StreamVideo::Play(Ref<StreamVideo> popup) {
    auto player = popup->videoPlayer;
    player->isLooping = popup->parameter.loop;
    if (Prepare(*player, popup->parameter.filePathInStreamingAssets))
        Begin(*player, *popup->image, popup->size->Width(), popup->size->Height());
    // At least one frame passes even when Prepare failed, so onFinish never runs inside the
    // caller's Show.
    do co_yield NextFrame{};
    while (player && player->IsPlaying());
    if (popup) popup->Finish();
}

void StreamVideo::Finish() {
    // The copy is needed because onFinish may call Show, which overwrites parameter while the
    // callback is still running.
    const StreamVideoParameter ended = parameter;
    ended.onFinish();
    if (ended.autoHideOnFinish) Hide();
}

// The clip plays on while the question is open. Yes stops the player, Play notices it and calls
// Finish, so a skipped clip reports its end too.
void StreamVideo::Skip() {
    app::SignalManager::Get<ShowConfirmPopupSignal>()->Dispatch(
        {.content = LocalizationText::GetString("SKIP_CLIP_CONFIRM"),
         .btnLeftText = LocalizationText::BTN_NO,
         .btnRightText = LocalizationText::BTN_YES,
         .BtnRightAction = {videoPlayer, &VideoPlayer::Stop}});
}

void StreamVideo::HideVideo() {
    videoPlayer->Stop();
    Hide();
}

void StreamVideo::UpdateDownloadProgress(float progress) {
    showTextDownload = true;
    ProgressBar->gameObject->SetActive(true);
    // Cut to whole percents so that bar and label agree: 0.579 gives 57%, and the bar stands at
    // 0.57.
    const int percent = int(progress * 100);
    ProgressBar->SetValue(float(percent) / 100);
    lb_progress->text = fmt::format("{}%", percent);
}

void StreamVideo::FinishDownloadAssets() {
    showTextDownload = false;
    ProgressBar->gameObject->SetActive(false);
}

void StreamVideo::OnFrame() {
    if (showTextDownload) textDownloadConfig.Update(Time::Delta());
}

// ---- In a view

VideoPlayerController::VideoPlayerController(const Ref<GameObject>& parent, int width, int height, Ref<Picture> render,
                                             std::string fileNamePath, Callback<> onFinish)
    : videoPlayer(PlayerOn(parent)),
      width(width),
      height(height),
      render(std::move(render)),
      fileNamePath(std::move(fileNamePath)),
      onFinish(std::move(onFinish)) {}

Routine VideoPlayerController::PlayVideo() {
    // After a failed Prepare the loop below ends without a yield, and onFinish runs in the same
    // step.
    if (Prepare(*videoPlayer, fileNamePath)) Begin(*videoPlayer, *render, width, height);
    while (videoPlayer->IsPlaying()) co_yield NextFrame{};
    onFinish();
}

// Gives the texture at posterFrame, not at frame 0, and leaves out Begin, so neither picture nor
// sound is started here. When the clip can't be opened, callback is never called.
Routine VideoPlayerController::GetFirstFrame(Callback<Ref<Texture>> callback) {
    if (!Prepare(*videoPlayer, fileNamePath)) co_return;
    videoPlayer->Play();
    videoPlayer->SetFrame(posterFrame);
    callback(videoPlayer->GetTexture());
    co_yield NextFrame{};
    co_yield NextFrame{};
}

}
