#include "engine/core/time.h"
#include "engine/scene/tween.h"
#include "engine/ui/widgets.h"

namespace engine {

// On the darkness behind a popup, which fades in: where the popup takes another's place, it begins as dark as that was.
class StaysDark : public Component {
    RECORD(StaysDark, Component)

protected:
    void OnDisable() override;
    void OnLateFrame() override;

private:
    float least = 0;                // of its alpha
    static inline float light = 1;  // that came through all that have gone
    static inline int goneIn = -1;  // in this frame
};

static const Registered<StaysDark> registered;

void StaysDark::OnDisable() {
    least = 0;
    const auto veil = Get<Sprite>();
    if (veil->sprite.empty()) return;
    if (std::exchange(goneIn, Time::Frame()) != Time::Frame()) light = 1;
    light *= 1 - veil->alpha * veil->color.a;
}

void StaysDark::OnLateFrame() {
    const auto fade = Get<TweenAlpha>();
    if (!fade || !fade->Enabled()) return;
    const auto veil = Get<Sprite>();
    if (Time::Frame() - goneIn <= 1) least = std::max(least, std::min((1 - light) / veil->color.a, 1.0f));
    veil->alpha = std::max(veil->alpha, least);
}

}
