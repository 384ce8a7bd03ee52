#include <filesystem>
#include <random>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/MainLoop.h"
#include "engine/text/Numbers.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/DatabaseCheck.h"
#include "save/store/ReplaceTask.h"
#include "save/store/StorageCard.h"
#include "tests/base/save/FaultyDisk.h"
#include "tests/base/save/SaveTesting.h"

namespace {
[[maybe_unused]] const bool k_isInstalled = FaultyDisk::Install();

struct Record {
    static constexpr int Format = 1;
    int value = 0;
    void Describe(auto& a) { a(value, {0}); }
};
struct Orders {
    std::string bytes;
    static Orders ImportBin(std::string_view bytes) { return {std::string(bytes)}; }
};

/// Changes rows like an older game or a damaged disk: without updating the checksums.
void ChangeRows(const std::string& sql) {
    sqlite3* database = nullptr;
    sqlite3_open(DatabasePath().c_str(), &database);
    EXPECT_EQ(sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr), SQLITE_OK) << sql;
    sqlite3_close(database);
}

void SaveAndCopy(const std::string& file, int value) {
    SaveFile(file, value);
    EXPECT_TRUE(Await(ZoSyncManager::Instance()->FlushAsync()));
    for (int i = 0; i < 5; ++i) RunFrame();
}

/// Ends the game and starts it again.
Shared<ZoSyncManagerSQLite> Restart() {
    ResetEngine();
    return StartStore();
}
}  // namespace

TEST(SaveStore, RowsHaveTheFormatThatOthersRead) {
    auto store = StartStore();
    ZoSyncManagerSQLite::S().player = [] { return std::optional(SaveOwner{"player"}); };
    EXPECT_TRUE(store->IsEmpty());
    EXPECT_TRUE(Await(store->LoadGameState()));
    auto rows = RowsOf(DatabasePath());
    EXPECT_EQ(rows["_WorldMap"], R"({"0":{"0":{"x":2.56,"y":21.41,"z":-10},"1":3},"1":"","2":{}})");
    EXPECT_EQ(rows["_userID"], "player");
    EXPECT_EQ(rows["__timeStampLong"].substr(0, 9), rows["__timeStamp"].substr(0, 9));
    EXPECT_FALSE(ZoSaveLoad::Load<Orders>("ServerOrders"));

    ZoSyncAction save(SyncType::Asynchronous);
    save.Add(SyncAction_ReplaceFile("_Settings", TreeOf(4)));
    save.Add(SyncAction_ReplaceBin("ServerOrders", std::string("\0\xff", 2)));
    store->ApplyActionToGameState(save);
    store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("_WorldMap"));
    EXPECT_TRUE(store->GetGameState("_WorldMap").IsEmpty());
    EXPECT_TRUE(Await(store->FlushAsync()));
    rows = RowsOf(DatabasePath());
    EXPECT_EQ(rows["_Settings"], R"({"0":4})");
    EXPECT_EQ(rows["ServerOrders"], "{AP8=}");
    EXPECT_FALSE(rows.contains("_WorldMap"));

    store = Restart();
    EXPECT_TRUE(Await(store->LoadGameState()));
    EXPECT_EQ(store->GetFilenames(), std::vector<std::string>{"_Settings"});
    EXPECT_EQ(ZoSaveLoad::Load<Record>("_Settings")->value, 4);
    EXPECT_FALSE(ZoSaveLoad::Load<Record>("_playerData"));
    EXPECT_EQ(ZoSaveLoad::Load<Orders>("ServerOrders")->bytes, std::string("\0\xff", 2));
}

TEST(SaveStore, AnyDatabaseCanBeReadAsKeyValuePairs) {
    std::string path = DatabasePath();
    SQLiteHelper missing(path, false);
    EXPECT_FALSE(ZoSyncManagerSQLite::QueryAllDataToKeyValuePairs(missing));
    SQLiteHelper database(path, true);
    database.Write({{"a", [] { return "{}"; }}, {"empty", [] { return ""; }}});
    auto pairs = ZoSyncManagerSQLite::QueryAllDataToKeyValuePairs(database);
    ASSERT_TRUE(pairs);
    ASSERT_EQ(pairs->size(), 1u);
    EXPECT_EQ(pairs->front().key + pairs->front().value, "a{}");
}

TEST(SaveStore, ADatabaseCanReconnectAndDropItsTable) {
    std::string path = DatabasePath();
    SQLiteHelper database(path, true);
    database.Write({{"a", [] { return "1"; }}, {"it's", [] { return "2"; }}});
    EXPECT_EQ(database.Query("SELECT data, file FROM storage WHERE file = ?", {"it's"}),
              (std::vector<std::vector<std::string>>{{"2", "it's"}}));
    database.Close();
    EXPECT_THROW(database.Query(), DatabaseError);
    database.ReConnect();
    EXPECT_EQ(database.Query().size(), 2u);

    Files::Write(path + ".sync", "a copy");
    for (bool deleteAll : {false, true}) {
        database.DropTable(deleteAll);
        EXPECT_THROW(database.Query(), DatabaseError);
        EXPECT_EQ(database.HasSyncFile(), !deleteAll);
    }
    EXPECT_EQ(SQLiteHelper(path, false).InvalidMessage(), "ok") << "only the table is missing";
    database.Close();
    Files::Delete(path);
    database.ReConnect();
    EXPECT_EQ(database.Status(), SQLiteDBStatus::NoExists);
    SQLiteHelper(path, true);
    database.CheckExists();
    EXPECT_EQ(database.Status(), SQLiteDBStatus::Opened);
}

TEST(SaveStore, ANewDatabaseIsCreatedCompletelyOrNotAtAll) {
    {
        FaultyDisk disk(FaultyDisk::Full);
        EXPECT_EQ(SQLiteHelper(DatabasePath(), true).Status(), SQLiteDBStatus::Invalid);
    }
    EXPECT_FALSE(Files::Exists(DatabasePath()));
    EXPECT_EQ(SQLiteHelper(DatabasePath(), true).Status(), SQLiteDBStatus::Opened);
}

