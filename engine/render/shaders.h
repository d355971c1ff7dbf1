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
    allShaderParts = 256
};

struct ShaderProgram {
    GLuint id = 0;
    GLint view, mainColor, picturePlace, flash, rim, hole, values, texel;
};

const ShaderProgram& ProgramFor(int parts);  // made when first asked for
void ForgetPrograms();

}
