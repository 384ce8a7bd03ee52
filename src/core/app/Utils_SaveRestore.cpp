// Another save in the place of the present one.
#include "core/app/Utils.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/logging/LoggerManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/SyncDataFromDB.h"
#include "ui/ToastMgr.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

namespace {
Shared<ModalDialogDefinition> Question(const MetaInfoSaveData& save) {
    std::string text = Format(Localization::Get("Script/Login_LoaddateSave_Info"), save.DragonPower,
                              save.Tiled, save.Leaf, ToText(save.Gem) + "/" + ToText(save.GemCap),
                              ToText(save.Stone) + "/" + ToText(save.StoneCap));
    return ModalGeneric2ButtonDefinition::Create(Localization::Get("Dialogs/Settings_OpenTipsButton"), text);
}

/// All files of the new save, and none of the old ones, as one change. Throws, with nothing changed, for a
/// file that can't be read.
ZoSyncAction MakeAction(const std::vector<ZoKeyValuePair>& files, const ZoMutableSnapshot& present) {
    ZoSyncAction action(SyncType::Synchronous);
    for (const auto& file : present.GetFileData()) action.Add(SyncAction_ClearFile(file.key));
    for (const auto& file : present.GetFileDataBin()) action.Add(SyncAction_ClearFile(file.key));
    for (const ZoKeyValuePair& file : files) {
        auto change = ZoSaveLoad::ReadStoredFile(file);
        if (!change) throw FormatError("the save holds a damaged " + file.key);
        action.Add(*std::move(change));
    }
    return action;
}
void ReplaceSave(const std::vector<ZoKeyValuePair>& files) {
    ZoSyncManager::Unprotected scope;  // another save has its own camp and dragons, or none yet
    Ref<ZoSyncManager> store = ZoSyncManager::Instance();
    // What is in memory then is half of each save; the store ends play.
    if (!store->ApplyActionToGameState(MakeAction(files, store->GetSnapshot())))
        throw InvalidOperation("the new save was refused");
}
}  // namespace

Task<> Utils::LoadBinaryDate(std::optional<std::string> save) {
    if (!save) {
        ToastMgr::Toast("Not Found Local SaveData");
        co_return;
    }
    auto files = ZoSyncManager::DecodeBinary2SyncObjects(*save);
    if (!files) co_return;
    Shared<ModalDialogDefinition> question = Question(SyncDataFromDB(*files).Summary());
    if (!co_await PopupManager::ShowAsync(question, PopupAdditionMode::REPLACE)) co_return;
    LogInfo("载入新存档");
    co_await ZoSyncManager::Instance()->FlushAsync();
    ZoSyncManagerSQLite::KeepCopy(ZoSyncManagerSQLite::k_replaced);
    ReplaceSave(*files);
    Game::ReloadFromSave();
    ZoSaveLoad::SavePlayerData();
    LoggerManager::Logger().Debug("从本地加载二进制存档", LoggerManager::NetWorkEventID);
}
