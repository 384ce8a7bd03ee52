#include "engine/script/PlayScript.h"

#include <cctype>
#include <optional>
#include <sstream>

#include "engine/core/Lateness.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/script/ComparePicture.h"
#include "engine/script/Console.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiIntent.h"

namespace {
constexpr int k_finger = 1000;

double EndOf(double seconds) {
    constexpr double k_rounding = 1e-6;  // sums of frame times are slightly off
    return Time::SeenClock() + seconds - k_rounding;
}

/// Whether a named value equals this; a text also matches its term, and may have a title before it.
bool Is(const std::string& name, const std::string& wanted) {
    std::optional<std::string> value = Console::Get(name);
    std::string text = Localization::Get(wanted);
    return value == wanted || (value && !text.empty() && value->ends_with(text));
}
}  // namespace

PlayScript::PlayScript(std::string text, std::string pictureFolder, std::string expectedFolder)
    : m_pictures(std::move(pictureFolder)), m_expected(std::move(expectedFolder)) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) m_lines.push_back(line.substr(0, line.find('#')));
}

Task<> PlayScript::Play() {
    // If answers or frames are late, what a line refers to may still be on its way.
    double patience = background::IsLate() || frameclock::IsUneven() ? 4 : 0;
    for (size_t i = 0; i < m_lines.size() && !m_isStopped; ++i) {
        double end = Time::SeenClock() + patience;
        while (!co_await Try(i, Time::SeenClock() >= end)) co_await NextFrame();
    }
}

bool PlayScript::Stop() {
    bool wasDown = m_isDown;
    if (wasDown) Touch(m_finger, TouchPhase::Ended);
    m_isStopped = true;
    return wasDown;
}
void PlayScript::Touch(Vector2 place, TouchPhase phase) {
    if (m_isStopped) return;
    inject::Touch(k_finger, place, phase);
    m_finger = place;
    m_isDown = phase != TouchPhase::Ended;
}

Task<bool> PlayScript::Try(size_t index, bool isLast) {
    try {
        co_await Do(ScriptLine(m_lines[index]));
        co_return true;
    } catch (const std::exception& error) {
        if (isLast)
            throw Error("line " + std::to_string(index + 1) + " of the script, \"" + m_lines[index] +
                        "\": " + error.what());
    }
    co_return false;
}

Task<> PlayScript::Do(ScriptLine line) {
    if (line.IsDone()) co_return;
    std::string verb = line.Word();
    if (verb == "wait") {
        co_await Until({this, [end = EndOf(line.Number())] { return Time::SeenClock() >= end; }});
    } else if (verb == "tap") {
        co_await UntilHeard(line);
        Vector2 place = line.Place();
        co_await Hold(place, place, 0.12);  // like a person's tap
        co_await Lift();
    } else if (verb == "drag" || verb == "hold") {
        Vector2 from = line.Place(), to = line.Place();
        co_await Hold(from, to, line.Number());
        if (verb == "drag") co_await Lift();
    } else if (verb == "release") {
        co_await Lift();
    } else if (verb == "key") {
        std::string key = line.Word();
        key[0] = char(std::toupper(key[0]));
        inject::Key(key, true);
        co_await NextFrame();
        inject::Key(key, false);
        co_await Frames(2);
    } else if (verb == "type") {
        inject::Text(line.Word());
        co_await Frames(2);
    } else if (verb == "wheel") {
        inject::Mouse({float(Screen::Width()) / 2, float(Screen::Height()) / 2}, false);
        co_await NextFrame();
        inject::Wheel(float(line.Number()));
        co_await Frames(2);
    } else if (verb == "pinch") {
        Vector2 middle = line.Place();
        float from = float(line.Number()), to = float(line.Number());
        co_await Pinch(middle, from, to, line.Number());
    } else if (verb == "window") {
        int width = int(line.Number());
        Screen::Resize(width, int(line.Number()));
        co_await Frames(2);
    } else if (verb == "pace") {
        double pace = line.Number();
        if (!(pace > 0)) throw FormatError("a pace must be above 0");
        frameclock::SetFixedStep(1 / pace);
    } else if (verb == "shot" || verb == "compare") {
        co_await NextFrame();
        Files::MakeFolder(m_pictures);
        std::string name = line.Word(), path = Files::Join(m_pictures, name);
        if (!Screen::Save(path)) throw Error("there is no picture to save");
        if (verb == "compare") {
            double allowedPercent = line.IsDone() ? k_stillPercent : line.Number();
            if (!m_expected.empty()) ComparePicture(path, Files::Join(m_expected, name), allowedPercent);
        }
    } else if (verb == "until" || verb == "expect") {
        std::string name = line.Word(), wanted = line.Word();
        double end = EndOf(verb == "until" ? line.Number() : 0);
        while (!Is(name, wanted)) {
            if (Time::SeenClock() >= end) throw Error(name + " is " + Console::Get(name).value_or("unknown"));
            co_await NextFrame();
        }
    } else {
        std::vector<std::string> command = line.Rest();
        command.insert(command.begin(), verb);
        Console::Run(command);
    }
    if (!line.IsDone()) throw FormatError("\"" + line.Word() + "\" isn't expected here");
}

Task<> PlayScript::UntilHeard(ScriptLine place) {
    if (TryParse<double>(ScriptLine(place).Word())) co_return;
    constexpr float k_pixelsAFrame = 2;
    double end = Time::SeenClock() + 10;
    std::optional<Vector2> before;
    while (!UiEvents::IgnoresAll()) {
        Vector2 now = ScriptLine(place).Place();
        // A window that is sliding in would move the button from under the finger.
        bool isStill = !UiEvents::NodeAt(now) || (before && (now - *before).Length() < k_pixelsAFrame);
        if (isStill && UiIntent::IsMeant(now)) co_return;
        if (Time::SeenClock() >= end) throw Error("it doesn't react to taps, or never stops moving");
        before = now;
        co_await NextFrame();
    }
}

Task<> PlayScript::Hold(Vector2 from, Vector2 to, double seconds) {
    double start = frameclock::Next();  // the game sees a finger one frame later
    Touch(from, m_isDown ? TouchPhase::Moved : TouchPhase::Began);
    while (true) {
        co_await NextFrame();
        float share = seconds > 0 ? Clamp01(float((frameclock::Next() - start) / seconds)) : 1;
        if (share >= 1) break;
        Vector2 now = from + (to - from) * share;
        Touch(now, now == from ? TouchPhase::Held : TouchPhase::Moved);
    }
    if (!(from == to)) {
        Touch(to, TouchPhase::Moved);
        co_await NextFrame();
    }
}
Task<> PlayScript::Lift() {
    Touch(m_finger, TouchPhase::Ended);
    co_await Frames(2);
}

Task<> PlayScript::Pinch(Vector2 middle, float from, float to, double seconds) {
    auto touch = [&](float distance, TouchPhase phase) {
        inject::Touch(k_finger, middle - Vector2{distance / 2, 0}, phase);
        inject::Touch(k_finger + 1, middle + Vector2{distance / 2, 0}, phase);
    };
    double start = frameclock::Next();
    touch(from, TouchPhase::Began);
    for (float share = 0; share < 1;) {
        co_await NextFrame();
        share = seconds > 0 ? Clamp01(float((frameclock::Next() - start) / seconds)) : 1;
        touch(from + (to - from) * share, TouchPhase::Moved);
    }
    co_await NextFrame();
    touch(to, TouchPhase::Ended);
    co_await Frames(2);
}
