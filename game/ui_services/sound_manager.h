#pragma once
#include "engine/io/audio.h"
#include "engine/scene/tween.h"
#include <functional>

namespace ui_services {

using engine::AudioClip;
using engine::AudioSource;
using engine::Ref;

ENUM(MusicScene, MAIN = 0, WORLDMAP, MAP_1, MAP_2, MAP_3, MENU_MEMORYSHARD, MEMORYSHARD_DROP_IN_COMBAT, NONE,
     CHALLENGE_MAP, BLOODYTOWER, CHARACTER_SELETION, ARENA, RAID, MAP_4, DAILY_CHALLENGE, MAP_5)
ENUM(Ambience, MAP_1 = 0, MAP_2, MAP_3, MAP_4, MAP_5, NONE)
ENUM(SoundGroup, NORMAL_ATTACK = 0, SKILL, IMPACT, BGM, BUTTON, FX, AMBIENCE, COMPANION)
ENUM(UISfx, NONE = 0, BTN_TOUCH, SHOP_CHEST_DRAW_SINGLE, SHOP_CHEST_DRAW_PACK, SHOP_CHEST_REVEAL_ITEM,
     SHOP_CHEST_REVEAL_HIGH_GRADE_ITEM, SHOW_POPUP, HIDE_POPUP, POPUP_LEVEL_UP, NOTIFY_UNLOCK_ACHIEVEMENT, TICK,
     NOTIFY_REWARD, EQUIP_WEAPON, EQUIP_ARMOR, EQUIP_ACCESSORY, UNEQUIP_WEAPON, UNEQUIP_ARMOR, UNEQUIP_ACCESSORY,
     EQUIPMENT_ENHANCE, EQUIPMENT_SELL, SKILL_REJECT, INVEST_SKILL, DUNGEON_START, DUNGEON_LEVELUP, DUNGEON_LOSE,
     DUNGEON_STAR, BTN_CANCEL, DUNGEON_UPDATE_LIST_OBJECTIVE, DUNGEON_COMPLETE_OBJECTIVE, DUNGEON_DROP_ACCESSORY,
     DUNGEON_SOUL_OBTAIN, CLOCK_TICK, RESURRECTION, DUNGEON_LEVEL_PROGRESS, DUNGEON_DROP_WEAPON, DUNGEON_DROP_ARMOR,
     HP_POTION, DUNGEON_WIN, BEHIT_IMMUNE, TEXT_RUN, CHAT_BOX_SHAKE, MEMORYSHARD_PICTURE_APPEAR_IN_COMBAT,
     MEMORYSHARD_PICUTRE_APPEAR_OUT_COMBAT, DUNGEON_ITEM_PICKUP, DODGE, DAMAGE_BLOCKED, HP_RECOVERY, COMBINE_RUNE,
     SELL_RUNE, DISASSEMBLE_RUNE, EQUIP_RUNE, UNEQUIP_RUNE, ARENA_WIN, ARENA_WIN_RANKUP, ARENA_WIN_STAR_LIGHTUP,
     ARENA_WIN_NEW_STAR_APPEAR, ARENA_LOSE, ARENA_LOSE_DROP_STAR, ARENA_LOSE_DOWN_RANK, ARENA_START_NEW_SESON,
     ARENA_BATTLE_START, ARENA_WIN_LOOP, GOOD_NEWS, EQUIPMENT_AWAKEN, BOSS_ENTERS)

// How a further sound of a kind follows the first.
class SoundEcho {
    RECORD(SoundEcho)
    FIELD(float, delay) = 0;  // seconds
    FIELD(float, share) = 1;  // of the volume
    FIELD(float, speed) = 1;
};

// How equal sounds follow each other, as souls that arrive.
class SoundRun {
    RECORD(SoundRun)
    FIELD(std::vector<float>, speeds);  // of its notes, up and down again
    FIELD(int, gathered) = 1;           // so many sounds that come together make one note
    FIELD(float, pause) = 0;            // seconds from one note to the next
    FIELD(float, endsAfter) = 0;        // a sound that comes later begins anew
};

// When a fighter cries who is hit. Hit again and again, as a boss is, he does so ever less often.
class SoundCries {
    RECORD(SoundCries)
    FIELD(float, firstPause) = 0.7f;  // seconds
    FIELD(float, growth) = 1.35f;     // from one pause to the next
    FIELD(float, longestPause) = 2.4f;
    FIELD(float, recovery) = 2;      // without a hit after the last pause
    FIELD(float, heavyBlow) = 0.1f;  // a share of all his health: at such a blow he cries as if it were the first
};

// Which sounds and tunes the game takes, and how loud each group is.
class SoundConfig : public engine::Object {
    RECORD(SoundConfig)
    FIELD(std::vector<std::string>, uiSfxPath);  // by UISfx, and so on
    FIELD(std::vector<std::string>, bgmPath);
    FIELD(std::vector<std::string>, ambiencePath);
    FIELD(engine::OrderedMap<std::string>, bossBgmPath);  // by the boss's group; "" is for all others
    FIELD(std::vector<UISfx>, greatMoments);              // music and ambience step aside for these
    FIELD(float, share_greatMoment) = 1;                  // what is left of music and ambience meanwhile
    FIELD(float, share_fight) = 1;                        // what is left of music and ambience while blows fall
    FIELD(float, togetherWithin) = 0;                     // seconds in which variants of one sound are one event
    FIELD(std::vector<SoundEcho>, echoes);  // what is heard of the second, the third …; no more than these
    FIELD(float, flurryWithin) = 0;         // seconds from one such event to the next, which then has no echoes
    FIELD(SoundRun, run);
    FIELD(SoundCries, cries);
    FIELD(float, volume_normalAttack) = 1;
    FIELD(float, volume_skill) = 1;
    FIELD(float, volume_impact) = 1;  // of what a blow meets
    FIELD(float, volume_bgm) = 1;
    FIELD(float, volume_button) = 1;
    FIELD(float, volume_fx) = 1;
    FIELD(float, volume_ambience) = 1;
    FIELD(float, volume_companion) = 1;  // of another hero at one's side, and of an opponent's cries in a duel

