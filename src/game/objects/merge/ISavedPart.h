#pragma once
#include "engine/core/Ref.h"

class DrawnObject;
struct SaveData_DrawnObject;

/// A component that owns a part of its object's save record, which nothing else reads or writes.
class ISavedPart {
public:
    virtual ~ISavedPart() = default;
    virtual void SavePart(SaveData_DrawnObject& record) const = 0;
    /// Called before the object starts. The part is the player's: it is restored whatever became of the kind.
    virtual void LoadPart(const SaveData_DrawnObject& record) = 0;

    /// For a component that the object's template lacks: adds it if the record has something for it. Call it
    /// at registration; it can't be undone.
    using Adder = void (*)(Ref<DrawnObject> object, const SaveData_DrawnObject& record);
    static void AddWhenLoaded(Adder adder);

    static void SaveAll(const DrawnObject& object, SaveData_DrawnObject& record);
    static void LoadAll(Ref<DrawnObject> object, const SaveData_DrawnObject& record);
};
