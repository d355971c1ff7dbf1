/*
 * Shows a tooltip for long enough to be read: Show fills in the text and the times and starts the
 * play, and the end of PlayTween calls Hide.
 */
#include "engine/core/text.h"
#include "game/ui_services/common_popups.h"

namespace ui_services {

static Registered<TooltipPopup> tooltipPopup;

static float TimeToRead(const std::string& words) {
    constexpr float toNotice = 0.8f, perLetter = 0.045f;
    return toNotice + perLetter * float(Length(words));
}

void TooltipPopup::OnCreate() {
    BasePopup::OnCreate();
    PlayTween->onFinished.Add(this, &TooltipPopup::Hide);
    // Kept because Show overwrites the delay; otherwise one long text would also hold up the short
    // ones after it.
    if (fadeOut) usualTime = fadeOut->delay;
}

void TooltipPopup::Show(const ShowTooltipParameter& p) {
    if (auto opening = Get<CustomSound>()) opening->sfx = p.sound;
    SetActive(true);
    SetText(p.text);
    widget->alpha = 1;
    timerTween->duration = p.duration;
    // The longest wins: a usual delay of 1, a duration of 2 and 40 letters give 0.8 + 40 * 0.045 =
    // 2.6.
    if (fadeOut) fadeOut->delay = std::max({usualTime, p.duration, TimeToRead(p.text)});
    PlayFromStart();
}

const NoticePopup::Letters& TooltipPopup::GetLetters() const {
    static const Letters letters{{28, 24, 21, 18}, {34, 8}};
    return letters;
}

}
