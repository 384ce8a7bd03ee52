#include "commerce/gold/DailyPassConfirm.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/CurrencyAmounts.h"
#include "core/game/Game.h"
#include "data/FCConsts.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/ScriptLocalization.h"
#include "ui/ModalDialogPlain.h"

using Dialog = Component_NGUI_ModalDailyPassConfirm;
using Pack = PremiumCurrencyPackDefinition;

namespace {
struct Question : ModalDialogDefinition {
    explicit Question(Ptr<Pack> product) : ModalDialogDefinition("ModalDailyPassConfirm"), pack(product) {}
    Ptr<Pack> pack;
};

Task<> Ask(Ptr<Pack> pack) {
    if (co_await PopupManager::ShowAsync(Make<Question>(pack))) {
        ZoAnalyticsHelper::SendUIEvent("DailyPassConfirm", "Okay");
        co_return Billing::TryMakePurchase(pack->CindleID);
    }
    ZoAnalyticsHelper::SendUIEvent("DailyPassConfirm", "Cancel");
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent(FCConsts::STORE_TYPE__IAP,
                                               FCConsts::STORE_FUNNEL_EVENT_TYPE__CANCEL, pack,
                                               Game::InWorld() ? "map" : "in_game");
}
}  // namespace

void Dialog::ShowForSubscription(Ptr<Pack> pack) {
    Ask(pack).Forget();
}

void Dialog::Describe(Fields<Component_NGUI_ModalDailyPassConfirm>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&Dialog::BodyText>().Require<&Dialog::Title>();
    fields.Add("Price", &Dialog::m_price);
    fields.Require("Card", &Dialog::m_card).Require("Amounts", &Dialog::m_amounts);
}
void Dialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    const Pack& pack = *definition.As<Question>()->pack;
    const auto& daily = pack.DailyRewards;
    // Not every card adds room for chalices.
    std::string about =
        daily[2] > 0 ? ScriptLocalization::Script::MonthCardTips_17() : Localization::Get("Gold/Card_About");
    SetText(Title, pack.Name());
    SetText(BodyText, pack.IsMonthCard() ? Format(about, daily[0], daily[1], daily[2])
                                         : Format(about, pack.NumberOfGems, 0, 0));
    SetText(m_price, pack.LocalizedCost);
    m_card->ShowObject(pack.IconPrefab, true);
    m_amounts->Show(CurrencyAmount::Of(pack));
}
