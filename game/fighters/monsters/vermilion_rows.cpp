// The Vermilion Empress writes in rows, and turns to stone.
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "game/battle/battle_utils.h"
#include "game/battle/effects/effect_pool.h"
#include "game/fighters/monsters/bursts.h"
#include "game/fighters/monsters/marked_hitboxes.h"

namespace battle {

namespace {

using StandbyTrajectory = Monster2000001Skill1_1::CustomTrajectory;

// ---- Stone

// The delays are in the time of her animation.
struct StoneGuardInfo {
    RECORD(StoneGuardInfo)
    FIELD(float, delayTransform) = 0;
    FIELD(float, delayDetransform) = 0;
    FIELD(std::string, breakAnimName);  // not read: the statue breaks with the clip that bears the skill's name
    FIELD(float, delayPlayBreakAnim) = 0;
    FIELD(int, frameAnimDetransform) = 0;
};

// A statue, the effect marked VfxNotAutoSpawn, stands in her place until it breaks.
class Monster2000001DefSkill : public SkillWith<DefaultMeleeSkill, StoneGuardInfo> {
public:
    using SkillWith::SkillWith;

private:
    // The statue is known by two things: its frame bears a mark and the effect has a skeletal
    // player. Other effects pass through untouched.
    void OnVfxPlayed(const Ref<EventFrame>& fromEventFrame, int, const Ref<GameObject>& vfx) override {
        auto player = vfx->GetBelow<SkeletalPlayer>();
        if (!player || !FirstMarkOf(*fromEventFrame)) return;
        statue = PlayedVfx();
        const auto own = character->SceneObject()->GetBelow<Surface>(true);
        // Gives the statue's surfaces her own draw order, so it is sorted among the other figures
        // just as she was.
        for (auto& surface : vfx->AllBelow<Surface>(true)) surface->drawOrder = own->drawOrder;
        // From its pool it comes as broken as it went.
        if (!player->startAnimation.empty()) player->Set(player->startAnimation, player->startLoop);
    }

    // The delays are tested separately, so one long update can pass several. Breaking comes first
    // and the return last, which leaves her visible even if everything falls due at once.
    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        if (HasPassed(info.delayPlayBreakAnim) && Once(playedBreak)) BreakStatue();
        if (HasPassed(info.delayTransform) && Once(isTransformed)) {
            character->TurnVisibility(false);
            character->PauseAnimation();
        }
        // Tests the flag without setting it. ForceDetransform claims it through Once and would do
        // nothing if it were set here already.
        if (HasPassed(info.delayDetransform) && !isDetransformed) {
            ForceDetransform();
            // Happens when the stone runs its course. A return through OnEnd makes her visible but
            // leaves her animation at its frame.
            character->JumpToFrame(info.frameAnimDetransform);
        }
    }

    // Covers a skill that ends while she is hidden. After a normal return the flag is set and the
    // call does nothing.
    void OnEnd() override { ForceDetransform(); }

    // An interrupted skill passes no further delay, so her return is then left to OnEnd. A delay
    // of 1 at a time scale of 2 passes at 0.5.
    bool HasPassed(float delay) const { return !IsInterrupted() && Elapsed() >= delay / scaleTime; }

    void BreakStatue() {
        // The statue may not have been played, or may have stopped showing already; a skill
        // without an animation name has no clip to break it with.
        if (!statue || !statue->IsShowing() || breakAnimName.empty()) return;
        statue->object->GetBelow<SkeletalPlayer>()->Set(breakAnimName, false);
    }

    void ForceDetransform() {
        if (!character || !Once(isDetransformed)) return;
        character->TurnVisibility(true);
        // Sets her running at the skill's speed again after the pause in OnUpdate.
        character->SetAnimationSpeed(scaleTime);
    }

    const float scaleTime = skillConfig->TimeScale();
    const std::string breakAnimName = skillConfig->animationName;
    Ref<LentEffect> statue;
    bool playedBreak = false, isTransformed = false, isDetransformed = false;
};

// ---- Rows

ENUM(RowSpawnMode, Instant = 0, LeftToRight, RightToLeft, CenterToSide, SideToCenter)
ENUM(PickingMode, Random = 0, RandomInList, Sequential)

struct InfoElement : Object {
    RECORD(InfoElement)
};

// Evenly spaced projectiles.
struct Pack : InfoElement {
    RECORD(Pack, InfoElement)
    FIELD(int, projectileCount) = 0;
    FIELD(float, gapBetweenProjectile) = 0;

