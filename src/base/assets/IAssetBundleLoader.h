#pragma once
#include <cstdint>
#include <string>

#include "engine/bundles/Bundle.h"
#include "engine/core/Callback.h"

/// Loads bundles on its own, without the bundle manager.
struct IAssetBundleLoader {
    /// The bundle is none when it could not be loaded.
    using Loaded = Callback<void(std::string name, Shared<Bundle> bundle)>;
    /// Is given what tells how far the load is, 0 to 1.
    using ProgressRegistration = Callback<void(Callback<float()> progress)>;

    virtual ~IAssetBundleLoader() = default;
    /// Who asks while the bundle loads joins that load; a later call loads it anew. A bound bundle is one of
    /// those that belong to the app.
    virtual void LoadAssetBundle(const std::string& name, const Loaded& callback,
                                 const ProgressRegistration& registerProgress = {}, bool isBound = false) = 0;
    /// For good: all who wait get none, and so does everybody after them. May delete what was downloaded.
    virtual void Unload(bool clear) = 0;
    /// Whether it is there without a download.
    virtual bool CheckAssetBundle(const std::string& name) const = 0;
    virtual void SetAssetVersion(uint32_t version) = 0;
};
