#pragma once
#include "commerce/IBundleService.h"
#include "core/services/AbstractService.h"
#include "engine/core/Map.h"

/// Knows the bundles, and drops the timed chests into the camp. Settings decide whether these come at all,
/// and whether they cost gems or money.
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
    /// A chest that drops into the camp when it has exactly that many stars.
    void AddTimedBundle(const std::string& id, int seconds, int starsToSpawn, Items items,
                        BundlePurchaseType purchaseType, int gemCost);
    /// A bundle whose timer is started elsewhere.
    void AddManuallyTriggeredBundle(const std::string& id, int seconds, Items items,
                                    BundlePurchaseType purchaseType, int gemCost = 0);
    /// Takes effect at the next `RefreshBundleData`.
    void SetBundleStatus(const std::string& id, BundleStatus status);
    static void Register();

private:
    void OnStat(std::string stat, int value);

    Map<std::string, Bundle> m_bundles;
    Map<std::string, BundleStatus> m_statuses;
};
