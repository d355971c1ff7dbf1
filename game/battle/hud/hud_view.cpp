/*
 * Shows a fighter's health, name, numbers and speech on the interface, and keeps them over his
 * head. ChangeHp brings the display up, sums the change in Tell, hands the text to a HUDText and
 * then sets the bar. Each frame HUDView shifts its bar clear of the displays that came before it,
 * while UIFollowTarget carries the whole display to the fighter's place on the screen. SignOverBar
 * goes the other way, from the display back into the world. SubHpBarView listens to a bar and lets
 * a second one sink after it.
 */
#include "game/battle/hud/hud_view.h"
#include "engine/render/smooth_motion.h"
#include "game/app/localization.h"
#include "game/battle/battle_utils.h"
#include "game/battle/hud/hud_container.h"
#include "game/battle/hud/hud_pool.h"
#include "game/battle/hud/hud_text.h"
#include "game/battle/movement/character_mediator.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace battle {

static Registered<HUDView> hudView;
static Registered<SpeechBubble> speechBubble;
static Registered<UIFollowTarget> uiFollowTarget;
static Registered<SignOverBar> signOverBar;
static Registered<SubHpBarView> subHpBarView;

static const HUDTextInfo* StyleOf(HUDTextType type) { return Assets::Settings<HUDConfig>()->GetHUDTextInfo(type); }

// The first test that fits decides. Healing and blocks come before everything else, and an ally's
// damage before its kind: a critical magical hit of 12 is "12!" in CRIT_DMG on a foe, but "-12" in
// DMG_ON_CHARACTER on an ally.
DamageText ComposeDamageText(const ChangeHpParameter& change, bool isAlly) {
    using enum HUDTextType;
    // Cut off before formatting, which would round: 12.9 gives "12", not "13". A blocked 0.7 thus
    // becomes "0" and is told below by the word alone.
    std::string amount = fmt::format("{:.0f}", std::trunc(std::abs(change.healthChangeAmount)));
    if (change.isHealer) return {"+" + amount, HEAL};
    if (change.isBlock) {
        std::string word = app::LocalizationText::GetString("INGAME_STATUS_BLOCK");
        const HUDTextType type = isAlly ? BLOCK_ON_CHARACTER : BLOCK_ON_MOB;
        if (amount == "0") return {word, type};
        return {word + (isAlly ? " -" : " ") + amount, type};
    }
    if (isAlly) return {"-" + amount, DMG_ON_CHARACTER};
    if (change.isIgnoreDef) return {amount + "!", change.isCritical ? IGNORE_DEF_CRIT : IGNORE_DEF};
    if (change.isCritical) return {amount + "!", CRIT_DMG};
    if (change.damageType == DamageType::Magical) return {amount, DMG_MAGICAL};
    if (change.damageType == DamageType::Pure) return {amount + "!", DMG_PURE};
    return {amount, DMG};
}

// ---- The display

constexpr float nameAbove = 30;   // over the middle of the bar
constexpr float arrival = 0.45f;  // a fighter fades in, and his bar at the end of it

// Sets up a new display or one that is used again, so times and sums start from nothing.
// SetVisible comes last because it writes through damageText and effectText without a test. With
// HpBarType::NONE there is no bar, and the methods that touch it test for that.
void HUDView::Initialization(float maxHp, float curHp, HpBarType hpBarType, bool ally, bool hidesItself) {
    auto config = HUDConfigInScene::OfBattle();
    isUpdateVisible = hidesItself;
    visibleTime = 0;
    healing = byHelpers = byOthers = {};
    damageText = HUDUtils::Spawn(config->SpawnDamagePrefab, gameObject)->Get<HUDText>();
    effectText = HUDUtils::Spawn(config->SpawnEffectPrefab, gameObject)->Get<HUDText>();
    head = GameObject::New("Head");
    gameObject->AddChild(head);
    if (hpBarType != HpBarType::NONE) {
        auto& prefab = hpBarType == HpBarType::MEDIUM ? config->MediumHpBarPrefab : config->SmallHpBarPrefab;
        healthBarSlider = HUDUtils::Spawn(prefab, gameObject)->GetBelow<ProgressBar>();
    }
    untilSeen = arrival;
    ComeWithFighter();
    UpdateHpBar(curHp, maxHp);
    SetIsAlly(ally);
    SetVisible(false);
}

