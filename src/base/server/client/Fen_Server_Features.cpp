#include "engine/core/Waits.h"
#include "engine/text/Localization.h"
#include "popups/ToastMgr.h"
#include "server/client/ApiManager.h"
#include "server/client/CLMagicPoolApi.h"
#include "server/client/CLPlayerApi.h"
#include "server/client/CLStorageApi.h"
#include "server/client/Fen_Server.h"
#include "server/client/MagicPool.h"
#include "server/client/QuickEggOrder.h"

namespace {
const CLMagicPoolApi& PoolApi() {
    return ApiManager::GetApi<CLMagicPoolApi>();
}
const CLStorageApi& StorageApi() {
    return ApiManager::GetApi<CLStorageApi>();
}
const CLPlayerApi& PlayerApi() {
    return ApiManager::GetApi<CLPlayerApi>();
}

pb::EggOrder MessageOf(const QuickEggOrder& order) {
    pb::EggOrder message;
    message.set_order_id(order.OrderId);
    message.set_order_type(order.OrderType);
    message.set_egg_cnt(order.EggCnt);
    message.set_feature_id(order.FeatureId);
    message.set_stamp(order.Stamp);
    return message;
}

// The three orders of the orb machine, and the two paid by a magic feature, have requests of the same shape.
template <class Request>
Request OrbRequest(const QuickEggOrder& order) {
    Request request;
    *request.mutable_order() = MessageOf(order);
    request.mutable_order()->clear_order_type();  // the message's type says it
    return request;
}
template <class Request>
Request FeatureRequest(const QuickEggOrder& order) {
    Request request;
    request.set_feature_id(order.FeatureId);
    *request.mutable_order_info() = MessageOf(order);
    return request;
}
template <class Answer>
MagicPoolAction ActionOf(const Outcome<Answer>& outcome) {
    if (outcome.error) return {.ErrorCode = *outcome.error};
    return {.Result = MagicPool::Of(outcome.answer->pool_info(), int(outcome.answer->remain_time()))};
}

Task<MPQueryResult> BuyEnergy(pb::BuyCostType type) {
    pb::CLBuyEnergy request;
    request.set_type(type);
    auto [answer, error] = co_await PoolApi().BuyEnergy(request);
    if (error) co_return {.ErrorCode = *error};
    co_return {.Result = MagicPool::Of(answer->info()),
               .Silver = int(Fen_Server::AssetValue(answer->assets(), "Sliver"))};
}

/// Returns the balances of a good answer; otherwise tells the player what went wrong.
template <class Answer>
std::optional<ServerBalances> BalancesOf(const Outcome<Answer>& outcome, bool quiet = false) {
    if (outcome.answer) return Fen_Server::AssetsToCurrency(outcome.answer->assets());
    if (!quiet) Fen_Server::ToastESError(*outcome.error);
    return {};
}
template <class Answer>
Outcome<ServerBalances> BalancesOrError(const Outcome<Answer>& outcome) {
    if (outcome.error) return {.error = outcome.error};
    return {.answer = Fen_Server::AssetsToCurrency(outcome.answer->assets())};
}
}  // namespace

Task<std::optional<MPQueryResult>> Fen_Server::QueryMagicPool() {
    auto [answer, error] = co_await PoolApi().QueryMagicPool();
    if (error) co_return std::nullopt;
    co_return MPQueryResult{.Result = MagicPool::Of(answer->info(), answer->remain())};
}

Task<MPQueryResult> Fen_Server::BuyMPByAds() {
    return BuyEnergy(pb::BY_ADVERT);
}
Task<MPQueryResult> Fen_Server::ChargeMagicPoolBySilver() {
    return BuyEnergy(pb::BY_SILVER);
}

Task<MPQueryResult> Fen_Server::UpgradeMagicPoolByGold() {
    pb::CLRaiseCeiling request;
    request.set_type(pb::BY_GOLDEN);
    auto [pool, error] = co_await PoolApi().BuyMagic(request);
    if (error) co_return {.ErrorCode = *error};
    co_return {.Result = MagicPool::Of(*pool)};
}

Task<MagicPoolAction> Fen_Server::StartFeature(int featureID, int level) {
    pb::CLStartFeature request;
    request.set_id(featureID);
    request.set_level(level);
    auto [answer, error] = co_await PoolApi().StartFeature(request);
    if (error) co_return {.ErrorCode = *error};
    co_return {.Result = MagicPool::Of(answer->info(), answer->remain())};
}

Task<bool> Fen_Server::StopFeature() {
    auto outcome = co_await PoolApi().StopFeature();
    co_return !outcome.error;
}

Task<MagicPoolAction> Fen_Server::UseFeature(int featureID, std::string ticketId, int param) {
    pb::CLUseFeature request;
    request.set_id(featureID);
    request.set_ticket(ticketId);
    request.set_param(param);
    auto [answer, error] = co_await PoolApi().UseFeature(request);
    if (error) co_return {.ErrorCode = *error};
    co_return {.Result = MagicPool::Of(answer->info(), answer->remain()),
               .Ticket = answer->info().tickets().empty() ? "" : answer->info().tickets(0)};
}

Task<bool> Fen_Server::ConsumeUseFeatureTicket(std::string resultTicket) {
    pb::CLConsumeTicket request;
    request.set_ticket(resultTicket);
    auto outcome = co_await PoolApi().ConsumeTicket(request);
    co_return !outcome.error;
}

