#pragma once
#include <set>
#include <string>

#include "engine/core/Callback.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "engine/core/Task.h"
#include "engine/platform/Purchasing.h"

class BillingProviderOversea;
class ModalDialogDefinition;
class PremiumCurrencyPackDefinition;

ENUM(BillingStatus, None, Initializing, Ready, Error, Processing)

/// The only way to buy what the device's store sells. A payment stays open there until its goods are
/// delivered and saved; one still open when the game ends comes back at the next start.
class Billing : public Object, public PurchaseListener {
public:
    static constexpr const char* IAPNAME_START = "com.brellavin.hallowfens";  // the start of all store ids

    static Billing& Instance() { return Static<Billing>(); }
    Billing();
    ~Billing() override;

    /// Call it once the products are known.
    static void Initialize();
    static bool Ready() { return Instance()._status == BillingStatus::Ready; }
    /// The store's price of a product, as displayed.
    static std::string LocalizedCost(const std::string& cindleId);
    /// The store gives it away, so there is no price to discount.
    static bool IsFree(const std::string& cindleId);
    /// Doesn't ask first; see `PremiumCurrencyPackDefinition::TryMakePurchase`. Ignored while another payment
    /// is under way. Whatever a screen has shown, this decides whether the player may buy it.
    static void TryMakePurchase(const std::string& cindleId);
    /// The window that was open when the player last bought something, if any.
    static const Shared<ModalDialogDefinition>& BoughtFrom() { return Instance().m_boughtFrom; }
    /// Tells the player why nothing can be bought now.
    static void TriggerMenuError();

    /// Requests paid but undelivered products again, if the store is open.
    static void ObtainOwnedPurchases();
    /// The same, as soon as the store opens: for the map and the camp.
    static Task<> ObtainOwnedPurchasesSoon();
    /// The same at the player's request. The callback is told whether the store has answered; it isn't called
    /// if there is no store yet.
    static void RestorePurchases(Callback<void(bool)> completion);
    /// Asks the shop that the game came from for payments of its own.
    static void CheckOrder();
    /// For developers: leaves payments open.
    static void SetLostOrderMode(bool on);

private:
    void OnInitialized(Purchasing& purchasing) override;
    void OnOffersChanged(Purchasing& purchasing) override;
    void OnInitializeFailed(StoreSetupFailure reason, const std::string& message) override;
    bool ProcessPurchase(const StoreItem& item) override;
    void OnPurchaseFailed(const StoreItem& item, const PurchaseFailure& failure) override;

    void Fail(const StoreItem& item, const PurchaseFailure& failure);
    Task<> Initialization();
    Task<bool> StartOnlineServices();
    Task<> Restore(Callback<void(bool)> completion);
    Task<> Buy(Ptr<PremiumCurrencyPackDefinition> pack);
    Task<> VerifyAndDeliver(StoreItem paid);

    BillingStatus _status = BillingStatus::None;
    std::string _errorMsg;
    Shared<BillingProviderOversea> _provider;
    Shared<Purchasing> m_StoreController;
    TaskSource<> m_initialized;
    Shared<ModalDialogDefinition> m_boughtFrom;
    std::string m_buying;                     // store id of the current or last purchase
    std::multiset<std::string> m_inDelivery;  // store ids of payments being processed
    std::set<std::string> m_closed;           // finished transactions
};
