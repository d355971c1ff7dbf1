#pragma once
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"
#include "game/ui_services/popup.h"

namespace battle {
class Entity;
class HealthComponent;
class IModifierVisualInfo;
}
namespace player_data {
class MainCharacterData;
}

// How the hero and the boss are doing, at the top of the screen.
namespace dungeon {
using namespace engine;
using namespace battle;

// One status icon with its time.
class ModifierStatusView : public Component {
    RECORD(ModifierStatusView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_duration);

    void Show(const IModifierVisualInfo& entry);
    void SetText(std::string text) { lb_duration->text = std::move(text); }
    void Hide() { gameObject->SetActive(false); }
    static std::string TimeToStringMsFormat(int seconds);  // 59s, 1m
};

class BattlePetView : public Component {
    RECORD(BattlePetView, Component)
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);

    void OnSpawnMain(const Ref<Entity>& owner, bool isLeft);  // shows his first pet, if he has one
    void Hide() { gameObject->SetActive(false); }
};

class MainCharacterAvatarView : public Component {
    RECORD(MainCharacterAvatarView, Component)
    FIELD(Ref<Sprite>, sp_avatar);

protected:
    void OnCreate() override;
};

// Follows one fighter's health and status icons.
class HealthBarView : public View {
    RECORD(HealthBarView, View)
    FIELD(Ref<ProgressBar>, slider);
    FIELD(Ref<Sprite>, outOfReach);  // what a lowered maximum takes from the bar; may be none
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_hpPercent);
    FIELD(Ref<Table>, table_modifier);
    FIELD(float, DELAY_UPDATE) = 0.5f;  // seconds between two looks at the icons

    static int Percent(float fraction);  // 0 only for the dead
    bool enableTrackHp = true;

protected:
    using Entries = std::vector<Ref<IModifierVisualInfo>>;
    void OnCreate() override;
    void OnFrame() override;
    void Track(const Ref<Entity>& fighter);
    bool Tracks(const Ref<Entity>& fighter) const;
    virtual Entries StatusEntries() const;  // the special ones of the fighter
    virtual void ShowHealth(float fraction) { slider->SetValue(fraction); }

    Ref<Entity> entity;

private:
    void UpdateStatusIcons();

    Ref<HealthComponent> healthComponent;
    std::vector<Ref<ModifierStatusView>> modifierStatusViews;
    float time = 0;
};

// Any hero's.
class HeroHealthBarView : public HealthBarView {
    RECORD(HeroHealthBarView, HealthBarView)
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<GameObject>, wg_pet);
    FIELD(Ref<GameObject>, portrait);

    void ListenToRun();  // for what follows
    void OnSpawnPet(Ref<Entity> owner);
    void ChangeToArcaneForm(Ref<Entity> fighter);  // bar and portrait glow
    void BackToNormalForm(Ref<Entity> fighter);

protected:
    void OnCreate() override;
    void ShowHero(const player_data::MainCharacterData& hero);  // his name and level

private:
    Ref<BattlePetView> battlePetView;
    std::vector<Ref<GameObject>> glows;
};

// The bar of the hero who plays.
class MainCharacterHealthBarView : public HeroHealthBarView {
    RECORD(MainCharacterHealthBarView, HeroHealthBarView)
    void OnSpawnMainCharacter(Ref<Entity> hero) { Track(hero); }

protected:
    void OnCreate() override;
};

// Unseen until a boss comes; it then follows the latest.
class BossHealthBarView : public HealthBarView {
    RECORD(BossHealthBarView, HealthBarView)
    void OnSpawnMonster(Ref<Entity> monster);

protected:
    Entries StatusEntries() const override;  // also those of his modifiers
};

// The banner that names a boss as he enters.
class BossNamePopup : public ui_services::BasePopup {
    RECORD(BossNamePopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, startPos);
    FIELD(Ref<GameObject>, endPos);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<GameObject>, bg);
    FIELD(Ref<engine::TweenPosition>, TweenPosition);

    void Show(const std::string& name, float delay);
    bool EnableBack() override { return false; }

protected:
    void OnFrame() override;

private:
    void SlideIn();
    float time = -1;
};

}
