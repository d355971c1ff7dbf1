// The choice of a buff between two rounds. Who lets the time run out gets one by chance.
#include "engine/scene/tween.h"
#include "engine/ui/lists.h"
#include "game/app/coroutiner.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/dungeon/popups/choice_card.h"
#include "game/items/display/item_icons.h"
#include "game/live/challenge/challenge_signals.h"
#include "game/live/challenge/challenge_utils.h"
#include "game/ui_services/common_popups.h"

namespace live {
namespace {

using namespace ui_services;
using Buff = DailyChallengeConfig::Buff;

// One card. It keeps a copy of its buff, which it reports when selected and by which the popup
// tells the chosen card from the others.
class ChallengeBuffView : public dungeon::ChoiceCard {
    RECORD(ChallengeBuffView, dungeon::ChoiceCard)
    Callback<Buff> onSelect;

    void Show(const Buff& buff, int startFrame, int lengthInFrames) {
        buffInfo = buff;
        PlayShow(startFrame, lengthInFrames);
        items::Utils::UpdateIcon(sp_icon, buff.icon, items::AtlasName::SKILL_ICON);
        lb_name->text = LocalizationText::GetString(buff.nameLocalize);
        lb_desc->text = Description(buff);
    }

    // A timeout calls this too, so a drawn buff takes the same path as a tapped one.
    void Select() override {
        onSelect(buffInfo);
        PlayChosen();
    }
    void Hide() { gameObject->SetActive(false); }
    bool ContainBuff(const Buff& buff) const { return buffInfo.id == buff.id; }

private:
    // The text gets amounts without their sign, so a power of -15 is given as 15, and "15 %" is
    // closed up to "15%".
    static std::string Description(const Buff& buff) {
        std::vector<FormatValue> numbers;
        for (double power : buff.power) numbers.push_back(float(std::abs(power)));
        return Replace(Format(LocalizationText::GetString(buff.descLocalize), numbers), " %", "%");
    }

    Buff buffInfo;
};

// Runs one choice: Show deals the cards, a tap or the countdown in OnFrame selects one, and Finish
// hides the popup and reports the id through onFinish. The first selection sets hasSelect, which
// stops the countdown and shuts out later ones.
class ChallengeSelectBuffPopup : public BasePopup {
    RECORD(ChallengeSelectBuffPopup, BasePopup)
    // In frames
    FIELD(int, playAtFrame) = 0;
    FIELD(int, tweenBlackMaskDuration) = 15;
    FIELD(int, tweenTextDuration) = 15;
    FIELD(int, tweenRuneDuration) = 30;
    FIELD(int, tweenRune1AtFrame) = 10;
    FIELD(int, tweenRune2AtFrame) = 60;
    FIELD(int, tweenRune3AtFrame) = 90;
    FIELD(int, delayHide) = 30;

    FIELD(Ref<TweenAlpha>, blackMask);
    FIELD(Ref<TweenAlpha>, tweenText);
    FIELD(Ref<Label>, lb_time);
    FIELD(Ref<Table>, grid);
    FIELD(std::vector<Ref<GameObject>>, runeContainer);  // a place for each card

    void Show(const ChallengeSelectBuffPopupParameters& parameters) {
        SetActive(true);
        onFinish = parameters.onFinish;
        duration = parameters.round.delayChangeRound;
        // Still true from the last choice if the popup is shown again; taps and countdown would
        // then do nothing.
        hasSelect = false;
        buffInfos.clear();
        for (int id : parameters.buffIds)
            if (auto* buff = DailyChallengeUtils::GetBuff(id)) buffInfos.push_back(*buff);
        // With no card to tap or to draw, the answer is given at once.
        if (buffInfos.empty()) return Finish(noBuff);
        ChallengeBuffView::Begin(*blackMask, playAtFrame, tweenBlackMaskDuration);
        ChallengeBuffView::Begin(*tweenText, playAtFrame, tweenTextDuration);
        ShowCards();
    }
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        // Cards are made once and in the order of the places, so buffViews[i] lies in
        // runeContainer[i]; ShowCards relies on that.
        for (auto& place : runeContainer) {
            auto card = Utils::InstantiatePrefab<ChallengeBuffView>("GUIPrefabs/Challenge/ChallengeBuffView", place);
            card->onSelect = {this, &ChallengeSelectBuffPopup::SelectBuff};
            buffViews.push_back(card);
        }
    }

