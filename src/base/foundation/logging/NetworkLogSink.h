#pragma once
#include <deque>
#include <mutex>

#include "engine/core/Task.h"
#include "foundation/logging/LoggerManager.h"

/// Sends log lines to one address, all that wait in one request. What could not be sent is tried again after
/// a pause that grows.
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

/// Sorts the entries by their event. Until a player is signed in, they wait.
class NetworkLogSink : public LogSink {
public:
    /// What must outlive the sink: entries keep their number, and wait for the player, when the sinks are
    /// replaced.
    struct Queue {
        struct Waiting {
            int event;
            std::string text;
        };
        std::mutex lock;
        int index = 0;  // of the next entry that has an event
        std::vector<Waiting> waiting;
        std::optional<std::string> (*userId)() = nullptr;
    };

    explicit NetworkLogSink(const LoggerManager::Addresses& addresses);
    void Write(const LogEntry& entry) override;

private:
    void Deliver();

    std::array<std::vector<Shared<NetworkLogger>>, LoggerManager::k_events> m_loggers;
};
