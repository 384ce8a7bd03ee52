/*
 * Runs saving from records to disk and back: packing files into one blob, local backups, the
 * database, the separate files used without it, the start of an account, and ciphers. Records go
 * through ZoSaveLoad or the store, and the tests then read the database rows, files or blobs
 * themselves to see what really arrived. Tests that need services call StartServices first, and
 * again after ResetEngine, which stands for a restart: memory is dropped while the disk stays.
 * FaultyDisk makes writing fail for as long as its object lives.
 */
#include <climits>

#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "core/start/GameFlow.h"
#include "engine/files/Places.h"
#include "engine/text/Codecs.h"
#include "foundation/TimerService.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ProgressRecords.h"
#include "save/records/TakeHomeRecords.h"
#include "save/store/Crypter.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "save/store/PersistencyService.h"
#include "save/store/SaveDataConvert.h"
#include "save/store/SyncDataFromDB.h"
#include "server/client/RequestManager.h"
#include "services/analytics/AnalyticsService.h"
#include "tests/base/save/FaultyDisk.h"
#include "tests/base/save/SaveTesting.h"

namespace {
// The smallest record with a number and a text. Describe puts them under keys 0 and 1, so Note{7,
// "u"} is expected as {"0":7,"1":"u"} throughout.
struct Note {
    static constexpr int Format = 1;
    int value = 0;
    std::string text;
    void Describe(auto& a) {
        a(value, {0});
        a(text, {1});
    }
};
// Runs while globals are initialised, so the disk hook and both kinds are in place before the
// first test. The second name is a pattern that covers names such as "x_notes".
[[maybe_unused]] const bool k_isRegistered = [] {
    FaultyDisk::Install();
    SaveFileKind::Register<Note>("Note");
    SaveFileKind::Register<Note>("*_notes");
    return true;
}();

/// The services that saving uses.
void StartServices() {
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
}
// A plain function, since its address is assigned to the sync manager's player; backups then go
// under "anna".
std::optional<SaveOwner> TheUser() {
    return SaveOwner{"anna"};
}
}  // namespace

TEST(SaveBlob, HoldsEveryFileAndReportsWhatItLeftOut) {
    Map<std::string, ZoSyncObject> files{{"Note", records::Export(Note{7, "u"})},
                                         {"Höhle_notes", records::Export(Note{8, ""})}};
    auto blob = SaveDataConvert::ConvertZoSyncObject2Bytes(files, {{"ServerOrders", "\1\2"}});
    ASSERT_TRUE(blob.IsWhole());
    // The same blob is accepted as raw bytes and as text, which is a prefix followed by URL-safe
    // Base64.
    for (const std::string& form : {blob.bytes, "ver:1:" + ToBase64Url(blob.bytes)}) {
        auto back = SaveDataConvert::ConvertDBFromBytes(form);
        ASSERT_TRUE(back);
        ASSERT_EQ(back->size(), 3u);
        EXPECT_EQ((*back)[0].value, R"({"0":7,"1":"u"})");
        EXPECT_EQ((*back)[1].key, "Höhle_notes");
        // Content that is bytes and not a tree is kept as Base64 in braces: the bytes 1 and 2
        // become {AQI=}.
        EXPECT_EQ((*back)[2].value, "{AQI=}");
    }
    // Appends one more record by hand: length 20, the name, length 1, and "?". The size 29 (4 + 20
    // + 4 + 1) is given because the literal contains zeros, which would otherwise end it early.
    // Unpack drops this record, so three remain.
    std::string old = *UnpackLz4(blob.bytes) + std::string("\x14\0\0\0Level_Home_homeStats\1\0\0\0?", 29);
    EXPECT_EQ(SaveDataConvert::Unpack(PackLz4(old)).size(), 3u);
    ZoSyncObject level;
    // Key 0 of a record that expects a number there, so this tree can't be converted and its file
    // must be reported as left out.
    level.SetValue(0, "no number");
    files.Set("Level_9", level);
    files.Set("_unknown", level);
    files.Set("Level_8", {});  // deleted
    auto poor = SaveDataConvert::ConvertZoSyncObject2Bytes(files, {});
    // The deleted Level_8 isn't in the list: an empty tree is a wish to have no file, not a
    // failure.
    EXPECT_EQ(poor.leftOut, (std::vector<std::string>{"Level_9", "_unknown"}));
    EXPECT_EQ(SaveDataConvert::ConvertDBFromBytes(poor.bytes)->size(), 2u);
    // Leaving files out is only a loss if the other blob has them. It has neither Level_9 nor
    // _unknown, but it does have Note, so the answer changes below.
    EXPECT_FALSE(poor.IsPoorerThan(blob.bytes));
    poor.leftOut = {"Note"};
    EXPECT_TRUE(poor.IsPoorerThan(blob.bytes));
    // A single byte can't even hold a name's length, and a blob that can't be read has nothing to
    // lose.
    EXPECT_FALSE(poor.IsPoorerThan(PackLz4("\x20")));
    EXPECT_EQ(SaveDataConvert::ConvertZoKeyValuePairs2Bytes({{"ServerOrders", "{?}"}}).leftOut.size(), 1u);
    EXPECT_FALSE(SaveDataConvert::ConvertZoSyncObject2Bytes({}, {}).IsWhole());
}

