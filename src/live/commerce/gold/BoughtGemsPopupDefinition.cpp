#include "commerce/gold/BoughtGemsPopupDefinition.h"

#include "commerce/PremiumCurrencyPackDefinition.h"
#include "commerce/gold/CurrencyAmounts.h"
#include "core/app/Faults.h"
#include "core/objects/Globals.h"
#include "engine/core/Log.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "foundation/logging/LoggerManager.h"
#include "objects/PrefabDB.h"
#include "reports/ZoAnalyticsHelper.h"
#include "ui/ModalDialogPlain.h"

using Definition = BoughtGemsPopupDefinition;
using Dialog = Component_NGUI_ModalBoughtGems;

Shared<Definition> Definition::Ask(Pack pack, std::string body) {
    auto question = Make<Definition>("BuyConfirm", pack);
    question->Body = body.empty() ? pack->NameInQuestion() : std::move(body);
    question->FirstDouble = pack->BringsTwiceTheGems();
    if (pack->IconPrefab.empty() || !PrefabDB::GetSpriteFromSpriteReference(pack->IconPrefab))
        LogError("找不到该内购商品的 预制体信息");
    return question;
}
Shared<Definition> Definition::Tell(Pack pack, bool firstDouble) {
    auto notice = Make<Definition>(
        pack->IsGearPack() ? "ModalDialogBoughtGears" + pack->GearKind() : "ModalDialogBoughtGems", pack);
    notice->FirstDouble = firstDouble;
    notice->ObscureScreen = false;
    return notice;
}

void Dialog::Describe(Fields<Component_NGUI_ModalBoughtGems>& fields) {
    using T = Dialog;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::BodyText>().Require("Amounts", &T::m_amounts);
    fields.Require<&T::IconContainer>().Add("Price", &T::m_price);
    fields.Add<&T::WidgetToCreateParticlesOver>();
    fields.Handler<&T::Event_Hide>();
}

void Dialog::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto bought = definition.As<Definition>();
    if (!bought || !bought->Defintion)
        return ReportFault("BoughtGemsPopupDefinition was invoked with invalid definition: ");
    const PremiumCurrencyPackDefinition& pack = *bought->Defintion;
    LoggerManager::Logger().Debug("premium pack definition icon prefab : " + pack.IconPrefab);
    SetText(BodyText, bought->Body.empty() ? pack.Name() : bought->Body);
    SetText(m_price, pack.LocalizedCost);
    IconContainer->ShowObject(pack.IconPrefab, true);
    m_amounts->Show(CurrencyAmount::Of(pack, bought->FirstDouble));
}

void Dialog::Start() {
    auto bought = m_definition.As<Definition>();
    if (!WidgetToCreateParticlesOver || !bought || !bought->Defintion) return;
    const std::string& particles = bought->Defintion->ParticlesOnGotGemsDialog;
    if (particles.empty()) return LogError("没有设置:ParticlesOnGotGemsDialog");
    Globals::CreateParticlesOverUI(particles, WidgetToCreateParticlesOver, GetNode());
}

void Dialog::Event_Hide() {
    ZoAnalyticsHelper::SendUIEvent("BoughtGems", "Hide");
    CloseButtonPressed();
}
