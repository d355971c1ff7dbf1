#include "game/dungeon/controls/input_layout.h"
#include "engine/io/mouse.h"
#include "engine/render/particles.h"
#include "engine/scene/mediator_of.h"
#include "engine/ui/key_focus.h"
#include "engine/ui/key_touch.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/controller_layouts.h"
#include "game/config/hero_config.h"
#include "game/config/items/generation_tables.h"
#include "game/dungeon/controls/hero_input.h"
#include "game/dungeon/controls/skill_buttons.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/player_data/skill_data_utils.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/utils_screens.h"

namespace dungeon {

namespace Utils = items::Utils;

namespace {

Registered<SkillInputLayoutTemplate> skillInputLayoutTemplate;
Registered<UserButtonInputLayout> userButtonInputLayout;
Registered<KeyHint> keyHint;
Registered<ControlsCorner> controlsCorner;

constexpr int activeSkillButtons = 4, ancientButtons = 2;
constexpr const char* lockCoverName = "clone";

Ref<config::ISkillStat> ActiveSkillStat(const items::SkillConfigId& id) {
    return config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(id);
}

void AddLockObject(const Ref<GameObject>& button) {
    auto cover = Utils::AddChild("GUIPrefabs/Dungeon/ButtonLockCover", button);
    auto below = button->Get<Sprite>();
    cover->name = lockCoverName;
    cover->Get<Sprite>()->SetSize(below->width, below->height);
    cover->Get<TouchArea>()->size = button->Get<TouchArea>()->Size();
    if (auto skill = button->Get<ButtonSkillView>()) skill->isCovered = true;
}

void RemoveLockObject(const Ref<GameObject>& button) {
    if (auto cover = button->Find(lockCoverName)) cover->Destroy();
    if (auto skill = button->Get<ButtonSkillView>()) skill->isCovered = false;
}

class UserButtonInputLayoutMediator : public MediatorOf<UserButtonInputLayout> {
    RECORD(UserButtonInputLayoutMediator, Mediator)
    void OnRegister() override {
        Listen<OnSpawnMainCharacterSignal>(&UserButtonInputLayout::OnSpawnMainCharacter);
        Listen<ShowJoyStickSignal>(&UserButtonInputLayout::ShowJoyStick);
        Listen<StopMoveJoyStickSignal>(&UserButtonInputLayout::StopMoveJoyStick);
        Listen<HideUserButtonSignal>(&UserButtonInputLayout::HideAllButton);
        Listen<ShowButtonAttackSignal>(&UserButtonInputLayout::ShowButtonAttack);
        Listen<ShowButtonJumpSignal>(&UserButtonInputLayout::ShowButtonJump);
        Listen<ShowButtonDashSignal>(&UserButtonInputLayout::ShowButtonDash);
        Listen<ShowButtonSkillSignal>(&UserButtonInputLayout::ShowButtonSkill);
        Listen<ChangeToArcaneFormSignal>(&UserButtonInputLayout::ChangeToArcaneForm);
        Listen<BackToNormalFormSignal>(&UserButtonInputLayout::BackToNormalForm);
        Listen<OnChangeControllerLayoutSignal>(&UserButtonInputLayout::LoadButtonTemplate);
    }
};

void BindControls(Context& context) {
    context.mediationBinder->Bind<UserButtonInputLayout>().To<UserButtonInputLayoutMediator>();
}
const Bindings bindings("controls", BindControls);

}

// ---- Buttons

void MoveLike(const Ref<GameObject>& container, const Ref<GameObject>& mark) {
    container->SetLocalPosition(mark->LocalPosition());
    for (auto& area : container->AllBelow<TouchArea>(true)) {
        if (area->shape != TouchShape::Circle) continue;
        area->size = area->Size() * (container->LocalScale().x / mark->LocalScale().x);
        break;
    }
    container->SetLocalScale(mark->LocalScale());
}

SkillButtons MakeSkillButtons(const std::vector<Ref<GameObject>>& containers) {
    SkillButtons buttons;
    for (int i = 0; i < activeSkillButtons + ancientButtons; ++i) {
        auto path =
            i < activeSkillButtons ? "GUIPrefabs/Dungeon/ButtonSkillView" : "GUIPrefabs/Dungeon/ButtonAncientSkillView";
        buttons.push_back(Utils::InstantiatePrefab<ButtonSkillView>(path, containers[i]));
        buttons.back()->SetSlot(i + 1);
    }
    return buttons;
}

void ShowActiveSkills(const SkillButtons& skillButtons, const player_data::MainCharacterData& hero,
                      items::SkillPreset preset) {
    auto equipped = items::SkillDataUtils::GetListActiveSkillEquipped(hero, preset);
    for (int i = 0; i < activeSkillButtons; ++i) {
        if (i < int(equipped.size())) {
            items::SkillConfigId id(hero.groupId, hero.subId, equipped[i]);
            skillButtons[i]->Init(ActiveSkillStat(id), id.ParseConfigId());
        } else {
            skillButtons[i]->Lock(items::SkillDataUtils::GetCharacterActiveSkillStatDefaultInSlot(hero, i + 1));
        }
    }
}

void ShowAncientSkills(const SkillButtons& skillButtons, const player_data::MainCharacterData& hero) {
    auto equipped = items::AncientUtils::GetListAncientSkillEquipped(hero);
    auto table = config::GetConfig<config::AncientEquipmentConfig>();
    for (int i = 0; i < ancientButtons; ++i) {
        auto& button = skillButtons[activeSkillButtons + i];
        if (i < int(equipped.size())) {
            items::SkillConfigId id(0, 0, equipped[i].id);
            button->Init(table->GetAncientActiveSkillStat(id, equipped[i].level), id.ParseConfigId());
        } else {
            button->Lock();
        }
    }
}

// ---- Setting up

void UserButtonInputLayout::OnCreate() {
    hero = Make<HeroInput>();
    skillButtons = MakeSkillButtons(skillContainers);
    for (std::size_t i = 0; i < skillButtons.size(); ++i) skillButtons[i]->Get<TouchArea>()->key = skillKeys[i];
    fxBtnAttack = InstantiateUIFx(EffectPathIndex::CooldownSkillEnd, container_attack, 1, true);
    fxBtnAttack->SetActive(false);
    LoadButtonTemplate();
    WireButtons();
    tutorial::TutAnchorView::Mark(JoyStick->gameObject, tutorial::TutAnchorObject::BTN_JOYSTICK);
    tutorial::TutAnchorView::Mark(btn_attack, tutorial::TutAnchorObject::BTN_ATTACK);
    tutorial::TutAnchorView::Mark(btn_jump, tutorial::TutAnchorObject::BTN_DUNGEON_JUMP);
    tutorial::TutAnchorView::Mark(btn_dash, tutorial::TutAnchorObject::BTN_DUNGEON_DASH);
    tutorial::TutAnchorView::Mark(skillButtons[0]->gameObject, tutorial::TutAnchorObject::BTN_DUNGEON_SKILL);
    tutorial::TutAnchorView::Mark(skillButtons[activeSkillButtons - 1]->gameObject,
                                  tutorial::TutAnchorObject::BTN_DUNGEON_SKILL_ULTIMATE);
}

void UserButtonInputLayout::WireButtons() {
    hero->Connect();
    JoyStick->onDragDelegate.Add(hero, &HeroInput::Steer);
    JoyStick->onFinish.Add(hero, &HeroInput::EndSteering);
    TouchArea::Of(btn_attack)->onPress.Add(this, [this](Ref<GameObject>, bool down) {
        if (down) hero->Attack();
        else if (!TouchArea::Of(btn_attack)->Pressed()) hero->AttackRelease();  // of several fingers, the last
    });
    TouchArea::Of(btn_jump)->onPress.Add(this, [this](Ref<GameObject>, bool down) {
        if (down) hero->Jump();
    });
    TouchArea::Of(btn_dash)->onPress.Add(this, [this](Ref<GameObject>, bool down) {
        if (down) hero->Dash();
    });
    for (int i = 0; i < int(skillButtons.size()); ++i) {
        skillButtons[i]->OnClick.Add(this, [this, i] { hero->CastSkill(i); });
        skillButtons[i]->takesEarlyTouch = true;
    }
}

void UserButtonInputLayout::LoadButtonTemplate() {
    int id = RunningMode()->MainCharacterData()->characterSkillData->GetControllerLayoutId();
    auto& layout = config::ControllerLayoutConfig::Get()->GetLayout(id);
    MappingButtonsFromTemplate(*Utils::LoadGameObject(layout.prefabPath)->Get<SkillInputLayoutTemplate>());
}

void UserButtonInputLayout::MappingButtonsFromTemplate(const SkillInputLayoutTemplate& layout) {
    MoveLike(container_jump, layout.btn_jump);
    MoveLike(container_dash, layout.btn_dash);
    MoveLike(container_attack, layout.btn_attack);
    for (std::size_t i = 0; i < skillContainers.size(); ++i) MoveLike(skillContainers[i], layout.skillContainers[i]);
}

void UserButtonInputLayout::Init() {
    InitActiveSkills();
    InitAncientSkills();
}

void UserButtonInputLayout::InitActiveSkills() {
    ShowActiveSkills(skillButtons, *RunningMode()->MainCharacterData(), RunningMode()->GetPreset());
}

void UserButtonInputLayout::InitAncientSkills() {
    ShowAncientSkills(skillButtons, *RunningMode()->MainCharacterData());
}

void UserButtonInputLayout::OnSpawnMainCharacter(Ref<Entity> entity) {
    hero->target = entity;
    for (auto& button : skillButtons)
        if (!button->isLock) button->OnSpawnCharacter(entity);
    if (!HoldsFirstSkill(entity)) return;
    skillButtons[0]->OnClick.Clear();
    skillButtons[0]->takesEarlyTouch = false;
    skillButtons[0]->OnPress.Add(hero, &HeroInput::HoldFirstSkill);
}

// ---- For lessons

void UserButtonInputLayout::HideAllButton(bool hide) {
    for (auto& button : {btn_attack, btn_dash, btn_jump}) button->SetActive(!hide);
    for (auto& container : skillContainers) container->SetActive(!hide);
    JoyStick->SetEnableJoystick(!hide);
}

void UserButtonInputLayout::ShowJoyStick() { JoyStick->SetEnableJoystick(true); }

void UserButtonInputLayout::StopMoveJoyStick() { JoyStick->OnPress(false); }

void UserButtonInputLayout::ShowButtonSkill(std::vector<ButtonSkillType> types) {
    for (int i = 0; i < int(skillContainers.size()); ++i)
        skillContainers[i]->SetActive(std::ranges::count(types, ButtonSkillType(i)) > 0);
}

// ---- The arcane form

bool UserButtonInputLayout::IsHero(const Ref<Entity>& entity) const {
    return hero->target && hero->target->Id == entity->Id;
}

void UserButtonInputLayout::ChangeToArcaneForm(Ref<Entity> entity) {
    if (!IsHero(entity)) return;
    auto attackIcon = btn_attack->Child(0)->Get<Sprite>();
    auto& first = skillButtons[0];
    auto firstSkill = ActiveSkillStat({3, 2, 1002});
    cacheSpriteInfos.clear();
    CacheSprite(attackIcon);
    CacheSprite(first->sp_bg);

    Utils::GetActiveSkillIcon(ActiveSkillStat({3, 2, 1001}), attackIcon);
    attackIcon->SetSize(110, 110);
    Utils::GetActiveSkillIcon(firstSkill, first->sp_bg);
    for (auto& button : ButtonsLockedInArcaneForm()) AddLockObject(button);
    PlayAttackFx();
    first->PlayFx();
    first->ModifyCharacterActiveSkillStat(firstSkill);
}

void UserButtonInputLayout::BackToNormalForm(Ref<Entity> entity) {
    if (!IsHero(entity) || cacheSpriteInfos.empty()) return;
    for (auto& saved : std::exchange(cacheSpriteInfos, {})) {
        saved.sprite->SetSize(saved.width, saved.height);
        saved.sprite->sprite = saved.icon;
        saved.sprite->atlas = saved.atlas;
    }
    skillButtons[0]->RevertCharacterActiveSkillStat();
    for (auto& button : ButtonsLockedInArcaneForm()) RemoveLockObject(button);
    for (auto& button : skillButtons) button->PlayFx();
    PlayAttackFx();
}

void UserButtonInputLayout::CacheSprite(const Ref<Sprite>& sprite) {
    cacheSpriteInfos.push_back({sprite, sprite->width, sprite->height, sprite->sprite, sprite->atlas});
}

std::vector<Ref<GameObject>> UserButtonInputLayout::ButtonsLockedInArcaneForm() const {
    std::vector buttons{btn_jump};
    for (std::size_t i = 1; i < skillButtons.size(); ++i) buttons.push_back(skillButtons[i]->gameObject);
    return buttons;
}

void UserButtonInputLayout::PlayAttackFx() {
    fxBtnAttack->SetActive(true);
    for (auto& particles : fxBtnAttack->AllBelow<ParticleSystem>()) particles->Play(false);
}

// ---- Keys

void ControlsCorner::OnCreate() {
    Touches::onPress.Add(this, [this](Ref<GameObject> object, bool) { Touched(object, false); });
    Touches::onClick.Add(this, [this](Ref<GameObject> object) { Touched(object, true); });
}

void ControlsCorner::Touched(const Ref<GameObject>& object, bool isClick) {
    const auto* touch = Touches::Current();
    if (!object || !touch || touch->finger >= KeyTouch::firstFinger) return;
    const bool isControl = bool(object->GetAbove<ControlsCorner>());
    const auto area = object->Get<TouchArea>();
    if (isControl) isTouched = true;
    else if (isClick && area && !area->onClick.Empty()) isSmall = false;
}

void ControlsCorner::OnFrame() {
    constexpr float small = 0.62f, seconds = 0.2f;
    const bool isLeftToKeys = KeyHint::IsFoughtByKeys() && !isTouched;
    const bool isStick = !hidden.empty();
    isSmall = isLeftToKeys || (isSmall && !isStick);
    const float step = Time::RealDelta() / seconds;
    shrunk = std::clamp(shrunk + (isSmall ? step : -step), 0.0f, 1.0f);
    const float scale = std::lerp(1.0f, small, shrunk);
    gameObject->SetLocalScale({scale, scale, 1});
    for (auto& widget : hidden) widget->alpha = 1 - shrunk;
}

void KeyHint::OnStart() {
    if (keys.empty()) keys = {GetAbove<TouchArea>()->key};
    label->text = keys.front();
}

void KeyHint::OnFrame() {
    constexpr double untilForgotten = 5;
    const bool isPressed = std::ranges::any_of(keys, &Input::Pressed);
    if (isPressed || std::ranges::any_of(keys, &Input::Held)) lastPress = Time::Real();
    if (isPressed || KeyFocus::IsLeading()) isKeyboardUsed = true;
    const bool steers = bool(GetAbove<JoyStick>());
    if ((isPressed && !steers) || KeyFocus::IsLeading()) isFoughtByKeys = true;
    if (Input::Touched() && Time::Real() - lastPress > untilForgotten) isKeyboardUsed = isFoughtByKeys = false;
    if (IsMouseInHand()) isFoughtByKeys = false;
    auto button = GetAbove<ButtonSkillView>();
    const bool hasKey = !label->text.empty();  // a button that is only shown has none
    const bool liesOnKnob = steers && !GetAbove<ControlsCorner>()->IsShrunk();
    Get<Widget>()->alpha = isKeyboardUsed && hasKey && !liesOnKnob && !(button && button->isLock) ? 1 : 0;
}

}
