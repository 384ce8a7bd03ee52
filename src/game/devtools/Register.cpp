#include "devtools/Register.h"

#include <csignal>

#include "core/app/SROptions.h"
#include "devtools/Autoplayer.h"
#include "devtools/ConsoleCommands.h"
#include "devtools/GameDebug.h"
#include "devtools/Note.h"
#include "devtools/OptionsTour.h"
#include "devtools/PerfTest_LoadScene.h"
#include "devtools/RandomPointInRotatedRect.h"
#include "devtools/ScreenshotSetCapture.h"
#include "devtools/TemplateAids.h"
#include "devtools/TestTask.h"
#include "engine/core/Errors.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/script/Console.h"
#include "engine/text/DateTime.h"
#include "engine/text/Numbers.h"
#include "rewards/RewardActions.h"

namespace {
using Words = std::vector<std::string>;

/// Converts a word of the line to the command's argument type.
template <class T>
T Argument(const Words& words, size_t at) {
    if constexpr (std::is_same_v<T, std::optional<int>>) {
        return at < words.size() ? std::optional(Parse<int>(words[at])) : std::nullopt;
    } else {
        if (at >= words.size()) throw RangeError("the command needs more words");
        if constexpr (std::is_same_v<T, std::string>)
            return words[at];
        else
            return Parse<T>(words[at]);
    }
}

template <class R, class... T, size_t... at>
void Run(R (*command)(T...), const Words& words, std::index_sequence<at...>) {
    command(Argument<std::decay_t<T>>(words, at)...);
}
template <class... T, size_t... at>
void Run(void (ConsoleCommands::*command)(T...), const Words& words, std::index_sequence<at...>) {
    SROptions::InitConsole();
    (*ConsoleCommands::Instance().*command)(Argument<std::decay_t<T>>(words, at)...);
}
template <class R, class... T>
std::index_sequence_for<T...> ArgumentsOf(R (*)(T...));
template <class... T>
std::index_sequence_for<T...> ArgumentsOf(void (ConsoleCommands::*)(T...));

template <auto command>
void Add(const char* name) {
    Console::AddCommand(name,
                        [](const Words& words) { Run(command, words, decltype(ArgumentsOf(command))()); });
}
#define COMMAND(Name) Add<&ConsoleCommands::Name>(#Name)
}  // namespace

