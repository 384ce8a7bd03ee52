#include "engine/platform/DeveloperPanel.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/core/Shared.h"
#include "engine/drawing/Screen.h"
#include "engine/input/Input.h"
#include "engine/script/Console.h"

namespace {
ENUM(Weather, Sun, Rain)

struct Options : Object {
    int eggs = 1, ran = 0;
    bool isFast = false;
    std::string name = "Berry";
    Weather weather = Weather::Sun;
    std::string notices;

    Options() {
        DeveloperPanel::AddField("200_Camp", "eggs", this, &Options::eggs);
        DeveloperPanel::AddField("100_Game", "name", this, &Options::name, 2);
        DeveloperPanel::AddField("100_Game", "weather", this, &Options::weather, 1);
        DeveloperPanel::AddField("100_Game", "fast", this, &Options::isFast, 1);
        DeveloperPanel::AddAction("100_Game", "run", {this, &Options::Run});
        DeveloperPanel::ShownChanged().Add({this, &Options::OnShown});
    }
    void Run() { ++ran; }
    void OnShown(bool isShown) { notices += isShown ? "shown " : "hidden "; }
};

/// Taps the row of the panel, categories included.
void TapRow(int row) {
    Vector2 place(1100, 720 - 16 - 42 * (float(row) + 0.5f));
    inject::Touch(1, place, TouchPhase::Began);
    RunFrame();
    inject::Touch(1, place, TouchPhase::Ended);
    RunFrame();
}
}  // namespace

TEST(DeveloperPanel, OptionsAreListedUsedAndPinned) {
    auto options = Make<Options>();
    std::string names;
    for (const DeveloperOption& option : DeveloperPanel::Options()) names += option.name + " ";
    EXPECT_EQ(names, "run weather fast name eggs ");
    Console::Run({"option", "run"});
    Console::Run({"option", "eggs", "12"});
    DeveloperPanel::Use("weather", "Rain");
    EXPECT_EQ(options->ran, 1);
    EXPECT_EQ(options->eggs, 12);
    EXPECT_EQ(options->weather, Weather::Rain);
    EXPECT_THROW(DeveloperPanel::Use("eggs", "many"), FormatError);
    EXPECT_THROW(DeveloperPanel::Use("weather", "Snow"), FormatError);
    EXPECT_THROW(DeveloperPanel::Use("nothing"), RangeError);
    DeveloperPanel::Pin("eggs");
    DeveloperPanel::Pin("fast");
    EXPECT_EQ(DeveloperPanel::Pinned(), (std::vector<std::string>{"fast", "eggs"}));
}

TEST(DeveloperPanel, ItsRowsReactToTaps) {
    ASSERT_TRUE(Screen::Open(1280, 720, true));
    auto options = Make<Options>();
    DeveloperPanel::Pin("eggs");
    DeveloperPanel::Show(true);
    RunFrame();
    TapRow(1);
    TapRow(2);
    TapRow(3);
    EXPECT_EQ(options->ran, 1);
    EXPECT_EQ(options->weather, Weather::Rain);
    EXPECT_TRUE(options->isFast);
    TapRow(6);
    inject::Key("Backspace", true);
    inject::Text("34");
    RunFrame();
    RunFrame();
    inject::Key("Enter", true);
    RunFrame();
    EXPECT_EQ(options->eggs, 34);
    DeveloperPanel::Show(false);
    EXPECT_EQ(options->notices, "shown hidden ");
}

TEST(DeveloperPanel, ThreeQuickTapsIntoTheCornerOpenIt) {
    ASSERT_TRUE(Screen::Open(1280, 720, true));
    DeveloperPanel::EnableGesture();
    auto tap = [](Vector2 place, int times, int pause) {
        for (int i = 0; i < times; ++i) {
            inject::Touch(1, place, TouchPhase::Began);
            RunFrame();
            inject::Touch(1, place, TouchPhase::Ended);
            for (int frame = 0; frame < pause; ++frame) RunFrame();
        }
        return DeveloperPanel::IsShown();
    };
    EXPECT_FALSE(tap({20, 700}, 3, 40)) << "too slow";
    EXPECT_FALSE(tap({640, 360}, 3, 2)) << "not in the corner";
    EXPECT_TRUE(tap({20, 700}, 3, 2));
    EXPECT_FALSE(tap({20, 700}, 3, 2));
}
