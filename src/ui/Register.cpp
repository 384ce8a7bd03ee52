#include "ui/Register.h"

#include "engine/script/Console.h"
#include "ui/SupportPanel.h"
#include "ui/ToastMgr.h"
#include "ui/UIPanelManager.h"
#include "ui/popups/Component_NGUI_CloseWithExternalTap.h"
#include "ui/popups/Component_NGUI_IsModal.h"
#include "ui/popups/Component_NGUI_UITransition.h"
#include "ui/popups/LoadingPanel.h"
#include "ui/popups/ModalDialogThreeButton.h"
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
    RegisterComponent<ToastMgr>();
    RegisterComponent<PoolItem>();
    RegisterComponent<SupportPanel>();
    Console::AddValue("popup", [] {
        bool isOpen =
            PopupManager::GetCurrentTransition() && PopupManager::GetCurrentTransition()->IsShowing();
        return isOpen ? PopupManager::GetCurrentDefinition()->PrefabName : std::string("none");
    });
    Console::AddCommand("toast", [](const std::vector<std::string>& words) { ToastMgr::Toast(words.at(0)); });
    // popup TEMPLATE [HEADER BODY]: over the present one; plain dialogs have texts.
    Console::AddCommand("popup", [](const std::vector<std::string>& words) {
        if (words.size() == 1)
            PopupManager::Show(words[0]);
        else if (words.at(0) == "UniversalWin")
            PopupManager::Show(ModalDialogDefinition_FocusObj::Create(words.at(1), words.at(2)));
        else if (words[0] == "ModalDialogGeneric2Button")
            PopupManager::Show(ModalGeneric2ButtonDefinition::Create(words.at(1), words.at(2)));
        else
            PopupManager::Show(Make<ModalGeneric1ButtonDefinition>(words.at(1), words.at(2), words[0]));
    });
}
