#include "game/ui_services/notice_popup.h"
#include "engine/render/screen.h"
#include "game/app/service.h"
#include "game/ui_services/free_place.h"
#include "game/ui_services/utils.h"

namespace ui_services {

void NoticePopup::SetText(const std::string& text) {
    lb_text->text = text;
    aspect = Utils::GetAspect();
    area = {};
    constexpr Vector2 belowCounters{0, 258}, aboveFinger{0, 40}, foot{0, -330};
    spots = {belowCounters};
    if (const auto* touch = Touches::Current()) spots.push_back(InUnits(touch->position) + aboveFinger);
    spots.push_back(foot);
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

// Neither what swings for ever counts, nor how a button answers a finger, nor sparks.
static bool ComesIn(const Ref<Tweener>& tween) {
    return tween->ActiveAndEnabled() && tween->style == TweenStyle::Once && !tween->GetAbove<TouchArea>() &&
           (tween->Get<Widget>() || tween->Get<Panel>());
}

bool IsScreenChanging() {
    const auto isBuiltUp = [](const Ref<BasePopup>& popup) {
        return !popup || std::ranges::none_of(popup->gameObject->AllBelow<Tweener>(), ComesIn);
    };
    const auto popups = app::Service::Get<PopupManager>();
    return popups && !std::ranges::all_of(popups->Shown(), isBuiltUp);
}

// It stays where it is read, and makes way for what has come to lie below it; while more comes in, only now and then.
void NoticePopup::OnFrame() {
    constexpr double atRest = 0.2, whileChanging = 0.6;  // from look to look
    const double waited = Time::Real() - lastLook;
    if (aspect != Utils::GetAspect()) {
        aspect = Utils::GetAspect();
        area = {};  // what lies below gets its new place only after this
    } else if (area.width <= 0) {
        FindWordings();
        FindPlace();
    } else if (waited >= atRest) {
        const bool isChanging = IsScreenChanging();
        if (isChanging) tolerated = 0;  // what was in the way may be gone
        if (!isChanging || waited >= whileChanging) FindPlace();
    }
}

void NoticePopup::FindPlace() {
    constexpr float little = 40;  // square units that aren’t worth a move
    lastLook = Time::Real();
    const auto sights = SightsBelow(gameObject);
    const float covered = CoveredBy(area, sights);
    if (area.width > 0 && covered < 2 * tolerated + little) return;
    std::vector<Vector2> boxes;
    for (auto& wording : wordings) boxes.push_back(wording.box);
    static FreePlaces places;
    places.Look(sights);
    const auto best = places.Best(boxes, spots);
    const float least = CoveredBy(best.area, sights);
    const bool isWorthIt = area.width <= 0 || covered >= 2 * least + little;
    tolerated = isWorthIt ? least : covered;
    if (!isWorthIt) return;
    area = best.area;
    Set(wordings[best.size]);
    const Vector2 middle = area.Center();
    gameObject->SetLocalPosition({middle.x, middle.y, 0});
}

}
