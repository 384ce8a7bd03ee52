#include "objects/behaviours/Modal_ProgressionDupeOffer.h"

#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiProgressBar.h"
#include "engine/ui/UiSprite.h"
#include "foundation/ITimerService.h"
#include "loot/Currencies.h"
#include "objects/PrefabDB.h"
#include "objects/behaviours/ProgressionDupe.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/engine/ZoSaveLoad.h"
#include "services/AnalyticsTypes.h"
#include "text/ScriptLocalization.h"
#include "text/TimeSpans.h"

using Dupes = ZoProgressionDupeController;
using View = Modal_ProgressionDupeOffer;

namespace {
struct DupeOfferDefinition : ModalDialogDefinition {
    explicit DupeOfferDefinition(Ref<DrawnObject> glassCase)
        : ModalDialogDefinition("ModalProgressionDupeOffer"), Case(glassCase) {}
    Ref<DrawnObject> Case;
};

Ptr<MatchObjectDefinition> KindIn(const Ref<DrawnObject>& glassCase) {
    return MatchObjectDefinition::Find(Dupes::GetLoot(*glassCase));
}
Shared<TimerData> TimerOf(const Ref<DrawnObject>& glassCase) {
    return ZoServices::GetTimerService().GetTimer(Dupes::GetDupeId(*glassCase));
}
}  // namespace

void View::Show(Ref<DrawnObject> glassCase) {
    if (KindIn(glassCase)) PopupManager::Show(Make<DupeOfferDefinition>(glassCase));
}

void View::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    glassCase = definition.As<DupeOfferDefinition>()->Case;
    if (!glassCase) return;
    const MatchObjectDefinition& kind = *KindIn(glassCase);
    drawnObjectIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(kind.PrefabName));
    SetText(purchaseButtonLabel, std::to_string(kind.GetDupeCostGems(Game::InAnEventArea())));
    SetText(itemName, kind.HasVisibleLevel()
                          ? kind.Name() + " " + kind.GetVisibleLevelTextShortParenthetical()
                          : kind.Name());
    SetText(description,
            Format(ScriptLocalization::Script::ProgressionDupe_TimerLabel(), kind.Name(), "\n\n"));
}

/// Closes when the offer ends.
void View::Update() {
    if (!m_definition) return;
    Shared<TimerData> left = glassCase ? TimerOf(glassCase) : nullptr;
    if (!left || left->Status == EnumTimerStatus::EXPIRED) return CloseButtonPressed();
    SetText(timer, TimeSpans::FormatToTheSecond(left->RemainingTime));
    SetValue(slider, left->Duration > 0 ? float(left->RemainingTime / left->Duration) : 0);
}

void View::OnPurchase() {
    Ref<DrawnObject> bought = std::exchange(glassCase, nullptr);  // a second tap must not buy another one
    CloseButtonPressed();
    if (!bought || bought->IsDying()) return;
    Ptr<MatchObjectDefinition> kind = KindIn(bought);
    int cost = kind->GetDupeCostGems(Game::InAnEventArea());
    if (!Currencies::CanAfford(CurrencyID::Premium, cost)) return Currencies::ShowNotEnoughPremiumCurrency();
    Shared<TimerData> left = TimerOf(bought);
    Currencies::Charge(CurrencyID::Premium, cost, EnumEconSpendType::DUPLICATE, {.definition = kind});
    ZoAnalyticsHelper::SendProgressionDupeEvent("purchase", kind, 0, left ? left->RemainingTime : -1, cost);
    Dupes::Purchased(bought);
    ZoSaveLoad::SavePlayerData();
}

void View::Describe(Fields<Modal_ProgressionDupeOffer>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&View::drawnObjectIcon>().Require<&View::itemName>();
    fields.Require<&View::description>().Require<&View::timer>();
    fields.Require<&View::purchaseButtonLabel>().Require<&View::slider>();
    fields.Handler<&View::OnPurchase>();
}