void RegisterDevtools() {
    AddGeneralOptions();
    AddTestOptions();
    AddServerOptions();
    RegisterComponent<ConsoleCommands>();
    RegisterComponent<Autoplayer>();
    RegisterComponent<DebugAutoTapper>();
    RegisterComponent<EditorComponentDisabler>();
    RegisterComponent<UIDebugChooseProfile>();
    RegisterComponent<KeyObjectDebugTool>();
    RegisterComponent<MapLevelEditorHelper>();
    RegisterComponent<Note>();
    RegisterComponent<RandomPointInRotatedRect>();
    RegisterComponent<ScreenshotSetCapture>();
    RegisterComponent<PerfTest_LoadScene>();
    RegisterComponent<TestTask>();
    RegisterComponent<GameDebug>();
    Input::AddButton("ToggleUI", "F10");
    Input::AddButton("Delete", "Delete");
    Input::AddButton("CaptureScreenshots", "F12");
    Input::AddButton("NextScene", "N");

    // The console knows each command by its method's name.
    COMMAND(ResetLevel);
    COMMAND(SetLevelStar);
    COMMAND(UnlockUntil);
    COMMAND(WinAllLevels);
    COMMAND(UnlockLevel);
    COMMAND(UpdateWorldLocations);
    COMMAND(WinNextLevel);
    COMMAND(Win);
    COMMAND(SetTimesWonSinceLastReward);
    COMMAND(ResetTimeWin);
    COMMAND(SkipQuestFromChain);
    COMMAND(DisableGoalProgress);
    COMMAND(EnableGoalProgress);
    COMMAND(HealAllLand);
    COMMAND(HealTiles);
    COMMAND(KillTiles);
    COMMAND(SetDragonPower);
    COMMAND(SpawnObjectType);
    COMMAND(SpawnMass);
    COMMAND(SpawnFromList);
    COMMAND(SpawnFlowers);
    COMMAND(SpawnAllObjects);
    COMMAND(SpawnAllEggs);
    COMMAND(DestroyAllObjects);
    COMMAND(DiscoverAll);
    COMMAND(RemoveMatchObjectData);
    COMMAND(ReAddMatchObjectData);
    COMMAND(RemoveDreamflowerData);
    COMMAND(ReAddDreamflowerData);
    COMMAND(SetPremium);
    COMMAND(SetStone);
    COMMAND(SetCoins);
    COMMAND(SetEnergy);
    COMMAND(SetCapCoins);
    COMMAND(SetCapStone);
    COMMAND(SetEnergySecsLeft);
    COMMAND(SetLifeSecsLeft);
    COMMAND(SetStars);
    COMMAND(ForceSleep);
    COMMAND(WakeAll);
    COMMAND(ToggleAutonomy);
    COMMAND(SpawnAllDragons);
    COMMAND(SpawnNextEnemy);
    COMMAND(NextOnslaught);
    COMMAND(ForceAnEnemy);
    COMMAND(EnemiesOff);
    COMMAND(EnemiesOn);
    COMMAND(DeleteAllSaves);
    COMMAND(ClearHome);
    COMMAND(ClearHomeStatus);
    COMMAND(ClearPlayerStatus);
    COMMAND(ClearMonster);
    COMMAND(DumpTimerData);
    COMMAND(RemoveTimersFromDisk);
    COMMAND(SpawnNextDailyChest);
    COMMAND(DeleteSavedVictoryChests);
    COMMAND(ResetTutorial);
    COMMAND(RelaxAll);
    COMMAND(SleepAll);
    COMMAND(ToggleMatching);
    COMMAND(WorldMapFreePan);
    COMMAND(ToggleChallengesTestMode);
    COMMAND(ToggleAlwaysProgressionDupe);
    COMMAND(SimulateAndroidBackButtonPress);
    COMMAND(ToggleLevelUnlocks);
    COMMAND(ShowTutorial);
    COMMAND(TryShowRatingDialog);
    COMMAND(ToggleUI);
    COMMAND(CaptureScreenshots);
    COMMAND(ToggleCameraDebug);
    COMMAND(ShakeCamera);
    COMMAND(TimeScale);

    // autoplay SECONDS [stars|careless|plain]: plays the current level;
    // "until autoplay won 200" waits for the win.
    Console::AddCommand("autoplay", [](const Words& words) {
        using Manner = Autoplayer::Manner;
        const std::string how = words.size() > 1 ? words[1] : "";
        Autoplayer::Play(Argument<float>(words, 0), how == "stars"      ? Manner::Stars
                                                    : how == "careless" ? Manner::Careless
                                                    : how == "plain"    ? Manner::Plain
                                                                        : Manner::Quick);
    });
    Console::AddValue("autoplay", &Autoplayer::State);
    // tour: tries all options of the developer panel; "until tour done 900" waits for its end.
    Console::AddCommand("tour", [](const Words&) { OptionsTour::Start(); });
    Console::AddValue("tour", &OptionsTour::State);

    // The date on which a headless run starts: "today 2024 1 6".
    Console::AddCommand("today", [](const Words& words) {
        DateTime day(Argument<int>(words, 0), Argument<int>(words, 1), Argument<int>(words, 2));
        frameclock::SetUtcStart(day.Ticks());
    });
    // Like being killed by the system, without warning.
    Console::AddCommand("kill", [](const Words&) { raise(SIGKILL); });

    RewardActions& server = RewardActions::S();
    server.ResetLevel = &ConsoleCommands::ResetLevel;
    server.SetLevelStar = &ConsoleCommands::SetLevelStar;
    server.UnlockUntil = &ConsoleCommands::UnlockUntil;
}
