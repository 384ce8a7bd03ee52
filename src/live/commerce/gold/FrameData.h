#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "commerce/IBundleService.h"
#include "commerce/gold/CurrencyAmounts.h"
#include "engine/core/Ptr.h"

class GoldShopDefinition;
class PremiumCurrencyPackDefinition;
enum class ShopTag : int;

/// How the gold shop shows something for sale: a product of the store, or goods for copper.
struct FrameData {
    explicit FrameData(Ptr<PremiumCurrencyPackDefinition> pack);
    explicit FrameData(Ptr<GoldShopDefinition> goods);

    std::string SaveID;
    std::string FramePrefabId;  // the template of its ticket
    std::string Name, About, MainIcon;
    std::string Cost;
    std::string CostIcon;  // icon of its currency; empty for money
    List<CurrencyAmount> Gives;
    int NumberOfItems = 0;  // if it is an object
    std::vector<BundleItem> BundleItems;
    int ValueStamp = 0;  // percent off

    ShopTag Tag{};
    int SortMain = 0, SortTag = 0;
    int LimitCnt = 0;       // how often it can be bought; 0 for no limit
    uint64_t CoolDown = 0;  // seconds between two purchases
    bool ServerShop = false;

    // Extra gems and silver for the first purchase.
    int FirstDouble() const;
    int FirstSilver() const;
    int64_t NumLeft() const;  // For limited ones.
    int64_t SecondsToWait() const;
    bool HasReachedLimit() const;
    bool CanPay() const;  // As far as the game can tell: always true for money.
    bool IsSoldOut() const { return HasReachedLimit() || SecondsToWait() > 0; }

    void TryMakePurchase() const;

private:
    // One of these is set.
    Ptr<PremiumCurrencyPackDefinition> m_pack;
    Ptr<GoldShopDefinition> m_goods;
};
