#include "save/store/ReplaceTask.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/platform/App.h"
#include "engine/text/Codecs.h"
#include "engine/text/DateTime.h"

std::optional<std::string> FileChange::ToText() const {
    switch (kind) {
        case Tree: return tree.WriteToJson();
        case Bytes: return "{" + ToBase64(bytes) + "}";
        case Text: return bytes;
        case Delete: break;
    }
    return std::nullopt;
}

void ReplaceTask::Write(SQLiteHelper& database, const FileChanges& changes,
                        const std::atomic<bool>* isDropped) {
    SQLiteHelper::Changes texts;
    for (const auto& [file, change] : changes) texts.emplace(file, change.ToText());
    int64_t now = DateTime::UtcNow().ToUnixMilliseconds();
    texts["__timeStamp"] = std::to_string(now / 1000);
    texts["__timeStampLong"] = std::to_string(now);
    database.Write(texts, isDropped);
}

void ReplaceTask::Add(const FileChanges& changes) {
    for (const auto& [file, change] : changes) m_waiting.insert_or_assign(file, change);
    if (!m_isRunning && !m_waiting.empty()) Run().Forget();
}

Task<> ReplaceTask::Run() {
    UnfinishedWork work("saving");
    m_isRunning = true;
    co_await NextFrame();  // more may come in this one
    while (!m_waiting.empty()) {
        auto batch = std::make_shared<Batch>();
        batch->changes.swap(m_waiting);
        batch->written = std::exchange(m_next, {});
        m_batch = batch;
        m_since = Time::FrameClock();
        std::optional<DatabaseError> failure;
        try {
            co_await RunOnWorker(
                [batch, database = m_database] { Write(*database, batch->changes, &batch->isDropped); });
            if (m_delay > 0) co_await Delay(m_delay);
        } catch (const DatabaseError& error) {
            failure = error;
        }
        if (batch->isDropped) continue;
        if (failure) {
            m_waiting = All();
            Answer(false);
            Report(*failure);
            break;  // the next save tries again
        }
        m_batch = nullptr;
        batch->written.Set(true);
        Written.CallEach("a written save");
    }
    m_isRunning = false;
}

FileChanges ReplaceTask::All() const {
    FileChanges all = m_waiting;
    if (m_batch) all.insert(m_batch->changes.begin(), m_batch->changes.end());
    return all;
}

void ReplaceTask::Answer(bool isWritten) {
    if (auto batch = std::exchange(m_batch, nullptr)) {
        batch->isDropped = true;
        batch->written.Set(isWritten);
    }
    std::exchange(m_next, {}).Set(isWritten);
}

void ReplaceTask::Report(const DatabaseError& error) {
    LogError(std::string("[ZoSyncManager DoActionSaveAsync] ") + error.what());
    Failed.CallEach("a failed save", error.IsDiskFull() ? "No space left on device" : error.what());
}

Task<bool> ReplaceTask::WhenWritten() {
    Add({});
    if (!m_waiting.empty()) return m_next.GetTask();
    if (m_batch) return m_batch->written.GetTask();
    TaskSource<bool> nothingWaits;
    nothingWaits.Set(true);
    return nothingWaits.GetTask();
}

bool ReplaceTask::WriteNow() {
    FileChanges all = All();
    if (all.empty()) return true;
    // A batch whose worker has not begun must not write older texts over these.
    if (m_batch) m_batch->isDropped = true;
    std::optional<DatabaseError> failure;
    try {
        Write(*m_database, all);
        m_waiting.clear();
    } catch (const DatabaseError& error) {
        failure = error;
        m_waiting = std::move(all);
    }
    Answer(!failure);
    if (failure)
        Report(*failure);
    else
        Written.CallEach("a written save");
    return !failure;
}

FileChanges ReplaceTask::TakeOver() {
    FileChanges rest = All();
    m_waiting.clear();
    Answer(false);
    return rest;
}

double ReplaceTask::BusyFor() const {
    return m_batch ? Time::FrameClock() - m_since : 0;
}
