#pragma once
#include "engine/core/Component.h"
#include "engine/core/Task.h"

class DrawnObject;

/// Tells a part of the interface which object it belongs to, as soon as that is known.
class Component_DarwnObjectBridge : public Component {
public:
    void SetDrawnObject(Ref<DrawnObject> object);
    /// Cancelled when the part goes before it has an object.
    Task<Ref<DrawnObject>> GetDrawnObject();

    void OnDestroy() override;

private:
    Ref<DrawnObject> _drawnObject;
    std::optional<TaskSource<Ref<DrawnObject>>> _uniTaskCompletionSource;  // while somebody waits
};
