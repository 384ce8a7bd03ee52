#include "account/AuthMgr.h"
#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "engine/net/Http.h"
#include "engine/net/ObjectStorage.h"
#include "engine/text/Codecs.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiLabel.h"
#include "foundation/TimerService.h"
#include "localserver/LocalServer.h"
#include "loot/Currencies.h"
#include "popups/ModalGenericDefinition.h"
#include "save/cloud/CloudDBMgr.h"
#include "save/cloud/Component_NGUI_ModalCloudMode.h"
#include "save/cloud/Modal_CloudSaveSettings.h"
#include "save/cloud/ZoCloudSaveFix.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/PlayerRecord.h"
#include "save/records/ProgressRecords.h"
#include "save/store/PersistencyService.h"
#include "save/support/Logger.h"
#include "server/client/GameServer.h"
#include "server/client/RequestManager.h"
#include "tests/base/save/SaveTesting.h"
#include "tests/game/ui/UiTesting.h"
#include "ui/settings/Modal_Settings.h"

namespace {
/// A device with a signed-in player and a small save, identified by the file "A_stats".
struct Cloud : GameScreen {
    void SetUp() override {
        GameScreen::SetUp();
        for (const char* category : {"Script", "Dialogs", "Cloud", "Device", "Misc"})
            Localization::Import(category, Files::Read(std::string("content/terms/") + category + ".csv"));
        Localization::SetLanguageCode("en");
        Context::PutData("ctx/coreapp", "bundleversion", "1.0");
        ServiceLocator& services = ServiceLocator::Instance();
        services.BootService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        StartStore();
        AuthMgr::Instance().Init({});
        Until([] { return AuthMgr::Instance().IsLogin(); });
        Own(1);
    }
    void TearDown() override {
        while (background::UnderWay()) RunFrame();
    }
    static void Until(bool (*isTrue)()) { ASSERT_TRUE(RunUntil(isTrue)); }

    static void Own(int wins, int power = 9) {
        ZoSaveLoad::Save(SaveData_LevelStats{.m_timesWon = wins}, "A_stats");
        ZoSaveLoad::Save(SaveData_HomeStats{.m_dragonPower = power, .m_healedLand = 30},
                         ZoSaveLoad::HOME_STATS);
    }
    static int Wins() { return ZoSaveLoad::Load<SaveData_LevelStats>("A_stats")->m_timesWon; }
    /// The same player switches to another device with another save.
    static void TakeOtherDevice(int wins) {
        ServiceLocator::Instance().GetService<IPersistencyService>().DeleteAll();
        ZoCloudSaveManager::Instance() = {};
        ZoSyncManager::Instance()->ClearAllData();
        Own(wins);
    }

    /// The text of the open popup.
    static std::string Said() {
        auto notice = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        return notice && View() ? notice->BodyText
               : View()         ? PopupManager::GetCurrentDefinition()->PrefabName
                                : "";
    }
    static std::string TextOf(const char* label) {
        return View()->Find(label)->GetComponent<UiLabel>()->Text();
    }
    static std::string Upload() { return SaidAfter(Modal_Settings::SaveAllFile()); }
    static std::string SaidAfter(Task<> task) {
        Await(task);
        Run();
        return Said();
    }
    /// Waits until the save is here; the task continues with the player's answers.
    static Task<> Download() {
        Task<> task = Modal_Settings::LoadCloudFile();
        Until([] { return Modal_Settings::S().canLoadFile; });
        Run();
        return task;
    }
    LocalServer& server = *GameServer::Inside();
};

/// The same if the operator keeps the saves on the support server.
struct CloudAtSupport : Cloud {
    void SetUp() override {
        Places::SetPackage(Places::Data());
        Files::Write(Places::Data() + "/Deployment.json", R"({"cloudAtSupport": true})");
        Deployment::Get();
        Cloud::SetUp();
    }
};
constexpr const char *k_sent = "Your progress is in the cloud.", *k_came = "Your progress is here.";
}  // namespace

