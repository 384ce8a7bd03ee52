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

/// What the gold shop shows of something that it sells: a product of the store, or goods for copper.
struct FrameData {
    explicit FrameData(Ptr<PremiumCurrencyPackDefinition> pack);
    explicit FrameData(Ptr<GoldShopDefinition> goods);

    std::string SaveID;
    std::string FramePrefabId;  // its ticket
    std::string Name, About, MainIcon;
    std::string Cost;
    std::string CostIcon;  // of its currency; empty for money
    List<CurrencyAmount> Gives;
    int NumberOfItems = 0;  // of the thing that it is
    std::vector<BundleItem> BundleItems;
    int ValueStamp = 0;  // percent off

    ShopTag Tag{};
    int SortMain = 0, SortTag = 0;
    int LimitCnt = 0;       // how often it can be bought; 0 is always
    uint64_t CoolDown = 0;  // seconds between two purchases
    bool ServerShop = false;

    // Gems and silver that only the first purchase adds.
    int FirstDouble() const;
    int FirstSilver() const;
    int64_t NumLeft() const;  // of what is limited
    int64_t SecondsToWait() const;
    bool HasReachedLimit() const;
    bool CanPay() const;  // as far as the game knows: money always
    bool IsSoldOut() const { return HasReachedLimit() || SecondsToWait() > 0; }

    void TryMakePurchase() const;

private:
    // One of them.
    Ptr<PremiumCurrencyPackDefinition> m_pack;
    Ptr<GoldShopDefinition> m_goods;
};
