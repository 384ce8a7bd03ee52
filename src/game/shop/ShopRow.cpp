#include "shop/ShopRow.h"

#include <cmath>

#include "core/app/Faults.h"
#include "data/RowReader.h"
#include "level/LevelDataManager.h"
#include "loot/Currencies.h"
#include "objects/merge/DrawnObject.h"
#include "objects/merge/MatchObjectDefinition.h"
#include "shop/ShopSaveManager.h"

void ShopRow::Describe(Fields<ShopRow>& fields) {
    using T = ShopRow;
    fields.Add("Save ID", &T::SaveID).Add("Prefab", &T::PrefabName).Add("Currency", &T::CurrencyType);
    fields.Add("Cost", &T::BaseCost).Add("Cost Increment", &T::CostIncrement);
    fields.Add("Cost Increment Category", &T::CostIncrementCategory);
    fields.Add("Stars to Unlock", &T::StarsToUnlock).Add("Tag", &T::Tags).Add("Order", &T::order);
}

bool ShopRow::Resolve(std::string_view shop) {
    ObjectDef = MatchObjectDefinition::Find(PrefabName);
    if (CostIncrement > 0 && CostIncrementCategory == CategoryID::NONE)
        ReportFault("Expected " + std::string(shop) + " definition " + PrefabName +
                    " to have a Cost Increment Category because it has a Cost Increment.");
    return bool(ObjectDef);
}

bool ShopRow::Unlocked() const {
    return StarsToUnlock < 1 || ShopSaveManager::DidPlayerActivateUnlock(SaveID);
}
bool ShopRow::ReadyToUnlock() const {
    return !Unlocked() && LevelDataManager::TotalStarsEarned() >= StarsToUnlock;
}
bool ShopRow::Locked() const {
    return !Unlocked() && LevelDataManager::TotalStarsEarned() < StarsToUnlock;
}

int ShopRow::GetCurrentCost() const {
    if (CostIncrement <= 0) return BaseCost;
    const auto* objects = DrawnObject::Here().CategoryObjects.TryGetValue(CostIncrementCategory);
    if (!objects) return BaseCost;
    double like = 0;  // three of one level are worth one of the next
    for (const Ref<DrawnObject>& object : *objects)
        if (object && object->Definition && object->Definition->ItemLevel >= 0)
            like += std::pow(3, std::max(object->Definition->ItemLevel - 1, 0));
    return int(std::min(BaseCost + like * CostIncrement, 1e9));
}

void PageStatus::Add(const ShopRow& row, bool isShown) {
    if (row.Locked()) {
        if (StarsToOpen == 0 || row.StarsToUnlock < StarsToOpen) StarsToOpen = row.StarsToUnlock;
        return;
    }
    IsActive = true;
    if (!isShown) return;
    ReadyToUnlockCount += row.ReadyToUnlock();
    Count += Currencies::CanAfford(row.CurrencyType, row.GetCurrentCost());
}
