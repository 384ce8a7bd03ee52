#pragma once
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Ptr.h"
#include "engine/core/Ref.h"

class PremiumCurrencyPackDefinition;
struct StoreProduct;

/// How the start of the device's SDK went.
struct InitResult {
    bool Success = false;
    std::string Msg;
    bool EnterGame = true;  // else the game can't begin
};

/// A payment that a shop has taken itself.
struct PaymentResult {
    std::string ProductId, OrderId, CpOrderId;
};

/// Hears how such payments went.
struct IPayResultListener {
    using ProductPack = Ptr<PremiumCurrencyPackDefinition>;
    virtual ~IPayResultListener() = default;
    virtual void Success(const PaymentResult& payment, ProductPack pack) = 0;
    virtual void Failed(const PaymentResult& payment, ProductPack pack, const std::string& reason) = 0;
    virtual void Cancel(const PaymentResult& payment, ProductPack pack) = 0;
    /// The goods are delivered.
    virtual void Finish(const StoreProduct& product, const std::string& transactionId) = 0;
};

/// The shop that the game came from, at the points of the game's life that concern it.
struct IChannel {
    virtual ~IChannel() = default;
    virtual void OnInit(Callback<void(InitResult)> callback) = 0;
    virtual void EnterLoginScene() = 0;
    virtual void EnterGame() = 0;
    /// Some shops see the player off themselves; else `exit` does.
    virtual void TryExit(Callback<void()> exit) = 0;

    // For shops that take payments themselves.
    virtual void AddPayResultListener(Ref<IPayResultListener>) {}
    /// A level is ready: what was paid meanwhile can be reported.
    virtual void CheckOrder() {}
};
