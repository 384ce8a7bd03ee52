#include "devtools/ConsoleCommands.h"

#include "core/app/SROptions.h"
#include "devtools/RandomPointInRotatedRect.h"
#include "devtools/TemplateAids.h"
#include "engine/core/Log.h"
#include "engine/picking/Collider.h"
#include "engine/script/Console.h"
#include "level/GoalManager.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "objects/behaviours/CustomCalls.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "tests/base/save/SaveTesting.h"
#include "tests/game/level/LevelLife.h"
#include "tests/game/objects/merge/Merging.h"

TEST(LevelCommands, LevelsCanBeMarkedAsWonAndAreSaved) {
    StartStore();
    Await(ZoSyncManager::Instance()->LoadGameState());
    auto& levels = NecessaryLevelData::S().NecessaryLevelDataDictionary;
    for (int number : {1, 2, 3}) {
        std::string id = "Level_" + std::to_string(number);
        levels.Set(id, {.LevelID = id, .LevelChainNumber = number});
    }
    levels.Set("Level_Home", {.LevelID = "Level_Home"});
    auto stars = [&] {
        std::string text;
        for (const auto& [id, level] : levels)
            text +=
                std::to_string(level.Stats.m_maxStarsAchieved) + (ZoSaveLoad::HasLevelStats(id) ? "s " : " ");
        return text;
    };
    auto run = [](const char* line) { Console::Run(Console::Split(line)); };
    run("SetLevelStar Level_1 3");
    EXPECT_EQ(stars(), "0 0 0 0 ") << "it was never played";
    run("UnlockLevel Level_1 1");
    run("UnlockLevel Level_1 2");
    EXPECT_EQ(stars(), "1s 0 0 0 ");
    run("UnlockUntil 2 3");
    EXPECT_EQ(stars(), "1s 3s 0 0 ") << "the camp can't be won";
    run("SetLevelStar Level_2 2");
    EXPECT_EQ(stars(), "1s 2s 0 0 ");
    EXPECT_EQ(LevelDataManager::S().TotalLevelStarsEarned, 3) << "the screen and the shop use this number";
    EXPECT_EQ(ZoSaveLoad::Load<SaveData_LevelStats>("Level_2_stats")->m_maxStarsAchieved, 2);
    levels.At("Level_Home").Parents = levels.At("Level_3").Parents = {"Level_2"};
    levels.Set("Level_Event", {.LevelID = "Level_Event"});
    levels.Set("Level_Winter", {.LevelID = "Level_Winter", .StartsVisible = true});
    run("WinAllLevels 3");
    EXPECT_EQ(stars(), "1s 2s 3s 0 0 3s ") << "all levels that appear on a map";
    EXPECT_FALSE(ConsoleCommands::Exists()) << "these commands work without the component";
}

TEST(SaveCommands, AProtectedCampCanBeDeletedFromTheDisk) {
    StartStore();
    Await(ZoSyncManager::Instance()->LoadGameState());
    for (const char* command : {"ClearHome", "ResetLevel Level_Home"}) {
        for (const char* file : {"Level_Home", "_ownedMonsters"}) SaveFile(file, 1);
        ASSERT_TRUE(FlushSync()) << command;
        Console::Run(Console::Split(command));
        FlushSync();
        auto rows = RowsOf(DatabasePath());
        EXPECT_FALSE(rows.contains("Level_Home")) << command;
        EXPECT_TRUE(rows.contains("_ownedMonsters")) << command;
    }
}

struct ObjectCommands : Merging {
    void SetUp() override {
        Merging::SetUp();
        Ref<Node> eye = Node::Create("Camera");
        eye->AddComponent<Camera>()->SetMain(true);
        eye->AddComponent<CameraManager>();
        Play({"######", "######"});
    }
    static void Run(const char* line) {
        Console::Run(Console::Split(line));
        RunFrame();
    }
    std::string Counts() {
        std::string text;
        for (const char* name : {"Seed", "Sprout", "Flower"})
            text += std::to_string(DrawnObject::GetObjectCountOfType(&Kind(name))) + " ";
        return text;
    }
};

