#pragma once
#include "engine/scene/scene.h"
#include "game/battle/world/entity.h"
#include "game/ui_services/sound_manager.h"

namespace battle {

class CharacterEvent;

// All entries of a state sound when it is entered, but for these: of "JumpFall", "Die" and "BeHit" one at random, of
// "Landing" the first, and those of "Run" in turn. "Struck" is what the fighter is made of, heard with each blow.
struct SoundEffectConfig {
    RECORD(SoundEffectConfig)
    FIELD(int, frame) = 0;  // of delay, 30 a second
    FIELD(std::string, stateName);
    FIELD(std::string, soundClipPath);
    FIELD(int, intervalInFrames) = 0;  // between two footsteps
    FIELD(int, order) = 0;             // among the footsteps
};

// A line in a list of sound files.
struct SoundQuickSaveData {
    std::string fileName, description;
};

// On a character: the sounds of its action states.
class SoundEffectFollowCharacterState : public Component {
    RECORD(SoundEffectFollowCharacterState, Component)
    FIELD(std::vector<SoundEffectConfig>, soundEffectConfigs);

    std::vector<SoundEffectConfig> FindSoundEffectConfigs(std::string_view stateName) const;
    const SoundEffectConfig& FindSoundEffectConfig(const std::string& stateName) const;  // raises

    // The drawn one of some sounds, or the next if that was their last one: none is heard twice in a row.
    static const std::string& Choose(const std::vector<SoundEffectConfig>& sounds, int drawn);

    ui_services::SoundGroup group = ui_services::SoundGroup::FX;  // of his cries when he is hit
    float criedAt = -1;                                           // by a hit
    float cryPause = 0;                                           // hits that come sooner wring no further cry from him
    float healingUntil = 0;                                       // what heals him sooner is heard as one
};

// Plays those sounds: hears of landings, and is to be told of each change of state.
class SoundEffectsPlayer : public RegionObject {
public:
    SoundEffectsPlayer(const Ref<SoundEffectFollowCharacterState>& config, const Ref<CharacterEvent>& characterEvent);
    void ChangeConfigTo(const Ref<SoundEffectFollowCharacterState>& newConfig);  // the landing stays as it was
    void ReturnToOriginalConfig() { ChangeConfigTo(originalConfig); }
    void OnStateTransition(std::string oldStateName, std::string newStateName, bool resume);

private:
    void Follow(const std::string& from, const std::string& to, bool resume);
    void OnLanding();
    void PlayAnyOf(std::string_view stateName);
    void StartFootsteps();
    Routine Footsteps(std::vector<SoundEffectConfig> steps, int cycle);
    void OnFootstep(int number) { footstep = number; }
    void StopFootsteps();

    Ref<SoundEffectFollowCharacterState> config, originalConfig;
    int footstep = 0;                  // the number of the last one's sound
    int cycles = 0, runningCycle = 0;  // 0: no footsteps
    std::size_t footsteps = 0;         // of all runs
    bool isRunState = false;
};

class SoundEffectsPlayerComponent : public IComponent {
public:
    explicit SoundEffectsPlayerComponent(const Ref<SoundEffectsPlayer>& player) : player(player) {}
    Ref<SoundEffectsPlayer> player;
};

}
