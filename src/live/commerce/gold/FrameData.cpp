#include "commerce/gold/FrameData.h"

#include <algorithm>

#include "commerce/gold/GoldShopDefinition.h"
#include "commerce/limit/LimitShopMgr.h"
#include "core/services/ZoServices.h"
#include "engine/text/Localization.h"
#include "events/live/ZoEventManager.h"
#include "foundation/GlobalHelpers.h"
#include "loot/Currencies.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "shop/ShopSaveManager.h"

FrameData::FrameData(Ptr<PremiumCurrencyPackDefinition> pack)
    : SaveID(pack->SaveID),
      FramePrefabId(pack->FramePrefabId()),
      Name(pack->Name()),
      MainIcon(pack->IconPrefab),
      Cost(pack->LocalizedCost),
      Gives(CurrencyAmount::Of(*pack)),
      BundleItems(pack->BundleItems),
      ValueStamp(pack->ValueStamp),
      Tag(pack->_ShopTag),
      SortMain(pack->SortMain),
      SortTag(pack->SortTag),
      CoolDown(pack->CoolDown),
      m_pack(pack) {}

namespace {
std::string IconOf(GoldShopCurrency currency) {
    const auto& event = ZoEventManager::S().eventDefinition;
    if (currency == GoldShopCurrency::EventBonus && event) return event->GetEventResourceIconSpriteName();
    return Currencies::CurrencyIconSprite(GoldShopDefinition::WalletOf(currency));
}
}  // namespace

FrameData::FrameData(Ptr<GoldShopDefinition> goods)
    : SaveID(goods->SaveID),
      FramePrefabId("Shop/Bonus_Shop_" + std::to_string(goods->UIColor)),
      Name(Localization::Get(goods->ItemName)),
      MainIcon(goods->IconPrefab),
      Cost(GlobalHelpers::FormatWithCommas(goods->Cost)),
      CostIcon(IconOf(goods->CostCurrencyType)),
      BundleItems(goods->BundleItems),
      Tag(goods->GoldShopTag),
      SortMain(goods->SortMain),
      SortTag(goods->SortTag),
      LimitCnt(goods->LimitNumber),
      CoolDown(goods->CoolDown),
      ServerShop(true),
      m_goods(goods) {
    if (goods->Type == GoldShopType::Currency)
        Gives.Add({GoldShopDefinition::WalletOf(goods->Currency), goods->NumberOfCurrency});
    else
        NumberOfItems = goods->NumberOfCurrency;
    if (Ptr<MatchObjectDefinition> thing = MatchObjectDefinition::Find(goods->Prefabs))
        About = thing->DescriptionShort_Base();
}

int FrameData::FirstDouble() const {
    return m_pack && m_pack->BringsTwiceTheGems() ? m_pack->NumberOfGems : 0;
}
int FrameData::FirstSilver() const {
    return m_pack && !ShopSaveManager::HardCoinEverPurchased(*m_pack) ? m_pack->FirstSilverNumber : 0;
}
bool FrameData::CanPay() const {
    return !m_goods || m_goods->CanPay();
}
int64_t FrameData::NumLeft() const {
    return std::max<int64_t>(LimitCnt - ShopSaveManager::GetShopPurchaseCnt(SaveID, ServerShop), 0);
}
bool FrameData::HasReachedLimit() const {
    if (Tag == ShopTag::YouZhi && m_pack)
        return LimitShopMgr::Instance().DidPurchasedServerPack(m_pack->CindleID);
    return LimitCnt > 0 && NumLeft() < 1;
}
int64_t FrameData::SecondsToWait() const {
    auto bought = int64_t(ShopSaveManager::GetPurchaseTimeStamp(SaveID, ServerShop));
    if (bought == 0) return 0;
    int64_t passed = ZoServices::Now() - bought, wait = int64_t(CoolDown);
    return std::clamp<int64_t>(wait - passed, 0, wait);  // in case the clock was set back
}

void FrameData::TryMakePurchase() const {
    if (m_pack)
        m_pack->TryMakePurchase();
    else
        m_goods->TryMakePurchase();
}
