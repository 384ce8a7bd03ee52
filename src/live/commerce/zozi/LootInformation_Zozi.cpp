#include "commerce/zozi/TimedShop.h"
#include "loot/views/LootInformation.h"

std::string LootInformation::GetZoziMysteryItemLootInfo() {
    std::vector<Surprise> surprises;
    for (Ptr<const TimedShopMenu_ItemDefinition> row :
         Component_NGUI_TimedShopMenu::SlotMysteryMenuItemDefinitions())
        surprises.push_back({row->LootOrPrefabId, row->Weight, row->SaleLimitRange});
    return GetMysteryLootInfo(surprises);
}
