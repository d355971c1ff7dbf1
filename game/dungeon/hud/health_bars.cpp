/*
 * Shows the health, status icons, pet and name of the fighters that have a bar, and the popup with
 * a boss's name. Mediators pass spawn signals to the views; Track ties a bar to a fighter, and
 * until then its OnFrame does nothing. After that the health follows on each frame while
 * enableTrackHp is set, the icons at intervals. Signals of the run can concern other fighters, so
 * the handlers of the hero's bar first ask Tracks whether the one they are told of is theirs.
 */
#include "game/dungeon/hud/health_bars.h"
#include "engine/scene/mediator_of.h"
#include "game/app/level_text.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hud/hud_container.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/status/pet_list.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/user_data_utils.h"

namespace dungeon {

namespace Utils = items::Utils;

namespace {

Registered<ModifierStatusView> modifierStatusView;
Registered<BattlePetView> petView;
Registered<MainCharacterAvatarView> mainCharacterAvatarView;
Registered<MainCharacterHealthBarView> mainCharacterHealthBarView;
Registered<BossHealthBarView> bossHealthBarView;
Registered<BossNamePopup> bossNamePopup;

// The views are made once and reused; effects beyond the fourteenth are not shown.
constexpr int statusIcons = 14;

Ref<player_data::MainCharacterData> BattleHero() { return battle::RunningMode()->MainCharacterData(); }

Ref<GameObject> AddGlow(const Ref<GameObject>& widget, int insetX, int insetY) {
    auto glow = GameObject::New("immune");
    widget->AddChild(glow);
    auto sprite = glow->Add<Sprite>();
    sprite->atlas = Utils::GetAtlasElement();
    sprite->sprite = "bg_light";
    sprite->depth = 5;
    // The opposite signs draw the facing edges inward by the same inset.
    sprite->SetAnchor(widget, insetX, insetY, -insetX, -insetY);
    return glow;
}

class MainCharacterHealthBarMediator : public MediatorOf<MainCharacterHealthBarView> {
    RECORD(MainCharacterHealthBarMediator, Mediator)
    void OnRegister() override {
        Listen<OnSpawnMainCharacterSignal>(&MainCharacterHealthBarView::OnSpawnMainCharacter);
        view->ListenToRun();
    }
};

class BossHealthBarMediator : public MediatorOf<BossHealthBarView> {
    RECORD(BossHealthBarMediator, Mediator)
    void OnRegister() override {
        Listen<FinishSpawnMonsterSignal>(&BossHealthBarView::OnSpawnMonster);
        // Hidden by alpha, with the object left active; OnSpawnMonster sets it to 1 when a boss
        // comes.
        view->Get<Widget>()->alpha = 0;
    }
};

class BossNamePopupMediator : public MediatorOf<BossNamePopup> {
    RECORD(BossNamePopupMediator, Mediator)
    void OnRegister() override { Listen<HideBossNamePopupSignal>(&BossNamePopup::Hide); }
};

class ShowBossNamePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<std::string> name;
    Inject<float> delay;
    void Execute() override {
        GetInstance<BossNamePopup>("GUIPrefabs/Dungeon/BossNamePopup", ui_services::PopupCamera::UI_2)
            ->Show(name, delay);
    }
};

void BindHealthBars(Context& context) {
    context.commandBinder->Bind<ShowBossNamePopupSignal>().To<ShowBossNamePopupCmd>();
    context.mediationBinder->Bind<MainCharacterHealthBarView>().To<MainCharacterHealthBarMediator>();
    context.mediationBinder->Bind<BossHealthBarView>().To<BossHealthBarMediator>();
    context.mediationBinder->Bind<BossNamePopup>().To<BossNamePopupMediator>();
}
const Bindings bindings("health bars", BindHealthBars);

}

// ---- Small pieces

void ModifierStatusView::Show(const IModifierVisualInfo& entry) {
    gameObject->SetActive(true);
    if (entry.HasCustomIcon()) Utils::UpdateIcon(sp_icon, entry.Icon(), items::AtlasName::ICON_ATLAS);
    else Utils::GetModifierIcon(entry.Type(), sp_icon);

    // Custom text goes before the test for a passive. Otherwise the seconds are cut and 1 is
    // added, so 4.3 reads 5s and the last moment 1s, not 0s; the cap of a million keeps a huge
    // time within int.
    if (entry.HasCustomText()) SetText(entry.Text());
    else if (entry.IsPassive()) SetText("");
    else SetText(TimeToStringMsFormat(int(std::min(entry.TimeRemaining(), 1e6f)) + 1));
}

