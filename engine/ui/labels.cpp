#include "engine/ui/interface.h"

namespace engine {

static Registered<Label> labelType;
static Registered<Typewriter> typewriterType;

TextStyle Label::Style() const {
    int across = align != LabelAlign::Automatic ? int(align) - 1 : int(pivot) % 3;
    TextStyle s;
    s.font = font;
    s.size = fontSize;
    s.bold = bold;
    s.italic = italic;
    s.markup = !literal;
    s.align = TextAlign(across);
    s.width = fit == LabelFit::Free ? 0 : float(width);
    s.height = fit == LabelFit::Shrink ? float(height) : 0;
    s.letterSpacing = letterSpacing;
    s.lineSpacing = lineSpacing;
    return s;
}

static bool Same(const TextStyle& a, const TextStyle& b) {
    return a.font == b.font && a.size == b.size && a.bold == b.bold && a.italic == b.italic && a.markup == b.markup &&
           a.align == b.align && a.width == b.width && a.height == b.height && a.letterSpacing == b.letterSpacing &&
           a.lineSpacing == b.lineSpacing;
}

const TextLayout& Label::Layout() {
    TextStyle wanted = Style();
    if (fonts != Interface::fonts || text != laidOut || !Same(wanted, laidOutStyle)) {
        fonts = Interface::fonts;
        laidOut = text;
        laidOutStyle = wanted;
        layout = LayOut(text, wanted);
    }
    auto& s = layout.style;
    s.outline = outline;
    s.outlineColor = outlineColor;
    s.shadow = shadow;
    s.shadowColor = shadowColor;
    s.top = gradientTop;
    s.bottom = gradientBottom;
    return layout;
}

void Label::LayOutAnew() { ++Interface::fonts; }

void Label::FitContent() {
    if (fit == LabelFit::Shrink) return;
    auto& size = Layout().size;
    if (fit == LabelFit::Free) width = int(std::ceil(size.x));
    height = int(std::ceil(size.y));
}

void Label::Draw(Canvas& canvas, const Matrix& place, const Color& tint) {
    if (text.empty()) return;
    Rect area = Shown();
    auto& laid = Layout();
    float down = float(int(pivot) / 3) / 2;  // a text lower than its label lies at the pivot
    Vector2 corner{area.x, area.Top() - (area.height - laid.size.y) * down};
    DrawText(canvas, laid, place * Matrix{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, corner}, tint, charactersShown);
}

void Typewriter::OnEnable() {
    if (!running) Restart();
}
void Typewriter::Restart() {
    running = true;
    shown = 0;
    if (auto label = Get<Label>()) label->charactersShown = 0;
}
void Typewriter::Finish() {
    if (auto label = Get<Label>()) label->charactersShown = INT_MAX;
    if (std::exchange(running, false)) onFinished();
}
void Typewriter::OnFrame() {
    auto label = Get<Label>();
    if (!running || !label) return;
    shown += charactersPerSecond * Time::RealDelta();
    if (int(shown) >= label->Layout().characters) Finish();
    else label->charactersShown = int(shown);
}

template const Type* TypeOf<Label>();
template const Type* TypeOf<Ref<Label>>();

}
