#pragma once
#include "commerce/gold/GoldShopPage.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "ui/popups/Component_NGUI_ModalDialog_ThreeButton.h"

/// The shop of the present event, with what the player has to spend there.
class Component_NGUI_EventShop : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    static void Describe(Fields<Component_NGUI_EventShop>& fields);

private:
    Shared<ModalDialogDefinition> m_visit;  // it comes back from below questions as it was
    Ref<UiLabel> EventCurrency, m_timeLeft;
    Ref<UiSprite> m_eventIcon;
    Ref<Component_GoldShopScrollView> m_goods;
};

/// Its goods.
class Component_EventShopScrollView : public Component_GoldShopScrollView {
    std::vector<FrameData> QueryData() const override;
};
