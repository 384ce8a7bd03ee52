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

/// Events on their way to their collector, one at a time, in the order in which they came. They wait in an
/// enciphered file until they have arrived; of too many, the oldest are dropped.
class EventBuffer : public Object {
public:
    static constexpr size_t k_most = 500;

    EventBuffer(std::string fileName, std::string endpoint, Crypter crypter, BufferType type);
    /// One that doesn't arrive tells so in "p.o" when it comes again.
    void Send(Json event);
    Callback<void(bool hasArrived)> onAnswer;
    /// Tries again with the oldest one. Otherwise the next event does.
    void KickQueue() { SendAll().Forget(); }
    bool HasPendingEvents() const { return !m_events.empty(); }
    /// Nothing is sent any more, and nothing stays.
    void Destroy();

    /// Sends one event, and says whether the collector has it.
    static Task<bool> Post(std::string endpoint, Json event);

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
    bool m_isSending = false, m_isWriting = false, m_isChanged = false, m_isDestroyed = false;
};
