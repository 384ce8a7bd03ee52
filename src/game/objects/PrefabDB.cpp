#include "objects/PrefabDB.h"

#include "assets/MenuPicture.h"
#include "assets/VezOrb.h"
#include "core/app/Faults.h"
#include "data/ContentForms.h"
#include "engine/files/Resources.h"
#include "level/ConfigMgr.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "worldmap/DragonBreedLoader.h"

namespace {
struct ObjectIcons {
    List<Ptr<Sprite>> sprites;
    static void Describe(Fields<ObjectIcons>& fields) { fields.Add<&ObjectIcons::sprites>(); }
};
constexpr const char* k_icons = "config/MatchObjectSpriteConfig";
struct Loaded {
    ObjectIcons icons = Resources::LoadSettings<ObjectIcons>(k_icons).value_or(ObjectIcons());
};
}  // namespace

void PrefabDB::Register() {
    RegisterSettings<ObjectIcons>(k_icons);
    RegisterComponent<VezOrb>();
    RegisterComponent<MenuPicture>();
}

Ptr<Template> PrefabDB::GetPrefab(std::string_view name) {
    Ptr<Template> found = FindTemplate(name);
    if (!found) ReportFault("Could not find a prefab to load with the name [" + std::string(name) + "]");
    return found;
}

void PrefabDB::GetPrefabsAsync(const List<std::string>& names,
                               const Callback<void(const Prefabs&)>& callback) {
    Prefabs found;
    for (const std::string& name : names.Items())
        if (Ptr<Template> prefab = GetPrefab(name)) found.Set(name, prefab);
    callback(found);
}

Ref<SpriteRenderer> PrefabDB::GetSpriteRendererFromPrefab(std::string_view name, bool useIcon) {
    std::string shown(name);
    if (Ptr<MatchObjectDefinition> kind = useIcon ? MatchObjectDefinition::Find(shown) : nullptr;
        kind && !kind->IsEgg)
        if (std::string head = DragonBreedLoader::GetImgByChainId(kind->m_locKey_Chain); !head.empty())
            shown = "Icon/" + head;
    Ptr<Template> found = GetPrefab(shown);
    Ref<Node> prototype = found ? found->Prototype() : nullptr;
    if (!prototype) return nullptr;
    if (auto own = prototype->GetComponent<SpriteRenderer>()) return own;
    if (auto marked = prototype->GetComponentInChildren<VezOrb>(true))
        if (auto renderer = marked->GetComponent<SpriteRenderer>()) return renderer;
    return prototype->GetComponentInChildren<SpriteRenderer>(true);
}

Ptr<Sprite> PrefabDB::GetSpriteFromSpriteReference(std::string_view name, bool useIcon, bool* isFromList) {
    std::string object(name);
    if (isFromList) *isFromList = false;
    if (auto config = ConfigMgr::Instance(); config->IsLoaded() && MatchObjectDefinition::Find(object)) {
        auto& icons = config->GetMatchObjectSpriteDefs();
        icons.GetDefaultArray();  // its ids are only known once it has been read
        if (icons.ContainsKey(object)) {
            if (isFromList) *isFromList = true;
            return Static<Loaded>().icons.sprites[icons.GetById(object).SpriteIndex];
        }
    }
    Ref<SpriteRenderer> renderer = GetSpriteRendererFromPrefab(name, useIcon);
    if (!renderer) return nullptr;
    auto own = renderer->GetComponent<MenuPicture>();
    return own ? own->Get() : renderer->GetSprite();
}