void HUDView::SetIsAlly(bool on) {
    isAlly = on;
    if (!healthBarSlider) return;
    healthBarSlider->foreground->sprite = "small_hp_bar_fg";
    healthBarSlider->foreground->color = Color::Hex(on ? 0x6fe8a0 : 0xff6a52);
}

void HUDView::DisplayName(const std::string& text) {
    if (!lb_character) {
        auto object = HUDUtils::Spawn(HUDConfigInScene::OfBattle()->CharacterNamePrefab, gameObject);
        object->SetLocalPosition({0, nameAbove, 0});
        lb_character = object->Get<Label>();
        if (auto* style = StyleOf(HUDTextType::CORPSE_NAME)) style->ApplyTo(*lb_character);
    }
    lb_character->text = text;
    HUDContainerView::KeepOff(lb_character);
}

void HUDView::ChangeHp(const ChangeHpParameter& change) {
    Appear();
    // One step is left rather than 0: OnFrame calls ComeWithFighter only while untilSeen is above
    // 0, so a bar hit during the arrival would otherwise stay transparent.
    untilSeen = std::min(untilSeen, Time::step);
    if (change.displayText) Tell(change);
    SetDisplayHp(true);
    UpdateHpBar(change.curHp, change.maxHp);
}

void HUDView::Told::Count(const ChangeHpParameter& change) {
    // The total is taken before sum may be overwritten. A critical 30 followed by a plain 20 is
    // told as a critical 50; a plain 40 after that makes it a plain 90. Of equal hits the later
    // gives the style.
    const float amount = std::abs(change.healthChangeAmount), total = std::abs(sum.healthChangeAmount) + amount;
    if (amount >= greatest) sum = change;
    greatest = std::max(greatest, amount);
    sum.healthChangeAmount = total;
}

// Healing that is too little to be told waits for more.
void HUDView::Tell(const ChangeHpParameter& change) {
    constexpr float leastHealing = 0.005f;
    // Healing is summed apart even when a helper gives it; damage by helpers is kept from all
    // other damage.
    Told& told = change.isHealer ? healing : change.isByHelper ? byHelpers : byOthers;
    // Once the number on the screen is too old to change, the sum starts again and gets a new
    // text. An id of 0 means nothing has been told yet, so small healing is kept.
    if (told.id && !damageText->IsFresh(told.id)) told = {};
    told.Count(change);
    // With 1000 maxHp the least is 5: three heals of 2 stay silent twice, then show "+6".
    if (change.isHealer && std::abs(told.sum.healthChangeAmount) < change.maxHp * leastHealing) return;

    const auto [text, type] = ComposeDamageText(told.sum, isAlly);
    auto* known = StyleOf(type);
    if (!known) return;
    // A copy, so that the changes for helpers don't reach the shared settings.
    HUDTextInfo style = *known;
    if (told.sum.isByHelper) {
        style.size = std::min(style.size, 22);
        style.opacity = 0.55f;
    }
    if (told.id) damageText->Change(told.id, text, style);
    else told.id = damageText->Add(text, style);
}

void HUDView::UpdateHpBar(float curHp, float maxHp) {
    if (!healthBarSlider) return;
    healthBarSlider->SetValue(curHp / maxHp);
    constexpr float leastOfTheLiving = 0.06f;  // less is lost in the bar's round end
    // Only the drawn fill is raised, not the slider's value: at 20 of 1000 life the value is 0.02
    // and the fill 0.06. At 0 life there is no floor.
    float& shown = healthBarSlider->foreground->fillAmount;
    if (curHp > 0) shown = std::max(shown, leastOfTheLiving);
}

void HUDView::SetDisplayHp(bool on) {
    if (healthBarSlider) healthBarSlider->gameObject->SetActive(on);
}

void HUDView::NotifyEffect(const std::string& text, HUDTextType type) {
    Appear();
    if (auto* style = StyleOf(type)) effectText->Add(text, *style);
}

void HUDView::AddObjectOnHead(const std::vector<Ref<GameObject>>& objects, const std::string& text) {
    if (!bubblePopup)
        bubblePopup = ui_services::Utils::InstantiatePrefab<SpeechBubble>("GUIPrefabs/Dungeon/SpeechBubble", head);
    bubblePopup->Show(objects, text);
}