TEST(SaveStore, ADamagedHeaderDoesNotPreventWriting) {
    SQLiteHelper(DatabasePath(), true).Write({{"a", [] { return "1"; }}});
    std::string bytes = Files::Read(DatabasePath());
    bytes[18] ^= 2;
    Files::Write(DatabasePath(), bytes);
    SQLiteHelper(DatabasePath(), false).Write({{"b", [] { return "2"; }}});
    EXPECT_EQ(RowsOf(DatabasePath()), (std::map<std::string, std::string>{{"a", "1"}, {"b", "2"}}));
}

TEST(SaveStore, AFlushWaitsForAllEarlierSaves) {
    StartStore();
    for (int i = 0; i < 2000; ++i) SaveFile("file" + std::to_string(i % 1500), i);
    EXPECT_TRUE(Await(ZoSyncManager::Instance()->FlushAsync()));
    EXPECT_EQ(RowsOf(DatabasePath())["file499"], R"({"0":1999})");
    EXPECT_EQ(RowsOf(DatabasePath()).size(), 1503u);

    // A synchronous flush overtakes a running write, which must never overwrite it afterwards.
    for (int i = 0; i < 40; ++i) {
        SaveFile("a", i);
        SaveFile("b", i);
        Task<bool> earlier = ZoSyncManager::Instance()->FlushAsync();
        RunFrame();
        SaveFile("a", i + 1000);
        ASSERT_TRUE(FlushSync());
        ASSERT_TRUE(FlushSync());
        ASSERT_EQ(RowsOf(DatabasePath())["a"], TreeOf(i + 1000).WriteToJson());
        ASSERT_EQ(RowsOf(DatabasePath())["b"], TreeOf(i).WriteToJson());
        EXPECT_TRUE(Await(earlier));
        ASSERT_EQ(RowsOf(DatabasePath())["a"], TreeOf(i + 1000).WriteToJson());
    }
}

TEST(SaveStore, FailedWritesAreRepeatedLater) {
    for (FaultyDisk::Trouble trouble : {FaultyDisk::Full, FaultyDisk::ReadOnly}) {
        auto store = Restart();
        SaveFile("a", 1);
        SaveFile("b", 1);
        ASSERT_TRUE(Await(store->FlushAsync()));
        {
            FaultyDisk disk(trouble);
            SaveFile("a", 2);
            EXPECT_FALSE(Await(store->FlushAsync()));
            EXPECT_FALSE(Await(store->FlushAsync()));  // still not, although nothing new was saved
            SaveFile("a", 3);
            SaveFile("c", 3);
            EXPECT_FALSE(FlushSync());
            EXPECT_TRUE(store->IsConnected());
        }
        EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":1})");
        store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("b"));
        EXPECT_TRUE(Await(store->FlushAsync()));
        auto rows = RowsOf(DatabasePath());
        EXPECT_EQ(rows["a"] + rows["c"], R"({"0":3}{"0":3})");
        EXPECT_FALSE(rows.contains("b"));
        EXPECT_EQ(UnfinishedWork::Names(), "");
    }
}

TEST(SaveStore, TheGameWritesItsSavesBeforeItEnds) {
    StartStore();
    App::Quitting().Add(+[] { SaveFile("a", 1); });
    App::Quit();
    MainLoop(false).Run();
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":1})");
}

TEST(SaveStore, AFailedSaveIsRetriedWhenTheGameEnds) {
    frameclock::SetFixedStep(0.002);
    StartStore();
    static std::optional<FaultyDisk> disk;
    disk.emplace(FaultyDisk::Full);
    SaveFile("a", 1);
    EXPECT_FALSE(FlushSync());
    App::Quitting().Add(+[] { disk.reset(); });
    App::Quit();
    MainLoop loop(false);
    loop.patience = 60;
    loop.Run();
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":1})");
}

TEST(SaveStore, AHangingDiskDoesNotStopTheGame) {
    background::SetInOrder(false);
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    static std::string events;
    events.clear();
    store->OnConnectionWarningEvent.Add(+[](bool show) { events += show ? "slow " : "over "; });
    {
        FaultyDisk disk(FaultyDisk::Hanging);
        SaveFile("a", 2);
        double begun = Time::FrameClock();
        EXPECT_FALSE(Await(store->FlushAsync()));
        EXPECT_NEAR(Time::FrameClock() - begun, 56, 2);
        EXPECT_EQ(events, "slow over ");
        SaveFile("a", 3);
    }
    background::SetInOrder(true);  // the disk works again: no write takes longer than a frame
    Await(store->FlushAsync());
    EXPECT_TRUE(Await(store->FlushAsync()));
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":3})");
}

TEST(SaveStore, ALostDatabaseRaisesAnErrorButLosesNoSave) {
    background::SetInOrder(false);
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    static std::string error;
    error.clear();
    store->OnSyncErrorEvent.Add(+[](std::string code, std::string) { error = code; });
    {
        FaultyDisk disk(FaultyDisk::Hanging);
        SaveFile("a", 2);
        RunFrame();
        FaultyDisk::AwaitHanging();
        Files::Move(DatabasePath(), DatabasePath() + ".away");
        RunUntil([] { return !error.empty(); });
        EXPECT_EQ(error, "DB_CNX_FAILED");
        Files::Move(DatabasePath() + ".away", DatabasePath());
    }
    background::SetInOrder(true);
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":2})");
}

