// Paid goods are given and recorded in the same frame, so that both are saved together.
#include <algorithm>
#include <set>

#include "board/fog/Component_FogArea.h"
#include "board/grid/Board.h"
#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/event/ZoTimedEventOfferManager.h"
#include "commerce/gold/BoughtGemsPopupDefinition.h"
#include "commerce/gold/DailyPass.h"
#include "commerce/limit/LimitShopMgr.h"
#include "commerce/offers/GiftPacks.h"
#include "commerce/offers/Modal_TimedBundle.h"
#include "commerce/offers/OfferChests.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/CrashReports.h"
#include "engine/text/Format.h"
#include "events/live/ZoEventManager.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "foundation/TimeStamp.h"
#include "foundation/logging/LoggerManager.h"
#include "level/AlarmClocks.h"
#include "level/Goal.h"
#include "level/GoalManager.h"
#include "loot/Currencies.h"
#include "objects/merge/ObjectEnums.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "reports/AdjustEvents.h"
#include "reports/InnerMetrics.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

using Deliver = ProductDeliverManager;
using Shop = ShopSaveManager;
using Pack = PremiumCurrencyPackDefinition;

namespace {
CategoryLogger Logger() {
    return LoggerManager::GetLogger<Deliver>();
}

void DropItemsOf(const Pack& pack, CreateReason reason) {
    if (pack.BundleItems.empty()) return;
    Deliver::DropBonusItemsFromPack(pack.BundleItems, reason);
    Logger().Debug((Game::InHomeCampArea() ? "(家园)内购发送物品奖励 " : "(世界地图)内购发送物品奖励 ") +
                   pack.CindleID + " 完成");
}

int GemsIn(const Pack& pack) {
    return pack.NumberOfGems * (pack.BringsTwiceTheGems() ? 2 : 1);
}

// ---- One function per kind of product. If it returns false, or fails, it has given nothing ----

Task<bool> PremiumLand(Ptr<Pack> pack) {
    Deliver::GivePremiumLand(pack->PremiumLandIndex());
    co_return true;
}

Task<bool> AlarmBonus(Ptr<Pack> pack) {
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent(FCConsts::STORE_TYPE__IAP,
                                               FCConsts::STORE_FUNNEL_EVENT_TYPE__SUCCESS, pack, "camp");
    ZoAlarmClockManager::OnPurchaseAlarm(pack->CindleID);
    co_return true;
}

Task<bool> StarterPack(Ptr<Pack> pack) {
    OfferChests::Bought(FCConsts::BUNDLE__STARTER_PACK__ID);
    Logger().Debug("发放内购新手宝箱奖励" + pack->CindleID);
    co_return true;
}
Task<bool> TimedChest(Ptr<Pack> pack) {
    OfferChests::Bought(pack->CindleID);
    co_return true;
}
/// Gives nothing without its bundle, so that the payment stays open.
Task<bool> BabyDragons(Ptr<Pack> pack) {
    IBundleService::Bundle bundle = ZoServices::GetBundleService().GetBundle(pack->CindleID);
    if (!bundle || !Modal_TimedBundle::AwardBundleContents(*bundle)) co_return false;
    if (Game::InWorld())
        ZoAnalyticsHelper::SendStoreFunnelIAPEvent(FCConsts::STORE_TYPE__IAP,
                                                   FCConsts::STORE_FUNNEL_EVENT_TYPE__SUCCESS, pack, "map");
    co_return true;
}
Task<bool> Gift(Ptr<Pack> pack) {
    GiftPackMgr::OnPurchaseComplete(pack->CindleID);
    co_return true;
}
/// Gives nothing while the event isn't there; the payment stays open until it is.
Task<bool> EventOffer(Ptr<Pack> pack) {
    Logger().Debug("准备发放活动礼包" + pack->CindleID);
    constexpr double k_patience = 20;  // seconds
    auto isReady = [] { return ZoEventManager::IsEventLoaded() && Game::IsSettled(); };
    if (co_await WhenAny(Until(isReady), DelayUnscaled(k_patience)) == 1) co_return false;
    Ref<ZoEventDefinition> event = ZoEventManager::GetCurrentEventByEventOffer();
    if (event && ZoTimedEventOfferManager::OnPurchaseEventOffer(*event)) {
        Logger().Debug("发放活动礼包" + pack->CindleID + " Complete");
        co_return true;
    }
    Logger().Error("发放礼包失败,无法找到购买的礼包对应的活动:" + ZoEventManager::S()._eventOfferPurchaseKey);
    co_return false;
}
Task<bool> ServerBundle(Ptr<Pack> pack) {
    Logger().Debug(Format(">>>>>> 准备发放活动限时礼包 {0}", pack->CindleID));
    return ServerTimedBundleMgr::PurchaseAsync(pack->CindleID);
}
Task<bool> Subscription(Ptr<Pack> pack) {
    DropItemsOf(*pack, CreateReason::IAP_MonthCard);
    pack->IsMonthCard() ? DailyPass::NewDailyPassPurchasedAdv(*pack)
                        : DailyPass::NewDailyPassPurchased(*pack);
    Logger().Debug("内购发送月卡奖励:" + pack->CindleID);
    co_return true;
}

/// The server has already credited its contents.
Task<bool> LimitShop(Ptr<Pack> pack) {
    LimitShopMgr::Instance().PurchaseServerComplete(pack->CindleID).Forget();
    DropItemsOf(*pack, CreateReason::IAP);
    co_return true;
}

/// The server has already filled the pool.
Task<bool> MagicPool(Ptr<Pack>) {
    co_await MagicPoolMgr::Instance().Query();
    if (!Game::InLevelOrHome())
        ToastMgr::Toast(ScriptLocalization::Script::MP_Full());  // the map doesn't show the pool
    else if (PopupManager::First() == Billing::BoughtFrom())     // the player hasn't left that window
        PopupManager::Show(Make<MagicPool_ModalDef>(MagicPool_ModalDef::Charge));
    co_return true;
}

/// Gems, and anything else in it. The server has already credited silver and copper.
Task<bool> Currency(Ptr<Pack> pack) {
    DropItemsOf(*pack, CreateReason::IAP);
    int gems = GemsIn(*pack);
    Currencies::Credit(CurrencyID::Premium, gems, EnumEconEarnType::IAP, {.product = pack->CindleID});
    InnerMetrics::S().GemsPurchased += gems;
    Logger().Debug(Format("内购获得金叶:{0} 双倍:{1}", gems, pack->BringsTwiceTheGems()));
    co_return true;
}

struct Kind {
    bool (Pack::*is)() const;
    Task<bool> (*deliver)(Ptr<Pack> pack);
    bool isTold = false;  // a window shows what the player got
};
constexpr Kind k_kinds[] = {
    {&Pack::IsSubscription, Subscription},
    {&Pack::IsPremiumLand, PremiumLand},
    {&Pack::IsPremiumLandAdd, PremiumLand},
    {&Pack::IsStarterPack, StarterPack},
    {&Pack::IsGiftPack, Gift},
    {&Pack::IsBabyDragonPack2, BabyDragons},
    {&Pack::IsTimedBundle, TimedChest},
    {&Pack::IsAlarmBonus, AlarmBonus},
    {&Pack::IsEventOffer, EventOffer},
    {&Pack::IsServerTimedBundle, ServerBundle},
    {&Pack::IsServerLimitShop, LimitShop, true},
    {&Pack::IsMagicPoolBundle, MagicPool},
};

constexpr Kind k_currency{nullptr, Currency, true};

/// The first kind that matches counts; everything else is currency.
const Kind& KindOf(const Pack& pack) {
    auto kind = std::ranges::find_if(k_kinds, [&](const Kind& each) { return (pack.*each.is)(); });
    return kind == std::end(k_kinds) ? k_currency : *kind;
}

/// The shops' records, and the messages and sounds for the player.
void Celebrate(const BillingData& data, Ptr<Pack> pack) {
    int gems = GemsIn(*pack);  // read it first: the next purchase may give fewer
    ZoAnalyticsHelper::SendRevenueEvent(pack, data);
    if (KindOf(*pack).isTold)
        PopupManager::Show(BoughtGemsPopupDefinition::Tell(pack, pack->BringsTwiceTheGems()));
    bool isLand = pack->IsPremiumLand() || pack->IsPremiumLandAdd();
    if (!isLand && !pack->IsStarterPack() && !pack->IsTimedBundle()) Shop::HardCoinPurchaseMade(*pack);
    Shop::SavePurchaseTimeStamp(pack->SaveID);
    if (!pack->IsServerTimedBundle()) {  // those are delivered by the server
        ++InnerMetrics::S().NumPurchasesMade;
        InnerMetrics::S().TimeStamp_MostRecentSpend = TimeStamp().GetSaveDataObject();
        AdjustEvents::OnPurchase();
        Track::Tell("PurchaseGems", pack->CindleID, InnerMetrics::S().NumPurchasesMade, gems);
    }
    GameEventPremium::Fire(pack);
    AudioManager::Play("SFX_PremiumPurchased");
}

// ---- Once per receipt ----

/// The receipts of this run. The server may confirm a payment twice, the second time when everything is done.
struct Receipts {
    std::set<std::string> underWay, done;
};

Task<bool> DeliverOnce(BillingData data, Ptr<Pack> pack) {
    const std::string& receiptId = data.RECEIPT_ID;
    if (Shop::HasDeliveredOrder(receiptId)) {
        Logger().Warning(Format("订单{0}奖励{1}已发放,直接丢弃未完成订单", receiptId, pack->CindleID));
    } else if (Static<Receipts>().done.contains(receiptId)) {
        co_return false;  // its payment is already closed
    } else {
        co_await Until(&Game::IsSettled);
        if (!co_await KindOf(*pack).deliver(pack)) {
            Logger().Warning(Format("处理订单失败{0}-{1}", receiptId, pack->CindleID));
            co_return false;
        }
        Shop::DeliverOrder(receiptId);
        Static<Receipts>().done.insert(receiptId);
        try {
            Celebrate(data, pack);
        } catch (...) {  // the goods are delivered anyway
            ReportCaughtError("a delivered purchase");
        }
    }
    co_return co_await ZoSaveLoad::SaveAll();
}
}  // namespace

