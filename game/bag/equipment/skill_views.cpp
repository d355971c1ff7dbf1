/*
 * Shows an item's skills as rows and, after a tap on a row, a floating note that describes the
 * skill. A row looks its skill up in the config tables and hides when they have no entry for it.
 * Its tap sends a signal with the skill, the tapped object, an offset and the hero group. Two
 * commands answer two signals with the same note popup: one hands it a skill to make the texts
 * from, the other ready texts. The note remembers the tapped object and is placed beside it again
 * on late frames.
 */
#include "game/bag/equipment/skill_views.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/config/hero_config.h"
#include "game/config/items/generation_tables.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"

namespace items {

// ---- A row

void EquipmentSkillView::OnCreate() { OnClick(btn_click).Add(this, &EquipmentSkillView::Click); }

// The group is stored before anything else, because both lookups and a later tap read it.
void EquipmentSkillView::Show(const std::optional<EquipmentSkillInfo>& skill, int heroGroup) {
    groupId = heroGroup;
    if (!skill) return Hide();
    if (skill->SkillType == EquipmentSkillType::PassiveSkill) PassiveSkillInfo(*skill);
    if (skill->SkillType == EquipmentSkillType::ActiveSkill) ActiveSkillInfo(*skill);
}

void EquipmentSkillView::ActiveSkillInfo(const EquipmentSkillInfo& skill) {
    if (skill.skillId.empty()) return Hide();
    auto stat = config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(SkillConfigId(skill.skillId));
    // The hero config supplies name and icon, but the drop table of this hero group must know the
    // skill as well, or the row hides.
    if (!stat || !EquipmentTools::GetJsonEquipmentDropConfig(groupId)->FindWeaponActiveSkillStats(skill)) return Hide();
    gameObject->SetActive(true);
    // Stored only after the checks, so a tap sends the skill that the row displays.
    skillInfo = skill;
    lb_lv->text = Utils::GetEquipmentSkillLv(skill);
    lb_name->text = Utils::GetActiveSkillName(stat);
    Utils::GetActiveSkillIcon(stat, sp_icon);
}

void EquipmentSkillView::PassiveSkillInfo(const EquipmentSkillInfo& skill) {
    const auto name = ToEnum<WeaponPassiveSkillName>(skill.skillId);
    // The id text of a passive skill is the name of an enum value, and the level is part of the
    // lookup: a known skill at an unlisted level hides the row too.
    if (!EquipmentTools::GetJsonEquipmentDropConfig(groupId)->FindWeaponPassiveSkillStats(groupId, 1, name, skill.lv))
        return Hide();
    gameObject->SetActive(true);
    skillInfo = skill;
    lb_lv->text = Utils::GetEquipmentPassiveSkillLv(skill);
    lb_name->text = Utils::GetEquipmentPassiveSkillName(skill);
    Utils::GetEquipmentPassiveSkillIcon(skill, sp_icon);
}

void EquipmentSkillView::Click(Ref<GameObject> tapped) {
    app::SignalManager::Get<ShowEquipmentSkillInfoPopupSignal>()->Dispatch(skillInfo, tapped, Vector2{40, 40}, groupId);
}

// ---- The note

void EquipmentSkillInfoPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(mask->gameObject).Add(this, &EquipmentSkillInfoPopup::Hide);
}

void EquipmentSkillInfoPopup::Show(const EquipmentSkillInfo& skill, const Ref<GameObject>& tapped, Vector2 offset,
                                   int groupId) {
    SetActive(true);
    if (skill.SkillType == EquipmentSkillType::PassiveSkill)
        Show({Utils::GetEquipmentPassiveSkillName(skill), Utils::GetEquipmentPassiveSkillLv(skill),
              Utils::GetEquipmentPassiveSkillDesc(skill, groupId), tapped, offset});
    if (skill.SkillType == EquipmentSkillType::ActiveSkill)
        Show({Utils::GetEquipmentSkillName(skill), Utils::GetEquipmentSkillLv(skill),
              Utils::GetEquipmentSkillDesc(skill, groupId), tapped, offset});
}

