#include "creatures/OwnedMonsterManager.h"

#include "board/grid/Board.h"
#include "core/game/Game.h"
#include "core/objects/Globals.h"
#include "creatures/Monster.h"
#include "creatures/MonsterDefinition.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "fx/FloatingText.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/OwnedMonstersRecord.h"
#include "sound/AudioManager.h"

namespace {
struct Registry {
    std::optional<SaveData_OwnedMonsters> data;
    Map<std::string, int> count;  // by the dragons' templates

    static Registry& Get() { return Static<Registry>(); }
    /// None (logged) until the saves have been read.
    Map<uint64_t, SaveData_DrawnObject>* Dragons(const std::string& complaint) {
        if (data) return &data->OwnedMonsters;
        LogError("[OwnedMonsters]" + complaint);
        return nullptr;
    }
    void Put(SaveData_DrawnObject record) {
        auto* dragons = Dragons("尝试在初始化完成之前添加精灵: " + record.m_prefabName);
        if (!dragons) return;
        if (!dragons->Contains(record.m_guid)) ++count.GetOrAdd(record.m_prefabName);
        dragons->Set(record.m_guid, std::move(record));
    }
};

/// When a board is being left, it is already saved, or another save has replaced it.
bool IsLeavingBoard() {
    return Game::S().IsChangingScenes && Game::S().GameState != GameStateID::InLevel;
}
bool BelongsToOwned(const Monster& dragon) {
    return dragon.ShouldSave() && dragon.HasAHome();
}
}  // namespace

void OwnedMonsterManager::Init(const SaveData_OwnedMonsters& record) {
    if (Registry::Get().data)
        LogWarning(
            "[OwnedMonsters] Initializing OwnedMonsters when we already have loaded owned monsters data!");
    if (record.OwnedMonsters.IsEmpty())
        LogWarning(
            "[OwnedMonsters] Initialized OwnedMonsters with null data. This should only happen for a new "
            "user.");
    Registry::Get().data = record;
}
void OwnedMonsterManager::Save(SaveData_OwnedMonsters& record) {
    if (!Registry::Get().data) return;
    UpdateAllOwnedMonsterDataFromCurrentLevel();
    record = GetSaveData();
}
const SaveData_OwnedMonsters& OwnedMonsterManager::GetSaveData() {
    static const SaveData_OwnedMonsters none;
    if (const auto& data = Registry::Get().data) return *data;
    LogError("[OwnedMonsters] Tried to get save data from OwnedMonsters, but loaded monster data is null!");
    return none;
}

// ---- What the store knows of a dragon ----

void OwnedMonsterManager::UpdateMonsterData(Ref<Monster> dragon) {
    if (IsLeavingBoard()) return;
    if (!BelongsToOwned(*dragon)) return TryRemoveMonster(dragon);
    Registry::Get().Put(dragon->GetSaveDataObject());
}

void OwnedMonsterManager::UpdateMonsterData(const MonsterInfo& info) {
    if (IsLeavingBoard()) return;
    Registry& registry = Registry::Get();
    auto* dragons = registry.Dragons(" 尝试在初始化完成之前UpdateMonsterData: " + std::to_string(info.Guid));
    if (!dragons) return;
    const SaveData_DrawnObject* known = info.Record ? info.Record.get() : dragons->Find(info.Guid);
    if (!known || !known->m_monsterData) return;
    SaveData_DrawnObject record = *known;
    record.m_monsterData->m_name = info.Name;
    record.m_monsterData->MonsterStatus = info.StateID;
    registry.Put(std::move(record));
}
void OwnedMonsterManager::UpdateMonsterData(SaveData_DrawnObject record) {
    Registry::Get().Put(std::move(record));
}

void OwnedMonsterManager::UpdateAllOwnedMonsterDataFromCurrentLevel() {
    if (IsLeavingBoard()) return;
    for (const Ref<Monster>& dragon : List(Monster::S().Monsters)) {
        if (!dragon) continue;
        if (BelongsToOwned(*dragon))
            Registry::Get().Put(dragon->GetSaveDataObject());
        else if (dragon->m_deathReason == DeathReasonID::Sold)  // the player has already been paid
            TryRemoveMonster(dragon);
    }
}

void OwnedMonsterManager::TryRemoveMonster(Ref<Monster> dragon) {
    if (IsLeavingBoard()) return;
    Registry& registry = Registry::Get();
    auto* dragons = registry.Dragons(" Tried to remove monster before initializing: " + dragon->PrefabName);
    if (!dragons || !dragons->Remove(dragon->Guid())) return;
    if (int* count = registry.count.Find(dragon->PrefabName); count && *count > 0)
        --*count;
    else
        LogError("不应该出现的Monster移除计数:" + dragon->PrefabName);
}

// ---- Questions ----

