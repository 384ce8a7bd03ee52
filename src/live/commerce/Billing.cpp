#include "commerce/Billing.h"

#include "account/IChannel.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/limit/LimitShopMgr.h"
#include "commerce/purchases/BillingProviderOversea.h"
#include "commerce/purchases/QuickStore.h"
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/start/AppLoader.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Waits.h"
#include "engine/platform/NativeSdk.h"
#include "engine/text/Format.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "foundation/logging/LoggerManager.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "platform/sdk/HalyardRecords.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "shop/ShopSaveManager.h"
#include "text/ScriptLocalization.h"
#include "ui/InLevel_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;
using Pack = PremiumCurrencyPackDefinition;
using Reason = PurchaseFailureReason;

namespace {
CategoryLogger Logger() {
    return LoggerManager::GetLogger<Billing>();
}

void Tell(const std::string& header, const std::string& body,
          PopupAdditionMode mode = PopupAdditionMode::STACK) {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(header, body), mode);
}

void TellFailure(Reason reason) {
    switch (reason) {
        case Reason::PurchasingUnavailable:
            return Tell(Texts::Dialog_Purchase_Incomplete_Title(),
                        Texts::Dialog_Purcahse_BillingNotReady_Body());
        case Reason::ExistingPurchasePending:
            return Tell(Texts::Dialog_Purchase_Incomplete_Title(),
                        Texts::Dialog_Purcahse_StillPending_Body());
        case Reason::ProductUnavailable:
            return Tell(Texts::Dialog_Purcahase_Unavailable_Title(),
                        Texts::Dialog_Purcahse_Unavailable_Body());
        case Reason::SignatureInvalid:
            return Tell(Texts::Dialog_Purchase_Incomplete_Title(), Texts::Dialog_Purchase_Invalid_Body());
        case Reason::UserCancelled:
            return Tell(Texts::Dialog_Purcahase_Cancelled_Title(),
                        Texts::Dialog_Purcahse_UserCancelled_Body(), PopupAdditionMode::REPLACE);
        case Reason::PaymentDeclined:
            return Tell(Texts::Dialog_Purcahase_Declined_Title(), Texts::Dialog_Purcahse_Declined_Body());
        case Reason::DuplicateTransaction: return Logger().Warning("[Halyard]重复订单,不发奖");
        case Reason::Unknown:
            return Tell(Texts::Dialog_Purchase_Incomplete_Title(),
                        Texts::Dialog_Purcahse_ErrorUnknown_Body());
    }
}
}  // namespace

Billing::Billing() : _provider(Make<BillingProviderOversea>()) {
    GameEventChangeLanguage::Listen({this, [this] {
                                         if (m_StoreController) m_StoreController->Refresh();
                                     }});
}
Billing::~Billing() = default;

// ---- The store opens ----

void Billing::Initialize() {
    if (Instance()._status != BillingStatus::None) return Logger().Error("重复调用内购初始化");
    Instance().Initialization().Forget();
}

Task<> Billing::Initialization() {
    _status = BillingStatus::Initializing;
    Logger().Debug("[Billing]初始化Billing...");
    Logger().Debug("[Billing]初始化Billing = " + ToText(co_await StartOnlineServices()));
    if (GameDebugHelper::S().isDebugMode && SROptions::S().DelayBillingInitialization)
        co_await DelayUnscaled(SROptions::S().DelayBillingTime);
    m_StoreController =
        Make<Purchasing>("MainLand", Make<QuickStore>(), _provider->GetConfiguration(IAPNAME_START),
                         Ref<PurchaseListener>(this));
    m_StoreController->Initialize();
}

/// Some stores work without them.
Task<bool> Billing::StartOnlineServices() {
    co_await NextFrame();  // other folders may still register products
    try {
        NativeSdk::Call("StartOnlineServices", {"Test"});
        co_return true;
    } catch (const std::exception& error) {
        _errorMsg = std::string("online services: ") + error.what();
        co_return false;
    }
}

void Billing::OnInitialized(Purchasing& purchasing) {
    _status = BillingStatus::Ready;
    Logger().Info("内购初始化成功");
    PremiumCurrencyPackDefinition::UpdateWithRemoteStoreData(purchasing.Items());
    m_initialized.Set();
}

void Billing::OnOffersChanged(Purchasing& purchasing) {
    PremiumCurrencyPackDefinition::UpdateWithRemoteStoreData(purchasing.Items());
    GameEventSoldOutChanged::Fire();
}

