#include <gtest/gtest.h>

#include "engine/core/Frame.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/platform/NativeDialog.h"
#include "engine/ui/UiIntent.h"

namespace {
void RunFrames(int count) {
    while (count-- > 0) RunFrame();
}
void Tap(Vector2 point) {
    inject::Touch(1, point, TouchPhase::Began);
    RunFrame();
    EXPECT_TRUE(Input::Touches().empty());  // the game doesn't notice it
    inject::Touch(1, point, TouchPhase::Ended);
    RunFrame();
}
}  // namespace

TEST(NativeDialog, IsAnsweredByTouchAndHidesInputFromTheGame) {
    ASSERT_TRUE(Screen::Open(1280, 720, true));
    UiIntent::SetSecondsToSee(0.4);
    Task<bool> first = NativeDialog::Show("提示", "需要更新,才能继续游戏", "去更新", "退出");
    Task<bool> second = NativeDialog::Show(
        "Hello", "A longer text that needs more than one line, because it says much and takes its time.",
        "Go on", "Leave");
    RunFrames(30);
    EXPECT_EQ(NativeDialog::Shown(), "提示: 需要更新,才能继续游戏");
    Tap({640, 360});
    EXPECT_FALSE(first.IsDone());
    Tap({800, 257});
    ASSERT_TRUE(first.IsDone());
    EXPECT_TRUE(first.Result());
    RunFrames(5);
    Tap({800, 257});
    EXPECT_FALSE(second.IsDone()) << "the second click of a double click";
    ShowNativeToast("Copied your player number");
    RunFrames(30);
    Tap({480, 257});
    EXPECT_FALSE(second.Result());
    EXPECT_FALSE(UiIntent::IsMeant({480, 257})) << "the game would get the second click";
    EXPECT_TRUE(UiIntent::IsMeant({800, 257}));
    RunFrame();
    inject::Touch(2, {1, 1}, TouchPhase::Began);
    RunFrame();
    EXPECT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(NativeDialog::Shown(), "");
}

TEST(NativeDialog, TheBackKeyAnswersNoAndDoesNotReachTheGame) {
    auto press = [](bool isDown) {
        inject::Key("Escape", isDown);
        RunFrame();
    };
    press(true);
    Task<bool> answer = NativeDialog::Show("A question", "Go on?", "Yes", "No");
    RunFrame();
    for (bool isDown : {false, true, false}) press(isDown);
    ASSERT_FALSE(answer.IsDone()) << "both presses were meant for what was there before";
    RunFrames(30);
    for (bool isDown : {true, false}) press(isDown);
    ASSERT_TRUE(answer.IsDone());
    EXPECT_FALSE(answer.Result());
    EXPECT_FALSE(Input::WentUp("Back")) << "the game would leave the camp";
}
