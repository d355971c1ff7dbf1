#include "engine/scene/loop.h"
#include "engine/render/aside.h"
#include "engine/render/drawing.h"
#include "engine/render/screen.h"
#include "engine/render/smooth_motion.h"
#include <EGL/egl.h>
#include <GLES3/gl3.h>
#include <GLES2/gl2ext.h>
#include <SDL.h>
#include <malloc.h>
#include <png.h>
#include <zlib.h>

namespace engine {

static SDL_Window* window = nullptr;
static SDL_GLContext context = nullptr;
static EGLDisplay display = EGL_NO_DISPLAY;
static EGLContext contextAside = EGL_NO_CONTEXT;  // shares all pictures with the other
static std::mutex turnsAside;
static constexpr int usualWidth = 1280, usualHeight = 720;
static int width = usualWidth, height = usualHeight;
static bool isOffscreen = false, isShown = false;  // the window shows the picture
// What is drawn stays there, for most of it is the same in the next frame.
static GLuint picture = 0, pictureTexture = 0;
static int pictureWidth = 0, pictureHeight = 0;

static void UsePicture() {
    glBindFramebuffer(GL_FRAMEBUFFER, picture);
    if (pictureWidth == width && pictureHeight == height) return;
    pictureWidth = width;
    pictureHeight = height;
    Changes::Forget();
    ForgetAfterimage();
    if (!pictureTexture) {
        glGenTextures(1, &pictureTexture);
        glGenFramebuffers(1, &picture);
    }
    glBindTexture(GL_TEXTURE_2D, pictureTexture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_BGRA_EXT, width, height, 0, GL_BGRA_EXT, GL_UNSIGNED_BYTE,
                 nullptr);  // what the software rasteriser likes best
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, picture);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, pictureTexture, 0);
}

static int Resized(void*, SDL_Event* event) {
    if (event->type != SDL_WINDOWEVENT) return 1;
    isShown = false;
    if (event->window.event == SDL_WINDOWEVENT_SIZE_CHANGED) SDL_GL_GetDrawableSize(window, &width, &height);
    return 1;
}

// Without a display the window library falls back on drivers that show nothing.
static bool HasDisplay() {
    std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy";
}

static void OpenAside() {
    std::lock_guard turn(turnsAside);
    display = eglGetCurrentDisplay();
    const EGLContext shown = eglGetCurrentContext();
    EGLint number = 0, count = 0;
    EGLConfig config = nullptr;
    if (!eglQueryContext(display, shown, EGL_CONFIG_ID, &number)) return;
    const EGLint same[]{EGL_CONFIG_ID, number, EGL_NONE}, version[]{EGL_CONTEXT_CLIENT_VERSION, 3, EGL_NONE};
    if (eglChooseConfig(display, same, &config, 1, &count) && count)
        contextAside = eglCreateContext(display, config, shown, version);
}

static void FitOnDesktop(int& w, int& h) {
    SDL_Rect desktop;
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return;
    const float scale = std::min({1.0f, float(desktop.w) / float(w), float(desktop.h) / float(h)});
    w = int(float(w) * scale);
    h = int(float(h) * scale);
}

void Screen::Open(int w, int h, bool offscreen, const char* title) {
    if (window) {
        Resize(w, h);
        return;
    }
    mallopt(M_MMAP_THRESHOLD, 1 << 20);   // else the memory of unpacked pictures stays with the program
    mallopt(M_TRIM_THRESHOLD, 32 << 20);  // else a software rasteriser gets its memory anew for each busy picture
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_SetHint(SDL_HINT_IME_INTERNAL_EDITING, "1");  // input methods show themselves what is being composed
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0 || (!offscreen && !HasDisplay()))
        Raise(ErrorKind::NotSupported, "there is no display to show the game on");
    SDL_StopTextInput();  // an input method would take the keys of a fight
    if (!offscreen) FitOnDesktop(w, h);
    width = w;
    height = h;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, w, h,
                              SDL_WINDOW_OPENGL | (offscreen ? 0 : SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    if (window) context = SDL_GL_CreateContext(window);
    if (!context) Raise(ErrorKind::NotSupported, std::string("no picture can be drawn: ") + SDL_GetError());
    OpenAside();
    isOffscreen = offscreen;
    if (offscreen) UsePicture();
    else {
        SDL_GL_SetSwapInterval(1);
        SDL_SetWindowMinimumSize(window, usualWidth / 2, usualHeight / 2);
        SDL_GL_GetDrawableSize(window, &width, &height);
        SDL_AddEventWatch(Resized, nullptr);
    }
}

