#pragma once
#include "engine/ui/UiLabel.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// The developers' screen for the account: who is signed in, and their save for finding faults.
class GameDebug : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void CheckLogin();
    void Login();
    void UploadFile();
    void ShowMsg(const std::string& text);
    void CopyUserId();
    void EnterGame();
    static void Describe(Fields<GameDebug>& fields);

private:
    Task<> Upload(std::string userId);

    Ref<Node> loginButton, copyButton;
    Ref<UiLabel> UserID;
};
