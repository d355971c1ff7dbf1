#pragma once
#include "engine/touch.h"

namespace engine {

ENUM(ListOrder, ByPlace = 0, ByName)
ENUM(ListAlign, Start = 0, Center, End)

// Places its children one beside another, each with the room that it needs, in rows of so many columns.
class Table : public Component { RECORD(Table, Component)
    FIELD(int, columns) = 0;                                     // 0: all in one row
    FIELD(Vector2, padding);                                     // around each child
    FIELD(ListOrder, order) = ListOrder::ByPlace;
    FIELD(ListAlign, align) = ListAlign::Start;                  // of the whole around the table's place, left to right
    FIELD(ListAlign, alignRows) = ListAlign::Start;              // the same from top to bottom
    FIELD(bool, automatic) = true;                               // after it was switched on and when its children change
    FIELD(bool, slide) = false;                                  // children glide to new places
    CallbackList<> onReposition;

    void Reposition();                                           // now
    void RepositionLater() { due = true; }                       // before it is drawn
    std::vector<Ref<GameObject>> Cells() const;                  // the children that take room, in order
protected:
    virtual void Place();
    void Put(const Ref<GameObject>& cell, Vector2 place);
    void OnEnable() override { due = true; }
private:
    friend struct Interface;
    bool due = false;
    std::size_t cells = 0;
};

// A table whose cells all have the same size.
class Grid : public Table { RECORD(Grid, Table)
    FIELD(Vector2, cell) = Vector2{100, 100};
    FIELD(bool, downFirst) = false;                              // fills columns instead of rows; `columns` then counts the cells of one
protected:
    void Place() override;
};

ENUM(ScrollMovement, Vertical = 0, Horizontal, Both)

// Lets the content of the panel on its object be dragged along.
class ScrollView : public Component { RECORD(ScrollView, Component)
    FIELD(ScrollMovement, movement) = ScrollMovement::Vertical;
    FIELD(Ref<ScrollBar>, verticalBar);
    FIELD(Ref<ScrollBar>, horizontalBar);
    FIELD(bool, isManualDisableScroll) = false;                  // the player's fingers don't move it
    FIELD(bool, hideUnneededBars) = true;
    CallbackList<> onMoved;                                      // at each movement, also several in one frame

    void ResetPosition();                                        // back to the start at once
    Vector2 Offset() const;                                      // by how much it was moved from its first place
    void SetOffset(Vector2 to);
    void MoveBy(Vector2 by);
    void RestrictWithinBounds(bool instant = true);
    void StopSpring();
    void ScrollTo(const Ref<GameObject>& cell);                  // until it is seen
    void Press(bool down);                                       // as by a finger
    void Drag(Vector2 by);
    void UpdateBars();
    bool ShouldMove();                                           // the content is larger than the region
    Rect Content() const;                                        // in the panel's space
protected:
    void OnCreate() override;
    void OnLateFrame() override;
private:
    Vector2 Outside() const;                                     // what must be added to lie within the bounds
    void BarMoved();
    Ref<Panel> panel;
    Vector3 first;
    Vector2 speed, springTo;
    bool pressed = false, springing = false, updatingBars = false;
};

// Lets a drag that begins on this object move the list around it, while a tap still clicks.
class DragScroll : public Component { RECORD(DragScroll, Component)
    FIELD(Ref<ScrollView>, scrollView);                          // none: the nearest one above
protected:
    void OnCreate() override;
private:
    void Pressed(Ref<GameObject>, bool down);
    void Dragged(Ref<GameObject>, Vector2 by);
    void Scrolled(Ref<GameObject>, float steps);
    Ref<ScrollView> View();
};

ENUM(ScrollDirection, LEFT = 0, RIGHT, TOP, BOTTOM, NONE)

// Shows a long list with a ring of few rows: one that leaves the view on one side comes back on the other with a new record.
class RowRecycler : public Component { RECORD(RowRecycler, Component)
    FIELD(int, itemSize) = 100;                                  // from row to row
    ScrollDirection lock = ScrollDirection::NONE;

    void SortAndWrap();                                          // takes its children as rows, from top to bottom
    const std::vector<Ref<GameObject>>& Rows() const { return rows; }
    Ref<ScrollView> GetScrollView();

protected:
    virtual bool CheckUpdateItem(int index, ScrollDirection direction);          // may the row at this place of the ring move there?
    virtual void UpdateItem(const Ref<GameObject>& row, int index, ScrollDirection direction);
    void OnStart() override;
    void Wrap();
private:
    std::vector<Ref<GameObject>> rows;
    Ref<ScrollView> view;
};

}
