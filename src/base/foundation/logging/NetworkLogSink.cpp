#include "foundation/logging/NetworkLogSink.h"

#include <algorithm>

#include "core/app/GlobalDefine.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/net/Http.h"
#include "server/client/GameServer.h"

namespace {
constexpr double k_longestPause = 300;  // seconds
// Lines waiting for one address, or for the player. If nothing can be sent, later ones are lost, which leaves
// a gap in their numbers.
constexpr size_t k_mostLines = 2000;
}  // namespace

void NetworkLogger::WriteLog(std::string text, std::string userId) {
    if (m_waiting.size() < k_mostLines) m_waiting.push_back(std::move(text));
    if (!m_isSending) Send(std::move(userId)).Forget();
}

Task<> NetworkLogger::Send(std::string userId) {
    m_isSending = true;
    double pause = 1;
    while (!m_waiting.empty()) {
        std::string batch;
        for (const std::string& text : m_waiting) batch += (batch.empty() ? "" : "\n") + text;
        size_t sent = m_waiting.size();
        HttpAnswer answer =
            co_await SendHttp({.url = GameServer::AddressOf(m_url),
                               .headers = {{"gVersion", std::to_string(GlobalDefine::Get().hardVersionCode)}},
                               .timeout = 10,
                               .form = TextPairs{{"log", batch}, {"uid", userId}}});
        if (answer.status == 200) {
            m_waiting.erase(m_waiting.begin(), m_waiting.begin() + ptrdiff_t(sent));
            pause = 1;
        } else {
            co_await DelayUnscaled(pause);
            pause = std::min(pause * 2, k_longestPause);
        }
    }
    m_isSending = false;
}

NetworkLogSink::NetworkLogSink(const LoggerManager::Addresses& addresses) {
    for (size_t i = 0; i < addresses.size(); ++i)
        for (const std::string& address : addresses[i]) m_loggers[i].push_back(Make<NetworkLogger>(address));
}

void NetworkLogSink::Write(const LogEntry& entry) {
    if (!entry.event.number) return;  // not for the server
    std::string text = "[当地时间" + entry.time.ToLocal().Text() + "][" + EnumText(entry.level) + "][" +
                       entry.category + "]" + entry.message;
    Queue& queue = Static<Queue>();
    {
        std::lock_guard lock(queue.lock);
        text += " Index:" + std::to_string(queue.index++);
        if (queue.waiting.size() < k_mostLines)
            queue.waiting.push_back({entry.event.number, std::move(text)});
    }
    Shared<NetworkLogSink> self(this);  // it may be replaced before the entry is sent
    mainthread::Post([self] { self->Deliver(); });
}

void NetworkLogSink::Deliver() {
    Queue& queue = Static<Queue>();
    std::optional<std::string> userId = queue.userId ? queue.userId() : std::nullopt;
    if (!userId) return;
    std::vector<Queue::Waiting> entries;
    {
        std::lock_guard lock(queue.lock);
        entries.swap(queue.waiting);
    }
    for (const Queue::Waiting& entry : entries) {
        int index = LoggerManager::NetWorkEventID.number - entry.event;
        if (index < 0 || index >= LoggerManager::k_events) continue;
        for (const Shared<NetworkLogger>& logger : m_loggers[size_t(index)])
            logger->WriteLog(entry.text, *userId);
    }
}
