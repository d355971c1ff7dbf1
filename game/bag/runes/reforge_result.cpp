// The owned piece beside its reforged copy, and the choice between them.
#include "engine/core/json.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/ancients/ancient_skill_view.h"
#include "game/bag/equipment/equipment_info.h"
#include "game/bag/equipment/skill_views.h"
#include "game/bag/runes/reforge.h"
#include "game/bag/runes/rune_signals.h"
#include "game/items/display/item_icons.h"
#include "game/items/equipment/equipment_tools.h"
#include "game/ui_services/highlights.h"
#include "game/ui_services/popup.h"

namespace items {
namespace {

using app::LocalizationText;
using ui_services::BasePopup;

constexpr int roomForDifference = 40;  // taken from a skill's name

// Takes the place of a skill's level while that differs from the owned piece's.
class ReforgeSkillDiffView : public Component {
    RECORD(ReforgeSkillDiffView, Component)
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<Label>, lb_diff);
    FIELD(Ref<Sprite>, sp_arrow);

    void Init(const Ref<Label>& level) { lb_target = level; }
    void Show(float difference) {
        gameObject->SetActive(difference != 0);
        lb_target->gameObject->SetActive(difference == 0);
        if (difference == 0) return;
        const EquipmentSubstatView::ComparerResult mark(difference);
        lb_level->text = lb_target->text;
        // The sign is printed for gains too: 1.5 becomes "(+1.5)" between the colour code and its
        // closing tag.
        lb_diff->text = fmt::format("[{}]({:+})[-]", mark.colorBBcode, difference);
        Utils::UpdateIcon(sp_arrow, mark.arrowName, AtlasName::ICON_ATLAS);
        // The texts have just changed width, so the row of level, difference and arrow is laid out
        // again.
        Get<Table>()->Reposition();
    }

private:
    Ref<Label> lb_target;
};

// One of the two pieces. It stands beside the panel that shows it.
class ReforgeComparerView : public Component {
    RECORD(ReforgeComparerView, Component)
    FIELD(Ref<EquipmentInfoContainer>, equipmentInfoContainer);
    FIELD(Ref<Widget>, rows);   // where the panel scrolls
    FIELD(Ref<Widget>, bound);  // the lights run round it
    FIELD(Ref<GameObject>, btnClick);