std::string ModifierStatusView::TimeToStringMsFormat(int seconds) {
    // 59 gives 59s; 60 to 119 give 1 minute, as the division drops the rest.
    return seconds > 59 ? app::LocalizationText::Format("BUFF_MINUTES", seconds / 60) : fmt::format("{}s", seconds);
}

void BattlePetView::OnSpawnMain(const Ref<Entity>& owner, bool isLeft) {
    auto& pets = owner->GetComponent<PetListComponent>()->PetCollectDatas;
    // With no pet the view stays as it is, hidden since HeroHealthBarView::OnCreate.
    if (pets.empty()) return;
    gameObject->SetActive(true);
    Utils::GetPetIcon(pets.front()->PetConfigId, sp_icon);
    Utils::GetPetBgRarity(pets.front()->Rarity(), sp_rarity);
    // The same view serves either side: on the right the picture is mirrored and the name grows
    // leftwards from its place.
    sp_icon->mirrored = !isLeft;
    lb_name->pivot = isLeft ? Pivot::BottomLeft : Pivot::BottomRight;
    lb_name->gameObject->SetLocalPosition(isLeft ? Vector3(34.6f, 11.35f, 0) : Vector3(-33.4f, 11, 0));
    lb_name->text.clear();
}

void MainCharacterAvatarView::OnCreate() { Utils::GetCharacterAvatar(BattleHero(), sp_avatar); }

// ---- What both bars do

int HealthBarView::Percent(float fraction) { return fraction > 0 && fraction < 0.011f ? 1 : int(fraction * 100); }

void HealthBarView::OnCreate() {
    HUDContainerView::KeepBelow(slider->Get<Widget>());
    for (int i = 0; i < statusIcons; ++i) {
        modifierStatusViews.push_back(Utils::InstantiatePrefab<ModifierStatusView>(
            "GUIPrefabs/Dungeon/ModifierStatusView", table_modifier->gameObject));
        modifierStatusViews.back()->Hide();
        HUDContainerView::KeepBelow(modifierStatusViews.back()->sp_icon);
    }
}

void HealthBarView::Track(const Ref<Entity>& fighter) {
    entity = fighter;
    // Tracks knows the fighter by this component rather than by the entity.
    healthComponent = fighter->GetComponent<HealthComponent>();
}

// The entity of one who has gone may stand for another by now.
bool HealthBarView::Tracks(const Ref<Entity>& fighter) const {
    return fighter && healthComponent && fighter->GetComponent<HealthComponent>() == healthComponent;
}

void HealthBarView::OnFrame() {
    if (!healthComponent) return;
    if (enableTrackHp) {
        float most = healthComponent->MaxHpForDisplay();
        // With 1000 for display, a MaxHealth of 800 and 600 left, the bar stands at 60% and
        // outOfReach fills 0.2, the part above MaxHealth. A maximum of 0 gives 0 for both instead
        // of a division by it.
        float fraction = most > 0 ? healthComponent->CurHealth() / most : 0;
        // Percent cuts the fraction down, 0.567 to 56, but gives 1 for what is above 0 and below
        // 0.011, so a fighter barely alive is not shown with 0%.
        lb_hpPercent->text = fmt::format("{}%", Percent(fraction));
        if (outOfReach) outOfReach->fillAmount = most > 0 ? 1 - healthComponent->MaxHealth() / most : 0;
        ShowHealth(fraction);
    }
    // DELAY_UPDATE seconds pass between two updates, which spares gathering the list on each
    // frame.
    if (time <= 0) {
        UpdateStatusIcons();
        time = DELAY_UPDATE;
    }
    time -= Time::Delta();
}

HealthBarView::Entries HealthBarView::StatusEntries() const {
    return entity->GetComponent<ModifierCacheComponent>()->GetListSpecialModifierVisualInfos();
}

void HealthBarView::UpdateStatusIcons() {
    // Once the entity stands for somebody else, the list stays empty and the loop hides all icons;
    // StatusEntries would tell of the newcomer.
    Entries entries = Tracks(entity) ? StatusEntries() : Entries();
    std::erase_if(entries, [](const auto& entry) { return entry->Type() == ModifierVisualType::Invalid; });
    for (std::size_t i = 0; i < modifierStatusViews.size(); ++i) {
        if (i < entries.size()) modifierStatusViews[i]->Show(*entries[i]);
        else modifierStatusViews[i]->Hide();
    }
    // Comes after the loop, which has changed what the table has to lay out.
    table_modifier->Reposition();
}

