#include "commerce/gold/MonthCardTips.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/CurrencyAmounts.h"
#include "commerce/gold/MonthCardMgr.h"
#include "core/services/ZoServices.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "foundation/ITimerService.h"
#include "loot/Currencies.h"
#include "text/TimeSpans.h"

using Dialog = Component_NGUI_MonthCardTips;

void Dialog::Card::Describe(Fields<Card>& fields) {
    fields.Add("Node", &Card::node).Add<&Card::Title>().Add<&Card::Collected>();
    fields.Add<&Card::Missed>().Add<&Card::Left>();
}
void Dialog::Describe(Fields<Component_NGUI_MonthCardTips>& fields) {
    using T = Dialog;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::MonthCardInfos>().Require("Amounts", &T::m_amounts);
    fields.Add<&T::DaysLeft>().Add<&T::SeeYouTommorw>();
    fields.Add<&T::AlreadyCollected>();
}

void Dialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    ShowCards();
    Collect().Forget();
}
Task<> Dialog::Collect() {
    Ref<Dialog> self = this;
    co_await MonthCardMgr::Ins().Collect();
    if (self) ShowCards();
}

/// Counts down to the next gifts, which may arrive while the player is watching.
void Dialog::Update() {
    bool isWaiting = m_hasDaysLeft && !MonthCardMgr::Ins().HasGemsToCollectToday();
    Show(DaysLeft, isWaiting);
    Show(SeeYouTommorw, isWaiting);
    DateTime now = ZoServices::GetTimerService().UtcNow();
    SetText(DaysLeft, TimeSpans::Format(now.Date().AddDays(1).SecondsSince(now)));
}

void Dialog::ShowCards() {
    int gems = 0, silver = 0;
    m_hasDaysLeft = false;
    for (size_t i = 0; i < MonthCardInfos.size() && i < std::size(MonthCardMgr::mcIds); ++i) {
        const DailyPass* card = MonthCardMgr::Ins().Find(MonthCardMgr::mcIds[i]);
        auto product = PremiumCurrencyPackDefinition::Find(MonthCardMgr::mcIds[i]);
        const Card& row = MonthCardInfos[i];
        Show(row.node, card && product);
        if (!card || !product) continue;
        gems += product->DailyRewards[0];
        silver += product->DailyRewards[1];
        SetText(row.Title, product->Name());
        SetText(row.Collected, std::to_string(card->DaysCollected));
        SetText(row.Missed, std::to_string(card->DaysMissed()));
        SetText(row.Left, std::to_string(card->DaysLeftToCollect));
        m_hasDaysLeft |= card->DaysLeftToCollect > 0;
    }
    m_amounts->Show({{CurrencyID::Premium, gems},
                     {CurrencyID::Sliver, silver},
                     {CurrencyID::Energy, Currencies::GetCurrencyCap(CurrencyID::Energy), true}});
    Show(AlreadyCollected, !m_hasDaysLeft);
    Update();
}
