#include "engine/drawing/Screen.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/platform/WindowNotices.h"

namespace {
constexpr float k_usualDpi = 96;
unsigned openScreen = 0;  // survives the statics, so that textures can ask until their end

class Window {
public:
    ~Window() { Close(); }
    static Window& Get() { return Static<Window>(); }

    bool Open(int width, int height, bool hidden) {
        Close();
        m_width = std::max(width, 1);
        m_height = std::max(height, 1);
        if ((hidden || !TryDriver(nullptr)) && !TryDriver("offscreen")) {
            LogError(std::string("the game can't draw: ") + SDL_GetError());
            return false;
        }
        static unsigned count = 0;
        openScreen = ++count;
        return true;
    }

    void Close() {
        if (openScreen && m_canvas) {
            glDeleteFramebuffers(1, &m_canvas);
            glDeleteRenderbuffers(1, &m_pixels);
        }
        m_canvas = m_pixels = 0;
        m_canvasWidth = m_canvasHeight = 0;
        openScreen = 0;
        if (m_context) SDL_GL_DeleteContext(m_context);
        if (m_window) {
            SDL_DestroyWindow(m_window);
            SDL_QuitSubSystem(SDL_INIT_VIDEO);
        }
        m_context = nullptr;
        m_window = nullptr;
        m_isSeen = false;
    }

    void Measure() {
        if (!m_isSeen) return;
        SDL_GL_GetDrawableSize(m_window, &m_width, &m_height);
        m_width = std::max(m_width, 1);
        m_height = std::max(m_height, 1);
    }

    float Dpi() const {
        float dpi = 0;
        if (!m_isSeen || SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(m_window), &dpi, nullptr, nullptr) != 0)
            return k_usualDpi;
        return dpi > 1 ? dpi : k_usualDpi;
    }

    void BeginCanvas() {
        Measure();
        if (!m_canvas) {
            glGenFramebuffers(1, &m_canvas);
            glGenRenderbuffers(1, &m_pixels);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, m_canvas);
        if (m_canvasWidth != m_width || m_canvasHeight != m_height) {
            m_canvasWidth = m_width;
            m_canvasHeight = m_height;
            glBindRenderbuffer(GL_RENDERBUFFER, m_pixels);
            glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, m_width, m_height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_pixels);
        }
        glViewport(0, 0, m_width, m_height);
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }

    void ShowCanvas() {
        if (!m_isSeen) return glFlush();
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_canvas);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, m_canvasWidth, m_canvasHeight, 0, 0, m_canvasWidth, m_canvasHeight,
                          GL_COLOR_BUFFER_BIT, GL_NEAREST);
        SDL_GL_SwapWindow(m_window);
    }

    Image ReadCanvas() const {
        Image image(m_canvasWidth, m_canvasHeight);
        if (image.IsEmpty()) return image;
        glBindFramebuffer(GL_READ_FRAMEBUFFER, m_canvas);
        Image upsideDown = image;
        glReadPixels(0, 0, m_canvasWidth, m_canvasHeight, GL_RGBA, GL_UNSIGNED_BYTE, upsideDown.Row(0));
        for (int y = 0; y < m_canvasHeight; ++y) {
            const uint8_t* from = upsideDown.Row(m_canvasHeight - 1 - y);
            std::copy(from, from + m_canvasWidth * 4, image.Row(y));
            for (int x = 0; x < m_canvasWidth; ++x) image.Row(y)[x * 4 + 3] = 255;  // the window has no alpha
        }
        return image;
    }

    int m_width = 1280, m_height = 720;
    bool m_isSeen = false;

private:
    /// With the system's choice of a driver, or a named one.
    bool TryDriver(const char* driver) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
        if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
        std::string_view chosen = SDL_GetCurrentVideoDriver();
        m_isSeen = chosen != "offscreen" && chosen != "dummy";
        if (m_isSeen || driver) {
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
            unsigned flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
            m_window = SDL_CreateWindow("Hallowfen", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, m_width,
                                        m_height, flags);
            if (m_window) m_context = SDL_GL_CreateContext(m_window);
            if (m_context) {
                SDL_GL_SetSwapInterval(1);
                return true;
            }
        }
        if (m_window) SDL_DestroyWindow(m_window);
        m_window = nullptr;
        m_isSeen = false;
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        return false;
    }

    SDL_Window* m_window = nullptr;
    SDL_GLContext m_context = nullptr;
    unsigned m_canvas = 0, m_pixels = 0;
    int m_canvasWidth = 0, m_canvasHeight = 0;
};
}  // namespace

int Screen::Width() {
    Window::Get().Measure();
    return Window::Get().m_width;
}
int Screen::Height() {
    Window::Get().Measure();
    return Window::Get().m_height;
}
float Screen::Dpi() {
    return Window::Get().Dpi();
}
bool Screen::Open(int width, int height, bool hidden) {
    return Window::Get().Open(width, height, hidden);
}
void Screen::Close() {
    Window::Get().Close();
}
bool Screen::IsOpen() {
    return openScreen != 0;
}
bool Screen::HasWindow() {
    return Window::Get().m_isSeen;
}

void Screen::Resize(int width, int height) {
    Window& window = Window::Get();
    if (window.m_isSeen) return;
    window.m_width = std::max(width, 1);
    window.m_height = std::max(height, 1);
    WindowNotices().CallEach("a window notice", WindowNotice::Resized);
}

bool Screen::Save(const std::string& path) {
    if (!IsOpen()) return false;
    Image image = Window::Get().ReadCanvas();
    if (image.IsEmpty()) return false;  // nothing was drawn yet
    Files::Write(path, image.EncodePng());
    return true;
}

bool Canvas::Begin() {
    if (!Screen::IsOpen()) return false;
    Window::Get().BeginCanvas();
    return true;
}
void Canvas::Show() {
    Window::Get().ShowCanvas();
}
Image Canvas::Read() {
    return Screen::IsOpen() ? Window::Get().ReadCanvas() : Image();
}
unsigned Canvas::ScreenNumber() {
    return openScreen;
}
