#pragma once
#include <string_view>

#include "engine/core/Callback.h"
#include "engine/core/Map.h"
#include "engine/drawing/SpriteRenderer.h"
#include "engine/templates/Template.h"

/// The templates of objects and effects by name.
struct PrefabDB {
    /// None (reported to developers) for a name that isn't in the package.
    static Ptr<Template> GetPrefab(std::string_view name);
    /// The templates by name, skipping those that aren't in the package. The callback runs inside the call.
    using Prefabs = Map<std::string, Ptr<Template>>;
    static void GetPrefabsAsync(const List<std::string>& names,
                                const Callback<void(const Prefabs&)>& callback);
    static void GetPrefabAsync(const std::string& name, const Callback<void(Ptr<Template>)>& callback) {
        callback(GetPrefab(name));
    }
    static bool PrefabExists(std::string_view name) { return bool(FindTemplate(name)); }
    static void Clear() { ClearTemplates(); }
    static void Register();
    /// The picture that shows an object in menus: from the list of icons, else its `MenuPicture`, else what
    /// the template shows. Tells on request whether it was in the list.
    static Ptr<Sprite> GetSpriteFromSpriteReference(std::string_view name, bool useIcon = false,
                                                    bool* isFromList = nullptr);
    /// The renderer of the template's picture: its own, else that of its child with a `VezOrb`, else the
    /// first one below it. As an icon, a dragon shows the head of its breed.
    static Ref<SpriteRenderer> GetSpriteRendererFromPrefab(std::string_view name, bool useIcon = false);
};

/// A template named in a table, looked up at its first use.
class PrefabRef {
public:
    explicit PrefabRef(std::string_view name = {}) : m_name(name) {}
    const std::string& Name() const { return m_name; }
    Ptr<Template> Prefab() const {
        if (!m_prefab && !m_name.empty()) m_prefab = PrefabDB::GetPrefab(m_name);
        return m_prefab;
    }

private:
    std::string m_name;
    mutable Ptr<Template> m_prefab;
};
