#include "engine/render/camera.h"
#include "engine/scene/stillness.h"
#include "engine/ui/widgets.h"

namespace engine {

// On the darkness behind a popup: once it covers the whole screen, what lies below it is still.
class StillsScreen : public Component {
    RECORD(StillsScreen, Component)
    bool LiesOver(const GameObject& object) const;
    static inline std::vector<StillsScreen*> shown;

protected:
    void OnEnable() override { shown.push_back(this); }
    void OnDisable() override {
        std::erase(shown, this);
        isDark = false;
    }
    void OnLateFrame() override;

private:
    bool CoversAll(const Camera& camera) const;
    bool isDark = false;
    int cameraOrder = 0, panelOrder = 0;
};

static const Registered<StillsScreen> registered;

void StillsScreen::OnLateFrame() {
    constexpr float dark = 0.5f;
    const auto veil = Get<Sprite>();
    const auto camera = Camera::For(gameObject->layer);
    const auto panel = Panel::Of(gameObject);
    isDark = camera && panel && !veil->sprite.empty() && veil->FinalAlpha() * veil->color.a > dark;
    if (!isDark) return;
    isDark = CoversAll(*camera);  // a popup still grows, and some leave a part of the screen in the light
    cameraOrder = camera->order;
    panelOrder = panel->Order();
}

bool StillsScreen::CoversAll(const Camera& camera) const {
    constexpr float gap = 0.001f;
    const Rect area = Get<Sprite>()->Area();
    const auto corner = [&](float x, float y) { return camera.WorldToViewport(gameObject->World().Point({x, y, 0})); };
    const Vector3 least = corner(area.x, area.y), most = corner(area.Right(), area.Top());
    return std::max(least.x, least.y) < gap && std::min(most.x, most.y) > 1 - gap;
}

bool StillsScreen::LiesOver(const GameObject& object) const {
    if (!isDark) return false;
    if (object.layer != gameObject->layer) {
        const auto camera = Camera::For(object.layer);
        return camera && camera->order < cameraOrder;
    }
    const auto panel = object.GetAbove<Panel>();
    return panel && panel->Order() < panelOrder;
}

bool IsStill(const GameObject& object) {
    const bool isOnScreen = object.layer >= Layer::UI0;
    return isOnScreen && std::ranges::any_of(StillsScreen::shown, [&](auto* veil) { return veil->LiesOver(object); });
}

}
