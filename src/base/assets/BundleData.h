#pragma once
#include <string>

#include "assets/IBundleMgr.h"
#include "engine/core/Event.h"

/// What is known of one bundle.
class BundleData : public Object {
public:
    explicit BundleData(std::string name) : BundleName(std::move(name)) {}

    const std::string BundleName;
    BundleLoadState Status = BundleLoadState::None;
    Shared<Bundle> AB;            // while it is in memory
    Shared<BundleLoad> Download;  // the latest
    bool IsAsked = false;         // from the call on, so that there is never a second load beside the first

    Event<std::string, BundleLoadState> OnStateChange;
    Event<std::string> Completed;  // its listeners hear once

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