// ---- A hero's

void HeroHealthBarView::OnCreate() {
    HealthBarView::OnCreate();
    HUDContainerView::KeepBelow(lb_lv);
    battlePetView = BattleUtils::InstantiateBattlePetView(wg_pet)->Get<BattlePetView>();
    battlePetView->Hide();
}

void HeroHealthBarView::ListenToRun() {
    auto signals = DungeonService::Signals();
    signals->Get<OnSpawnPetOfEntitySignal>()->Add(this, &HeroHealthBarView::OnSpawnPet);
    signals->Get<ChangeToArcaneFormSignal>()->Add(this, &HeroHealthBarView::ChangeToArcaneForm);
    signals->Get<BackToNormalFormSignal>()->Add(this, &HeroHealthBarView::BackToNormalForm);
}

void HeroHealthBarView::ShowHero(const player_data::MainCharacterData& hero) {
    lb_name->text = hero.displayName;
    lb_lv->text = app::LevelText(player_data::UserDataUtils::GetCharacterLevel(hero));
}

void MainCharacterHealthBarView::OnCreate() {
    HeroHealthBarView::OnCreate();
    ShowHero(*BattleHero());
}

void HeroHealthBarView::OnSpawnPet(Ref<Entity> owner) {
    // Being in the alliance group decides for the left layout of the pet view.
    if (Tracks(owner)) battlePetView->OnSpawnMain(owner, owner->Group() == BattleUtils::ALLIANCE_GROUP);
}

void HeroHealthBarView::ChangeToArcaneForm(Ref<Entity> fighter) {
    if (!Tracks(fighter)) return;
    // Both glows are kept for BackToNormalForm to destroy.
    glows.push_back(AddGlow(slider->gameObject, 6, 8));
    glows.push_back(AddGlow(portrait, 0, 0));
}

void HeroHealthBarView::BackToNormalForm(Ref<Entity> fighter) {
    if (!Tracks(fighter)) return;
    // The list is emptied before the loop, so coming back twice, or without a change before,
    // destroys nothing more.
    for (auto& glow : std::exchange(glows, {})) glow->Destroy();
}

// ---- The boss's

void BossHealthBarView::OnSpawnMonster(Ref<Entity> monster) {
    // The signal comes for other monsters too. A later boss takes over the bar, as Track replaces
    // the one before.
    if (monster->Tag() != BattleUtils::BOSS_TAG) return;
    Get<Widget>()->alpha = 1;
    Track(monster);
    auto data = monster->GetComponent<SkillComponent>()->character->HeroData();
    lb_name->text = Utils::GetCharacterName(*data->GetHeroBasicStats());
}

HealthBarView::Entries BossHealthBarView::StatusEntries() const {
    // A boss shows the modifiers of his character besides the cached special ones;
    // UpdateStatusIcons then takes out those of type Invalid.
    Entries entries = HealthBarView::StatusEntries();
    auto icons = entity->GetComponent<ModifierCacheComponent>();
    for (auto& modifier : entity->GetComponent<SkillComponent>()->character->GetListModifiers())
        entries.push_back(icons->GetModifierVisualInfo(modifier));
    return entries;
}

void BossNamePopup::Show(const std::string& name, float delay) {
    // The parts are hidden but the popup is active, since OnFrame has to run to count the delay
    // down.
    bg->SetActive(false);
    lb_name->SetEnabled(false);
    SetActive(true);
    lb_name->text = name;
    time = delay;
}

void BossNamePopup::OnFrame() {
    // Below 0 is the state of rest. A delay of 0.5 slides in once, on the frame that takes time
    // under 0; a negative delay does not slide in at all.
    if (time < 0) return;
    time -= Time::Delta();
    if (time < 0) SlideIn();
}

void BossNamePopup::SlideIn() {
    bg->SetActive(true);
    lb_name->SetEnabled(true);
    // Comes on top of the delay given to Show. Both ends are read from the marker objects at each
    // slide.
    TweenPosition->delay = 0.2f;
    TweenPosition->from = startPos->LocalPosition();
    TweenPosition->to = endPos->LocalPosition();
    TweenPosition->Restart();
}

}
