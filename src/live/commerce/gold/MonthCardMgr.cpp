#include "commerce/gold/MonthCardMgr.h"

#include <algorithm>
#include <utility>

#include "account/AuthMgr.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/services/ZoServices.h"
#include "engine/core/Waits.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "loot/Currencies.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "server/client/Fen_Server.h"
#include "server/client/ShopRecords.h"
#include "shop/ShopSaveManager.h"
#include "text/ScriptLocalization.h"
#include "ui/HUDButtonSpotManager.h"

using Pack = PremiumCurrencyPackDefinition;
using Shop = ShopSaveManager;

void MonthCardMgr::Init() {
    CheckMC().Forget();
    LoggerManager::Logger().Debug("月卡初始化完成");
}

/// The part in the player's record, saved together with the gems.
namespace {
std::string GiftKey(const std::string& cindleId) {
    return cindleId + "_Gift";
}
bool HasTodaysGift(const std::string& cindleId) {
    auto last = DateTime::FromUnixSeconds(int64_t(Shop::GetPurchaseTimeStamp(GiftKey(cindleId))));
    return last.Date() == ZoServices::GetTimerService().UtcNow().Date();
}
}  // namespace

void MonthCardMgr::TakeServerData() {
    cards.clear();
    if (const UserInfo* player = AuthMgr::Instance().GetGameAccount().GetUserInfo())
        for (MonthCard card : player->MonthCardList) {
            // The server may have paid today's gift, but its answer was lost.
            std::string today = DailyPass::GetTodayForCollected();
            card.collected.RemoveAll([&](const std::string& day) { return day == today; });
            if (HasTodaysGift(card.id)) card.collected.Add(today);
            cards.emplace_back(card);
        }
    OnCardChanged();
}

void MonthCardMgr::OnCardChanged() {
    int room = 0;
    for (const DailyPass& card : cards)
        if (Ptr<Pack> product = Pack::Find(card.CindleID)) room += product->DailyRewards[2];
    Currencies::S().EnergyAdditional = room;
}

void MonthCardMgr::DropEnded() {
    DateTime now = ZoServices::GetTimerService().UtcNow();
    if (std::erase_if(cards, [&](const DailyPass& card) { return card.EndTime <= now; }) > 0) OnCardChanged();
}

/// Removes cards as soon as they end. Gifts appear with a new day, and may be taken away by a late answer; a
/// day without its gift is lost.
Task<> MonthCardMgr::CheckMC() {
    for (bool wereThereGifts = false;;) {
        co_await Delay(1);
        DropEnded();
        for (DailyPass& card : cards) card.CountDaysLeft();
        bool areThere = AreThereGifts();
        if (std::exchange(wereThereGifts, areThere) != areThere)
            HUDButtonSpotManager::UpdateButtonVisibility();
    }
}

void MonthCardMgr::NewMonthCardPurchased(const Pack& product) {
    DropEnded();  // the server still lists them
    const DailyPass* known = Find(product.CindleID);
    // If the game ended before the payment did, the server already reported the card at the sign-in.
    if (known && !known->HasGemsToCollectToday()) return;
    if (!known) {  // add it as the server will report it
        DateTime now = ZoServices::GetTimerService().UtcNow();
        int64_t end = now.Date().AddDays(product.SubscriptionDays).ToUnixSeconds();
        cards.emplace_back(MonthCard{product.CindleID, now.ToUnixSeconds(), end, {}});
    }
    OnCardChanged();
    ShowMonthCardInfo(true).Forget();
}

Task<> MonthCardMgr::ShowMonthCardInfo(bool receive) {
    if (Ins().HasCards()) {
        co_await PopupManager::ShowAsync(ModalDialogDefinition::Create("MonthCardTips"));
        const std::optional<DailyPass>& own = DailyPass::Instance();
        if (own && (!receive || own->HasGemsToCollectToday()))
            DailyPass::ShowDailyGemsCollectedDialogAndTryGiveGems();
    } else {
        DailyPass::ShowDailyGemsCollectedDialogAndTryGiveGems();
    }
    HUDButtonSpotManager::UpdateButtonVisibility();
}

Task<> MonthCardMgr::Collect() {
    ReceiveMonthCard answer = co_await Fen_Server::GetInstance().CmdReceiveMonthCard();
    if (!answer.Success) {
        if (HasGemsToCollectToday()) ToastMgr::Toast(ScriptLocalization::Dialogs::Online_Connection_Error());
        co_return;
    }
    bool isAnyGiven = !answer.Received.IsEmpty();
    for (DailyPass& card : cards) {
        if (HasTodaysGift(card.CindleID) || !card.TryGiveTodaysGems()) continue;
        Shop::SavePurchaseTimeStamp(GiftKey(card.CindleID));
        isAnyGiven = true;
    }
    if (isAnyGiven && answer.Currencies) Currencies::UpdateMoneyFromServer(*answer.Currencies);
    ZoSaveLoad::SavePlayerData();
}

bool MonthCardMgr::HasGemsToCollectToday() const {
    return std::ranges::any_of(cards, &DailyPass::HasGemsToCollectToday);
}
bool MonthCardMgr::AreThereGifts() {
    const std::optional<DailyPass>& own = DailyPass::Instance();
    return (own && own->HasGemsToCollectToday()) || Ins().HasGemsToCollectToday();
}
const DailyPass* MonthCardMgr::Find(const std::string& cindleId) const {
    auto card = std::ranges::find(cards, cindleId, &DailyPass::CindleID);
    return card == cards.end() ? nullptr : &*card;
}
