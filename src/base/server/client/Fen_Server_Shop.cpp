#include "core/app/Deployment.h"
#include "engine/core/Map.h"
#include "engine/platform/Device.h"
#include "server/client/ApiManager.h"
#include "server/client/CLEventShopApi.h"
#include "server/client/CLMonthCardApi.h"
#include "server/client/CLPlayerApi.h"
#include "server/client/EventChargerOrder.h"
#include "server/client/Fen_Server.h"
#include "server/client/GameServer.h"
#include "server/client/ShopRecords.h"

namespace {
const CLPlayerApi& PlayerApi() {
    return ApiManager::GetApi<CLPlayerApi>();
}
const CLEventShopApi& EventApi() {
    return ApiManager::GetApi<CLEventShopApi>();
}

EventCurrency PointsOf(const pb::ShopScoreInfo& score) {
    return {.LevelName = score.levelname(),
            .EventID = score.eventid(),
            .Stamp = score.stamp(),
            .Amount = score.amount(),
            .Total = score.total(),
            .ChargerCnt = score.count()};
}

template <class Answer>
Outcome<EventCurrency, ErrorMessage> PointsOrError(const Outcome<Answer>& outcome) {
    if (outcome.error) return {.error = ErrorMessage{*outcome.error}};
    return {.answer = PointsOf(outcome.answer->data())};
}

/// None if the answer doesn't include them.
std::optional<ServerBalances> BalancesIn(const Fen_Server::Assets& assets) {
    return assets.empty() ? std::nullopt : std::optional(Fen_Server::AssetsToCurrency(assets));
}

ShopOrder OrderOf(const pb::ShopOrderInfo& order) {
    return {.OrderId = order.orderid(),
            .OrderType = order.ordertype(),
            .ProductId = order.productid(),
            .EventID = order.eventid(),
            .OrderStatus = order.orderstatus(),
            .Stamp = order.stamp()};
}
}  // namespace

Task<BuyTicketResult> Fen_Server::BuyAds() {
    auto [answer, error] = co_await PlayerApi().BuyAdvert();
    if (error) co_return {};
    co_return {.Ticket = answer->ticket_id(),
               .Copper = int(AssetValue(answer->assets(), "Copper")),
               .Silver = int(AssetValue(answer->assets(), "Sliver"))};
}

Task<bool> Fen_Server::ConsumeTicket(std::string ticket) {
    pb::CLDelTicket request;
    request.set_ticket_id(ticket);
    auto outcome = co_await PlayerApi().DelTicket(request);
    co_return !outcome.error;
}

Task<Outcome<List<std::string>, ErrorMessage>> Fen_Server::RetrieveTickets() {
    auto [answer, error] = co_await PlayerApi().RetrieveTickets();
    if (error) co_return {.error = ErrorMessage()};
    co_return {.answer = List<std::string>({answer->tickets().begin(), answer->tickets().end()})};
}

Task<Outcome<PurchaseResult, ErrorMessage>> Fen_Server::Purchase(std::string platformId, std::string token,
                                                                 std::string productId) {
    pb::CLBillValidate request;
    request.set_platform(platformId);
    request.set_receipt(token);
    request.set_product_id(productId);
    auto [answer, error] = co_await PlayerApi().ValidatePay(request);
    if (error) co_return {.error = ErrorMessage{*error}};
    co_return {.answer = PurchaseResult{.orderId = answer->purchase().transaction_id(),
                                        .currencys = AssetsToCurrency(answer->assets())}};
}

Task<bool> Fen_Server::PurchaseDeliver(std::string orderId) {
    pb::CLBillComplete request;
    request.set_transaction_id(orderId);
    auto outcome = co_await PlayerApi().CompletePay(request);
    co_return !outcome.error;
}

Task<ReceiveMonthCard> Fen_Server::BuyBonusShop(std::string saveID) {
    pb::CLBonusBuy request;
    request.set_id(saveID);
    auto [answer, error] = co_await PlayerApi().BonusBuy(request);
    if (error) co_return {};
    co_return {.Success = true, .Currencies = BalancesIn(answer->assets())};
}

Task<ReceiveMonthCard> Fen_Server::CmdReceiveMonthCard() {
    auto [answer, error] = co_await ApiManager::GetApi<CLMonthCardApi>().CollectAll();
    if (error) co_return {};
    co_return {.Success = true,
               .Received = List<std::string>({answer->list().begin(), answer->list().end()}),
               .Currencies = BalancesIn(answer->assets())};
}

