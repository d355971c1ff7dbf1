// The small popups of runes: how many to combine, break up or sell, and one rune by itself.
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/bag/runes/rune_views.h"
#include "game/player_data/current_hero.h"
#include "game/records/saturated.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/quantity_picker.h"

namespace items {
namespace {

using app::LocalizationText;
using app::SignalManager;
using ui_services::BasePopup;
using ui_services::PopupCamera;

// Base of the popups that ask for an amount. Show gives the picker its range, the picker reports a
// value to OnChangeValue, and that stores it and calls ShowOutcome of the derived popup. Since
// Show does not draw the outcome itself, what is seen first depends on the picker reporting its
// starting value.
class RuneQuantityPopup : public BasePopup {
    RECORD(RuneQuantityPopup, BasePopup)
    FIELD(Ref<RuneSimpleInfoView>, source);
    FIELD(Ref<RuneSimpleInfoView>, result);      // none for a sale
    FIELD(Ref<ButtonSellView>, buttonSellView);  // none where no soul changes hands
    FIELD(Ref<ui_services::CurrencyModifierContainer>, currencyModifierContainer);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const Ref<Rune>& shown) {
        SetActive(true);
        rune = shown;
        // The rune must be set before this, because the Max of each derived popup reads it.
        currencyModifierContainer->Init(1, Max());
    }
    bool EnableBack() override { return true; }

protected:
    virtual int Max() const = 0;
    virtual void ShowOutcome() = 0;

    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &BasePopup::Hide);
        currencyModifierContainer->ListenerOnChangeValue({this, &RuneQuantityPopup::OnChangeValue});
    }
    // Needs buttonSellView, so the popup without one connects its own button instead.
    void SetAction(const char* titleKey, Callback<> action) {
        buttonSellView->UpdateTitle("[F1AD4DFF]" + LocalizationText::GetString(titleKey));
        buttonSellView->ListenerOnClick(std::move(action));
    }
    // With 6 used of a stack of 10 the label reads (6/10).
    void ShowSource(int used) {
        source->Show(rune);
        source->SetQuantity(Format("[b]({0}/{1})", used, rune->count()));
    }
    static RuneUtils::Table Table() { return RuneUtils::GetRuneConfig(); }

    Ref<Rune> rune;
    // The amount that the derived popups send when confirmed; 0 until the picker first reports.
    int currentValue = 0;

private:
    void OnChangeValue(int value) {
        currentValue = value;
        ShowOutcome();
    }
};

// Here the amount counts the runes made, not those spent. If one takes 3 of the rarity below,
// choosing 2 shows 6 used, a result of 2, and the price of 2.
class CombineRunePopup : public RuneQuantityPopup {
    RECORD(CombineRunePopup, RuneQuantityPopup)
protected:
    void OnCreate() override {
        RuneQuantityPopup::OnCreate();
        SetAction("BTN_COMBINE", {this, &CombineRunePopup::Combine});
    }
    int Max() const override { return HigherRune().MadeFrom(rune->count()); }
    void ShowOutcome() override {
        buttonSellView->UpdateValue(RuneUtils::GetCombineRuneCost(rune->type, rune->rarity, currentValue, Table()));
        ShowSource(currentValue * HigherRune().lowerRuneCombinationRequirement);
        // A record made just for display, which is not put in the inventory here.
        result->Show(Make<Rune>(0, currentValue, rune->type, HigherRune().runeRarity));
    }

private:
    // Raises where the rarity is the highest or the table has no row above it. Show reaches this
    // through Max, so it raises for such a rune too.
    const config::RuneItemConfig& HigherRune() const {
        auto* row = RuneUtils::FindHigherRuneRarityItemConfig(rune->type, rune->rarity, Table());
        if (!row) RaiseNone(typeid(config::RuneItemConfig));
        return *row;
    }
    // Asks for the change without closing; the mediator hides the popup on the success signal, so
    // after a refusal it stays open with its amount.
    void Combine() { SignalManager::Get<CombineRuneSignal>()->Dispatch(rune->type, rune->rarity, currentValue); }
};

