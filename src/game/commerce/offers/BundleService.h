#pragma once
#include "commerce/IBundleService.h"
#include "core/services/AbstractService.h"
#include "engine/core/Map.h"

/// Knows the bundles, and lets the timed chests fall onto the camp. Settings say whether they come at all,
/// and whether they are for gems or for money.
class BundleService : public AbstractService, public IBundleService {
public:
    void Start() override;
    void AddBundle(BundleData bundle) override;
    Bundle GetBundle(const std::string& id) const override;
    BundleStatus GetBundleStatus(const std::string& id) const override;
    void RefreshBundleData() override;
    void StartBundleTimer(const std::string& id, bool listen) override;
    void StopBundleTimer(const std::string& id) override;

    struct Items : std::vector<BundleItem> {
        Items() = default;
        Items(std::initializer_list<std::pair<const char*, int>> counts) {
            for (auto [name, count] : counts) insert(end(), size_t(count), BundleItem{name});
        }
    };
    /// A chest that falls onto the camp when that has exactly so many stars.
    void AddTimedBundle(const std::string& id, int seconds, int starsToSpawn, Items items,
                        BundlePurchaseType purchaseType, int gemCost);
    /// One whose timer others start.
    void AddManuallyTriggeredBundle(const std::string& id, int seconds, Items items,
                                    BundlePurchaseType purchaseType, int gemCost = 0);
    /// It counts from the next `RefreshBundleData` on.
    void SetBundleStatus(const std::string& id, BundleStatus status);
    static void Register();

private:
    void OnStat(std::string stat, int value);

    Map<std::string, Bundle> m_bundles;
    Map<std::string, BundleStatus> m_statuses;
};
