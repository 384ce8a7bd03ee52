#include "save/slots/SlotScreen.h"

#include "account/AuthMgr.h"
#include "core/events/GameEventMgr.h"
#include "core/game/Game.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "popups/GuiManager.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSyncManagerSQLite.h"
#include "save/store/AutoSaveDataMgr.h"
#include "save/store/SyncDataFromDB.h"
#include "save/support/Logger.h"
#include "ui/Ticket.h"

namespace {
void ToastTerm(const char* term) {
    ToastMgr::Toast(Localization::Get(term));
}
/// Of the signed-in account, whose saves aren't open here.
std::string DatabaseOf(const std::string& gameId) {
    return Files::Join(Files::Join(Places::Data(), gameId),
                       std::string(ZoSyncManagerSQLite::DB_NAME) + ".db");
}
}  // namespace

AutoSaveLoadConfirmDefinition::AutoSaveLoadConfirmDefinition(const MetaInfoSaveData& save)
    : ModalDialogDefinition("SystemSaveLoadPop"),
      datas{ToText(save.DragonPower),
            ToText(save.Tiled),
            ToText(save.Leaf),
            ToText(save.Gem) + "/" + ToText(save.GemCap),
            ToText(save.Stone) + "/" + ToText(save.StoneCap),
            ToText(save.Level)} {
    IsUnexpected = true;  // it opens once the save is read, so a slow double click could answer it
}

// ---- One save ----

void Component_SaveDataItem::Describe(Fields<Component_SaveDataItem>& fields) {
    using T = Component_SaveDataItem;
    fields.Require<&T::GameData>().Require<&T::UpdateTime>();
    fields.Add<&T::UpdateHours>().Handler<&T::OnClick>();
}

void Component_SaveDataItem::ResetData() {
    _dataListDto.reset();
    for (const Ref<UiLabel>& label : GameData) SetText(label, "0");
    SetText(UpdateTime, "");
    SetText(UpdateHours, "");
}

void Component_SaveDataItem::SetData(const AutoSaveDataList_DTO& slot) {
    _dataListDto = slot;
    for (int i = 0; i < int(GameData.size()); ++i)
        SetText(GameData[i], i < slot.gamedata.Count() ? ToText(slot.gamedata[i]) : "-");
    DateTime time = DateTime::FromUnixSeconds(int64_t(slot.u_time)).ToLocal();
    SetText(UpdateTime, slot.u_time ? time.Text("yyyy-MM-dd") : "");
    SetText(UpdateHours, slot.u_time ? time.Text("HH:mm:ss") : "");
}

void Component_SaveDataItem::OnClick() {
    if (!_dataListDto) return ToastTerm("Script/SystemSave_29");
    if (_dataListDto->id == 0) return ToastTerm("Script/SystemSave_28");
    _clickAction(_dataListDto->id);
}

// ---- The list ----

void Component_AutoSaveData::Describe(Fields<Component_AutoSaveData>& fields) {
    using T = Component_AutoSaveData;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::SaveDataItems>().Add<&T::Mask>();
    fields.Require<&T::SaveDataPanel>().Require<&T::NoSaveDataLable>();
    fields.Add<&T::container>().Add<&T::IpadScaleSize>();
}

void Component_AutoSaveData::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    Show(Mask, false);
    if (container && GuiManager::Aspect4x3())
        container->SetLocalScale({IpadScaleSize, IpadScaleSize, IpadScaleSize});
    for (const Ref<Component_SaveDataItem>& row : SaveDataItems) {
        row->ResetData();
        row->SetClickAction({this, &Component_AutoSaveData::Click2DownloadSaveData});
    }
    Init().Forget();
}

namespace {
/// The value of the save on this device.
Task<AutoSaveDataList_DTO> LoadSaveDataFromDB() {
    std::string path = DatabaseOf(AuthMgr::Instance().GetGameId());
    auto [save, problem] = co_await RunOnWorker([path] {
        SyncDataFromDB database(path);
        database.GetData();
        return std::pair(database.Summary(), database.QueryErrorMsg());
    });
    AutoSaveDataList_DTO slot{.u_time = uint64_t(save.UnixDate)};
    if (!problem.empty()) {
        LogError("没有数据库信息:" + problem);
        co_return slot;
    }
    for (int64_t number : save.GetCurrencyAry()) slot.gamedata.Add(int(number));
    co_return slot;
}
}  // namespace

