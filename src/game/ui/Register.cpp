#include "ui/Register.h"

#include "core/game/Game.h"
#include "core/game/SavedParts.h"
#include "engine/core/Errors.h"
#include "engine/core/Frame.h"
#include "engine/platform/Device.h"
#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Numbers.h"
#include "engine/ui/UiIntent.h"
#include "engine/ui/UiLabel.h"
#include "popups/CloseBox.h"
#include "popups/Component_NGUI_GenericPopup.h"
#include "popups/Component_NGUI_ModalReportOkay.h"
#include "popups/Component_NGUI_UITransition.h"
#include "popups/Component_PopupBtn.h"
#include "popups/HangingTags.h"
#include "popups/LoadingPanel.h"
#include "popups/ModalDialogCounter.h"
#include "popups/PopupManager.h"
#include "popups/ToastMgr.h"
#include "popups/UIPanelManager.h"
#include "save/records/SettingsRecord.h"
#include "save/store/PlayersNotes.h"
#include "ui/BouncingArrow.h"
#include "ui/Component_FollowUITarget.h"
#include "ui/Component_MatchIndicator.h"
#include "ui/Component_NGUILongClick.h"
#include "ui/Component_NGUI_AutoCenterChild.h"
#include "ui/Component_NGUI_CloseWithExternalTap.h"
#include "ui/Component_NGUI_GoalProgressPopup.h"
#include "ui/Component_NGUI_IsModal.h"
#include "ui/Component_PageController.h"
#include "ui/Component_StaysInView.h"
#include "ui/Component_VictoryPopup.h"
#include "ui/GUI_InWorld.h"
#include "ui/GoalInfoPanel.h"
#include "ui/HUD_HelpshiftMailPip.h"
#include "ui/HudDrawer.h"
#include "ui/HudPile.h"
#include "ui/HudSwitches.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/LevelCurtain.h"
#include "ui/LevelExit.h"
#include "ui/ModalDialogPlain.h"
#include "ui/NGUITabletSupport.h"
#include "ui/NotchSupport.h"
#include "ui/ScoreBackdrop.h"
#include "ui/SupportPanel.h"
#include "ui/TabletSupport.h"
#include "ui/Ticket.h"
#include "ui/ToggleDisabledToast.h"
#include "ui/UIAdapter.h"
#include "ui/VictoryScreen.h"
#include "ui/notices/Announcements.h"
#include "ui/notices/Discuss_Button.h"
#include "ui/notices/Modal_Hype.h"
#include "ui/notices/NewVersion.h"
#include "ui/notices/NoticeHelper.h"
#include "ui/settings/Component_RamOptimization.h"
#include "ui/settings/Modal_LanguageSelector.h"
#include "ui/settings/Modal_Settings.h"
#include "ui/settings/PlayerOption.h"