// The name isn't touched, so it stays when numbers and bar are hidden.
void HUDView::SetVisible(bool on) {
    isVisible = on;
    damageText->gameObject->SetActive(on);
    effectText->gameObject->SetActive(on);
    SetDisplayHp(on);
}

void HUDView::ComeWithFighter() {
    constexpr float fade = 0.2f;
    // The bar fades in over the last 0.2 seconds of untilSeen: at 0.45 the result is below 0 and
    // clamped, at 0.1 it is half, at 0 full.
    if (healthBarSlider) healthBarSlider->Get<Widget>()->alpha = std::clamp(1 - untilSeen / fade, 0.0f, 1.0f);
}

void HUDView::Appear() {
    // Changes while the display is up don't renew its time; VISIBLE_TIME counts from the moment it
    // appeared.
    if (isVisible) return;
    SetVisible(true);
    visibleTime = VISIBLE_TIME;
}

// ---- Bars that would touch stand above each other: the first to have come has the lowest.

static std::vector<HUDView*> displays;

void HUDView::OnEnable() {
    // The order of this list is the order of precedence. A display that is switched off and on
    // again goes to the end and gives way to those that stayed.
    displays.push_back(this);
    barHeight = 0;
}
void HUDView::OnDisable() { std::erase(displays, this); }

bool HUDView::ShowsBar() const { return healthBarSlider && healthBarSlider->ActiveAndEnabled(); }

float HUDView::NameRoom() const { return lb_character ? 28 : 0; }

// Finds how far this bar must rise to clear the earlier ones. Later displays aren't looked at, so
// two bars never push each other up in turn. Local positions are compared, so the displays need a
// common parent.
float HUDView::FreeBarHeight() const {
    constexpr float gap = 2;
    const Vector3 place = gameObject->LocalPosition();
    const Rect bar = healthBarSlider->Get<Widget>()->Area();
    const Vector2 size{bar.width + gap, bar.height + gap};
    float height = 0;
    for (std::size_t i = 0; i < displays.size() && displays[i] != this; ++i) {
        const HUDView& other = *displays[i];
        if (!other.ShowsBar()) continue;
        Vector3 apart = other.gameObject->LocalPosition() + Vector3{0, other.barHeight, 0} - place;
        // Between under and over the two would touch, names included. Another bar at the same
        // place with a name, at height 0 and 12 high with the gap, gives over = 0 + 12 + 28 = 40,
        // and this bar goes to 40.
        const float over = apart.y + size.y + other.NameRoom(), under = apart.y - size.y - NameRoom();
        if (std::abs(apart.x) < size.x && under < height && height < over) height = over;
    }
    return height;
}

void HUDView::KeepBarFree() {
    if (!ShowsBar()) return;
    constexpr float lag = 0.08f;
    // Closes a part of the distance each frame: 0.016 seconds make a fifth. The limit of 1 keeps a
    // long frame from overshooting.
    barHeight += (FreeBarHeight() - barHeight) * std::min(Time::Delta() / lag, 1.0f);
    // Only the placed height is rounded. Were barHeight rounded too, a step of 0.2 would be lost
    // each frame and the bar would stop short.
    const float up = std::round(barHeight);
    healthBarSlider->gameObject->SetLocalPosition({0, up, 0});
    if (lb_character) lb_character->gameObject->SetLocalPosition({0, up + nameAbove, 0});
}

void HUDView::OnFrame() {
    if (BattleUtils::IsPaused()) return;
    KeepBarFree();
    if (untilSeen > 0) {
        untilSeen -= Time::Delta();
        ComeWithFighter();
    }
    // A display brought up by SetVisible alone has no visibleTime and so isn't hidden here.
    if (!isUpdateVisible || visibleTime <= 0) return;
    visibleTime -= Time::Delta();
    if (visibleTime <= 0) SetVisible(false);
}

Ref<GameObject> HUDView::Top() const {
    // The name stands above the bar, so it is asked first.
    if (lb_character) return lb_character->gameObject;
    return healthBarSlider ? healthBarSlider->gameObject : nullptr;
}

void HUDView::RemoveBarAndName() {
    // The members are emptied as the objects go, so that later frames and the next Initialization
    // find no bar or name.
    if (auto bar = std::exchange(healthBarSlider, {})) HUDUtils::Recycle(bar->gameObject);
    if (auto name = std::exchange(lb_character, {})) HUDUtils::Recycle(name->gameObject);
}