void Billing::OnInitializeFailed(StoreSetupFailure reason, const std::string& message) {
    _errorMsg = EnumText(reason) + (message.empty() ? "" : " message:" + message);
    _status = BillingStatus::Error;
    Logger().Error("内购初始化失败:" + _errorMsg);
}

void Billing::ObtainOwnedPurchases() {
    if (Instance().m_StoreController)
        Instance().m_StoreController->Extension<QuickStore>()->ObtainOwnedPurchases();
}
Task<> Billing::ObtainOwnedPurchasesSoon() {
    co_await Instance().m_initialized.GetTask();
    co_await Until(
        +[] { return !InLevel_UIEventHandler::IsBannerShown(); });  // the thank-you would be hidden under it
    ObtainOwnedPurchases();
}

void Billing::RestorePurchases(Callback<void(bool)> completion) {
    Instance().Restore(std::move(completion)).Forget();
}
Task<> Billing::Restore(Callback<void(bool)> completion) {
    if (!m_initialized.IsDone()) co_return Logger().Error("RestorePurchases FAIL. Not initialized.");
    Logger().Debug("准备恢复内购...");
    auto [success, message] = co_await m_StoreController->Extension<QuickStore>()->RestoreTransactions();
    Logger().Debug(Format("内购恢复结果:{0} msg = {1}", success, message.empty() ? "空" : message));
    completion(success);
}

void Billing::CheckOrder() {
    AppLoader::GameChannel().CheckOrder();
}
void Billing::SetLostOrderMode(bool on) {
    if (Instance().m_StoreController)
        Instance().m_StoreController->Extension<QuickStore>()->SetLostOrderMode(on);
}

std::string Billing::LocalizedCost(const std::string& cindleId) {
    Ptr<Pack> pack = Pack::Find(cindleId);
    return pack ? pack->LocalizedCost : "???";
}
bool Billing::IsFree(const std::string& cindleId) {
    Ptr<Pack> pack = Pack::Find(cindleId);
    return pack && pack->IsFree;
}

void Billing::TriggerMenuError() {
    const Billing& self = Instance();
    if (self._status == BillingStatus::None || self._status == BillingStatus::Initializing)
        return Tell(Texts::Dialog_Purchase_Error(), Texts::Dialog_Purcahase_NotInitialized_Body());
    if (self._status == BillingStatus::Processing) return TellFailure(Reason::ExistingPurchasePending);
    if (self._status == BillingStatus::Error) Logger().Error("ERROR:" + self._errorMsg);
    Logger().Error("TriggerMenuError:" + EnumText(self._status));
    Tell(Texts::Dialog_Purchase_Fail_Title(), Texts::Dialog_Purchase_Fail_Body());
}

// ---- The player buys ----

void Billing::TryMakePurchase(const std::string& cindleId) {
    if (!Game::CanMakePurchase()) return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    if (Ptr<Pack> pack = Pack::Find(cindleId)) return Instance().Buy(pack).Forget();
    Logger().Error("there is no product " + cindleId);
}

namespace {
/// The offer may have been sold or repriced since the question was opened.
bool IsSoldNow(const Pack& pack) {
    if (pack._ShopTag == ShopTag::YouZhi && LimitShopMgr::Instance().DidPurchasedServerPack(pack.CindleID))
        return false;
    const MagicPoolMgr& pool = MagicPoolMgr::Instance();
    if (pack.CindleID == Pack::k_poolUpgrade) return !pool.IsMagicPoolMax() && !pool.CostsGems();
    return !pack.IsOwned();
}
}  // namespace

