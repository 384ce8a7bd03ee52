#include "engine/drawing/Canvas.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <string_view>

#include "engine/core/Static.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Screen.h"

namespace {
struct Pixels {
    unsigned card = 0;  // the card that holds them
    unsigned target = 0, buffer = 0, depths = 0;
    int width = 0, height = 0;

    ~Pixels() {
        if (!card || card != Screen::CardNumber()) return;
        glDeleteFramebuffers(1, &target);
        glDeleteRenderbuffers(1, &buffer);
        glDeleteRenderbuffers(1, &depths);
    }
};

void Clear(Vector2 size) {
    glViewport(0, 0, int(size.x), int(size.y));
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}
}  // namespace

void Canvas::Begin(Vector2 size) {
    auto& pixels = Static<Pixels>();
    if (pixels.card != Screen::CardNumber()) {
        pixels.card = Screen::CardNumber();
        pixels.width = pixels.height = 0;
        glGenFramebuffers(1, &pixels.target);
        glGenRenderbuffers(1, &pixels.buffer);
        glGenRenderbuffers(1, &pixels.depths);
    }
    glBindFramebuffer(GL_FRAMEBUFFER, pixels.target);
    if (pixels.width != int(size.x) || pixels.height != int(size.y)) {
        pixels.width = int(size.x);
        pixels.height = int(size.y);
        auto attach = [&](unsigned buffer, GLenum place, GLenum format) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorage(GL_RENDERBUFFER, format, pixels.width, pixels.height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
        };
        attach(pixels.buffer, GL_COLOR_ATTACHMENT0, GL_RGBA8);
        attach(pixels.depths, GL_DEPTH_ATTACHMENT, GL_DEPTH_COMPONENT16);
    }
    Clear(size);
}

void Canvas::BeginInWindow(Vector2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    Clear(size);
}
void Canvas::Show() {
    SDL_GL_SwapWindow(SDL_GL_GetCurrentWindow());
}

Image Canvas::Read() {
    auto& pixels = Static<Pixels>();
    if (pixels.card != Screen::CardNumber() || pixels.width == 0) return {};
    Image upsideDown(pixels.width, pixels.height), picture(pixels.width, pixels.height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, pixels.target);
    glReadPixels(0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.Row(0));
    for (int y = 0; y < pixels.height; ++y) {
        std::copy_n(upsideDown.Row(pixels.height - 1 - y), pixels.width * 4, picture.Row(y));
        for (int x = 0; x < pixels.width; ++x) picture.Row(y)[x * 4 + 3] = 255;  // windows must be opaque
    }
    return picture;
}

bool Canvas::IsSoftware() {
    auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    for (std::string_view software : {"llvmpipe", "softpipe", "SwiftShader"})
        if (name && std::string_view(name).find(software) != std::string_view::npos) return true;
    return false;
}
