/*
 * Runs the sound manager on silent clips of known length and reads the result from its audio
 * sources: which clips play, how loud and at what speed. The fixture puts the clips into the
 * assets and builds a manager in an empty scene; its helpers start sounds, step time and look
 * through the sources. Several tests put their own values into the sound settings and restore them
 * at the end. Lengths and waiting times belong together, so changing one can turn an expectation
 * round.
 */
#include "engine/core/log.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/ui_services/after_fight.h"
#include "game/ui_services/sound_manager.h"
#include "tests/unit/empty_scene.h"
#include <cstring>
#include <ranges>
#include <set>

using namespace ui_services;
using namespace engine;

namespace {

// Only the head and the tail of a file: silent sources need no more.
void PutSound(const std::string& path, double seconds) {
    // Two Ogg pages cut to what is read: the sample rate in the first and the sample position of
    // the last, 6 bytes after its "OggS". Length is position over rate, so 60 s is 60000 samples
    // at 1000 a second.
    std::string bytes(72, 0);
    std::uint32_t rate = 1000;
    std::int64_t samples = std::int64_t(seconds * 1000);
    bytes.replace(0, 4, "OggS");
    std::memcpy(&bytes[40], &rate, 4);
    bytes.replace(58, 4, "OggS");
    std::memcpy(&bytes[64], &samples, 8);
    Assets::Put(path, ".ogg", bytes);
}

struct SoundManagerTest : EmptyScene {
    SoundManagerTest() {
        for (auto name : {"Music/a", "Music/b", "Music/c"}) PutSound(name, 60);
        for (auto name :
             {"SoundLocal/sfx_blade_impact_3", "SoundLocal/sfx_blade_impact_9", "SoundLocal/button", "Sounds/step"})
            PutSound(name, 1);
        manager = GameObject::New("SoundManager")->Add<SoundManager>();
    }
    ~SoundManagerTest() override { manager->gameObject->Destroy(); }

    static void Frame(double seconds = 0.05) { EmptyScene::Frame(seconds); }
    // Steps of 0.05 s; zero runs no frame, and rounding in the repeated subtraction can add one.
    static void Wait(double seconds) {
        for (; seconds > 0; seconds -= 0.05) Frame();
    }
    void Play(const std::string& path, bool checkInterrupt = false, bool loop = false) {
        manager->PlaySfx(path, 1, {.loop = loop, .checkInterrupt = checkInterrupt});
    }
    int Playing(std::string_view name) const {
        return int(std::ranges::count_if(manager->gameObject->All<AudioSource>(),
                                         [&](auto& s) { return s->IsPlaying() && s->clip->name == name; }));
    }
    // Gives 0 when no unmuted source plays the clip. The share is what lowers music during blows
    // and great moments.
    float Heard(std::string_view name) const {  // the loudest source that plays it
        float volume = 0;
        for (auto& s : manager->gameObject->All<AudioSource>())
            if (s->IsPlaying() && !s->mute && s->clip->name == name) volume = std::max(volume, s->volume * s->share);
        return volume;
    }
    std::set<float> Speeds(std::string_view name) const {
        std::set<float> all;
        for (auto& s : manager->gameObject->All<AudioSource>())
            if (s->IsPlaying() && s->clip->name == name) all.insert(s->pitch);
        return all;
    }
    Ref<SoundManager> manager;
};

}

TEST_F(SoundManagerTest, CopiesOfAHitAreCapped) {
    for (int i = 0; i < 5; ++i) {
        Play("SoundLocal/sfx_blade_impact_3");
        Play("SoundLocal/sfx_blade_impact_9");
    }
    // Copies of the first clip stop at two, while all five of the second play. The cap counts what
    // still sounds: after 1.2 s the 1 s clips are over and a new one starts.
    EXPECT_EQ(Playing("sfx_blade_impact_3"), 2);
    EXPECT_EQ(Playing("sfx_blade_impact_9"), 5);
    Wait(1.2);
    Play("SoundLocal/sfx_blade_impact_3");
    EXPECT_EQ(Playing("sfx_blade_impact_3"), 1);
}

