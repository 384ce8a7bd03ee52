#include "save/engine/SaveLoad.h"

#include "core/game/Game.h"
#include "core/game/LoadScript.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/LocalBinaryDBMgr.h"
#include "server/client/RewardData.h"
#include "worldmap/discoveries/Menu_ItemsDiscovered.h"

namespace {
SaveData_DrawnObject Create(const std::string& objectName, CreateReason reason) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(objectName);
    if (!kind) throw InvalidOperation("a reward of an unknown kind: " + objectName);
    return DrawnObject::Create_SaveData(kind, reason);
}

struct Waiting : ILazySaveData {
    SaveData_BringHome rewards;
    bool hasChanged = false;

    bool IsDirty() const override { return hasChanged; }
    SaveFiles::File GetSaveData() override { return records::Export(rewards); }
};
template <class F>
void Change(F change) {
    change(Static<Waiting>().rewards);
    Static<Waiting>().hasChanged = true;
    SaveLoad::S().ChangedBringHome.CallEach("what waits for the camp");
}
void Restore() {
    Waiting& waiting = Static<Waiting>();
    waiting.rewards =
        ZoSaveLoad::LoadIfSound<SaveData_BringHome>(ZoSaveLoad::BRING_HOME).value_or(SaveData_BringHome());
    waiting.hasChanged = false;
    ZoSaveLoad::S()._lazySaveDatas.Set(ZoSaveLoad::BRING_HOME, &waiting);
}
}  // namespace

void SaveLoad::Register() {
    // Must come before anything that gives rewards during the load.
    LoadScript::Restore(LoadScriptID::SavedGame, &Restore);
}

const SaveData_BringHome& SaveLoad::LoadBringHomeData() {
    return Static<Waiting>().rewards;
}
void SaveLoad::ReplaceBringHomeRewards(const SaveData_BringHome& old, const SaveData_BringHome& present) {
    Change([&](SaveData_BringHome& waiting) {
        waiting.Clean(old);
        auto& all = waiting.m_drawnObjectsData;
        all.insert(all.end(), present.m_drawnObjectsData.begin(), present.m_drawnObjectsData.end());
    });
}

SaveData_DrawnObject SaveLoad::AddItemToSavedBringHomeRewards(const std::string& objectName,
                                                              BringHomeType bringType, CreateReason reason) {
    SaveData_DrawnObject object = Create(objectName, reason);
    object.m_bringHomeType = bringType;
    AddItemToSavedBringHomeRewards(object);
    return object;
}
void SaveLoad::AddItemToSavedBringHomeRewards(const SaveData_DrawnObject& object) {
    Change([&](SaveData_BringHome& waiting) { waiting.m_drawnObjectsData.push_back(object); });
}
void SaveLoad::AddPrefabToSavedBringHomeRewards(const std::string& objectName) {
    Change([&](SaveData_BringHome& waiting) { waiting.m_prefabs.push_back(objectName); });
    if (auto* kind = MatchObjectDefinition::S().Definitions.TryGetValue(objectName))
        Menu_ItemsDiscovered::TryItemDiscovered(*kind);
}
void SaveLoad::AddItemRewardToEventLevel(const List<RewardData>& rewards, const std::string& eventId) {
    SaveData_BringEvent event{.m_eventId = eventId};
    for (const RewardData& reward : rewards)
        for (int i = 0; i < reward.num; ++i)
            event.m_drawnObjectsData.push_back(Create(reward.id, CreateReason::Default));
    Change([&](SaveData_BringHome& waiting) { waiting.m_drawnObjectsEvent.push_back(event); });
}

Task<> SaveLoad::AskToDeleteAll() {
    auto question = ModalGeneric2ButtonDefinition::Create(
        "WARNING!", "Do you want to delete ALL SAVE DATA? This includes your balance of currencies!",
        "DELETE SAVES");
    if (co_await PopupManager::ShowAsync(question)) DELETE_ALL_SAVES_CONFIRMED();
}
void SaveLoad::DELETE_ALL_SAVES() {
    AskToDeleteAll().Forget();
}
void SaveLoad::DELETE_ALL_SAVES_CONFIRMED() {
    if (auto& files = ZoSaveLoad::S().localManager) files->DeleteAllBinaryFiles();
    if (ZoSyncManager::IsEnabled()) ZoSyncManager::Instance()->ClearAllData();
    // The backup would refuse the new game, which is behind the old one in everything.
    if (auto player = ZoSyncManagerSQLite::Player())
        LocalBinaryDBMgr::GetInstance().DeleteAllFile(player->BackupName());
    Game::ReloadFromSave();
}
