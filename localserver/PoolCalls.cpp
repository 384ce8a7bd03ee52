#include <algorithm>

#include "localserver/Call.h"

namespace localserver {
namespace {
constexpr int k_silverForEnergy = 8;
constexpr int k_orbFeature = 5;

pb::CLQueryMagicPool Query(Call& call, const pb::CLQueryMagicPool&) {
    pb::CLQueryMagicPool answer;
    *answer.mutable_info() = call.Pool();
    answer.set_remain(call.FeatureTimeLeft());
    return answer;
}

pb::CLBuyEnergy BuyEnergy(Call& call, const pb::CLBuyEnergy& request) {
    const Row* level = call.tables.magicPool.Find("ID", std::to_string(call.Pool().energy_level()));
    if (!level || call.Pool().current_energy() >= call.PoolLimit()) throw Refusal{400, "M5"};
    if (request.type() == pb::BY_SILVER) {
        call.Take(pb::SLIVER, k_silverForEnergy, "M1");
        call.AddEnergy(level->Int("ChargeBySilver"));
    } else if (request.type() == pb::BY_ADVERT) {
        call.AddEnergy(level->Int("ChargeByAds"));
    } else {
        throw Refusal{400, "M0"};
    }
    pb::CLBuyEnergy answer;
    *answer.mutable_info() = call.Pool();
    return answer;
}

/// The game has already taken the gold for it, which it stores itself.
pb::DBMagicPool RaiseCeiling(Call& call, const pb::CLRaiseCeiling&) {
    int level = call.Pool().energy_level();
    const Row* row = call.tables.magicPool.Find("ID", std::to_string(level));
    if (!row || row->Text("UseGoldLeaves").empty()) throw Refusal{400, "M1"};
    call.RaisePool();
    if (call.Pool().energy_level() == level) throw Refusal{400, "M5"};
    return call.Pool();
}

pb::CLStartFeature StartFeature(Call& call, const pb::CLStartFeature& request) {
    pb::DBMagicPool& pool = call.Pool();
    if (pool.active_feature() != -1) throw Refusal{400, "M1"};
    int64_t seconds = call.DurationOf(request.id(), request.level());
    if (seconds < 1) throw Refusal{400, "M2"};
    if (pool.current_energy() < seconds) throw Refusal{400, "M3"};
    pool.set_current_energy(pool.current_energy() - int(seconds));
    pool.set_active_feature(request.id());
    pool.set_time_tier(request.level());
    pool.set_expiration(call.now + seconds);
    pb::CLStartFeature answer;
    *answer.mutable_info() = pool;
    answer.set_remain(int(seconds));
    return answer;
}

pb::DBMagicPool StopFeature(Call& call, const pb::CLStopFeature&) {
    call.StopFeature();
    return call.Pool();
}

void CheckFeature(Call& call, int feature) {
    if (call.Pool().active_feature() == -1) throw Refusal{400, "M1"};
    if (call.Pool().active_feature() != feature) throw Refusal{400, "M2"};
}

/// Each use has a ticket until the game has spent it; a repeated use sends its ticket again.
pb::CLUseFeature UseFeature(Call& call, const pb::CLUseFeature& request) {
    CheckFeature(call, request.id());
    auto& tickets = *call.Pool().mutable_tickets();
    auto ticket = std::find(tickets.begin(), tickets.end(), request.ticket());
    if (ticket == tickets.end()) {
        *tickets.Add() = RandomText();
        ticket = tickets.end() - 1;
    }
    std::rotate(tickets.begin(), ticket, ticket + 1);
    pb::CLUseFeature answer;
    *answer.mutable_info() = call.Pool();
    answer.set_remain(call.FeatureTimeLeft());
    return answer;
}

pb::DBMagicPool ConsumeTicket(Call& call, const pb::CLConsumeTicket& request) {
    auto& tickets = *call.Pool().mutable_tickets();
    tickets.erase(std::remove(tickets.begin(), tickets.end(), request.ticket()), tickets.end());
    return call.Pool();
}

template <class Answer>
Answer PoolAfterOrder(Call& call) {
    Answer answer;
    answer.set_remain_time(call.FeatureTimeLeft());
    answer.set_expire_time(call.Pool().expiration());
    *answer.mutable_pool_info() = call.Pool();
    return answer;
}

/// Eggs and orbs are paid with the running feature's time: one minute for each in the order. The last egg, or
/// the last orb at two minutes, may use up what is left.
pb::CLUseFeatureOrder UseFeatureOrder(Call& call, const pb::CLUseFeatureOrder& request) {
    const pb::EggOrder& order = request.order_info();
    if (!call.IsPaid(order.order_id(), "M1")) {
        CheckFeature(call, request.feature_id());
        int64_t price = int64_t(order.egg_cnt()) * 60, last = request.feature_id() == k_orbFeature ? 120 : 60;
        int64_t left = call.FeatureTimeLeft();
        if (price < last || left <= price - last) throw Refusal{400, "M0"};
        price = std::min(price, left);
        call.Pool().set_expiration(call.Pool().expiration() - price);
        call.Remember(order.order_id(), pb::AssetName(), request.feature_id(), price);
        if (price == left) call.StopFeature();
    }
    return PoolAfterOrder<pb::CLUseFeatureOrder>(call);
}

pb::CLRefundFeatureOrder RefundFeatureOrder(Call& call, const pb::CLRefundFeatureOrder& request) {
    call.TakeBack(request.order_info().order_id());
    return PoolAfterOrder<pb::CLRefundFeatureOrder>(call);
}

/// Its eggs are safe in the game, so it can't be refunded any more.
pb::DBMagicPool CompleteOrder(Call& call, const pb::CLCompleteEggOrder& request) {
    if (request.order_id().empty()) throw Refusal{400, "M1"};
    call.Close(request.order_id());
    return call.Pool();
}

pb::CLUncompleteEggOrder SettleOrders(Call& call, const pb::CLUncompleteEggOrder& request) {
    for (auto orders :
         {&request.egg_orders(), &request.add_orders(), &request.make_orders(), &request.merge_orders()})
        for (const std::string& order : *orders) call.TakeBack(order);
    pb::CLUncompleteEggOrder answer;
    *answer.mutable_pool_info() = call.Pool();
    return answer;
}
}  // namespace

void AddPoolCalls(Calls& calls) {
    calls.Add("/api/", Query);
    calls.Add("/api/", BuyEnergy);
    calls.Add("/api/", RaiseCeiling);
    calls.Add("/api/", StartFeature);
    calls.Add("/api/", StopFeature);
    calls.Add("/api/", UseFeature);
    calls.Add("/api/", ConsumeTicket);
    calls.Add("/api/", UseFeatureOrder);
    calls.Add("/api/", RefundFeatureOrder);
    calls.Add("/api/", CompleteOrder);
    calls.Add("/api/", SettleOrders);
}

}  // namespace localserver
