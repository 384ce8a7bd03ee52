#pragma once
#include <deque>
#include <mutex>

#include "engine/core/Task.h"
#include "foundation/logging/LoggerManager.h"

/// Sends log lines to one address, all waiting ones in a single request. After a failure,
/// retries with growing pauses.
class NetworkLogger : public Object {
public:
    explicit NetworkLogger(std::string url) : m_url(std::move(url)) {}
    void WriteLog(std::string text, std::string userId);

private:
    Task<> Send(std::string userId);

    std::string m_url;
    std::deque<std::string> m_waiting;
    bool m_isSending = false;
};

/// Sorts the entries by event. They wait until a player is signed in.
class NetworkLogSink : public LogSink {
public:
    /// State that outlives the sink: when sinks are replaced, entries keep their numbers, and keep
    /// waiting for the player.
    struct Queue {
        struct Waiting {
            int event;
            std::string text;
        };
        std::mutex lock;
        int index = 0;  // of the next entry with an event
        std::vector<Waiting> waiting;
        std::optional<std::string> (*userId)() = nullptr;
    };

    explicit NetworkLogSink(const LoggerManager::Addresses& addresses);
    void Write(const LogEntry& entry) override;

private:
    void Deliver();

    std::array<std::vector<Shared<NetworkLogger>>, LoggerManager::k_events> m_loggers;
};
