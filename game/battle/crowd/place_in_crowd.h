#pragma once
#include "engine/render/smooth_motion.h"
#include "game/battle/world/entity.h"

namespace engine {
class Surface;
}

namespace battle {
using namespace engine;

class EntityReference;
class WindUpOutline;

// A crowd is no heap: its members stand behind the hero in three rows, the small ones in front, and beside one another.
// The hero hides nobody completely, and a fighter who strikes steps forward to where the battle has him. Fighters
// behind others are seen through haze. A fighter who winds up is drawn before all others; one who has fallen, or is
// still arriving, behind them. Only the picture shows this; the battle has them where they were.
class PlaceInCrowd : public Component {
    RECORD(PlaceInCrowd, Component)

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    static std::size_t FreestRow(float height);
    static void LookRound();  // for the whole crowd
    float Seen() const { return place.x + aside.x; }
    float Crush() const;
    float OutFromBehindHero(float x);
    void StepBehindAll();
    float DepthIn(const std::string& state, bool windsUp) const;
    float Haze() const;
    void ShowHaze();
    Ref<SmoothMotion> motion;
    Ref<EntityReference> reference;
    Ref<WindUpOutline> outline;
    std::vector<Ref<Surface>> surfaces;
    std::size_t row = 0;
    float breadth = 1;
    Vector3 place;    // in this frame
    float depth = 0;  // in rows
    float haze = 0, shownHaze = 0;
    Vector3 aside;
    float side = 0;  // of the hero, on which he is seen
    bool isNew = false;
};

// A master stays where he is, behind his men, but from his wind-up to the end of his blow he too is drawn before them.
class MasterInCrowd : public Component {
    RECORD(MasterInCrowd, Component)

protected:
    void OnDisable() override;
    void OnFrame() override;

private:
    bool strikes = false;
};

}