    // The container goes first, because the skill rows compared afterwards are read from it.
    void Show(const Ref<EquipmentCollectData>& item, const StatLines& mainStats, const StatLines& subStats,
              const std::vector<ShowDiffSkillParameter>& skills) {
        equipmentInfoContainer->Show(item, mainStats, subStats);
        ShowSkillDiff(skills);
    }
    void MarkAsUnchanged() {
        MarkName("REFORGE_SAME_EQUIPMENT_NAME");
        // The lights exist only once MarkAsNew has run. If this view is shown again with an
        // unchanged piece, the ones left from before are stopped.
        if (particleRunAroundFx) particleRunAroundFx->Stop();
    }
    // The order matters. The kind of change is stored first because ChangesSkills and ChangedArea
    // read it, and the panel scrolls to the skills before the bound is measured. The lights are
    // set up last, on the finished bound.
    void MarkAsNew(ReforgeType type) {
        changed = type;
        MarkName("REFORGE_NEW_EQUIPMENT_NAME");
        if (ChangesSkills()) equipmentInfoContainer->scrollView->ScrollTo(equipmentInfoContainer->wgSkill->gameObject);
        PlaceBound();
        // Spawning and listening happen once per view. Later calls reuse the lights, so PlaceBound
        // isn't added to the scroll event again.
        if (!particleRunAroundFx) {
            particleRunAroundFx = ui_services::Utils::SpawnParticleRunAroundFx(bound->gameObject);
            equipmentInfoContainer->scrollView->onMoved.Add(this, &ReforgeComparerView::PlaceBound);
        }
        particleRunAroundFx->Setup(bound->gameObject, 1.5f, 2, true);
        particleRunAroundFx->Play();
    }

private:
    // Rows are matched by id, since the panel has none for the line of a missing passive skill.
    void ShowSkillDiff(const std::vector<ShowDiffSkillParameter>& skills) {
        auto& skillRows = equipmentInfoContainer->GetEquipmentSkillViews();
        for (std::size_t i = 0; i < skillRows.size(); ++i) {
            auto& row = skillRows[i];
            // The views run parallel to the skill rows and are added as rows first appear, so
            // index i is at most one past the end here.
            if (i == skillDiffViews.size()) AddDiffView(*row);
            auto line = std::ranges::find(skills, row->skillInfo.skillId, &ShowDiffSkillParameter::skillId);
            // A skill with no entry counts as a difference of 0, which brings back the plain level
            // label even if an earlier piece had hidden it.
            skillDiffViews[i]->Show(line == skills.end() ? 0 : line->comparerDiff);
        }
    }
    // Runs once for a row. A second run would take another 40 from the width of the name and shift
    // it again.
    void AddDiffView(const EquipmentSkillView& row) {
        auto view =
            Utils::InstantiatePrefab<ReforgeSkillDiffView>("GUIPrefabs/Rune/ReforgeSkillDiffView", row.gameObject);
        view->gameObject->SetLocalPosition({float(row.gameObject->Get<Widget>()->Width()) / 2, 0, 0});
        view->Init(row.lb_lv);
        row.lb_name->width -= roomForDifference;
        // Half of the 40 is moved to the left, so a label placed by its centre keeps its left edge
        // and gives up room only on the right.
        row.lb_name->gameObject->SetLocalPosition(row.lb_name->gameObject->LocalPosition() -
                                                  Vector3{roomForDifference / 2.f, 0, 0});
        skillDiffViews.push_back(view);
    }

    // Writes the colour of the name into the text itself, so that the words put round it don't
    // take that colour. Red 1, green 0.5 and blue 0 give 255, 128 and 0, hence "[FF8000]name[-]".
    // It reads the label as it stands, so the container must have set the name anew before each
    // call, or the words would be wrapped twice.
    void MarkName(const char* words) {
        auto& name = equipmentInfoContainer->lb_name;
        auto byte = [](float part) { return int(std::lround(part * 255)); };
        auto coloured = fmt::format("[{:02X}{:02X}{:02X}]{}[-]", byte(name->color.r), byte(name->color.g),
                                    byte(name->color.b), name->text);
        name->color = {};
        name->text = LocalizationText::Format(words, coloured);
    }

    bool ChangesSkills() const {
        return changed == ReforgeType::REFORGE_SKILL_TYPE || changed == ReforgeType::REFORGE_SKILL_LEVEL;
    }
    // Where the change is seen: all the rows, if the piece has none of that kind.
    Rect ChangedArea() const {
        // The area is measured in this view's space. A tier change returns the main stat as it is,
        // without cutting it to the scrolling rows; a kind not named here falls to the substats.
        auto& panel = *equipmentInfoContainer;
        if (changed == ReforgeType::REFORGE_TIER) return Widget::BoundsOf(panel.mainStatView->gameObject, gameObject);
        Ref<GameObject> part = panel.table_substat->gameObject;
        if (changed == ReforgeType::REFORGE_SOCKET) part = panel.table_runeSlot->gameObject;
        if (ChangesSkills()) part = panel.wgSkill->gameObject;

        const Rect seen = Widget::BoundsOf(rows->gameObject, gameObject, false);
        if (!part->ActiveSelf()) return seen;
        const Rect area = Widget::BoundsOf(part, gameObject);
        // Cuts the part to what is visible. With rows from 0 to 300, a part from -50 to 120 gives
        // 0 to 120, and one scrolled out to 320 to 400 gives a height of 0 at 300.
        const float bottom = std::clamp(area.y, seen.y, seen.Top());
        return {seen.x, bottom, seen.width, std::clamp(area.Top(), seen.y, seen.Top()) - bottom};
    }
    // Also runs whenever the panel is scrolled, so the frame follows its part. Only height and
    // vertical place come from the area; the width is that of the rows.
    void PlaceBound() {
        const Rect area = ChangedArea();
        bound->width = rows->Width();
        bound->height = int(area.height);
        bound->gameObject->SetLocalPosition({0, area.Center().y, 0});
    }

