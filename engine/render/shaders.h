#pragma once
#include <GLES3/gl3.h>

namespace engine {

// What a material does to its picture. Each combination is a program of its own, which pays for nothing else.
enum ShaderPart {
    Grey = 1,
    Flash = 2,
    Rim = 4,
    Glow = 8,
    Hole = 16,
    Plain = 32,
    OnScreen = 64,
    OfModel = 128,
    RingOnly = 256,
    Whole = 512,  // never a smaller copy of the picture
    allShaderParts = 1024
};

// A picture is rather crisp than calm: its smaller copies come later, by so many steps of half the size. What is drawn
// at half its size stays whole, but of a model comes a sharp smaller picture, which costs half the time.
inline constexpr float crispPicture = 0.7f, crispModel = 0.4f;

struct ShaderProgram {
    GLuint id = 0;
    GLint view, mainColor, picturePlace, flash, rim, hole, values, texel;
};

const ShaderProgram& ProgramFor(int parts);  // made when first asked for
void ForgetPrograms();

}
