#include "commerce/premium/PremiumLand.h"

#include "commerce/Billing.h"
#include "commerce/PremiumCurrencyPackDefinition.h"
#include "core/app/GlobalDefine.h"
#include "data/FCConsts.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "text/Terms.h"

namespace Texts = ScriptLocalization::Script;

namespace {
struct LandOffer : ModalDialogDefinition {
    LandOffer(int land, bool isGoalComplete)
        : ModalDialogDefinition("PremiumLandPanel"), land(land), isGoalComplete(isGoalComplete) {}
    const int land;
    const bool isGoalComplete;
};

void SendFunnelEvent(int land, const char* type) {
    std::string store =
        land == 1 ? FCConsts::STORE_TYPE__PREMIUM_LAND : "premium_land_" + std::to_string(land);
    ZoAnalyticsHelper::SendStoreFunnelIAPEvent(store, type,
                                               PremiumCurrencyPackDefinition::GetPremiumLand(land), "camp");
}
}  // namespace

void Component_NGUI_PremiumLand::Describe(Fields<Component_NGUI_PremiumLand>& fields) {
    using T = Component_NGUI_PremiumLand;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::PurchaseButton>()
        .Require<&T::PriceText>()
        .Require<&T::PremiumLandDescription>()
        .Require<&T::DiscountPercentageLabel>()
        .Require<&T::LandPreview2d>();
}

void Component_NGUI_PremiumLand::ShowForPremiumLandId(int land, bool isGoalComplete) {
    if (land < 1) return LogError("Premium land Id unknown: " + std::to_string(land));
    auto pack = PremiumCurrencyPackDefinition::GetPremiumLand(land);
    if (!pack) return LogError("找不到对应岛屿的内购信息" + std::to_string(land));
    auto offer = Make<LandOffer>(land, isGoalComplete);
    offer->ConfirmCallback = {offer.Get(), [=] { pack->TryMakePurchaseNotFromShop(); }};
    PopupManager::Show(offer);
}

void Component_NGUI_PremiumLand::OnTap(int land, bool isGoalComplete) {
    ShowForPremiumLandId(land, isGoalComplete);
    if (!isGoalComplete) return;
    SendFunnelEvent(land, FCConsts::STORE_FUNNEL_EVENT_TYPE__ITEM_CLICKED);
    SendFunnelEvent(land, FCConsts::STORE_FUNNEL_EVENT_TYPE__STORE_OPEN);
}
void Component_NGUI_PremiumLand::ReportGoal(int land) {
    if (land <= 3) SendFunnelEvent(land, FCConsts::STORE_FUNNEL_EVENT_TYPE__ACHIEVE);
}

void Component_NGUI_PremiumLand::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    auto offer = definition.As<LandOffer>();
    const auto& lands = GlobalDefine::Get().LandInfo;
    size_t index = size_t(offer->land - 1);
    GlobalDefine::PremiumLand info = index < lands.size() ? lands[index] : GlobalDefine::PremiumLand();
    const std::string& product = PremiumCurrencyPackDefinition::GetPremiumLand(offer->land)->CindleID;
    SetText(PriceText, Billing::LocalizedCost(product));
    SetText(PremiumLandDescription, Format(offer->isGoalComplete ? Texts::PremiumLand_Description()
                                                                 : Texts::PremiumLand_Description_Locked(),
                                           info.number));
    SetText(DiscountPercentageLabel, "-" + std::to_string(info.discount) + "%");
    Show(DiscountPercentageLabel->GetNode()->Parent(), !Billing::IsFree(product));
    SetSprite(LandPreview2d, info.picture);
    PurchaseButton->SetUsable(offer->isGoalComplete);
}
