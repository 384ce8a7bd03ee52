#pragma once
#include <string>

#include "engine/bundles/Bundle.h"
#include "engine/core/Event.h"
#include "engine/core/Map.h"

/// Takes atlases from the bundle manager's bundles, now or as soon as they are in memory; it starts no load.
/// Bundles from elsewhere have slots here, where others can wait for them.
class LoadAtlasFromBundle : public Object {
public:
    using BundleLoaded = Callback<void(Shared<Bundle> bundle)>;  // none if it won't come
    using Listener = Callback<void(std::string bundle, bool isLoading, bool isLoaded)>;

    /// The atlas is none if the bundle has none by that name.
    void LoadSpriteAtlas(const std::string& bundle, const std::string& atlas,
                         const Callback<void(Shared<SpriteAtlas>)>& callback);
    void LoadBundle(const std::string& bundle, const Callback<void()>& callback);

    /// The first callback creates the slot.
    void AddCallback(const std::string& bundle, const BundleLoaded& callback);
    /// Ignored for a bundle without a slot.
    void OnAssetBundleLoad(const std::string& name, Shared<Bundle> bundle);
    /// If the bundle is there, called once, right away; otherwise for every slot from now on.
    void AddBundleLoadedListener(const std::string& bundle, const Listener& listener);
    Shared<Bundle> GetAssetBundle(const std::string& name) const;  // none before it is there
    bool IsBundleLoaded(const std::string& name) const { return bool(GetAssetBundle(name)); }
    /// Removes all slots and everything from their bundles; those who are waiting get none.
    void Unload();

private:
    struct AtlasInfo : Object {
        Shared<Bundle> Ab;
        Event<Shared<Bundle>> Callbacks;
        void Execute();
    };
    Map<std::string, Shared<AtlasInfo>> m_bundles;
    Event<std::string, bool, bool> m_loadingEvent;
};
