#pragma once
#include "engine/render/render.h"

namespace devtools {
using namespace engine;

// For making artwork: saves what the camera on its object sees, into the folder "screenshots".
class ScreenShotCapture : public Component {
    RECORD(ScreenShotCapture, Component)
    FIELD(int, resWidth) = 512;
    FIELD(int, resHeight) = 512;
    FIELD(std::string, name) = "name";
    using Pixels = std::vector<std::uint8_t>;

    void TakeHiResShot();  // with a transparent background; its button "Capture" does it too
    void Shot();
    static Pixels CutOut(const Pixels& onBlack, const Pixels& onWhite);

protected:
    void OnStart() override;

private:
    void Write(const Pixels& pixels) const;
};

}
