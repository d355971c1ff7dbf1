// The choice of a buff between two rounds. If the player lets the time run out, he gets the one that his keys have
// framed, or one by chance.
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/dungeon/popups/choice_card.h"
#include "game/items/display/item_icons.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace live {
namespace {

using namespace ui_services;
using Buff = DailyChallengeConfig::Buff;

// One card of the choice. It holds no buff of its own: Show only fills the icon and the texts, and
// the popup remembers which buff lies at which place.
class ChallengeBuffView : public dungeon::ChoiceCard {
    RECORD(ChallengeBuffView, dungeon::ChoiceCard)
    void Show(const Buff& buff) {
        items::Utils::UpdateIcon(sp_icon, buff.icon, items::AtlasName::SKILL_ICON);
        lb_name->text = LocalizationText::GetString(buff.nameLocalize);
        lb_desc->text = Description(buff);
    }

private:
    static std::string Description(const Buff& buff) {
        std::vector<FormatValue> numbers;
        // The sign is dropped, so a power of -0.2 is shown as 0.2, and the text itself has to say
        // whether it is a gain or a loss.
        for (double power : buff.power) numbers.push_back(float(std::abs(power)));
        // Closes the gap before a percent sign after the numbers are filled in: "20 %" becomes
        // "20%".
        return Replace(Format(LocalizationText::GetString(buff.descLocalize), numbers), " %", "%");
    }
};

class ChallengeSelectBuffPopup : public BasePopup {
    RECORD(ChallengeSelectBuffPopup, BasePopup)
    FIELD(Ref<dungeon::CardChoice>, choice);
    FIELD(Ref<Label>, lb_time);

    void Show(const ChallengeSelectBuffPopupParameters& parameters) {
        SetActive(true);
        // Stored before anything can end the popup, because Finish calls it even when there is
        // nothing to choose from.
        onFinish = parameters.onFinish;
        duration = parameters.round.delayChangeRound;
        ShowTime(true);
        buffInfos.clear();
        // Ids without a row are skipped and the rest move up. With ids 4, 99 and 7, where 99 is
        // unknown, place 0 is buff 4 and place 1 is buff 7.
        for (int id : parameters.buffIds)
            if (auto* buff = DailyChallengeUtils::GetBuff(id)) buffInfos.push_back(*buff);
        if (buffInfos.empty()) return Finish(noBuff);
        // Only ever shortens the list, to the number of cards. After this, index i in buffInfos
        // and card i mean the same buff, which SelectBuff relies on.
        buffInfos.resize(std::min(buffInfos.size(), choice->Cards().size()));
        for (std::size_t i = 0; i < buffInfos.size(); ++i)
            Cast<ChallengeBuffView>(choice->Cards()[i])->Show(buffInfos[i]);
        choice->Open(int(buffInfos.size()));
    }
    // The way out is a choice, which the clock makes if the player does not.
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        choice->AddCards("GUIPrefabs/Challenge/ChallengeBuffView", {this, &ChallengeSelectBuffPopup::SelectBuff});
        // A failed run hides the popup without calling onFinish, so no buff is reported for it.
        battle::RunSignal<battle::DungeonFailedSignal>()->Add(this, [this] { Hide(); });
    }

    void OnFrame() override {
        // The clock stands still until the cards are open, and stops for good once duration has
        // been set to 0.
        if (duration <= 0 || !choice->IsOpen()) return;
        duration -= Time::Delta();
        lb_time->text = SecondsLeftText(duration);
        // The last tenth of a second is not waited for: at 0.08 left the time counts as over.
        if (duration > 0.1f) return;
        // Set before the automatic choice, so that later frames return at the top and the choice
        // is not made twice.
        duration = 0;
        ShowTime(false);
        AutoSelectBuff();
    }

private:
    static constexpr int noBuff = -1;  // the id of no row: the run goes on without one

    // With its plate, which never stands there without words.
    void ShowTime(bool on) { lb_time->gameObject->Parent()->SetActive(on); }

    // The random place is only the fallback that is handed over; EndInTime reports the place
    // through SelectBuff, as a click does. The range ends at the number of buffs shown, not at the
    // number of cards.
    void AutoSelectBuff() { choice->EndInTime(battle::BattleUtils::RandomRangeInteger(0, int(buffInfos.size()))); }
    void SelectBuff(int place) { Finish(buffInfos[std::size_t(place)].id); }

    // Hides first, so the popup is already closed when the receiver of the id goes on with the
    // run.
    void Finish(int buffId) {
        Hide();
        onFinish(buffId);
    }

    std::vector<Buff> buffInfos;
    float duration = DailyChallengeUtils::DEFAULT_LEVEL_UP_STAGE_ACTIVATION_DURATION;
    Callback<int> onFinish;
};

using ShowChallengeSelectBuffPopupCmd =
    ShowPopupCmd<ChallengeSelectBuffPopup, "GUIPrefabs/Challenge/ChallengeSelectBuffPopup", PopupCamera::UI_2,
                 ChallengeSelectBuffPopupParameters>;

const Registered<ChallengeBuffView, ChallengeSelectBuffPopup> registered;
const app::Feature feature("daily challenge choice", [](Context& context) {
    context.commandBinder->Bind<ShowChallengeSelectBuffPopupSignal>().To<ShowChallengeSelectBuffPopupCmd>();
});

}
}