TEST(SaveStore, ADatabaseThatAnotherProgramTakesAwayIsPutBack) {
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    Files::Delete(DatabasePath());
    SaveFile("b", 2);
    EXPECT_TRUE(Await(store->UntilWritten()));
    auto rows = RowsOf(DatabasePath());
    EXPECT_EQ(rows["a"] + rows["b"], R"({"0":1}{"0":2})");

    Files::Delete(Files::FolderOf(DatabasePath()));
    SaveFile("b", 5);
    EXPECT_TRUE(Await(store->UntilWritten()));
    rows = RowsOf(DatabasePath());
    EXPECT_EQ(rows["a"] + rows["b"], R"({"0":1}{"0":5})");

    std::atomic<bool> isOver = false;
    std::thread other([&, path = DatabasePath()] {
        while (!isOver) std::filesystem::remove(path);  // also while it is being put back
    });
    for (int i = 0; i < 30; ++i) {
        SaveFile("b", i);
        RunFrame();
    }
    isOver = true;
    other.join();
    SaveFile("b", 6);
    EXPECT_TRUE(Await(store->UntilWritten())) << store->ErrorCode();
    EXPECT_EQ(RowsOf(DatabasePath())["b"], R"({"0":6})");

    Files::Delete(DatabasePath());
    Files::Write(DatabasePath(), "the beginning of another save");
    SaveFile("b", 3);
    EXPECT_TRUE(Await(store->UntilWritten()));
    EXPECT_EQ(RowsOf(DatabasePath())["b"], R"({"0":3})");
    EXPECT_EQ(Files::Read(DatabasePath() + ".damaged"), "the beginning of another save");

    Files::Delete(DatabasePath());
    {
        FaultyDisk disk(FaultyDisk::Full);
        SaveFile("b", 4);
        EXPECT_FALSE(FlushSync());
        for (int i = 0; i < 10; ++i) RunFrame();
        EXPECT_FALSE(Files::Exists(DatabasePath() + ".new")) << "it would only fill the disk";
    }
    EXPECT_TRUE(Await(store->UntilWritten()));
    EXPECT_EQ(RowsOf(DatabasePath())["b"], R"({"0":4})");
}

TEST(SaveStore, ADatabaseThatComesBackIsUsedAgain) {
    background::SetInOrder(false);
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    for (int i = 0; i < 1000; ++i) SaveFile(std::to_string(i), i);  // so that reading them takes a while
    ASSERT_TRUE(FlushSync());
    const std::string folder = Files::FolderOf(DatabasePath());
    Files::Move(folder, folder + ".away");
    SaveFile("a", 0);
    EXPECT_FALSE(FlushSync());
    RunFrame();
    Files::Move(folder + ".away", folder);
    for (int i = 1; i < 100; ++i) {
        SaveFile("a", i);
        FlushSync();
        RunFrame();
    }
    background::SetInOrder(true);
    EXPECT_TRUE(Await(store->UntilWritten())) << store->ErrorCode();
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":99})");
}

TEST(SaveStore, ASaveFromAnotherComputerIsNotOverwritten) {
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    const std::string other = DatabasePath() + ".other", card = DatabasePath() + ".card";
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    Files::Copy(DatabasePath(), other);
    SaveFile("a", 2);
    ASSERT_TRUE(FlushSync());
    Places::SetCard(Places::Data() + "/card");
    ASSERT_TRUE(StorageCard::Write(DatabasePath(), "7", false));
    ASSERT_TRUE(StorageCard::Fetch("7", card).isFromHere);
    Files::Delete(DatabasePath());
    Files::Move(other, DatabasePath());
    SaveFile("a", 3);
    EXPECT_FALSE(Await(store->UntilWritten()));
    EXPECT_EQ(store->ErrorCode(), "DB_REPLACED");
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":1})");
    // This may be an older state of the same save, so Play asks whether the card's newer copy counts.
    EXPECT_FALSE(StorageCard::Fetch("7", card).isFromHere);
    EXPECT_FALSE(StorageCard::Write(DatabasePath(), "7", false));
    Places::SetCard("");
}

TEST(SaveStore, ABackupThatIsCopiedOverTheOpenSaveIsNotMixedWithIt) {
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    SaveFile("a", 1);
    SaveFile("b", 1);
    ASSERT_TRUE(FlushSync());
    const std::string backup = Files::Read(DatabasePath());
    SaveFile("a", 2);
    SaveFile("b", 2);
    ASSERT_TRUE(FlushSync());
    Files::Write(DatabasePath(), backup);  // into the open file
    SaveFile("a", 3);
    EXPECT_FALSE(Await(store->UntilWritten()));
    EXPECT_EQ(store->ErrorCode(), "DB_REPLACED");
    EXPECT_EQ(Files::Read(DatabasePath()), backup);
}

TEST(SaveStore, ADatabaseThatIsDamagedDuringPlayIsRepaired) {
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    DatabaseCheck::StartCheckDBWatchDog();
    for (int i = 0; i < 50; ++i) SaveFile("file" + std::to_string(i), i);
    SaveFile("finished level", 1);
    SaveAndCopy("a", 1);
    DatabaseCheck::S().watchDogStarted = false;  // the copy will lack the newest saves
    store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("finished level"));
    const std::string id = SaveId::Of(DatabasePath());
    int value = 1;
    struct Case {
        double rest;  // as a share of the file
        bool isDeleted;
    };
    for (Case each : {Case{0, false}, {0.5, false}, {0, true}}) {
        SCOPED_TRACE(testing::Message() << each.rest << each.isDeleted);
        SaveFile("b", ++value);
        ASSERT_TRUE(FlushSync());
        std::filesystem::resize_file(DatabasePath(),
                                     uintmax_t(double(Files::Size(DatabasePath())) * each.rest));
        if (each.isDeleted) Files::Delete(DatabasePath());
        SaveFile("a", value);
        EXPECT_TRUE(Await(store->UntilWritten())) << store->ErrorCode();
        EXPECT_EQ(DatabaseCheck::CheckDB(DatabasePath()), "");
        auto rows = RowsOf(DatabasePath());
        EXPECT_EQ(rows["a"] + rows["b"], TreeOf(value).WriteToJson() + TreeOf(value).WriteToJson());
        EXPECT_EQ(rows["file49"], R"({"0":49})");
        EXPECT_EQ(rows[SaveId::k_row], id);
        EXPECT_FALSE(rows.contains("finished level")) << "its rewards could be collected again";
    }

    Files::Delete(DatabasePath() + ".ok");
    std::filesystem::resize_file(DatabasePath(), uintmax_t(Files::Size(DatabasePath()) / 2));
    Files::Delete(DatabasePath());
    SaveFile("a", 1);
    EXPECT_FALSE(Await(store->UntilWritten())) << "there is nothing left to repair it with";
    EXPECT_EQ(store->ErrorCode(), "DB_CNX_FAILED");
}

