/*
 * Works out where a notice covers least of what the player reads, taps or looks at. SightsBelow
 * goes through the widgets, touch areas, other notices and surfaces of the scenes and turns them
 * into weighted rectangles in interface units. FreePlaces::Look spreads these over a grid of cells
 * and sums them up, after which Best can price many sizes and positions cheaply. Look therefore
 * has to run before Best, and again when the sights or the screen change. The free CoveredBy
 * measures exactly and leaves out moving sights, whereas the member of the same name works in
 * whole cells and counts them too.
 */
#include "game/ui_services/free_place.h"
#include <array>
#include <map>
#include "engine/render/model.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/lists.h"
#include "game/ui_services/notice_popup.h"
#include "game/ui_services/utils_screens.h"

namespace ui_services {

static constexpr float faint = 0.05f;         // less alpha than this is not read
static constexpr float besideLetters = 5;     // interface units that stay free, or
static constexpr float ofLine = 0.16f;        // of a heading's height
static constexpr float backdrop = 0.25f;      // of the screen: what is larger takes taps, but is no button
static constexpr float glow = 3;              // times as large as a button is what only shines around it
static constexpr float largestPicture = 130;  // what is larger is a background

// Texts and bars weigh 1.
static constexpr float buttonWeight = 2;
static constexpr float pictureWeight = 0.4f;
static constexpr float plateWeight = 0.03f;  // of a list's row, and whatever else lies behind words
static constexpr float edgeWeight = 0.02f;   // of a frame: words across it seem to have been dropped there
static constexpr float edgeWidth = 8;
static constexpr float figureWeight = 0.2f;
static constexpr float faceWeight = 0.6f;
static constexpr float noticeWeight = 4;
static constexpr float shareInList = 0.5f;  // of one that can be moved

// Needs a layout with at least one line, since left and right start at opposite extremes and would
// stay there.
Rect Letters(const Ref<Label>& label) {
    constexpr float leading = 0.2f;  // of a line's height, above and below its letters
    const Rect area = label->Area();
    auto& layout = label->Layout();
    float left = FLT_MAX;
    float right = -FLT_MAX;
    for (auto& line : layout.lines) {
        left = std::min(left, line.x);
        right = std::max(right, line.x + line.width);
    }
    // Pivots count from the top, three to a row, so the division gives row 0, 1 or 2 and the share
    // 0, 0.5 or 1 of the spare height. A pivot of 4 leaves half of it above the text.
    const float shareAbove = float(int(label->pivot) / 3) / 2;
    const float top = area.Top() - (area.height - layout.size.y) * shareAbove;
    const float blank = layout.lineHeight * leading;
    return {area.x + left, top - layout.size.y + blank, right - left, layout.size.y - 2 * blank};
}

// Areas that don't meet give a negative side: from 0 to 10 and from 15 to 20 the width is 10 - 15
// = -5. Callers must test both sides, because two negative ones would multiply to a positive size.
Rect Common(const Rect& a, const Rect& b) {
    const float left = std::max(a.x, b.x), bottom = std::max(a.y, b.y);
    return {left, bottom, std::min(a.Right(), b.Right()) - left, std::min(a.Top(), b.Top()) - bottom};
}

static Rect ScreenArea() {
    const Vector2 size = Utils::GetScreenSize() / Screen::InterfaceUnit();
    return {size.x / -2, size.y / -2, size.x, size.y};
}
Vector2 InUnits(const Vector2& pixel) { return (pixel - Utils::GetScreenSize() / 2) / Screen::InterfaceUnit(); }
static float ScreenSize() { return ScreenArea().width * ScreenArea().height; }

namespace {

Rect Between(Vector2 a, Vector2 b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}
Rect OnScreen(const Ref<Camera>& camera, const Ref<GameObject>& object, const Rect& area) {
    const auto& place = object->World();
    return Between(InUnits(camera->WorldToScreen(place.Point({area.x, area.y, 0}))),
                   InUnits(camera->WorldToScreen(place.Point({area.Right(), area.Top(), 0}))));
}

// What is drawn over something of a lower order hides it.
using Order = std::tuple<int, int, int>;

class Sights {
public:
    // The veils must be complete before anything else is added, because Add asks them what is
    // hidden. A button's sprite of less than 130 a side is added twice, as picture and as button,
    // and so weighs 0.4 + 2 = 2.4. Add turns down what belongs to a notice, so other notices come
    // in whole here, and the one being placed is never in its own way.
    explicit Sights(const Ref<GameObject>& notice) {
        const auto widgets = Scenes::All<Widget>();
        for (auto& widget : widgets) AddVeil(widget);
        for (auto& widget : widgets) AddPicture(widget);
        for (auto& area : Scenes::All<TouchArea>())
            if (area->ActiveAndEnabled()) AddButton(area->gameObject);
        for (auto& other : Scenes::All<NoticePopup>())
            if (other->gameObject != notice && other->ActiveAndEnabled()) all.push_back({other->Place(), noticeWeight});
        AddFigures();
    }
    std::vector<Sight> all;

private:
    struct Veil {
        Order order;
        Rect area;
    };
    // What lies behind thinner ones is read all the same.
    void AddVeil(const Ref<Widget>& widget) {
        constexpr float thin = 0.5f;
        if (std::min(widget->width, widget->height) < largestPicture || !IsSeen(widget, thin)) return;
        const auto sprite = Cast<Sprite>(widget);
        const auto picture = Cast<Picture>(widget);
        if ((sprite && sprite->Found()) || (picture && picture->texture))
            veils.push_back({OrderOf(widget), SeenOf(widget, widget->Area())});
    }
    void AddPicture(const Ref<Widget>& widget) {
        if (const auto label = Cast<Label>(widget)) {
            // The margin is 5 units up to a line height of 31.25 and 0.16 of the height beyond, so
            // 8 for a height of 50. A label without glyphs adds nothing.
            if (const auto& layout = label->Layout(); !layout.glyphs.empty())
                Add(label, Wider(Letters(label), std::max(besideLetters, ofLine * layout.lineHeight)));
        } else if (widget->gameObject->tag == "Words" || widget->Get<ProgressBar>()) Add(widget, widget->Area());
        else if (const auto sprite = Cast<Sprite>(widget)) AddSprite(sprite);
    }
    void AddSprite(const Ref<Sprite>& sprite) {
        if (const float weight = WeightOf(sprite); weight > 0) Add(sprite, sprite->Area(), weight);
        if (IsFrame(sprite))
            for (auto& edge : EdgesOf(sprite->Area())) Add(sprite, edge, edgeWeight);
    }
    static bool IsFrame(const Ref<Sprite>& sprite) {
        return sprite->Found() && Stretches(sprite) && std::min(sprite->width, sprite->height) >= largestPicture;
    }
    static std::array<Rect, 4> EdgesOf(const Rect& area) {
        return {Rect{area.x, area.y, area.width, edgeWidth},
                Rect{area.x, area.Top() - edgeWidth, area.width, edgeWidth},
                Rect{area.x, area.y, edgeWidth, area.height},
                Rect{area.Right() - edgeWidth, area.y, edgeWidth, area.height}};
    }
    // One veil must cover the whole area by itself; two that cover half each hide nothing. The
    // order has to be truly higher, so a large sprite never hides itself.
    bool IsHidden(const Order& order, const Rect& area) const {
        return std::ranges::any_of(veils, [&](auto& veil) {
            const Rect common = Common(veil.area, area);
            return veil.order > order && common.width >= area.width && common.height >= area.height;
        });
    }
    static Order OrderOf(const Ref<Widget>& widget) {
        return {Camera::For(widget->gameObject->layer)->order, widget->GetPanel()->Order(), widget->depth};
    }
    // Also the guard for OrderOf and SeenOf, which use the panel and the camera without a test:
    // call it before them.
    static bool IsSeen(const Ref<Widget>& widget, float least) {
        return widget->ActiveAndEnabled() && widget->GetPanel() && Camera::For(widget->gameObject->layer) &&
               widget->FinalAlpha() * widget->color.a >= least;
    }
    static Rect SeenOf(const Ref<Widget>& widget, const Rect& area) {
        const auto camera = Camera::For(widget->gameObject->layer);
        Rect seen = Common(ScreenArea(), OnScreen(camera, widget->gameObject, area));
        for (auto clip = widget->GetPanel(); clip; clip = Panel::Of(clip->gameObject->Parent()))
            if (clip->clipping != Clipping::None)
                seen = Common(seen, OnScreen(camera, clip->gameObject, clip->Region()));
        return seen;
    }
    static bool Moves(const Ref<GameObject>& object) {
        return object && (object->Get<FollowTarget>() || IsOverFighters(object) || Moves(object->Parent()));
    }
    // Their bars and numbers may lie anywhere, and belong to no screen.
    static bool IsOverFighters(const Ref<GameObject>& object) {
        return object->tag == "Loose" && !object->GetAbove<View>();
    }
    static Rect Wider(const Rect& area, float by) {
        return {area.x - by, area.y - by, area.width + 2 * by, area.height + 2 * by};
    }
    // Fingers reach farther than what is seen of some buttons.
    void AddButton(const Ref<GameObject>& button) {
        const Vector2 reach = button->Get<TouchArea>()->Size();
        // A sprite counts as part of the button only below three times the touch area and a
        // quarter of the screen. A touch area of 100 by 50 sets the first limit at 15000 square
        // units.
        const float largest = std::min(backdrop * ScreenSize(), glow * reach.x * reach.y);
        for (auto& sprite : button->AllBelow<Sprite>()) {
            const Rect area = sprite->Area();
            // A disc of 100 becomes areas of 100 by 50, 75 by 75 and 50 by 100. They leave the
            // corners of its square free and overlap in the middle, where the weight reaches 3 * 2
            // = 6.
            if (area.width * area.height < largest)
                for (const Vector2 part : IsDisc(sprite) ? partsOfDisc : whole)
                    Add(sprite, Share(area, part), buttonWeight);
            // Sprites that come after the button's own are left out, even if its own was too large
            // to be added.
            if (sprite->gameObject == button) return;
        }
    }
    static Rect Share(const Rect& area, Vector2 part) {
        const Vector2 size{area.width * part.x, area.height * part.y};
        const Vector2 middle = area.Center();
        return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    }
    static bool Stretches(const Ref<Sprite>& sprite) {
        return std::ranges::any_of(sprite->Found()->border, [](float width) { return width > 0; });
    }
    static bool IsDisc(const Ref<Sprite>& sprite) {
        return sprite->Found() && !Stretches(sprite) && sprite->width == sprite->height;
    }
    static float WeightOf(const Ref<Sprite>& sprite) {
        if (!sprite->Found()) return 0;
        if (std::max(sprite->width, sprite->height) < largestPicture) return pictureWeight;
        const Rect area = sprite->Area();
        const bool isPlate = Stretches(sprite) && area.width * area.height < backdrop * ScreenSize();
        return isPlate ? plateWeight : 0;
    }
    void Add(const Ref<Widget>& widget, const Rect& area, float weight = 1) {
        const auto& object = widget->gameObject;
        if (!IsSeen(widget, faint) || object->GetAbove<NoticePopup>() || Moves(object)) return;
        const Rect seen = SeenOf(widget, area);
        if (seen.width <= 0 || seen.height <= 0 || IsHidden(OrderOf(widget), seen)) return;
        // A label in a list that moves weighs 0.5. The mark keeps it out of the free CoveredBy,
        // while FreePlaces::Add still counts the halved weight.
        const bool mayMove = IsInMovingList(object);
        all.push_back({seen, mayMove ? weight * shareInList : weight, mayMove});
    }
    bool IsInMovingList(const Ref<GameObject>& object) {
        const auto list = object->GetAbove<ScrollView>();
        if (!list) return bool(object->GetAbove<ScrollBar>());
        const auto [known, isNew] = moving.try_emplace(&*list);
        if (isNew) known->second = list->ShouldMove();
        return known->second;
    }
    void AddFigures() {
        for (auto& surface : Scenes::All<Surface>()) {
            const auto camera = Camera::For(surface->gameObject->layer);
            const Bounds extent = surface->Extent();
            if (!surface->ActiveAndEnabled() || !camera || !extent.any) continue;
            const Rect seen = Common(ScreenArea(), Between(InUnits(camera->WorldToScreen(extent.least)),
                                                           InUnits(camera->WorldToScreen(extent.most))));
            if (seen.width <= 0 || seen.height <= 0) continue;
            const float weight = surface->gameObject->name == "head" ? faceWeight : figureWeight;
            // INT_MAX puts figures above the panels of their own camera, so in practice only a
            // veil of a camera with a higher order hides them.
            if (!IsHidden({camera->order, INT_MAX, 0}, seen)) all.push_back({seen, weight, true});
        }
    }

