#include "commerce/gold/BundleItemView.h"

#include "core/app/Faults.h"
#include "engine/core/Text.h"
#include "engine/ui/FillRows.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/PrefabDB.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "text/ScriptLocalization.h"

namespace Texts = ScriptLocalization::Script;

void BundleItemView::Describe(Fields<BundleItemView>& fields) {
    fields.Require("Icon", &BundleItemView::m_icon).Require("Amount", &BundleItemView::m_amount);
    fields.Handler<&BundleItemView::Event_Pressed>();
}

void BundleItemView::ShowAll(const Ref<UiGrid>& grid, const std::vector<BundleItem>& items) {
    constexpr size_t k_most = 4;
    std::vector<BundleItem> shown;
    for (const BundleItem& item : items) {
        if (!MatchObjectDefinition::Find(item.BundleItemID))
            ReportFault("Cannot find Definition for item: " + item.BundleItemID);
        else if (shown.size() < k_most)
            shown.push_back(item);
    }
    FillRows<BundleItemView>(
        grid, "Shop/BundleItem", shown, [](BundleItemView& view, const BundleItem& item) {
            view.m_item = item;
            view.m_icon->SetSprite(PrefabDB::GetSpriteFromSpriteReference(item.BundleItemID));
            SetText(view.m_amount, item.Amount > 1 ? "x" + std::to_string(item.Amount) : "");
        });
}

void BundleItemView::Event_Pressed() {
    Ptr<MatchObjectDefinition> thing = MatchObjectDefinition::Find(m_item.BundleItemID);
    std::string about;
    if (thing->HasVisibleLevel())
        about =
            Replaced(Texts::ObjectLevelLabel_WithNumber(), "{0}", std::to_string(thing->VisibleLevel)) + "\n";
    about += thing->HasDragonPower() ? Texts::DragonPower() + ": " + std::to_string(thing->DragonPower)
                                     : thing->DescriptionShort_Base();
    auto dialog = ModalGeneric1ButtonDefinition::Create(thing->Name(), about);
    dialog->FocalObject = thing->PrefabName;
    dialog->ShowRaysForFocalObject = true;
    PopupManager::Show(dialog);
}