// The parts go back before the display that holds them, and the emitters are cleared first so that
// no old text turns up at their next use. Afterwards ChangeHp and SetVisible need a new
// Initialization, as they use damageText untested.
void HUDView::RemoveAll() {
    isVisible = false;
    RemoveBarAndName();
    for (auto& emitter : {std::exchange(effectText, {}), std::exchange(damageText, {})}) {
        emitter->Clear();
        HUDUtils::Recycle(emitter->gameObject);
    }
    HUDUtils::Recycle(head);
    HUDUtils::Recycle(gameObject);
}

// ---- The speech bubble

void SpeechBubble::Show(const std::vector<Ref<GameObject>>& objects, const std::string& text) {
    auto& row = table->gameObject;
    // The row owns what it was given: the caller's objects are moved into it, not copied, and are
    // destroyed here or in Hide.
    row->DestroyChildren();
    gameObject->SetActive(true);
    for (auto& object : objects) {
        // A plus goes before each object but the first: two objects give icon, plus, icon, then
        // the words.
        if (!row->Children().empty()) Append(Copy(plus));
        Append(object);
    }
    auto words = ui_services::Utils::AddChild(lb_desc->gameObject, row);
    words->SetActive(true);
    words->Get<Label>()->text = text;
    table->Reposition();
    // Measured after Reposition, since the width depends on where the table has put its items.
    bg->width = int(Widget::BoundsOf(row, gameObject).width) + 20;
    auto fade = ui_services::Utils::LoadGameObject("GUIPrefabs/Tutorial/BubblePopupAnimationEditor")->Get<TweenAlpha>();
    tween->curve = fade->curve;
    tween->duration = fade->duration;
    // The end of this tween calls Hide, so its duration is also how long the bubble stays.
    tween->Restart();
}

void SpeechBubble::Append(const Ref<GameObject>& item) {
    // The count is read before the item is added, so the names begin with "0_", "1_" and so on in
    // order of arrival.
    item->name = fmt::format("{}_{}", table->gameObject->Children().size(), item->name);
    table->gameObject->AddChild(item);
    item->SetLocalScale(item->LocalScale() * 0.9f);
    item->SetActive(true);
}

// The bubble stands below the road, between the controls: over the speaker's head it would hide him, or the flying foe
// at whom he leaps.
void SpeechBubble::OnLateFrame() {
    constexpr float fromEdge = 90;
    const auto camera = Camera::For(gameObject->layer);
    if (!camera) return;
    // Back to the origin before measuring: the bounds are taken in the parent's space, and the
    // last frame's shift would otherwise be counted again.
    gameObject->SetLocalPosition({});
    const Bounds view = camera->View();
    const Vector3 foot{(view.least.x + view.most.x) / 2, view.least.y + fromEdge};
    const Vector3 place = gameObject->Parent()->World().Inverse().Point(foot);
    const Rect plate = Widget::BoundsOf(bg->gameObject, gameObject->Parent());
    // Centres the plate on the foot point and rests its lower edge there. With place.x 0, plate.x
    // -50 and width 200 the shift is -50, and the plate spans -100 to 100.
    gameObject->SetLocalPosition({place.x - plate.x - plate.width / 2, place.y - plate.y, 0});
}

void SpeechBubble::Hide() {
    table->gameObject->DestroyChildren();
    gameObject->SetActive(false);
}

// ---- Following the head

void UIFollowTarget::Begin(const Ref<GameObject>& to) {
    // Set feet and offset3d after this call, which resets both. The children stay hidden until a
    // frame finds the target on the screen, unless disableAffectVisible is set.
    target = to;
    feet = nullptr;
    offset3d = {};
    SetVisible(false);
}

void UIFollowTarget::OnStart() {
    if (target) return SetVisible(false);
    LogError("Expected to have 'target' set to a valid transform");
    SetEnabled(false);
}

void UIFollowTarget::OnLateFrame() {
    if (!gameCamera) gameCamera = Camera::Main();
    if (!uiCamera) uiCamera = Camera::For(gameObject->layer);
    if (!gameCamera || !uiCamera) return;
    Vector3 point = target ? gameCamera->WorldToViewport(Place()) : Vector3();
    bool seen = target && IsOnScreen(point);
    // Children are switched only when the answer changes; what others switch in between is left as
    // it is.
    if (seen != isVisible) SetVisible(seen);
    if (!seen) return;

    // In parts of the view: with highest at 0.9 the display stops at nine tenths of the height
    // while its fighter goes on up.
    point.y = std::min(point.y, highest);
    gameObject->SetPosition(uiCamera->ViewportToWorld(point));
    Vector3 place = gameObject->LocalPosition();
    // Rounded down to whole units before offset is added, so a fraction in offset is kept.
    gameObject->SetLocalPosition(Vector3(std::floor(place.x), std::floor(place.y), 0) + offset);
}

