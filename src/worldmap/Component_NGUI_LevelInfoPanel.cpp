#include "worldmap/Component_NGUI_LevelInfoPanel.h"

#include <algorithm>

#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/ConfigMgr.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "foundation/Timer.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "loot/Currencies.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelStatsRecord.h"
#include "save/records/ProgressRecords.h"
#include "text/ScriptLocalization.h"
#include "ui/GuiManager.h"
#include "ui/popups/Component_NGUI_UITransition.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapManager.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr int k_costToReset = 1;

const LevelData& DataOf(const std::string& levelId) {
    const LevelData* level = ConfigMgr::Instance()->GetLevels().Get(levelId);
    if (!level) throw InvalidOperation("there is no level " + levelId);
    return *level;
}
}  // namespace

void Component_NGUI_LevelInfoPanel::Describe(Fields<Component_NGUI_LevelInfoPanel>& fields) {
    using T = Component_NGUI_LevelInfoPanel;
    fields.Add("Transitioner", &T::Transitioner)
        .Add("CameraScreenOffsetWidthMarker", &T::CameraScreenOffsetWidthMarker);
    fields.Add("Label_LevelName", &T::Label_LevelName).Add("Label_CampName", &T::Label_CampName);
    fields.Add("Label_BestTime", &T::Label_BestTime).Add("Label_HighScore", &T::Label_HighScore);
    fields.Add("Label_PlayButtonText", &T::Label_PlayButtonText)
        .Add("Label_PlayButtonText_NoEnergyRing", &T::Label_PlayButtonText_NoEnergyRing);
    fields.Add("Label_EnergyCost", &T::Label_EnergyCost).Add("EnergySpriteObj", &T::EnergySpriteObj);
    fields.Add("ResetBtn", &T::ResetBtn);
    fields.Handler("PlayLevelButtonClicked", &T::PlayLevelButtonClicked);
    fields.Handler("ResetLevelSaveFile", &T::ResetLevelSaveFile).Handler("Close", &T::Close);
}

void Component_NGUI_LevelInfoPanel::ShowForLevel(const std::string& levelId, int cost) {
    m_currentLevelID = levelId;
    additionalCost = cost;
    if (!Game::InLevelOrHome()) m_currentLocation = WorldMapManager::GetLocationForLevelID(levelId);
    UpdateLevelInfo();
    Transitioner->Show(false);
}
void Component_NGUI_LevelInfoPanel::Close() {
    Transitioner->Hide();
}

std::string Component_NGUI_LevelInfoPanel::GetCurrentLevelID() const {
    return GetNode()->IsActiveInTree() ? m_currentLevelID : "";
}
bool Component_NGUI_LevelInfoPanel::IsShowingFor(const std::string& levelId) const {
    return m_currentLevelID == levelId && Transitioner && Transitioner->IsShowing();
}

void Component_NGUI_LevelInfoPanel::UpdateLevelInfo() {
    const LevelData& level = DataOf(m_currentLevelID);
    Show(Label_LevelName, level.IsALevel());
    Show(Label_CampName, !level.IsALevel());
    SetText(level.IsALevel() ? Label_LevelName : Label_CampName, level.NameOnMap());

    const SaveData_LevelStats& stats = level.Stats();
    SaveData_HomeStats home = level.IsAHomeArea ? ZoSaveLoad::LoadHomeStats() : SaveData_HomeStats();
    std::string none = " - ";
    SetText(Label_BestTime, level.IsAHomeArea        ? std::to_string(home.m_dragonPower)
                            : level.EverCompleted() ? Timer::GetDisplayString(stats.m_bestTime)
                                                    : none);
    SetText(Label_HighScore, level.IsAHomeArea        ? Globals::FormatWithCommas(home.m_runningScore)
                             : level.EverCompleted() ? Globals::FormatWithCommas(stats.m_highScore)
                                                     : none);

    bool isFree = level.EnergyCost() < 1, isInProgress = Level::LevelSaveFileExists(m_currentLevelID);
    Show(Label_PlayButtonText, !isFree);
    Show(Label_PlayButtonText_NoEnergyRing, isFree);
    SetText(isFree ? Label_PlayButtonText_NoEnergyRing : Label_PlayButtonText,
            isInProgress            ? Texts::Level_Continue()
            : level.EverCompleted() ? Texts::Level_PlayAgain()
                                    : Texts::Level_Play());
    Show(ResetBtn, isInProgress && !m_currentLevelID.starts_with(Globals::k_homeLevelID));
    SetCost(GetCost());
}

int Component_NGUI_LevelInfoPanel::GetCost() const {
    const LevelData& level = DataOf(m_currentLevelID);
    int cost = level.EnergyCost();
    if (Level::LevelSaveFileExists(m_currentLevelID))
        cost = cost < 1 ? 0 : cost + level.Stats().m_timesExitedWithoutEnd;
    return std::min(cost + additionalCost, Currencies::GetCurrencyCap(CurrencyID::Energy));
}
void Component_NGUI_LevelInfoPanel::SetCost(int cost) {
    Show(EnergySpriteObj, cost >= 1);
    SetText(Label_EnergyCost, std::to_string(cost));
}

void Component_NGUI_LevelInfoPanel::PlayLevelButtonClicked() {
    if (m_currentLevelID.empty())
        return GuiManager::ErrorMessage(
            "Trying to enter level when LevelInfoPanel's current level ID is set to an empty string.");
    WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(
        m_currentLevelID,
        {.uiTransitionerToHide = Transitioner, .mapLocation = m_currentLocation, .additiveCost = additionalCost});
}

void Component_NGUI_LevelInfoPanel::ResetLevelSaveFile() {
    AskAndReset().Forget();
}
Task<> Component_NGUI_LevelInfoPanel::AskAndReset() {
    std::string levelId = m_currentLevelID;
    auto question = ModalGeneric2ButtonDefinition::Create(Texts::Dialog_ResetLevel_Title(),
                                                          Texts::WorldResetStage(), Texts::Button_Reset());
    if (!co_await PopupManager::ShowAsync(question)) co_return;
    if (!Currencies::CanAfford(CurrencyID::Energy, k_costToReset))
        co_return Currencies::ShowNotEnoughEnergyDialog();
    Currencies::Charge(CurrencyID::Energy, k_costToReset);
    co_await ZoSaveLoad::ClearLevelData(levelId);
    GoalManager::ResetLevelGoals(DataOf(levelId));
    if (!GetNode() || m_currentLevelID != levelId) co_return;
    if (m_currentLocation) m_currentLocation->IsInProgressHidden = true;
    UpdateLevelInfo();
}
