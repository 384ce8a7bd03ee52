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

/// The login panel: who is signed in, and the way into their game. Tasks that it waits for may outlive it.
class LoginMgr : public Component {
public:
    /// The folder of the camp played before there were accounts.
    static constexpr const char* k_onlyPlayer = "local";
    static constexpr const char* k_database = "fc_db.db";  // in each player's folder
    /// A preference: whether the last player had the sounds off. Their settings load only after the login.
    static constexpr const char* k_silent = "silent";

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

    void ClickPlayGame();
    void ShowLogin();  // for when the player wants to sign in
    void OnLogout();

    static void Describe(Fields<LoginMgr>& fields);

private:
    // Handlers of the panel's other controls.
    void OnYSXYToggle();
    void CopyUserId();
    void ShowNotice();
    void ShowResolution();
    void ShowAutoSavePanel();
    void ShowUploadPanel();
    void HideUploadPanel();
    void ClickExit();
    // For platforms that players don't see here.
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

    // From pressing Play to the game (LoginMgr_Entry.cpp).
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
    /// Whether the player who pressed Play still wants to enter.
    bool IsStillEntering(const std::string& gameId) const;

    Ref<UiButton> startBtn;
    Ref<UiLabel> userId, gameId, version, busyText, loadingText, lbPower;
    Ref<Node> loading;  // covers the panel while something is under way
    std::vector<Ref<Node>> loginGameObjects, unLoginGameObjects;  // for players who are signed in, or aren't
    Ref<UiProgressBar> loadingSlider;
    Ref<Node> NoticeButton, UI;
    Ref<Node> UploadPanel;      // offers to send the save to player support
    Ref<UiToggle> Toggle_YSXY;  // the player agrees to the rules
    Ref<Node> YSXY_TIPS;        // the row that contains it
    Ref<Component_NGUI_ModalLoginDialog> LoginContainer;

    int TimeoutCnt = 0;            // consecutive requests without an answer
    bool clickedPlayGame = false;  // the player is entering the game
    bool isLoading = false;        // the player's game is loading
    Shared<SceneLoad> _loadingScene;
    Shared<ILoginController> _loginController = Make<DefaultLoginController>();
};
