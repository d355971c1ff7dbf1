/*
 * Fits pieces of the interface to the room they have: cameras, scales and positions to the shape
 * of the screen, font sizes to the language or to the tightest line, and rows, lists and tables to
 * the width of their widget. The screen-fitting components work at the start and again whenever
 * the aspect changes. The row, the letters, the list cells and the grid look at their widths anew
 * in each late frame, so a change made elsewhere is taken up without a call. The button table does
 * its work only when it is arranged.
 */
#include "game/ui_services/small_widgets.h"
#include "game/app/localization.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace ui_services {

static const Registered<CustomCameraSizeWithScreen, CustomScaleWithScreen, CustomPositionWithScreenSize, CustomFontSize,
                        SpriteAnchorWidget, ChildrenTransformScaler, EvenRow, EvenLetters, EvenCells, EvenGrid,
                        ButtonTable, ProgressBarTwoColor, SetActiveObject, SetObjectActive, DefaultToggleValidator>
    components;

// ---- Fitting the screen

void ScreenFitting::OnStart() {
    // The shape that was fitted last is kept here, so that OnFrame starts the work again only
    // after a change.
    aspect = Utils::GetAspect();
    ExecuteScale();
}

void ScreenFitting::OnFrame() {
    if (aspect != Utils::GetAspect()) OnStart();
}

// The values stand in the order of the shapes; of two that are equally near, the earlier one holds.
template <class T>
static T ForNearestShape(T result, std::initializer_list<T> values) {
    // The pointer below walks along with the values, so a caller may list fewer than these eight
    // but must not list more. An aspect of 1.65 lies 0.017 from the first and 0.05 from the
    // second, and so takes the first value.
    constexpr float shapes[] = {1.6666666f, 1.6f, 1.5f, 1.3333334f, 1.7777778f, 1.7f, 2.0555556f, 2.1666667f};
    float nearest = 2147483648.0f;
    const float* shape = shapes;
    for (auto& value : values) {
        const float distance = std::abs(*shape++ - Utils::GetAspect());
        if (!(distance < nearest)) continue;
        nearest = distance;
        result = value;
    }
    return result;
}

void CustomCameraSizeWithScreen::ExecuteScale() {
    // Seven values only: a screen of 2.1666667 has no entry of its own here and takes screen37_18,
    // the nearest that is left.
    Get<Camera>()->size =
        ForNearestShape(1.0f, {screen5_3, screen16_10, screen3_2, screen4_3, screen16_9, screen17_10, screen37_18});
}

void CustomScaleWithScreen::ExecuteScale() {
    const float scale = ForNearestShape(
        1.0f, {screen5_3, screen16_10, screen3_2, screen4_3, screen16_9, screen17_10, screen37_18, screen39_18});
    gameObject->SetLocalScale({scale, scale, scale});
}

void CustomPositionWithScreenSize::ExecuteScale() {
    gameObject->SetLocalPosition(ForNearestShape(
        Vector3(), {screen5_3, screen16_10, screen3_2, screen4_3, screen16_9, screen17_10, screen37_18, screen39_18}));
}

// Finds the size by the name of the current language. One that isn't in the table gives -1, which
// OnStart treats like a size that was never set.
int CustomFontSize::GetFontSize() const {
    const std::pair<std::string_view, int> sizes[] = {{"English", English},
                                                      {"Russian", Russian},
                                                      {"Portuguese", Portuguese},
                                                      {"Vietnamese", Vietnamese},
                                                      {"German", German},
                                                      {"Spanish", Spanish},
                                                      {"French", French},
                                                      {"Italian", Italian},
                                                      {"Japanese", Japanese},
                                                      {"Indonesian", Indonesian},
                                                      {"Thai", Thai},
                                                      {"Korean", Korean},
                                                      {"Filipino", Filipino},
                                                      {"ChineseSimplified", ChineseSimplified},
                                                      {"ChineseTraditional", ChineseTraditional}};
    for (auto [language, size] : sizes)
        if (language == app::Localization::CurrentLanguage()) return size;
    return -1;
}

void CustomFontSize::OnStart() {
    auto label = Get<Label>();
    if (label && GetFontSize() > 0) label->fontSize = float(GetFontSize());
}

