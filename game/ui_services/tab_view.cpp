/*
 * Keeps a tab's two looks in step with its toggle: a press goes to Select, while the toggle's
 * change event swaps wg_active and lb_tab.
 */
#include "game/ui_services/tab_view.h"

namespace ui_services {

void TabView::OnCreate() {
    if (!toggle) toggle = Get<Toggle>();
    toggle->onChange.Add(this, &TabView::onChange);
    OnClick(gameObject).Add(this, &TabView::Select);
    onChange();
}

void TabView::SetCaption(const std::string& text) {
    if (auto caption = gameObject->GetBelow<Label>(true)) caption->text = text;
}

bool TabView::Switch(bool on) {
    // Looked up here as well, so that Switch also works before OnCreate has run.
    if (!toggle) toggle = Get<Toggle>();
    toggle->SetValue(on);
    return toggle->value;
}

void TabView::onChange() {
    if (wg_active) wg_active->SetActive(toggle->value);
    if (lb_tab) lb_tab->SetActive(!toggle->value);
}

}
