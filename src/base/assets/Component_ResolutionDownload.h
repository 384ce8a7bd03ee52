#pragma once
#include "assets/IResolutionService.h"
#include "engine/core/Component.h"
#include "popups/ModalDialogDefinition.h"

class UiLabel;
class UiProgressBar;

/// Asks whether to download the pack of a picture quality, or shows the progress.
class ResolutionDownloadDefinition : public ModalDialogDefinition {
public:
    ENUM_IN_CLASS(Status, Asking, Loading, Complete)

    ResolutionDownloadDefinition(Status status, std::string packName)
        : ModalDialogDefinition("ModalDialogResourcePackDownload"),
          DownloadStatus(status),
          Name(std::move(packName)) {}

    Status DownloadStatus;
    std::string Name;  // the bundle's name
};

class Component_ResolutionDownload : public Component, public IModalDialog {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void ClickConfirmDownload();
    void Retry();
    void AllowWifi();
    void Close();

    static void Describe(Fields<Component_ResolutionDownload>& fields);

private:
    void ChangeStatue(ResolutionDownloadDefinition::Status status);
    Task<> ShowSize();

    Ref<Node> DownloadingGo, AskingGo;  // only one of the two is shown
    Ref<UiLabel> AskingLabel, LoadingPack, LoadingProgress, LoadingFailed;
    Ref<UiProgressBar> LoadingBar;
    Ref<Node> LoadingComplete, LoadingBtns, FailedBtns, WifiBtns;
    std::string m_pack;
    ResolutionEnum m_resolution = ResolutionEnum::Unset;
};
