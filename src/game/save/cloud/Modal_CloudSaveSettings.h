#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiLabel;

/// Spins during an upload, and warns if the last one failed.
class HUD_Button_CloudSettings : public Component {
public:
    void Start() override;
    void Update() override;
    static void Describe(Fields<HUD_Button_CloudSettings>& fields);

private:
    Ref<Node> Container_Spinner, Container_SyncFailed;
};

/// Whether the player uses the cloud, and the age of their save there. The first time is rewarded.
class Modal_CloudSaveSettings : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static constexpr int k_firstTimeConnectGemBonus = 25;
    static constexpr const char* k_collected = "collected_fb_first_time_gem_bonus";

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    static void Describe(Fields<Modal_CloudSaveSettings>& fields);

    /// "2 days ago"
    static std::string AgeText(int64_t seconds);
    static void Event_ConnectFacebook_Fail();

private:
    void ShowLastSave();
    void Event_TryGiveFirstTimeGems();
    void DisconnectPressed();

    Ref<Node> Container_NotConnected, Container_Connected, Container_FirstTimeGemBonus;
    Ref<Node> m_offer, m_noCamp;  // one of these is shown if the player isn't connected
    Ref<UiLabel> Label_FirstTimeGemBounsAmount, Label_LastSave;
    bool m_isSaving = false;  // as shown on the label
};
