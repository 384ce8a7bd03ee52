#include "board/grid/Board.h"
#include "commerce/Billing.h"
#include "commerce/BillingData.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/Register.h"
#include "commerce/event/ZoTimedEventOfferManager.h"
#include "commerce/gold/GoldShop.h"
#include "commerce/limit/LimitShopMgr.h"
#include "commerce/offers/ServerTimedBundleMgr.h"
#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "devtools/ConsoleCommands.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/platform/DeveloperPanel.h"
#include "events/live/ZoEventManager.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ToastMgr.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/store/IPersistencyService.h"
#include "shop/ShopSaveManager.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/settings/Modal_Settings.h"

namespace {
struct Options {
    std::string IAPID, IapCoolDownSaveId;
    int IapCoolDownTime = 0;  // seconds
    bool LostOrder = false, LimitShop_DEVELOPED_MODE = false;
    int MagicCount = 0;

    static Options& S() { return Static<Options>(); }
};

void BuyByStoreId() {
    const std::string& id = Options::S().IAPID;
    auto pack = id.empty() ? nullptr : PremiumCurrencyPackDefinition::GetDefinitions(id);
    if (!pack) return ToastMgr::Toast("找不到" + id + "对应的商品");
    Billing::TryMakePurchase(pack->CindleID);
}

/// As if a pack had been bought without any receipt.
void TrySendAnalyticsPay() {
    BillingData payment;
    payment.CURRENCY = "CNY";
    payment.REVENUE = 3000;
    ZoAnalyticsHelper::SendRevenueEvent(PremiumCurrencyPackDefinition::Find("premium_land"), payment);
}

void GiveEventOffer() {
    const auto& event = ZoEventManager::S().eventDefinition;
    if (!Game::InAnEventArea() || !event) return LogError("只能在活动中使用");
    ZoTimedEventOfferManager::OnPurchaseEventOffer(*event);
}

// ---- Tests with many cases of duplicates, which once made the start slow ----

constexpr const char* k_case = "ProgressionDupe_Case_1x1";

void NoteCases() {
    if (!ZoServices::IsReady()) return;
    IPersistencyService& store = ZoServices::GetDB();
    for (int i = 0; i < Options::S().MagicCount; ++i) store.SetInt("ProgressionDupe_Case_" + ToText(i), 1);
    store.PersistData();
}

/// Keeps making room until there have been that many.
Task<> CreateCases() {
    constexpr int k_batch = 10, k_room = 5;
    int count = 0;
    while (count < Options::S().MagicCount && Game::InLevelOrHome() && Board::Exists()) {
        int room = Board::Instance()->EmptyLivingCells.Count();
        if (room > k_room) {
            for (int left = std::min({room, Options::S().MagicCount - count, k_batch}); left > 0;
                 --left, ++count)
                DrawnObject::CreateAndSwoopAndSetCustomLootBundle(k_case, {}, "Flower_2", {});
            co_await NextFrame();
            continue;
        }
        auto cases = SROptions::GM_GetAllObjects(
            [](const DrawnObject& object) { return object.Definition->PrefabName == k_case; });
        if (cases.Count() == 0) break;
        for (const Ref<DrawnObject>& each : cases) each->TrySetToSetToDying(DeathReasonID::CheatUsed);
        ToastMgr::Toast("当前数量:" + ToText(count));
        co_await Delay(1);
    }
    if (ZoServices::IsReady()) ZoServices::GetDB().PersistData();
    ToastMgr::Toast("结束->生成数量:" + ToText(count));
}
}  // namespace

