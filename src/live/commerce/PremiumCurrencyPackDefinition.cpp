#include "commerce/PremiumCurrencyPackDefinition.h"

#include <algorithm>

#include "commerce/Billing.h"
#include "commerce/gold/BoughtGemsPopupDefinition.h"
#include "core/app/FablecrestAppConfig.h"
#include "core/game/LoadScript.h"
#include "core/services/ZoServices.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "events/live/ZoEventManager.h"
#include "features/magicpool/MagicPoolMgr.h"
#include "loot/LootAdsDefinition.h"
#include "objects/behaviours/CustomCalls.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "shop/ShopSaveManager.h"
#include "shop/ZoIAPStoreHelper.h"
#include "text/ScriptLocalization.h"

using Pack = PremiumCurrencyPackDefinition;

namespace {
struct Loaded {
    List<Ptr<Pack>> Definitions;
    UberDictionary<std::string, Ptr<Pack>> DefinitionMap{"DefinitionMap", "PremiumCurrencyPackDefinition"};
    std::vector<std::unique_ptr<Pack>> owned;

    /// The first one with an id wins.
    Ptr<Pack> Add(Pack pack) {
        if (const Ptr<Pack>* first = DefinitionMap.TryGetValue(pack.CindleID)) return *first;
        Ptr<Pack> kept = owned.emplace_back(std::make_unique<Pack>(std::move(pack))).get();
        Definitions.Add(kept);
        DefinitionMap.Set(kept->CindleID, kept);
        return kept;
    }
};

/// The columns that both tables share.
struct PackRow : Pack {
    std::string Type;

    ::ProductType TypeOfProduct() const {
        return Type == "One Time"       ? ::ProductType::NonConsumable
               : Type == "Subscription" ? ::ProductType::Subscription
                                        : ::ProductType::Consumable;
    }
    static void Describe(Fields<PackRow>& fields) {
        using T = PackRow;
        fields.Add("Cindle ID", &T::CindleID).Add("Save ID", &T::SaveID).Add("Name", &T::ItemName);
        fields.Add<&T::Type>().Add("Icon Prefab", &T::IconPrefab).Add("AppleID", &T::AppleProductID);
        fields.Add("GooglePlayID", &T::GooglePlayProductID).Add("Sliver", &T::NumberOfSliver);
        fields.Add("Copper", &T::NumberOfCopper).Add("Particle on Buy", &T::ParticlesOnGotGemsDialog);
    }
};

struct CatalogueRow : PackRow {
    std::array<ObjectName, 3> items;
    std::array<std::optional<int>, 3> counts;

    static void Describe(Fields<CatalogueRow>& fields) {
        using T = CatalogueRow;
        fields.Inherit<PackRow>();
        fields.Add("Amount", &T::NumberOfGems).Add<&T::Cost>().Add("Tag", &T::Tags);
        fields.Add("Analytics Name", &T::DebugAnalyticsStoreItemName).Add("Limite to One?", &T::LimitToOne);
        fields.Add("Key - Sizzle", &T::SizzleTextLocKey).Add("Currency Pack?", &T::IsCurrencyPack);
        fields.Add("Subscription Days", &T::SubscriptionDays);
        fields.Add("Value Sticker Multiple", &T::ValueStampText);
        fields.AddEach("Bundle Item #", &T::items).AddEach("Bundle Item # Count", &T::counts);
    }
};

struct GoldRow : PackRow {
    int Tag = 0, firstDouble = 0, dailyGold = 0, dailySilver = 0, energyCap = 0;
    float coolDown = 0;
    LootGroupName Bundle;

    static void Describe(Fields<GoldRow>& fields) {
        using T = GoldRow;
        fields.Inherit<PackRow>();
        fields.Add("Sort Main", &T::SortMain).Add("Sort Tag", &T::SortTag).Add("UI Color", &T::UIColor);
        fields.Add("CoolDown", &T::coolDown).Add("Gold", &T::NumberOfGems).Add("Price CN", &T::Cost);
        fields.Add<&T::Tag>().Add<&T::Bundle>().Add("First Double", &T::firstDouble);
        fields.Add("First Sliver", &T::FirstSilverNumber).Add("Value Stamp", &T::ValueStamp);
        fields.Add("Daily Gold", &T::dailyGold).Add("Daily Silver", &T::dailySilver);
        fields.Add("Energy Cap", &T::energyCap).Add("GoldGear", &T::GoldenGear);
        fields.Add<&T::SilverGear>().Add<&T::CopperGear>();
        fields.Add("ConditionFunction", &T::Condition).Add("ConditionFunction Params", &T::ConditionParams);
    }
    ShopTag TagOfShop() const {
        switch (Tag) {
            case -1: return ShopTag::Func;
            case 0: return ShopTag::MonthCard;
            case 1: return ShopTag::ChaoZhi;
            case 2: return ShopTag::TeHui;
            case 3: return ShopTag::XianShi;
            case 4: return ShopTag::ZhengQi;
            default: return ShopTag::YouZhi;
        }
    }
};
}  // namespace

