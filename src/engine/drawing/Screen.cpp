#include "engine/drawing/Screen.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <mutex>
#include <utility>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Static.h"
#include "engine/drawing/DrawnFrame.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/platform/WindowNotices.h"

namespace {
constexpr const char* k_shape = "windowShape";  // in the preferences
enum Shape { Restored, Maximised, FullScreen };
constexpr float k_usualDpi = 96;
constexpr int k_leastWidth = 640, k_leastHeight = 480;  // text is unreadable in smaller ones
constexpr int k_titleBar = 40, k_sideBorders = 10;
constexpr int k_panels = 60;  // kept free for them, as Wayland doesn't tell how large they are

/// The window and everything needed to draw into it. A hidden one is kept for the next caller, which saves
/// tests most of their time; and things on the graphics card can be freed until the very end.
struct Window {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // Workers reach the card through a second window, which is never shown.
    SDL_Window* workersWindow = nullptr;
    SDL_GLContext workersContext = nullptr;
    std::mutex workers;
    bool hasVideo = false;  // the system's video part was started for this one
    bool isSeen = false;
    bool wasMaximised = false;  // before it filled the screen
    unsigned number = 0;

    static Window& Get() {
        static Window* state = new Window;
        return *state;
    }

    /// Uses the system's choice of a driver, or a named one.
    bool Open(const char* driver, int width, int height) {
        if (context && driver && !isSeen) return true;
        Close();
        if (driver)  // even if the player's environment names another
            SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, driver, SDL_HINT_OVERRIDE);
        else
            SDL_ResetHint(SDL_HINT_VIDEODRIVER);
        SDL_SetHint(SDL_HINT_QUIT_ON_LAST_WINDOW_CLOSE, "0");  // the workers' window never closes
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");   // the click that activates it counts
        SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // composed text arrives complete
        SDL_setenv("SDL_VIDEO_X11_WMCLASS", "Hallowfen", 0);   // the name in docks, for Wayland, too
        hasVideo = SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
        if (!hasVideo) return false;
        std::string_view chosen = SDL_GetCurrentVideoDriver();
        isSeen = chosen != "offscreen" && chosen != "dummy";
        int x = SDL_WINDOWPOS_CENTERED, y = SDL_WINDOWPOS_CENTERED;
        int shape = isSeen ? Preferences::GetInt(k_shape) : Restored;
        if (SDL_Rect room; isSeen && SDL_GetDisplayUsableBounds(0, &room) == 0) {
            if (shape == Restored && room.h < height + k_titleBar + k_panels) shape = Maximised;
            Rect place = Screen::PlaceIn({float(room.x), float(room.y), float(room.w), float(room.h)},
                                         float(width), float(height));
            x = int(place.x), y = int(place.y), width = int(place.width), height = int(place.height);
        }
        if (isSeen || driver) {
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
            SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
            window = SDL_CreateWindow("Hallowfen", x, y, width, height,
                                      SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
            // Small screens may not have room for more than the new window.
            if (window)
                SDL_SetWindowMinimumSize(window, std::min(k_leastWidth, width),
                                         std::min(k_leastHeight, height));
            if (window) context = SDL_GL_CreateContext(window);
        } else {
            SDL_SetError("there is no display");  // so SDL chose a driver that shows nothing
        }
        if (!context) {
            std::string reason = SDL_GetError();
            Close();  // would replace the reason if SDL 3 does the work for SDL 2
            SDL_SetError("%s", reason.c_str());
            return false;
        }
        SDL_GL_SetSwapInterval(1);
        static unsigned count = 0;
        number = ++count;
        OpenForWorkers();
        if (shape != Restored) {
            // Until a Wayland window has shown a picture, maximising gives it a wrong size, or ends it.
            glClear(GL_COLOR_BUFFER_BIT);
            SDL_GL_SwapWindow(window);
            if (shape == Maximised) SDL_MaximizeWindow(window);
            if (shape == FullScreen) SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
        }
        return true;
    }

