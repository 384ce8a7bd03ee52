#pragma once
#include <memory>
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Static.h"

namespace google::protobuf {
class Message;
}

/// The handlers of messages that the server pushes, by the message's full name. A message without one goes
/// into the cache, and so does every later one of its type.
class MapHandle {
public:
    static MapHandle& Instance() { return Static<MapHandle>(); }

    MapHandle();
    /// Throws for bytes that aren't such a message; the name isn't registered then.
    void Call(const std::string& name, std::string_view payload);
    bool Contains(std::string_view name) const { return m_handlers.Contains(name); }
    int Count() const { return m_handlers.Count(); }

private:
    using Message = google::protobuf::Message;

    struct HandlerAction {
        std::string name;  // for the log
        const Message* type = nullptr;
        void (*notice)(const Message&) = nullptr;  // if none, the message goes into the cache

        void Call(std::string_view payload) const;
    };
    template <class T>
    void Add(const char* className);

    Map<std::string, HandlerAction> m_handlers;
};