    // From the first projectile to the last: 4 with a gap of 0.5 are 1.5 wide, and a single one
    // has no width.
    float Width() const { return gapBetweenProjectile * float(projectileCount - 1); }
};

// A line of packs.
struct Row : InfoElement {
    RECORD(Row, InfoElement)
    FIELD(int, packCount) = 0;
    // Between the last projectile of one pack and the first of the next.
    FIELD(float, gapBetweenPack) = 0;
    FIELD(RowSpawnMode, spawnMode) = RowSpawnMode::Instant;
    // Time from the first announcement in the row to the last, spread by distance and not by
    // number. Instant ignores it.
    FIELD(float, spawnDuration) = 0;
    FIELD(PickingMode, packPickingMode) = PickingMode::Random;
    FIELD(std::string, packList);
};

// One row after another. Waves run side by side.
struct Wave : InfoElement {
    RECORD(Wave, InfoElement)
    FIELD(float, startupTime) = 0;
    FIELD(Vector2, center);  // from the caster, whichever way he faces
    FIELD(Vector2, size);    // over which the centre is drawn
    FIELD(int, randomStep) = 1;
    // Rows the wave spawns in all; with 0 it does nothing.
    FIELD(int, rowCount) = 0;
    FIELD(float, interval) = 0;
    FIELD(PickingMode, rowPickingMode) = PickingMode::Random;
    FIELD(std::string, rowList);
    FIELD(float, delaySpawnProjectile) = 0;   // from its announcement
    FIELD(float, delayLaunchProjectile) = 0;  // for which a shot waits in its place
    FIELD(bool, isShowGizmos) = false;
    // From 0, among the Startup effects in the order in which they were added. One out of range
    // throws when a projectile is announced.
    FIELD(int, startupFrameIndex) = 0;
};

struct RowsInfo {
    RECORD(RowsInfo)
    FIELD(std::vector<Ref<InfoElement>>, packs);
    FIELD(std::vector<Ref<InfoElement>>, rows);
    FIELD(std::vector<Ref<InfoElement>>, waves);
};

// Random draws from all the elements and ignores the list; the other modes go through the list,
// whose numbers are positions in elements. Sequential wraps round: with three listed, turn 4 takes
// the one at place 1. The max keeps an empty list from a division by zero, and the lookup after it
// then throws.
template <class Kind>
Ref<Kind> Pick(const std::vector<Ref<InfoElement>>& elements, PickingMode mode, const std::string& list, int turn) {
    auto draw = [](const auto& among) { return BattleUtils::RandomRangeInteger(0, int(among.size())); };
    if (mode == PickingMode::Random) return Cast<Kind>(elements.at(draw(elements)));
    std::vector<int> listed = IndicesIn(list);
    int place = mode == PickingMode::RandomInList ? draw(listed) : turn % std::max(int(listed.size()), 1);
    return Cast<Kind>(elements.at(listed.at(place)));
}

// How a row's projectiles come one after another.
struct RowTempData {
    // The sweep starts at the anchor and is complete at spawnLength from it. In reverse it starts
    // at that distance and ends at the anchor.
    float anchorSpawn = 0, spawnLength = 0;
    bool reversedSpawn = false;

    static RowTempData Of(const Row& row, float centerX, float width) {
        switch (row.spawnMode) {
            case RowSpawnMode::LeftToRight: return {centerX - width / 2, width};
            case RowSpawnMode::RightToLeft: return {centerX + width / 2, width};
            case RowSpawnMode::CenterToSide: return {centerX, width / 2};
            case RowSpawnMode::SideToCenter: return {centerX, width / 2, true};
            default: return {};
        }
    }

    float ShareAt(float x) const {
        // A length of zero means Instant or a row without width, and skips the division. For
        // CenterToSide over a width of 6, a projectile 1.5 from the centre has a share of 0.5.
        float share = spawnLength == 0 ? 0 : std::abs(x - anchorSpawn) / spawnLength;
        return reversedSpawn ? 1 - share : share;
    }
};

// Its patterns: the last Damage frame, shot or hitbox, and the marked effects. Startup ones announce a projectile, the
// Normal one marks it, and the Break one follows a hitbox.
class Monster2000001Skill1 : public SkillWith<MarkedHitboxSkill, RowsInfo> {
public:
    // Gives each wave a spawner of its own, with startupTime as the first wait, so the waves'
    // clocks don't disturb one another.
    explicit Monster2000001Skill1(const Dependencies& dependencies) : SkillWith(dependencies) {
        for (const Ref<InfoElement>& element : info.waves) {
            auto wave = Cast<Wave>(element);
            spawners.push_back({wave, wave->startupTime});
        }
    }

    void AddEventFrame(const Ref<EventFrame>& eventFrame) override {
        auto mark = FirstMarkOf(*eventFrame);
        if (eventFrame->Type() == EventType::Damage) damageEventFrame = eventFrame;
        else if (mark == VfxType::Break) vfxBreakEventFrame = eventFrame;
        else if (mark == VfxType::Startup) vfxStartupEventFrame.push_back(eventFrame);
        else if (mark == VfxType::Normal) vfxEventFrame = eventFrame;
        else SkillWith::AddEventFrame(eventFrame);
    }

private:
    struct Spawner {
        Ref<Wave> wave;
        float intervalTime = 0;
        // Rows begun so far, which is also the turn that a Sequential pick uses.
        int rowCount = 0;
        float elapsed = 0;
    };

