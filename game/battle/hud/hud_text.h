#pragma once
#include "engine/ui/widgets.h"
#include "game/battle/terms/hud_config.h"
#include <deque>

namespace battle {

// Sends out texts that rise and fade, one in a frame. Those that follow closely are stacked. HUDContainerView keeps all
// emitters' texts apart.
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

    int Add(std::string text, const HUDTextInfo& style);  // returns its id, which is never 0
    int Add(float number, const HUDTextInfo& style);      // a gain with "+", a loss without a sign
    // What has been added or changed a moment ago can say something else. It then jumps.
    bool IsFresh(int id) const;
    void Change(int id, std::string text, const HUDTextInfo& style);
    bool isVisible() const { return !mList.empty(); }
    void Clear();  // also those that wait

    struct Entry {
        int id = 0;
        Ref<Label> label;
        Vector3 startOffset;
        float restsAt = 0;  // its height in the end
        float age = 0;
        float sinceChange = 0;
        float opacity = 1;
        Vector3 place;     // where it would stand alone
        float raised = 0;  // above that, for the sake of others
    };
    std::deque<Entry> mList;  // the oldest first

protected:
    void OnFrame() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    struct EntryParameters {
        int id = 0;
        std::string text;
        HUDTextInfo hudInfo;
    };
    std::string InFormat(std::string text) const;
    void Start(const EntryParameters& wanted);
    void Write(Entry& entry, const EntryParameters& wanted) const;
    void Animate(Entry& entry) const;
    Ref<Label> TakeLabel();
    Vector3 NextStart(float fontSize) const;
    bool HasJustSaid(const std::string& text) const;
    void Retire(const Entry& entry);

    std::deque<EntryParameters> queuedEntry;
    std::vector<Ref<Label>> mUnused;
    int counter = 0, lastId = 0;
};

}