void Screen::Close() {
    if (!window) return;
    ForgetAfterimage();
    ForgetCanvas();
    ForgetGlyphs();
    Assets::Forget();  // the pictures among them end with the window
    picture = pictureTexture = 0;
    pictureWidth = pictureHeight = 0;
    width = usualWidth;
    height = usualHeight;
    SDL_DelEventWatch(Resized, nullptr);
    {
        std::lock_guard turn(turnsAside);
        eglDestroyContext(display, std::exchange(contextAside, EGL_NO_CONTEXT));
    }
    SDL_GL_DeleteContext(std::exchange(context, nullptr));
    SDL_GL_LoadLibrary(nullptr);  // stays loaded, or some of what it holds is lost
    SDL_DestroyWindow(std::exchange(window, nullptr));
}

Aside::Aside()
    : turn(turnsAside), isOpen(contextAside && eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, contextAside)) {}
Aside::~Aside() {
    if (!isOpen) return;
    glFinish();
    eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
}

bool Screen::IsOpen() { return context; }
int Screen::Width() { return width; }
int Screen::Height() { return height; }
SDL_Window* Screen::Window() { return window; }

void Screen::Resize(int w, int h) {
    if (window && !isOffscreen) {
        SDL_SetWindowSize(window, w, h);
        SDL_GL_GetDrawableSize(window, &width, &height);
    } else {
        width = w;
        height = h;
    }
}

static void ShowPicture() {
    glDisable(GL_SCISSOR_TEST);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    isShown = !DrawAfterimage();
    SDL_GL_SwapWindow(window);
}

void Screen::Draw() {
    if (!context || !drawFrames) return;
    UsePicture();
    if (!isOffscreen && KeepAfterimage()) isShown = false;
    if (DrawCameras()) isShown = false;
    if (isOffscreen) glFlush();
    else if (!isShown) ShowPicture();
}
static Loop::Part draw(Loop::Draw, 0, Screen::Draw);

std::vector<std::uint8_t> Screen::Pixels() {
    if (!context) Raise(ErrorKind::InvalidOperation, "nothing is drawn without a screen");
    UsePicture();
    {
        const SmoothMotion::AsSeen moved;
        if (DrawCameras()) isShown = false;
    }
    std::vector<std::uint8_t> pixels(std::size_t(width) * std::size_t(height) * 4);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
}

void Screen::Save(const std::string& file) {
    auto pixels = Pixels();
    for (std::size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
    Save(file, pixels);
}

// A film has hundreds of pictures, and libpng's way for a whole one takes three times as long.
static bool WritePng(FILE* file, const std::uint8_t* pixels, std::size_t across, std::size_t rows) {
    auto png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    auto info = png_create_info_struct(png);
    const bool isGood = setjmp(png_jmpbuf(png)) == 0;
    if (isGood) {
        png_init_io(png, file);
        png_set_IHDR(png, info, png_uint_32(across), png_uint_32(rows), 8, PNG_COLOR_TYPE_RGBA, PNG_INTERLACE_NONE,
                     PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        png_set_compression_level(png, 1);
        png_set_compression_strategy(png, Z_RLE);
        png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_FILTER_SUB);
        png_write_info(png, info);
        while (rows-- > 0) png_write_row(png, pixels + rows * across * 4);
        png_write_end(png, info);
    }
    png_destroy_write_struct(&png, &info);
    return isGood;
}

void Screen::Save(const std::string& path, const std::vector<std::uint8_t>& pixels, int across) {
    FILE* file = std::fopen(path.c_str(), "wb");
    const bool isWritten =
        file && WritePng(file, pixels.data(), std::size_t(across), pixels.size() / 4 / std::size_t(across));
    const bool isClosed = file && std::fclose(file) == 0;
    if (!isWritten || !isClosed) Raise(ErrorKind::InvalidOperation, "can't write " + path);
}

}
