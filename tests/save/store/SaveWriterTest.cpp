#include <gtest/gtest.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "engine/core/Frame.h"
#include "engine/core/MainThread.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/Numbers.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/ReplaceTask.h"

namespace {
const char* const k_files[] = {"Level_Home", "_WorldMap", "_ownedMonsters"};

std::string DatabasePath() {
    return Places::Data() + "/fc_db.db";
}

/// Files that always change together: one number in all of them.
FileChanges Numbered(int number) {
    FileChanges changes;
    for (const char* file : k_files) {
        ZoSyncObject tree;
        tree.SetValue(2, Json(number));
        tree.SetValue(3, Json(std::string(size_t(number % 700) * 10, 'x')));
        changes[file] = {FileChange::Tree, tree, {}};
    }
    return changes;
}

std::map<std::string, std::string> Stored(const std::string& path = DatabasePath()) {
    SQLiteHelper database(path, false);
    SQLiteHelper::Rows rows = database.Query();
    return {rows.begin(), rows.end()};
}

/// The number in all files; -1 when they don't agree.
int StoredNumber(const std::string& path = DatabasePath()) {
    auto rows = Stored(path);
    int number = 0;
    for (const char* file : k_files) {
        if (!rows.contains(file)) return rows.empty() ? 0 : -1;
        auto tree = ZoSyncObject::ReadFromJson(rows[file]);
        int found = tree ? tree->GetInt(2) : -1;
        if (file != k_files[0] && found != number) return -1;
        number = found;
    }
    return number;
}

template <class T>
T Finish(const Task<T>& task) {
    for (int frame = 0; frame < 10000 && !task.IsDone(); ++frame) RunFrame(false);
    return task.Result();
}

struct SaveWriter : testing::Test {
    std::shared_ptr<SQLiteHelper> database = std::make_shared<SQLiteHelper>(DatabasePath(), true);
    Shared<ReplaceTask> writer = Make<ReplaceTask>(database);
};
}  // namespace

TEST_F(SaveWriter, AnAnswerCoversAllThatWasAddedBefore) {
    writer->Add(Numbered(1));
    Task<bool> first = writer->WhenWritten();
    while (!first.IsDone()) {
        RunFrame(false);
        if (!first.IsDone()) writer->Add(Numbered(2));
    }
    EXPECT_TRUE(first.Result());
    writer->Add(Numbered(3));
    writer->Add({{"_WorldMap", {}}, {"ServerOrders", {FileChange::Bytes, {}, std::string("\0a", 2)}}});
    EXPECT_TRUE(Finish(writer->WhenWritten()));
    auto rows = Stored();
    EXPECT_FALSE(rows.contains("_WorldMap"));
    EXPECT_EQ(rows["ServerOrders"], "{AGE=}");
    EXPECT_EQ(rows["Level_Home"], R"({"2":3,"3":")" + std::string(30, 'x') + "\"}");
    EXPECT_EQ(rows["__timeStampLong"].substr(0, 10), rows["__timeStamp"]);
}

TEST_F(SaveWriter, ASaveInsideTheCallIsNeverOverwrittenByAnEarlierOne) {
    background::SetInOrder(false);
    for (int number = 2; number < 40; number += 2) {
        writer->Add(Numbered(number));
        Task<bool> earlier = writer->WhenWritten();
        for (int frame = 0; frame < number % 5; ++frame) RunFrame(false);
        writer->Add(Numbered(number + 1));
        EXPECT_TRUE(writer->WriteNow());
        EXPECT_TRUE(earlier.IsDone() && earlier.Result());
        while (!writer->IsIdle()) RunFrame(false);
        ASSERT_EQ(StoredNumber(), number + 1);
    }
}

