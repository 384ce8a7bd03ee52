#include "account/UserService.h"
#include "core/app/Context.h"
#include "core/app/ZoApp.h"
#include "services/analytics/QuillAnalyticsAdapter.h"
#include "tests/base/server/client/SignedIn.h"
#include "tests/base/services/analytics/Collecting.h"

TEST(Attribution, IsReportedOncePerInstallation) {
    SmallPackage package;
    LocalServer& server = *GameServer::Inside();
    BootStore();
    ServiceLocator::Instance().BootService(ServiceLocator::Of<IUserService>(Make<UserService>()));
    Context::PutData("AnalyticsService", "ApplicationId", "fen");
    Context::PutData("AnalyticsService", "Environment", int(ZoEnvironment::TEST));
    Context::PutData("AnalyticsService", "PayloadExtras", Json::MakeObject({{"build", "7"}}));
    auto told = [&] { return server.CountEvents("id_mapping", "adid", "ad7"); };
    auto publish = [](IAnalyticsService& service) {
        service.PublishEvent(AnalyticsImplementationEvent("something else"));
        service.PublishEvent(AttributionIdEvent("ad7"));
        service.PublishEvent(AttributionIdEvent("ad7"));
        for (int i = 0; i < 30; ++i) RunFrame();
    };
    LogCapture log;
    auto service = Boot({Make<QuillAnalyticsAdapter>()});
    EXPECT_TRUE(log.Has("Initializing Quill Analytics in DEBUG mode."));
    publish(*service);
    EXPECT_EQ(told(), 0) << "the device has no advertising id";
    GA::Config()->IDFA = "advert-id";
    publish(*service);
    EXPECT_TRUE(RunUntil([&] { return told() == 1; }));
    EXPECT_TRUE(log.Has("Attribution sending results in success."));
    EXPECT_EQ(server.CountEvents("id_mapping", "idfa", "advert-id"), 1);
    EXPECT_EQ(server.CountEvents("id_mapping", "build", "7"), 1);

    publish(*Boot({Make<QuillAnalyticsAdapter>()}));  // another start
    EXPECT_EQ(told(), 1);
}