TEST_F(SoundManagerTest, WhenASoundIsNotBegun) {
    Play("SoundLocal/button", true);
    Play("SoundLocal/button", true);
    EXPECT_EQ(Playing("button"), 1);
    manager->StopSfx();
    Play("");
    Play("SoundLocal/missing");
    manager->PlaySfx(UISfx::NONE);
    // A single sound asked for while muted is dropped and does not start on unmuting, unlike a
    // loop.
    manager->MuteSound(true);
    Play("SoundLocal/button");
    manager->MuteSound(false);
    bool loading = true;
    manager->isInLoadingScene = [&] { return loading; };
    Play("SoundLocal/button");
    EXPECT_EQ(Playing("button"), 0);
    loading = false;
    Play("SoundLocal/button");
    EXPECT_EQ(Playing("button"), 1);
}

TEST_F(SoundManagerTest, TheSoundsOfABattleWaitForTheEndOfAPause) {
    PutSound("Sounds/storm", 5);
    Play("Sounds/storm");
    Play("SoundLocal/button");
    Wait(0.5);
    manager->HoldBattle(true);
    // A held source still counts as playing. The storm has run 0.5 s of its 5, and the 10 s of
    // pause add nothing: it is at 4.5 s after the next wait and over after the last.
    Wait(10);
    EXPECT_EQ(Playing("storm"), 1);
    EXPECT_EQ(Playing("button"), 0) << "the interface doesn't wait";
    manager->HoldBattle(false);
    Wait(4);
    EXPECT_EQ(Playing("storm"), 1);
    Wait(1);
    EXPECT_EQ(Playing("storm"), 0);
}

TEST_F(SoundManagerTest, ABlowsSoundsThatComeInAPauseWaitToo) {
    auto settings = Assets::Settings<SoundConfig>();
    // The settings object is used by other tests too, so the old values must go back at the end.
    // An ASSERT that fails would leave the test before that; an EXPECT goes on.
    auto before = std::tuple(settings->echoes, settings->togetherWithin);
    settings->echoes = {{0.2f, 0.5f, 1}};
    settings->togetherWithin = 0.1f;
    for (int foe = 0; foe < 2; ++foe) manager->PlayGameSfxAtSpeed(SoundGroup::IMPACT, "SoundLocal/sfx_blade_impact_9");
    manager->HoldBattle(true);
    Play("Sounds/step", false, true);  // its clip was being loaded
    Wait(2);
    // The two blows counted as one. It lasts 1 s and runs out during the pause, while its echo,
    // due after 0.2 s, is kept back. After the pause the echo is still missing at 0.1 s and plays
    // at 0.3 s, next to the looping step.
    EXPECT_EQ(Playing("sfx_blade_impact_9"), 0);
    EXPECT_TRUE(std::ranges::all_of(manager->gameObject->All<AudioSource>(),
                                    [](auto& s) { return !s->IsPlaying() || s->held; }));
    manager->HoldBattle(false);
    Wait(0.1);
    EXPECT_EQ(Playing("sfx_blade_impact_9"), 0) << "an echo keeps its distance";
    Wait(0.2);
    EXPECT_EQ(Playing("sfx_blade_impact_9") + Playing("step"), 2);
    std::tie(settings->echoes, settings->togetherWithin) = before;
}

TEST_F(SoundManagerTest, WhoTurnsSoundOffInAPauseHearsNothingOfTheBattleAfterwards) {
    Play("Sounds/step");
    manager->HoldBattle(true);
    manager->MuteSound(true);
    manager->HoldBattle(false);
    EXPECT_EQ(Playing("step"), 0);
}

TEST_F(SoundManagerTest, WhatIsUnfinishedEndsWithTheScene) {
    Play("Sounds/step");
    Play("SoundLocal/sfx_blade_impact_9", false, true);
    Frame();
    manager->HoldBattle(true);
    Play("SoundLocal/button");
    // Ends the held step and the loop, but lets the single button sound play out.
    manager->StopUnfinished();
    EXPECT_EQ(Playing("step") + Playing("sfx_blade_impact_9"), 0);
    EXPECT_EQ(Playing("button"), 1);
}

TEST_F(SoundManagerTest, LoopsAreSilentWhileSoundIsOff) {
    Play("SoundLocal/button", false, true);
    manager->MuteSound(true);
    EXPECT_EQ(Heard("button"), 0);
    Wait(2);
    manager->MuteSound(false);
    EXPECT_EQ(Heard("button"), 1);
    manager->StopSfx();
    manager->MuteSound(true);
    // A loop begins even while muted, so that unmuting can make it heard.
    Play("SoundLocal/button", false, true);
    EXPECT_EQ(Heard("button"), 0);
    manager->MuteSound(false);
    EXPECT_EQ(Heard("button"), 1) << "what began unheard still goes on";
}

