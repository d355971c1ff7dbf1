#pragma once
#include "engine/render/render.h"

namespace engine {

// Something small that hangs on a sheet and sways in the wind: a lantern in a tree. It repeats with the sheet.
struct Hanging {
    RECORD(Hanging)
    FIELD(Vector2, place);  // of the upper end of its string, in world units from the sheet's left bottom corner
    FIELD(float, scale) = 1;
};

// A large picture, and the pieces of it that show, in its pixels from the left top. Nothing is drawn where it is clear,
// and what is solid hides what lies behind without being mixed with it.
class Sheet : public Asset {
    RECORD(Sheet, Asset)
    FIELD(std::string, page);
    FIELD(std::vector<Rect>, solid);
    FIELD(std::vector<Rect>, soft);
    Ref<Texture> texture;
    float solidRows = 0;  // from the lower edge up, as far as solid pieces lie side by side without a gap
    void FindSolidRows();
};

// A sheet of a place. It repeats without end and passes at its own speed behind the fighters, whom the camera follows.
class Backdrop : public Renderer {
    RECORD(Backdrop, Renderer)
    FIELD(Ref<Sheet>, sheet);
    FIELD(float, speed) = 1;   // 1: moves with the ground; 0: fills the picture and stands still, as a sky does
    FIELD(float, aside) = 0;   // a sky is moved by this part of the picture's width, as far as it reaches
    FIELD(float, bottom) = 0;  // of the sheet, over the floor
    FIELD(float, pixelsPerUnit) = 100;
    FIELD(Vector2, eye) = {6.4f, 1.4f};  // where the camera sees the sheets lie over each other as they were drawn

    FIELD(std::vector<Hanging>, hangings);
    FIELD(Ref<Atlas>, atlas);
    FIELD(std::string, sprite);  // what hangs there
    FIELD(float, wind) = 3;      // degrees to either side
    float windSpeed = 1;         // 0: what hangs there stands still

    void Draw(Canvas& canvas) override;

private:
    struct Rows {
        float from, to;  // heights in the world
    };
    Vector2 CornerSeenFrom(Vector2 center) const;
    Rows HiddenRows(Vector2 seenFrom) const;
    std::vector<Rows> RowsSeen(const Bounds& view, float pixel) const;
    void DrawSky(Canvas& canvas, const Bounds& view, const Rect& seen) const;
    void DrawSheet(Canvas& canvas, Vector2 corner, float pixel, const Rect& seen) const;
    void DrawBeyond(Canvas& canvas, const Rect& place, const Rect& seen) const;
    void DrawHangings(Canvas& canvas, Vector2 corner, int copy) const;
    double drawnAt = 0;
    float swayed = 0;  // seconds
};

// Keeps its object in the middle of what the main camera shows: for dust, leaves and rain, which are everywhere.
class ViewFollower : public Component {
    RECORD(ViewFollower, Component)
protected:
    void OnEnable() override { OnLateFrame(); }
    void OnLateFrame() override;
};

extern template const Type* TypeOf<Ref<Sheet>>();

}
