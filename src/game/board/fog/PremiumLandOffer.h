#pragma once
#include "popups/ModalDialogDefinition.h"

/// The offer of a land that is sold for money; `Component_NGUI_PremiumLand` shows it.
class PremiumLandOffer : public ModalDialogDefinition {
public:
    PremiumLandOffer(int land, bool isGoalComplete)
        : ModalDialogDefinition("PremiumLandPanel"), Land(land), IsGoalComplete(isGoalComplete) {}

    const int Land;             // from 1
    const bool IsGoalComplete;  // otherwise it can't be bought yet
    bool IsReported = false;    // whether analytics knows of the tap that opened it
};
