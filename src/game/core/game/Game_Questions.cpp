#include "core/app/SROptions.h"
#include "core/game/Game.h"
#include "engine/core/Static.h"
#include "engine/text/Localization.h"
#include "platform/NativeMgr.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "ui/notices/ZoNotifications.h"

namespace {
struct Asked {
    bool forRating = false;
};

std::string Text(const char* name) {
    return Localization::Get(std::string("Script/") + name);
}

void ThankForPermission() {
    auto thanks = ModalGeneric1ButtonDefinition::Create(Text("Notifications_Ask_Confirmed_Header"),
                                                        Text("Notifications_Ask_Confirmed_Body"));
    thanks->ConfirmButtonLabel = Text("Button_OkayExclaim");
    thanks->CloseCallback = &ZoNotifications::ToggleLocalNotifications;
    PopupManager::Show(thanks, PopupAdditionMode::STACK);
}
void AcceptRefusal() {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(Text("Notifications_Ask_Denied_Header"),
                                                             Text("Notifications_Ask_Denied_Body")),
                       PopupAdditionMode::STACK);
}
}  // namespace

bool Game::TryShowRatingDialog() {
    if (!SROptions::S().AskAfterWins || std::exchange(Static<Asked>().forRating, true)) return false;
    ShowSimpleAppRateFlowiOS();
    return true;
}

void Game::TryAskForNotificationPermission() {
    if (!SROptions::S().AskAfterWins || ZoNotifications::isLocalNotificationsOn()) return;
    auto question = ModalGeneric2ButtonDefinition::Create(Text("Notifications_AskPermission_Header"),
                                                          Text("Notifications_AskPermission_Body_1"),
                                                          Text("Notifications_AskPermission_ButtonYes"));
    question->DeclineButtonLabel = Text("Notifications_AskPermission_ButtonNo");
    question->ConfirmCallback = &ThankForPermission;
    question->CancelCallback = &AcceptRefusal;
    PopupManager::Show(question, PopupAdditionMode::STACK);
}

/// The answer isn't sent anywhere.
void Game::ShowSimpleAppRateFlowiOS() {
    if (NativeMgr::Ins().SupportsInsideAppReview()) return NativeMgr::Ins().RequestReview();
    auto question = ModalGeneric2ButtonDefinition::Create(
        Text("Dialog_PreRate_Title"), Text("Dialog_PreRate_Body"), Text("Dialog_PreRate_Lots") + " :)");
    question->DeclineButtonLabel = Text("Dialog_PreRate_Meh") + " :|";
    PopupManager::Show(question, PopupAdditionMode::STACK);
}
