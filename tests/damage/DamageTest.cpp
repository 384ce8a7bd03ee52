// A player's game leaves files behind. Each of them is damaged in turn, and the game started again.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <map>
#include <random>
#include <set>
#include <thread>

#include "account/AuthMgr.h"
#include "core/game/Game.h"
#include "engine/core/EngineRandom.h"
#include "engine/core/Frame.h"
#include "engine/core/MainThread.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/DeveloperSwitches.h"
#include "engine/platform/Device.h"
#include "engine/platform/NativeDialog.h"
#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"
#include "localserver/LocalServer.h"
#include "login/LoginMgr.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "server/client/GameServer.h"

namespace fs = std::filesystem;

namespace {
/// Answers yes to everything.
struct Player {
    std::set<std::string> told;  // shown by popups, toasts and the device

    void Frame() {
        RunFrame();
        if (Time::FrameNumber() % 20 == 0)  // they stay longer
            for (Ref<PoolItem> toast : FindComponents<PoolItem>())
                for (Ref<UiLabel> label : toast->GetComponentsInChildren<UiLabel>())
                    told.insert(label->Text());
        if (!NativeDialog::Shown().empty()) {
            told.insert(NativeDialog::Shown());
            NativeDialog::Answer(true);
        }
        if (!PopupManager::GetCurrentTransition()) return;
        if (auto question = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>()) {
            told.insert(question->BodyText);
            question->Confirm();
        }
        PopupManager::HideCurrent();
    }
    template <class F>
    bool Until(F condition) {
        for (int i = 0; i < 2000 && !condition(); ++i) Frame();
        return condition();
    }

    /// Plays from the program's start into the camp. Returns what the player has there, if they get there.
    std::string Play(int64_t minute) {
        ResetEngine();
        constexpr int64_t k_begin = 1'704'067'200;
        frameclock::SetFixedStep(1 / 60.0, Time::k_unixEpochTicks + (k_begin + minute * 60) * 10'000'000);
        background::SetInOrder(true);
        Places::SetPackage("build/package");
        Device::SetLocale("en_US");
        EngineRandom::Seed(1);
        Screen::Resize(1280, 720);
        Scenes::RunBeforeFirst();
        DeveloperSwitches::Set("skipInitialEvent", true);  // the others have pictures from the server
        Scenes::Load("Scene__AppLoader");
        if (!Until([] { return FindComponent<LoginMgr>() && AuthMgr::Instance().autoLoginComplete; }))
            return "";
        FindComponent<LoginMgr>()->ClickPlayGame();
        if (!Until([] { return Game::S().GameState >= GameStateID::WorldMap; })) return "";
        if (Game::S().GameState == GameStateID::WorldMap) Game::LoadLevel("Level_Home");
        if (!Until([] { return Game::S().GameState == GameStateID::InLevel; })) return "";

        std::map<std::string, int> has;
        for (CurrencyID currency : {CurrencyID::Emblems, CurrencyID::Stone, CurrencyID::Premium,
                                    CurrencyID::Sliver, CurrencyID::Copper, CurrencyID::Steam})
            has[EnumText(currency)] = Currencies::GetCurrencyAmount(currency);
        for (Ref<DrawnObject> object : DrawnObject::GetAllDrawnObjects())
            ++has[std::string(object->Definition->PrefabName)];
        std::string text;
        for (const auto& [name, count] : has) text += name + ":" + std::to_string(count) + " ";
        return text;
    }
    static void End() {
        while (background::UnderWay()) RunFrame();  // copies of what was saved
        ResetEngine();
    }
};

void Scramble(std::string& bytes) {
    std::mt19937 random(3);
    for (size_t i = bytes.size() / 4; i < bytes.size(); ++i) bytes[i] = char(random());
}
constexpr struct Kind {
    const char* name;
    void (*damage)(std::string& bytes);  // none if the file is deleted
} k_kinds[] = {{"empty", [](std::string& bytes) { bytes.clear(); }},
               {"halved", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }},
               {"scrambled", &Scramble},
               {"gone", nullptr}};

/// A separate process, which may crash or hang.
struct Start {
    std::string name, folder, has;
    std::set<std::string> told;

    void Run() {
        std::string data = "HALLOWFEN_DAMAGED=" + folder;
        std::vector<char*> environment{data.data()};
        for (char** each = environ; *each; ++each) environment.push_back(*each);
        environment.push_back(nullptr);
        const char* arguments[] = {"player", "--gtest_also_run_disabled_tests",
                                   "--gtest_filter=*.DISABLED_Play", "--gtest_brief=1", nullptr};
        posix_spawn_file_actions_t quietly;
        posix_spawn_file_actions_init(&quietly);
        posix_spawn_file_actions_addopen(&quietly, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
        pid_t player;
        int error = posix_spawn(&player, "/proc/self/exe", &quietly, nullptr, const_cast<char**>(arguments),
                                environment.data());
        posix_spawn_file_actions_destroy(&quietly);
        if (error != 0) return;
        waitpid(player, nullptr, 0);
        std::istringstream notes(Files::TryRead(folder + "/notes").value_or(""));
        std::getline(notes, has);
        for (std::string text; std::getline(notes, text);) told.insert(text);
        Files::Delete(folder);
    }
};
}  // namespace

/// Run by the next test, in a separate process.
TEST(Damage, DISABLED_Play) {
    constexpr rlimit k_longest{60, 60};  // seconds of computing
    setrlimit(RLIMIT_CPU, &k_longest);
    Places::SetData(getenv("HALLOWFEN_DAMAGED"));
    Player player;
    std::string notes = player.Play(20) + "\n";
    for (std::string text : player.told) {
        std::ranges::replace(text, '\n', ' ');
        notes += text + "\n";
    }
    Files::Write(Places::Data() + "/notes", notes);
}

TEST(Damage, OfAnyFileLosesNothingWithoutTellingThePlayer) {
    const std::string data = Places::Data();
    Player player;
    ASSERT_NE(player.Play(0), "");
    Console::Run({"create", "Flower_5", "9", "4"});
    Currencies::Credit(CurrencyID::Emblems, 123);
    GameServer::Inside()->GiveAssets(AuthMgr::Instance().GetUserId(), "COPPER", 7);
    Task<> save = Game::SaveCurrentSceneAndPlayerData(true);
    ASSERT_TRUE(player.Until([&] { return save.IsDone(); }));
    Player::End();
    player.told.clear();
    const std::string had = player.Play(10);
    Player::End();

    std::vector<Start> starts;
    for (const auto& entry : fs::recursive_directory_iterator(data)) {
        if (!entry.is_regular_file()) continue;
        std::string file = fs::relative(entry.path(), data);
        for (const Kind& kind : k_kinds) {
            std::string folder = data + "-" + std::to_string(starts.size());
            fs::copy(data, folder, fs::copy_options::recursive);
            std::string bytes = Files::Read(Files::Join(folder, file));
            Files::Delete(Files::Join(folder, file));
            if (kind.damage) {
                kind.damage(bytes);
                Files::Write(Files::Join(folder, file), bytes);
            }
            starts.push_back({file + ", " + kind.name, folder, "", {}});
        }
    }
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (size_t each; (each = next++) < starts.size();) starts[each].Run();
        });
    threads.clear();
    for (const Start& start : starts) {
        SCOPED_TRACE(start.name);
        EXPECT_NE(start.has, "") << "the player can't play";
        if (std::ranges::includes(player.told, start.told)) {
            EXPECT_EQ(start.has, had) << "the player lost progress without a message";
        }
    }
}
