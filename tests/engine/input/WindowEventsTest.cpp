#include "engine/input/WindowEvents.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/WindowNotices.h"

namespace {
std::string notices;
int s_fingersDown = 1;

/// An invisible window, half as large as the screen's pixels; the test sends its events.
struct WindowEvents : testing::Test {
    void SetUp() override {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0);
        window = SDL_CreateWindow("", 0, 0, Screen::Width() / 2, Screen::Height() / 2, SDL_WINDOW_HIDDEN);
        RunFrame();
        notices.clear();
        WindowNotices().Add([](WindowNotice notice) { notices += EnumText(notice) + " "; });
    }
    void TearDown() override {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    SDL_Event Event(uint32_t type) {
        SDL_Event event{};
        event.type = type;
        event.window.windowID = SDL_GetWindowID(window);  // at the same position in all events that have one
        return event;
    }
    void Button(uint32_t type, int x, int y, uint32_t mouse = 0) {
        SDL_Event event = Event(type);
        event.button.button = SDL_BUTTON_LEFT;
        event.button.which = mouse;
        event.button.x = x;
        event.button.y = y;
        SDL_PushEvent(&event);
    }
    void Window(uint8_t what) {
        SDL_Event event = Event(SDL_WINDOWEVENT);
        event.window.event = what;
        SDL_PushEvent(&event);
    }
    SDL_Window* window = nullptr;
};
}  // namespace

/// Replaces SDL's, which only knows the fingers on a real touch screen.
extern "C" int SDL_GetNumTouchFingers(SDL_TouchID) {
    return s_fingersDown;
}

TEST_F(WindowEvents, BecomeInputInPixelsFromTheBottom) {
    Button(SDL_MOUSEBUTTONDOWN, 99, 99, SDL_TOUCH_MOUSEID);  // a finger that the system also shows as a mouse
    Button(SDL_MOUSEBUTTONDOWN, 10, 20);
    SDL_Event finger = Event(SDL_FINGERDOWN);
    finger.tfinger.touchId = 1;
    finger.tfinger.fingerId = 4;
    finger.tfinger.x = 0.25f;
    finger.tfinger.y = 0.25f;
    SDL_PushEvent(&finger);
    finger.tfinger.touchId = -2;  // a pen that the system also shows as a mouse
    finger.tfinger.fingerId = 5;
    SDL_PushEvent(&finger);
    SDL_Event wheel = Event(SDL_MOUSEWHEEL);
    wheel.wheel.y = 2;
    wheel.wheel.preciseY = 2;
    wheel.wheel.x = -1;
    wheel.wheel.preciseX = -1;
    wheel.wheel.direction = SDL_MOUSEWHEEL_FLIPPED;  // as the player prefers it
    SDL_PushEvent(&wheel);
    SDL_Event key = Event(SDL_KEYDOWN);
    key.key.keysym.sym = SDLK_ESCAPE;
    SDL_PushEvent(&key);
    key.key.keysym.sym = SDLK_RETURN;
    SDL_PushEvent(&key);
    RunFrame();
    EXPECT_TRUE(Input::WentDown("MainAction"));
    EXPECT_EQ(Input::MousePosition(), Vector2(20, float(Screen::Height()) - 40));
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].id, 4);
    EXPECT_EQ(Input::Touches()[0].position, Vector2(float(Screen::Width()), float(Screen::Height()) * 3) / 4);
    EXPECT_FLOAT_EQ(Input::Axis("MouseScrollWheel"), 0.2f);
    EXPECT_FLOAT_EQ(Input::Axis("MouseScrollSideways"), -0.1f);
    EXPECT_TRUE(Input::IsHeld("Back"));
    ASSERT_EQ(Input::Keyboard().size(), 2u);
    EXPECT_EQ(Input::Keyboard()[1].key, "Enter");

    // A minimised window releases everything.
    Window(SDL_WINDOWEVENT_MINIMIZED);
    RunFrame();
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Cancelled);
    EXPECT_TRUE(Input::WentUp("MainAction"));
}

TEST_F(WindowEvents, AFingerEndsWhenTheDesktopTakesItForAGesture) {
    SDL_Event finger = Event(SDL_FINGERDOWN);
    finger.tfinger.touchId = 1;
    SDL_PushEvent(&finger);
    RunFrame();
    s_fingersDown = 0;
    RunFrame();
    s_fingersDown = 1;
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Cancelled);
}