TEST_F(Cloud, ASaveGoesToAnotherDeviceAndBack) {
    EXPECT_EQ(Upload(), k_sent);
    Own(2);
    EXPECT_EQ(Upload(), k_sent) << "it replaces the player's own save";
    EXPECT_TRUE(ZoCloudSaveManager::isActive());
    ZoCloudSaveManager his = std::exchange(ZoCloudSaveManager::Instance(), {});
    EXPECT_FALSE(ZoCloudSaveManager::isActive()) << "for another player on this device";
    ZoCloudSaveManager::Instance() = his;

    TakeOtherDevice(7);
    Task<> coming = Download();
    EXPECT_EQ(Said(), k_came);
    Press("Buttons/Plain");
    EXPECT_NE(Said().find("Dragon power: 9\nHealed land: 30"), std::string::npos) << Said();
    EXPECT_EQ(Wins(), 7);
    Press("Yes");
    Await(coming);
    EXPECT_EQ(Wins(), 2);
    Own(3);
    EXPECT_EQ(Upload(), k_sent) << "it continues from the downloaded save";

    coming = Download();
    Press("Buttons/Plain");
    EXPECT_NE(Said().find("older than the one here"), std::string::npos) << Said();
    Press("No");
    EXPECT_EQ(Wins(), 3);
}

TEST_F(CloudAtSupport, KeepsASaveForOtherDevices) {
    EXPECT_EQ(Upload(), k_sent);
    Own(2);
    EXPECT_EQ(Upload(), k_sent) << "it replaces the player's own save";
    for (int i = 0; i < 13; ++i) Await(Logger::SendSaveDataBin("copy", "a copy"));

    TakeOtherDevice(7);
    EXPECT_EQ(Upload(), "ModalCloudSaveFound");
    EXPECT_EQ(TextOf("There/Power"), "9 dragon power");
    Task<> coming = Download();
    Press("Buttons/Plain");
    Press("Yes");
    Await(coming);
    EXPECT_EQ(Wins(), 2);

    for (const LocalServer::Fault& fault :
         std::initializer_list<LocalServer::Fault>{{.route = "/app/downloadBinData", .drop = true},
                                                   {.route = "/app/uploadBinData", .lose = true}}) {
        Own(3);
        server.AddFault(fault);
        EXPECT_EQ(Upload().substr(0, 13), "server_error:") << fault.route;
        server.EndFaults();
    }
    Own(4);
    EXPECT_EQ(Upload(), k_sent) << "the player's own save had arrived";
}

TEST_F(Cloud, AVersionFromAnotherCloudDoesNotBlockTheFirstUpload) {
    ZoCloudSaveManager::Instance().OnUploaded("a version there");
    EXPECT_EQ(Upload(), k_sent) << "there is no save in this cloud yet";
    ZoCloudSaveManager::Instance().OnUploaded("a version there");
    EXPECT_EQ(Upload(), "ModalCloudSaveFound");
}

TEST_F(Cloud, ASaveOfANewerGameWaitsForTheUpdate) {
    Context::PutData("ctx/coreapp", "bundleversion", "9999.0", true);
    Upload();
    Context::PutData("ctx/coreapp", "bundleversion", "1.0", true);
    TakeOtherDevice(7);
    Task<> coming = Download();
    Await(coming);
    EXPECT_EQ(Said(), "ModalCloudSaveVersionIncompatible");
    EXPECT_EQ(TextOf("Here/Version") + TextOf("There/Version"), "Version 1.0Version 9999.0");
    Press("Here/Button");
    EXPECT_EQ(Said(), "ModalCloudLocalChoice");
    Upload();
    EXPECT_TRUE(View()->Find("There/Update")->IsActiveInTree());
    EXPECT_EQ(Wins(), 7);
}

