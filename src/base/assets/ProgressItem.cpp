#include "assets/ProgressItem.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"

void ProgressItem::Describe(Fields<ProgressItem>& fields) {
    fields.Add<&ProgressItem::info>()
        .Require<&ProgressItem::progress>()
        .Add<&ProgressItem::resumeButton>()
        .Add<&ProgressItem::DownloadButton>()
        .Require<&ProgressItem::loadingProgress>()
        .Handler<&ProgressItem::OnClick>()
        .Handler<&ProgressItem::OnDownLoad>();
}

void ProgressItem::Init(std::string_view text, Callback<void()> download, Callback<void()> resume) {
    UpdateInfo(text);
    downloadAction = std::move(download);
    continueAction = std::move(resume);
    Show(DownloadButton, true);
    Show(resumeButton, false);
    loadingProgress->SetFillAmount(0);
}

void ProgressItem::Register(Callback<float()> progress, std::string_view text) {
    tick = std::move(progress);
    UpdateInfo(text);
}

void ProgressItem::Update() {
    if (tick) progress->SetValue(tick());
}

void ProgressItem::SetValue(float percent, bool isPaused, bool needWifi) {
    loadingProgress->SetFillAmount(percent);
    if (!isPaused || !needWifi) return;
    Show(resumeButton, true);
    Show(DownloadButton, false);
}

void ProgressItem::StartDownload() {
    Show(DownloadButton, false);
}
void ProgressItem::UpdateInfo(std::string_view text) {
    SetText(info, text);
}
void ProgressItem::OnClick() {
    continueAction();
    Show(resumeButton, false);
}
