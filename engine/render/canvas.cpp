#include "engine/core/log.h"
#include "engine/render/render.h"
#include <GLES3/gl3.h>

namespace engine {

namespace {

const char* vertexShader = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 color;
uniform mat4 view;
uniform vec4 mainColor, picturePlace;
out highp vec2 at;
#ifndef PLAIN
out mediump vec4 tint;
#endif
#ifdef HOLE
out highp vec2 spot;
#endif
void main() {
#ifdef SCREEN
    gl_Position = vec4(position.xy, 0.0, 1.0);
#else
    gl_Position = view * vec4(position, 1.0);
#endif
    at = vec2(uv.x * picturePlace.x + picturePlace.z, 1.0 - (1.0 - uv.y) * picturePlace.y - picturePlace.w);
#ifndef PLAIN
    tint = color * mainColor;
    tint.rgb *= tint.a;
#endif
#ifdef HOLE
    spot = position.xy;
#endif
})";

const char* fragmentShader = R"(
precision mediump float;
in highp vec2 at;
#ifndef PLAIN
in vec4 tint;
#endif
uniform sampler2D picture;
uniform vec4 flash, rim;
uniform highp vec4 hole, values;                // values: grey, glow, roundness and softness of the hole
uniform highp vec2 texel;
#ifdef HOLE
in highp vec2 spot;
#endif
out vec4 result;
void main() {
#ifdef MODEL
    vec4 c = texture(picture, at, -0.4);             // at half its size a sharp smaller picture, which costs half the time
#else
    vec4 c = texture(picture, at, -0.7);             // rather crisp than calm; what is drawn at half its size stays whole
#endif
#ifdef GREY
    c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.299, 0.587, 0.114))), values.x);
#endif
#ifndef PLAIN
    c *= tint;
#endif
#ifdef RIM
    float inside = min(min(texture(picture, at + vec2(texel.x, 0.0)).a, texture(picture, at - vec2(texel.x, 0.0)).a),
                       min(texture(picture, at + vec2(0.0, texel.y)).a, texture(picture, at - vec2(0.0, texel.y)).a));
    c.rgb += rim.rgb * min(rim.a * (1.15 - inside), 1.0) * c.a;
    c.rgb = min(c.rgb, vec3(c.a));
#endif
#ifdef FLASH
    c.rgb = mix(c.rgb, flash.rgb * c.a, flash.a);
#endif
#ifdef GLOW
    c.a *= 1.0 - values.y;
#endif
#ifdef HOLE
    highp vec2 beyond = abs(spot - hole.xy) - hole.zw + values.z;
    c *= smoothstep(-values.w, 0.0, length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - values.z);
#endif
    result = c;
})";

enum Part {
    Grey = 1,
    Flash = 2,
    Rim = 4,
    Glow = 8,
    Hole = 16,
    Plain = 32,
    OnScreen = 64,
    OfModel = 128,
    allParts = 256
};

struct Program {
    GLuint id = 0;
    GLint view, mainColor, picturePlace, flash, rim, hole, values, texel;
};

GLuint Compile(GLenum kind, const std::string& text) {
    GLuint shader = glCreateShader(kind);
    const char* lines = text.c_str();
    glShaderSource(shader, 1, &lines, nullptr);
    glCompileShader(shader);
    GLint good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char reason[1000]{};
        glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
        Raise(ErrorKind::BadData, std::string("shader: ") + reason);
    }
    return shader;
}

