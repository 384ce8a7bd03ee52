// The questions that the game can ask, and a switch that others listen to.
#include "core/app/SROptions.h"
#include "core/events/GameEvents.h"
#include "core/game/Game.h"
#include "core/game/GameSettings.h"
#include "core/services/ServiceLocator.h"
#include "core/services/ZoServices.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "engine/ui/UiToggle.h"
#include "platform/Component_NGUI_ModalRateApp.h"
#include "platform/PushNotificationService.h"
#include "popups/ModalGenericDefinition.h"
#include "save/store/PersistencyService.h"
#include "tests/game/ui/UiTesting.h"
#include "ui/notices/ZoNotifications.h"
#include "ui/settings/PlayerOption.h"

namespace {
struct Questions : GameScreen {
    void SetUp() override {
        GameScreen::SetUp();
        auto& services = ServiceLocator::Instance();
        services.ReplaceService(ServiceLocator::Of<IPersistencyService>(Make<PersistencyService>()));
        services.ReplaceService(ServiceLocator::Of<IPushNotification>(Make<PushNotificationService>()));
        Localization::Initialize();
    }
    /// Whether a note is open with the text of this term as its title.
    static bool IsOpen(const char* term) {
        Run();
        auto note = PopupManager::GetCurrentDefinition().As<ModalGeneric1ButtonDefinition>();
        return View() && note && note->HeaderText == Localization::Get(term);
    }
};
}  // namespace

TEST_F(Questions, AreAskedAfterWinsOnlyIfADeveloperWantsThem) {
    EXPECT_FALSE(Game::TryShowRatingDialog());
    Game::TryAskForNotificationPermission();
    Run();
    EXPECT_FALSE(View());

    SROptions::S().AskAfterWins = true;
    EXPECT_TRUE(Game::TryShowRatingDialog());
    EXPECT_TRUE(IsOpen("Script/Dialog_PreRate_Title"));
    Press("Yes");
    EXPECT_FALSE(Game::TryShowRatingDialog()) << "it is shown only once";

    const std::pair<const char*, const char*> answers[] = {
        {"No", "Script/Notifications_Ask_Denied_Header"},
        {"Yes", "Script/Notifications_Ask_Confirmed_Header"}};
    for (auto [button, thanks] : answers) {
        EXPECT_FALSE(ZoNotifications::isLocalNotificationsOn());
        Game::TryAskForNotificationPermission();
        EXPECT_TRUE(IsOpen("Script/Notifications_AskPermission_Header"));
        Press(button);
        EXPECT_TRUE(IsOpen(thanks));
        Press("Buttons/Plain");
    }
    EXPECT_TRUE(ZoNotifications::isLocalNotificationsOn());
    Game::TryAskForNotificationPermission();
    Run();
    EXPECT_FALSE(View());
}

TEST_F(Questions, OnlyPlayersWhoLikeTheGameAreSentToTheStore) {
    struct Case {
        const char* star;  // none is pressed if the name is empty
        bool staysOpen, isLedToStore;
    };
    for (Case each : {Case{nullptr, true, false}, {"Stars/2", false, false}, {"Stars/3", false, true}}) {
        SCOPED_TRACE(each.star ? each.star : "none");
        LogCapture log;
        Component_NGUI_ModalRateApp::ShowPopup();
        Run();
        if (each.star) Press(each.star);
        Press("Okay");
        EXPECT_EQ(log.Has("would open market://details"), each.isLedToStore) << log.Text();
        EXPECT_EQ(IsOpen("Script/Dialog_Rate_Success_Title"), !each.isLedToStore);
        if (View()) Press("Buttons/Plain");
        EXPECT_EQ(bool(View()), each.staysOpen);
        if (View()) Press("Close");
    }
}

TEST_F(Questions, NotificationsStayOffUntilTheDeviceAllowsThem) {
    struct Device : PushNotificationService {
        bool HasPermission() const override { return isAllowed; }
        bool isAllowed = false;
    };
    ZoServices::Init().Forget();
    Run(40);
    auto device = Make<Device>();
    ServiceLocator::Instance().ReplaceService(ServiceLocator::Of<IPushNotification>(device));
    PopupManager::Show("ModalSettings");
    Run(20);
    auto toggle = View()->Find("Game/Cells/Notices/Switch")->GetComponent<UiToggle>();
    toggle->OnUiClick();
    Run(1);
    EXPECT_FALSE(toggle->IsChosen());
    device->isAllowed = true;
    Run(1);
    EXPECT_TRUE(toggle->IsChosen());
}

TEST_F(Questions, ChangingTheFarmsConfirmationIsAnnounced) {
    static std::string heard;
    heard.clear();
    GameEvent_UIToggleSettingChanged::Listen(
        +[](UIToggleSettingEnum setting, bool isOn) { heard += EnumText(setting) + (isOn ? "+" : "-"); });
    const PlayerOption& option = PlayerOption::Named("FarmConfirm");
    option.set(true);
    option.set(false);
    EXPECT_EQ(heard, "WorkQuickCompleteConfirm+WorkQuickCompleteConfirm-");
}
