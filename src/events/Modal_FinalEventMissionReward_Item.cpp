#include "events/Modal_FinalEventMissionReward_Item.h"

#include "assets/PrefabDB.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "objects/merge/MatchObjectDefinition.h"

void Modal_FinalEventMissionReward_Item::SetItem(const ZoEventRewardItem& item) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(item.PrefabName);
    DrawnObjectIcon->SetSprite(kind ? PrefabDB::GetSpriteFromSpriteReference(item.PrefabName) : nullptr);
    SetText(ItemName, kind ? kind->Name() : "");
    SetText(ItemAmount, item.Amount > 1 ? "+" + std::to_string(item.Amount) : "");
}

void Modal_FinalEventMissionReward_Item::Describe(Fields<Modal_FinalEventMissionReward_Item>& fields) {
    using T = Modal_FinalEventMissionReward_Item;
    fields.Require("DrawnObjectIcon", &T::DrawnObjectIcon).Require("ItemName", &T::ItemName);
    fields.Require("ItemAmount", &T::ItemAmount);
}
