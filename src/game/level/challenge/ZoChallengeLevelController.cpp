#include "level/challenge/ZoChallengeLevelController.h"

#include <algorithm>
#include <cmath>

#include "core/app/FablecrestAppConfig.h"
#include "core/game/Game.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/motion/TweenComponent.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "fx/motion/Tween.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/challenge/ChallengeLevelData.h"
#include "loot/Currencies.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/merge/DiscoveryChain.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "worldmap/tips/TomeTip.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr float k_timeUp = 0.2f;             // fewer seconds than this count as none
constexpr double k_secondsToFinishMove = 3;  // after the banner that the time is up
constexpr double k_secondsToMerge = 2;       // the longest wait, as plants may never stop throwing out things
constexpr int k_framesToRest = 3;            // a chain may rest for two, and a win is noticed after one
constexpr float k_shareToBuyTime = 0.25f, k_shareToShop = 0.3f, k_shareToHurry = 0.5f;
constexpr float k_shakeAmplitude = 15, k_shakeFrequency = 60;
constexpr Color k_hurry{1, 235 / 255.f, 4 / 255.f, 1}, k_late{1, 0, 0, 1}, k_early{0, 1, 0, 1};

const LevelData& Data() {
    return Game::S().CurrentLevel->Data;
}

bool IsPlayed() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    return level && level->m_state == LevelStateID::Playing;
}

std::string HowMuch(int seconds) {
    int minutes = seconds / 60 % 60;
    if (seconds < 60) return Format(Texts::GetTime_HowMuch(), seconds);
    if (seconds % 60) return Format(Texts::GetTime_HowMuch_MinutesSeconds(), minutes, seconds % 60);
    return Format(seconds == 60 ? Texts::GetTime_HowMuch_JustMinute() : Texts::GetTime_HowMuch_JustMinutes(),
                  minutes);
}
}  // namespace

void ZoChallengeLevelController::Describe(Fields<ZoChallengeLevelController>& fields) {
    using T = ZoChallengeLevelController;
    fields.Add("Timer", &T::m_timer).Add("Clock", &T::m_clock).Add("Plus", &T::m_plus);
    fields.Add("Time", &T::m_time).Add("Countdown", &T::m_countdown).Add("Slider", &T::m_slider);
    fields.Add("Fill", &T::m_fill).Add("TimeUpBanner", &T::m_timeUpBanner);
    fields.Handler<&T::OnTimerClicked>();
}

void ZoChallengeLevelController::Awake() {
    if (m_clock) m_clockPlace = m_clock->LocalPosition();
}

// ---- Its course ----

void ZoChallengeLevelController::Begin() {
    auto stage = ChallengeLevelData::Next(Data());
    if (!stage) return StartLevel();
    totalTimeInSeconds = stage->TimeLimit();
    if (timeLeftInSeconds < 0) timeLeftInSeconds = totalTimeInSeconds;
    levelState = LevelState::Intro;
    ::Show(m_timer, true);
    Report("start");
    auto intro = ModalGeneric1ButtonDefinition::Create(
        Texts::Challenge_Start_Goal(), Texts::Challenge_Start_Make() + " x" +
                                           std::to_string(Data().LevelCompletionPrefabCount) + "\n" +
                                           Texts::Time_Limit() + " " + TimeSpans::Format(timeLeftInSeconds));
    intro->FocalObject = Data().LevelCompletionPrefabNeeded;
    intro->ConfirmButtonLabel = Texts::Challenge_Start_Go();
    ShowIntro(intro).Forget();
}
/// Continues however it is closed.
Task<> ZoChallengeLevelController::ShowIntro(Shared<ModalDialogDefinition> intro) {
    co_await PopupManager::ShowAsync(intro);
    if (GetNode()) StartLevel();
}

void ZoChallengeLevelController::StartLevel() {
    // The tip calls this again when it closes, whenever that is.
    if (!std::exchange(m_hasAskedForTip, true) && Game::S().CurrentLevel->ShowLevelStartTipAndStartMusic())
        return;
    if (levelState == LevelState::Intro && !std::exchange(m_isCountedDown, true)) CountDown().Forget();
}

/// A number that froze while the guide speaks would look like a hang, so wait first.
Task<> ZoChallengeLevelController::CountDown() {
    while (TomeTip::AnyTutorialShowing()) co_await NextFrame(GetDestroyToken());
    ::Show(m_countdown, true);
    for (int count = 3; count > 0; --count) {
        SetText(m_countdown, std::to_string(count) + "!");
        if (Ref<ScaleTween> pop = m_countdown ? m_countdown->GetComponent<ScaleTween>() : nullptr)
            pop->Restart();
        for (float shown = 0; shown < 1; shown += Time::Delta()) {
            co_await NextFrame(GetDestroyToken());
            while (TomeTip::AnyTutorialShowing()) co_await NextFrame(GetDestroyToken());
        }
    }
    ::Show(m_countdown, false);
    if (levelState == LevelState::Intro) levelState = LevelState::Running;
}