TEST(SaveBlob, EachFileCanBeExportedInItsBinaryForm) {
    auto store = StartStore();
    auto put = [&](const char* file, ZoSyncObject tree) {
        store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ReplaceFile(file, tree));
    };
    put("Note", records::Export(Note{7, "u"}));
    put("_unknown", records::Export(Note{8, ""}));
    // A cleared file must neither appear in the export nor be logged as an error.
    store->ApplyActionToGameState(SyncType::Asynchronous, SyncAction_ClearFile("Level_9"));
    LogCapture log;
    Map<std::string, std::string> all = store->GetAllSaveFileBin();
    ASSERT_EQ(all.Count(), 1);
    EXPECT_EQ(SaveFileKind::Of("Note").toTree(all.Get("Note")).WriteToJson(), R"({"0":7,"1":"u"})");
    EXPECT_TRUE(log.Has("存档[_unknown]转换2进制错误"));
}

TEST(SaveBlob, DamagedOnesAreRejected) {
    auto blob = SaveDataConvert::ConvertZoSyncObject2Bytes({{"Note", records::Export(Note{7, "seven"})}}, {});
    std::string payload = *UnpackLz4(blob.bytes);
    // Cuts the content at each length and packs it again, so that unpacking succeeds and the
    // record parser itself has to notice the missing end.
    for (size_t length = 1; length < payload.size(); ++length)
        EXPECT_FALSE(SaveDataConvert::ConvertDBFromBytes(PackLz4(payload.substr(0, length)))) << length;
    std::string huge = payload;
    // This is the highest byte of the length, so 4 becomes 0x7F000004, over two billion. The
    // parser has to compare it with the bytes that are left before using it.
    huge[3] = 0x7f;  // the length of the first name
    for (const std::string& bad : {PackLz4(huge), std::string("SQLite format 3\0 and more", 25),
                                   std::string("ver:1:?"), std::string(), std::string("abc")})
        EXPECT_FALSE(SaveDataConvert::ConvertDBFromBytes(bad));
}

