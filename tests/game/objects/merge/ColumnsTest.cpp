// Columns of objects and merge recipes that none of the game's own objects uses yet.
#include <fmt/ranges.h>

#include "Merging.h"
#include "core/objects/Globals.h"
#include "creatures/Component_ProjectileLauncher.h"
#include "creatures/ProjectileDefinition.h"
#include "data/BeingEnums.h"
#include "engine/audio/SoundClip.h"
#include "level/NecessaryLevelData.h"
#include "loot/LootAdsDefinition.h"
#include "loot/LootListDefinition.h"
#include "loot/LootTable.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/infobar/InfoBarTool.h"
#include "sound/AudioManager.h"

namespace {
using Cells = std::map<std::string, std::string>;

/// Kinds get their values from the cells of their rows.
struct Columns : Merging {
    static void Write(const std::string& table, const Cells& row) {
        ExcelTable written{{}, {{2, {}}}};
        for (const auto& [caption, text] : row) {
            written.captions.push_back(caption);
            written.rows[0].cells.push_back(text);
        }
        Put(table + ".bytes", written.ToBytes());
    }
    static MatchObjectDefinition& Read(const std::string& name, Cells cells) {
        for (const char* plain :
             {"iLvl", "Strength", "Visible Level", "Sort Order", "Dragon Power", "Key - Name",
              "Key - Name - Plural", "Creation Score", "On Selected: Game Tip"})
            cells.emplace(plain, "");
        for (const char* usual : {"Can Drag", "Can Select", "Saves"}) cells.emplace(usual, "x");
        cells["Prefab"] = name;
        Write("Things", cells);
        auto kind = std::make_unique<MatchObjectDefinition>();
        for (const ExcelRow& row : ExcelTextDatabaseLoader(std::vector<std::string>{"Things"}))
            kind->LoadRowBaseData(row);
        MatchObjectDefinition::S().Definitions.Remove(name);
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
        return Kind(name);
    }
    /// From now on it is the only recipe.
    static void ReadRecipe(const Cells& row) {
        for (const char* name : {"Seed", "Sprout", "Flower", "Spark"}) Kind(name).MatchRecipe = nullptr;
        MatchRecipe::CleanUp();
        MatchRecipe::S().isLoaded = false;
        Write(ExcelTextDatabase::ResourcesOf(ExcelTextDatabase::kCombos)[0], row);
        MatchRecipe::LoadRecipes(100).Forget();
        for (const auto& [name, recipe] : MatchRecipe::S().MatchRecipes) Kind(name).MatchRecipe = recipe;
    }
    /// "Flower2 Sprout1".
    static std::string Things() {
        std::string found;
        for (const char* name : {"Flower", "Seed", "Spark", "Sprout"})
            if (int count = Count(name))
                found += (found.empty() ? "" : " ") + std::string(name) + std::to_string(count);
        return found;
    }
};
}  // namespace

TEST_F(Columns, ARecipeDefinesFurtherInputsAndOutputs) {
    struct Case {
        Cells recipe;
        const char *partner, *left;
    };
    for (const Case& each : {
             Case{{}, "Seed", "Sprout1"},
             {{}, "Flower", "Flower2 Seed1"},
             {{{"Additional Input Item", "Flower"}}, "Flower", "Sprout1"},
             {{{"Merge Category", "Bushes"}}, "Flower", "Sprout1"},
             {{{"Merge Category", "Grass"}}, "Flower", "Flower2 Seed1"},
             {{{"Chance of a Chance Drop", "1"}, {"Chance Item 1", "Flower"}, {"Drop Count 1", "2,2"}},
              "Seed",
              "Flower2"},
             {{{"Chance of a Chance Drop", "1"},
               {"Chance Item 1", "Flower"},
               {"Weight 1", "0"},
               {"Chance Item 2", "Spark"},
               {"Also Drop Default Even if Chance Drops", "x"}},
              "Seed",
              "Spark1 Sprout1"},
             {{{"Chance of a Chance Drop", "0"}, {"Chance Item 1", "Flower"}}, "Seed", "Sprout1"},
         }) {
        Cells row{{"Match Input Item", "Seed"}, {"Default Output", "Sprout"}};
        row.insert(each.recipe.begin(), each.recipe.end());
        ReadRecipe(row);
        Read("Flower", {{"Categories", "Bushes"}});
        Play({"######", "######"});
        for (int x : {0, 1}) Put(each.partner, x, 0);
        Drop(Put("Seed", 5, 1), 2, 0);
        Wait(3);
        EXPECT_EQ(Things(), each.left) << testing::PrintToString(each.recipe);
        ExpectConsistent();
        Leave();
    }
}

