#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/DailyPass.h"
#include "core/game/TableValues.h"
#include "core/services/ServiceLocator.h"
#include "engine/core/Time.h"
#include "foundation/TimerService.h"
#include "loot/Currencies.h"
#include "save/records/ShopRecords.h"
#include "server/client/MonthCard.h"
#include "tests/game/board/SmallBoard.h"

/// A pass for ten days with 5 gems on each.
struct Pass : SmallBoard {
    void SetUp() override {
        Places::SetPackage("build/package");
        TableValues::Load();
        SmallBoard::SetUp();
        Currencies::Init();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        product.CindleID = "Pass";
        product.NumberOfGems = 5;
        product.SubscriptionDays = 10;
    }
    static int Gems() { return Currencies::GetCurrencyAmount(CurrencyID::Premium); }
    PremiumCurrencyPackDefinition product;
};

TEST_F(Pass, GivesOnceADay) {
    int gems = Gems();
    ASSERT_TRUE(DailyPass::GiveDailyGemPackFromServer(&product));
    DailyPass& pass = *DailyPass::Instance();
    EXPECT_EQ(Gems(), gems + 5);
    EXPECT_FALSE(pass.TryGiveTodaysGems());
    SaveData_Shop saved;
    DailyPass::SavePart(saved);
    DailyPass::LoadPart(saved);
    EXPECT_FALSE(DailyPass::Instance()->TryGiveTodaysGems());
    pass.LastCollectedTime = DateTime::UtcNow().AddDays(-1);
    EXPECT_TRUE(pass.TryGiveTodaysGems());
    EXPECT_EQ(Gems(), gems + 10);
    EXPECT_EQ(pass.DaysLeftToCollect, 8);

    // Another one adds its days, but nothing more today.
    DailyPass::GiveDailyGemPackFromServer(&product);
    EXPECT_EQ(Gems(), gems + 10);
    EXPECT_EQ(pass.DaysLeftToCollect, 18);
    EXPECT_EQ(pass.TotalDaysStartedWith, 20);
    EXPECT_EQ(pass.DaysMissed(), 0);
}

TEST_F(Pass, LosesADayForEachDayWithoutAVisit) {
    struct {
        double daysAway;
        int left;
    } cases[] = {{1.95, 9}, {2.01, 8}, {5.01, 5}, {50, 0}};
    for (const auto& [daysAway, left] : cases) {
        DailyPass pass(product);
        pass.DaysCollected = 1;
        pass.DaysLeftToCollect = 9;
        pass.CreationTime = pass.LastCollectedTime = pass.LastUpdatedTime =
            DateTime::UtcNow().AddDays(-daysAway);
        DailyPass::Instance() = pass;
        SaveData_Shop saved;
        DailyPass::SavePart(saved);
        DailyPass::LoadPart(saved);
        ASSERT_EQ(DailyPass::Instance().has_value(), left > 0) << daysAway;
        if (left == 0) continue;
        EXPECT_EQ(DailyPass::Instance()->DaysLeftToCollect, left) << daysAway;
        EXPECT_EQ(DailyPass::Instance()->DaysMissed(), 9 - left) << daysAway;
        EXPECT_TRUE(DailyPass::Instance()->HasGemsToCollectToday()) << daysAway;
    }
}

TEST_F(Pass, GetsItsDaysBackOnceAClockThatWasAheadIsCorrected) {
    const int64_t today = DateTime::UtcNow().Ticks(), day = 86400 * DateTime::k_ticksPerSecond;
    for (int daysAhead : {5, 400}) {
        frameclock::SetUtcStart(today);
        DailyPass::Instance().reset();
        DailyPass::GiveDailyGemPackFromServer(&product);
        SaveData_Shop saved;
        DailyPass::SavePart(saved);
        for (int i = 0; i < 2; ++i) {  // the player plays twice before noticing it
            frameclock::SetUtcStart(today + daysAhead * day);
            DailyPass::LoadPart(saved);
            if (DailyPass::Instance()) DailyPass::Instance()->TryGiveTodaysGems();
            DailyPass::SavePart(saved);
        }
        frameclock::SetUtcStart(today + day);
        DailyPass::LoadPart(saved);
        ASSERT_TRUE(DailyPass::Instance()) << daysAhead;
        EXPECT_EQ(DailyPass::Instance()->DaysLeftToCollect, daysAhead == 5 ? 8 : 9);
    }
}

TEST_F(Pass, KeepsItsDaysThroughAVisitWithTheClockBehind) {
    const int64_t today = DateTime::UtcNow().Ticks(), day = 86400 * DateTime::k_ticksPerSecond;
    DailyPass::GiveDailyGemPackFromServer(&product);
    SaveData_Shop saved;
    DailyPass::SavePart(saved);
    for (int64_t now : {today + 2 * day, DateTime(1970, 1, 1).Ticks(), today + 3 * day}) {
        frameclock::SetUtcStart(now);
        DailyPass::LoadPart(saved);
        ASSERT_TRUE(DailyPass::Instance());
        DailyPass::SavePart(saved);
    }
    EXPECT_EQ(DailyPass::Instance()->DaysLeftToCollect, 8);

    // The player comes each day, and the clock is wrong on one of them.
    frameclock::SetUtcStart(today);
    DailyPass::Instance().reset();
    DailyPass::GiveDailyGemPackFromServer(&product);
    for (int days : {1, 2, 3, 4, 5, 1, 7}) {
        DailyPass::SavePart(saved);
        frameclock::SetUtcStart(today + days * day);
        DailyPass::LoadPart(saved);
        ASSERT_TRUE(DailyPass::Instance()) << days;
        EXPECT_TRUE(DailyPass::Instance()->TryGiveTodaysGems()) << days;
    }
    EXPECT_EQ(DailyPass::Instance()->DaysMissed(), 0);
}

TEST_F(Pass, OfTheServerCountsCalendarDays) {
    constexpr int64_t k_halfDay = 43200;
    int64_t now = DateTime::UtcNow().ToUnixSeconds();
    MonthCard card{"Card", now - 21 * k_halfDay, now + 39 * k_halfDay, {"2000-01-01"}};
    EXPECT_EQ(DailyPass(card).TotalDaysStartedWith, 31);
    EXPECT_EQ(DailyPass(card).DaysLeftToCollect, 20);
    EXPECT_TRUE(DailyPass(card).HasGemsToCollectToday());
    card.collected.Add(DailyPass::GetTodayForCollected());
    EXPECT_EQ(DailyPass(card).DaysLeftToCollect, 19);
    EXPECT_FALSE(DailyPass(card).HasGemsToCollectToday());
}
