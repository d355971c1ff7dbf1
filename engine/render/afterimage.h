#pragma once

namespace engine {

// Lets what vanishes at once fade all the same: for a moment each picture on the screen keeps some of the one before.
//     Afterimage::Await();  when it is shown
//     Afterimage::Fade();   when it is gone
class Afterimage {
public:
    static void Await();
    static void Fade();
    static void Hold(float seconds);  // the screen stands still, then fades to what has come meanwhile
};

}
