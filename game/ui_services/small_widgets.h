#pragma once
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"

namespace ui_services {
using namespace engine;

// ---- Fitting the screen. Each takes the value of the nearest shape when it starts, and when the window's changes.

class ScreenFitting : public Component {
    RECORD(ScreenFitting, Component)
    virtual void ExecuteScale() = 0;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    float aspect = 0;
};

class CustomCameraSizeWithScreen : public ScreenFitting {
    RECORD(CustomCameraSizeWithScreen, ScreenFitting)
    FIELD(float, screen5_3) = 1;
    FIELD(float, screen16_10) = 1;
    FIELD(float, screen3_2) = 1;
    FIELD(float, screen4_3) = 1;
    FIELD(float, screen16_9) = 1;
    FIELD(float, screen17_10) = 1;
    FIELD(float, screen37_18) = 1;
    void ExecuteScale() override;
};

class CustomScaleWithScreen : public ScreenFitting {
    RECORD(CustomScaleWithScreen, ScreenFitting)
    FIELD(float, screen5_3) = 1;
    FIELD(float, screen16_10) = 1;
    FIELD(float, screen3_2) = 1;
    FIELD(float, screen4_3) = 1;
    FIELD(float, screen16_9) = 1;
    FIELD(float, screen17_10) = 1;
    FIELD(float, screen37_18) = 1;
    FIELD(float, screen39_18) = 1;
    void ExecuteScale() override;
};

class CustomPositionWithScreenSize : public ScreenFitting {
    RECORD(CustomPositionWithScreenSize, ScreenFitting)
    FIELD(Vector3, screen5_3);
    FIELD(Vector3, screen16_10);
    FIELD(Vector3, screen3_2);
    FIELD(Vector3, screen4_3);
    FIELD(Vector3, screen16_9);
    FIELD(Vector3, screen17_10);
    FIELD(Vector3, screen37_18);
    FIELD(Vector3, screen39_18);
    void ExecuteScale() override;
};

// The size of its label in each language; one below 1 leaves the label alone.
class CustomFontSize : public Component {
    RECORD(CustomFontSize, Component)
    FIELD(int, English) = -1;
    FIELD(int, Russian) = -1;
    FIELD(int, Portuguese) = -1;
    FIELD(int, Vietnamese) = -1;
    FIELD(int, German) = -1;
    FIELD(int, Spanish) = -1;
    FIELD(int, French) = -1;
    FIELD(int, Italian) = -1;
    FIELD(int, Japanese) = -1;
    FIELD(int, Indonesian) = -1;
    FIELD(int, Thai) = -1;
    FIELD(int, Korean) = -1;
    FIELD(int, Filipino) = -1;
    FIELD(int, ChineseSimplified) = -1;
    FIELD(int, ChineseTraditional) = -1;
    int GetFontSize() const;

protected:
    void OnStart() override;
};

// Keeps its sprite as large as another widget.
class SpriteAnchorWidget : public Component {
    RECORD(SpriteAnchorWidget, Component)
    FIELD(Ref<Widget>, target);

protected:
    void OnFrame() override;
};

// Hands its own scale to all that is shown below it, in every fifth frame.
class ChildrenTransformScaler : public Component {
    RECORD(ChildrenTransformScaler, Component)
    void ScaleChildren();

protected:
    void OnFrame() override;

private:
    int counter = 0;
};

// Shares the width of its widget among the children that are shown, as tabs do. Where a word would shrink in its
// share, the widths follow the words, so that the letters of all stay alike.
class EvenRow : public Component {
    RECORD(EvenRow, Component)
    FIELD(int, gap) = 8;
    FIELD(int, widest) = 220;

protected:
    void OnLateFrame() override;
};

// The lines of a list, as large as the one that has to shrink most. Lines may be added at any time.
class EvenLetters : public Component {
    RECORD(EvenLetters, Component)
    FIELD(std::vector<Ref<Label>>, lines);

protected:
    void OnLateFrame() override;

private:
    std::vector<float> ownSizes;
    std::vector<std::string> evened;
};

// Lets the cells of the list below its object share the width of a line, as far as `widest`.
class EvenCells : public Component {
    RECORD(EvenCells, Component)
    FIELD(int, gap) = 8;
    FIELD(int, widest) = 250;

protected:
    void OnCreate() override;
    void OnEnable() override { Share(); }
    void OnLateFrame() override { Share(); }

private:
    void Share();
    void Widen(Ref<GameObject> cell);
    Ref<ListView> list;
    int width = 0;
};

// A grid whose cells share its widget's width.
class EvenGrid : public Grid {
    RECORD(EvenGrid, Grid)
    FIELD(int, gap) = 6;

protected:
    void Arrange(const std::vector<Ref<GameObject>>& cells) override;
    void OnLateFrame() override;

private:
    int CellWidth() { return Get<Widget>()->Width() / std::max(columns, 1); }
};

// Buttons in lines of `columns`. Those of a line share its width, so that a last one alone is as wide as the others
// together.
class ButtonTable : public Table {
    RECORD(ButtonTable, Table)
    FIELD(int, width) = 400;
    FIELD(Vector2, gap) = Vector2{8, 6};

protected:
    void Arrange(const std::vector<Ref<GameObject>>& cells) override;
};

// ---- Small pieces

// What one has, and beside it what a bonus adds.
class ProgressBarTwoColor : public Component {
    RECORD(ProgressBarTwoColor, Component)
    FIELD(Ref<Sprite>, firstMg);
    FIELD(Ref<Sprite>, secondMg);
    void UpdateBaseBar(float value);
    void UpdateBonusBar(float baseValue, float total);
};

class SetActiveObject : public Component {
    RECORD(SetActiveObject, Component)
    void SetActive() { gameObject->SetActive(true); }
};

class SetObjectActive : public SetActiveObject {
    RECORD(SetObjectActive, SetActiveObject)
    void DeActive() { gameObject->SetActive(false); }
};

class DefaultToggleValidator : public ToggleValidator {
    RECORD(DefaultToggleValidator, ToggleValidator)
};

}
