#pragma once
#include "engine/core/Component.h"
#include "engine/core/Fields.h"

class DrawnObject;

/// An object that comes back from a save doesn't show again how it came into being.
class RemoveParticlesOnLoadFromSave : public Component {
public:
    void Update() override;
    static void Describe(Fields<RemoveParticlesOnLoadFromSave>& fields);

private:
    Ref<Node> ParticlesToRemove;
    Ref<DrawnObject> Owner;
};
