// Replacing the current save with another one.
#include "core/app/Utils.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/engine/ZoSyncManager.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"

std::string Utils::SaveQuestion(const std::vector<ZoKeyValuePair>& files) {
    const MetaInfoSaveData save = SyncDataFromDB(files).Summary();
    return Format(Localization::Get("Script/Login_LoaddateSave_Info"), save.DragonPower, save.Tiled,
                  save.Leaf, ToText(save.Gem) + "/" + ToText(save.GemCap),
                  ToText(save.Stone) + "/" + ToText(save.StoneCap));
}

Task<> Utils::LoadBinaryDate(std::optional<std::string> save, std::string note) {
    if (!save) {
        ToastMgr::Toast("Not Found Local SaveData");
        co_return;
    }
    auto files = ZoSyncManager::DecodeBinary2SyncObjects(*save);
    if (!files) co_return;
    auto question = ModalGeneric2ButtonDefinition::Create(
        Localization::Get("Dialogs/Settings_OpenTipsButton"), SaveQuestion(*files));
    if (!co_await PopupManager::ShowAsync(question, PopupAdditionMode::REPLACE)) co_return;
    LogInfo("载入新存档");
    if (co_await ZoSaveLoad::LoadDataFromZoKeyValueParis(*files))
        Logger::LogNetwork(note);
    else
        ToastMgr::Toast(Localization::Get("Script/SystemSave_30"));
}
