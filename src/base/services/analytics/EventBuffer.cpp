#include "services/analytics/EventBuffer.h"

#include <sstream>

#include "engine/core/Log.h"
#include "engine/files/Files.h"
#include "engine/net/Http.h"
#include "engine/platform/App.h"
#include "engine/text/Format.h"

namespace {
constexpr double k_patience = 30;  // seconds

void MarkOffline(Json& event) {
    Json payload = event["p"];
    payload.Set("o", "0");
    event.Set("p", payload);
}
}  // namespace

EventBuffer::EventBuffer(std::string fileName, std::string endpoint, Crypter crypter, BufferType type)
    : m_fileName(std::move(fileName)),
      m_endpoint(std::move(endpoint)),
      m_crypter(std::move(crypter)),
      m_type(type) {
    Load();
}

void EventBuffer::Load() {
    std::istringstream lines(Files::TryRead(m_fileName).value_or(""));
    try {
        for (std::string line; std::getline(lines, line);)
            m_events.push_back({Json::Parse(m_crypter.decrypt(line)), line});
    } catch (const Error& error) {
        LogWarning(std::string("Failed to load from buffer: ") + error.what());
    }
}

EventBuffer::Waiting EventBuffer::Enciphered(Json event) const {
    std::string line = m_crypter.encrypt(event.Text());
    return {std::move(event), std::move(line)};
}

void EventBuffer::Send(Json event) {
    if (m_isDestroyed) return;
    m_events.push_back(Enciphered(std::move(event)));
    // The first one may already be on its way.
    if (m_events.size() > k_most) m_events.erase(m_events.begin() + 1);
    Persist();
    KickQueue();
}

Task<bool> EventBuffer::Post(std::string endpoint, Json event) {
    HttpAnswer answer = co_await SendHttp({.url = endpoint,
                                           .headers = {{"Content-Type", "application/json"}},
                                           .timeout = k_patience,
                                           .largestAnswer = 1024,
                                           .body = event.Text()});
    if (!answer.error && answer.body == "ok") co_return true;
    LogWarning(
        Format("[GA, HTTP] There was an error sending event, event will be buffered in local storage. "
               "Details: {0} Code: {1}",
               answer.error.value_or(""), answer.status));
    co_return false;
}

Task<> EventBuffer::SendAll() {
    if (m_isSending) co_return;
    m_isSending = true;
    while (!m_events.empty()) {
        bool hasArrived = co_await Post(m_endpoint, m_events.front().event);
        if (m_isDestroyed) co_return;
        onAnswer(hasArrived);
        if (!hasArrived) {
            MarkOffline(m_events.front().event);
            m_events.front() = Enciphered(m_events.front().event);
            break;
        }
        m_events.pop_front();
        Persist();
    }
    m_isSending = false;
}

// ---- The file ----

std::string EventBuffer::Lines() const {
    std::string lines;
    for (const Waiting& each : m_events) lines += each.line + "\n";
    return lines;
}

void EventBuffer::Persist() {
    m_isChanged = true;
    if (m_type == BufferType::ASYNC) return WriteInBackground().Forget();
    try {
        Files::Replace(m_fileName, Lines());
    } catch (const FileError& error) {
        LogWarning(error.what());
    }
}

Task<> EventBuffer::WriteInBackground() {
    if (m_isWriting) co_return;
    m_isWriting = true;
    UnfinishedWork work("events for the collector");
    try {
        while (std::exchange(m_isChanged, false)) co_await Files::ReplaceAsync(m_fileName, Lines());
    } catch (const FileError& error) {  // the next event tries again
        LogWarning(error.what());
    }
    m_isWriting = false;
    if (m_isDestroyed) Files::Delete(m_fileName);
}

void EventBuffer::Destroy() {
    m_isDestroyed = true;
    m_events.clear();
    if (!m_isWriting) Files::Delete(m_fileName);
}
