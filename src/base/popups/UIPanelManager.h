#pragma once
#include "foundation/Singleton.h"

/// The layers of a scene's interface, from back to front. Screens are created inside them.
class UIPanelManager : public Singleton<UIPanelManager> {
public:
    Ref<Node> HUDPanel, ObjectInfoBarPanel, ShopPanel, TomeTipPanel, PremiumPanel, ModalPanel;

    static void Describe(Fields<UIPanelManager>& fields) {
        fields.Require<&UIPanelManager::HUDPanel>().Require<&UIPanelManager::ModalPanel>();
        fields.Add<&UIPanelManager::ObjectInfoBarPanel>().Add<&UIPanelManager::ShopPanel>();
        fields.Add<&UIPanelManager::TomeTipPanel>().Add<&UIPanelManager::PremiumPanel>();
    }
};
