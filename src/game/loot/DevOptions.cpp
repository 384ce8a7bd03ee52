#include "board/grid/Board.h"
#include "core/app/SROptions.h"
#include "core/objects/Globals.h"
#include "engine/platform/DeveloperPanel.h"
#include "loot/BoardOrbs.h"
#include "loot/LootBundle.h"
#include "loot/LootController.h"
#include "loot/LootOrb.h"
#include "loot/Register.h"
#include "loot/VictoryChestManager.h"
#include "objects/merge/DrawnObject.h"

namespace {
struct Options {
    float OrbX = 0.25f;
};

/// Turns a bubble with a single thing into that thing, where it is.
void FallDown(const Ref<DrawnObject>& orb) {
    const Shared<LootBundle>& loot = orb->m_customLootBundle;
    if (!loot || loot->Count() != 1 || !orb->IsInAKillableState()) return;
    Ref<DrawnObject> item = loot->TryDrop_CheckFreeCells();
    if (!item) return;
    constexpr Vector2 k_below{0, -0.2f};
    item->SetRootPosition(orb->Position2D() + k_below);
    Globals::MoveDropToFreeMetaCell(item, ObjectPlacementMoveTypeID::Swoop, false, true);
    orb->TrySetToSetToDying(DeathReasonID::Debug);
}
void LandAll() {
    if (!Board::Exists()) return;
    for (const Ref<DrawnObject>& orb : BoardOrbs::GetAllOrbs())
        if (Board::Instance()->GetCell(orb->Position2D())) FallDown(orb);
}

void LineUpFromSelected() {
    Ref<DrawnObject> object = SROptions::GetSelectedObject();
    if (object) BoardOrbs::ListLootOrbPosition(int(object->X()), int(object->Y()));
}
void PutSelectedIntoBubble() {
    Ref<DrawnObject> object = SROptions::GetSelectedObject();
    if (object && object->ShouldSave() && LootOrb::CreateFromInstance(object))
        object->DestroyDrawnObject(DeathReasonID::ToBubble);
}
}  // namespace

void AddBubbleOptions() {
    DeveloperPanel::Add(
        "测试orb",
        {{"ChangeOrbNumberVisible", "奖励球数量显示切换", [] { LootController::OnShowNumberToggle(); }},
         {"ChangeOrbColor", "奖励球数量显示切换", [] { LootController::OnOrbColorChange(); }},
         {"ChangeOrbText", "奖励球文字显示切换", [] { LootController::OnOrbTextChange(); }}});
    DeveloperPanel::Add("orb位置调整",
                        {{"ResortOrbColor", "重新排序",
                          [] {
                              if (Board::Exists()) BoardOrbs::AskToListLootOrb();
                          }},
                         {"TapAllOrbsOverCell", "气泡落地", [] { LandAll(); }},
                         {"TapAllOrbsOverCell_Select", "选中气泡落地",
                          [] {
                              if (Ref<DrawnObject> orb = SROptions::GetSelectedObject()) FallDown(orb);
                          }},
                         {"TapAllOrbs", "戳破气泡",
                          [] {
                              if (Board::Exists()) BoardOrbs::TapAllLootOrb().Forget();
                          }},
                         {"ResortOrbColorByObj", "重新排序_选中物品", [] { LineUpFromSelected(); }},
                         {"OrbX", "奖励球位置", Field<&Options::OrbX>}});
    DeveloperPanel::Add("宝箱", {{"LootBoxInfo", "显示掉落概率", Field<&SROptions::LootBoxInfo>},
                                 {"ReduceChestTime", "解锁中的宝箱剩余30秒",
                                  [] { VictoryChestManager::Debug_ReduceUnlockTimeInUnlockingChest(); }}});
    DeveloperPanel::Add("测试", {{"RefineOrbs", "合并气泡", [] { BoardOrbs::MergeAllOrb(); }},
                                 {"DrawnObject2Loot", "选中物体.变为气泡", [] { PutSelectedIntoBubble(); }}});
}
