#include "engine/ui/UiInput.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Fonts.h"
#include "engine/platform/Device.h"
#include "engine/text/Utf8.h"
#include "engine/ui/UiEvents.h"

namespace {
struct FocusState {
    Ref<UiInput> input;
};
Ref<UiInput>& Focused() {
    return Static<FocusState>().input;
}

bool IsReturn(std::string_view key) {
    return key == "Return" || key == "Enter";
}

bool IsInCharacter(const std::string& text, int byte) {
    return byte > 0 && byte < int(text.size()) && (uint8_t(text[size_t(byte)]) & 0xc0) == 0x80;
}
bool IsMarkAt(std::string_view text, int byte) {
    text.remove_prefix(size_t(byte));
    return !text.empty() && IsMark(TakeCharacter(text));
}
}  // namespace

void UiInput::Awake() {
    m_place = int(m_value.size());
    Show();
}

/// Leaves out what would be an empty box, such as most emoji, if the field refuses that.
std::string UiInput::Accepted(std::string_view text) const {
    if (!m_needsGlyphs) return std::string(text);
    std::string part;
    while (!text.empty()) {
        char32_t character = TakeCharacter(text);
        if (Fonts::Get().CanShow(character) && !IsInvisible(character)) AppendCharacter(part, character);
    }
    return part;
}

/// As many of the text's characters as fit; the rest must not push out what follows the caret.
std::string_view UiInput::Fitting(std::string_view text) const {
    if (m_limit <= 0) return text;
    int room = m_limit;
    auto take = [&](std::string_view from) {
        std::string_view rest = from;
        while (!rest.empty()) {
            std::string_view after = rest;
            TakeCharacter(after);
            size_t bytes = rest.size() - after.size();
            room -= !m_countsWidth || bytes < 3 ? 1 : bytes == 3 ? 2 : 4;
            if (room < 0) break;
            rest = after;
        }
        return from.substr(0, from.size() - rest.size());
    };
    if (!m_isMarked) take(m_value);
    return take(text);
}

/// The value with a text inserted at the caret, or replacing the selection.
std::string UiInput::With(std::string_view text) const {
    if (text.empty()) return m_value;
    return m_isMarked ? std::string(text) : std::string(m_value).insert(size_t(m_place), text);
}

std::string UiInput::Composed() const {
    return HasFocus() ? Accepted(Input::Composition()) : "";
}

std::string UiInput::Value() const {
    return With(Fitting(Composed()));
}

void UiInput::SetValue(std::string_view value) {
    if (value == m_value) return;
    m_value = value;
    PutCaret(m_place);
    Show();
    UiEvents::Report report(this);
    m_onChange.Invoke(true, this);
    Changed.CallEach("an input's change");
}

bool UiInput::HasFocus() const {
    return Focused() == this;
}

void UiInput::SetFocus(bool focus) {
    if (focus == HasFocus()) return;
    std::string composed = Input::Composition();
    Ref<UiInput> before = std::exchange(Focused(), focus ? Ref<UiInput>(this) : nullptr);
    Input::SetTyping(
        focus, focus && m_label ? UiEvents::InPixels(*m_label->GetNode(), m_label->LocalRect()) : Rect());
    m_isEntered = focus;
    if (focus) m_isMarked = false;
    Show();
    if (!before) return;
    before->Show();
    before->Type(composed);  // it stays, as the player has already seen it there
}

void UiInput::FocusAt(Ref<Node> node) {
    Ref<UiInput> input = node ? node->GetComponent<UiInput>() : nullptr;
    if (input)
        input->SetFocus(true);
    else if (Focused() && !UiEvents::HasButton(node))
        Focused()->SetFocus(false);
}

/// As soon as its window stops moving: the system may show something of its own where text is typed.
void UiInput::TakeFirstFocus() {
    Rect place = UiEvents::InPixels(*GetNode(), GetComponent<UiTouchBox>()->LocalRect());
    if (std::exchange(m_seenAt, place) != place || !IsInReach()) return;
    m_awaitsFocus = false;
    if (Focused()) return;
    SetFocus(true);
    if (m_marksAll) MarkAll();
}

void UiInput::PutCaret(int byte) {
    m_isMarked = false;
    m_place = Clamp(byte, 0, int(m_value.size()));
    while (IsInCharacter(m_value, m_place)) --m_place;
}

void UiInput::OnUiPress(bool isDown) {
    if (!isDown || !m_label || !Composed().empty()) return;
    Show();  // replaces the default text
    Vector2 finger = UiEvents::FingerIn(*m_label->GetNode()) - m_label->TextRect().Center();
    PutCaret(m_label->Layout().ByteAt(finger));
    if (std::exchange(m_isEntered, false) && m_marksAll) MarkAll();
    Show();
}

void UiInput::MarkAll() {
    PutCaret(int(m_value.size()));
    m_isMarked = true;
}