TEST_F(SoundManagerTest, AFullPoolGivesUpItsFirstSound) {
    std::vector<std::string> warnings;
    Callback<LogLine> listen([&](const LogLine& line) {
        if (line.level == LogLevel::Warning) warnings.push_back(line.message);
    });
    LogStream::Lines().Add(listen);
    for (int i = 0; i < 40; ++i) Play("SoundLocal/sfx_blade_impact_9");
    EXPECT_TRUE(warnings.empty());
    // All 40 sources are busy, so this one takes the source of the first sound and leaves 39 of
    // the others.
    Play("SoundLocal/button");
    LogStream::Lines().Remove(listen);
    EXPECT_EQ(Playing("sfx_blade_impact_9"), 39);
    EXPECT_EQ(Playing("button"), 1);
    EXPECT_EQ(warnings,
              std::vector<std::string>{"Audio Source Pool passed limit of 40, stealing sound from first source"});
}

TEST_F(SoundManagerTest, OtherSoundsAreLoadedFirst) {
    int played = 0;
    manager->PlayGameSfx(SoundGroup::FX, "Sounds/step", {}, [&](int number) { played = number; });
    EXPECT_EQ(Playing("step"), 0);
    Frame();
    EXPECT_EQ(Playing("step"), 1);
    Play("Sounds/step");
    // The number handed to the callback stops that one sound; a second one from the same path
    // plays on.
    manager->StopSfx(played);
    Wait(0.3);
    EXPECT_EQ(Playing("step"), 1) << "its like goes on";
    manager->fadeOutSfx("Sounds/step", 0.2f);
    Wait(0.1);
    EXPECT_LT(Heard("step"), 1);
    Wait(0.2);
    EXPECT_EQ(Playing("step"), 0);
    Play("Sounds/step");  // the fade has left no trace on the source
    Wait(0.3);
    EXPECT_EQ(Heard("step"), 1);
}

TEST_F(SoundManagerTest, WhatRepeatsVaries) {
    for (auto name : {"SoundLocal/bite_1", "SoundLocal/bite_2", "SoundLocal/bite_3"}) PutSound(name, 0.3);
    // The pattern stands for bite_1 to bite_3. Six plays give exactly two of each, so the variants
    // are shared out evenly, and the two copies differ in speed. Fading out and the interrupt
    // check treat the three as one sound.
    for (int i = 0; i < 6; ++i) Play("SoundLocal/bite_*3");
    for (auto name : {"bite_1", "bite_2", "bite_3"}) {
        EXPECT_EQ(Playing(name), 2);
        EXPECT_EQ(Speeds(name).size(), 2);
    }
    for (int i = 0; i < 6; ++i) Play("SoundLocal/button");
    EXPECT_EQ(Speeds("button"), std::set<float>{1}) << "a longer one has a tune";
    manager->fadeOutSfx("SoundLocal/bite_*3", 0.1f);
    Wait(0.2);
    const auto bites = [this] { return Playing("bite_1") + Playing("bite_2") + Playing("bite_3"); };
    EXPECT_EQ(bites(), 0);
    for (int i = 0; i < 3; ++i) Play("SoundLocal/bite_*3", true);
    EXPECT_EQ(bites(), 1) << "not while another of them plays";
}

TEST_F(SoundManagerTest, ABlowThatHitsManySoundsAsOneWithEchoes) {
    for (auto name : {"SoundLocal/cut_1", "SoundLocal/cut_2", "SoundLocal/cut_3"}) PutSound(name, 0.5);
    auto cuts = [this] {
        std::vector<float> volumes;
        for (auto& s : manager->gameObject->All<AudioSource>())
            if (s->IsPlaying() && s->clip->name.starts_with("cut_")) volumes.push_back(s->volume);
        return volumes;
    };
    auto settings = Assets::Settings<SoundConfig>();
    auto before = std::pair(settings->togetherWithin, settings->echoes);
    settings->togetherWithin = 0.12f;
    settings->echoes = {{0.05f, 0.5f, 1}};
    // Six cuts in one frame lie within 0.12 s and become one sound, with an echo 0.05 s later at
    // half volume. At a time scale of 0.05 the wait of 0.15 s would be just 0.0075 s, so the echo
    // has to follow unscaled time. The wait also exceeds 0.12 s, which makes the next cut a new
    // blow.
    for (int i = 0; i < 6; ++i)
        manager->PlayGameSfxAtSpeed(SoundGroup::SKILL, "SoundLocal/cut_" + std::to_string(i % 3 + 1));
    EXPECT_EQ(cuts(), std::vector<float>{settings->volume_skill});
    Time::scale = 0.05f;  // the last blow
    Wait(0.15);
    Time::scale = 1;
    EXPECT_EQ(cuts(), (std::vector<float>{settings->volume_skill, settings->volume_skill / 2}));
    manager->PlayGameSfxAtSpeed(SoundGroup::SKILL, "SoundLocal/cut_*3");
    EXPECT_EQ(cuts().size(), 3u) << "the next blow";
    std::tie(settings->togetherWithin, settings->echoes) = before;
}

