#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "level/GoalManager.h"
#include "level/LevelGoals.h"
#include "loot/LootAdsDefinition.h"
#include "objects/merge/DiscoveryChain.h"
#include "tests/game/objects/merge/Merging.h"

using G = GameActionTypeID;

namespace {
struct GoalTest : Merging {
    void SetUp() override {
        Merging::SetUp();
        Kind("Seed").Categories.Add(CategoryID::Seeds);
        Ref<Node> eye = Node::Create("Camera");
        eye->AddComponent<Camera>()->SetMain(true);
        eye->AddComponent<CameraManager>();
        GoalManager::Init();
    }
    void Play(bool isCamp, const std::vector<GoalData>& rows) {
        LevelGoals::ForgetAll();
        Merging::Play({"######"});
        level->Data.LevelID = level->ID;
        level->Data.IsAHomeArea = isCamp;
        level->Data.GoalRewardPrefabName = "Flower";
        for (const GoalData& row : rows) Add(row);
        Goals().TryUpdateActiveGoalSetIfChainsExist();
        level->m_state = LevelStateID::Playing;
    }
    void Add(GoalData row) {
        row.LevelID = level->ID;
        Goals().Add(row);
    }
    LevelGoals& Goals() { return level->Data.Goals(); }
    int Done(const std::string& goalID) { return Goals().GetGoal(goalID)->TimesDoneSoFar; }
    /// The active goals, in order.
    std::string Active() {
        std::string text;
        for (const Shared<Goal>& goal : Goals().ActiveStarGoals) text += goal->Data.GoalID + " ";
        return text;
    }
    /// Like the panel of a reached goal.
    void OpenNext() {
        Goals().TryUpdateActiveGoalSetIfChainsExist();
        GoalManager::RefreshActiveGoals();
    }
    static int Flowers() { return DrawnObject::GetObjectCountOfType(&Kind("Flower")); }
    static void Wait(float seconds) {
        for (int frame = 0; frame < int(seconds * 60); ++frame) RunFrame();
    }
};
}  // namespace

TEST_F(GoalTest, AnActionCountsForGoalsOfItsKindOrCategory) {
    Play(false,
         {{.GoalID = "kind", .ObjectiveType = G::Create, .ObjectTargetPrefabName = "Seed", .Count = 9},
          {.GoalID = "category",
           .ObjectiveType = G::Create,
           .ObjectTargetCategory = CategoryID::Seeds,
           .Count = 9},
          {.GoalID = "any", .ObjectiveType = G::Create, .ObjectTargetCategory = CategoryID::ANY, .Count = 9},
          {.GoalID = "other", .ObjectiveType = G::Match, .ObjectTargetPrefabName = "Seed", .Count = 9}});
    auto counts = [&] {
        std::string text;
        for (const char* id : {"kind", "category", "any", "other"}) text += std::to_string(Done(id)) + " ";
        return text;
    };
    Ref<DrawnObject> seed = NewObject(Kind("Seed")), sprout = NewObject(Kind("Sprout"));
    GameActionHandler::RegisterAction(G::Create, seed, 2);
    EXPECT_EQ(counts(), "2 2 2 0 ");
    GameActionHandler::RegisterAction(G::Create, sprout, 1);
    EXPECT_EQ(counts(), "2 2 3 0 ");

    GoalManager::DisableGoalProgression();
    GameActionHandler::RegisterAction(G::Create, seed, 1);
    GoalManager::EnableGoalProgression();
    level->m_state = LevelStateID::Defeat;
    GameActionHandler::RegisterAction(G::Create, seed, 1);
    EXPECT_EQ(counts(), "2 2 3 0 ") << "actions in the meantime don't count";
}

