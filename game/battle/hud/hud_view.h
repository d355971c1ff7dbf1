#pragma once
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"
#include "game/battle/hud/hud_mediator.h"

namespace battle {

class HUDText;

struct DamageText {
    std::string text;
    HUDTextType style;
};
DamageText ComposeDamageText(const ChangeHpParameter& change, bool isAlly);

// Icons joined by "+" and some words, which fade after a while.
class SpeechBubble : public Component {
    RECORD(SpeechBubble, Component)
    FIELD(Ref<Table>, table);
    FIELD(Ref<Widget>, bg);
    FIELD(Ref<TweenAlpha>, tween);
    FIELD(Ref<GameObject>, plus);  // is copied
    FIELD(Ref<Label>, lb_desc);    // is copied

    void Show(const std::vector<Ref<GameObject>>& objects, const std::string& text);

protected:
    void OnCreate() override { tween->onFinished.Add(this, &SpeechBubble::Hide); }
    void OnLateFrame() override;

private:
    void Append(const Ref<GameObject>& item);
    void Hide();
};

// The display over one fighter's head.
class HUDView : public Component {
    RECORD(HUDView, Component)
    static constexpr float VISIBLE_TIME = 5;

    // With `isUpdateVisible` it hides itself so long after a change has shown it.
    void Initialization(float maxHp, float curHp, HpBarType hpBarType, bool isAlly, bool isUpdateVisible);
    void SetIsAlly(bool on);
    void DisplayName(const std::string& text);

    void ChangeHp(const ChangeHpParameter& change);
    void UpdateHpBar(float curHp, float maxHp);
    void SetDisplayHp(bool on);
    void NotifyEffect(const std::string& text, HUDTextType style);
    void AddObjectOnHead(const std::vector<Ref<GameObject>>& objects, const std::string& text);
    void SetVisible(bool on);

    Ref<GameObject> Top() const;  // his name or bar, or none
    void RemoveBarAndName();      // his last numbers still rise
    void RemoveAll();             // itself too

    Ref<HUDText> damageText, effectText;
    Ref<ProgressBar> healthBarSlider;  // may be none

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void Tell(const ChangeHpParameter& change);
    void Appear();
    void ComeWithFighter();
    bool ShowsBar() const;
    float NameRoom() const;  // over the bar
    float FreeBarHeight() const;
    void KeepBarFree();

    float barHeight = 0;  // over the others who stand there
    Ref<Label> lb_character;
    Ref<GameObject> head;
    Ref<SpeechBubble> bubblePopup;
    bool isAlly = false, isVisible = false, isUpdateVisible = false;
    float visibleTime = 0, untilSeen = 0;
    // What falls together is told as one number, in the style of the greatest.
    struct Told {
        int id = 0;
        ChangeHpParameter sum;
        float greatest = 0;
        void Count(const ChangeHpParameter& change);
    };
    Told healing, byHelpers, byOthers;
};

// Keeps a display over a point of the world, and shows its children while that is on the screen.
class UIFollowTarget : public Component {
    RECORD(UIFollowTarget, Component)
    FIELD(Ref<GameObject>, target);
    FIELD(Ref<Camera>, gameCamera);             // none: the main one
    FIELD(Ref<Camera>, uiCamera);               // none: that of its layer
    FIELD(bool, disableIfInvisible) = true;     // else every point counts as on the screen
    FIELD(bool, disableAffectVisible) = false;  // it leaves its children alone
    FIELD(Vector3, offset);                     // in the interface
    FIELD(Vector3, offset3d);                   // in the world
    FIELD(float, highest) = INFINITY;           // as a part of the screen's height
    Ref<GameObject> feet;                       // of a figure whose clips may lift it; may be none

    void Begin(const Ref<GameObject>& target);  // as new, also when it comes from the pool
    Vector3 Place() const;                      // of its point, in the world

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    bool IsOnScreen(const Vector3& viewportPoint) const;
    void SetVisible(bool on);
    float Lift() const;
    bool isVisible = false;
};

// On an effect that is put on a fighter: keeps it over his bar and name, wherever leaps and the bars of others have
// moved these, or over the crest of one who has no bar.
class SignOverBar : public Component {
    RECORD(SignOverBar, Component)

protected:
    void OnLateFrame() override;
};

// The pale part of a health bar, which shows for a moment what was lost.
class SubHpBarView : public Component {
    RECORD(SubHpBarView, Component)
    FIELD(Ref<ProgressBar>, target);
    FIELD(Ref<ProgressBar>, slider);
    static constexpr float DEFAULT_DURATION = 2.5f, DELAY_AT_BEGIN = 0.2f;

protected:
    void OnCreate() override { target->onChange.Add(this, &SubHpBarView::UpdateValue); }
    void OnStart() override;
    void OnFrame() override;

private:
    void UpdateValue();
    float duration = 0;
};

class MonsterNavigatorView : public Component {
    RECORD(MonsterNavigatorView, Component)
    FIELD(Ref<Sprite>, sprite);  // it points to the right
};

}
