#include "shop/CRMOfferMenu.h"

#include "engine/core/ComponentType.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "shop/ShopTab.h"

using Item = Component_NGUI_CRMOfferMenu_Item;

void Item::Describe(Fields<Item>& fields) {
    fields.Require<&Item::itemIcon>().Require<&Item::m_itemDesc>();
}
void Item::SetInfo(const std::string& itemId, int count) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(itemId);
    SetText(m_itemDesc, (kind ? kind->Name() : itemId) + " x" + std::to_string(count));
    itemIcon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(itemId));
    Show(itemIcon, true);
}

void Component_NGUI_CRMOfferMenu::Register() {
    RegisterComponent<Item>();
    ShopTab::Add({.id = ShopButtonID::CrmShop,
                  .isActive = [] { return true; },
                  .count = [] { return 0; },
                  .newCount = [] { return 0; },
                  .show = &TriggerMenu,
                  .hide = &HideMenu,
                  .isPage = false});
}
