#include "engine/ui/controls.h"
#include "engine/scene/tween.h"

namespace engine {

static Registered<TweenAlpha> alpha;
static Registered<TweenColor> color;
static Registered<TweenWidth> width;
static Registered<TweenHeight> height;
static Registered<TweenFill> fill;
static Registered<TweenSlider> slider;

static float* AlphaOf(const GameObject& object) {
    if (auto widget = object.Get<Widget>()) return &widget->alpha;
    if (auto panel = object.Get<Panel>()) return &panel->alpha;
    return nullptr;
}
static int Whole(float value) { return int(std::lround(value)); }

void TweenAlpha::OnTween(float factor, bool) {
    if (auto* value = AlphaOf(*gameObject)) *value = from + (to - from) * factor;
}
void TweenColor::OnTween(float factor, bool) {
    if (auto widget = Get<Widget>()) widget->color = engine::Lerp(from, to, factor);
}
void TweenWidth::OnTween(float factor, bool) {
    if (auto widget = Get<Widget>()) widget->width = Whole(float(from) + float(to - from) * factor);
}
void TweenHeight::OnTween(float factor, bool) {
    if (auto widget = Get<Widget>()) widget->height = Whole(float(from) + float(to - from) * factor);
}
void TweenFill::OnTween(float factor, bool) {
    if (auto sprite = Get<Sprite>()) sprite->fillAmount = from + (to - from) * factor;
}
void TweenSlider::OnTween(float factor, bool) {
    if (auto bar = Get<ProgressBar>()) bar->SetValue(from + (to - from) * factor);
}

Ref<TweenAlpha> TweenAlpha::Begin(const Ref<GameObject>& object, float duration, float to) {
    auto tween = object->GetOrAdd<TweenAlpha>();
    auto* now = AlphaOf(*object);
    tween->from = now ? *now : 1;
    tween->to = to;
    tween->duration = duration;
    tween->Restart();
    return tween;
}

}
