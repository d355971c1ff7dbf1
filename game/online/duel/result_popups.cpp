// The ends of a duel: stars come and go, and whole divisions with them.
#include "engine/io/input.h"
#include "engine/scene/tween.h"
#include "engine/ui/touch.h"
#include "game/app/build_config.h"
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_signals.h"
#include "game/ui_services/after_fight.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace online {
namespace {

using namespace ui_services;
using app::VORNCoroutiner;
using battle::EffectPathIndex;
using dungeon::PlaySfx;

// An order greater than ordersPerDepth lies past the range of one panel, so overAll also covers
// the front panel, which a small order such as behindAll can't.
constexpr int behindAll = 1, overAll = Panel::ordersPerDepth + 2;  // the popup's front is a panel of its own

// The effect is made in advance and kept inactive, so it stays unseen until Utils::PlayEffect is
// called on it.
Ref<GameObject> HiddenEffect(EffectPathIndex index, const Ref<GameObject>& parent, int order) {
    auto effect = battle::InstantiateUIFx(index, parent, order, true);
    effect->SetActive(false);
    return effect;
}

// One star and its dark place.
class DuelArenaWinStarView : public Component {
    RECORD(DuelArenaWinStarView, Component)
    FIELD(Ref<GameObject>, sp_star_active);
    FIELD(Ref<GameObject>, sp_star_deactive);
    FIELD(Ref<TweenScale>, tweenAppear);

    // Light and dark are switched apart from each other, so a place can show one of them or, as
    // for a champion, neither.
    void ActiveStarLight(bool on) { sp_star_active->SetActive(on); }
    void ActiveStarDark(bool on) { sp_star_deactive->SetActive(on); }
    void LightUp() { Utils::PlayEffect(lightUpFx); }
    // The dark picture is left as it is: whoever calls this puts it out beforehand, as the win
    // popup does a moment earlier.
    void Appear() {
        Utils::PlayEffect(starAppearFx);
        ActiveStarLight(true);
        tweenAppear->Restart();
    }
    // Unlike Appear, this switches both pictures itself, so the place is dark again as soon as the
    // star is gone.
    void DisAppear() {
        Utils::PlayEffect(starDisappearFx);
        ActiveStarLight(false);
        ActiveStarDark(true);
    }

protected:
    void OnCreate() override {
        lightUpFx = HiddenEffect(EffectPathIndex::ArenaWinStarLightUpFx, gameObject, 2);
        starAppearFx = HiddenEffect(EffectPathIndex::ArenaWinStarAppearFx, gameObject, 2);
        starDisappearFx = HiddenEffect(EffectPathIndex::ArenaLoseStarDisaapearFx, gameObject, 2);
    }

private:
    Ref<GameObject> lightUpFx, starAppearFx, starDisappearFx;
};

// What both popups share. They animate a copy of the result, which moves on from division to division; a replay shows
// the original again.
class DuelResultPopup : public Component {
    RECORD(DuelResultPopup, Component)
    FIELD(Ref<Sprite>, sp_tier);
    FIELD(Ref<Label>, lb_tier);
    FIELD(Ref<Label>, lb_division);
    FIELD(Ref<Label>, lb_battleTime);
    FIELD(Ref<TweenScale>, tweenShow);
    FIELD(std::vector<Ref<GameObject>>, starContainer);
    FIELD(Ref<GameObject>, rankUpfxContainer);  // of the large effects
    FIELD(Ref<GameObject>, mask);
    FIELD(Ref<GameObject>, btn_exit);
    FIELD(float, delayPlayFx) = 0.5f;  // seconds, as all that follow

    void Show(const Ref<ArenaResultData>& data) {
        result = DeepCopy(data);
        Begin(true);
    }

protected:
    void OnCreate() override {
        bgFx = HiddenEffect(Background(), rankUpfxContainer, behindAll);
        rankUpFx = HiddenEffect(EffectPathIndex::ArenaWinRankupFx, rankUpfxContainer, overAll);
        // One star is made for each place in the prefab, and stars.size() then serves as the
        // number of stars in a division for both popups.
        for (auto& place : starContainer)
            stars.push_back(
                Utils::InstantiatePrefab<DuelArenaWinStarView>("GUIPrefabs/Dungeon/DuelArenaWinStar", place));
        OnClick(mask).Add(this, &DuelResultPopup::ClickMask);
        OnClick(btn_exit).Add(Leave);
    }
    // Background and opening sound hang on enabling and not on Begin, so moving on to a further
    // division doesn't start them again while the popup stays active.
    void OnEnable() override {
        Utils::PlayEffect(bgFx);
        PlayOpening();
    }
    void OnFrame() override {
        // The count runs only while the outcome is fully told and falls back to zero otherwise, so
        // ClickMask measures reading time from the last star and not from the opening.
        toldFor = isTold ? toldFor + Time::Delta() : 0;
        if (Input::Pressed("A") && app::BuildConfig::IsDevelopment()) Show(Sample());
    }

