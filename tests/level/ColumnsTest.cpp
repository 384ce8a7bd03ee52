// Columns of the levels' table that none of the game's own levels fills yet.
#include "core/app/Context.h"
#include "data/FCConsts.h"
#include "engine/text/Localization.h"
#include "level/BringHomeOffers.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "level/RecordText.h"
#include "objects/behaviours/CustomCalls.h"
#include "tests/level/LevelLife.h"
#include "worldmap/LocationLevels.h"
#include "worldmap/tips/Component_TomeTipObj.h"
#include "worldmap/tips/TomeTip.h"

TEST(LevelColumns, NamesAndWaysOfALevel) {
    Localization::Import("Level", "Term,en\nBanner,Level {#}\nOwn,The old mill\n");
    LevelData level;
    level.LevelID = "L";
    level.LevelChainNumber = "7";
    level.KeyBanner = TermName("Level/Banner");
    EXPECT_EQ(level.NameOnMap(), "Level 7");
    level.KeyMapNameOverride = TermName("Level/Own");
    EXPECT_EQ(level.NameOnMap(), "The old mill");
    EXPECT_EQ(level.LevelBanner(), "Level 7");

    level.LevelUnlocks = {LevelName("A")};
    level.LevelUnlocksChallengeAB = {LevelName("B")};
    for (bool isOptional : {false, true}) {
        Context::PutData(FCConsts::SETTINGS__CONTEXT_KEY, FCConsts::AB_TEST_KEY__CHALLENGE_LEVELS_OPTIONAL,
                         isOptional, true);
        EXPECT_EQ(level.LevelUnlockIDs()[0], isOptional ? "B" : "A");
    }
    EXPECT_TRUE(RecordText(level).starts_with("{ Level ID:L,MapVersion:0,LevelChainNumber:7,"));
    EXPECT_TRUE(RecordText(level).find(",Key - Map Name Override:Level/Own,") != std::string::npos);

    NecessaryLevelData& place = NecessaryLevelData::Of("L");
    EXPECT_FALSE(LocationLevels{"L"}.IsSecret());
    place.IsSecret = true;
    EXPECT_TRUE(LocationLevels{"L"}.IsSecret());
}

TEST_F(LevelLife, ALevelThatDoesNotSaveLeavesNoSave) {
    Play();
    Go("Level_1");
    for (bool doesSave : {false, true}) {
        Current().Data.DontSave = !doesSave;
        Put("Chest_5");
        Await(ZoSaveLoad::SavePlayedLevel());
        EXPECT_EQ(CountSaved("Level_1", "Chest_5"), doesSave ? 2 : 0);
    }
}

TEST_F(LevelLife, ItsTableSaysWhatCanBeTakenHome) {
    Play();
    Go("Level_1");
    MatchObjectDefinition::Find("Chest_5")->CanTakeHome = true;
    Put("Chest_5");
    RunFrame(false);
    NecessaryLevelData::Of("Level_Grasslands_3").Stats.m_timesWon = 1;  // gifts come after that level
    LevelData level = Current().Data;
    level.FreeRewardChance2 = ObjectName("Chest_4");
    level.MaxFreeLoot = -1;
    LevelDataManager::S().TotalLevelStarsEarned = 300;  // there is room for all
    auto count = [&] {
        std::pair<int, int> found;  // of the second reward, and of the board's things
        for (int i = 0; i < 200; ++i)
            for (const BringHomeOffer& offer : DrawBringHomeOffers(level)) {
                found.first += offer.kind->PrefabName == "Chest_4";
                found.second += bool(offer.object);
            }
        return found;
    };
    auto [rewards, things] = count();
    EXPECT_GT(rewards, 0);
    EXPECT_GT(things, 0);
    level.FreeRewardChance2.clear();
    level.DisableCreationLoot = true;
    EXPECT_EQ(count(), std::pair(0, 0));
}

TEST_F(LevelLife, ItsTomeTellsTheTipOfTheLevel) {
    Play();
    Go("Level_1");
    Current().Data.TomeTipID = TipName("Tip_Challenge_Levels_Shop");
    Ref<DrawnObject> tome = Put("Chest_5");
    tome->AddComponent<Component_TomeTipObj>();
    EXPECT_FALSE(TomeTip::AnyTutorialShowing());
    EXPECT_TRUE(CustomCalls::Run("CustomCall_TomeTipTapped", tome));
    EXPECT_TRUE(TomeTip::AnyTutorialShowing());
}

TEST_F(LevelLife, OnlyAPuzzlesOwnThingIsTappedThere) {
    Play();
    Go("Level_1");
    Ref<DrawnObject> coin = Put("Magic_Coin_1_Root");
    for (int i = 0; i < 60; ++i) RunFrame(false);
    for (bool isPuzzle : {true, false}) {
        Current().Data.EventType = isPuzzle ? 2 : 0;
        coin->Tapped();
        for (int i = 0; i < 120; ++i) RunFrame(false);
        EXPECT_EQ(bool(coin), isPuzzle);
    }
}
