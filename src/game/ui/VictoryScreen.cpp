#include "ui/VictoryScreen.h"

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "foundation/Timer.h"
#include "fx/motion/Tween.h"
#include "level/Level.h"
#include "level/NecessaryLevelData.h"
#include "popups/Component_NGUI_UITransition.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "ui/ModalDialogPlain.h"

namespace Texts = ScriptLocalization::Script;

void VictoryScreen::Describe(Fields<VictoryScreen>& fields) {
    using T = VictoryScreen;
    fields.Require<&T::Headline_LevelCompleteBanner>();
    fields.Add("WonObject", &T::m_wonObject);
    fields.Add("Best", &T::m_best).Add("GoOn", &T::m_goOn).Add("MakesRoom", &T::m_makesRoom);
    fields.Add<&T::Win_Star_Container>();
    fields.Add<&T::Win_Stars_Empty>().Add<&T::Win_Stars_Full>();
    fields.Require<&T::Win_AllScoreContainer>();
    fields.Add<&T::Win_Label_SpeedBonusMultiplier>();
    fields.Add<&T::Win_Label_Time>().Add<&T::Win_Label_YourScore>();
    fields.Add<&T::Win_Label_HighScore>().Add("StampText", &T::m_stampText);
    fields.Add<&T::Win_PlayerScoreQualityStamp>();
    fields.Add<&T::Win_NewHighScoreStamp>();
}

void VictoryScreen::ShowHeadline() {
    for (const Ref<Node>& part : m_makesRoom) Show(part, false);
    Show(Board::InWorldUIRoot(false), false);  // there is nothing left to wait for
    Headline_LevelCompleteBanner->Show(false);
    if (m_wonObject) m_wonObject->ShowObject(Game::S().CurrentLevel->Data.LevelCompletionPrefabNeeded, true);
    Globals::CreateUIParticles("ParticleRoot_LevelCompleteHeadline", Headline_LevelCompleteBanner->GetNode());
}

void VictoryScreen::BeginStars() {
    for (const Ref<Node>& star : Win_Stars_Empty) Show(star, false);
    for (const Ref<Node>& star : Win_Stars_Full) Show(star, false);
    Show(Win_Star_Container, true);
}

void VictoryScreen::SlamStar(int star, bool isEarned, bool isLast) {
    static constexpr const char* k_sounds[] = {"SFX_StarAppearsOnWinScreen_Star1",
                                               "SFX_StarAppearsOnWinScreen_Star2",
                                               "SFX_StarAppearsOnWinScreen_Star3"};
    size_t place = star == 0 && isLast ? 1 : size_t(star);  // a single one is in the middle
    const auto& stars = isEarned ? Win_Stars_Full : Win_Stars_Empty;
    if (place >= stars.size()) return;
    Show(stars[place], true);
    Tween::PunchScale(stars[place], "SlamStar", 0.8f, 0.35f);
    if (!isEarned) return AudioManager::Play("SFX_EmptyStarAppearsOnWinScreen");
    Tween::ShakeCamera(2);
    Globals::CreateUIParticles("ParticleRoot_StarSlam", stars[place]);
    AudioManager::Play(k_sounds[star]);
    AudioManager::Play("SFX_StarAppearsOnWinScreen_SupplementImpact");
    if (isLast) AudioManager::Play("SFX_GotAllStarsOnWinScreen");
}

void VictoryScreen::BeginScore(int highScore, float seconds) {
    SetText(Win_Label_HighScore, Globals::FormatWithCommas(highScore));
    SetText(Win_Label_SpeedBonusMultiplier, "-");
    SetText(Win_Label_Time, Timer::GetDisplayString(seconds));
    SetScore(0);
    Show(m_best, highScore > 0);
    Show(m_goOn, false);
    Show(Win_PlayerScoreQualityStamp, false);
    Show(Win_NewHighScoreStamp, false);
    Win_AllScoreContainer->Show(false);
}
void VictoryScreen::SetScore(int score) {
    SetText(Win_Label_YourScore, Globals::FormatWithCommas(score));
}

void VictoryScreen::Stamp(WinStampTierID tier) {
    SetText(m_stampText, tier == WinStampTierID::Epic    ? Texts::Win_Stamp_Epic()
                         : tier == WinStampTierID::Great ? Texts::Win_Stamp_Great()
                                                         : Texts::Win_Stamp_Good());
    Show(Win_PlayerScoreQualityStamp, true);
    Tween::PunchScale(Win_PlayerScoreQualityStamp, "Stamp", 0.5f, 0.4f);
    AudioManager::Play(AudioManager::GetClip("SFX_Bundle_WinQualityStamps", BundlePlayTypeID::Sequential));
}
void VictoryScreen::ShowNewHighScore() {
    Show(Win_NewHighScoreStamp, true);
    Tween::PunchScale(Win_NewHighScoreStamp, "Stamp", 0.5f, 0.4f);
    AudioManager::Play("SFX_WinNewHighScore");
}

void VictoryScreen::AwaitTap() {
    Show(m_goOn, true);
}

void VictoryScreen::Hide() {
    Show(m_goOn, false);
    Headline_LevelCompleteBanner->HideWithParams(false);
    Win_AllScoreContainer->HideWithParams(false);
    Show(Win_Star_Container, false);
}