namespace {
/// A store whose database was cut off after a copy was made, while the disk is too full to repair it.
struct DamagedStore {
    DamagedStore() {
        frameclock::SetFixedStep(1);
        store = StartStore();
        DatabaseCheck::StartCheckDBWatchDog();
        SaveAndCopy("a", 1);
        DatabaseCheck::S().watchDogStarted = false;
        std::filesystem::resize_file(DatabasePath(), uintmax_t(Files::Size(DatabasePath()) / 2));
        FaultyDisk disk(FaultyDisk::Full);
        SaveFile("a", 2);
        EXPECT_FALSE(FlushSync());
        for (int i = 0; i < 3; ++i) RunFrame();
    }
    Shared<ZoSyncManagerSQLite> store;
};
}  // namespace

TEST(SaveStore, ARepairWaitsForRoomOnTheDisk) {
    auto [store] = DamagedStore();
    EXPECT_TRUE(Await(store->UntilWritten())) << store->ErrorCode();
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":2})");
}

TEST(SaveStore, ADamagedDatabaseThatIsTakenAwayIsRepaired) {
    auto [store] = DamagedStore();
    Files::Delete(DatabasePath());
    EXPECT_TRUE(Await(store->UntilWritten())) << store->ErrorCode();
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":2})");
}

TEST(SaveStore, ARepairDoesNotMixTwoSaves) {
    auto [store] = DamagedStore();
    const std::string other = DatabasePath() + ".other";
    SQLiteHelper(other, true).Write({{"b", [] { return R"({"0":3})"; }}});
    Files::Delete(DatabasePath());
    Files::Move(other, DatabasePath());
    EXPECT_FALSE(Await(store->UntilWritten()));
    EXPECT_EQ(store->ErrorCode(), "DB_REPLACED");
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_EQ(RowsOf(DatabasePath()), (std::map<std::string, std::string>{{"b", R"({"0":3})"}}));
}

TEST(SaveStore, ARepairDoesNotBringADeletedSaveBack) {
    auto [store] = DamagedStore();
    store->ClearAllData();
    for (int i = 0; i < 10; ++i) RunFrame();
    EXPECT_TRUE(store->IsEmpty());
    EXPECT_TRUE(DatabaseCheck::IsEmpty(DatabasePath()));
}

TEST(SaveStore, AWriterDescribesItsState) {
    frameclock::SetFixedStep(1);
    auto writer = Make<ReplaceTask>(std::make_shared<SQLiteHelper>(DatabasePath(), true));
    RowChanges rows{{"a", [] { return "{}"; }}, {"b", nullptr}};
    Task<> written = writer->Replace(rows);
    writer->Replace(rows).Forget();
    std::string now = ToText(float(Time::FrameClock()));
    EXPECT_EQ(writer->ToString(),
              "Data:a-b<br>Wait:a-b<br>IsExecuting:True<br>TaskInValid:False<br>ExecCnt:0,<br>"
              "ExecTotalTime:0<br>sTime:" +
                  now + "<br>nowTime:" + now);
    for (int i = 0; i < 10; ++i) RunFrame();
    ASSERT_TRUE(written.IsDone());
    EXPECT_EQ(writer->ToString(),
              "Data:null<br>Wait:null<br>IsExecuting:False<br>TaskInValid:False<br>ExecCnt:1,<br>"
              "ExecTotalTime:2");
}

TEST(SaveStore, AHangingWriterIsReplaced) {
    frameclock::SetFixedStep(1);
    auto store = StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    store->Debug_SetExecuting();
    for (int i = 0; i < 62; ++i) RunFrame();
    SaveFile("b", 2);
    Await(store->FlushAsync());
    EXPECT_TRUE(Await(store->FlushAsync()));
    EXPECT_EQ(RowsOf(DatabasePath())["b"], R"({"0":2})");
}

TEST(SaveStore, ProtectedFilesCantBeEmptied) {
    ZoSyncObject camp, empty, patch;
    camp.SetValue(2, TreeOf(1));
    patch.SetValue(2, ZoSyncObject());
    struct Case {
        SyncAction action;
        const char* error;
    };
    for (const Case& each : std::initializer_list<Case>{
             {SyncAction_ReplaceFile("Level_Home", TreeOf(1)), "ACTION_FAILED"},
             {SyncAction_PatchFile("Level_Home", patch), "ACTION_FAILED"},
             {SyncAction_ClearFile("Level_Home"), "CLEARFILE_DENIED"},
         }) {
        SCOPED_TRACE(EnumText(each.action.ServerActionType));
        auto store = Restart();
        store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ReplaceFile("Level_Home", camp));
        SaveFile("a", 1);
        SaveFile("b", 1);
        ASSERT_TRUE(FlushSync());
        static std::string error;
        store->OnSyncErrorEvent.Add(+[](std::string code, std::string) { error = code; });
        SaveFile("a", 2);
        store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("b"));
        store->ApplyActionToGameState(SyncType::Asynchronous, each.action);
        SaveFile("a", 3);
        EXPECT_FALSE(Await(store->FlushAsync()));  // saving has ended, and says so
        RunFrame();
        EXPECT_EQ(error, each.error);
        auto rows = RowsOf(DatabasePath());
        EXPECT_EQ(rows["Level_Home"], camp.WriteToJson());
        EXPECT_EQ(rows["a"], TreeOf(each.error == std::string("ACTION_FAILED") ? 2 : 3).WriteToJson());
        EXPECT_EQ(rows.contains("b"), each.error != std::string("ACTION_FAILED"));
    }
    auto store = Restart();
    ASSERT_TRUE(Await(store->LoadGameState()));
    // Another save replaces this one.
    ZoSyncAction replacement(SyncType::Asynchronous, SyncAction_ClearFile("Level_Home"));
    camp.SetValue(2, TreeOf(2));
    replacement.Add(SyncAction_ReplaceFile("Level_Home", camp));
    store->ApplyActionToGameState(replacement);
    EXPECT_TRUE(Await(store->FlushAsync()));
    EXPECT_EQ(RowsOf(DatabasePath())["Level_Home"], camp.WriteToJson());

    ZoSyncManager::SetEnableFileProtection(false);
    store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("Level_Home"));
    EXPECT_TRUE(Await(store->FlushAsync()));
    EXPECT_FALSE(RowsOf(DatabasePath()).contains("Level_Home"));
}