Task<> Billing::Buy(Ptr<Pack> pack) {
    if (!Game::CanMakePurchase()) co_return PopupManager::Show(PurchasePresets::PurchasesAreOff());
    switch (_status) {
        case BillingStatus::Error:
            _provider->OnBillingFailed(BillingFailureId::Error, pack, "内购初始化失败");
            co_return Tell(Texts::Dialog_Purchase_Error(), Texts::Dialog_Purcahase_NotAvailable_Body());
        case BillingStatus::None:
        case BillingStatus::Initializing:
            _provider->OnBillingFailed(BillingFailureId::NotInitialize, pack, "内购正在初始化中...");
            co_return Tell(Texts::Dialog_Purchase_Error(), Texts::Dialog_Purcahase_NotInitialized_Body());
        case BillingStatus::Processing:
            // The store's own window speaks for itself.
            if (!m_inDelivery.empty()) TellFailure(Reason::ExistingPurchasePending);
            co_return;
        case BillingStatus::Ready: break;
    }
    Ptr<Pack> row = _provider->PrepareBuy(pack);
    if (!row)
        co_return Logger().Error(
            Format("购买商品{0}失败,没有找到商店商品{1}", pack->CindleID, pack->GooglePlayProductID));
    const StoreItem* product = m_StoreController->ById(row->CindleID);
    if (!product || !product->isAvailable)
        co_return _provider->OnBillingFailed(BillingFailureId::ProductNotAvailable, pack, "商品不可用");
    // Starting again would change which product the open payment is for.
    if (m_inDelivery.contains(row->GooglePlayProductID))
        co_return TellFailure(Reason::ExistingPurchasePending);
    if (!IsSoldNow(*pack)) co_return TellFailure(Reason::ProductUnavailable);
    if (pack->IsForNothing()) co_return;
    // Free products can only be had once in a while.
    if (pack->SecondsToWait() > 0) co_return TellFailure(Reason::UserCancelled);
    _status = BillingStatus::Processing;
    m_buying = row->GooglePlayProductID;
    m_boughtFrom = PopupManager::First();
    if (co_await _provider->StartPurchase(pack))
        co_return m_StoreController->Buy(row->CindleID, pack->CindleID);
    OnPurchaseFailed(*product, {row->GooglePlayProductID, Reason::PurchasingUnavailable, "not saved"});
}

void Billing::OnPurchaseFailed(const StoreItem& item, const PurchaseFailure& failure) {
    _provider->ForgetPurchase(item.product.storeId, failure.mayBePaid);
    _status = BillingStatus::Ready;
    Fail(item, failure);
}

void Billing::Fail(const StoreItem& item, const PurchaseFailure& failure) {
    Logger().Error("OnPurchaseFailed:" + failure.message);
    Logger().Debug(Format("[{0}]收到OnPurchaseFailed回调-Product:{1}-Reason:{2}",
                          item.transactionId.empty() ? "空订单信息" : item.transactionId,
                          item.product.storeId, failure.reason));
    TellFailure(failure.reason);
    _provider->OnBillingFailed(BillingFailureId::Failed,
                               BillingProviderOversea::QueryPremiumPackByProduct(item),
                               EnumText(failure.reason));
    if (!failure.message.starts_with("J:")) return;
    if (auto limit = FromJsonText<PayLimitInfo>(failure.message.substr(2))) Tell(limit->title, limit->desc);
}

// ---- A payment ----

bool Billing::ProcessPurchase(const StoreItem& item) {
    Logger().Debug(
        Format("[{0}]收到ProcessPurchase回调-Product:{1}", item.transactionId, item.product.storeId));
    // A list of open payments may be outdated, and include one that has ended since.
    if (m_closed.contains(item.transactionId)) return true;
    VerifyAndDeliver(item).Forget();
    return false;
}

Task<> Billing::VerifyAndDeliver(StoreItem paid) {
    auto inDelivery = m_inDelivery.insert(paid.product.storeId);
    bool isOver = false;
    std::optional<PurchaseFailure> failure;
    try {
        isOver = co_await _provider->VerifyPurchase(paid);
    } catch (const RecipeErrorException& refusal) {
        isOver = refusal.NeedConsume;
        failure = {paid.product.storeId, refusal.Reason, refusal.what()};
    } catch (const std::exception& error) {
        failure = {paid.product.storeId, Reason::Unknown, error.what()};
    }
    m_inDelivery.erase(inDelivery);
    // An old payment must not end the purchase that the player is making now.
    if (paid.product.storeId == m_buying) _status = BillingStatus::Ready;
    if (isOver && !m_closed.contains(paid.transactionId)) {
        if (!paid.transactionId.empty()) m_closed.insert(paid.transactionId);
        Logger().Debug(Format("[{0}]完成订单{1}", paid.transactionId.empty() ? "空订单" : paid.transactionId,
                              paid.product.storeId));
        ShopSaveManager::PayComplete(paid.product.storeId);
        m_StoreController->Confirm(paid);
    }
    if (failure) Fail(paid, *failure);
}
