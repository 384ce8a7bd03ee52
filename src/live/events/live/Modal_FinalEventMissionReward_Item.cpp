#include "events/live/Modal_FinalEventMissionReward_Item.h"

#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "objects/merge/MatchObjectDefinition.h"

using Item = Modal_FinalEventMissionReward_Item;

void Item::SetItem(const ZoEventRewardItem& item) {
    bool isCurrency = item.IsSoftCurrency() || item.IsEventCurrency();
    ShowThing(item.Thing());
    if (isCurrency && m_kind) SetText(ItemName, m_kind->ChainName());
    if (const auto& event = ZoEventManager::S().eventDefinition; event && item.IsEventCurrency())
        if (std::string icon = event->GetEventResourceIconSpriteName(); !icon.empty())
            SetSprite(DrawnObjectIcon, icon);
    DrawnObjectIcon->GetNode()->SetLocalScale({item.IconScale, item.IconScale, 1});
    Show(LevelContainer, item.ShowLevel && !IsInvalid());
    SetText(Level, m_kind ? m_kind->GetVisibleLevelTextShortParenthetical() : "");
    SetText(ItemAmount, item.Amount > 1 ? "+" + std::to_string(item.Amount) : "");
    Show(UniqueBadge, item.IsUnique);
    Show(DoubleBadge, item.isInCamp && item.isInEventLevel);
    Show(CampBadge, item.isInCamp && !item.isInEventLevel);
    Show(EventLevelBadge, !item.isInCamp && item.isInEventLevel);
}
void Item::Describe(Fields<Modal_FinalEventMissionReward_Item>& fields) {
    fields.Inherit<PromisedThing>();
    fields.Add<&Item::Level>().Add<&Item::LevelContainer>().Add<&Item::UniqueBadge>();
    fields.Add<&Item::DoubleBadge>().Add<&Item::CampBadge>();
    fields.Add<&Item::EventLevelBadge>();
}
