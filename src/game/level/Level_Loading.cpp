// From the packaged map to the first frame of play, and the signals of a visit's start and end.
#include "board/grid/Board.h"
#include "core/app/Faults.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/game/SceneScript.h"
#include "creatures/Monster.h"
#include "data/ExcelTextDatabase.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "foundation/logging/LoggerManager.h"
#include "level/EnterLevelItems.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/LevelUtils.h"
#include "level/UberDictionaryForLevelData.h"
#include "loot/Currencies.h"
#include "loot/LootTable.h"
#include "loot/WindLoot.h"
#include "objects/merge/AutoReplaceDrawn.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/records/LevelRecords.h"
#include "save/records/LevelStatsRecord.h"
#include "services/AnalyticsTypes.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"

List<std::string> Level::GetAdditiveMapResourceNames(const std::string& name, const List<int>& ownedPlots) {
    if (!IsHomeLevel(name)) return {};
    List<std::string> plots{"PL2"};
    for (int plot : ownedPlots) plots.Add("PL" + std::to_string(plot));
    plots.AddRange({"SnailA", "PL8", "PL9"});
    for (std::string& plot : plots.Items()) plot = GetPlotResourceName(name, plot);
    return plots;
}

namespace {
/// A plot between two lands for sale comes with either.
List<int> OwnedPlots() {
    List<int> plots;
    for (int plot : Level::k_plotsForSale)
        if (ShopSaveManager::DidPurchasePremiumLand(plot - 1) ||
            ShopSaveManager::DidPurchasePremiumLand(plot))
            plots.Add(plot);
    return plots;
}

/// The base of the daily chest.
void AddPlinth() {
    MapData plinth(ExcelTextDatabase::GetGameConf("Levels/Level_Home_PlinthOnly"));
    for (MapTileLayerID layer : {MapTileLayerID::Ground, MapTileLayerID::Entities})
        Board::Instance()->AdditivelyAddBoardLayerFromData(layer, plinth);
    Board::Instance()->SetAllCellDirectionalLinks();
}
}  // namespace

Shared<Level> Level::Load(const std::string& name) {
    Game::S().DeleteCurrentLevel = false;
    const std::string resource = GetLevelResourceName(name);
    Shared<Level> level;
    try {
        MapData map(ExcelTextDatabase::GetGameConf(resource),
                    GetAdditiveMapResourceNames(name, OwnedPlots()));
        level = Make<Level>();
        level->ID = name;
        Game::S().CurrentLevel = level;  // the board needs it
        level->Construct(std::move(map));
        if (level->IsHomeLevel()) AddPlinth();
    } catch (const std::exception& error) {
        LogError("Error trying to load xml Level file: " + resource + " " + error.what());
        LoggerManager::Logger().Error("尝试加载xml文件失败:" + resource + error.what(),
                                      LoggerManager::NetWorkEventID);
        ReportFault(error, "Error trying to load xml Level file: " + resource);
        if (!level || !level->LoadComplete) return nullptr;
    }
    try {
        LevelUtils::StartLevel(level);
    } catch (...) {
        ReportCaughtError("the report of a level's start");
    }
    return level;
}

void Level::Construct(MapData map) {
    if (const LevelData* data = LevelDataManager::LevelData().TryGetValue(ID)) Data = *data;
    Data.LevelID = ID;
    Data.ReportGaps();
    S().ProgressionDupeIdList.Clear();
    S().GiftIdList.Clear();
    LoadSaveFileIntoMemoryIfExists(map);
    if (Data.IsAHomeArea) GameEventLoadHomeSaveData::Fire();
    if (!SaveData_Level::S().CurrentLoadedData) Data.Stats().m_timesExitedWithoutEnd = 0;  // it starts over
    if (IsHomeLevel()) EnterLevelItems::RewardWonDoors();
    RestoreGoals();  // the fog needs them
    SceneScript::Run(SceneMoment::BeforeBoard);
    Board::Instance()->LoadNewBoard(this, std::move(map));
    InitWithSaveFileData();
    Data.Goals().TryUpdateActiveGoalSetIfChainsExist();
    if (Data.IsAHomeArea) BringHomeItems_CheckForAndDrop();
    if (Data.IsEventLevel()) BringEventItems_CheckForDrop();
    AudioManager::ResetSequentialPlayIndicesForAllBundles();
    if (Data.IsAHomeArea)
        S().UnlockedAnyCamps = true;
    else if (Game::S().m_levelOriginGUID)
        LevelOrigin = Game::S().m_levelOriginGUID;
    LoadComplete = true;
}

