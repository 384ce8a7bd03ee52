#include <atomic>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Numbers.h"
#include "localserver/Database.h"
#include "localserver/LocalServer.h"
#include "save/records/LevelStatsRecord.h"
#include "save/slots/Register.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"
#include "server/client/RequestManager.h"
#include "tests/base/save/FaultyDisk.h"
#include "tests/game/save/slots/PlayersDevice.h"

namespace {
[[maybe_unused]] const bool k_isRegistered = FaultyDisk::Install();
std::atomic<int64_t> g_now = 1'700'000'000;

/// Two devices of one player, and the server.
struct Slots : testing::Test, PlayersDevice {
    const std::string root = Places::Data();
    LocalServer server{
        {.data = root + "/server", .package = "build/package", .now = [] { return g_now.load(); }}};

    Slots() { UseServer(server.Address()); }
    ~Slots() override { UseServer(""); }
    void StartOn(const std::string& device) { Start(root + "/" + device); }
    void PlayOn(const std::string& device) {
        StartOn(device);
        OpenSaves();
    }
    static void DamageALevel() {
        ZoSyncObject damaged;
        damaged.SetValue(0, "no number");
        ZoSyncManager::Instance()->ApplyActionToGameState(SyncType::Asynchronous,
                                                          SyncAction_ReplaceFile("Level_9", damaged));
    }
    static std::vector<int> PowerBySlot() {
        std::vector<int> powers(8);
        auto slots = *Await(AutoSaveDataMgr::Ins().GetSaveDataDtos()).answer;
        for (const AutoSaveDataList_DTO& slot : slots)
            if (slot.id) powers[size_t(slot.id)] = slot.gamedata[0];
        return powers;
    }
    /// What the server has stored about the player.
    std::string Stored(const char* what) const {
        localserver::Database database(root + "/server/server.db");
        localserver::Rows rows = database.Query(("SELECT " + std::string(what) + " FROM support").c_str());
        std::string all;
        while (rows.Next()) all += rows.Text(0) + "\n";
        return all;
    }
};
}  // namespace

TEST_F(Slots, TheServerGetsACopyAsOftenAsItWantsOne) {
    PlayOn("A");
    Play(3);
    GameScreen::Run();
    EXPECT_EQ(PowerBySlot()[7], 0) << "the camp has only just begun";
    Play(50);
    Play(51);
    GameScreen::Run(20);
    EXPECT_EQ(PowerBySlot()[7], 51);
    for (int power : {60, 40}) {
        g_now += 400;
        PlayOn("A");  // its clock is minutes behind
        Play(power);
        GameScreen::Run(20);
        Play(power + 1);
        GameScreen::Run(20);
    }
    EXPECT_EQ(PowerBySlot(), (std::vector<int>{0, 60, 51, 0, 0, 0, 0, 40}));

    g_now += 400;
    frameclock::SetFixedStep(20, Time::UtcTicks());
    GameScreen::Run(20);
    frameclock::SetFixedStep(1 / 60., Time::UtcTicks());
    Play(42);  // the player continues
    GameScreen::Run(20);
    EXPECT_EQ(PowerBySlot()[7], 42);

    g_now -= 24 * 3600;  // the machine's clock is set back, and the player continues
    ServiceLocator::Instance().GetService<ITimerService>().UpdateRemoteTime();
    GameScreen::Run(20);
    Play(43);
    GameScreen::Run(20);
    EXPECT_EQ(PowerBySlot()[7], 43);

    g_now += 24 * 3600 + 400;
    PlayOn("A");
    DamageALevel();
    Play(70);
    GameScreen::Run(20);
    EXPECT_EQ(PowerBySlot()[7], 43) << "an incomplete copy must not replace a complete one";
}

TEST_F(Slots, AnUploadDoesNotHoldTheGameUp) {
    PlayOn("A");
    SaveFiles files;
    for (int i = 0; i < 800; ++i) {
        SaveData_LevelStats stats;
        for (int part = 0; part < 800; ++part) stats.m_eventCurrencyOrders += ToText(i * part) + ",";
        files.Set(ToText(i) + "_stats", records::Export(stats));
    }
    ZoSaveLoad::Save(std::move(files), SyncType::Synchronous);
    Play(50, SyncType::Synchronous, 5);
    GameScreen::Run(50);  // creates the backup on this device
    background::SetInOrder(false);
    Task<bool> upload = AutoSaveDataMgr::Ins().Upload(ZoSaveLoad::GetMetaInfoSaveData());
    double longest = 0;
    while (!upload.IsDone()) {
        double start = Computed();
        RunFrame();
        longest = std::max(longest, Computed() - start);
    }
    EXPECT_TRUE(upload.Result());
    double start = Computed();
    SaveDataConvert::ConvertZoSyncObject2Bytes(ZoSyncManager::Instance()->GetSnapshot().GetFileData(), {});
    double packing = Computed() - start;
    std::cout << "seconds: longest frame " << longest << ", packing " << packing << std::endl;
    EXPECT_LT(longest, packing / 2) << "it is packed on another thread";
}

