#include "shop/LegendaryItemsShowcase.h"

#include <algorithm>

#include "core/game/Game.h"
#include "core/services/ZoServices.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "level/LevelDataManager.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/store/IPersistencyService.h"
#include "shop/ShopMenu.h"
#include "ui/ModalDialogPlain.h"

void LegendaryItemsShowcase::Describe(Fields<LegendaryItemsShowcase>& fields) {
    using T = LegendaryItemsShowcase;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require("Icons", &T::m_icons).Require("Names", &T::m_names);
}

void LegendaryItemsShowcase::CheckToShowLegendaryShowcase() {
    constexpr int k_stars = 65;
    if (!Game::InAHomeArea() || LevelDataManager::TotalStarsEarned() < k_stars ||
        ZoServices::GetDB().GetBool(k_wasShown, false))
        return;
    auto showcase = ModalDialogDefinition::Create("LegendaryItemsShowcase");
    showcase->IsUnexpected = true;  // players who know the shop may already be buying
    PopupManager::Show(showcase);
    ZoServices::GetDB().SetBool(k_wasShown, true, true);
    ZoAnalyticsHelper::SendZenShowcaseEvent();
}

void LegendaryItemsShowcase::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    std::vector<Ptr<MatchObjectDefinition>> goods;
    // The text says where they are, and that the player has enough stars.
    for (const auto& item :
         Component_NGUI_ShopMenu::GetCandidateShopItemDefinitions(ShopButtonID::PremiumShop))
        if (!item->Locked() && item->CanShowInShop()) goods.push_back(item->ObjectDef);
    auto rareness = [](const Ptr<MatchObjectDefinition>& kind) {
        return kind->Rarity ? kind->Rarity->Rareness : RarityID::Common;
    };
    std::ranges::stable_sort(goods, std::greater(), rareness);
    for (size_t i = 0; i < m_icons.size(); ++i) {
        bool isThere = i < goods.size();
        m_icons[i]->ShowObject(isThere ? std::string_view(goods[i]->PrefabName) : "", true);
        SetText(m_names[i], isThere ? goods[i]->Name() : "");
    }
}
