#include "save/engine/ZoSyncManager.h"

#include "core/app/FablecrestAppConfig.h"
#include "core/app/SROptions.h"
#include "core/game/PlayCalls.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/platform/CrashReports.h"
#include "foundation/logging/LoggerManager.h"
#include "save/engine/SaveFileKind.h"
#include "save/support/Logger.h"

namespace {
// Failed writes are tried again even if nobody asks; the end of the game waits 10 seconds.
constexpr double k_retryAfter = 15, k_retryAtTheEnd = 1;

/// The part without which a protected file is useless.
const Map<std::string, int>& ProtectedFiles() {
    static const Map<std::string, int> files{{"Level_Home", 2}, {"_ownedMonsters", 0}};
    return files;
}

void TellAll(std::vector<Callback<void(bool)>>& requests, bool isWritten) {
    std::vector<Callback<void(bool)>> asked;
    asked.swap(requests);
    for (const auto& answer : asked) {
        try {
            answer(isWritten);
        } catch (...) {
            ReportCaughtError("the answer of a flush");
        }
    }
}
}  // namespace

void ZoSyncManager::CreateInstance(Shared<ZoSyncManager> instance) {
    S().instance = instance;
    instance->Start();
}

void ZoSyncManager::Start() {
    m_isBroken = false;
    m_isConnected = true;
    std::exception_ptr failure;
    try {
        DoStart();
    } catch (...) {
        failure = std::current_exception();
        m_isBroken = true;
        LoggerManager::Logger().Error("ZoSyncManager Start Error:" + CurrentErrorText());
    }
    m_isReported = m_isBroken;  // whoever starts the store finds out without the event
    if (!m_isLoopRunning) UpdateLoop().Forget();
    if (failure) std::rethrow_exception(failure);
}

void ZoSyncManager::EndSaving() {
    S().isSavingOver = true;
    if (Instance()) Instance()->m_pending.clear();
}

bool ZoSyncManager::EnableFileProtection() {
    return S().enableFileProtection && FablecrestAppConfig::PROGRESS_LOSS_DETECTION_ENABLED();
}
bool ZoSyncManager::IsFileProtected(std::string_view fileId) {
    return ProtectedFiles().Contains(fileId) && EnableFileProtection();
}
bool ZoSyncManager::SyncObjectHasData(std::string_view fileId, const ZoSyncObject& file) {
    const int* part = ProtectedFiles().Find(fileId);
    return part ? !file.GetSyncObject(*part).IsEmpty() : !file.IsEmpty();
}
bool ZoSyncManager::GameStateHasData(std::string_view fileId) const {
    return SyncObjectHasData(fileId, GetGameState(fileId));
}
bool ZoSyncManager::WouldLose(std::string_view fileId, const ZoSyncObject& file) {
    return IsFileProtected(fileId) && !SyncObjectHasData(fileId, file) && Instance() &&
           Instance()->GameStateHasData(fileId);
}

std::vector<std::string> ZoSyncManager::DamagedProtectedFiles() const {
    std::vector<std::string> damaged;
    for (const auto& file : ProtectedFiles())
        if (IsDamaged(file.key)) damaged.push_back(file.key);
    return damaged;
}

std::vector<ZoKeyValuePair> ZoSyncManager::GetAllSaveFile() const {
    std::vector<ZoKeyValuePair> files;
    for (const auto& file : m_gameState.GetFileData())
        if (!file.value.IsEmpty()) files.push_back({file.key, file.value.WriteToJson()});
    return files;
}

bool ZoSyncManager::ApplyActionToGameState(ZoSyncAction action, Callback<void(bool)> flushed) {
    if (m_gameState.WouldBeEmptied(action.Payload)) {
        FlushNow();
        ThrowInternalError("EMPTY_GAMESTATE",
                           "Game state is empty after applying action: " + EnumText(action.syncType));
        return false;
    }
    ++m_actionCount;
    if (GameDebugHelper::S().isDebugMode) action.WriteToLog(m_actionCount);
    if (!m_gameState.ConsumeAction(action)) {
        FlushNow();  // the changes before this one are sound, and the loop won't write any more
        ThrowInternalError("ACTION_FAILED", "Failed to consume a sync action: " + EnumText(action.syncType));
        return false;
    }
    for (const SyncAction& change : action.Payload) m_damagedFiles.Remove(change.FileId);
    if (action.syncType == SyncType::Offline) return true;
    if (!IsSavingOver())
        m_pending.insert(m_pending.end(), std::make_move_iterator(action.Payload.begin()),
                         std::make_move_iterator(action.Payload.end()));
    FollowUnsaved();
    if (action.syncType == SyncType::Synchronous) Flush(SyncType::Synchronous, std::move(flushed));
    return true;
}

