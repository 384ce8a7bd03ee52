#include "commerce/premium/PremiumLand.h"
#include "ui/InLevel_UIEventHandler.h"

void InLevel_UIEventHandler::ShowPremiumLand2TimedOffer(bool isGoalComplete) {
    Component_NGUI_PremiumLand::ShowForPremiumLandId(2, isGoalComplete);
}
