#include "engine/platform/NativeDialog.h"

#include <algorithm>
#include <deque>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/platform/DeviceLayer.h"
#include "engine/platform/Launch.h"

namespace {
constexpr float k_width = 580, k_margin = 34, k_buttonWidth = 216, k_buttonHeight = 62;
constexpr float k_ribbonHeight = 56, k_leastNote = 150;
constexpr double k_toastTime = 2, k_patience = 3, k_doubleClick = 0.4;
constexpr Color k_ink = HexColor(0x0d4450);

Rect Moved(Rect box, float down) {
    return {box.x, box.y - down, box.width, box.height};
}
Rect Grown(Rect box, float by) {
    return {box.x - by, box.y - by, box.width + 2 * by, box.height + 2 * by};
}

TextLayout Laid(const std::string& text, float size, Color color, bool bold = true) {
    TextStyle style;
    style.size = size;
    style.bold = bold;
    style.markup = false;  // the text may come from anywhere
    style.color = color;
    style.maxWidth = k_width - 4 * k_margin;
    return TextLayout(text, style);
}
/// White on a coloured card.
TextLayout LaidOnCard(const std::string& text, float size, float width) {
    TextStyle style;
    style.size = size;
    style.markup = false;
    style.maxWidth = width;
    style.effect = TextEffect::Shadow;
    style.effectColor = k_ink;
    style.effectDistance = {1, 2};
    return TextLayout(text, style);
}

class Button {
public:
    Button(const std::string& text, bool isMain)
        : m_text(LaidOnCard(text, 25, k_buttonWidth - 20)), m_isMain(isMain) {}

    void Draw(DeviceCanvas& canvas, Rect box, bool isDown) const {
        constexpr float radius = 14, foot = 6;
        canvas.Box(Moved(box, foot), radius, m_isMain ? HexColor(0x0f6a68) : HexColor(0x9c2f45));
        if (isDown) box = Moved(box, foot - 2);
        canvas.Box(box, radius, m_isMain ? HexColor(0x58d08c) : HexColor(0xfb7a6c));
        canvas.Box({box.x, box.y, box.width, box.height * 0.7f}, radius,
                   m_isMain ? HexColor(0x2fb37c) : HexColor(0xea5a55));
        canvas.Text(m_text, box.Center() + Vector2{0, 1});
    }

private:
    TextLayout m_text;
    bool m_isMain;
};

class DialogView : public DeviceView {
public:
    DialogView(const std::string& title, const std::string& text, const std::string& yes,
               const std::string& no)
        : shown(title + ": " + text),
          m_title(LaidOnCard(title, 31, k_width - 4 * k_margin)),
          m_text(Laid(text, 24, k_ink, false)),
          m_yes(yes, true),
          m_no(no, false) {}

    const std::string shown;
    TaskSource<bool> answer;

    bool IsModal() const override { return true; }
    bool Covers(Vector2) const override { return true; }
    bool Update() override {
        // As with clicks, a press that began before the player saw the question was meant for something else.
        if (Input::WentDown("Back")) m_isBackMeant = Age() >= k_doubleClick;
        if (m_isBackMeant && Input::WentUp("Back"))
            NativeDialog::Answer(false);
        else if (LaunchOptions::Get().isHeadless && Age() > k_patience)
            NativeDialog::Answer(true);
        return true;
    }
    void Follow(Vector2 start, Vector2 now, bool isOver) override {
        m_pressed.reset();
        // The second click of a double click was meant for what was there before.
        if (Age() < k_doubleClick) m_tooEarly = start;
        if (m_tooEarly == start) {
            if (isOver) m_tooEarly.reset();
            return;
        }
        for (bool yes : {true, false})
            if (ButtonBox(yes).Contains(start) && ButtonBox(yes).Contains(now)) m_pressed = yes;
        if (m_pressed && isOver) NativeDialog::Answer(*m_pressed);
    }