TEST_F(SoundManagerTest, ManyInARowAreAMelody) {
    PutSound("SoundLocal/soul", 0.5);
    auto settings = Assets::Settings<SoundConfig>();
    auto before = std::pair(settings->run, settings->uiSfxPath);
    settings->run.speeds = {1.1f, 1.3f, 1.5f, 1.7f};
    settings->run.gathered = 4;
    settings->run.pause = 0.1f;
    settings->run.endsAfter = 1;
    // The paths are indexed by the enum's value, so the list is sized to make this sound its last
    // entry.
    settings->uiSfxPath.resize(std::size_t(UISfx::DUNGEON_SOUL_OBTAIN) + 1, "");
    settings->uiSfxPath.back() = "SoundLocal/soul";
    // Twelve requests gathered by fours make three notes, 0.1 s apart and each at the next speed.
    // All are still sounding after 0.3 s because the clip lasts 0.5 s. One more request takes the
    // fourth speed; after 2 s, more than endsAfter, the run starts over at 1.1.
    for (int i = 0; i < 12; ++i) manager->PlayInRun(UISfx::DUNGEON_SOUL_OBTAIN);
    EXPECT_EQ(Speeds("soul"), std::set{1.1f});
    Wait(0.3);
    EXPECT_EQ(Speeds("soul"), (std::set{1.1f, 1.3f, 1.5f}));
    manager->PlayInRun(UISfx::DUNGEON_SOUL_OBTAIN);
    EXPECT_EQ(Speeds("soul").size(), 4u) << "a later one goes on with it";
    Wait(2);
    manager->PlayInRun(UISfx::DUNGEON_SOUL_OBTAIN);
    EXPECT_EQ(Speeds("soul"), std::set{1.1f});
    std::tie(settings->run, settings->uiSfxPath) = before;
}

TEST_F(SoundManagerTest, MusicStepsAsideForBlowsAndMoreForGreatMoments) {
    auto settings = Assets::Settings<SoundConfig>();
    auto before = std::pair(settings->uiSfxPath, settings->greatMoments);
    settings->uiSfxPath = {"", "SoundLocal/button"};
    settings->greatMoments = {UISfx(1)};
    manager->playMusic("Music/a", 1, 0);
    Wait(1);
    manager->PlayGameSfxAtSpeed(SoundGroup::SKILL, "Sounds/step");
    Wait(1);
    // Five seconds of pause must not use up the time for which the music stays low after a blow,
    // so it is still low half a second after the pause.
    for (bool isPaused : {true, false}) {
        manager->HoldBattle(isPaused);
        Wait(isPaused ? 5 : 0.5);
        EXPECT_FLOAT_EQ(Heard("a"), settings->share_fight);
    }
    manager->PlaySfx(UISfx(1));  // lasts a second
    Wait(0.5);
    EXPECT_FLOAT_EQ(Heard("a"), settings->share_greatMoment);
    Wait(3);
    EXPECT_FLOAT_EQ(Heard("a"), 1);
    manager->MuteSound(true);
    manager->PlaySfx(UISfx(1));
    Wait(0.5);
    EXPECT_FLOAT_EQ(Heard("a"), 1) << "for what nobody hears";
    std::tie(settings->uiSfxPath, settings->greatMoments) = before;
}