// The other overload ends here as well. The tapped object and the offset must be set before
// UpdatePosition, which reads both.
void EquipmentSkillInfoPopup::Show(const ShowSkillInfoParameter& parameter) {
    SetActive(true);
    UpdateDesc(parameter.Desc);
    lb_name->text = parameter.LbName;
    lb_lv->text = parameter.LbLv;
    tapped = parameter.ObjectClicked;
    offset = parameter.Offset;
    UpdatePosition();
}

// The window may get another shape meanwhile.
void EquipmentSkillInfoPopup::OnLateFrame() {
    // There is nothing to stand beside until the first Show.
    if (tapped) UpdatePosition();
}

void EquipmentSkillInfoPopup::UpdateSize() {
    constexpr int widest = 400;
    Log("{} {}", lb_desc->Width(), lb_desc->Height());
    if (lb_desc->Width() <= widest) return;
    lb_desc->fit = LabelFit::Grow;
    lb_desc->width = widest;
}

// In the right half of the screen the note goes to the left of the object. With an offset of 40
// and a note 300 wide, along is -340 there, which leaves a gap of 40; in the left half it is 40.
void EquipmentSkillInfoPopup::UpdatePosition() {
    const bool isOnRight = Camera::For(tapped->layer)->WorldToViewport(tapped->Position()).x >= 0.5f;
    const float along = isOnRight ? -offset.x - float(bg->Width()) : offset.x;
    // Starts again from the object each time, so repeated calls don't add up the offset.
    Utils::SetPosition(container, tapped);
    container->SetLocalPosition(container->LocalPosition() + Vector3{along, offset.y, 0});
    KeepOnScreen();
}

// Coordinates count from the middle of the mask, and the corner is the note's left top one. For a
// mask of 1280 x 720 and a note of 300 x 200, x stays within -628 to 328 and y within -148 to 348.
// The left and top limits are applied last, so a note too large for the screen loses its right or
// bottom part.
void EquipmentSkillInfoPopup::KeepOnScreen() {
    constexpr float margin = 12;
    const float halfWidth = float(mask->Width()) / 2 - margin, halfHeight = float(mask->Height()) / 2 - margin;
    Vector3 corner = container->LocalPosition();
    corner.x = std::max(std::min(corner.x, halfWidth - float(bg->Width())), -halfWidth);
    corner.y = std::min(std::max(corner.y, float(bg->Height()) - halfHeight), halfHeight);
    corner.z = 0;
    container->SetLocalPosition(corner);
}

namespace {

class SkillNoteCommand : public ui_services::BaseShowPopupCmd {
protected:
    Ref<EquipmentSkillInfoPopup> Note() {
        return GetInstance<EquipmentSkillInfoPopup>("GUIPrefabs/Equipment/EquipmentSkillInfoPopup",
                                                    ui_services::PopupCamera::UI_4);
    }
};

class ShowEquipmentSkillInfoPopupCmd : public SkillNoteCommand {
    Inject<EquipmentSkillInfo> skill;
    Inject<GameObject> objectClicked;
    Inject<Vector2> offset;
    Inject<int> groupId;
    void Execute() override { Note()->Show(skill, objectClicked, offset, groupId); }
};

class ShowSkillInfoPopupCmd : public SkillNoteCommand {
    Inject<ShowSkillInfoParameter> parameter;
    void Execute() override { Note()->Show(parameter); }
};

void BindSkillNote(Context& context) {
    context.commandBinder->Bind<ShowEquipmentSkillInfoPopupSignal>().To<ShowEquipmentSkillInfoPopupCmd>();
    context.commandBinder->Bind<ShowSkillInfoPopupSignal>().To<ShowSkillInfoPopupCmd>();
}

const Registered<EquipmentSkillView, EquipmentSkillInfoPopup> views;
const app::Feature feature("skill note", BindSkillNote);

}
}
