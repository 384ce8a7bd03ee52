#include <gtest/gtest.h>

#include "board/friendcamp/DragonCatalog.h"
#include "core/app/SROptions.h"
#include "core/app/ZoUtils.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/platform/NativeSdk.h"
#include "engine/platform/Reminders.h"
#include "loot/Currencies.h"
#include "platform/AndroidBridage.h"
#include "platform/FirebaseWrapper.h"
#include "platform/NativeMgr.h"
#include "platform/PushNotificationService.h"
#include "platform/ShareSDKHelper.h"
#include "platform/ZoNativeShare.h"
#include "platform/sdk/HalyardRecords.h"
#include "save/records/ObjectRecords.h"
#include "save/store/PersistencyService.h"
#include "ui/notices/ZoNotifications.h"

TEST(AndroidBridage, CallsListenersOnceTheCompanionHasAnswered) {
    struct Asker : Object {
        int calls = 0;
        void Hear() { ++calls; }
    };
    auto early = Make<Asker>(), late = Make<Asker>();
    AndroidBridage& bridge = AndroidBridage::Ins();
    bridge.Regist({early.Get(), &Asker::Hear});
    EXPECT_EQ(early->calls, 0);
    RunFrame();
    RunFrame();
    bridge.Regist({late.Get(), &Asker::Hear});
    EXPECT_EQ(early->calls, 1);
    EXPECT_EQ(late->calls, 1);
}

TEST(AndroidBridage, FindsLoadedSymbols) {
    EXPECT_TRUE(AndroidBridage::HasClass("malloc"));
    EXPECT_FALSE(AndroidBridage::HasClass("ConfigUtils"));
}

