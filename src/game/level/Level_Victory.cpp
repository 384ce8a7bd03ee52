// What the player sees after winning a level: its land comes to life, the dragons go home, the stars are
// counted. Then comes the choice of what to take home.
#include <algorithm>

#include "board/fog/Component_FilledWithDeath.h"
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "board/input/InputManager.h"
#include "core/app/Faults.h"
#include "core/game/Game.h"
#include "core/game/TableValues.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/OwnedMonsterManager.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/text/Format.h"
#include "fx/motion/Tween.h"
#include "level/BringHomeMenu.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/LevelUtils.h"
#include "level/challenge/ChallengeDoubled.h"
#include "level/challenge/ChallengeLevelData.h"
#include "level/challenge/ZoChallengeLevelController.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "loot/PickUps.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MasterObjectMover.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "reports/AdjustEvents.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/VictoryScreen.h"

namespace Texts = ScriptLocalization::Script;

namespace {
// Seconds
constexpr float k_pauseBeforeHealDeadLand = 2, k_pauseBetweenHeals = 0.2f, k_unsummonDelay = 1,
                k_pauseBeforeLevelCompleteBanner = 2.5f, k_displayLevelBannerFor = 1.5f,
                k_delayBeforeEachStar = 0.6f, k_pauseBeforeScore = 0.2f, k_tickUpTime = 0.5f,
                k_qualityStampDelay = 0.15f, k_newRecordStampDelay = 0.2f, k_lookAtDoubledReward = 2.5f;
constexpr int k_framesPerTick = 20;

enum class PointsTallyStateID {
    PlayerScoreTickUp,
    PlayerScoreQualityStamp,
    NewHighScoreRecord,
    WaitForContinueTap
};

List<Ref<DrawnObject>> DecayedObjects() {
    List<Ref<DrawnObject>> decayed;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object->IsInAKillableState() && object->Definition->IsDecayObject()) decayed.Add(object);
    return decayed;
}

bool IsTappedBesideButtons() {
    return Game::S().CurrentLevel->ActivePausers.IsEmpty() && !InputManager::NGUI_HasPriority() &&
           InputManager::InputJustPressed(KeyInputID::MainAction);
}

template <class T>
Ref<T> TakeFirst(List<Ref<T>>& list) {
    Ref<T> first = list.First();
    list.RemoveAt(0);
    return first;
}
}  // namespace

struct Level::Victory {
    List<Ref<Cell>> deadCells;
    List<Ref<DrawnObject>> decayedObjects;
    List<Ref<Monster>> monstersToUnSummon;
    int star = 0;
    PointsTallyStateID points = PointsTallyStateID::PlayerScoreTickUp;
    float tickUp = 0;
    int frames = 0;
    WinStampTierID stamp = WinStampTierID::NONE;

    /// If so, the step ends at once, whatever its delay.
    bool HasNothingLeft(LevelCompleteStateID step) const {
        return (step == LevelCompleteStateID::HealDeadLand && deadCells.IsEmpty()) ||
               (step == LevelCompleteStateID::BringDeadThingsToLife && decayedObjects.IsEmpty()) ||
               (step == LevelCompleteStateID::UnSummon && monstersToUnSummon.IsEmpty());
    }
};

void Level::WinAsBefore() {
    CellList cells = Board::Instance()->DeadCells;  // a copy: the list shrinks meanwhile
    for (const Ref<Cell>& cell : cells) cell->TryInstantHeal();
    for (const Shared<Goal>& goal : Data.Goals().ActiveStarGoals) goal->ForceComplete();
    PlayerTime = Data.Stats().m_bestTime;
    SetState(LevelStateID::Complete);
}

void Level::BeginVictory() {
    m_victory = std::make_shared<Victory>();
    LevelComplete = true;
    LevelStatus = 0;
    if (!Data.EverCompleted()) LevelDataManager::SetHighestLevelId(Data.LevelChainNumber);
    if (Board::Instance()->DeadCells.IsEmpty() && DecayedObjects().IsEmpty()) {
        SendDragonsHome();
    } else {
        m_completedState = LevelCompleteStateID::PauseBeforeHealDeadLand;
        m_stateDelay.Set(k_pauseBeforeHealDeadLand);
    }
    // The rest is only for show: if it fails, the win still counts.
    ZoAnalyticsHelper::SendMissonEvent(ID, false);
    AdjustEvents::OnLevelComplete(ID);
    if (ZoChallengeLevelController::Exists()) ZoChallengeLevelController::Instance()->Deactivate();
    if (InLevel_UIEventHandler::Exists()) InLevel_UIEventHandler::Instance()->HideNonLevelWinUI();
    if (MusicManager::Exists()) MusicManager::Instance()->AudioPlayer()->FadeOut(5);
}

