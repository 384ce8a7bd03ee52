#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Map.h"

/// The service framework's events by name. The newest listener is called first.
class EventDispatcher {
public:
    using Payload = Map<std::string, std::string>;
    using Listener = Callback<void(std::string, Payload)>;

    /// Returns a number for `Remove`; 0 for an empty name or no listener. `once`: only for the next event.
    static int AddEventListener(const std::string& type, Listener callback, bool once = false);
    static void RemoveEventListener(const std::string& type, int reference);
    static void RemoveEventListener(const std::string& type,
                                    const Listener& callback);  // removes the oldest equal one
    static void DispatchEvent(const std::string& type, const Payload& payload = {});
    static int EventListenerCountByType(std::string_view type);
};
