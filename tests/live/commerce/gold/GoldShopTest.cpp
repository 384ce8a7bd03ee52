#include "commerce/gold/GoldShopDefinition.h"

#include "commerce/gold/BoughtGemsPopupDefinition.h"
#include "commerce/gold/FrameData.h"
#include "commerce/gold/RechargeFrame.h"
#include "core/events/GameEvents.h"
#include "core/services/ServiceLocator.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/steam/SteamGift.h"
#include "foundation/TimerService.h"
#include "shop/ShopSaveManager.h"
#include "tests/game/board/SmallBoard.h"
#include "tests/game/level/LevelLife.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

/// Silver for copper, at most three times and once an hour.
struct GoldShop : SmallBoard {
    void SetUp() override {
        SmallBoard::SetUp();
        ServiceLocator::Instance().BootService(ServiceLocator::Of<ITimerService>(Make<TimerService>()));
        Put("_Data_Gold_Shop.bytes",
            ExcelTable{{"Cindle ID", "Save ID", "Cost", "Type", "Currency", "Currency Number", "Limit Number",
                        "CoolDown", "Tag"},
                       {{2, {"Silver", "silver", "5", "1", "2", "10", "3", "3600.9", "1"}},
                        {3, {"Silver", "again", "1", "1", "2", "99", "", "", "1"}},
                        {4, {"", "none", "1", "1", "2", "99", "", "", "1"}},
                        {5, {"Steam", "steam", "1", "1", "2", "1", "", "", "4"}},
                        {6, {"Other", "other", "1", "1", "2", "1", "", "", "16"}}}}
                .ToBytes());
        GoldShopDefinition::LoadDefinitions();
    }
};

TEST_F(GoldShop, KeepsOnlyTheFirstRowOfEachId) {
    const auto& goods = GoldShopDefinition::Definitions();
    ASSERT_EQ(goods.Count(), 3);
    EXPECT_EQ(goods[0]->SaveID, "silver");
    EXPECT_EQ(goods[0]->GoldShopTag, ShopTag::ChaoZhi);
    EXPECT_EQ(goods[1]->GoldShopTag, ShopTag::ZhengQi);
    EXPECT_EQ(goods[2]->GoldShopTag, ShopTag::YouZhi);
}

TEST_F(LevelLife, SomeGoodsAppearOnlyWhenUsefulOrAlreadyDiscovered) {
    Places::AddOverlay("build/tour");
    Play();
    static bool hasStorage = false;
    SteamFeature::All().Set(SteamFeature::OrbMachine, {.hasShown = [] { return false; }});
    SteamFeature::All().Set(SteamFeature::EggStorage, {.hasShown = [] { return hasStorage; }});
    auto forNewcomers = PremiumCurrencyPackDefinition::Find("Shown_Orbs");
    ASSERT_EQ(forNewcomers->BundleItems.size(), 1u);
    EXPECT_EQ(forNewcomers->BundleItems[0].Amount, 2);
    EXPECT_TRUE(forNewcomers->CheckCondition());
    hasStorage = true;
    EXPECT_FALSE(forNewcomers->CheckCondition());

    auto refill = PremiumCurrencyPackDefinition::Find(PremiumCurrencyPackDefinition::k_poolRefill);
    EXPECT_FALSE(refill->CheckCondition()) << "there is no magic pool yet";
    MagicPoolMgr::Instance().UpdateOpened(MagicPoolDefinition::S().MinVezPower);
    EXPECT_TRUE(refill->CheckCondition());

    Ptr<GoldShopDefinition> toy = GoldShopDefinition::Definitions().Last();
    ASSERT_EQ(toy->CindleID, "Shown_Toy");
    EXPECT_FALSE(toy->CanShowInShop());
    Menu_ItemsDiscovered::TryItemDiscovered(MatchObjectDefinition::Find("Chest_5"));
    EXPECT_TRUE(toy->CanShowInShop());
}