    // Shows one division from the current contents of result. Show calls it first; RankUp and
    // RankDown rewrite result and call it again with false, so a large change is told as a chain
    // of divisions.
    void Begin(bool isFirstTime) {
        gameObject->SetActive(true);
        lb_battleTime->text = app::TimeUtils::TimeToString(result->battleTime);
        isTold = false;
        tweenShow->Restart();
        ArenaUtilities::GetArenaTierIcon(result->TierBefore, sp_tier);
        sp_tier->MakeNative();
        // The notice must be judged on the first pass, while starChanged is still the whole
        // change. Later it holds just the remainder: a win of three stars with one left over would
        // lose its streak sign.
        if (isFirstTime) ShowNotice();
        ArenaUtilities::GetTierName(result->TierBefore, lb_tier);
        if (IsChampion()) ShowChampion(isFirstTime);
        else VORNCoroutiner::StartCoroutine(MoveStars());
        ArenaUtilities::UpdateDivision(lb_division, result->TierBefore, result->DivisionBefore, result->rankAfter);
    }

    bool IsChampion() const { return result->TierBefore == ArenaTier::CHAMPION; }

    // Each place gets exactly one picture: with starBefore 2 and five places, 0 and 1 are lit and
    // 2 to 4 dark. A starBefore beyond the number of places lights them all.
    void InitStar(int starBefore) {
        for (int i = 0; i < std::ssize(stars); ++i) {
            Star(i).ActiveStarLight(i < starBefore);
            Star(i).ActiveStarDark(i >= starBefore);
        }
    }
    DuelArenaWinStarView& Star(int place) { return *stars.at(std::size_t(place)); }

    virtual EffectPathIndex Background() const = 0;
    virtual void PlayOpening() = 0;
    virtual Ref<ArenaResultData> Sample() const = 0;  // developers see it by a key
    // The remaining fields keep their defaults; these four are enough to drive the star animation
    // from the middle of a tier.
    static Ref<ArenaResultData> SampleOf(int starBefore, int starChanged) {
        auto sample = Make<ArenaResultData>();
        sample->TierBefore = ArenaTier::DIAMOND;
        sample->DivisionBefore = ArenaDivision::TWO;
        sample->starBefore = starBefore;
        sample->starChanged = starChanged;
        return sample;
    }
    virtual void ShowNotice() = 0;  // once, of what is special about this result
    // An override must end either by setting isTold or by leading on to another Begin; as long as
    // isTold is false, a click on the mask doesn't leave.
    virtual Routine MoveStars() = 0;
    virtual void ShowChampion(bool /*isFirstTime*/) {  // a champion has no stars, but a rank
        for (auto& star : stars) {
            star->ActiveStarLight(false);
            star->ActiveStarDark(false);
        }
    }

    std::vector<Ref<DuelArenaWinStarView>> stars;
    Ref<ArenaResultData> result;
    Ref<GameObject> rankUpFx;
    bool isTold = false;

private:
    // Both ways out end in this signal, and the popup doesn't hide itself here. The exit button
    // comes here directly, without the wait that the mask imposes.
    static void Leave() { app::SignalManager::Get<CheckShowArenaPopupSignal>()->Dispatch(); }
    void ClickMask() {
        // Taps made while the stars still move, or too soon after them, are dropped, so a hasty
        // tap doesn't skip the result.
        if (toldFor < ui_services::readingTime) return;
        PlaySfx(UISfx::BTN_CANCEL);
        Leave();
    }
    Ref<GameObject> bgFx;
    float toldFor = 0;  // seconds
};

// A victory: old stars flash one by one, new ones take their dark places, and whatever exceeds the
// division is carried into the next by RankUp.
class DuelArenaWinPopup : public DuelResultPopup {
    RECORD(DuelArenaWinPopup, DuelResultPopup)
    FIELD(Ref<GameObject>, wgWinStreak);
    FIELD(float, oldStartLightUpDuration) = 0.5f;
    FIELD(float, newStartLightUpDuration) = 1;
    FIELD(float, delayDisappearStarAfterLightUp) = 0.15f;
    // Counted from the flash, like the delay above, and not from the moment when the dark picture
    // goes; it should therefore not be the smaller of the two.
    FIELD(float, delayAppearStarAfterLightUp) = 0.15f;
    FIELD(float, appearStarFxDuration) = 0.5f;
    FIELD(float, delayPlayRankupFx) = 0.1f;
    FIELD(float, rankUpFxDuration) = 0.5f;

protected:
    // Cheer starts this sound as a loop, so it would play on after the popup unless it were
    // stopped here.
    void OnDisable() override { app::Service::Get<SoundManager>()->StopSfx(UISfx::ARENA_WIN_LOOP); }
    EffectPathIndex Background() const override { return EffectPathIndex::ArenaWinBgFx; }
    void PlayOpening() override { StartTask(Cheer()); }
    Ref<ArenaResultData> Sample() const override { return SampleOf(4, 4); }
    void ShowNotice() override { wgWinStreak->SetActive(!IsChampion() && result->starChanged > 1); }

