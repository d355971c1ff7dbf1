/*
 * Texts wait in queuedEntry until OnFrame starts them, live in mList while they are shown, and
 * leave their labels in mUnused for later ones. Each frame ages the live entries, retires those
 * that are over, starts at most one that waits, then animates the rest. Animate sets scale and
 * opacity but only works out entry.place; the labels aren't moved here. OnEnable and OnDisable
 * keep the emitter in the list HUDContainerView::emitters.
 */
#include "game/battle/hud/hud_text.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "game/battle/battle_utils.h"
#include "game/battle/hud/hud_container.h"

namespace battle {

static Registered<HUDText> hudText;

std::string HUDText::InFormat(std::string text) const {
    return textFormat.empty() ? std::move(text) : Format(textFormat, text);
}

int HUDText::Add(std::string text, const HUDTextInfo& style) {
    queuedEntry.push_back({++lastId, InFormat(std::move(text)), style});
    return lastId;
}

int HUDText::Add(float number, const HUDTextInfo& style) {
    // The sign is dropped before rounding: 7.6 gives "+8" and -12.4 gives "12".
    return Add(fmt::format("{}{}", number > 0 ? "+" : "", std::lrint(std::abs(number))), style);
}

// A waiting text counts as fresh however long it waits. A live one can be renewed by changes only
// until it is 0.8 seconds old; an id that is gone gives false.
bool HUDText::IsFresh(int id) const {
    constexpr float moment = 0.2f, longest = 0.8f;
    const auto isFresh = [&](const Entry& entry) {
        return entry.id == id && entry.sinceChange < moment && entry.age < longest;
    };
    const auto isWaiting = [&](const EntryParameters& waiting) { return waiting.id == id; };
    return std::ranges::any_of(queuedEntry, isWaiting) || std::ranges::any_of(mList, isFresh);
}

void HUDText::Change(int id, std::string text, const HUDTextInfo& style) {
    const EntryParameters wanted{id, InFormat(std::move(text)), style};
    std::ranges::replace(queuedEntry, id, wanted, &EntryParameters::id);
    for (Entry& entry : mList) {
        if (entry.id != id) continue;
        Write(entry, wanted);
        // The age runs on, so the text swells and brightens anew without dropping back to its
        // start.
        entry.sinceChange = 0;
    }
}

void HUDText::Clear() {
    queuedEntry.clear();
    for (auto& entry : mList) Retire(entry);
    mList.clear();
}

void HUDText::OnFrame() {
    if (BattleUtils::IsPaused()) return;
    for (Entry& entry : mList) {
        entry.age += Time::Delta();
        entry.sinceChange += Time::Delta();
    }
    // Life is counted from the last change, not from the start. Retiring comes before Start, so a
    // label freed now can be used again in this frame.
    std::erase_if(mList, [this](const Entry& entry) {
        const bool isOver = entry.sinceChange > duration;
        if (isOver) Retire(entry);
        return isOver;
    });
    if (!queuedEntry.empty()) {
        Start(queuedEntry.front());
        queuedEntry.pop_front();
    }
    for (Entry& entry : mList) Animate(entry);
}

void HUDText::OnEnable() { HUDContainerView::emitters.push_back(this); }

void HUDText::OnDisable() {
    std::erase(HUDContainerView::emitters, this);
    // Entries without a label must go first, as the loop below writes through each label.
    std::erase_if(mList, [](const Entry& entry) { return !entry.label; });
    for (auto& entry : mList) entry.label->text.clear();
}

bool HUDText::HasJustSaid(const std::string& text) const {
    // Compares the text as formatted. With delayBetweenSame at 0 no age is below it, so nothing is
    // held back.
    return std::ranges::any_of(
        mList, [&](const Entry& entry) { return entry.label->text == text && entry.age < delayBetweenSame; });
}

void HUDText::Start(const EntryParameters& wanted) {
    if (HasJustSaid(wanted.text)) return;
    // NextStart looks at the last entry in mList, so it must run before the new one is added.
    const Vector3 start = NextStart(float(wanted.hudInfo.size));
    const float restsAt = start.y + offsetCurve.At(1) * maxOffsetValue;
    Write(mList.emplace_back(wanted.id, TakeLabel(), start, restsAt), wanted);
}

void HUDText::Write(Entry& entry, const EntryParameters& wanted) const {
    wanted.hudInfo.ApplyTo(*entry.label);
    entry.label->depth = depth;
    entry.label->text = wanted.text;
    entry.opacity = wanted.hudInfo.opacity;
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

// Above the one before, if that has only just begun. The draws are its own: they must not change a battle.
Vector3 HUDText::NextStart(float fontSize) const {
    constexpr float highestStack = 70;
    static Random scatter(int(Time::Utc() / 10000));
    auto within = [](float range) { return range * float(scatter.Range(-100, 100)) / 100; };
    const Vector3& range = maxRandomStartOffset;
    Vector3 start = Vector3{within(range.x), within(range.y), within(range.z)} + shiftOffset;
    // Stacking applies only within delayBetweenEntry of the last start. With shiftOffset.y 0, a
    // text at 60 and a row of 20 give 80, which is over 70, so the new one keeps its scattered
    // height.
    if (mList.empty() || mList.back().age >= delayBetweenEntry) return start;
    const Entry& before = mList.back();
    const float above = before.place.y + HUDContainerView::RowHeight(before.label->fontSize, fontSize);
    if (above < shiftOffset.y + highestStack) start.y = above;
    return start;
}

void HUDText::Animate(Entry& entry) const {
    constexpr float leastScale = 0.001f;
    const float told = entry.sinceChange / duration;
    // The default scaleCurve starts at 0; the floor keeps the label's transform from collapsing.
    const float scale = std::max(scaleCurve.At(told) * maxScaleValue, leastScale);
    entry.place = entry.startOffset + Vector3(0, offsetCurve.At(entry.age / duration) * maxOffsetValue, 0);
    entry.label->gameObject->SetLocalScale({scale, scale, scale});
    entry.label->alpha = alphaCurve.At(told) * entry.opacity;
}

void HUDText::Retire(const Entry& entry) {
    entry.label->gameObject->SetActive(false);
    mUnused.push_back(entry.label);
}

}
