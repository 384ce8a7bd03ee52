#pragma once
#include <deque>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Enum.h"
#include "engine/core/Json.h"
#include "engine/core/Shared.h"
#include "engine/core/Task.h"
#include "save/store/Crypter.h"

/// Whether the game waits until an event is on disk.
ENUM(BufferType, SYNC, ASYNC)

/// Events on their way to their collector, sent one at a time, in the order in which they came. They wait in
/// an encrypted file until they have arrived; if there are too many, the oldest are dropped.
class EventBuffer : public Object {
public:
    static constexpr size_t k_most = 500;

    EventBuffer(std::string fileName, std::string endpoint, Crypter crypter, BufferType type);
    /// An event that doesn't arrive is marked in "p.o" when it is sent again.
    void Send(Json event);
    Callback<void(bool hasArrived)> onAnswer;
    /// Sends the oldest event again now, instead of with the next event.
    void KickQueue() { SendAll().Forget(); }
    bool HasPendingEvents() const { return !m_events.empty(); }
    /// Stops sending, and deletes everything.
    void Destroy();

    /// Sends one event, and returns whether the collector has it.
    static Task<bool> Post(std::string endpoint, Json event);

private:
    struct Waiting {
        Json event;
        std::string line;  // as stored in the file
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
    bool m_isSending = false, m_isWriting = false, m_isChanged = false, m_isDestroyed = false;
};