Task<int> Fen_Server::ConfirmLandBonus(Map<std::string, bool> lands) {
    pb::CLAddLandScore request;
    for (const auto& [land, isOwned] : lands) (*request.mutable_lands())[land] = isOwned;
    auto [answer, error] = co_await PlayerApi().AddLandScore(request);
    co_return answer ? answer->score() : 0;
}

Task<Outcome<ShopPurchaseResult, ErrorMessage>> Fen_Server::PurchaseEventShopItem(ShopOrder order) {
    pb::CLBuyOrder request;
    pb::ShopOrderInfo& sent = *request.mutable_order();
    sent.set_orderid(order.OrderId);
    sent.set_ordertype(order.OrderType);
    sent.set_productid(order.ProductId);
    sent.set_eventid(order.EventID);
    sent.set_stamp(order.Stamp);
    auto [answer, error] = co_await EventApi().BuyOrder(request);
    if (error) co_return {.error = ErrorMessage{*error}};
    ShopPurchaseResult result{.OrderInfo = OrderOf(answer->order()),
                              .Currencies = AssetsToCurrency(answer->assets())};
    if (answer->has_score()) result.EventCurrency = PointsOf(answer->score());
    co_return {.answer = result};
}

Task<bool> Fen_Server::CompleteEventShopOrder(std::string orderId, bool success) {
    pb::CLDelOrder request;
    request.set_order_id(orderId);
    request.set_success(success);
    auto outcome = co_await EventApi().DelOrder(request);
    co_return !outcome.error;
}

Task<std::optional<Map<std::string, ShopOrder>>> Fen_Server::RevertEventShopOrder() {
    auto [answer, error] = co_await EventApi().GetOrders();
    if (error) co_return std::nullopt;
    Map<std::string, ShopOrder> orders;
    for (const pb::ShopOrderInfo& order : answer->orders()) orders.Set(order.orderid(), OrderOf(order));
    co_return orders;
}

Task<Outcome<EventCurrency, ErrorMessage>> Fen_Server::QueryEventCurrencyFromServer(std::string levelName,
                                                                                    std::string eventId,
                                                                                    int64_t timeStamp) {
    pb::CLGetCurrency request;
    request.set_levelname(levelName);
    request.set_eventid(eventId);
    request.set_stamp(timeStamp);
    co_return PointsOrError(co_await EventApi().GetCurrency(request));
}

Task<Outcome<EventCurrency, ErrorMessage>> Fen_Server::AddEventCurrency(int amount, std::string levelName,
                                                                        std::string eventId,
                                                                        int64_t timeStamp, std::string id) {
    pb::CLAddCurrency request;
    request.set_levelname(levelName);
    request.set_eventid(eventId);
    request.set_stamp(timeStamp);
    request.set_amount(amount);
    request.set_id(id);
    co_return PointsOrError(co_await EventApi().AddCurrency(request));
}

Task<Outcome<BoolResultWithEventCurrency, ErrorMessageWithCurrency>> Fen_Server::EventChargerBuy(
    EventChargerOrder order) {
    pb::CLBuyEventCharger request;
    pb::EventChargerOrder& sent = *request.mutable_order();
    sent.set_orderid(order.OrderId);
    sent.set_route(order.Route);
    sent.set_levelname(order.LevelName);
    sent.set_eventid(order.EventID);
    sent.set_stamp(order.Stamp);
    auto [answer, error] = co_await EventApi().CLBuyEventCharger(request);
    if (error) co_return {.error = ErrorMessageWithCurrency{{*error}, {}}};
    ServerBalances balances = AssetsToCurrency(answer->assets());
    EventCurrency points = PointsOf(answer->score());
    if (!answer->error().empty())
        co_return {.error = ErrorMessageWithCurrency{{answer->error()}, balances, points}};
    bool isPaidNow = answer->order().orderstatus() == 0;
    co_return {.answer = BoolResultWithEventCurrency{
                   .Result = isPaidNow, .Currency = balances, .EventCurrencyData = points}};
}

Task<bool> Fen_Server::ClearEventCurrency(std::string gameId, std::string levelName) {
    const std::string page = "/app_GM/reset_event_currency?uid=" + RequestManager::QueryValue(gameId) +
                             "&levelName=" + RequestManager::QueryValue(levelName);
    if (const std::string& server = Deployment::Get().testServer; !server.empty()) {
        Device::OpenAddress(server + page);
        co_return false;
    }
    auto [answer, error] = co_await RequestManager::Instance().SendHttpGetRequest(page);
    co_return answer && !error;
}
