#pragma once
#include <deque>
#include <string>

#include "engine/core/Enum.h"
#include "engine/core/Json.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "save/store/Crypter.h"

/// Whether the game waits until an event is on disk.
ENUM(BufferType, SYNC, ASYNC)

/// Events on their way to their collector, one at a time, in the order in which they came. They wait in an
/// enciphered file until they have arrived; of too many, the oldest are dropped.
class EventBuffer : public Object {
public:
    static constexpr size_t k_most = 500;

    EventBuffer(std::string fileName, std::string endpoint, Crypter crypter, BufferType type);
    /// Each event tells in "p.o" whether the one before it has arrived.
    void Send(Json event);
    /// Tries again with the oldest one. Otherwise the next event does.
    void KickQueue() { SendAll().Forget(); }
    bool HasPendingEvents() const { return !m_events.empty(); }
    /// Nothing is sent any more, and nothing stays.
    void Destroy();

private:
    struct Waiting {
        Json event;
        std::string line;  // as it is in the file
    };
    Waiting Enciphered(Json event) const;
    void Load();
    void Persist();
    std::string Lines() const;
    Task<> WriteInBackground();
    Task<> SendAll();

    std::string m_fileName, m_endpoint;
    Crypter m_crypter;
    BufferType m_type;
    std::deque<Waiting> m_events;
    std::string m_online = "1";
    bool m_isSending = false, m_isWriting = false, m_isChanged = false, m_isDestroyed = false;
};
