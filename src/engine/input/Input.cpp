#include "engine/input/Input.h"

#include <SDL.h>

#include <algorithm>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Register.h"
#include "engine/input/WindowEvents.h"

namespace {
constexpr float k_axisPerNotch = 0.1f;
constexpr const char* k_mouseKey = "Mouse";  // the mouse's main button counts as a key

/// Something that the player did, kept until its frame.
struct Change {
    enum class Kind { Touch, Mouse, Wheel, Key, Typed, Composition } kind;
    int finger = 0;
    Vector2 pixels;
    TouchPhase phase = TouchPhase::Began;
    bool held = false;
    Vector2 notches;
    Input::Typed typed;  // the key's name or the text

    bool HasSameSource(const Change& other) const {
        return kind == other.kind && finger == other.finger &&
               (kind != Kind::Key || typed.key == other.typed.key);
    }
};

struct KeyState {
    bool held = false;
    int changedIn = -1;  // the frame of the last change
};

bool IsOver(TouchPhase phase) {
    return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled;
}

class InputState {
public:
    static InputState& Get() { return Static<InputState>(); }
    /// What the game currently sees.
    static const InputState& Seen() {
        static const InputState nothing;
        return Get().isHidden ? nothing : Get();
    }

    void BeginFrame() {
        std::erase_if(touches, [](const Touch& touch) { return IsOver(touch.phase); });
        for (Touch& touch : touches) touch.phase = TouchPhase::Held;
        wheel = {};
        isMouseLost = false;
        typed.clear();
        m_composed = composition;
        m_typedBefore = 0;

        std::vector<Change> arrived;
        arrived.swap(changes);
        for (Change& change : arrived) {
            bool mustWait = std::any_of(changes.begin(), changes.end(),
                                        [&](const Change& earlier) { return earlier.HasSameSource(change); });
            if (mustWait || !Apply(change)) changes.push_back(std::move(change));
        }
    }

    const KeyState* FindKey(std::string_view button) const;

    bool isHidden = false;
    std::vector<Touch> touches;
    Vector2 mouse;
    bool isMouseLost = false;
    Vector2 wheel;
    std::vector<Input::Typed> typed;
    std::string composition;
    Map<std::string, KeyState> keys;
    std::vector<Change> changes;

private:
    /// False if the change must wait for the next frame.
    bool Apply(const Change& change) {
        switch (change.kind) {
            case Change::Kind::Touch: return ApplyTouch(change);
            case Change::Kind::Mouse:
                if (!SetKey(k_mouseKey, change.held)) return false;
                isMouseLost = IsOver(change.phase);
                if (!isMouseLost) mouse = change.pixels;
                return true;
            case Change::Kind::Key: return SetKey(change.typed.key, change.held);
            case Change::Kind::Wheel: wheel += change.notches * k_axisPerNotch; return true;
            case Change::Kind::Typed: Type(change.typed); return true;
            case Change::Kind::Composition: Compose(change.typed.text); return true;
        }
        return true;
    }

    void Compose(const std::string& text) {
        composition = text;
        if (text.empty()) return;
        m_composed = text;
        m_typedBefore = typed.size();
    }
    void Type(const Input::Typed& next) {
        typed.push_back(next);
        if (next.text.empty() || !m_composed.starts_with(next.text)) return;
        // The system reports the key that ended the composition, such as Enter, before the composed text. A
        // long one arrives in parts.
        std::rotate(typed.begin() + ptrdiff_t(m_typedBefore++), typed.end() - 1, typed.end());
        m_composed.erase(0, next.text.size());
    }

    bool ApplyTouch(const Change& change) {
        auto touch = std::find_if(touches.begin(), touches.end(),
                                  [&](auto& each) { return each.id == change.finger; });
        if (change.phase == TouchPhase::Began) {
            if (touch != touches.end() && IsOver(touch->phase)) return false;
            if (touch != touches.end()) touches.erase(touch);  // the end of the last touch was lost
            touches.push_back(
                {change.finger, change.pixels, change.pixels, TouchPhase::Began, Time::FrameClock()});
            return true;
        }
        if (touch == touches.end() || IsOver(touch->phase)) return true;
        if (touch->phase == TouchPhase::Began) return false;
        if (IsOver(change.phase))
            touch->phase = change.phase;
        else if (!(touch->position == change.pixels))
            touch->phase = TouchPhase::Moved;
        touch->position = change.pixels;
        return true;
    }

    bool SetKey(const std::string& name, bool held) {
        KeyState& key = keys.GetOrAdd(name);
        if (key.changedIn == Time::FrameNumber()) return false;
        if (key.held != held) key = {held, Time::FrameNumber()};
        return true;
    }

