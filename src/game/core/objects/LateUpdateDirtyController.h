#pragma once
#include "engine/core/Component.h"

/// Something that is brought up to date at most once a frame, however often it changed.
struct IDirtyable {
    virtual ~IDirtyable() = default;
    virtual bool IsDirty() const = 0;
    virtual void LateUpdate() = 0;
    virtual void ResetDirty() = 0;
    virtual void SetDirty() = 0;
};

/// Updates the registered objects that have changed, after all updates of the frame. The last one that woke
/// serves all.
class LateUpdateDirtyController : public Component {
public:
    // Both log an error, and do nothing, while no scene has brought a controller.
    static void Register(Ref<IDirtyable> dirtyable);
    static void UnRegister(Ref<IDirtyable> dirtyable);

    void Awake() override;
    void LateUpdate() override;

private:
    static Ref<LateUpdateDirtyController> Instance();
    List<Ref<IDirtyable>> _dirtyables;
};
