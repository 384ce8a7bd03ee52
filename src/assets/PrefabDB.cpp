#include "assets/PrefabDB.h"

#include "ui/GuiManager.h"

Ptr<Template> PrefabDB::GetPrefab(std::string_view name) {
    Ptr<Template> found = FindTemplate(name);
    if (!found)
        GuiManager::ErrorMessage("Could not find a prefab to load with the name [" + std::string(name) + "]");
    return found;
}

void PrefabDB::GetPrefabsAsync(const List<std::string>& names,
                               const Callback<void(const Prefabs&)>& callback) {
    Prefabs found;
    for (const std::string& name : names.Items())
        if (Ptr<Template> prefab = GetPrefab(name)) found.Set(name, prefab);
    callback(found);
}

Ref<SpriteRenderer> PrefabDB::GetSpriteRendererFromPrefab(std::string_view name) {
    Ptr<Template> found = GetPrefab(name);
    Ref<Node> prototype = found ? found->Prototype() : nullptr;
    return prototype ? prototype->GetComponentInChildren<SpriteRenderer>(true) : nullptr;
}

Ptr<Sprite> PrefabDB::GetSpriteFromSpriteReference(std::string_view name) {
    Ref<SpriteRenderer> renderer = GetSpriteRendererFromPrefab(name);
    return renderer ? renderer->GetSprite() : nullptr;
}
