#include "core/services/EventDispatcher.h"

#include <algorithm>

#include "engine/core/Static.h"

namespace {
struct Heard {
    int reference;
    EventDispatcher::Listener callback;
    bool once;
};
struct State {
    Map<std::string, std::vector<Heard>> listeners;
    int last = 0;
};
State& Get() {
    return Static<State>();
}
}  // namespace

int EventDispatcher::AddEventListener(const std::string& type, Listener callback, bool once) {
    if (type.empty() || !callback) return 0;
    Get().listeners.GetOrAdd(type).push_back({++Get().last, std::move(callback), once});
    return Get().last;
}

void EventDispatcher::RemoveEventListener(const std::string& type, int reference) {
    if (auto* listeners = Get().listeners.Find(type))
        std::erase_if(*listeners, [&](const Heard& each) { return each.reference == reference; });
}

void EventDispatcher::RemoveEventListener(const std::string& type, const Listener& callback) {
    auto* listeners = Get().listeners.Find(type);
    if (!listeners) return;
    auto found = std::ranges::find(*listeners, callback, &Heard::callback);
    if (found != listeners->end()) listeners->erase(found);
}

void EventDispatcher::DispatchEvent(const std::string& type, const Payload& payload) {
    const auto* listeners = Get().listeners.Find(type);
    if (!listeners) return;
    std::vector<Heard> heard = *listeners;  // a callback may add or remove listeners
    for (size_t i = heard.size(); i-- > 0;) {
        if (heard[i].once) RemoveEventListener(type, heard[i].reference);
        heard[i].callback(type, payload);
    }
}

int EventDispatcher::EventListenerCountByType(std::string_view type) {
    const auto* listeners = Get().listeners.Find(type);
    return listeners ? int(listeners->size()) : 0;
}
