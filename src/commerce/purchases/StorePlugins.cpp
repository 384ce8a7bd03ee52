#include "commerce/purchases/StorePlugins.h"

#include "account/AuthMgr.h"
#include "server/client/ApiManager.h"
#include "server/client/CLPlayerApi.h"
#include "text/ScriptLocalization.h"
#include "ui/popups/ModalGenericDefinition.h"
#include "ui/popups/PopupManager.h"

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

Task<> ReIssueByGamePlugin::CheckOrder() {
    std::string gameId = AuthMgr::Instance().GetGameAccount().GetPureGameId();
    auto [answer, error] = co_await ApiManager::GetApi<CLPlayerApi>().QueryUndeliveredOrder<RequestResultDTO>(
        "/sdk/order/list_undo?userId=" + gameId + "&platform=" + storeProvider->GetChannelId());
    if (!answer || !answer->Success) co_return;
    auto orders = FromJsonText<QueryPurchaseOrderResult>(answer->Data);
    if (!orders) co_return LogError("the server's list of open orders can't be read");
    for (const PurchaseOrderInfo& order : orders->list)
        if (!std::ranges::count(undeliveredOrders, order.cpOrderId, &PurchaseOrderInfo::cpOrderId))
            undeliveredOrders.push_back(order);
    TriggerNextOrder();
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
