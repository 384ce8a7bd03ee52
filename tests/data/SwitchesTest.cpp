#include <gtest/gtest.h>

#include "core/app/Context.h"
#include "core/services/ServiceLocator.h"
#include "data/FablecrestAppConfig.h"
#include "data/LoadedXmlData.h"
#include "devtools/SROptions.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "foundation/TimerService.h"
#include "save/store/PersistencyService.h"
#include "server/client/RequestManager.h"
#include "services/GameBackendService.h"

using Config = FablecrestAppConfig;

TEST(Switches, AskTheirSourceAtEveryRead) {
    EXPECT_EQ(Config::LOCKED_CHEST_TIER_CONST(), 2);
    EXPECT_EQ(Config::RV_DRAGON_SLEEP_COOLDOWN(), 1440) << "before there is a store";
    EXPECT_FALSE(Config::EGG_BANK_DATA().isEnabled);
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    ServiceLocator::Instance().GetService<IPersistencyService>().SetInt("rv_dragon_sleep_cooldown", 5);
    EXPECT_EQ(Config::RV_DRAGON_SLEEP_COOLDOWN(), 5);
    Context::PutData("fcsettingsctx", "locked_chest_tier", 3.5);
    EXPECT_EQ(Config::LOCKED_CHEST_TIER_CONST(), 3.5f);
    Context::PutData("fcsettingsctx", "egg_bank",
                     Json::Parse(R"({"isEnabled": true, "pricing": {"isFlat": true, "value": 40}})"));
    EXPECT_EQ(Config::EGG_BANK_DATA().pricing.value, 40);

    EXPECT_EQ(Config::AUTO_SAVE_INTERVAL(), 60);

    EXPECT_FALSE(Config::CHILD_MODE_ON());
    Preferences::SetInt("child_mode_on", 1);
    EXPECT_FALSE(Config::CHILD_MODE_ON()) << "only this one is read once";
}

TEST(Switches, OfTheServerTestActOnlyOnceTheClientHasAsked) {
    Preferences::SetInt("DEBUG_UseGoogleServer", 1);
    EXPECT_FALSE(SROptions::UseUnreachableServer());
    EXPECT_TRUE(SROptions::InitServerTest());
    EXPECT_TRUE(SROptions::UseUnreachableServer());
    SROptions::S().SetNetworkLag(true);
    SROptions::S().NetWorkLagTime = 9;
    EXPECT_EQ(RequestManager::Instance().DelayTime, 5);
    SROptions::S().SetNetworkLag(false);
    EXPECT_EQ(RequestManager::Instance().DelayTime, -1);
}

TEST(Switches, WindowsOpenAndCloseByTheServersClock) {
    ServiceLocator& services = ServiceLocator::Instance();
    services.BootService(ServiceLocator::Of<IGameBackendService>(Make<GameBackendService>()));
    services.BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
    frameclock::SetFixedStep(1, DateTime(2018, 7, 31, 9, 59, 58).Ticks());
    std::string states;
    for (int i = 0; i < 4; ++i) {
        RunFrame();
        states += DateTime::UtcNow().Text("mm:ss ") + std::to_string(Config::PREMIUM_LAND_2_STATE()) + ", ";
    }
    EXPECT_NE(states.find("00:00 2, 00:01 3, "), std::string::npos) << states;
}

TEST(Xml, NoResourceIsThereAndTreesAnswerByName) {
    LogCapture log;
    LoadedXmlData missing("Levels/Level_Home_PlinthOnly");
    EXPECT_TRUE(missing.HadLoadError);
    EXPECT_TRUE(log.Has("Could not find resource with name: Levels/Level_Home_PlinthOnly"));
    EXPECT_FALSE(missing.Data()->GetFirstElementWithName("layer"));
    EXPECT_EQ(missing.Data()->GetTextFromFirstElementWithName("layer"), "");

    auto map = Make<XmlDataItem>(), width = Make<XmlDataItem>();
    width->Text = "12";
    map->DataItems.Add("width", {width, Make<XmlDataItem>()});
    map->Attributes.Add("rows", "x");
    EXPECT_EQ(map->GetTextAsIntFromFirstElementWithName("width"), 12);
    EXPECT_THROW(map->AttributeInt32("rows"), FormatError);
}
