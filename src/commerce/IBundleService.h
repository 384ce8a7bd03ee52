#pragma once

/// The offers of several items for one price.
struct IBundleService {
    virtual ~IBundleService() = default;
    /// Reads them again, once all services are there.
    virtual void RefreshBundleData() = 0;
};