int OwnedMonsterManager::GetOwnedMonstersCount() {
    const auto& data = Registry::Get().data;
    return data ? data->OwnedMonsters.Count() : 0;
}
int OwnedMonsterManager::GetMonsterCount(const std::string& prefabName) {
    return Registry::Get().count.Get(prefabName);
}

std::vector<SaveData_DrawnObject> OwnedMonsterManager::GetMonstersWithCurrentLevel(
    const std::string& levelId) {
    Registry& registry = Registry::Get();
    registry.count.Clear();
    std::vector<SaveData_DrawnObject> found;
    auto* dragons = registry.Dragons(" Tried to get monster before initializing: " + levelId);
    if (!dragons) return found;
    for (const auto& [guid, record] : *dragons)
        if (record.m_monsterData && record.m_monsterData->m_currentLevelID == levelId) {
            ++registry.count.GetOrAdd(record.m_prefabName);
            found.push_back(record);
        }
    return found;
}

bool OwnedMonsterManager::ShouldSaveMonsterToNormalLevelFile(const Monster& dragon) {
    return dragon.ShouldSave() && !dragon.HasAHome() && !dragon.m_currentLevelID.empty();
}

const SaveData_DrawnObject* OwnedMonsterManager::GetMonsterOfTypeFromHomeArea(
    MonsterTypeID type, bool allowMonstersThatAreCarryingSomething) {
    auto* dragons = Registry::Get().Dragons(" Tried to get monster from home area before initializing: " +
                                            EnumText(type));
    if (!dragons) return nullptr;
    auto fits = [&](const SaveData_DrawnObject& record) {
        if (!record.m_monsterData || !record.m_monsterData->IsAtHome()) return false;
        if (record.m_monsterData->MonsterStatus == MonsterStateID::Farming) return false;
        if (!allowMonstersThatAreCarryingSomething && record.m_monsterData->m_carryObject) return false;
        Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(record.m_prefabName);
        auto* breed = dynamic_cast<MonsterDefinition*>(kind.Get());
        return breed && (type == MonsterTypeID::RANDOM || breed->MonsterType == type);
    };
    std::vector<const SaveData_DrawnObject*> all;
    for (const auto& dragon : *dragons) all.push_back(&dragon.value);
    // The first match, searching from a random position and wrapping around.
    size_t begin = all.empty() ? 0 : size_t(Globals::RandomInt(0, int(all.size()) - 1));
    for (size_t i = 0; i < all.size(); ++i)
        if (const auto* record = all[(begin + i) % all.size()]; fits(*record)) return record;
    return nullptr;
}

// ---- Going home ----

namespace {
void SendHome(SaveData_Monster& dragon) {
    dragon.m_currentLevelID = dragon.m_homeLevelID;
    dragon.m_carryObject = {};  // what it carried stays there
}
}  // namespace

void OwnedMonsterManager::ResetLevelMonsters(const std::string& levelId) {
    auto* dragons = Registry::Get().Dragons(" Tried to unsummon monster before initializing");
    if (!dragons) return;
    std::vector<SaveData_DrawnObject> sent;
    for (auto& [guid, record] : *dragons)
        if (auto& part = record.m_monsterData;
            part && part->m_currentLevelID == levelId && !part->m_homeLevelID.empty()) {
            SendHome(*part);
            sent.push_back(record);
        }
    if (sent.empty()) return;
    ZoSaveLoad::Save(GetSaveData(), ZoSaveLoad::MONSTERS);
    // Outside the camp, they are there at the next visit.
    if (Game::S().GameState != GameStateID::InLevel || !Game::InHomeCampArea()) return;
    for (const SaveData_DrawnObject& record : sent) {
        ++Registry::Get().count.GetOrAdd(record.m_prefabName);
        Board::Instance()->LoadOwnedDragon(record);
    }
}

void OwnedMonsterManager::UnSummon(Ref<Monster> dragon) {
    dragon->TryForceDropCarriedItem(true);
    dragon->m_currentLevelID = dragon->m_homeLevelID;
    if (auto* dragons = Registry::Get().Dragons(" Tried to unsummon monster before initializing"))
        if (SaveData_DrawnObject* record = dragons->Find(dragon->Guid()); record && record->m_monsterData)
            SendHome(*record->m_monsterData);
    Globals::CreateFromPrefabAt("ParticleRoot_UnSummon", dragon->DrawnObjectPosition());
    AudioManager::PlayAt("SFX_UnSummonDragon", dragon->GetNode());
    FloatingText::CreateInfoText(Localization::Get("Script/Info_ReturningToCamp"), InfoTextColorID::Green,
                                 dragon);
    dragon->CreateMatchParticles();
    if (!dragon->TrySetToSetToDying(DeathReasonID::UnSummoned, false, k_unSummonTime))
        dragon->DestroyDrawnObject(DeathReasonID::UnSummoned);
    ZoSaveLoad::SavePlayerData();  // together with the board that it leaves
}
