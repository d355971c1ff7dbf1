// The owned piece beside its reforged copy, and the choice between them.
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/items/display/item_sheet.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/items/runes/reforge.h"
#include "game/items/runes/rune_signals.h"
#include "game/ui_services/highlights.h"
#include "game/ui_services/popup.h"

namespace items {
namespace {

using app::LocalizationText;
using ui_services::BasePopup;

// Must last at least as long as the popup takes to open, or the lights would measure a part that
// is still growing.
constexpr float secondsToOpen = 0.3f;

// Any type that is neither tier nor skill falls to the bonus stats, so a new kind of reforging
// lands there unless it gets a case.
ItemSheet::Part PartChangedBy(ReforgeType type) {
    if (type == ReforgeType::REFORGE_TIER) return ItemSheet::Part::MainStats;
    bool isSkill = type == ReforgeType::REFORGE_SKILL_TYPE || type == ReforgeType::REFORGE_SKILL_LEVEL;
    return isSkill ? ItemSheet::Part::Skills : ItemSheet::Part::BonusStats;
}

class ReforgeResultConfirmPopup : public BasePopup {
    RECORD(ReforgeResultConfirmPopup, BasePopup)
    FIELD(Ref<ItemSheet>, originalEquipmentView);
    FIELD(Ref<ItemSheet>, reforgedEquipmentView);
    FIELD(Ref<GameObject>, btn_keep);
    FIELD(Ref<GameObject>, btn_take);

    // The parameter is copied because the buttons read it long after this call. MarkName rewrites
    // the name on the reforged sheet, so it must follow ShowComparer.
    void Show(const ShowReforgeResultConfirmParameter& shown) {
        SetActive(true);
        parameter = shown;
        btn_keep->SetActive(parameter.enableKeep);
        ShowComparer();
        MarkName();
        StartTask(MarkChange());
    }
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_keep).Add(this, &ReforgeResultConfirmPopup::OnClickKeepOrignal);
        OnClick(btn_take).Add(this, &ReforgeResultConfirmPopup::OnClickTakeNew);
    }

private:
    void ShowComparer() {
        auto& owned = parameter.originalEquipment;
        auto& reforged = parameter.reforgedEquipment;
        auto stats = EquipmentTools::ComparerTwoEquipment(owned, reforged);
        // With new stat types a line may have no difference to show. Its whole value then counts
        // as the gain: a line of 12 with difference 0 is marked with 12.
        if (parameter.reforgeType == ReforgeType::REFORGE_STAT_TYPE)
            for (auto& line : stats.subRight)
                if (line.comparerDiff == 0) line.comparerDiff = line.value;
        ItemSheet::SkillGains gains;
        for (auto& line : ReforgeUtils::CompareReforgedSkill(owned, reforged).skillRight)
            gains[line.skillId] = int(line.comparerDiff);
        originalEquipmentView->Show(owned, stats.mainLeft, stats.subLeft);
        reforgedEquipmentView->Show(reforged, stats.mainRight, stats.subRight, gains);
    }

    void MarkName() {
        auto& name = reforgedEquipmentView->lb_name;
        // Colour parts run from 0 to 1. For 1, 0.5 and 0 this gives 255, 128 and 0, so the tag
        // reads [FF8000].
        auto byte = [](float part) { return int(std::lround(part * 255)); };
        auto coloured = fmt::format("[{:02X}{:02X}{:02X}]{}[-]", byte(name->color.r), byte(name->color.g),
                                    byte(name->color.b), name->text);
        // The name carries its colour as a tag now, so the label gives up its own and the words
        // around the name are not tinted.
        name->color = {};
        name->text = LocalizationText::Format("REFORGE_NEW_EQUIPMENT_NAME", coloured);
    }

    // The lights measure their way when they start, so they wait until the popup has grown.
    Routine MarkChange() {
        // Lights from an earlier showing may still be running round another part.
        if (particleRunAroundFx) particleRunAroundFx->Stop();
        co_yield Seconds{secondsToOpen};
        auto bound = reforgedEquipmentView->BoundOf(PartChangedBy(parameter.reforgeType));
        // The sheet may have no such part, and then there is nothing to light.
        if (!bound) co_return;
        // Spawned once and set up anew for each showing.
        if (!particleRunAroundFx) particleRunAroundFx = ui_services::Utils::SpawnParticleRunAroundFx(bound);
        particleRunAroundFx->Setup(bound, 1.5f, 2, true);
        particleRunAroundFx->Play();
    }

    // Keeping changes no item, so the end is reported here and the popup closes.
    void OnClickKeepOrignal() {
        ReforgeUtils::ReportEnd(parameter.reforgeType, parameter.originalEquipment, "Keep");
        Hide();
    }

    // The exchange itself is left to whoever listens to the signal, which gets both pieces and the
    // type.
    void OnClickTakeNew() {
        app::SignalManager::Get<ReforgeConfirmTakeNewEquipmentSignal>()->Dispatch(
            {parameter.originalEquipment, parameter.reforgedEquipment, parameter.reforgeType});
        Hide();
    }

    ShowReforgeResultConfirmParameter parameter;
    Ref<ui_services::ParticleRunAroundFx> particleRunAroundFx;
};

class ShowReforgeResultConfirmPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ShowReforgeResultConfirmParameter> parameter;
    void Execute() override {
        auto camera = ui_services::PopupCamera::UI_2;
        GetInstance<ReforgeResultConfirmPopup>("GUIPrefabs/Rune/ReforgeResultConfirmPopup", camera)->Show(parameter);
    }
};

void BindReforgeResult(Context& context) {
    context.commandBinder->Bind<ShowReforgeResultConfirmPopupSignal>().To<ShowReforgeResultConfirmPopupCmd>();
}
const app::Feature feature("reforge result", BindReforgeResult);
Registered<ReforgeResultConfirmPopup> registered;

}
}
