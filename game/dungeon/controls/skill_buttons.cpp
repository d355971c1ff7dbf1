/*
 * Drives the round battle buttons for skills, ancient skills, the potion and a pet's skill. Each
 * frame a button that isn't locked reads its cooldown through the virtual GetCooldown, and
 * ShowCooldown stores that value and draws it. A touch goes through Click, which compares the
 * stored value and either raises OnClick or refuses with a sound and a jump of the number. Locking
 * stops both paths until Init opens the button again. The derived buttons replace the source of
 * the cooldown or add their own counts, and call the base methods for the rest.
 */
#include "game/dungeon/controls/skill_buttons.h"
#include "engine/render/particles.h"
#include "engine/scene/mediator_of.h"
#include "engine/scene/tween.h"
#include "game/app/level_text.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/input/input_system.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/game_constants.h"
#include "game/config/items/pet_tables.h"
#include "game/config/stat_builders.h"
#include "game/doors/boost_items.h"
#include "game/dungeon/controls/hero_facts.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/ui_services/common_popups.h"

namespace dungeon {

namespace {

Registered<SkillChargeView> skillChargeView;
Registered<AncientSkillChargeView> ancientChargeView;
Registered<ButtonSkillView> buttonSkillView;
Registered<ButtonAncientSkillView> buttonAncientSkillView;
Registered<HpPotionView> hpPotionView;
Registered<PetButtonSkillView> petButtonSkillView;

// A share of the maximum: with 1000 health the potion is refused from 980 up and drunk at 979.
constexpr float fullHealth = 0.98f;
// Init and GetCooldown look up the icon and the cooldown by this id, while CastSkill sends
// CAST_SKILL2. The two must keep meaning the same skill.
constexpr int petSkillId = 2;

// Passes a null fighter on as null, so callers need just one check, on the result.
Ref<SkillComponent> SkillsOf(const Ref<Entity>& fighter) {
    return fighter ? fighter->GetComponent<SkillComponent>() : nullptr;
}

Ref<Cooldown> FindCooldown(const Ref<Entity>& fighter, const items::SkillConfigId& id) {
    auto skills = SkillsOf(fighter);
    return skills ? skills->cooldownsCollection->TryGetCooldown(id.ParseConfigId()) : nullptr;
}

// Carries the two potion signals to the view. The count on the button goes down by the success
// signal, not by the touch.
class HpPotionMediator : public MediatorOf<HpPotionView> {
    RECORD(HpPotionMediator, Mediator)
    void OnRegister() override {
        Listen<HideHpPotionViewSignal>(&HpPotionView::Hide);
        Listen<OnUseHpPotionSuccessSignal>(&HpPotionView::OnUsePotion);
    }
};

void BindPotionButton(Context& context) { context.mediationBinder->Bind<HpPotionView>().To<HpPotionMediator>(); }
const Bindings bindings("potion button", BindPotionButton);

}

// Goes by the start of the model's name, so variants with a longer name count too. The hero must
// not be null and must have a model.
bool HoldsFirstSkill(const Ref<Entity>& hero) { return ModelOf(hero)->name.starts_with(config::arcaneFormModel); }

// Shows as many pips as there are casts, all full, and hides the rest. The grid is laid out after
// the switching, since that decides which pips take a place.
void SkillChargeView::InitCharge(int count) {
    for (int i = 0; i < int(charge.size()); ++i) charge[i]->gameObject->SetActive(i < count);
    grid->Reposition();
    UpdateCurrentCharge(count, 0);
}

// Pips before the current one are full, the current one fills as its time runs down, later ones
// are empty. With current 1 and 0.25 of the time remaining, three pips show 1, 0.75 and 0.
void SkillChargeView::UpdateCurrentCharge(int current, float remainingPercent) {
    for (int i = 0; i < int(charge.size()); ++i)
        charge[i]->fillAmount = i == current ? 1 - remainingPercent : float(i < current);
}

// ---- A skill

void ButtonSkillView::OnCreate() {
    fx = InstantiateUIFx(EffectPathIndex::CooldownSkillEnd, gameObject, 1, true);
    fx->SetActive(false);
    TouchArea::Of(gameObject)->onPress.Add(this, &ButtonSkillView::Click);
    if (lb_level) lb_level->gameObject->SetActive(false);
}

// Undoes what Lock has set: the flag, the lock picture, the faint look and the neutral icon. The
// cooldown needs nothing here, as the next frame draws it.
void ButtonSkillView::Init(const Ref<config::ISkillStat>& stat, std::string id) {
    wg_lock->SetActive(false);
    characterActiveSkillStat = stat;
    skillId = std::move(id);
    isLock = false;
    ShowEmpty(false);
    items::Utils::GetActiveSkillIcon(stat, sp_bg);
}

// A slot with nothing in it is small and faint.
void ButtonSkillView::ShowEmpty(bool isEmpty) {
    const float scale = isEmpty ? 0.74f : 1;
    gameObject->SetLocalScale({scale, scale, 1});
    sp_bg->alpha = isEmpty ? 0.6f : 1;
}

// OnFrame does nothing once isLock is set, so the cooldown has to be hidden here or it would stay
// frozen on the button.
void ButtonSkillView::Lock() {
    isLock = true;
    ShowEmpty(true);
    wg_lock->SetActive(true);
    wg_cooldown->SetActive(false);
    sp_bg->atlas = items::Utils::GetAtlasElement();
    sp_bg->sprite = "btn_circle_noneSelect";
    if (SkillChargeView) SkillChargeView->InitCharge(0);
    if (lb_level) lb_level->gameObject->SetActive(false);
}

void ButtonSkillView::Lock(const Ref<config::ISkillStat>& stat) {
    // Virtual, so a derived button does its own locking as well. It also hides the level label,
    // which is why the label is switched on after it.
    Lock();
    if (!lb_level || !stat) return;
    lb_level->gameObject->SetActive(true);
    lb_level->text = app::LevelText(stat->unlockLevel);
}

void ButtonSkillView::OnSpawnCharacter(const Ref<Entity>& hero) {
    if (SkillChargeView) {
        main = hero;
        SkillChargeView->InitCharge(GetCharge());
    }
    if (HoldsFirstSkill(hero)) TouchArea::Of(gameObject)->onPress.Add(this, &ButtonSkillView::Press);
}

void ButtonSkillView::Click(Ref<GameObject>, bool pressed) {
    if (!pressed || isLock) return;
    // Compares the cooldown drawn in the last frame, so the answer fits what the player saw. With
    // takesEarlyTouch a touch in the last moment passes too, and the listener must wait out the
    // rest itself.
    if (cooldown <= (takesEarlyTouch ? lastMomentOfCooldown : 0)) OnClick();
    else Refuse();
}

void ButtonSkillView::Press(Ref<GameObject>, bool pressed) {
    if (isLock) return;
    if (pressed && GetCooldown() <= 0) OnPress(true);                       // else Click refuses it
    // The release is passed on whatever became of the press, so a listener can get false without a
    // true before it, for example when the press came during the cooldown.
    if (!pressed && !TouchArea::Of(gameObject)->Pressed()) OnPress(false);  // of several fingers, the last
}

// Heard, and seen: the seconds that are left start up.
void ButtonSkillView::Refuse() {
    app::Service::Get<ui_services::SoundManager>()->PlaySfx(ui_services::UISfx::SKILL_REJECT);
    // Starts from the large size again at each refusal, so repeated touches each give a visible
    // jump.
    lb_cooldown->gameObject->SetLocalScale({1.6f, 1.6f, 1});
    TweenScale::Begin(lb_cooldown->gameObject, 0.25f, {1, 1, 1});
}

Ref<Cooldown> ButtonSkillView::GetCooldownData() const {
    return characterActiveSkillStat ? FindCooldown(main, characterActiveSkillStat->Id()) : nullptr;
}

// A cooldown without charges gives 0, which GetCooldown relies on to treat it as an ordinary one.
int ButtonSkillView::GetCharge() const {
    auto charges = Cast<ChargeCooldown>(GetCooldownData());
    return charges ? charges->CurrentCharge() : 0;
}

float ButtonSkillView::GetCooldown() const {
    auto data = GetCooldownData();
    // With a charge in hand the skill is ready, even while the next charge is still loading; then
    // this gives 0.
    return data && GetCharge() < 1 ? data->Remaining() : 0;
}

// Keeps one earlier skill, so a second call before the revert replaces what the revert would
// restore.
void ButtonSkillView::ModifyCharacterActiveSkillStat(const Ref<config::ISkillStat>& stat) {
    cached = std::exchange(characterActiveSkillStat, stat);
    // Both values start from the new skill's cooldown. Otherwise a change from a cooling skill to
    // a ready one would play the ready effect, and the sweep would be measured against the other
    // skill's length.
    cooldown = longestCooldown = GetCooldown();
}

void ButtonSkillView::RevertCharacterActiveSkillStat() {
    characterActiveSkillStat = cached;
    cooldown = longestCooldown = GetCooldown();
}

void ButtonSkillView::PlayFx() {
    fx->SetActive(true);
    for (auto& particles : fx->AllBelow<ParticleSystem>()) particles->Play(false);
}

// Also false when the skill, the fighter or the requirement can't be found, and widgetSilent is
// shown then as well.
bool ButtonSkillView::IsSkillEnabled() const {
    auto skills = characterActiveSkillStat ? SkillsOf(main) : nullptr;
    auto requirement = skills ? skills->character->GetSkillCastingRequirement(skillId) : nullptr;
    return requirement && requirement->IsEnabled();
}

void ButtonSkillView::OnFrame() {
    if (isLock) return;
    if (widgetSilent) widgetSilent->SetActive(!IsSkillEnabled());
    ShowCooldown(GetCooldown());
    if (auto charges = Cast<ChargeCooldown>(GetCooldownData()))
        SkillChargeView->UpdateCurrentCharge(charges->CurrentCharge(), charges->RemainingPercentage());
}

void ButtonSkillView::ShowCooldown(float seconds) {
    // This and the next line compare with the previous frame, so they must come before cooldown is
    // overwritten. Falling to 0 plays the ready effect once; a rise means a new cooldown, whose
    // first value becomes the full length of the sweep. If it starts at 8, the sweep stands at
    // 0.25 when 2 seconds are left.
    if (seconds <= 0 && cooldown > 0 && !isCovered) PlayFx();
    if (seconds > cooldown) longestCooldown = seconds;
    cooldown = seconds;

    // Whole seconds are cut, and below one second tenths are rounded: 3.7 shows 3, 0.64 shows 0.6.
    // The label is written only when this number changes.
    double number = seconds >= 1 ? std::trunc(seconds) : std::nearbyint(seconds * 10.0) / 10;
    if (std::exchange(cooldownForTextDisplay, number) != number) lb_cooldown->text = fmt::format("{}", number);
    wg_cooldown->SetActive(seconds > 0 && !isCovered);
    // Past this point seconds is above 0, and so is longestCooldown, which the division needs.
    if (seconds <= 0) return;
    sp_sweep->fillAmount = seconds / longestCooldown;
    ShowThatItIsNear(seconds);
}

// So that a player sees when to press without reading the number.
void ButtonSkillView::ShowThatItIsNear(float seconds) {
    constexpr float widest = 1.9f, thinnestCover = 0.3f, numberGoneAt = 0.7f;
    // Stays 1 until the last moment begins, then falls to 0. At 0.85 the number is half faded; at
    // 0.5 it is gone, the cover has an alpha of 0.65, and the closing ring has a scale of 1.45 and
    // an alpha of 0.5.
    const float left = std::min(seconds / lastMomentOfCooldown, 1.0f);
    wg_cover->alpha = std::lerp(thinnestCover, 1.0f, left);
    lb_cooldown->alpha = std::max(left - numberGoneAt, 0.0f) / (1 - numberGoneAt);
    sp_closing->alpha = 1 - left;
    const float scale = std::lerp(1.0f, widest, left);
    sp_closing->gameObject->SetLocalScale({scale, scale, 1});
}

// ---- An ancient's skill

void ButtonAncientSkillView::Lock() {
    ButtonSkillView::Lock();
    ancientSkillChargeView->container->SetActive(false);
}

void ButtonAncientSkillView::OnSpawnCharacter(const Ref<Entity>& hero) {
    ButtonSkillView::OnSpawnCharacter(hero);
    UpdateCharge(hero);
}

void ButtonAncientSkillView::OnFrame() {
    ButtonSkillView::OnFrame();
    // Asked again, because the base method returns early for a locked button but this one goes on.
    // It keeps the count hidden after the lock.
    if (!isLock) UpdateCharge(main);
}

void ButtonAncientSkillView::UpdateCharge(const Ref<Entity>& hero) {
    auto skills = characterActiveSkillStat ? SkillsOf(hero) : nullptr;
    if (!skills || !skills->ancientChargeContainer) return;
    auto* charge = skills->ancientChargeContainer->TryGetCharge(skillId);
    ancientSkillChargeView->container->SetActive(charge);
    if (!charge) return;
    ancientSkillChargeView->lbChargeCount->text = Format("[b]{0}[-]", charge->maxCharge - charge->usedCharge);
    // Must come last: Lock hides the container that was shown above. With 3 charges, 1 used shows
    // 2, and 3 used locks the button.
    if (charge->usedCharge >= charge->maxCharge) Lock();
}

// ---- The potion

void HpPotionView::OnCreate() {
    ButtonSkillView::OnCreate();
    quantity = BattleUtils::GetHpPotionQuantity();
    skillCooldownManager =
        DungeonService::GetEntry<SkillCooldownManager>(DungeonBlackBoardName::SKILL_COOLDOWN_MANAGER);
    skillCooldownManager->SetupCooldown(SkillCooldownManager::HP_POTION,
                                        config::GetConfig<config::GameConfigConstant>()->config.hpPotionCooldown);
    // The touch is just noted. OnFrame decides when to drink, because the touch may come shortly
    // before the cooldown ends.
    OnClick.Add(this, [this] { isAsked = true; });
    takesEarlyTouch = true;
}

void HpPotionView::OnEnable() {
    ButtonSkillView::OnEnable();
    Refresh();
}

float HpPotionView::GetCooldown() const { return skillCooldownManager->GetCooldown(SkillCooldownManager::HP_POTION); }

void HpPotionView::OnFrame() {
    ButtonSkillView::OnFrame();
    const float left = GetCooldown();
    const bool waits = left > 0 && left <= lastMomentOfCooldown;
    // While the last moment runs, the exchange is not reached and the request is kept. Otherwise
    // it is taken, and leads to a drink only if the cooldown is over; with a longer cooldown it is
    // dropped.
    if (!waits && std::exchange(isAsked, false) && left <= 0) Drink();
}

void HpPotionView::Drink() {
    auto hero = DungeonService::MainCharacter();
    // The request is already cleared, so a touch without a living hero is lost silently.
    if (!hero || HasFallen(hero)) return;
    auto health = hero->GetComponent<HealthComponent>();
    if (health->CurHealth() >= fullHealth * health->MaxHealth()) ui_services::Refuse("HP_IS_FULL");
    else RunSignal<UseHpPotionSignal>()->Dispatch(1);
}

void HpPotionView::OnUsePotion() {
    quantity = std::max(quantity - 1, 0);
    Refresh();
}

void HpPotionView::Refresh() {
    const BattleMode mode = RunningMode()->BattleMode();
    lb_quantity->text = quantity >= 1 ? ToText(quantity) : "";
    // Comes before the icons, which read the isLock it may set. A locked button shows neither
    // icon, an open one just the icon of its mode.
    if (quantity < 1 || !IsUsedBoostItem(items::BoostItemType::HpPotion, mode)) Lock();
    bool isChallenge = mode == BattleMode::DailyChallenge;
    sp_icon->SetEnabled(!isLock && !isChallenge);
    sp_icon_challenge->SetEnabled(!isLock && isChallenge);
}

// ---- A pet's skill

void PetButtonSkillView::OnCreate() {
    ButtonSkillView::OnCreate();
    OnClick.Add(this, [this] { StartTask(CastSkill()); });
}

// The base Init is not called, so characterActiveSkillStat is not set here and the cooldown comes
// from petSkillStats instead. The pet must not be null and must have skills.
void PetButtonSkillView::Init(const Ref<Entity>& pet) {
    entity = pet;
    auto data = SkillsOf(pet)->character->HeroData();
    auto stats = config::GetConfig<config::PetConfig>()->GetSkillStats(data->groupId, data->subId, petSkillId);
    petSkillStats = stats;
    if (!stats) return Hide(true);
    items::Utils::UpdateIcon(sp_icon, stats->icon, items::AtlasName::SKILL_ICON);
    wg_lock->SetActive(isLock);
}

float PetButtonSkillView::GetCooldown() const {
    if (!petSkillStats) return 0;
    auto data = FindCooldown(entity, {petSkillStats->groupId, petSkillStats->subId, petSkillStats->skillId});
    return data ? data->Remaining() : 0;
}

Routine PetButtonSkillView::CastSkill() {
    if (!entity) co_return;
    auto input = DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>();
    input->CallBack(ActionType::CAST_SKILL2, Make<EmptyParameter>(entity->Id));
    // Press and release go out in different frames, like a short tap, so the input gets them as
    // two steps.
    co_yield NextFrame{};
    input->CallBack(ActionType::CAST_SKILL2_RELEASE, Make<EmptyParameter>(entity->Id));
}

}
