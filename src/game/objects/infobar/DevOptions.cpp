// Tools for the camp, mostly for the object in the info bar.
#include "board/grid/Board.h"
#include "board/grid/Cell.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/platform/DeveloperPanel.h"
#include "engine/text/Format.h"
#include "level/ConfigMgr.h"
#include "loot/BoardOrbs.h"
#include "loot/LootOrb.h"
#include "objects/Register.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

namespace {
struct Options {
    bool HighlightWhenLocked = false;
};

/// Tells the developer where the tool works, if not here.
bool IsPlace(bool isRight, const char* title) {
    if (!isRight) PopupManager::Show(ModalGeneric1ButtonDefinition::Create(title, "请在家园使用"));
    return isRight;
}
bool IsInCamp(const char* title) {
    return IsPlace(!Game::InWorld() && Game::InAHomeArea(), title);
}
bool IsOffWorldMap() {
    return IsPlace(!Game::InWorld(), "清除物品");
}

// ---- Loot bubbles ----

void CreateOrbs(int count, const List<std::string>& loot) {
    for (int i = 0; i < count; ++i) {
        Ref<DrawnObject> orb = LootOrb::Create(loot, CreateReason::Default);
        if (!orb) return;
        orb->SetRootPosition({});
        Globals::SwoopDropToFreeMetaCell(orb);
    }
}
void CreateGemOrbs() {
    if (IsInCamp("清除物品")) CreateOrbs(10, {"Premium_3_Root"});
}
void CreateFlowerOrbs() {
    if (IsInCamp("生成Flower奖励球"))
        CreateOrbs(10, {"Flower_1", "Flower_2", "Flower_3", "Flower_4", "Flower_5"});
}
void CreateFlowerOrbsReversed() {
    if (IsInCamp("生成Flower奖励球R"))
        CreateOrbs(10, {"Flower_5", "Flower_4", "Flower_3", "Flower_2", "Flower_1"});
}
/// Creates one for each picture in the table.
void CreatePictureOrbs() {
    if (!IsInCamp("生成配置图片的道具泡泡")) return;
    List<int> pictures;
    const auto* rows = ConfigMgr::Instance()->GetMatchObjectSpriteDefs().GetDefaultArray();
    if (!rows) return;
    for (const MatchObjectSpriteDefinition& row : *rows) {
        if (pictures.Contains(row.SpriteIndex)) continue;
        pictures.Add(row.SpriteIndex);
        CreateOrbs(1, {row.PrefabId});
    }
}

// ---- What is selected ----

void LockAll() {
    if (!IsInCamp("锁定所有道具")) return;
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (object && object->RequiresCellPlacement() && !object->HasCategory(CategoryID::CannotLock))
            object->SetLockMode(true, Static<Options>().HighlightWhenLocked);
}

void PrintChargeInfo() {
    Ref<DrawnObject> object = SROptions::GetSelectedObject();
    if (!object) return;
    LogInfo(Format("剩余可点击次数:{0}/{1}", object->m_tapsLeft, object->Definition->TapRechargeMax));
    const auto& timer = object->m_tapRechargeTimer;
    LogInfo(object->InRecharging()
                ? Format("剩余充能时间:{0}秒 ({1})", timer->TimeLeft(), timer->PercentLeft())
                : "不在充能中");
}

void RemoveAllSelectedTypeObject() {
    if (!IsOffWorldMap()) return;
    const List<Ref<DrawnObject>> selected = SROptions::GetSelectedObjects();
    for (const Ref<DrawnObject>& object : DrawnObject::GetAllDrawnObjects())
        if (!selected.IsEmpty() && object && object->Definition == selected[0]->Definition)
            object->TrySetToSetToDying(DeathReasonID::Debug);
}

void KillSelectedLand() {
    constexpr int k_deadLevel = 2;
    Ref<DrawnObject> object = IsOffWorldMap() ? SROptions::GetSelectedObject() : nullptr;
    if (object && object->Footprint() && !object->Dead()) object->Footprint().Anchor()->MakeDead(k_deadLevel);
}

struct MoveObjectHelper {
    Ref<DrawnObject> drawnObject;
    MetaCell metaCell;
};

void MakeRoomAndMove(const MoveObjectHelper& move) {
    for (const Ref<Cell>& cell : move.metaCell.Cells()) cell->ClearOverlapOccupant();
    for (const Ref<DrawnObject>& occupant : move.metaCell.GetOccupants()) {
        LootOrb::CreateFromInstance(occupant);
        occupant->DestroyDrawnObject(DeathReasonID::Debug);
    }
    move.drawnObject->OccupyMetaCell(move.metaCell);
    move.drawnObject->TrySwitchToSwooping();
}

void MoveToCorner(const List<Ref<DrawnObject>>& objects, int limit) {
    List<MoveObjectHelper> moves, homeless;
    for (const Ref<DrawnObject>& object : objects) {
        if (homeless.Count() == limit) break;
        if (!object->Idle() || !object->Footprint()) continue;
        homeless.Add({object, object->Footprint()});
        object->VacateMetaCell();
    }
    homeless.RemoveAll([&](const MoveObjectHelper& from) {
        const MatchObjectDefinition& kind = *from.drawnObject->Definition;
        MetaCell place = Board::Instance()->GetMetaCellNear({.width = kind.WidthInTiles,
                                                             .height = kind.HeightInTiles,
                                                             .allowOverlapOfCenter = false,
                                                             .allowOccupied = true,
                                                             .skipOverlaid = true});
        if (!place) return false;
        place.SetOverlapOccupant(from.drawnObject);  // so that the next ones look elsewhere
        moves.Add({from.drawnObject, place});
        return true;
    });
    for (const MoveObjectHelper& move : moves) MakeRoomAndMove(move);
    for (const MoveObjectHelper& from : homeless) {
        LogError("没有找到合适的位置");
        from.drawnObject->ForcePushHomelessObjectToNewLocationOrOrb(from.metaCell);
    }
}

template <int limit>
void MoveSelectedObjToLeftBorder() {
    if (IsOffWorldMap()) MoveToCorner(SROptions::GetSelectedObjects(true), limit);
}
}  // namespace

void AddCampTools() {
    DeveloperPanel::Add(
        "203_家园工具",
        {{"RingLootOrb", "整理奖励球",
          [] { return IsInCamp("清除物品") ? BoardOrbs::ListLootOrb() : void(); }},
         {"CreateLootOrb", "生成奖励球", &CreateGemOrbs},
         {"CreateFlowerLootOrb", "生成Flower奖励球", &CreateFlowerOrbs},
         {"CreateFlowerLootOrbR", "生成Flower奖励球R", &CreateFlowerOrbsReversed},
         {"CreateSpriteOrb", "生成配置图片的道具泡泡", &CreatePictureOrbs},
         {"HighlightWhenLocked", "锁定同时高亮", Field<&Options::HighlightWhenLocked>, 998},
         {"MakeAllObjectLock", "锁定所有道具", &LockAll, 999},
         {"MoveSelectedObjToLeftBorder_All", "将选中物品种类转移到地图左下角_全部",
          &MoveSelectedObjToLeftBorder<999>},
         {"MoveSelectedObjToLeftBorder_5", "将选中物品种类转移到地图左下角", &MoveSelectedObjToLeftBorder<5>},
         {"ShowRechargeInfoSelected", "显示选中物体的充能信息", &PrintChargeInfo},
         {"RemoveSameDrawnObject", "清空当前选中的同类物品", &RemoveAllSelectedTypeObject},
         {"MakeDeath", "选中地块变为死地", &KillSelectedLand}});
}
