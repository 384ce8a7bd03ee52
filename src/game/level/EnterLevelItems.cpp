#include "level/EnterLevelItems.h"

#include <algorithm>

#include "core/events/GameEvents.h"
#include "core/objects/Globals.h"
#include "core/services/ZoServices.h"
#include "level/Component_LevelMeter.h"
#include "loot/LootAdsDefinition.h"
#include "objects/behaviours/OnTapBehaviorDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "save/engine/SaveLoad.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/LevelRecords.h"
#include "save/records/TakeHomeRecords.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char *k_file = "_EnterLevelItem", *k_isMended = "BUG_EVENT_LEVEL_PANEL";

void FixEventLevelPanelBug() {
    GameEventLoadHomeSaveData::Unlisten(&FixEventLevelPanelBug);
    auto taken = ZoSaveLoad::LoadIfSound<SaveData_EnterLevelItem>(k_file);
    const auto& camp = SaveData_Level::S().CurrentLoadedData;
    if (taken && !taken->items.empty() && camp) {
        SaveData_EnterLevelItem present;
        for (const SaveData_DrawnObject& object : camp->m_drawnObjectsData)
            if (std::count(taken->items.begin(), taken->items.end(), object.m_guid))
                present.items.push_back(object.m_guid);
        ZoSaveLoad::Save(present, k_file);
    }
    ZoSaveLoad::MarkOnceSaved(k_isMended).Forget();
}

/// Brings home the reward that a thing with a list of levels has for winners of one of them.
void BringRewardHome(const SaveData_DrawnObject& door) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(door.m_prefabName);
    if (!kind || !kind->TapBehavior || kind->TapBehavior->Event_CustomTapFunctionAlways.empty() ||
        kind->TapBehavior->Event_CustomTapFunctionAlways[0] != "CustomCall_ShowEventLevelListPanel")
        return;
    Ptr<LootAdsDefinition> loot = LootAdsDefinition::Find(kind->ExtraLootID);
    LootAdsDefinition::Drawn drawn = loot ? loot->Prob() : std::nullopt;
    if (!drawn) return;
    for (const auto& [name, count] : *drawn)
        for (int i = 0; i < count; ++i)
            SaveLoad::AddItemToSavedBringHomeRewards(name, BringHomeType::Level,
                                                     CreateReason::CreateLevelLootOrb);
}
}  // namespace

void EnterLevelItems::AddWonDoor(uint64_t guid) {
    auto won = ZoSaveLoad::LoadIfSound<SaveData_EnterLevelItem>(k_file).value_or(SaveData_EnterLevelItem());
    won.items.push_back(guid);
    ZoSaveLoad::Save(won, k_file);
}

void EnterLevelItems::RewardWonDoors() {
    auto won = ZoSaveLoad::LoadIfSound<SaveData_EnterLevelItem>(k_file);
    const auto& loaded = SaveData_Level::S().CurrentLoadedData;
    if (!won || won->items.empty() || !loaded) return;
    auto camp = std::make_shared<SaveData_Level>(*loaded);
    for (SaveData_DrawnObject& door : camp->m_drawnObjectsData) {
        if (!std::ranges::count(won->items, door.m_guid)) continue;
        if (door.MLevelItem) door.MLevelItem->MStatus = int(ItemLevelStaus::COMPLETE);
        try {
            BringRewardHome(door);
        } catch (...) {
            LogError("发放关卡列表通关道具失败:" + CurrentErrorText());
        }
    }
    SaveFiles files = ZoSaveLoad::GetEssentialSaveObjects();  // in one write with the rewards
    files.trees.Set(k_file, records::Export(SaveData_EnterLevelItem()));
    files.trees.Set(ZoSaveLoad::GetLevelFileName(Globals::k_homeLevelID), records::Export(*camp));
    ZoSaveLoad::Save(std::move(files));
    SaveData_Level::S().CurrentLoadedData = std::move(camp);
}

void EnterLevelItems::CheckEventLevelPanelBug() {
    if (ZoServices::IsReady() && !ZoServices::GetDB().GetBool(k_isMended))
        GameEventLoadHomeSaveData::Listen(&FixEventLevelPanelBug);
}
