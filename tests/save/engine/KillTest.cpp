// A player whose process is killed at random moments. The child plays and writes down, before each step, what
// the saves are to become, and after each flush that answered "saved", that it did; the parent kills it, and
// the next child checks what it finds against these notes.
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>
#include <sstream>
#include <thread>

#include "engine/core/Log.h"
#include "engine/files/Places.h"
#include "save/store/DatabaseCheck.h"
#include "tests/save/SaveTesting.h"

namespace {
constexpr int k_files = 8;
/// For each file the number of the step that wrote it; 0 for one that is not there.
using State = std::array<int, k_files>;

std::string FileName(int file) {
    return file == 0 ? "ServerOrders" : "file" + std::to_string(file);
}

/// Long enough for many pages, and different in each of them.
std::string ContentOf(int file, int step) {
    std::string content;
    for (int i = 0; i < 40 * (1 + (file * 7 + step) % 50); ++i)
        content += std::to_string(step) + "." + std::to_string(i);
    return content;
}

class Notes {
public:
    explicit Notes(const std::string& path) : m_path(path) {
        std::ifstream file(path);
        for (std::string line; std::getline(file, line);) {
            std::istringstream words(line);
            std::string kind;
            words >> kind;
            if (kind == "saved") m_possible.erase(m_possible.begin(), m_possible.end() - 1);
            if (kind != "state") continue;
            State state;
            for (int& step : state) words >> step;
            m_possible.push_back(state);
        }
    }
    void Becomes(const State& state) {
        std::string line = "state";
        for (int step : state) line += " " + std::to_string(step);
        Add(line);
    }
    void Saved() { Add("saved"); }
    /// What the saves may be now: as at the last flush, or after any step since.
    bool Allows(const State& state) const {
        return std::find(m_possible.begin(), m_possible.end(), state) != m_possible.end();
    }

private:
    void Add(const std::string& line) { std::ofstream(m_path, std::ios::app) << line + "\n" << std::flush; }

    std::string m_path;
    std::vector<State> m_possible{State{}};
};

State Loaded(ZoSyncManager& saves) {
    State state{};
    for (int file = 0; file < k_files; ++file) {
        std::string text = file == 0 ? saves.GetGameStatBin(FileName(0)).value_or("")
                                     : saves.GetGameState(FileName(file)).GetString("content");
        if (text.empty()) continue;
        state[file] = std::stoi(text);
        if (text != ContentOf(file, state[file])) state[file] = -1;
    }
    return state;
}

std::string BackupPath() {
    return Files::Join(Places::Data(), "backup");
}
/// Stands for the local backup: one file that is replaced whole.
std::optional<ZoSyncManagerSQLite::Backup> ReadBackup() {
    std::optional<std::string> bytes = Files::TryRead(BackupPath());
    if (!bytes) return {};
    ZoSyncManagerSQLite::Backup backup;
    std::istringstream lines(*bytes);
    for (ZoKeyValuePair file; lines >> file.key >> file.value;) backup.files.push_back(file);
    return backup;
}

[[noreturn]] void Play(const std::string& folder, unsigned seed) {
    Places::SetData(folder);
    std::mt19937 random(seed);
    auto fail = [](const std::string& why) {
        std::cerr << why << std::endl;
        _exit(2);
    };
    std::string path = DatabasePath();
    if (Files::Exists(path) || Files::Exists(path + ".ok")) {
        auto outcome = Await(DatabaseCheck::TryCheckAndFixDB(path));
        if (outcome.result != SQLiteCheckResult::Normal)
            fail("the database had to be mended: " + outcome.message);
    }
    auto store = StartStore();
    ZoSyncManagerSQLite::S().readBackup = ReadBackup;
    if (!Await(ZoSyncManagerSQLite::CommonCheck())) fail("the check fails");
    if (!Await(store->LoadGameState())) fail("the saves can't be loaded");
    DatabaseCheck::StartCheckDBWatchDog();

    Notes notes(folder + "/notes");
    State state = Loaded(*store);
    if (!notes.Allows(state)) {
        std::string found;
        for (int step : state) found += " " + std::to_string(step);
        fail("the saves are" + found);
    }
    notes.Becomes(state);
    notes.Saved();
    for (int step = *std::max_element(state.begin(), state.end()) + 1;; ++step) {
        int what = int(random() % 20);
        if (what < 12) {
            ZoSyncAction action(SyncType::Asynchronous);
            for (int file = 0; file < k_files; ++file) {
                if (random() % 3) continue;
                bool isDeleted = random() % 5 == 0;
                state[file] = isDeleted ? 0 : step;
                ZoSyncObject tree;
                tree.SetValue("content", ContentOf(file, step));
                if (isDeleted)
                    action.Add(SyncAction_ClearFile(FileName(file)));
                else if (file == 0)
                    action.Add(SyncAction_ReplaceBin(FileName(file), ContentOf(file, step)));
                else
                    action.Add(SyncAction_ReplaceFile(FileName(file), tree));
            }
            notes.Becomes(state);
            store->ApplyActionToGameState(action);
        } else if (what < 15) {
            RunFrame();
        } else if (what < 17) {
            if (!Await(store->FlushAsync())) fail("a flush fails");
            notes.Saved();
        } else if (what < 18) {
            if (!FlushSync()) fail("a synchronous flush fails");
            notes.Saved();
        } else if (what < 19) {
            std::string backup;
            for (const ZoKeyValuePair& file : store->GetAllSaveFile())
                backup += file.key + " " + file.value + "\n";
            Files::Replace(BackupPath(), backup);
        } else if (auto backup = ReadBackup(); backup && !backup->files.empty()) {
            // Restores the backup, which becomes the state of a later step.
            if (!FlushSync()) fail("a synchronous flush fails");
            notes.Saved();
            State restored{};
            for (const ZoKeyValuePair& file : backup->files)
                for (int i = 1; i < k_files; ++i)
                    if (file.key == FileName(i))
                        restored[i] = std::stoi(ZoSyncObject::ReadFromJson(file.value)->GetString("content"));
            notes.Becomes(restored);
            ZoSyncManagerSQLite::S().inRepired = true;
            Await(ZoSyncManagerSQLite::CheckAndRepairDB());
            if (!Await(store->LoadGameState())) fail("the restored saves can't be loaded");
            state = Loaded(*store);
            if (state != restored) fail("the backup was not restored");
            notes.Saved();
        }
    }
}
}  // namespace

