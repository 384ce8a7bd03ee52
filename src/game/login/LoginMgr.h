#pragma once
#include <string>
#include <vector>

#include "account/IUserInfo.h"
#include "engine/core/Component.h"
#include "engine/core/Fields.h"
#include "engine/templates/SceneLoader.h"
#include "login/MustLoginController.h"

class Component_NGUI_ModalLoginDialog;
class SaveFolders;
class UiButton;
class UiLabel;
class UiProgressBar;
class UiToggle;

/// The login panel: who is signed in, and the way into his game. Whatever it waits for may outlive it.
class LoginMgr : public Component {
public:
    /// The folder of the camp that was played before there were accounts.
    static constexpr const char* k_onlyPlayer = "local";
    static constexpr const char* k_database = "fc_db.db";  // in each player's folder
    /// A preference: whether the last player had the sounds off. His settings are only read after the login.
    static constexpr const char* k_silent = "silent";

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

    void ClickPlayGame();
    void ShowLogin();  // the player wants to sign in
    void OnLogout();

    static void Describe(Fields<LoginMgr>& fields);

private:
    // The panel's other controls.
    void OnYSXYToggle();
    void CopyUserId();
    void ShowNotice();
    void ShowResolution();
    void ShowAutoSavePanel();
    void ShowUploadPanel();
    void HideUploadPanel();
    void ClickExit();
    // Those that players don't see here.
    void ClickLoginGoogle() { ClickLogin(LoginPlatformId::Google, true); }
    void ClickLoginApple() { ClickLogin(LoginPlatformId::Apple, true); }
    void HideLoginPanel();
    void ToggleLowMemoryAds();

    void OnAccountsReady();
    void SetLoginStatus();
    void PrepareSignInPage();
    void ClickLogin(LoginPlatformId platform, bool silent);
    Task<> CoverSignIn();
    Task<> LookForNotices();
    Task<> SendSave();
    void OnServerTimeout();
    void ShowBusyLoading(std::string_view text);
    void HideBusyLoading();

    // From Play to the game (LoginMgr_Entry.cpp).
    Task<> TryToPlay();
    static bool HasServer();
    Task<bool> SignInAgain();
    static void TellServerProblem();
    void EnterPlayMode(bool isPlaying);
    Task<> PlayGame();
    Task<bool> BeginCamp(std::string database);
    Task<bool> AskAboutCard(std::string database);
    Task<bool> ChooseAccount();
    Task<bool> OfferCopy(std::string from, SaveFolders saves);
    Task<bool> FetchServersSave(std::string database);
    void EnterGame(const std::string& gameId);
    /// Whether the one who pressed Play still wants to enter.
    bool IsStillEntering(const std::string& gameId) const;

    Ref<UiButton> startBtn;
    Ref<UiLabel> userId, gameId, version, busyText, loadingText, lbPower;
    Ref<Node> loading;  // covers the panel while something is under way
    std::vector<Ref<Node>> loginGameObjects, unLoginGameObjects;  // for who is signed in, or isn't
    Ref<UiProgressBar> loadingSlider;
    Ref<Node> NoticeButton, UI;
    Ref<Node> UploadPanel;      // offers to send the save to those who help players
    Ref<UiToggle> Toggle_YSXY;  // the player agrees to the rules
    Ref<Node> YSXY_TIPS;        // the row with it
    Ref<Component_NGUI_ModalLoginDialog> LoginContainer;

    int TimeoutCnt = 0;            // requests in a row that the server didn't answer
    bool clickedPlayGame = false;  // the player is on his way in
    bool isLoading = false;        // his game loads
    Shared<SceneLoad> _loadingScene;
    Shared<ILoginController> _loginController = Make<DefaultLoginController>();
};