TEST_F(GoldShop, GoodsAreRestockedUntilTheirLimitIsReached) {
    FrameData silver(GoldShopDefinition::Definitions()[0]);
    EXPECT_EQ(silver.CostIcon, "currencies/icon_copper");
    EXPECT_EQ(silver.Gives[0].currency, CurrencyID::Sliver);
    EXPECT_FALSE(silver.IsSoldOut());
    for (int left = 2; left >= 0; --left) {
        ShopSaveManager::SavePurchaseTimeStamp_Server("silver");
        EXPECT_EQ(silver.NumLeft(), left);
        EXPECT_NEAR(double(silver.SecondsToWait()), 3600, 2);
        EXPECT_TRUE(silver.IsSoldOut());
        ShopSaveManager::S().BonusShopBuyTime.At("silver") -= 3600;
        EXPECT_EQ(silver.IsSoldOut(), left == 0);
    }
}

TEST_F(GoldShop, DevelopersCanTurnBackTheTimeOfAPurchase) {
    FrameData silver(GoldShopDefinition::Definitions()[0]);
    int told = 0;
    auto listener = Make<Object>();
    GameEventGoldShopDefinition::Listen({listener.Get(), [&](Ptr<GoldShopDefinition>) { ++told; }});
    ShopSaveManager::Debug_ChangeIapTimeStamp("Silver", -3600);
    EXPECT_EQ(told, 0) << "it was never bought";
    ShopSaveManager::SavePurchaseTimeStamp("silver");
    ShopSaveManager::SavePurchaseTimeStamp_Server("silver");
    ShopSaveManager::Debug_ChangeIapTimeStamp("Silver", -3600);
    EXPECT_EQ(told, 1);
    EXPECT_FALSE(silver.IsSoldOut());
    EXPECT_EQ(silver.NumLeft(), 2);
}

TEST_F(GoldShop, TheBonusForAFirstPurchaseIsGivenOnlyOnce) {
    PremiumCurrencyPackDefinition pack;
    pack.SaveID = "purse";
    pack.NumberOfGems = 5;
    pack.FirstDouble = true;
    pack.FirstSilverNumber = 3;
    FrameData ticket(&pack);  // it stays on the page while the player buys
    EXPECT_EQ(std::pair(ticket.FirstDouble(), ticket.FirstSilver()), std::pair(5, 3));
    ShopSaveManager::HardCoinPurchaseMade(pack);
    EXPECT_EQ(std::pair(ticket.FirstDouble(), ticket.FirstSilver()), std::pair(0, 0));
}

TEST_F(LevelLife, ATicketShowsItsDiscount) {
    Play();
    PremiumCurrencyPackDefinition pack;
    auto ticket = FindTemplate("Shop/Recharge_1")->Create()->GetComponent<RechargeFrame_Component>();
    Ref<Node> badge = ticket->GetNode()->Find("Discount");
    for (int percent : {25, 0}) {
        pack.ValueStamp = percent;
        ticket->SetInfo(FrameData(&pack));
        EXPECT_EQ(badge->IsActiveSelf(), percent > 0);
        if (percent > 0) EXPECT_EQ(badge->Find("Label")->GetComponent<UiLabel>()->Text(), "-25%");
    }
}

TEST_F(GoldShop, MachinePacksHaveTheTicketAndNoticeOfTheirMetal) {
    const struct {
        int steam, silver, eggs, bubbles;
        const char *ticket, *notice;
    } cases[] = {
        {0, 20, 0, 0, "Shop/Recharge_2", "ModalDialogBoughtGems"},
        {300, 20, 5, 0, "Shop/Recharge_2_GoldGear", "ModalDialogBoughtGearsGold"},
        {150, 0, 5, 60, "Shop/Recharge_2_SilverGear", "ModalDialogBoughtGearsSilver"},
        {150, 0, 0, 60, "Shop/Recharge_2_CopperGear", "ModalDialogBoughtGearsCopper"},
    };
    for (const auto& each : cases) {
        PremiumCurrencyPackDefinition pack;
        pack.UIColor = 2;
        pack.GoldenGear = each.steam;
        pack.NumberOfSliver = each.silver;
        pack.SilverGear = each.eggs;
        pack.CopperGear = each.bubbles;
        EXPECT_EQ(FrameData(&pack).FramePrefabId, each.ticket);
        EXPECT_EQ(BoughtGemsPopupDefinition::Tell(&pack, false)->PrefabName, each.notice);
    }
}
