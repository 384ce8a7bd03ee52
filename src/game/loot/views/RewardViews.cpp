#include "loot/views/RewardViews.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiButton.h"
#include "engine/ui/UiLabel.h"
#include "objects/behaviours/Component_NGUI_DrawnObjectIcon.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "objects/merge/Rarity.h"
#include "text/ScriptLocalization.h"

void Component_NGUI_RewardScrollItem::Describe(Fields<Component_NGUI_RewardScrollItem>& fields) {
    using T = Component_NGUI_RewardScrollItem;
    fields.Add<&T::m_button>().Add<&T::m_drawnRewardItemIcon>();
    fields.Add<&T::m_itemName>().Add<&T::m_itemLevel>().Add<&T::m_itemDesc>().Add<&T::m_rarity>();
    fields.Add<&T::m_redX>().Add<&T::m_greenCheck>();
    fields.Add<&T::m_eliteOnly>().Add<&T::m_exaltedOnly>();
    fields.Add<&T::m_eliteStars>().Add<&T::m_exaltedStars>();
}

void Component_NGUI_RewardScrollItem::SetInfo(const MatchObjectDefinition& kind, RewardTierID tier,
                                              bool enabled) {
    SetUsable(m_button, enabled);
    Show(enabled ? m_greenCheck : m_redX, true);
    if (m_drawnRewardItemIcon)
        DrawnObject::CreateIcon_ForNGUI(kind.PrefabName, {.container = m_drawnRewardItemIcon});
    SetText(m_itemName, kind.Name());
    SetText(m_itemLevel, kind.GetVisibleLevelText());
    SetText(m_itemDesc, kind.DescriptionShort_Base());
    if (kind.Rarity) {
        SetText(m_rarity, kind.Rarity->Name());
        if (enabled) kind.Rarity->FormatOnPaper(m_itemName);
        kind.Rarity->FormatOnPaper(m_rarity);
    }
    if (!enabled)
        for (const Ref<UiLabel>& label : {m_itemName, m_itemLevel, m_itemDesc}) {
            if (!label) continue;
            TextStyle style = label->Style();
            style.color = {0.5f, 0.5f, 0.5f, 1};
            if (label == m_itemName) style.effect = TextEffect::None;
            label->SetStyle(style);
        }
    bool isElite = tier == RewardTierID::Elite, isExalted = tier == RewardTierID::Exalted;
    Show(m_eliteStars, isElite);
    Show(m_eliteOnly, isElite && !enabled);
    Show(m_exaltedStars, isExalted);
    Show(m_exaltedOnly, isExalted && !enabled);
}

void Component_RewardObject::Describe(Fields<Component_RewardObject>& fields) {
    fields.Add<&Component_RewardObject::tooltip>().Handler<&Component_RewardObject::OnHover>();
}
void Component_RewardObject::OnHover(bool isOver) {
    Show(tooltip, isOver);
}
