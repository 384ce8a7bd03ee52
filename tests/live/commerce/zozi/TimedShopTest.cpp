#include "commerce/zozi/TimedShop.h"
#include "core/game/TableValues.h"
#include "data/ExcelTextDatabase.h"
#include "engine/text/Localization.h"
#include "loot/Currencies.h"
#include "loot/views/LootInformation.h"
#include "shop/ShopSaveManager.h"
#include "tests/game/objects/merge/Merging.h"

using Menu = Component_NGUI_TimedShopMenu;

/// Zozi sells seeds for coins, and a surprise for gems.
struct TimedShop : Merging {
    void SetUp() override {
        Places::SetPackage("build/package");
        TableValues::Load();
        Merging::SetUp();
        Currencies::Init();
        SetGoods({{"One", "Seed", "1", "1", "2", "Emblems", "10", "5", ""},
                  {"Two", "Sprout", "2", "1", "1", "Emblems", "0", "0", ""},
                  {"Again", "Seed", "2", "9", "1", "Emblems", "0", "0", ""},
                  {"Hidden", "Spark", "3", "9", "1", "Emblems", "0", "0", "Flower"},
                  {"Surprise", "Flower", "Mystery", "1", "1", "Premium", "5", "0", ""}});
        Play({"####", "####", "####"});
        Ref<Node> eye = Node::Create("Eye");
        eye->AddComponent<Camera>();
        eye->AddComponent<CameraManager>();
    }
    static void SetGoods(std::vector<std::vector<std::string>> cells) {
        std::vector<ExcelTable::Row> rows;
        for (auto& row : cells) rows.push_back({int(rows.size()) + 2, row});
        Put("_Data_TimedShop.bytes",
            ExcelTable{{"Timed Shop ID", "Loot or Prefab ID", "Price Tier", "Weight", "Sale Limit Range",
                        "Currency", "Base Cost", "Cost Increment", "Required Discovery"},
                       rows}
                .ToBytes());
        TimedShopMenu_ItemDefinition::Init_LoadDefinitions();
    }
    static std::string Goods() {
        std::string goods;
        for (const TimedShopOffer& offer : Menu::Offers()) goods += offer.row->TimedShopId + " ";
        return goods;
    }
};

TEST_F(TimedShop, PurchasesCostTheirPriceAndAreLimited) {
    Menu::GenerateItemsForSmartTimedShop();
    TimedShopOffer seeds = Menu::Offers()[0];
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 24);
    EXPECT_TRUE(seeds.TryBuy());
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), 14);
    EXPECT_EQ(seeds.GetCurrentCost(), 15);
    EXPECT_FALSE(seeds.TryBuy());  // one coin short
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 100);
    EXPECT_TRUE(seeds.TryBuy());
    EXPECT_FALSE(seeds.TryBuy());  // there were two
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Emblems), 85);
    RunFrame();
    EXPECT_EQ(Count("Seed"), 2);
}

TEST_F(TimedShop, TheSurpriseUnlocksOnceTheOthersAreSold) {
    Menu::GenerateItemsForSmartTimedShop();
    // Nobody has found a flower yet, so there is nothing of the third kind.
    ASSERT_EQ(Goods(), "One Two Surprise ");
    Currencies::SetCurrencyAmount(CurrencyID::Emblems, 100);
    EXPECT_FALSE(Menu::IsMysteryItemUnlocked());
    for (int i : {0, 0, 1}) EXPECT_TRUE(Menu::Offers()[size_t(i)].TryBuy());
    EXPECT_TRUE(Menu::IsMysteryItemUnlocked());
}

TEST_F(TimedShop, TheSurprisesChancesAreKnown) {
    Localization::SetLanguageCode("en");
    Localization::Import("Script", "Term,en\nLootDropRates_SharedMysteryItemBody,One of:\n");
    Localization::Import("Thing", "Term,en\nFlower,Flower\nSprout,Sprout\n");
    for (const char* name : {"Flower", "Sprout"}) Kind(name).m_locKey_Name = std::string("Thing/") + name;
    SetGoods({{"One", "Seed", "1", "9", "1", "Emblems", "10", "5", ""},
              {"Flowers", "Flower", "Mystery", "3", "1", "Premium", "5", "0", ""},
              {"Sprouts", "Sprout", "Mystery", "1", "1,3", "Premium", "5", "0", ""}});
    EXPECT_EQ(LootInformation::GetZoziMysteryItemLootInfo(),
              "One of:\n75.0% Flower (1x)\n25.0% Sprout (1-3x)");
}

TEST_F(TimedShop, GoodsStayTheSameUntilZoziBringsOthers) {
    Menu::LoadItemsForSmartTimedShopFromSave();  // nothing was saved: the first goods come
    EXPECT_EQ(Goods(), "One Two Surprise ");
    EXPECT_TRUE(Menu::Offers()[1].TryBuy());
    Menu::LoadItemsForSmartTimedShopFromSave();
    EXPECT_TRUE(Menu::Offers()[1].IsSoldOut());

    // Goods that the game no longer knows are left out; the order in the save doesn't matter.
    ShopSaveManager::S().SmartTimedShopEntries = {{"Surprise", "Flower", 1, 0},
                                                  {"Gone", "Seed", 1, 0},
                                                  {"Two", "Unknown", 1, 0},
                                                  {"One", "Spark", 3, 1}};
    Menu::LoadItemsForSmartTimedShopFromSave();
    EXPECT_EQ(Goods(), "One Surprise ");
    EXPECT_EQ(Menu::Offers()[0].object->PrefabName, "Spark");
    EXPECT_EQ(Menu::Offers()[0].NumLeft(), 2);
}
