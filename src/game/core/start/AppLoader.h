#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiLabel.h"

struct IChannel;
struct InitResult;

/// Takes the process from launch to the login scene: the player's data, which only one game may
/// use, switches, logs, the check whether this build may still be played, data files, the game's
/// server and the device's SDK.
class AppLoader : public Component {
public:
    void Start() override;
    static void Describe(Fields<AppLoader>& fields);
    /// Scene changes are marked in the log until the game has loaded.
    static void RemoveSceneChanged();
    static IChannel& GameChannel();
    void EnterGame();

    // For devices with another way to start.

    /// Signs the player in and loads the game, without the login scene.
    static void EnterGameLoader();
    /// Pauses the game's time while the device shows something else.
    static void OnHide(bool isShown);

    /// For developers: the screen for the account.
    static void LoadDebug();
    /// Whether advertisers are told what the player does.
    static bool& IsATE();

private:
    Task<> Load();
    Task<> EnterLoginScene();
    Task<bool> MustUpdate();
    static Task<InitResult> InitSDK();
    Task<> JumpToUpdate();

    Ref<UiLabel> loading;
};
