#include "commerce/offers/GiftPacks.h"

#include <algorithm>
#include <limits>

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/game/Game.h"
#include "data/RowReader.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/text/Numbers.h"
#include "foundation/logging/LoggerManager.h"
#include "level/Level.h"
#include "objects/merge/DrawnObject.h"
#include "save/records/ShopRecords.h"

using Mgr = GiftPackMgr;

// ---- The table ----

namespace {
struct GiftRow {
    std::string Id, DiscountOff;
    ProductName IapId;
    std::vector<ObjectName> Prefabs;
    std::vector<int> Amounts, Incamps;

    static void Describe(Fields<GiftRow>& fields) {
        using T = GiftRow;
        fields.Add<&T::Id>().Add<&T::IapId>().Add<&T::DiscountOff>();
        fields.Add("Prafabs", &T::Prefabs).Add<&T::Amounts>();
        fields.Add("InCamp", &T::Incamps);
    }
};

struct Packs {
    Map<std::string, std::unique_ptr<const GiftPackDefinition>> byId;
    bool isLoaded = false;
};
}  // namespace

void GiftPackDefinition::LoadPredefinedBundles() {
    Packs& packs = Static<Packs>();
    if (std::exchange(packs.isLoaded, true)) return;
    for (const ExcelRow& cells : ExcelTextDatabaseLoader(ExcelTextDatabase::kGift)) {
        GiftRow row = ReadRow<GiftRow>(cells);
        if (row.Id.empty()) continue;
        PremiumCurrencyPackDefinition::AddNewDefinitionFromInstance(row.IapId, row.Id);
        auto pack = std::make_unique<GiftPackDefinition>();
        pack->Id = pack->IapId = row.Id;
        pack->DiscountOff = row.DiscountOff;
        for (size_t i = 0; i < row.Prefabs.size(); ++i)
            pack->RewardItems.push_back({.PrefabName = row.Prefabs[i],
                                         .Amount = i < row.Amounts.size() ? row.Amounts[i] : 1,
                                         .isInCamp = i >= row.Incamps.size() || row.Incamps[i] != 0});
        packs.byId.Set(row.Id, std::move(pack));
    }
}
Ptr<const GiftPackDefinition> GiftPackDefinition::Find(const std::string& id) {
    const auto* pack = Static<Packs>().byId.Find(id);
    return pack ? pack->get() : nullptr;
}
void GiftPackDefinition::Register() {
    RegisterTable<GiftRow>(ExcelTextDatabase::kGift);
}

// ---- What is offered ----

namespace {
struct Gifts {
    Map<std::string, int64_t> buyers;  // by pack: the gift that it is being bought for
    Map<int64_t, Shared<GiftItem>> GiftInfos;
    std::vector<std::string> WaitDeliverGift;
    int64_t _guid = 1;
};
Gifts& S() {
    return Static<Gifts>();
}

void Tell(const std::string& text) {
    LoggerManager::Logger().Debug(text, LoggerManager::NetWorkEventID);
}

int64_t GetNextGiftPackId() {
    int64_t id = S()._guid;
    while (S().GiftInfos.Contains(id)) id = id < std::numeric_limits<int64_t>::max() - 1 ? id + 1 : 1;
    S()._guid = id + 1;
    return id;
}

Shared<GiftItem> AnyOffered(const std::string& giftId) {
    for (const auto& [uid, item] : S().GiftInfos)
        if (item->GiftId == giftId && !item->hasPurchased && !item->Success.IsEmpty()) return item;
    return nullptr;
}

void MarkBought(const std::string& giftId) {
    int64_t* buyer = S().buyers.Find(giftId);
    int64_t uid = buyer ? std::exchange(*buyer, 0) : 0;
    // The payment may outlive the note of which gift it was for, if the game was killed.
    Shared<GiftItem> item = uid ? Mgr::GetGiftInfo(uid) : AnyOffered(giftId);
    if (!item) return;
    item->hasPurchased = true;
    item->Success.CallEach("a bought gift");
}

/// What can't be dropped stays on the list until the camp opens again.
void PurchaseComplete(const std::string& giftId) {
    Tell("发放GiftPack[进入家园]" + giftId);
    try {
        Ptr<const GiftPackDefinition> pack = GiftPackDefinition::Find(giftId);
        if (!pack) throw InvalidOperation("there is no gift pack " + giftId);
        ServerTimedBundleMgr::DropRewardsInsideOrb(pack->Rewards(), CreateReason::BuyGiftOffer);
    } catch (...) {
        return Tell("发放限时礼包奖励" + giftId + "失败" + CurrentErrorText());
    }
    auto waiting = std::ranges::find(S().WaitDeliverGift, giftId);
    if (waiting != S().WaitDeliverGift.end()) S().WaitDeliverGift.erase(waiting);
    MarkBought(giftId);
    Tell("发放限时礼包奖励" + giftId);
}
}  // namespace

