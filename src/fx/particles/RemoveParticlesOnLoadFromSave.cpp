#include "fx/particles/RemoveParticlesOnLoadFromSave.h"

#include "engine/core/Scene.h"
#include "objects/merge/DrawnObject.h"
#include "ui/GuiManager.h"

void RemoveParticlesOnLoadFromSave::Describe(Fields<RemoveParticlesOnLoadFromSave>& fields) {
    fields.Add("ParticlesToRemove", &RemoveParticlesOnLoadFromSave::ParticlesToRemove)
        .Add("Owner", &RemoveParticlesOnLoadFromSave::Owner);
}
void RemoveParticlesOnLoadFromSave::Update() {
    if (!ParticlesToRemove)
        GuiManager::ErrorMessage(
            "RemoveParticlesOnLoadFromSave component did not have ParticlesToRemove reference set in "
            "editor.");
    else if (!Owner)
        GuiManager::ErrorMessage(
            "RemoveParticlesOnLoadFromSave component did not have DrawnObject Owner reference set in "
            "editor.");
    else if (Owner->LoadedFromSave)
        Destroy(ParticlesToRemove);
    Destroy(Ref<Component>(this));
}
