/*
 * Points at one target until the player answers. Each late frame looks the target up again, moves
 * the anchor, hand and words to it, and cuts a hole in the dark or lays a copy there. Touches are
 * judged by Answers, and Answer closes the view and completes the stage. A pointer that demands a
 * touch gives up once its target has been out of reach too long, while a hint hides as soon as its
 * target is gone. OnDisable gives back the held scroll, the copy and the key focus.
 */
#include "game/tutorial/pointer_view.h"
#include "engine/core/log.h"
#include "engine/ui/lists.h"
#include "engine/ui/key_focus.h"
#include "game/app/localization.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/highlights.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace tutorial {

using namespace ui_services;
using app::LocalizationText;
using Condition = TutPointerCompleteCondition;

namespace {

const Registered<TutorialPointerView> registered;

constexpr float patience = 1.5f;  // seconds that a pointer waits for its target
constexpr int unknownTargetSize = 120;
constexpr float holeMargin = 8;
constexpr float handRoom = 104;     // between the target's middle and the words
constexpr float handReach = 0.35f;  // from the target's middle to the tip of a hand, in its heights
constexpr float onTarget = 14;      // lies the tip of a hand from beside it
constexpr Vector2 halfHand{36, 57};
constexpr float screenMargin = 34;
constexpr float halfWordsHeight = 40;

void LogMissingTarget(const PointerTutParameter& pointer) {
    LogWarning("null tutorial anchor: {}", ToText(pointer.anchorObject));
}

}

void TutorialPointerView::OnCreate() {
    TutorialPopup::OnCreate();
    shade->material = Material::New("Mask");
    shade->material->SetFloat("_HoleSoft", holeMargin);
    particleRunAroundFx = Utils::SpawnParticleRunAroundFx(marks);
    Utils::SpawnParticleRunCircleFx(circle_particle);
}

Ref<GameObject> TutorialPointerView::Target() const {
    if (!stage || !ActiveAndEnabled()) return {};
    auto target = TutorialTools::GetAnchorObj(Parameter().anchorObject);
    // The register can still hold an object whose screen is hidden, so an inactive one counts as
    // none.
    return target && target->Active() ? target : Ref<GameObject>();
}

bool TutorialPointerView::Darkens() const { return Parameter().RequireTouchToTarget() && !Parameter().DisableMask(); }

void TutorialPointerView::OnShow() {
    const Condition condition = Parameter().condition;
    outOfReach = 0;
    btn_touch->SetActive(condition == Condition::CLICK_ANY_WHERE);
    // With DISABLE_TARGET_COLLIDE the anchor takes the touch in the target's place, which is why
    // Answers then compares with the anchor.
    anchor->Get<TouchArea>()->SetEnabled(condition == Condition::CLICK_ANY_WHERE ||
                                         condition == Condition::DISABLE_TARGET_COLLIDE);
    // A provisional size, as the container fits its blockers to this anchor even before the target
    // is found.
    anchor->SetSize(unknownTargetSize, unknownTargetSize);
    shade->gameObject->SetActive(Darkens());
    shade->material->SetColor("_HoleSize", {0, 0, 0, 0});
    lb_tap->text = LocalizationText::GetString(Parameter().text_tapHere);
    ShowShape();

    auto target = Target();
    if (!target) {
        if (!Parameter().RequireTouchToTarget()) LogMissingTarget(Parameter());  // any other waits for it first
        // The stage stays open without marks, and OnLateFrame goes on looking for the target.
        return marks->SetActive(false);
    }
    // Held so that a drag on the target doesn't scroll its list away from the pointer. OnDisable
    // switches it on again.
    if ((heldScroll = target->Get<DragScroll>())) heldScroll->SetEnabled(false);
    Follow(target);
}

void TutorialPointerView::ShowShape() {
    using enum PointerShapeType;
    const PointerShapeType shape = Parameter().shape;
    marks->SetActive(true);
    icon_hand->SetActive(shape == HAND || shape == CIRCLE);
    icon_handReverse->SetActive(shape == HAND_REVERSE);
    circle->gameObject->SetActive(shape == CIRCLE);
    circle_particle->SetActive(shape == CIRCLE_PARTICLE);
    particleRunAroundFx->Stop();
    particleRunAroundFx->gameObject->SetActive(shape == SQUARE);
    if (shape != SQUARE) return;
    particleRunAroundFx->Setup(anchor->gameObject, 1, 2, true);
    particleRunAroundFx->Play();
}

void TutorialPointerView::OnDisable() {
    if (auto scroll = std::exchange(heldScroll, {})) scroll->SetEnabled(true);
    if (auto copy = std::exchange(clone, {})) copy->Destroy();
    KeyFocus::Suggest({});
}