Task<MagicPoolAction> Fen_Server::BuyQuickEgg(QuickEggOrder order) {
    co_return ActionOf(co_await PoolApi().CLUseFeatureOrder(FeatureRequest<pb::CLUseFeatureOrder>(order)));
}
Task<MagicPoolAction> Fen_Server::AddOrb2Machine(QuickEggOrder order) {
    return BuyQuickEgg(std::move(order));  // the server tells them apart by the order's type and feature
}
Task<MagicPoolAction> Fen_Server::RefundAddMachineOrder(QuickEggOrder order) {
    co_return ActionOf(
        co_await PoolApi().CLRefundFeatureOrder(FeatureRequest<pb::CLRefundFeatureOrder>(order)));
}

Task<MagicPoolAction> Fen_Server::QueryUnCompleteEggOrder(List<std::string> eggOrders,
                                                          List<std::string> addOrders,
                                                          List<std::string> makeOrders,
                                                          List<std::string> mergeOrbs, int64_t stamp) {
    pb::CLUncompleteEggOrder request;
    request.set_stamp(stamp);
    for (const std::string& id : eggOrders) request.add_egg_orders(id);
    for (const std::string& id : addOrders) request.add_add_orders(id);
    for (const std::string& id : makeOrders) request.add_make_orders(id);
    for (const std::string& id : mergeOrbs) request.add_merge_orders(id);
    auto [answer, error] = co_await PoolApi().UncompleteEggOrder(request);
    if (error) co_return {.ErrorCode = *error};
    MagicPoolAction result{.Result = MagicPool::Of(answer->pool_info())};
    if (!answer->assets().empty()) result.Currencies = AssetsToCurrency(answer->assets());
    co_return result;
}

Task<bool> Fen_Server::CompleteQuickEggOrder(std::string orderId) {
    pb::CLCompleteEggOrder request;
    request.set_order_id(orderId);
    auto outcome = co_await PoolApi().CLCompleteEggOrder(request);
    co_return !outcome.error;
}

void Fen_Server::ToastESError(std::string_view errorKey) {
    const char* term = errorKey == "E2"   ? "Script/ES_E2"
                       : errorKey == "E3" ? "Script/UnlockPreviousGridFirst"
                       : errorKey == "E4" ? "Script/ES_E4"
                                          : "Script/ES_E1";
    ToastMgr::Toast(Localization::Get(term));
}

Task<std::optional<ServerBalances>> Fen_Server::UnlockStorage() {
    co_return BalancesOf(co_await StorageApi().CLUnlockEggStorage());
}
Task<std::optional<ServerBalances>> Fen_Server::UnlockOrbMachine() {
    co_return BalancesOf(co_await StorageApi().CLUnlockMachine());
}

Task<std::pair<int, std::optional<ServerBalances>>> Fen_Server::UnlockCell(
    int index, std::optional<QuickEggOrder> order) {
    pb::CLUnlockCell request;
    request.set_cell_index(index);
    if (order) *request.mutable_order() = MessageOf(*order);
    auto outcome = co_await StorageApi().CLUnlockCell(request);
    co_return {outcome.answer ? outcome.answer->storage().size() : -1, BalancesOf(outcome)};
}

Task<std::optional<List<std::string>>> Fen_Server::QueryUnlockOrders(List<std::string> orders,
                                                                     int64_t timeStamp) {
    pb::CLUnlockOrders request;
    request.set_stamp(timeStamp);
    for (const std::string& id : orders) request.add_orders(id);
    auto [answer, error] = co_await StorageApi().CLUnlockOrders(request);
    if (error) {
        ToastESError(*error);
        co_return std::nullopt;
    }
    const auto& held = answer->ret_orders();
    co_return List(std::vector<std::string>(held.begin(), held.end()));
}

Task<std::optional<ServerBalances>> Fen_Server::MakeOrbSingle(QuickEggOrder order, float minTime,
                                                              bool quiet) {
    Task<> pause = DelayUnscaled(minTime);
    auto outcome = co_await StorageApi().CLMakeOrb(OrbRequest<pb::CLMakeOrb>(order));
    co_await pause;
    co_return BalancesOf(outcome, quiet);
}
Task<std::optional<ServerBalances>> Fen_Server::MergeOrbs(QuickEggOrder order, float minTime) {
    Task<> pause = DelayUnscaled(minTime);
    auto outcome = co_await StorageApi().CLMergeOrb(OrbRequest<pb::CLMergeOrb>(order));
    co_await pause;
    co_return BalancesOf(outcome);
}
Task<std::optional<ServerBalances>> Fen_Server::RefundMakeOrbOrder(QuickEggOrder order) {
    co_return BalancesOf(co_await StorageApi().CLRefundMakeOrb(OrbRequest<pb::CLRefundMakeOrb>(order)));
}

Task<Outcome<ServerBalances>> Fen_Server::CLCostMachine(std::string flow_id) {
    pb::CLCostMachine request;
    request.set_flow_id(flow_id);
    co_return BalancesOrError(co_await PlayerApi().CostMachine(request));
}
Task<Outcome<ServerBalances>> Fen_Server::CLRecoveryFlow(List<std::string> flow_ids, int64_t time) {
    pb::CLRecoveryFlow request;
    for (const std::string& id : flow_ids) request.add_ids(id);
    request.set_time(time);
    co_return BalancesOrError(co_await PlayerApi().CLRecoveryFlow(request));
}

Task<std::optional<int>> Fen_Server::AddForbiddenCountDownFromServer() {
    auto [answer, error] = co_await PlayerApi().AddForbidTime();
    co_return answer ? std::optional(int(answer->left())) : std::nullopt;
}
Task<std::optional<int>> Fen_Server::GetForbiddenCountDownFromServer() {
    auto [answer, error] = co_await PlayerApi().GetForbidTime();
    co_return answer ? std::optional(int(answer->left())) : std::nullopt;
}
