#pragma once
#include <string>

#include "engine/core/Component.h"

class UiLabel;
class UiSprite;

/// The shop's tab for offers to individual players. It is empty: there are none.
struct Component_NGUI_CRMOfferMenu {
    static void TriggerMenu() {}
    static void HideMenu() {}
    static void Register();
};

/// A thing in such an offer.
class Component_NGUI_CRMOfferMenu_Item : public Component {
public:
    void SetInfo(const std::string& itemId, int count);
    static void Describe(Fields<Component_NGUI_CRMOfferMenu_Item>& fields);

private:
    Ref<UiSprite> itemIcon;
    Ref<UiLabel> m_itemDesc;
};
