#include "objects/behaviours/GM_AutoTap.h"

#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "data/BeingEnums.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/DeveloperPanel.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"

void GM_AutoTap::Awake() {
    _drawnObject = GetComponent<DrawnObject>();
    if (!_drawnObject) Destroy(Ref<Component>(this));
}

void GM_AutoTap::Update() {
    if (!_drawnObject) return;
    if (timeDelta <= 0) {
        timeDelta = S().Auto_Tap_Interval;
        Tap();
    }
    timeDelta -= Time::Delta();
}

void GM_AutoTap::Tap() {
    bool canHarvest = _drawnObject->Harvest_IsAvailable(AutonomyLevelID::UserDirected);
    std::string name = "GM:物品[" + _drawnObject->GetNode()->Name() + "]";
    if (!canHarvest && !_drawnObject->HasTapsAvailable()) return LogError(name + "自动点击无效");
    if (!S().HARVEST) return _drawnObject->DoubleTapped();
    if (!canHarvest) return LogError(name + "收获不可用");
    Ref<DrawnObject> loot = _drawnObject->Harvest();
    if (!loot) return;
    loot->SetRootPosition(_drawnObject->Position2D());
    Globals::SwoopDropToFreeMetaCell_OrShoveIntoOrb(loot, true);
}

// ---- In the developer's panel ----

namespace {
template <bool isOn, bool withItsKind>
void Switch() {
    if (Game::InWorld())
        return PopupManager::Show(ModalGeneric1ButtonDefinition::Create("自动点击", "请在家园使用"));
    const List<Ref<DrawnObject>> objects = SROptions::GetSelectedObjects(withItsKind);
    if (objects.IsEmpty()) return isOn ? LogError("未选中物品!") : void();
    for (const Ref<DrawnObject>& object : objects) {
        auto tapper = object->GetComponent<GM_AutoTap>();
        if (isOn && !tapper) object->AddComponent<GM_AutoTap>();
        if (!isOn) Destroy(Ref<Component>(tapper));
    }
    ToastMgr::Toast("[" + std::string(objects[0]->Definition->PrefabName) +
                    (isOn ? "]开启自动点击[" : "]移除[") + (withItsKind ? "该种类]" : "当前物体]"));
}
}  // namespace

void GM_AutoTap::Register() {
    RegisterComponent<GM_AutoTap>();
    DeveloperPanel::Add("自动点击",
                        {{"AutoTapTime", "设置点击间隔", [] { return S().Auto_Tap_Interval; },
                          [](float seconds) { S().Auto_Tap_Interval = seconds > 0 ? seconds : 1; }},
                         {"AutoTapStart_ALL", "开始自动点击_同类", &Switch<true, true>},
                         {"AutoTapStart_ONE", "开始自动点击_单体", &Switch<true, false>},
                         {"AutoTapStop_ONE", "结束自动点击_单体", &Switch<false, false>},
                         {"AutoTapStop_ALL", "结束自动点击_同类", &Switch<false, true>}});
    DeveloperPanel::Add("切换自动状态",
                        {{"AutoTapChangeToDoubleTap", "切换为双击", [] { S().HARVEST = false; }},
                         {"AutoTapChangeToHarvest", "切换为收获", [] { S().HARVEST = true; }}});
}