TEST(SaveStore, TheLastFilesCantBeCleared) {
    auto store = StartStore();
    SaveFile("a", 1);
    store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ReplaceBin("ServerOrders", "x"));
    EXPECT_TRUE(store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("ServerOrders")));
    ZoSyncAction all(SyncType::Asynchronous, SyncAction_ClearFile("a"));
    all.Add(SyncAction_ReplaceFile("b", {}));
    EXPECT_FALSE(store->ApplyActionToGameState(all));
    EXPECT_EQ(store->ErrorCode(), "EMPTY_GAMESTATE");
    EXPECT_EQ(store->GetGameState("a").WriteToJson(), TreeOf(1).WriteToJson());
    EXPECT_EQ(RowsOf(DatabasePath())["a"], TreeOf(1).WriteToJson());
}

TEST(SaveStore, AFileWithoutANameDoesNoHarm) {
    auto store = StartStore();
    SaveFile("", 1);
    SaveFile("__timeStamp", 2);
    SaveFile("a", 3);
    EXPECT_TRUE(Await(store->FlushAsync()));
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":3})");
    EXPECT_NE(RowsOf(DatabasePath())["__timeStamp"], R"({"0":2})");
    EXPECT_TRUE(Await(ZoSyncManagerSQLite::CommonCheck()));
}

TEST(SaveStore, ADamagedFileIsNotTreatedAsNew) {
    auto store = StartStore();
    SaveFile("good", 1);
    ASSERT_TRUE(FlushSync());
    SQLiteHelper(DatabasePath(), false).Write({{"bad", [] { return R"({"0":5,)"; }}});
    EXPECT_FALSE(Await(ZoSyncManagerSQLite::CommonCheck()));
    store = Restart();
    EXPECT_TRUE(Await(store->LoadGameState()));
    EXPECT_EQ(ZoSaveLoad::Load<Record>("good")->value, 1);
    EXPECT_THROW(ZoSaveLoad::Load<Record>("bad"), DamagedSave);
    // Saving it anyway loses nothing that could still be read by hand.
    SaveFile("bad", 6);
    EXPECT_TRUE(FlushSync());
    EXPECT_EQ(ZoSaveLoad::Load<Record>("bad")->value, 6);
    EXPECT_EQ(RowsOf(DatabasePath() + ".damaged")["bad"], R"({"0":5,)");
}

namespace {
ZoSyncManagerSQLite::Backup s_backup;
int64_t s_backupTime;

void HaveBackup() {
    ZoSyncManagerSQLite::S().readBackup = [] { return std::optional(s_backup); };
    ZoSyncManagerSQLite::S().backupTime = [] { return s_backupTime; };
}
}  // namespace

TEST(SaveRepair, OnlyADatabaseOlderThanItsBackupIsRebuilt) {
    auto store = StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    int64_t time = std::stoll(RowsOf(DatabasePath())["__timeStamp"]);
    HaveBackup();
    s_backup = {{{"a", R"({"0":7})"}, {"ServerOrders", "{AP8=}"}}, time};
    s_backupTime = time + 299;
    EXPECT_TRUE(Await(ZoSyncManagerSQLite::CommonCheck()));
    s_backupTime = time + 300;
    EXPECT_FALSE(Await(ZoSyncManagerSQLite::CommonCheck()));

    ZoSyncManagerSQLite::S().inRepired = true;
    std::string id = SaveId::Of(DatabasePath());
    Await(ZoSyncManagerSQLite::CheckAndRepairDB());
    EXPECT_EQ(RowsOf(DatabasePath()),
              (std::map<std::string, std::string>{
                  {"a", R"({"0":7})"}, {"ServerOrders", "{AP8=}"}, {SaveId::k_row, id}}));
    EXPECT_EQ(RowsOf(DatabasePath() + ".damaged")["a"], R"({"0":1})");
    EXPECT_TRUE(Await(store->LoadGameState()));
    SaveFile("a", 8);
    EXPECT_TRUE(Await(store->FlushAsync()));
    Await(ZoSyncManagerSQLite::CheckAndRepairDB());  // a later load doesn't repair it again
    EXPECT_EQ(RowsOf(DatabasePath())["a"], R"({"0":8})");
}

TEST(SaveRepair, SettingTheClockBackLosesNothing) {
    constexpr int64_t k_hour = 3600 * 10'000'000LL, k_noon = 638396640000000000;
    frameclock::SetFixedStep(1 / 60.0, k_noon);
    StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    s_backupTime = std::stoll(RowsOf(DatabasePath())["__timeStamp"]);
    for (int i : {2, 3}) {
        auto store = Restart();
        frameclock::SetFixedStep(1 / 60.0, k_noon - 2 * k_hour);
        ASSERT_TRUE(Await(store->LoadGameState()));
        SaveFile("a", i);
        ASSERT_TRUE(FlushSync());
        HaveBackup();
        EXPECT_TRUE(Await(ZoSyncManagerSQLite::CommonCheck()));
    }
}

