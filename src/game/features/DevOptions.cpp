#include "board/grid/Board.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "creatures/Monster.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/script/Console.h"
#include "engine/text/Format.h"
#include "features/Register.h"
#include "features/eggstorage/Component_NGUI_EggStorage.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "features/harvest/ForbiddenHarvest.h"
#include "features/harvest/SuperAction.h"
#include "features/magicpool/ChallengeLevelDiscount.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

namespace {
struct Options {
    int Unlock2CellId = 0, ES_ScrollLine = 0;
    static Options& S() { return Static<Options>(); }
};

EggStorageMgr& Eggs() {
    return EggStorageMgr::GetInstance();
}
OrbMachineMgr& Machine() {
    return OrbMachineMgr::GetInstance();
}

// ---- Harvest and magic, as if the server had allowed it ----

void StartHarvest() {
    const List<Ref<DrawnObject>> objects = SROptions::GetSelectedObjects();
    if (objects.IsEmpty()) return LogError("没有选中物体");
    if (!Board::Exists()) return;
    if (Monster::NumMonsters() == 0) ToastMgr::Toast("功能已开启,但是没有可用的精灵!!!!");
    if (Board::Instance()->BoardTooFullForBeingToHarvest())
        ToastMgr::Toast("功能已开启,但是没有足够的空地!!!");
    SuperAction_Component::StartSuperAction(objects[0], false);
    objects[0]->Deselect();
}
void TellFreeLand() {
    if (Board::Exists())
        ToastMgr::Toast(
            Format("当前有效的空地数量为:[ff0000]{0}[-]", Board::Instance()->EmptyLivingCells.Count()));
}

template <int feature>
void StartMagic() {
    MagicPoolMgr::Instance().SetMagicAction({.active_feature = feature, .remain = 100});
}
void StopMagic() {
    MagicPoolMgr::Instance().StopAction();
}

// ---- The egg storage, which belongs to the camp ----

bool IsInCamp() {
    if (!Game::InHomeCampArea()) ToastMgr::Toast("请在家园使用");
    return Game::InHomeCampArea();
}
void StoreSelected() {
    if (!IsInCamp()) return;
    const List<Ref<DrawnObject>> objects = SROptions::GetSelectedObjects();
    if (objects.IsEmpty()) return ToastMgr::Toast("未选中物品");
    Eggs().QuickEnterDrawnObject(objects[0]);
    LogError("单机测试用!");
}
void StoreAll() {
    if (!IsInCamp()) return;
    Eggs().QuickEnterEgg(Eggs().StorageData.GetEmptyCnt());
    LogError("单机测试用!");
}
void CreateTestEggs() {
    for (const char* egg : {"Dragon_Grass_0", "Dragon_Rock_0", "Dragon_Rain_0", "Dragon_Kite_0"})
        SROptions::Commands().SpawnObjectType(egg);
}
void ScrollToLine() {
    if (auto screen = FindComponent<Component_NGUI_EggStorage>())
        screen->Scroll2Line(Options::S().ES_ScrollLine);
}

void UnlockMachine(bool isUnlocked) {
    if (!Game::IsLoaded()) return;
    Machine().MachineData.Unlocked = isUnlocked;
    if (isUnlocked) Machine().MachineData.PageIndex = OrbMachineData::How;
}

void AddHarvestOptions() {
    using Pause = ForbiddenHarvestMgr;
    DeveloperPanel::Add("500_定点采集",
                        {{"StartSuperHarvest", "启动", [] { StartHarvest(); }},
                         {"StopSuperHarvest", "停止", [] { SuperAction_Component::StopAction(); }},
                         {"StopSuperHarvestTimeOut", "Timeout", [] { SuperAction_Component::TimeOut(); }},
                         {"QueryEmptyLivingCellCount", "查询当前空地数量", [] { TellFreeLand(); }},
                         {"QueryHarvestForbidden", "查询禁止收获时间",
                          [] { return Pause::Instance().GetCountDownFromServer(); }},
                         {"SetHarvestForbiddenCooldown", "设置禁止采集时间-10s", [] {
                              if (ZoServices::IsReady()) Pause::Instance().StartCountDown(10);
                          }}});
    using Discount = ChallengeLevelDiscount;
    DeveloperPanel::Add("501_挑战折扣",
                        {{"StartChallengeDiscount", "启动", [] { Discount::GetInstance().StartAction(); }},
                         {"StopChallengeDiscount", "停止", [] { Discount::GetInstance().StopAction(); }}});
    DeveloperPanel::Add(
        "502_魔法池", {{"OpenMagicPool", "打开界面",
                        [] {
                            if (Game::IsLoaded()) PopupManager::Show(Make<MagicPool_ModalDef>());
                        }},
                       {"SetAction1", "设置功能1", [] { StartMagic<1>(); }},
                       {"SetAction2", "设置功能2", [] { StartMagic<2>(); }},
                       {"SetAction3", "设置功能3", [] { StartMagic<3>(); }},
                       {"StopAction", "关闭功能", [] { StopMagic(); }},
                       {"Query", "查询", [] { return MagicPoolMgr::Instance().Query(); }},
                       {"ResetFunction", "重置开启状态", [] { MagicPoolMgr::Instance().CloseFunctions(); }}});
}

void AddStorageOptions() {
    DeveloperPanel::Add(
        "503_蛋仓库",
        {{"HasShowEggStorage", "显示蛋仓库", [] { return Game::IsLoaded() && Eggs().StorageData.HasShown; },
          [](bool isShown) {
              if (Game::IsLoaded()) Eggs().ShowEggStorage(isShown);
          }},
         {"OpenEggStorage", "打开界面",
          [] {
              if (Game::IsLoaded()) EggStorageMgr::OnTap();
          }},
         {"StorageEnabled", "仓库开启", [] { return Eggs().StorageData.IsUnlocked.Get(); },
          [](bool isOpen) { Eggs().StorageData.IsUnlocked = isOpen; }},
         {"AddEgg2Storage", "选中蛋入库", [] { StoreSelected(); }},
         {"ExitEggFromStorage_quick", "快速出库",
          [] {
              if (IsInCamp()) Eggs().QuickExitEgg();
          }},
         {"AddEgg2Storage_quick", "快速入库", [] { StoreAll(); }},
         {"CreateTestEgg", "生成测试蛋", [] { CreateTestEggs(); }},
         {"CreateAllEgg", "生成所有精灵蛋", [] { SROptions::Commands().SpawnAllEggs(); }},
         {"ES_ScrollLine", "行数(从0开始)", Field<&Options::ES_ScrollLine>, 110},
         {"ES_Scroll2Line", "移动到", [] { ScrollToLine(); }, 111},
         {"Unlock2CellId", "指定的格子数", Field<&Options::Unlock2CellId>, 120},
         {"UnlockCells", "解锁到指定格子数,重启失效",
          [] {
              if (Game::IsLoaded()) Eggs().StorageData.UnlockCell(Options::S().Unlock2CellId, true);
          },
          121},
         {"PrintDragonBookItem", "打印精灵之书的数据", [] { Console::Run({"PrintDragonItemInfo"}); }, 998},
         DeveloperOption(
             "RestData", "重置仓库数据",
             [] {
                 if (Game::IsLoaded()) Eggs().StorageData.Reset();
             },
             999)
             .EndsPlay()});
}
}  // namespace

void AddWorkshopOptions() {
    AddHarvestOptions();
    AddStorageOptions();
    DeveloperPanel::Add("505_泡泡机", {{"HasShowOrbMachine", "显示泡泡机",
                                        [] { return Game::IsLoaded() && Machine().MachineData.HasShown; },
                                        [](bool isShown) {
                                            if (Game::IsLoaded()) Machine().ShowOrbMachine(isShown);
                                        }},
                                       {"HasUnlockedOrbMachine", "泡泡机解锁",
                                        [] { return Game::IsLoaded() && Machine().MachineData.Unlocked; },
                                        [](bool isUnlocked) { UnlockMachine(isUnlocked); }},
                                       {"Placement505", "占位", [] {}}});
}
