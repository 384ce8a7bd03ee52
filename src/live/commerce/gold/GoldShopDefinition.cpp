#include "commerce/gold/GoldShopDefinition.h"

#include <deque>

#include "account/AuthMgr.h"
#include "commerce/event/EventShopMgr.h"
#include "commerce/limit/LimitShopMgr.h"
#include "commerce/purchases/ProductDeliverManager.h"
#include "core/events/GameEvents.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "data/RowReader.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "events/currency/EventCurrencyMgr.h"
#include "loot/Currencies.h"
#include "loot/LootAdsDefinition.h"
#include "loot/ModalConfirmPurchaseDefinition.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/ObjectEnums.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "server/client/Fen_Server.h"
#include "server/client/ShopRecords.h"
#include "services/AnalyticsTypes.h"
#include "shop/ShopSaveManager.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

using Goods = GoldShopDefinition;
namespace Texts = ScriptLocalization::Script;

// ---- The tables ----

namespace {
struct Loaded {
    Goods::Rows rows;
    Map<std::string, Ptr<Goods>> byId;
    std::deque<Goods> owned;
};
struct BonusShop : Loaded {};
struct EventShop : Loaded {};

struct GoodsRow : Goods {
    int Tag = 0;
    float coolDown = 0;
    LootGroupName Bundle;

    static void Describe(Fields<GoodsRow>& fields) {
        using T = GoodsRow;
        fields.Add("Cindle ID", &T::CindleID).Add("Save ID", &T::SaveID).Add("Name", &T::ItemName);
        fields.Add<&T::Cost>().Add<&T::Type>().Add<&T::Currency>();
        fields.Add("Currency Number", &T::NumberOfCurrency).Add("Limit Number", &T::LimitNumber);
        fields.Add("CoolDown", &T::coolDown).Add("Sort Main", &T::SortMain).Add("Sort Tag", &T::SortTag);
        fields.Add("UI Color", &T::UIColor).Add<&T::Prefabs>().Add<&T::Discovery>();
        fields.Add("Icon Prefab", &T::IconPrefab).Add<&T::Tag>().Add<&T::Bundle>();
    }
    ShopTag TagOfShop() const {
        switch (Tag) {
            case 1: return ShopTag::ChaoZhi;
            case 2: return ShopTag::TeHui;
            case 3: return ShopTag::XianShi;
            case 4: return ShopTag::ZhengQi;
            default: return ShopTag::YouZhi;
        }
    }
};
struct EventGoodsRow : GoodsRow {
    static void Describe(Fields<EventGoodsRow>& fields) {
        fields.Inherit<GoodsRow>();
        fields.Add<&EventGoodsRow::CostCurrencyType>();
        fields.Add<&EventGoodsRow::LevelName>();
    }
    EventGoodsRow() { IsInEventShop = true; }
};

/// The first one with an id wins.
template <class Row>
void Load(Loaded& loaded, std::string_view table) {
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(table)) {
        Row row = ReadRow<Row>(cells);
        if (row.CindleID.empty() || loaded.byId.Find(row.CindleID)) continue;
        row.CoolDown = uint64_t(std::max(row.coolDown, 0.f));
        row.GoldShopTag = row.TagOfShop();
        if (!MatchObjectDefinition::Find(row.Discovery)) row.Discovery.clear();
        // Its contents are drawn once per run of the game.
        if (Ptr<LootAdsDefinition> group = row.Bundle.empty() ? nullptr : LootAdsDefinition::Find(row.Bundle))
            if (LootAdsDefinition::Drawn drawn = group->Prob())
                for (const auto& [item, count] : *drawn)
                    row.BundleItems.push_back({item, BundleItemType::IN_GAME_ITEM, count});
        Ptr<Goods> kept = &loaded.owned.emplace_back(std::move(row));
        loaded.rows.Add(kept);
        loaded.byId.Set(kept->CindleID, kept);
    }
}
}  // namespace

void Goods::Register() {
    RegisterTable<GoodsRow>(ExcelTextDatabase::kGoldShop);
    RegisterTable<EventGoodsRow>(ExcelTextDatabase::KEventShop);
}
void Goods::LoadDefinitions() {
    Load<GoodsRow>(Static<BonusShop>(), ExcelTextDatabase::kGoldShop);
}
void Goods::LoadDefinitionsForEvent() {
    Load<EventGoodsRow>(Static<EventShop>(), ExcelTextDatabase::KEventShop);
}
const Goods::Rows& Goods::Definitions() {
    return Static<BonusShop>().rows;
}
const Goods::Rows& Goods::EventDefinitions() {
    return Static<EventShop>().rows;
}
Ptr<Goods> Goods::FindOfEvent(const std::string& cindleId) {
    const Ptr<Goods>* row = Static<EventShop>().byId.Find(cindleId);
    return row ? *row : nullptr;
}

// ---- One of them ----

bool Goods::CanShowInShop() const {
    if (GoldShopTag == ShopTag::YouZhi && !LimitShopMgr::Instance().HasShop(CindleID)) return false;
    if (Discovery.empty()) return true;
    DiscoveryItemStateID state = MatchObjectDefinition::Find(Discovery)->m_discoveryState;
    return state == DiscoveryItemStateID::Discovered ||
           state == DiscoveryItemStateID::JustDiscoveredAndUnlockable;
}

bool Goods::CanPay() const {
    if (CostCurrencyType != GoldShopCurrency::EventBonus)
        return Currencies::CanAfford(WalletOf(CostCurrencyType), Cost);
    Ptr<KnownEventCurrency> points = EventCurrencyMgr::Instance().GetCurrentCurrency();
    return points && points->Amount >= Cost;
}

