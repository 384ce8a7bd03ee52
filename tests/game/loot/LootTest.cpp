#include <fmt/format.h>

#include "core/app/Context.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/drawing/TextMesh.h"
#include "engine/text/Localization.h"
#include "loot/EggNestChestMap.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootOrb.h"
#include "loot/LootTable.h"
#include "loot/eggbank/ZoEggBankItemDropManager.h"
#include "loot/views/LootInformation.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "rewards/RewardCommands.h"
#include "tests/game/objects/merge/Merging.h"

struct Loot : Merging {
    void SetUp() override {
        Merging::SetUp();
        LootTable::CleanUp();
    }
    static void Table(const char* file, std::vector<std::string> captions,
                      std::vector<std::vector<std::string>> rows) {
        ExcelTable table{captions, {}};
        for (auto& row : rows) {
            row.resize(captions.size());
            table.rows.push_back({int(table.rows.size()) + 2, row});
        }
        Merging::Put(std::string(file) + ".bytes", table.ToBytes());
    }
    static void LoadTables(std::vector<std::vector<std::string>> rows) {
        std::vector<std::string> captions{"Loot Table Name", "Default Item"};
        for (char n : {'1', '2', '3', '4', '5'}) {
            captions.push_back(std::string("Item ") + n);
            captions.push_back(std::string("Chance ") + n);
        }
        Table("_Data_Loot Tables", captions, std::move(rows));
        Table("_Data_Loot Tables - Event", captions, {});
        LootTable::LoadLootTables();
    }
    /// The results of many rolls, in tenths.
    static std::string Rolls(const std::string& name) {
        std::map<std::string, int> counts;
        Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary(name);
        for (int i = 0; i < 4000; ++i) ++counts[table->DropPrefab()];
        std::string text;
        for (auto& [drop, count] : counts) text += drop + " " + std::to_string((count + 200) / 400) + ", ";
        return text;
    }
};

TEST_F(Loot, TablesAreTriedInOrderAndMayReferToEachOther) {
    LoadTables({{"Half", "Seed", "Sprout", "0.5", "Flower", "1"},
                {"Gap", "Seed", "", "", "Flower", "1"},
                {"Half", "Stone"},  // the first one stays
                {"Sub", "Seed", "Half", "1"},
                {"Early", "Seed", "Late", "1"},  // not a table yet: treated as an object
                {"Late", "Sprout"},
                {"Meadow_Chest", "Flower"},
                {"Forest_Chest", "Sprout"}});
    EXPECT_EQ(Rolls("Half"), "Flower 5, Sprout 5, ");
    EXPECT_EQ(Rolls("Gap"), "Seed 10, ");
    EXPECT_EQ(Rolls("Sub"), "Flower 5, Sprout 5, ");
    EXPECT_EQ(Rolls("Early"), "Late 10, ");
    EXPECT_EQ(Rolls("Flower"), "Flower 10, ");  // an object's name

    Play({"##"});
    for (const char* prefix : {"Meadow_", "Forest_"}) {
        level->ID = level->Data.LevelLootPrefix = prefix;
        EXPECT_EQ(Rolls("#LevelLoot_Chest"),
                  prefix == std::string("Meadow_") ? "Flower 10, " : "Sprout 10, ");
    }

    auto looped = LootTable::GetLoot_CreateIfNecessary("Loop");
    looped->m_defaultDrop = LootItemChancePair{"", "Loop"};
    EXPECT_EQ(looped->DropPrefab(), "");
}

TEST_F(Loot, ChestsThatCostGemsDropAsOftenAsTheServerSays) {
    LoadTables({{"Prizes", "Seed", "Flower", "0.2"}});
    Kind("Flower").Categories.Add(CategoryID::DropTest);
    EXPECT_EQ(Rolls("Prizes"), "Flower 2, Seed 8, ");
    Context::PutData("fcsettingsctx", "locked_chest_frequency", 2.0);
    EXPECT_EQ(Rolls("Prizes"), "Flower 4, Seed 6, ");
}

