#include "engine/script/PlayScript.h"

#include <algorithm>
#include <cctype>
#include <sstream>

#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/script/Console.h"

namespace {
constexpr int k_finger = 1000;

const std::string& Word(const std::vector<std::string>& words, size_t at) {
    if (at >= words.size()) throw FormatError("something is missing at the end of the line");
    return words[at];
}

double Number(const std::vector<std::string>& words, size_t at) {
    std::istringstream text(Word(words, at));
    double number;
    if (!(text >> number) || !text.eof()) throw FormatError(words[at] + " is no number");
    return number;
}
}  // namespace

PlayScript::PlayScript(std::string text, std::string pictureFolder) : m_pictures(std::move(pictureFolder)) {
    std::istringstream lines(text);
    for (std::string line; std::getline(lines, line);) m_lines.push_back(line.substr(0, line.find('#')));
}

Task<> PlayScript::Play() {
    for (size_t i = 0; i < m_lines.size(); ++i) {
        try {
            co_await Do(Console::Split(m_lines[i]));
        } catch (const std::exception& error) {
            throw Error("line " + std::to_string(i + 1) + " of the script, \"" + m_lines[i] +
                        "\": " + error.what());
        }
    }
}

Task<> PlayScript::Do(std::vector<std::string> words) {
    if (words.empty()) co_return;
    const std::string& verb = words[0];
    if (verb == "wait") {
        co_await DelayUnscaled(Number(words, 1));
    } else if (verb == "tap") {
        co_await Hold(Point(words, 1), Point(words, 1), 0.05);
        co_await Lift();
    } else if (verb == "drag" || verb == "hold") {
        co_await Hold(Point(words, 1), Point(words, 3), Number(words, 5));
        if (verb == "drag") co_await Lift();
    } else if (verb == "release") {
        co_await Lift();
    } else if (verb == "key") {
        std::string key = Word(words, 1);
        key[0] = char(std::toupper(key[0]));
        inject::Key(key, true);
        co_await NextFrame();
        inject::Key(key, false);
        co_await Frames(2);
    } else if (verb == "type") {
        inject::Text(Word(words, 1));
        co_await Frames(2);
    } else if (verb == "wheel") {
        inject::Wheel(float(Number(words, 1)));
        co_await Frames(2);
    } else if (verb == "pinch") {
        co_await Pinch(Point(words, 1), float(Number(words, 3)), float(Number(words, 4)), Number(words, 5));
    } else if (verb == "window") {
        Screen::Resize(int(Number(words, 1)), int(Number(words, 2)));
        co_await Frames(2);
    } else if (verb == "pace") {
        if (!(Number(words, 1) > 0)) throw FormatError("a pace is above 0");
        frameclock::SetFixedStep(1 / Number(words, 1));
    } else if (verb == "shot") {
        co_await NextFrame();
        Files::MakeFolder(m_pictures);
        std::string path = Files::Join(m_pictures, Word(words, 1));
        if (!Screen::Save(path)) throw Error("there is no picture to save");
    } else if (verb == "until") {
        double end = Time::FrameClock() + Number(words, 3);
        while (Console::Get(Word(words, 1)) != words[2]) {
            if (Time::FrameClock() >= end)
                throw Error(words[1] + " is " + Console::Get(words[1]).value_or("unknown"));
            co_await NextFrame();
        }
    } else if (verb == "expect") {
        std::string value = Console::Get(Word(words, 1)).value_or("unknown");
        if (value != Word(words, 2)) throw Error(words[1] + " is " + value);
    } else {
        Console::Run(words);
    }
}

Task<> PlayScript::Hold(Vector2 from, Vector2 to, double seconds) {
    m_finger = to;
    double start = Time::FrameClock();
    inject::Touch(k_finger, from, m_isDown ? TouchPhase::Moved : TouchPhase::Began);
    m_isDown = true;
    while (true) {
        co_await NextFrame();
        float share = seconds > 0 ? Clamp01(float((Time::FrameClock() - start) / seconds)) : 1;
        Vector2 now = from + (to - from) * share;
        if (share >= 1) break;
        inject::Touch(k_finger, now, now == from ? TouchPhase::Held : TouchPhase::Moved);
    }
    if (!(from == to)) {
        inject::Touch(k_finger, to, TouchPhase::Moved);
        co_await NextFrame();
    }
}
Task<> PlayScript::Lift() {
    inject::Touch(k_finger, m_finger, TouchPhase::Ended);
    m_isDown = false;
    co_await Frames(2);
}

Task<> PlayScript::Pinch(Vector2 middle, float from, float to, double seconds) {
    auto touch = [&](float distance, TouchPhase phase) {
        inject::Touch(k_finger, middle - Vector2{distance / 2, 0}, phase);
        inject::Touch(k_finger + 1, middle + Vector2{distance / 2, 0}, phase);
    };
    double start = Time::FrameClock();
    touch(from, TouchPhase::Began);
    for (float share = 0; share < 1;) {
        co_await NextFrame();
        share = seconds > 0 ? Clamp01(float((Time::FrameClock() - start) / seconds)) : 1;
        touch(from + (to - from) * share, TouchPhase::Moved);
    }
    co_await NextFrame();
    touch(to, TouchPhase::Ended);
    co_await Frames(2);
}

Vector2 PlayScript::Point(const std::vector<std::string>& words, size_t at) {
    return {float(Number(words, at)), float(Screen::Height()) - float(Number(words, at + 1))};
}
