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

/// The one way to buy what the device's store sells. A payment stays open there until its goods are delivered
/// and saved; one that is open when the game ends comes again at the next start.
class Billing : public Object, public PurchaseListener {
public:
    static constexpr const char* IAPNAME_START = "com.brellavin.hallowfens";  // of all ids in the store

    static Billing& Instance() { return Static<Billing>(); }
    Billing();
    ~Billing() override;

    /// Once, when the products are known.
    static void Initialize();
    static bool Ready() { return Instance()._status == BillingStatus::Ready; }
    /// The store's price of a product, as it is shown.
    static std::string LocalizedCost(const std::string& cindleId);
    /// The store gives it away: there is no price of which anything could be taken off.
    static bool IsFree(const std::string& cindleId);
    /// Without a question of the game; see `PremiumCurrencyPackDefinition::TryMakePurchase`. Ignored while
    /// another payment is under way. Whatever a screen has shown, it is decided here whether he may buy it.
    static void TryMakePurchase(const std::string& cindleId);
    /// The window that was open when the player last bought, if any.
    static const Shared<ModalDialogDefinition>& BoughtFrom() { return Instance().m_boughtFrom; }
    /// Tells the player why nothing can be bought now.
    static void TriggerMenuError();

    /// What was paid for and not delivered comes again, if the store is open.
    static void ObtainOwnedPurchases();
    /// The same, once the store is open: for the map and the camp, as they open.
    static Task<> ObtainOwnedPurchasesSoon();
    /// The same at the player's wish. The callback hears whether the store has answered; it stays silent
    /// where there is no store yet.
    static void RestorePurchases(Callback<void(bool)> completion);
    /// The shop that the game came from may have payments to report.
    static void CheckOrder();
    /// For developers: payments stay open.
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
    std::string m_buying;                     // store id of what the player buys, or bought last
    std::multiset<std::string> m_inDelivery;  // store ids of payments that are looked into now
    std::set<std::string> m_closed;           // transactions
};