    void OnUpdate(float dt) override {
        SkillWith::OnUpdate(dt);
        for (Spawner& spawner : spawners) Advance(spawner, dt);
    }

    void Advance(Spawner& spawner, float dt) {
        const Wave& wave = *spawner.wave;
        spawner.elapsed += dt;
        spawner.intervalTime -= dt;
        // Done, or still waiting. At most one row comes in an update, and the interval is set anew
        // rather than added to, so time overrun is not made up.
        if (spawner.rowCount >= wave.rowCount || spawner.intervalTime > 0) return;
        spawner.intervalTime = wave.interval;
        float x = SkillUtils::RandomAmplitude(wave.center.x, wave.size.x, wave.randomStep);
        float y = SkillUtils::RandomAmplitude(wave.center.y, wave.size.y, wave.randomStep);
        // The old count is passed as the turn, so the first row has turn 0. It goes up whatever
        // the picking mode, which is what brings the wave to its end.
        if (auto row = Pick<Row>(info.rows, wave.rowPickingMode, wave.rowList, spawner.rowCount++))
            SpawnRow(spawner, *row, {x, y});
    }

    // Lays the packs end to end, then centres the whole. Two packs of 3 with gap 1, set 2 apart,
    // give places 0 1 2 and 4 5 6 and a width of 6, so around a centre at 0 they run from -3 to 3.
    // The width must be complete before any place can be centred or timed, hence the two passes.
    void SpawnRow(const Spawner& spawner, const Row& row, Vector2 center) {
        std::vector<float> places;  // from the row's left end
        float width = 0;
        for (int i = 0; i < row.packCount; ++i) {
            auto pack = Pick<Pack>(info.packs, row.packPickingMode, row.packList, i);
            if (i > 0) width += row.gapBetweenPack;
            for (int j = 0; j < pack->projectileCount; ++j)
                places.push_back(width + pack->gapBetweenProjectile * float(j));
            width += pack->Width();
        }
        auto sweep = RowTempData::Of(row, center.x, width);
        for (float place : places) {
            float x = center.x + place - width / 2;
            // Adds the share of the sweep to the wave's clock: halfway along a LeftToRight row
            // that lasts 2, the announcement comes 1 later.
            SpawnProjectile(*spawner.wave, {x, center.y}, spawner.elapsed + row.spawnDuration * sweep.ShareAt(x));
        }
    }

    void SpawnProjectile(const Wave& wave, Vector2 offset, float announced) {
        Vector3 place = character->Position() + offset;
        float time = announced + wave.delaySpawnProjectile;
        Ref<EventFrame> hitbox;
        // The same row logic serves both kinds of pattern. For a shot, hitbox stays null and the
        // marking effect is played without one.
        if (damageEventFrame->meleeDamage) hitbox = ScheduleHitbox(damageEventFrame, time, place);
        else ScheduleShot(offset, time, wave.delayLaunchProjectile);
        SpawnVfx(vfxStartupEventFrame.at(wave.startupFrameIndex), announced, place);
        SpawnVfx(vfxEventFrame, time, place, hitbox);
    }

    void ScheduleShot(Vector2 offset, float time, float wait) {
        auto shot = EventFrame::CloneFromOtherDamageWithRangerProjectile(damageEventFrame);
        shot->damage->SetSpawnPosition(offset);
        shot->SetFrame(time);
        // Remembered under the clone's address until the projectile exists, since its trajectory
        // can't be replaced before that.
        mappingProjectileDelayLaunch[shot.Raw()] = wait;
        // Passed to the base class, because this class's own AddEventFrame would take the clone
        // for a new damage pattern and not schedule it.
        SkillWith::AddEventFrame(shot);
    }

    void OnProjectileCreated(const Ref<Projectile>& projectile, const Ref<Entity>&) override {
        // Takes the entry out as it reads it. A wait of 0 leaves the projectile the trajectory it
        // was created with.
        auto wait = mappingProjectileDelayLaunch.extract(SkillUtils::GetEventFrameOfProjectile(projectile).Raw());
        if (wait && wait.mapped() > 0) projectile->SetTrajectory(Make<StandbyTrajectory>(wait.mapped()));
    }

    void OnMarkedHitboxEnded(Vector3 hitboxPlace, Vector3) override { SpawnVfx(vfxBreakEventFrame, 0, hitboxPlace); }
    // The offset is not mirrored, so shots appear at the same place as the effects, which
    // SpawnProjectile puts at her position plus the offset.
    bool UseCharacterFacingDirectionForCalculatingProjectileSpawnPosition() override { return false; }

    Ref<EventFrame> damageEventFrame, vfxEventFrame, vfxBreakEventFrame;
    std::vector<Ref<EventFrame>> vfxStartupEventFrame;
    std::vector<Spawner> spawners;
    std::map<const EventFrame*, float> mappingProjectileDelayLaunch;
};

}

static Registered<InfoElement, Pack, Row, Wave> elements(dataNamespace);
static const SkillClasses<Monster2000001DefSkill, Monster2000001Skill1> classes;

}