TEST_F(Columns, TapsCanGiveExtraLootAndUseABubbleOnAFullBoard) {
    auto list = std::make_shared<LootListDefinition>();
    list->Items.Add({"Sprout", 2});
    LootListDefinition::S().Definitions.Set("Always", list);
    ReadRecipe({{"Match Input Item", "Seed"}, {"Default Output", "Sprout"}});
    for (auto [column, cell, isFull, left] :
         {std::tuple("OT: Bonus List", "Always", false, "Flower1 Seed1 Sprout2"),
          {"On Tap: Use Loot Orb TooFull", "x", true, "Flower4"},
          {"On Tap: Use Loot Orb TooFull", "", true, "Flower4"}}) {
        Read("Flower", {{"On Tap: Create", "Seed"}, {"On Tap: Num Taps", "2,2"}, {column, cell}});
        Play({isFull ? "####" : "########"});
        Ref<DrawnObject> flower = Put("Flower", 0, 0);
        for (int x = 1; isFull && x < 4; ++x) Put("Flower", x, 0);
        RunFrame();
        flower->Tapped();
        Wait(2);
        EXPECT_EQ(Things(), left);
        EXPECT_EQ(Count("Loot_Orb_1_Root"), isFull && *cell) << column;
        EXPECT_EQ(flower->m_tapsLeft, isFull && !*cell ? 2 : 1) << column;
        Leave();
    }
}

TEST_F(Columns, DragonsHarvestByThemselvesOnlyWhereItIsAllowed) {
    for (auto [column, isCamp, hasDeadLand, isPicked] : {std::tuple("", true, false, true),
                                                         {"Stop Home Harvest?", true, false, false},
                                                         {"Stop Home Harvest?", false, false, true},
                                                         {"Harvest Requires Dead Land", false, false, false},
                                                         {"Harvest Requires Dead Land", false, true, true}}) {
        Cells cells{{"Harvest Loot", "Seed"}, {"Harvest Seconds", "1"}};
        if (*column) cells[column] = "x";
        Read("Flower", cells);
        Play({hasDeadLand ? "###1" : "####"});
        level->Data.IsAHomeArea = isCamp;
        Ref<DrawnObject> flower = Put("Flower", 0, 0);
        RunFrame();
        EXPECT_EQ(flower->Harvest_IsAvailable(AutonomyLevelID::Autonomous), isPicked) << column;
        EXPECT_TRUE(flower->Harvest_IsAvailable(AutonomyLevelID::UserDirected)) << column;
        Leave();
    }
}

TEST_F(Columns, ALevelsEggMayBeAChestInTheCamp) {
    auto group = std::make_shared<LootAdsDefinition>();
    group->GroupProb = 1000000;
    group->m_Type = 2;
    group->ItemID = {"Spark"};
    group->ItemCnt = {1};
    group->ItemProb = {1};
    LootAdsDefinition::S().Definitions.Set(LootTable::k_LOOT_FOR_HOME_EGG_PROXY_BELOW_MIN_DP, group);
    LootTable::RegisterLootGroup(LootTable::k_LOOT_FOR_HOME_EGG_PROXY_BELOW_MIN_DP);
    Read("Seed", {{"Level Egg Home Proxy", "Sprout"}, {"LEHP_T2", "Flower"}, {"Egg Proxy - Min DP", "10"}});
    Play({"####"});
    board->LevelEggPrefabNames = {"Seed"};
    for (auto [isCamp, power, made] : {std::tuple(false, 1000, "Seed"),
                                       {true, 9, "Spark"},
                                       {true, 10, "Sprout"},
                                       {true, 1000, "Flower Sprout"}}) {
        level->Data.IsAHomeArea = isCamp;
        DrawnObject::Here().TotalDragonPower = power;
        std::set<std::string> kinds;
        for (int i = 0; i < 60; ++i) {
            Ref<DrawnObject> egg = DrawnObject::Create(Globals::k_LEVEL_EGG, {});
            kinds.insert(egg->PrefabName);
            egg->DestroyDrawnObject_Immediate(DeathReasonID::Debug);
        }
        EXPECT_EQ(fmt::format("{}", fmt::join(kinds, " ")), made) << power;
    }
}

TEST_F(Columns, AfterAWinAnObjectOfTheMapIsReplacedByAnother) {
    Merging::Put("House.node", R"({"name": "House", "DrawnObject": {}})");
    auto house = std::make_unique<MatchObjectDefinition>();
    house->PrefabName = "House";
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(house));
    Read("House", {{"Win Proxy", "Flower"}});
    for (int timesWon : {0, 1}) {
        NecessaryLevelData::Of("").Stats.m_timesWon = timesWon;
        Play({"#H##"});
        RunFrame();
        EXPECT_EQ(Count("Flower"), timesWon);
        EXPECT_EQ(Count("House"), 1 - timesWon);
        Leave();
    }
}

TEST_F(Columns, ATapsLootStartsAtTheRootOrWhereTheObjectIsDrawn) {
    ReadRecipe({{"Match Input Item", "Seed"}, {"Default Output", "Sprout"}});
    for (const char* atRoot : {"x", ""}) {
        Read("Seed", {{"On Created by Other Object: Spawn at Root", atRoot}});
        Read("Flower", {{"On Tap: Create", "Seed"}, {"On Tap: Num Taps", "1,1"}});
        Play({"####"});
        Ref<DrawnObject> flower = Put("Flower", 0, 0);
        RunFrame();
        flower->m_localPositionAnimTarget->SetLocalPosition({0, 3, 0});
        flower->Tapped();
        RunFrame();
        Ref<DrawnObject> seed = DrawnObject::Here().DrawnObjectLists[&Kind("Seed")].First();
        EXPECT_NEAR(seed->Y() - flower->Y(), *atRoot ? 0 : 3, 0.5f);
        Leave();
    }
}