static uintmax_t SizeOf(const std::string& path) {
    std::error_code missing;
    uintmax_t size = std::filesystem::file_size(path, missing);
    return missing ? 0 : size;
}

/// Played by the next test, in a process of its own.
TEST(KilledPlayer, DISABLED_Plays) {
    Play(getenv("HALLOWFEN_KILL_FOLDER"), unsigned(atoi(getenv("HALLOWFEN_KILL_SEED"))));
}

/// HALLOWFEN_KILLS=1000 plays longer.
TEST(KilledPlayer, LosesNothingThatWasSaved) {
    int kills = getenv("HALLOWFEN_KILLS") ? atoi(getenv("HALLOWFEN_KILLS")) : 50;
    std::string folder = Files::Join(Places::Data(), "killed");
    Files::MakeFolder(folder);
    std::mt19937 random{unsigned(kills)};
    setenv("HALLOWFEN_KILL_FOLDER", folder.c_str(), true);
    for (int i = 0; i < kills; ++i) {
        setenv("HALLOWFEN_KILL_SEED", std::to_string(random()).c_str(), true);
        const char* arguments[] = {"player", "--gtest_also_run_disabled_tests",
                                   "--gtest_filter=*DISABLED_Plays", "--gtest_brief=1", nullptr};
        pid_t player;
        uintmax_t notesBefore = SizeOf(folder + "/notes");
        ASSERT_EQ(
            posix_spawn(&player, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ),
            0);
        // It plays from its first note on; until then, a busy machine may take long.
        for (int wait = 0; wait < 1000 && SizeOf(folder + "/notes") == notesBefore; ++wait)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        std::this_thread::sleep_for(std::chrono::microseconds(random() % 300'000));
        kill(player, SIGKILL);
        int status = 0;
        waitpid(player, &status, 0);
        Files::Delete(testing::TempDir() + "hallowfen-test-" + std::to_string(player));  // it couldn't
        ASSERT_TRUE(WIFSIGNALED(status)) << "after " << i << " kills the player ended by itself: " << status;
    }
    std::ifstream notes(folder + "/notes");
    int saved = 0;
    for (std::string line; std::getline(notes, line);) saved += line == "saved";
    std::cout << kills << " kills, " << saved << " flushes\n";
    EXPECT_GT(saved, 0);  // how many depends on what else the machine does
}
