#pragma once
#include "engine/ui/touch.h"

namespace engine {

// Keys as fingers: each presses the middle of a touch area, unless something covers that.
struct KeyTouch {
    static constexpr int firstFinger = 1000;       // of keys; those below are real
    static constexpr double haste = 0.35;          // seconds of sight: a player who presses again so soon hasn't looked
    static constexpr double longestHammering = 4;  // seconds of sight: nobody taps on any longer without looking

    static int FingerOf(const std::string& key);
    static void Hold(const Ref<TouchArea>& area, const std::string& key);
    static void LetGo(const std::string& key);
    static void NoteMiss(const std::string& key);  // it was pressed, and unless it holds something, in vain

    static Vector2 MiddleOf(const Ref<TouchArea>& area);  // in pixels
    static bool Reaches(const Ref<TouchArea>& area);
    static std::vector<Ref<TouchArea>> AllInReach();    // that answer clicks
    static bool ReachesAny(bool (*isOne)(TouchArea&));  // of those
    static bool IsForClicks(TouchArea& area);           // a button or an input
    static double Sight();  // seconds of pictures: nobody sees what is to come while one takes long
    static double SeenFor(const Ref<TouchArea>& area);  // since it was switched on
};

}