    // With five places, 4 stars before and 3 won, after is 7: four stars flash, the fifth appears,
    // and RankUp(2) takes the rest. If after is exactly 5, the division stays full and nothing
    // rises.
    Routine MoveStars() override {
        const int slots = int(stars.size()), before = result->starBefore, after = before + result->starChanged;
        InitStar(before);
        co_yield Seconds{delayPlayFx};
        for (int i = 0; i < std::min(before, slots); ++i) {
            Star(i).LightUp();
            PlaySfx(UISfx::ARENA_WIN_STAR_LIGHTUP);
            // The last old star holds for longer, a second instead of half a second, as a pause
            // before the new ones.
            co_yield Seconds{i == before - 1 ? newStartLightUpDuration : oldStartLightUpDuration};
        }
        for (int i = before; i < std::min(after, slots); ++i) {
            Star(i).LightUp();
            PlaySfx(UISfx::ARENA_WIN_STAR_LIGHTUP);
            co_yield Seconds{delayDisappearStarAfterLightUp};
            Star(i).ActiveStarDark(false);
            // Only the difference is waited, because the first delay has already passed since the
            // flash. With both at 0.15 nothing is added.
            co_yield Seconds{delayAppearStarAfterLightUp - delayDisappearStarAfterLightUp};
            PlaySfx(UISfx::ARENA_WIN_NEW_STAR_APPEAR);
            Star(i).Appear();
            co_yield Seconds{appearStarFxDuration};
        }
        isTold = after <= slots;
        if (!isTold) VORNCoroutiner::StartCoroutine(RankUp(after - slots));
    }

    void ShowChampion(bool isFirstTime) override {
        DuelResultPopup::ShowChampion(isFirstTime);
        // A player who has just risen to champion arrives with isFirstTime false, and RankUp has
        // already played this effect for him.
        if (isFirstTime) Utils::PlayEffect(rankUpFx);
    }

private:
    // The last blow's fanfare comes to its end first.
    static Routine Cheer() {
        constexpr float ringingOut = 1.5f;
        // The music waits until at most a second and a half of the great moment is left, so the
        // two overlap only at the end.
        const auto& sounds = app::Service::Get<SoundManager>();
        while (sounds->GreatMomentLeft() > ringingOut) co_yield NextFrame{};
        PlaySfx(UISfx::ARENA_WIN);
        sounds->PlaySfx(UISfx::ARENA_WIN_LOOP, {.loop = true});
    }
    // Reached only with more stars than places, so remaining is at least 1. Division numbers fall
    // as the player rises: TWO becomes ONE, and ONE becomes FIVE of the next tier, with CHAMPION
    // as the upper limit.
    Routine RankUp(int remaining) {
        co_yield Seconds{delayPlayRankupFx};
        result->starBefore = 0;
        result->starChanged = remaining;
        if (result->DivisionBefore == ArenaDivision::ONE) {
            result->DivisionBefore = ArenaDivision::FIVE;
            result->TierBefore = std::min(ArenaTier(int(result->TierBefore) + 1), ArenaTier::CHAMPION);
        } else {
            result->DivisionBefore = ArenaDivision(int(result->DivisionBefore) - 1);
        }
        Utils::PlayEffect(rankUpFx);
        PlaySfx(UISfx::ARENA_WIN_RANKUP);
        co_yield Seconds{rankUpFxDuration};
        // Begin now reads the rewritten result: the new division starts with dark places and
        // receives the remainder, or, for a new champion, the stars are put out altogether.
        Begin(false);
    }
};

// A defeat: stars go out from the last one back, and a loss greater than the division holds goes
// on in the one below. The player may be offered a way to protect what he has.
class DuelArenaLosePopup : public DuelResultPopup {
    RECORD(DuelArenaLosePopup, DuelResultPopup)
    FIELD(Ref<GameObject>, wgCantDropStar);
    FIELD(Ref<GameObject>, btn_protect);
    FIELD(Ref<Label>, lb_tip);
    FIELD(float, delayDisappearStarAfterLightUp) = 0.15f;
    FIELD(float, disappearStarFxDuration) = 0.5f;
    FIELD(float, delayPlayDownRankFxAfterDisappearStar) = 0.5f;
    FIELD(float, rankDownFxDuration) = 0.5f;

protected:
    void OnCreate() override {
        // The base creates the stars and the shared effects and connects the exit, so it has to
        // run as well as the additions here.
        DuelResultPopup::OnCreate();
        rankdownFx = HiddenEffect(EffectPathIndex::ArenaLoseRankdownFx, rankUpfxContainer, overAll);
        OnClick(btn_protect).Add(this, &DuelArenaLosePopup::ClickProtect);
    }
    EffectPathIndex Background() const override { return EffectPathIndex::ArenaLoseBgFx; }
    void PlayOpening() override { PlaySfx(UISfx::ARENA_LOSE); }
    Ref<ArenaResultData> Sample() const override { return SampleOf(1, 3); }
    void ShowNotice() override {
        wgCantDropStar->SetActive(!IsChampion() && result->starChanged == 0);
        // A replay has nothing left to protect, so the offer is removed before the player can
        // press it.
        if (RunningDuel()->IsReplay()) RemoveProtection();
    }