/// Things on the board are collected then, so the last rewards must come now.
void Level::SendDragonsHome() {
    for (const Shared<Goal>& goal : Data.Goals().ActiveStarGoals) goal->TryDropDueReward();
    for (const Ref<Monster>& dragon : Monster::S().Monsters)
        if (dragon && dragon->AwayFromHome()) m_victory->monstersToUnSummon.Add(dragon);
    m_completedState = LevelCompleteStateID::UnSummon;
    m_stateDelay.Set(k_unsummonDelay);
    ForceAutoSave();  // keeps what has been won, even if the game ends now
}

void Level::Update_Complete() {
    m_stateDelay.Update(Time::Delta());
    if (m_completedState == LevelCompleteStateID::ReturnToWorldMap) {
        CountWin();
        return Leave();
    }
    if (m_completedState == LevelCompleteStateID::BringHomeMenu) return;
    if (!m_stateDelay.Done() && !m_victory->HasNothingLeft(m_completedState)) return;
    auto goOn = [this](LevelCompleteStateID state, float seconds) {
        m_completedState = state;
        m_stateDelay.Set(seconds);
    };
    Victory& victory = *m_victory;
    switch (m_completedState) {
        case LevelCompleteStateID::PauseBeforeHealDeadLand:
            for (const Ref<Cell>& cell : Board::Instance()->DeadCells) victory.deadCells.Add(cell);
            victory.deadCells = Globals::RandomizedListCopy(victory.deadCells);
            LevelUtils::Stats().noOfTilesHealedByAutomaticallyAtEnd = victory.deadCells.Count();
            return goOn(LevelCompleteStateID::HealDeadLand, k_pauseBetweenHeals);
        case LevelCompleteStateID::HealDeadLand:
            m_stateDelay.Set(k_pauseBetweenHeals);
            if (victory.deadCells.IsEmpty()) {
                victory.decayedObjects = DecayedObjects();
                m_completedState = LevelCompleteStateID::BringDeadThingsToLife;
            } else if (Ref<Cell> cell = TakeFirst(victory.deadCells); cell && cell->DeathComponent()) {
                cell->DeathComponent()->InstantHeal(TableValues::Get().WinDeadTileRestorePointsMult);
            }
            return;
        case LevelCompleteStateID::BringDeadThingsToLife:
            if (victory.decayedObjects.IsEmpty()) return SendDragonsHome();
            m_stateDelay.Set(k_pauseBetweenHeals);
            if (Ref<DrawnObject> object = TakeFirst(victory.decayedObjects);
                object && object->IsInAKillableState() &&
                MasterObjectMover::Instance().ActiveObject() != object)
                if (auto kind = MatchObjectDefinition::Find(
                        object->Definition->TransformOnLevelWinLootTable()->DropPrefab()))
                    object->DestroyAndReplaceWith(kind, false);
            return;
        case LevelCompleteStateID::UnSummon:
            if (victory.monstersToUnSummon.IsEmpty()) {
                PickUpAll();
                return goOn(LevelCompleteStateID::LevelWinBanner, k_pauseBeforeLevelCompleteBanner);
            }
            m_stateDelay.Set(k_unsummonDelay);
            if (Ref<Monster> dragon = TakeFirst(victory.monstersToUnSummon))
                OwnedMonsterManager::UnSummon(dragon);
            return;
        case LevelCompleteStateID::LevelWinBanner:
            Data.PlayLevelCompleteSound();
            if (VictoryScreen::Exists()) VictoryScreen::Instance()->ShowHeadline();
            return goOn(LevelCompleteStateID::PauseBeforeLevelStatsScreen, k_displayLevelBannerFor);
        case LevelCompleteStateID::PauseBeforeLevelStatsScreen:
            if (VictoryScreen::Exists() && Data.Goals().MaxStars() > 0)
                VictoryScreen::Instance()->BeginStars();
            return goOn(LevelCompleteStateID::StarTally, k_delayBeforeEachStar);
        case LevelCompleteStateID::StarTally: {
            int most = Data.Goals().MaxStars(), won = Data.Goals().GetNumStarGoalsComplete();
            int star = victory.star++;
            if (star < most && VictoryScreen::Exists())
                VictoryScreen::Instance()->SlamStar(star, star < won, star + 1 == most);
            if (victory.star < VictoryScreen::k_stars) return m_stateDelay.Set(k_delayBeforeEachStar);
            if (VictoryScreen::Exists())
                VictoryScreen::Instance()->BeginScore(Data.Stats().m_highScore, PlayerTime);
            return goOn(LevelCompleteStateID::PointsTally, k_pauseBeforeScore);
        }
        case LevelCompleteStateID::PointsTally: return Update_Complete_Points();
        default: ReportFault("Unhandled Level Complete State: " + EnumText(m_completedState));
    }
}

