#include "save/store/ReplaceTask.h"

#include <sqlite3.h>

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/text/Numbers.h"

namespace {
constexpr double k_tooLong = 300, k_debugStuckFor = 240;

std::string KeysOf(const RowChanges& changes) {
    std::string keys;
    for (const auto& change : changes) keys += (keys.empty() ? "" : "-") + change.first;
    return keys.empty() ? "null" : keys;
}

void End(std::vector<TaskSource<>> ends, const std::exception_ptr& failure) {
    for (const TaskSource<>& end : ends) failure ? end.Fail(failure) : end.Set();
}
}  // namespace

Task<> ReplaceTask::Replace(const RowChanges& changes) {
    TaskSource<> end;
    if (m_taskInvalid) {
        end.Fail(std::make_exception_ptr(DatabaseError(SQLITE_MISUSE, "the writer has been stopped")));
        return end.GetTask();
    }
    for (const auto& [key, text] : changes) m_waiting.insert_or_assign(key, text);
    m_ends.push_back(end);
    if (!m_isRunning) Run().Forget();
    return end.GetTask();
}

std::shared_ptr<ReplaceTask::Batch> ReplaceTask::TakeBatch() {
    auto batch = std::make_shared<Batch>();
    batch->changes.swap(m_waiting);
    batch->ends.swap(m_ends);
    return batch;
}

void ReplaceTask::Keep(const RowChanges& older) {
    for (const auto& [key, text] : older) m_waiting.emplace(key, text);  // newer rows stay
}

Task<> ReplaceTask::Run() {
    m_isRunning = true;
    double begun = Time::FrameClock();
    while (!m_ends.empty()) {
        std::shared_ptr<Batch> batch = m_batch = TakeBatch();
        m_sTime = Time::FrameClock();
        std::exception_ptr failure;
        try {
            co_await RunOnWorker(
                [batch, database = m_database] { database->Write(batch->changes, &batch->isDropped); });
            if (m_delayTime > 0) co_await Delay(m_delayTime);
        } catch (...) {
            failure = std::current_exception();
        }
        if (batch->isDropped)
            failure = batch->failure;
        else if (failure)
            Keep(batch->changes);
        if (m_batch == batch) m_batch = nullptr;
        if (!failure && !m_taskInvalid) Written.CallEach("a written batch");
        End(std::move(batch->ends), failure);
    }
    m_execTotalTime += Time::FrameClock() - begun;
    ++m_execCount;
    m_isRunning = false;
}

void ReplaceTask::ReplaceSync(const RowChanges& changes) {
    if (m_taskInvalid) throw DatabaseError(SQLITE_MISUSE, "the writer has been stopped");
    for (const auto& [key, text] : changes) m_waiting.insert_or_assign(key, text);
    if (m_batch) {
        // If it hasn't begun yet, it must not write its older rows over these.
        if (!m_batch->isDropped.exchange(true)) Keep(m_batch->changes);
        m_batch->ends.insert(m_batch->ends.end(), m_ends.begin(), m_ends.end());
        m_ends.clear();
        m_batch->failure = nullptr;
    }
    try {
        m_database->Write(m_waiting);
    } catch (...) {
        if (m_batch) m_batch->failure = std::current_exception();
        throw;
    }
    m_waiting.clear();
    Written.CallEach("a written batch");
}

RowChanges ReplaceTask::SetInvalidAndGetData() {
    m_taskInvalid = true;
    auto givenUp = std::make_exception_ptr(DatabaseError(SQLITE_ABORT, "the writer was stopped too early"));
    std::vector<TaskSource<>> ends;
    ends.swap(m_ends);
    if (m_batch) {
        if (!m_batch->isDropped.exchange(true)) Keep(m_batch->changes);
        ends.insert(ends.begin(), m_batch->ends.begin(), m_batch->ends.end());
        m_batch->ends.clear();
        m_batch = nullptr;
    }
    RowChanges rest;
    rest.swap(m_waiting);
    End(std::move(ends), givenUp);
    return rest;
}

bool ReplaceTask::ExecutingTooLong() const {
    return m_batch && Time::FrameClock() - m_sTime > k_tooLong;
}

void ReplaceTask::Debug_SetExecuting() {
    if (m_isRunning) return LogError("设置失败,当前正在执行!");
    m_isRunning = true;
    m_batch = std::make_shared<Batch>();
    m_sTime = Time::FrameClock() - k_debugStuckFor;
    LogError("设置存储卡死.1分钟后应该触发自动恢复存储");
}

std::string ReplaceTask::ToString() const {
    std::string text = "Data:" + (m_batch ? KeysOf(m_batch->changes) : "null") +
                       "<br>Wait:" + KeysOf(m_waiting) + "<br>IsExecuting:" + ToText(m_isRunning) +
                       "<br>TaskInValid:" + ToText(m_taskInvalid) + "<br>ExecCnt:" + ToText(m_execCount) +
                       ",<br>ExecTotalTime:" + ToText(float(m_execTotalTime));
    if (m_isRunning)
        text += "<br>sTime:" + ToText(float(m_sTime)) + "<br>nowTime:" + ToText(float(Time::FrameClock()));
    return text;
}