TEST(LocalBackup, IsNeverReplacedByASaveThatIsWorseInEveryWay) {
    LocalBinaryDBMgr& backups = LocalBinaryDBMgr::GetInstance();
    MetaInfoSaveData strong{.UnixDate = 50, .DragonPower = 10, .Stars = 10, .Tiled = 10};
    EXPECT_FALSE(Await(backups.WriteSaveData("anna", strong, "x"))) << "CanSave wasn't called before";
    ASSERT_TRUE(backups.CanSave("anna", strong));
    ASSERT_TRUE(Await(backups.WriteSaveData("anna", strong, "first")));
    EXPECT_EQ(backups.ReadDataFromBin("anna"), "first");
    // The write time is the UnixDate of the summary that was passed in, not the clock.
    EXPECT_EQ(backups.GetBinWriteTime("anna"), 50);
    EXPECT_FALSE(backups.CanSave("anna", strong)) << "too soon";
    // The new instance has nothing in memory, so the strength of the existing backup has to come
    // from disk.
    ResetEngine();
    LocalBinaryDBMgr& later = LocalBinaryDBMgr::GetInstance();
    EXPECT_FALSE(later.CanSave("anna", {.DragonPower = 9, .Stars = 9, .Tiled = 9}));
    // One better value is enough: 11 tiles against 10 outweigh the two lower numbers. Only a save
    // that is behind in all three is refused.
    EXPECT_TRUE(later.CanSave("anna", {.DragonPower = 9, .Stars = 9, .Tiled = 11}));
    EXPECT_TRUE(later.CanSave("ben", {}));
    // Ids come from outside: none may lead out of the folder.
    ASSERT_TRUE(later.CanSave("../anna", {}));
    EXPECT_TRUE(Await(later.WriteSaveData("../anna", {}, "hers")));
    EXPECT_EQ(later.ReadDataFromBin("../anna"), "hers");
    EXPECT_FALSE(Files::Exists(Files::Join(Places::Data(), "anna")));
    later.DeleteAllFile("anna");
    EXPECT_EQ(later.GetBinWriteTime("anna"), 0);
}

TEST(SaveHub, SavesFlushesAndBacksUp) {
    StartServices();
    auto store = StartStore();
    ASSERT_TRUE(Await(store->LoadGameState()));
    store->ClearAllData();
    ZoSyncManagerSQLite::S().player = &TheUser;
    // Static because the listener is a plain function pointer and can't capture; set to 0
    // separately so that a repeated run starts afresh.
    static int flushes;
    flushes = 0;
    GameEventFlushComplete::Listen(+[] { ++flushes; });

    // Content that is collected only when it has changed. OnSaveComplete clears the flag, which is
    // how the second AddLazySaveDataIfDirty below finds nothing.
    struct Orders : ILazySaveData {
        bool isDirty = true;
        bool IsDirty() const override { return isDirty; }
        SaveFiles::File GetSaveData() override { return "\1\2"; }
        void OnSaveComplete() override { isDirty = false; }
    } orders;
    ZoSaveLoad::S()._lazySaveDatas.Set("ServerOrders", &orders);
    SaveFiles files;
    files.Set("Note", records::Export(Note{3, "three"}));
    // Must come before Save, as it adds the changed lazy content to the same set of files, so that
    // both reach the database in one flush.
    ZoSaveLoad::AddLazySaveDataIfDirty(files);
    ZoSaveLoad::Save(files, SyncType::Synchronous);
    EXPECT_EQ(RowsOf(DatabasePath())["ServerOrders"], "{AQI=}");
    EXPECT_EQ(flushes, 1);
    SaveFiles dirty;
    ZoSaveLoad::AddLazySaveDataIfDirty(dirty);
    EXPECT_EQ(dirty.bytes.Count(), 0) << "it was already saved";
    EXPECT_EQ(RowsOf(DatabasePath())["Note"], R"({"0":3,"1":"three"})");
    EXPECT_EQ(ZoSaveLoad::Load<Note>("Note")->text, "three");
    // The backup isn't part of the synchronous save; it is written during later frames.
    for (int i = 0; i < 20; ++i) RunFrame();
    auto backup = LocalBinaryDBMgr::GetInstance().ReadDataFromBin("anna");
    ASSERT_TRUE(backup);
    EXPECT_EQ(SaveDataConvert::ConvertDBFromBytes(*backup)->at(0).value, R"({"0":3,"1":"three"})");

    EXPECT_TRUE(ZoSaveLoad::HasGameData("Note"));
    static std::string cleared;
    GameEvent_LevelClearData::Listen(+[](std::string level) { cleared = level; });
    // Clearing has to reach three places: the listeners, the loaded state and the database row.
    EXPECT_TRUE(Await(ZoSaveLoad::ClearLevelData("Note")));
    EXPECT_EQ(cleared, "Note");
    EXPECT_FALSE(ZoSaveLoad::HasGameData("Note"));
    EXPECT_FALSE(RowsOf(DatabasePath()).contains("Note"));
}