void ZoChallengeLevelController::Report(const char* step) {
    if (Exists())
        ZoAnalyticsHelper::SendChallengeFunnelEvent(Data().LevelID, step, Instance()->TimeLeft(),
                                                    FablecrestAppConfig::CHALLENGE_LEVELS_OPTIONAL());
}
void ZoChallengeLevelController::Deactivate() {
    levelState = LevelState::Disabled;
    ::Show(m_timer, false);
}
bool ZoChallengeLevelController::IsRunning() {
    return Exists() && Instance()->levelState != LevelState::Disabled;
}

void ZoChallengeLevelController::Update() {
    const Shared<Level>& level = Game::S().CurrentLevel;
    if (levelState == LevelState::Disabled || !level) return;
    // The guide says that the clock is paused, even if the player goes on while he speaks.
    bool isRunning = level->ShouldSimulateLevel() && !TomeTip::AnyTutorialShowing();
    if (levelState == LevelState::Running || levelState == LevelState::Paused)
        levelState = isRunning ? LevelState::Running : LevelState::Paused;
    if (levelState == LevelState::Running) {
        timeLeftInSeconds = std::max(timeLeftInSeconds - Time::Delta(), 0.f);
        if (timeLeftInSeconds <= totalTimeInSeconds * k_shareToShop &&
            TomeTip::ShowGameTip(GameTipTypeID::Tip_Challenge_Levels_Shop))  // only the first time
            ShowWayToShop().Forget();
        if (timeLeftInSeconds <= 0) {
            levelState = LevelState::Finished;
            TimeUp().Forget();
        } else {
            TryChangeMusic(*level);
        }
    }
    ShowTime();
}

/// After the guide has mentioned it. The clock is paused until the player has seen the shop, or declines.
Task<> ZoChallengeLevelController::ShowWayToShop() {
    do co_await NextFrame(GetDestroyToken());
    while (TomeTip::AnyTutorialShowing());
    auto way = ModalDialogDefinition::Create("ModalChallengeShop");
    way->IsUnexpected = true;  // the player may already be back at work
    PopupManager::Show(way);
}

/// Some levels have a second track for the last seconds.
void ZoChallengeLevelController::TryChangeMusic(Level& level) const {
    const LevelData& data = level.Data;
    if (level.MusicStep > 0 || data.MusicTrackIndex2 < 0 ||
        timeLeftInSeconds > float(data.MusicTrackIndex2PlayTime))
        return;
    level.MusicStep = 1;
    if (MusicManager::Exists()) MusicManager::Instance()->StartTrack();
}

void ZoChallengeLevelController::ShowTime() {
    float share = totalTimeInSeconds > 0 ? std::clamp(timeLeftInSeconds / totalTimeInSeconds, 0.f, 1.f) : 0;
    bool isLate = share < k_shareToBuyTime;
    SetValue(m_slider, share);
    SetColor(m_fill, isLate ? k_late : share < k_shareToHurry ? k_hurry : k_early);
    ::Show(m_plus, isLate);
    float shake = isLate ? k_shakeAmplitude * float(std::sin(k_shakeFrequency * Time::GameTime())) : 0;
    if (m_clock) m_clock->SetLocalPosition(m_clockPlace + Vector3(shake, 0));
    SetText(m_time,
            levelState == LevelState::Paused ? Texts::Paused() : TimeSpans::Format(timeLeftInSeconds));
}

// ---- More time ----

namespace {
/// Whether the player is still dragging something, or the result is on its way.
bool IsMoveUnderWay() {
    using M = MatchStateID;
    auto isMoving = [](const Ref<DrawnObject>& object) {
        M state = object ? object->State() : M::Idle;
        return state == M::SwoopingToCell || state == M::ReservedForMatch || state == M::Matching;
    };
    return MasterObjectMover::Instance().IsDraggingObject() ||
           std::ranges::any_of(DrawnObject::GetAllDrawnObjects().Items(), isMoving);
}
}  // namespace

Task<> ZoChallengeLevelController::TimeUp() {
    if (m_timeUpBanner) m_timeUpBanner->Show(false);
    AudioManager::Play("SFX_Challenge_OutOfTime");
    if (MusicManager::Exists()) MusicManager::Instance()->AudioPlayer()->FadeOut(1);
    co_await Delay(1, GetDestroyToken());
    if (m_timeUpBanner) m_timeUpBanner->Hide();
    // Players may finish their move, as it may win the level, but can't play on by holding something.
    double late = -k_secondsToFinishMove;
    int framesAtRest = 0;
    while (framesAtRest < k_framesToRest) {
        co_await NextFrame(GetDestroyToken());
        if (!Game::IsSimulationPaused()) late += Time::Delta();  // an open window stops the move, too
        if (late >= 0) MasterObjectMover::Instance().Drop();
        framesAtRest = IsMoveUnderWay() && late < k_secondsToMerge ? 0 : framesAtRest + 1;
    }
    if (Game::InAChallengeArea() && Game::S().CurrentLevel->m_state == LevelStateID::Playing)
        AskForMoreTime().Forget();
}