// ---- The start of play ----

namespace {
/// Live events tell of visits to their own levels.
void TellVisit(const Level& level) {
    if (level.Data.IsEventLevel()) return;
    if (!level.IsHomeLevel()) return ZoAnalyticsHelper::SendMissonEvent(level.ID, true);
    LoggerManager::Logger().Debug(
        Format("进入家园 龙力:{0} 治愈地块:{1} 精灵数量:{2} 金叶:{3} 体力:{4}/{5}",
               DrawnObject::Here().TotalDragonPower, Board::Instance()->GetHealedCellCount(),
               Monster::S().ActiveMonsters.Count(), Currencies::GetCurrencyAmount(CurrencyID::Premium),
               Currencies::GetCurrencyAmount(CurrencyID::Energy),
               Currencies::GetCurrencyCap(CurrencyID::Energy)),
        LoggerManager::NetWorkEventID);
}

/// Replaces what a steam event left in the camp with its equivalent there.
void ReplaceSteamSurprises() {
    for (int number = 0; number <= 10; ++number) {
        auto kind =
            MatchObjectDefinition::S().Definitions["Steam_Event_Surprise_A_" + std::to_string(number)];
        const auto* surprises = kind ? DrawnObject::Here().DrawnObjectLists.TryGetValue(kind) : nullptr;
        if (!surprises) continue;
        auto loot = LootTable::GetLoot_CreateIfNecessary("Steam_Event_Camp_A_" + std::to_string(number));
        for (const Ref<DrawnObject>& surprise : *surprises)
            surprise->AddComponent<AutoReplaceDrawn>()->LootTable = loot;
    }
}
}  // namespace

void Level::LoadComplete_StartPlaying() {
    m_state = LevelStateID::Playing;
    if (std::optional<WindLoot> wind = WindLoot::Of(Data)) {
        m_windLoot = std::make_unique<WindLoot>(*std::move(wind));
        m_windLoot->InitForNewLevel();
    }
    if (RewardsSavedToFile) {
        // The game was closed between the player's choice and the exit, which counts the win.
        m_state = LevelStateID::Complete;
        m_completedState = LevelCompleteStateID::ReturnToWorldMap;
    } else if (!LevelComplete && Board::Instance()->LivingCells.IsEmpty()) {
        SetState(LevelStateID::Defeat);
    }
    GoalManager::RefreshActiveGoals();
    Currencies::UpdateShopPips();
    Currencies::UpdateShopBanners();
    TellVisit(*this);
    if (IsHomeLevel()) {
        ReplaceSteamSurprises();
    } else {
        GameSettings::S().LevelMergeRequiresOverlapToInitiate = false;
    }
}

void Level::TriggerLevelStart() {
    m_hasStarted = true;
    GameEventLevelEvent::Fire(this, EnumLevelEvent::Enter);
    if (!Data.IsAHomeArea) LogInfo("进入关卡:" + ID);
    if (GoalManager::QueryProgressAllowedLock() >= 0) return;
    LogError("当前任务未生效！！,强制重置!");
    GoalManager::ResetProgressAllowedLock();
}
void Level::TriggerLevelEnd(EnumLevelEndStatus status) {
    if (m_end.IsCancelled()) return;
    m_end.Cancel();
    if (!m_hasStarted) return;
    // Just closing or minimising the game isn't leaving, and doesn't make the way back more expensive.
    if (status == EnumLevelEndStatus::LEAVE || status == EnumLevelEndStatus::CAMP)
        ++Data.Stats().m_timesExitedWithoutEnd;
    GameEventLevelEvent::Fire(this, EnumLevelEvent::Exit);
    if (!Data.IsAHomeArea) LogInfo(Format("离开关卡:{0},{1}", ID, status));
}