TEST(SaveRepair, MarkingForRepairNeverLosesTheOldDatabase) {
    StartStore();
    SaveFile("a", 1);
    ASSERT_TRUE(FlushSync());
    ResetEngine();
    EXPECT_TRUE(Await(ZoSyncManagerSQLite::MarkInRepair()));
    EXPECT_TRUE(Await(ZoSyncManagerSQLite::MarkInRepair()));
    // The game ended before the repair; the mark tells the next start.
    auto store = Restart();
    EXPECT_FALSE(Await(ZoSyncManagerSQLite::CommonCheck()));
    ZoSyncManagerSQLite::S().inRepired = true;
    Await(ZoSyncManagerSQLite::CheckAndRepairDB());  // there is no backup
    EXPECT_TRUE(Await(store->LoadGameState()));
    EXPECT_EQ(store->GetGameState("a").GetInt(0), 1);
}

TEST(SaveRepair, ADatabaseMovedAsideComesBackWithoutHalfASave) {
    std::string path = DatabasePath(), old = path + ".damaged";
    RowChanges rows;
    for (int i = 0; i < 100; ++i)
        rows[std::to_string(i)] = [] { return R"({"0":1,"a":")" + std::string(4000, 'x') + "\"}"; };
    SQLiteHelper(path, true).Write(rows);
    // The files as a crash leaves them: the database half changed, its journal ready to undo that.
    sqlite3* database = nullptr;
    sqlite3_open(path.c_str(), &database);
    sqlite3_exec(database, "PRAGMA cache_size = 1; BEGIN; UPDATE storage SET data = replace(data, '1', '2')",
                 nullptr, nullptr, nullptr);
    for (const char* ending : {"", "-journal"}) Files::Copy(path + ending, old + ending);
    sqlite3_close(database);
    Files::Delete(path);
    SQLiteHelper(path, true, {"storage_b", "BLOB"}).Close();

    ZoSyncManagerSQLite::S().inRepired = true;
    Await(ZoSyncManagerSQLite::CheckAndRepairDB());
    EXPECT_EQ(DatabaseCheck::CheckDB(path), "");
    for (const auto& [file, data] : RowsOf(path)) ASSERT_EQ(data[5], '1') << file;
}

TEST(SaveRepair, ADamagedDatabaseIsRestoredFromItsCopy) {
    struct Case {
        const char* name;
        void (*damage)(std::string& bytes);
        bool isMended = false;  // in its place
    };
    for (const Case& each : std::initializer_list<Case>{
             {"truncated", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }},
             {"flipped byte in a page", [](std::string& bytes) { bytes[bytes.size() - 4096] ^= 0xff; }},
             {"flipped bit in a column", [](std::string& bytes) { bytes[bytes.find("data TEXT")] ^= 1; }},
             {"flipped byte in a text", [](std::string& bytes) { bytes[bytes.find("{\"0\":")] ^= 1; }, true},
             {"no database at all", [](std::string& bytes) { bytes = std::string(5000, 'x'); }},
             {"empty", [](std::string& bytes) { bytes.clear(); }},
         }) {
        SCOPED_TRACE(each.name);
        ResetEngine();
        Files::Delete(DatabasePath() + ".damaged");
        auto store = StartStore();
        DatabaseCheck::StartCheckDBWatchDog();
        for (int i = 0; i < 50; ++i) SaveFile("file" + std::to_string(i), i);
        ASSERT_TRUE(Await(store->FlushAsync()));
        for (int i = 0; i < 5; ++i) RunFrame();
        store = nullptr;
        ResetEngine();
        EXPECT_EQ(Files::List(Files::FolderOf(DatabasePath())),
                  (std::vector<std::string>{"fc_db.db", "fc_db.db.ok"}));

        std::string bytes = Files::Read(DatabasePath());
        each.damage(bytes);
        Files::Write(DatabasePath(), bytes);
        EXPECT_NE(DatabaseCheck::CheckDB(DatabasePath()), "");
        EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(DatabasePath())).result,
                  each.isMended ? SQLiteCheckResult::Normal : SQLiteCheckResult::Invalid_ButFix);
        if (!bytes.empty() && !each.isMended) EXPECT_EQ(Files::Read(DatabasePath() + ".damaged"), bytes);
        store = StartStore();
        EXPECT_TRUE(Await(ZoSyncManagerSQLite::CommonCheck()));
        EXPECT_TRUE(Await(store->LoadGameState()));
        EXPECT_EQ(store->GetGameState("file49").GetInt(0), 49);

        // Without a copy, the damaged file stays, and isn't mistaken for a new player's.
        store = nullptr;
        ResetEngine();
        Files::Delete(DatabasePath() + ".ok");
        Files::Write(DatabasePath(), bytes);
        EXPECT_FALSE(SaveOwner::Of(DatabasePath())) << "an exception would keep the player out";
        EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(DatabasePath())).result,
                  SQLiteCheckResult::Invalid_NoSync);
        EXPECT_EQ(Files::Read(DatabasePath()), bytes);
        Files::Delete(DatabasePath());
    }
}