Task<bool> Deliver::DeliverProduct(BillingData data, Ptr<Pack> pack) {
    auto& underWay = Static<Receipts>().underWay;
    if (!underWay.insert(data.RECEIPT_ID).second) {
        Logger().Warning(Format("订单{0}-{1}已经在处理中...请等候", data.RECEIPT_ID, pack->CindleID));
        co_return false;
    }
    bool isDelivered = false;
    try {
        isDelivered = co_await DeliverOnce(data, pack);
    } catch (const std::exception& error) {
        Logger().Error(
            Format("订单发送奖励失败{0},{1},stack:{2}", pack->CindleID, error.what(), StackText()));
    }
    Static<Receipts>().underWay.erase(data.RECEIPT_ID);
    co_return isDelivered;
}

void Deliver::GivePremiumLand(int land) {
    if (land >= 1 && land <= int(Shop::S().PremiumLands.size()))
        Shop::S().PremiumLands[size_t(land - 1)] = true;
    Shared<Goal> goal = GoalManager::GetPremiumLandGoal(land);
    if (!goal) return Logger().Error("无法找到开岛任务:" + std::to_string(land));
    goal->ForceComplete();
    Logger().Debug("<内购>完成开岛任务" + std::to_string(land));
    if (!Game::InAHomeArea() || !Board::Exists()) return;
    if (Ref<Component_FogArea> area = Board::Instance()->m_fogMap.GetPremiumFogArea(goal->GoalType()))
        area->Unfog();
}
