#include <gtest/gtest.h>

#include "ads/AdUnitIDStore.h"
#include "engine/core/Errors.h"

namespace {
const std::vector<AdUnitInfo> k_units{{AdDeviceType::MOBILE, "BANNER", "phone-banner", AdType::BANNER},
                                      {AdDeviceType::TABLET, "BANNER", "tablet-banner", AdType::BANNER},
                                      {AdDeviceType::MOBILE, "VIDEO", "phone-video", AdType::REWARDED_VIDEO},
                                      {AdDeviceType::TABLET, "VIDEO", "tablet-video", AdType::REWARDED_VIDEO},
                                      {AdDeviceType::TABLET, "EMPTY", "", AdType::INTERSTITIAL}};
}  // namespace

TEST(AdUnitIDStore, PicksTheUnitForTheDevice) {
    struct Case {
        AdUnitIDStore::Display display;
        std::string banner, video;
        size_t count;
    };
    for (const Case& each : {Case{{480, 360, 100}, "phone-banner", "phone-video", 2},    // 6 inches
                             Case{{484, 360, 100}, "tablet-banner", "tablet-video", 2},  // 774 points wide
                             Case{{400, 480, 100}, "phone-banner", "tablet-video", 2}}) {
        AdUnitIDStore store(k_units, false, each.display);
        EXPECT_EQ(store.GetAdUnitId("BANNER"), each.banner);
        EXPECT_EQ(store.GetAdUnitId("VIDEO"), each.video);
        EXPECT_EQ(store.GetAllAdUnitIds(AdType::UNKOWN).size(), each.count);
        EXPECT_EQ(store.GetAllAdUnitIds(AdType::BANNER), std::vector{each.banner});
        bool isFound = true;
        EXPECT_FALSE(store.GetAdUnitInfo("NOTHING", &isFound));
        EXPECT_FALSE(isFound);
        EXPECT_EQ(store.GetStringTypeOfAdUnit("tablet-video"), "REWARDED_VIDEO");
    }
    EXPECT_THROW(AdUnitIDStoreStack({k_units[0], k_units[0]}), InvalidOperation);
}

TEST(AdUnitIDStore, TestModeHidesTheRealOnes) {
    AdUnitIDStore store(k_units, true, {600, 600, 100});
    ASSERT_TRUE(store.IsTablet());
    EXPECT_EQ(store.GetAdUnitInfo("VIDEO")->infoId, TestAdConfig::REWARDED_VID);
    EXPECT_EQ(store.GetAdUnitInfo("VIDEO")->deviceType, AdDeviceType::TABLET);
    bool isFound = false;
    EXPECT_FALSE(store.GetAdUnitInfo("EMPTY", &isFound));
    EXPECT_TRUE(isFound);
    store.SetCustomTestModeIdList(
        {{AdDeviceType::TABLET, TestAdConfig::REWARDED_VID, "own", AdType::REWARDED_VIDEO}});
    EXPECT_EQ(store.GetAdUnitId("VIDEO"), "own");
    store.RestoreTestModeIdList();
    EXPECT_NE(store.GetAdUnitId("VIDEO"), "own");
    store.SetTestMode(false);
    EXPECT_EQ(store.GetAdUnitId("VIDEO"), "tablet-video");
}