Shared<GiftItem> Mgr::GetNextGiftItem(const std::string& giftId) {
    auto item = Make<GiftItem>();
    item->uid = GetNextGiftPackId();
    item->GiftId = giftId;
    S().GiftInfos.Set(item->uid, item);
    return item;
}
Shared<GiftItem> Mgr::GetGiftInfo(int64_t uid) {
    return S().GiftInfos.Get(uid);
}

void Mgr::BuyGiftPack(const GiftItem& item) {
    Ptr<PremiumCurrencyPackDefinition> pack = PremiumCurrencyPackDefinition::Find(item.GiftId);
    if (!pack || !Billing::Ready()) return;
    S().buyers.Set(item.GiftId, item.uid);
    Ptr<const GiftPackDefinition> gift = GiftPackDefinition::Find(item.GiftId);
    pack->TryMakePurchase(gift ? ZoEventRewardItem::NamesOf(gift->RewardItems) : "", {}, false);
}

void Mgr::OnPurchaseComplete(const std::string& giftId) {
    Tell("发放GiftPack[等待进入家园]" + giftId);
    S().WaitDeliverGift.push_back(giftId);
    if (Game::InAHomeArea() && !Game::S().IsChangingScenes) PurchaseComplete(giftId);
}

Task<> Mgr::DeliverGifts() {
    constexpr int k_framesUntilTheCampStands = 5;
    co_await Frames(k_framesUntilTheCampStands);
    if (!Game::InAHomeArea() || Game::S().IsChangingScenes) co_return;
    for (const std::string& giftId : std::vector(S().WaitDeliverGift)) PurchaseComplete(giftId);
}

void Mgr::OnHomeLoadComplete() {
    std::vector<int64_t> gone;
    for (const auto& [uid, item] : S().GiftInfos)
        if (!Level::S().GiftIdList.Contains(uid) && item->Success.IsEmpty()) gone.push_back(uid);
    for (int64_t uid : gone) S().GiftInfos.Remove(uid);
}

// ---- Saving ----

void Mgr::SavePart(SaveData_Shop& saved) {
    saved.GiftRecords.clear();
    for (const auto& [giftId, buyer] : S().buyers) saved.GiftRecords.push_back({giftId, buyer});
    saved.GiftItems.clear();
    for (const auto& [uid, item] : S().GiftInfos)
        saved.GiftItems.push_back({item->GiftId, uid, item->hasPurchased});
    saved.m_waitDeliverGifts = S().WaitDeliverGift;
}

void Mgr::LoadPart(const SaveData_Shop& saved) {
    S().buyers.Clear();
    for (const SaveData_GiftMetaInfo& record : saved.GiftRecords) S().buyers.Set(record.GiftId, record.buyer);
    S().GiftInfos.Clear();
    for (const SaveData_GiftPack& record : saved.GiftItems) {
        auto item = Make<GiftItem>();
        item->uid = record.GiftUID;
        item->GiftId = record.GiftId;
        item->hasPurchased = record.purchased;
        S().GiftInfos.Set(item->uid, item);
    }
    S().WaitDeliverGift = saved.m_waitDeliverGifts;
}
