/*
 * Shows the piggy banks in two places: as buttons on the main screen, and in a popup where one can
 * be bought. A button opens the popup through a signal that carries the bank's type, the popup
 * sends the buy signal for that type, and it hides when the success signal comes back. Both read
 * level and content from the hero each time they are shown. A missing level means that the bank
 * can't be bought any more, which removes the button and the popup's buy control.
 */
#include "game/shop/sales/piggy_bank_views.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/doors/home_button.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/current_hero.h"
#include "game/shop/sales/piggy_bank.h"
#include "game/shop/sales/sale_signals.h"
#include "game/shop/purchase_confirm.h"
#include "game/shop/shop_utils.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace shop {

using app::LocalizationText;
using app::SignalManager;
using player_data::CurrentHero;

// ---- The main screen's button

std::string MainScenePiggyBank::Shortened(int amount) {
    if (amount > 999999) return ToText(amount / 1000000) + "M";
    return amount >= 1000 ? ToText(amount / 1000) + "K" : ToText(amount);
}

// Reads the level without a test, so the bank must have one left. The isShown check in WayTo asks
// for the same LevelOf.
void MainScenePiggyBank::Active() {
    const auto& hero = *CurrentHero();
    const auto level = PiggyBanks::LevelOf(hero, PiggyBankType);
    lb_quantity->text = Shortened(hero.GetPiggyBankData(PiggyBankType)->GetSavedValue());
    const bool isCrystal = PiggyBankType == shop::PiggyBankType::CRYSTAL;
    const char* title = isCrystal ? "MAIN_SCENE_BUTTON_CRYSTAL_PIGGYBANk" : "MAIN_SCENE_BUTTON_PIGGYBANk";
    lb_title->text =
        LocalizationText::GetString(title) + " " + ToUpper(LocalizationText::GetString("LV")) + ToText(level->lv);
    items::Utils::UpdateIcon(sp_icon, level->icon, items::AtlasName::ICON_ATLAS);
}

// ---- The screen where one is broken

namespace {

// One popup serves both banks. Show sets the type, and everything after it, the purchase included,
// goes by that type.
class PiggyBankPopup : public ui_services::BasePopup {
    RECORD(PiggyBankPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_buy);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<Label>, lb_itemType);
    FIELD(Ref<Label>, lb_price);
    FIELD(Ref<Sprite>, sp_type);
    FIELD(Ref<Sprite>, sp_currency);
    FIELD(std::vector<Ref<GameObject>>, stars);
    FIELD(Ref<GameObject>, behind);  // hold the effects
    FIELD(Ref<GameObject>, before);

    void Show(PiggyBankType shown) {
        SetActive(true);
        type = shown;
        const auto& hero = *CurrentHero();
        const bool isCrystal = type == PiggyBankType::CRYSTAL;
        lb_quantity->text = ui_services::Utils::NumberQuantityFormat(hero.GetPiggyBankData(type)->GetSavedValue());
        // Set before ShowLevel, which puts this word into its text.
        kind = LocalizationText::GetString(isCrystal ? "ITEM_TYPE_CRYSTAL" : "ITEM_TYPE_SOUL");
        sp_type->sprite = isCrystal ? "PiggyCrystal" : "PiggySoul";
        ShowCurrency(sp_currency, isCrystal ? Currency::Crystal : Currency::Soul);
        // The popup may have shown the other bank before, so all effects go off before the
        // matching ones play. In these loops kind is the bank's type and hides the member of that
        // name.
        for (auto& [kind, effect] : effects) effect->SetActive(false);
        for (auto& [kind, effect] : effects)
            if (kind == type) ui_services::Utils::PlayEffect(effect);
        ShowLevel(PiggyBanks::LevelOf(hero, type));
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &BasePopup::Hide);
        // Reads the type at the time of the click, so it buys the bank that was shown last.
        OnClick(btn_buy).Add([this] { SignalManager::Get<BuyPiggyBankSignal>()->Dispatch(type); });
        using enum battle::EffectPathIndex;
        // Each bank has two effects, one behind and one before the picture. They are created once
        // here and only switched on and off later.
        AddEffect(PiggyBankType::SOUL, SoulPiggyBgFx, behind);
        AddEffect(PiggyBankType::SOUL, SoulPiggyTopFx, before);
        AddEffect(PiggyBankType::CRYSTAL, CrystalPiggyBgFx, behind);
        AddEffect(PiggyBankType::CRYSTAL, CrystalPiggyTopFx, before);
    }

