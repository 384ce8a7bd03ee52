#include "save/store/StorageCard.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <unistd.h>

#include <thread>

#include "engine/files/Places.h"
#include "save/store/SyncDataFromDB.h"
#include "tests/base/save/SaveTesting.h"

namespace {
struct Card : testing::Test {
    void SetUp() override { Places::SetCard(Places::Data() + "/card"); }
    void TearDown() override { Places::SetCard(""); }
    /// A save with that id, which is also written to a file. Without one, it contains only the id.
    static void Make(const std::string& path, const std::string& id, bool hasFile = true) {
        SQLiteHelper::DeleteFile(path);
        RowChanges rows;
        if (!id.empty()) rows[SaveId::k_row] = [=] { return id; };
        if (hasFile) rows["a"] = [=] { return "{\"0\":\"" + id + "\"}"; };
        SQLiteHelper(path, true).Write(rows);
    }
    static std::string IdOf(const std::string& path) { return Files::Exists(path) ? SaveId::Of(path) : "-"; }

    const std::string here = Places::Data() + "/here.db", there = Places::Data() + "/card/7/fc_db.db",
                      note = Places::Data() + "/on-card";
};
}  // namespace

TEST_F(Card, ALockThatIsNeverReleasedBlocksNobody) {
    Files::MakeFolder(Files::FolderOf(there));
    Make(there, "me");
    int other = open(Places::Card().c_str(), O_RDONLY | O_DIRECTORY);
    ASSERT_EQ(flock(other, LOCK_EX), 0);
    StorageCard::S().patience = 50;
    EXPECT_EQ(StorageCard::Fetch("7", here).result, CardResult::Unreadable);
    EXPECT_THROW(StorageCard::Write(here, "7", false), FileError);
    StorageCard::S().patience = 60'000;
    std::thread ending([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        close(other);
    });
    EXPECT_EQ(StorageCard::Fetch("7", here).result, CardResult::Taken);
    ending.join();
}

TEST_F(Card, ACopyIsReplacedOnlyByItsOwnSaveOrWhenThePlayerAgrees) {
    struct Case {
        const char* name;
        void (*prepare)(const std::string& there);
        const char* here;
        bool replacesOther, isWritten;
        const char *there, *replaced, *damaged;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"none yet", [](const std::string&) {}, "me", false, true, "me", "-", "-"},
             {"no id", [](const std::string&) {}, "", true, false, "-", "-", "-"},
             {"its own", [](const std::string& path) { Make(path, "me"); }, "me", false, true, "me", "-",
              "-"},
             {"another", [](const std::string& path) { Make(path, "it"); }, "me", false, false, "it", "-",
              "-"},
             {"given up", [](const std::string& path) { Make(path, "it"); }, "me", true, true, "me", "it",
              "-"},
             {"just begun", [](const std::string& path) { Make(path, "it", false); }, "me", false, true, "me",
              "-", "-"},
             {"damaged", [](const std::string& path) { Files::Write(path, std::string(5000, 'x')); }, "me",
              false, true, "me", "-", ""},
             {"another with a damaged file",
              [](const std::string& path) {
                  Make(path, "it");
                  SQLiteHelper(path, false).Write({{"b", [] { return R"({"0":"cu)"; }}});
              },
              "me", false, true, "me", "-", "it"},
         }) {
        SCOPED_TRACE(each.name);
        Files::Delete(Places::Card());
        Files::Delete(note);
        Files::MakeFolder(Files::FolderOf(there));
        Files::Write(there + ".1-2.new", "cut short");
        each.prepare(there);
        Make(here, each.here);
        EXPECT_EQ(StorageCard::Write(here, "7", each.replacesOther), each.isWritten);
        EXPECT_EQ(IdOf(there), each.there);
        EXPECT_EQ(IdOf(there + ".replaced"), each.replaced);
        EXPECT_EQ(IdOf(there + ".damaged"), each.damaged);
        EXPECT_EQ(Files::Exists(there + ".1-2.new"), !*each.here);
        EXPECT_EQ(StorageCard::Fetch("7", here + ".card").Id(), *each.there == '-' ? "" : each.there);
    }
    StorageCard::Delete("7", {"anna", "here"});
    EXPECT_EQ(Files::List(Places::Card()), std::vector<std::string>());
}

TEST_F(Card, ADataFolderCopiedByHandNeverReplacesTheOtherOnesCopyUnasked) {
    auto play = [](const std::string& path, const std::string& text) {
        SQLiteHelper(path, false).Write({{"a", [=] { return R"({"0":")" + text + "\"}"; }}});
    };
    Files::MakeFolder(Places::Card());
    Make(here, "me");
    EXPECT_TRUE(StorageCard::Write(here, "7", false));
    const std::string copied = Places::Data() + "/copied/here.db";
    Files::MakeFolder(Files::FolderOf(copied));
    Files::Copy(here, copied);
    Files::Copy(note, Files::FolderOf(copied) + "/on-card");

    for (const char* text : {"one", "two"}) {
        play(copied, text);
        EXPECT_TRUE(StorageCard::Write(copied, "7", false)) << "each copy can be continued on its own";
    }
    play(here, "other");
    EXPECT_FALSE(StorageCard::Write(here, "7", false));
    EXPECT_FALSE(StorageCard::Fetch("7", here + ".card").isFromHere);
    EXPECT_TRUE(StorageCard::Fetch("7", copied + ".card").isFromHere);
    EXPECT_TRUE(StorageCard::Write(here, "7", true));
    EXPECT_EQ(Files::Read(there + ".replaced"), Files::Read(copied));
    EXPECT_FALSE(StorageCard::Write(copied, "7", false));
    // The game ended between the note and the copy.
    std::string onCard = Files::Read(there);
    play(here, "newer");
    EXPECT_TRUE(StorageCard::Write(here, "7", false));
    Files::Write(there, onCard);
    EXPECT_TRUE(StorageCard::Write(here, "7", false));
}

