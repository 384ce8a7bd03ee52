#include "save/records/TakeHomeRecords.h"

#include <map>
#include <set>

namespace {
using Texts = std::multiset<std::string>;

std::string TextOf(const std::string& kind) {
    return kind;
}
std::string TextOf(const SaveData_DrawnObject& object) {
    return records::Export(object).WriteToJson();
}

template <class T>
void Add(Texts& texts, const std::vector<T>& items) {
    for (const T& item : items) texts.insert(TextOf(item));
}
/// Removes one item for each text.
template <class T>
void Remove(std::vector<T>& items, Texts& texts) {
    std::erase_if(items, [&](const T& item) {
        auto found = texts.find(TextOf(item));
        if (found == texts.end()) return false;
        texts.erase(found);
        return true;
    });
}
}  // namespace

void SaveData_BringHome::Clean(const SaveData_BringHome& dropped) {
    Texts objects, kinds;
    Add(objects, dropped.m_drawnObjectsData);
    Add(kinds, dropped.m_prefabs);
    Remove(m_drawnObjectsData, objects);
    Remove(m_prefabs, kinds);

    std::map<std::string, Texts> ofEvents;
    for (const SaveData_BringEvent& event : dropped.m_drawnObjectsEvent)
        Add(ofEvents[event.m_eventId], event.m_drawnObjectsData);
    for (SaveData_BringEvent& event : m_drawnObjectsEvent)
        Remove(event.m_drawnObjectsData, ofEvents[event.m_eventId]);
    std::erase_if(m_drawnObjectsEvent,
                  [](const SaveData_BringEvent& event) { return event.m_drawnObjectsData.empty(); });
}
