#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <ctime>
#include <nlohmann/json.hpp>
#include <optional>

#include "localserver/Call.h"
#include "localserver/ReadJson.h"
#include "server/messages/platform.pb.h"

namespace localserver {
namespace {
// The currencies of the shop tables. Silver and copper are stored here, an event's currency with the event;
// the game stores the others itself.
enum ShopCurrency { k_none, k_gold, k_silver, k_gem, k_stone, k_copper, k_eventBonus };
constexpr int k_givesCurrency = 1;  // a row's "Type"
constexpr int k_toDeliver = 1;      // an order's status
constexpr int64_t k_cardDays = 30;

/// A cell contains the currency's name or its number.
int Currency(const Row& row, const char* caption) {
    static constexpr const char* names[] = {"None", "Gold", "Silver", "Gem", "Stone", "Copper", "EventBonus"};
    auto name = std::find(std::begin(names), std::end(names), row.Text(caption));
    return name == std::end(names) ? int(row.Int(caption)) : int(name - names);
}

std::optional<pb::AssetName> AssetOf(int currency) {
    if (currency == k_silver) return pb::SLIVER;
    if (currency == k_copper) return pb::COPPER;
    return {};
}

/// How often each thing was bought, and when it was last bought.
struct Sales {
    google::protobuf::Map<std::string, int64_t>&counts, &stamps;

