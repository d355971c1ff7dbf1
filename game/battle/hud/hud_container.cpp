/*
 * Places the rising combat texts anew in each late frame so that they don't cover one another.
 * OnLateFrame gathers the entries of the shown emitters into short-lived Place records, sorted
 * from below. KeepApart then settles their heights in two passes, upwards and back down, and
 * MoveThere writes them to the labels. The offset it leaves in each entry's raised feeds the
 * sorting of the next frame. Names are faded last, because that looks at where the labels really
 * stand.
 */
#include "game/battle/hud/hud_container.h"
#include "engine/render/camera.h"
#include "game/battle/battle_utils.h"
#include "game/battle/hud/hud_text.h"

namespace battle {

static Registered<HUDContainerView> hudContainerView;

static std::vector<Ref<Label>> names;
static std::vector<Ref<Widget>> upperEdge;

template <class T>
static void Register(std::vector<Ref<T>>& all, const Ref<T>& one) {
    // Empty references are cleared out here, and registering the same one again doesn't list it
    // twice.
    std::erase_if(all, [&](const Ref<T>& other) { return !other || other == one; });
    all.push_back(one);
}

void HUDContainerView::KeepOff(const Ref<Label>& name) { Register(names, name); }
void HUDContainerView::KeepBelow(const Ref<Widget>& part) { Register(upperEdge, part); }

namespace {

// Where a text stands in the interface.
struct Place {
    Place(HUDText::Entry& entry, const Vector3& emitter, float largest)
        : text(&entry),
          alone(emitter.y + entry.place.y),
          rest(emitter.y + entry.restsAt),
          x(emitter.x + entry.place.x),
          y(alone),
          width(float(entry.label->Width()) * largest),
          letters(entry.label->fontSize) {}