Program programs[allParts];
Program& ProgramFor(int parts) {
    auto& p = programs[parts];
    if (p.id) return p;
    std::string head = "#version 300 es\n";
    for (auto [part, name] : {std::pair(Grey, "GREY"),
                              {Flash, "FLASH"},
                              {Rim, "RIM"},
                              {Glow, "GLOW"},
                              {Hole, "HOLE"},
                              {Plain, "PLAIN"},
                              {OnScreen, "SCREEN"},
                              {OfModel, "MODEL"}})
        if (parts & part) head += std::string("#define ") + name + "\n";
    p.id = glCreateProgram();
    for (GLuint shader :
         {Compile(GL_VERTEX_SHADER, head + vertexShader), Compile(GL_FRAGMENT_SHADER, head + fragmentShader)}) {
        glAttachShader(p.id, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(p.id);
    for (auto [place, name] : {std::pair(&p.view, "view"),
                               {&p.mainColor, "mainColor"},
                               {&p.picturePlace, "picturePlace"},
                               {&p.flash, "flash"},
                               {&p.rim, "rim"},
                               {&p.hole, "hole"},
                               {&p.values, "values"},
                               {&p.texel, "texel"}})
        *place = glGetUniformLocation(p.id, name);
    return p;
}

GLuint vertexArray = 0, buffers[2];
Ref<Material> plainMaterial;
Ref<Texture> white;
float viewMatrix[16];
GLuint fadePicture = 0, fadeTexture = 0;  // as large as the screen
int fadeWidth = 0, fadeHeight = 0;

void Prepare() {
    if (vertexArray) return;
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glGenBuffers(2, buffers);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                          reinterpret_cast<void*>(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), reinterpret_cast<void*>(offsetof(Vertex, uv)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex),
                          reinterpret_cast<void*>(offsetof(Vertex, color)));
    for (int parts : {0, int(Plain), int(Grey), int(Flash), int(Rim), int(Glow), int(Hole), OfModel | Plain,
                      int(OfModel), OfModel | Flash, OfModel | Rim, OfModel | Flash | Rim})
        ProgramFor(parts);  // no pause at the first hit
}

void PrepareFade() {
    if (!fadePicture) {
        glGenFramebuffers(1, &fadePicture);
        glGenTextures(1, &fadeTexture);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, fadePicture);
    if (fadeWidth == Screen::Width() && fadeHeight == Screen::Height()) return;
    fadeWidth = Screen::Width();
    fadeHeight = Screen::Height();
    glBindTexture(GL_TEXTURE_2D, fadeTexture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, fadeWidth, fadeHeight, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, fadeTexture, 0);
}

}

void ForgetCanvas() {
    vertexArray = fadePicture = fadeTexture = 0;
    fadeWidth = fadeHeight = 0;
    for (auto& p : programs) p.id = 0;
    plainMaterial = nullptr;
    white = nullptr;
}

void Canvas::Begin(const Camera& seenBy) {
    camera = &seenBy;
    vertices.clear();
    used = 0;
    clips.clear();
    clipStack.clear();
    clip = -1;
    if (!plainMaterial) {
        plainMaterial = Material::New("Sprite");
        white = Texture::FromPixels(1, 1, "\xff\xff\xff\xff");
    }
    auto& place = seenBy.gameObject->World();
    flat = seenBy.orthographic && place.forward.x == 0 && place.forward.y == 0;
}

Canvas::Batch& Canvas::NewBatch(Step step) {
    if (used == batches.size()) batches.emplace_back();
    auto& b = batches[used++];
    b.step = step;
    b.clip = clip;
    b.triangles.clear();
    return b;
}