TEST_F(GoalTest, AChainOpensItsNextGoalOnceTheRewardIsThere) {
    Play(true, {{.Chain = GoalChainID::B, .GoalID = "B1", .ObjectiveType = G::KillZomblins},
                {.Chain = GoalChainID::A, .GoalID = "A1", .ObjectiveType = G::KillZomblins, .Count = 2},
                {.Chain = GoalChainID::B, .GoalID = "B2", .ObjectiveType = G::KillZomblins},
                {.Chain = GoalChainID::D, .GoalID = "D1", .ObjectiveType = G::KillZomblins}});
    EXPECT_EQ(Active(), "A1 B1 ");
    EXPECT_EQ(Goals().MaxStars(), 3);
    GoalManager::ZomblinKilled();
    EXPECT_TRUE(Goals().GetGoal("B1")->Complete());
    EXPECT_EQ(Flowers(), 0);
    Shared<Goal> saved = Make<Goal>(GoalData{.GoalID = "B1"});
    saved->InitFromSaveData(Goals().GetGoal("B1")->GetSaveDataObject());
    EXPECT_FALSE(saved->Complete()) << "otherwise the reward would be lost if the game ended now";
    Wait(4);
    EXPECT_EQ(Flowers(), 1);
    EXPECT_EQ(Active(), "A1 B1 ") << "the star stays visible for a while";
    OpenNext();
    EXPECT_EQ(Active(), "A1 B2 ");
    EXPECT_TRUE(Goals().GetGoal("B1")->GetSaveDataObject().m_completed);

    // The player leaves the level before the next two rewards come.
    GoalManager::ZomblinKilled();
    EXPECT_EQ(Goals().GetNumStarGoalsComplete(), 3);
    std::vector<SaveData_Goal> save = Goals().GetSaveDataObject();
    Game::S().CurrentLevel = nullptr;
    Wait(4);
    EXPECT_EQ(Flowers(), 1);
    Game::S().CurrentLevel = level;
    Goals().InitFromSaveData(save);
    Goals().TryUpdateActiveGoalSetIfChainsExist();
    GoalManager::RefreshActiveGoals();
    Wait(4);
    EXPECT_EQ(Flowers(), 3);
    OpenNext();
    EXPECT_EQ(Active(), "");
}

TEST_F(GoalTest, APurpleStarSometimesReplacesANormalOne) {
    Put("Purple_Star_1.node", R"({"name": "Purple_Star_1", "DrawnObject": {}})");
    auto purple = std::make_unique<MatchObjectDefinition>();
    purple->PrefabName = "Purple_Star_1";
    MatchObjectDefinition::AddDefinitionToDictionary(std::move(purple));
    Kind("Flower").Categories.Add(CategoryID::NormalFallenStars);
    Play(false, {{.GoalID = "Star", .ObjectiveType = G::KillZomblins}});
    int stars = 0;
    for (; stars < 300 && Count("Purple_Star_1") == 0; ++stars) {
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects()) object->DestroyDrawnObject();
        RunFrame();
        Goals().GetGoal("Star")->DropReward();
        RunFrame();
        ASSERT_EQ(Flowers() + Count("Purple_Star_1"), 1);
    }
    EXPECT_LT(stars, 300) << "one in twenty is purple";
}

TEST_F(GoalTest, EventsCountAllChainsAtOnce) {
    Play(true, {});
    LevelGoals::ForgetAll();
    level->Data.IsAHomeArea = false;
    level->Data.EventType = EventTypeID::Type1_ResourceCollection;
    for (const char* id : {"B1", "B2"})
        Add({.Chain = GoalChainID::B, .GoalID = id, .ObjectiveType = G::KillZomblins});
    Add({.Chain = GoalChainID::D, .GoalID = "D1", .ObjectiveType = G::KillZomblins});
    Goals().TryUpdateActiveGoalSetIfChainsExist();
    GoalManager::ZomblinKilled();
    EXPECT_TRUE(Goals().GetGoal("D1")->Complete());
    RunFrame();
    EXPECT_EQ(Flowers(), 1) << "it appears immediately";
    EXPECT_FALSE(Goals().GetGoal("B2")->Complete()) << "it isn't active yet";
    Wait(4);
    OpenNext();
    Wait(4);
    EXPECT_TRUE(Goals().GetGoal("B2")->Complete());
    EXPECT_EQ(Flowers(), 3);

    GoalManager::ResetCurrentGoals();
    EXPECT_FALSE(Goals().GetGoal("B1")->Complete());
    EXPECT_TRUE(Goals().GetGoal("D1")->Complete());
}

TEST_F(GoalTest, OwnedObjectsCountOnlyOnLivingLand) {
    Play(false,
         {{.GoalID = "Seeds", .ObjectiveType = G::Have, .ObjectTargetPrefabName = "Seed", .Count = 3}});
    level->Data.LevelCompletionPrefabNeeded = "Flower";
    level->Data.LevelCompletionPrefabCount = 2;
    for (int x : {0, 1}) Kind("Seed").CreateInMetaCell(MetaCell(x, 0, 1, 1));
    RunFrame();
    EXPECT_EQ(Done("Seeds"), 2);
    DrawnObject::Here().DrawnObjectLists[&Kind("Seed")].First()->DestroyDrawnObject();
    board->GetCell(2, 0)->MakeDead(1);
    for (int x : {2, 3}) Kind("Flower").CreateInMetaCell(MetaCell(x, 0, 1, 1));
    Kind("Seed").CreateInMetaCell(MetaCell(4, 0, 1, 1));
    RunFrame();
    EXPECT_EQ(Done("Seeds"), 2);
    level->Update();
    EXPECT_EQ(GoalManager::CountToWin(), 1);
    EXPECT_EQ(level->m_state, LevelStateID::Playing) << "one of the flowers is dead";
    board->GetCell(2, 0)->TryInstantHeal();
    RunFrame();
    level->Update();
    EXPECT_EQ(level->m_state, LevelStateID::Complete);
}

