#include "engine/input/WindowEvents.h"

#include <SDL.h>

#include <string>

#include "engine/audio/AudioDevice.h"
#include "engine/core/Static.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/WindowNotices.h"

namespace {
void Tell(WindowNotice notice) {
    WindowNotices().CallEach("a window notice", notice);
}

/// Converts from the window's own units, which aren't always pixels, with y downwards.
Vector2 ToPixels(uint32_t window, float x, float y) {
    int width = 0, height = 0;
    if (SDL_Window* found = SDL_GetWindowFromID(window)) SDL_GetWindowSize(found, &width, &height);
    if (width <= 0 || height <= 0) return {x, float(Screen::Height()) - y};
    return {x * float(Screen::Width()) / float(width), float(Screen::Height()) * (1 - y / float(height))};
}

std::string KeyName(const SDL_Keysym& key) {
    if (key.sym == SDLK_RETURN || key.sym == SDLK_KP_ENTER) return "Enter";
    // Shortcuts use Latin letters: on other keyboards, they are found by position.
    bool isOtherLetter = key.sym > 0x7f && !(key.sym & SDLK_SCANCODE_MASK);
    return isOtherLetter ? SDL_GetScancodeName(key.scancode) : SDL_GetKeyName(key.sym);
}

struct Shortcuts {
    bool isCtrlHeld = false;
    bool isLastKey = false;   // its letter may also arrive as text
    bool isAltEnter = false;  // since Enter was pressed, even if Alt is released first
};
void ReadKey(const SDL_KeyboardEvent& event) {
    Shortcuts& shortcuts = Static<Shortcuts>();
    bool isDown = event.type == SDL_KEYDOWN;
    bool isEnter = event.keysym.sym == SDLK_RETURN;
    if (isEnter && isDown && !event.repeat) shortcuts.isAltEnter = event.keysym.mod & KMOD_LALT;
    bool isAltEnter = isEnter && shortcuts.isAltEnter;
    // On release, because some window managers take the focus away while they switch: a key that is still
    // held would count as pressed again, and switch back.
    if (!isDown && (isAltEnter || event.keysym.sym == SDLK_F11)) Screen::SwitchFullScreen();
    if (isAltEnter) return;
    // Keys for more letters have other names, wherever they are, and Ctrl with Alt is AltGr on some systems.
    bool isCtrl = event.keysym.sym == SDLK_LCTRL || event.keysym.sym == SDLK_RCTRL;
    if (isCtrl) shortcuts.isCtrlHeld = isDown;
    shortcuts.isLastKey = !isCtrl && shortcuts.isCtrlHeld && !(event.keysym.mod & KMOD_ALT);
    inject::Key(KeyName(event.keysym), isDown, shortcuts.isLastKey);
}

struct MouseButton {
    bool isHeld = false;  // since it was pressed over this window
    /// SDL missed its release, so it will swallow the next press and only report that one's end.
    bool isNextPressUntold = false;
};
bool IsHeldAnywhere() {
    return SDL_GetGlobalMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK;
}
void NoticeMissedRelease() {
    MouseButton& button = Static<MouseButton>();
    if (!button.isHeld && (SDL_GetMouseState(nullptr, nullptr) & SDL_BUTTON_LMASK) && !IsHeldAnywhere())
        button.isNextPressUntold = true;
}
void SetHeld(bool isHeld) {
    Static<MouseButton>() = {.isHeld = isHeld};
}
/// Ends the mouse button's press without a click.
void LoseMouse() {
    Static<MouseButton>().isHeld = false;
    inject::LoseMouse();
}

struct TouchScreen {
    SDL_TouchID id = 0;  // of the last one touched
};
/// Ends all touches without a click.
void LoseFingers() {
    for (const Touch& touch : Input::Touches())
        inject::Touch(touch.id, touch.position, TouchPhase::Cancelled);
}
/// If the desktop takes fingers for a gesture of its own, SDL forgets them, but sends no event for it.
void NoticeLostFingers() {
    SDL_TouchID screen = Static<TouchScreen>().id;
    if (screen && !Input::Touches().empty() && SDL_GetNumTouchFingers(screen) == 0) LoseFingers();
}

void ReadNotice(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_MINIMIZED:
            LoseFingers();
            LoseMouse();
            return Tell(WindowNotice::Minimised);
        case SDL_WINDOWEVENT_RESTORED: return Tell(WindowNotice::Restored);
        case SDL_WINDOWEVENT_FOCUS_LOST: return Tell(WindowNotice::FocusLost);
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            // It may have been released over another window, which isn't reported here.
            if (Static<MouseButton>().isHeld && !IsHeldAnywhere()) LoseMouse();
            return Tell(WindowNotice::FocusGained);
        case SDL_WINDOWEVENT_SIZE_CHANGED: return Tell(WindowNotice::Resized);
        case SDL_WINDOWEVENT_CLOSE: return Tell(WindowNotice::CloseAsked);
    }
}

void ReadTouch(const SDL_TouchFingerEvent& event, TouchPhase phase) {
    if (event.touchId < 0) return;  // the mouse or a pen, which are reported separately
    Static<TouchScreen>().id = event.touchId;
    Vector2 pixels(event.x * float(Screen::Width()), (1 - event.y) * float(Screen::Height()));
    inject::Touch(int(event.fingerId), pixels, phase);
}
}  // namespace

void ReadWindowEvent(const SDL_Event& event) {
    switch (event.type) {
        case SDL_WINDOWEVENT: return ReadNotice(event.window);
        case SDL_QUIT: return Tell(WindowNotice::CloseAsked);  // a request to end the process
        case SDL_AUDIODEVICEREMOVED:
            if (event.adevice.which) AudioDevice::NoticeLoss();  // 0 if it wasn't in use
            return;
        case SDL_FINGERDOWN: return ReadTouch(event.tfinger, TouchPhase::Began);
        case SDL_FINGERMOTION: return ReadTouch(event.tfinger, TouchPhase::Moved);
        case SDL_FINGERUP: return ReadTouch(event.tfinger, TouchPhase::Ended);
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return;
            if (Static<MouseButton>().isNextPressUntold && IsHeldAnywhere()) SetHeld(true);
            return inject::Mouse(
                ToPixels(event.motion.windowID, float(event.motion.x), float(event.motion.y)),
                Static<MouseButton>().isHeld);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            if (event.button.which == SDL_TOUCH_MOUSEID || event.button.button != SDL_BUTTON_LEFT) return;
            Vector2 pixels = ToPixels(event.button.windowID, float(event.button.x), float(event.button.y));
            bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
            if (!isDown && Static<MouseButton>().isNextPressUntold) inject::Mouse(pixels, true);
            SetHeld(isDown);
            return inject::Mouse(pixels, isDown);
        }
        case SDL_MOUSEWHEEL:  // as the player has set it
            return inject::Wheel(event.wheel.preciseY, event.wheel.preciseX);
        case SDL_KEYDOWN:
        case SDL_KEYUP: return ReadKey(event.key);
        case SDL_TEXTINPUT:
            if (!Static<Shortcuts>().isLastKey) inject::Text(event.text.text);
            return;
        case SDL_TEXTEDITING: return inject::Composition(event.edit.text);
        case SDL_TEXTEDITING_EXT:
            inject::Composition(event.editExt.text);
            return SDL_free(event.editExt.text);
    }
}

void ReadWindowEvents() {
    if (!SDL_WasInit(SDL_INIT_EVENTS)) return;
    for (SDL_Event event; SDL_PollEvent(&event);) ReadWindowEvent(event);
    NoticeMissedRelease();
    NoticeLostFingers();
}