CurrencyID Goods::WalletOf(GoldShopCurrency currency) {
    switch (currency) {
        case GoldShopCurrency::Gold: return CurrencyID::Premium;
        case GoldShopCurrency::Silver: return CurrencyID::Sliver;
        case GoldShopCurrency::Gem: return CurrencyID::Emblems;
        case GoldShopCurrency::Stone: return CurrencyID::Stone;
        case GoldShopCurrency::Copper: return CurrencyID::Copper;
        default: return CurrencyID::NONE;
    }
}

// ---- Buying ----

namespace {
std::string CurrencyName(CurrencyID currency) {
    return Localization::Get(Currencies::CurrencyName(currency));
}

/// The caller saves: the goods and their count must be in the same save.
void Deliver(const Goods& goods) {
    if (goods.Type == GoldShopType::Currency) {
        goods.GiveCurrency(EnumEconEarnType::IAP);
    } else {
        std::vector<BundleItem> things = goods.BundleItems;
        if (goods.Type == GoldShopType::Item)
            things = {{goods.Prefabs, BundleItemType::IN_GAME_ITEM, goods.NumberOfCurrency}};
        ProductDeliverManager::DropBonusItemsFromPack(things, CreateReason::BonusShop);
    }
    ShopSaveManager::SavePurchaseTimeStamp(goods.SaveID);
}

void TellWhatCame(const Goods& goods) {
    if (goods.Type == GoldShopType::Currency)
        ToastMgr::Toast(Format(Localization::Get("Ads/BuyAds_4"), goods.NumberOfCurrency,
                               CurrencyName(Goods::WalletOf(goods.Currency))));
    else
        ToastMgr::Toast(Format(Texts::BuyItemSuccess(), Localization::Get(goods.ItemName)));
    AudioManager::Play("SFX_BuyFromShop");
}

/// How many more the server has sold than the player's record has received. The difference at the first
/// purchase on this device is permanent; anything beyond it is owed.
int64_t AheadOfRecord(const Goods& goods) {
    return ShopSaveManager::GetShopPurchaseCnt(goods.SaveID, true) -
           ShopSaveManager::GetShopPurchaseCnt(goods.SaveID);
}
std::string KeyOf(const Goods& goods) {
    return FCConsts::PERSISTENCY_KEY__BONUS_SHOP_KEY_PREFIX + AuthMgr::Instance().GetGameId() + "_" +
           goods.SaveID;
}

/// The server takes the price. If its answer is lost, the goods come at the next start.
Task<> CompletePurchase(Ptr<Goods> goods) {
    IPersistencyService& notes = ZoServices::GetDB();
    if (!notes.HasKey(KeyOf(*goods))) notes.SetLong(KeyOf(*goods), AheadOfRecord(*goods), true);
    ReceiveMonthCard answer = co_await Fen_Server::GetInstance().BuyBonusShop(goods->SaveID);
    if (!answer.Success) co_return ToastMgr::Toast(Texts::Dialog_Purchase_Fail_Title());
    if (answer.Currencies) Currencies::UpdateMoneyFromServer(*answer.Currencies);
    ShopSaveManager::SavePurchaseTimeStamp_Server(goods->SaveID);
    Deliver(*goods);
    TellWhatCame(*goods);
    ZoSaveLoad::SaveEssentials();
    GameEventGoldShopDefinition::Fire(goods);
}

Task<> Ask(Ptr<Goods> goods) {
    if (co_await PopupManager::ShowAsync(goods->Question())) co_await CompletePurchase(goods);
}
}  // namespace

void Goods::DeliverOwed() {
    if (!ZoServices::IsReady()) return;  // scripts can get here without a login
    bool isAnyOwed = false;
    for (const Ptr<Goods>& goods : Definitions()) {
        if (!ZoServices::GetDB().HasKey(KeyOf(*goods))) continue;
        int64_t owed = AheadOfRecord(*goods) - ZoServices::GetDB().GetLong(KeyOf(*goods));
        isAnyOwed |= owed > 0;
        for (; owed > 0; --owed) Deliver(*goods);
    }
    if (isAnyOwed) ZoSaveLoad::SavePlayerData();
}

void Goods::TryMakePurchase() {
    if (IsInEventShop) return EventShopMgr::TryMakePurchase(this);
    Ask(this).Forget();
}

Shared<ModalDialogDefinition> Goods::Question() const {
    CurrencyID currency = WalletOf(CostCurrencyType);
    auto question = Make<ModalConfirmPurchaseDefinition>(
        Texts::Dialog_ConfirmPurchase_Header(),
        Format(Texts::BuyItemTips(), Cost, CurrencyName(currency), "", Localization::Get(ItemName)), currency,
        Cost, "ModalDialogConfirmPurchase_Bonus");
    question->FocalObject = IconPrefab;
    question->ShowRaysForFocalObject = true;
    return PurchasePresets::PurchaseConfirmation(question);
}

void Goods::GiveCurrency(EnumEconEarnType reason) const {
    CurrencyID currency = WalletOf(Currency);
    if (currency == CurrencyID::Sliver || currency == CurrencyID::Copper) return;
    int tooMuch = Currencies::Credit(currency, NumberOfCurrency, reason);
    // Paid currency may exceed the cap.
    if (tooMuch > 0)
        Currencies::SetCurrencyAmount(currency, Currencies::GetCurrencyAmount(currency) + tooMuch);
}
