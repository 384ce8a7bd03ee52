#pragma once
#include "engine/core/Callback.h"
#include "engine/core/Component.h"

class UiLabel;
class UiProgressBar;
class UiSprite;

/// A row that shows the progress of something, and lets the player start or continue it.
class ProgressItem : public Component {
public:
    void Update() override;

    void Init(std::string_view text, Callback<void()> download, Callback<void()> resume);
    /// From now on the bar shows the value of this function.
    void Register(Callback<float()> progress, std::string_view text);
    void SetValue(float percent, bool isPaused, bool needWifi);
    void StartDownload();
    void UpdateInfo(std::string_view text);
    void OnClick();
    void OnDownLoad() { downloadAction(); }
    static void Describe(Fields<ProgressItem>& fields);

private:
    Ref<UiLabel> info;
    Ref<UiProgressBar> progress;
    Ref<Node> resumeButton, DownloadButton;
    Ref<UiSprite> loadingProgress;
    Callback<float()> tick;
    Callback<void()> continueAction, downloadAction;
};
