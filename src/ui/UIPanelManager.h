#pragma once
#include "foundation/Singleton.h"

/// The layers of a scene's interface, from back to front. Screens are made below them.
class UIPanelManager : public Singleton<UIPanelManager> {
public:
    Ref<Node> HUDPanel, ObjectInfoBarPanel, ShopPanel, TomeTipPanel, PremiumPanel, ModalPanel;

    static void Describe(Fields<UIPanelManager>& fields) {
        fields.Require("HUDPanel", &UIPanelManager::HUDPanel)
            .Require("ModalPanel", &UIPanelManager::ModalPanel);
        fields.Add("ObjectInfoBarPanel", &UIPanelManager::ObjectInfoBarPanel)
            .Add("ShopPanel", &UIPanelManager::ShopPanel);
        fields.Add("TomeTipPanel", &UIPanelManager::TomeTipPanel)
            .Add("PremiumPanel", &UIPanelManager::PremiumPanel);
    }
};
