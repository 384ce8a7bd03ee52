#pragma once
#include "commerce/IBundleService.h"
#include "core/services/AbstractService.h"

/// Knows the bundles, and lets the timed chests fall onto the camp. They come only to players whom the
/// server's settings choose for it.
class BundleService : public AbstractService, public IBundleService {
public:
    void Start() override;
    Ptr<const BundleData> GetBundle(const std::string& id) const override;
    void StartBundleTimer(const std::string& id, bool listen) override;
    void StopBundleTimer(const std::string& id) override;

private:
    void OnStars(std::string stat, int stars);
};