void SpriteAnchorWidget::OnFrame() {
    if (target) Get<Sprite>()->SetSize(target->Width(), target->Height());
}

// Every level gets the same local scale, not one reckoned from its parent's. A hidden child is
// passed over with all that is below it, and keeps its scale until a later pass finds it active.
static void ScaleShown(const Ref<GameObject>& object, const Vector3& scale) {
    object->SetLocalScale(scale);
    for (auto& child : object->Children())
        if (child->ActiveSelf()) ScaleShown(child, scale);
}

// The scale is copied first, because the walk begins by setting the scale of this very object.
void ChildrenTransformScaler::ScaleChildren() { ScaleShown(gameObject, Vector3(gameObject->LocalScale())); }

void ChildrenTransformScaler::OnFrame() {
    // Counted before the test, so the first pass comes in the fifth frame and not in the first.
    counter = (counter + 1) % 5;
    if (counter == 0) ScaleChildren();
}

namespace {
struct TabWords {
    float width = 0, margins = 0;
};
}

// Measures the text at the label's full font size without a box, so the result doesn't depend on
// how far it is shrunk at present. The margins are what the tab has beyond its label, from 0 to
// 40: a tab of 120 with a label of 100 gives 20, one of 300 gives 40. A tab without a label counts
// as nothing.
static TabWords WordsOn(const Widget& tab) {
    constexpr int widestMargins = 40;
    auto label = tab.GetBelow<Label>();
    if (!label) return {};
    TextStyle onOneLine = label->Layout().style;
    onOneLine.size = label->fontSize;
    onOneLine.width = onOneLine.height = 0;
    return {LayOut(label->text, onOneLine).size.x, float(std::clamp(tab.width - label->width, 0, widestMargins))};
}

static std::vector<int> WidthsFor(const std::vector<Ref<Widget>>& tabs, int even) {
    std::vector<TabWords> words;
    for (auto& tab : tabs) words.push_back(WordsOn(*tab));
    std::vector<int> widths(tabs.size(), even);
    // As long as every word fits its equal share, all tabs stay equally wide.
    if (std::ranges::all_of(words, [&](auto& one) { return one.width + one.margins <= float(even); })) return widths;
    float letters = 0, forLetters = float(even) * float(tabs.size());
    for (auto& one : words) {
        letters += one.width;
        forLetters -= one.margins;
    }
    // With a share of 100, words of 110 and 40 and margins of 10 each, 180 is left for 150 of
    // letters: the scale is 1, the rest 15 each, the widths 135 and 65. Words of 150 and 90 need
    // 240, so the scale is 0.75, nothing is left over, and the widths are 122 and 77 once cut to
    // whole numbers.
    const float scale = std::min(1.0f, forLetters / letters);
    const float rest = (forLetters - letters * scale) / float(tabs.size());
    std::ranges::transform(words, widths.begin(),
                           [&](auto& one) { return int(one.width * scale + one.margins + rest); });
    return widths;
}

void EvenRow::OnLateFrame() {
    std::vector<Ref<Widget>> shown;
    for (auto& child : gameObject->Children())
        if (child->ActiveSelf() && child->Get<Widget>()) shown.push_back(child->Get<Widget>());
    if (shown.empty()) return;
    const int room = Get<Widget>()->Width();
    // One gap is added to the room because n tabs have only n - 1 gaps: 400 with gaps of 8 gives
    // three tabs 408 / 3 - 8 = 128 each. Where `widest` holds them back, the row begins at the
    // left edge and leaves the right end empty.
    const auto widths = WidthsFor(shown, std::min(widest, (room + gap) / int(shown.size()) - gap));
    float left = -float(room) / 2;
    for (std::size_t i = 0; i < shown.size(); ++i) {
        shown[i]->width = widths[i];
        shown[i]->gameObject->SetLocalPosition({left + float(widths[i]) / 2, 0, 0});
        left += float(widths[i] + gap);
    }
}