void Level::Update_Complete_Points() {
    Victory& victory = *m_victory;
    Ref<VictoryScreen> screen = VictoryScreen::Exists() ? VictoryScreen::Instance() : nullptr;
    auto checkHighScore = [&] {
        bool isRecord = Points > Data.Stats().m_highScore;
        victory.points =
            isRecord ? PointsTallyStateID::NewHighScoreRecord : PointsTallyStateID::WaitForContinueTap;
        m_stateDelay.Set(isRecord ? k_newRecordStampDelay : 0);
    };
    switch (victory.points) {
        case PointsTallyStateID::PlayerScoreTickUp: {
            victory.tickUp = std::min(victory.tickUp + Time::Delta(), k_tickUpTime);
            if (screen) screen->SetScore(int(float(Points) * (victory.tickUp / k_tickUpTime)));
            if (victory.frames++ % k_framesPerTick == 0) AudioManager::Play("SFX_WinScreenTickUps");
            if (victory.tickUp < k_tickUpTime) return;
            if (screen) screen->SetScore(Points);
            victory.stamp = Points >= Data.ScoreTarget_Epic()    ? WinStampTierID::Epic
                            : Points >= Data.ScoreTarget_Great() ? WinStampTierID::Great
                            : Points >= Data.ScoreTarget_Good()  ? WinStampTierID::Good
                                                                 : WinStampTierID::NONE;
            LevelUtils::EndLevel(this, EnumLevelEndStatus::SUCCESS);
            if (victory.stamp == WinStampTierID::NONE) return checkHighScore();
            victory.points = PointsTallyStateID::PlayerScoreQualityStamp;
            return m_stateDelay.Set(k_qualityStampDelay);
        }
        case PointsTallyStateID::PlayerScoreQualityStamp:
            if (screen) screen->Stamp(victory.stamp);
            return checkHighScore();
        case PointsTallyStateID::NewHighScoreRecord:
            if (screen) screen->ShowNewHighScore();
            victory.points = PointsTallyStateID::WaitForContinueTap;
            return;
        case PointsTallyStateID::WaitForContinueTap:
            if (screen) screen->AwaitTap();
            if (screen && !IsTappedBesideButtons()) return;
            if (screen) screen->Hide();
            m_completedState = LevelCompleteStateID::BringHomeMenu;
            ChooseWhatToTakeHome();
    }
}

/// The player gets one in any case, once the win is counted.
Task<> Level::OfferToDoubleReward(ChallengeLevelData stage) {
    AudioManager::Play("SFX_ShowChallengeRewards");
    std::string power = stage.Reward->IsAMonsterDef()
                            ? ToText(stage.Reward->DragonPower) + " " + Texts::DragonPower() + "\n"
                            : "";
    auto offer = Make<ModalConfirmPurchaseDefinition>(
        Format(Texts::Challenge_Won(), stage.Reward->Name()),
        power + Texts::Time_Limit() + " " + TimeSpans::Format(PlayerTime) + "\n" + Texts::Challenge_Double(),
        CurrencyID::Premium, stage.RewardDupeCostGems);
    offer->FocalObject = stage.Reward->PrefabName;
    offer->ShowRaysForFocalObject = true;
    offer->IsUnexpected = true;  // the player may still be clicking to get through the victory
    bool isDoubled = co_await PopupManager::ShowAsync(offer) &&
                     Currencies::CanAfford(CurrencyID::Premium, stage.RewardDupeCostGems);
    if (offer->WasTooDear) co_return OfferToDoubleReward(stage).Forget();  // the player may have got gems
    if (isDoubled) {
        Currencies::Charge(CurrencyID::Premium, stage.RewardDupeCostGems, EnumEconSpendType::DOUBLE_REWARD,
                           {.definition = stage.Reward});
        SaveLoad::AddItemToSavedBringHomeRewards(stage.Reward->PrefabName, BringHomeType::Level,
                                                 CreateReason::Default);
        RewardsSavedToFile = true;  // so that the player isn't asked again
        ZoSaveLoad::SavePlayerData();
        AudioManager::Play("SFX_Challenge_DoubleReward");
        Tween::ShakeCamera(2);
        auto both = Make<ChallengeDoubledDefinition>(stage.Reward->PrefabName);
        PopupManager::Show(both);
        co_await Delay(k_lookAtDoubledReward);
        both->TryClosePanel();
    }
    BringHomeMenuDone();
}

void Level::ChooseWhatToTakeHome() {
    if (auto stage = ChallengeLevelData::Next(Data); stage && stage->Reward && VictoryScreen::Exists()) {
        ZoChallengeLevelController::Report("victory");
        return OfferToDoubleReward(*stage).Forget();
    }
    bool isAnything = Data.HasPickAndChooseRewards() && LevelDataManager::UnlockedRewardsYet();
    if (!isAnything || !Component_NGUI_BringHomeMenu::TryShow()) BringHomeMenuDone();
}