    static inline const std::vector<Vector2> whole{{1, 1}};
    static inline const std::vector<Vector2> partsOfDisc{{1, 0.5f}, {0.75f, 0.75f}, {0.5f, 1}};
    std::vector<Veil> veils;
    std::map<const ScrollView*, bool> moving;
};

}

std::vector<Sight> SightsBelow(const Ref<GameObject>& notice) { return Sights(notice).all; }

float CoveredBy(const Rect& area, const std::vector<Sight>& sights) {
    float covered = 0;
    for (auto& sight : sights) {
        const Rect common = Common(area, sight.area);
        if (!sight.mayMove && common.width > 0 && common.height > 0)
            covered += sight.weight * common.width * common.height;
    }
    return covered;
}

// ---- Places. The screen is divided into cells, and the sum of all weights is kept for each. What a sight adds is
// first noted at its four corners alone, where its weight begins and ends.

static constexpr float cell = 2;
static constexpr float step = 4;  // from one place to the next that is tried
static constexpr float edge = 4;  // of the screen, which stays free

// All cells that an area touches belong to it.
static int CellsBefore(float way) { return int(std::floor(way / cell + 0.1f)); }
// The tenth of a cell absorbs rounding: a way of 4.0001 ends after 2 cells, not 3. In return,
// reaching less than 0.2 units into a cell is ignored.
static int CellsTo(float way) { return int(std::ceil(way / cell - 0.1f)); }

void FreePlaces::Look(const std::vector<Sight>& sights) {
    const Rect screen = ScreenArea();
    corner = {screen.x, screen.y};
    columns = CellsTo(screen.width);
    rows = CellsTo(screen.height);
    // One column and one row more than there are cells: sums keeps zeros along the left and
    // bottom, and changes has room for what ends at the right or top edge.
    sums.assign(std::size_t((columns + 1) * (rows + 1)), 0);
    changes.assign(sums.size(), 0);
    for (auto& sight : sights) Add(sight);
    SumUp();
}

void FreePlaces::Add(const Sight& sight) {
    const int left = std::max(CellsBefore(sight.area.x - corner.x), 0);
    const int right = std::min(CellsTo(sight.area.Right() - corner.x), columns);
    const int bottom = std::max(CellsBefore(sight.area.y - corner.y), 0);
    const int top = std::min(CellsTo(sight.area.Top() - corner.y), rows);
    if (left >= right || bottom >= top) return;
    const float each = sight.weight * cell * cell;
    // SumUp adds these up rightwards and upwards. The first starts the weight, the next two end it
    // past the right and the top edge, and the last makes up for ending it twice.
    changes[Index(left, bottom)] += each;
    changes[Index(right, bottom)] -= each;
    changes[Index(left, top)] -= each;
    changes[Index(right, top)] += each;
}

void FreePlaces::SumUp() {
    std::vector<float> weights(sums.size() / std::size_t(rows + 1));  // of one row's cells
    // Rows must run from the bottom up, since each sum builds on the one beneath it.
    for (int row = 0; row < rows; ++row) {
        float change = 0, sum = 0;
        for (int column = 0; column < columns; ++column) {
            // With 4 noted at column 1 and -4 at column 3, change runs 0, 4, 4, 0 and sum 0, 4, 8,
            // 8. An entry of weights carries its column's value on to the next row, until the
            // opposite change at a sight's top brings it back to 0.
            change += changes[Index(column, row)];
            sum += weights[std::size_t(column)] += change;
            sums[Index(column + 1, row + 1)] = Sum(column + 1, row) + sum;
        }
    }
}

float FreePlaces::CoveredBy(const Rect& area) const {
    const int left = std::clamp(CellsBefore(area.x - corner.x), 0, columns);
    const int right = std::clamp(CellsTo(area.Right() - corner.x), left, columns);
    const int bottom = std::clamp(CellsBefore(area.y - corner.y), 0, rows);
    const int top = std::clamp(CellsTo(area.Top() - corner.y), bottom, rows);
    // What lies to the left and what lies below share the lower left corner, so that is added back
    // once. Four lookups do, however many sights there are.
    return Sum(right, top) - Sum(left, top) - Sum(right, bottom) + Sum(left, bottom);
}

// The places along one axis where a notice of that length lies within the screen, as ways from the usual one. The
// outermost two lie at the screen's edges.
static std::vector<float> Ways(float usual, float length, float half) {
    const float room = half - edge - length / 2;
    std::vector<float> ways;
    if (room < 0) return ways;
    // Ways are whole steps, so the usual place is among them if it fits. With usual at 0 and a
    // room of 266 they run from -67 to 67 steps, and the outer two are pulled in from 268 to 266
    // units.
    const int last = int(std::ceil((room - usual) / step));
    for (int way = int(std::floor((-room - usual) / step)); way <= last; ++way)
        ways.push_back(std::clamp(float(way) * step, -room - usual, room - usual));
    return ways;
}

// Neither sizes nor spots may be empty, as the first of each is the usual choice. The places lie
// on a grid laid from the first spot, so the other spots are met only to within a step.
FreePlaces::Place FreePlaces::Best(const std::vector<Vector2>& sizes, const std::vector<Vector2>& spots) const {
    constexpr float worseSize = 60, worseSpot = 40, aside = 2, covered = 20;  // as much as a way of so many units
    const Vector2 usual = spots.front();
    const auto wayTo = [&](Vector2 middle) {
        float way = FLT_MAX;
        for (std::size_t i = 0; i < spots.size(); ++i) {
            const Vector2 off = middle - spots[i];
            // Sideways counts double: 10 to the right and 5 up from the first spot cost 25. Lying
            // on the third spot costs 80 at most.
            way = std::min(way, std::abs(off.x) * aside + std::abs(off.y) + float(i) * worseSpot);
        }
        return way;
    };
    const Vector2 first = sizes.front();
    Place best{{usual.x - first.x / 2, usual.y - first.y / 2, first.x, first.y}};  // if none fits the screen
    float least = FLT_MAX;
    for (std::size_t size = 0; size < sizes.size(); ++size) {
        const auto [width, height] = sizes[size];
        const auto toTheSides = Ways(usual.x, width, -corner.x);
        for (float up : Ways(usual.y, height, -corner.y))
            for (float right : toTheSides) {
                const Vector2 middle = usual + Vector2{right, up};
                const float cost = float(size) * worseSize + wayTo(middle);
                // Covering can only add to the cost, so a place that is already no better needs no
                // lookup. A later size costs 60, as much as 3 square units covered at weight 1,
                // and a tie keeps the earlier find.
                if (cost >= least) continue;
                const Rect area{middle.x - width / 2, middle.y - height / 2, width, height};
                const float withCovered = cost + covered * CoveredBy(area);
                if (withCovered >= least) continue;
                least = withCovered;
                best = {area, size};
            }
    }
    return best;
}

}
