#include "board/grid/Board.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/objects/Globals.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Format.h"
#include "level/ConfigMgr.h"
#include "level/GoalManager.h"
#include "level/Level.h"
#include "level/LevelDataManager.h"
#include "level/LevelGoals.h"
#include "level/NecessaryLevelData.h"
#include "level/Register.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "text/ScriptLocalization.h"
#include "ui/Component_VictoryPopup.h"
#include "worldmap/EventWorldMapMgr.h"
#include "worldmap/MapLocationMgr.h"
#include "worldmap/WorldMapLocation.h"
#include "worldmap/WorldMapManager.h"

namespace {
struct Options {
    std::string LevelId, TargetLevel, QuestID;
    int GoalChain = 0;
    static Options& S() { return Static<Options>(); }
};

void Tell(const char* title, const char* text) {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(title, text));
}

/// Moves to the last place on the world's route up to that number.
void MoveToLevel(int number) {
    if (!WorldMapManager::Exists()) return Tell("Debug", "请在大地图使用");
    const NecessaryLevelData* last = nullptr;
    for (auto&& [id, level] : NecessaryLevelData::S().NecessaryLevelDataDictionary)
        if (!level.IsChallenge && level.LevelChainNumber <= number &&
            (!last || level.LevelChainNumber > last->LevelChainNumber))
            last = &level;
    if (last) WorldMapManager::Instance()->MoveToLevel(last->LevelID);
}
void Enter(const std::string& level) {
    if (!Game::IsLoaded() || level.empty()) return;
    WorldMapManager::TryEnterLevelAndChargeProperEnergyCost(level, {});
}
void FollowGuide(bool isOn) {
    if (!Game::IsLoaded()) return;
    GameSettings::S().isRerarEnabled = isOn;
    GameSettings::S().worldMapName = Game::LegacyWorldName;
    Game::Request_LoadWorldMap();
}
void ShowTestLevel() {
    if (!WorldMapManager::Exists()) return Tell("Debug", "请在大地图使用");
    Ref<Node> markers = FindNode("Markers"), marker = markers ? markers->Find("Level_TestMap") : nullptr;
    if (!marker) return;
    if (auto location = marker->GetComponent<WorldMapLocation>())
        WorldMapManager::Instance()->OpenLevel(location);
    marker->SetActive(true);  // no route leads to its level
}

void PrintTallyNumStarsEarned() {
    if (!Game::IsLoaded()) return;
    LevelDataManager::ReTallyNumStarsEarned();
    for (auto&& [id, level] : NecessaryLevelData::S().NecessaryLevelDataDictionary) {
        bool isHome = id == Globals::k_homeLevelID;
        int earned = isHome ? LevelDataManager::S().TotalHomeStarsEarned : level.DisplayStars();
        LogInfo(Format("{0}: {1}/{2}", id, earned, level.MaxStars));
    }
    LogInfo(Format("{0}/{1}", LevelDataManager::TotalStarsEarned(), LevelDataManager::TotalStarsPossible()));
}

Task<> WinAllLevels() {
    if (!Game::IsLoaded()) co_return;
    // The map reopens, which closes all popups.
    co_await PopupManager::ShowAsync(ModalGeneric1ButtonDefinition::Create("解锁", "解锁全部"));
    ConsoleCommands::WinAllLevels(3);
}
void WinLevelsUntil(const std::string& number) {
    if (!Game::IsLoaded() || number.empty() || Parse<int>(number) <= 0) return;
    ConsoleCommands::UnlockUntil(Parse<int>(number), 1);
}

Task<> HealAllLand(double seconds) {
    co_await Delay(seconds);
    co_await SROptions::Commands().HealAllLandEnumerator();
}
void ChooseNextQuest() {
    if (!Game::InAHomeArea()) return;
    const std::string& id = Options::S().QuestID;
    LevelGoals& goals = Game::S().CurrentLevel->Data.Goals();
    if (Shared<Goal> goal = goals.GetGoal(id))
        goals.TestGoal = goal;
    else
        LogError("没有找到对应的任务id" + id);
}
void LogKeyHoles() {
    if (!Board::Exists()) return;
    for (const auto& [key, keyhole] : Board::Instance()->QueryKeyHole())
        LogInfo(key + " " + keyhole.chainName + "\n" + keyhole.GetChainInfo());
}
/// Logs how long it takes to read them.
template <void (*read)()>
void ReadGoals() {
    double start = Time::Reading();
    read();
    LogInfo("加载完成:" + ToText(int((Time::Reading() - start) * 1000)));
}
void LoadLuban() {
    ConfigMgr::Goals("goals").LoadAll([](const std::string&, const std::vector<GoalData>&) {});
}
}  // namespace