    void OpenForWorkers() {
        std::lock_guard guard(workers);
        SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 1);
        workersWindow = SDL_CreateWindow("Hallowfen", 0, 0, 1, 1, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN);
        if (workersWindow) workersContext = SDL_GL_CreateContext(workersWindow);
        SDL_GL_SetAttribute(SDL_GL_SHARE_WITH_CURRENT_CONTEXT, 0);
        SDL_GL_MakeCurrent(window, context);
    }

    void Close() {
        std::lock_guard guard(workers);
        number = 0;
        isSeen = false;
        if (workersContext) SDL_GL_DeleteContext(std::exchange(workersContext, nullptr));
        if (workersWindow) SDL_DestroyWindow(std::exchange(workersWindow, nullptr));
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

CardAccess::CardAccess() : m_isMain(mainthread::IsCurrent()) {
    Window& window = Window::Get();
    if (m_isMain) {
        m_number = Screen::IsOpen() ? window.number : 0;
        return;
    }
    window.workers.lock();
    if (window.workersContext && SDL_GL_MakeCurrent(window.workersWindow, window.workersContext) == 0)
        m_number = window.number;
}
CardAccess::~CardAccess() {
    if (m_isMain) return;
    if (m_number) {
        glFinish();  // so that the main thread can use it at once
        SDL_GL_MakeCurrent(nullptr, nullptr);
    }
    SDL_TLSCleanup();  // SDL only does this for threads that it started itself
    Window::Get().workers.unlock();
}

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

Rect Screen::PlaceIn(Rect room, float width, float height) {
    room.width -= k_sideBorders;
    room.height -= k_titleBar;
    float fitting = std::min(room.width / width, (room.height - k_panels) / height);
    // On large screens, which have small pixels, take up half of the screen.
    float scale = std::max(fitting / 2, std::min(fitting, 1.f));
    width *= scale;
    height *= scale;
    return {room.x + (room.width - width) / 2, room.y + (room.height - height) / 2, width, height};
}

bool Screen::Open(int width, int height, bool hidden) {
    auto& state = Static<ScreenState>();
    state.Close();
    state.SetSize(width, height);
    state.isOpen = Window::Get().Open(hidden ? "offscreen" : nullptr, state.width, state.height);
    if (!state.isOpen) LogError(std::string("nothing can be drawn: ") + SDL_GetError());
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

void Screen::SwitchFullScreen() {
    if (!HasWindow()) return;
    Window& shown = Window::Get();
    uint32_t flags = SDL_GetWindowFlags(shown.window);
    if (flags & SDL_WINDOW_FULLSCREEN) {
        SDL_SetWindowFullscreen(shown.window, 0);
        if (shown.wasMaximised) SDL_MaximizeWindow(shown.window);
        return;
    }
    // SDL itself doesn't get back to a maximised window: on X11 it ends up small, and Weston ends the game.
    shown.wasMaximised = flags & SDL_WINDOW_MAXIMIZED;
    if (shown.wasMaximised) SDL_RestoreWindow(shown.window);
    SDL_SetWindowFullscreen(shown.window, SDL_WINDOW_FULLSCREEN_DESKTOP);
}
void Screen::Remember() {
    if (!HasWindow()) return;
    uint32_t flags = SDL_GetWindowFlags(Window::Get().window);
    // SDL forgets that a minimised window was maximised, but not that it filled the screen.
    if ((flags & SDL_WINDOW_MINIMIZED) && !(flags & SDL_WINDOW_FULLSCREEN)) return;
    Preferences::SetInt(k_shape, flags & SDL_WINDOW_FULLSCREEN  ? FullScreen
                                 : flags & SDL_WINDOW_MAXIMIZED ? Maximised
                                                                : Restored);
}

void Screen::SetIcon(const Image& icon) {
    if (!HasWindow() || icon.IsEmpty()) return;
    SDL_Surface* surface =
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<uint8_t*>(icon.Row(0)), icon.Width(), icon.Height(), 32,
                                           icon.Width() * 4, SDL_PIXELFORMAT_RGBA32);
    if (surface) SDL_SetWindowIcon(Window::Get().window, surface);
    SDL_FreeSurface(surface);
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
