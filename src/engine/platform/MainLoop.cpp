#include "engine/platform/MainLoop.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>

#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/core/World.h"
#include "engine/files/Preferences.h"
#include "engine/input/WindowEvents.h"
#include "engine/platform/Reminders.h"

namespace {
constexpr double k_patience = 10;  // seconds that the main thread has for saving without a display

volatile std::sig_atomic_t s_isAskedToEnd = 0;
std::atomic<bool> s_isDisplayGone = false;  // another thread has noticed it

void Sleep(double seconds) {
    if (seconds > 0) std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
}

/// Saves at once, as no frame can be drawn any more.
[[noreturn]] void SaveAndExit() {
    World::Get().StartAll();
    App::Quitting().CallEach("the notice of the end");
    Preferences::Save();
    std::_Exit(1);
}

using LossHandler = int (*)(void* display);
using RefusalHandler = int (*)(void* display, void* error);
RefusalHandler s_usualHandler = nullptr;
void (*s_unlockDisplay)(void* display) = nullptr;

/// Xlib calls this on the thread that needed the display, and ends the process when it returns.
int EndWithoutDisplay(void* display) {
    LogError("the X server is gone");
    if (mainthread::IsCurrent()) SaveAndExit();
    s_isDisplayGone = true;
    s_unlockDisplay(display);  // or the main thread would wait for this one
    Sleep(k_patience);
    return 0;
}

/// The window may vanish before the server does.
int EndAfterRefusal(void* display, void* error) {
    LogError("the X server refused a request");
    if (!mainthread::IsCurrent()) return 0;
    std::atexit(&SaveAndExit);
    return s_usualHandler(display, error);  // says what was refused, and exits
}
}  // namespace

MainLoop::MainLoop(bool isPaced) : m_isPaced(isPaced) {
    WindowNotices().Add({this, &MainLoop::Follow});
}

int MainLoop::Run() {
    while (!App::IsQuitting()) Step();
    End();
    return *AppState::Get().exitCode;
}

void MainLoop::QuitOnSignals() {
    for (int signal : {SIGTERM, SIGINT, SIGHUP})  // SIGHUP: the terminal was closed; nohup ignores it
        if (std::signal(signal, [](int) { s_isAskedToEnd = 1; }) == SIG_IGN) std::signal(signal, SIG_IGN);
    std::signal(SIGPIPE, SIG_IGN);  // a closed connection is a normal result, and must not end the process
}

void MainLoop::SaveIfDisplayEnds() {
    const char* driver = SDL_GetCurrentVideoDriver();
    if (!driver || std::string_view(driver) != "x11") return;  // Wayland's end arrives as an event
    void* xlib = SDL_LoadObject("libX11.so.6");
    auto setLossHandler =
        reinterpret_cast<LossHandler (*)(LossHandler)>(SDL_LoadFunction(xlib, "XSetIOErrorHandler"));
    auto setRefusalHandler =
        reinterpret_cast<RefusalHandler (*)(RefusalHandler)>(SDL_LoadFunction(xlib, "XSetErrorHandler"));
    s_unlockDisplay = reinterpret_cast<void (*)(void*)>(SDL_LoadFunction(xlib, "XUnlockDisplay"));
    if (!setLossHandler || !setRefusalHandler || !s_unlockDisplay) return;
    setLossHandler(&EndWithoutDisplay);
    s_usualHandler = setRefusalHandler(&EndAfterRefusal);
}
void MainLoop::EndIfDisplayIsGone() {
    if (s_isDisplayGone) SaveAndExit();
}

void MainLoop::Step() {
    if (s_isAskedToEnd) {  // only reset when it was seen, or one that arrives in between would be lost
        s_isAskedToEnd = 0;
        App::Quit();
    }
    if (IsStandingStill()) {
        Sleep(0.05);
        Reminders::TellDue();
        ReadWindowEvents();
    } else if (m_isPaused) {
        RunFrame(false);
        Sleep(0.005);
    } else {
        RunFrame();
        if (m_isPaced) WaitForNextFrame();
    }
}

bool MainLoop::IsStandingStill() const {
    return m_isPaused && !MustWait(m_pausedSince);
}

bool MainLoop::MustWait(double since) const {
    return Time::Reading() - since < patience && !UnfinishedWork::Names().empty();
}

void MainLoop::WaitForNextFrame() {
    // Drawing may wait for the display; waking slightly early keeps the two in step.
    constexpr double k_early = 0.001;
    double now = Time::Reading();
    m_nextFrame = std::max(m_nextFrame + 1.0 / App::FrameRate(), now);
    Sleep(m_nextFrame - now - k_early);
}

void MainLoop::Follow(WindowNotice notice) {
    switch (notice) {
        case WindowNotice::Minimised: return Pause(true);
        case WindowNotice::Restored: return Pause(false);
        case WindowNotice::FocusLost: return App::Focused().CallEach("the notice of the focus", false);
        case WindowNotice::FocusGained: return App::Focused().CallEach("the notice of the focus", true);
        case WindowNotice::CloseAsked: return App::Quit();
        case WindowNotice::Resized: return;
    }
}

void MainLoop::Pause(bool paused) {
    if (m_isPaused == paused) return;
    m_isPaused = paused;
    m_pausedSince = Time::Reading();
    frameclock::Hold(paused);
    World::Get().StartAll();  // what the last frame created must be saved too
    App::Paused().CallEach("the notice of a pause", paused);
}

void MainLoop::End() {
    frameclock::Hold(false);  // things to be saved may have to wait for something
    World::Get().StartAll();
    App::Quitting().CallEach("the notice of the end");
    double since = Time::Reading();
    RunFrame(!m_isPaused);
    while (MustWait(since)) {
        Sleep(0.002);
        RunFrame(!m_isPaused);
    }
    if (std::string names = UnfinishedWork::Names(); !names.empty())
        LogError("the game ends although this is not done: " + names);
    World::Get().Clear();  // its last hooks may set preferences
    Preferences::Save();
}