TEST(SaveRepair, TextThatChangedByItselfIsRestoredFromTheCopy) {
    auto store = StartStore();
    ZoSyncManagerSQLite::S().player = [] { return std::optional(SaveOwner{"player", "server"}); };
    DatabaseCheck::StartCheckDBWatchDog();
    SaveFile("_playerData", 1);
    store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ReplaceBin("ServerOrders", "orders"));
    SaveAndCopy("camp", 1);
    store = nullptr;
    ResetEngine();
    const auto had = RowsOf(DatabasePath());
    EXPECT_EQ(had.size(), 8u);
    for (const auto& [file, text] : had) {
        SCOPED_TRACE(file);
        std::string changed = text;
        changed[changed.size() / 2] ^= 1;
        ChangeRows("UPDATE storage SET data = '" + changed + "' WHERE file = '" + file + "'");
        EXPECT_EQ(SaveOwner::Of(DatabasePath()), (SaveOwner{"player", "server"}));
        Await(DatabaseCheck::TryCheckAndFixDB(DatabasePath()));
        EXPECT_EQ(RowsOf(DatabasePath()), had);
    }
    // Damaged checksums don't make a sound save a damaged one, either.
    ChangeRows("UPDATE storage SET data = replace(data, '1', '3') WHERE file LIKE '%Sums'");
    EXPECT_EQ(DatabaseCheck::CheckDB(DatabasePath()), "");

    // Changes since the last copy stay, unless they include the damaged text: then everything
    // goes back to the copy.
    StartStore();
    SaveFile("camp", 2);
    ASSERT_TRUE(FlushSync());
    ResetEngine();
    ChangeRows("UPDATE storage SET data = '{\"0\":7}' WHERE file = '_playerData'");
    EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(DatabasePath())).result, SQLiteCheckResult::Normal);
    EXPECT_EQ(RowsOf(DatabasePath())["_playerData"] + RowsOf(DatabasePath())["camp"], R"({"0":1}{"0":2})");
    ChangeRows("UPDATE storage SET data = '{\"0\":3}' WHERE file = 'camp'");
    EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(DatabasePath())).result,
              SQLiteCheckResult::Invalid_ButFix);
    EXPECT_EQ(RowsOf(DatabasePath()), had);
}

/// FLIPS=5000 tries more of them.
TEST(SaveRepair, TheSaveIsRestoredWhicheverBitFlips) {
    StartStore();
    DatabaseCheck::StartCheckDBWatchDog();
    for (int i = 0; i < 300; ++i) SaveFile("file" + std::to_string(i), i);
    SaveAndCopy("_playerData", 1);
    ResetEngine();
    const std::string bytes = Files::Read(DatabasePath());
    const auto had = RowsOf(DatabasePath());
    const int flips = getenv("FLIPS") ? atoi(getenv("FLIPS")) : 150;
    std::mt19937 random(5);
    for (int i = 0; i < flips; ++i) {
        std::string damaged = bytes;
        const size_t place = random() % bytes.size();
        damaged[place] = char(damaged[place] ^ 1 << random() % 8);
        Files::Write(DatabasePath(), damaged);
        Await(DatabaseCheck::TryCheckAndFixDB(DatabasePath()));
        ASSERT_EQ(RowsOf(DatabasePath()), had) << "byte " << place << " of " << bytes.size();
    }
}

TEST(SaveRepair, ChangesByAnOlderGameAreNotDamage) {
    auto store = StartStore();
    SaveFile("a", 1);
    SaveFile("b", 1);
    ASSERT_TRUE(FlushSync());
    // The clock was set back, so the save's time is still the same.
    ChangeRows("INSERT OR REPLACE INTO storage VALUES ('a', '{\"0\":2}')");
    EXPECT_EQ(DatabaseCheck::CheckDB(DatabasePath()), "");
    ChangeRows("DELETE FROM storage WHERE file = 'b'");
    EXPECT_EQ(DatabaseCheck::CheckDB(DatabasePath()), "");
    SaveFile("c", 1);
    ASSERT_TRUE(FlushSync());
    EXPECT_EQ(DatabaseCheck::CheckDB(DatabasePath()), "");
    ChangeRows("UPDATE storage SET data = '{\"0\":3}' WHERE file = 'a'");
    EXPECT_NE(DatabaseCheck::CheckDB(DatabasePath()), "");
}

TEST(SaveRepair, ADamagedTextNeverReplacesASoundCopy) {
    auto copied = [](const std::string& file) { return RowsOf(DatabasePath() + ".ok")[file]; };
    auto store = StartStore();
    DatabaseCheck::StartCheckDBWatchDog();
    SaveFile("a", 1);
    SaveAndCopy("saved", 1);
    ChangeRows("UPDATE storage SET data = '{\"0\":5}' WHERE file = 'a'");
    SaveAndCopy("saved", 2);
    EXPECT_EQ(copied("a") + copied("saved"), R"({"0":1}{"0":2})") << "it is repaired while the game runs";
    DatabaseCheck::S().watchDogStarted = false;  // no copy has the text any more
    SaveFile("a", 3);
    ASSERT_TRUE(FlushSync());
    ChangeRows("UPDATE storage SET data = '{\"0\":5}' WHERE file = 'a'");
    DatabaseCheck::StartCheckDBWatchDog();
    SaveAndCopy("saved", 3);
    EXPECT_EQ(copied("a") + copied("saved"), R"({"0":1}{"0":2})");

    // If there is no copy left, the player goes on with the current data, which is backed up again.
    const std::string id = SaveId::Of(DatabasePath());
    Files::Delete(DatabasePath() + ".ok");
    store = Restart();
    DatabaseCheck::StartCheckDBWatchDog();
    EXPECT_FALSE(Await(ZoSyncManagerSQLite::CommonCheck()));
    EXPECT_TRUE(Await(store->LoadGameState()));
    SaveAndCopy("saved", 4);
    EXPECT_EQ(copied("a"), R"({"0":5})");
    EXPECT_EQ(RowsOf(DatabasePath() + ".damaged")["saved"], R"({"0":3})");
    EXPECT_NE(SaveId::Of(DatabasePath()), id) << "a storage card may have an undamaged one";
}

TEST(SaveRepair, ADatabaseInUseIsNotTreatedAsDamaged) {
    std::string path = DatabasePath();
    for (const char* ending : {"", ".ok"})
        SQLiteHelper(path + ending, true).Write({{"a", [=] {
                                                      return std::string("{\"0\":\"") + ending + "\"}";
                                                  }}});
    std::string bytes = Files::Read(path);
    sqlite3* other = nullptr;
    sqlite3_open(path.c_str(), &other);
    sqlite3_exec(other, "BEGIN EXCLUSIVE", nullptr, nullptr, nullptr);
    SQLiteHelper::S().patience = 10;
    EXPECT_THROW(Await(DatabaseCheck::TryCheckAndFixDB(path)), DatabaseLocked);
    EXPECT_THROW(StartStore(), DatabaseLocked);
    EXPECT_THROW(Await(ZoSyncManagerSQLite::CommonCheck()), DatabaseLocked);
    EXPECT_FALSE(Await(ZoSyncManagerSQLite::MarkInRepair()));
    SQLiteHelper::S().patience = 60'000;
    std::thread ending([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        sqlite3_close(other);
    });
    EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(path)).result, SQLiteCheckResult::Normal);
    ending.join();
    EXPECT_EQ(Files::Read(path), bytes);
}