private:
    void AddEffect(PiggyBankType of, battle::EffectPathIndex path, const Ref<GameObject>& place) {
        effects.emplace_back(of, battle::InstantiateUIFx(path, place, 3, true));
    }

    static std::string LevelText(const Ref<config::PiggyBankItem>& level) {
        return level ? " " + ToUpper(LocalizationText::GetString("LV")) + " " + ToText(level->lv) : "";
    }

    // Copes with a bank that has no level left: the buy button goes, the title carries no level,
    // no star is lit and the text names only what the bank holds.
    void ShowLevel(const Ref<config::PiggyBankItem>& level) {
        btn_buy->SetActive(bool(level));
        const char* title = type == PiggyBankType::CRYSTAL ? "CRYSTAL_TAP_TO_BREAK" : "PIGGY_TAP_TO_BREAK";
        lb_title->text = LocalizationText::GetString(title) + LevelText(level);
        // Lights as many stars as the level says: with level 3 those at 0, 1 and 2. The test for a
        // level comes first, as lv can't be read without one.
        for (std::size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(level && int(i) < level->lv);
        lb_itemType->text =
            level ? LocalizationText::Format("PIGGY_FILLS", kind, ui_services::Utils::NumberQuantityFormat(level->max))
                  : kind;
        if (level)
            lb_price->text = LocalizationText::Format("PIGGY_BREAK_NOW_FOR", ShopUtils::GetPriceLocalize(*level).sale);
    }

    PiggyBankType type = PiggyBankType::SOUL;
    std::string kind;  // what it holds, in words
    std::vector<std::pair<PiggyBankType, Ref<GameObject>>> effects;
};

class PiggyBankPopupMediator : public MediatorOf<PiggyBankPopup> {
    // Break restarts the bank before it sends this signal, so the amount on the screen is out of
    // date by then.
    RECORD(PiggyBankPopupMediator, Mediator)
    void OnRegister() override { Listen<OnBuyPiggyBankSuccessSignal>(&PiggyBankPopup::Hide); }
};

using ShowPiggyBankPopupCmd = ui_services::ShowPopupCmd<PiggyBankPopup, "GUIPrefabs/Shop/PiggyBankPopup",
                                                        ui_services::PopupCamera::UI_2, PiggyBankType>;

void BindPiggyBankViews(Context& context) {
    context.commandBinder->Bind<ShowPiggyBankPopupSignal>().To<ShowPiggyBankPopupCmd>();
    context.mediationBinder->Bind<PiggyBankPopup>().To<PiggyBankPopupMediator>();
}
const app::Feature feature("piggy banks' screen", BindPiggyBankViews);
const Registered<PiggyBankPopup, MainScenePiggyBank> registered;

// The type is a template parameter so that isShown can use it without capturing anything.
template <PiggyBankType type>
lobby::HomeButton::Way WayTo(std::string place) {
    return {.place = std::move(place),
            .open = lobby::Sending<ShowPiggyBankPopupSignal>(type),
            .feature = app::FeatureName::PiggyBank,
            .isShown = [](auto& hero) { return bool(PiggyBanks::LevelOf(hero, type)); },
            .update = [](GameObject& button) { button.Get<MainScenePiggyBank>()->Active(); },
            .isExtra = true};
}
const lobby::HomeButton soulBank(WayTo<PiggyBankType::SOUL>("Offers/SoulBank"));
const lobby::HomeButton crystalBank(WayTo<PiggyBankType::CRYSTAL>("Offers/CrystalBank"));

}
}
