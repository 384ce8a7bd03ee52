#include "save/cloud/Register.h"

#include "core/game/SavedParts.h"
#include "save/cloud/CloudNote.h"
#include "save/cloud/CloudSaveDialogs.h"
#include "save/cloud/Component_NGUI_ModalCloudMode.h"
#include "save/cloud/Component_SwitchingPhone.h"
#include "save/cloud/Modal_CloudSaveSettings.h"
#include "save/records/PlayerRecord.h"
#include "save/store/PlayersNotes.h"

void RegisterCloudSave() {
    RegisterComponent<CloudNote>();
    RegisterComponent<Modal_CloudSaveFound>();
    RegisterComponent<Modal_CloudSaveVersionIncompatible>();
    RegisterComponent<Modal_CloudSaveUploadChoice>();
    RegisterComponent<Modal_CloudSaveSettings>();
    PlayersNotes::Add(Modal_CloudSaveSettings::k_collected);
    RegisterComponent<HUD_Button_CloudSettings>();
    RegisterComponent<Component_NGUI_ModalCloudMode>();
    RegisterComponent<Component_SwitchingPhone>();
    SavedParts<SaveData_PlayerData>::AddPairs([](auto& saved, auto copy) {
        copy(saved.cloudDBSaveTime.m_timestamp, ZoCloudSaveManager::Instance().cloudDBWriteTime);
        copy(saved.cloudDBReadTime.m_timestamp, ZoCloudSaveManager::Instance().cloudDBReadTime);
    });
}
