#pragma once
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "loot/CurrencyID.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_FogArea;

/// One of the prices of which land has several, on a button. Those without a currency are the level's points.
struct LandPrice {
    static bool IsEnough(CurrencyID currency, int price);
    static void TellTooDear();
    static void Show(const Ref<UiLabel>& amount, CurrencyID currency, int price);
    /// The question before it is paid, if the player has so much.
    static void AskToPay(CurrencyID currency, int price, const char* nameTerm, Callback<void()> onYes);
};

/// The view of a `HomeMapUnlock`: the land's three prices, one of which is enough.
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
