#include "engine/platform/Launch.h"

#include <malloc.h>

#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "engine/audio/AudioDevice.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/core/Lateness.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/DeveloperSwitches.h"
#include "engine/platform/Device.h"
#include "engine/platform/MainLoop.h"
#include "engine/platform/NativeSdk.h"
#include "engine/script/PlayScript.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Numbers.h"

namespace {
constexpr int k_width = 1280, k_height = 720;
constexpr double k_headlessStep = 1 / 60.0;
constexpr const char* k_usage =
    R"(Usage: hallowfen [options]
  --headless      runs without a display; the same seed and script repeat the same run
  --script FILE   plays touches and commands from a file
  --shots DIR     the folder for pictures from scripts (out)
  --expected DIR  the folder with what those pictures should look like
  --data DIR      the player's data ($XDG_DATA_HOME/hallowfen)
  --card DIR      a second copy of the saves ($XDG_DATA_HOME/hallowfen-card; none if only --data is set)
  --seed N        the random seed
  --late N        headless: delays answers from server, disk and device; the number is the seed
  --uneven N      headless: frames take between 1/144 s and a second; the number is the seed
  --server URL    the game server (the built-in one)
  --language CODE the system's language, such as "de"; English if headless
  --develop       three taps in the upper left corner open the developers' panel; only in debug builds
)";

LaunchOptions& Options() {
    // Until a player starts the game, it is headless: tests must not open anything on the desktop.
    static auto* options = new LaunchOptions{.isHeadless = true};
    return *options;
}

std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

std::string UsualDataFolder() {
    std::string folder = Setting("XDG_DATA_HOME");
    // Only absolute paths count; a relative one would depend on where the game was started.
    if (!folder.starts_with('/')) folder = Setting("HOME") + "/.local/share";
    return folder + "/hallowfen";
}

/// None if the game should not start; the text says why.
std::optional<LaunchOptions> Read(int argc, char** argv, std::string& problem) {
    LaunchOptions options;
    for (int i = 1; i < argc; ++i) {
        std::string_view name = argv[i];
        if (name == "--headless") {
            options.isHeadless = true;
            continue;
        }
        if (name == "--develop" && Build::IsDevelopment()) {
            DeveloperSwitches::Set("isDebug", true);
            continue;
        }
        std::string* text = name == "--script"     ? &options.script
                            : name == "--shots"    ? &options.pictures
                            : name == "--expected" ? &options.expected
                            : name == "--data"     ? &options.data
                            : name == "--card"     ? &options.card
                            : name == "--server"   ? &options.server
                            : name == "--language" ? &options.language
                                                   : nullptr;
        std::optional<uint64_t>* seed = name == "--seed"     ? &options.seed
                                        : name == "--late"   ? &options.late
                                        : name == "--uneven" ? &options.uneven
                                                             : nullptr;
        if (!text && !seed) {
            problem = name == "--help" ? "" : "there is no option " + std::string(name);
            return {};
        }
        if (++i == argc) {
            problem = std::string(name) + " needs a value";
            return {};
        }
        if (text) {
            *text = argv[i];
        } else if (!(*seed = TryParse<uint64_t>(argv[i]))) {
            problem = std::string(name) + " needs a whole number";
            return {};
        }
    }
    if (options.data.empty()) {
        options.data = UsualDataFolder();
        if (options.card.empty()) options.card = options.data + "-card";
    }
    if (options.isHeadless && !options.seed) options.seed = 1;
    return options;
}

/// If it is started from outside the project's folder, the game finds its package next to the program's own
/// folder: build/release/hallowfen, build/package.
void FindPackage() {
    if (Files::IsFolder(Places::Package())) return;
    std::error_code error;
    auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    std::string folder = program.parent_path().parent_path() / "package";
    if (!error && Files::IsFolder(folder)) Places::SetPackage(folder);
}

/// Whether the player should see the game. SDL also has drivers that show nothing.
bool IsSeen() {
    std::string driver = Setting("SDL_VIDEODRIVER");
    return !Options().isHeadless && driver != "offscreen" && driver != "dummy";
}

bool HasDisplay() {
    return !(Setting("DISPLAY") + Setting("WAYLAND_DISPLAY") + Setting("SDL_VIDEODRIVER")).empty();
}

Task<> PlayToEnd(Shared<PlayScript> script) {
    try {
        co_await script->Play();
        if (Options().isHeadless) App::Quit();  // otherwise it would never end
    } catch (...) {
        LogError(CurrentErrorText());
        App::Quit(1);
    }
}

int Play(std::string_view firstScene) {
    const LaunchOptions& options = Options();
    std::optional<std::string> script;
    if (!options.script.empty()) script = Files::Read(options.script);
    if (options.isHeadless) {
        frameclock::SetFixedStep(k_headlessStep);
        if (options.uneven) frameclock::SetUneven(*options.uneven);
        background::SetInOrder(true);
        if (options.late) background::SetLate(*options.late);
        Device::SetLocale("en_US");
    }
    if (!options.language.empty()) Device::SetLocale(options.language);
    if (options.seed) EngineRandom::Seed(*options.seed);
    auto loop = Make<MainLoop>(!options.isHeadless);
    bool isSeen = IsSeen();
    if (!Screen::Open(k_width, k_height, !isSeen) && isSeen) {
        LogError("the game needs a display with OpenGL ES 3.0");
        return 1;
    }
    MainLoop::SaveIfDisplayEnds();
    if (!options.isHeadless) AudioDevice::Open();
    Scenes::RunBeforeFirst();
    if (!Scenes::Load(firstScene)) {
        LogError("the scene " + std::string(firstScene) + " is missing from " + Places::Package());
        return 1;
    }
    if (script) {
        NativeSdk::Switch("ads", "ask");
        DeveloperSwitches::Set("skipInitialEvent", true);  // it would ask for attention
        PlayToEnd(Make<PlayScript>(*script, options.pictures, options.expected)).Forget();
    }
    return loop->Run();
}
}  // namespace

const LaunchOptions& LaunchOptions::Get() {
    return Options();
}

int RunApp(int argc, char** argv, std::string_view firstScene) {
    std::string problem;
    auto options = Read(argc, argv, problem);
    if (options && !options->isHeadless && !HasDisplay()) {
        problem = "there is no display; try --headless";
        options = {};
    }
    if (!options) {
        if (!problem.empty()) std::fprintf(stderr, "hallowfen: %s\n", problem.c_str());
        std::fputs(k_usage, problem.empty() ? stdout : stderr);
        return problem.empty() ? 0 : 2;
    }
    Options() = *options;
    // Otherwise each worker would keep the memory of the largest pictures that it has decoded.
    mallopt(M_MMAP_THRESHOLD, 1 << 20);
    // The line above fixes this limit, too, at 128 kB. Without a graphics card, Mesa needs more for a frame,
    // and would get it from the system and give it back each time.
    mallopt(M_TRIM_THRESHOLD, 16 << 20);
    mainthread::Claim();
    MainLoop::QuitOnSignals();
    int code = 1;
    try {
        FindPackage();
        Places::SetData(options->data);
        // A copy would replace the save itself, which is open.
        if (std::error_code error; std::filesystem::equivalent(options->data, options->card, error))
            throw InvalidOperation("--card needs another folder than --data");
        Places::SetCard(options->card);
        code = Play(firstScene);
    } catch (...) {
        LogError(CurrentErrorText());
    }
    ResetEngine();
    return code;
}
