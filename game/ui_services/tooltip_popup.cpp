#include "engine/core/text.h"
#include "engine/render/screen.h"
#include "game/app/service.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/free_place.h"
#include "game/ui_services/utils.h"

namespace ui_services {

static Registered<TooltipPopup> tooltipPopup;

static float TimeToRead(const std::string& words) {
    constexpr float toNotice = 0.8f, perLetter = 0.045f;
    return toNotice + perLetter * float(Length(words));
}

void TooltipPopup::OnCreate() {
    BasePopup::OnCreate();
    PlayTween->onFinished.Add(this, &TooltipPopup::Hide);
    if (fadeOut) usualTime = fadeOut->delay;
}
void TooltipPopup::Show(const ShowTooltipParameter& p) {
    if (auto opening = Get<CustomSound>()) opening->sfx = p.sound;
    SetActive(true);
    lb_text->text = p.text;
    aspect = 0;
    OnFrame();
    widget->alpha = 1;
    timerTween->duration = p.duration;
    if (fadeOut) fadeOut->delay = std::max({usualTime, p.duration, TimeToRead(p.text)});
    for (auto& tween : PlayTween->gameObject->AllBelow<Tweener>(true))
        if (tween->group == PlayTween->tweenGroup) tween->Restart();
    PlayTween->Play();
}

// ---- How the words are set

static constexpr float usualLetters = 28, smallerLetters = 24, smallestLetters = 21;
static constexpr int mostLines = 4;
static constexpr Vector2 margin{17, 4};
static constexpr int besideBox = 8;

void TooltipPopup::FindWordings() {
    wordings.clear();
    const int widest = int(float(Screen::Width()) / Screen::InterfaceUnit() - 2 * margin.x) - besideBox;
    for (int lines = 1; lines <= mostLines; ++lines)
        for (float letters : {usualLetters, smallerLetters, smallestLetters}) Measure(letters, lines, widest);
    if (wordings.empty()) Add(smallestLetters, widest);
}

// The narrowest box of so many lines.
void TooltipPopup::Measure(float letters, int lines, int widest) {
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

void TooltipPopup::Add(float letters, int width) {
    SetWords(letters, width);
    const Vector2 words{float(lb_text->Width()), float(lb_text->Height())};
    wordings.push_back({letters, width, words + margin * 2});
}

void TooltipPopup::SetWords(float letters, int width) {
    lb_text->fontSize = letters;
    lb_text->fit = width ? LabelFit::Grow : LabelFit::Free;
    if (width) lb_text->width = width;
}

void TooltipPopup::Set(const Wording& wording) {
    SetWords(wording.letters, wording.width);
    anchor->SetSize(int(wording.box.x), int(wording.box.y));
    for (auto& side : negative) side->left.offset = -anchor->width / 2;
    for (auto& side : positive) side->right.offset = anchor->width / 2;
}

// ---- Where they lie

static Ref<BasePopup> FrontBelow(const TooltipPopup* notice) {
    const auto popups = app::Service::Get<PopupManager>();
    if (!popups) return {};
    const auto& shown = popups->Shown();
    const auto isOther = [&](const Ref<BasePopup>& popup) { return popup && popup.Raw() != notice; };
    const auto front = std::find_if(shown.rbegin(), shown.rend(), isOther);
    return front == shown.rend() ? Ref<BasePopup>() : *front;
}

// It looks anew when the screen gets another shape, and when another window opens before it can have been noticed. Once
// it is read it stays, and only makes way for what appears below it.
void TooltipPopup::OnFrame() {
    constexpr double openingTime = 0.3, untilNoticed = 0.2;
    constexpr int framesToALook = 6;
    const auto nowInFront = FrontBelow(this);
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

void TooltipPopup::FindPlace() {
    constexpr float belowCounters = 258, foot = -330;
    constexpr float little = 500;  // square units that aren’t worth a move
    const FreePlaces places(SightsBelow(gameObject));
    const float covered = places.CoveredBy(area);
    if (area.width > 0 && covered < little) return;
    std::vector<Vector2> boxes;
    for (auto& wording : wordings) boxes.push_back(wording.box);
    const bool isWindow = front && front->gameObject->Find("Cover") && front->gameObject->Find("Frame");
    const auto best = places.Best(boxes, {0, isWindow ? foot : belowCounters});
    if (area.width > 0 && covered < 2 * places.CoveredBy(best.area) + little) return;
    area = best.area;
    Set(wordings[best.size]);
    const Vector2 middle = area.Center();
    gameObject->SetLocalPosition({middle.x, middle.y - belowCounters, 0});
}

}
