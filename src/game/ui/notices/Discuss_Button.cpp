#include "ui/notices/Discuss_Button.h"

#include "core/app/Deployment.h"
#include "engine/platform/Device.h"
#include "engine/ui/Ui.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "server/client/GameServer.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

void Discuss_Button::Describe(Fields<Discuss_Button>& fields) {
    fields.Add<&Discuss_Button::ButtonContainerObj>().Handler<&Discuss_Button::Pressed>();
}
void Discuss_Button::Start() {
    Show(ButtonContainerObj, false);
}
void Discuss_Button::Pressed() {
    ZoAnalyticsHelper::SendUIEvent("HUD", "Discuss");
    auto question = ModalGeneric2ButtonDefinition::Create(
        Texts::Dialog_DiscussConfirm_Title(), Texts::Dialog_DiscussConfirm_Body(), Texts::Button_Discuss());
    question->DeclineButtonLabel = Texts::Button_Cancel();
    question->FocalObject = "Icon_SpeechWithDragon";
    question->ConfirmCallback =
        +[] { Device::OpenAddress(GameServer::AddressOf(Deployment::Get().discussionPage)); };
    PopupManager::Show(question);
}
