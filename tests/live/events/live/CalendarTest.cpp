#include <gtest/gtest.h>

#include "events/live/ZoEventDefinition.h"

#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Resources.h"
#include "localserver/Calendar.h"

/// This game's events, as its server announces them during a week.
TEST(Calendar, AllEventsHaveALevelPicturesAndRewardsThatExist) {
    Places::SetPackage("build/package");
    auto isThing = [](const std::string& name) { return Resources::Exists(name, Resources::k_template); };
    std::vector<std::string> records{Files::Read("build/package/events/InitalEvent.json")};
    localserver::Calendar calendar("build/package");
    for (int day = 0; day < 7; ++day)
        for (const std::string& record : calendar.Records(day * localserver::k_day))
            records.push_back(record);
    ASSERT_EQ(records.size(), 15u);
    for (const std::string& text : records) {
        ZoEventDefinition event(*ZoLiveEventResponse::Parse(text));
        SCOPED_TRACE(event.GetID());
        EXPECT_TRUE(Files::Exists("build/package/Levels/" + event.GetLevelId() + ".bytes"));
        EXPECT_EQ(event.GetLevelId(), event.GetEventName());
        EXPECT_FALSE(event.zoEventCustomData().actionRewards.empty());
        for (const auto& [name, path] : event.Record().ExternalResources)
            EXPECT_TRUE(Files::Exists("build/package" + path)) << path;
        int threshold = 0;
        for (const ZoEventRewardTier& tier : event.RewardTiers()) {
            EXPECT_GT(tier.scoreThreshold, std::exchange(threshold, tier.scoreThreshold));
            EXPECT_TRUE(isThing(tier.rewardId)) << tier.rewardId;
        }
        int worth = 0;  // in ascending order, for the exchange of points for tickets
        for (const auto& [points, ticket] : event.Record().CurrencyToPrefabNameDict) {
            EXPECT_GT(points, std::exchange(worth, points));
            EXPECT_TRUE(isThing(ticket)) << ticket;
        }
        for (const auto* items :
             {&event.GetEventOfferItems(), &event.zoEventCustomData().finalMissionRewards})
            for (const ZoEventRewardItem& item : *items)
                EXPECT_TRUE(item.IsEventCurrency() || isThing(item.PrefabName)) << item.PrefabName;
        if (!event.Record().GachaData) continue;
        for (const auto& [name, vault] : event.Record().GachaData->GachaTierMap) {
            EXPECT_TRUE(isThing(vault.PrefabName)) << vault.PrefabName;
            for (const LiveEventGachaEntryRO& item : vault.Items) EXPECT_TRUE(isThing(item.RewardId)) << name;
        }
    }
}
