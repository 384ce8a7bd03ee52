#include "objects/farm/FarmAreaMgr.h"

#include <fmt/format.h>

#include "fx/FloatingText.h"
#include "objects/farm/Component_VezWorkerBar.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectAnim.h"

void FarmAreaMgr::StopFarm(FogGroupID area) {
    if (int* working = FarmingArea.Find(area)) --*working;
}

List<Ref<DrawnObject>> FarmAreaMgr::GetCountOfRequestedItemAvailableInLevel(const std::string& name) {
    List<Ref<DrawnObject>> usable;
    auto kind = MatchObjectDefinition::S().Definitions[name];
    if (const auto* all = kind ? DrawnObject::Here().DrawnObjectLists.TryGetValue(kind) : nullptr)
        for (const Ref<DrawnObject>& object : *all)
            if (object && object->AvailableForGeneralUse() && object->MayBeTaken()) usable.Add(object);
    return usable;
}

bool FarmAreaMgr::IsAllThere(const OrderDefinition::Goods& goods) {
    for (const auto& [name, count] : goods)
        if (GetCountOfRequestedItemAvailableInLevel(name).Count() < count) return false;
    return !goods.IsEmpty();
}

/// Goods and time are taken off in the same frame, so that no save has one without the other.
bool FarmAreaMgr::SubmitOrder(Ref<DrawnObject> land, const OrderDefinition::Goods& goods) {
    constexpr int k_shareOfTheTime = 2;
    if (!land->WorkBar->CanSpeedUp() || !IsAllThere(goods)) return false;
    List<Ref<DrawnObject>> taken;
    for (const auto& [name, count] : goods) {
        List<Ref<DrawnObject>> usable = GetCountOfRequestedItemAvailableInLevel(name);
        for (int i = 0; i < count; ++i) taken.Add(usable[i]);
    }
    for (const Ref<DrawnObject>& item : taken) ObjectAnim::HandOver(item, land, item == taken.Last());
    int seconds = land->WorkBar->Event_SpeedUpWork(k_shareOfTheTime, 1);
    FloatingText::CreateInfoText(fmt::format("- {}s", seconds), InfoTextColorID::Green, land,
                                 TextAppearLocationID::Right);
    return true;
}
