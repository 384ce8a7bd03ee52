#include <algorithm>

#include "localserver/Call.h"

namespace localserver {
namespace {
constexpr int k_mostCharges = 10, k_paidBefore = 1, k_runsKept = 2;

/// The player's currency in an event's level. Each run of an event starts at zero and ends the previous one:
/// anything that arrives late for that no longer counts. A run that hasn't begun yet comes from a clock that
/// was ahead; it ends none, so the previous one is kept as well.
template <class Key>
pb::ShopScoreInfo& Score(Call& call, const Key& key) {
    if (IsRunOver(call, key.levelname(), key.stamp())) throw Refusal{400, "E1"};
    auto& scores = *call.events.mutable_scores();
    auto known = scores.end(), oldest = scores.end();
    int runs = 0;
    for (auto each = scores.begin(); each != scores.end(); ++each) {
        if (each->levelname() != key.levelname()) continue;
        if (each->eventid() == key.eventid() && each->stamp() == key.stamp()) known = each;
        if (runs++ == 0 || each->stamp() < oldest->stamp()) oldest = each;
    }
    if (known != scores.end()) return *known;
    if (runs < k_runsKept) {
        scores.Add();
        oldest = scores.end() - 1;
    }
    oldest->Clear();
    oldest->set_levelname(key.levelname());
    oldest->set_eventid(key.eventid());
    oldest->set_stamp(key.stamp());
    return *oldest;
}

pb::CLGetCurrency Currency(Call& call, const pb::CLGetCurrency& request) {
    pb::CLGetCurrency answer;
    *answer.mutable_data() = ForGame(Score(call, request));
    return answer;
}

pb::CLAddCurrency AddCurrency(Call& call, const pb::CLAddCurrency& request) {
    pb::ShopScoreInfo& score = Score(call, request);
    bool counted = std::find(score.ids().begin(), score.ids().end(), request.id()) != score.ids().end();
    if (counted || request.amount() < 0) throw Refusal{400, "E1"};
    score.add_ids(request.id());
    score.set_amount(int(std::min<int64_t>(int64_t(score.amount()) + request.amount(), INT32_MAX)));
    score.set_total(int(std::min<int64_t>(int64_t(score.total()) + request.amount(), INT32_MAX)));
    pb::CLAddCurrency answer;
    *answer.mutable_data() = ForGame(score);
    return answer;
}

/// A refusal is an answer too: it contains the balances.
pb::CLBuyEventCharger Charge(Call& call, const pb::CLBuyEventCharger& request) {
    const pb::EventChargerOrder& order = request.order();
    pb::ShopScoreInfo& score = Score(call, order);
    const Row* point = call.tables.steamPoints.Find("ID", std::to_string(order.route()));
    pb::CLBuyEventCharger answer;
    if (call.events.charger().count(order.orderid())) {
        answer.mutable_order()->set_orderstatus(k_paidBefore);  // the game never got the answer
    } else if (!point || order.orderid().empty()) {
        answer.set_error("E1");
    } else if (score.amount() < point->Int("Cost")) {
        answer.set_error("E2");
    } else if (score.count() >= k_mostCharges) {
        answer.set_error("E3");
    } else {
        score.set_amount(score.amount() - int(point->Int("Cost")));
        score.set_count(score.count() + 1);
        (*call.events.mutable_charger())[order.orderid()] = call.now;
        call.Give(pb::STEAMS, point->Int("Steam"));
        call.Give(pb::ESTORE, point->Int("EggPoint"));
        call.Give(pb::MACHIN, point->Int("OrbPoint"));
    }
    *answer.mutable_score() = ForGame(score);
    return answer;
}

pb::CLEventListConfig Events(Call& call, const pb::CLEventListConfig&) {
    pb::CLEventListConfig answer;
    for (std::string& record : call.tables.calendar.Records(call.now)) answer.add_list(std::move(record));
    return answer;
}
pb::CLQueryEventByName EventByName(Call& call, const pb::CLQueryEventByName& request) {
    pb::CLQueryEventByName answer;
    answer.set_name(request.name());
    answer.set_data(call.tables.calendar.Find(request.name(), call.now));
    return answer;
}

/// Sales limits start again each week, on Monday.
pb::CLQueryLimitShop LimitShop(Call& call, const pb::CLQueryLimitShop&) {
    int64_t start = MondayBefore(call.now);
    std::string stamp = std::to_string(start);
    pb::CLQueryLimitShop answer;
    answer.set_data(R"({"ShopId": "week_)" + stamp + R"(", "StartStamp": )" + stamp + R"(, "FinishStamp": )" +
                    std::to_string(start + k_week) +
                    R"(, "ShopData": ["SL_ZQCopper_128C"], "UpdateStamp": )" + stamp + "}");
    return answer;
}
}  // namespace

void ClearPoints(Call& call, const std::string& level) {
    for (pb::ShopScoreInfo& score : *call.events.mutable_scores()) {
        if (score.levelname() != level) continue;
        score.set_amount(0);
        score.set_total(0);
    }
}

bool IsRunOver(const Call& call, const std::string& level, int64_t start) {
    const auto& runs = call.events.scores();
    return std::any_of(runs.begin(), runs.end(), [&](const pb::ShopScoreInfo& each) {
        return each.levelname() == level && each.stamp() > start && each.stamp() <= call.now;
    });
}

void AddEventCalls(Calls& calls) {
    calls.Add("/api/", Currency);
    calls.Add("/api/", AddCurrency);
    calls.Add("/api/", Charge);
    calls.Add("/mvc/", Events);
    calls.Add("/mvc/", EventByName);
    calls.Add("/mvc/", LimitShop);
}

}  // namespace localserver