TEST_F(ObjectCommands, ObjectsCanBeCreatedByNameOrPartOfIt) {
    Kind("Flower").CanSpawnDirectly = false;
    Run("SpawnObjectType Seed");
    Run("SpawnObjectType Flower 2");
    EXPECT_EQ(Counts(), "1 0 0 ");
    Run("SpawnObjectType e 2");  // contained in "Seed" and "Flower"
    EXPECT_EQ(Counts(), "3 0 0 ");
    Run("SpawnFromList Seed,Sprout 1");
    EXPECT_THROW(Run("SpawnFromList Seed,Sprout 1,many"), FormatError);
    EXPECT_EQ(Counts(), "3 0 0 ");
    Run("SpawnFromList Seed,Sprout 1,2");
    EXPECT_EQ(Counts(), "4 2 0 ");
    LogCapture log;
    SROptions::Commands().SpawnFromList_Ex({}, std::vector{1});
    EXPECT_TRUE(log.Has("Either the IDs string array or Counts int array were null."));
    EXPECT_EQ(Counts(), "4 2 0 ");
    Run("RemoveMatchObjectData Seed");
    EXPECT_FALSE(MatchObjectDefinition::Find("Seed"));
    Run("ReAddMatchObjectData Seed");
    EXPECT_TRUE(MatchObjectDefinition::Find("Seed"));
    EXPECT_THROW(Run("SpawnObjectType"), RangeError);
}

TEST_F(ObjectCommands, RandomPointsLieInTheirRotatedRectangle) {
    Ref<Node> node = Node::Create("Points");
    node->SetLocalPosition({10, 20});
    auto shown = node->AddComponent<RandomPointInRotatedRect>();
    shown->size = {8, 0.2f};
    shown->rotationAngle = 90;
    shown->IntervalTime = 0.05f;
    Wait(1);
    EXPECT_EQ(shown->points.Count(), 0);
    shown->Execute = true;
    Wait(1);
    EXPECT_GE(shown->points.Count(), 15);
    for (const Vector3& point : shown->points) {
        EXPECT_NEAR(point.x, 10, 0.11);
        EXPECT_NEAR(point.y, 20, 4.01);
    }
}

TEST_F(ObjectCommands, TemplatesCanContainDevelopersAids) {
    static int taps;
    taps = 0;
    CustomCalls::Register("CountTaps", [](Ref<DrawnObject>, CallDetails) { return ++taps > 0; });
    Kind("Seed").InterceptTapFunc = "CountTaps";
    Ref<DrawnObject> seed = DrawnObject::CreateInFreeCell("Seed", {});
    seed->AddComponent<DebugAutoTapper>()->On = true;
    seed->AddComponent<EditorComponentDisabler>()->m_componentsToDisable = {"BoxCollider"};
    for (int i = 0; i < 5; ++i) RunFrame();
    EXPECT_GE(taps, 3) << "one in each frame";
    EXPECT_FALSE(seed->GetComponent<BoxCollider>());
    EXPECT_FALSE(seed->GetComponent<EditorComponentDisabler>());

    LogCapture log;
    Ref<Node> other = Node::Create("Other");
    other->AddComponent<DebugAutoTapper>();
    other->AddComponent<EditorComponentDisabler>();
    for (int i = 0; i < 2; ++i) RunFrame();
    EXPECT_TRUE(other->Components().empty()) << "they are useless here";
    EXPECT_TRUE(log.Has("needs to be added to an object that has a DrawnObject component"));
    EXPECT_TRUE(log.Has("EditorComponentDisabler had no component to disable."));
}

TEST_F(LevelLife, SpawningAllDragonsPausesGoalsOnlyInThatLevel) {
    Play();
    auto wait = [](int frames) {
        while (frames-- > 0) RunFrame(false);
    };
    Console::Run({"SpawnAllDragons"});
    wait(30);
    PopupManager::GetCurrentDefinition()->ConfirmCallback();
    wait(30);
    EXPECT_EQ(GoalManager::QueryProgressAllowedLock(), -1);
    Go("Level_Outskirts_1");
    wait(240);
    EXPECT_EQ(GoalManager::QueryProgressAllowedLock(), 0);
}
