#pragma once
#include <optional>

#include "engine/core/Fields.h"
#include "server/client/EventCurrency.h"
#include "server/client/ServerBalances.h"
#include "server/client/ShopOrder.h"

// What the server answers to purchases.

/// A payment that the server accepts.
struct PurchaseResult {
    std::string orderId;  // the id to report the delivery with
    ServerBalances currencys;
};

/// The rewards of month cards, or a purchase in the bonus shop. After a failure, only
/// `Success` means anything.
struct ReceiveMonthCard {
    bool Success = false;
    List<std::string> Received;                // the cards that gave a reward
    std::optional<ServerBalances> Currencies;  // silver and copper, if the answer includes them
};

struct ShopPurchaseResult {
    ShopOrder OrderInfo;
    ServerBalances Currencies;
    std::optional<::EventCurrency> EventCurrency;
};

struct BoolResultWithEventCurrency {
    bool Result = false;  // false if it was paid before
    ServerBalances Currency;
    EventCurrency EventCurrencyData;
};

/// A ticket that replaces watching a video. If none was bought, the balances are -1, which means unknown.
struct BuyTicketResult {
    std::string Ticket;
    int Copper = -1, Silver = -1;
};

/// The JSON of the payment service; `Data` is a JSON text too.
struct RequestResultDTO {
    bool Success = false;
    std::string ErrCode, Data;

    static void Describe(Fields<RequestResultDTO>& fields) {
        fields.Add<&RequestResultDTO::Success>().Add<&RequestResultDTO::ErrCode>();
        fields.Add<&RequestResultDTO::Data>();
    }
};

/// A payment that was never delivered.
struct PurchaseOrderInfo {
    int state = 0;
    std::string userId, cpOrderId, productId, productName, openId;
    float price = 0;
    int64_t time = 0;

    static void Describe(Fields<PurchaseOrderInfo>& fields) {
        using T = PurchaseOrderInfo;
        fields.Add<&T::state>().Add<&T::userId>().Add<&T::cpOrderId>();
        fields.Add<&T::productId>().Add<&T::productName>().Add<&T::price>();
        fields.Add<&T::time>().Add<&T::openId>();
    }
};
struct QueryPurchaseOrderResult {
    List<PurchaseOrderInfo> list;

    static void Describe(Fields<QueryPurchaseOrderResult>& fields) {
        fields.Add<&QueryPurchaseOrderResult::list>();
    }
};
