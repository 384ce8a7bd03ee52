#include "objects/behaviours/Component_Jackpot.h"

#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "loot/LootTable.h"
#include "objects/behaviours/Component_OnTapBehavior.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/records/ObjectRecords.h"

void Component_Jackpot::AddTo(Ref<DrawnObject> object) {
    if (!object->Definition->TapUseJackpot) return;
    auto jackpot = object->GetComponent<Component_Jackpot>();
    if (!jackpot) jackpot = object->AddComponent<Component_Jackpot>();
    if (!jackpot->Init()) Destroy(Ref<Component>(jackpot));
}
void Component_Jackpot::AddToLoaded(Ref<DrawnObject> object, const SaveData_DrawnObject& record) {
    if (record.m_existsJackpot && object->Definition->TapUseJackpot)
        object->AddComponent<Component_Jackpot>();
}

bool Component_Jackpot::Init() {
    Ptr<LootTable> table = Component_OnTapBehavior::TapTable(*GetComponent<DrawnObject>());
    Ptr<LootAdsDefinition> group = table ? table->GetLootAdsDefinition() : nullptr;
    if (!group) {
        LogError("点击生成的掉落组,不符合要求.移除该数据");
        return false;
    }
    List<int> saved = _jackpot.GetSaveDataObject();
    _jackpot = group->GetJackpot();
    _jackpot.LoadFromSaveData(saved);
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