TEST_F(SaveWriter, WhatAFullDiskRefusedIsWrittenLater) {
    writer->Add(Numbered(1));
    ASSERT_TRUE(writer->WriteNow());
    int failures = 0;
    writer->Failed.Add({writer.Get(), [&](std::string) { ++failures; }});

    signal(SIGXFSZ, SIG_IGN);
    rlimit usual{}, full{};
    getrlimit(RLIMIT_FSIZE, &usual);
    full = {4096, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    writer->Add(Numbered(699));
    Task<bool> answer = writer->WhenWritten();
    while (!answer.IsDone()) {
        writer->Add({{"Level_Home_stats", {FileChange::Text, {}, "{}"}}});
        RunFrame(false);
    }
    EXPECT_FALSE(answer.Result());
    EXPECT_FALSE(writer->WriteNow());
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_EQ(failures, 2);
    EXPECT_EQ(StoredNumber(), 1);

    EXPECT_TRUE(Finish(writer->WhenWritten()));
    EXPECT_EQ(StoredNumber(), 699);
    EXPECT_TRUE(Stored().contains("Level_Home_stats"));
}

TEST_F(SaveWriter, AnotherWriterTakesOver) {
    writer->Add(Numbered(1));
    RunFrame(false);
    writer->Add({{"_WorldMap", {FileChange::Text, {}, "{}"}}});
    Task<bool> answer = writer->WhenWritten();
    auto next = Make<ReplaceTask>(database);
    next->Add(writer->TakeOver());
    EXPECT_FALSE(answer.Result());
    EXPECT_TRUE(next->WriteNow());
    for (int frame = 0; frame < 10; ++frame) RunFrame(false);
    EXPECT_EQ(Stored()["_WorldMap"], "{}");
    EXPECT_TRUE(Stored().contains("Level_Home"));
}

TEST_F(SaveWriter, DamageIsFoundAndTheNewestGoodCopyPutInPlace) {
    struct Case {
        const char* name;
        void (*damage)(std::string& bytes);
        SQLiteCheckResult withBackup, without;
    };
    using enum SQLiteCheckResult;
    const Case cases[] = {
        {"sound", [](std::string&) {}, Normal, Normal},
        {"cut", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }, Invalid_ButFix, Invalid_NoSync},
        {"empty", [](std::string& bytes) { bytes.clear(); }, Invalid_ButFix, Invalid_NoSync},
        {"flipped in a page's head", [](std::string& bytes) { bytes[4096] ^= 0x10; }, Invalid_ButFix,
         Invalid_NoSync},
        {"flipped in a row", [](std::string& bytes) { bytes[bytes.find("{\"2\":50")] = 'x'; }, Invalid_ButFix,
         Invalid_NoSync},
    };
    writer->Add(Numbered(50));
    ASSERT_TRUE(writer->WriteNow());
    ASSERT_TRUE(Finish(DatabaseCheck::BackUp(database)));
    database->Close();
    const std::string sound = Files::Read(DatabasePath()), backup = DatabasePath() + ".ok";
    for (const Case& each : cases) {
        SCOPED_TRACE(each.name);
        std::string bytes = sound;
        each.damage(bytes);
        Files::Write(DatabasePath(), bytes);
        Files::Write(DatabasePath() + "-journal", "left by another file");
        EXPECT_EQ(Finish(DatabaseCheck::TryCheckAndFixDB(DatabasePath())), each.withBackup);
        EXPECT_EQ(StoredNumber(), 50);
        EXPECT_EQ(StoredNumber(backup), 50);

        Files::Move(backup, backup + ".away");
        Files::Write(DatabasePath(), bytes);
        EXPECT_EQ(Finish(DatabaseCheck::TryCheckAndFixDB(DatabasePath())), each.without);
        EXPECT_EQ(Files::Read(DatabasePath()), bytes);
        Files::Move(backup + ".away", backup);
    }
}

/// The game of the test below: saves, in all ways and without end, and tells each number that is safe.
TEST(SavingGame, DISABLED_Plays) {
    Places::SetData(getenv("SAVING_GAME"));
    background::SetInOrder(false);
    std::mt19937 random{unsigned(getpid())};
    auto database = std::make_shared<SQLiteHelper>(DatabasePath(), true);
    auto writer = Make<ReplaceTask>(database);
    for (int number = StoredNumber() + 1;; ++number) {
        writer->Add(Numbered(number));
        bool isSafe = false;
        switch (random() % 5) {
            case 0: RunFrame(false); break;
            case 1: isSafe = writer->WriteNow(); break;
            case 2: (void)Finish(DatabaseCheck::BackUp(database)); break;
            default: isSafe = Finish(writer->WhenWritten());
        }
        std::string line = std::to_string(number) + "\n";
        if (isSafe && write(STDOUT_FILENO, line.data(), line.size()) < 0) return;
    }
}

TEST(SavingGame, KilledAtAnyMomentKeepsWhatItCalledSafe) {
    const char* wanted = getenv("SAVE_KILLS");
    const int kills = wanted ? TryParse<int>(wanted).value_or(50) : 50;
    Files::MakeFolder(Places::Data());
    setenv("SAVING_GAME", Places::Data().c_str(), 1);
    std::mt19937 random(7);
    int last = 0, most = 0;
    for (int kill = 0; kill < kills; ++kill) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        pid_t child = fork();
        if (child == 0) {
            dup2(ends[1], STDOUT_FILENO);
            close(ends[0]);
            execl("/proc/self/exe", "game", "--gtest_filter=SavingGame.DISABLED_Plays", "--gtest_brief=1",
                  "--gtest_also_run_disabled_tests", nullptr);
            _exit(1);
        }
        close(ends[1]);
        // From its first word on, some time more.
        std::string told(1, '\0');
        ASSERT_EQ(read(ends[0], told.data(), 1), 1);
        usleep(random() % 30000);
        ::kill(child, SIGKILL);
        char more[4096];
        for (ssize_t count; (count = read(ends[0], more, sizeof more)) > 0;) told.append(more, size_t(count));
        close(ends[0]);
        waitpid(child, nullptr, 0);

        told.resize(told.rfind('\n') + 1);
        for (size_t at = 0; at < told.size(); at = told.find('\n', at) + 1)
            last = std::max(last, TryParse<int>(told.substr(at, told.find('\n', at) - at)).value_or(0));
        // The last save is in the file itself, not only in its backup.
        ASSERT_EQ(DatabaseCheck::FindFault(DatabasePath()), "");
        int stored = StoredNumber();
        ASSERT_GE(stored, last) << "after kill " << kill;
        if (Files::Exists(DatabaseCheck::BackupOf(DatabasePath())))
            ASSERT_GE(StoredNumber(DatabaseCheck::BackupOf(DatabasePath())), 0);
        most = stored;
    }
    EXPECT_GT(most, kills);
}
