/*
 * Blurs the bound framebuffer by shrinking it in steps and stretching it back. ApplyToScreen takes
 * that framebuffer as the first Picture, adds ever smaller copies and then copies each into the
 * next larger one, down to the framebuffer itself. The blur comes from the linear filter of these
 * blits. SmallerCopies owns the GL objects of its copies and frees them at the end of its scope.
 */
#include "engine/render/camera_blur.h"
#include "engine/render/screen.h"
#include <GLES3/gl3.h>

namespace engine {
namespace {

Registered<CameraBlur> registered;

struct Picture {
    GLuint frame;
    GLint width, height;
    void CopyTo(const Picture& other) const {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, other.frame);
        glBlitFramebuffer(0, 0, width, height, 0, 0, other.width, other.height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    }
};

// Each copy has half the width and height of the one before.
class SmallerCopies {
public:
    explicit SmallerCopies(const Picture& whole) : copies{whole} {}
    SmallerCopies(const SmallerCopies&) = delete;
    ~SmallerCopies() {
        // Starts at 1, as the first picture belongs to the caller.
        for (std::size_t i = 1; i < copies.size(); ++i) glDeleteFramebuffers(1, &copies[i].frame);
        glDeleteRenderbuffers(GLsizei(buffers.size()), buffers.data());
    }
    void Add() {
        const Picture last = copies.back();
        Picture half{0, std::max(last.width / 2, 1), std::max(last.height / 2, 1)};
        glGenRenderbuffers(1, &buffers.emplace_back());
        glBindRenderbuffer(GL_RENDERBUFFER, buffers.back());
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, half.width, half.height);
        glGenFramebuffers(1, &half.frame);
        glBindFramebuffer(GL_FRAMEBUFFER, half.frame);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers.back());
        last.CopyTo(half);
        copies.push_back(half);
    }
    void ReturnToTheFirst() const {
        for (std::size_t i = copies.size() - 1; i > 0; --i) copies[i].CopyTo(copies[i - 1]);
    }

private:
    std::vector<Picture> copies;
    std::vector<GLuint> buffers;
};

}

void CameraBlur::ApplyToScreen() const {
    GLint screen = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &screen);
    // Blits heed the scissor test, which would cut them off at its rectangle.
    glDisable(GL_SCISSOR_TEST);
    {
        SmallerCopies copies({GLuint(screen), Screen::Width(), Screen::Height()});
        // A size of 8 adds three copies, at spreads 1, 2 and 4; a size of 1 or less adds none.
        for (float spread = 1; spread < size; spread *= 2) copies.Add();
        copies.ReturnToTheFirst();
    }
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(screen));
}

}
