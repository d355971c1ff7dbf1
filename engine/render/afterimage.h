#pragma once

namespace engine {

// Lets what vanishes at once fade all the same: for a moment each picture on the screen keeps some of the one before.
class Afterimage {
public:
    static void Fade();               // when it is gone
    static void Hold(float seconds);  // the screen stands still, then fades to what has come meanwhile
};

}