// ---- The tables ----

void Pack::Register() {
    RegisterTable<CatalogueRow>(ExcelTextDatabase::kCatalogGems);
    RegisterTable<GoldRow>(ExcelTextDatabase::kGold);
    LoadScript::Read(LoadScriptID::Billing, &LoadDefinitions);
    LoadScript::Read(LoadScriptID::Billing, &LoadNewDefinitions);
}

void Pack::LoadDefinitions() {
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kCatalogGems)) {
        auto row = ReadRow<CatalogueRow>(cells);
        if (row.CindleID.empty()) continue;
        row.ProductType = row.TypeOfProduct();
        row.Price_CN = int(row.Cost);
        if (row.ItemName.empty()) row.ItemName = TermName("未定义商品" + row.CindleID);
        for (size_t i = 0; i < row.items.size(); ++i)
            if (!row.items[i].empty())
                row.BundleItems.push_back(
                    {row.items[i], BundleItemType::IN_GAME_ITEM, row.counts[i].value_or(1)});
        if (ZoIAPStoreHelper::IsValidTag(row.Tags)) Static<Loaded>().Add(row);
    }
}

void Pack::LoadNewDefinitions() {
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kGold)) {
        auto row = ReadRow<GoldRow>(cells);
        if (row.CindleID.empty()) continue;
        row.NewPack = true;
        row.ProductType = row.TypeOfProduct();
        row.CoolDown = uint64_t(std::max(row.coolDown, 0.f));
        row.FirstDouble = row.firstDouble == 1;
        row._ShopTag = row.TagOfShop();
        if (row._ShopTag == ShopTag::MonthCard) {
            row.SubscriptionDays = 30;
            row.NumberOfGems = row.dailyGold;
            row.DailyRewards = {row.dailyGold, row.dailySilver, row.energyCap};
        }
        // Its contents are drawn once per run of the game.
        if (Ptr<LootAdsDefinition> group = row.Bundle.empty() ? nullptr : LootAdsDefinition::Find(row.Bundle))
            if (LootAdsDefinition::Drawn drawn = group->Prob())
                for (const auto& [item, count] : *drawn)
                    row.BundleItems.push_back({item, BundleItemType::IN_GAME_ITEM, count});
        Static<Loaded>().Add(row);
    }
}

// ---- Which one ----

const List<Ptr<Pack>>& Pack::Definitions() {
    return Static<Loaded>().Definitions;
}
Ptr<Pack> Pack::Find(const std::string& cindleId) {
    return cindleId.empty() ? nullptr : Static<Loaded>().DefinitionMap[cindleId];
}
Ptr<Pack> Pack::GetDefinitions(const std::string& storeId) {
    for (const Ptr<Pack>& pack : Definitions())
        if (pack->GooglePlayProductID == storeId) return pack;
    return nullptr;
}
List<Ptr<Pack>> Pack::GetAllNewMonthCard() {
    std::vector<Ptr<Pack>> cards;
    for (const Ptr<Pack>& pack : Definitions())
        if (pack->_ShopTag == ShopTag::MonthCard) cards.push_back(pack);
    std::ranges::stable_sort(
        cards, {}, [](const Ptr<Pack>& card) { return std::pair(card->_IsSoldOut, card->SortMain); });
    return List<Ptr<Pack>>(std::move(cards));
}

Ptr<Pack> Pack::GetPremiumLand(int land) {
    if (land == 1) return Find("premium_land");
    if (land != 2) return Find("premium_land_" + std::to_string(land));
    int state = FablecrestAppConfig::PREMIUM_LAND_2_STATE();
    return Find(state == 3 ? "premium_land_2c" : state == 1 ? "premium_land_2a" : "premium_land_2b");
}

Ptr<Pack> Pack::AddNewDefinitionFromInstance(const std::string& targetId, const std::string& newId) {
    Ptr<Pack> master = Find(targetId);
    if (!master) {
        LogError("there is no product " + targetId + " that could be sold as " + newId);
        return nullptr;
    }
    Pack slave = *master;
    slave.IsSlave = true;
    slave.SaveID = slave.CindleID = newId;
    slave.IconPrefab = TemplateName(newId.c_str());
    slave.IsCurrencyPack = false;
    slave.BundleItems.clear();
    // These only apply to a row of the newer table.
    slave.NewPack = slave.FirstDouble = slave._IsSoldOut = false;
    slave._ShopTag = ShopTag::Func;
    slave.SortMain = slave.SortTag = slave.UIColor = slave.ValueStamp = slave.FirstSilverNumber = 0;
    slave.CoolDown = 0;
    slave.DailyRewards = {};
    slave.Condition.clear();
    slave.ConditionParams.clear();
    return Static<Loaded>().Add(std::move(slave));
}

