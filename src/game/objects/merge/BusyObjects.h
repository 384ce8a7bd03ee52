#pragma once
#include <algorithm>

#include "engine/core/List.h"
#include "engine/core/Time.h"
#include "objects/merge/DrawnObject.h"

/// Keeps objects busy while the server or a film decides about them. They are released on every way out.
class BusyObjects {
public:
    /// Only the first `count` of the list.
    explicit BusyObjects(const List<Ref<DrawnObject>>& objects, int count = 1) : m_mark(Time::FrameNumber()) {
        for (int i = 0; i < std::min(count, objects.Count()); ++i)
            if (objects[i]->SetBusy(m_mark)) m_objects.Add(objects[i]);
    }
    BusyObjects(const BusyObjects&) = delete;
    ~BusyObjects() { Release(); }
    void Release() {
        for (const Ref<DrawnObject>& object : m_objects)
            if (object) object->UnSetBusy(m_mark);
        m_objects.Clear();
    }

private:
    List<Ref<DrawnObject>> m_objects;
    int m_mark;
};