// Triangles may join an earlier batch when nothing that was drawn since lies below them: texts and pictures of a screen
// alternate.
Canvas::Batch& Canvas::Fitting(const Ref<Material>& m, const Ref<Texture>& t, const Vertex* corners,
                               std::size_t count) {
    const Ref<Material>& material = m ? m : plainMaterial;
    Texture* texture = t ? t.Raw() : nullptr;
    float least[2] = {FLT_MAX, FLT_MAX}, most[2] = {-FLT_MAX, -FLT_MAX};
    std::uint32_t colors = 0xffffffff;
    for (std::size_t i = 0; i < count; ++i) {
        colors &= corners[i].color;
        least[0] = std::min(least[0], corners[i].position.x);
        most[0] = std::max(most[0], corners[i].position.x);
        least[1] = std::min(least[1], corners[i].position.y);
        most[1] = std::max(most[1], corners[i].position.y);
    }
    if (m && m->shader == "Screen")
        for (int i : {0, 1}) {
            least[i] = -FLT_MAX;
            most[i] = FLT_MAX;
        }
    for (std::size_t back = 0; back < std::min<std::size_t>(used, 12); ++back) {
        auto& b = batches[used - 1 - back];
        if (b.step != Draw) break;
        if (b.material == material.Raw() && b.texture == texture && b.clip == clip) {
            for (int i : {0, 1}) {
                b.least[i] = std::min(b.least[i], least[i]);
                b.most[i] = std::max(b.most[i], most[i]);
            }
            b.colors &= colors;
            return b;
        }
        if (!flat || (least[0] < b.most[0] && most[0] > b.least[0] && least[1] < b.most[1] && most[1] > b.least[1]))
            break;
    }
    auto& b = NewBatch(Draw);
    b.material = material.Raw();
    b.keepMaterial = material;
    b.texture = texture;
    b.keepTexture = t;
    b.colors = colors;
    for (int i : {0, 1}) {
        b.least[i] = least[i];
        b.most[i] = most[i];
    }
    return b;
}

void Canvas::Add(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> corners,
                 std::span<const std::uint16_t> triangles) {
    if (triangles.empty()) return;
    auto& to = Fitting(material, texture, corners.data(), corners.size()).triangles;
    auto first = std::uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    std::size_t place = to.size();
    to.resize(place + triangles.size());
    for (auto corner : triangles) to[place++] = first + corner;
}