void RegisterGameUi() {
    RegisterComponent<UIPanelManager>();
    RegisterComponent<BouncingArrow>();
    RegisterComponent<NGUITabletSupport>();
    RegisterComponent<ApplyScreenSize>();
    RegisterComponent<HUD_HelpshiftMailPip>();
    RegisterComponent<PopupManager>();
    Scenes::BeforeFirst([] { UiIntent::SetSecondsToSee(PopupManager::k_secondsOfADoubleTap); });
    RegisterComponent<Announcements>();
    Announcements::Add(AnnouncementID::News, &NoticeHelper::TakeDue);
    Announcements::Add(AnnouncementID::Chosen, &Modal_Hype::TakeDue);
    Announcements::Add(AnnouncementID::NewVersion, &NewVersion::TakeDue);
    RegisterComponent<CloseBox>();
    AddToFrame(FrameStep::InterfaceEvents, [] {
        if (Game::AndroidBackButtonOrESCPressed()) CloseBox::HearBackKey();
    });
    RegisterComponent<LoadingPanel>();
    RegisterComponent<Component_NGUI_UITransition>();
    RegisterComponent<Component_NGUI_IsModal>();
    RegisterComponent<Component_NGUI_CloseWithExternalTap>();
    RegisterComponent<BlockingPanel>();
    RegisterComponent<FocalObjectView>();
    RegisterComponent<Component_NGUI_ModalDialog1ButtonPlain>();
    RegisterComponent<Component_NGUI_ModalDialog2ButtonPlain>();
    RegisterComponent<Component_NGUI_ModalDialog_ThreeButton>();
    RegisterComponent<Component_NGUI_ModalDialog_ThreeButton_Obj>();
    RegisterComponent<Component_PopupBtn>();
    RegisterComponent<Component_NGUI_GoalProgressPopup>();
    RegisterComponent<ToastMgr>();
    RegisterComponent<PoolItem>();
    RegisterComponent<SupportPanel>();
    RegisterComponent<LanguageSelectorItem>();
    RegisterComponent<Modal_LanguageSelector>();
    RegisterComponent<Ticket>();
    RegisterComponent<GUI_InWorld>();
    RegisterComponent<InLevel_UIEventHandler>();
    RegisterComponent<Component_FollowUITarget>();
    RegisterComponent<Component_StaysInView>();
    RegisterComponent<Component_KeepsOffFrame>();
    RegisterComponent<LevelCurtain>();
    RegisterComponent<HangingTag>();
    RegisterComponent<DropsIn>();
    RegisterComponent<CoversTags>();
    RegisterComponent<KeepsBelowTags>();
    RegisterComponent<HudDrawer>();
    RegisterComponent<HudPile>();
    RegisterComponent<GoalInfoPanel>();
    RegisterComponent<Component_ToWinTag>();
    RegisterComponent<Component_ToWinStar>();
    RegisterComponent<Component_VictoryPopup>();
    RegisterComponent<NotchSupport>();
    RegisterComponent<TabletSupport>();
    RegisterComponent<Component_MatchIndicator>();
    RegisterComponent<ScoreBackdrop>();
    RegisterComponent<VictoryScreen>();
    RegisterComponent<Component_PageController>();
    RegisterComponent<ToggleDisabledToast>();
    RegisterComponent<Component_NGUI_Button_ScrollLock>();
    RegisterComponent<Component_NGUI_HiddenHomeUI>();
    RegisterComponent<ComponentNGUIButtonCameraFreeView>();
    RegisterComponent<Component_NGUI_AutoCenterChild>();
    RegisterComponent<NoticeInit>();
    RegisterComponent<Discuss_Button>();
    RegisterComponent<UIAdapter>();
    RegisterComponent<Component_NGUILongClick>();
    RegisterComponent<ModalDialogCounter>();
    RegisterComponent<Component_NGUI_ModalReportOkay>();
    RegisterComponent<Component_NGUI_GenericPopup>();
    RegisterComponent<Component_RamOptimization>();
    AddScreenOptions();
    RegisterComponent<CompleteLevelQuicklyButton>();
    RegisterComponent<Component_NGUI_ModalLevelOptions>();
    PlayersNotes::Add(LevelExit::k_confirmKey);
    RegisterComponent<Modal_ChallengeExit>();
    RegisterComponent<Modal_Settings>();
    RegisterComponent<Modal_Battery>();
    RegisterComponent<PlayerOptionSwitch>();
    SavedParts<SaveData_Settings>::Add(
        [](SaveData_Settings& saved) {
            saved.m_performanceVsBatteryRatio = Modal_Battery::S().IsHighPerformance;
        },
        [](const SaveData_Settings& saved) {
            Modal_Battery::TakeSaved(saved.m_performanceVsBatteryRatio >= 0.5f);
        });
    Console::AddValue("arrow", &BouncingArrow::Shown);
    Console::AddValue("headline", [] {
        if (Component_VictoryPopup::Exists() && Component_VictoryPopup::Instance()->IsShowing())
            return Component_VictoryPopup::Instance()->Title();
        return InLevel_UIEventHandler::IsBannerShown()
                   ? InLevel_UIEventHandler::Instance()->HeadlineGeneric_Label->Text()
                   : std::string("none");
    });
    Console::AddValue("popup", [] {
        bool isOpen =
            PopupManager::GetCurrentTransition() && PopupManager::GetCurrentTransition()->IsShowing();
        return isOpen ? PopupManager::GetCurrentDefinition()->PrefabName : std::string("none");
    });
    Console::AddValue("loading", [] { return std::string(FindComponent<LoadingPanel>() ? "on" : "none"); });
    // choose OPTION on|off: like on the settings screen.
    Console::AddCommand("choose", [](const std::vector<std::string>& words) {
        PlayerOption::Named(words.at(0)).set(words.at(1) == "on");
    });
    // chosen OPTION on|off: fails if it isn't.
    Console::AddCommand("chosen", [](const std::vector<std::string>& words) {
        if (PlayerOption::Named(words.at(0)).get() != (words.at(1) == "on"))
            throw RangeError(words[0] + " is not " + words[1]);
    });
    Console::AddCommand("toast", [](const std::vector<std::string>& words) { ToastMgr::Toast(words.at(0)); });
    // notch LEFT RIGHT: pixels lost at the screen's edges.
    Console::AddCommand("notch", [](const std::vector<std::string>& words) {
        Device::SetNotch(TryParse<float>(words.at(0)).value_or(0), TryParse<float>(words.at(1)).value_or(0));
        ToastMgr::Instance()->DimensionsChanged();
    });
    Console::AddCommand("loading", [](const std::vector<std::string>& words) {
        words.empty() ? PopupManager::HideLoadingPanel() : PopupManager::ShowLoadingPanel(words[0]);
    });
    // popup TEMPLATE [HEADER BODY [OBJECT]]: opens it over the current one; only plain dialogs have texts.
    Console::AddCommand("popup", [](const std::vector<std::string>& words) {
        if (words.size() == 1) return PopupManager::Show(words[0]);
        auto dialog = Make<ModalDialogDefinition_FocusObj>(words.at(1), words.at(2), words[0]);
        if (words.size() > 3) dialog->FocalObject = words[3];
        dialog->ShowRaysForFocalObject = true;
        PopupManager::Show(dialog);
    });
}