void TutorialPointerView::OnLateFrame() {
    if (!stage) return;
    auto target = Target();
    if (target) Follow(target);
    marks->SetActive(target && !IsCovered(target));
    auto under = UnderHand();
    // Keys are led to the object under the hand only if pressing it would answer. A joystick is
    // left out, since its own value is read below.
    if (under && Answers(under->gameObject) && !under->Get<Joystick>()) KeyFocus::Suggest(under);
    // A hint leaves here in every case, so neither isDone nor the patience ends it.
    if (!Parameter().RequireTouchToTarget()) {
        if (!target) stage->HideTutorial();
        return;
    }
    if (Parameter().isDone && Parameter().isDone()) return Answer();
    // The keys that move the stick touch nothing.
    auto stick = target ? target->Get<Joystick>() : nullptr;
    if (stick && stick->Pressed() && stick->Value() != Vector2()) return Answer();

    // Only an unbroken wait counts: after 1.4 seconds out of reach, a single frame within reach
    // sets it back to 0.
    outOfReach = CanBeTouched(target) ? 0 : outOfReach + Time::RealDelta();
    if (outOfReach < patience) return;
    LogMissingTarget(Parameter());
    // Completing the stage without a touch keeps a lost target from holding the player up.
    Answer();
}

Ref<TouchArea> TutorialPointerView::UnderHand() const {
    // Looks at the middle of the anchor, so Follow must have moved it to the target earlier in the
    // frame.
    return Touches::At(Camera::For(gameObject->layer)->WorldToScreen(anchor->gameObject->Position()));
}

bool TutorialPointerView::CanBeTouched(const Ref<GameObject>& target) const {
    if (Parameter().condition == Condition::CLICK_ANY_WHERE) return true;
    // Without the dark it is enough that the target exists. If a popup covers it, the marks hide
    // and the pointer waits instead of giving up.
    if (!target || !Darkens()) return bool(target);
    // In the dark the player can't clear away what covers the target, so the area under the hand
    // must itself be one that answers.
    auto under = UnderHand();
    return under && Answers(under->gameObject);
}

// Hand and words lie above all popups, whose buttons they must not hide.
bool TutorialPointerView::IsCovered(const Ref<GameObject>& target) const {
    if (Darkens()) return false;
    auto under = UnderHand();
    // A part of the target, or the object that encloses it, isn't a cover, and neither is an empty
    // spot.
    return under && !under->gameObject->Inside(target) && !target->Inside(under->gameObject);
}

void TutorialPointerView::Follow(const Ref<GameObject>& target) {
    Rect area = Widget::BoundsOf(target, gameObject, !target->Get<Widget>());
    const Vector2 middle = area.Center();
    anchor->gameObject->SetLocalPosition({middle.x, middle.y, 0});
    anchor->SetSize(int(area.width), int(area.height));
    // The width serves for both sides, so the ring stays a circle around an oblong target.
    circle->SetSize(int(area.width), int(area.width));
    marks->SetLocalPosition({middle.x, middle.y, 0});
    PlaceWords(area);
    if (!Darkens()) return;
    if (Parameter().clone) PlaceClone(target);
    else PlaceHole(area);
}

void TutorialPointerView::PlaceClone(const Ref<GameObject>& target) {
    // Copied once per showing. Later frames carry over only size, scale and place, so other
    // changes to the target don't reach the copy.
    if (!clone) {
        clone = Utils::CloneObjectClearComponent(cloneRoot, target);
        clone->name = "Clone";
    }
    if (auto face = clone->Get<Sprite>()) {
        // Anchors copied along with the sprite could override the size set next.
        face->ClearAnchors();
        face->SetSize(target->Get<Sprite>()->Width(), target->Get<Sprite>()->Height());
    } else if (auto frame = target->Get<Widget>()) {
        auto own = clone->GetOrAdd<Widget>();  // its parts may be anchored to it
        own->pivot = frame->pivot;
        own->SetSize(frame->Width(), frame->Height());
    }
    clone->SetLocalScale(target->WorldScale());
    Utils::SetPosition(clone, target);
}

bool TutorialPointerView::IsRound(PointerShapeType shape, Vector2 size) {
    if (shape == PointerShapeType::SQUARE) return false;
    if (shape == PointerShapeType::CIRCLE || shape == PointerShapeType::CIRCLE_PARTICLE) return true;
    // For a hand, the shorter side must be at least four fifths of the longer. 100 by 80 compares
    // 400 with 400 and is round; 100 by 79 compares 395 with 400 and isn't.
    return 5 * std::min(size.x, size.y) >= 4 * std::max(size.x, size.y);
}

void TutorialPointerView::PlaceHole(const Rect& area) {
    const Vector3 middle = anchor->gameObject->Position();
    // A target of 100 by 80 gets half sides of 58 and 48. A round hole uses 58 for both, and a
    // square one keeps them, with corners of 16.
    const float halfWidth = area.width / 2 + holeMargin, halfHeight = area.height / 2 + holeMargin;
    const bool isRound = IsRound(Parameter().shape, {area.width, area.height});
    const float radius = std::max(halfWidth, halfHeight);
    shade->material->SetColor("_HoleCenter", {middle.x, middle.y, 0, 0});
    shade->material->SetColor("_HoleSize", {isRound ? radius : halfWidth, isRound ? radius : halfHeight, 0, 0});
    shade->material->SetFloat("_HoleRound", isRound ? radius : 2 * holeMargin);
}

