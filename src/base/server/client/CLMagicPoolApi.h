#pragma once
#include "server/client/DBObject.h"
#include "server/messages/magic.pb.h"

/// The magic pool, the features that run on its energy, and the orders that these pay.
class CLMagicPoolApi : public DBObject<pb::DBMagicPool> {
public:
    auto BuyEnergy(const pb::CLBuyEnergy& r) const { return Api<pb::CLBuyEnergy>(r, HasInfo); }
    auto QueryMagicPool() const { return Api<pb::CLQueryMagicPool>(pb::CLQueryMagicPool(), HasInfo); }
    auto Get() const { return rq.SendMessage<pb::DBMagicPool>("api", pb::DBMagicPool()); }
    auto BuyMagic(const pb::CLRaiseCeiling& r) const { return Api<pb::DBMagicPool>(r); }
    auto StartFeature(const pb::CLStartFeature& r) const { return Api<pb::CLStartFeature>(r, HasInfo); }
    auto UseFeature(const pb::CLUseFeature& r) const {
        return Api<pb::CLUseFeature>(
            r, [](const pb::CLUseFeature& answer) { return answer.info().tickets_size() > 0; });
    }
    auto StopFeature() const { return Api<pb::DBMagicPool>(pb::CLStopFeature()); }
    auto ConsumeTicket(const pb::CLConsumeTicket& r) const { return Api<pb::DBMagicPool>(r); }
    auto UncompleteEggOrder(const pb::CLUncompleteEggOrder& r) const {
        return Api<pb::CLUncompleteEggOrder>(r, HasPool);
    }
    auto CLCompleteEggOrder(const pb::CLCompleteEggOrder& r) const { return Api<pb::DBMagicPool>(r); }
    auto CLUseFeatureOrder(const pb::CLUseFeatureOrder& r) const {
        return Api<pb::CLUseFeatureOrder>(r, HasPool);
    }
    auto CLRefundFeatureOrder(const pb::CLRefundFeatureOrder& r) const {
        return Api<pb::CLRefundFeatureOrder>(r, HasPool);
    }

private:
    template <class T>
    static bool HasInfo(const T& answer) {
        return answer.has_info();
    }
    template <class T>
    static bool HasPool(const T& answer) {
        return answer.has_pool_info();
    }
};
