/*
 * Tracks the ground that the target's lasting skills cover and lets an action begin or wait by it.
 * Every condition here owns a tracker, which hears of casts, places a box from a fixed table
 * around the caster and ages it until its duration is spent. Two of the conditions measure the
 * boxes when asked, while the third keeps a flag that the tracker's two events turn. Time passes
 * only through the awake list's step, so the boxes age there and nowhere else.
 */
#include "engine/core/guard.h"
#include "game/battle/ai/conditions/condition.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/world/entity_world.h"
#include <map>

// Conditions that know which ground the target's lasting skills cover.

namespace battle {

namespace {

// A box stays where the cast put it: the caster's position and facing are read once, so his later
// steps and turns don't move it.
class DangerousArea : public RegionObject {
public:
    explicit DangerousArea(Ref<AbsAction> action) : absAction(std::move(action)) {
        DungeonService::Observer()->ListenOnCastSkill({this, &DangerousArea::OnCastSkill});
    }
    void ListenOnHasNewDangerousArea(Callback<> listener) { newDangerousArea.Add(std::move(listener)); }
    void ListenOnFinishAllDangerousArea(Callback<> listener) { noDangerousArea.Add(std::move(listener)); }

    void Update(float deltaTime);
    bool HasDangerousAreaBefore() const;  // one reaches at least as far as the target is away
    bool IsInDangerousArea() const;

private:
    // Position is the centre: relative to the caster in the table, in the world once it is in the
    // list. Only the horizontal extent is ever tested. A box centred at 6 with a width of 6 covers
    // 3 to 9.
    struct DangerousAreaInfo {
        Vector2 Position, Size;
        float duration;
        float t = 0;
        float Left() const { return Position.x - Size.x / 2; }
        float Right() const { return Position.x + Size.x / 2; }
        bool IsFinish() const { return duration <= t; }
    };
    static std::optional<DangerousAreaInfo> GetSkillHitBoxInfo(std::string_view skillId, const AIBody& caster);
    void OnCastSkill(int casterId, const std::string& skillId);

