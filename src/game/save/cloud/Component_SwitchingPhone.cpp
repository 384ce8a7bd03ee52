#include "save/cloud/Component_SwitchingPhone.h"

#include "core/app/Utils.h"
#include "engine/text/Format.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/slots/IProgressPanel.h"
#include "save/slots/SlotScreen.h"
#include "save/store/AutoSaveDataMgr.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

namespace {
/// Outlives the page, which closes before the transfer of a save starts.
struct Progress : Object, IProgressPanel {
    bool _isDownload = false;

    void Report(float share) override {
        std::string text =
            _isDownload ? Texts::LoadingSaveDataFromServer() : Texts::UpLoadingSaveDataToServer();
        Utils::ShowLoadingInfo(text + Format("\n{0:N2}%", share * 100));
    }
    void ProgressComplete() override { Utils::HideLoadingInfo(); }

    static Ref<IProgressPanel> Begin(bool isDownload) {
        Progress& progress = Static<Progress>();
        progress._isDownload = isDownload;
        return &progress;
    }
};
}  // namespace

void Component_SwitchingPhone::Describe(Fields<Component_SwitchingPhone>& fields) {
    using T = Component_SwitchingPhone;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::BestSaveData>().Require<&T::TransformSaveData>().Require<&T::CurrentSaveData>();
    fields.Handler<&T::UploadSaveData>();
}

void Component_SwitchingPhone::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    BestSaveData->ResetData();
    TransformSaveData->ResetData();
    CurrentSaveData->SetData(ZoSaveLoad::GetCurrentDataFromMeta());
    Init().Forget();
}

Task<> Component_SwitchingPhone::Init() {
    constexpr int k_best = 0, k_moved = 5;  // places in the list
    auto [slots, error] = co_await AutoSaveDataMgr::Ins().GetSaveDataDtos();
    if (!m_definition) co_return;  // closed in the meantime
    if (!slots) {
        std::string code = error ? error->ErrorCode : "";
        co_return ToastMgr::Toast("Request SaveData Error:" + (code.empty() ? "Unknown Error" : code));
    }
    auto show = [&](Component_SaveDataItem& item, int place, Callback<void(int)> tapped) {
        if (slots->Count() <= place || (*slots)[place].id == 0) return;
        item.SetData((*slots)[place]);
        item.SetClickAction(std::move(tapped));
    };
    show(
        *BestSaveData, k_best, +[](int) { ToastMgr::Toast(Texts::SwitchingPhone_7()); });
    show(
        *TransformSaveData, k_moved,
        +[](int) { ZoSaveLoad::DownloadTransformSaveData(Progress::Begin(true)); });
}

void Component_SwitchingPhone::UploadSaveData() {
    auto question = ModalDialogDefinition::Create("TransferSaveTips");
    question->ConfirmCallback = {question.Get(), [page = m_definition] {
                                     PopupManager::RemoveCurrentOrFromQueue(page);
                                     ZoSaveLoad::UploadTransformSaveData(Progress::Begin(false));
                                 }};
    PopupManager::Show(question);
}