TEST_F(Loot, GroupsGiveOneAllOrEach) {
    struct Case {
        int type;
        int64_t groupChance;
        std::vector<std::string> items;
        std::vector<int> counts;
        std::vector<int64_t> chances;
        std::string first;  // of the roll, in tenths of many rolls; "-" for none
    };
    for (const Case& each : {Case{1, 1000000, {"A", "B"}, {1, 2}, {1000, 3000}, "A:1 2.5, B:2 7.5, "},
                             {1, 1000000, {"A", "B"}, {1, 1}, {0, 0}, "- 10, "},
                             {1, 500000, {"A"}, {1}, {9}, "- 5, A:1 5, "},
                             {2, 1000000, {"A", "B", "A"}, {1, 2, 3}, {0, 0, 0}, "A:4B:2 10, "},
                             {3, 1000000, {"A", "B"}, {1, 1}, {1000000, 0}, "A:1 10, "},
                             {4, 1000000, {"A"}, {1}, {1}, "- 10, "}}) {
        LootAdsDefinition group;
        group.m_Type = each.type;
        group.GroupProb = each.groupChance;
        group.ItemID = each.items;
        group.ItemCnt = each.counts;
        group.ItemProb = each.chances;
        std::map<std::string, int> counts;
        for (int i = 0; i < 16000; ++i) {
            std::string text;
            if (auto drawn = group.Prob())
                for (const auto& item : *drawn) text += item.key + ":" + std::to_string(item.value);
            ++counts[text.empty() ? "-" : text];
        }
        std::string all;
        for (auto& [drawn, count] : counts)
            all += fmt::format("{} {}, ", drawn, float((count + 400) / 800) / 2);
        EXPECT_EQ(all, each.first);
    }

    LootAdsDefinition group;
    group.ItemID = {"A", "B", "C"};
    group.ItemCnt = {1, 1, 1};
    group.ItemProb = {10, 0, 5};
    LootAdsDefinition::LootJackpot jackpot = group.GetJackpot();
    jackpot.Reset();
    std::set<int> dealt{jackpot.GetNext(), jackpot.GetNext()};
    EXPECT_EQ(dealt, (std::set{0, 2}));  // entries without weight never come
    EXPECT_FALSE(jackpot.Prob());
    group.ItemProb = {0, 3'000'000'000, 1};
    jackpot.Reset();
    EXPECT_EQ(jackpot.GetSaveDataObject().Items(), (std::vector{1, 2}));
}

TEST_F(Loot, BundlesKeepTheirOrderAndWhatHasNoRoom) {
    Kind("Flower").DisallowAsPrefabLoot = true;
    Play({"###", "###"});
    auto bundle = Make<LootBundle>();
    bundle->AddLoot("Flower");  // added as an object
    bundle->AddLoot("Seed", 2);
    bundle->AddLoot("Unknown");
    EXPECT_EQ(bundle->Count(), 4);
    EXPECT_EQ(bundle->InstanceLoot.Count(), 1);
    EXPECT_EQ(Count("Flower"), 0);
    EXPECT_EQ(bundle->TryDrop_CheckFreeCells()->PrefabName, "Seed");
    EXPECT_EQ(bundle->TryDropOne_CheckFreeCells("Flower")->PrefabName, "Flower");

    for (int x = 0; x < 3; ++x)
        for (int y = 0; y < 2; ++y) Put("Sprout", x, y);
    EXPECT_FALSE(bundle->TryDrop_CheckFreeCells());
    EXPECT_EQ(bundle->Count(), 2);

    EXPECT_FALSE(bundle->TryDropOne_CheckFreeCells("Unknown"));
    EXPECT_EQ(bundle->Count(), 2) << "objects that can't be created are kept";

    auto restored = Make<LootBundle>(bundle->GetSaveDataObject());
    EXPECT_EQ(restored->GetAllItems().Items(), (std::vector<std::string>{"Seed", "Unknown"}));

    EXPECT_EQ(restored->DropPrefabLoot()->PrefabName, "Seed") << "it doesn't check for free cells";
    EXPECT_FALSE(restored->DropPrefabLoot());
    EXPECT_EQ(restored->Count(), 1);

    Board::Instance()->LevelEggPrefabNames.Add("Seed");
    restored->AddLoot("LEVEL_EGG");
    EXPECT_EQ(restored->GetAllItems().Items(), (std::vector<std::string>{"Unknown", "Seed"}));
}

TEST_F(Loot, AnOrbShowsTheRarestObjectLeftInIt) {
    Merging::Put("Loot_Orb_1_Root.node",
                 R"({"name": "Loot_Orb_1_Root", "DrawnObject": {}, "BoxCollider": {"size": [0.8, 0.8]},
                     "LootOrb": {"textNumber": "Count"}, "children": [{"name": "Count", "TextMesh": {}}]})");
    static const Rarity rare{.Rareness = RarityID::Rare};
    Kind("Flower").Rarity = &rare;
    Kind("Seed").m_baseSellValue = 2;
    Kind("Flower").m_baseSellValue = 50;
    Play({"###", "###"});
    Ref<DrawnObject> orb = LootOrb::Create(List<std::string>{"Seed", "Flower"}, CreateReason::Default);
    RunFrame();
    auto looks = orb->GetComponent<LootOrb>();
    auto number = orb->GetComponentInChildren<TextMesh>();
    EXPECT_EQ(looks->FeaturedRarity(), RarityID::Rare);
    EXPECT_EQ(number->Text(), "2");
    Shared<LootBundle> loot = orb->m_customLootBundle;
    Globals::SwoopDropToFreeMetaCell(loot->TryDropOne_CheckFreeCells("Flower"));
    loot->TriggerChanged();
    EXPECT_EQ(looks->FeaturedRarity(), RarityID::Common);
    EXPECT_EQ(number->Text(), "");
    level->Data.IsAHomeArea = true;
    EXPECT_EQ(orb->SellValue(), 2) << "only what is left is sold";
    orb->DestroyDrawnObject_Immediate(DeathReasonID::Tapped);
    LogCapture log;
    loot->TriggerChanged();
    EXPECT_EQ(log.Text(), "");
}

