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

struct Options {
    int eggs = 1, ran = 0;
    float speed = 1;
    bool isFast = false;
    std::string name = "Berry";
    Weather weather = Weather::Sun;

    static Options& S() { return Static<Options>(); }
};

void AddOptions() {
    DeveloperPanel::Add("200_Camp", {{"eggs", "Eggs", Field<&Options::eggs>}});
    DeveloperPanel::Add("100_Game", {{"name", "Name", Field<&Options::name>, 2},
                                     {"weather", "Weather", Field<&Options::weather>, 1},
                                     {"fast", "Fast", Field<&Options::isFast>, 1},
                                     {"run", "Run", [] { ++Options::S().ran; }}});
}

/// Taps a row of the panel; categories count as rows.
void TapRow(int row, float x = 1100) {
    Vector2 place(x, 720 - 16 - 42 * (float(row) + 0.5f));
    inject::Touch(1, place, TouchPhase::Began);
    RunFrame();
    inject::Touch(1, place, TouchPhase::Ended);
    RunFrame();
}
}  // namespace

TEST(DeveloperPanel, OptionsAreListedUsedAndPinned) {
    AddOptions();
    Options& options = Options::S();
    std::string names;
    for (const DeveloperOption& option : DeveloperPanel::Options()) names += option.name + " ";
    EXPECT_EQ(names, "run weather fast name eggs ");
    Console::Run({"option", "run"});
    Console::Run({"option", "eggs", "12"});
    DeveloperPanel::Use("weather", "Rain");
    EXPECT_EQ(options.ran, 1);
    EXPECT_EQ(options.eggs, 12);
    EXPECT_EQ(options.weather, Weather::Rain);
    EXPECT_THROW(DeveloperPanel::Use("eggs", "many"), FormatError);
    EXPECT_THROW(DeveloperPanel::Use("weather", "Snow"), FormatError);
    EXPECT_THROW(DeveloperPanel::Use("nothing"), RangeError);
    DeveloperPanel::Pin("eggs");
    DeveloperPanel::Pin("fast");
    DeveloperPanel::SavePins();
    DeveloperPanel::Pin("fast", false);
    DeveloperPanel::LoadPins();
    EXPECT_EQ(DeveloperPanel::Pinned(), (std::vector<std::string>{"fast", "eggs"}));
    EXPECT_THROW(AddOptions(), InvalidOperation) << "names must be unique";
}

TEST(DeveloperPanel, NumbersStayWithinTheirBoundsAndReportChanges) {
    DeveloperPanel::Add(
        "100_Game",
        {DeveloperOption("speed", "Speed", Field<&Options::speed>).NumberRange(0.5, 3).Increment(0.1)});
    static std::string told;
    told.clear();
    DeveloperPanel::OnPropertyChanged().Add(+[](std::string name) { told += name + " "; });
    for (auto [text, speed] : {std::pair{"2.25", 2.25f}, {"0", 0.5f}, {"100", 3.f}}) {
        DeveloperPanel::Use("speed", text);
        EXPECT_EQ(Options::S().speed, speed) << text;
    }
    EXPECT_EQ(told, "speed speed speed ");
    EXPECT_THROW(DeveloperPanel::Use("speed", "fast"), FormatError);
    EXPECT_EQ(told, "speed speed speed ") << "nothing was set";

    ASSERT_TRUE(Screen::Open(1280, 720, true));
    DeveloperPanel::Pin("speed");
    DeveloperPanel::Show(true);
    RunFrame();
    TapRow(0);
    for (const char* key : {"Up", "Down", "Down", "Down"}) inject::Key(key, true);
    RunFrame();
    inject::Key("Enter", true);
    RunFrame();
    EXPECT_EQ(Options::S().speed, 2.7f);
}

TEST(DeveloperPanel, ItsRowsReactToTaps) {
    ASSERT_TRUE(Screen::Open(1280, 720, true));
    AddOptions();
    Options& options = Options::S();
    DeveloperPanel::Pin("eggs");
    DeveloperPanel::Show(true);
    RunFrame();
    TapRow(1);  // the first category, whose options are the next rows
    TapRow(2);
    TapRow(3);
    TapRow(4);
    EXPECT_EQ(options.ran, 1);
    EXPECT_EQ(options.weather, Weather::Rain);
    EXPECT_TRUE(options.isFast);
    TapRow(0);
    inject::Key("Backspace", true);
    inject::Text("34");
    inject::Key("Space", true);
    RunFrame();
    RunFrame();
    EXPECT_FALSE(Input::IsHeld("Spacebar")) << "the game must not react to typed text";
    TapRow(4, 690);
    EXPECT_EQ(options.eggs, 34);
    EXPECT_EQ(DeveloperPanel::Pinned(), (std::vector<std::string>{"fast", "eggs"}));
    TapRow(4, 400);
    EXPECT_FALSE(DeveloperPanel::IsShown());
    RunFrame();
    EXPECT_TRUE(Input::IsHeld("Spacebar"));
}

TEST(DeveloperPanel, ThreeQuickTapsInTheCornerOpenIt) {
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