    void Count(const Row& row, int64_t now) {
        const std::string& id = row.Text("Save ID");
        if (row.Int("Limit Number") > 0 && counts[id] >= row.Int("Limit Number")) throw Refusal{400, "E3"};
        bool isAhead = stamps[id] > now;  // the clock was set back
        if (!isAhead && stamps[id] + row.Int("CoolDown") > now) throw Refusal{400, "E3"};
        counts[id]++;
        stamps[id] = now;
    }
};

void GiveCurrencyOf(Call& call, const Row& row) {
    if (row.Int("Type") != k_givesCurrency) return;
    if (auto asset = AssetOf(Currency(row, "Currency"))) call.Give(*asset, row.Int("Currency Number"));
}

pb::CLBonusBuy BuyBonus(Call& call, const pb::CLBonusBuy& request) {
    const Row* row = request.id().empty() ? nullptr : call.tables.bonusShop.Find("Save ID", request.id());
    if (!row) throw Refusal{400, "E1"};
    pb::DBPlayer& player = *call.info.mutable_player();
    Sales{*player.mutable_counts(), *player.mutable_stamps()}.Count(*row, call.now);
    call.Take(pb::COPPER, row->Int("Cost"), "E2");
    GiveCurrencyOf(call, *row);
    return {};
}

pb::ShopScoreInfo* ScoreOf(Call& call, const pb::ShopOrderInfo& order) {
    for (pb::ShopScoreInfo& score : *call.events.mutable_scores())
        if (score.eventid() == order.eventid() && score.stamp() == order.stamp())
            return IsRunOver(call, score.levelname(), score.stamp()) ? nullptr : &score;
    return nullptr;
}

/// Players who were never in the event's level have no balance, and can't buy anything there.
pb::CLBuyOrder BuyInEventShop(Call& call, const pb::CLBuyOrder& request) {
    pb::CLBuyOrder answer;
    pb::ShopOrderInfo& order = *answer.mutable_order() = request.order();
    pb::ShopScoreInfo* score = ScoreOf(call, order);
    auto& orders = *call.events.mutable_orders();
    auto known = std::find_if(orders.begin(), orders.end(), [&](const pb::ShopOrderInfo& each) {
        return each.orderid() == order.orderid();
    });
    if (known != orders.end()) {
        order = *known;
    } else {
        const Row* row = call.tables.eventShop.Find("Cindle ID", order.productid());
        if (!row || !score || order.productid().empty() || call.IsPaid(order.orderid(), "E1"))
            throw Refusal{400, "E1"};
        const std::string& level = row->Text("LevelName");
        if (!level.empty() && level != score->levelname()) throw Refusal{400, "E1"};
        Sales{*score->mutable_itemcounts(), *score->mutable_itemstamps()}.Count(*row, call.now);
        int currency = Currency(*row, "CostCurrencyType");
        if (auto asset = AssetOf(currency)) call.Take(*asset, row->Int("Cost"), "E2");
        if (currency == k_eventBonus) {
            if (score->amount() < row->Int("Cost")) throw Refusal{400, "E2"};
            score->set_amount(score->amount() - int(row->Int("Cost")));
        }
        order.set_orderstatus(k_toDeliver);
        *orders.Add() = order;
    }
    if (score) *answer.mutable_score() = ForGame(*score);
    return answer;
}

pb::CLGetOrders Orders(Call& call, const pb::CLGetOrders&) {
    pb::CLGetOrders answer;
    *answer.mutable_orders() = call.events.orders();
    return answer;
}

/// The game has delivered the order, or could not: then the player gets a refund.
pb::CLDelOrder CompleteOrder(Call& call, const pb::CLDelOrder& request) {
    auto& orders = *call.events.mutable_orders();
    auto order = std::find_if(orders.begin(), orders.end(), [&](const pb::ShopOrderInfo& each) {
        return each.orderid() == request.order_id();
    });
    if (order == orders.end()) return {};
    if (const Row* row = call.tables.eventShop.Find("Cindle ID", order->productid())) {
        int currency = Currency(*row, "CostCurrencyType");
        if (request.success()) {
            GiveCurrencyOf(call, *row);
        } else {
            if (auto asset = AssetOf(currency)) call.Give(*asset, row->Int("Cost"));
            if (pb::ShopScoreInfo* score = ScoreOf(call, *order)) {
                if (currency == k_eventBonus) score->set_amount(score->amount() + int(row->Int("Cost")));
                (*score->mutable_itemcounts())[row->Text("Save ID")]--;
            }
        }
    }
    orders.erase(order);
    call.Close(request.order_id());  // its first request may still be on the way
    return {};
}

/// If the card is still valid, the new days are added.
void GiveMonthCard(Call& call, const std::string& id) {
    auto& cards = *call.info.mutable_monthcard()->mutable_list();
    auto card = std::find_if(cards.begin(), cards.end(),
                             [&](const pb::MonthCardInfo& each) { return each.id() == id; });
    if (card == cards.end()) {
        cards.Add();
        card = cards.end() - 1;
    }
    if (card->end_time().seconds() <= call.now) {
        card->Clear();
        card->set_id(id);
        card->mutable_bgn_time()->set_seconds(call.now);
        card->mutable_end_time()->set_seconds(call.now / k_day * k_day);
    }
    card->mutable_end_time()->set_seconds(card->end_time().seconds() + k_cardDays * k_day);
}

void Deliver(Call& call, const std::string& id, const Row& row, bool isMonthCard, bool isFirst) {
    call.Give(pb::SLIVER, row.Int("Sliver") + (isFirst ? row.Int("First Sliver") : 0));
    call.Give(pb::COPPER, row.Int("Copper"));
    call.Give(pb::STEAMS, row.Int("GoldGear"));
    call.Give(pb::ESTORE, row.Int("SilverGear"));
    call.Give(pb::MACHIN, row.Int("CopperGear"));
    if (isMonthCard) GiveMonthCard(call, id);
    if (id == "MP_Upgrade") call.RaisePool();
    if (id == "MP_Refill") call.AddEnergy(call.PoolLimit());
}

/// Only the test store sells here, also under the name of a shop that it imitates, as no other store's
/// receipts can be checked. So a receipt counts once, whatever the store's name. Until the game reports the
/// delivery, the same order is returned again, as the first answer may have been lost.
pb::CLBillValidate ValidatePurchase(Call& call, const pb::CLBillValidate& request) {
    const std::string& store = request.platform();
    if (store != "fake" && store != "local" && store != "taptap") throw Refusal{400, "E01"};
    const auto receipt = ReadJson(request.receipt(), "E01");
    std::string order = TextIn(receipt, "orderId"), id = TextIn(receipt, "productId");
    if (order.empty() || id.empty()) throw Refusal{400, "E01"};

    const Row* row = call.tables.products.Find("Cindle ID", id);
    bool isMonthCard = row && row->Int("Tag") == 0;
    if (!row) row = call.tables.oldProducts.Find("Cindle ID", id);
    if (!row || row->Text("GooglePlayID") != request.product_id()) throw Refusal{400, "E02"};

    int64_t purchase;
    // Older databases may have it under several names, each with its own state.
    Rows known = call.database.Query(
        "SELECT id, player, product, done FROM purchases WHERE receipt = ? ORDER BY platform != ? LIMIT 1",
        order, store);
    if (known.Next()) {
        if (known.Text(1) != call.player || known.Text(2) != id || known.Int(3)) throw Refusal{400, "E03"};
        purchase = known.Int(0);
    } else {
        if (!call.HasRoomIn("purchases", order)) throw Refusal{413, "E_FULL"};
        bool isFirst =
            !call.database.Query("SELECT 1 FROM purchases WHERE player = ? AND product = ?", call.player, id)
                 .Next();
        call.database.Run("INSERT INTO purchases (platform, receipt, player, product) VALUES (?, ?, ?, ?)",
                          store, order, call.player, id);
        purchase = call.database.LastId();
        Deliver(call, id, *row, isMonthCard, isFirst);
    }
    pb::CLBillValidate answer;
    answer.mutable_purchase()->set_transaction_id("T" + std::to_string(purchase));
    answer.mutable_purchase()->set_product_id(request.product_id());
    answer.mutable_purchase()->set_store(store);
    answer.mutable_purchase()->set_status(pb::VALIDATED);
    return answer;
}

pb::CLBillComplete CompletePurchase(Call& call, const pb::CLBillComplete& request) {
    call.database.Run("UPDATE purchases SET done = 1 WHERE player = ? AND 'T' || id = ?", call.player,
                      request.transaction_id());
    return {};
}

pb::CLMonthCardCollectAll CollectMonthCards(Call& call, const pb::CLMonthCardCollectAll&) {
    char today[16];
    time_t now = call.now;
    tm parts;
    strftime(today, sizeof today, "%Y-%m-%d", gmtime_r(&now, &parts));
    pb::CLMonthCardCollectAll answer;
    for (pb::MonthCardInfo& card : *call.info.mutable_monthcard()->mutable_list()) {
        bool collected =
            std::find(card.collected().begin(), card.collected().end(), today) != card.collected().end();
        if (collected || card.end_time().seconds() <= call.now) continue;
        card.add_collected(today);
        answer.add_list(card.id());
        if (const Row* row = call.tables.products.Find("Cindle ID", card.id()))
            call.Give(pb::SLIVER, row->Int("Daily Silver"));
    }
    *answer.mutable_db() = call.info.monthcard();
    return answer;
}
}  // namespace

std::string OpenOrders(Database& database, const std::string& player) {
    google::protobuf::Struct open, answer;
    auto& list = *(*open.mutable_fields())["list"].mutable_list_value();
    Rows rows = database.Query(
        "SELECT receipt, product FROM purchases WHERE player = ? AND platform = 'taptap' AND done IS NOT 1",
        player);
    while (rows.Next()) {
        auto& order = *list.add_values()->mutable_struct_value()->mutable_fields();
        order["cpOrderId"].set_string_value(rows.Text(0));
        order["productId"].set_string_value(rows.Text(1));
    }
    std::string data, text;
    (void)google::protobuf::util::MessageToJsonString(open, &data);
    (*answer.mutable_fields())["Success"].set_bool_value(true);
    (*answer.mutable_fields())["Data"].set_string_value(data);
    (void)google::protobuf::util::MessageToJsonString(answer, &text);
    return text;
}

void AddShopCalls(Calls& calls) {
    calls.Add("/api/", BuyBonus);
    calls.Add("/api/", BuyInEventShop);
    calls.Add("/api/", Orders);
    calls.Add("/api/", CompleteOrder);
    calls.Add("/api/", ValidatePurchase);
    calls.Add("/api/", CompletePurchase);
    calls.Add("/api/", CollectMonthCards);
}

}  // namespace localserver
