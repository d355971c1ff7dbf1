#pragma once
#include "engine/render/font.h"

namespace engine {

class Widget;

ENUM(Clipping, None = 0, Clip, KeepInside)  // KeepInside: scrolling stops at the edge, but what lies beyond is drawn

// Draws the widgets below it down to the next panel, lower depths first. Panels of higher depth lie above it.
class Panel : public Renderer {
    RECORD(Panel, Renderer)
    FIELD(int, depth) = 0;
    FIELD(float, alpha) = 1;  // at 0 nothing in it can be touched
    FIELD(Clipping, clipping) = Clipping::None;
    FIELD(Rect, region);               // the part it shows, in its own space
    FIELD(Vector2, clipOffset);        // moves the region; scroll views do it
    FIELD(Ref<Widget>, regionWidget);  // or: the part that this widget covers

    static Ref<Panel> Of(const Ref<GameObject>& object);       // the one that draws it
    int StartOrder() const { return depth * ordersPerDepth; }  // effects take the orders up to the next panel
    int Order() const override { return StartOrder(); }
    static constexpr int ordersPerDepth = 16;
    Rect Region() const;                          // in its own space
    float FinalAlpha() const;                     // with all panels above it
    bool Shows(const Vector3& worldPoint) const;  // inside all regions, and not faded out
    void Draw(Canvas& canvas) override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend class Widget;
    friend struct Interface;
    std::vector<Ref<Widget>> widgets;  // in order of the tree, then of their depth
    Ref<Panel> outer;
    Ref<Widget> above;  // the last one between the outer panel and this
};

ENUM(Pivot, TopLeft = 0, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
ENUM(Aspect, Free = 0, WidthLeads, HeightLeads)

// Ties one side of a widget to a place of another object or of the screen.
struct Anchor {
    RECORD(Anchor)
    FIELD(Ref<GameObject>, target);
    FIELD(float, relative) = 0;  // from its left or lower side, 0, to the other, 1
    FIELD(int, offset) = 0;
    FIELD(bool, screen) = false;  // instead of a target
    bool Used() const { return screen || target; }
};

// A rectangle on a panel. By itself it draws nothing: it holds others, takes anchors or gives a touch area its size.
// Its fields may be set at any time; what they lead to can be asked on the next line.
class Widget : public Component {
    RECORD(Widget, Component)
    FIELD(int, width) = 100;
    FIELD(int, height) = 100;
    FIELD(int, depth) = 0;
    FIELD(Pivot, pivot) = Pivot::Center;  // the point that lies at the object's place
    FIELD(Color, color);
    FIELD(float, alpha) = 1;  // fades the widgets below it too
    FIELD(Aspect, aspect) = Aspect::Free;
    FIELD(float, aspectRatio) = 1;  // width for one of height
    FIELD(Anchor, left);
    FIELD(Anchor, right);
    FIELD(Anchor, bottom);
    FIELD(Anchor, top);

    int Width();  // as texts, anchors and aspect make it
    int Height();
    void SetSize(int width, int height) {
        this->width = width;
        this->height = height;
    }
    Rect Area();               // in its own space
    float FinalAlpha() const;  // with all widgets and panels above it
    Ref<Panel> GetPanel() const;

    // Ties all four sides to those of one object. The fields tie each side by itself.
    void SetAnchor(const Ref<GameObject>& target, int left = 0, int bottom = 0, int right = 0, int top = 0);
    void ClearAnchors() { left = right = bottom = top = {}; }
    void UpdateAnchors();

    // What an object and the widgets below it cover, in the space of another object or of the world.
    static Rect BoundsOf(const Ref<GameObject>& object, const Ref<GameObject>& relativeTo = {},
                         bool withChildren = true);

protected:
    virtual void Draw(Canvas&, const Matrix& place, const Color& color);  // the colour carries the final alpha
    virtual void FitContent() {}                                          // before the size is read
    Rect Shown();                                                         // the area as the last layout left it
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

private:
    friend class Panel;
    friend struct Interface;
    Rect Target(const Anchor& anchor, const Matrix& toParent);
    Ref<Panel> panel;
    Ref<Widget> above;  // the next one among its ancestors on the same panel
};

ENUM(FillDirection, Horizontal = 0, Vertical, Radial)  // Radial: clockwise from the top

// A picture of an atlas. An unknown name shows nothing.
class Sprite : public Widget {
    RECORD(Sprite, Widget)
    FIELD(Ref<Atlas>, atlas);
    FIELD(std::string, sprite);
    FIELD(FillDirection, fillDirection) = FillDirection::Horizontal;
    FIELD(float, fillAmount) = 1;
    FIELD(float, fillStart) = 0;  // the part shown begins here
    FIELD(bool, fillInverted) = false;
    FIELD(bool, mirrored) = false;
    FIELD(Ref<Material>, material);  // none: the plain one

    const AtlasSprite* Found() const;
    void MakeNative();  // takes the picture's own size
protected:
    void Draw(Canvas& canvas, const Matrix& place, const Color& color) override;
};

// A picture of its own, which may change in every frame.
class Picture : public Widget {
    RECORD(Picture, Widget)
    FIELD(Ref<Texture>, texture);
    FIELD(Rect, part) = Rect{0, 0, 1, 1};  // of the texture, from its left lower corner
    FIELD(Ref<Material>, material);
    FIELD(bool, cover) = false;  // keeps the picture's shape and cuts off what is too much

    void MakeNative();

protected:
    void Draw(Canvas& canvas, const Matrix& place, const Color& color) override;
};

ENUM(LabelFit, Free = 0, Grow, Shrink)  // the size follows the text; the height does; the text fits the size
ENUM(LabelAlign, Automatic = 0, Left, Center, Right)  // Automatic: as the pivot lies

// A text, with the markup [b] [i] [s] [RRGGBB] [RRGGBBAA] [-].
class Label : public Widget {
    RECORD(Label, Widget)
    FIELD(std::string, text);
    FIELD(Ref<Font>, font);  // none: Font::Text()
    FIELD(float, fontSize) = 26;
    FIELD(bool, bold) = false;
    FIELD(bool, italic) = false;
    FIELD(bool, literal) = false;  // brackets are shown as they are, for names typed by players
    FIELD(LabelFit, fit) = LabelFit::Free;
    FIELD(LabelAlign, align) = LabelAlign::Automatic;
    FIELD(float, letterSpacing) = 0;
    FIELD(float, lineSpacing) = 0;
    FIELD(float, outline) = 0;
    FIELD(Color, outlineColor) = Color{0, 0, 0, 1};
    FIELD(Vector2, shadow);
    FIELD(Color, shadowColor) = Color{0, 0, 0, 0.5f};
    FIELD(Color, gradientTop);
    FIELD(Color, gradientBottom);

    const TextLayout& Layout();
    static void LayOutAnew();       // after fonts have changed
    int charactersShown = INT_MAX;  // typewriters count it up
protected:
    void Draw(Canvas& canvas, const Matrix& place, const Color& color) override;
    void FitContent() override;

private:
    TextStyle Style() const;
    std::string laidOut;
    TextStyle laidOutStyle;
    TextLayout layout;
    int fonts = -1;
};

// Shows the text of the label on its object letter by letter.
class Typewriter : public Component {
    RECORD(Typewriter, Component)
    FIELD(float, charactersPerSecond) = 40;
    CallbackList<> onFinished;

    void Restart();
    void Finish();  // shows all at once; the end is told inside this call
    bool Running() const { return running; }

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    float shown = 0;
    bool running = false;
};

// Keeps an object of the interface over one of the world, seen through the cameras of both.
class FollowTarget : public Component {
    RECORD(FollowTarget, Component)
    FIELD(Ref<GameObject>, target);
    FIELD(Vector3, offset);  // from the target, in the world
    void Follow();

protected:
    void OnEnable() override { Follow(); }
    void OnLateFrame() override { Follow(); }
};

extern template const Type* TypeOf<Widget>();
extern template const Type* TypeOf<Ref<Widget>>();
extern template const Type* TypeOf<Sprite>();
extern template const Type* TypeOf<Ref<Sprite>>();
extern template const Type* TypeOf<Label>();
extern template const Type* TypeOf<Ref<Label>>();
extern template const Type* TypeOf<Panel>();

}
