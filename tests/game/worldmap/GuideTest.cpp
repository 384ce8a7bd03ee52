#include "core/game/GameSettings.h"
#include "engine/text/Localization.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "sound/MusicManager.h"
#include "tests/base/save/PlayedGame.h"
#include "ui/InLevel_UIEventHandler.h"
#include "worldmap/tips/NGUI_TomeTipDialog.h"
#include "worldmap/tips/TomeTip.h"
#include "worldmap/tips/ZoRaziHud.h"
#include "worldmap/tips/ZoScreenTakeoverAnimation.h"

namespace {
/// The guide accompanies a new player.
struct Guide : PlayedGame {
    void SetUp() override {
        PlayedGame::SetUp();
        ASSERT_EQ(Play(), GameStateID::WorldMap);
        GameSettings::S().isRerarEnabled = true;
    }
    static void Run(int frames) {
        for (int frame = 0; frame < frames; ++frame) RunFrame();
    }
    static void Open(const char* level) {
        Game::LoadLevel(level);
        for (int frame = 0; frame < 300 && !(Game::InLevelOrHome() && Game::S().CurrentLevel->ID == level &&
                                             Game::S().CurrentLevel->LoadComplete);
             ++frame)
            RunFrame();
        Run(60);
    }
    static bool IsShown(const char* partOfGuide) {
        return ZoRaziHud::Exists() && ZoRaziHud::Instance()->GetNode()->Find(partOfGuide)->IsActiveInTree();
    }
};
}  // namespace

TEST_F(Guide, HasTheUsualTipsExceptWhereItsOwnDiffer) {
    for (const auto& [id, tip] : TomeTip::S().tipsRegular) EXPECT_TRUE(TomeTip::Find(id)) << id;
    EXPECT_EQ(TomeTip::Find("Start_Life")->Steps.Count(), 2);
    EXPECT_TRUE(TomeTip::Find("RERAR_Towers"));
    GameSettings::S().isRerarEnabled = false;
    EXPECT_EQ(TomeTip::Find("Start_Life")->Steps.Count(), 1);
    EXPECT_FALSE(TomeTip::Find("RERAR_Towers"));
}

TEST_F(Guide, ShowsTheFirstMergeOnceWhileTheLevelWaits) {
    Open("Level_Start_1");
    auto film = FindComponent<ZoScreenTakeoverAnimation>();
    ASSERT_TRUE(film);
    EXPECT_FALSE(Game::S().CurrentLevel->ShouldSimulateLevel());
    EXPECT_TRUE(InLevel_UIEventHandler::Instance()->objectiveDisc->IsActiveSelf())
        << "the guide isn't there yet";
    EXPECT_FALSE(MusicManager::Instance()->GetCurrentMusicTrack());
    film->OnTutorialConfirmClicked();
    Run(2);
    EXPECT_TRUE(MusicManager::Instance()->GetCurrentMusicTrack());
    EXPECT_FALSE(FindComponent<ZoScreenTakeoverAnimation>());
    EXPECT_TRUE(Game::S().CurrentLevel->ShouldSimulateLevel());
    Open("Level_Start_3");
    Open("Level_Start_1");
    EXPECT_FALSE(FindComponent<ZoScreenTakeoverAnimation>());
}

TEST_F(Guide, ExplainsHowToWinTheLevelAfterEachTip) {
    Open("Level_Start_3");
    EXPECT_FALSE(InLevel_UIEventHandler::Instance()->objectiveDisc->IsActiveSelf());
    for (const char* tip : {"Start_Key", "Tip_InfoBar"}) {
        if (!TomeTip::AnyTutorialShowing()) TomeTip::ShowDialog(tip);
        ASSERT_EQ(NGUI_TomeTipDialog::Instance()->ShownTip(), tip);
        EXPECT_FALSE(IsShown("Goal")) << tip;
        NGUI_TomeTipDialog::Instance()->Tapped();
        EXPECT_TRUE(IsShown("Goal")) << tip;
        Run(5 * 60 + 10);
        EXPECT_FALSE(IsShown("Goal")) << tip;
    }
    Open("Level_Grasslands_1");  // begins without one
    EXPECT_TRUE(IsShown("Goal"));
    for (bool isShown : {false, true}) ZoRaziHud::Instance()->GetNode()->SetActive(isShown);  // a film
    EXPECT_TRUE(IsShown("Goal"));
    Run(5 * 60 + 10);
    EXPECT_FALSE(IsShown("Goal"));
    ZoRaziHud::Instance()->OnTapGoalBubble();
    TomeTip::ShowDialog("Tip_LandFull");
    NGUI_TomeTipDialog::Instance()->Tapped();
    EXPECT_FALSE(IsShown("Goal")) << "the guide has already said it";
}

TEST_F(Guide, TellsPlayersWhoFindNothingToMergeToHealLand) {
    Localization::Import("Dialogs",
                         "Term,en\nRERAR_HereIAm,Here I am!\nStart_Key,Carry it.\nStart_Life,Tap it.\n");
    Open("Level_Start_3");
    NGUI_TomeTipDialog::Instance()->Tapped();  // about the key
    for (const Ref<DrawnObject>& object : List(DrawnObject::GetAllDrawnObjects()))
        if (object->Definition->Matchable() && !object->Definition->TapBehavior)
            object->TrySetToSetToDying(DeathReasonID::CheatUsed);
    Run(45 * 60);
    Ptr<TomeTip> tip = TomeTip::Find(NGUI_TomeTipDialog::Instance()->ShownTip());
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->CurrentStep().Text(), "Tap it.");
}
