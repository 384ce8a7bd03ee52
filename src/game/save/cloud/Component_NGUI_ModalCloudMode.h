#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiButton;
class UiLabel;

/// Lets players upload their save to the cloud, or download it, if they are signed in and some time has
/// passed since the last time.
class Component_NGUI_ModalCloudMode : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnEnable() override;
    /// For players who aren't signed in on the device.
    static void OpenLoginDialogForCloud();
    static void Describe(Fields<Component_NGUI_ModalCloudMode>& fields);

private:
    void SetLoginStatus(bool isLogin);
    Task<> UpdateCD();
    /// Seconds until it is possible again.
    static int64_t TimeLeft(uint64_t lastTime);
    void CopyUserId();
    void OpenLoginDialog();
    void SaveAllFileWithDialogue();
    void LoadCloudDBWithDialogue();

    Ref<Node> m_Tip_WhenLogin, m_Tip_WhenNotLogin, m_LoginBtn;
    Ref<UiLabel> m_SaveCDLabel, m_LoadCDLabel, m_StatusLabel, m_UidLabel;
    Ref<UiButton> m_SaveBtn, m_LoadBtn;
};
