#pragma once
#include <cstdint>
#include <string>

#include "engine/bundles/Bundle.h"
#include "engine/core/Callback.h"

/// Loads bundles by itself, without the bundle manager.
struct IAssetBundleLoader {
    /// The bundle is none if it could not be loaded.
    using Loaded = Callback<void(std::string name, Shared<Bundle> bundle)>;
    /// Receives a function that returns the load's progress, 0 to 1.
    using ProgressRegistration = Callback<void(Callback<float()> progress)>;

    virtual ~IAssetBundleLoader() = default;
    /// Calls during a load join it; later calls load the bundle again. A bound bundle is one
    /// that belongs to the app.
    virtual void LoadAssetBundle(const std::string& name, const Loaded& callback,
                                 const ProgressRegistration& registerProgress = {}, bool isBound = false) = 0;
    /// Final: all who are waiting get none, and so does every later caller. Can also delete the downloads.
    virtual void Unload(bool clear) = 0;
    /// Whether it is available without a download.
    virtual bool CheckAssetBundle(const std::string& name) const = 0;
    virtual void SetAssetVersion(uint32_t version) = 0;
};