TEST(SaveHub, WithoutADatabaseEachSaveHasItsOwnFile) {
    StartServices();
    // From here on, saves go to one file per record through localManager, which has to be set
    // before the first Save.
    ZoSyncManager::SetEnabled(false);
    ZoSaveLoad::S().localManager.emplace("old");
    ZoSaveLoad::S().LoadBinaryData = [](const std::string& file) {
        return ZoSaveLoad::S().localManager->LoadBinaryData(file);
    };
    ZoSaveLoad::Save(Note{1, ""}, "Note");
    ZoSaveLoad::Save(Note{2, ""}, "Note");
    ZoLocalSaveManager& files = *ZoSaveLoad::S().localManager;
    EXPECT_EQ(ZoSaveLoad::Load<Note>("Note")->value, 2);
    // A crash of an older version left the newest record as a twin.
    Files::Move(files.GetFilePath("Note"), files.GetTempPath("Note"));
    // The twin is listed under the record's real name, and once.
    EXPECT_EQ(files.LoadAllFilenames(), List<std::string>{"Note"});
    ZoSaveLoad::Save(Note{3, ""}, "x_notes");
    // Saving another record in between must not cost the twin its content: the value is still 2,
    // and the file is back under its normal name.
    EXPECT_EQ(ZoSaveLoad::Load<Note>("Note")->value, 2);
    EXPECT_TRUE(Files::Exists(files.GetFilePath("Note")));
    Files::Write(files.GetFilePath("Note"), "?");
    // Damaged content throws, whereas a missing file gives an empty result. A caller that confused
    // the two could start afresh over a save that still exists.
    EXPECT_THROW(ZoSaveLoad::Load<Note>("Note"), DamagedSave);
    EXPECT_EQ(files.GetBinaryFileCount(), 2);
    files.DeleteAllBinaryFiles();
    EXPECT_FALSE(ZoSaveLoad::Load<Note>("Note"));
}

// Taking a reward changes two records: it leaves the waiting list and appears on a board. With
// separate files these are two writes, so their order decides what a failure between them costs.
TEST(SaveHub, WithoutTheDatabaseRewardsWaitUntilTheirBoardIsWritten) {
    ZoSyncManager::SetEnabled(false);
    ZoLocalSaveManager& local = ZoSaveLoad::S().localManager.emplace("old");
    ZoSaveLoad::Save(SaveData_BringHome{.m_prefabs = {"Chest_5"}}, ZoSaveLoad::BRING_HOME);
    const std::string waiting = Files::Read(local.GetFilePath(ZoSaveLoad::BRING_HOME));
    SaveFiles files;
    // The list is now empty, as if the chest had been placed on the board that is saved along with
    // it.
    files.Set(ZoSaveLoad::BRING_HOME, records::Export(SaveData_BringHome()));
    files.Set("Note", records::Export(Note{1, ""}));
    Files::MakeFolder(local.GetFilePath("Note"));  // blocks the file
    EXPECT_FALSE(ZoSaveLoad::Save(files));
    // The list still has the chest because the other file failed. Had the list been written first,
    // the chest would be in neither file.
    EXPECT_EQ(Files::Read(local.GetFilePath(ZoSaveLoad::BRING_HOME)), waiting);
    Files::Delete(local.GetFilePath("Note"));
    EXPECT_TRUE(ZoSaveLoad::Save(files));
    EXPECT_NE(Files::Read(local.GetFilePath(ZoSaveLoad::BRING_HOME)), waiting);
}

