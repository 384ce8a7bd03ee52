#include "services/policy/GDPRManager.h"

#include <algorithm>

#include "engine/text/Format.h"

namespace ads {
std::string GDPREventData::Text() const {
    return Format("GDPREvent(Type={0})", Type);
}
std::string GDPREventErrorData::Text() const {
    return Format("GDPREventErrorData(Type={0}, ErrorMessage={1})", Type, ErrorMessage);
}
std::string GDPREventStatusChangedData::Text() const {
    return Format(
        "GDPREventStatusChangedData(OldStatus={0}, NewStatus={1}, CanCollectPersonalInformation={2})",
        OldStatus, NewStatus, CanCollectPersonalInformation);
}

void GDPRManager::AddEventListener(GDPREvent type, const Listener& callback) {
    if (!callback) throw InvalidOperation("an event listener is missing: callback");
    m_listeners.GetOrAdd(type).push_back(callback);
}

void GDPRManager::RemoveEventListener(GDPREvent type, const Listener& callback) {
    std::vector<Listener>* listeners = m_listeners.Find(type);
    if (!listeners) return;
    auto found = std::ranges::find(*listeners, callback);
    if (found != listeners->end()) listeners->erase(found);
}

void GDPRManager::FireEvent(const GDPREventData& event) {
    for (const Listener& listener : m_listeners.Get(event.Type)) listener(*this, event);
}

std::string GDPRManager::Text() const {
    return Format("GDPRManager(IsApplicable={0}, CanCollectPersonalInfo={1})", IsApplicable(),
                  CanCollectPersonalInfo());
}
}  // namespace ads
