#include "engine/platform/Register.h"

#include "engine/core/Frame.h"
#include "engine/platform/App.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/platform/DeveloperSwitches.h"
#include "engine/platform/Device.h"
#include "engine/platform/DeviceLayer.h"
#include "engine/platform/MainLoop.h"
#include "engine/platform/MotionSensors.h"
#include "engine/platform/NativeDialog.h"
#include "engine/platform/NativeSdk.h"
#include "engine/platform/VideoPlayer.h"
#include "engine/platform/WindowNotices.h"
#include "engine/script/Console.h"
#include "engine/text/Numbers.h"

void RegisterPlatform() {
    RegisterComponent<VideoPlayer>();
    AddToFrame(FrameStep::Events, DeviceLayer::ReadInput);
    AddToFrame(FrameStep::Events, [] { MotionSensors::Get().Read(); });
    // Reading events or drawing without a display would crash or hang.
    for (FrameStep stepBefore : {FrameStep::Clock, FrameStep::Destroy})
        AddToFrame(stepBefore, MainLoop::EndIfDisplayIsGone);
    Console::AddCommand("quit", [](const std::vector<std::string>& words) {
        App::Quit(words.empty() ? 0 : Parse<int>(words[0]));
    });
    Console::AddCommand("sdk", [](const std::vector<std::string>& words) {
        if (words.at(0) == "call") return void(NativeSdk::Call(words.at(1)));
        if (words.at(0) != "report") return NativeSdk::Switch(words.at(0), words.at(1));
        NativeSdk::Report(words.at(1), words.at(2), {words.begin() + 3, words.end()});
    });
    // minimised COMMAND ...: minimises the game, runs the command, and restores the game.
    Console::AddCommand("minimised", [](const std::vector<std::string>& words) {
        WindowNotices()(WindowNotice::Minimised);
        Console::Run(words);
        WindowNotices()(WindowNotice::Restored);
    });
    // tilt X Y: to the right and upwards, in units of gravity.
    Console::AddCommand("tilt", [](const std::vector<std::string>& words) {
        MotionSensors::Get().Tilt({Parse<float>(words.at(0)), Parse<float>(words.at(1))});
    });
    Console::AddValue("tilt", [] {
        Vector3 down = MotionSensors::Get().acceleration;
        return FixedText(down.x, 1) + " " + FixedText(down.y + 1, 1);
    });
    Console::AddCommand("switch", [](const std::vector<std::string>& words) {
        DeveloperSwitches::Set(words.at(0), words.at(1) == "on");
    });
    Console::AddCommand(
        "answer", [](const std::vector<std::string>& words) { NativeDialog::Answer(words.at(0) == "yes"); });
    Console::AddCommand("option", [](const std::vector<std::string>& words) {
        DeveloperPanel::Use(words.at(0), words.size() > 1 ? words[1] : "");
    });
    // locale [NAME]: sets the language and country that the device reports, if any.
    Console::AddCommand("locale", [](const std::vector<std::string>& words) {
        Device::SetLocale(words.empty() ? "" : words[0]);
    });
    Console::AddValue("dialog", NativeDialog::Shown);
}