TEST_F(SoundManagerTest, ACalmTuneFollowsTheLastNoteOfAFightsEnd) {
    app::Service::Set<SoundManager>(manager);
    auto settings = Assets::Settings<SoundConfig>();
    auto before = std::tuple(settings->bgmPath, settings->uiSfxPath, settings->greatMoments);
    // Every entry gets the same tune, so it doesn't matter which scene's music is chosen.
    settings->bgmPath.assign(std::size_t(MusicScene::MENU_MEMORYSHARD) + 1, "Music/b");
    settings->uiSfxPath = {"", "SoundLocal/lament"};
    settings->greatMoments = {UISfx(1)};
    PutSound("SoundLocal/lament", 3);
    manager->playMusic("Music/a", 1, 0);
    Wait(1);
    for (float stars : {0.0f, 2.0f}) {
        RestAfterFight();
        manager->PlaySfx(UISfx(1));
        Wait(stars);
        // In the second round the 3 s lament is played again at 2 s, so it ends at 5 s and not at
        // 3 s. At 4 s there must still be silence, and at 5.5 s the calm tune is heard.
        if (stars > 0) manager->PlaySfx(UISfx(1));
        Wait(2);
        EXPECT_LT(Heard("a") + Heard("b"), 0.01f);
        Wait(1.5);
        EXPECT_GT(Heard("b"), 0.01f);
    }
    // Coroutines and the service entry must not outlast the manager, which the fixture destroys
    // next.
    app::VORNCoroutiner::StopAllCoroutine();
    app::Service::Unset<SoundManager>();
    std::tie(settings->bgmPath, settings->uiSfxPath, settings->greatMoments) = before;
}

TEST_F(SoundManagerTest, MusicFadesInAndAnotherTuneTakesOver) {
    manager->playMusic("Music/a", 0.8f, 1);
    Wait(0.5);
    EXPECT_GT(Heard("a"), 0);
    EXPECT_LT(Heard("a"), 0.4f);
    Wait(1);
    EXPECT_FLOAT_EQ(Heard("a"), 0.8f);
    manager->playMusic("Music/a", 0.8f, 1);  // goes on
    Wait(0.2);
    EXPECT_FLOAT_EQ(Heard("a"), 0.8f);
    EXPECT_EQ(Playing("a"), 1);

    manager->playMusic("Music/b", 0.8f, 1);
    Frame();
    EXPECT_EQ(Playing("a"), 0);
    Wait(1.5);
    EXPECT_FLOAT_EQ(Heard("b"), 0.8f);

    Scenes::Load("Empty");
    // A change of scene must neither stop the music nor alter its volume.
    Wait(0.2);
    EXPECT_FLOAT_EQ(Heard("b"), 0.8f);

    manager->stopMusic();
    EXPECT_EQ(Playing("b"), 0);
    manager->ReplayMusic();
    EXPECT_FLOAT_EQ(Heard("b"), 0.8f);
}

TEST_F(SoundManagerTest, ATuneLeftAShortWhileAgoGoesOnButABossesBeginsAnew) {
    auto settings = Assets::Settings<SoundConfig>();
    auto before = settings->bossBgmPath;
    settings->bossBgmPath[""] = "Music/b";
    auto position = [this](std::string_view name) {
        for (auto& s : manager->gameObject->All<AudioSource>())
            if (s->IsPlaying() && s->clip->name == name) return s->Position();
        return -1.0;
    };
    for (auto tune : {"Music/a", "Music/b", "Music/a"}) {
        manager->playMusic(tune, 1, 0);
        Wait(5);
    }
    // The first tune was left at 5 s and goes on from there, so 5 more make 10. The boss tune also
    // played 5 s before but starts at zero again. After 700 s the place in the first tune is
    // forgotten as well.
    EXPECT_NEAR(position("a"), 10, 0.3);
    manager->playMusic("Music/b", 1, 0);
    Wait(5);
    EXPECT_NEAR(position("b"), 5, 0.3);
    Wait(700);
    manager->playMusic("Music/a", 1, 0);
    Wait(5);
    EXPECT_NEAR(position("a"), 5, 0.3) << "left too long ago";
    settings->bossBgmPath = before;
}

TEST_F(SoundManagerTest, TheLastRequestDecides) {
    manager->playMusic("Music/a", 1, 0);
    Wait(1);
    manager->playMusic("Music/b", 1, 0);  // still to be loaded, while the first is at hand
    manager->playMusic("Music/a", 1, 0);
    Wait(1);
    EXPECT_EQ(Heard("a"), 1);
    EXPECT_EQ(Playing("b"), 0);
    // Stopping must also cancel a tune that is still being loaded, or it would begin later.
    manager->playMusic("Music/c", 1, 0);
    manager->stopMusic();
    Wait(1);
    EXPECT_EQ(Playing("c"), 0);
}

