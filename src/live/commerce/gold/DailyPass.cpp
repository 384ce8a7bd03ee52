#include "commerce/gold/DailyPass.h"

#include <algorithm>

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/DailyGems.h"
#include "commerce/gold/MonthCardMgr.h"
#include "core/app/Faults.h"
#include "core/services/ZoServices.h"
#include "engine/script/Console.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/text/Numbers.h"
#include "foundation/GlobalHelpers.h"
#include "foundation/ITimerService.h"
#include "foundation/logging/LoggerManager.h"
#include "loot/Currencies.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/records/ShopRecords.h"
#include "server/client/MonthCard.h"
#include "services/AnalyticsTypes.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"

using Pack = PremiumCurrencyPackDefinition;

namespace {
struct Own {
    std::optional<DailyPass> pass;
    /// A pass with no days left, as saved before: the clock may only have been ahead.
    std::optional<SaveData_DailyPass> lapsed;
};
int WholeDays(double seconds) {
    return int(seconds / 86400);
}
}  // namespace

std::optional<DailyPass>& DailyPass::Instance() {
    return Static<Own>().pass;
}

DailyPass::DailyPass(const Pack& product)
    : GemsPerDay(product.NumberOfGems),
      TotalDaysStartedWith(product.SubscriptionDays),
      DaysLeftToCollect(product.SubscriptionDays),
      CreationTime(DateTime::UtcNow()),
      LastUpdatedTime(CreationTime),
      EndTime(GlobalHelpers::DaysInTheFuture(product.SubscriptionDays).ToUtc()),
      CindleID(product.CindleID) {}

DailyPass::DailyPass(const MonthCard& card)
    : DaysCollected(card.collected.Count()),
      CreationTime(DateTime::FromUnixSeconds(card.create_time)),
      EndTime(DateTime::FromUnixSeconds(card.end_time)),
      CindleID(card.id),
      IsServerPass(true),
      collected(card.collected) {
    // The server counts days until the end, which is later if the pass was renewed early.
    TotalDaysStartedWith = std::max(WholeDays(EndTime.SecondsSince(CreationTime)) + 1, DaysCollected);
    CountDaysLeft();
    if (Ptr<Pack> product = Pack::Find(CindleID)) GemsPerDay = product->DailyRewards[0];
    LoggerManager::Logger().Debug("初始化月卡信息:" + CindleID);
}

void DailyPass::CountDaysLeft() {
    int left = WholeDays(EndTime.SecondsSince(ZoServices::GetTimerService().UtcNow())) + !CollectedToday();
    // The pass may have been bought while the clock was ahead.
    DaysLeftToCollect = std::min(left, TotalDaysStartedWith - DaysCollected);
}

// ---- Delivery ----

void DailyPass::AddPass(const Pack& pack) {
    if (!pack.IsSubscription())
        ReportFault("Trying to init a Daily Pass with a PremiumCurrencyDef that isn't a subscription.");
    std::optional<DailyPass>& own = Instance();
    if (!own || own->DaysLeftToCollect < 1) {
        Static<Own>() = {.pass = DailyPass(pack)};
        return;
    }
    own->DaysLeftToCollect += pack.SubscriptionDays;
    own->TotalDaysStartedWith += pack.SubscriptionDays;
    own->EndTime = own->EndTime.AddDays(pack.SubscriptionDays);
}
void DailyPass::NewDailyPassPurchased(const Pack& pack) {
    AddPass(pack);
    ShowDailyGemsCollectedDialogAndTryGiveGems();
}
void DailyPass::NewDailyPassPurchasedAdv(const Pack& pack) {
    MonthCardMgr::Ins().NewMonthCardPurchased(pack);
}
bool DailyPass::GiveDailyGemPackFromServer(const Pack* pack) {
    if (!pack) {
        ReportFault("月卡奖励定义为空");
        return false;
    }
    AddPass(*pack);
    Instance()->TryGiveTodaysGems();
    return true;
}

// ---- Its gifts ----

std::string DailyPass::GetTodayForCollected() {
    return ZoServices::GetTimerService().UtcNow().Text("yyyy-MM-dd");
}
bool DailyPass::CollectedToday() const {
    if (IsServerPass) return collected.Contains(GetTodayForCollected());
    return DaysCollected != 0 && GlobalHelpers::IsToday(LastCollectedTime);
}

bool DailyPass::TryGiveTodaysGems() {
    if (!HasGemsToCollectToday()) return false;
    AudioManager::Play("SFX_CollectDailyGems");
    Currencies::Credit(CurrencyID::Premium, GemsPerDay, EnumEconEarnType::DAILY);
    if (IsServerPass) collected.Add(GetTodayForCollected());
    ++DaysCollected;
    --DaysLeftToCollect;
    LastCollectedTime = LastUpdatedTime = DateTime::UtcNow();
    LoggerManager::Logger().Info("领取每日月卡奖励->" + ToText(DaysLeftToCollect) + ": " + CindleID,
                                 LoggerManager::NetWorkEventID);
    return true;
}

