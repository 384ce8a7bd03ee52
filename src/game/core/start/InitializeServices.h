#pragma once
#include "engine/core/Task.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"

/// Boots the services in the login scene, loads what the login panel shows, and then opens the panel. It
/// exists until the game ends.
class InitializeServices : public Component {
public:
    /// None before the login scene.
    static Ref<InitializeServices> Instance();

    void Awake() override;
    void Start() override;
    void ShowFatalFailurePopup();
    /// Call it when the save store can't go on.
    void OnSyncError(std::string code, std::string message);

    static void Describe(Fields<InitializeServices>& fields);

private:
    Task<> Boot();
    Task<> LoadBundles();
    void OnInitalizeServiceProgress(std::string progress);

    Ref<Node> fatalFailurePopup, UIRoot;
    Ptr<Template> Panel;  // of the login
    Ref<UiLabel> progress;
    Ref<Node> LoginContainer;
};
