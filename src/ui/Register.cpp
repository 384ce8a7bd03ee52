#include "ui/Register.h"
#include "ui/Component_MatchIndicator.h"

#include "engine/platform/Device.h"
#include "engine/script/Console.h"
#include "engine/templates/SceneLoader.h"
#include "engine/text/Numbers.h"
#include "ui/Component_FollowUITarget.h"
#include "ui/Component_StaysInView.h"
#include "ui/GUI_InWorld.h"
#include "ui/HudDrawer.h"
#include "ui/InLevel_UIEventHandler.h"
#include "ui/LevelCurtain.h"
#include "ui/NotchSupport.h"
#include "ui/ScoreBackdrop.h"
#include "ui/SupportPanel.h"
#include "ui/Ticket.h"
#include "ui/ToastMgr.h"
#include "ui/UIPanelManager.h"
#include "ui/popups/Component_NGUI_CloseWithExternalTap.h"
#include "ui/popups/Component_NGUI_GoalProgressPopup.h"
#include "ui/popups/Component_NGUI_IsModal.h"
#include "ui/popups/Component_NGUI_UITransition.h"
#include "ui/popups/Component_PopupBtn.h"
#include "ui/popups/LoadingPanel.h"
#include "ui/popups/ModalDialogPlain.h"
#include "ui/popups/PopupManager.h"

void RegisterGameUi() {
    RegisterComponent<UIPanelManager>();
    RegisterComponent<PopupManager>();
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
    RegisterComponent<Ticket>();
    RegisterComponent<GUI_InWorld>();
    RegisterComponent<InLevel_UIEventHandler>();
    RegisterComponent<Component_FollowUITarget>();
    RegisterComponent<Component_StaysInView>();
    RegisterComponent<LevelCurtain>();
    RegisterComponent<HudDrawer>();
    RegisterComponent<NotchSupport>();
    RegisterComponent<Component_MatchIndicator>();
    RegisterComponent<ScoreBackdrop>();
    Console::AddValue("popup", [] {
        bool isOpen =
            PopupManager::GetCurrentTransition() && PopupManager::GetCurrentTransition()->IsShowing();
        return isOpen ? PopupManager::GetCurrentDefinition()->PrefabName : std::string("none");
    });
    Console::AddCommand("toast", [](const std::vector<std::string>& words) { ToastMgr::Toast(words.at(0)); });
    // notch LEFT RIGHT: pixels that the screen's edges lose.
    Console::AddCommand("notch", [](const std::vector<std::string>& words) {
        Device::SetNotch(TryParse<float>(words.at(0)).value_or(0), TryParse<float>(words.at(1)).value_or(0));
        ToastMgr::Instance()->DimensionsChanged();
    });
    Console::AddCommand("loading", [](const std::vector<std::string>& words) {
        words.empty() ? PopupManager::HideLoadingPanel() : PopupManager::ShowLoadingPanel(words[0]);
    });
    // popup TEMPLATE [HEADER BODY [OBJECT]]: over the present one; plain dialogs have texts.
    Console::AddCommand("popup", [](const std::vector<std::string>& words) {
        if (words.size() == 1) return PopupManager::Show(words[0]);
        auto dialog = Make<ModalDialogDefinition_FocusObj>(words.at(1), words.at(2), words[0]);
        if (words.size() > 3) dialog->FocalObject = words[3];
        dialog->ShowRaysForFocalObject = true;
        PopupManager::Show(dialog);
    });
}