Vector3 UIFollowTarget::Place() const { return target->Position() + offset3d + Vector3{0, Lift(), 0}; }

float UIFollowTarget::Lift() const {
    constexpr float upright = 1.3f;  // a fighter who leaps also stretches
    // Measured from the parent of the feet, so only the clip's own lift counts: 2 up gives 2.6,
    // and feet below the parent give 0.
    return feet ? std::max(feet->Position().y - feet->Parent()->Position().y, 0.0f) * upright : 0;
}

bool UIFollowTarget::IsOnScreen(const Vector3& point) const {
    // In a perspective view a point behind the camera can still project into the picture, so it is
    // refused even when disableIfInvisible is off.
    if (!gameCamera->orthographic && point.z <= 0) return false;
    return !disableIfInvisible || (point.x > 0 && point.x < 1 && point.y > 0 && point.y < 1);
}

void UIFollowTarget::SetVisible(bool on) {
    isVisible = on;
    if (disableAffectVisible) return;
    for (auto& child : gameObject->Children()) child->SetActive(on);
}

// ---- Signs

static Ref<HUDView> DisplayOverBearerOf(const Ref<GameObject>& effect) {
    // Goes from the effect to the motion above it, its bearer, the fighter's entity and that
    // entity's display. If a link is missing the result is none, and the sign stays where it is.
    const auto motion = effect->GetAbove<SmoothMotion>();
    const auto fighter = motion && motion->bearer ? motion->bearer->GetAbove<EntityReference>() : nullptr;
    const auto hud = fighter && fighter->entity ? fighter->entity->GetComponent<HUDMediatorComponent>() : nullptr;
    return hud ? hud->view : nullptr;
}

void SignOverBar::OnLateFrame() {
    const auto display = DisplayOverBearerOf(gameObject);
    const auto world = Camera::Main(), screen = display ? Camera::For(display->gameObject->layer) : nullptr;
    if (!world || !screen) return;
    const Vector3 now = gameObject->Position();
    const auto top = display->Top();
    if (!top) return gameObject->SetPosition({now.x, display->Get<UIFollowTarget>()->Place().y, now.z});
    Vector3 place = screen->WorldToViewport(top->Position());
    // Takes the place on the screen from the display but the depth from the sign itself, so that
    // it moves across the view without coming nearer or going farther.
    place.z = world->WorldToViewport(now).z;
    gameObject->SetPosition(world->ViewportToWorld(place));
}

// ---- What was lost

void SubHpBarView::OnStart() {
    // One layer under the real bar, so it shows only where that one has drawn back.
    slider->foreground->depth = target->foreground->depth - 1;
    slider->SetValue(target->value);
}

void SubHpBarView::UpdateValue() {
    // A gain is followed at once and ends the sinking. A first loss starts the full 2.5 seconds. A
    // loss in the later half goes back to 2.4, which leaves 0.1 seconds of the delay; in the
    // earlier half the time runs on towards the new value.
    if (slider->value <= target->value) {
        slider->SetValue(target->value);
        duration = 0;
    } else if (duration <= 0) {
        duration = DEFAULT_DURATION;
    } else if (duration < DEFAULT_DURATION / 2) {
        duration = DEFAULT_DURATION - DELAY_AT_BEGIN / 2;
    }
}

void SubHpBarView::OnFrame() {
    if (duration <= 0) return;
    duration = std::max(duration - Time::Delta(), 0.0f);
    if (DEFAULT_DURATION - duration <= DELAY_AT_BEGIN) return;
    // The share grows from 0 at 2.3 seconds left, through a half at 1.15, to 1 at 0, so the bar
    // ends exactly on the target. It starts from the current value each frame and so sinks faster
    // than the share alone suggests.
    slider->SetValue(std::lerp(slider->value, target->value, 1 - duration / (DEFAULT_DURATION - DELAY_AT_BEGIN)));
}

}
