// A player who wins levels through a signpost in the camp, in a game that is killed after any frame. Each
// child process of this test runs the whole game, starting with what the last one left behind. Each win must
// bring its reward exactly once.
#include "level/NecessaryLevelData.h"
#include "tests/KilledGame.h"
#include "tests/game/level/LevelLife.h"

namespace {
constexpr const char *k_signpost = "Shown_Signpost", *k_prize = "Chest_5", *k_level = "Level_1";
constexpr int k_prizes = 2;  // for each win

void PlayUntilIn(const char* level) {
    while (!Game::InLevelOrHome() || LevelLife::Current().ID != level) KilledGame::PlayFrame();
    KilledGame::PlayFrame();
}

void Check() {
    KilledGame::Expect("prizes", k_prizes * NecessaryLevelData::Of(k_level).Stats.m_timesWon,
                       LevelLife::Count(k_prize) + LevelLife::CountInBubbles(k_prize));
}

[[noreturn]] void Play(unsigned seed) {
    std::mt19937 random(seed);
    for (;;) {
        if (Game::InHomeCampArea()) {
            Check();
            KilledGame::Did();
            if (LevelLife::Count(k_signpost) == 0) LevelLife::Put(k_signpost);
            KilledGame::PlayFrame();
            Game::S().m_levelOriginGUID = KilledGame::OnBoard(k_signpost)[0]->Guid();
            Game::LoadLevel(k_level);
            PlayUntilIn(k_level);
        }
        Game::LevelCompleted();
        for (unsigned i = random() % 300; i > 0; --i) KilledGame::PlayFrame();
        LevelLife::Current().BringHomeMenuDone();  // the rest of the victory just takes long
        PlayUntilIn("Level_Home");
    }
}
}  // namespace

/// Run by the next test, in a separate process.
TEST(KilledWinner, DISABLED_Plays) {
    Places::AddOverlay("build/tour");
    KilledGame::EnterCamp();
    RunFrame();
    Play(KilledProcess::Seed());
}

TEST(KilledWinner, GetsTheRewardOnce) {
    KilledGame::KillAfterDeeds("KilledWinner.DISABLED_Plays", 300);
}
