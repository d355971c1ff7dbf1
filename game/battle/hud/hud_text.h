#pragma once
#include "engine/ui/widgets.h"
#include "game/battle/terms/hud_config.h"
#include <deque>

namespace battle {

// Sends out texts that rise and fade, one in a frame. Those that follow closely are stacked, also over those of
// fighters who stand together. They keep off fighters' names where there is room; else the name gives way. Of two that
// meet the newer is read. What stands along the screen's upper edge stops them, each below the one before it.
class HUDText : public Component {
    RECORD(HUDText, Component)
    FIELD(int, depth) = 10;
    FIELD(Ref<Font>, font);
    FIELD(bool, italic) = false;
    FIELD(std::string, textFormat);  // {0} is the text
    FIELD(float, duration) = 1;
    FIELD(float, delayBetweenEntry) = 0.15f;
    FIELD(float, delayBetweenSame) = 0;  // what has just been said isn't said again
    FIELD(Vector3, shiftOffset);
    FIELD(Vector3, maxRandomStartOffset) = Vector3(30, 10, 0);
    // Over a text's age, as a part of the duration.
    FIELD(Curve, offsetCurve) = Curve{{{0, 0}, {3, 40}}};
    FIELD(float, maxOffsetValue) = 1;
    FIELD(Curve, alphaCurve) = Curve{{{1, 1}, {3, 0}}};
    FIELD(Curve, scaleCurve) = Curve{{{0, 0}, {0.25f, 1}}};
    FIELD(float, maxScaleValue) = 1;

    void Add(std::string text, const HUDTextInfo& style);
    void Add(float number, const HUDTextInfo& style);  // a gain with "+", a loss without a sign
    bool isVisible() const { return !mList.empty(); }
    void Clear();  // also those that wait

    static void KeepOff(const Ref<Label>& name);     // for as long as it is shown
    static void KeepBelow(const Ref<Widget>& part);  // of the upper edge, likewise
    static bool IsCrossed(Label& name);              // by one that had no other way

protected:
    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Entry {
        Ref<Label> label;
        float time = 0;
        Vector3 startOffset;
        float opacity = 1;
        float aside = 0;    // where a second stack begins; 0 in the first
        Vector3 start;      // in the world
        float lowered = 0;  // below where it would have risen to
        float lowest = -INFINITY;
    };
    struct EntryParameters {
        std::string text;
        HUDTextInfo hudInfo;
    };
    void Start(const EntryParameters& wanted);
    Ref<Label> TakeLabel();
    bool HasNeighbours() const;
    std::pair<Vector3, float> NextStart(Label& label) const;  // and its stack's `aside`
    float BesideFirstStack() const;
    bool HasJustSaid(const std::string& text) const;
    void RiseOverNames(Entry& entry) const;
    void StepAside(Entry& entry);
    void Animate(Entry& entry, float highest) const;
    float Room(const Entry& entry, float highest) const;
    void FadeCovered();
    Vector3 UpperCorner(float side) const;
    float Highest() const;
    void Retire(const Entry& entry);

    std::deque<EntryParameters> queuedEntry;
    std::deque<Entry> mList;  // the oldest first
    std::vector<Ref<Label>> mUnused;
    int counter = 0;
};

}