TEST_F(Loot, AnOrbReturnsTheVeryObjectPutIntoIt) {
    Kind("Seed").NumTaps = {5, 5};
    Play({"####", "####"});
    Ref<DrawnObject> seed = Put("Seed", 1, 1);
    RunFrame();
    seed->m_tapsLeft = 2;
    seed->SetLockMode(true, false);
    uint64_t guid = seed->Guid();
    Ref<DrawnObject> orb = LootOrb::CreateFromInstance(seed);
    seed->DestroyDrawnObject_Immediate(DeathReasonID::ToBubble);
    RunFrame();
    CustomCalls::Register("Fails",
                          [](Ref<DrawnObject>, CallDetails) -> bool { throw InvalidOperation("!"); });
    Kind("Seed").Event_CreatedFunction = {"Fails"};
    EXPECT_THROW(orb->m_customLootBundle->TryDrop_CheckFreeCells(), InvalidOperation);
    Kind("Seed").Event_CreatedFunction = {};  // it is still there
    Ref<DrawnObject> back = orb->m_customLootBundle->TryDrop_CheckFreeCells();
    Globals::SwoopDropToFreeMetaCell(back);
    Wait(1);
    EXPECT_EQ(back->Guid(), guid);
    EXPECT_EQ(back->m_tapsLeft, 2);
    EXPECT_TRUE(back->InLockMode());
    orb->DestroyDrawnObject_Immediate(DeathReasonID::Tapped);
    Wait(1);
    ExpectConsistent();
}

TEST_F(Loot, DropsLandNearTheirSourceOrInAnOrb) {
    Play({"#####", "#####", "#####"});
    Ref<DrawnObject> giver = Put("Flower", 2, 1);
    Ref<DrawnObject> near = LootTable::CreateDropObject("Seed", giver, 1, false, true);
    ASSERT_TRUE(near);
    EXPECT_LE(std::abs(near->Footprint().m_xCellIndexLowerLeft - 2), 1);
    for (const Ref<Cell>& cell : board->AllCells)
        if (!cell->m_occupant) Put("Sprout", cell->m_xIndex, cell->m_yIndex);
    RunFrame();
    EXPECT_FALSE(LootTable::CreateDropObject("Seed", giver, 1, false, false));
    Ref<DrawnObject> orb = LootTable::CreateDropObject("Seed", giver, 1, false, true);
    ASSERT_TRUE(orb);
    EXPECT_EQ(orb->PrefabName, "Loot_Orb_1_Root");
    EXPECT_EQ(orb->m_customLootBundle->GetAllItems().Items(), std::vector<std::string>{"Seed"});
}

TEST_F(Loot, AServersRewardFliesInAsOneBubble) {
    Play({"#####", "#####", "#####"});
    Put("Seed", 2, 1);  // in the middle, as bubbles float above
    Vector2 middle = Board::MapGridToWorld(2.5f, 1.5f);
    Ref<Camera> camera = Node::Create("camera")->AddComponent<Camera>();
    camera->SetMain(true);
    camera->GetNode()->SetPosition({middle.x, middle.y, -10});
    SendItems({{"Seed", 2}, {"Sprout", 1}, {"Seed", 0}});
    RunFrame();
    Ref<DrawnObject> bubble = DrawnObject::GetAllDrawnObjects().Last();
    ASSERT_EQ(bubble->Definition->PrefabName, "Loot_Orb_1_Root");
    EXPECT_EQ(bubble->CustomLootBundle()->Count(), 3);
    EXPECT_GT((Vector2(bubble->GetNode()->Position()) - middle).Length(), 1);
    Wait(4);
    EXPECT_LT((Vector2(bubble->GetNode()->Position()) - middle).Length(), 1);
    ExpectConsistent();
}

