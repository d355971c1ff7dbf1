/*
 * Plays the save flash as a coroutine, with isPlay keeping a second one from starting and Hide
 * ending it early or at its close.
 */
#include "game/doors/save_flash.h"
#include "game/app/coroutiner.h"

namespace lobby {

static constexpr float fillTime = 2, wordTime = 1.5f, fadeTime = 0.5f;

AutoSaveFxController::AutoSaveFxController(Ref<GameObject> container, Ref<TweenFill> texture,
                                           Ref<TweenAlpha> tweenAlpha)
    : container(std::move(container)), texture(std::move(texture)), tweenAlpha(std::move(tweenAlpha)) {
    // The ring fills for just as long as Play waits before hiding it.
    this->texture->duration = fillTime;
}

void AutoSaveFxController::Execute() {
    if (std::exchange(isPlay, true)) return;
    task = app::VORNCoroutiner::StartCoroutine(Play());
}

void AutoSaveFxController::Hide() {
    if (task) app::VORNCoroutiner::StopCoroutine(std::exchange(task, {}));
    isPlay = false;
    container->SetActive(false);
}

Routine AutoSaveFxController::Play() {
    container->SetActive(true);
    texture->gameObject->SetActive(true);
    tweenAlpha->gameObject->SetActive(false);
    texture->Restart();
    co_yield Seconds{fillTime};
    // The container may be gone after a wait, so it is tested each time before its parts are
    // touched.
    if (!container) co_return;
    texture->gameObject->SetActive(false);
    tweenAlpha->gameObject->SetActive(true);
    tweenAlpha->Restart();
    co_yield Seconds{wordTime};
    if (!container) co_return;
    tweenAlpha->Play(false);
    co_yield Seconds{fadeTime};
    if (!container) co_return;
    tweenAlpha->gameObject->SetActive(false);
    // Dropped before Hide, which would otherwise stop the very coroutine that is calling it.
    task = {};
    Hide();
}

}
