#include "events/live/Modal_FinalEventMissionReward_Item.h"

#include "assets/PrefabDB.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"
#include "events/live/ZoEventManager.h"
#include "objects/merge/MatchObjectDefinition.h"

using Item = Modal_FinalEventMissionReward_Item;

namespace {
/// Points and coins are shown as their smallest.
std::string ThingOf(const ZoEventRewardItem& item) {
    const auto& event = ZoEventManager::S().eventDefinition;
    if (item.IsSoftCurrency()) return "Magic_Coin_1_Root";
    if (item.IsEventCurrency() && event) return event->zoEventCustomData().eventResourceId;
    return item.PrefabName;
}
}  // namespace

void Item::SetItem(const ZoEventRewardItem& item) {
    Show(ThingOf(item), "", item.Amount > 1 ? "+" + std::to_string(item.Amount) : "");
}
void Item::SetItem(const std::string& prefabName, int count) {
    Show(prefabName, count > 1 ? " x" + std::to_string(count) : "", "");
}
void Item::Show(const std::string& prefabName, const std::string& behindName, const std::string& amount) {
    Ptr<MatchObjectDefinition> kind = MatchObjectDefinition::Find(prefabName);
    m_isInvalid = !kind;
    DrawnObjectIcon->SetSprite(kind ? PrefabDB::GetSpriteFromSpriteReference(prefabName) : nullptr);
    SetText(ItemName, kind ? kind->Name() + behindName : "");
    SetText(ItemAmount, amount);
}

void Item::Describe(Fields<Item>& fields) {
    fields.Require("DrawnObjectIcon", &Item::DrawnObjectIcon).Require("ItemName", &Item::ItemName);
    fields.Require("ItemAmount", &Item::ItemAmount);
}