namespace {
constexpr int k_first = 50;  // gems
bool IsCheapByMagic() {
    return MagicPoolMgr::Instance().IsActive(MagicPoolMgr::k_challengeDiscount);
}
}  // namespace
int ZoChallengeLevelController::GetTimeBoostCost() const {
    int cost = S().hasReceivedFreeTimeBoost ? k_first << std::clamp(numPurchasesMade, 0, 2) : 0;
    return IsCheapByMagic() ? cost / 2 : cost;
}
float ZoChallengeLevelController::GetTimeAwarded() const {
    return Data().ChallengeSecsInc * (IsCheapByMagic() ? 2 : 1);
}
void ZoChallengeLevelController::AwardMoreTime(float seconds) {
    timeLeftInSeconds += seconds;
    levelState = LevelState::Running;
}

void ZoChallengeLevelController::OnTimerClicked() {
    if (m_plus && m_plus->IsActiveSelf()) OpenBuyTime();
}
void ZoChallengeLevelController::OpenBuyTime() {
    // Once the time is up, the question appears by itself.
    if (levelState != LevelState::Finished) AskForMoreTime().Forget();
}

namespace {
/// Whether one more thing of the tier below would be enough.
bool IsAlmostWon() {
    Ptr<MatchObjectDefinition> wanted = MatchObjectDefinition::Find(Data().LevelCompletionPrefabNeeded);
    if (!wanted) return false;
    int missing = Data().LevelCompletionPrefabCount - GoalManager::CountToWin();
    auto below = DiscoveryChain::GetChainSiblingAtIndex(wanted, wanted->ChainPosition - 1);
    return missing * 3 - (below ? DrawnObject::GetObjectCountOfType(below) : 0) <= 1;
}
}  // namespace

/// Players without time who don't buy any have lost this try.
Task<> ZoChallengeLevelController::AskForMoreTime() {
    Report("add_time");
    int cost = GetTimeBoostCost();
    float seconds = GetTimeAwarded();  // offered even if the magic ends before the answer
    bool isUp = timeLeftInSeconds < k_timeUp;
    auto question = Make<ModalConfirmPurchaseDefinition>(
        isUp ? Texts::Challenge_TimeUp() : ScriptLocalization::Get("Misc/Challenge_MoreTime"),
        IsAlmostWon() ? Texts::GetTime_GetMoreBody() : Texts::GetTime_Want(), CurrencyID::Premium, cost,
        isUp ? "ModalChallengeTimeUp" : "ModalChallengeTime");
    question->IsUnexpected = isUp;
    question->ConfirmButtonLabel = HowMuch(int(seconds));
    question->FullPrice = cost == 0 ? k_first : IsCheapByMagic() ? cost * 2 : cost;
    question->ConfirmButtonStyle = cost > 0 ? ButtonStyle::OrangeButton : ButtonStyle::BlueButton;
    bool isBought = co_await PopupManager::ShowAsync(question);
    if (!GetNode() || !IsPlayed()) co_return;
    if (!isBought || !Currencies::CanAfford(CurrencyID::Premium, cost)) {
        if (!isUp) co_return;
        if (question->WasTooDear) co_return AskForMoreTime().Forget();  // the player may get gems and return
        // Giving up is the red answer; just closing this means not giving up.
        auto whether = ModalGeneric2ButtonDefinition::Create(ScriptLocalization::Get("Misc/Challenge_Leave"),
                                                             Texts::Dialog_ResetLevel_Body(),
                                                             ScriptLocalization::Get("Misc/Challenge_GoOn"));
        whether->DeclineButtonLabel = ScriptLocalization::Get("Misc/Challenge_GiveUp");
        bool isSure = (co_await PopupManager::ShowAsyncThird(whether)) == false;
        if (!GetNode() || !IsPlayed()) co_return;
        if (!isSure) co_return AskForMoreTime().Forget();
        co_return Game::S().CurrentLevel->SetState(LevelStateID::Resetting);
    }
    if (std::exchange(S().hasReceivedFreeTimeBoost, true)) ++numPurchasesMade;
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::BUY_TIME);
    AwardMoreTime(seconds);
    AudioManager::Play("SFX_Challenge_TimeAdded");
    if (MusicManager::Exists()) MusicManager::Instance()->TryStartOrContinueTrack();
    ++Data().Stats().m_timesExitedWithoutEnd;
    ZoSaveLoad::SavePlayerData();  // together with the level
}

// ---- With the level's save ----

void ZoChallengeLevelController::SavePart(SaveData_Level& save) const {
    save.m_timeRemaining = timeLeftInSeconds;
    save.m_numTimePurchases = numPurchasesMade;
}
void ZoChallengeLevelController::LoadPart(const SaveData_Level& save) {
    timeLeftInSeconds = save.m_timeRemaining;
    numPurchasesMade = save.m_numTimePurchases;
}