    Ref<AbsAction> absAction;
    std::vector<DangerousAreaInfo> skillHitBoxInfos;
    CallbackList<> newDangerousArea, noDangerousArea;
};

std::optional<DangerousArea::DangerousAreaInfo> DangerousArea::GetSkillHitBoxInfo(std::string_view skillId,
                                                                                  const AIBody& caster) {
    // The offsets are written for a caster of positive facing. A skill that is missing here lasts
    // too short or covers nothing as far as these conditions go: its cast leaves no trace.
    static const std::map<std::string_view, DangerousAreaInfo> areas{
        {"1_1_1005", {{0, 1}, {7, 3}, 1.5f}},       {"1_1_1007", {{0, 0}, {15, 20}, 2}},
        {"2_1_1005", {{0, 0}, {13, 12}, 3}},        {"2_1_1007", {{0, 0}, {12, 10}, 3}},
        {"3_1_1002", {{4, 2.5f}, {12, 5}, 3.2f}},   {"3_1_1005", {{4, 1}, {6, 4}, 3}},
        {"3_1_1006", {{4.5f, 2.5f}, {9, 5}, 7.5f}}, {"3_1_1007", {{0, 0}, {10, 10}, 4}},
        {"4_1_1004", {{8, 1}, {4.5f, 3}, 3}},       {"4_1_1005", {{5.3f, 1}, {10.6f, 3}, 3.5f}},
        {"4_1_1006", {{3.5f, 2.5f}, {7, 5}, 2}},
    };
    auto known = areas.find(skillId);
    if (known == areas.end()) return {};
    DangerousAreaInfo area = known->second;
    // Only the offset needs mirroring, since the box is even about its centre. An offset of 4 for
    // a caster at 10 with negative facing gives a centre of 6.
    area.Position.x *= Sign(caster.Facing());
    area.Position += caster.Position();
    return area;
}

void DangerousArea::OnCastSkill(int casterId, const std::string& skillId) {
    Guard(LogLevel::Error, [&] {
        // IsActiveSkill raises for what is no skill's id, hence the Guard around it all. The
        // target is checked first, so casts of others never get that far.
        if (!absAction->IsTarget(casterId) || !AITools::IsActiveSkill(skillId)) return;
        auto area = GetSkillHitBoxInfo(skillId, absAction->body.entity->entityWorld->GetEntity(casterId));
        if (!area) return;
        // A second cast of the same skill adds a second box with its own time, and the event is
        // raised again though the first still lasts.
        skillHitBoxInfos.push_back(*area);
        newDangerousArea();
    });
}

void DangerousArea::Update(float deltaTime) {
    for (DangerousAreaInfo& area : skillHitBoxInfos) area.t += deltaTime;
    // The event belongs to the step in which the last box goes. Without `anyEnded` it would be
    // raised in every step that finds the list empty.
    bool anyEnded = std::erase_if(skillHitBoxInfos, std::mem_fn(&DangerousAreaInfo::IsFinish)) > 0;
    if (anyEnded && skillHitBoxInfos.empty()) noDangerousArea();
}

bool DangerousArea::HasDangerousAreaBefore() const {
    if (skillHitBoxInfos.empty()) return false;
    AIBody target = absAction->Target();
    if (!target) return false;
    float x = absAction->body.Position().x;
    float distance = std::abs(x - target.Position().x);
    // Distances carry no sign, so the side on which a box lies plays no part. With the fighter at
    // 0 and the target at 5, a box from 3 to 9 counts, as its far edge is 9 away; one from 1 to 4
    // doesn't.
    return std::ranges::any_of(skillHitBoxInfos, [&](const DangerousAreaInfo& area) {
        return distance <= std::abs(x - area.Left()) || distance <= std::abs(x - area.Right());
    });
}

bool DangerousArea::IsInDangerousArea() const {
    float x = absAction->body.Position().x;
    return std::ranges::any_of(skillHitBoxInfos,
                               [x](const DangerousAreaInfo& area) { return area.Left() <= x && x <= area.Right(); });
}

// For the awake list: in the other its areas never run out.
struct AreaCondition : AbsCondition {
    using AbsCondition::AbsCondition;
    void OnExecuteOutOfAction(float deltaTime) override { dangerousArea->Update(deltaTime); }
    const Ref<DangerousArea> dangerousArea = Make<DangerousArea>(absAction);
};

struct DangerousAreaBeforeCondition : AreaCondition {
    using AreaCondition::AreaCondition;
    // With `reverse` it also holds when there is no box or no target.
    bool IsMeetCondition() override { return Reversible(dangerousArea->HasDangerousAreaBefore()); }
};

struct InDangerousAreaCondition : AreaCondition {
    using AreaCondition::AreaCondition;
    bool IsMeetCondition() override { return Reversible(dangerousArea->IsInDangerousArea()); }
};

// Remembers an ending and not a state: it doesn't hold merely because no box is there, but only
// after the last one has run out.
struct FinishAllDangerousAreaCondition : AreaCondition {
    FinishAllDangerousAreaCondition(const Ref<AbsAction>& action, const Ref<ConditionConfig>& config)
        : AreaCondition(action, config) {
        dangerousArea->ListenOnFinishAllDangerousArea({this, [this] { flag = true; }});
        dangerousArea->ListenOnHasNewDangerousArea({this, [this] { flag = false; }});
    }
    // Endings from before this moment don't count.
    void OnChangeToAwake() override { flag = false; }
    bool IsMeetCondition() override { return flag; }
    bool flag = false;
};

const ConditionClasses classes{
    ConditionClasses::Of<DangerousAreaBeforeCondition>(ConditionType::DANGEROUS_AREA_BEFORE),
    ConditionClasses::Of<InDangerousAreaCondition>(ConditionType::IN_DANGEROUS_AREA),
    ConditionClasses::Of<FinishAllDangerousAreaCondition>(ConditionType::FINISH_ALL_DANGEROUS_AREA),
};

}

}
