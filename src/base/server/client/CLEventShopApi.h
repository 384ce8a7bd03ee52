#pragma once
#include "server/client/DBObject.h"
#include "server/messages/eshop.pb.h"

/// Points of live events, and what they can buy.
class CLEventShopApi : public DBObject<pb::DBEventShop> {
public:
    auto AddCurrency(const pb::CLAddCurrency& r) const { return Api<pb::CLAddCurrency>(r, HasData); }
    auto GetCurrency(const pb::CLGetCurrency& r) const { return Api<pb::CLGetCurrency>(r, HasData); }
    auto GetOrders() const { return Api<pb::CLGetOrders>(pb::CLGetOrders()); }
    auto DelOrder(const pb::CLDelOrder& r) const { return Api<pb::CLDelOrder>(r); }
    auto BuyOrder(const pb::CLBuyOrder& r) const {
        return Api<pb::CLBuyOrder>(r, [](const pb::CLBuyOrder& answer) { return answer.has_order(); });
    }
    auto CLBuyEventCharger(const pb::CLBuyEventCharger& r) const {
        return Api<pb::CLBuyEventCharger>(r, [](const pb::CLBuyEventCharger& answer) {
            return answer.has_score() || !answer.error().empty();
        });
    }
    auto CLQueryLimitShop() const { return Mvc<pb::CLQueryLimitShop>(pb::CLQueryLimitShop()); }
    auto CLEventListConfig() const { return Mvc<pb::CLEventListConfig>(pb::CLEventListConfig()); }
    auto CLQueryEventByName(const pb::CLQueryEventByName& r) const {
        return rq.SendMessage<pb::CLQueryEventByName>("mvc", r);
    }

private:
    template <class T>
    static bool HasData(const T& answer) {
        return answer.has_data();
    }
};
