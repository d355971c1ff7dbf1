#pragma once

namespace engine {

// What the screen asks of those who draw.
void DrawCameras();     // all that stands in the scene, camera by camera
void DrawAfterimage();  // once the picture is whole

// Its window closes, and all that they keep in its memory goes with it.
void ForgetAfterimage();
void ForgetCanvas();
void ForgetGlyphs();

}
