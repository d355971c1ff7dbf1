// Whom the player is about to fight, while the camera shows him.
#include "engine/scene/mediator_of.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/online/arena/arena_state.h"
#include "game/online/duel/duel_signals.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace online {
namespace {

using namespace ui_services;

// The popup lives between two signals: one brings it up filled with an opponent, the other, heard
// by the mediator, takes it away.
class ArenaOpponentInfoPopup : public BasePopup {
    RECORD(ArenaOpponentInfoPopup, BasePopup)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_textLv);
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_attackPower);
    FIELD(Ref<Label>, lb_leaguage);  // the opponent's tier
    FIELD(Ref<Sprite>, sp_tier);
    FIELD(Ref<Label>, lb_division);
    FIELD(Ref<engine::TweenAlpha>, TweenAlpha);

    void Show(const ShowArenaOpponentInfoPopupParameter& opponent) {
        SetActive(true);
        // The fade is wound back at each showing; otherwise a second opponent would meet a tween
        // that has already run.
        TweenAlpha->Restart();
        lb_name->text = opponent.UserName;
        lb_textLv->text = LocalizationText::GetString("LV") + ".";
        lb_lv->text = ToText(opponent.Level);
        lb_attackPower->text = Utils::NumberQuantityFormat(opponent.Power);
        ArenaUtilities::GetArenaTierIcon(opponent.Tier, sp_tier);
        // Two steps set the size: the icon is fitted to a height of 324 with its proportions kept,
        // then scaled to 0.3, which leaves about 97 units on screen.
        items::Utils::ResizeBaseOn(sp_tier, Aspect::HeightLeads, 324);
        sp_tier->gameObject->SetLocalScale({0.3f, 0.3f, 0.3f});
        // A champion has no division to show, so the same label carries his Mmr; for the other
        // tiers it is the numeric value of the division.
        lb_division->text = ToText(opponent.Tier == ArenaTier::CHAMPION ? opponent.Mmr : int(opponent.Division));
        lb_leaguage->text = ArenaUtilities::GetTierName(opponent.Tier);
        ArenaUtilities::UpdateTierTextColor(lb_leaguage, opponent.Tier, false);
    }
    // The back key can't dismiss it, since the opening of the duel decides how long it stays.
    bool EnableBack() override { return false; }
};
const Registered<ArenaOpponentInfoPopup> registered;

class ArenaOpponentInfoPopupMediator : public MediatorOf<ArenaOpponentInfoPopup> {
    // The signal goes straight to the popup's own Hide, so the sender needs no reference to the
    // popup.
    RECORD(ArenaOpponentInfoPopupMediator, Mediator)
    void OnRegister() override { Listen<HideArenaOpponentInfoPopupSignal>(&ArenaOpponentInfoPopup::Hide); }
};

using ShowArenaOpponentInfoPopupCmd = ShowPopupCmd<ArenaOpponentInfoPopup, "GUIPrefabs/Dungeon/ArenaOpponentInfoPopup",
                                                   PopupCamera::UI_1, ShowArenaOpponentInfoPopupParameter>;

const dungeon::Bindings bindings("duel opponent", [](Context& context) {
    // The hide signal gets a plain binding because no command answers it here; the show signal
    // below is bound through its command.
    context.injectionBinder->BindSingle<HideArenaOpponentInfoPopupSignal>();
    context.commandBinder->Bind<ShowArenaOpponentInfoPopupSignal>().To<ShowArenaOpponentInfoPopupCmd>();
    context.mediationBinder->Bind<ArenaOpponentInfoPopup>().To<ArenaOpponentInfoPopupMediator>();
});

}
}
