// Merges started in the book: missing dragons come out of their homes.
#include <fmt/format.h>

#include "board/camera/CameraManager.h"
#include "core/app/Faults.h"
#include "core/game/GameSettings.h"
#include "creatures/Component_MonsterHome.h"
#include "creatures/Monster.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/text/Format.h"
#include "features/eggstorage/EggStorageMgr.h"
#include "level/GameActionHandler.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "worldmap/book/DragonBookController.h"
#include "worldmap/book/DragonBookPip.h"

namespace Texts = ScriptLocalization::Script;

namespace {
/// None if it works on a farm, or if its home is gone.
Ref<DrawnObject> LeaveHome(const MonsterInfo& dragon) {
    Ref<DrawnObject> home = dragon.CanMerge() ? DrawnObject::TryGetFromGuidMap(dragon.HouseID) : nullptr;
    return home && home->m_homeComponent ? home->m_homeComponent->ExitHomeForce(dragon.Guid) : nullptr;
}

Ref<DrawnObject> BringOut(uint64_t guid) {
    const MonsterInfo* inside = Monster::S().InActiveMonsters.Find(guid);
    return inside ? LeaveHome(MonsterInfo(*inside)) : DrawnObject::TryGetFromGuidMap(guid);
}
}  // namespace

void DragonBookController::OnMerge(uint64_t guid) {
    ZoAnalyticsHelper::SendUIEvent("InGame", "Merge");
    Ptr<DragonBookItem> item = m_book.GetItem(guid);
    if (!item) return LogError(fmt::format("找不到id为{}对应的 DragonBookItem", guid));
    std::string size = std::to_string(item->GroupSize());
    auto question = ModalGeneric2ButtonDefinition::Create(
        Replaced(Texts::MergeN(), "{N}", size),
        Replaced(Replaced(Texts::Dialog_ConfirmMerge_Body(), "{N}", size), "{PLURAL}",
                 item->kind->NamePlural()),
        Texts::Button_Merge());
    question->DeclineButtonLabel = Texts::Button_Cancel();
    question->FocalObject = item->kind->PrefabName;
    question->ConfirmCallback = {this, [this, guid] { MergeConfirmed(guid); }};
    PopupManager::Show(question);
}

void DragonBookController::MergeConfirmed(uint64_t guid) {
    PopupManager::RemoveFromQueue(DragonBookPip::k_book);
    Ptr<DragonBookItem> item = m_book.GetItem(guid);
    if (!item) return;
    // Copied, as the book's list changes when they come out.
    Ptr<MatchObjectDefinition> kind = item->kind;
    const int size = item->GroupSize();
    EggStorageMgr& storage = EggStorageMgr::GetInstance();
    if (item->IsStored() && !storage.CouldSend2Board()) return ToastMgr::Toast(Texts::Info_NeedMoreSpace());
    Ref<DrawnObject> leader = item->IsStored() ? storage.ExitEgg(item->StoredCell(), kind) : BringOut(guid);
    if (!leader) return;

    List<Ref<DrawnObject>> partners;
    auto isMissing = [&] { return partners.Count() + 1 < size; };
    for (const Ref<DrawnObject>& object : DrawnObject::Here().DrawnObjectLists[kind])
        if (isMissing() && object && object != leader && object->IsMergeableFromDragonBookUI())
            partners.Add(object);
    const Map<uint64_t, MonsterInfo> inside = Monster::S().InActiveMonsters;
    for (const auto& dragon : inside)
        if (isMissing() && dragon.value.Definition == kind)
            if (Ref<DrawnObject> partner = LeaveHome(dragon.value)) partners.Add(partner);
    if (isMissing()) partners.AddRange(storage.TakeOutForMerge(kind, size - 1 - partners.Count()));
    if (isMissing())
        return ReportFault(fmt::format("List of dragons to match is not the right size: {} of expected {}",
                                       partners.Count() + 1, size));

    if (Ref<Monster> dragon = leader->AsMonster(); dragon && CameraManager::Instance())
        dragon->OverrideMatchingTargetPosition = CameraManager::Instance()->Position();
    if (leader->MergeWith(partners) && GameSettings::S().DragonBookAutoOpen) m_mergedGuid.Add(leader->Guid());
}

void DragonBookController::OnAction(GameActionTypeID action, Ref<DrawnObject> object, int) {
    if (action == GameActionTypeID::Match && object && m_mergedGuid.Remove(object->Guid()))
        DragonBookPip::ShowDragonBook();
}
