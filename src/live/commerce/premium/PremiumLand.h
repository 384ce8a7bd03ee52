#pragma once
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// Shows what a land for sale looks like, and costs. It can be bought once the camp has enough dragon power.
class Component_NGUI_PremiumLand : public Component_NGUI_ModalDialog_ThreeButton {
public:
    static void ShowForPremiumLandId(int land, bool isGoalComplete);
    /// The same for a tap on the fog over that land, which is reported.
    static void OnTap(int land, bool isGoalComplete);
    /// Reports that the camp is strong enough for it.
    static void ReportGoal(int land);

    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_PremiumLand>& fields);

private:
    Ref<UiButton> PurchaseButton;
    Ref<UiLabel> PriceText, PremiumLandDescription, DiscountPercentageLabel;
    Ref<UiSprite> LandPreview2d;
};
