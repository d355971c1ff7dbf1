#include "engine/ui/widgets.h"

namespace engine {

// On small dialogs, which all lie in one place: only the latest is seen, or the rim of another would look out below it.
class LoneDialog : public Component {
    RECORD(LoneDialog, Component)

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Show(bool isLatest);
    static inline std::vector<Ref<LoneDialog>> open;
};

static const Registered<LoneDialog> registered;

void LoneDialog::OnEnable() {
    if (!open.empty()) open.back()->Show(false);
    open.push_back(Ref(this));
    Show(true);
}

void LoneDialog::OnDisable() {
    std::erase_if(open, [this](auto& dialog) { return !dialog || dialog == Ref(this); });
    if (!open.empty()) open.back()->Show(true);
}

void LoneDialog::Show(bool isLatest) {
    Get<Panel>()->alpha = isLatest ? 1 : 0;
    gameObject->Find("Cover")->SetActive(isLatest);
}

}
