#include "objects/behaviours/Component_ProgressMeter.h"

#include "assets/PrefabDB.h"
#include "engine/core/Scene.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"

void Component_ProgressMeter::Init(Ref<Node> objectToFollow, const std::string& barPrefabName,
                                   float verticalOffset, bool searchForLabel) {
    Ptr<Template> prefab = PrefabDB::GetPrefab(barPrefabName);
    if (!prefab || !(ProgressBar = prefab->Create(objectToFollow))) return;
    ProgressBar->SetLocalPosition({0, verticalOffset});
    ProgressBar->SetLocalScale(k_NGUItoWorldProgressMeterScale);
    ProgressBarSlider = ProgressBar->GetComponentInChildren<UiProgressBar>();
    if (searchForLabel) OptionalLabel = ProgressBar->GetComponentInChildren<UiLabel>();
}

void Component_ProgressMeter::DetachProgressBar() {
    Destroy(ProgressBar);
    Destroy(Ref<Component>(this));
}
