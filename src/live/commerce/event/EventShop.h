#pragma once
#include "commerce/gold/GoldShopPage.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiToggle;

/// Which of an event shop's goods are on its page: those for event points, for coins, gems and stone, or
/// for silver and copper.
class GoldShopFilter : public Component {
public:
    bool Filter(const GoldShopDefinition& goods) const;
    static void Describe(Fields<GoldShopFilter>& fields);

private:
    bool EventItem = false, GoldItem = false, BonusItem = false;
};

/// Its goods.
class Component_EventShopScrollView : public Component_GoldShopScrollView {
public:
    std::vector<FrameData> QueryData() const override;
};

/// The shop of the current event, with the player's balances.
class Component_NGUI_EventShop : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void Update() override;
    void OnToggle(bool isOn);
    static void Describe(Fields<Component_NGUI_EventShop>& fields);

private:
    struct Page {
        Ref<UiToggle> toggle;
        Ref<Component_EventShopScrollView> goods;
        static void Describe(Fields<Page>& fields);
    };
    /// Pages without goods get no tab, and neither does a single page.
    void OfferPages();

    Shared<ModalDialogDefinition> m_visit;  // reused, so that it looks the same after a question
    Ref<UiLabel> EventCurrency, m_timeLeft;
    Ref<UiSprite> m_eventIcon;
    std::vector<Page> m_pages;
    Ref<Node> m_tabs;
};