TEST_F(SoundManagerTest, MusicAskedForAgainWhileItFadesReachesItsFullVolume) {
    manager->playMusic("Music/a", 0.8f, 0);
    Wait(1);
    manager->fadeOutMusic(1);
    Wait(0.5);
    EXPECT_LT(Heard("a"), 0.6f);
    // Asking again has to end the running fade, which would otherwise pull the volume down to
    // zero.
    manager->playMusic("Music/a", 0.8f, 0);
    Wait(1);
    EXPECT_FLOAT_EQ(Heard("a"), 0.8f);
    EXPECT_EQ(Playing("a"), 1);
}

TEST_F(SoundManagerTest, UnmutingBringsBackWhatWasAskedFor) {
    auto settings = Assets::Settings<SoundConfig>();
    auto before = std::pair(settings->bgmPath, settings->ambiencePath);
    settings->bgmPath = {"Music/a", "Music/b"};
    settings->ambiencePath = {"Music/c"};
    manager->PlayAmbience(Ambience::MAP_1);
    // A request without a path leaves the running ambience alone.
    manager->PlayAmbience(Ambience::NONE);  // has no path
    EXPECT_FLOAT_EQ(Heard("c"), settings->volume_ambience);
    manager->MuteMusic(true);
    // Asked for while muted, the tune is remembered in place of an earlier one and is heard at
    // full volume as soon as music is unmuted.
    manager->playMusic(MusicScene::WORLDMAP);
    Wait(1);
    EXPECT_EQ(Heard("b") + Heard("c"), 0);
    manager->MuteMusic(false);
    EXPECT_FLOAT_EQ(Heard("b"), settings->volume_bgm);
    EXPECT_FLOAT_EQ(Heard("c"), settings->volume_ambience);

    manager->CacheBgmAndAmbience();
    manager->playMusic(MusicScene::MAIN);
    Wait(1);
    EXPECT_GT(Heard("a"), 0);
    manager->ReplayBgmAndAmbience();
    Wait(1);
    EXPECT_GT(Heard("b"), 0);
    std::tie(settings->bgmPath, settings->ambiencePath) = before;
}

TEST(SoundConfig, NamesASoundForEachUse) {
    auto settings = Assets::Settings<SoundConfig>();
    EXPECT_EQ(settings->GetUISfxPath(UISfx::ARENA_WIN_LOOP), "SoundLocal/UI/arena_win_loop");
    EXPECT_EQ(settings->GetUISfxPath(UISfx(99)), "");
    EXPECT_EQ(settings->GetAmbiencePath(Ambience::NONE), "");
    EXPECT_EQ(settings->GetVolume(UISfx::BTN_CANCEL), settings->volume_button);
    EXPECT_EQ(settings->GetVolume(UISfx::TICK), settings->volume_fx);
    EXPECT_EQ(settings->GetVolume(SoundGroup(99)), 1);

    // The checks above need just the settings; those below look for the sound files themselves.
    if (!Assets::Exists("SoundLocal/UI/tick")) GTEST_SKIP() << "the resources have not been made";
    for (auto use : EnumMembers<UISfx>() | std::views::drop(1))  // NONE
        for (auto& path : SoundManager::Variants(settings->GetUISfxPath(use)))
            EXPECT_TRUE(Assets::Exists(path)) << path;
    for (int i = 0; i <= int(MusicScene::MAP_5); ++i)
        EXPECT_EQ(Assets::Exists(settings->GetMusicPath(MusicScene(i))), MusicScene(i) != MusicScene::NONE) << i;
    for (int i = 0; i < int(Ambience::NONE); ++i)
        EXPECT_TRUE(Assets::Exists(settings->GetAmbiencePath(Ambience(i)))) << i;
    std::set<std::string> tunes;
    for (int boss : {0, 1100, 2100, 3100, 4100, 4200, 2000001}) {
        EXPECT_TRUE(Assets::Exists(settings->GetBossMusicPath(boss))) << boss;
        // The second value of insert is false when the tune is already in the set, so two bosses
        // sharing one are noticed. A boss with no entry, like 9100, gets the tune of number 0.
        EXPECT_TRUE(tunes.insert(settings->GetBossMusicPath(boss)).second) << boss << " has another's tune";
    }
    EXPECT_EQ(settings->GetBossMusicPath(9100), settings->GetBossMusicPath(0));
}
