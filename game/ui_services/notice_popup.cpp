#include "game/ui_services/notice_popup.h"
#include "engine/render/screen.h"
#include "game/app/service.h"
#include "game/ui_services/free_place.h"
#include "game/ui_services/utils.h"

namespace ui_services {

void NoticePopup::SetText(const std::string& text) {
    lb_text->text = text;
    aspect = 0;
    NoticePopup::OnFrame();
}

// It may have been closed halfway.
void NoticePopup::PlayFromStart() {
    for (auto& tween : PlayTween->gameObject->AllBelow<Tweener>(true))
        if (tween->group == PlayTween->tweenGroup) tween->Restart();
    PlayTween->Play();
}

// ---- How the words are set

static constexpr int mostLines = 4;
static constexpr int besideBox = 8;

void NoticePopup::FindWordings() {
    wordings.clear();
    const auto& [sizes, margin] = GetLetters();
    const int widest = int(float(Screen::Width()) / Screen::InterfaceUnit() - margin.x) - besideBox;
    const float smallest = sizes.back();
    for (int lines = 1; lines <= mostLines; ++lines)
        for (float letters : sizes)
            if (letters != smallest) Measure(letters, lines, widest);
    for (int lines = 1; lines <= mostLines; ++lines) Measure(smallest, lines, widest);
    if (wordings.empty()) Add(smallest, widest);
}

// The narrowest box of so many lines.
void NoticePopup::Measure(float letters, int lines, int widest) {
    constexpr int shortestLine = 200, step = 10;
    lb_text->fontSize = letters;
    lb_text->fit = LabelFit::Free;
    const int whole = lb_text->Width();
    if (lines == 1 && whole <= widest) Add(letters, 0);
    if (lines == 1 || whole / lines < shortestLine) return;
    lb_text->fit = LabelFit::Grow;
    for (int width = whole / lines; width <= widest; width += step) {
        lb_text->width = width;
        if (int(lb_text->Layout().lines.size()) <= lines) return Add(letters, width);
    }
}

void NoticePopup::Add(float letters, int width) {
    SetWords(letters, width);
    const Vector2 words{float(lb_text->Width()), float(lb_text->Height())};
    wordings.push_back({letters, width, words + GetLetters().margin});
}

void NoticePopup::SetWords(float letters, int width) {
    lb_text->fontSize = letters;
    lb_text->fit = width ? LabelFit::Grow : LabelFit::Free;
    if (width) lb_text->width = width;
}

void NoticePopup::Set(const Wording& wording) {
    SetWords(wording.letters, wording.width);
    anchor->SetSize(int(wording.box.x), int(wording.box.y));
    for (auto& side : negative) side->left.offset = -anchor->width / 2;
    for (auto& side : positive) side->right.offset = anchor->width / 2;
}

// ---- Where they lie

static Ref<BasePopup> FrontBelowNotices() {
    const auto popups = app::Service::Get<PopupManager>();
    if (!popups) return {};
    const auto& shown = popups->Shown();
    const auto isOther = [](const Ref<BasePopup>& popup) { return popup && !Cast<NoticePopup>(popup); };
    const auto front = std::find_if(shown.rbegin(), shown.rend(), isOther);
    return front == shown.rend() ? Ref<BasePopup>() : *front;
}

// It looks anew when the screen gets another shape, and when another window opens before it can have been noticed. Once
// it is read it stays, and only makes way for what appears below it.
void NoticePopup::OnFrame() {
    constexpr double openingTime = 0.3, untilNoticed = 0.2;
    constexpr int framesToALook = 6;
    const auto nowInFront = FrontBelowNotices();
    const bool hasNewShape = aspect != Utils::GetAspect();
    if (hasNewShape) {
        FindWordings();
        noticed = Time::Real() + untilNoticed;
    }
    if (hasNewShape || front != nowInFront) {
        aspect = Utils::GetAspect();
        front = nowInFront;
        if (Time::Real() < noticed) area = {};
        settled = Time::Real() + openingTime;
        return FindPlace();
    }
    if (Time::Real() > settled && Time::Frame() % framesToALook == 0) FindPlace();
}

// Lists don't count: one can move them, and whoever scrolls would drive the notice to and fro.
static float CoveredOutsideLists(const std::vector<Sight>& sights, const Rect& area) {
    float covered = 0;
    for (auto& sight : sights) {
        const float width = std::min(sight.area.Right(), area.Right()) - std::max(sight.area.x, area.x);
        const float height = std::min(sight.area.Top(), area.Top()) - std::max(sight.area.y, area.y);
        if (!sight.isInList && width > 0 && height > 0) covered += sight.weight * width * height;
    }
    return covered;
}

void NoticePopup::FindPlace() {
    constexpr float belowCounters = 258, foot = -330;
    constexpr float little = 500;  // square units that aren’t worth a move
    const auto sights = SightsBelow(gameObject);
    if (area.width > 0 && CoveredOutsideLists(sights, area) < little) return;
    static FreePlaces places;
    places.Look(sights);
    std::vector<Vector2> boxes;
    for (auto& wording : wordings) boxes.push_back(wording.box);
    const bool isWindow = front && front->gameObject->Find("Cover") && front->gameObject->Find("Frame");
    const auto best = places.Best(boxes, {0, isWindow ? foot : belowCounters});
    if (area.width > 0 && places.CoveredBy(area) < 2 * places.CoveredBy(best.area) + little) return;
    area = best.area;
    Set(wordings[best.size]);
    const Vector2 middle = area.Center();
    gameObject->SetLocalPosition({middle.x, middle.y, 0});
}

}