TEST(GameStart, EachAccountHasItsOwnSaves) {
    StartServices();
    ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
    std::string path = Files::Join(Places::Data(), "12345/fc_db.db");
    EXPECT_EQ(DatabasePath(), path);
    ASSERT_TRUE(Await(ZoSyncManager::Instance()->LoadGameState()));
    SaveFile("Note", 4);
    ASSERT_TRUE(FlushSync());
    // The account id becomes a folder name, so one that leads out of the data folder is refused.
    EXPECT_THROW(Await(GameFlow::LoadDB("../x")), Error);

    // Another device's save replaces this one.
    ResetEngine();
    auto blob = SaveDataConvert::ConvertZoSyncObject2Bytes({{"Note", records::Export(Note{9, "far"})}}, {});
    // Bytes that can't be read as a save are refused before the existing database is touched.
    EXPECT_FALSE(Await(SaveSyncDataToDBFile::Save(path, "no save")));
    EXPECT_EQ(RowsOf(path)["Note"], R"({"0":4})");
    EXPECT_TRUE(Await(SaveSyncDataToDBFile::Save(path, blob.bytes)));
    SyncDataFromDB save(path);
    ASSERT_TRUE(save.GetData());
    // The blob held only Note, so the time stamp was added while the database was written.
    EXPECT_GT(save.GetTimeStamp(), 0);
    // The row is replaced as a whole, not merged with the earlier {"0":4}.
    EXPECT_EQ(RowsOf(path)["Note"], R"({"0":9,"1":"far"})");
}

TEST(GameStart, WithoutADatabaseThePlayerCanPlayAndKeepsTheirProgress) {
    StartServices();
    ZoLocalSaveManager files("");
    // Left in the common folder, one readable and one not, to see below what becomes of each when
    // a database can be opened.
    files.SaveBinaryData("\1\2", "ServerOrders");
    files.SaveBinaryData("?", "x_notes");
    {
        FaultyDisk disk(FaultyDisk::Full);
        // Start succeeds even though no database can be created; syncing is switched off instead,
        // and the records below go to separate files.
        ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
        EXPECT_FALSE(ZoSyncManager::IsEnabled());
        ZoSaveLoad::Save(Note{5, "five"}, "Note");
        EXPECT_EQ(ZoSaveLoad::Load<Note>("Note")->text, "five");
        EXPECT_FALSE(ZoSaveLoad::HasHomeStats());
        ZoSaveLoad::Save(SaveData_HomeStats{.m_healedLand = 9}, ZoSaveLoad::HOME_STATS);
        EXPECT_TRUE(ZoSaveLoad::HasHomeStats());
        for (int i = 0; i < 3; ++i) RunFrame();
        // Another account signs in while the trouble lasts, and must not see the first one's
        // records.
        ASSERT_TRUE(Await(GameFlow::LoadDB("67890")));
        EXPECT_FALSE(ZoSaveLoad::Load<Note>("Note")) << "it belongs to another player";
    }
    ResetEngine();
    StartServices();
    ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
    ASSERT_TRUE(Await(ZoSyncManager::Instance()->LoadGameState()));
    // With the disk working again, the database is created and the separate files are imported
    // into it.
    EXPECT_EQ(ZoSaveLoad::Load<Note>("Note")->text, "five");
    EXPECT_EQ(RowsOf(DatabasePath())["ServerOrders"], "{AQI=}");
    // Imported files are removed, so that they can't overwrite newer rows at a later start. The
    // unreadable one stays.
    EXPECT_EQ(ZoSaveLoad::S().localManager->LoadAllFilenames(), List<std::string>{"x_notes"})
        << "its content can't be read";
    EXPECT_THROW(ZoSaveLoad::Load<Note>("x_notes"), DamagedSave)
        << "it must not be replaced by an empty one silently";
}

TEST(GameStart, ReportsHowImportingSeparateFilesWent) {
    // Collects the "type" of each "save" event in order, so that one string shows what every start
    // reported.
    struct Collector : AbstractAnalyticsAdapter {
        std::string GetImplementationId() const override { return "test"; }
        void Start() override { m_isReady = true; }
        void TrackEvent(const std::string& event, const Values& values) override {
            for (const auto& [key, value] : values)
                if (event == "save" && key == "type") types += value + " ";
        }
        void TrackRevenue(int, const Values&) override {}
        void MissionEvent(const std::string&, bool) override {}
        Json CreateServerRevenueEvent(int amount, const Values&) override { return amount; }
        std::string types;
    };
    StartServices();
    auto collector = Make<Collector>();
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IAnalyticsService>(
        Make<AnalyticsService>(std::vector<Shared<AbstractAnalyticsAdapter>>{collector})));
    // Each start meets a different state: no folder yet, a folder without files, an unreadable
    // file, and a readable file on a full disk. The four words expected below follow that order.
    ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
    ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
    ZoLocalSaveManager("12345").SaveBinaryData("?", "x_notes");
    ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
    ZoLocalSaveManager("12345").SaveBinaryData("\1\2", "ServerOrders");
    {
        FaultyDisk disk(FaultyDisk::Full);
        ASSERT_TRUE(Await(GameFlow::LoadDB("12345")));
    }
    EXPECT_EQ(collector->types, "no_directory no_binary syncdata_fail apply_fail ");
    // The import failed, so the file has to stay: it is the only copy.
    EXPECT_TRUE(ZoLocalSaveManager("12345").HasBinaryFile("ServerOrders"));
}

