#include "board/camera/CameraManager.h"
#include "data/BinaryTable.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "objects/behaviours/Component_Constructible.h"
#include "objects/merge/DrawnObject.h"
#include "shop/BuildMenu.h"
#include "shop/ShopMenu.h"
#include "shop/ShopSaveManager.h"
#include "tests/game/objects/merge/Merging.h"

using Item = ShopMenu_ItemDefinition;

/// A fair that sells seeds, sprouts and flowers.
struct Fair : Merging {
    static inline const std::vector<std::string> k_captions{"Save ID",
                                                            "Prefab",
                                                            "Cost",
                                                            "Cost Increment",
                                                            "Cost Increment Category",
                                                            "Perma-Increment",
                                                            "Perma-Increment Tag",
                                                            "Cost Cap",
                                                            "Slot",
                                                            "Purchase Limit",
                                                            "Stars to Unlock",
                                                            "TabIndex",
                                                            "Tag",
                                                            "Required Discovery",
                                                            "Order"};
    using Cells = std::map<std::string, std::string>;

    void Open(const std::vector<Cells>& rows) {
        ExcelTable table{k_captions, {}};
        for (const Cells& cells : rows) {
            std::vector<std::string> row;
            for (const std::string& caption : k_captions)
                row.push_back(cells.contains(caption) ? cells.at(caption) : caption == "Tag" ? "fair" : "");
            table.rows.push_back({int(table.rows.size()) + 2, row});
        }
        Merging::Put("_Data_Catalog - Shop.bytes", table.ToBytes());
        Play({"#####", "#####"});
        level->Data.ShopTags = {"fair", "unknown"};
        Item::Init_LoadDefinitions().Forget();
        RunFrame();
    }
    static const Item& Row(const std::string& saveId) {
        for (const auto& [tag, rows] : Component_NGUI_ShopMenu::MenuItemDefinitionsPerTag())
            for (const Ptr<const Item>& row : rows)
                if (row->SaveID == saveId) return *row;
        throw InvalidOperation("the fair has no " + saveId);
    }
    static std::string Offered(ShopButtonID tab) {
        std::string ids;
        for (const Ptr<const Item>& row : Component_NGUI_ShopMenu::GetCandidateShopItemDefinitions(tab))
            ids += row->SaveID + " ";
        return ids;
    }
};

TEST_F(Fair, RaisesPricesWithWhatThePlayerOwns) {
    for (auto [name, level] : {std::pair("Seed", 1), {"Sprout", 2}, {"Flower", 3}}) {
        Kind(name).ItemLevel = level;
        Kind(name).Categories.Add(CategoryID::Eggs);
    }
    Cells row{{"Prefab", "Seed"},        {"Cost", "100"},
              {"Cost Increment", "10"},  {"Cost Increment Category", "Eggs"},
              {"Perma-Increment", "50"}, {"Perma-Increment Tag", "egg"}};
    auto capped = [&](const char* id, const char* cap) {
        Cells cells = row;
        cells["Save ID"] = id;
        cells["Cost Cap"] = cap;
        return cells;
    };
    Open({capped("free", ""), capped("capped", "250"), capped("mistaken", "80")});
    EXPECT_EQ(Row("free").GetCurrentCost(), 100);
    for (int i = 0; const char* name : {"Seed", "Sprout", "Flower"}) Put(name, i++, 0);
    RunFrame();
    EXPECT_EQ(Row("free").GetCurrentCost(), 230);  // 1 + 3 + 9
    Row("free").Purchased();
    EXPECT_EQ(Row("free").GetCurrentCost(), 280);
    EXPECT_EQ(Row("capped").GetCurrentCost(), 250);
    EXPECT_EQ(Row("mistaken").GetCurrentCost(), 280);
}

