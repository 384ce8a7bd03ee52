#include "assets/LoadAtlasFromBundle.h"

#include "assets/IBundleMgr.h"
#include "core/services/ServiceLocator.h"

namespace {
IBundleMgr& Bundles() {
    return ServiceLocator::Instance().GetService<IBundleMgr>();
}
}  // namespace

void LoadAtlasFromBundle::LoadSpriteAtlas(const std::string& bundle, const std::string& atlas,
                                          const Callback<void(Shared<SpriteAtlas>)>& callback) {
    LoadBundle(bundle, {this, [=] {
                            Shared<Bundle> loaded = Bundles().GetAssetBundle(bundle);
                            callback(loaded ? loaded->Atlas(atlas) : nullptr);
                        }});
}
void LoadAtlasFromBundle::LoadBundle(const std::string& bundle, const Callback<void()>& callback) {
    Bundles().AddBundleLoadSuccess(bundle, {this, [callback](std::string) { callback(); }});
}

void LoadAtlasFromBundle::AtlasInfo::Execute() {
    Callbacks.CallEach("LoadAtlasFromBundle", Ab);
    Callbacks.Clear();
}

void LoadAtlasFromBundle::AddCallback(const std::string& bundle, const BundleLoaded& callback) {
    Shared<AtlasInfo> slot = m_bundles.Get(bundle);
    if (slot && slot->Ab) return callback(slot->Ab);
    if (!slot) {
        slot = Make<AtlasInfo>();
        m_bundles.Set(bundle, slot);
        m_loadingEvent(bundle, true, false);
    }
    slot->Callbacks.Add(callback);
}

void LoadAtlasFromBundle::OnAssetBundleLoad(const std::string& name, Shared<Bundle> bundle) {
    Shared<AtlasInfo> slot = m_bundles.Get(name);
    if (!slot) return;
    slot->Ab = std::move(bundle);
    slot->Execute();
    m_loadingEvent(name, false, true);
}

void LoadAtlasFromBundle::AddBundleLoadedListener(const std::string& bundle, const Listener& listener) {
    if (IsBundleLoaded(bundle))
        listener(bundle, false, true);
    else
        m_loadingEvent.Add(listener);
}

Shared<Bundle> LoadAtlasFromBundle::GetAssetBundle(const std::string& name) const {
    Shared<AtlasInfo> slot = m_bundles.Get(name);
    return slot ? slot->Ab : nullptr;
}

void LoadAtlasFromBundle::Unload() {
    Map<std::string, Shared<AtlasInfo>> slots = std::move(m_bundles);
    m_bundles = {};
    for (const auto& [name, slot] : slots) {
        if (slot->Ab) slot->Ab->Unload(true);
        slot->Ab = nullptr;
        slot->Execute();
    }
}