TEST(GameStart, ASaveInTheOldFolderIsTakenOver) {
    // One situation at start: who is signed in, what the old database holds, and whether LoadDB
    // may go on.
    struct Case {
        const char* token;
        RowChanges rows;
        bool opens;
    };
    RowChanges note{{"Note", [] { return R"({"0":4})"; }}};
    for (const Case& each : std::initializer_list<Case>{
             {"", note, true},        // nobody is signed in, so no server can take a copy
             {"token", {}, true},     // there is nothing to copy
             {"token", note, false},  // the server may answer next time
         }) {
        ResetEngine();
        StartServices();
        std::string old = Files::Join(Places::Data(), "fc_db.db");
        SQLiteHelper(old, true).Write(each.rows);
        RequestManager::Instance().Token = each.token;
        EXPECT_EQ(Await(GameFlow::LoadDB("12345")), each.opens);
        // The old file is gone exactly when it was taken over. If start was refused, it has to
        // stay for the next attempt.
        EXPECT_EQ(Files::Exists(old), !each.opens);
        std::string kept = each.opens ? DatabasePath() : old;
        EXPECT_EQ(RowsOf(kept).size(), each.rows.size());
        // Removes the account's folder, so that the next case doesn't find a database there
        // already.
        Files::Delete(Files::FolderOf(DatabasePath()));
    }
}

TEST(SaveHub, ThePlayerIsToldWhenSavingFails) {
    auto expectOneToast = [] {
        LogCapture log;
        ZoSaveLoad::Save(Note{1, ""}, "Note", SyncType::Synchronous);
        std::string text = log.Text(), toast = "toastmagr";  // no scene can show it here
        EXPECT_NE(text.find(toast), text.npos);
        // The first and the last place of the word are the same, so it occurs once: one failed
        // save must not show several messages.
        EXPECT_EQ(text.find(toast), text.rfind(toast));
    };
    StartStore();
    for (FaultyDisk::Trouble trouble : {FaultyDisk::Full, FaultyDisk::ReadOnly}) {
        FaultyDisk disk(trouble);
        expectOneToast();
    }
    ZoSyncManager::SetEnabled(false);
    // A plain file with the folder's name keeps the folder from being created, so saving without
    // the database fails too.
    Files::Write(Files::Join(Places::Data(), "old"), "in the way of the folder");
    ZoSaveLoad::S().localManager.emplace("old");
    expectOneToast();
}

TEST(SaveHub, AMarkIsSetOnlyAfterASuccessfulSave) {
    StartServices();
    StartStore();
    auto isMarked = [] {
        return ServiceLocator::Instance().GetService<IPersistencyService>().GetBool("given");
    };
    // Optional, so that the trouble can be ended in the middle of the test.
    std::optional<FaultyDisk> disk(FaultyDisk::Full);
    ZoSaveLoad::Save(Note{25, "gems"}, "Note");
    // Waits in the background while the save can't be written. If the mark came first, a crash
    // could leave the gift marked as given but the gems lost.
    Task<> mark = ZoSaveLoad::MarkOnceSaved("given");
    for (int frame = 0; frame < 60; ++frame) RunFrame();
    EXPECT_FALSE(isMarked());
    disk.reset();
    EXPECT_TRUE(Await(ZoSyncManager::Instance()->FlushAsync()));
    Await(mark);
    EXPECT_TRUE(isMarked());
}

