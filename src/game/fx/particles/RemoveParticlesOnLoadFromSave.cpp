#include "fx/particles/RemoveParticlesOnLoadFromSave.h"

#include "core/app/Faults.h"
#include "engine/core/Scene.h"
#include "objects/merge/DrawnObject.h"

void RemoveParticlesOnLoadFromSave::Describe(Fields<RemoveParticlesOnLoadFromSave>& fields) {
    fields.Add<&RemoveParticlesOnLoadFromSave::ParticlesToRemove>()
        .Add<&RemoveParticlesOnLoadFromSave::Owner>();
}
void RemoveParticlesOnLoadFromSave::Update() {
    if (!ParticlesToRemove)
        ReportFault(
            "RemoveParticlesOnLoadFromSave component did not have ParticlesToRemove reference set in "
            "editor.");
    else if (!Owner)
        ReportFault(
            "RemoveParticlesOnLoadFromSave component did not have DrawnObject Owner reference set in "
            "editor.");
    else if (Owner->LoadedFromSave)
        Destroy(ParticlesToRemove);
    Destroy(Ref<Component>(this));
}
