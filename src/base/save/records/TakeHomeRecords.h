#pragma once
#include "save/records/ObjectRecords.h"

// What the player has earned but not received yet.

/// Things that wait for an event's level.
struct SaveData_BringEvent {
    static constexpr int Format = 1;
    std::vector<SaveData_DrawnObject> m_drawnObjectsData;
    std::string m_eventId;

    void Describe(auto& a) {
        a(m_drawnObjectsData, {.key = 0, .byId = true});
        a(m_eventId, {1});
    }
};

/// Its file is "_BringHome".
struct SaveData_BringHome {
    static constexpr int Format = 4;
    std::vector<SaveData_DrawnObject> m_drawnObjectsData;  // for the camp
    std::vector<std::string> m_prefabs;                    // the same, but only their kinds
    std::vector<SaveData_BringEvent> m_drawnObjectsEvent;
    std::vector<SaveData_DrawnObject> m_drawnObjectsDataFromEvent;  // only kept

    int Count() const { return int(m_drawnObjectsData.size() + m_prefabs.size()); }
    int EventCount() const { return int(m_drawnObjectsEvent.size()); }
    bool IsEmpty() const { return Count() + EventCount() == 0; }
    /// Removes what was put on a board: one thing for each in the other record. Later additions stay.
    void Clean(const SaveData_BringHome& dropped);

    void Describe(auto& a) {
        a(m_drawnObjectsData, {0});
        a(m_drawnObjectsEvent, {.key = 1, .since = 3});
        a(m_drawnObjectsDataFromEvent, {.key = 2, .since = 3});
        a(m_prefabs, {.key = 3, .since = 4, .unlessEmpty = true});
    }
};

/// The objects through which the player entered levels and won them, until they are rewarded. Its file is
/// "_EnterLevelItem".
struct SaveData_EnterLevelItem {
    static constexpr int Format = 1;
    std::vector<uint64_t> items;  // their guids

    void Describe(auto& a) { a(items, {0}); }
};
