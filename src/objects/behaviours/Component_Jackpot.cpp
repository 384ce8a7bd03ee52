#include "objects/behaviours/Component_Jackpot.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "loot/LootTable.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/ObjectRecords.h"

void Component_Jackpot::AddTo(Ref<DrawnObject> object) {
    if (!object->Definition->TapUseJackpot || object->GetComponent<Component_Jackpot>()) return;
    auto jackpot = object->AddComponent<Component_Jackpot>();
    if (jackpot->Init())
        jackpot->_jackpot.Reset();
    else
        Destroy(Ref<Component>(jackpot));
}
void Component_Jackpot::AddToLoaded(Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
    if (record.m_existsJackpot) AddTo(object);
}

bool Component_Jackpot::Init() {
    const auto& taps = GetComponent<DrawnObject>()->Definition->TapBehavior;
    Ptr<LootTable> table = taps && !taps->CreateOnTap.empty()
                               ? LootTable::GetLoot_CreateIfNecessary(taps->CreateOnTap)
                               : nullptr;
    Ptr<LootAdsDefinition> group = table && table->IsNewLoot ? table->GetLootAdsDefinition() : nullptr;
    if (!group) {
        LogError("点击生成的掉落组,不符合要求.移除该数据");
        return false;
    }
    _jackpot = group->GetJackpot();
    return true;
}

LootAdsDefinition::Drawn Component_Jackpot::Prob() {
    if (_jackpot.IsEmpty()) _jackpot.Reset();
    return _jackpot.Prob();
}

void Component_Jackpot::SavePart(SaveData_DrawnObject& record) const {
    record.m_existsJackpot = true;
    record.m_jackpotIndex = _jackpot.GetSaveDataObject().Items();
}
void Component_Jackpot::LoadPart(const SaveData_DrawnObject& record) {
    if (record.m_existsJackpot) _jackpot.LoadFromSaveData(List<int>(record.m_jackpotIndex));
}