    std::string GetMusicPath(MusicScene scene) const { return At(bgmPath, int(scene)); }
    std::string GetBossMusicPath(int groupId) const;
    std::string GetAmbiencePath(Ambience ambience) const { return At(ambiencePath, int(ambience)); }
    std::string GetUISfxPath(UISfx sfx) const { return At(uiSfxPath, int(sfx)); }
    float GetVolume(SoundGroup group) const;
    float GetVolume(UISfx sfx) const;

private:
    static std::string At(const std::vector<std::string>& paths, int i) {
        return i >= 0 && i < int(paths.size()) ? paths[std::size_t(i)] : std::string();
    }
};

// On a popup: the sound with which it opens.
class CustomSound : public engine::Component {
    RECORD(CustomSound, engine::Component)
    FIELD(UISfx, sfx) = UISfx::NONE;
};

// On a button: the sound of a tap.
class ClickSound : public engine::Component {
    RECORD(ClickSound, engine::Component)
    FIELD(UISfx, sfx) = UISfx::BTN_TOUCH;
};

// How a sound effect is played.
struct SfxManner {
    bool loop = false;
    bool checkInterrupt = false;  // not while it is playing
    float speed = 1;
};

// Everything the player hears. It lives on an object of its own through all scenes.
class SoundManager : public engine::Component {
    RECORD(SoundManager, engine::Component)
    using Played = engine::Callback<int>;  // with its number

    // Sound effects. Those below "SoundLocal" sound at once, all others when their clip has been loaded. Short ones
    // vary a little in speed. Of "Sounds/bite_*3", bite_1 to bite_3 take turns. Sounds of a battle that come
    // together are heard as one and its echoes.
    void PlaySfx(UISfx sfx, SfxManner manner = {});
    void PlaySfx(const std::string& path, float volume, SfxManner manner = {}, Played callback = {});
    void PlayGameSfx(SoundGroup group, const std::string& path, SfxManner manner = {}, Played callback = {});
    void PlayGameSfxAtSpeed(SoundGroup group, const std::string& path, float speed = 1) {
        PlayGameSfx(group, path, {.speed = speed});
    }
    void PlayInRun(UISfx sfx);                                 // many of it in a row are a melody
    void fadeOutSfx(const std::string& path, float time = 0);  // 0 means fadeTime, as in all that follows
    void StopSfx(UISfx sfx);
    void StopSfx(const Ref<AudioClip>& clip);
    void StopSfx(int number, float time = 0.2f);  // that one alone, softly
    void StopSfx();
    void StopUnfinished();  // loops, and what a pause holds: nothing else may be left to end them
    bool SfxIsPlaying(const Ref<AudioClip>& clip) const;
    std::vector<Ref<AudioSource>> GetAudioSourcesPlayClip(const Ref<AudioClip>& clip) const;

