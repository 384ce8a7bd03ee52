#include "engine/input/Input.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"

namespace {
/// "1:Began(10,20) 2:Held(5,5)".
std::string Fingers() {
    std::string text;
    for (const Touch& touch : Input::Touches())
        text += (text.empty() ? "" : " ") + std::to_string(touch.id) + ":" + EnumText(touch.phase) + "(" +
                std::to_string(int(touch.position.x)) + "," + std::to_string(int(touch.position.y)) + ")";
    return text;
}
/// "down held", "held", "up" or "".
std::string StateOf(std::string_view button) {
    return std::string(Input::WentDown(button) ? "down " : "") + (Input::IsHeld(button) ? "held" : "") +
           (Input::WentUp(button) ? "up" : "");
}
}  // namespace

TEST(Input, ATouchPassesThroughItsPhases) {
    inject::Touch(1, {10, 20}, TouchPhase::Began);
    EXPECT_EQ(Fingers(), "");
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Began(10,20)");
    double since = Time::FrameClock();
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Held(10,20)");
    inject::Touch(2, {5, 5}, TouchPhase::Began);
    inject::Touch(1, {11, 20}, TouchPhase::Moved);
    inject::Touch(1, {30, 20}, TouchPhase::Moved);
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Moved(30,20) 2:Began(5,5)");
    EXPECT_EQ(Input::Touches()[0].start, Vector2(10, 20));
    EXPECT_EQ(Input::Touches()[0].since, since);
    inject::Touch(1, {31, 20}, TouchPhase::Ended);
    inject::Touch(2, {5, 5}, TouchPhase::Cancelled);
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Ended(31,20) 2:Cancelled(5,5)");
    RunFrame();
    EXPECT_EQ(Fingers(), "");
}

TEST(Input, InputThatEndsBetweenTwoFramesIsNotMissed) {
    for (int tap = 0; tap < 2; ++tap)
        for (TouchPhase phase : {TouchPhase::Began, TouchPhase::Moved, TouchPhase::Ended})
            inject::Touch(1, {float(tap), float(phase)}, phase);
    inject::Mouse({3, 4}, true);
    inject::Mouse({5, 6}, false);
    inject::Key("Escape", true);
    inject::Key("Escape", false);
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Began(0,0)");
    EXPECT_EQ(StateOf("MainAction"), "down held");
    EXPECT_EQ(Input::MousePosition(), Vector2(3, 4));
    EXPECT_EQ(StateOf("Back"), "down held");
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Ended(0,3)");
    EXPECT_EQ(StateOf("MainAction"), "up");
    EXPECT_EQ(Input::MousePosition(), Vector2(5, 6));
    EXPECT_EQ(StateOf("Back"), "up");
    RunFrame();
    EXPECT_EQ(Fingers(), "1:Began(1,0)");
    EXPECT_EQ(StateOf("Back"), "");
    RunFrame();
    RunFrame();
    EXPECT_EQ(Fingers(), "");
}

TEST(Input, ButtonsAndAxesAreFoundByName) {
    Input::AddButton("Delete", "Delete");
    inject::Key("Delete", true);
    inject::Key("Space", true);
    inject::Wheel(1);
    inject::Wheel(-3);
    RunFrame();
    EXPECT_EQ(StateOf("Delete"), "down held");
    EXPECT_EQ(StateOf("Spacebar"), "down held");
    EXPECT_FLOAT_EQ(Input::Axis("MouseScrollWheel"), -0.2f);
    RunFrame();
    EXPECT_EQ(StateOf("Spacebar"), "held");
    EXPECT_EQ(Input::Axis("MouseScrollWheel"), 0);
    EXPECT_THROW(Input::IsHeld("Spacebra"), RangeError);
}

TEST(Input, TypedTextKeepsItsOrder) {
    inject::Composition("ni");
    RunFrame();
    EXPECT_EQ(Input::Composition(), "ni");
    inject::Text("你");
    for (int i = 0; i < 2; ++i) {  // a key that repeats
        inject::Key("Backspace", true);
    }
    inject::Key("Backspace", false);
    inject::Key("Backspace", true);
    inject::Text("b");
    RunFrame();
    std::string all;
    for (const Input::Typed& typed : Input::Keyboard()) all += typed.text + typed.key + " ";
    EXPECT_EQ(all, "你 Backspace Backspace Backspace b ");
    EXPECT_EQ(Input::Composition(), "");
    inject::Composition("ni");
    RunFrame();
    EXPECT_TRUE(Input::Keyboard().empty());
    Input::SetTyping(false);
    EXPECT_EQ(Input::Composition(), "") << "the next field starts without it";
}

TEST(Input, ComposedTextComesBeforeTheKeyThatEndedIt) {
    inject::Composition("용");
    RunFrame();
    inject::Key("Space", true);  // in the system's order
    inject::Text(" ");
    inject::Text("용");
    inject::Composition("이");
    inject::Key("Enter", true);
    inject::Text("이");
    inject::Composition("firstname.lastname@example.com");
    inject::Key("Enter", true);
    inject::Text("firstname.lastname@");  // the system splits long texts
    inject::Text("example.com");
    RunFrame();
    std::string all;
    for (const Input::Typed& typed : Input::Keyboard()) all += typed.text + typed.key + ",";
    EXPECT_EQ(all, "용,Space, ,이,Enter,firstname.lastname@,example.com,Enter,");
}