TEST_F(WindowEvents, EnterWithAltIsNotForTheGame) {
    auto heard = [&](uint32_t type, int modifiers, int repeat) {
        SDL_Event key = Event(type);
        key.key.keysym = {.sym = SDLK_RETURN, .mod = uint16_t(modifiers)};
        key.key.repeat = uint8_t(repeat);
        SDL_PushEvent(&key);
        RunFrame();
        return Input::Keyboard().size();
    };
    EXPECT_EQ(heard(SDL_KEYDOWN, KMOD_LALT, 0), 0u);
    EXPECT_EQ(heard(SDL_KEYDOWN, 0, 1), 0u) << "Alt was released first";
    EXPECT_EQ(heard(SDL_KEYUP, 0, 0), 0u);
    EXPECT_EQ(heard(SDL_KEYDOWN, 0, 0), 1u);
}

TEST_F(WindowEvents, APressReleasedInAnotherWindowEnds) {
    SDL_Event motion = Event(SDL_MOUSEMOTION);
    motion.motion.state = SDL_BUTTON_LMASK;
    for (bool isOver : {false, true}) {
        if (!isOver) Button(SDL_MOUSEBUTTONDOWN, 10, 20);
        Window(isOver ? SDL_WINDOWEVENT_FOCUS_GAINED : SDL_WINDOWEVENT_FOCUS_LOST);
        RunFrame();
        EXPECT_EQ(Input::IsMouseLost(), isOver);
        SDL_PushEvent(&motion);
        RunFrame();
        EXPECT_EQ(Input::IsHeld("MainAction"), !isOver);
    }
}

TEST_F(WindowEvents, AreAlsoReportedOutsideFrames) {
    for (int what : {SDL_WINDOWEVENT_FOCUS_LOST, SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_RESTORED,
                     SDL_WINDOWEVENT_FOCUS_GAINED, SDL_WINDOWEVENT_SIZE_CHANGED, SDL_WINDOWEVENT_CLOSE})
        Window(uint8_t(what));
    SDL_Event quit = Event(SDL_QUIT);
    SDL_PushEvent(&quit);
    ReadWindowEvents();
    EXPECT_EQ(notices, "FocusLost Minimised Restored FocusGained Resized CloseAsked CloseAsked ");
}

TEST_F(WindowEvents, TextInputIsActiveOnlyWhileAFieldNeedsIt) {
    EXPECT_FALSE(SDL_IsTextInputActive());
    Input::SetTyping(true, {10, 10, 100, 30});
    RunFrame();
    EXPECT_TRUE(SDL_IsTextInputActive());
    SDL_Event text = Event(SDL_TEXTINPUT);
    SDL_strlcpy(text.text.text, "ü", sizeof text.text.text);
    ReadWindowEvent(text);  // SDL 2 on top of SDL 3 crashes when a program pushes text
    RunFrame();
    ASSERT_EQ(Input::Keyboard().size(), 1u);
    EXPECT_EQ(Input::Keyboard()[0].text, "ü");

    auto press = [&](SDL_Scancode place, SDL_Keycode letter, int modifiers, const char* typed) {
        SDL_Event key = Event(SDL_KEYDOWN);
        key.key.keysym = {.scancode = place, .sym = letter, .mod = uint16_t(modifiers)};
        ReadWindowEvent(key);
        SDL_strlcpy(text.text.text, typed, sizeof text.text.text);
        ReadWindowEvent(text);
        RunFrame();
        std::string heard;
        for (const Input::Typed& each : Input::Keyboard())
            heard += (each.withCtrl ? "Ctrl+" : "") + each.key + each.text + " ";
        return heard;
    };
    EXPECT_EQ(press(SDL_SCANCODE_RCTRL, SDLK_UNKNOWN, KMOD_RCTRL, "œ"), " œ ")
        << "a modifier for additional letters";
    EXPECT_EQ(press(SDL_SCANCODE_LCTRL, SDLK_LCTRL, KMOD_LCTRL, "龙"), "Left Ctrl 龙 ") << "an input method";
    EXPECT_EQ(press(SDL_SCANCODE_A, U'ф', KMOD_LCTRL, "ф"), "Ctrl+A ") << "on a Russian keyboard";
    EXPECT_EQ(press(SDL_SCANCODE_A, 'a', KMOD_LCTRL | KMOD_RALT, "ą"), "A ą ") << "AltGr";

    // Text that an input method still had for the last field is dropped. Another event stands in for it.
    Input::SetTyping(true);
    RunFrame();
    static bool isDropped;
    WindowNotices().Add([](WindowNotice) { isDropped = !SDL_HasEvent(SDL_KEYMAPCHANGED); });
    Window(SDL_WINDOWEVENT_FOCUS_GAINED);
    SDL_Event late = Event(SDL_KEYMAPCHANGED);
    SDL_PushEvent(&late);
    RunFrame();
    EXPECT_TRUE(SDL_IsTextInputActive());
    EXPECT_TRUE(isDropped);
    Input::SetTyping(false);
    RunFrame();
    EXPECT_FALSE(SDL_IsTextInputActive());
}
