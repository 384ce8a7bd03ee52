#include "assets/TemplateNames.h"
#include "board/Register.h"
#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "board/quadtree/QuadTree2D.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/files/Preferences.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Format.h"
#include "level/Level.h"
#include "level/LevelGoals.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "platform/Component_NGUI_ModalRateApp.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"

namespace {
constexpr const char* EDITOR_POWER_KEY = "DevPanel_Editor_DragonPower_key";

int Power() {
    return Preferences::GetInt(EDITOR_POWER_KEY, 2000);
}
void StorePower(int power) {
    Preferences::SetInt(EDITOR_POWER_KEY, power);
    Preferences::SaveSoon();
}
void SetPower() {
    SROptions::Commands().SetDragonPower(Power());
}

// ---- The land ----

Task<> ClearFog() {
    constexpr int k_areasPerFrame = 5;
    if (!Board::Exists()) co_return;
    List<Ref<Component_FogArea>> areas;
    for (const auto& [group, area] : Board::Instance()->m_fogMap.FogAreas) areas.Add(area);
    for (int i = 0; i < areas.Count(); ++i) {
        if (areas[i]) areas[i]->TryUnfog();
        if ((i + 1) % k_areasPerFrame == 0) co_await NextFrame();
    }
}

/// Keeps the homes of dragons and Zozi's boat.
Task<> HealAndClear() {
    if (!Board::Exists()) co_return;
    Ref<Board> board = Board::Instance();
    co_await SROptions::Commands().HealAllLandEnumerator();
    if (!board) co_return;  // by now another level may be open
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object && object->Definition->PrefabName != TemplateNames::kPrefabName_Zozi_Ship &&
            object->RequiresCellPlacement() && !object->HasCategory(CategoryID::MonsterHouse))
            object->TrySetToSetToDying(DeathReasonID::Debug);
}

Task<> DoAll() {
    if (!Board::Exists()) co_return;
    Ref<Board> board = Board::Instance();
    SetPower();
    co_await ClearFog();
    if (board) co_await HealAndClear();
}

// ---- The saved camp ----

const char* EmptySavedCamp(bool keepsLoot) {
    if (!Game::InWorld()) return "请在世界地图中使用";
    if (!Level::LevelSaveFileExists(Globals::k_homeLevelID)) return "家园还未建成";
    SaveData_Level camp = *Level::LoadSaveFileWithID(Globals::k_homeLevelID);
    std::erase_if(camp.m_drawnObjectsData, [=](const SaveData_DrawnObject& object) {
        return object.m_prefabName != TemplateNames::kPrefabName_Zozi_Ship &&
               !(keepsLoot && object.m_exists_customLootBundle);
    });
    ZoSyncManager::Unprotected scope;
    return ZoSaveLoad::Save(camp, Globals::k_homeLevelID) ? "清除成功" : "清除失败";
}
void EmptyCamp(bool keepsLoot) {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create("清除物品", EmptySavedCamp(keepsLoot)));
}

void DrawCellTree() {
    Ptr<const QuadTree2D> tree = Board::Exists() ? Board::Instance()->CellTree() : nullptr;
    if (!tree) return;
    std::string path = Files::Join(Places::Data(), "QuadTree.png");
    Files::Write(path, tree->Show().EncodePng());
    LogInfo(path + "\n" + tree->ToString());
}
void LogDeadLand() {
    if (Board::Exists()) Board::Instance()->LogTotalDeadTilePoints();
}

void LogGoals() {
    if (!Game::InLevelOrHome()) return;
    int done = 0;
    const List<Shared<Goal>> goals = Game::S().CurrentLevel->Data.Goals().AllStarGoals();
    for (const Shared<Goal>& goal : goals) done += goal->Complete();
    LogError(Format("{0}/{1}, 未完成:{2}", done, goals.Count(), goals.Count() - done));
}
}  // namespace

void AddBoardOptions() {
    DeveloperPanel::Add(
        "103_精灵之力",
        {DeveloperOption("OneKey", "一键解锁治愈售卖", [] { return DoAll(); }).EndsPlay(),
         DeveloperOption("HealAndSell", "治愈土地并售卖", [] { return HealAndClear(); }).EndsPlay(),
         {"UnlockGround", "解锁云层", [] { return ClearFog(); }},
         {"SetDragonPower", "设置精灵之力", &SetPower},
         {"DragonPower", "精灵之力", [] { return Power(); }, [](int power) { StorePower(power); }}});
    DeveloperPanel::Add(
        "202_家园",
        {{"ResetDailyChest", "重置每日宝箱", [] { SROptions::Commands().SpawnNextDailyChest(); }},
         {"RateApps", "评分", [] { Component_NGUI_ModalRateApp::ShowPopup(); }},
         {"AskAfterWins", "胜利后询问玩家", Field<&SROptions::AskAfterWins>},
         DeveloperOption("ClearHomeAll", "重置家园数据",
                         [] {
                             SROptions::Commands().ClearHome();
                             SROptions::Commands().ClearMonster();
                         })
             .EndsPlay(),
         DeveloperOption("ClearHomeLevel", "清除地块数据", [] { SROptions::Commands().ClearHome(); })
             .EndsPlay(),
         DeveloperOption("ClearMonster", "清除龙数据", [] {
             SROptions::Commands().ClearMonster();
         }).EndsPlay()});
    DeveloperPanel::Add(
        "203_家园工具",
        {DeveloperOption("ClearHomeEntities", "清空家园所有物品", [] { EmptyCamp(false); }).EndsPlay(),
         DeveloperOption("ClearHomeEntitiesWithoutOrb", "清空家园所有物_保留奖励球", [] { EmptyCamp(true); })
             .EndsPlay(),
         {"PrintLevelGoalInfo", "打印当前关卡的任务信息", &LogGoals},
         {"LogTotalDeadTilePoints", "打印死地总血量", &LogDeadLand},
         {"ShowQuadTree", "绘制地块四叉树", &DrawCellTree}});
}