    void OnFrame() override {
        // A round with a delay of 0 has no countdown and waits for a tap.
        if (duration <= 0 || hasSelect) return;
        duration -= Time::Delta();
        lb_time->text = SecondsLeftText(duration);
        if (duration > 0.1f) return;
        // Ending at exactly 0 makes the next frame return early, so the draw happens once.
        duration = 0;
        lb_time->text = "";
        AutoSelectBuff();
    }

private:
    static constexpr int noBuff = -1;  // the id of no row: the run goes on without one

    void ShowCards() {
        // With the defaults the cards start at frames 10, 60 and 90; a fourth or later one would
        // share the last start.
        const int starts[] = {tweenRune1AtFrame, tweenRune2AtFrame, tweenRune3AtFrame};
        for (std::size_t i = 0; i < buffViews.size(); ++i) {
            const bool isOffered = i < buffInfos.size();
            runeContainer[i]->SetActive(isOffered);
            if (!isOffered) continue;
            buffViews[i]->Show(buffInfos[i], playAtFrame + starts[std::min(i, std::size(starts) - 1)],
                               tweenRuneDuration);
        }
        grid->Reposition();
    }

    void AutoSelectBuff() {
        // Draws among the offered cards alone: two buffs in three places give 2, so the index must
        // be 0 or 1, as the third card is switched off.
        const int shown = int(std::min(buffInfos.size(), buffViews.size()));
        buffViews[std::size_t(battle::BattleUtils::RandomRangeInteger(0, shown))]->Select();
    }

    void SelectBuff(const Buff& buff) {
        if (!std::exchange(hasSelect, true)) app::VORNCoroutiner::StartCoroutine(PlayHideFx(this, buff));
    }

    // Popup and buff are taken by value because the coroutine goes on after SelectBuff has
    // returned; the Ref also keeps the popup alive during the wait.
    static Routine PlayHideFx(Ref<ChallengeSelectBuffPopup> self, Buff buff) {
        for (auto& view : self->buffViews)
            if (!view->ContainBuff(buff)) view->PlayHide();
        // Input stays blocked while the animations run. The two signals belong together: an exit
        // between them would leave it blocked.
        app::SignalManager::Get<ShowBlockInputPopupSignal>()->Dispatch();
        // Frames become seconds here: at 60 frames per second, a delayHide of 30 waits half a
        // second.
        co_yield Seconds{float(self->delayHide) / ChallengeBuffView::framesPerSecond};
        app::SignalManager::Get<HideBlockInputPopupSignal>()->Dispatch();
        self->Finish(buff.id);
    }

    void Finish(int buffId) {
        // Hiding comes first, so that a callback which shows this popup again isn't undone.
        Hide();
        onFinish(buffId);
    }

    std::vector<Ref<ChallengeBuffView>> buffViews;
    std::vector<Buff> buffInfos;
    float duration = DailyChallengeUtils::DEFAULT_LEVEL_UP_STAGE_ACTIVATION_DURATION;
    bool hasSelect = false;
    Callback<int> onFinish;
};

class ShowChallengeSelectBuffPopupCmd : public BaseShowPopupCmd {
    Inject<ChallengeSelectBuffPopupParameters> parameters;
    void Execute() override {
        GetInstance<ChallengeSelectBuffPopup>("GUIPrefabs/Challenge/ChallengeSelectBuffPopup", PopupCamera::UI_2)
            ->Show(parameters);
    }
};

const Registered<ChallengeBuffView, ChallengeSelectBuffPopup> registered;
const app::Feature feature("daily challenge choice", [](Context& context) {
    context.commandBinder->Bind<ShowChallengeSelectBuffPopupSignal>().To<ShowChallengeSelectBuffPopupCmd>();
});

}
}