TEST_F(Slots, ThePlayerCanRestoreACopy) {
    PlayOn("A");
    Play(50);
    GameScreen::Run(20);
    StartOn("B");
    PopupManager::Show(Make<AutoSaveData_Definition>());
    GameScreen::Run(30);
    auto tap = [](const char* slot) {
        GameScreen::View()->Find(std::string("Known/Slots/Cells/") + slot)->GetComponent<UiButton>()->Click();
        GameScreen::Run(30);
    };
    LogCapture log;
    tap("Present");
    tap("Moved");
    EXPECT_EQ(Asked(), "");
    tap("Newest");
    EXPECT_EQ(Asked(), "50");
    Answer("No");
    EXPECT_FALSE(Files::Exists(root + "/B/1000000001/fc_db.db"));

    // Files that were saved without a database are deleted, too.
    ZoLocalSaveManager(AuthMgr::Instance().GetGameId()).SaveBinaryData("old", "Tutorial");
    PopupManager::Show(Make<AutoSaveData_Definition>());
    GameScreen::Run(30);
    tap("Best");
    Answer("Yes");
    EXPECT_FALSE(Files::Exists(root + "/B/1000000001/Tutorial.txt"));
    OpenSaves();
    EXPECT_EQ(Power(), 50);
}

TEST_F(Slots, DevelopersFetchACopyByItsName) {
    PlayOn("A");
    Play(50);
    GameScreen::Run(20);
    Play(10);
    AddSlotOptions();
    auto fetch = [](const char* file) {
        DeveloperPanel::Use("AutoSaveDataMD", file);
        DeveloperPanel::Use("LoadSaveData");
        GameScreen::Run(30);
        return Asked();
    };
    LogCapture log;
    EXPECT_EQ(fetch("u2/1.save"), "") << "it belongs to another player";
    EXPECT_TRUE(log.Has("获取失败"));
    EXPECT_EQ(fetch("u1/1.save"), "50");
    Answer("Yes");
    EXPECT_EQ(Power(), 50);
}

TEST_F(Slots, ASaveMovesToTheOtherDeviceAndBack) {
    PlayOn("A");
    Play(50);
    EXPECT_TRUE(SendToOtherDevice());
    EXPECT_FALSE(SendToOtherDevice()) << "it is too soon";

    PlayOn("B");
    Play(10);
    EXPECT_EQ(FetchFromOtherDevice(), "50");
    ZoSaveLoad::DownloadTransformSaveData({});
    GameScreen::Run(20);
    Answer("No");
    EXPECT_EQ(Asked(), "") << "after two taps it is fetched once";
    EXPECT_EQ(Power(), 10);
    EXPECT_EQ(FetchFromOtherDevice(), "50");
    Answer("Yes");
    EXPECT_EQ(Power(), 50);
    EXPECT_EQ(FetchFromOtherDevice(), "") << "it has already been fetched";
    PlayOn("B");
    EXPECT_EQ(Power(), 50);
    Play(80);
    g_now += 400;
    EXPECT_TRUE(SendToOtherDevice());

    PlayOn("A");
    EXPECT_EQ(Power(), 50);
    EXPECT_EQ(FetchFromOtherDevice(), "80");
    {
        FaultyDisk disk(FaultyDisk::Full);
        Answer("Yes");
    }
    EXPECT_EQ(Power(), 50) << "there was no space for it";
    EXPECT_FALSE(ZoSyncManager::S().isLoadingSaveData);
    EXPECT_EQ(FetchFromOtherDevice(), "80");
    Answer("Yes");
    PlayOn("A");
    EXPECT_EQ(Power(), 80);
}