TEST_F(GoalTest, ANewGoalCountsWhatIsAlreadyThere) {
    Play(true, {});
    for (int x : {0, 1}) Kind("Seed").CreateInMetaCell(MetaCell(x, 0, 1, 1));
    RunFrame();
    Add({.Chain = GoalChainID::B,
         .GoalID = "kind",
         .ObjectiveType = G::Have,
         .ObjectTargetPrefabName = "Seed",
         .Count = 3});
    Add({.Chain = GoalChainID::C,
         .GoalID = "category",
         .ObjectiveType = G::Have,
         .ObjectTargetCategory = CategoryID::Seeds,
         .Count = 3});
    OpenNext();
    EXPECT_EQ(Done("kind"), 2);
    EXPECT_EQ(Done("category"), 2);
}

TEST_F(GoalTest, TheWinningObjectScoresItsPointsBeforeTheLevelEnds) {
    Play(false, {{.GoalID = "Points", .ObjectiveType = G::Score, .Count = 15}});
    level->Data.LevelCompletionPrefabNeeded = "Flower";
    Kind("Flower").CreationScore = 15;
    FloatingText::MuteFor(60);  // there is no template for them
    Ref<DrawnObject> flower = Kind("Flower").CreateInMetaCell(MetaCell(0, 0, 1, 1));
    flower->CreatedByMatch = true;
    flower->ChainReactionDepth = 1;
    for (int i = 0; i < 2; ++i) {
        RunFrame();
        level->Update();
    }
    EXPECT_EQ(level->m_state, LevelStateID::Complete);
    EXPECT_TRUE(Goals().GetGoal("Points")->Complete());
}

TEST_F(GoalTest, GoalsThatNeedDeadLandAreReachedOnceThereIsNone) {
    Play(true, {});
    LevelGoals::ForgetAll();
    level->Data.IsAHomeArea = false;
    level->Data.EventType = EventTypeID::Type1_ResourceCollection;
    Add({.Chain = GoalChainID::B, .GoalID = "B1", .ObjectiveType = G::KillZomblins});
    Add({.Chain = GoalChainID::B, .GoalID = "B2", .ObjectiveType = G::HealDeadLandWithMatch, .Count = 6});
    Add({.Chain = GoalChainID::C, .GoalID = "C1", .ObjectiveType = G::MatchOnDeadLand, .Count = 6});
    board->GetCell(2, 0)->MakeDead(1);
    Goals().TryUpdateActiveGoalSetIfChainsExist();
    GoalManager::RefreshActiveGoals();
    EXPECT_FALSE(Goals().GetGoal("C1")->Complete());
    board->GetCell(2, 0)->TryInstantHeal();
    RunFrame();
    EXPECT_TRUE(Goals().GetGoal("C1")->Complete());
    EXPECT_FALSE(Goals().GetGoal("B2")->Complete()) << "it isn't active yet";
    GoalManager::ZomblinKilled();
    Wait(4);
    OpenNext();
    Wait(4);
    EXPECT_TRUE(Goals().GetGoal("B2")->Complete());
    EXPECT_EQ(Flowers(), 3);
}

TEST_F(GoalTest, AReachedGoalStaysSoIfThePlayerLeavesBeforeItsReward) {
    Play(false,
         {{.GoalID = "Seeds", .ObjectiveType = G::Have, .ObjectTargetPrefabName = "Seed", .Count = 2}});
    for (int x : {0, 1}) Kind("Seed").CreateInMetaCell(MetaCell(x, 0, 1, 1));
    RunFrame();
    ASSERT_TRUE(Goals().GetGoal("Seeds")->Complete());
    std::vector<SaveData_Goal> save = Goals().GetSaveDataObject();
    DrawnObject::Here().DrawnObjectLists[&Kind("Seed")].First()->DestroyDrawnObject();
    Goals().InitFromSaveData(save);
    GoalManager::HomeLoaded_RefreshHaveObjectGoals();
    GoalManager::RefreshActiveGoals();
    EXPECT_TRUE(Goals().GetGoal("Seeds")->Complete());
}

