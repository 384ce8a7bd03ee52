#pragma once
#include "account/IUserInfo.h"
#include "engine/core/Component.h"
#include "engine/core/Static.h"
#include "popups/ModalDialogDefinition.h"
#include "save/cloud/ICloudDB.h"
#include "text/IFollowsLanguage.h"

class UiLabel;
class UiToggle;

/// Rows of the settings that players don't see.
struct Modal_SettingsConfig {
    bool RestorePurchaseContainer = false;
};

/// What the player can choose about the game, on three pages. It is saved when the screen closes.
class Modal_Settings : public Component, public IModalDialog, public IFollowsLanguage {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnDisable() override;
    void ShowLanguage() override;
    static void Describe(Fields<Modal_Settings>& fields);
    static Modal_SettingsConfig& GetConfig() { return Static<Modal_SettingsConfig>(); }

    // The player's save in the cloud (Modal_Settings_Cloud.cpp). One upload and one download at a time; what
    // came of them is told to the player.
    struct Guards {
        bool canSaveFile = true, canLoadFile = true;
    };
    static Guards& S() { return Static<Guards>(); }
    static void SaveAllFileWithDialogue_ByStaticFunc();  // asks first
    static void LoadCloudDBWithDialogue_ByStaticFunc();  // asks first
    /// When another save lies there than this device knows, the player chooses between them.
    static Task<> SaveAllFile();
    /// Asks again once the save is here. `declined` hears of a no.
    static Task<> LoadCloudFile(Callback<void()> declined = {});
    /// Puts the present save in the place of that version in the cloud. None when another upload runs.
    static Task<std::optional<CloudAnswer>> Upload(std::string version);

    // His save on the storage card (Modal_Settings_Card.cpp), while nobody has that of this device open.
    /// For who has no save here: offers him the card's. False when he doesn't want to play on.
    static Task<bool> CheckSdDb(std::string dbName);
    /// Asks which one counts, where another save lies on the card than here. False as above.
    static Task<bool> DoMigrate(std::string dbName);

    /// Signs in with another account of the player, to go on with its save.
    static void OnShowEditProfileClicked(LoginPlatformId platformId, Callback<void()> onSuccess);

private:
    /// The ways to sign in, or who is signed in.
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
    Ref<Node> m_loginContainer, m_loginApple, m_loginQQ, m_loginWechat;  // the first is the usual way
    Ref<Node> m_IDButton;
    Ref<UiLabel> m_IDlable;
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
    /// What was chosen. Each device spares its battery until its player has chosen there.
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
