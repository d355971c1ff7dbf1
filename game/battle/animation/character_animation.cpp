/*
 * Plays a character's clips on a ClipPlayer and tells listeners when the moments of a move come. A
 * Play method starts its clip and may add timers, which Update counts down and fires, so Update
 * must be called in each step. The timers hold fixed seconds and don't follow the clip: pausing,
 * changing speed or starting another clip neither moves nor cancels them. SwitchTo sets the base
 * speed of each clip, and lent bonuses are added on top.
 */
#include "game/battle/animation/character_animation.h"
#include "engine/core/text.h"
#include "game/app/coroutiner.h"

namespace battle {

using enum AnimationMoment;

static Registered<AnimationTimeScale> registered;

static constexpr float shortFade = 0.1f;

// ---- Any clip player

float AnimationMethods::CurrentAnimationSpeed(const Ref<ClipPlayer>& animation) {
    auto current = animation->First();
    return current ? current->speed : 0;
}

void AnimationMethods::SetCurrentAnimationSpeed(const Ref<ClipPlayer>& animation, float speed) {
    if (auto current = animation->First()) current->speed = speed;
}

void AnimationMethods::SetAnimationSpeed(const Ref<ClipPlayer>& animation, std::string_view animationName,
                                         float speed) {
    if (auto state = animation->Find(animationName)) state->speed = speed;
}

std::string AnimationMethods::CurrentAnimationName(const Ref<ClipPlayer>& animation) {
    auto current = animation->First();
    return current ? current->name : "";
}

// Cuts a name at its first hyphen and trims it, so "Run - x" gives "Run". Without a hyphen, find
// returns npos and the whole name is kept.
std::string_view AnimationMethods::SourceName(std::string_view name) { return Trim(name.substr(0, name.find('-'))); }

// Sets the speeds once, at the start. Without a clip player on the same object there is nothing to
// do, and the component turns itself off.
void AnimationTimeScale::OnStart() {
    auto animation = Get<ClipPlayer>();
    if (!animation) return SetEnabled(false);
    for (auto& state : animation->States()) state->speed = speed;
}

// A queued copy counts as its clip, or a landing would wait behind a queued "Fall_Loop" for ever.
static bool PlaysAnyOf(const Ref<ClipPlayer>& animation, std::initializer_list<std::string_view> names) {
    for (auto& state : animation->States())
        if (state->Playing() && std::find(names.begin(), names.end(), state->clip->name) != names.end()) return true;
    return false;
}

static void RestoreAuthoredSpeeds(const Ref<ClipPlayer>& animation) {
    // On the first switch there is no earlier player to restore.
    if (!animation) return;
    for (auto& state : animation->States()) state->speed = state->clip->speed;
}

// ---- Models and their speeds

CharacterAnimation::CharacterAnimation(const Ref<ClipPlayer>& animation, AnimationScales scaleTimeByAnimationName)
    : originalAnimation(animation), originalScaleTimeByAnimationName(std::move(scaleTimeByAnimationName)) {
    GoBackToOriginalAnimation();
}

void CharacterAnimation::SwitchTo(const Ref<ClipPlayer>& other, const AnimationScales& scaleTimeByAnimationName) {
    // The pause belongs to the character, not to the player. The old one is resumed before the
    // swap and the new one paused after it, because both calls act on the current member.
    const bool isPaused = animation && !animation->Enabled();
    if (isPaused) UnpauseAnimation();
    RestoreAuthoredSpeeds(animation);
    animation = other;
    if (isPaused) PauseAnimation();
    // The factors below multiply the speed in place, so they must start from the clip's own.
    // Otherwise a factor of 1.5 would make 2.25 on a second switch to the same player.
    RestoreAuthoredSpeeds(animation);
    for (auto& [name, factor] : scaleTimeByAnimationName) {
        auto state = animation->Find(name);
        if (!state) Raise(ErrorKind::MissingKey, "Not found animation of name '" + name + "'");
        state->speed *= factor;
    }
    // Only origin is overwritten, so a bonus lent before the switch carries over to the clip of
    // the same name. With origin 1.5 and bonus 0.2 the clip runs at 1.8.
    for (auto& state : animation->States()) {
        speedByAnimationName[state->name].origin = state->speed;
        SetSpeed(*state, state->speed);
    }
}

// What is lent to a clip comes on top of each speed that it is given.
void CharacterAnimation::SetSpeed(ClipState& state, float speed) const {
    // Looked up by clip name and not by state name, so a queued copy finds the bonus of its clip.
    auto* ratio = speedByAnimationName.Find(state.clip->name);
    state.speed = speed + (ratio ? ratio->origin * ratio->bonus : 0);
}

void CharacterAnimation::AdjustAnimationSpeed(const std::string& animationName, float bonus) {
    auto* ratio = speedByAnimationName.Find(animationName);
    if (!ratio) return;
    ratio->bonus += bonus;
    // Adds just the new share, which keeps a speed set in the meantime. At origin 2 a bonus of
    // 0.25 adds 0.5, and -0.25 takes it off again. The stored sum serves later calls of SetSpeed.
    if (auto state = animation->Find(animationName)) state->speed += ratio->origin * bonus;
}

void CharacterAnimation::AdjustCurrentAnimationSpeed(float speed) {
    for (auto& state : animation->States())
        if (state->Playing()) SetSpeed(*state, speed);
}

void CharacterAnimation::AdjustAllAnimationSpeed(float speed) {
    for (auto& state : animation->States()) SetSpeed(*state, speed);
}

void CharacterAnimation::SetTimeScale(float) {}

// Reads the speed of the current clip, since SetTimeScale keeps nothing here. Without a clip it
// answers 1, the normal speed.
float CharacterAnimation::GetTimeScale() const {
    auto current = animation->First();
    return current ? current->speed : 1;
}

// Each playing clip gets its own timer, at a thirtieth of a second per frame: 6 frames hold it for
// 0.2 s.
void CharacterAnimation::Freeze(int frame) {
    for (auto& state : animation->States()) {
        if (!state->Playing()) continue;
        state->speed = 0;
        timerActions.emplace_back(float(frame) * 0.033333335f, Callback<>([this, state] { Thaw(state); }));
    }
}

// Searches again by name, because the player may have been switched during the freeze. The clip
// goes back to its origin speed plus bonus, not to the speed it had just before.
void CharacterAnimation::Thaw(const Ref<ClipState>& frozen) {
    auto* ratio = speedByAnimationName.Find(frozen->clip->name);
    auto state = animation->Find(frozen->name);
    if (ratio && state) SetSpeed(*state, ratio->origin);
}

void CharacterAnimation::PauseAnimation() { animation->SetEnabled(false); }
void CharacterAnimation::UnpauseAnimation() { animation->SetEnabled(true); }

// ---- Moments

void CharacterAnimation::Schedule(AnimationMoment moment, float seconds) {
    timerActions.emplace_back(seconds, Callback<>([this, moment] { Listeners(moment)(); }));
}

void CharacterAnimation::Update(float deltaTime) {
    // Goes by index because a listener may start another move, which adds timers and would
    // invalidate iterators. Timers added this way are already updated in the same pass. Finished
    // ones are erased only after the loop.
    for (std::size_t i = 0; i < timerActions.size(); ++i) timerActions[i].Update(deltaTime);
    std::erase_if(timerActions, [](auto& timer) { return timer.IsDone(); });
}

// Runs as a coroutine and not through timerActions, so Update has no part in it. The character may
// be gone after the wait, hence the check of its life before the listeners are called.
Routine CharacterAnimation::EndSpawn() {
    co_yield Seconds{1.2f};
    if (!GetLife()->alive || Listeners(SpawnAnimationEnd).Empty()) co_return;
    Log("end");
    Listeners(SpawnAnimationEnd)();
}

// ---- Moving about

void CharacterAnimation::PlaySpawn() {
    app::VORNCoroutiner::StartCoroutine(EndSpawn());
    // Written straight to the state and not through SetSpeed, so neither the model's factor nor a
    // lent bonus has a part in it.
    AnimationMethods::SetAnimationSpeed(animation, "Spawn", 0.5833333f);
    animation->Play("Spawn");
    Log("{} {}", animation->DefaultName(), ToText(animation->Playing()));
}

// The four named clips give way at once. Any other clip that is playing, such as an attack, goes
// on, and Idle waits behind it in the queue.
void CharacterAnimation::PlayIdle() {
    if (PlaysAnyOf(animation, {"Run", "Fall_Loop", "Stun", "Shackle"})) animation->CrossFade("Idle", 0.2f);
    else if (!animation->Playing()) animation->Play("Idle");
    else animation->Queue("Idle");
}

void CharacterAnimation::PlayRun() {
    // After these two attacks the run cuts in without a fade.
    if (PlaysAnyOf(animation, {"JumpAttack2", "Attack4"})) animation->Play("Run");
    else animation->CrossFade("Run", shortFade);
}

void CharacterAnimation::PlayDash() {
    Schedule(DashBrakeBegin, 0.5f);
    // Stopped first, so that a dash during a dash starts over.
    if (animation->Playing("Dash")) animation->Stop("Dash");
    animation->CrossFade("Dash", shortFade);
}

void CharacterAnimation::PlayJump(int skippedFrames) {
    // That is 7 frames at 30 a second. The timer runs its full length however many frames are
    // skipped.
    Schedule(JumpAnimationEnd, 0.23333333f);
    // Set before the fade so that the clip comes in at the later frame: 3 skipped frames start it
    // at 0.1 s.
    if (auto jump = animation->Find("Idle_Jump")) jump->time = float(skippedFrames) / Clip::frameRate;
    animation->CrossFade("Idle_Jump", shortFade);
}

void CharacterAnimation::PlayJumpFall() {
    Schedule(JumpFallAnimationEnd, 0.3f);
    animation->CrossFade("Jump_Fall", shortFade);
}

void CharacterAnimation::PlayJump2() { animation->Play("Jump2"); }
void CharacterAnimation::PlayJumpLoop() { animation->Play("Jump_Loop"); }
void CharacterAnimation::PlayFallLoop() { animation->CrossFade("Fall_Loop", shortFade); }
void CharacterAnimation::PlayFallIdle() { animation->Play("Fall_Idle"); }

// ---- Being struck

void CharacterAnimation::PlayBeHit() {
    Schedule(BeHitAnimationEnd, 0.167f);
    // A second hit during the first restarts the clip. Stop without a name halts everything that
    // plays, not just this clip.
    if (animation->Playing("BeHit")) animation->Stop();
    animation->Play("BeHit");
}

void CharacterAnimation::PlayDie() {
    // Called at once and not by a timer. Since the clip starts afterwards, Die takes over from
    // whatever a listener plays.
    Listeners(DieAnimationStart)();
    animation->Play("Die");
}

void CharacterAnimation::PlayKnockdown() {
    animation->Stop();
    animation->Play("Knockdown");
}

void CharacterAnimation::PlayStun() { animation->CrossFade("Stun", shortFade); }
void CharacterAnimation::PlayShackle() { animation->Play("Shackle"); }

// ---- Attacks

void CharacterAnimation::ScheduleAttack(AnimationMoment damageDealingFrame, std::array<float, 3> seconds) {
    for (int i = 0; i < 3; ++i) Schedule(AnimationMoment(int(damageDealingFrame) + i), seconds[std::size_t(i)]);
}

// This attack has no moment for the end of its active frames, so ScheduleAttack would run past its
// two values into those of the jump attack.
void CharacterAnimation::PlayDashAttack1() {
    Schedule(DashAttack1AnimationEnd, 1.1f);
    Schedule(DashAttack1DamageDealingFrame, 0.36666667f);
    animation->Play("DashAttack");
}

void CharacterAnimation::PlayJumpAttack1() {
    ScheduleAttack(JumpAttack1DamageDealingFrame, {0.36666667f, 0.6f, 1.1f});
    animation->Play("JumpAttack1");
}

void CharacterAnimation::PlayJumpAttack2() { animation->Play("JumpAttack2"); }

void CharacterAnimation::PlayComboAttack1() {
    ScheduleAttack(ComboAttack1DamageDealingFrame, {0.33333334f, 0.6f, 1.1f});
    // Coming from the fourth attack the chain begins again with a hard cut, and from Attack1
    // itself the clip is restarted. From anything else it is faded in.
    if (animation->Playing("Attack4")) {
        animation->Play("Attack1");
    } else if (animation->Playing("Attack1")) {
        animation->Stop("Attack1");
        animation->Play("Attack1");
    } else {
        animation->CrossFade("Attack1", shortFade);
    }
}

void CharacterAnimation::PlayComboAttack2() {
    ScheduleAttack(ComboAttack2DamageDealingFrame, {0.2f, 0.46666667f, 0.8f});
    if (animation->Playing("Attack2")) animation->Stop("Attack2");
    animation->Play("Attack2");
}

void CharacterAnimation::PlayComboAttack3() {
    ScheduleAttack(ComboAttack3DamageDealingFrame, {0.26666668f, 0.33333334f, 0.933f});
    animation->Play("Attack3");
}

void CharacterAnimation::PlayComboAttack4() {
    ScheduleAttack(ComboAttack4DamageDealingFrame, {0.5f, 1.1333333f, 1.133f});
    animation->Play("Attack4");
}

// Everything is stopped first, so nothing blends into the skill, and the same skill used twice in
// a row starts over.
void CharacterAnimation::PlaySkill(const std::string& name) {
    animation->Stop();
    animation->Play(name);
}

void Character2Animation::PlaySkill(const std::string& name) {
    // After a SwitchTo the original player may no longer be the current one, and the Stop in the
    // base method wouldn't reach it.
    if (name == "Skill1") originalAnimation->Stop();
    CharacterAnimation::PlaySkill(name);
}

// Plays without the Stop that PlaySkill does first, and passes by an override of it.
void CharacterAnimation::PlayTier1Skill1() { animation->Play("Skill1"); }
void CharacterAnimation::PlayTier1Skill3() { PlaySkill("Skill3"); }

// ---- By name and frame

void CharacterAnimation::PlayWildcardAnimation(const std::string& aniName) { animation->Play(aniName); }

// The copy is a state of its own with its own speed. It takes over that of the first state whose
// name is contained in the copy's name, so that factors and bonuses hold for it too.
void CharacterAnimation::QueueAnimation(const std::string& animationName) {
    auto copy = animation->Queue(animationName);
    if (!copy) return;
    for (auto& state : animation->States()) {
        if (copy->name.find(state->name) == std::string::npos) continue;
        copy->speed = state->speed;
        return;
    }
}

// Moves on from the present position, while JumpToFrame sets it from the start of the clip: 3
// frames add 0.1 s here and mean the time 0.1 s there.
void CharacterAnimation::SkipFramesOfCurrentPlayingAnimation(int frames) {
    if (auto current = animation->First()) current->time += float(frames) / Clip::frameRate;
}

void CharacterAnimation::JumpToFrame(int frame) {
    auto current = animation->First();
    if (!current) return;
    current->time = float(frame) / Clip::frameRate;
    Log("jump to frame {} of animation {} time {}", frame, current->name, ToText(current->time));
}

// An unknown name is logged and gives 0, so a caller that waits for this long goes on at once.
float CharacterAnimation::Duration(const std::string& name) const {
    if (auto state = animation->Find(name)) return state->Length();
    LogError("Cannot find animation with name '{}'", name);
    return 0;
}

std::string CharacterAnimation::CurrentAnimationName() const {
    return AnimationMethods::CurrentAnimationName(animation);
}

// Gives the names of states, not of clips, so a queued copy that plays appears under its own name.
std::vector<std::string> CharacterAnimation::CurrentAnimationNames() const {
    std::vector<std::string> names;
    for (auto& state : animation->States())
        if (state->Playing()) names.push_back(state->name);
    return names;
}

}
