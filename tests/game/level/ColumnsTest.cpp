// Columns of the levels' table that none of the game's own levels uses yet.
#include "core/app/Context.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/templates/TreeBuilder.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiButton.h"
#include "level/BringHomeOffers.h"
#include "level/LevelDataManager.h"
#include "level/NecessaryLevelData.h"
#include "level/RecordText.h"
#include "level/UberDictionaryForLevelData.h"
#include "objects/behaviours/CustomCalls.h"
#include "popups/PopupManager.h"
#include "tests/game/level/LevelLife.h"
#include "tests/game/objects/merge/Merging.h"
#include "ui/BouncingArrow.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/LevelExit.h"
#include "worldmap/LocationLevels.h"
#include "worldmap/tips/Component_TomeTipObj.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"

TEST(LevelColumns, DecideALevelsNameAndWhatItUnlocks) {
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

TEST_F(LevelLife, ALevelsTableDecidesWhatCanBeTakenHome) {
    Play();
    Go("Level_1");
    MatchObjectDefinition::Find("Chest_5")->CanTakeHome = true;
    Put("Chest_5");
    Ref<DrawnObject> shape = Put("Chest_5");
    shape->InitAsKeyhole();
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
                EXPECT_NE(offer.object, shape) << "the shape in a keyhole isn't an object";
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

TEST_F(LevelLife, ATomeShowsTheTipOfItsLevel) {
    Play();
    Go("Level_1");
    Current().Data.TomeTipID = TipName("Tip_Challenge_Levels_Shop");
    TreeBuilder builder("sign", [](std::string_view) { return Json(); });
    for (bool hasArrow : {false, true}) {
        Current().Data.ShowArrowOnTomeTip = hasArrow;
        Ref<Node> sign = builder.Build(Json::Parse(R"({"name": "Sign", "children": [{"name": "Arrow"}],
                                                       "Component_TomeTipObj": {"m_bouncingArrow": "Arrow"}})"),
                                       nullptr);
        sign->SetActive(true);
        EXPECT_EQ(sign->Find("Arrow")->IsActiveSelf(), hasArrow);
    }
    Ref<DrawnObject> tome = Put("Chest_5");
    tome->AddComponent<Component_TomeTipObj>();
    EXPECT_FALSE(TomeTip::AnyTutorialShowing());
    EXPECT_TRUE(CustomCalls::Run("CustomCall_TomeTipTapped", tome));
    EXPECT_TRUE(TomeTip::AnyTutorialShowing());
}

TEST_F(LevelLife, ReadingATomeWinsTheLevelAndRemovesIt) {
    Places::AddOverlay("build/tour");
    Play();
    Go("Level_1");
    Localization::Import("Dialogs", "Term,en\nRazi,Razi\nZozi,Zozi\n");
    Ptr<TomeTip> tip = TomeTip::Find("Tip_LandFull");
    tip->Steps.Add(TomeTip::Find("Tip_QuestGiver")->Steps[0]);
    tip->Steps[1].m_locKey_header = "Dialogs/Zozi";
    tip->AutoWin = tip->LockInput = tip->DeleteOnDone = true;
    Current().Data.TomeTipID = TipName("Tip_LandFull");
    Ref<DrawnObject> tome = Put("Shown_Tome");
    RunFrame(false);
    for (bool wasRead : {true, false}) {
        tip->EverViewed = wasRead;
        tome->GetComponent<Component_TomeTipObj>()->UpdateQuestionMarkAndEffectsState();
        EXPECT_EQ(tome->GetNode()->Find("Extras/Mark")->IsActiveSelf(), !wasRead);
    }
    Ref<Node> lock = tome->GetNode()->Find("Lock");
    ASSERT_TRUE(lock->IsActiveSelf()) << "nothing else can be touched";
    EXPECT_EQ(BouncingArrow::Shown(), "TomeTipPointer");

    lock->GetComponent<UiButton>()->Click();
    EXPECT_EQ(BouncingArrow::Shown(), "none");
    auto dialog = NGUI_TomeTipDialog::Instance();
    EXPECT_EQ(dialog->ShownTip(), "Tip_LandFull");
    std::string first = tip->Header();
    dialog->Tapped();
    EXPECT_EQ(tip->PageNumber(), 2);
    EXPECT_NE(tip->Header(), first);
    dialog->PreviousTapped();
    dialog->PreviousTapped();
    EXPECT_EQ(tip->PageNumber(), 1);
    EXPECT_EQ(Current().m_state, LevelStateID::Playing);
    for (int page = 0; page < 2; ++page) dialog->Tapped();
    for (int frame = 0; frame < 60; ++frame) RunFrame(false);
    EXPECT_FALSE(tome);
    EXPECT_EQ(Current().m_state, LevelStateID::Complete);
}

TEST_F(LevelLife, HelpArrowsDisappearWhenTheirButtonIsPressed) {
    using enum HelpArrowTypeID;
    Play();
    struct {
        const char *level, *button;
        HelpArrowTypeID arrow;
    } cases[] = {{"Level_Home", "Goals/Goal1", QuestStar},
                 {"Level_Home", "Right/Ways/Shop", ShopButton},
                 {"Level_Home", "Right/Ways/DragonBook", DragonBook},
                 {"Level_Home", "ToWorldMap", MapButton},
                 {"Level_Start_2", "Goals/ToWin", LevelWinGoal},
                 {"Level_Start_2", "Exit", ExitLevel}};
    for (const auto& each : cases) {
        if (!Game::InLevelOrHome() || Current().ID != each.level) Go(each.level);
        Ref<Node> button = InLevel_UIEventHandler::Instance()->hudContainer->Find(each.button);
        for (Ref<Node> node = button; node; node = node->Parent()) node->SetActive(true);
        BouncingArrow::Disable(LockMode);
        BouncingArrow::Disable(CameraFreeView);
        BouncingArrow::Enable(each.arrow);
        EXPECT_EQ(BouncingArrow::Shown(), EnumText(each.arrow));
        button->GetComponent<UiButton>()->Click();
        EXPECT_EQ(BouncingArrow::Shown(), "none") << EnumText(each.arrow);
        RunFrame(false);
    }
}

TEST_F(LevelLife, DevelopersCanAddLevelsToThoseOfTheTable) {
    Play();
    UberDictionaryForLevelData& levels = LevelDataManager::LevelData();
    const int all = levels.Count();
    LevelData added;
    for (int version : {1, 2}) {
        added.MapVersion = version;
        levels.Add("Tried", added);
        levels.Add("Level_1", added);
    }
    EXPECT_EQ(levels.TryGetValue("Tried")->MapVersion, 1) << "the first one is kept";
    EXPECT_EQ(levels.TryGetValue("Level_1")->LevelID, "Level_1") << "the table has priority";
    EXPECT_FALSE(levels["Tried"]);
    EXPECT_FALSE(levels.TryGetValue("Nowhere"));
    EXPECT_EQ(levels.Count(), all + 2);
    LogCapture log;
    EXPECT_EQ(levels.Values().size(), size_t(all) + 2);
    EXPECT_TRUE(log.Has("不应该使用该函数,应想办法避免遍历所有的关卡"));
}

// ---- Score puzzles ----

TEST_F(LevelLife, InAPuzzleCoinsCantBeTappedAndThereIsNoRestart) {
    Play();
    Go("Level_1");
    Ref<DrawnObject> coin = Put("Magic_Coin_1_Root");
    for (int i = 0; i < 60; ++i) RunFrame(false);
    for (bool isPuzzle : {true, false}) {
        Current().Data.EventType = isPuzzle ? EventTypeID::Type2_ScorePuzzle : EventTypeID::NONE;
        LevelExit::ShowLevelOptions();
        RunFrame(false);
        Ref<Node> options = FindComponent<Component_NGUI_ModalLevelOptions>()->GetNode();
        EXPECT_EQ(options->Find("Ways/Reset")->IsActiveSelf(), !isPuzzle);
        PopupManager::HideCurrent();
        coin->Tapped();
        for (int i = 0; i < 120; ++i) RunFrame(false);
        EXPECT_EQ(bool(coin), isPuzzle);
    }
}

/// Merges give one thing however many are merged, and long chains bring no life.
TEST_F(Merging, APuzzleGivesNoBonusForLargeMergesOrCombos) {
    Kind("Sprout").MatchRecipe = nullptr;  // no chains here
    for (bool isPuzzle : {true, false}) {
        Play({"########", "#######1"});
        level->Data.EventType = isPuzzle ? EventTypeID::Type2_ScorePuzzle : EventTypeID::NONE;
        for (int x = 0; x < 4; ++x) Put("Seed", x, 1);
        Drop(Put("Seed", 7, 1), 4, 1);
        Wait(3);
        EXPECT_EQ(Count("Sprout"), isPuzzle ? 1 : 2);
        Ref<DrawnObject> flower = Put("Flower", 6, 0);
        flower->ChainReactionDepth = 2;
        flower->CreatedByMatch = flower->WasTheMasterMatchOutput = true;
        Wait(2);
        EXPECT_EQ(Count("Loot_Orb_1_Root"), isPuzzle ? 0 : 1);
        Leave();
    }
}

/// In other levels it goes home if there is no room nearby.
TEST_F(Merging, InAPuzzleAThingLandsAsNearAsItCan) {
    Kind("Flower").Draggable = false;
    for (bool isPuzzle : {true, false}) {
        Play({"#########"});
        level->Data.EventType = isPuzzle ? EventTypeID::Type2_ScorePuzzle : EventTypeID::NONE;
        for (int x = 4; x < 9; ++x) Put("Flower", x, 0);
        Ref<DrawnObject> seed = Put("Seed", 0, 0);
        HoldOver(seed, 7, 0);
        seed->Deselect();
        Wait(2);
        EXPECT_EQ(seed->Footprint().m_xCellIndexLowerLeft, isPuzzle ? 3 : 0);
        ExpectConsistent();
        Leave();
    }
}

// ---- Events ----

TEST_F(Merging, LeftoversOfASteamEventBecomeTheirCampVersion) {
    const std::string surprise = "Steam_Event_Surprise_A_10", find = "Steam_Event_Camp_A_10";
    for (const std::string& name : {surprise, find}) {
        Put(name + ".node", R"({"name": ")" + name + R"(", "DrawnObject": {}})");
        auto kind = std::make_unique<MatchObjectDefinition>();
        kind->PrefabName = name;
        MatchObjectDefinition::AddDefinitionToDictionary(std::move(kind));
    }
    Play({"####"});
    Put(surprise, 1, 0);
    Put("Seed", 2, 0);
    RunFrame();
    level->ID = "Level_Home";
    level->LoadComplete_StartPlaying();
    Wait(3);
    EXPECT_EQ(Count(surprise), 0);
    EXPECT_EQ(Count(find), 1);
    EXPECT_EQ(Count("Seed"), 1);
    ExpectConsistent();
}