    // Music. Another tune ends the present one at once and fades in; one that is already playing goes on, and so does
    // one that was left a short while ago, unless it is a boss's.
    void playMusic(MusicScene scene, float time = 0);
    void playMusic(const std::string& path, float time = 0);
    void playMusic(std::string path, float volume, float time);
    void stopMusic();
    void ReplayMusic() { currentMusicAudioSource->SetEnabled(true); }
    void fadeOutMusic(float time = 0);
    void StepAside(float seconds);  // as long as a great moment lasts, music and ambience are softer
    float GreatMomentLeft() const { return greatMomentLeft; }

    void PlayAmbience(Ambience ambience);
    void StopAmbience() { sourcePlayAmbience->SetEnabled(false); }
    void ReplayAmbience() { sourcePlayAmbience->SetEnabled(true); }

    // For a change that will be taken back.
    void CacheBgmAndAmbience() {
        cachedMusicScene = curMusicScene;
        cachedAmbience = curAmbience;
    }
    void ReplayBgmAndAmbience();
    void ClearCacheBgmAndAmbience() {
        curMusicScene = MusicScene::NONE;
        curAmbience = Ambience::NONE;
    }

    // Muted music, ambience and loops run on unheard. Other muted sound effects are not begun; those already playing go
    // on.
    void MuteMusic(bool on) {
        muteMusic = on;
        ApplyMute();
    }
    void MuteSound(bool on) {
        muteSfx = on;
        ApplyMute();
    }
    void HoldBattle(bool on);  // in a pause its sounds wait, and then go on; those of the interface don't
    bool IsSoundMuted() const { return muteSfx; }
    void Suspend() {  // all but the ambience
        suspended = true;
        ApplyMute();
    }
    void Continue() {
        suspended = false;
        ApplyMute();
    }

    static std::vector<std::string> Variants(const std::string& path);

    static constexpr int audioPoolSize = 40;
    float fadeTime = 0.5f;
    float delayPlay = 0;  // before new music starts
    MusicScene curMusicScene = MusicScene::NONE, cachedMusicScene = MusicScene::NONE;
    Ambience curAmbience = Ambience::NONE, cachedAmbience = Ambience::NONE;
    std::function<bool()> isInLoadingScene;  // no sound effect begins while it says so

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct Company {
        double since = -1;
        std::size_t count = 0;
        bool hasEchoes = true;
    };
    const Company& Join(const std::string& path);
    engine::Routine WaitInBattle(float seconds);
    engine::Routine PlayEcho(SoundEcho echo, std::string path, float volume, float speed, Played callback);
    float NextNote();
    engine::Routine PlayNote(float delay, UISfx sfx, float speed);
    std::string NextVariant(const std::string& path);
    float NextSpeed(const AudioClip& clip);
    void WithClip(const std::string& path, engine::Callback<Ref<AudioClip>> use);
    int PlayClip(const Ref<AudioClip>& clip, float volume, SfxManner manner);
    engine::Routine StartMusic(Ref<AudioClip> clip, float volume, float time, int request);
    void Begin(const Ref<AudioSource>& source, const Ref<AudioClip>& clip);
    void BeginTune(const Ref<AudioSource>& source, const Ref<AudioClip>& clip);
    void NoteTune(const AudioSource& source);
    void Fade(const Ref<AudioSource>& source, float to, float time, engine::Easing easing, engine::Callback<> end = {});
    void FadeOut(const Ref<AudioSource>& source, float time);
    void EndFades(const Ref<AudioSource>& source);
    void ApplyMute();
    bool IsMuted(const AudioSource& effect) const;

    std::vector<Ref<AudioSource>> audioSourcePool;
    std::unordered_map<const AudioSource*, int> numbers;  // of what each of them played last
    int played = 0;
    Ref<AudioSource> musicAudioSourceA, musicAudioSourceB, currentMusicAudioSource, sourcePlayAmbience;
    std::vector<Ref<engine::Motion>> fades;
    std::unordered_map<std::string, std::size_t> turns;  // how often a sound has been played
    std::unordered_map<std::string, Company> companies;  // by what variants have in common
    struct Tune {
        double position = 0, heardAt = -1;
    };
    std::unordered_map<std::string, Tune> tunes;  // by path
    struct {
        double next = 0;
        int unheard = 0;
        std::size_t notes = 0;
    } run;
    float greatMomentLeft = 0, fightLeft = 0;  // seconds
    int musicRequest = 0;
    bool muteMusic = false, muteSfx = false, suspended = false, battleIsHeld = false;
};

}
