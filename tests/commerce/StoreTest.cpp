#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/ShopSaveManager.h"
#include "core/services/ServiceLocator.h"
#include "data/BinaryTable.h"
#include "foundation/TimerService.h"
#include "tests/board/SmallBoard.h"

using Pack = PremiumCurrencyPackDefinition;

/// A store with a month card, and a purse that is free every 20 hours.
struct Store : SmallBoard {
    void SetUp() override {
        SmallBoard::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        ExcelTable table{
            {"Cindle ID", "Save ID", "Tag", "Gold", "Daily Gold", "Daily Silver", "CoolDown", "Sort Main"},
            {{2, {"Card_B", "Card_B", "0", "99", "5", "10", "", "2"}},
             {3, {"Card_A", "Card_A", "0", "99", "3", "10", "", "1"}},
             {4, {"Test_Purse", "purse", "2", "5", "", "", "72000", ""}},
             {5, {"Test_Purse", "other", "2", "500", "", "", "", ""}}}};
        Put("_Data_Gold.bytes", table.ToBytes());
        Pack::LoadNewDefinitions();
    }
};

TEST_F(Store, AMonthCardGivesItsGemsByTheDay) {
    auto cards = Pack::GetAllNewMonthCard();
    ASSERT_EQ(cards.Count(), 2);
    EXPECT_EQ(cards[0]->CindleID, "Card_A");
    EXPECT_EQ(cards[0]->NumberOfGems, 3);
    EXPECT_TRUE(cards[0]->IsSubscription());
    EXPECT_EQ(Pack::Find("Test_Purse")->NumberOfGems, 5);
    EXPECT_FALSE(Pack::Find("Test_Purse")->IsSubscription());
}

TEST_F(Store, WhatIsFreeOnceInAWhileIsNotGivenTwice) {
    static int delivered;
    delivered = 0;
    Billing::AddDelivery("Test_Purse", [](const std::string&) { ++delivered; });
    auto buy = [] {
        Billing::TryMakePurchase("Test_Purse");
        return delivered;
    };
    EXPECT_EQ(buy(), 1);
    SaveData_Shop saved;
    ShopSaveManager::SavePart(saved);
    ShopSaveManager::LoadPart({});
    EXPECT_EQ(ShopSaveManager::SecondsToWait(*Pack::Find("Test_Purse")), 0);
    ShopSaveManager::LoadPart(saved);
    EXPECT_EQ(buy(), 1);
    ShopSaveManager::S().IapBuyTime.At("purse") -= 72000;
    EXPECT_EQ(buy(), 2);
    EXPECT_EQ(ShopSaveManager::S().ShopBuyCnt.Get("purse"), 2);
}
