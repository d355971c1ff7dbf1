/*
 * Plays the sound effects, music and ambience of the game from sources that all sit on one lasting
 * object. An effect goes from its group or UISfx to a path and a volume, through the rules for
 * echoes or runs, to a clip, and at last to a source of the pool, where muting, loading scenes and
 * limits can still turn it away. Music has two sources and a request number, with which a later
 * call overrules one that is still loading or waiting. OnFrame softens music and ambience during
 * fights and great moments, and notes where each tune is, so that it can go on from there.
 */
#include "game/ui_services/sound_manager.h"
#include "engine/core/log.h"
#include "engine/io/mixer.h"
#include "engine/ui/touch.h"
#include "game/app/service.h"

namespace ui_services {

using namespace engine;

static Registered<SoundConfig> config;
static Registered<CustomSound> customSound;
static Registered<ClickSound> clickSound;
static Registered<SoundManager> soundManager;

static SoundConfig& Config() { return *Assets::Settings<SoundConfig>(); }

static bool IsOfBattle(const AudioClip& clip) { return !clip.sound->name.starts_with("SoundLocal"); }
// Looks at all values of the map, so the tune kept under "" for the other groups counts as a
// boss's too.
static bool IsOfBoss(const std::string& tune) {
    for (auto& [group, path] : Config().bossBgmPath)
        if (path == tune) return true;
    return false;
}
// By name, so two references to the same clip from separate loads are equal. An empty reference
// equals nothing, not even another empty one.
static bool SameName(const Ref<AudioClip>& a, const Ref<AudioClip>& b) { return a && b && a->name == b->name; }

// How many copies of a clip may sound at once; the many hits of a fight would fill the pool.
static int Cap(const std::string& name) {
    static const std::unordered_map<std::string, int> caps = [] {
        std::unordered_map<std::string, int> all;
        for (int i : {1, 2, 3, 4, 5, 6, 7, 8, 10}) all["sfx_blade_impact_" + std::to_string(i)] = 2;
        for (int i = 1; i <= 7; ++i) all["vfx_max_hurt-" + std::to_string(i)] = 1;
        return all;
    }();
    auto found = caps.find(name);
    // One more than the pool has sources, a number that copies can never reach: no limit.
    return found == caps.end() ? SoundManager::audioPoolSize + 1 : found->second;
}

std::string SoundConfig::GetBossMusicPath(int groupId) const {
    auto* path = bossBgmPath.Find(std::to_string(groupId));
    // Without an entry for the group or for "", the path is empty, and WithClip does nothing with
    // that.
    if (!path) path = bossBgmPath.Find("");
    return path ? *path : std::string();
}
float SoundConfig::GetVolume(SoundGroup group) const {
    switch (group) {
        case SoundGroup::NORMAL_ATTACK: return volume_normalAttack;
        case SoundGroup::SKILL: return volume_skill;
        case SoundGroup::IMPACT: return volume_impact;
        case SoundGroup::BGM: return volume_bgm;
        case SoundGroup::BUTTON: return volume_button;
        case SoundGroup::FX: return volume_fx;
        case SoundGroup::AMBIENCE: return volume_ambience;
        case SoundGroup::COMPANION: return volume_companion;
    }
    return 1;
}
float SoundConfig::GetVolume(UISfx sfx) const {
    return sfx == UISfx::BTN_TOUCH || sfx == UISfx::BTN_CANCEL ? volume_button : volume_fx;
}

void SoundManager::OnCreate() {
    gameObject->KeepThroughScenes();
    for (auto* source : {&musicAudioSourceA, &musicAudioSourceB, &sourcePlayAmbience}) {
        *source = gameObject->Add<AudioSource>();
        (*source)->loop = true;
    }
    currentMusicAudioSource = musicAudioSourceA;
    for (int i = 0; i < audioPoolSize; ++i) audioSourcePool.push_back(gameObject->Add<AudioSource>());
    // Before the button does its work, which may be to load a scene: then no sound begins any more.
    Touches::onClick.Add(this, [this](const Ref<GameObject>& clicked) {
        if (auto sound = clicked ? clicked->Get<ClickSound>() : Ref<ClickSound>()) PlaySfx(sound->sfx);
    });
}

// Music and ambience step aside at once and come back slowly.
void SoundManager::OnFrame() {
    constexpr float leave = 0.2f, comeBack = 2;  // seconds for all of the volume
    const float passed = Time::RealDelta();
    // With effects muted there is nothing to make room for. A great moment goes before a fight.
    const float wanted = muteSfx               ? 1
                         : greatMomentLeft > 0 ? Config().share_greatMoment
                         : fightLeft > 0       ? Config().share_fight
                                               : 1;
    // These may fall below zero without harm, as StepAside takes the larger value and a new blow
    // sets its own.
    greatMomentLeft -= passed;
    if (!battleIsHeld) fightLeft -= passed;
    for (auto& source : {musicAudioSourceA, musicAudioSourceB}) NoteTune(*source);
    // The share moves towards the wanted one, but no further than the two limits. In a frame of
    // 0.02 seconds it can fall by 0.1 and rise by 0.01, so from 1 to 0.4 takes six frames, and the
    // way back sixty.
    for (auto& source : {musicAudioSourceA, musicAudioSourceB, sourcePlayAmbience})
        source->share = std::clamp(wanted, source->share - passed / leave, source->share + passed / comeBack);
}

// For a path with "SoundLocal" in it, `use` runs before this returns; for others it runs once the
// clip is there. On an empty path or a failed load it is never called, so a caller can't count on
// hearing back.
void SoundManager::WithClip(const std::string& path, Callback<Ref<AudioClip>> use) {
    if (path.empty()) return;
    if (path.find("SoundLocal") != path.npos) {
        if (auto clip = Assets::Load<AudioClip>(path)) use(clip);
        else LogError("Load sound: there is no {}", path);
    } else
        Assets::LoadInBackground<AudioClip>(
            path,
            Callback<Ref<AudioClip>>(this,
                                     [use](const Ref<AudioClip>& clip) {
                                         if (clip) use(clip);
                                     }),
            [path](const std::string& error) { LogError("Load sound: {} {}", path, error); });
}

// ---- Sound effects

std::vector<std::string> SoundManager::Variants(const std::string& path) {
    const auto star = path.find('*');
    if (star == path.npos) return {path};
    std::vector<std::string> all;
    for (int i = 1; i <= std::atoi(&path[star + 1]); ++i) all.push_back(path.substr(0, star) + std::to_string(i));
    return all;
}
std::string SoundManager::NextVariant(const std::string& path) {
    const auto all = Variants(path);
    // The turn is counted by the path with its star: "bite_*3" gives bite_1, bite_2, bite_3 and
    // then bite_1 again.
    return all.size() < 2 ? path : all[turns[path]++ % all.size()];
}

// What is longer has a tune in it, which must fit the music.
float SoundManager::NextSpeed(const AudioClip& clip) {
    constexpr float longest = 0.7f, speeds[] = {1, 0.96f, 1.03f, 0.98f, 1.05f};
    // Each clip goes through the five speeds in order by its own count, so a short sound doesn't
    // repeat its pitch at once.
    return clip.Length() > longest ? 1 : speeds[turns[clip.name]++ % std::size(speeds)];
}

void SoundManager::PlaySfx(UISfx sfx, SfxManner manner) {
    if (sfx == UISfx::NONE) return;
    const auto path = Config().GetUISfxPath(sfx);
    // The clip is loaded at once here because its length is needed: 3 seconds at speed 1.5 soften
    // the music for 2.
    if (std::ranges::count(Config().greatMoments, sfx))
        if (auto clip = Assets::Load<AudioClip>(path)) StepAside(clip->Length() / manner.speed);
    PlaySfx(path, Config().GetVolume(sfx), manner);
}
void SoundManager::PlayGameSfx(SoundGroup group, const std::string& path, SfxManner manner, Played callback) {
    constexpr float pause = 2;  // a longer one ends a fight
    // Only these two groups mark a fight; each such sound, even one that is then dropped, sets the
    // time back to the full pause.
    if (group == SoundGroup::SKILL || group == SoundGroup::COMPANION) fightLeft = pause;
    const float volume = Config().GetVolume(group);
    if (manner.loop || manner.checkInterrupt) return PlaySfx(path, volume, manner, std::move(callback));
    const auto& company = Join(path);
    const auto& echoes = Config().echoes;
    // The first sounds in full, the second takes echoes[0], the third echoes[1]. With two echoes a
    // fourth is dropped, and its callback isn't called.
    if (company.count == 1) PlaySfx(path, volume, manner, std::move(callback));
    else if (company.hasEchoes && company.count - 2 < echoes.size())
        StartTask(PlayEcho(echoes[company.count - 2], path, volume, manner.speed, std::move(callback)));
}

// Its kind may have just begun, as when one blow hits several. In a flurry, only its blows are heard.
const SoundManager::Company& SoundManager::Join(const std::string& path) {
    // Trailing digits, stars and dashes are cut off, so "bite_1" and "bite_*3" both belong to
    // "bite".
    auto& company = companies[path.substr(0, path.find_last_not_of("0123456789*_-") + 1)];
    const double now = Time::Real();
    const double pause = now - company.since;
    // Time is counted from the first sound of the event, not from the latest. With togetherWithin
    // 0.1 and flurryWithin 0.5, sounds at 0 and 0.05 seconds are a blow and its echo; one at 0.3
    // begins a new event, but without echoes.
    if (pause >= Config().togetherWithin) company = {now, 0, pause >= Config().flurryWithin};
    ++company.count;
    return company;
}
// In real time: the last blow, which nearly stops the game, has its echoes too. Only a pause holds them up.
Routine SoundManager::WaitInBattle(float seconds) {
    for (; seconds > 0; seconds -= battleIsHeld ? 0 : Time::RealDelta()) co_yield NextFrame{};
}
// Path and callback are taken by value, as the routine outlives the call that started it. Muting
// and the limits are checked when the echo is due, not now.
Routine SoundManager::PlayEcho(SoundEcho echo, std::string path, float volume, float speed, Played callback) {
    co_yield WaitInBattle(echo.delay);
    PlaySfx(path, volume * echo.share, {.speed = speed * echo.speed}, std::move(callback));
}

void SoundManager::PlayInRun(UISfx sfx) {
    const SoundRun& tuning = Config().run;
    const double now = Time::Real();
    // `run.next` is the earliest time for another note. Once it has passed, the next sound is
    // heard whatever was being gathered; after endsAfter more, the melody starts from its first
    // note.
    if (now >= run.next) run.unheard = 0;
    if (now >= run.next + tuning.endsAfter) run.notes = 0;
    // With gathered at 3, one sound makes a note and the two after it are swallowed, unless the
    // pause ends before.
    if (run.unheard-- > 0) return;
    run.unheard = tuning.gathered - 1;
    // Notes queue up: with a pause of 0.1 and gathered at 1, three sounds at second 5 are due at
    // 5, 5.1 and 5.2.
    const double at = std::max(now, run.next);
    run.next = at + tuning.pause;
    StartTask(PlayNote(float(at - now), sfx, NextNote()));
}
float SoundManager::NextNote() {
    const auto& speeds = Config().run.speeds;
    // A single speed would make the period below zero long, and the remainder impossible.
    if (speeds.size() < 2) return 1;
    const auto top = speeds.size() - 1;
    // Up and down without doubling the ends: four speeds have a period of 6 and give 0, 1, 2, 3,
    // 2, 1, and then 0 again.
    const auto step = run.notes++ % (2 * top);
    return speeds[step <= top ? step : 2 * top - step];
}
Routine SoundManager::PlayNote(float delay, UISfx sfx, float speed) {
    co_yield WaitInBattle(delay);
    PlaySfx(sfx, {.speed = speed});
}

void SoundManager::PlaySfx(const std::string& path, float volume, SfxManner manner, Played callback) {
    auto sounds = [this](const std::string& variant) { return SfxIsPlaying(Assets::Load<AudioClip>(variant)); };
    // One variant that is still playing blocks them all, and this is asked before a turn is used
    // up. A path without a star is checked in PlayClip alone.
    if (manner.checkInterrupt && path.find('*') != path.npos && std::ranges::any_of(Variants(path), sounds)) return;
    WithClip(NextVariant(path), [=, this](const Ref<AudioClip>& clip) { callback(PlayClip(clip, volume, manner)); });
}

// Returns the number of the sound, from 1 up, or 0 if it wasn't begun. A muted loop is begun all
// the same, so that it can be heard when the sound is turned on again.
int SoundManager::PlayClip(const Ref<AudioClip>& clip, float volume, SfxManner manner) {
    if ((muteSfx && !manner.loop) || (isInLoadingScene && isInLoadingScene())) return 0;
    int same = 0;
    Ref<AudioSource> free;
    for (auto& source : audioSourcePool) {
        if (!source->IsPlaying()) {
            if (!free) free = source;
        } else if (SameName(source->clip, clip)) ++same;
    }
    if (same >= (manner.checkInterrupt ? 1 : Cap(clip->name))) return 0;
    if (!free) {
        LogWarning("Audio Source Pool passed limit of {}, stealing sound from first source", audioPoolSize);
        free = audioSourcePool[0];
    }
    // A fade left from the last sound would go on changing the volume and might stop the new one.
    EndFades(free);
    free->volume = volume;
    free->loop = manner.loop;
    // Must come after `loop` is set, as IsMuted reads it.
    free->mute = IsMuted(*free);
    free->held = battleIsHeld && IsOfBattle(*clip);
    free->pitch = manner.loop || manner.speed != 1 ? manner.speed : NextSpeed(*clip);
    Begin(free, clip);
    // Replaces the number of whatever the source played before, so an old number can't stop the
    // new sound.
    return numbers[&*free] = ++played;
}

void SoundManager::fadeOutSfx(const std::string& path, float time) {
    for (auto& variant : Variants(path))
        for (auto& source : GetAudioSourcesPlayClip(Assets::Load<AudioClip>(variant))) FadeOut(source, time);
}
void SoundManager::StopSfx(UISfx sfx) {
    WithClip(Config().GetUISfxPath(sfx), [this](const Ref<AudioClip>& clip) { StopSfx(clip); });
}
void SoundManager::StopSfx(const Ref<AudioClip>& clip) {
    for (auto& source : GetAudioSourcesPlayClip(clip)) source->Stop();
}
void SoundManager::StopSfx(int number, float time) {
    // The 0 of a sound that wasn't begun stops nothing: a source has 0 only before its first
    // sound, when it isn't playing.
    for (auto& source : audioSourcePool)
        if (numbers[&*source] == number && source->IsPlaying()) FadeOut(source, time);
}
void SoundManager::StopSfx() {
    for (auto& source : audioSourcePool) source->Stop();
}
void SoundManager::StopUnfinished() {
    for (auto& source : audioSourcePool)
        if (source->loop || source->held) source->Stop();
}
void SoundManager::HoldBattle(bool on) {
    battleIsHeld = on;
    for (auto& source : audioSourcePool) {
        if (source->held && !on && muteSfx && !source->loop) source->Stop();  // turned off in the pause
        // IsPlaying is asked first because a source that was never used has no clip to look at.
        source->held = on && source->IsPlaying() && IsOfBattle(*source->clip);
    }
}
bool SoundManager::SfxIsPlaying(const Ref<AudioClip>& clip) const {
    return std::ranges::any_of(GetAudioSourcesPlayClip(clip), [](auto& source) { return source->IsPlaying(); });
}
// A source keeps its clip after the sound has ended, so what is found here may be silent;
// SfxIsPlaying asks further.
std::vector<Ref<AudioSource>> SoundManager::GetAudioSourcesPlayClip(const Ref<AudioClip>& clip) const {
    std::vector<Ref<AudioSource>> found;
    for (auto& source : audioSourcePool)
        if (SameName(source->clip, clip)) found.push_back(source);
    return found;
}

// ---- Music and ambience

void SoundManager::playMusic(MusicScene scene, float time) {
    curMusicScene = scene;
    playMusic(Config().GetMusicPath(scene), time);
}
void SoundManager::playMusic(const std::string& path, float time) { playMusic(path, Config().volume_bgm, time); }
void SoundManager::playMusic(std::string path, float volume, float time) {
    // Callers may name the file with its ending: "theme.mp3" is loaded as "theme".
    for (std::string_view ending : {".wav", ".mp3"})
        for (std::size_t at; (at = path.find(ending)) != path.npos;) path.erase(at, ending.size());
    // The number goes up with the call, not when the clip arrives. So even a call with an empty
    // path drops music that is still on its way, while the present tune plays on.
    WithClip(path, [=, this, request = ++musicRequest](const Ref<AudioClip>& clip) {
        if (request != musicRequest) return;  // a later one was loaded sooner
        if (currentMusicAudioSource->IsPlaying() && !SameName(currentMusicAudioSource->clip, clip))
            currentMusicAudioSource->SetEnabled(false);
        StartTask(StartMusic(clip, volume, time, request));
    });
}
void SoundManager::stopMusic() {
    // Calls off music that is still loading or waiting out delayPlay, which would otherwise start
    // after the stop.
    ++musicRequest;
    currentMusicAudioSource->SetEnabled(false);
}
void SoundManager::fadeOutMusic(float time) {
    ++musicRequest;
    FadeOut(currentMusicAudioSource, time);
}
void SoundManager::StepAside(float seconds) { greatMomentLeft = std::max(greatMomentLeft, seconds); }

Routine SoundManager::StartMusic(Ref<AudioClip> clip, float volume, float time, int request) {
    co_yield Seconds{delayPlay};
    // Asked again, since a stop or another tune may have come during the delay.
    if (request != musicRequest) co_return;
    // A reference to the member: assigning `other` to it below makes that source the current one
    // for all other methods.
    auto& current = currentMusicAudioSource;
    auto& other = current == musicAudioSourceA ? musicAudioSourceB : musicAudioSourceA;
    if (!current->IsPlaying()) {
        current->volume = 0;
        BeginTune(current, clip);
    } else if (!SameName(current->clip, clip)) {
        // 0 stands for fadeTime here, so the old tune fades out while the other source fades in.
        FadeOut(current, 0);
        if (!other->IsPlaying() || !SameName(other->clip, clip)) {
            other->volume = 0;
            BeginTune(other, clip);
        }
        current = other;
    }
    // Starts from the present volume, so a tune that is already playing only glides to the new one
    // and isn't begun again.
    Fade(current, volume, time, Easing::CubicIn);
}

void SoundManager::Begin(const Ref<AudioSource>& source, const Ref<AudioClip>& clip) {
    // The clip must be in place first, because a source that was switched off starts with it on
    // being enabled.
    source->clip = clip;
    if (source->Enabled()) source->Play();
    else source->SetEnabled(true);
}

void SoundManager::NoteTune(const AudioSource& source) {
    // Written in every frame while the tune plays, so the last entry tells where and when it was
    // left.
    if (source.IsPlaying()) tunes[source.clip->sound->name] = {source.Position(), Time::Real()};
}
void SoundManager::BeginTune(const Ref<AudioSource>& source, const Ref<AudioClip>& clip) {
    constexpr double shortWhile = 600;  // seconds; a dungeon takes less
    Begin(source, clip);
    const std::string& path = clip->sound->name;
    // A tune never heard has heardAt at -1 and starts from the beginning, as a boss's does. A
    // position of 130 in a clip of 60 seconds goes on at 10.
    const auto& left = tunes[path];
    if (left.heardAt >= 0 && Time::Real() - left.heardAt < shortWhile && !IsOfBoss(path))
        source->Play(std::fmod(left.position, double(clip->Length())));
}

void SoundManager::Fade(const Ref<AudioSource>& source, float to, float time, Easing easing, Callback<> end) {
    // Only one fade at a time may move a source's volume.
    EndFades(source);
    fades.push_back(Motion::Start(
        source, source->volume, to, time > 0 ? time : fadeTime, easing,
        [source](float volume) { source->volume = volume; }, std::move(end)));
}
void SoundManager::FadeOut(const Ref<AudioSource>& source, float time) {
    if (source && source->clip) Fade(source, 0, time, Easing::Linear, [source] { source->Stop(); });
}
void SoundManager::EndFades(const Ref<AudioSource>& source) {
    // Ends the fades of this source and also clears out finished ones of others; nowhere else does
    // the list get shorter.
    std::erase_if(fades, [&](auto& fade) {
        if (fade->Target() == source) fade->Kill();
        return !fade->Running();
    });
}

void SoundManager::PlayAmbience(Ambience ambience) {
    curAmbience = ambience;
    auto path = Config().GetAmbiencePath(ambience);
    auto clip = path.empty() ? Ref<AudioClip>() : Assets::Load<AudioClip>(path);
    // Without a clip the present ambience plays on, though curAmbience already names the new one.
    if (!clip) return;
    sourcePlayAmbience->volume = Config().volume_ambience;
    Begin(sourcePlayAmbience, clip);
}

void SoundManager::ReplayBgmAndAmbience() {
    if (cachedMusicScene != MusicScene::NONE) playMusic(cachedMusicScene, fadeTime);
    if (cachedAmbience != Ambience::NONE) PlayAmbience(cachedAmbience);
}

void SoundManager::ApplyMute() {
    // Suspending silences music and effects but not the ambience, which follows muteMusic alone.
    // Effects that aren't loops are silenced only by suspending, so one under way when effects are
    // muted is heard to its end.
    musicAudioSourceA->mute = musicAudioSourceB->mute = muteMusic || suspended;
    sourcePlayAmbience->mute = muteMusic;
    for (auto& source : audioSourcePool) source->mute = IsMuted(*source);
}
bool SoundManager::IsMuted(const AudioSource& effect) const { return suspended || (effect.loop && muteSfx); }

}
