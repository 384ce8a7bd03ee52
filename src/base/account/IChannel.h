#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class PremiumCurrencyPackDefinition;
struct StoreProduct;

/// The result of starting the device's SDK.
struct InitResult {
    bool Success = false;
    std::string Msg;
    bool EnterGame = true;  // if not, the game can't start
};

/// A payment taken by a shop itself.
struct PaymentResult {
    std::string ProductId, OrderId, CpOrderId;
};

/// Is told the result of such payments.
struct IPayResultListener {
    using ProductPack = Ptr<PremiumCurrencyPackDefinition>;
    virtual ~IPayResultListener() = default;
    virtual void Success(const PaymentResult& payment, ProductPack pack) = 0;
    virtual void Failed(const PaymentResult& payment, ProductPack pack, const std::string& reason) = 0;
    virtual void Cancel(const PaymentResult& payment, ProductPack pack) = 0;
    /// Call it when the goods have been delivered.
    virtual void Finish(const StoreProduct& product, const std::string& transactionId) = 0;
};

/// The shop that the game came from, informed at certain points of the game's life.
struct IChannel {
    virtual ~IChannel() = default;
    virtual void OnInit(Callback<void(InitResult)> callback) = 0;
    virtual void EnterLoginScene() = 0;
    virtual void EnterGame() = 0;
    /// Some shops handle the exit themselves; otherwise `exit` is called.
    virtual void TryExit(Callback<void()> exit) = 0;

    // Only for shops that take payments themselves.
    virtual void AddPayResultListener(Ref<IPayResultListener>) {}
    /// Call it when a level is ready: payments made in the meantime can now be reported.
    virtual void CheckOrder() {}
};