/// Things that show their names, and the text around their chances.
struct LootInfo : Loot {
    void SetUp() override {
        Loot::SetUp();
        Localization::SetLanguageCode("en");
        Localization::Import("Script", R"(Term,en
LootDropRates_TapCount,{0} taps
LootDropRates_GuaranteedReward,Always:
LootDropRates_General_Body1,{0} of:
LootDropRates_General_Body2,"{0}, {1} more of:"
LootDropRates_SharedMysteryItemBody,One of:
ObjectLevelLabel_WithNumber_Short,(level {0})
)");
        Localization::Import("Thing", "Term,en\nSeed,Seed\nSprout,Sprout\nFlower,Flower\n");
        for (const char* name : {"Seed", "Sprout", "Flower"})
            Kind(name).m_locKey_Name = std::string("Thing/") + name;
        Kind("Flower").VisibleLevel = 3;
    }
};

TEST_F(LootInfo, ShowsTheChancesOfTaps) {
    LoadTables({{"Half", "Seed", "Sprout", "0.5", "Flower", "0.5"},
                {"Inner", "Seed", "Sprout", "0.5"},
                {"Outer", "Flower", "Inner", "0.5"}});
    OnTapBehaviorDefinition& taps = *(Kind("Seed").TapBehavior = std::make_unique<OnTapBehaviorDefinition>());
    EXPECT_EQ(LootInformation::GetObjectLootInfo(Kind("Seed")), "");
    Kind("Seed").NumTaps = {1, 1};
    taps.CreateOnTap = "Half";
    taps.CreationCount_Range = {1, 1};
    EXPECT_EQ(LootInformation::GetObjectLootInfo(Kind("Seed")),
              "1 of:\n50.0% Sprout\n25.0% Flower (level 3)\n25.0% Seed");

    LootListDefinition list;
    list.Items.Add({"Sprout", 2});
    Kind("Seed").NumTaps = {2, 3};
    taps = {};
    taps.BonusLootList = &list;
    taps.BonusLoot_2 = "Outer";
    taps.BonusLoot_2_Chance = 0.5f;
    taps.BonusLoot_2_CountRange = {1, 2};
    EXPECT_EQ(LootInformation::GetObjectLootInfo(Kind("Seed")),
              "2-3 taps\nAlways:\nSprout (2x)\n0.5, 1-2 more of:\n25.0% Sprout\n25.0% Seed\n"
              "50.0% Flower (level 3)");
}

TEST_F(LootInfo, ShowsTheChancesOfSurprises) {
    ZoEggBankItemDropManager::S().MysteryEggLoots = {{"A", "Sprout", 1, 1, 2}, {"B", "Flower", 3, 1, 1}};
    EXPECT_EQ(LootInformation::GetEggBankMysteryItemLootInfo(),
              "One of:\n25.0% Sprout (1-2x)\n75.0% Flower (level 3) (1x)");
}

TEST_F(Loot, TheTableOfASingleObjectDropsItOnlyIfThereIsRoom) {
    Play({"###"});
    Ptr<LootTable> table = LootTable::GetLoot_CreateIfNecessary("Seed");
    EXPECT_TRUE(table->IsSingetonLoot());
    Ref<DrawnObject> seed = table->TryDrop_CheckFreeCells(CreateReason::Default);
    ASSERT_TRUE(seed);
    Globals::SwoopDropToFreeMetaCell(seed);
    EXPECT_FALSE(table->TryDrop_CheckFreeCells(CreateReason::Default));
}

TEST_F(Loot, GroupsWithoutCountsGiveOneOfEach) {
    Table("_Data_Loot", {"Id", "GroupProb", "Type", "ItemID", "ItemCnt", "ItemProb", "ExType"},
          {{"Counted", "1000000", "2", "Seed,Sprout", "", "", "2"}, {"Bare", "1000000", "2", "Seed"}});
    LootAdsDefinition::S() = {};
    LootAdsDefinition::LoadPredefinedBundlesStep(500).Forget();
    EXPECT_EQ(LootTable::GetLoot_CreateIfNecessary("Counted")->GetAllLoots().Items(),
              (std::vector<std::string>{"Seed", "Sprout"}));
    EXPECT_EQ(LootTable::GetLoot_CreateIfNecessary("Bare")->GetAllLoots().Count(), 0);
}

TEST(PurpleStars, AreMoreLikelyInMoreExpensiveLevels) {
    struct Case {
        int variant, cost;
        float chance;
    };
    for (const Case& each :
         {Case{5, 3, 0.0425f}, {5, 0, 0.014f}, {6, 12, 0.21f}, {2, 9, 0.025f}, {7, 1, 0.05f}})
        EXPECT_EQ(PurpleStarManager::Chance(each.variant, each.cost), each.chance) << each.variant;
}
