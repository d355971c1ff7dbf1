#include "game/battle/hud/hud_text.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/render/camera.h"
#include "game/battle/battle_utils.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/hud/hud_pool.h"

namespace battle {

static Registered<HUDText> hudText;

constexpr float leastScale = 0.001f;
constexpr float highestStack = 70;
constexpr float rowHeight = 0.82f;   // of the letters
constexpr float betweenStacks = 28;  // less reads as one number
constexpr int mostRows = 4;
constexpr float belowEdge = 30;  // so that a number is whole
constexpr double newFor = 0.6;

// Scaled time without the pauses, which each emitter follows in every frame.
static double Clock() {
    static double clock = 0, before = 0;
    const double now = Time::NowExact();
    if (!BattleUtils::IsPaused()) clock += now - before;
    before = now;
    return clock;
}

// What has just started over any fighter, and where. All rise alike, so what starts apart stays apart.
struct Newcomer {
    Ref<HUDText> emitter;
    Ref<Label> label;
    Vector3 start, place;
    double time;
};
static std::vector<Newcomer> newcomers;
static std::vector<Ref<Label>> names;
static std::vector<Ref<Widget>> upperEdge;
static std::vector<HUDText*> emitters;

void HUDText::Add(std::string text, const HUDTextInfo& style) { queuedEntry.push_back({std::move(text), style}); }

void HUDText::Add(float number, const HUDTextInfo& style) {
    Add(fmt::format("{}{}", number > 0 ? "+" : "", std::lrint(std::abs(number))), style);
}

void HUDText::KeepOff(const Ref<Label>& name) {
    std::erase_if(names, [&](const Ref<Label>& other) { return !other || other == name; });
    names.push_back(name);
}

void HUDText::KeepBelow(const Ref<Widget>& part) {
    std::erase_if(upperEdge, [&](const Ref<Widget>& other) { return !other || other == part; });
    upperEdge.push_back(part);
}

bool HUDText::IsCrossed(Label& name) {
    constexpr float readable = 0.2f;
    const auto space = name.gameObject->World().Inverse();
    auto lieOver = [&](const Entry& entry) {
        if (!entry.label || entry.label->alpha < readable) return false;
        const Vector3 apart = space.Point(entry.label->gameObject->Position());
        return std::abs(apart.x) < float(entry.label->Width() + name.Width()) / 2 &&
               std::abs(apart.y) < (entry.label->fontSize + name.fontSize) / 2 * rowHeight;
    };
    return std::ranges::any_of(emitters,
                               [&](const HUDText* emitter) { return std::ranges::any_of(emitter->mList, lieOver); });
}

void HUDText::Clear() {
    queuedEntry.clear();
    for (auto& entry : mList) Retire(entry);
    mList.clear();
}

void HUDText::OnFrame() {
    for (; !mList.empty() && Clock() - mList.front().time > duration; mList.pop_front()) Retire(mList.front());
    const float highest = mList.empty() ? 0 : Highest();
    for (auto& entry : mList) Animate(entry, highest);
    if (!queuedEntry.empty()) {  // only now do the others lie where it meets them
        Start(queuedEntry.front());
        queuedEntry.pop_front();
    }
    FadeCovered();
}

// A burst is longer than the stack is high, and longer than anybody can read. And whoever is thrown about takes his
// numbers along, through those of others: the newest is read.
void HUDText::FadeCovered() {
    constexpr float fade = 0.1f;
    constexpr int mostAtOnce = 4;
    constexpr float readsAsOne = 0.3f;  // of the letters, between two side by side
    if (mList.empty()) return;
    const auto world = gameObject->World(), space = world.Inverse();
    for (Newcomer& own : newcomers)
        if (own.emitter.Raw() == this && own.label) own.place = world.Point(own.label->gameObject->LocalPosition());
    auto cover = [](Label& newer, const Vector3& place, Label& older) {
        const Vector3 apart = place - older.gameObject->LocalPosition();
        const float letters = (newer.fontSize + older.fontSize) / 2;
        return std::abs(apart.y) < letters * rowHeight * 0.7f &&
               std::abs(apart.x) < float(newer.Width() + older.Width()) / 2 + letters * readsAsOne;
    };
    for (auto older = mList.begin(); older != mList.end(); ++older) {
        Label& label = *older->label;
        const auto isItself = [&](const Newcomer& number) { return number.label.Raw() == &label; };
        const auto next = std::find_if(newcomers.rbegin(), newcomers.rend(), isItself).base();  // all, if it is older
        const bool isCovered =
            std::any_of(older + 1, mList.end(),
                        [&](const Entry& newer) {
                            return cover(*newer.label, newer.label->gameObject->LocalPosition(), label);
                        }) ||
            std::any_of(next, newcomers.end(), [&](const Newcomer& newer) {
                return newer.emitter.Raw() != this && newer.label &&
                       cover(*newer.label, space.Point(newer.place), label);
            });
        const bool isLate = mList.end() - older > mostAtOnce;
        if (isCovered || isLate) older->opacity = std::max(older->opacity - Time::Delta() / fade, 0.0f);
    }
}

void HUDText::OnEnable() { emitters.push_back(this); }

void HUDText::OnDisable() {
    std::erase(emitters, this);
    std::erase_if(mList, [](const Entry& entry) { return !entry.label; });
    for (auto& entry : mList) entry.label->text.clear();
}

bool HUDText::HasJustSaid(const std::string& text) const {
    return std::ranges::any_of(mList, [&](const Entry& entry) {
        return entry.label->text == text && Clock() - entry.time < delayBetweenSame;
    });
}

void HUDText::Start(const EntryParameters& wanted) {
    const std::string text = textFormat.empty() ? wanted.text : Format(textFormat, wanted.text);
    if (HasJustSaid(text)) return;
    auto label = TakeLabel();
    wanted.hudInfo.ApplyTo(*label);
    label->depth = depth;
    label->text = text;
    const auto [start, aside] = NextStart(*label);
    mList.push_back({label, float(Clock()), start, wanted.hudInfo.opacity, aside});
    RiseOverNames(mList.back());
    StepAside(mList.back());
    mList.back().start = gameObject->World().Point(mList.back().startOffset);
    Animate(mList.back(), Highest());
}

void HUDText::RiseOverNames(Entry& entry) const {
    Vector3& start = entry.startOffset;
    for (auto& name : names) {
        if (!name || !name->ActiveAndEnabled()) continue;
        const Vector3 place = gameObject->World().Inverse().Point(name->gameObject->Position());
        const float letters = float(name->fontSize + entry.label->fontSize) / 2 * 1.15f;  // it starts larger
        if (std::abs(place.x - start.x) < float(name->Width() + entry.label->Width()) / 2 &&
            start.y + maxOffsetValue > place.y - letters)
            start.y = entry.lowest = std::max(start.y, place.y + letters);
    }
}

void HUDText::StepAside(Entry& entry) {
    std::erase_if(newcomers, [](const Newcomer& other) {
        return !other.emitter || !other.label || std::abs(Clock() - other.time) > newFor;
    });
    const Vector3 wanted = entry.startOffset;
    auto space = gameObject->World();
    auto covered = [&](const Newcomer& other) {
        if (other.emitter.Raw() == this) return false;
        Vector3 apart = space.Inverse().Point(other.start) - entry.startOffset;
        const float gap = entry.label->fontSize * 0.4f;
        return std::abs(apart.x) < float(other.label->Width() + entry.label->Width()) / 2 + gap &&
               std::abs(apart.y) < (other.label->fontSize + entry.label->fontSize) / 2 * rowHeight * 0.9f;
    };
    for (int row = 0; std::ranges::any_of(newcomers, covered); ++row) {
        if (row == mostRows) {
            entry.startOffset = wanted;
            break;
        }
        entry.startOffset.y += entry.label->fontSize * rowHeight;
    }
    const Vector3 start = space.Point(entry.startOffset);
    newcomers.push_back({Ref(this), entry.label, start, start, Clock()});
}

Ref<Label> HUDText::TakeLabel() {
    if (!mUnused.empty()) {
        auto label = mUnused.back();
        mUnused.pop_back();
        label->gameObject->SetActive(true);
        return label;
    }
    auto object = GameObject::New(ToText(counter++));
    gameObject->AddChild(object);
    auto label = object->Add<Label>();
    label->font = font;
    label->italic = italic;
    return label;
}

bool HUDText::HasNeighbours() const {
    constexpr float reach = 200;
    const auto space = gameObject->World().Inverse();
    return std::ranges::any_of(emitters, [&](const HUDText* other) {
        return !other->mList.empty() && other->gameObject->Parent() != gameObject->Parent() &&
               std::abs(space.Point(other->gameObject->Position()).x) < reach;
    });
}

// Above the one before. What finds no room there would rise through the others: over a single fighter it begins a stack
// beside them. The draws are its own: they must not change a battle.
std::pair<Vector3, float> HUDText::NextStart(Label& label) const {
    static Random scatter(int(Time::Utc() / 10000));
    auto within = [](float range) { return range * float(scatter.Range(-100, 100)) / 100; };
    const Vector3& range = maxRandomStartOffset;
    Vector3 offset = Vector3{within(range.x), within(range.y), within(range.z)} + shiftOffset;
    float aside = 0;
    if (!mList.empty() && Clock() - mList.back().time < delayBetweenEntry) {
        const Label& before = *mList.back().label;
        const float above = before.gameObject->LocalPosition().y + (before.fontSize + label.fontSize) / 2 * rowHeight;
        if (above < shiftOffset.y + highestStack) {
            offset.y = above;
            aside = mList.back().aside;
        } else if (mList.back().aside == 0 && !HasNeighbours()) {
            aside = BesideFirstStack();
        }
    }

    const float half = float(label.Width()) / 2;
    if (aside != 0) return {{aside + std::copysign(half, aside), offset.y, offset.z}, aside};
    for (const Entry& other : mList) {
        if (other.aside > 0) offset.x = std::min(offset.x, other.aside - betweenStacks - half);
        if (other.aside < 0) offset.x = std::max(offset.x, other.aside + betweenStacks + half);
    }
    return {offset, 0};
}

float HUDText::BesideFirstStack() const {
    constexpr float widest = 110;
    float left = 0, right = 0;
    for (const Entry& other : mList) {
        if (other.aside != 0) continue;
        const float half = float(other.label->Width()) / 2;
        left = std::min(left, other.startOffset.x - half);
        right = std::max(right, other.startOffset.x + half);
    }
    const bool isAtEdge = UpperCorner(1).x < right + betweenStacks + widest;
    return isAtEdge ? left - betweenStacks : right + betweenStacks;
}

// Where the screen has its upper corner, seen from here; `side` is 0 for the left one.
Vector3 HUDText::UpperCorner(float side) const {
    auto camera = Camera::For(gameObject->layer);
    if (!camera) return {side > 0 ? INFINITY : -INFINITY, INFINITY, 0};
    return gameObject->World().Inverse().Point(camera->ViewportToWorld({side, 1, 0}));
}

float HUDText::Highest() const {
    constexpr float objectives = 420;  // the width of their corner
    constexpr float belowObjectives = 190, belowBossBar = 135;
    constexpr float halfWidth = 45, halfHeight = 20, seen = 0.5f;
    const Vector3 corner = UpperCorner(0);
    const auto battle = CameraComponent::OfBattle();
    const float between = battle && battle->foe ? belowBossBar : belowEdge;
    float highest = corner.y - (-corner.x < objectives ? belowObjectives : between);
    for (const auto& part : upperEdge) {
        if (!part || !part->ActiveAndEnabled() || part->FinalAlpha() < seen) continue;
        const Rect taken = Widget::BoundsOf(part->gameObject, gameObject, false);
        if (taken.x < halfWidth && taken.Right() > -halfWidth) highest = std::min(highest, taken.y - halfHeight);
    }
    return highest;
}

// Up to the upper limit, or to the lowest of those that it has stopped or lowered before.
float HUDText::Room(const Entry& entry, float highest) const {
    const auto space = gameObject->World().Inverse();
    const float middle = entry.startOffset.x;
    constexpr float stopped = 1;
    float room = highest;
    for (const HUDText* emitter : emitters)
        for (const Entry& other : emitter->mList) {
            const bool isAbove = std::pair(other.start.y, other.time) > std::pair(entry.start.y, entry.time);
            if (!isAbove || other.lowered < stopped || other.opacity <= 0) continue;
            const Vector3 place = space.Point(other.label->gameObject->Position());
            const float letters = (other.label->fontSize + entry.label->fontSize) / 2;
            if (std::abs(place.x - middle) < float(other.label->Width() + entry.label->Width()) / 2 + letters * 0.4f)
                room = std::min(room, place.y - letters * 0.95f);
        }
    return room;
}

void HUDText::Animate(Entry& entry, float highest) const {
    float age = float(Clock() - entry.time) / duration;
    float scale = std::max(scaleCurve.At(age) * maxScaleValue, leastScale);
    Vector3 place = entry.startOffset + Vector3(0, offsetCurve.At(age) * maxOffsetValue, 0);
    constexpr float lag = 0.04f;
    const float lowered = std::max(place.y - Room(entry, highest), 0.0f);
    const bool isNew = age * duration < lag;
    entry.lowered += (lowered - entry.lowered) * (isNew ? 1 : std::min(Time::Delta() / lag, 1.0f));
    const float thrownOut = place.y - (UpperCorner(0).y - belowEdge);
    entry.lowered = std::max(entry.lowered, thrownOut);
    place.y = std::max(place.y - entry.lowered, std::min(entry.lowest, highest));
    entry.label->gameObject->SetLocalPosition(place);
    entry.label->gameObject->SetLocalScale({scale, scale, scale});
    entry.label->alpha = alphaCurve.At(age) * entry.opacity;
}

void HUDText::Retire(const Entry& entry) {
    entry.label->gameObject->SetActive(false);
    mUnused.push_back(entry.label);
}

}
