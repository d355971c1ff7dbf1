#include "game/ui_services/free_place.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include "engine/ui/controls.h"
#include "engine/ui/lists.h"
#include "game/app/service.h"
#include "game/ui_services/popup.h"

namespace ui_services {

static constexpr float faint = 0.05f;      // less alpha than this is not read
static constexpr float besideLetters = 3;  // interface units that stay free
static constexpr float rim = 4;            // of a notice, which may leave the screen, and of a button
static constexpr float listWeight = 0.1f;  // of a fixed text's or button's, for lists can be moved
static constexpr float backdrop = 0.25f;   // of the screen: what is larger takes taps, but is no button
static constexpr float glow = 3;           // times as large as a button is what only shines around it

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
    const float shareAbove = float(int(label->pivot) / 3) / 2;
    const float top = area.Top() - (area.height - layout.size.y) * shareAbove;
    const float blank = layout.lineHeight * leading;
    return {area.x + left, top - layout.size.y + blank, right - left, layout.size.y - 2 * blank};
}

namespace {

// What is read or tapped on the screen in front.
class Occupied {
public:
    explicit Occupied(const Ref<GameObject>& notice) : notice(notice), window(FrontWindow()) {
        for (auto& label : Scenes::All<Label>())
            if (!label->Layout().glyphs.empty()) Add(label, Wider(Letters(label), besideLetters));
        for (auto& bar : Scenes::All<ProgressBar>())
            if (auto widget = bar->Get<Widget>()) Add(widget, widget->Area());
        for (auto& area : Scenes::All<TouchArea>())
            if (area->ActiveAndEnabled()) AddButton(area->gameObject);
    }

    float CoveredBy(const Rect& area) const {
        float covered = 0;
        for (auto& [place, weight] : places) {
            const float width = std::min(place.Right(), area.Right()) - std::max(place.x, area.x);
            const float height = std::min(place.Top(), area.Top()) - std::max(place.y, area.y);
            if (width > 0 && height > 0) covered += width * height * weight;
        }
        return covered;
    }

private:
    Ref<BasePopup> FrontWindow() const {
        const auto popups = app::Service::Get<PopupManager>();
        if (!popups) return {};
        const auto covers = [&](const Ref<BasePopup>& popup) {
            return popup && popup->gameObject != notice && popup->gameObject->Find("Cover");
        };
        const auto front = std::find_if(popups->Shown().rbegin(), popups->Shown().rend(), covers);
        return front == popups->Shown().rend() ? Ref<BasePopup>() : *front;
    }
    bool IsBehindWindow(const Ref<GameObject>& object) const {
        if (!window || object->layer > window->gameObject->layer) return false;
        const auto& shown = app::Service::Get<PopupManager>()->Shown();
        return std::find(std::find(shown.begin(), shown.end(), window), shown.end(), object->GetAbove<BasePopup>()) ==
               shown.end();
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
        const float unit = Screen::InterfaceUnit();
        const float screen = float(Screen::Width()) * float(Screen::Height()) / (unit * unit);
        const Vector2 reach = button->Get<TouchArea>()->Size();
        const float largest = std::min(backdrop * screen, glow * reach.x * reach.y);
        for (auto& sprite : button->AllBelow<Sprite>()) {
            const Rect area = sprite->Area();
            if (area.width * area.height < largest) Add(sprite, Wider(area, -rim));
            if (sprite->gameObject == button) return;
        }
    }
    void Add(const Ref<Widget>& widget, const Rect& area) {
        const auto panel = widget->GetPanel();
        const auto camera = Camera::For(widget->gameObject->layer);
        if (!widget->ActiveAndEnabled() || !panel || !camera || widget->FinalAlpha() * widget->color.a < faint) return;
        const auto& object = widget->gameObject;
        if (object->Inside(notice) || Moves(object) || IsBehindWindow(object)) return;
        const auto& place = object->World();
        if (!panel->Shows(place.Point({area.Center().x, area.Center().y, 0}))) return;
        const Vector2 from = InUnits(camera->WorldToScreen(place.Point({area.x, area.y, 0})));
        const Vector2 to = InUnits(camera->WorldToScreen(place.Point({area.Right(), area.Top(), 0})));
        const Rect seen{std::min(from.x, to.x), std::min(from.y, to.y), std::abs(from.x - to.x),
                        std::abs(from.y - to.y)};
        places.emplace_back(seen, object->GetAbove<ScrollView>() ? listWeight : 1);
    }
    static Vector2 InUnits(const Vector3& pixel) {
        return {(pixel.x - float(Screen::Width()) / 2) / Screen::InterfaceUnit(),
                (pixel.y - float(Screen::Height()) / 2) / Screen::InterfaceUnit()};
    }

    Ref<GameObject> notice;
    Ref<BasePopup> window;
    std::vector<std::pair<Rect, float>> places;  // with what each counts
};

}

float WayToFreePlace(const Rect& usual, const Ref<GameObject>& notice) {
    const Occupied occupied(notice);
    const float covered = occupied.CoveredBy(usual);
    float least = covered;
    float way = 0;
    const float edge = float(Screen::Height()) / Screen::InterfaceUnit() / 2 + rim;
    constexpr float step = 2;
    for (float distance = step; distance < 2 * edge && least > 0; distance += step)
        for (float shift : {-distance, distance}) {
            const Rect area{usual.x, usual.y + shift, usual.width, usual.height};
            const float here = occupied.CoveredBy(area);
            if (area.y < -edge || area.Top() > edge || here >= least) continue;
            least = here;
            way = shift;
        }
    return least <= covered / 2 ? way : 0;  // else it isn't worth it
}

}
