/*
 * The slider holds the choice: Init and the buttons only move it, and UpdateValue turns its
 * position into a whole number for the label and the listeners.
 */
#include "game/ui_services/quantity_picker.h"
#include "game/ui_services/common_popups.h"

namespace ui_services {

static Registered<CurrencyModifierContainer> registered;

void CurrencyModifierContainer::Wire() {
    // Both Init and OnCreate come here; wiring twice would make one click count double.
    if (std::exchange(isWired, true)) return;
    scrollBar->onChange.Add(this, &CurrencyModifierContainer::UpdateValue);
    OnClick(btn_plus).Add(this, &CurrencyModifierContainer::Plus);
    OnClick(btn_minus).Add(this, &CurrencyModifierContainer::Minus);
}

void CurrencyModifierContainer::Init(int startValue, int maxValue) {
    Wire();  // its popup may not have been shown yet
    m_maxvalue = std::max(maxValue, 0);
    MoveTo(startValue);
}

void CurrencyModifierContainer::MoveTo(int value) {
    scrollBar->SetValue(m_maxvalue > 0 ? float(value) / float(m_maxvalue) : 0);
}

void CurrencyModifierContainer::UpdateValue() {
    // Rounding undoes the float division in MoveTo: 3 of 7 may come back as 2.9999998.
    const double chosen = RoundAway(scrollBar->value * float(m_maxvalue));
    currentValue = int(std::clamp(chosen, 0.0, double(m_maxvalue)));
    lb_currentValue->text = ToText(currentValue);
    changeValue(currentValue);
}

void CurrencyModifierContainer::Plus() {
    if (currentValue < m_maxvalue) MoveTo(currentValue + 1);
    else Refuse("CLICK_BTN_PLUS_ERROR");
}

void CurrencyModifierContainer::Minus() {
    // From 3 it goes to 2, and 1 stays 1.
    if (currentValue >= 1) MoveTo(std::max(currentValue - 1, 1));
    else Refuse("CLICK_BTN_MINUS_ERROR");
}

}
