#include "commerce/purchases/StorePlugins.h"

#include "account/AuthMgr.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "server/client/ApiManager.h"
#include "server/client/CLPlayerApi.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

Task<bool> TapTapPlugin::BeforePurchase(Ref<BaseStoreProvider> provider) {
    auto question = Make<ModalGeneric2ButtonDefinition>(Texts::PayMode_Title(), Texts::PayMode_Body(),
                                                        Texts::PayMode_Wechat());
    question->PrefabName = "PayMod";
    question->DeclineButtonLabel = Texts::PayMode_AliPay();
    question->CloseWithExternalTap = false;
    std::optional<bool> isWechat =
        co_await PopupManager::ShowAsyncThird(question, PopupAdditionMode::REPLACE);
    if (!isWechat) co_return false;
    provider->SetPayMode(*isWechat ? PayMode::Wechat : PayMode::AliPay);
    co_return true;
}

Task<RestoreResult> ReIssueByGamePlugin::RestoreTransactions() {
    std::string gameId = AuthMgr::Instance().GetGameAccount().GetPureGameId();
    auto [answer, error] = co_await ApiManager::GetApi<CLPlayerApi>().QueryUndeliveredOrder<RequestResultDTO>(
        "/sdk/order/list_undo?userId=" + gameId + "&platform=" + storeProvider->GetChannelId());
    if (!answer || !answer->Success)
        co_return {.message = answer ? answer->ErrCode : "the server didn't answer"};
    auto orders = FromJsonText<QueryPurchaseOrderResult>(answer->Data);
    if (!orders) {
        LogError("the server's list of open orders can't be read");
        co_return {.message = "unreadable"};
    }
    for (const PurchaseOrderInfo& order : orders->list)
        if (!std::ranges::count(undeliveredOrders, order.cpOrderId, &PurchaseOrderInfo::cpOrderId))
            undeliveredOrders.push_back(order);
    TriggerNextOrder();
    co_return {.success = true};
}

void ReIssueByGamePlugin::TriggerNextOrder() {
    if (undeliveredOrders.empty()) return;
    PurchaseOrderInfo order = undeliveredOrders.front();
    undeliveredOrders.erase(undeliveredOrders.begin());
    storeProvider->ConsumeOwnedPurchase(order.productId, {.payOrderId = order.cpOrderId,
                                                          .orderId = order.cpOrderId,
                                                          .transactionId = order.cpOrderId,
                                                          .channel = storeProvider->GetChannelId(),
                                                          .token = order.cpOrderId});
}

void ReIssueByGamePlugin::OnPurchaseFinished(const std::string& transactionId) {
    std::erase_if(undeliveredOrders,
                  [&](const PurchaseOrderInfo& order) { return order.cpOrderId == transactionId; });
    TriggerNextOrder();
}