TEST(AndroidBridage, AcceptsOnlyWebAddressesForADevelopersServer) {
    std::string& address = GameDebugHelper::S().Debug_Server_Url;
    AndroidBridage::TryLoadDebugInfo();
    EXPECT_EQ(address, "");
    const std::pair<const char*, const char*> cases[] = {
        {R"({"ServerURL": "http://127.0.0.1:8080"})", "http://127.0.0.1:8080"},
        {R"({"ServerURL": "file:///etc/passwd"})", ""},
        {R"({"ServerURL": )", ""},
        {"{}", ""}};
    for (const auto& [text, expected] : cases) {
        address.clear();
        Files::Write(Files::Join(Places::Data(), "Debug.json"), text);
        AndroidBridage::TryLoadDebugInfo();
        EXPECT_EQ(address, expected) << text;
    }
}

TEST(DeviceServices, ReturnTheirSettings) {
    AndroidBridage& bridge = AndroidBridage::Ins();
    for (const auto& [key, get] : {std::pair("UseLanAssetBundle", &AndroidBridage::GetUseLanAssetBundle),
                                   {"InvalidDBFile", &AndroidBridage::GetInvalidDB},
                                   {"DisableDeviceAds", &AndroidBridage::GetDisableDeviceAds}}) {
        EXPECT_FALSE((bridge.*get)()) << key;
        bridge.SetCfg(key, true);
        EXPECT_TRUE((bridge.*get)()) << key;
    }
    EXPECT_FALSE(NativeMgr::Ins().IsTFVersion());
    EXPECT_FALSE(PushNotificationService().IsRegistered());
    EXPECT_EQ(PushNotificationService().GetToken(), "");
    PayCompleteInfo payment{.iapData = "secret", .iapSignature = "signed", .purchaseToken = "secret"};
    EXPECT_NE(payment.Text().find("iapSignature: signed"), std::string::npos);
    EXPECT_EQ(payment.Text().find("secret"), std::string::npos);

    static std::string heard;
    heard.clear();
    auto hear = +[](const Json& value) { heard += value.Text() + " "; };
    IFirebase& settings = FirebaseWrapper::Ins();
    settings.SetDefaultRemoteConfig({{"speed", 3}});
    settings.GetRemoteConfig("speed", hear);
    settings.GetRemoteConfig("colour", hear);
    settings.WaitCompleteOrTimeout(
        +[](bool isReady) { heard += isReady ? "ready" : "late"; }, 0);
    EXPECT_EQ(heard, "3 null ready");
    EXPECT_TRUE(settings.IsEnabled() && settings.GetStatus().empty());
}

TEST(DeviceServices, OpenPagesOutsideTheGame) {
    LogCapture log;
    ZoNativeShare::Share("Look & see");
    EXPECT_EQ(log.Text(), "Info: would open mailto:\n");
    AndroidBridage::Ins().ShowPrivate();
    EXPECT_TRUE(log.Has("/yszc.html\n")) << log.Text();
    AndroidBridage::Ins().EnableFBTest();
    EXPECT_TRUE(log.Has("crash report: FBTest")) << log.Text();
}

TEST(ShareSDKHelper, LogsEachResult) {
    ShareSDKHelper::Start();
    LogCapture log;
    NativeSdk::Report("SetAuthorize", "onCancel");
    NativeSdk::Report("SetShareContent", "onFailure", {R"({"stack": "here", "msg": "too long"})"});
    for (const char* kind : {"SetGetUserInfo", "SetGetFriendList", "SetFollowFriend"})
        NativeSdk::Report(kind, "onSuccess", {std::string("\"") + kind + "\""});
    RunFrame();
    EXPECT_EQ(log.Text(),
              "Info: cancel !\n"
              "Warning: fail! \"here\" \"too long\"\n"
              "Info: onSuccess: \"SetGetUserInfo\"\n"
              "Info: onSuccess: \"SetGetFriendList\"\n"
              "Info: onSuccess: \"SetFollowFriend\"\n");
}

struct Notifications : testing::Test {
    void SetUp() override {
        auto& services = ServiceLocator::Instance();
        services.ReplaceService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.ReplaceService(ServiceLocator::Of<IPushNotification>(Make<PushNotificationService>()));
    }
};

TEST_F(Notifications, RegisterWithTheDeviceOnlyWhenSwitchedOn) {
    LogCapture log;
    EXPECT_FALSE(ZoNotifications::isLocalNotificationsOn());
    ZoNotifications::ToggleLocalNotifications();
    EXPECT_TRUE(ZoNotifications::isLocalNotificationsOn());
    EXPECT_EQ(log.Text(), "Info: [PushService] [Mock] Registering for push notification\n");
    ZoNotifications::ToggleLocalNotifications();
    EXPECT_FALSE(ZoNotifications::isLocalNotificationsOn());
    EXPECT_EQ(log.Text(), "Info: [PushService] [Mock] Registering for push notification\n");
}

TEST_F(Notifications, MigrateOnceFromThePreviousProvider) {
    LogCapture log;
    ZoNotifications::OnLaunch();
    EXPECT_EQ(log.Text(), "") << "nothing has been switched yet";
    ZoServices::GetDB().SetBool("local_notif_toggle", false, true);
    for (int i = 0; i < 2; ++i) ZoNotifications::OnLaunch();
    EXPECT_EQ(log.Text(),
              "Info: [Notifications] Migrating user from previous provider\n"
              "Info: [PushService] [Mock] Registering for push notification\n");
}

TEST_F(Notifications, RemindThePlayerWhenTheChalicesAreFull) {
    Currencies::S().CurrencyCaps.Set(CurrencyID::Energy, 3);
    Currencies::S().k_energyEveryNSeconds = 60;
    auto isTold = [](int secondsToNextPoint) {
        Currencies::S().s_nextEnergyTime.emplace(secondsToNextPoint);
        ZoNotifications::ScheduleNotifications();
        LogCapture log;
        Reminders::TellDue();
        ZoNotifications::ClearAllNotifications();
        return log.Has("the device reminds");
    };
    EXPECT_FALSE(isTold(-120)) << "reminders are off";
    ZoNotifications::ToggleLocalNotifications();
    EXPECT_TRUE(isTold(-120));
    EXPECT_FALSE(isTold(-90)) << "the third point hasn't been reached";
}

TEST(StorePage, OpensTheGamesOwnPage) {
    LogCapture log;
    GameDebugHelper::S().isDebugMode = true;
    ZoUtils::OpenFablecrestStorePage();
    EXPECT_TRUE(log.Has("跳转到:market://details?id=com.orvelle.fablecrest\n")) << log.Text();
    EXPECT_TRUE(log.Has("would open market://details\n")) << log.Text();
}

TEST(DragonCatalog, ChoosesSomeOfEachGroupAndFillsUp) {
    EXPECT_EQ(DragonCatalog::GetDragonCount(30, 7), 3);
    std::vector<SaveData_DrawnObject> dragons(30);
    DragonCatalog catalog;
    catalog.highRarity.lowLevels.Add(&dragons[0]);
    for (int i = 1; i < 15; ++i) catalog.others.highLevels.Add(&dragons[size_t(i)]);
    for (int i = 15; i < 30; ++i) catalog.lowRarity.lowLevels.Add(&dragons[size_t(i)]);
    auto chosen = catalog.Choose(10);
    EXPECT_EQ(chosen.Count(), 10);
    EXPECT_TRUE(chosen.Contains(&dragons[0]));
    EXPECT_TRUE(chosen.Contains(&dragons[15]));
    EXPECT_EQ(catalog.Choose(100).Count(), 30);
}
