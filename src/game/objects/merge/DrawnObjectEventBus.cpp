#include "objects/merge/DrawnObjectEventBus.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "objects/merge/DrawnObject.h"

namespace {
struct Buses {
    Map<uint64_t, DrawnObjectEventBus> byGuid;
};
}  // namespace

Ptr<DrawnObjectEventBus> DrawnObjectEventBus::GetEventBus(uint64_t guid) {
    auto& buses = Static<Buses>().byGuid;
    if (DrawnObjectEventBus* known = buses.Find(guid)) return known;
    if (DrawnObject::Here().GuidMap.ContainsKey(guid)) return &buses.GetOrAdd(guid);
    LogError(fmt::format("找不到guid={}的 drawnObject 忽略", guid));
    return nullptr;
}
void DrawnObjectEventBus::RemoveEventBus(uint64_t guid) {
    Static<Buses>().byGuid.Remove(guid);
}

void DrawnObjectEventBus::AddNormalEvent(const std::string& name, const NormalFunction& function) {
    List<NormalFunction>& functions = eventTable.GetOrAdd(name);
    if (!functions.Contains(function)) functions.Add(function);
}
void DrawnObjectEventBus::RemoveNormalEvent(const std::string& name, const NormalFunction& function) {
    if (List<NormalFunction>* functions = eventTable.Find(name)) functions->Remove(function);
}
void DrawnObjectEventBus::TriggerEvent(const std::string& name) {
    const List<NormalFunction> functions = eventTable.Get(name);  // a callback may change the list
    for (const NormalFunction& function : functions.Items()) function();
}