Task<> Component_AutoSaveData::Init() {
    Shared<ModalDialogDefinition> shown = m_definition;
    Show(SaveDataPanel, false);
    Show(NoSaveDataLable, true);
    SetText(NoSaveDataLable, "Loading...");
    auto [slots, error] = co_await AutoSaveDataMgr::Ins().GetSaveDataDtos();
    if (shown != m_definition) co_return;  // it has been closed
    if (!slots) {
        std::string code = error ? error->ErrorCode : "";
        std::string problem = "RequestError:" + (code.empty() ? "Unknown Error" : code);
        SetText(NoSaveDataLable, problem);
        co_return ToastMgr::Toast(problem);
    }
    // Nothing more is being loaded.
    if (slots->Count() == 0) co_return SetText(NoSaveDataLable, Localization::Get("Script/SystemSave_29"));
    AutoSaveDataList_DTO present = co_await LoadSaveDataFromDB();
    if (shown != m_definition) co_return;
    for (const AutoSaveDataList_DTO& slot : *slots)
        if (slot.id > 0 && slot.id < int(SaveDataItems.size())) SaveDataItems[slot.id]->SetData(slot);
    if (!SaveDataItems.empty()) SaveDataItems[0]->SetData(present);
    for (const Ref<Component_SaveDataItem>& row : SaveDataItems)
        if (auto ticket = row->GetComponent<Ticket>(); ticket && row->IsEmpty())
            ticket->SetKind(TicketKind::Grey);
    Show(NoSaveDataLable, false);
    Show(SaveDataPanel, true);
}

void Component_AutoSaveData::Click2DownloadSaveData(int slot) {
    CloseButtonPressed();
    StartDownloadSaveData(slot).Forget();
}

namespace {
/// Covers the login, so that nobody can start to play.
struct Busy {
    explicit Busy(const char* term) {
        GameEventMgr::Instance().DispatchEventString(EVENT_ID::LOGIN_UPDATE_BUSY_TEXT,
                                                     Localization::Get(term));
        GameEventMgr::Instance().DispatchEvent(EVENT_ID::SHOW_LOGIN_LOADING_PANEL);
    }
    Busy(const Busy&) = delete;
    ~Busy() { GameEventMgr::Instance().DispatchEvent(EVENT_ID::HIDE_LOGIN_LOADING_PANEL); }
};

Task<Outcome<SaveData_DTO>> Download(int slot) {
    Busy busy("Script/Login_Downloading_Savedata");
    co_return co_await AutoSaveDataMgr::Ins().GetSaveData(slot, "");
}

/// Replaces the account's database with the save. The login opens it.
Task<> Install(std::string gameId, std::string save) {
    std::string path = DatabaseOf(gameId);
    LogError(path);
    Busy busy("Script/Login_Downloading_Savedata");
    if (!co_await SaveSyncDataToDBFile::Save(path, std::move(save))) throw FormatError("no save");
    SaveSyncDataToDBFile::DropCopies(path, AuthMgr::Instance().GetSaveOwner());
}
}  // namespace

Task<> Component_AutoSaveData::StartDownloadSaveData(int slot) {
    std::string gameId = AuthMgr::Instance().GetGameId();
    auto [save, error] = co_await Download(slot);
    if (!save) {
        if (error && !error->empty())
            ToastTerm(*error == "E0" ? "Script/SystemSave_31" : "Script/SystemSave_30");
        co_return;
    }
    auto files = SaveDataConvert::ConvertDBFromBytes(save->data);
    if (!files) co_return;
    auto question = Make<AutoSaveLoadConfirmDefinition>(SyncDataFromDB(*files).Summary());
    if (!co_await PopupManager::ShowAsync(question)) co_return;
    // By now, somebody else may have signed in, or the saves may be open.
    if (gameId.empty() || gameId != AuthMgr::Instance().GetGameId() || !Game::S().InLoginMode) co_return;
    try {
        co_await Install(gameId, std::move(save->data));
    } catch (...) {
        ToastTerm("Script/SystemSave_30");
        Logger::LogNetwork("加载存档失败:" + CurrentErrorText());
        throw;
    }
    ToastTerm("Script/LoadSavedataFromServerSuccess");
    LogInfo("从系统存档下载存档并加载:" + ToText(slot));
    AutoSaveDataMgr::Ins().SubmitDownload(slot);
}

// ---- The question ----

void Component_SaveDataConfirm::Describe(Fields<Component_SaveDataConfirm>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&Component_SaveDataConfirm::gamedata>();
}

void Component_SaveDataConfirm::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto question = definition.As<AutoSaveLoadConfirmDefinition>();
    if (!question) return;
    if (m_patterns.empty())
        for (const Ref<UiLabel>& label : gamedata) m_patterns.push_back(label->Text());
    for (int i = 0; i < int(gamedata.size()); ++i)
        SetText(gamedata[i], Format(m_patterns[i], i < question->datas.Count() ? question->datas[i] : "-"));
}
