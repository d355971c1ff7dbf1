#include "engine/core/log.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"

namespace engine {

// ---- The clip player

bool ClipState::IsOver() const {
    return wrap == WrapMode::Once && (speed > 0 ? time >= Length() : speed < 0 && time <= 0);
}

const std::vector<Ref<ClipState>>& ClipPlayer::States() {
    if (known != clips) {
        known = clips;
        states.clear();
        if (clips)
            for (auto& clip : clips->clips) {
                auto state = Make<ClipState>();
                state->clip = clip;
                state->name = clip->name;
                state->speed = clip->speed;
                state->wrap = clip->wrap;
                states.push_back(state);
            }
    }
    return states;
}

Ref<ClipState> ClipPlayer::Find(std::string_view name) {
    for (auto& state : States())
        if (state->name == name) return state;
    return {};
}

Ref<ClipState> ClipPlayer::Wanted(std::string_view name) {
    auto state = Find(name);
    if (!state) LogError("{} has no clip \"{}\"", gameObject ? gameObject->name : "a player", name);
    return state;
}

Ref<ClipState> ClipPlayer::First() {
    for (auto& state : States())
        if (state->playing) return state;
    return {};
}
bool ClipPlayer::Playing() const {
    return std::any_of(states.begin(), states.end(), [](auto& s) { return s->playing; });
}
bool ClipPlayer::Playing(std::string_view name) {
    auto state = Find(name);
    return state && state->playing;
}
std::string ClipPlayer::DefaultName() {
    return !defaultClip.empty() ? defaultClip : States().empty() ? "" : states[0]->name;
}

void ClipPlayer::Begin(ClipState& state) {
    if (state.playing) return;
    state.playing = state.fresh = true;
    state.weight = 0;
    state.fading = 0;
}
void ClipPlayer::End(ClipState& state) {
    state.playing = false;
    state.time = state.weight = state.fading = 0;
}
void ClipPlayer::DropQueued() {
    std::erase_if(states, [](auto& s) { return s->queued && !s->playing; });
}

void ClipPlayer::OnStart() {
    if (playAutomatically && !Playing()) Play();
}
void ClipPlayer::Play() {
    if (!States().empty()) Play(DefaultName());
}

void ClipPlayer::Play(std::string_view name) {
    auto state = Wanted(name);
    if (!state) return;
    if (!state->playing || state->weight < 1) Soften(softening);
    for (auto& other : states)
        if (other != state) End(*other);
    DropQueued();
    Begin(*state);
    state->weight = 1;
    state->fading = 0;
}

void ClipPlayer::CrossFade(std::string_view name, float seconds) {
    auto state = Wanted(name);
    if (!state) return;
    if (seconds <= 0 || !Playing()) {  // nothing to fade from but the pose that stands
        bool began = !state->playing;
        Begin(*state);
        state->weight = 1;
        state->fading = 0;
        for (auto& other : states)
            if (other != state && other->playing) End(*other);
        if (began) Soften(std::max(seconds, softening));
        return;
    }
    Begin(*state);
    state->fading = 1 / seconds;
    for (auto& other : states)
        if (other != state && other->playing) other->fading = -std::max(other->weight, 0.01f) / seconds;
}

Ref<ClipState> ClipPlayer::Queue(std::string_view name, float fade) {
    auto source = Wanted(name);
    if (!source) return {};
    auto copy = Make<ClipState>();
    copy->clip = source->clip;
    copy->name = source->name + "-Queued";
    copy->speed = source->speed;
    copy->wrap = source->wrap;
    copy->queued = true;
    copy->fadeIn = fade;
    states.push_back(copy);
    return copy;
}

void ClipPlayer::Stop() {
    for (auto& state : States()) End(*state);
    std::erase_if(states, [](auto& s) { return s->queued; });
}
void ClipPlayer::Stop(std::string_view name) {
    if (auto state = Find(name)) End(*state);
    std::erase_if(states, [&](auto& s) { return s->queued && s->name == name; });
}

void ClipPlayer::Advance(float seconds) {
    States();
    for (std::size_t i = 0; i < states.size(); ++i) {  // what the clips tell may start and stop others
        if (!states[i]->playing) continue;
        const Ref<ClipState> state = states[i];
        Fade(*state, seconds);
        if (state->playing) MoveOn(*state, seconds);
        if (state->playing && state->IsOver()) Finish(*state);
    }
    std::erase_if(states, [](auto& s) { return s->queued && s->begun && !s->playing; });
    if (!Playing()) BeginQueued();
}

void ClipPlayer::Fade(ClipState& state, float seconds) {
    state.weight = std::clamp(state.weight + state.fading * seconds, 0.0f, 1.0f);
    if (state.weight == 0 && state.fading < 0) End(state);
}

void ClipPlayer::MoveOn(ClipState& state, float seconds) {
    float from = state.time, length = state.Length();
    if (!std::exchange(state.fresh, false)) state.time += seconds * state.speed;
    if (state.wrap == WrapMode::Loop && length > 0 && (state.time >= length || state.time < 0)) {
        if (state.speed > 0) Tell(*state.clip, from, length);
        from = 0;
        state.time = std::fmod(state.time, length);
        if (state.time < 0) state.time += length;
    }
    if (state.speed > 0) Tell(*state.clip, from, state.time);
}

void ClipPlayer::Finish(ClipState& state) {
    if (state.fading < 0) {  // stands still while it fades
        state.time = std::clamp(state.time, 0.0f, state.Length());
        return;
    }
    last = state.clip;
    lastTime = state.speed > 0 ? state.Length() : 0;
    End(state);
}

void ClipPlayer::BeginQueued() {
    auto next = std::ranges::find_if(states, [](auto& s) { return s->queued; });
    if (next == states.end()) return;
    ClipState& state = **next;
    Begin(state);
    state.begun = true;
    state.weight = 1;
    Soften(std::max(state.fadeIn, softening));
}

void ClipPlayer::Mix() {
    for (auto& state : states) {
        if (!state->playing) continue;
        float time = state->time, length = state->Length();
        if (length > 0 && state->wrap == WrapMode::Loop) time -= std::floor(time / length) * length;
        if (length > 0 && state->wrap == WrapMode::PingPong)
            time = length - std::fabs(std::fmod(std::fabs(time), 2 * length) - length);
        Lay(*state->clip, time, state->weight);
        frozen |= state->speed == 0 && state->weight == 1;
        last = nullptr;
    }
    if (auto ended = std::exchange(last, nullptr)) Lay(*ended, lastTime, 1);
}

// ---- The skeletal player

void SkeletalPlayer::OnStart() {
    if (!current && !startAnimation.empty()) Set(startAnimation, startLoop);
}

Ref<TrackEntry> SkeletalPlayer::NewEntry(std::string_view name, bool loop) {
    auto clip = clips ? clips->Find(name) : Ref<Clip>();
    if (!clip) Raise(ErrorKind::MissingKey, "animation not found: " + std::string(name));
    auto entry = Make<TrackEntry>();
    entry->clip = clip;
    entry->loop = loop;
    return entry;
}

void SkeletalPlayer::Start(const Ref<TrackEntry>& entry) {
    entry->mixDuration = current ? MixBetween(current->Name(), entry->Name()) : 0;
    current = entry;
    due = false;
}

Ref<TrackEntry> SkeletalPlayer::Set(std::string_view name, bool loop) {
    auto entry = NewEntry(name, loop);
    waiting.clear();
    Start(entry);
    return entry;
}

Ref<TrackEntry> SkeletalPlayer::Add(std::string_view name, bool loop, float delay) {
    auto entry = NewEntry(name, loop);
    if (current) waiting.push_back({entry, delay});
    else Start(entry);
    return entry;
}

void SkeletalPlayer::Clear() {
    waiting.clear();
    current = nullptr;
}
void SkeletalPlayer::SetMix(std::string_view from, std::string_view to, float seconds) {
    mixes[std::string(from) + "\n" + std::string(to)] = seconds;
}
float SkeletalPlayer::MixBetween(const std::string& from, const std::string& to) const {
    auto* mix = mixes.Find(from + "\n" + to);
    return mix ? *mix : defaultMix;
}

void SkeletalPlayer::Advance(float seconds) {
    if (flipped != (flip != drawnFlipped)) TurnRound();
    auto entry = current;  // what it tells may start another
    if (!entry) return;
    if (!entry->started) return Begin(*entry);
    const int ends = MoveOn(*entry, seconds * timeScale * entry->timeScale);
    if (ends > 0 && !waiting.empty()) due = true;
    for (int end = 0; end < ends && current == entry; ++end) {
        entry->completed = true;
        entry->onComplete();
    }
    if (current == entry && (due || (!entry->loop && entry->completed))) AwaitNext(seconds * timeScale);
}

void SkeletalPlayer::TurnRound() {
    flipped = !flipped;
    for (auto& name : clips ? clips->targets : std::vector<std::string>())
        if (auto top = gameObject->Find(name)) top->SetLocalScale({flipped ? -1.0f : 1.0f, 1, 1});
}

void SkeletalPlayer::Begin(TrackEntry& entry) {
    entry.started = true;
    Soften(entry.mixDuration);
    entry.onStart();
}

int SkeletalPlayer::MoveOn(TrackEntry& entry, float seconds) {
    const float length = std::max(entry.clip->length, 0.001f);
    constexpr float anHour = 3600;  // in a clip that loops for days, a picture's time would be lost to rounding
    if (entry.loop && entry.time > anHour) entry.time = std::fmod(entry.time, length);
    const float from = entry.time;
    entry.time += seconds;
    if (!entry.loop) {
        const bool ends = from < length && entry.time >= length;
        if (entry.time > from) Tell(*entry.clip, from, entry.time);
        return ends;
    }
    const float base = std::floor(from / length) * length;
    const int ends = int(std::floor(entry.time / length)) - int(std::floor(from / length));
    if (ends > 0) {
        Tell(*entry.clip, from - base, length);
        Tell(*entry.clip, 0, std::fmod(entry.time, length));
    } else if (entry.time > from) Tell(*entry.clip, from - base, entry.time - base);
    return ends;
}

void SkeletalPlayer::AwaitNext(float seconds) {
    if (waiting.empty() || (waiting[0].second -= seconds) > 0) return;
    auto next = waiting[0].first;
    waiting.erase(waiting.begin());
    Start(next);
}

void SkeletalPlayer::Mix() {
    if (!current) return;
    float length = current->clip->length;
    Lay(*current->clip,
        current->loop && length > 0 ? current->time - std::floor(current->time / length) * length : current->time, 1);
}

// ---- The animator

void Animator::OnStart() {
    if (!current && clips && !clips->clips.empty()) Play(clips->clips[0]->name);
}

void Animator::Play(std::string_view state, float normalizedTime) {
    auto clip = clips ? clips->Find(state) : Ref<Clip>();
    if (!clip) return LogError("{} has no state \"{}\"", gameObject->name, state);
    current = clip;
    time = normalizedTime * clip->length;
    fresh = true;
    Soften(softening);
}

void Animator::Advance(float seconds) {
    if (!current) return;
    auto clip = current;
    float from = time;
    if (!std::exchange(fresh, false)) time += seconds * speed;
    if (clip->wrap == WrapMode::Loop && clip->length > 0 && time >= clip->length) {
        Tell(*clip, from, clip->length);
        from = 0;
        time = std::fmod(time, clip->length);
    }
    if (current == clip && time > from) Tell(*clip, from, time);
}

void Animator::Mix() {
    if (current) Lay(*current, time, 1);
}

}