TEST_F(Fair, ReplacesSoldOutGoods) {
    auto row = [](const char* id, const char* slot, const char* order, const char* tab,
                  const char* tag = "fair") {
        return Cells{{"Save ID", id},
                     {"Prefab", id},
                     {"Slot", slot},
                     {"Order", order},
                     {"TabIndex", tab},
                     {"Tag", tag},
                     {"Purchase Limit", slot[0] == '1' ? "2" : ""}};
    };
    Open({row("Seed", "1", "1", "2"), row("Spark", "1", "2", "2", "elsewhere"), row("Flower", "2", "9", "2"),
          row("Sprout", "2", "5", "2"), row("Loot_Orb_1_Root", "", "3", "2"), row("Seed", "", "", "1")});
    EXPECT_EQ(Offered(ShopButtonID::ChestShop), "Loot_Orb_1_Root Seed Sprout ");
    EXPECT_EQ(Offered(ShopButtonID::EggShop), "") << "the second row of an id is ignored";
    Row("Seed").Purchased();
    EXPECT_EQ(Row("Seed").NumLeft(), 1);
    Row("Seed").Purchased();
    EXPECT_EQ(Offered(ShopButtonID::ChestShop), "Loot_Orb_1_Root Sprout Flower ");
}

TEST_F(Fair, UnlocksGoodsForStarsPermanently) {
    Open({{{"Save ID", "Seed"}, {"Prefab", "Seed"}, {"Stars to Unlock", "10"}}});
    const Item& row = Row("Seed");
    int& stars = LevelDataManager::S().TotalLevelStarsEarned;
    stars = 9;
    EXPECT_TRUE(row.Locked());
    stars = 10;
    EXPECT_TRUE(row.ReadyToUnlock());
    EXPECT_FALSE(row.Locked() || row.Unlocked());
    ShopSaveManager::NewUnlockActivated("Seed");
    stars = 0;
    EXPECT_TRUE(row.Unlocked());
    EXPECT_FALSE(row.Locked() || row.ReadyToUnlock());
}

TEST_F(Fair, HidesGoodsUntilTheirDiscoveryIsMade) {
    Open({{{"Save ID", "Seed"}, {"Prefab", "Seed"}, {"Required Discovery", "Flower"}},
          {{"Save ID", "Spark"}, {"Prefab", "Spark"}, {"Required Discovery", "Unknown"}}});
    EXPECT_TRUE(Row("Spark").CanShowInShop()) << "a discovery that doesn't exist can't be required";
    Kind("Flower").m_discoveryState = DiscoveryItemStateID::Undiscovered;
    EXPECT_FALSE(Row("Seed").CanShowInShop());
    Kind("Flower").m_discoveryState = DiscoveryItemStateID::JustDiscoveredAndUnlockable;
    EXPECT_TRUE(Row("Seed").CanShowInShop());
}

TEST_F(Merging, ABoughtHouseIsFinishedInItsTimeOrForItsGems) {
    AddKind("Site");
    Merging::Put("Site.node", R"({"name": "Site", "DrawnObject": {}, "Component_Constructible": {}})");
    Play({"####", "####"});
    Ref<Node> eye = Node::Create("Camera");
    eye->AddComponent<Camera>()->SetMain(true);
    eye->AddComponent<CameraManager>();
    BuildMenu_ItemDefinition house;
    house.ObjectDef = &Kind("Flower");
    house.CurrencyType = CurrencyID::Stone;
    house.BuildSitePrefabName = "Site";
    house.BuildTime_Seconds = 20;
    house.SpeedUpCost = 3;
    auto ticket = Node::Create("Ticket")->AddComponent<Component_NGUI_BuildMenu_Scroll_Item>();
    ticket->SetInfo(&house);
    auto secondsToBuild = [&](bool isSpedUp) {
        ticket->Event_Pressed();
        RunFrame();
        Ref<Component_Constructible> site =
            DrawnObject::Here().DrawnObjectLists[&Kind("Site")].First()->Constructible;
        if (isSpedUp) site->Event_SpeedUpConfirmed();
        int seconds = 0;
        for (int before = Count("Flower"); Count("Flower") == before && seconds < 100; ++seconds) {
            site->AddProgress(1);
            RunFrame();
        }
        return seconds;
    };
    EXPECT_EQ(secondsToBuild(false), 20);
    Currencies::SetCurrencyAmount(CurrencyID::Premium, 10);
    EXPECT_EQ(secondsToBuild(true), 1);
    EXPECT_EQ(Currencies::GetCurrencyAmount(CurrencyID::Premium), 7);
}
