/*
 * Passes battle events on to the HUDView over a fighter's head and steers the arrow for things out
 * of sight. The constructor spawns the view and sets its UIFollowTarget on the head pivot; later
 * calls go through that view. Without a HUDConfigInScene, or after Remove, there is no view and
 * the display calls do nothing, yet onChangeHp and onEffectText still tell their listeners.
 * MonsterNavigatorComponent works likewise with a view of its own, which starts hidden.
 */
#include "game/battle/hud/hud_mediator.h"
#include "engine/render/model.h"
#include "game/battle/hud/hud_pool.h"
#include "game/battle/hud/hud_view.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/fighter_model.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace battle {

static Registered<MonsterNavigatorView> monsterNavigatorView;

constexpr float highestNumbers = 0.52f;  // those of a tall boss would rise behind his bar
constexpr float behindBoss = 1.3f;       // where the numbers leave a boss's face alone

// How far a hero's crest, hat or hair stands above the head that can be hit.
static float CrestAbove(const Ref<GameObject>& pivot) {
    // The pivot's parent is taken for the model. The search starts from the pivot's own height, so
    // the result isn't negative: with the pivot at 1.6 and the highest head mesh reaching 1.95, it
    // is 0.35.
    auto model = pivot ? pivot->Parent() : nullptr;
    if (!model) return 0;
    float top = pivot->Position().y;
    for (auto& surface : model->AllBelow<Surface>())
        if (surface->mesh && surface->gameObject->name == HEAD_SURFACE_NAME)
            top = std::max(top, surface->gameObject->Parent()->World().Point(surface->mesh->bounds.most).y);
    return top - pivot->Position().y;
}

// Feet and crest belong to one model, so both must be set again whenever the pivot changes.
// Without a model the feet are cleared and the lift is 0.
static void Follow(UIFollowTarget& follower, const Ref<GameObject>& pivot) {
    const auto model = pivot ? pivot->Parent() : nullptr;
    follower.feet = model ? FeetOf(model) : nullptr;
    follower.offset3d.y = CrestAbove(pivot);
}

HUDMediatorComponent::HUDMediatorComponent(float maxHealth, float curHealth, Ref<GameObject> head, HpBarType hpBarType,
                                           bool isAlly)
    : pivot(std::move(head)), isAlly(isAlly) {
    auto config = HUDConfigInScene::OfBattle();
    if (!config) return;
    view = HUDUtils::Spawn(config->HUDParentPrefab, config->HUDRoot)->Get<HUDView>();
    auto follower = view->Get<UIFollowTarget>();
    follower->offset = {0, 10, 0};
    // The cap applies to fighters without a bar of their own over the head; for the others
    // infinity means no limit.
    follower->highest = hpBarType == HpBarType::NONE ? highestNumbers : INFINITY;
    follower->Begin(pivot);
    Follow(*follower, pivot);
    view->Initialization(maxHealth, curHealth, hpBarType, isAlly, follower->disableAffectVisible);
}

void HUDMediatorComponent::SetIsAlly(bool on) {
    isAlly = on;
    if (view) view->SetIsAlly(on);
}

// The name is kept even if there is no view to show it, as other code can read it from this
// component.
void HUDMediatorComponent::DisplayName(std::string text) {
    name = std::move(text);
    if (view) view->DisplayName(name);
}

// The pivot is replaced before the view is checked, because ChangeHp reads it for the facing.
void HUDMediatorComponent::ChangeTargetTo(const Ref<CachingComponent>& caching) {
    pivot = caching->GetHeadPivot();
    if (!view) return;
    auto follower = view->Get<UIFollowTarget>();
    follower->target = pivot;
    Follow(*follower, pivot);
}

void HUDMediatorComponent::ChangeHp(const ChangeHpParameter& change) {
    onChangeHp(change);
    if (!view) return;
    view->ChangeHp(change);
    const bool isBoss = !view->healthBarSlider;
    // The shift goes against the side the pivot's right points to. With an offset of 0.2 and a
    // positive Right().x, the numbers of a view without a slider move to 0.2 - 1.3 = -1.1.
    const float behind = isBoss && pivot ? -behindBoss * std::copysign(1.0f, pivot->Right().x) : 0;
    view->Get<UIFollowTarget>()->offset3d.x = change.beHitVfxOffsetOnXAxis + behind;
}

// Sets the bar alone: no combat text is asked for and onChangeHp isn't called.
void HUDMediatorComponent::UpdateHpBar(float curHp, float maxHp) {
    if (view) view->UpdateHpBar(curHp, maxHp);
}

void HUDMediatorComponent::SetDisplayHp(bool on) {
    if (view) view->SetDisplayHp(on);
}

void HUDMediatorComponent::ShowEffectText(const std::string& text, HUDTextType style) {
    onEffectText(text, style);
    if (view) view->NotifyEffect(text, style);
}

void HUDMediatorComponent::AddObjectOnHead(const std::vector<Ref<GameObject>>& objects, const std::string& text) {
    if (view) view->AddObjectOnHead(objects, text);
}

void HUDMediatorComponent::RemoveBarAndName() {
    if (view) view->RemoveBarAndName();
}

void HUDMediatorComponent::Remove() {
    if (view) view->RemoveAll();
    // Dropping the reference turns later display calls into no-ops, so the removed view isn't used
    // again.
    view = nullptr;
}

// ---- The arrow

MonsterNavigatorComponent::MonsterNavigatorComponent(bool disableWhenClearStage)
    : disableWhenClearStage(disableWhenClearStage) {
    auto config = HUDConfigInScene::OfBattle();
    if (!config) return;
    view = ui_services::Utils::InstantiatePrefab<MonsterNavigatorView>("GUIPrefabs/Dungeon/MonsterNavigatorView",
                                                                       config->HUDRoot);
    Hide();
}

void MonsterNavigatorComponent::Show(float outOfViewX) {
    auto camera = view ? Camera::For(view->gameObject->layer) : nullptr;
    if (!camera) return;
    bool left = outOfViewX < 0;
    view->gameObject->SetActive(true);
    view->sprite->pivot = left ? Pivot::Left : Pivot::Right;
    view->sprite->mirrored = left;
    view->sprite->gameObject->SetLocalPosition({});

    // Rises from 0.36 of the screen's height to 0.5 for things a full width away or more. For -0.5
    // the arrow stands on the left at 0.43.
    float height = 0.36f + 0.14f * std::min(std::abs(outOfViewX), 1.0f);  // between the buttons
    // The present depth is measured and handed back, so the arrow moves across the screen without
    // changing its distance from the camera.
    float distance = camera->WorldToViewport(view->gameObject->Position()).z;
    view->gameObject->SetPosition(camera->ViewportToWorld({left ? 0.0f : 1.0f, height, distance}));
}

void MonsterNavigatorComponent::Hide() {
    if (view) view->gameObject->SetActive(false);
}

void MonsterNavigatorComponent::Remove() {
    if (view) view->gameObject->Destroy();
}

}