void ZoSyncManager::Flush(SyncType type, Callback<void(bool)> answer) {
    if (type == SyncType::Synchronous) {
        bool isWritten = FlushNow();
        answer(isWritten);
    } else if (type == SyncType::Offline) {
        LogWarning("ZoSyncManager updated with syncType=Offline -- was this intentional?");
        answer(!HasUnsaved());
    } else if (answer) {
        m_flushRequests.push_back(std::move(answer));
    } else {
        LoggerManager::Logger().Error(
            "[ZoSyncManager] You must provide a non-null callback when requesting a server flush!");
    }
}

Task<bool> ZoSyncManager::FlushAsync() {
    TaskSource<bool> answer;
    Flush(SyncType::Asynchronous, {this, [answer](bool isWritten) { answer.Set(isWritten); }});
    return answer.GetTask();
}

Task<bool> ZoSyncManager::UntilWritten() {
    if (co_await FlushAsync()) co_return true;
    co_await Until({this, [this] { return m_isBroken || !HasUnsaved(); }});
    co_return !m_isBroken;
}

bool ZoSyncManager::FlushNow() {
    bool isWritten = !HasUnsaved();
    try {
        if (!isWritten) isWritten = Accept(ExecuteSyncCommandNow(std::exchange(m_pending, {})));
    } catch (...) {
        Accept({Answer::Error, "SAVE_FAILED", CurrentErrorText()});
    }
    FollowUnsaved();
    return isWritten;
}

bool ZoSyncManager::Accept(const Answer& answer) {
    if (answer.returnCode == Answer::Success) return true;
    m_error = answer;
    if (answer.returnCode == Answer::NotWritten)
        m_refusedAt = Time::FrameClock();
    else
        m_isBroken = true;
    return false;
}

void ZoSyncManager::FollowUnsaved() {
    if (HasUnsaved() && !m_isBroken) {
        if (!m_unsaved) m_unsaved.emplace("saving the game");
    } else {
        m_unsaved.reset();
    }
}

Task<> ZoSyncManager::UpdateLoop() {
    m_isLoopRunning = true;
    LoggerManager::GetLogger<ZoSyncManager>().Debug("Starting update task...");
    while (S().instance.Get() == this) {
        if (m_isBroken) {
            if (!std::exchange(m_isReported, true)) ReportShutdown();
            TellAll(m_flushRequests, false);
        } else {
            // Requests that arrive during this write wait for the next round.
            m_askedNow.swap(m_flushRequests);
            double retryAt = m_refusedAt + (App::IsQuitting() ? k_retryAtTheEnd : k_retryAfter);
            bool isDue = !m_pending.empty() || !m_askedNow.empty() || Time::FrameClock() >= retryAt;
            bool isWritten = true;
            if (HasUnsaved() && isDue) isWritten = Accept(co_await Send(std::exchange(m_pending, {})));
            TellAll(m_askedNow, isWritten);
        }
        FollowUnsaved();
        co_await NextFrame();
    }
    TellAll(m_flushRequests, false);
    LoggerManager::GetLogger<ZoSyncManager>().Debug("Stop update task...");
}

