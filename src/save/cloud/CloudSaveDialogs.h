#pragma once
#include "engine/core/Component.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;

/// There are two saves, and the player says which one counts.
class CloudSaveMismatchPopupDefinition : public ModalDialogDefinition {
public:
    enum class Type { SAVE_FOUND, LOCAL_CHOICE };
    CloudSaveMismatchPopupDefinition(Type type, ZoCloudSaveMismatch mismatch)
        : ModalDialogDefinition(type == Type::SAVE_FOUND ? "ModalCloudSaveFound" : "ModalCloudLocalChoice"),
          Mismatch(std::move(mismatch)) {}
    const ZoCloudSaveMismatch Mismatch;
};

/// Shows both saves. One from a newer game can't be taken before an update.
class Modal_CloudSaveFound : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Modal_CloudSaveFound>& fields);

private:
    void RetrievePressed();
    void KeepLocalPressed();
    void CheckForUpdatesPressed();

    Ref<UiLabel> m_label_dateTime, m_label_starProgress_cloud, m_label_starProgress_local,
        m_label_dragonPowerProgress_cloud, m_label_dragonPowerProgress_local, m_label_save_cloudHeader,
        m_label_save_localHeader, m_subheader_incompatible;
    Ref<Node> m_subheader_normal, m_cloudSaveArea_normal, m_cloudSaveArea_incompatible;
};

/// The player keeps the save of this device: it may go to the cloud, too.
class Modal_CloudSaveUploadChoice : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void Describe(Fields<Modal_CloudSaveUploadChoice>& fields);

private:
    void UploadPressed();
    static Task<> Upload(std::string version);
};
