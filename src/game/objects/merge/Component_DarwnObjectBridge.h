#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;

/// Gives a part of the interface the object that it belongs to, once that is known.
class Component_DarwnObjectBridge : public Component {
public:
    void SetDrawnObject(Ref<DrawnObject> object);
    /// Cancelled if the part is destroyed before it gets an object.
    Task<Ref<DrawnObject>> GetDrawnObject();

    void OnDestroy() override;

private:
    Ref<DrawnObject> _drawnObject;
    std::optional<TaskSource<Ref<DrawnObject>>> _uniTaskCompletionSource;  // only while somebody waits
};
