/*
 * Searches the current screen for what a player would take as broken, such as raw text keys, cut
 * labels, buttons over buttons and notices over something to read. ScreenFaults goes through the
 * live objects of the scenes and returns a sentence with the object's path for each fault;
 * NoticeFaults is its part about notices and can be used alone. Places are compared in screen
 * pixels, so limits in interface units are first multiplied by the current unit. Some checks
 * change an alpha or a touch centre for a moment and put it back before they go on.
 */
#include "tests/runner/screen_faults.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/interface.h"
#include "engine/ui/lists.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/battle/models/model_stage.h"
#include "game/tutorial/pointer_view.h"
#include "game/ui_services/free_place.h"
#include "game/ui_services/notice_popup.h"
#include "tests/runner/hands.h"
#include <regex>
#include <fmt/format.h>

namespace runner {
namespace {

constexpr float faint = 0.05f;      // less alpha than this is not read
constexpr float slack = 2;          // interface units by which text may stand out
constexpr float backdrop = 0.25f;   // of the screen: what is larger takes taps, but is no button
constexpr float roundingOff = 1;    // interface units by which a notice may touch what is read or tapped
constexpr float buttonRim = 0.08f;  // of a button, on each side, that may lie over another

// ---- Rectangles, in pixels

Rect ScreenArea() { return {0, 0, float(Screen::Width()), float(Screen::Height())}; }

// Takes the corners in either order, as a mirrored object swaps them, and so never gives a
// negative size.
Rect Between(Vector2 a, Vector2 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

// Carries two opposite corners from the object's own space through the world to the pixels of the
// camera for its layer. Without such a camera the area is empty.
Rect OnScreen(const Ref<GameObject>& object, const Rect& area) {
    auto camera = Camera::For(object->layer);
    if (!camera) return {};
    auto pixel = [&](float x, float y) { return Vector2(camera->WorldToScreen(object->World().Point({x, y, 0}))); };
    return Between(pixel(area.x, area.y), pixel(area.Right(), area.Top()));
}

Rect OnScreen(const Ref<Widget>& widget) { return OnScreen(widget->gameObject, widget->Area()); }

using ui_services::Common;

bool IsEmpty(const Rect& area) { return area.width <= 0 || area.height <= 0; }

// Only the worse side counts. With an interface unit of 1.5 the slack is 3 pixels: in a frame from
// 100 to 300, text from 98 to 302 still passes, while text from 96 leaves it.
bool LeavesSideways(const Rect& text, const Rect& frame) {
    return std::max(frame.x - text.x, text.Right() - frame.Right()) > slack * Screen::InterfaceUnit();
}
bool LeavesUpright(const Rect& text, const Rect& frame) {
    return std::max(frame.y - text.y, text.Top() - frame.Top()) > slack * Screen::InterfaceUnit();
}
bool Leaves(const Rect& text, const Rect& frame) { return LeavesSideways(text, frame) || LeavesUpright(text, frame); }

// ---- What labels say

bool IsShown(const Ref<Widget>& widget) {
    // The two alphas are multiplied: 0.2 and 0.2 make 0.04, which is below faint, though neither
    // is by itself.
    return widget->ActiveAndEnabled() && widget->GetPanel() && Camera::For(widget->gameObject->layer) &&
           widget->FinalAlpha() * widget->color.a >= faint;
}

bool IsBareKey(const std::string& text) {
    // Finds "SHOP_TITLE" even in the middle of a sentence, but not "Group_1", whose second letter
    // is small.
    static const std::regex keyShape(R"(\b[A-Z][A-Z0-9]+(_[A-Za-z0-9]+)+\b)");
    if (std::regex_search(text, keyShape)) return true;
    if (!app::Localization::HasTerm(text)) return false;
    bool isOneWord = text.find('_') == text.npos;
    // Here the whole text is a known term. With an underscore it is a key. A single word is one
    // only if it is in capitals and its translation is another word: "GOLD" for "Gold" passes,
    // "ATK" for "Attack" is a fault.
    return !isOneWord || (text == ToUpper(text) && text != ToUpper(app::Localization::Translation(text)));
}

std::optional<std::string> FaultOfWords(const Ref<Label>& label) {
    // Matches "{0}" and "{1:N0}", but not braces around a name.
    static const std::regex placeholder(R"(\{\d+([:,][^}]*)?\})");
    // A literal label is spared both tests of its words; its place is still checked by
    // FaultOfPlace.
    if (label->literal) return {};
    std::string text = WithoutMarkup(label->text);
    if (std::regex_search(text, placeholder)) return "has an unfilled placeholder";
    if (IsBareKey(text)) return "shows a bare key";
    return {};
}

// ---- Where they lie

Rect LettersOf(const Ref<Label>& label) { return OnScreen(label->gameObject, ui_services::Letters(label)); }

// Climbs to the root, so everything below a loose object is loose too. The missing parent at the
// top ends the climb with false.
bool IsLoose(const Ref<GameObject>& object) {
    return object && (object->tag == "Loose" || object->Get<FollowTarget>() || IsLoose(object->Parent()));
}

// A border on any side marks a picture as made to stretch, which FrameOf takes as the sign of a
// frame rather than an icon.
bool Stretches(const Ref<Sprite>& sprite) {
    auto* picture = sprite->Found();
    return picture && std::ranges::any_of(picture->border, [](float width) { return width > 0; });
}

// The last sprite drawn under the label's own place that is its parent or is made to stretch.
Ref<Sprite> FrameOf(const Ref<Label>& label, const Rect& letters) {
    Vector2 pivot = OnScreen(label->gameObject, {}).Center();
    // The probe moves from the pivot a twentieth of the way to the middle of the letters: from 100
    // toward 200 it lands at 105. A pivot right on a frame's edge thus falls on the side where the
    // text is.
    Vector2 place = pivot + (letters.Center() - pivot) * 0.05f;
    Ref<Sprite> frame;
    bool labelPassed = false;
    for (auto& widget : Interface::WidgetsOf(*label->GetPanel())) {
        labelPassed |= widget.Raw() == label.Raw();
        // At equal depth the order of the panel's widgets decides, so labelPassed has to be
        // updated before this line.
        bool isUnder = widget->depth < label->depth || (widget->depth == label->depth && !labelPassed);
        auto sprite = Cast<Sprite>(widget);
        if (!sprite || !isUnder || !IsShown(sprite) || !OnScreen(widget).Contains(place)) continue;
        // A deeper sprite stays; at equal depth the later one replaces it, as it is drawn on top.
        if (frame && frame->depth > sprite->depth) continue;
        if (Stretches(sprite) || sprite->gameObject == label->gameObject->Parent()) frame = sprite;
    }
    return frame;
}

// Lists may cut text in the direction in which they scroll.
bool IsCutOff(const Rect& letters, const Ref<Panel>& clip, const Rect& region) {
    // A clipping panel without a scroll view excuses neither direction; one that moves both ways
    // excuses both.
    auto view = clip->Get<ScrollView>();
    bool scrollsSideways = view && view->movement != ScrollMovement::Vertical;
    bool scrollsUpright = view && view->movement != ScrollMovement::Horizontal;
    return (!scrollsSideways && LeavesSideways(letters, region)) || (!scrollsUpright && LeavesUpright(letters, region));
}

std::optional<std::string> FaultOfPlace(const Ref<Label>& label) {
    if (IsLoose(label->gameObject)) return {};
    Rect letters = LettersOf(label);
    Rect seen = letters;
    // Goes from the innermost panel outward, and each clipping one narrows what is still seen
    // before the next is asked.
    for (auto panel = label->GetPanel(); panel; panel = Panel::Of(panel->gameObject->Parent())) {
        if (panel->clipping == Clipping::None) continue;
        Rect region = OnScreen(panel->gameObject, panel->Region());
        // Text wholly outside a clipping region is seen by nobody, for instance when its list is
        // scrolled on, and is no fault.
        if (IsEmpty(Common(seen, region))) return {};
        if (IsCutOff(seen, panel, region)) return "is cut off by " + panel->gameObject->name;
        seen = Common(seen, region);
    }
    // The screen is compared with the visible rest, since what a list has rightly cut may lie far
    // outside. The label's own frame and the sprite below are compared with all its letters.
    if (Leaves(seen, ScreenArea())) return "leaves the screen";
    if (Leaves(letters, OnScreen(label))) return "leaves its own frame";
    auto frame = FrameOf(label, letters);
    if (frame && Leaves(letters, OnScreen(frame))) return "leaves its frame " + frame->gameObject->name;
    return {};
}

// ---- Buttons

bool IsButton(const Ref<TouchArea>& area) {
    // A real button or toggle counts at any size; the limit on size is only for other areas that
    // answer a click.
    if (area->Get<Button>() || area->Get<Toggle>()) return true;
    auto from = PixelOn(area, {0, 0});
    if (area->onClick.Empty() || !from) return false;
    Rect covered = Between(*from, *PixelOn(area, {1, 1}));
    // On a screen of 1920 by 1080, an area of 960 by 540 is exactly a quarter and so already a
    // backdrop.
    return covered.width * covered.height < backdrop * ScreenArea().width * ScreenArea().height;
}

// What the finger would hit if this area were not there, however near others are.
Ref<TouchArea> Beneath(const Ref<TouchArea>& area, Vector2 pixel) {
    constexpr Vector2 farAway{1e6f, 1e6f};
    // The area is moved away only for this one hit test and must be back before anything else asks
    // for touches.
    Vector2 center = std::exchange(area->center, farAway);
    auto next = Touches::At(pixel);
    area->center = center;
    // The hit test may answer with an area that is merely near, so the one found must itself hold
    // the pixel.
    return next && next->Holds(Touch{0, pixel}.On(next->gameObject)) ? next : Ref<TouchArea>();
}

// A button on another one is part of it, and a popup's cover or frame keeps its buttons from those behind.
Ref<TouchArea> ButtonCoveredBy(const Ref<TouchArea>& button) {
    // Makes a grid of 25 points between 8 and 92 percent of each axis, so an overlap within the
    // rim is never probed.
    constexpr float parts[] = {buttonRim, 0.3f, 0.5f, 0.7f, 1 - buttonRim};
    for (float x : parts)
        for (float y : parts) {
            auto pixel = PixelOn(button, {x, y});
            // Where something else already takes the touch, this button covers nothing and the
            // point says nothing about it.
            if (!pixel || Touches::At(*pixel) != button) continue;
            auto next = Beneath(button, *pixel);
            if (!next || next->Pressed()) continue;  // under a finger a button reaches farther
            if (IsButton(next) && !button->gameObject->Inside(next->gameObject)) return next;
        }
    return {};
}

// ---- Notices

bool StandsStill(const Ref<ui_services::NoticePopup>& notice) {
    // A notice still on its way has its anchor's parent away from the local origin; measured then,
    // it would seem to cover what it only passes.
    return notice->anchor->gameObject->Parent()->LocalPosition().Length() < roundingOff;
}

// What is loose or stands in a scrolling list doesn't keep its place, so a notice over it is no
// fault; parts of notices are left to the check in NoticeFaults.
bool MayBeCovered(const Ref<GameObject>& object) {
    return IsLoose(object) || object->GetAbove<ui_services::NoticePopup>() || object->GetAbove<ScrollView>() ||
           object->GetAbove<ScrollBar>();
}

bool IsReadOrTapped(const Ref<Widget>& widget) {
    // Labels, progress bars and objects tagged "Words" count as read. Other sprites matter only as
    // part of an active button.
    if (Cast<Label>(widget) || widget->Get<ProgressBar>() || widget->gameObject->tag == "Words") return true;
    const auto area = widget->GetAbove<TouchArea>();
    return Cast<Sprite>(widget) && area && area->ActiveAndEnabled() && IsButton(area);
}

using Pixels = std::vector<std::uint8_t>;
// The alpha is zero only while the picture is taken, so the result shows the screen with this one
// widget gone.
Pixels Without(const Ref<Widget>& widget) {
    const float alpha = std::exchange(widget->alpha, 0);
    auto picture = Screen::Pixels();
    widget->alpha = alpha;
    return picture;
}

// Clearly: what only shines, or lies behind a veil, makes little difference.
bool Differ(const Pixels& a, const Pixels& b, const Rect& place) {
    // One colour channel must differ by more than 75 for a pixel to count: 200 against 120 does,
    // 200 against 130 doesn't. At least 13 such pixels are needed.
    constexpr int clearly = 75, few = 12;
    // Keeps the loops inside the picture; a place that reaches over the screen's edge would
    // otherwise read beyond the buffer.
    const Rect area = Common(place, ScreenArea());
    int pixels = 0;
    for (int y = int(std::ceil(area.y)); y < int(area.Top()); ++y)
        for (int x = int(std::ceil(area.x)); x < int(area.Right()); ++x) {
            // Four bytes make a pixel and rows are as wide as the screen: at a width of 1920, x =
            // 10 and y = 2 begin at byte 15400. The fourth byte isn't compared.
            const auto at = std::size_t(y * Screen::Width() + x) * 4;
            int most = 0;
            for (auto i = at; i < at + 3; ++i) most = std::max(most, std::abs(int(a[i]) - int(b[i])));
            pixels += most > clearly;
        }
    return pixels > few;
}

// Whatever would be seen there leaves another picture when it is gone.
void TellWhatLiesBelow(const Ref<ui_services::NoticePopup>& notice, std::vector<std::string>& faults) {
    const Rect box = OnScreen(notice->anchor);
    if (Leaves(box, ScreenArea())) faults.push_back("a notice leaves the screen");
    // Shrinks the box on each side, so that mere contact is no covering: with a unit of 2, a box
    // of 200 by 80 becomes 196 by 76.
    const float rim = roundingOff * Screen::InterfaceUnit();
    const Rect place{box.x + rim, box.y + rim, box.width - 2 * rim, box.height - 2 * rim};
    const auto panel = notice->Get<Panel>();
    // The notice itself is hidden until the end of the loop, because the pictures must show what
    // lies under it. The first is the reference, and each candidate is then taken out in turn and
    // compared with it.
    const float alpha = std::exchange(panel->alpha, 0);
    const auto whole = Screen::Pixels();
    for (auto& widget : Scenes::All<Widget>())
        if (IsShown(widget) && !IsEmpty(Common(place, OnScreen(widget))) && IsReadOrTapped(widget) &&
            !MayBeCovered(widget->gameObject) && Differ(whole, Without(widget), place))
            faults.push_back("a notice covers " + PathOf(widget->gameObject));
    panel->alpha = alpha;
}

// ---- Hands

// A sign beside its target is to be read whole; one on a target that is larger than the hand may be touched.
std::vector<std::string> SignsUnderTheHandOf(const Ref<tutorial::TutorialPointerView>& pointer) {
    std::vector<std::string> faults;
    const auto target = pointer->Target();
    const auto hand = pointer->icon_hand->GetBelow<Sprite>();
    if (!target || !target->Get<Widget>() || !hand || !IsShown(hand)) return faults;
    const Rect area = OnScreen(target->Get<Widget>());
    const Rect cover = OnScreen(hand);
    for (auto& sign : target->AllBelow<Label>()) {
        const Rect words = OnScreen(sign);
        // If the target is 200 high and the hand 90, words whose middle is under the hand are a
        // fault. With a target of 60 the hand can't help covering them, and they pass.
        const bool isHidden = area.height > cover.height && cover.Contains(words.Center());
        // A sign whose middle lies outside the target may not be touched by the hand at all.
        const bool isTouched = !area.Contains(words.Center()) && !IsEmpty(Common(cover, words));
        if (IsShown(sign) && (isHidden || isTouched)) faults.push_back("a hand covers " + PathOf(sign->gameObject));
    }
    return faults;
}

// ---- Figures

// A hero or pet on display has a camera of its own, which must draw before what opens over his screen.
std::vector<std::string> PopupsBehindTheFigureOn(const Ref<battle::ModelStage>& stage) {
    std::vector<std::string> faults;
    auto root = stage->Root();
    auto screen = stage->GetAbove<ui_services::BasePopup>();
    // Without a popup above the stage or a figure on it there is nothing to compare.
    if (!screen || root->Children().empty()) return faults;
    auto& shown = app::Service::Get<ui_services::PopupManager>()->Shown();
    // Begins at the figure's own screen, so only popups that come after it in the list are tested.
    // If the screen isn't shown, the search gives the end and the loop doesn't run.
    for (auto popup = std::ranges::find(shown, screen); popup != shown.end(); ++popup)
        if (*popup != screen && Camera::For((*popup)->gameObject->layer)->order < Camera::For(root->layer)->order)
            faults.push_back(PathOf((*popup)->gameObject) + " lies behind the figure of " + PathOf(screen->gameObject));
    return faults;
}

}

std::vector<std::string> NoticeFaults() {
    std::vector<std::string> faults;
    std::vector<Ref<ui_services::NoticePopup>> notices;
    for (auto& notice : Scenes::All<ui_services::NoticePopup>())
        if (notice->ActiveAndEnabled() && StandsStill(notice)) notices.push_back(notice);
    for (auto& notice : notices) {
        TellWhatLiesBelow(notice, faults);
        // Each further notice is compared with the first one found, which is skipped itself since
        // it would always overlap its own box.
        if (notice != notices.front() && !IsEmpty(Common(OnScreen(notice->anchor), OnScreen(notices.front()->anchor))))
            faults.push_back("a notice covers another");
    }
    return faults;
}

std::vector<std::string> ScreenFaults() {
    std::vector<std::string> faults;
    for (auto& label : Scenes::All<Label>()) {
        // A label without glyphs draws nothing, so neither its words nor its place can be wrong.
        if (!IsShown(label) || label->Layout().glyphs.empty()) continue;
        // Both tests are always made, so one label can add two faults.
        for (auto& fault : {FaultOfWords(label), FaultOfPlace(label)})
            if (fault) faults.push_back(fmt::format("{} (\"{}\") {}", PathOf(label->gameObject), label->text, *fault));
    }
    for (auto& area : Scenes::All<TouchArea>()) {
        if (!area->ActiveAndEnabled() || !IsButton(area)) continue;
        if (auto covered = ButtonCoveredBy(area))
            faults.push_back(PathOf(area->gameObject) + " covers the button " + PathOf(covered->gameObject));
    }
    std::ranges::move(NoticeFaults(), std::back_inserter(faults));
    for (auto& pointer : Scenes::All<tutorial::TutorialPointerView>())
        std::ranges::move(SignsUnderTheHandOf(pointer), std::back_inserter(faults));
    for (auto& stage : Scenes::All<battle::ModelStage>())
        if (stage->ActiveAndEnabled()) std::ranges::move(PopupsBehindTheFigureOn(stage), std::back_inserter(faults));
    return faults;
}

}
