#pragma once
#include "engine/core/Component.h"

/// Something that is updated at most once per frame, however often it changes.
struct IDirtyable {
    virtual ~IDirtyable() = default;
    virtual bool IsDirty() const = 0;
    virtual void LateUpdate() = 0;
    virtual void ResetDirty() = 0;
    virtual void SetDirty() = 0;
};

/// Updates the registered objects that have changed, after all other updates of the frame. The instance
/// that woke last serves all.
class LateUpdateDirtyController : public Component {
public:
    // Without a controller in the scene, both log an error and do nothing.
    static void Register(Ref<IDirtyable> dirtyable);
    static void UnRegister(Ref<IDirtyable> dirtyable);

    void Awake() override;
    void LateUpdate() override;

private:
    static Ref<LateUpdateDirtyController> Instance();
    List<Ref<IDirtyable>> _dirtyables;
};