    ReforgeType changed = ReforgeType::Undefined;
    // Entry i belongs to skill row i.
    std::vector<Ref<ReforgeSkillDiffView>> skillDiffViews;
    Ref<ui_services::ParticleRunAroundFx> particleRunAroundFx;
};

// Shows both pieces and passes on the player's choice. Each button settles the matter and then
// closes the popup, which is reused with a new parameter at the next Show.
class ReforgeResultConfirmPopup : public BasePopup {
    RECORD(ReforgeResultConfirmPopup, BasePopup)
    FIELD(Ref<ReforgeComparerView>, originalEquipmentView);
    FIELD(Ref<ReforgeComparerView>, reforgedEquipmentView);

    void Show(const ShowReforgeResultConfirmParameter& shown) {
        SetActive(true);
        parameter = shown;
        // Without this button, taking the new piece is the only way out.
        originalEquipmentView->btnClick->SetActive(parameter.enableKeep);
        ShowComparer();
    }
    // A choice has to be made with the buttons; going back would leave the reforge undecided.
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(originalEquipmentView->btnClick).Add(this, &ReforgeResultConfirmPopup::OnClickKeepOriginal);
        OnClick(reforgedEquipmentView->btnClick).Add(this, &ReforgeResultConfirmPopup::OnClickTakeNew);
    }

private:
    void ShowComparer() {
        auto& owned = parameter.originalEquipment;
        auto& reforged = parameter.reforgedEquipment;
        auto stats = EquipmentTools::ComparerTwoEquipment(owned, reforged);
        // The marks go into the stat lines, so they must be set before the views receive them.
        if (parameter.reforgeType == ReforgeType::REFORGE_STAT_TYPE)
            EquipmentTools::MarkNew(stats.subLeft, stats.subRight);
        const auto skills = ReforgeUtils::CompareReforgedSkill(owned, reforged);
        originalEquipmentView->Show(owned, stats.mainLeft, stats.subLeft, skills.skillLeft);
        reforgedEquipmentView->Show(reforged, stats.mainRight, stats.subRight, skills.skillRight);
        // The pieces are compared by their JSON, so a roll that gives the same data again is named
        // as unchanged and gets no lights. Both marks rewrite the name and therefore follow the
        // Show calls.
        if (json::From(owned) == json::From(reforged)) reforgedEquipmentView->MarkAsUnchanged();
        else reforgedEquipmentView->MarkAsNew(parameter.reforgeType);
    }

    void OnClickKeepOriginal() {
        ReforgeUtils::EndChoice(parameter.reforgeType, parameter.originalEquipment, "Keep");
        Close();
    }

    // Keeping ends the choice directly, while taking the new piece is left to whoever handles this
    // signal. It gets both pieces and the kind of reforge.
    void OnClickTakeNew() {
        app::SignalManager::Get<ReforgeConfirmTakeNewEquipmentSignal>()->Dispatch(
            {parameter.originalEquipment, parameter.reforgedEquipment, parameter.reforgeType});
        Close();
    }

    void Close() {
        Hide();
        // The callback is taken out of the parameter before it runs. It can't run twice, and if it
        // opens this popup again, the new parameter isn't cleared afterwards.
        std::exchange(parameter.onChosen, {})();
    }

    ShowReforgeResultConfirmParameter parameter;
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
Registered<ReforgeSkillDiffView, ReforgeComparerView, ReforgeResultConfirmPopup> registered;

}
}
