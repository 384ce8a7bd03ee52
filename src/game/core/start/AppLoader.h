#pragma once
#include "engine/core/Task.h"
#include "engine/ui/UiLabel.h"

struct IChannel;
struct InitResult;

/// Takes the process from its launch to the login scene: the player's data, which only one game may use,
/// switches, logs, the check whether this build may still be played, the data files, the game's server and
/// the device's SDK.
class AppLoader : public Component {
public:
    void Start() override;
    static void Describe(Fields<AppLoader>& fields);
    /// Scene changes are marked in the log until the game has loaded.
    static void RemoveSceneChanged();
    static IChannel& GameChannel();
    void EnterGame();

    // For devices that go other ways.

    /// Signs the player in and loads the game, without the login scene.
    static void EnterGameLoader();
    /// The game's time stands still while the device shows something else.
    static void OnHide(bool isShown);

    /// For developers: the screen for the account.
    static void LoadDebug();
    /// Whether the game tells who brought the player what he does.
    static bool& IsATE();

private:
    Task<> Load();
    Task<> EnterLoginScene();
    Task<bool> MustUpdate();
    static Task<InitResult> InitSDK();
    Task<> JumpToUpdate();

    Ref<UiLabel> loading;
};