TEST(SaveRepair, OnlySoundCopiesAreKeptAndDeletingDataLeavesNone) {
    auto filesAfterASave = [] {
        SaveFile("a", 1);
        EXPECT_TRUE(Await(ZoSyncManager::Instance()->FlushAsync()));
        for (int i = 0; i < 5; ++i) RunFrame();
        return Files::List(Files::FolderOf(DatabasePath()));
    };
    auto store = StartStore();
    DatabaseCheck::StartCheckDBWatchDog();
    SQLiteHelper(DatabasePath(), false).Write({{"bad", [] { return "{"; }}});
    EXPECT_EQ(filesAfterASave(), std::vector<std::string>{"fc_db.db"});
    EXPECT_EQ(DatabaseCheck::CheckDB(DatabasePath()), "QC_Error:[bad] {");
    SQLiteHelper(DatabasePath(), false).Write({{"bad", nullptr}});
    EXPECT_EQ(filesAfterASave(), (std::vector<std::string>{"fc_db.db", "fc_db.db.ok"}));

    // What is saved while the game ends is copied at the next start.
    ResetEngine();
    store = StartStore();
    SaveFile("a", 2);
    ASSERT_TRUE(FlushSync());
    store = Restart();
    ASSERT_TRUE(Await(store->LoadGameState()));
    DatabaseCheck::StartCheckDBWatchDog();
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_EQ(RowsOf(DatabasePath() + ".ok")["a"], R"({"0":2})");

    for (const char* left : {".damaged", ".new", "_7.tmp"}) Files::Write(DatabasePath() + left, "a save");
    store->ClearAllDataAndDelete();
    EXPECT_EQ(Files::List(Files::FolderOf(DatabasePath())), std::vector<std::string>{"fc_db.db"});
    EXPECT_TRUE(DatabaseCheck::IsEmpty(DatabasePath()));
    std::error_code isClosed;
    for (const auto& open : std::filesystem::directory_iterator("/proc/self/fd"))
        EXPECT_NE(std::filesystem::read_symlink(open, isClosed).filename(), "fc_db.db")
            << "NFS would keep it";
}

TEST(SaveRepair, CopiesAreTriedInOrder) {
    std::string path = DatabasePath(), temporary = path + "_left.tmp";
    auto write = [](const std::string& file, const std::string& text) {
        SQLiteHelper(file, true).Write({{"a", [&] { return text; }}});
    };
    struct Case {
        std::vector<std::string> copies;  // the last one is sound
        SQLiteCheckResult result;
        const char* found;
    };
    for (const Case& each : std::initializer_list<Case>{
             {{}, SQLiteCheckResult::Invalid_NoSync, "{"},
             {{".sync"}, SQLiteCheckResult::Invalid_ButFix, R"({"0":".sync"})"},
             {{".sync", ".ok"}, SQLiteCheckResult::Invalid_ButFix, R"({"0":".ok"})"},
             {{".ok", "_left.tmp"}, SQLiteCheckResult::Invalid_ButFix, R"({"0":"_left.tmp"})"},
         }) {
        SCOPED_TRACE(each.found);
        for (const std::string& name : Files::List(Places::Data()))
            Files::Delete(Files::Join(Places::Data(), name));
        write(path, "{");
        for (const std::string& copy : each.copies)
            write(path + copy, copy == each.copies.back() ? "{\"0\":\"" + copy + "\"}" : "{");
        Preferences::SetText("SQLITE_V2_TMP", temporary);
        EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(path)).result, each.result);
        EXPECT_EQ(RowsOf(path)["a"], each.found);
        EXPECT_EQ(Files::Exists(path + ".ok"), std::ranges::count(each.copies, ".ok") > 0);
        EXPECT_FALSE(Files::Exists(temporary));
    }
}

TEST(SaveRepair, ADatabaseWithoutAnyFileIsDamaged) {
    StartStore();
    SQLiteHelper(DatabasePath(), false).Write({{"__timeStamp", [] { return "99999999999"; }}});
    EXPECT_FALSE(Await(ZoSyncManagerSQLite::CommonCheck()));
    ZoSyncManagerSQLite::S().inRepired = true;
    Await(ZoSyncManagerSQLite::CheckAndRepairDB());
    // There is no backup: a new player.
    EXPECT_TRUE(Await(ZoSyncManager::Instance()->LoadGameState()));
    EXPECT_TRUE(RowsOf(DatabasePath()).contains("_WorldMap"));
    EXPECT_TRUE(Await(ZoSyncManagerSQLite::CommonCheck()));
}

TEST(SaveRepair, AForeignJournalHarmsNeitherTheNewFileNorAnOldOne) {
    std::string path = DatabasePath();
    for (const char* text : {"1", "2"}) {
        SQLiteHelper(path + ".ok", true).Write({{"a", [=] { return std::string("{\"0\":") + text + "}"; }}});
        if (*text == '1') Files::Write(path, "damaged");  // the second time only the journal is left
        Files::Write(path + "-journal", "of another database");
        EXPECT_EQ(Await(DatabaseCheck::TryCheckAndFixDB(path)).result, SQLiteCheckResult::Invalid_ButFix);
        EXPECT_EQ(RowsOf(path)["a"], std::string("{\"0\":") + text + "}");
        EXPECT_FALSE(Files::Exists(path + "-journal"));
        EXPECT_EQ(Files::Read(path + ".damaged"), "damaged");
        Files::Delete(path);
    }
}
