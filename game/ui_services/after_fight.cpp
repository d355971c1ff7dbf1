#include "game/ui_services/after_fight.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/ui_services/sound_manager.h"

namespace ui_services {

using namespace engine;

static int lastRest = 0;

static Routine ComeToRest(int rest) {
    constexpr float stillness = 5.5f, fadeIn = 3, share = 0.6f;
    co_yield Seconds{stillness};
    const auto& sounds = app::Service::Get<SoundManager>();
    auto config = Assets::Settings<SoundConfig>();
    const bool hasTune = sounds->SfxIsPlaying(Assets::Load<AudioClip>(config->GetUISfxPath(UISfx::ARENA_WIN_LOOP)));
    if (rest != lastRest || hasTune) co_return;
    sounds->playMusic(config->GetMusicPath(MusicScene::MENU_MEMORYSHARD), config->volume_bgm * share, fadeIn);
}

void RestAfterFight(float fade) {
    app::Service::Get<SoundManager>()->fadeOutMusic(fade);
    app::VORNCoroutiner::StartCoroutine(ComeToRest(++lastRest));  // the next scene ends it
}

}