TEST_F(Cloud, UploadsByItselfOnlyIfAllowedTo) {
    ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    static int answers;
    answers = 0;
    Upload();
    ZoSaveLoad::CloudSave(
        {"A_stats"}, +[](bool) { ++answers; });
    Run();
    EXPECT_FALSE(cloud.HasPending()) << "manual uploads aren't queued";

    cloud.followsGame = true;
    std::string first = cloud.KnownVersion();
    server.AddFault({.route = "/storage/", .drop = true});
    Own(2);
    ZoSaveLoad::ClearGameDataAsync("B_stats");
    ZoSaveLoad::CloudSave(
        {"A_stats"}, +[](bool isDone) { answers += isDone ? 100 : 1; });
    Until([] { return answers == 1; });
    EXPECT_TRUE(cloud.didLastSyncFail());
    EXPECT_EQ(ZoCloudSaveManager().GetPending(), (std::vector<std::string>{"B_stats", "A_stats"}))
        << "the list survives a restart";
    cloud.ClearPending({"B_stats"});

    server.EndFaults();
    ZoSaveLoad::CloudSavePending(+[](bool isDone) { answers += isDone ? 100 : 1; });
    Until([] { return answers == 101; });
    EXPECT_FALSE(cloud.HasPending() || cloud.didLastSyncFail() || ZoCloudSaveManager().HasPending());
    EXPECT_NE(cloud.KnownVersion(), first);

    TakeOtherDevice(7);
    ZoCloudSaveManager::Instance().OnUploaded("another");
    ZoCloudSaveManager::Instance().followsGame = true;
    ZoSaveLoad::CloudSaveAll(+[](bool isDone) { answers += isDone ? 100 : 1; });
    Until([] { return answers == 102; });
    EXPECT_GT(cloud.GetPending().size(), 1u) << "the player has to choose first";
    cloud.ClearPendingAll();
    cloud.isSyncing = true;
    cloud.OnPause();
    cloud.isSyncing = false;
    EXPECT_TRUE(cloud.didLastSyncFail()) << "the upload may not have arrived";
}

TEST_F(Cloud, TextsFromAnOlderCloudAreImportedCompletelyOrNotAtAll) {
    SaveData_LevelStats stats{.m_timesWon = 5};
    ByteWriter bytes;
    records::Write(stats, bytes);
    std::string tree = ToBase64(Gzip(records::Export(SaveData_HomeStats{.m_dragonPower = 33}).WriteToJson()));
    auto text = [&](const std::string& level) {
        return R"({"A_stats": ")" + level + R"(", "_homeStats": ")" + tree + R"(", "ServerOrders": "AP8="})";
    };
    LogCapture log;
    for (const std::string& damaged : {text("%"), text(ToBase64("\1")), text(ToBase64(Gzip("no tree"))),
                                       std::string("{}"), std::string("no JSON")}) {
        EXPECT_FALSE(Await(ZoSaveLoad::ReplaceLocalBinarySaveFilesWithCloudData(damaged))) << damaged;
        EXPECT_EQ(Wins(), 1);
    }
    EXPECT_TRUE(log.Has("Couldn't deserialize A_stats"));
    EXPECT_TRUE(Await(ZoSaveLoad::ReplaceLocalBinarySaveFilesWithCloudData(text(ToBase64(bytes.Bytes())))));
    EXPECT_EQ(Wins(), 5);
    EXPECT_EQ(ZoSaveLoad::LoadHomeStats().m_dragonPower, 33);
    EXPECT_EQ(ZoSyncManager::Instance()->GetGameStatBin("ServerOrders"), std::string("\0\xff", 2));
}