void AddPurchaseOptions() {
    using O = Options;
    using S = SROptions;
    using Offers = ServerTimedBundleMgr;
    DeveloperPanel::Add(
        "801_内购",
        {{"ShowGoldShop", "显示内购界面",
          [] {
              if (Game::IsLoaded()) Component_NGUI_PremiumCurrencyMenu::TriggerMenu(false, false);
          },
          -11},
         {"IAPID", "内购id", Field<&O::IAPID>, -10},
         {"ShowIAP", "调用内购", &BuyByStoreId, -9},
         {"SendEventRewardGift", "购买活动礼包", &GiveEventOffer, -8},
         {"CreateSpeGift", "生成特殊内购礼包",
          [] {
              for (const char* gift : {"Gift_Parcel", "TimedBundleChest_1"})
                  S::Commands().SpawnObjectType(gift);
          },
          -7},
         {"LostOrder", "掉单模式", [] { return O::S().LostOrder; },
          [](bool on) { Billing::SetLostOrderMode(O::S().LostOrder = on); }, 11},
         {"ObtainOwnedPurchases", "手动补单", &Billing::ObtainOwnedPurchases, 12},
         {"RestorePurchaseContainer", "设置中显示恢复购买",
          [] { return Modal_Settings::GetConfig().RestorePurchaseContainer; },
          [](bool on) { Modal_Settings::GetConfig().RestorePurchaseContainer = on; }, 12},
         {"FakeStore", "FakeStore", Field<&S::FakeStore>, 12},  // takes effect at the next data load
         {"DelayBillingTime", "延迟商店初始化时间(秒)", Field<&S::DelayBillingTime>, 13},
         {"DelayBillingInitialization", "延迟商店初始化", Field<&S::DelayBillingInitialization>, 14},
         {"IsBillingTestMode", "自定义金额_游戏前使用", Field<&S::IsBillingTestMode>, 15},
         {"BillingPrice", "金额_游戏前使用", Field<&S::BillingPrice>, 16},
         {"IapCoolDownSaveId", "调整礼包购买时间_SaveID", Field<&O::IapCoolDownSaveId>, 22},
         {"IapCoolDownTime", "调整礼包购买时间_时间", Field<&O::IapCoolDownTime>, 22},
         {"BtnIapCoolDownTime", "调整礼包购买时间_ID",
          [] {
              ShopSaveManager::Debug_ChangeIapTimeStamp(O::S().IapCoolDownSaveId, -O::S().IapCoolDownTime);
          },
          23},
         {"IapSandboxMode", "内购沙盒模式,荣耀,海外荣耀生效",
          [] { return HalyardBridge::Instance().IsSandbox(); },
          [](bool on) { HalyardBridge::Instance().SetSandbox(on); }, 24},
         {"ShowPremiumLand2TimedOffer", "显示付费岛屿2限时礼包",
          [] {
              if (Game::InLevelOrHome()) InLevel_UIEventHandler::ShowPremiumLand2TimedOffer(true);
          },
          99},
         {"AddTestServerBundle", "添加测试服务器礼包", &Offers::AddTestBundle, 100},
         {"TestAddIapIndicator", "bug修复,修复限时礼包对应关系",
          [] {
              if (Game::IsLoaded())
                  ShopSaveManager::AddIapIndicator(std::string(Billing::IAPNAME_START) + ".timelimit_offer_2",
                                                   "ItemLimit_Parcel_1");
          },
          102}});
    DeveloperPanel::Add("测试",
                        {{"ClearServerTimedBundleSavedata", "清除显示礼包购买信息",
                          [] { return Offers::RemoveAllSavedData(); }},
                         {"TestSendGift", "发放限时礼包1", [] { Offers::OnPurchase("timelimit_offer_1"); }}});
    DeveloperPanel::Add(
        "开发测试", {{"DelayShowPurchase", "延迟调出支付界面", Field<&S::DelayShowPurchase>},
                     {"ServerTimedBundleTimeout", "服务器礼包过期测试", Field<&S::ServerTimedBundleTimeout>},
                     {"ClearLimitTestRecord", "清空限时商店测试购买记录",
                      [] { LimitShopMgr::Instance().DEBUG_ClearTestBuyRecord(); }}});
    DeveloperPanel::Add("分析", {{"TrySendAnalyticsPay", "分析_支付", &TrySendAnalyticsPay}});
    DeveloperPanel::Add("303_限时商店", {{"LimitShop_DEVELOPED_MODE", "使用测试服限时商店配置,推荐登陆前开启",
                                          Field<&O::LimitShop_DEVELOPED_MODE>},
                                         {"LimitShopPlaceholder", "占位用,无作用", [] {}}});
    DeveloperPanel::Add("BUG_加载缓慢",
                        {{"MagicCount", "生成特殊数量的魔法气泡", Field<&O::MagicCount>},
                         {"QuickReProduct", "快速模拟", &NoteCases},
                         DeveloperOption("ClearLocalPersist", "清空本地缓存",
                                         [] {
                                             if (ZoServices::IsReady()) ZoServices::GetDB().DeleteAll();
                                         })
                             .EndsPlay(),
                         {"CreateMagicOrb", "单次生成指定数量的魔法气泡", [] { return CreateCases(); }}});
}
