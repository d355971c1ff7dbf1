#pragma once
#include "game/fighters/generic/skill_parts.h"

namespace battle {

struct VolleyInfo {
    RECORD(VolleyInfo)
    FIELD(std::vector<int>, numberOfProjectile);  // from, and up to but without
    FIELD(std::vector<int>, frame);               // of each launch: from, and up to but without
    FIELD(std::vector<Vector2>, velocity);        // two corners, for a caster facing right
    FIELD(Vector2, centerOffset);                 // y is the height from which they fall
    FIELD(float, amplitude) = 0;                  // the width of the band
    FIELD(int, density) = 0;                      // the columns of the band
};

// Copies of the first shot rain on a band around a pivot, on every column before any is hit twice.
class Character2Skill5 : public SkillWith<DefaultRangerSkill, VolleyInfo> {
public:
    using SkillWith::SkillWith;

    void AddEventFrame(const Ref<EventFrame>& eventFrame) override;
    void OnCast(const Ref<Character>& caster) override;
    bool IsInterruptibleWhileChanneling() const override { return true; }

    static std::vector<float> Random(float center, float width, int count);  // the columns, from edge to edge

protected:
    virtual Vector2 CenterPivot() { return character->Position(); }
    bool UseCharacterFacingDirectionForCalculatingProjectileVelocity() override { return false; }  // the copies' do
    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>& entity) override;

private:
    struct Copy {
        Ref<EventFrame> ef;
        Vector2 position;
    };

    void ScheduleCopy();
    float DrawColumn();
    Vector2 RandomPosition(Vector2 velocity);

    Ref<EventFrame> sampleEventFrame;
    std::vector<Copy> copies;
    std::vector<float> pos, posToFill;
};

}
