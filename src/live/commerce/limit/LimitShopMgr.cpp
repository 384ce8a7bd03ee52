#include "commerce/limit/LimitShopMgr.h"

#include <algorithm>

#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "server/client/ApiManager.h"
#include "server/client/CLEventShopApi.h"
#include "shop/ShopSaveManager.h"

namespace {
constexpr double k_requestEvery = 1800;  // seconds
}

void ServerLimitShopGroup::Describe(Fields<ServerLimitShopGroup>& fields) {
    using T = ServerLimitShopGroup;
    fields.Add<&T::ShopId>().Add<&T::StartStamp>().Add<&T::FinishStamp>();
    fields.Add<&T::ShopData>();
}

LimitShopMgr::LimitShopMgr() {
    Run().Forget();
}

Task<> LimitShopMgr::Run() {
    while (true) {
        bool isAsking = m_request && !m_request.IsDone();  // the shop's clock goes on during the request
        if (!isAsking && Time::GameTime() >= m_nextRequest) m_request = Request();
        int64_t now = ZoServices::Now();
        if (m_group && now >= m_group->FinishStamp) m_nextRequest = 0;  // the next group may be available
        Start =
            m_group && !m_group->ShopData.empty() && now >= m_group->StartStamp && now < m_group->FinishStamp;
        if (Start) CoolDown = m_group->FinishStamp - now;
        co_await Delay(1);
    }
}

Task<> LimitShopMgr::Request() {
    auto [answer, error] = co_await ApiManager::GetApi<CLEventShopApi>().CLQueryLimitShop();
    auto group = answer ? FromJsonText<ServerLimitShopGroup>(answer->data(), true) : std::nullopt;
    if (!group) co_return;  // the next request follows in a second
    m_group = std::move(group);
    m_nextRequest = Time::GameTime() + k_requestEvery;
}

bool LimitShopMgr::HasShop(const std::string& cindleId) const {
    return Start && std::ranges::count(m_group->ShopData, cindleId) > 0;
}

bool LimitShopMgr::DidPurchasedServerPack(const std::string& cindleId) const {
    return !m_group || ShopSaveManager::Has(ShopSaveManager::S().EventTimedOffersPurchased, KeyOf(cindleId));
}

Task<> LimitShopMgr::PurchaseServerComplete(std::string cindleId) {
    while (!m_group) co_await NextFrame();
    ShopSaveManager::AddOnce(ShopSaveManager::S().EventTimedOffersPurchased, KeyOf(cindleId));
}

void LimitShopMgr::DEBUG_ClearTestBuyRecord() {
    if (!m_group) return LogError("当前没有开启的限时商店");
    std::erase_if(ShopSaveManager::S().EventTimedOffersPurchased,
                  [this](const std::string& key) { return key.starts_with(KeyOf("")); });
}
