#pragma once
#include "engine/ui/widgets.h"
#include "game/ui_services/popup.h"

namespace ui_services {

bool IsScreenChanging();  // something opens or comes in

// Words that leave by themselves. They lie where they cover nothing that is read or tapped, and no other notice: below
// the counters, near what was tapped, or at the foot. Where there is little room they are set smaller, or on more
// lines.
class NoticePopup : public BasePopup {
    RECORD(NoticePopup, BasePopup)
    FIELD(Ref<Label>, lb_text);
    FIELD(Ref<Widget>, anchor);                 // the box around them, in the middle of the popup
    FIELD(std::vector<Ref<Widget>>, negative);  // what lies along the box's left and right sides
    FIELD(std::vector<Ref<Widget>>, positive);
    FIELD(Ref<engine::PlayTween>, PlayTween);

    bool AddToListShow() override { return false; }
    const Rect& Place() const { return area; }  // of the box, in interface units from the screen's middle

protected:
    struct Letters {
        std::vector<float> sizes;  // the best first; the last is for screens that have no room for the others
        Vector2 margin;            // what the box adds to them on both sides together
    };
    virtual const Letters& GetLetters() const = 0;
    void SetText(const std::string& text);
    void PlayFromStart();
    void OnFrame() override;

private:
    struct Wording {  // the text in letters of one size, on so many lines
        float letters = 0;
        int width = 0;  // of its lines; 0: it is one
        Vector2 box;
    };
    void FindWordings();
    void Measure(float letters, int lines, int widest);
    void Add(float letters, int width);
    void SetWords(float letters, int width);
    void Set(const Wording& wording);
    void FindPlace();
    std::vector<Wording> wordings;  // the best one first
    std::vector<Vector2> spots;     // where it is looked for, the best first
    Rect area;
    float aspect = 0;
    float tolerated = 0;  // so much is covered, as there was no better place
    double lastLook = 0;  // at what lies below
};

}
