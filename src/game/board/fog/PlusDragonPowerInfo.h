#pragma once
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_FogArea;

/// The view of a `HomeMapUnlock`: shows the land's three prices, of which the player pays one.
class PlusDragonPowerInfo : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void WatchVideo();
    void UnlockByResource();
    void UnlockByScore();
    void UnlockByPremium();
    static void Describe(Fields<PlusDragonPowerInfo>& fields);

private:
    void UpdateInfo();

    Ref<UiLabel> ResourceCost, ScoreCost, PremiumCose;                 // the amounts
    Ref<UiLabel> ResourceCostLabel, ScoreCostLabel, PremiumCoseLabel;  // before them
    Ref<UiSprite> ResourceSprite;
    Ref<Component_FogArea> _fogArea;
};