class DisassembleRunePopup : public RuneQuantityPopup {
    RECORD(DisassembleRunePopup, RuneQuantityPopup)
    FIELD(Ref<GameObject>, btn_disassemble);

protected:
    void OnCreate() override {
        RuneQuantityPopup::OnCreate();
        OnClick(btn_disassemble).Add(this, &DisassembleRunePopup::Disassemble);
    }
    // The limit is taken from the hero's inventory by type and rarity, not from the record that
    // was passed to Show.
    int Max() const override {
        auto hero = player_data::CurrentHero();
        return hero->inventoryData->GetRuneCount(rune->type, rune->rarity);
    }
    void ShowOutcome() override {
        // An amount the table has no answer for is shown as 0 pieces here, whereas
        // RuneDisassembling raises for it.
        int pieces = Table()->FindDisassemblingResult(rune->type, rune->rarity, currentValue).value_or(0);
        ShowSource(currentValue);
        result->Show(Make<Rune>(0, pieces, rune->type, RuneRarityMethods::Lower(rune->rarity)));
        result->SetQuantity("[b]" + ToText(pieces));
    }

private:
    void Disassemble() {
        SignalManager::Get<DisassembleRuneSignal>()->Dispatch(rune->type, rune->rarity, currentValue);
    }
};

// It stays when the runes are sold: the screen to which the sale leads back hides it.
class SellRunePopup : public RuneQuantityPopup {
    RECORD(SellRunePopup, RuneQuantityPopup)
protected:
    void OnCreate() override {
        RuneQuantityPopup::OnCreate();
        SetAction("BTN_SELL", {this, &SellRunePopup::Sell});
    }
    int Max() const override { return rune->count(); }
    void ShowOutcome() override {
        buttonSellView->UpdateValue(RuneUtils::GetRuneSellPrice(rune->type, rune->rarity, currentValue, Table()));
        ShowSource(currentValue);
    }

private:
    // Passes the stack itself, where the other two popups send a type and a rarity.
    void Sell() { SignalManager::Get<SellRuneSignal>()->Dispatch(rune, currentValue); }
};

class ViewRuneInfoPopup : public BasePopup {
    RECORD(ViewRuneInfoPopup, BasePopup)
    FIELD(Ref<RuneInfoView>, runeInfoView);

    void Show(const Ref<Rune>& rune) {
        SetActive(true);
        runeInfoView->Show(rune, ViewRuneInfoType::NEW_RUNE);
    }
    // Back is not enabled, so the close callback set in OnCreate is the way out provided here.
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        runeInfoView->ListenerOnClose({this, &BasePopup::Hide});
    }
};

class CombineRunePopupMediator : public MediatorOf<CombineRunePopup> {
    RECORD(CombineRunePopupMediator, Mediator)
    void OnRegister() override { Listen<OnCombineRuneSuccessSignal>(&BasePopup::Hide); }
};

class DisassembleRunePopupMediator : public MediatorOf<DisassembleRunePopup> {
    RECORD(DisassembleRunePopupMediator, Mediator)
    void OnRegister() override { Listen<OnDisassembleRuneSuccessSignal>(&BasePopup::Hide); }
};

template <class Popup>
class ShowRunePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<Rune> rune;
    void Execute() override {
        // The prefab is found by the class's record name, for example
        // GUIPrefabs/Rune/SellRunePopup, so renaming a popup means renaming its prefab too.
        auto path = std::string("GUIPrefabs/Rune/") + Popup::recordName;
        GetInstance<Popup>(path.c_str(), PopupCamera::UI_2)->Show(rune);
    }
};

// A second one, which lies above the shop.
class ShowViewRuneInfoPopupInShopCmd : public ui_services::BaseShowPopupCmd {
    Inject<Rune> rune;
    void Execute() override {
        GetInstance<ViewRuneInfoPopup>("GUIPrefabs/Rune/ViewRuneInfoPopup", PopupCamera::UI_4, "RuneInShop")
            ->Show(rune);
    }
};

void BindRunePopups(Context& context) {
    auto& commands = context.commandBinder;
    commands->Bind<ShowSellRunePopupSignal>().To<ShowRunePopupCmd<SellRunePopup>>();
    commands->Bind<ShowCombineRunePopupSignal>().To<ShowRunePopupCmd<CombineRunePopup>>();
    commands->Bind<ShowDisassembleRunePopupSignal>().To<ShowRunePopupCmd<DisassembleRunePopup>>();
    commands->Bind<ShowViewRuneInfoPopupSignal>().To<ShowRunePopupCmd<ViewRuneInfoPopup>>();
    commands->Bind<ShowViewRuneInfoPopupInShopSignal>().To<ShowViewRuneInfoPopupInShopCmd>();
    // Just these two hide on a success signal; the info popup closes itself through its view.
    context.mediationBinder->Bind<CombineRunePopup>().To<CombineRunePopupMediator>();
    context.mediationBinder->Bind<DisassembleRunePopup>().To<DisassembleRunePopupMediator>();
}
// Constructing this during static initialization is what hands over the bindings; nothing else
// here calls BindRunePopups.
const app::Feature feature("rune popups", BindRunePopups);
Registered<CombineRunePopup, DisassembleRunePopup, SellRunePopup, ViewRuneInfoPopup> registered;

}
}
