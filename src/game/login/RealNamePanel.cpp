#include "login/RealNamePanel.h"

#include "engine/text/Localization.h"
#include "platform/sdk/IHalyardCombine.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

void RealNamePanel::Describe(Fields<RealNamePanel>& fields) {
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&RealNamePanel::Name>().Require<&RealNamePanel::Number>();
    fields.Handler<&RealNamePanel::Event_OkayPressed>();
}

void RealNamePanel::Event_OkayPressed() {
    if (IsClosing()) return;
    if (HalyardBridge::Instance().ConfirmRealName(Name->Value(), Number->Value()))
        return ConfirmButtonPressed();
    // It covers the panel, which then comes back unchanged.
    std::string okay = Localization::Get("BanHao/7");
    auto tip = Make<ModalGeneric2ButtonDefinition>(Localization::Get("BanHao/9"),
                                                   Localization::Get("BanHao/1"), okay, "BanHao_Tips");
    tip->DeclineButtonLabel = okay;
    PopupManager::Show(tip, PopupAdditionMode::STACK);
}
