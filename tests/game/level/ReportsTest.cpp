#include "core/game/Game.h"
#include "reports/Track.h"
#include "tests/game/level/LevelLife.h"
#include "worldmap/tips/TomeTip.h"

TEST_F(LevelLife, PlayIsReportedUnlessThePlayerHasOptedOut) {
    static std::string heard;
    heard.clear();
    Play();
    Track::Heard().Add([](std::string report) { heard += report + "\n"; });
    MatchObjectDefinition::Find("Dragon_Grass_1_Root")->TrackCreationInHomeLevels = true;
    Put("Dragon_Grass_1_Root");
    Go("Level_1");
    Current().UpdatePointsCount(70);
    Game::LevelCompleted();
    RunFrame();
    Current().m_completedState = LevelCompleteStateID::ReturnToWorldMap;
    for (int frame = 0; frame < 3000 && Game::InLevelOrHome(); ++frame) RunFrame();
    for (const char* report : {"DragonPowerIncreased Dragon_Grass_1_Root ", "ObjectCreated Level_Home ",
                               "LevelLoadSuccessful Level_1\n", "LevelWin_FirstTime Level_1\n",
                               "LevelWin_Time Level_1 ", "LevelWin_Points Level_1 70\n"})
        EXPECT_NE(heard.find(report), heard.npos) << report << "in:\n" << heard;

    heard.clear();
    TomeTip::ResetAllProgress();
    InnerMetrics::S().MetricsOn = false;
    TomeTip::ResetAllProgress();
    EXPECT_EQ(heard, "ResetTutorial\n");
}