// Sizes are remembered by index when a line is first seen, before this class changes them. So
// lines may be appended, but putting one in between or reordering them would give lines the size
// of another.
void EvenLetters::OnLateFrame() {
    while (ownSizes.size() < lines.size()) ownSizes.push_back(lines[ownSizes.size()]->fontSize);
    std::vector<std::string> wanted;
    for (auto& line : lines)
        wanted.push_back(line->gameObject->Active() ? fmt::format("{} {}", line->Width(), line->text) : "");
    // Width and text of the active lines decide everything below, so the layout is done again only
    // when one of these has changed. An active line never gives an empty string, not even without
    // text, as its width stands in front.
    if (wanted == evened) return;
    float share = 1;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        // Back to its own size before it is measured; otherwise a line once shrunk could never
        // grow again.
        lines[i]->fontSize = ownSizes[i];
        // A line of size 20 that is laid out at 15 gives 0.75, and then all lines get 0.75 of
        // their own size. Hidden ones have no say in the share but take it too.
        if (!wanted[i].empty()) share = std::min(share, lines[i]->Layout().style.size / ownSizes[i]);
    }
    for (std::size_t i = 0; i < lines.size(); ++i) lines[i]->fontSize = ownSizes[i] * share;
    evened = std::move(wanted);
}

void EvenCells::OnCreate() {
    list = gameObject->GetBelow<ListView>(true);
    // Cells that the list makes later get the present width here; those it already has get it from
    // Share when the width changes.
    list->onCellMade.Add(this, &EvenCells::Widen);
}

void EvenCells::Share() {
    const int now = std::min(widest, Get<Widget>()->Width() / list->Columns() - gap);
    // Stores the new width and ends here if it is the old one, so the list is refreshed only after
    // a change. A widget of 520 with two columns gives 252, held to 250, and a cell size of 258
    // with the gap.
    if (now == std::exchange(width, now)) return;
    list->cellSize.x = float(width + gap);
    for (auto& cell : list->gameObject->Children()) Widen(cell);
    list->Refresh();
}

void EvenCells::Widen(Ref<GameObject> cell) { cell->Get<Widget>()->width = width; }

void EvenGrid::Arrange(const std::vector<Ref<GameObject>>& cells) {
    const int width = CellWidth();
    for (auto& each : cells) each->Get<Widget>()->width = width - gap;
    // Holds the share with its gap, while the cell's widget is narrower by the gap. It must be set
    // before Grid::Arrange, and it is also what OnLateFrame compares to notice a new width or
    // number of columns.
    cell.x = float(width);
    Grid::Arrange(cells);
}

void EvenGrid::OnLateFrame() {
    if (CellWidth() != int(cell.x)) RepositionLater();
}

void ButtonTable::Arrange(const std::vector<Ref<GameObject>>& cells) {
    if (cells.empty()) return;
    const int inLine = std::max(columns, 1), count = int(cells.size());
    // The first button's height stands for all, so the lines are equally high.
    const float height = float(cells[0]->Get<Widget>()->Height()) + gap.y;
    const int lines = (count + inLine - 1) / inLine;
    float y = Corner({0, height * float(lines)}).y - height / 2;
    for (int first = 0; first < count; first += inLine, y -= height) {
        const int shown = std::min(inLine, count - first);
        // With a width of 400 and gaps of 8, three buttons step by 136, are 128 wide and stand at
        // -136, 0 and 136. One alone steps by 408, is 400 wide and stands at 0.
        const float step = (float(width) + gap.x) / float(shown);
        for (int i = 0; i < shown; ++i) {
            const auto& cell = cells[std::size_t(first + i)];
            cell->Get<Widget>()->width = int(step - gap.x);
            Put(cell, {step * (float(i) - float(shown - 1) / 2), y});
        }
    }
}

// ---- Small pieces

static void ShowPart(Sprite& sprite, float from, float to) {
    sprite.fillStart = from;
    // This is where the part ends, not how long it is: the bonus bar passes the total, not the
    // bonus. A part that ends where it begins is switched off.
    sprite.fillAmount = std::clamp(to, 0.0f, 1.0f);
    sprite.SetEnabled(from != to);
}

void ProgressBarTwoColor::UpdateBaseBar(float value) { ShowPart(*firstMg, 0, value); }

void ProgressBarTwoColor::UpdateBonusBar(float baseValue, float total) {
    if (gameObject) ShowPart(*secondMg, baseValue, total);
}

}