TEST_F(Slots, PlayersSharingADeviceFetchTheirOwnSaves) {
    PlayOn("A");
    Play(50);
    EXPECT_TRUE(SendToOtherDevice());
    Start(root + "/B", "ben");
    OpenSaves();
    Play(30);
    EXPECT_TRUE(SendToOtherDevice());
    Start(root + "/A", "ben");
    OpenSaves();
    EXPECT_EQ(FetchFromOtherDevice(), "30");

    g_now += 400;
    PlayOn("A");
    Play(60);
    SignIn("ben");  // while the game is still preparing the server's copy
    GameScreen::Run(20);
    EXPECT_EQ(PowerBySlot()[7], 30) << "this copy belongs to somebody else";
}

TEST_F(Slots, SupportGetsAReadableSaveWithoutSecrets) {
    PlayOn("A");
    Play(50);
    for (int i = 0; i < 250; ++i) Logger::LogBread("crumb " + std::to_string(i));
    static std::string told;
    told = "nothing";
    Logger::UploadException(
        "UserUpload", "userUpload", true, +[](std::string error) { told = error; });
    while (told == "nothing") RunFrame();
    EXPECT_EQ(told, "");
    Files::Write(root + "/sent.db", Stored("CASE WHEN name LIKE '%.db' THEN bytes ELSE '' END"));
    EXPECT_NE(RowsOf(root + "/sent.db")[ZoSaveLoad::HOME_STATS].find("50"), std::string::npos);
    EXPECT_EQ(Await(Logger::UploadUserData(true)), "success");

    std::string all = Stored("bytes") + Stored("name");
    EXPECT_NE(all.find("][bread]crumb 249\r\n"), all.npos);
    EXPECT_EQ(all.find("][bread]crumb 49\r\n"), all.npos) << "the last 200 lines are enough";
    for (const std::string& secret : {RequestManager::Instance().Token, std::string("secret-of-anna")})
        EXPECT_EQ(all.find(secret), all.npos);

    // At the login no saves are open, or they were, and the player didn't get in.
    StartOn("A");
    EXPECT_EQ(Await(Logger::UploadUserData(true)), "success");
    EXPECT_TRUE(Await(GameFlow::LoadDB(AuthMgr::Instance().GetGameId())));
    EXPECT_EQ(Await(Logger::UploadUserData(true)), "success");
    EXPECT_FALSE(Await(Logger::DownloadSaveDataBin("of another name")));
    std::optional<std::string> back = Await(Logger::DownloadSaveDataBin(""));
    ASSERT_TRUE(back);
    EXPECT_EQ(SyncDataFromDB(SaveDataConvert::Unpack(*back)).Summary().DragonPower, 50);
}

TEST_F(Slots, SupportGetsACopyOncePerRunUnlessForced) {
    PlayOn("A");
    Play(50);
    ZoSaveLoad::Save(SaveData_LevelStats{}, "A_stats");
    for (const auto& [isForced, copies] : {std::pair(false, 1), {false, 1}, {true, 2}}) {
        Await(Logger::AutoUploadUserDate(isForced));
        EXPECT_EQ(std::ranges::count(Stored("name LIKE '%/fc_auto_save.db'"), '1'), copies);
    }
    DamageALevel();
    Await(Logger::AutoUploadUserDate(true));
    EXPECT_EQ(std::ranges::count(Stored("name LIKE '%/fc_auto_save.db'"), '1'), 2) << "it lacks a file";
    EXPECT_NE(Await(Logger::UploadUserData(false)), "success");
    EXPECT_EQ(Await(Logger::UploadUserData(true)), "success") << "the player has requested help";
}

TEST(Helpers, ReadWhatHappenedAndHowLongItTook) {
    Logger::LogBread("one\ntwo");
    EXPECT_TRUE(Logger::GetBreadHtml().ends_with("][bread]one<br>two<br>")) << Logger::GetBreadHtml();
    LogCapture log;
    Logger::TimeLog("the start");
    Logger::TimeLog("the end");
    EXPECT_TRUE(log.Has("]the start\nWarning: +0.0")) << log.Text();
    EXPECT_TRUE(log.Has("s[TimeLog]["));
}

TEST_F(Slots, SupportCanSendARepairedSaveBack) {
    PlayOn("A");
    Play(50);
    GameScreen::Run(20);
    PlayOn("B");
    EXPECT_TRUE(Await(Logger::LoadSaveDataFromServer("", 5)));
    EXPECT_TRUE(Await(Logger::LoadSaveDataFromServer("u2/1.save", 5)));
    EXPECT_FALSE(Await(Logger::LoadSaveDataFromServer("u1/1.save", 5)));
    GameScreen::Run();
    Answer("Yes");
    EXPECT_EQ(Power(), 50);
}
