#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"

class DrawnObject;

/// Objects loaded from a save don't show the effect of their creation again.
class RemoveParticlesOnLoadFromSave : public Component {
public:
    void Update() override;
    static void Describe(Fields<RemoveParticlesOnLoadFromSave>& fields);

private:
    Ref<Node> ParticlesToRemove;
    Ref<DrawnObject> Owner;
};
