#include "ads/AdUtility.h"
#include "core/game/Game.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "services/analytics/MockAnalyticsAdapter.h"
#include "tests/base/services/analytics/Collecting.h"

using Helper = ZoAnalyticsHelper;

TEST_F(GameEvents, HaveTheirKeysInOrder) {
    static MatchObjectDefinition flower;
    flower.EnglishName = "Moon Bell";
    flower.PrefabName = "Flower_2";
    flower.ItemLevel = flower.ChainPosition = 2;
    const std::string object = "item=MoonBell item_level=2 item_fid= item_iid=5 item_id=Flower_2 item_co=2 ";
    const std::string noObject = "item= item_level=-1 item_fid= item_iid=-1 item_co=-1 ";
    Game::S().IsDataLoaded = true;
    struct Case {
        void (*send)();
        std::string event, values;
        bool tellsWhatThePlayerHas = true;
    };
    for (const Case& each : {
             Case{[] { Helper::SendInitEvent("new"); }, "init",
                  "type=new has_db_file=False sync_man_enabled=False binary_count=-1 "},
             Case{[] { Helper::SendAssetBundleEvent("hd", "server", true); }, "asset_bundle_download",
                  "bundle_id=hd source=server success=true ", false},
             Case{[] { Helper::SendLanguageEvent("first", "", "German", "de"); }, "language",
                  "type=first saved_lang= system_lang=German supported_lang=de ", false},
             Case{[] { Helper::SendCloudMigrateEvent("d", "s"); }, "cloud_migrate",
                  "device_id=d facebook_id=s "},
             Case{[] { Helper::SendScoreAttackEndgameEvent("L", 1, 2, 3, 4, 5, 6); }, "score_attack_endgame",
                  "level=L level_index=1 score=2 duration=3 shovels_used=4 bombs_used=5 swappers_used=6 "},
             Case{[] { Helper::SendScoreAttackObjects("L", 1, &flower, 5); }, "score_attack_object",
                  "level=L level_index=1 " + object},
             Case{[] { Helper::SendCRMOfferEconSpendEvent("offer", 9); }, "econ_spend",
                  "type=crm_offer amount=9 item_id=offer " + noObject + "currency= level= "},
             Case{[] { Helper::SendCRMCodeRedeemEconEarnEvent(CurrencyID::Premium, 9, "C"); }, "econ_earn",
                  "currency=金叶 type=redeemed_code redeemed_code=C amount=9 "},
             Case{[] { Helper::SendCRMCodeReturnEconSpendEvent(CurrencyID::Life, 9, "C"); }, "econ_spend",
                  "currency=心 type=redeemed_code redeemed_code=C amount=9 "},
             Case{[] { Helper::SendCRMGiftRedeemEconEarnEvent(CurrencyID::Rewarded, 9, "G"); }, "econ_earn",
                  "currency=奖励 type=redeemed_code redeemed_gift_id=G amount=9 "},
             Case{[] { Helper::EnterActivity("E", 7); }, "进入活动关卡", "ID=E 积分=7 "},
             Case{[] { Helper::SendFacebookProfileEvent("{}"); }, "fb_profile", "fb_profile={} "},
             Case{[] { Helper::SendProfileEvent("Fern"); }, "profile", "name=Fern "},
             Case{[] { Helper::SendNicknameEvent("Fern"); }, "nickname", "nickname=Fern "},
             Case{[] { Helper::SendFriendsEvent("add", "7", "code"); }, "friends",
                  "type=add servoquill_id=7 add_friend_type=code "},
             Case{[] {
                      Helper::SendFriendInviteEvent("mail", {"a", "b"});
                  },
                  "friends_invite", "type=mail invited_user_fb_id=a, b "},
         }) {
        collector->calls.clear();
        each.send();
        EXPECT_EQ(collector->calls, each.event + " ");
        EXPECT_EQ(Report(*collector, k_common), each.values);
        EXPECT_EQ(collector->values.Contains("家园龙力"), each.tellsWhatThePlayerHas) << each.event;
    }
    collector->calls.clear();
    Helper::SendFacebookProfileEvent("");
    EXPECT_EQ(collector->calls, "");
    Helper::SendDeviceInfoEvent();
    std::string keys;
    for (const auto& [key, value] : collector->values)
        if (k_common.find(key) == k_common.npos) keys += key + " ";
    EXPECT_EQ(keys,
              "graphicsDeviceName graphicsDeviceType graphicsDeviceVendor graphicsDeviceVersion "
              "graphicsMemorySize graphicsMultiThreaded graphicsShaderLevel processorCount processorType "
              "systemMemorySize ");
}

TEST_F(GameEvents, NameTheRequestedAdvert) {
    AdUtility::SetExtraAnalyticParameters({{"build", "7"}});
    AdUtility::TrackAdEvent("request", "REWARDED_VID", "house", {{"adUnitID", "u1"}, {"other", "x"}});
    EXPECT_EQ(Report(*collector),
              "type=request ad_unit_id=REWARDED_VID network_type=house mp_adUnitID=u1 build=7 ");
}

TEST(MockAnalyticsAdapter, LogsWhatACollectorWouldReceive) {
    struct Lines : ZoLogger::Plugin {
        void Write(const ZoLogger::Line& line) override {
            if (line.category.name == "MockAnalyticsAdapter") text += std::string(line.message) + "\n";
        }
        std::string text;
    };
    auto lines = Make<Lines>();
    ZoLogger::GetInstance().AddPlugin(lines);
    BootStore();
    auto service = Boot({Make<MockAnalyticsAdapter>()});
    service->TrackEvent("merge", {});
    service->TrackRevenue(499, {});
    EXPECT_TRUE(service->CreateServerRevenueEvent("Mock", 5, {}).IsNone());
    service->AddConfigFromContext("build", {});
    service->RemoveConfigFromContext("build");
    service->DestroyAnalyticsData();
    service->Destroy();
    EXPECT_EQ(lines->text,
              "Mock Analytics starting.\nTracking Event: merge\nTracking Revenue: 499\n"
              "Creating Server Revenue Event: 5\nAdding config from context: build\n"
              "Removing config from context: build\nDestroy Analytics Data called...\n"
              "Mock Analytics destroying.\n");
}