    std::string m_composed;    // the last composition, without what has been typed of it in this frame
    size_t m_typedBefore = 0;  // how many of `typed` are older than it
};

/// The key behind each button.
Map<std::string, std::string>& Buttons() {
    static auto* buttons = new Map<std::string, std::string>{
        {"MainAction", k_mouseKey}, {"Spacebar", "Space"}, {"Back", "Escape"}};
    return *buttons;
}

const KeyState* InputState::FindKey(std::string_view button) const {
    const std::string* key = Buttons().Find(button);
    if (!key) throw RangeError("there is no button " + std::string(button));
    return keys.Find(*key);
}

/// Where text is being typed, for the window system.
struct Typing {
    bool isOn = false;
    Rect pixels;
    bool isNew = true;  // a different field than before

    /// An input method may still hold letters for the previous field, and deliver them when typing resumes.
    void Follow() {
        if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
        bool isOther = std::exchange(isNew, false);
        if (SDL_IsTextInputActive()) {
            if (!isOn || isOther) SDL_StopTextInput();
        } else if (isOn) {
            SDL_StartTextInput();
            SDL_PumpEvents();
            SDL_FlushEvents(SDL_TEXTEDITING, SDL_TEXTEDITING_EXT);
        }
    }
    void ShowPlace() const {
        SDL_Window* window = SDL_GL_GetCurrentWindow();
        if (!window) return;
        int width = 0;
        SDL_GetWindowSize(window, &width, nullptr);
        float scale = float(width) / float(Screen::Width());  // the window's own units aren't always pixels
        SDL_Rect place{int(pixels.x * scale),
                       int((float(Screen::Height()) - pixels.y - pixels.height) * scale),
                       int(pixels.width * scale), int(pixels.height * scale)};
        SDL_SetTextInputRect(&place);
    }
};
}  // namespace

const std::vector<Touch>& Input::Touches() {
    return InputState::Seen().touches;
}
Vector2 Input::MousePosition() {
    return InputState::Get().mouse;
}

bool Input::IsHeld(std::string_view button) {
    const KeyState* key = InputState::Seen().FindKey(button);
    return key && key->held;
}
bool Input::WentDown(std::string_view button) {
    const KeyState* key = InputState::Seen().FindKey(button);
    return key && key->held && key->changedIn == Time::FrameNumber();
}
bool Input::WentUp(std::string_view button) {
    const KeyState* key = InputState::Seen().FindKey(button);
    return key && !key->held && key->changedIn == Time::FrameNumber();
}
bool Input::IsMouseLost() {
    return InputState::Seen().isMouseLost;
}

float Input::Axis(std::string_view axis) {
    if (axis == "MouseScrollWheel") return InputState::Seen().wheel.y;
    if (axis == "MouseScrollSideways") return InputState::Seen().wheel.x;
    throw RangeError("there is no axis " + std::string(axis));
}

const std::vector<Input::Typed>& Input::Keyboard() {
    return InputState::Seen().typed;
}
const std::string& Input::Composition() {
    return InputState::Seen().composition;
}

void Input::SetTyping(bool on, Rect pixels) {
    Static<Typing>() = {on, pixels};
    InputState::Get().composition.clear();  // once typing is over, the system doesn't report this
    if (on) Static<Typing>().ShowPlace();
}

void Input::SetHidden(bool hidden) {
    InputState::Get().isHidden = hidden;
}

void Input::AddButton(std::string_view button, std::string_view key) {
    Buttons().Set(std::string(button), std::string(key));
}

namespace {
void Put(Change change) {
    InputState::Get().changes.push_back(std::move(change));
}
}  // namespace

void inject::Touch(int id, Vector2 pixels, TouchPhase phase) {
    Put({.kind = Change::Kind::Touch, .finger = id, .pixels = pixels, .phase = phase});
}
void inject::Mouse(Vector2 pixels, bool held) {
    Put({.kind = Change::Kind::Mouse, .pixels = pixels, .held = held});
}
void inject::LoseMouse() {
    Put({.kind = Change::Kind::Mouse, .phase = TouchPhase::Cancelled});
}
void inject::Wheel(float notches, float sideways) {
    Put({.kind = Change::Kind::Wheel, .notches = {sideways, notches}});
}
void inject::Key(std::string_view name, bool held, bool withCtrl) {
    // Typed text and keys keep their order, even if the button behind a key has to wait.
    if (held) Put({.kind = Change::Kind::Typed, .typed = {{}, std::string(name), withCtrl}});
    Put({.kind = Change::Kind::Key, .held = held, .typed = {{}, std::string(name)}});
}
void inject::Text(std::string_view text) {
    Composition({});
    Put({.kind = Change::Kind::Typed, .typed = {std::string(text), {}}});
}
void inject::Composition(std::string_view text) {
    Put({.kind = Change::Kind::Composition, .typed = {std::string(text), {}}});
}

void RegisterInput() {
    AddToFrame(FrameStep::Events, [] {
        Static<Typing>().Follow();
        ReadWindowEvents();
        InputState::Get().BeginFrame();
    });
}
