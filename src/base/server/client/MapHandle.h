#pragma once
#include <memory>
#include <string>

#include "engine/core/Map.h"
#include "engine/core/Static.h"

namespace google::protobuf {
class Message;
}

/// What becomes of the messages that the server pushes, by their full name. Those without a handler go into
/// the cache, and so does every later one of their type.
class MapHandle {
public:
    static MapHandle& Instance() { return Static<MapHandle>(); }

    MapHandle();
    /// Throws for bytes that are no such message; the name is then not taken.
    void Call(const std::string& name, std::string_view payload);
    bool Contains(std::string_view name) const { return m_handlers.Contains(name); }
    int Count() const { return m_handlers.Count(); }

private:
    using Message = google::protobuf::Message;

    struct HandlerAction {
        std::string name;  // for the log
        const Message* type = nullptr;
        void (*notice)(const Message&) = nullptr;  // none: the cache takes it

        void Call(std::string_view payload) const;
    };
    template <class T>
    void Add(const char* className);

    Map<std::string, HandlerAction> m_handlers;
};