void Pack::UpdateWithRemoteStoreData(const std::vector<StoreItem>& products) {
    if (products.empty()) return LogError("无法使用商店配置更新内购礼包,商店数据为空或者null");
    for (const StoreItem& product : products) {
        Ptr<Pack> row = Find(product.product.id);
        if (!row) {
            LogError("找不到内购礼包定义:" + product.product.id);
            continue;
        }
        for (const Ptr<Pack>& pack : Definitions()) {
            bool isItsSlave = pack->IsSlave && pack->GooglePlayProductID == row->GooglePlayProductID;
            if (pack != row && !isItsSlave) continue;
            pack->LocalizedCost = product.offer.priceText.empty() ? "???" : product.offer.priceText;
            pack->LocalizedProductName = product.offer.title;
            pack->IsFree = product.offer.price == Decimal();
            pack->updatedWithRemote = true;
        }
    }
}

// ---- One of them ----

std::string Pack::Name() const {
    std::string name = Localization::Get(ItemName);
    return name.empty() ? std::string(ItemName) : name;
}
std::string Pack::NameInQuestion() const {
    Ptr<MatchObjectDefinition> object = NewPack ? nullptr : MatchObjectDefinition::Find(IconPrefab);
    return object ? object->Name() : Name();
}
int Pack::PremiumLandIndex() const {
    if (IsPremiumLand()) return 1;
    if (IsPremiumLand2()) return 2;
    std::string_view prefix = "premium_land_";
    return IsPremiumLandAdd() ? TryParse<int>(CindleID.substr(prefix.size())).value_or(0) : 0;
}
std::string Pack::GearKind() const {
    return !IsGearPack() ? "" : IsGoldGearPack() ? "Gold" : IsSilverGearPack() ? "Silver" : "Copper";
}
std::string Pack::FramePrefabId() const {
    std::string colour = std::to_string(UIColor);
    if (IsMonthCard()) return "Shop/MonthCard_" + colour;
    return "Shop/Recharge_" + colour + (IsGearPack() ? "_" + GearKind() + "Gear" : "");
}
bool Pack::CheckCondition() const {
    return CustomCalls::Run(Condition, nullptr, {.parameters = ConditionParams});
}

// ---- Buying ----

bool Pack::BringsTwiceTheGems() const {
    return FirstDouble && !ShopSaveManager::HardCoinEverPurchased(*this);
}
bool Pack::IsOwned() const {
    if (IsStarterPack()) return ShopSaveManager::S().DidPurchaseStarterPack;
    if (IsAlarmBonus()) return ShopSaveManager::HardCoinEverPurchased(*this);
    if (IsTimedBundle()) return ShopSaveManager::HasPurchasedTimedBundleChest(CindleID);
    return ShopSaveManager::DidPurchasePremiumLand(PremiumLandIndex());
}
double Pack::SecondsToWait() const {
    const uint64_t* last = ShopSaveManager::S().IapBuyTime.Find(SaveID);
    if (!last) return 0;
    double passed = double(ZoServices::Now()) - double(*last);
    return std::clamp(double(CoolDown) - passed, 0.0, double(CoolDown));
}

namespace {
Task<> Ask(Ptr<const Pack> pack, std::string body, Callback<void(bool)> callback, bool fromShop) {
    bool isWanted =
        co_await PopupManager::ShowAsync(BoughtGemsPopupDefinition::Ask(pack, body),
                                         fromShop ? PopupAdditionMode::STACK : PopupAdditionMode::REPLACE);
    if (callback) co_return callback(isWanted);
    if (isWanted && pack->IsEventOffer()) {
        ZoEventManager::PrepareBuyEventOffer();
        ZoSaveLoad::SavePlayerData();  // whatever happens, it must be known where the goods belong
    }
    if (isWanted) Billing::TryMakePurchase(pack->CindleID);
}
}  // namespace

bool Pack::IsForNothing() const {
    if (CindleID != k_poolRefill || !MagicPoolMgr::Instance().IsFull()) return false;
    ToastMgr::Toast(ScriptLocalization::Script::MP_Full());
    return true;
}

void Pack::TryMakePurchase(std::string body, Callback<void(bool)> callback, bool fromShop) const {
    if (IsForNothing()) return;
    Ask(this, std::move(body), std::move(callback), fromShop).Forget();
}