void Canvas::Quads(const Ref<Material>& material, const Ref<Texture>& texture, std::span<const Vertex> corners) {
    if (corners.empty()) return;
    auto& to = Fitting(material, texture, corners.data(), corners.size()).triangles;
    auto first = std::uint32_t(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    std::size_t place = to.size();
    to.resize(place + corners.size() / 4 * 6);
    for (; place < to.size(); first += 4, place += 6) {
        auto* t = &to[place];
        t[0] = first;
        t[1] = first + 1;
        t[2] = first + 2;
        t[3] = first;
        t[4] = first + 2;
        t[5] = first + 3;
    }
}
void Canvas::Quad(const Ref<Material>& material, const Ref<Texture>& texture, const Vertex (&corners)[4]) {
    Quads(material, texture, corners);
}

void Canvas::PushClip(const Matrix& place, const Rect& area) {
    float left = FLT_MAX, bottom = FLT_MAX, right = -FLT_MAX, top = -FLT_MAX;
    for (float x : {area.x, area.Right()})
        for (float y : {area.y, area.Top()}) {
            Vector3 pixel = camera->WorldToScreen(place.Point({x, y, 0}));
            left = std::min(left, pixel.x);
            right = std::max(right, pixel.x);
            bottom = std::min(bottom, pixel.y);
            top = std::max(top, pixel.y);
        }
    Clip(left, bottom, right, top);
}

void Canvas::Clip(float left, float bottom, float right, float top) {
    auto whole = [](float v) { return int(std::lround(std::clamp(v, -30000.0f, 30000.0f))); };
    Area a{whole(left), whole(bottom), whole(right) - whole(left), whole(top) - whole(bottom)};
    Area outer = clip >= 0 ? clips[std::size_t(clip)] : Area{0, 0, Screen::Width(), Screen::Height()};
    int x = std::max(a.x, outer.x), y = std::max(a.y, outer.y);
    a = {x, y, std::max(std::min(a.x + a.width, outer.x + outer.width) - x, 0),
         std::max(std::min(a.y + a.height, outer.y + outer.height) - y, 0)};
    clipStack.push_back(clip);
    auto same = std::find(clips.begin(), clips.end(), a);
    clip = int(same - clips.begin());
    if (same == clips.end()) clips.push_back(a);
}
void Canvas::PopClip() {
    clip = clipStack.back();
    clipStack.pop_back();
}

void Canvas::BeginFade(const Bounds& area, float alpha) {
    Bounds pixels;
    for (int i = 0; i < 8; ++i)
        pixels.Add(camera->WorldToScreen({i & 1 ? area.most.x : area.least.x, i & 2 ? area.most.y : area.least.y,
                                          i & 4 ? area.most.z : area.least.z}));
    Clip(std::floor(pixels.least.x), std::floor(pixels.least.y), std::ceil(pixels.most.x), std::ceil(pixels.most.y));
    NewBatch(OpenFade);
    fade = alpha;
}

void Canvas::EndFade() {
    auto& a = clips[std::size_t(clip)];
    auto first = std::uint32_t(vertices.size());
    float width = float(Screen::Width()), height = float(Screen::Height());
    for (int i : {0, 1, 3, 2}) {
        Vector2 pixel{float(a.x + (i & 2 ? a.width : 0)), float(a.y + (i & 1 ? a.height : 0))};
        vertices.push_back(
            {camera->ScreenToWorld(pixel, 1), {pixel.x / width, pixel.y / height}, Pack({1, 1, 1, fade})});
    }
    NewBatch(CloseFade).triangles = {first, first + 1, first + 2, first, first + 2, first + 3};
    PopClip();
}

void Canvas::End() {
    if (!used || !Screen::IsOpen()) return;
    Prepare();
    auto eye = camera->Look();
    auto column = [&](int i, float x, float y, float w) {
        float* to = viewMatrix + i * 4;
        to[0] = x / eye.halfWidth;
        to[1] = y / eye.halfHeight;
        to[2] = 0;
        to[3] = w;
    };
    bool deep = !camera->orthographic;
    const Vector3 &r = eye.right, &u = eye.up, &f = eye.forward;
    column(0, r.x, u.x, deep ? f.x : 0);
    column(1, r.y, u.y, deep ? f.y : 0);
    column(2, r.z, u.z, deep ? f.z : 0);
    column(3, -Dot(r, eye.origin), -Dot(u, eye.origin), deep ? -Dot(f, eye.origin) : 1);

    auto& v = camera->viewport;
    float width = float(Screen::Width()), height = float(Screen::Height());
    glViewport(int(v.x * width), int(v.y * height), int(v.width * width), int(v.height * height));
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glFrontFace(GL_CW);

    std::size_t corners = 0;
    for (std::size_t i = 0; i < used; ++i) corners += batches[i].triangles.size();
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size() * sizeof(Vertex)), vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(corners * 4), nullptr, GL_STREAM_DRAW);
    std::size_t first = 0;
    for (std::size_t i = 0; i < used; ++i) {
        auto& triangles = batches[i].triangles;
        glBufferSubData(GL_ELEMENT_ARRAY_BUFFER, GLintptr(first * 4), GLsizeiptr(triangles.size() * 4),
                        triangles.data());
        first += triangles.size();
    }
    first = 0;
    GLint screen = 0;
    glGetIntegerv(GL_FRAMEBUFFER_BINDING, &screen);
    for (std::size_t i = 0; i < used; ++i) {
        auto& b = batches[i];
        fading = b.step == Draw ? fading : b.step == OpenFade;
        if (b.step == OpenFade) {
            PrepareFade();
            auto& a = clips[std::size_t(b.clip)];
            glEnable(GL_SCISSOR_TEST);
            glScissor(a.x, a.y, a.width, a.height);
            glClearColor(0, 0, 0, 0);
            glClear(GL_COLOR_BUFFER_BIT);
            continue;
        }
        if (b.step == CloseFade) {
            glBindFramebuffer(GL_FRAMEBUFFER, GLuint(screen));
            b.material = plainMaterial.Raw();
            b.texture = nullptr;
            b.colors = 0;
        }
        Use(b);
        if (b.step == CloseFade) glBindTexture(GL_TEXTURE_2D, fadeTexture);
        glDrawElements(GL_TRIANGLES, GLsizei(b.triangles.size()), GL_UNSIGNED_INT, reinterpret_cast<void*>(first * 4));
        first += b.triangles.size();
        ++drawCalls;
        b.keepMaterial = nullptr;
        b.keepTexture = nullptr;
    }
    glDisable(GL_SCISSOR_TEST);
}

