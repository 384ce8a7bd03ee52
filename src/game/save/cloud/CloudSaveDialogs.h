#pragma once
#include "engine/core/Component.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"
#include "save/cloud/ZoCloudSaveManager.h"

class UiLabel;

/// There are two saves, and the player must choose one.
class CloudSaveMismatchPopupDefinition : public ModalDialogDefinition {
public:
    enum class Type { SAVE_FOUND, LOCAL_CHOICE, VERSION_INCOMPATIBLE };
    CloudSaveMismatchPopupDefinition(Type type, ZoCloudSaveMismatch mismatch)
        : ModalDialogDefinition(type == Type::SAVE_FOUND     ? "ModalCloudSaveFound"
                                : type == Type::LOCAL_CHOICE ? "ModalCloudLocalChoice"
                                                             : "ModalCloudSaveVersionIncompatible"),
          Mismatch(std::move(mismatch)) {}
    const ZoCloudSaveMismatch Mismatch;
};

/// Shows both saves.
class Modal_CloudSaves : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Modal_CloudSaves>& fields);

private:
    void KeepLocalPressed();
    void CheckForUpdatesPressed();

    Ref<UiLabel> m_label_dateTime, m_label_starProgress_cloud, m_label_starProgress_local,
        m_label_dragonPowerProgress_cloud, m_label_dragonPowerProgress_local, m_label_save_cloudHeader,
        m_label_save_localHeader;
};

/// The player chooses one of them. A save from a newer version can only be chosen after an update.
class Modal_CloudSaveFound : public Modal_CloudSaves {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Modal_CloudSaveFound>& fields);

private:
    void RetrievePressed();

    Ref<UiLabel> m_subheader_incompatible;
    Ref<Node> m_subheader_normal, m_cloudSaveArea_normal, m_cloudSaveArea_incompatible;
};

/// The player chose the cloud's save, which is from a newer version: shows both version numbers.
class Modal_CloudSaveVersionIncompatible : public Modal_CloudSaves {
public:
    static void Show(ZoCloudSaveMismatch mismatch, const Shared<ModalDialogDefinition>& asked);
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Modal_CloudSaveVersionIncompatible>& fields);

private:
    Ref<UiLabel> m_label_remoteAppVersion, m_label_localAppVersion;
};

/// The player keeps this device's save, and may also upload it.
class Modal_CloudSaveUploadChoice : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void Describe(Fields<Modal_CloudSaveUploadChoice>& fields);

private:
    void UploadPressed();
    static Task<> Upload(std::string version);
};
