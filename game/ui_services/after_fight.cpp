/*
 * Fades out the fight's music, later starts a quiet tune, and judges whether a touch on the result
 * may still belong to the fight. Each call of RestAfterFight raises lastRest and hands the new
 * number to its own ComeToRest, which compares the two after its waits.
 */
#include "game/ui_services/after_fight.h"
#include "engine/render/screen.h"
#include "engine/ui/key_touch.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/ui_services/sound_manager.h"

namespace ui_services {

using namespace engine;

bool MayBeLateBlow(float secondsShown) {
    constexpr float cornerWidth = 0.36f, cornerHeight = 0.6f;  // parts of the screen
    if (secondsShown >= readingTime) return false;
    const Touch* touch = Touches::Current();
    if (!touch || touch->finger >= KeyTouch::firstFinger) return true;
    // The smaller of both shares is the distance to the nearer side: a touch at 0.7 of the width
    // gives 0.3 and counts, one at 0.5 doesn't.
    const float across = touch->position.x / float(Screen::Width());
    return touch->position.y < cornerHeight * float(Screen::Height()) && std::min(across, 1 - across) < cornerWidth;
}

static int lastRest = 0;

// Fanfare, stars and news may follow each other. The tune comes in under the last note of the last one.
static Routine ComeToRest(int rest) {
    constexpr float untilTheStars = 2.1f, lastNote = 1.5f, fadeIn = 1, share = 0.6f;
    const auto& sounds = app::Service::Get<SoundManager>();
    co_yield Seconds{untilTheStars};
    while (sounds->GreatMomentLeft() > lastNote) co_yield NextFrame{};
    auto config = Assets::Settings<SoundConfig>();
    const auto victory = Assets::Load<AudioClip>(config->GetUISfxPath(UISfx::ARENA_WIN_LOOP));
    const bool hasTune = sounds->SfxIsPlaying(victory) && !sounds->IsSoundMuted();
    // A different number means that a later call has taken over, so this one leaves the music
    // alone.
    if (rest != lastRest || hasTune) co_return;
    sounds->playMusic(config->GetMusicPath(MusicScene::MENU_MEMORYSHARD), config->volume_bgm * share, fadeIn);
}

void RestAfterFight(float fade) {
    app::Service::Get<SoundManager>()->fadeOutMusic(fade);
    app::VORNCoroutiner::StartCoroutine(ComeToRest(++lastRest));  // the next scene ends it
}

}
