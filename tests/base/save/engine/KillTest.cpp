// A player whose process is killed at random moments. The child plays: before each step, it notes what the
// saves will become, and after each successful flush, that it was reported. The parent kills it, and the next
// child compares the saves with these notes.
#include <array>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/files/Places.h"
#include "save/store/DatabaseCheck.h"
#include "tests/KilledProcess.h"
#include "tests/base/save/SaveTesting.h"

namespace {
constexpr int k_files = 8;
/// For each file, the number of the step that wrote it; 0 if it doesn't exist.
using State = std::array<int, k_files>;

std::string FileName(int file) {
    return file == 0 ? "ServerOrders" : "file" + std::to_string(file);
}

/// Long enough for many pages, and different on each of them.
std::string ContentOf(int file, int step) {
    std::string content;
    for (int i = 0; i < 40 * (1 + (file * 7 + step) % 50); ++i)
        content += std::to_string(step) + "." + std::to_string(i);
    return content;
}

std::string TextOf(const State& state) {
    std::string text;
    for (int step : state) text += std::to_string(step) + " ";
    return text;
}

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
/// Stands in for the local backup: one file that is always replaced as a whole.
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
    auto fail = &KilledProcess::Fail;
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

    Promises notes(folder + "/notes");
    State state = Loaded(*store);
    if (!notes.Allow(TextOf(state))) fail("the saves are " + TextOf(state));
    notes.Becomes(TextOf(state));
    notes.Keep();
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
            notes.Becomes(TextOf(state));
            store->ApplyActionToGameState(action);
        } else if (what < 15) {
            RunFrame();
        } else if (what < 17) {
            if (!Await(store->FlushAsync())) fail("a flush fails");
            notes.Keep();
        } else if (what < 18) {
            if (!FlushSync()) fail("a synchronous flush fails");
            notes.Keep();
        } else if (what < 19) {
            std::string backup;
            for (const ZoKeyValuePair& file : store->GetAllSaveFile())
                backup += file.key + " " + file.value + "\n";
            Files::Replace(BackupPath(), backup);
        } else if (auto backup = ReadBackup(); backup && !backup->files.empty()) {
            // Restores the backup, which becomes the state of a later step.
            if (!FlushSync()) fail("a synchronous flush fails");
            notes.Keep();
            State restored{};
            for (const ZoKeyValuePair& file : backup->files)
                for (int i = 1; i < k_files; ++i)
                    if (file.key == FileName(i))
                        restored[i] = std::stoi(ZoSyncObject::ReadFromJson(file.value)->GetString("content"));
            notes.Becomes(TextOf(restored));
            ZoSyncManagerSQLite::S().inRepired = true;
            Await(ZoSyncManagerSQLite::CheckAndRepairDB());
            if (!Await(store->LoadGameState())) fail("the restored saves can't be loaded");
            state = Loaded(*store);
            if (state != restored) fail("the backup was not restored");
            notes.Keep();
        }
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledPlayer, DISABLED_Plays) {
    Play(KilledProcess::Folder(), KilledProcess::Seed());
}

TEST(KilledPlayer, LosesNothingThatWasSaved) {
    int kills = KilledProcess::Count(50);
    std::string folder = Files::Join(Places::Data(), "killed");
    Files::MakeFolder(folder);
    std::mt19937 random{unsigned(kills)};
    for (int i = 0; i < kills; ++i) {
        SCOPED_TRACE(i);
        KilledProcess::PlayAndKill("KilledPlayer.DISABLED_Plays", folder, "notes", random, 60);
        if (HasFatalFailure()) return;
    }
    int saved = Promises::Count(folder + "/notes");
    std::cout << kills << " kills, " << saved << " flushes\n";
    EXPECT_GT(saved, 0);  // how many depends on the machine's other work
}