TEST(SaveSummary, IsBuiltFromThePlayersAndTheCampsFiles) {
    SyncDataFromDB save({{"_homeStats", R"({"0":12,"2":40})"},
                         {"_playerData", R"({"4":1000,"8":300,"10":5,"79":7})"},
                         {"__timeStamp", "99"}});
    // The values come from two files: 12 and 40 from the camp's keys 0 and 2, then 5, 300 and 7
    // from the player's keys 10, 8 and 79. The 1000 under key 4 is the cap for the 300, so it is
    // in the same position of the second list.
    EXPECT_EQ(save.Summary().GetCurrencyAry(), (List<int64_t>{12, 40, 5, 300, 0, 7}));
    EXPECT_EQ(save.Summary().GetCurrencyCapAry(), (List<int64_t>{0, 0, 0, 1000, 0, 0}));
    EXPECT_EQ(save.GetTimeStamp(), 99);
    // Equal dragon power counts as not ahead. With 11 against 12 the save is ahead, whatever stars
    // the other side has.
    EXPECT_TRUE(save.Summary().IsNotAhead({.DragonPower = 12}));
    EXPECT_FALSE(save.Summary().IsNotAhead({.DragonPower = 11, .Stars = 5}));
    SyncDataFromDB odd({{"_playerData", R"({"8":5000000000,"10":"many"})"}});
    // Five billion is limited to the largest int instead of wrapping round, and the text under key
    // 10 doesn't stop the rest from being read.
    EXPECT_EQ(odd.Summary().Gem, INT_MAX);
    SyncDataFromDB none(Files::Join(Places::Data(), "none.db"));
    EXPECT_FALSE(none.GetData());
    EXPECT_EQ(none.QueryErrorMsg(), "数据库未初始化!");
}

TEST(Ciphers, DecryptWhatTheyEncrypted) {
    // 32 and 16 bytes, the sizes of an AES-256 key and of its block. The short key below is
    // refused.
    std::string key(32, 'a'), vector(16, 'v');
    Crypter crypter(key, vector);
    EXPECT_EQ(crypter.decrypt(crypter.encrypt(" Fen ü ")), " Fen ü ");
    EXPECT_NE(crypter.encrypt("same"), crypter.encrypt("same")) << "the padding is random";
    // Text of nothing but spaces gives an empty result, although spaces around other text survive,
    // as shown above.
    EXPECT_EQ(crypter.encrypt("   "), "");
    EXPECT_THROW(Crypter("abc", vector), Error);
    std::string file = Files::Join(Places::Data(), "lines.txt");
    EncryptedLocalWriter writer(file, key, vector);
    // The empty line matters: it has to come back as an empty string, which differs from the
    // missing value that marks the end.
    for (const char* line : {"one", "", "two"}) writer.WriteLine(line);
    EncryptedLocalReader reader(file, key, vector);
    EXPECT_EQ(reader.ReadLine(), "one");
    EXPECT_EQ(reader.ReadLine(), "");
    EXPECT_EQ(reader.ReadLine(), "two");
    EXPECT_FALSE(reader.ReadLine());

    std::string password(40, 'p');
    auto text = SimpleAESEncryption::Encrypt("secret", password);
    // Only the first 32 characters of a password count, so the 40 and the 32 give the same key.
    EXPECT_EQ(SimpleAESEncryption::Decrypt(text, password.substr(0, 32)), "secret");
    EXPECT_NE(SimpleAESEncryption::Encrypt("secret", password).IV, text.IV);
    int refused = 0;
    // A wrong key yields random-looking bytes, which pass as valid padding about once in 256
    // tries. Two of the ten guesses may therefore get through before the test fails.
    for (char guess = 'a'; guess <= 'j'; ++guess) try {
            SimpleAESEncryption::Decrypt(text, std::string(1, guess));
        } catch (const FormatError&) {
            ++refused;
        }
    EXPECT_GE(refused, 8) << "the padding reveals a wrong password, with rare exceptions";
    // A Linux device on which each write fails for lack of space. The error has to surface in
    // WriteLine itself and not stay hidden in a buffer.
    LocalFileWriter full("/dev/full");
    EXPECT_THROW(full.WriteLine("x"), FileError);
}
