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

// It looks anew when the screen gets another shape, and when another window opens before it can have been noticed. Once
// it is read it stays, and only makes way for what appears below it, once that has come to rest.
void NoticePopup::OnFrame() {
    constexpr double untilNoticed = 0.2;
    constexpr int framesToALook = 3;
    const auto nowInFront = FrontWindow();
    const bool hasNewShape = aspect != Utils::GetAspect();
    if (hasNewShape) {
        FindWordings();
        noticed = Time::Real() + untilNoticed;
    }
    if (hasNewShape || front != nowInFront) {
        aspect = Utils::GetAspect();
        front = nowInFront;
        if (Time::Real() < noticed) area = {};
        return FindPlace();
    }
    if (Time::Frame() % framesToALook == 0) FindPlace();
}

void NoticePopup::FindPlace() {
    constexpr float belowCounters = 258, foot = -330;
    constexpr float little = 40;  // square units that aren’t worth a move
    const auto sights = SightsBelow(gameObject);
    const float covered = CoveredBy(area, sights);
    const bool isAtRest = covered == coveredBefore;
    coveredBefore = covered;
    if (area.width > 0 && (covered < little || !isAtRest)) return;
    std::vector<Vector2> boxes;
    for (auto& wording : wordings) boxes.push_back(wording.box);
    const bool isWindow = front && front->gameObject->Find("Cover") && front->gameObject->Find("Frame");
    auto all = Figures();
    std::ranges::copy(sights, std::back_inserter(all));
    static FreePlaces places;
    places.Look(all);
    const auto best = places.Best(boxes, {0, isWindow ? foot : belowCounters});
    if (area.width > 0 && covered < 2 * CoveredBy(best.area, sights) + little) return;
    area = best.area;
    Set(wordings[best.size]);
    const Vector2 middle = area.Center();
    gameObject->SetLocalPosition({middle.x, middle.y, 0});
}

}
