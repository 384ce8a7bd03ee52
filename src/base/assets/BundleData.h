#pragma once
#include <string>

#include "assets/IBundleMgr.h"
#include "engine/core/Event.h"

/// What is known about one bundle.
class BundleData : public Object {
public:
    explicit BundleData(std::string name) : BundleName(std::move(name)) {}

    const std::string BundleName;
    BundleLoadState Status = BundleLoadState::None;
    Shared<Bundle> AB;            // while it is in memory
    Shared<BundleLoad> Download;  // the latest load
    bool IsAsked = false;         // set by the first request, so that two loads never run at once

    Event<std::string, BundleLoadState> OnStateChange;
    Event<std::string> Completed;  // its listeners are called once

    void SetStatus(BundleLoadState state) {
        Status = state;
        OnStateChange(BundleName, state);
    }
    float GetProgress() const {
        return Status == BundleLoadState::Success ? 1 : Download ? Download->Progress() : 0;
    }
    void LoadAssetBundle(Shared<Bundle> bundle);
    void UnloadAssetBundle(bool unloadAllLoadedObjects);
};