void DailyPass::ShowDailyGemsCollectedDialogAndTryGiveGems() {
    if (!Instance()) return ToastMgr::Toast(ScriptLocalization::Script::NoMonCardTips());
    bool isGiven = Instance()->TryGiveTodaysGems();
    if (isGiven) ZoSaveLoad::SavePlayerData();
    PopupManager::Show(Make<DailyGemsDefinition>(isGiven));
}

namespace {
Task<> ThankForGems(Shared<ModalDialogDefinition> thanks, bool is30DayOffer) {
    co_await PopupManager::ShowAsync(thanks);
    const std::optional<DailyPass>& pass = DailyPass::Instance();
    if (is30DayOffer && pass && pass->DaysLeftToCollect > 0)
        DailyPass::ShowDailyGemsCollectedDialogAndTryGiveGems();
}
}  // namespace
void DailyPass::ShowGemsAwardedPopup(int gems, bool is30DayOffer) {
    const char* body = is30DayOffer ? "Script/GemCredit_Friends_Body" : "Script/GemCredit_Body";
    auto thanks = ModalGeneric1ButtonDefinition::Create(
        Format(Localization::Get("Script/GemCredit_Header"), gems), Format(Localization::Get(body), gems));
    ThankForGems(thanks, is30DayOffer).Forget();
}

/// Each full day without a visit, beyond the first, loses one day. Whatever the clock did in between, no more
/// days are lost than have passed since the pass began.
void DailyPass::UpdateMissedDays() {
    if (CreationTime > DateTime::UtcNow()) return;
    int gone = std::max(GlobalHelpers::DaysAgo(CreationTime), DaysCollected);
    int leastLeft = std::max(TotalDaysStartedWith - gone, 0);
    if (LastUpdatedTime > DateTime::UtcNow()) {  // the clock was ahead then, or is behind now
        DaysLeftToCollect = std::max(DaysLeftToCollect, leastLeft);
        LastUpdatedTime = DateTime::UtcNow();
    }
    int missed = std::min(GlobalHelpers::DaysAgo(LastUpdatedTime) - 1, DaysLeftToCollect - leastLeft);
    if (missed < 1) return;
    DaysLeftToCollect -= missed;
    LastUpdatedTime = DateTime::UtcNow();
}

// ---- Saving ----

void DailyPass::SavePart(SaveData_Shop& saved) {
    const std::optional<DailyPass>& own = Instance();
    saved.m_dailyPass = Static<Own>().lapsed;
    if (own && own->DaysLeftToCollect > 0)
        saved.m_dailyPass = {
            own->GemsPerDay,   own->TotalDaysStartedWith, own->DaysCollected,   own->DaysLeftToCollect,
            own->CreationTime, own->LastCollectedTime,    own->LastUpdatedTime, own->EndTime,
            own->CindleID};
}
void DailyPass::LoadPart(const SaveData_Shop& saved) {
    Static<Own>() = {};
    if (!saved.m_dailyPass) return;
    DailyPass& own = Instance().emplace();
    own.GemsPerDay = saved.m_dailyPass->GemsPerDay;
    own.TotalDaysStartedWith = saved.m_dailyPass->TotalDaysStartedWith;
    own.DaysCollected = saved.m_dailyPass->DaysCollected;
    own.DaysLeftToCollect = saved.m_dailyPass->DaysLeftToCollect;
    own.CreationTime = saved.m_dailyPass->CreationTime;
    own.LastCollectedTime = saved.m_dailyPass->LastCollectedTime;
    own.LastUpdatedTime = saved.m_dailyPass->LastUpdatedTime;
    own.EndTime = saved.m_dailyPass->EndTime;
    own.CindleID = saved.m_dailyPass->StoreProductId;
    own.UpdateMissedDays();
    if (own.DaysLeftToCollect > 0) return;
    Static<Own>() = {.lapsed = saved.m_dailyPass};
}

void DailyPass::AddConsoleCommands() {
    using Words = const std::vector<std::string>&;
    Console::AddCommand("DailyPass_Clear", [](Words) { Instance().reset(); });
    Console::AddCommand("DailyPass_SetDaysLeft", [](Words words) {
        if (Instance() && !words.empty()) Instance()->DaysLeftToCollect = TryParse<int>(words[0]).value_or(0);
    });
    Console::AddCommand("DailyPass_ClearToday", [](Words) {
        if (Instance() && !Instance()->HasGemsToCollectToday())
            Instance()->LastCollectedTime = DateTime::UtcNow().AddDays(-1);
    });
}