TEST_F(Columns, SpawningPlaysTheSoundNamedInTheRow) {
    Merging::Put("AudioPlayer3D.node", R"({"AudioSource": {}, "Component_PlayingAudio": {}})");
    AudioLibrary::AddBundle("SFX_Bundle_Plop", {"plop"});
    Read("Flower", {{"Loot Spawn Nearby", "Seed"},
                    {"Loot Spawn Pulse Time Range", "1,1"},
                    {"Loot Spawn Radius", "3"},
                    {"Loot Spawn SFX", "SFX_Bundle_Plop"}});
    Play({"####"});
    Node::Create("sounds")->AddComponent<AudioManager>();
    Put("Flower", 0, 0);
    for (int i = 0; i < 120 && AudioManager::S().InFrame.IsEmpty(); ++i) RunFrame();
    ASSERT_EQ(AudioManager::S().InFrame.Count(), 1);
    EXPECT_EQ(AudioManager::S().InFrame[0]->Name(), "plop");
}

TEST_F(Columns, AShotHumsUntilItIsFired) {
    Merging::Put("AudioPlayer3D.node", R"({"AudioSource": {}, "Component_PlayingAudio": {}})");
    Merging::Put("Spark.node", R"({"name": "Spark", "DrawnObject": {}, "Component_Projectile": {}})");
    AudioLibrary::AddBundle("SFX_Bundle_Hum", {"hum"});
    Write(ExcelTextDatabase::ResourcesOf(ExcelTextDatabase::kProjectiles)[0],
          {{"Projectile ID", "Bolt"}, {"Prefab", "Spark"}, {"SFX - Loop", "SFX_Bundle_Hum"}});
    ProjectileDefinition::LoadProjectileDefinitions();
    Play({"####"});
    Node::Create("sounds")->AddComponent<AudioManager>();
    Ref<DrawnObject> bolt = DrawnObject::Create("Spark", {}), target = Put("Flower", 3, 0);
    auto shot = bolt->GetComponent<Component_Projectile>();
    shot->Init(ProjectileDefinition::TryGetDef("Bolt"));
    shot->Chambered();
    RunFrame();
    EXPECT_EQ(AudioManager::S().Loops.Count(), 1);
    shot->ShootAt(target);
    RunFrame();
    EXPECT_EQ(AudioManager::S().Loops.Count(), 0);
}

TEST_F(Columns, InAnEventSomeObjectsCanNeitherBeSoldNorThrownAway) {
    for (auto [isWorthless, isKept, inEvent, isOffered] : {std::tuple(true, true, true, false),
                                                           {true, false, true, true},
                                                           {true, true, false, true},
                                                           {false, true, true, true}}) {
        Read("Flower", {{"Sell Value", "5"},
                        {"Event Sell Value", isWorthless ? "0" : "5"},
                        {"Trashable In Event", isKept ? "x" : ""}});
        Play({"####"});
        level->Data.EventType = EventTypeID(inEvent);
        Ref<Node> button = Node::Create("Sell");
        button->AddComponent<ObjectInfoBar_SellBtn>()->ShowFor(Put("Flower", 0, 0));
        EXPECT_EQ(button->IsActiveSelf(), isOffered) << isWorthless << isKept << inEvent;
        Leave();
    }
}

TEST_F(Columns, FilmsReturnTomorrowEvenIfTheClockWasAheadAtTheLastOne) {
    Read("Flower", {{"AdsCount", "1"}});
    Play({"####"});
    Ref<DrawnObject> flower = Put("Flower", 0, 0);
    RunFrame();
    int64_t tomorrow = std::exchange(flower->adsRefreshTime, flower->adsRefreshTime + 9000000);
    Reopen({"####"}, Save());
    EXPECT_EQ(board->GetCell(0, 0)->m_occupant->adsRefreshTime, tomorrow);
}

TEST_F(Columns, OthersOnlySetFlagsAndNumbers) {
    const MatchObjectDefinition& kind = Read("Flower", {{"AdsCount", "3"},
                                                        {"AdsCountBornEmpty", "x"},
                                                        {"Can Steal", "x"},
                                                        {"Can Spawn Directly", "false"},
                                                        {"Float Register 3", "0.25"},
                                                        {"Track Creation in Home Levels", "x"}});
    EXPECT_FALSE(kind.CanSpawnDirectly);
    EXPECT_EQ(kind.FloatRegister3, 0.25f);
    EXPECT_TRUE(kind.TrackCreationInHomeLevels);
    Play({"####"});
    Ref<DrawnObject> flower = Put("Flower", 0, 0);
    RunFrame();
    EXPECT_EQ(flower->adsLeftCount, 0) << "its first films are available tomorrow";
    EXPECT_EQ(DrawnObject::Here().Stealables.IndexOf(flower), 0);
    flower->DestroyDrawnObject();
    EXPECT_TRUE(DrawnObject::Here().Stealables.IsEmpty());
}
