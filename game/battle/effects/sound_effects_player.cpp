/*
 * Turns a character's state changes and landings into sounds, using the entries of a configuration
 * that can be swapped. Most sounds are handed to a coroutine that waits out their delay in frames.
 * Footsteps have a coroutine of their own for each run, which goes on while its cycle number is
 * still the running one. Landings come through the character's event and use the original
 * configuration throughout.
 */
#include "game/battle/effects/sound_effects_player.h"
#include "engine/core/guard.h"
#include "engine/render/clips.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/battle/battle_utils.h"
#include "game/battle/status/character_events.h"
#include "game/battle/terms/state_name.h"

namespace battle {

using ui_services::SoundGroup;
using ui_services::SoundManager;

static Registered<SoundEffectFollowCharacterState> registered;

std::vector<SoundEffectConfig> SoundEffectFollowCharacterState::FindSoundEffectConfigs(
    std::string_view stateName) const {
    std::vector<SoundEffectConfig> found;
    for (auto& entry : soundEffectConfigs)
        if (entry.stateName == stateName) found.push_back(entry);
    return found;
}

const SoundEffectConfig& SoundEffectFollowCharacterState::FindSoundEffectConfig(const std::string& stateName) const {
    for (auto& entry : soundEffectConfigs)
        if (entry.stateName == stateName) return entry;
    Raise(ErrorKind::MissingKey, "Cannot find Sound effect config for state name: " + stateName);
}

const std::string& SoundEffectFollowCharacterState::Choose(const std::vector<SoundEffectConfig>& sounds, int drawn) {
    // Shared by all characters, so two with the same first clip also share the memory of what was
    // heard last.
    static std::unordered_map<std::string, int> latest;  // by the first of them
    int& last = latest.try_emplace(sounds[0].soundClipPath, -1).first->second;
    // Of three sounds, drawing 2 after 2 gives (2 + 1) % 3 = 0. A single sound does repeat, as 1 %
    // 1 is 0 again. The list must not be empty, and drawn has to lie within it.
    last = drawn == last ? (drawn + 1) % int(sounds.size()) : drawn;
    return sounds[std::size_t(last)].soundClipPath;
}

static void Sound(const std::string& path, SoundManager::Played played = {}) {
    if (auto& sounds = app::Service::Get<SoundManager>(); sounds && !path.empty())
        sounds->PlayGameSfx(SoundGroup::FX, path, {}, std::move(played));
}

// The path is taken by value because the coroutine outlives the caller's string. At 30 frames a
// second, frame 15 sounds after half a second.
static Routine SoundLater(int frame, std::string path) {
    co_yield Seconds{float(frame) / Clip::frameRate};
    Sound(path);
}

static void PlaySound(int frame, const std::string& path) {
    if (!path.empty()) app::VORNCoroutiner::StartCoroutine(SoundLater(frame, path));
}

SoundEffectsPlayer::SoundEffectsPlayer(const Ref<SoundEffectFollowCharacterState>& config,
                                       const Ref<CharacterEvent>& characterEvent)
    : config(config), originalConfig(config) {
    characterEvent->ListenToFallEnd({this, &SoundEffectsPlayer::OnLanding});
}

void SoundEffectsPlayer::ChangeConfigTo(const Ref<SoundEffectFollowCharacterState>& newConfig) {
    config = newConfig;
    StopFootsteps();
    // StopFootsteps has just cleared runningCycle, so isRunState has to tell whether steps are due
    // from the new configuration.
    if (isRunState) StartFootsteps();
}

void SoundEffectsPlayer::OnLanding() {
    auto landings = originalConfig->FindSoundEffectConfigs("Landing");
    if (!landings.empty()) PlaySound(landings[0].frame, landings[0].soundClipPath);
}

void SoundEffectsPlayer::OnStateTransition(std::string oldStateName, std::string newStateName, bool resume) {
    Guard(LogLevel::Error, [&] { Follow(oldStateName, newStateName, resume); });
}

void SoundEffectsPlayer::Follow(const std::string& from, const std::string& to, bool resume) {
    bool fromGround = from == StateName::RUN || from == StateName::IDLE || from == StateName::DASH;
    // A fall sounds only when it begins from the ground and is not a resumed state; a jump that
    // turns into a fall stays silent here.
    if (to == StateName::JUMP_FALL && fromGround && !resume) PlayAnyOf(to);
    if (to == StateName::DIE) {
        PlayAnyOf(to);
        StopFootsteps();
    }
    if (to == StateName::RUN && !runningCycle) {
        StartFootsteps();
        isRunState = true;
    }
    if (from == StateName::RUN && runningCycle) {
        StopFootsteps();
        isRunState = false;
    }
    // These states have been dealt with above. Leaving RUN also ends here, so the entries of the
    // state that follows a run are not played.
    if (from == StateName::RUN || to == StateName::RUN || to == StateName::JUMP_FALL || to == StateName::DIE) return;
    for (auto& entry : config->soundEffectConfigs)
        if (entry.stateName == to) PlaySound(entry.frame, entry.soundClipPath);
}

// Draws even when there is nothing to choose from: the number of draws is part of the battle.
void SoundEffectsPlayer::PlayAnyOf(std::string_view stateName) {
    auto entries = config->FindSoundEffectConfigs(stateName);
    const int drawn = BattleUtils::RandomRangeInteger(0, int(entries.size()));
    // The delay is given as 0, so the chosen entry's own frame does not count.
    if (!entries.empty()) PlaySound(0, SoundEffectFollowCharacterState::Choose(entries, drawn));
}

// ---- Footsteps

void SoundEffectsPlayer::StartFootsteps() {
    static constexpr std::size_t longestCycle = 3;
    // Set before the check for entries, so a run without sounds still counts as running. The
    // number is new for each run, which keeps an older coroutine from taking this run for its own.
    runningCycle = ++cycles;
    auto steps = config->FindSoundEffectConfigs(StateName::RUN);
    if (steps.empty()) return;
    // Sorted before the cut, so the three lowest orders remain; entries of equal order keep their
    // place in the list.
    std::stable_sort(steps.begin(), steps.end(), [](auto& a, auto& b) { return a.order < b.order; });
    steps.resize(std::min(steps.size(), longestCycle));
    // The counter is not reset between runs: with three steps and a count of 4, the next run
    // begins with the second sound.
    PlaySound(0, steps[footsteps++ % steps.size()].soundClipPath);
    app::VORNCoroutiner::StartCoroutine(Footsteps(std::move(steps), runningCycle));
}

Routine SoundEffectsPlayer::Footsteps(std::vector<SoundEffectConfig> steps, int cycle) {
    co_yield Seconds{0};
    while (true) {
        // The first entry's interval serves for all steps: 10 frames make a third of a second.
        co_yield Seconds{float(steps[0].intervalInFrames) / Clip::frameRate};
        // After StopFootsteps the running cycle is 0, which no coroutine carries, since the
        // numbers begin at 1.
        if (!GetLife()->alive || cycle != runningCycle) co_return;
        if (!config || !config->gameObject->Active()) co_return;  // taken off the field while running
        // The sound's number comes back through OnFootstep, so that StopFootsteps can cut it off.
        Sound(steps[footsteps++ % steps.size()].soundClipPath, {this, &SoundEffectsPlayer::OnFootstep});
    }
}

void SoundEffectsPlayer::StopFootsteps() {
    // The coroutine is not ended here; it notices the change when its present wait is over and
    // returns without another step.
    runningCycle = 0;
    if (auto& sounds = app::Service::Get<SoundManager>(); sounds && footstep) sounds->StopSfx(footstep);
}

}