// How far words of the target reach that stand where the hand would lie: above its middle, or below it for side -1.
float TutorialPointerView::SignBeyond(const Rect& area, float side) const {
    float reach = 0;
    // There is a target here, as Follow is called only with one that Target has just returned.
    for (auto& sign : Target()->AllBelow<Label>()) {
        const Rect words = Widget::BoundsOf(sign->gameObject, gameObject);
        const float way = side * (words.Center().y - area.Center().y);
        // With a target 100 high and side 1, a label 20 high whose middle lies 40 above counts,
        // since 40 is more than 35, and reaches 40 + 10 = 50. One that lies 30 above is passed
        // over.
        if (way > area.height * handReach) reach = std::max(reach, way + words.height / 2);
    }
    return reach;
}

// Hand and words lie on the side where there is more room, and within the screen.
void TutorialPointerView::PlaceWords(const Rect& area) {
    const Rect screen = ScreenIn(gameObject);
    const Vector2 middle = area.Center();
    // Includes the margin, so words kept this far from an edge leave 34 units free beside them.
    const float half = float(lb_tap->Width()) / 2 + screenMargin;
    if (Parameter().beside) {
        const float side = middle.x < screen.Center().x ? 1 : -1;
        // The tip lies 14 units inside the target's edge: a width of 100 gives 50 - 14 = 36 from
        // the middle.
        const float edge = side * (area.width / 2 - onTarget);
        // Lifts hand and words near the bottom. With the screen's bottom at -360 and the target at
        // -340, the rise is 20, which puts the middle of the words 40 above the bottom.
        const float rise = std::max(0.0f, screen.y + halfWordsHeight - middle.y);
        icon_hand->SetLocalPosition({edge, rise, 0});
        // Undoes a flip that the upright placing below may have left from an earlier stage.
        icon_hand->SetLocalScale({1, 1, 1});
        icon_hand->SetLocalEulerAngles({0, 0, -90 * side});
        return lb_tap->gameObject->SetLocalPosition({edge + side * (handRoom + half), rise, 0});
    }
    const float side = middle.y < screen.Center().y ? 1 : -1;
    // The hand moves out past any label of the target that it would otherwise cover.
    const float edge = std::max(area.height * handReach, SignBeyond(area, side));
    for (auto& hand : {icon_hand, icon_handReverse}) {
        hand->SetLocalPosition({0, side * edge, 0});
        hand->SetLocalEulerAngles({});
        // Side -1 turns the hand upside down, so it points up from below the target.
        hand->SetLocalScale({hand == icon_hand ? 1.0f : -1.0f, side, 1});
    }
    if (Parameter().wordsBeside)
        return lb_tap->gameObject->SetLocalPosition({-halfHand.x - half, side * (edge + halfHand.y), 0});
    // On a screen from -640 to 640, words 200 wide have a half of 134. For a target at 600 they
    // stop at 506, which is -94 from the marks.
    const float x = std::max(screen.x + half, std::min(middle.x, screen.x + screen.width - half));
    lb_tap->gameObject->SetLocalPosition({x - middle.x, side * (edge + handRoom + screenMargin), 0});
}

bool TutorialPointerView::Answers(const Ref<GameObject>& touched) const {
    const Condition condition = Parameter().condition;
    if (condition == Condition::DISABLE_TARGET_COLLIDE) return touched == anchor->gameObject;
    auto target = Target();
    // One return for two cases: without a target nothing answers, and the target itself does.
    if (!target || touched == target) return bool(target);
    // PARENT accepts both directions, a touch on what encloses the target and one on a part of it.
    return condition == Condition::PARENT && (target->Inside(touched) || touched->Inside(target));
}

void TutorialPointerView::OnClick(Ref<GameObject> object) {
    // Stands before the checks of the object, so even a touch that hits nothing answers.
    if (Parameter().condition == Condition::CLICK_ANY_WHERE) return Answer();
    auto area = object ? object->Get<TouchArea>() : nullptr;
    if (!area || !area->Enabled() || object->tag == TutorialManager::MASK) return;
    if (Answers(object)) {
        // With isDone a tap on the target only lets the target react, and OnLateFrame answers once
        // the deed has begun. Under a hint, a tap on some other working button hides the hint
        // instead.
        if (!Parameter().isDone) Answer();
    } else if (!Parameter().RequireTouchToTarget() && area->answersClicks && area->trigger) stage->HideTutorial();
}

void TutorialPointerView::OnDrag(Ref<GameObject> object) {
    if (Parameter().canDrag) OnClick(object);
}

void TutorialPointerView::Answer() {
    // Closed before the stage completes, because OnComplete may show the next stage in this same
    // view, which a later SetActive(false) would close again.
    gameObject->SetActive(false);
    std::exchange(stage, {})->OnComplete();
}

}