void Canvas::Use(const Batch& b) {
    auto& m = *b.material;
    Color color = m.GetColor("_Color"), flash = m.GetColor("_flashColor"), rim = m.GetColor("_rimlightcolor"),
          hole{0, 0, 0, 0};
    color.a = fading ? 1 : color.a * m.GetFloat("_Alpha");
    flash.a = std::clamp(m.GetFloat("_flashValue"), 0.0f, 1.0f);
    rim.a = m.GetFloat("_rimlightscale");
    float values[4]{};
    int parts = (flash.a > 0 ? Flash : 0) | (rim.a > 0 ? Rim : 0);
    if (m.shader == "Grey") {
        parts |= Grey;
        values[0] = m.GetFloat("_Grey");
    } else if (m.shader == "Additive") {
        parts |= Glow;
        values[1] = m.GetFloat("_Glow");
    } else if (m.shader == "Screen") parts |= OnScreen;
    else if (m.shader == "Mask") {
        parts |= Hole;
        Color center = m.GetColor("_HoleCenter"), size = m.GetColor("_HoleSize");
        hole = {center.r, center.g, size.r, size.g};
        values[2] = std::min({m.GetFloat("_HoleRound"), size.r, size.g});
        values[3] = std::max(m.GetFloat("_HoleSoft"), 0.01f);
    }
    bool plain = !parts && b.colors == 0xffffffff && color == Color{};
    if (plain) parts = Plain;
    if (m.shader == "Model") parts |= OfModel;
    auto& p = ProgramFor(parts);
    glUseProgram(p.id);
    auto* main = m.Find("_MainTex");
    Texture* texture = b.texture ? b.texture : main && main->texture ? main->texture.Raw() : white.Raw();
    if (main && !(main->offset == Vector2{} && main->scale == Vector2{1, 1})) texture->SetRepeat(true, true);
    glBindTexture(GL_TEXTURE_2D, texture->Id());
    if (plain && texture->Opaque()) glDisable(GL_BLEND);
    else glEnable(GL_BLEND);
    glUniformMatrix4fv(p.view, 1, GL_FALSE, viewMatrix);
    glUniform4f(p.mainColor, color.r, color.g, color.b, color.a);
    if (main) glUniform4f(p.picturePlace, main->scale.x, main->scale.y, main->offset.x, main->offset.y);
    else glUniform4f(p.picturePlace, 1, 1, 0, 0);
    if (parts & Flash) glUniform4f(p.flash, flash.r, flash.g, flash.b, flash.a);
    if (parts & Rim) {
        glUniform4f(p.rim, rim.r, rim.g, rim.b, rim.a);
        glUniform2f(p.texel, 3.0f / float(texture->width), 3.0f / float(texture->height));
    }
    if (parts & Hole) glUniform4f(p.hole, hole.r, hole.g, hole.b, hole.a);
    if (parts & (Grey | Glow | Hole)) glUniform4f(p.values, values[0], values[1], values[2], values[3]);
    if (m.cullBack) glEnable(GL_CULL_FACE);
    else glDisable(GL_CULL_FACE);
    if (b.clip < 0) glDisable(GL_SCISSOR_TEST);
    else {
        auto& a = clips[std::size_t(b.clip)];
        glEnable(GL_SCISSOR_TEST);
        glScissor(a.x, a.y, a.width, a.height);
    }
}

}