Task<ZoSyncManager::Answer> ZoSyncManager::Send(std::vector<SyncAction> changes) {
    while (true) {
        double begun = Time::FrameClock();
        bool isWarned = false;
        Task<Answer> answer = ExecuteSyncCommand(std::exchange(changes, {}));
        while (!answer.IsDone() && Time::FrameClock() - begun <= CONNECTION_TIMEOUT_ERROR) {
            double waited = Time::FrameClock() - begun;
            if (!isWarned && waited > CONNECTION_TIMEOUT_WARNING) {
                isWarned = true;
                LogWarning(" !!! Server connection timeout warning !!! -- " + std::to_string(int(waited)));
                OnConnectionWarningEvent.CallEach("a slow save", true);
            }
            co_await NextFrame();
        }
        if (isWarned) OnConnectionWarningEvent.CallEach("a slow save", false);
        if (answer.HasFailed()) co_return Answer{Answer::Error, "SAVE_FAILED", "failed to save files!"};
        if (answer.IsDone()) co_return answer.Result();

        co_await WaitForConnection();
        if (m_isBroken) co_return m_error;
        // The store has kept its data, so a late answer to the first try changes nothing.
        LogWarning("[ZoSyncManager] Trying to sync last action again...");
    }
}

Task<> ZoSyncManager::WaitForConnection() {
    m_error = {Answer::NotWritten, "TIMEOUT", "Timed out waiting for response to action: save"};
    m_isConnected = false;
    DoReconnect();
    double nextReport = Time::FrameClock() + CONNECTION_TIMEOUT_AUTO_RECONNECT;
    bool isReported = false;
    while (!m_isConnected && !m_isBroken) {
        TellAll(m_askedNow, false);  // nobody should wait for a store that may never come back
        TellAll(m_flushRequests, false);
        if (Time::FrameClock() > nextReport) {
            if (isReported) LogError("!!! Re-throw connection error event!");
            OnConnectionErrorEvent.CallEach("a lost save store", isReported ? "CNX_WAITING" : "CNX_TIMEOUT");
            isReported = true;
            nextReport = Time::FrameClock() + CONNECTION_TIMEOUT_RETHROW;
        }
        co_await NextFrame();
    }
}

void ZoSyncManager::ThrowInternalError(std::string code, std::string message) {
    m_isBroken = true;
    m_error = {Answer::Error, code, message};
    std::string text = "[ZoSyncManager] Internal error, code=" + code + ", reason=" + message;
    CrashReports::Custom(code, text, StackText());
    Logger::UploadException("InternalError", text, false);
    PlayCalls::Get().SendSaveEvent(code);
    LoggerManager::Logger().Error(text);
}

void ZoSyncManager::ReportShutdown() {
    std::string text = ", code=" + m_error.code + ", message=" + m_error.message;
    CrashReports::Custom("SYNC_SHUTDOWN", "ZoSyncManager shutdown: status=Error" + text, StackText());
    PlayCalls::Get().SendSaveEvent(m_error.code);
    LoggerManager::GetLogger<ZoSyncManager>().Debug(
        "exited with an error! This is a catastrophic failure: status=" +
        std::string(m_isConnected ? "ERROR" : "TIMEOUT") + text);
    if (!m_isConnected) OnConnectionErrorEvent.CallEach("the end of saving", "CNX_GIVEUP");
    OnSyncErrorEvent.CallEach("the end of saving", m_error.code, m_error.message);
}

void ZoSyncManager::ClearGameState() {
    m_gameState.Clear();
    m_damagedFiles.Clear();
    m_pending.clear();
}

Task<ZoSyncManager::PackedSave> ZoSyncManager::GetBinarySaveFile() const {
    return RunOnWorker([state = m_gameState, damaged = DamagedProtectedFiles()] {
        return std::make_shared<SaveDataConvert::Blob>(
            SaveDataConvert::ConvertZoSyncObject2Bytes(state.GetFileData(), state.GetFileDataBin(), damaged));
    });
}
Map<std::string, std::string> ZoSyncManager::GetAllSaveFileBin() const {
    Map<std::string, std::string> all = m_gameState.GetFileDataBin();
    for (const auto& file : m_gameState.GetFileData()) {
        if (file.value.IsEmpty()) continue;  // deleted
        try {
            all.Set(file.key, SaveFileKind::Of(file.key).toBytes(file.value));
        } catch (const std::exception& error) {
            LogError(error.what());
            LogError("存档[" + file.key + "]转换2进制错误");
        }
    }
    return all;
}
