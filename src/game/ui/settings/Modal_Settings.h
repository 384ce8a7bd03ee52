#pragma once
#include "account/IUserInfo.h"
#include "engine/core/Component.h"
#include "engine/core/Static.h"
#include "popups/ModalDialogDefinition.h"
#include "save/cloud/ICloudDB.h"
#include "text/IFollowsLanguage.h"

class UiLabel;
class UiToggle;

/// Settings rows that players don't see.
struct Modal_SettingsConfig {
    bool RestorePurchaseContainer = false;
};

/// The player's options for the game, on three pages. Saved when the screen closes.
class Modal_Settings : public Component, public IModalDialog, public IFollowsLanguage {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    void ShowLanguage() override;
    static void Describe(Fields<Modal_Settings>& fields);
    static Modal_SettingsConfig& GetConfig() { return Static<Modal_SettingsConfig>(); }

    // The player's save in the cloud (Modal_Settings_Cloud.cpp). One upload and one download at a time; the
    // player is told the result.
    struct Guards {
        bool canSaveFile = true, canLoadFile = true;
    };
    static Guards& S() { return Static<Guards>(); }
    static void SaveAllFileWithDialogue_ByStaticFunc();  // asks first
    static void LoadCloudDBWithDialogue_ByStaticFunc();  // asks first
    /// If the cloud has a save that this device doesn't know, the player chooses between them.
    static Task<> SaveAllFile();
    /// Asks again once the save is here. `declined` is called if the player says no.
    static Task<> LoadCloudFile(Callback<void()> declined = {});
    /// Replaces that version in the cloud with the current save. None if another upload is running.
    static Task<std::optional<CloudAnswer>> Upload(std::string version);

    // The save on the storage card (Modal_Settings_Card.cpp), while the save on this device isn't open.
    /// Offers the card's save to players without one here. False if they don't want to continue.
    static Task<bool> CheckSdDb(std::string dbName);
    /// If the card has a different save, asks which one to keep. False as above.
    static Task<bool> DoMigrate(std::string dbName);

    /// Signs in with another of the player's accounts, to continue with its save.
    static void OnShowEditProfileClicked(LoginPlatformId platformId, Callback<void()> onSuccess);

private:
    /// Shows the ways to sign in, or who is signed in.
    void SetLoginActive(bool active);
    void Event_BatterySettingsTapped();
    void Event_LanguageTapped();
    void Event_PicturesTapped();
    void Event_ResetTutorialTapped();
    void Event_RestorePurchasesButtonPressed();
    void EmailDeveloper_Confirmed();
    void Event_ContactUsWithEmailTapped();
    void Event_OpenHintsPageTapped();
    void CopyUserID();
    template <LoginPlatformId Platform>
    void Login();
    void OnClick_GDRPPrivacyPolicyButton();
    void OnClick_YSZC();
    void Event_Done();

    Ref<UiLabel> m_versionLabel, m_userID, m_languageButtonLabel;
    Ref<Node> m_padToggleContainer, m_notchUI, m_contact, m_service, m_hints, m_RestorePurchaseContainer;
    Ref<Node> privatePolicyBtn, privatePolicyBtn_CN;
    Ref<Node> m_loginContainer, m_loginApple, m_loginQQ, m_loginWechat;  // the first is the normal one
    Ref<Node> m_IDButton;
    Ref<UiLabel> m_IDlable;
    bool start_ShowSoldOutItemStatus = false;
    bool m_isOpen = false;
};

/// Chooses between a high frame rate and long battery life.
class Modal_Battery : public Component, public IModalDialog {
public:
    struct Statics {
        bool IsHighPerformance = true;
    };
    static Statics& S() { return Static<Statics>(); }
    /// Applies the saved choice. A device saves battery until its player has chosen otherwise.
    static void TakeSaved(bool isHighPerformance);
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
