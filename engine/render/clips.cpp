#include "engine/render/clips.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"
#include "engine/render/model.h"
#include "engine/core/time.h"
#include "engine/render/trail.h"

namespace engine {

namespace {

float Shortest(float degrees) { return std::remainder(degrees, 360.0f); }

// From one value of a channel towards another. What is mirrored jumps: passing through nothing would make it blink.
float Between(int channel, float from, float to, float part) {
    if (channel == Clip::Order) return part < 0.5f ? from : to;
    if (channel == Clip::Angle) return from + Shortest(to - from) * part;
    if ((channel == Clip::StretchX || channel == Clip::StretchY) && from * to < 0) return part < 0.5f ? from : to;
    return from + (to - from) * part;
}

float AboutHinge(float middle, float from, float to) { return Shortest(to - middle) - Shortest(from - middle); }

struct EventRow {
    RECORD(EventRow)
    FIELD(float, frame) = 0;
    FIELD(std::string, name);
};
struct ClipRow {
    RECORD(ClipRow)
    FIELD(std::string, name);
    FIELD(float, frames) = 0;
    FIELD(bool, loop) = false;
    FIELD(std::vector<float>, trail);
    FIELD(std::vector<EventRow>, events);
    FIELD(std::vector<std::vector<int>>, tracks);  // target, channel, then frame and value in turn
};
struct ClipFile {
    RECORD(ClipFile)
    FIELD(float, unit) = 1000;  // whole numbers to a unit of the world; other channels count hundredths
    FIELD(std::vector<std::string>, targets);
    FIELD(std::vector<std::vector<int>>, rest);
    FIELD(std::vector<std::vector<int>>, hinges);  // target, middle angle
    FIELD(std::vector<ClipRow>, clips);
};

}

struct ClipReader {
    static Ref<Object> Run(const std::string& path, std::string&& text) {
        auto file = json::To<ClipFile>(text, path);
        float scales[Clip::Channels] = {1 / file.unit, 1 / file.unit, 0.01f, 0.01f, 0.01f, 0.01f, 1};
        auto set = Make<ClipSet>();
        set->targets = std::move(file.targets);
        for (auto& row : file.rest) {
            if (row.size() != Clip::Channels) Raise(ErrorKind::BadData, "a resting pose has the wrong length");
            for (int c = 0; c < Clip::Channels; ++c) set->rest.push_back(float(row[std::size_t(c)]) * scales[c]);
        }
        if (!set->rest.empty() && file.rest.size() != set->targets.size())
            Raise(ErrorKind::BadData, "not every target has a resting pose");
        for (auto& row : file.hinges) {
            if (row.size() != 2 || row[0] < 0 || row[0] >= int(set->targets.size()))
                Raise(ErrorKind::BadData, "a hinge is none of the targets");
            set->hinges.emplace_back(row[0] * Clip::Channels + Clip::Angle, float(row[1]) * scales[Clip::Angle]);
        }
        for (auto& row : file.clips) {
            auto clip = Make<Clip>();
            clip->name = row.name;
            clip->path = path;
            clip->length = row.frames / Clip::frameRate;
            clip->wrap = row.loop ? WrapMode::Loop : WrapMode::Once;
            if (row.trail.size() == 2) {
                clip->trailFrom = row.trail[0] / Clip::frameRate;
                clip->trailTo = row.trail[1] / Clip::frameRate;
            }
            for (auto& event : row.events) clip->events.push_back({event.frame / Clip::frameRate, event.name});
            for (auto& t : row.tracks) {
                if (t.size() < 4 || t.size() % 2 || t[0] < 0 || t[0] >= int(set->targets.size()) || t[1] < 0 ||
                    t[1] >= Clip::Channels)
                    Raise(ErrorKind::BadData, "clip " + row.name + " has a track that moves nothing");
                clip->tracks.push_back({std::uint16_t(t[0]), std::uint16_t(t[1]), std::uint32_t(clip->frames.size()),
                                        std::uint32_t(t.size() / 2 - 1)});
                for (std::size_t i = 2; i < t.size(); i += 2) {
                    clip->frames.push_back(float(t[i]));
                    clip->values.push_back(float(t[i + 1]) * scales[t[1]]);
                }
            }
            set->clips.push_back(clip);
        }
        return set;
    }
};
static Assets::Kind kind(".clips.json", &TypeOf<ClipSet>, &ClipReader::Run);
static Registered<ClipSet, Clip, ClipPlayer, SkeletalPlayer, Animator> registered;

void Clip::Sample(float seconds, float* pose) const {
    float at = seconds * frameRate;
    for (auto& track : tracks) {
        const float *frame = frames.data() + track.first, *value = values.data() + track.first;
        auto next = std::upper_bound(frame, frame + track.count, at) - frame;
        float& to = pose[track.target * Channels + track.channel];
        if (next == 0) to = value[0];
        else if (next == track.count || track.channel == Order) to = value[next - 1];
        else
            to = value[next - 1] +
                 (value[next] - value[next - 1]) * (at - frame[next - 1]) / (frame[next] - frame[next - 1]);
    }
}

Ref<Clip> ClipSet::Find(std::string_view name) const {
    for (auto& clip : clips)
        if (clip->name == name) return clip;
    return {};
}

// ---- What all players share

struct PosePlayers {
    static inline std::vector<PosePlayer*> all;  // emptied places are closed at the next turn
    static void Run() {
        std::erase(all, nullptr);
        for (std::size_t i = 0, count = all.size(); i < count; ++i) {
            if (!all[i]) continue;
            Guard([&, player = Ref(all[i])] {
                player->Advance(Time::Delta());
                if (player && player->ActiveAndEnabled()) player->Apply(Time::Delta());
            });
        }
    }
};
static Loop::Part turn(Loop::Animations, 1, &PosePlayers::Run);

void PosePlayer::OnEnable() {
    PosePlayers::all.push_back(this);
    posed = false;
}
void PosePlayer::OnDisable() {
    for (auto& p : PosePlayers::all)
        if (p == this) p = nullptr;
}

void PosePlayer::Bind() {
    bound = clips;
    targets.clear();
    blades.clear();
    posed = false;
    if (!clips) return;
    for (auto& name : clips->targets) {
        auto object = gameObject->FindDeep(name);
        targets.push_back({object, object ? object->Get<Bone>() : Ref<Bone>()});
        if (auto trail = object ? object->Get<Trail>() : Ref<Trail>())
            blades.push_back({trail, targets.back().bone, trail->from, trail->to});
    }
    rest = clips->rest;
    if (rest.empty())
        for (auto& t : targets) {
            if (!t.object) {
                rest.insert(rest.end(), {0, 0, 0, 1, 1, 1, 0});
                continue;
            }
            Vector3 place = t.object->LocalPosition(), size = t.object->LocalScale();
            if (t.bone) size = t.bone->stretch;
            rest.insert(rest.end(), {place.x, place.y, t.object->LocalEulerAngles().z, size.x, size.y,
                                     t.bone ? t.bone->opacity : 1, t.bone ? float(t.bone->order) : 0});
        }
    pose = layer = shown = rest;
    offset.assign(rest.size(), 0);
}

void PosePlayer::Lay(const Clip& clip, float seconds, float weight) {
    if (weight <= 0) return;
    auto& to = laid > 0 ? layer : pose;
    to = rest;
    clip.Sample(seconds, to.data());
    laid += weight;
    if (weight * 2 > laid) swings = seconds >= clip.trailFrom && seconds < clip.trailTo;
    if (&to != &layer) return;
    float part = weight / laid;
    for (auto [i, middle] : clips->hinges) layer[i] = pose[i] += AboutHinge(middle, pose[i], layer[i]) * part;
    for (std::size_t i = 0; i < pose.size(); ++i) pose[i] = Between(int(i % Clip::Channels), pose[i], layer[i], part);
}

void PosePlayer::Soften(float seconds) {
    softTotal = softLeft = seconds;
    softBegins = true;
}

void PosePlayer::Tell(const Clip& clip, float from, float to) {
    for (std::size_t i = 0; i < clip.events.size(); ++i)
        if (clip.events[i].time >= from && clip.events[i].time < to) onEvent(std::string(clip.events[i].name));
}

void PosePlayer::PoseNow() {
    softLeft = 0;
    Apply(0);
}

void PosePlayer::Apply(float seconds) {
    if (bound != clips) Bind();
    if (!clips) return;
    laid = 0;
    swings = frozen = false;
    Mix();
    for (auto& [trail, bone, from, to] : blades)
        if (trail) trail->emitting = swings;
    if (laid <= 0) return;  // nothing plays: the last pose stays
    if (softBegins) {
        softBegins = false;
        if (!posed || frozen) softLeft = 0;
        for (std::size_t i = 0; i < pose.size(); ++i) {
            int channel = int(i % Clip::Channels);
            bool jumps = channel == Clip::Order || channel == Clip::Opacity || shown[i] * pose[i] < 0;
            offset[i] = channel == Clip::Angle           ? Shortest(shown[i] - pose[i])
                        : channel > Clip::Angle && jumps ? 0
                                                         : shown[i] - pose[i];
        }
        for (auto [i, middle] : clips->hinges) offset[i] = AboutHinge(middle, pose[i], shown[i]);
    }
    softLeft -= seconds;  // also in the first frame, or a cut would show a picture late
    if (softLeft > 0) {
        float part = softLeft / softTotal;
        part *= part;
        for (std::size_t i = 0; i < pose.size(); ++i) pose[i] += offset[i] * part;
    }
    for (std::size_t i = 0; i < targets.size(); ++i) {
        const float *p = &pose[i * Clip::Channels], *was = &shown[i * Clip::Channels];
        auto& [object, bone] = targets[i];
        if (!object || (posed && std::equal(p, p + Clip::Channels, was))) continue;
        if (!posed || p[0] != was[0] || p[1] != was[1])
            object->SetLocalPosition({p[Clip::X], p[Clip::Y], object->LocalPosition().z});
        if (!posed || p[2] != was[2]) {
            auto angles = object->LocalEulerAngles();
            object->SetLocalEulerAngles({angles.x, angles.y, p[Clip::Angle]});
        }
        if (bone) {
            bone->stretch = {p[Clip::StretchX], p[Clip::StretchY]};
            bone->opacity = p[Clip::Opacity];
            bone->order = int(p[Clip::Order]);
        } else {
            object->SetLocalScale({p[Clip::StretchX], p[Clip::StretchY], object->LocalScale().z});
            if (p[Clip::Opacity] != was[Clip::Opacity])
                if (auto renderer = object->Get<Renderer>())
                    renderer->OwnMaterial()->SetFloat("_Alpha", p[Clip::Opacity]);
        }
    }
    for (auto& [trail, bone, from, to] : blades) {
        if (!trail || !bone) continue;
        trail->from = {from.x * bone->stretch.x, from.y * bone->stretch.y};
        trail->to = {to.x * bone->stretch.x, to.y * bone->stretch.y};
    }
    shown.swap(pose);
    posed = true;
}

// ---- The clip player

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
    auto now = States();  // what the clips tell may start and stop others
    for (auto& state : now) {
        if (!state->playing) continue;
        state->weight = std::clamp(state->weight + state->fading * seconds, 0.0f, 1.0f);
        if (state->weight == 0 && state->fading < 0) {
            End(*state);
            continue;
        }
        float from = state->time, length = state->Length();
        if (!std::exchange(state->fresh, false)) state->time += seconds * state->speed;
        if (state->wrap == WrapMode::Loop && length > 0 && (state->time >= length || state->time < 0)) {
            if (state->speed > 0) Tell(*state->clip, from, length);
            from = 0;
            state->time = std::fmod(state->time, length);
            if (state->time < 0) state->time += length;
        }
        if (state->speed > 0) Tell(*state->clip, from, state->time);
        bool over = state->wrap == WrapMode::Once &&
                    (state->speed > 0 ? state->time >= length : state->speed < 0 && state->time <= 0);
        if (!over || !state->playing) continue;
        if (state->fading < 0) {
            state->time = std::clamp(state->time, 0.0f, length);
            continue;
        }  // stands still while it fades
        last = state->clip;
        lastTime = state->speed > 0 ? length : 0;
        End(*state);
    }
    std::erase_if(states, [](auto& s) { return s->queued && s->begun && !s->playing; });
    if (Playing()) return;
    for (auto& state : states) {
        if (!state->queued) continue;
        Begin(*state);
        state->begun = true;
        state->weight = 1;
        Soften(std::max(state->fadeIn, softening));
        break;
    }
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
void SkeletalPlayer::SetTint(const Color& color) {
    for (auto& surface : gameObject->AllBelow<Surface>(true)) surface->OwnMaterial()->SetColor("_Color", color);
}

void SkeletalPlayer::Advance(float seconds) {
    if (flipped != (flip != drawnFlipped)) {
        flipped = !flipped;
        for (auto& name : clips ? clips->targets : std::vector<std::string>())
            if (auto top = gameObject->Find(name)) top->SetLocalScale({flipped ? -1.0f : 1.0f, 1, 1});
    }
    auto entry = current;
    if (!entry) return;
    if (!entry->started) {
        entry->started = true;
        Soften(entry->mixDuration);
        entry->onStart();
        return;
    }
    float from = entry->time, length = std::max(entry->clip->length, 0.001f);
    entry->time += seconds * timeScale * entry->timeScale;
    int ends = int(std::floor(entry->time / length)) - int(std::floor(from / length));
    if (!entry->loop) ends = from < length && entry->time >= length;
    float base = std::floor(from / length) * length;
    if (entry->loop && ends > 0) {
        Tell(*entry->clip, from - base, length);
        Tell(*entry->clip, 0, std::fmod(entry->time, length));
    } else if (entry->time > from)
        Tell(*entry->clip, entry->loop ? from - base : from, entry->loop ? entry->time - base : entry->time);
    if (ends > 0 && !waiting.empty()) due = true;
    for (; ends > 0 && current == entry; --ends) {
        entry->completed = true;
        entry->onComplete();
    }
    if (current != entry || waiting.empty() || !(due || (!entry->loop && entry->completed))) return;
    if ((waiting[0].second -= seconds * timeScale) > 0) return;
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