TEST_F(Cloud, ThePlayerChoosesBetweenTwoSaves) {
    Upload();
    TakeOtherDevice(7);
    ZoCloudSaveManager::Instance().OnUploaded("another");
    EXPECT_EQ(Upload(), "ModalCloudSaveFound");
    Press("Here/Button");
    EXPECT_EQ(Said(), "ModalCloudLocalChoice");
    Press("Keep/Button");
    EXPECT_EQ(Said(), "");
    EXPECT_EQ(Upload(), "ModalCloudSaveFound") << "the save in the cloud was kept";

    // In the meantime the first device saves again, so the choice was about another save.
    Press("Here/Button");
    Press("Upload/Button");
    auto present = Await(CloudDBMgr::getInstance().SaveAll(""));
    EXPECT_TRUE(present.other);
    Own(8);
    EXPECT_TRUE(Await(CloudDBMgr::getInstance().SaveAll(present.version)).isDone);
    Own(7);
    Press("Yes");
    Until([] { return Modal_Settings::S().canSaveFile; });
    Run();
    EXPECT_EQ(Said().substr(0, 13), "Upload failed");
    EXPECT_FALSE(ZoCloudSaveManager::isActive()) << "the message said so";

    EXPECT_EQ(Upload(), "ModalCloudSaveFound");
    Press("Here/Button");
    Press("Upload/Button");
    Press("Yes");
    Until([] { return Modal_Settings::S().canSaveFile; });
    Run();
    EXPECT_NE(Said().find("now in the cloud"), std::string::npos) << Said();
    EXPECT_EQ(Upload(), k_sent);
}

TEST_F(Cloud, AnOlderSaveInPlaceOfTheCurrentOneIsNotItsSuccessor) {
    Upload();
    std::string first = ZoCloudSaveManager::Instance().KnownVersion();
    uint64_t firstTime = ZoCloudSaveManager::Instance().cloudDBWriteTime;
    Own(2);
    Upload();
    ZoCloudSaveManager::Instance().cloudDBWriteTime = firstTime;  // as in the older save
    Own(1);
    EXPECT_EQ(Upload(), "ModalCloudSaveFound");
}

TEST_F(Cloud, ASaveCanMoveToAnotherDeviceThroughTheServer) {
    PopupManager::Show("UI_SwitchingPhone");
    Run(30);
    Press("Send");
    EXPECT_EQ(Said(), "TransferSaveTips");
    Press("Yes");
    Until([] { return ZoServices::GetDB().HasKey("SaveData_TransformPath"); });
    EXPECT_EQ(Said(), "") << "the page is closed";

    TakeOtherDevice(7);
    PopupManager::Show("UI_SwitchingPhone");
    Run(30);
    Press("Moved");
    Until([] { return Said() == "SystemSaveLoadPop"; });
    Press("Yes");
    Until([] { return Wins() == 1; });
}

TEST_F(Cloud, TheFirstUploadIsRewardedOnce) {
    Currencies::MakeSureCapIsAtLeast(CurrencyID::Premium, 100);
    auto gems = [] { return Currencies::GetCurrencyAmount(CurrencyID::Premium); };
    int before = gems();
    for (int given : {0, 25, 25}) {
        PopupManager::Show("ModalCloudSaveSettings");
        Run(30);
        if (View()->Find("Gift")->IsActiveInTree()) Press("Gift");
        PopupManager::HideCurrent();
        Run(30);
        EXPECT_EQ(gems() - before, given);
        if (given == 0) Upload();
        PopupManager::HideCurrent();
        Run(30);
    }
    auto saved = ZoSaveLoad::Load<SaveData_PlayerData>(ZoSaveLoad::PLAYER);
    EXPECT_EQ(saved->FixedRewardKeyIDs.size(), 1u) << "the key was saved together with the gems";
}

TEST_F(Cloud, WarnsOfAFailureUntilThePlayerDisconnects) {
    Upload();
    server.AddFault({.route = "/storage/", .drop = true});
    Upload();
    for (bool isOn : {true, false}) {
        PopupManager::HideCurrent();
        Run(30);
        PopupManager::Show("ModalCloudSaveSettings");
        Run(30);
        EXPECT_EQ(View()->Find("Failed")->IsActiveInTree(), isOn);
        if (isOn) Press("On/Disconnect");
    }
}

TEST_F(Cloud, AnUploadWhoseAnswerWasLostIsRecognisedLater) {
    server.AddFault({.route = "/storage/", .lose = true});
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Upload().substr(0, 13), "server_error:");
    server.EndFaults();
    Own(2);
    EXPECT_EQ(Upload(), k_sent);
}