    // Points into the emitter's mList, so a Place mustn't outlive the frame. The members are
    // initialised in the order declared here, and y copies alone, which therefore has to come
    // first.
    HUDText::Entry* text;
    float alone;  // its height without the others
    float rest;   // and at the end of its way
    float x, y, width, letters;
};

// Two side by side read as one, unless there is a gap.
bool Meets(const Place& place, float x, float width) {
    // For letters of size 40 the gap is 14, so texts 100 and 60 wide meet when their centres are
    // less than 94 apart.
    const float gap = place.letters * 0.35f;
    return std::abs(place.x - x) < (place.width + width) / 2 + gap;
}

// A text above another stays above it, until its own way leads it a row below.
float Order(const Place& place) { return place.alone + place.text->raised / 2; }

std::vector<Place> PlacesFromBelow() {
    std::vector<Place> places;
    for (HUDText* emitter : HUDContainerView::emitters) {
        const float largest = emitter->scaleCurve.At(0) * emitter->maxScaleValue;  // as it comes
        for (HUDText::Entry& entry : emitter->mList)
            places.emplace_back(entry, emitter->gameObject->Position(), largest);
    }
    // Being stable, the sort leaves texts of equal order in their list order, so they don't swap
    // from frame to frame.
    std::ranges::stable_sort(places, {}, Order);
    return places;
}

void StandAbove(Place& place, const Place& below) {
    const float row = HUDContainerView::RowHeight(place.letters, below.letters);
    if (Meets(place, below.x, below.width)) place.y = std::max(place.y, below.y + row);
}

void StandAboveNames(Place& place) {
    constexpr float apart = 1.1f;  // of the letters, for numbers jump
    for (const auto& name : names) {
        if (!name || !name->ActiveAndEnabled()) continue;
        const Vector3 there = name->gameObject->Position();
        const float row = (place.letters + name->fontSize) / 2 * apart;
        // A text whose way ends well under the name is left there; lifting it would carry it past
        // its resting place.
        const bool isOnWay = place.y < there.y + row && place.rest > there.y - row;
        if (isOnWay && Meets(place, there.x, float(name->Width()))) place.y = there.y + row;
    }
}

// A label may keep room for longer words than it has.
Rect SeenPartOf(const Widget& part) {
    Rect area = Widget::BoundsOf(part.gameObject, nullptr, false);
    if (auto label = part.Get<Label>()) {
        // The area shrinks towards the pivot. A label from 0 to 200 with its pivot at 100 and
        // words 50 wide has a share of 0.25 and becomes 75 to 125. The lower bound of 1 avoids
        // dividing by zero.
        const float share = label->Layout().size.x / std::max(label->Area().width, 1.0f);
        const float pivot = part.gameObject->Position().x;
        area.x = pivot + (area.x - pivot) * share;
        area.width *= share;
    }
    return area;
}

std::vector<Rect> UpperEdge() {
    constexpr float seen = 0.4f;
    std::vector<Rect> parts;
    for (const auto& part : upperEdge)
        if (part && part->ActiveAndEnabled() && part->FinalAlpha() > seen) parts.push_back(SeenPartOf(*part));
    std::erase_if(parts, [](const Rect& part) { return part.y < 0; });  // numbers stand above what lies at the foot
    return parts;
}

void StayBelow(Place& place, const Rect& part) {
    constexpr float apart = 0.7f;  // of the letters
    if (Meets(place, part.x + part.width / 2, part.width)) place.y = std::min(place.y, part.y - place.letters * apart);
}

void StayBelow(Place& place, const Place& above) {
    const float room = above.y - HUDContainerView::RowHeight(place.letters, above.letters);
    if (Meets(place, above.x, above.width)) place.y = std::min(place.y, room);
}

void MoveThere(const Place& place, float highest) {
    constexpr float lag = 0.05f;  // also while a blow holds the picture
    HUDText::Entry& text = *place.text;
    const Ref<GameObject>& label = text.label->gameObject;
    const float emitter = place.alone - text.place.y, wanted = place.y - emitter;
    // A new text jumps to its place; older ones cover part of the distance, about a third in a
    // frame of 16 ms. The limit is applied after this easing, so even a text on its way doesn't
    // pass it.
    const float step = text.age > 0 ? std::min(Time::RealDelta() / lag, 1.0f) : 1;
    const float height = std::min(std::lerp(label->LocalPosition().y, wanted, step), highest - emitter);
    text.raised = height - text.place.y;
    label->SetLocalPosition({text.place.x, height, text.place.z});
}

bool LiesOn(const Place& place, Label& name) {
    const Vector3 there = name.gameObject->Position();
    const float row = (place.letters + name.fontSize) / 2;
    return std::abs(place.text->label->gameObject->Position().y - there.y) < row &&
           Meets(place, there.x, float(name.Width()));
}

void FadeNamesBelow(const std::vector<Place>& places) {
    constexpr float returns = 0.3f;  // seconds
    for (const auto& name : names) {
        if (!name || !name->ActiveAndEnabled()) continue;
        const bool isCovered = std::ranges::any_of(places, [&](const Place& place) { return LiesOn(place, *name); });
        name->alpha = isCovered ? 0 : std::min(name->alpha + Time::RealDelta() / returns, 1.0f);
    }
}

float HighestIn(Layer layer) {
    constexpr float belowEdge = 30;
    const auto camera = Camera::For(layer);
    // With no camera the limit is infinite and the later std::min calls have no effect.
    return camera ? camera->ViewportToWorld({0, 1, 0}).y - belowEdge : INFINITY;
}

void KeepApart(std::vector<Place>& places, float highest) {
    for (auto place = places.begin(); place != places.end(); ++place) {
        for (auto below = places.begin(); below != place; ++below) StandAbove(*place, *below);
        StandAboveNames(*place);
    }
    const std::vector<Rect> edge = UpperEdge();
    // Going down from the top, this pass has the last word over the first. With highest at 500 and
    // a row of 35.2, texts at 520 and 485 that meet end at 500 and 464.8. Names aren't considered
    // again, so a text may be pressed onto one.
    for (auto place = places.rbegin(); place != places.rend(); ++place) {
        place->y = std::min(place->y, highest);
        for (const Rect& part : edge) StayBelow(*place, part);
        for (auto above = places.rbegin(); above != place; ++above) StayBelow(*place, *above);
    }
    for (const Place& place : places) MoveThere(place, highest);
}

}

void HUDContainerView::OnLateFrame() {
    if (BattleUtils::IsPaused()) return;
    std::vector<Place> places = PlacesFromBelow();
    if (!places.empty()) KeepApart(places, HighestIn(gameObject->layer));
    FadeNamesBelow(places);
}

}
