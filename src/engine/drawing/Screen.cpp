#include "engine/drawing/Screen.h"

#include <SDL.h>

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/drawing/DrawnFrame.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/platform/WindowNotices.h"

namespace {
constexpr float k_usualDpi = 96;
constexpr int k_leastWidth = 640, k_leastHeight = 480;  // smaller, no text can be read

/// The window and what is needed to draw into it. An unseen one is kept for the next who opens a screen,
/// which saves tests most of their time; and what lives on the graphics card can be freed until the very end.
struct Window {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool hasVideo = false;  // the system's part that opens windows runs for this one
    bool isSeen = false;
    unsigned number = 0;

    static Window& Get() {
        static Window* state = new Window;
        return *state;
    }

    /// With the system's own choice of a driver, or a named one.
    bool Open(const char* driver, int width, int height) {
        if (context && driver && !isSeen) return true;
        Close();
        SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
        hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        if (!hasVideo) return false;
        std::string_view chosen = SDL_GetCurrentVideoDriver();
        isSeen = chosen != "offscreen" && chosen != "dummy";
        if (isSeen || driver) {
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
            window =
                SDL_CreateWindow("Hallowfen", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                 SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
            if (window) SDL_SetWindowMinimumSize(window, k_leastWidth, k_leastHeight);
            if (window) context = SDL_GL_CreateContext(window);
        }
        if (!context) {
            Close();
            return false;
        }
        SDL_GL_SetSwapInterval(1);
        static unsigned count = 0;
        number = ++count;
        return true;
    }

    void Close() {
        number = 0;
        isSeen = false;
        if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
        if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
        if (std::exchange(hasVideo, false)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
};

struct ScreenState {
    bool isOpen = false;
    int width = 1280, height = 720;

    ~ScreenState() { Close(); }
    void Close() {
        isOpen = false;
        if (Window::Get().isSeen) Window::Get().Close();
    }
    void SetSize(int newWidth, int newHeight) {
        width = std::max(newWidth, 1);
        height = std::max(newHeight, 1);
    }
};

ScreenState& Measured() {
    auto& state = Static<ScreenState>();
    if (Window::Get().isSeen) {
        int width, height;
        SDL_GL_GetDrawableSize(Window::Get().window, &width, &height);
        state.SetSize(width, height);
    }
    return state;
}
}  // namespace

int Screen::Width() {
    return Measured().width;
}
int Screen::Height() {
    return Measured().height;
}
float Screen::Dpi() {
    float dpi = 0;
    if (HasWindow())
        SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(Window::Get().window), &dpi, nullptr, nullptr);
    return dpi > 1 ? dpi : k_usualDpi;
}

bool Screen::Open(int width, int height, bool hidden) {
    auto& state = Static<ScreenState>();
    state.Close();
    state.SetSize(width, height);
    Window& window = Window::Get();
    state.isOpen = (!hidden && window.Open(nullptr, state.width, state.height)) ||
                   window.Open("offscreen", state.width, state.height);
    if (!state.isOpen) LogError(std::string("there is no way to draw: ") + SDL_GetError());
    return state.isOpen;
}
void Screen::Close() {
    Static<ScreenState>().Close();
}
bool Screen::IsOpen() {
    return Static<ScreenState>().isOpen;
}
unsigned Screen::CardNumber() {
    return Window::Get().number;
}
bool Screen::HasWindow() {
    return Window::Get().isSeen;
}

void Screen::Resize(int width, int height) {
    if (HasWindow()) return;
    Static<ScreenState>().SetSize(width, height);
    WindowNotices().CallEach("a window notice", WindowNotice::Resized);
}

bool Screen::Save(const std::string& path) {
    Image picture = DrawnFrame::Read();
    if (picture.IsEmpty()) return false;
    constexpr int k_quality = 88;
    Files::Write(path, path.ends_with(".jpg") ? picture.EncodeJpeg(k_quality) : picture.EncodePng());
    return true;
}
