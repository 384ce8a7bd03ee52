#include "assets/PrefabDB.h"

#include "engine/drawing/SpriteRenderer.h"
#include "ui/GuiManager.h"

Ptr<Template> PrefabDB::GetPrefab(std::string_view name) {
    Ptr<Template> found = FindTemplate(name);
    if (!found)
        GuiManager::ErrorMessage("Could not find a prefab to load with the name [" + std::string(name) + "]");
    return found;
}

Ptr<Sprite> PrefabDB::GetSprite(std::string_view name) {
    Ptr<Template> found = GetPrefab(name);
    Ref<Node> prototype = found ? found->Prototype() : nullptr;
    if (!prototype) return nullptr;
    auto renderer = prototype->GetComponentInChildren<SpriteRenderer>(true);
    return renderer ? renderer->GetSprite() : nullptr;
}
