#pragma once
#include "engine/core/Component.h"
#include "engine/core/Static.h"
#include "ui/popups/ModalDialogDefinition.h"

class UiLabel;
class UiToggle;

/// What the player can choose about the game, on three pages. It is saved when the screen closes.
class Modal_Settings : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    static void Describe(Fields<Modal_Settings>& fields);

private:
    void Event_BatterySettingsTapped();
    void Event_LanguageTapped();
    void Event_ResetTutorialTapped();
    void EmailDeveloper_Confirmed();
    void CopyUserID();
    void Event_Done();

    Ref<UiLabel> m_versionLabel, m_userID, m_languageButtonLabel;
    Ref<Node> m_padToggleContainer, m_notchUI, m_contact;
    bool start_ShowSoldOutItemStatus = false;
    bool m_isOpen = false;
};

/// Many pictures a second, or a battery that lasts.
class Modal_Battery : public Component, public IModalDialog {
public:
    struct Statics {
        bool IsHighPerformance = true;
    };
    static Statics& S() { return Static<Statics>(); }
    static void SetApplicationFrameRate();

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Modal_Battery>& fields);

private:
    void ShowBars(bool isHigh);
    void Event_PerformanceToggled(bool isOn);
    void Event_OkayPressed();
    void Event_XPressed();

    Ref<UiLabel> Battery_Label, FPS_Label;
    Ref<UiToggle> m_performanceToggle;
};