void AddLevelOptions() {
    DeveloperPanel::Add(
        "101_关卡",
        {
            {"EnterXMasMap", "进入圣诞大地图",
             [] {
                 if (!Game::IsLoaded()) return;
                 GameSettings::S().worldMapName = EventWorldMapMgr::EVENT_XMAS;
                 Game::Request_LoadWorldMap();
             }},
            {"RerarWorld", "向导的大地图", [] { return GameSettings::S().isRerarEnabled; },
             [](bool isOn) { FollowGuide(isOn); }},
            {"VictoryChests", "胜利宝箱", Field<&SROptions::VictoryChests>},
            {"Challenges", "挑战关卡", Field<&SROptions::Challenges>},
            {"ChallengeStages", "挑战关卡分三阶段", Field<&SROptions::ChallengeStages>},
            {"ShowVictoryPopup", "显示胜利弹窗",
             [] {
                 if (Component_VictoryPopup::Exists())
                     Component_VictoryPopup::Instance()->Show(
                         ScriptLocalization::Script::Headline_LevelComplete(),
                         ScriptLocalization::Script::MadeWonder() + "\n" +
                             ScriptLocalization::Script::MadeT2Nest());
             }},
            {"JumpTo50", "移动到50关", [] { MoveToLevel(50); }},
            {"JumpTo100", "移动到100关", [] { MoveToLevel(100); }},
            {"ShowTestLevel", "显示测试关卡", [] { ShowTestLevel(); }},
            {"UnlockLevel", "解锁全部关卡", [] { return WinAllLevels(); }},
            {"ClearTutorial", "清空教程记录", [] { SROptions::Commands().ResetTutorial(); }},
            {"ClearLevelTimes", "清空通关记录", [] { SROptions::Commands().ResetTimeWin(); }},
            {"SpawnObjOrb", "生成最大生命球", [] { SROptions::Commands().SpawnObjectType("Life_Orb_5"); }},
            {"SpawnObjDragon", "生成精灵",
             [] { SROptions::Commands().SpawnObjectType("Dragon_Star_4_Root"); }},
        });
    DeveloperPanel::Add("测试",
                        {{"PrintStarsInfo", "打印已获得的星星详情", [] { PrintTallyNumStarsEarned(); }}});
    DeveloperPanel::Add("指定关卡", {
                                        {"LevelId", "指定关卡", Field<&Options::LevelId>},
                                        {"EnterLevel", "进入指定关卡", [] { Enter(Options::S().LevelId); }},
                                    });
    DeveloperPanel::Add(
        "BUG_任务",
        {{"PrintGoalProgressLock", "打印当前的ProgressLock",
          [] { LogError("当前任务锁定值" + ToText(GoalManager::QueryProgressAllowedLock())); }},
         {"GetCellNearNull", "获取任务完成的空地", [] {
              constexpr Vector2 k_place{36.833138f, 19.81395f};  // where a finished goal found no land
              LogError(ToText(Board::Exists() && Board::Instance()->GetCellNear(k_place)));
          }}});
    DeveloperPanel::Add("奖励测试", {
                                        {"TargetLevel", "指定关卡", Field<&Options::TargetLevel>},
                                        {"UnlockTargetLevel", "解锁到指定关卡",
                                         [] { WinLevelsUntil(Options::S().TargetLevel); }},
                                    });
    DeveloperPanel::Add(
        "300_活动",
        {{"heallLand", "治愈所有土地", [] { return HealAllLand(0); }},
         {"heallLand5", "治愈所有土地(5s)", [] { return HealAllLand(5); }},
         {"UnlockKeyHole", "开锁",
          [] {
              if (Board::Exists()) Board::Instance()->UnlockAllKeyHole().Forget();
          }},
         {"ReCreateKeyHole", "重建锁孔",
          [] {
              if (Board::Exists()) Board::Instance()->ReCreateKeyHole();
          }},
         {"PrintKeyHoles", "打印锁孔信息", &LogKeyHoles},
         {"SkipGoal", "跳过任务", [] { SROptions::Commands().SkipQuestFromChain(Options::S().GoalChain); }},
         {"PrintHealedCellCount", "打印治愈的地块信息",
          [] {
              if (Board::Exists())
                  LogError("当前地图治愈地块的数量:" + ToText(Board::Instance()->GetHealedCellCount()));
          }},
         {"GoalChain", "任务链ID", Field<&Options::GoalChain>}});
    DeveloperPanel::Add("家园任务",
                        {{"QuestID", "指定任务", Field<&Options::QuestID>},
                         {"ShowNextQuest", "显示指定任务", &ChooseNextQuest},
                         {"ShowQuestLocalID", "显示任务ID", [] { SROptions::S().ShowLocalID = true; }},
                         {"HideQuestLocalID", "隐藏任务ID", [] { SROptions::S().ShowLocalID = false; }}});
    DeveloperPanel::Add(
        "开发测试", {{"LoadLubanGoal", "加载新任务配置", &ReadGoals<LoadLuban>},
                     {"LoadOldGoal", "加载旧任务配置", &ReadGoals<[] { GoalManager::LoadGoals_DEBUG(); }>}});
}
