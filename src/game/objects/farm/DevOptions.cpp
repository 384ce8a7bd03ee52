#include "core/app/SROptions.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/script/Console.h"
#include "objects/Register.h"
#include "objects/farm/Component_ShowOrder.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/farm/Component_VezWorkerPanel.h"
#include "objects/merge/DrawnObject.h"
#include "popups/PopupManager.h"

namespace {
/// Nothing, the selected object, all of its kind, everything that can be worked on.
ENUM(WorkType, None, 该物品, 同种类, 所有工作物品)

struct Options {
    WorkType workType = WorkType::None;
    float workStep = 1;  // seconds
    List<CancelSource> workCancelSourceList;

    static Options& S() { return Static<Options>(); }
};

List<Ref<DrawnObject>> ChosenLands() {
    WorkType type = Options::S().workType;
    if (type == WorkType::None) return {};
    if (type != WorkType::所有工作物品) return SROptions::GetSelectedObjects(type == WorkType::同种类);
    return SROptions::GM_GetAllObjects([](const DrawnObject& object) { return bool(object.WorkBar); });
}

/// As if a dragon had just finished. One that is working returns.
void Finish(Component_VezWorkerBar& bar) {
    constexpr int k_bySeconds = 1;
    if (bar.Status == WorkStatus::Working) {
        bar.Event_SpeedUpWork(k_bySeconds, float(bar.timeRemaining) + 1);
    } else if (bar.Status != WorkStatus::Waiting) {
        bar.Status = WorkStatus::Complete;
        bar.TryCompleteWork();
    }
}

Task<> KeepFinishing(List<Ref<DrawnObject>> lands, CancelToken stop) {
    while (!lands.IsEmpty() && !stop.IsCancelled()) {
        for (const Ref<DrawnObject>& land : lands)
            if (land && land->WorkBar) Finish(*land->WorkBar);
        co_await Delay(Options::S().workStep);
        lands.RemoveAll([](const Ref<DrawnObject>& land) { return !land; });
    }
    LogInfo("工作结束!!");
}

void FinishWork() {
    List<Ref<DrawnObject>> lands = ChosenLands();
    if (lands.IsEmpty()) return;
    Options::S().workCancelSourceList.Add(CancelSource());
    KeepFinishing(lands, Options::S().workCancelSourceList.Last().GetToken()).Forget();
}
void StopWork() {
    for (CancelSource& work : Options::S().workCancelSourceList.Items()) work.Cancel();
    Options::S().workCancelSourceList.Clear();
}

void ShortenWork() {
    constexpr int k_toTenSeconds = 3;
    for (const Ref<DrawnObject>& land : SROptions::GetSelectedObjects())
        if (land->WorkBar && land->WorkBar->CanSpeedUp()) land->WorkBar->Event_SpeedUpWork(k_toTenSeconds, 0);
}

void CreateLatestOrderItems() {
    for (const auto& [name, count] : Component_VezWorkerPanel::S().latestGoods)
        SROptions::Commands().SpawnObjectType(name, count);
}
void CreateLatestMonster() {
    const std::string& dragon = Component_VezWorkerPanel::S().latestDragon;
    if (!dragon.empty()) SROptions::Commands().SpawnObjectType(dragon);
}

void ForSelectedLand(void (*show)(Ref<DrawnObject> land)) {
    for (const Ref<DrawnObject>& land : SROptions::GetSelectedObjects())
        if (land->WorkBar) return show(land);
}
void ShowOlderDialog() {
    ForSelectedLand([](Ref<DrawnObject> land) {
        PopupManager::Show(Make<SetFarmDefinition>(land, SetFarmDefinition::k_olderDialog));
    });
}
void ShowOrder() {
    ForSelectedLand([](Ref<DrawnObject> land) {
        PopupManager::Show(Make<ShowOrderDefinition>(land, land->WorkBar->QuestID));
    });
}
}  // namespace

void AddFarmOptions() {
    // order ORDER: sets what the lands ask for, each until its next work.
    Console::AddCommand("order", [](const std::vector<std::string>& words) {
        for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
            if (object && object->WorkBar) object->WorkBar->QuestID = words.at(0);
    });
    DeveloperPanel::Add("105_工作",
                        {{"workType", "工作类型", Field<&Options::workType>},
                         {"workStep", "执行间隔(s)", Field<&Options::workStep>},
                         {"FinishWork", "工作立即完成", &FinishWork},
                         {"StopWork", "停止工作", &StopWork},
                         {"SteWorkCooldown", "设置工作倒计时10s", &ShortenWork},
                         {"CreateWorkOrderItems", "生成工作所需订单物品", &CreateLatestOrderItems},
                         {"CreateWorkVez", "生成工作所需的精灵", &CreateLatestMonster},
                         {"ShowSetFarm", "打开旧版工作窗口", &ShowOlderDialog},
                         {"ShowWorkOrder", "打开订单窗口", &ShowOrder}});
}
