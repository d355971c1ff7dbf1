#pragma once
#include "engine/render/smooth_motion.h"

namespace battle {
using namespace engine;

// Those who walk stand in three rows behind the hero, and in each row beside one another, so that a crowd is no heap.
// Only the picture shows it; the battle has them where they were.
class PlaceInCrowd : public Component {
    RECORD(PlaceInCrowd, Component)

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    float Shown() const { return gameObject->Position().x + shift; }
    float Crush() const;
    Ref<SmoothMotion> motion;
    std::size_t row = 0;
    float shift = 0;
};

}