TEST_F(Cloud, FailuresAreReportedAndChangeNothing) {
    Upload();
    struct Case {
        LocalServer::Fault fault;
        const char *upload, *download;
    };
    const char* k_signIn = "It could not be";
    for (const Case& each : std::initializer_list<Case>{
             {{.route = "/cloud/", .status = 500}, k_signIn, k_signIn},
             {{.route = "/cloud/", .status = 200, .body = "no key"}, k_signIn, k_signIn},
             {{.route = "/cloud/query", .status = 402}, k_sent, k_came},  // a new key is lent
             {{.route = "/storage/", .drop = true}, "server_error:", "server error:"},
             {{.route = "/storage/", .status = 403, .body = "E_KEY"},
              "server_error:E_KEY",
              "server error:E_KEY"},
             {{.route = "/storage/", .status = 404}, "server_error:", "server error:There is no saved game"},
             {{.route = "/storage/", .status = 200, .body = "the hotel's page"},
              "server_error:",
              "server error:"}}) {
        server.AddFault(each.fault);
        EXPECT_NE(Upload().find(each.upload), std::string::npos) << each.fault.route << Said();
        PopupManager::HideCurrent();
        Run();
        Task<> coming = Download();
        EXPECT_NE(Said().find(each.download), std::string::npos) << each.fault.route << Said();
        PopupManager::HideCurrent();
        Run();
        PopupManager::HideCurrent();
        Run();
        server.EndFaults();
        EXPECT_TRUE(Modal_Settings::S().canSaveFile && Modal_Settings::S().canLoadFile);
        EXPECT_EQ(Wins(), 1);
    }
    AuthMgr::Instance().GetGameAccount().Logout(false);
    EXPECT_EQ(Upload(), "server_error:It could not be sent. Not signed in");
}

/// They replace the window that asked for them, but no other.
TEST_F(Cloud, LateAnswersDontCloseWindowsOpenedSince) {
    Upload();
    PopupManager::HideCurrent();
    Run();
    for (bool isUpload : {true, false})
        for (bool hasGoneOn : {true, false}) {
            PopupManager::Show("ModalCloudMode");
            Run();
            Task<> task = isUpload ? Modal_Settings::SaveAllFile() : Modal_Settings::LoadCloudFile();
            if (hasGoneOn) PopupManager::Show("ModalSkipFilms");
            Until([] { return Modal_Settings::S().canSaveFile && Modal_Settings::S().canLoadFile; });
            Run();
            EXPECT_EQ(Said(), isUpload ? k_sent : k_came);
            Press("Buttons/Plain");
            if (!isUpload) Press("No");
            EXPECT_EQ(Said(), hasGoneOn ? "ModalSkipFilms" : "");
            PopupManager::SceneExitCleanup();
        }
}

TEST_F(Cloud, ADamagedSaveChangesNothing) {
    HttpAnswer lent =
        Await(SendHttp({.url = server.Address() + "/cloud/request",
                        .headers = {{"Authorization", "Bearer " + RequestManager::Instance().Token}},
                        .body = ""}));
    Json key = Json::Parse(lent.body);
    ObjectStorage storage{server.Address() + "/storage/", key["AccessKeyId"].AsText(),
                          key["SecurityToken"].AsText()};
    std::string good =
                    SaveDataConvert::ConvertZoSyncObject2Bytes(
                        {{ZoSaveLoad::HOME_STATS, records::Export(SaveData_HomeStats{.m_dragonPower = 99})}},
                        {})
                        .bytes,
                payload = *UnpackLz4(good) + std::string("\7\0\0\0B_stats\3\0\0\0???", 18);
    for (const std::string& bytes : {std::string(), good.substr(0, good.size() / 2), PackLz4(payload)}) {
        ASSERT_EQ(Await(storage.Put("saves", AuthMgr::Instance().GetUserId() + "/data.bin", bytes)).problem,
                  StorageProblem::None);
        Task<> coming = Download();
        EXPECT_EQ(Said(), "server error:The saved game can't be read. Nothing has changed here.");
        PopupManager::HideCurrent();
        Run();
        EXPECT_EQ(ZoSaveLoad::LoadHomeStats().m_dragonPower, 9);
    }
}