TEST_F(Card, KeepsWorkingAfterBeingTakenOutForAWhile) {
    const std::string card = Places::Card(), elsewhere = Places::Data() + "/elsewhere";
    Make(here, "me");
    for (const std::string& place : {card, elsewhere, elsewhere, elsewhere, card, elsewhere}) {
        Places::SetCard(place);
        SQLiteHelper(here, false).Write({{place, [] { return "{}"; }}});
        EXPECT_TRUE(StorageCard::Write(here, "7", false)) << place;
        EXPECT_TRUE(StorageCard::Fetch("7", here + ".card").isFromHere);
    }
}

TEST_F(Card, KeepsItsCopyWhenItIsFull) {
    Files::MakeFolder(Files::FolderOf(there));
    Make(there, "me");
    std::string before = Files::Read(there);
    Make(here, "me");
    SQLiteHelper(here, false).Write({{"a", [] { return R"({"0":"newer"})"; }}});
    signal(SIGXFSZ, SIG_IGN);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    rlimit full{5000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    bool hasFailed = false;
    try {
        StorageCard::Write(here, "7", false);
    } catch (const FileError&) {
        hasFailed = true;
    }
    setrlimit(RLIMIT_FSIZE, &usual);
    EXPECT_TRUE(hasFailed);
    EXPECT_EQ(Files::Read(there), before);
    EXPECT_EQ(Files::List(Files::FolderOf(there)), std::vector<std::string>{"fc_db.db"});
}

TEST_F(Card, OnlyASoundCopyIsRestored) {
    struct Case {
        const char* name;
        void (*prepare)(const std::string& there);
        CardResult result;
    };
    for (const Case& each : std::initializer_list<Case>{
             {"none", [](const std::string&) {}, CardResult::Missing},
             {"sound", [](const std::string& path) { Make(path, "it"); }, CardResult::Taken},
             {"without a file", [](const std::string& path) { Make(path, "it", false); },
              CardResult::Missing},
             {"empty", [](const std::string& path) { Files::Write(path, ""); }, CardResult::Damaged},
             {"cut",
              [](const std::string& path) {
                  Make(path, "it");
                  Files::Write(path, Files::Read(path).substr(0, 5000));
              },
              CardResult::Damaged},
             {"unreadable", [](const std::string& path) { Files::MakeFolder(path); }, CardResult::Unreadable},
         }) {
        SCOPED_TRACE(each.name);
        Files::Delete(Places::Card());
        Files::MakeFolder(Files::FolderOf(there));
        each.prepare(there);
        EXPECT_EQ(StorageCard::Fetch("7", here).result, each.result);
        EXPECT_EQ(Files::Exists(here), each.result == CardResult::Taken);
        if (each.result != CardResult::Unreadable) continue;
        Make(here, "me");
        EXPECT_THROW(StorageCard::Write(here, "7", true), FileError);
        EXPECT_TRUE(Files::IsFolder(there)) << "it may be undamaged";
    }
    Places::SetCard("");
    EXPECT_EQ(StorageCard::Fetch("7", here).result, CardResult::Missing);
    EXPECT_FALSE(StorageCard::Write(here, "7", true));
}

TEST_F(Card, ASaveKeepsItsIdWhateverItGoesThrough) {
    StartStore();
    std::string id = SaveId::Of(DatabasePath());
    EXPECT_NE(id, "");
    EXPECT_TRUE(Await(ZoSyncManagerSQLite::CommonCheck())) << "a new store needs no repair";
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    ResetEngine();

    std::string packed = SaveDataConvert::ConvertZoKeyValuePairs2Bytes({{"_homeStats", R"({"0":3})"}}).bytes;
    ASSERT_TRUE(Await(SaveSyncDataToDBFile::Save(DatabasePath(), packed)));
    EXPECT_EQ(SaveId::Of(DatabasePath()), id) << "the player returned to an older state of the same save";
    SaveFolders({"anna", "here"}, "9").Copy(DatabasePath());
    std::string copy = Places::Data() + "/9/fc_db.db";
    EXPECT_NE(SaveId::Of(copy), "");
    EXPECT_NE(SaveId::Of(copy), id) << "both will be continued";

    SQLiteHelper(DatabasePath(), false).Write({{SaveId::k_row, nullptr}});  // as older games left it
    EXPECT_TRUE(Await(StartStore()->LoadGameState()));
    EXPECT_NE(SaveId::Of(DatabasePath()), "");
}