void UiInput::Type(std::string_view typed) {
    std::string accepted = Accepted(typed);
    std::string_view text = Fitting(accepted);
    if (text.empty()) return;
    std::string next = With(text);
    m_place = int(text.size()) + (std::exchange(m_isMarked, false) ? 0 : m_place);
    SetValue(next);
}

void UiInput::Press(const std::string& key, bool withCtrl) {
    int end = int(m_value.size());
    auto step = [&](int place, int way) {
        do place += way;
        while (IsInCharacter(m_value, place));
        return Clamp(place, 0, end);
    };
    auto pass = [&](int way) {  // a whole letter, with its marks
        int place = step(m_place, way);
        while (place > 0 && IsMarkAt(m_value, place)) place = step(place, way);
        return place;
    };
    if (key == "A" && withCtrl) {
        MarkAll();
    } else if (key == "V" && withCtrl) {
        if (std::string copied = Device::CopiedLine(); !copied.empty()) Type(copied);
    } else if (key == "Left" || key == "Right") {
        int way = (key == "Left") == IsReadLeftwards(m_value) ? 1 : -1;
        PutCaret(m_isMarked ? (way < 0 ? 0 : end) : pass(way));
    } else if (key == "Home" || key == "End") {
        PutCaret(key == "Home" ? 0 : end);
    } else if (key == "Backspace" || key == "Delete") {
        int from = m_isMarked ? 0 : key == "Backspace" ? step(m_place, -1) : m_place;
        int to = m_isMarked ? end : key == "Backspace" ? m_place : pass(1);
        std::string next = m_value;
        next.erase(size_t(from), size_t(to - from));
        m_place = from;
        SetValue(next);
    } else if (IsReturn(key) && IsInReach()) {
        Submit();
    }
}

void UiInput::Submit() {
    if (!m_comesFirst) SetFocus(false);
    UiEvents::Report report(this);
    m_onSubmit.Invoke(true, this);
    Submitted.CallEach("an input's end");
}

/// False under another window.
bool UiInput::IsInReach() const {
    if (UiEvents::IgnoresAll()) return false;
    Rect place = UiEvents::InPixels(*GetNode(), GetComponent<UiTouchBox>()->LocalRect());
    return UiEvents::NodeAt(place.Center()) == GetNode();
}

/// Also before the field is used, or after a press outside it.
bool UiInput::IsReturnMeantForIt() const {
    return !Focused() && !m_onSubmit.IsEmpty() &&
           std::ranges::any_of(Input::Keyboard(), IsReturn, &Input::Typed::key) && IsInReach();
}

void UiInput::Update() {
    if (IsReturnMeantForIt()) return Submit();
    if (m_awaitsFocus) TakeFirstFocus();
    if (!HasFocus()) return;
    for (const Input::Typed& typed : std::vector(Input::Keyboard())) {
        if (!HasFocus()) return;
        m_isEntered = false;
        typed.text.empty() ? Press(typed.key, typed.withCtrl) : Type(typed.text);
    }
    Show();
}

void UiInput::Show() {
    if (!m_label) return;
    if (!m_color) m_color = m_label->GetColor();
    std::string composed = Composed();
    std::string shown = With(composed);
    bool isEmpty = shown.empty() && !HasFocus();
    m_label->SetText(isEmpty ? m_default : shown);
    m_label->SetColor(isEmpty ? m_defaultColor : *m_color);
    if (m_mark) {
        Rect text = m_label->TextRect();
        m_mark->SetEnabled(HasFocus() && m_isMarked && !m_value.empty() && composed.empty());
        m_mark->SetSize({text.width, m_mark->Size().y});
        m_mark->GetNode()->SetLocalPosition(m_label->GetNode()->LocalPosition() +
                                            Vector3(text.Center().x, 0));
    }
    if (!m_caret) return;
    bool blinks = std::fmod(Time::FrameClock(), 1.0) < 0.6;
    m_caret->SetEnabled(HasFocus() && blinks);
    if (!HasFocus()) return;
    Vector2 caret =
        m_label->Layout().CaretAt(m_isMarked ? int(shown.size()) : m_place + int(composed.size()));
    m_caret->GetNode()->SetLocalPosition(m_label->GetNode()->LocalPosition() +
                                         Vector3(m_label->TextRect().Center().x + caret.x, 0));
}

void UiInput::Describe(Fields<UiInput>& fields) {
    fields.Require("label", &UiInput::m_label)
        .Add("caret", &UiInput::m_caret)
        .Add("mark", &UiInput::m_mark)
        .Add("marksAll", &UiInput::m_marksAll)
        .Add("comesFirst", &UiInput::m_comesFirst)
        .Add("value", &UiInput::m_value);
    fields.Add("default", &UiInput::m_default).Add("defaultColor", &UiInput::m_defaultColor);
    fields.Add("limit", &UiInput::m_limit)
        .Add("countsWidth", &UiInput::m_countsWidth)
        .Add("needsGlyphs", &UiInput::m_needsGlyphs)
        .Add("onChange", &UiInput::m_onChange)
        .Add("onSubmit", &UiInput::m_onSubmit);
}