TEST_F(Cloud, TooLittleProgressIsNotUploaded) {
    Own(1, 4);
    EXPECT_EQ(Upload(), "Your camp needs more dragon power before it can be saved.");
    ZoSyncManager::Instance()->ClearAllData();
    EXPECT_EQ(Upload(), "There isn't enough to save yet.");
}

/// A file that can't be packed must not vanish from the cloud.
TEST_F(Cloud, AnIncompleteSaveDoesNotReplaceACompleteOne) {
    Upload();
    ZoSyncObject broken;
    broken.SetValue(0, "no number");
    ZoSyncManager::Instance()->ApplyActionToGameState(SyncType::Asynchronous,
                                                      SyncAction_ReplaceFile("A_stats", broken));
    EXPECT_EQ(Upload().substr(0, 25), "Part of your progress can");
}

TEST_F(Cloud, RelatedPagesReportWhatWentWrong) {
    Modal_CloudSaveSettings::Event_ConnectFacebook_Fail();
    Run();
    EXPECT_EQ(Said(), "Your account could not be connected. Please try again.");
    PopupManager::HideCurrent();
    Run(20);
    Component_NGUI_ModalCloudMode::OpenLoginDialogForCloud();
    Run();
    EXPECT_EQ(Said(), "") << "the player is already signed in";
    AuthMgr::Instance().GetThirdPlugin().Logout();
    Until([] { return !AuthMgr::Instance().GetThirdPlugin().IsLogin(); });
    Component_NGUI_ModalCloudMode::OpenLoginDialogForCloud();
    Run();
    EXPECT_EQ(Said(), "ModalDialogLogin");

    for (int noted : {0, 1}) {
        Preferences::SetInt("servoquill_id_was_already_mapped_on_launch", noted);
        EXPECT_EQ(ZoCloudSaveFix::canApplyFix(), noted == 1);
        EXPECT_FALSE(ZoCloudSaveFix::didApplyFix());
    }
    Preferences::SetInt("cloud_save_fix_applied", 1);
    EXPECT_TRUE(ZoCloudSaveFix::didApplyFix());
}

TEST(CloudPage, ShowsTheAgeOfTheLastSave) {
    Localization::Import("Script", Files::Read("content/terms/Script.csv"));
    Localization::SetLanguageCode("en");
    for (auto [seconds, text] : {std::pair(59, "just now"),
                                 {60, "a minute ago"},
                                 {3599, "59 minutes ago"},
                                 {3600, "an hour ago"},
                                 {25 * 3600, "yesterday"},
                                 {48 * 3600, "2 days ago"}})
        EXPECT_EQ(Modal_CloudSaveSettings::AgeText(seconds), text);
    EXPECT_EQ((ZoSaveMetaData{.date = 0, .stars = 3, .dragonPower = 9, .appVersion = "1.0"}.ToString()),
              "[ZoSaveMetaData: date=01/01/1970 00:00:00, stars=3, dragonPower=9, appVersion=1.0]");
}

TEST(CloudDBMgr, RefusesBeforeTheSignInHasBegun) {
    Localization::Import("Cloud", Files::Read("content/terms/Cloud.csv"));
    Localization::SetLanguageCode("en");
    CloudDBMgr& cloud = CloudDBMgr::getInstance();
    LogCapture log;
    for (const auto& [answer, term] : {std::pair(Await(cloud.SaveAll("")), "Cloud/NoUpload"),
                                       {Await(cloud.ReadSaveFile()), "Cloud/NoDownload"}}) {
        EXPECT_FALSE(answer.isDone);
        EXPECT_EQ(answer.message, Localization::Get(term));
        EXPECT_NE(answer.message, term);
    }
    EXPECT_TRUE(log.Has("默认云数据库不支持云备份"));
    EXPECT_LT(std::abs(cloud.requestNetworkTime().SecondsSince(DateTime::UtcNow())), 5);
}