    // A defeat never leaves the tier: in its last division the stars just end.
    Routine MoveStars() override {
        // Here starChanged counts lost stars as a positive number. With 2 before and 3 lost,
        // places 1 and 0 go out and RankDown(1) follows.
        const int before = result->starBefore, lost = result->starChanged;
        const bool isLastDivision = result->DivisionBefore == ArenaDivision::FIVE;
        InitStar(before);
        co_yield Seconds{delayPlayFx};
        for (int i = before - 1; i >= std::max(before - lost, 0); --i) {
            // LoseStar runs beside this loop, so its own delay falls within the step and the stars
            // follow each other every disappearStarFxDuration.
            VORNCoroutiner::StartCoroutine(LoseStar(i));
            co_yield Seconds{disappearStarFxDuration};
        }
        // Losing exactly the stars one has also leads down, to a full division with nothing more
        // to lose. The test for zero is needed for a player without stars, where lost < before
        // would be false.
        isTold = lost == 0 || lost < before || isLastDivision;
        if (!isTold) VORNCoroutiner::StartCoroutine(RankDown(lost - before));
    }

    void ShowChampion(bool isFirstTime) override {
        DuelResultPopup::ShowChampion(isFirstTime);
        Utils::PlayEffect(rankUpFx);
    }

private:
    Routine LoseStar(int place) {
        PlaySfx(UISfx::ARENA_LOSE_DROP_STAR);
        Star(place).LightUp();
        co_yield Seconds{delayDisappearStarAfterLightUp};
        Star(place).DisAppear();
    }

    Routine RankDown(int remaining) {
        // The lower division begins full and loses the remainder: with five places and remaining
        // 1, four stars stay lit. Divisions count upwards on the way down, and MoveStars stops at
        // FIVE, so adding one stays in range.
        result->starBefore = int(stars.size());
        result->starChanged = remaining;
        result->DivisionBefore = ArenaDivision(int(result->DivisionBefore) + 1);
        co_yield Seconds{delayPlayDownRankFxAfterDisappearStar};
        Utils::PlayEffect(rankdownFx);
        PlaySfx(UISfx::ARENA_LOSE_DOWN_RANK);
        co_yield Seconds{rankDownFxDuration};
        Begin(false);
    }

    void ClickProtect() {
        // The button stays until the signal's receiver calls back; only then does RemoveProtection
        // clear the offer.
        battle::RunSignal<battle::WatchVodRetainResourcesSignal>()->Dispatch(
            {this, &DuelArenaLosePopup::RemoveProtection});
    }

    void RemoveProtection() {
        btn_protect->SetActive(false);
        // With the protect button gone, the exit button moves to its parent's origin instead of
        // staying beside a gap.
        btn_exit->SetLocalPosition({});
        lb_tip->gameObject->SetActive(false);
    }

    Ref<GameObject> rankdownFx;
};
const Registered<DuelArenaWinStarView, DuelArenaWinPopup, DuelArenaLosePopup> registered;

using ShowDuelArenaWinPopupCmd =
    ShowPopupCmd<DuelArenaWinPopup, "GUIPrefabs/Dungeon/DuelArenaWinPopup", PopupCamera::UI_2, ArenaResultData>;
using ShowArenaLosePopupCmd =
    ShowPopupCmd<DuelArenaLosePopup, "GUIPrefabs/Dungeon/DuelArenaLosePopup", PopupCamera::UI_2, ArenaResultData>;

const dungeon::Bindings bindings("duel result popups", [](Context& context) {
    context.commandBinder->Bind<ShowDuelArenaWinPopupSignal>().To<ShowDuelArenaWinPopupCmd>();
    context.commandBinder->Bind<ShowArenaLosePopupSignal>().To<ShowArenaLosePopupCmd>();
});

}
}
