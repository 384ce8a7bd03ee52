#pragma once
#include "commerce/gold/GoldShopPage.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class UiToggle;

/// Which goods of an event's shop lie on its page: those for the event's points, those for coins, gems and
/// stone, those for silver and copper.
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

/// The shop of the present event, with what the player has to spend there.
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
    /// A page without goods has no tab, and a single one needs none.
    void OfferPages();

    Shared<ModalDialogDefinition> m_visit;  // it comes back from below questions as it was
    Ref<UiLabel> EventCurrency, m_timeLeft;
    Ref<UiSprite> m_eventIcon;
    std::vector<Page> m_pages;
    Ref<Node> m_tabs;
};
