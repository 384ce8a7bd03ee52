#include <gtest/gtest.h>

#include "core/app/Context.h"
#include "core/app/Deployment.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/app/SROptions.h"
#include "core/services/ServiceLocator.h"
#include "data/LoadedXmlData.h"
#include "engine/core/Frame.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/files/Preferences.h"
#include "engine/text/Numbers.h"
#include "foundation/TimerService.h"
#include "save/store/PersistencyService.h"
#include "server/client/RequestManager.h"
#include "services/GameBackendService.h"

using Config = FablecrestAppConfig;

TEST(Switches, ReadTheirSourceEachTime) {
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
    EXPECT_FALSE(Config::CHILD_MODE_ON()) << "unlike the others, it is read only once";
}

/// The ones that nothing in the game uses yet.
TEST(Switches, UseTheirDefaultUntilTheirSourceHasAValue) {
    auto remote = [] { return std::pair(Config::IN_BUNDLE_TEST(), Config::REMOTE_TIMED_BUNDLES_ENABLED()); };
    auto stored = [] {
        return ToText(Config::FRIEND_REPORTING_ENABLED()) + ToText(Config::USE_EOS_FOR_EVENTS()) +
               ToText(Config::ASSET_BUNDLE_ENABLED()) + " " +
               ToText(Config::FRIENDS_NOTIFICATIONS_POLLING_INTERVAL()) + " " +
               ToText(Config::RV_CHALICE_DAILY_THRESHOLD()) + " " +
               ToText(Config::RV_DRAGON_SLEEP_DAILY_THRESHOLD()) + " " + Config::FRIENDS_INVITE_URL();
    };
    EXPECT_EQ(remote(), std::pair(false, false));
    EXPECT_TRUE(Config::CUSTOM_CHALICE_DATA().IsNone());
    for (const char* key : {"download_asset_bundles", "remote_bundles_enabled"})
        Context::PutData("fcsettingsctx", key, true);
    Context::PutData("fcsettingsctx", "chalice_data", Json::Parse(R"({"cost": 2})"));
    EXPECT_EQ(remote(), std::pair(true, true));
    EXPECT_EQ(Config::CUSTOM_CHALICE_DATA()["cost"].AsInt(), 2);

    std::string defaults = "TrueTrueFalse 30 2 2 " + Deployment::Get().invitePage;
    EXPECT_EQ(stored(), defaults);
    ServiceLocator::Instance().BootService(
        ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
    auto& store = ServiceLocator::Instance().GetService<IPersistencyService>();
    EXPECT_EQ(stored(), defaults);
    for (const char* key : {"reporting_enabled", "use_eos_for_events"}) store.SetBool(key, false);
    store.SetBool("asset_bundle_enabled", true);
    store.SetInt("friendsNotificationsPollingInterval_v2", 5);
    store.SetInt("rv_chalice_daily_limit", 6);
    store.SetInt("rv_dragon_sleep_limit", 7);
    store.SetString("friends_invite_url", "https://fen.example");
    EXPECT_EQ(stored(), "FalseFalseTrue 5 6 7 https://fen.example");
}

TEST(Switches, OfTheServerTestWorkOnlyOnceTheClientHasSetThemUp) {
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

TEST(Switches, TimeWindowsFollowTheServersClock) {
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

TEST(Xml, MissingResourcesAreLoggedAndElementsAreFoundByName) {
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

TEST(Xml, TextIsParsedIntoATree) {
    auto root = LoadedXmlData::BuildLoadedXmlData(R"(<?xml version="1.0"?>
<!-- <old/> --><map rows = "3" name='a > b'>
  <cell id="1"/><note>fire &amp; &#x6D;oor</note><cell id="2"><cell/></cell>
</map>)");
    auto map = root->GetFirstElementWithName("map");
    ASSERT_TRUE(map);
    EXPECT_FALSE(map->GetFirstElementWithName("old"));
    EXPECT_EQ(map->AttributeInt32("rows"), 3);
    EXPECT_EQ(map->Attribute("name"), "a > b");
    EXPECT_EQ(map->GetTextFromFirstElementWithName("note"), "fire & moor");
    const auto cells = map->DataItems["cell"];
    ASSERT_EQ(cells.Count(), 2);
    EXPECT_EQ(cells[1]->AttributeInt32("id"), 2);
    EXPECT_EQ(cells[1]->GetFirstElementWithName("cell")->Parent, cells[1]);

    for (const char* broken :
         {"<", "</a>", "<a>", "<a></b>", "<a b></a>", "<a b=c/>", "<a b=\"", "< a/>", "<!--"})
        EXPECT_THROW(LoadedXmlData::BuildLoadedXmlData(broken), FormatError) << broken;
}