    /// Looks like the game's own questions.
    void Draw(DeviceCanvas& canvas) override {
        constexpr Color shade = HexColor(0x06262e, 0.65f), coral = HexColor(0xff6b4f);
        canvas.Fill(shade, shade);
        Rect box = Box(), note = NoteBox();
        canvas.Box(Moved(Grown(box, 6), 8), 8, k_ink.WithAlpha(0.45f));
        canvas.Box(Grown(box, 6), 8, HexColor(0x1fa2a0));
        canvas.Box(box, 4, HexColor(0xfff3d9));
        canvas.Box(Moved(note, 3), 8, HexColor(0xd9cfae));
        canvas.Box(note, 8, HexColor(0xfffdf5));
        canvas.Text(m_text, note.Center());

        float half = std::max(m_title.Size().x / 2 + 36, 150.f), top = box.y + box.height + 30;
        for (float side : {-1.f, 1.f})  // the ribbon's ends hang behind it
            canvas.Box({side * half - 26, top - k_ribbonHeight - 9, 52, k_ribbonHeight - 4}, 3,
                       HexColor(0xc93f4f));
        Rect ribbon{-half, top - k_ribbonHeight, 2 * half, k_ribbonHeight};
        canvas.Box(ribbon, 2, HexColor(0xffd9a8));
        canvas.Box({ribbon.x, ribbon.y + 3, ribbon.width, ribbon.height - 6}, 2, coral);
        for (float side : {-1.f, 1.f})
            canvas.Box({side * (half - 14) - 4, ribbon.Center().y - 4, 8, 8}, 4, HexColor(0xffc94d));
        canvas.Text(m_title, ribbon.Center());

        m_yes.Draw(canvas, ButtonBox(true), m_pressed == true);
        m_no.Draw(canvas, ButtonBox(false), m_pressed == false);
    }

private:
    Rect Box() const {
        float note = std::max(m_text.Size().y + 2 * k_margin, k_leastNote);
        float height = k_ribbonHeight + note + 2 * k_margin + k_buttonHeight;
        return {-k_width / 2, -height / 2, k_width, height};
    }
    Rect NoteBox() const {
        Rect box = Box();
        float below = 2 * k_margin + k_buttonHeight;
        return {box.x + k_margin, box.y + below, box.width - 2 * k_margin,
                box.height - below - k_ribbonHeight};
    }
    Rect ButtonBox(bool yes) const {
        float middle = yes ? k_width / 4 - 8 : 8 - k_width / 4;  // the way forward is on the right
        return {middle - k_buttonWidth / 2, Box().y + k_margin, k_buttonWidth, k_buttonHeight};
    }

    TextLayout m_title, m_text;
    Button m_yes, m_no;
    std::optional<bool> m_pressed;      // the button under the finger
    std::optional<Vector2> m_tooEarly;  // where an ignored press began
    bool m_isBackMeant = false;         // whether the back key's press is an answer
};

class ToastView : public DeviceView {
public:
    explicit ToastView(const std::string& text) : m_text(Laid(text, 23, {})) {}
    bool Update() override { return Age() < k_toastTime; }
    void Draw(DeviceCanvas& canvas) override {
        float alpha = Clamp01(float(std::min(Age(), k_toastTime - Age()) / 0.2));
        Vector2 size = m_text.Size() + Vector2{56, 26};
        Rect box{-size.x / 2, 70 - DeviceLayer::HalfHeight(), size.x, size.y};
        canvas.Box(box, 22, k_ink.WithAlpha(0.9f * alpha));
        canvas.Text(m_text, box.Center(), alpha);
    }

private:
    TextLayout m_text;
};

/// Shows the first one, while the others wait.
struct Dialogs {
    std::deque<Shared<DialogView>> open;
    double closedAt = -1;  // by `Time::SeenClock`
};
}  // namespace

Task<bool> NativeDialog::Show(std::string title, std::string text, std::string yes, std::string no) {
    auto dialog = Make<DialogView>(title, text, yes, no);
    LogInfo("the device asks: " + dialog->shown);
    Static<Dialogs>().open.push_back(dialog);
    if (Static<Dialogs>().open.size() == 1) DeviceLayer::Show(dialog);
    return dialog->answer.GetTask();
}

std::string NativeDialog::Shown() {
    auto& open = Static<Dialogs>().open;
    return open.empty() ? "" : open.front()->shown;
}

bool NativeDialog::HasJustClosed(double seconds) {
    double closedAt = Static<Dialogs>().closedAt;
    return closedAt >= 0 && Time::SeenClock() - closedAt < seconds;
}

void NativeDialog::Answer(bool yes) {
    auto& open = Static<Dialogs>().open;
    if (open.empty()) throw InvalidOperation("the device shows no dialog");
    Shared<DialogView> dialog = open.front();
    open.pop_front();
    Static<Dialogs>().closedAt = Time::SeenClock();
    DeviceLayer::Hide(dialog);
    if (!open.empty()) DeviceLayer::Show(open.front());
    dialog->answer.Set(yes);
}

void ShowNativeToast(std::string text) {
    LogInfo("the device notes: " + text);
    DeviceLayer::Show(Make<ToastView>(text));
}