TEST_F(GoalTest, MisplacedRowsAreReportedAndIgnored) {
    Play(false, {{.GoalID = "a", .ObjectiveType = G::KillZomblins},
                 {.GoalID = "a", .ObjectiveType = G::KillZomblins},
                 {.Chain = GoalChainID::A, .GoalID = "b", .ObjectiveType = G::KillZomblins},
                 {.GoalID = "c", .ObjectiveType = G::UnlockLevel},
                 {.GoalID = "d", .FogGroup = FogGroupID(1), .ObjectiveType = G::DragonPowerPlus}});
    EXPECT_EQ(Active(), "a a ") << "both goals with the same name are stars";
    EXPECT_EQ(Goals().AllGoalsIDMap.Count(), 4);
    EXPECT_EQ(Goals().UnlockLevelGoals.Count() + Goals().FogGoals.Count() + Goals().plusMapGoals.Count(), 3);

    LogCapture log;
    Goals().AddChainGoal(Make<Goal>(GoalData{.GoalID = "e"}));
    Goals().AddChainGoal(Make<Goal>(GoalData{.LevelID = LevelName("L"), .Chain = GoalChainID::B}));
    EXPECT_TRUE(
        log.Has("the goal does not have a chain set: { Level ID:,Chain:NONE,Goal ID:e,Fog Group:NONE,"));
    EXPECT_TRUE(log.Has("Trying to add a Chain Goal to a non-home level: { Level ID:L,Chain:B,"));
    EXPECT_TRUE(log.Has(",PremiumLoot:,}"));
    EXPECT_TRUE(Goals().ChainGoals.IsEmpty());
}

TEST_F(GoalTest, PricesAboveTheirFloorFallByAShareAndOthersByAStep) {
    auto group = std::make_shared<LootAdsDefinition>();
    *group = {.GroupProb = 1'000'000, .ItemID = {"0.2"}, .ItemCnt = {1}, .m_Type = 2};
    LootAdsDefinition::S().Definitions.Add("Fifth", group);
    auto goal = Make<Goal>(GoalData{.ResourceCost = 100,
                                    .ResourceFloor = 50,
                                    .ScoreCost = 40,
                                    .ScoreFloor = 50,
                                    .ScoreMin = 15,
                                    .PremiumCost = 200,
                                    .PremiumFloor = 10,
                                    .ResourceLoot = "Fifth",
                                    .ScoreLoot = "Fifth",
                                    .PremiumLoot = "None"});
    goal->ReduceCost();
    EXPECT_EQ(goal->m_resourceCost, 80);
    EXPECT_EQ(goal->m_scoreCost, 25);
    EXPECT_EQ(goal->m_premiumCost, 190);
    for (int i = 0; i < 3; ++i) goal->ReduceCost();
    EXPECT_EQ(goal->m_scoreCost, 0);
}

TEST_F(GoalTest, ItsTextNamesTheObjectAndItsLevel) {
    Localization::Import(
        "Script",
        "Term,en\nMake,{#} {NAME}: {Lvl}\nObjectLevelLabel_WithNumber,Level {0}\nSeedName,Button\n");
    Kind("Seed").m_locKey_Name = "Script/SeedName";
    Goal goal({.ObjectTargetPrefabName = "Seed", .Count = 4, .KeyText = "Script/Make"});
    EXPECT_EQ(goal.Text(), "4 Button: Level ?");
    Kind("Seed").VisibleLevel = 2;
    EXPECT_EQ(goal.Text(), "4 Button: Level 2");
}

TEST_F(GoalTest, ItsHelpNamesTheObjectsToMerge) {
    Localization::Import("Script", "Term,en\nHelp,\"Merge {BEFORE}, three by three.\"\nSeeds,Buttons\n");
    Kind("Seed").m_locKey_NamePlural = "Script/Seeds";
    for (int position : {1, 2}) {
        MatchObjectDefinition& kind = Kind(position == 1 ? "Seed" : "Sprout");
        kind.EnglishChainName = "Buttons";
        kind.HasChain = true;
        kind.ChainPosition = position;
        kind.ChainObj = DiscoveryChain::AddToChain(&kind);
    }
    Goal goal({.ObjectTargetPrefabName = "Sprout", .KeyHelp = "Script/Help"});
    EXPECT_EQ(goal.HelpText(), "Merge Buttons, three by three.");
}
